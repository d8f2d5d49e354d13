"""Gifts of the town: weeks of presents, rewards for levels, crystals for seven days."""

from elements import GOLD, GREEN, GREY, POPUP, button, group, picture, popup, reward_parts, rich, row, table, text, toast

TICKETS = POPUP + 7010
SMALLER = {"scaleX": 0.85, "scaleY": 0.85}


def present():
    """An item or point, a hero, or a picture of its own: the screen shows one of them."""
    return [
        group(10000, 95, 130, 120, 120, reward_parts(60, 60, count=False), visible=False, **SMALLER),
        group(20000, 95, 130, 120, 120, reward_parts(60, 60, count=False), visible=False, **SMALLER),
        group(30000, 95, 130, 120, 120, picture(8000, 60, 60), visible=False, **SMALLER),
    ]


def card(number, x, y, title, *children):
    return group(
        number * 10000,
        x,
        y,
        190,
        218,
        picture(None, 95, 109, "row", size=(188, 216)),
        picture(8010, 95, 109, "row_selected", size=(188, 216), visible=False),
        title,
        present(),
        text(9000, 95, 62, size=16, box=(178, 36)),
        picture(8003, 150, 168, "check_on", visible=False),
        children,
    )


def place_of(number):
    """Two rows of four; the keeper stands on the left."""
    return 360 + (number - 1) % 4 * 200, 400 - (number - 1) // 4 * 228


def keeper(tag):
    return [picture(None, 130, 60, "shadow", scaleX=1.5), picture(tag, 130, 190)]


def week(title, words):
    cards = [
        card(
            day,
            *place_of(day),
            text(None, 95, 200, f"ui.town.day{day}", size=19, colour=GOLD),
            button(POPUP + 7001 + day, 95, 24, "take", size=(150, 42), colour="gold", visible=False),
            button(POPUP + 7009, 95, 24, "tomorrow", size=(150, 42), visible=False),
        )
        for day in range(1, 8)
    ]
    x, y = place_of(8)
    offer = group(
        80000,
        x,
        y,
        190,
        218,
        picture(None, 95, 150, "Kelda/image/icon_reward_crystal.png"),
        text(None, 95, 84, "ui.popup.tickets", size=17, box=(176, 60)),
        button(TICKETS, 95, 32, "tickets", size=(150, 50), colour="green"),
        panel="panel_dark",
    )
    talk = group(None, 130, 400, 210, 130, text(None, 105, 65, words, size=19, box=(190, 110), colour=(60, 50, 30)), panel="bubble")
    return popup(1100, 600, cards, offer, keeper(8001), talk, title=title)


def received():
    def half(number, x, **look):
        return group(
            number * 10000,
            x,
            240,
            190,
            230,
            picture(None, 95, 115, "panel_dark", size=(188, 228)),
            text(9001, 95, 204, size=19, colour=GOLD),
            present(),
            text(9000, 95, 34, size=18, box=(178, 44)),
            **look,
        )

    return popup(
        620,
        460,
        text(9000, 310, 405, size=26, colour=GOLD),
        half(1, 200),
        half(2, 420),
        button(POPUP + 7001, 310, 62, "ok", colour="gold"),
        toast(40000, 310, 240, width=560),
        close=False,
    )


def levels():
    cards = [
        card(
            number,
            *place_of(number),
            rich(9001, 109, 196, 160, 26),
            text(9002, 114, 94, size=18, colour=GREEN),
            button(POPUP + 7001 + number, 95, 24, "take", size=(150, 42), colour="gold", visible=False),
        )
        for number in range(1, 9)
    ]
    bought = group(8004, 130, 400, 210, 60, text(None, 105, 30, "ui.town.growth.bought", size=19, box=(190, 50)), panel="row", visible=False)
    buy = button(TICKETS, 130, 400, "buy", size=(180, 64), colour="gold")
    return popup(1100, 600, cards, keeper(8000), bought, buy, toast(100000, 550, 300), title="ui.town.growth.title")


def crystal_days():
    day = row(
        800,
        112,
        picture(100000, 400, 56, "row_selected", size=(796, 108), visible=False),
        text(9000, 120, 56, size=22, box=(200, 80), colour=GOLD),
        [
            group(
                slot * 10000,
                190 + slot * 118,
                56,
                112,
                100,
                group(None, 56, 62, 0, 0),
                [part for part in small_reward()],
                visible=False,
            )
            for slot in range(1, 4)
        ],
        button(POPUP + 7003, 700, 56, "take", size=(150, 60), colour="gold", visible=False),
        button(POPUP + 7002, 700, 56, "tomorrow", size=(150, 60), visible=False),
        picture(8000, 400, 56, "panel_dark", size=(796, 108), opacity=120, visible=False),
        group(90000, 700, 56, 60, 60, picture(None, 30, 30, "check_on"), visible=False),
    )
    return popup(
        1100,
        600,
        keeper(8002),
        table(550000, 670, 300, 800, 460, day),
        button(TICKETS, 130, 420, "tickets", size=(180, 60), colour="green"),
        toast(40000, 670, 300),
        title="ui.town.crystals.title",
    )


def small_reward():
    half = {"scaleX": 0.5, "scaleY": 0.5}
    return [
        picture(8004, 56, 70, "slot", size=(108, 108), **half),
        picture(8000, 56, 70, **half),
        picture(8001, 56, 70, **half),
        picture(8002, 74, 54, **half),
        picture(8003, 56, 70, **half),
        text(9000, 56, 22, size=15, box=(112, 40)),
    ]


def layouts():
    return {
        "Popup7DaysBonus.xml": week("ui.town.welcome.title", "ui.town.welcome.words"),
        "Popup7DaysSpecialBonus.xml": week("ui.town.return.title", "ui.town.return.words"),
        "Popup7DaysReward.xml": received(),
        "PopupLevelUpMissionBonus.xml": levels(),
        "SubstantialSetPopup.xml": crystal_days(),
    }
