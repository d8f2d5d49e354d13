"""The restaurant: the chef and his stove, one food with its ingredients, and the trader's exchange."""

from elements import GOLD, GREEN, GREY, INK, POPUP, action_button, button, clear, faces, file_of, group, picture, plate
from elements import popup, reward_parts, row, tab, table, table_or_words, text, toast, toned

ROOM = 2000000
COIN = "Kelda/image/icon_reward_gold.png"
WING = "Kelda/image/icon_reward_energy.png"


def room():
    def counter(x, caption, tag):
        return button(ROOM + tag, x, 96, caption, size=(260, 76), colour="gold")

    return [
        group(
            10000,
            640,
            360,
            1280,
            720,
            picture(None, 360, 130, "shadow", scaleX=2.4, scaleY=1.4),
            picture(None, 920, 130, "shadow", scaleX=2.4, scaleY=1.4),
            group(8000, 360, 300, 0, 0, scaleX=1.35, scaleY=1.35),
            group(8002, 920, 300, 0, 0, scaleX=1.35, scaleY=1.35),
            counter(360, "food_cook", 7002),
            counter(920, "food_exchange", 7004),
            picture(8001, 486, 126, "red_dot", visible=False, zorder=9),
            button(ROOM + 7003, 640, 96, "food_map", size=(220, 66)),
            button(ROOM + 7011, 1210, 560, "event", size=(110, 60), colour="green", visible=False),
            group(
                100000,
                940,
                560,
                420,
                120,
                picture(8000, 210, 60, "bubble", size=(420, 120)),
                text(9000, 210, 60, size=20, box=(390, 100), colour=INK),
                visible=False,
                zorder=30,
            ),
        ),
        toast(20000, 640, 360),
    ]


def speech(x, y, width=290):
    return [picture(None, x, y, "bubble", size=(width, 110)), text(9000, x, y, size=19, box=(width - 30, 96), colour=INK)]


def stove_row():
    width, height = 800, 148

    def ingredient(number):
        return group(
            number * 10000,
            130 + number * 50,
            40,
            46,
            46,
            picture(None, 23, 23, "slot", size=(44, 44)),
            toned(8000, 23, 23, scaleX=0.36, scaleY=0.36),
            picture(8001, 23, 23, scaleX=0.36, scaleY=0.36),
            picture(8003, 23, 23, "button_plus", scaleX=0.5, scaleY=0.5, visible=False),
        )

    press = (150, 60)
    return row(
        width,
        height,
        plate(POPUP + 7002, width // 2, height // 2, (width - 4, height - 4), zorder=-1),
        group(70000, 80, 74, 120, 120, toned(8000, 60, 60), group(8004, 60, 96, 0, 0)),
        text(9000, 310, 122, size=24, box=(310, 32), align="left", colour=GOLD),
        group(80000, 310, 82, 310, 24, picture(None, 155, 12, "bar_back", size=(310, 24)), picture(8001, 4, 12, "bar_green", size=(302, 16), ax=0)),
        text(9001, 310, 82, size=17, box=(300, 22)),
        [ingredient(number) for number in range(1, 7)],
        group(90000, 690, 118, 200, 40, picture(8000, 20, 20, WING, scaleX=0.4, scaleY=0.4), text(9000, 118, 20, size=20, box=(160, 30), align="left"), text(9001, 100, 20, size=20, colour=GREY)),
        picture(8003, 700, 54, "icon_restaurant"),
        picture(8004, 700, 54),
        button(POPUP + 7003, 700, 54, "take", size=press, colour="gold", visible=False),
        button(POPUP + 7004, 700, 54, "food_revive", size=press, visible=False),
        picture(8000, 80, 74, "lock", visible=False, zorder=3),
        group(100000, 640, 54, 280, 60, text(9000, 140, 30, size=20, box=(270, 50), colour=GREY), visible=False, zorder=4),
    )


def chef():
    return popup(
        1200,
        660,
        group(
            10000,
            765,
            290,
            840,
            560,
            table(550000, 420, 250, 800, 470, stove_row()),
            text(9000, 250, 524, size=20, box=(480, 56), align="left"),
            action_button(POPUP + 7005, 800, 524, None, (44, 44), file_of("check_off"), file_of("check_off"), None),
            picture(8001, 800, 524, "check_on", zorder=3),
            text(None, 660, 524, "ui.restaurant.alarm", size=18, box=(220, 44), align="right"),
        ),
        group(8000, 170, 240, 0, 0),
        clear(POPUP + 7011, 170, 240, 240, 320),
        speech(170, 530),
        title="ui.restaurant.chef",
    )


def food():
    def place(number):
        column, line = (number - 1) % 3, (number - 1) // 3
        return group(
            number * 10000,
            90 + column * 170,
            270 - line * 186,
            140,
            176,
            plate(POPUP + 7001 + number, 70, 92, (116, 116), "slot", "slot"),
            toned(8000, 70, 92),
            picture(8001, 70, 92),
            picture(8003, 108, 54, "button_plus", scaleX=0.8, scaleY=0.8, visible=False, zorder=4),
            text(9000, 70, 160, size=17, box=(150, 24), zorder=5),
            text(9001, 70, 20, size=19),
            group(8005, 70, 92, 0, 0, zorder=6),
        )

    return popup(
        1000,
        600,
        group(10000, 200, 400, 130, 130, picture(8000, 65, 65, scaleX=1.2, scaleY=1.2)),
        text(9000, 200, 496, size=28, box=(340, 40), colour=GOLD),
        text(9003, 200, 276, size=20, box=(330, 90), colour=GREY),
        text(9001, 200, 202, size=20),
        text(9002, 200, 168, size=26, colour=GREEN),
        group(20000, 690, 300, 520, 400, [place(number) for number in range(1, 7)]),
        picture(8000, 200, 76, "halo", size=(290, 104), visible=False),
        picture(8001, 200, 76, "halo", size=(270, 92), visible=False),
        button(POPUP + 7008, 200, 76, "food_cook", size=(250, 72), colour="gold"),
        toast(100000, 500, 300),
        title="ui.restaurant.food",
    )


def reward():
    def choice(tag, x, icon, press, caption):
        return [
            group(tag, x, 200, 220, 110, picture(None, 60, 55, icon, scaleX=0.7, scaleY=0.7), text(9000, 150, 55, size=28, box=(120, 40), align="left")),
            button(POPUP + press, x, 86, caption, size=(200, 68), colour="gold"),
        ]

    return popup(
        640,
        540,
        text(9000, 320, 478, size=28, box=(480, 40), colour=GOLD),
        group(10000, 150, 360, 130, 130, picture(8000, 65, 65, scaleX=1.2, scaleY=1.2)),
        group(20000, 420, 360, 360, 120, text(9000, 180, 60, size=21, box=(350, 110), align="left")),
        choice(30000, 180, COIN, 7002, "food_sell"),
        choice(40000, 460, WING, 7003, "food_eat"),
        toast(100000, 320, 270, width=580),
    )


# --- The exchange


def thing(tag, x, y, *more, scale=0.85, **look):
    mark = picture(8005, 98, 46, "red_dot", visible=False, zorder=6)
    return group(tag, x, y, 120, 150, reward_parts(60, 90), mark, more, scaleX=scale, scaleY=scale, **look)


def offer_row():
    width, height = 800, 186
    return row(
        width,
        height,
        text(9000, 250, 164, size=21, box=(470, 28), align="left", colour=GOLD),
        text(9001, 640, 164, size=17, box=(300, 26), align="right", colour=GREEN),
        [thing(number * 10000, -40 + number * 112, 74) for number in range(1, 4)],
        picture(None, 382, 84, "arrow_next", scaleX=0.7, scaleY=0.7),
        thing(70000, 462, 74),
        button(POPUP + 7002, 596, 84, "food_choose", size=(134, 62)),
        button(POPUP + 7003, 596, 84, "show", size=(134, 62), visible=False),
        button(POPUP + 7004, 730, 84, "food_swap", size=(112, 62), colour="gold"),
        text(9002, 730, 34, size=18),
        picture(8001, 462, 84, "check_on", scaleX=1.4, scaleY=1.4, visible=False, zorder=9),
    )


def exchange():
    return popup(
        1200,
        660,
        group(10000, 765, 270, 840, 480, table_or_words(560000, 420, 250, 800, 470, offer_row())),
        tab(POPUP + 7006, 470, 560, "food_tab_daily", size=(190, 56)),
        tab(POPUP + 7007, 670, 560, "food_tab_event", size=(190, 56)),
        group(30000, 0, 0, 0, 0, picture(8000, 0, 0), picture(8001, 0, 0)),
        text(9005, 960, 560, size=19, box=(370, 50)),
        group(8000, 170, 240, 0, 0),
        clear(POPUP + 7011, 170, 240, 240, 320),
        speech(170, 530),
        toast(100000, 600, 330),
        title="ui.restaurant.exchange",
    )


def select():
    def candidate(column):
        return group(
            (column + 1) * 10000,
            95 + column * 180,
            100,
            170,
            196,
            reward_parts(85, 130),
            action_button(POPUP + 7002 + 2 * column, 124, 24, None, (56, 56), *faces("button_plus")),
            action_button(POPUP + 7003 + 2 * column, 46, 24, None, (56, 56), *faces("button_minus")),
        )

    return popup(
        820,
        640,
        table(550000, 410, 350, 740, 430, row(740, 208, [candidate(column) for column in range(4)], panel=None)),
        group(
            10000,
            290,
            70,
            440,
            60,
            picture(None, 220, 30, "bar_back", size=(430, 34)),
            picture(8001, 9, 30, "bar_green", size=(422, 24), ax=0),
            text(9001, 220, 30, size=21),
        ),
        button(POPUP + 7010, 660, 70, "ok", colour="gold"),
        title="ui.restaurant.exchange.choose",
    )


def listed(height, words, *more):
    line = row(500, 136, reward_parts(74, 68, count=False), text(9000, 320, 68, size=23, box=(330, 60), align="left"))
    head = text(9000, 300, height - 44, words, size=28, box=(460, 40), colour=GOLD)
    return popup(600, height, head, table(550000, 300, height // 2, 500, height - 210, line), more)


def consume():
    ok = button(POPUP + 7002, 300, 58, "food_swap", size=(200, 68), colour="gold")
    return listed(580, "ui.restaurant.exchange.consume", ok)


def received():
    return listed(580, "ui.reward", button(POPUP + 7001, 300, 58, "ok", colour="gold"))


def full():
    return popup(
        560,
        400,
        group(20000, 280, 270, 120, 150, reward_parts(60, 90)),
        text(9001, 280, 150, size=22, box=(500, 60)),
        button(POPUP + 7001, 280, 62, "ok", colour="gold"),
    )


def layouts():
    return {
        "RestaurantUI.xml": room(),
        "RestaurantChefPopup.xml": chef(),
        "RestaurantFoodMakePopup.xml": food(),
        "RestaurantGetReward.xml": reward(),
        "RestaurantExchangePopup.xml": exchange(),
        "RestaurantExchangeSelectPopup.xml": select(),
        "RestaurantExchangeConsumePopup.xml": consume(),
        "RestaurantExchangeRewardPopup.xml": received(),
        "RestaurantExchangeRewardErrorPopup.xml": full(),
    }
