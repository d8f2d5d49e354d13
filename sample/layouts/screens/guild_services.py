"""What the guild's home has to offer: camp, church, buildings and the map of the raid."""

from elements import (
    GOLD,
    GREEN,
    GREY,
    INK,
    POPUP,
    button,
    clear,
    element,
    group,
    picture,
    popup,
    rich,
    row,
    sign,
    tab,
    table,
    table_or_words,
    text,
    toast,
)

from .guild import GUILD, player, spinner

COIN = "Kelda/image/mask/icon_coin_30x32.png"


def keeper(x, words):
    """Stands at the left; what they say is in the bubble, and a touch makes them say something."""
    return [
        picture(None, x, 300, "panel_dark", size=(270, 500)),
        picture(8000, x, 210),
        picture(None, x, 466, "bubble", size=(250, 130)),
        text(words, x, 466, size=18, colour=INK, box=(226, 112)),
        clear(POPUP + 7011, x, 200, 250, 300),
    ]


def hero(tag, x, y, *more, scale=1.0):
    return group(
        tag,
        x,
        y,
        124,
        124,
        picture(8000, 62, 62),
        picture(8001, 62, 62),
        picture(8002, 62, 14, zorder=1),
        text(9000, 30, 104, size=20, zorder=1),
        more,
        scaleX=scale,
        scaleY=scale,
    )


def level(tag, x, y):
    """Of the building; the sign tells what it gives."""
    return [
        group(tag, x, y, 170, 44, picture(None, 85, 22, "slot", size=(166, 42)), text(9000, 85, 22, size=20)),
        sign(POPUP + 7007, x + 116, y, "info", scaleX=0.75, scaleY=0.75),
    ]


def rule(words=9000):
    return popup(640, 380, text(words, 320, 180, size=24, box=(560, 240)), title="ui.guild.rules")


# --- Camp


def camp():
    free = picture(8005, 62, 62, "slot", size=(108, 108), visible=False)
    earning = group(
        20000,
        470,
        70,
        580,
        130,
        text(None, 70, 94, "ui.guild.earned", size=18, colour=GREY, box=(160, 26), align="left"),
        picture(None, 16, 50, COIN),
        text(9000, 150, 50, size=26, box=(220, 34), align="left", colour=GOLD),
        text(None, 330, 94, "ui.guild.away", size=18, colour=GREY, box=(160, 26)),
        text(9001, 330, 50, size=20, box=(170, 50)),
        button(POPUP + 7004, 496, 65, "guild_take_back", size=(150, 60)),
        visible=False,
    )
    empty = group(
        30000,
        470,
        70,
        580,
        130,
        text(9000, 190, 65, size=22, box=(360, 60), align="left"),
        button(POPUP + 7005, 496, 65, "guild_lend", size=(150, 60), colour="gold"),
        visible=False,
    )
    own = row(780, 134, hero(10000, 90, 67, free, picture(8004, 0, 0)), earning, empty)
    lent = row(
        780,
        134,
        hero(10000, 90, 70),
        text(9000, 380, 70, size=24, box=(380, 40), align="left"),
        picture(None, 610, 70, f"{GUILD}power.png"),
        text(9001, 690, 70, size=24, colour=GOLD),
    )
    mine = group(
        10000,
        720,
        250,
        800,
        460,
        text(9000, 400, 438, size=20),
        table(580000, 400, 212, 780, 410, own),
        spinner(8001, 400, 220),
    )
    everybody = group(20000, 720, 250, 800, 460, table_or_words(590000, 400, 230, 780, 450, lent), visible=False)
    return popup(
        1160,
        640,
        keeper(160, 9000),
        level(60000, 850, 512),
        tab(POPUP + 7002, 430, 512, "guild_own_heroes"),
        tab(POPUP + 7003, 630, 512, "guild_all_heroes"),
        sign(POPUP + 7006, 1060, 512, "info", scaleX=0.9, scaleY=0.9),
        mine,
        everybody,
        toast(50000, 720, 300),
        title="ui.guild.camp",
        action=None,
    )


def my_heroes():
    def place(number):
        return group(
            (number + 1) * 10000,
            80 + 150 * number,
            75,
            130,
            140,
            button(POPUP + 7002 + number, 65, 75, size=(124, 124)),
            picture(8000, 65, 75),
            picture(8001, 65, 75),
            picture(8002, 65, 24, zorder=1),
            text(9000, 32, 118, size=20, zorder=1),
            picture(8004, 104, 112, f"{GUILD}leaf.png", visible=False, zorder=2),
        )

    heroes = row(770, 150, [place(number) for number in range(5)], panel=None)
    return popup(
        860,
        600,
        table(600000, 430, 270, 770, 470, heroes),
        toast(100000, 430, 300),
        title="ui.guild.choose.hero",
        action=None,
    )


def lend():
    return popup(
        560,
        460,
        text(9000, 280, 414, size=28, colour=GOLD),
        hero(10000, 280, 276, scale=1.2),
        text(9001, 280, 160, size=22, box=(480, 60)),
        button(POPUP + 7002, 280, 74, "guild_lend", size=(220, 68), colour="gold"),
    )


def come_home():
    def line(y, words, label):
        return [
            text(None, 160, y, words, size=20, colour=GREY, box=(240, 30), align="left"),
            text(label, 420, y, size=24, box=(240, 34), align="right"),
        ]

    return popup(
        580,
        480,
        text(9004, 290, 424, size=26, colour=GOLD, box=(420, 40)),
        picture(None, 290, 262, "panel_dark", size=(520, 230)),
        line(340, "ui.guild.pay.time", 9000),
        line(290, "ui.guild.away", 9001),
        line(240, "ui.guild.pay.hired", 9002),
        text(9003, 290, 186, size=20, box=(480, 30), colour=GREEN),
        button(POPUP + 7002, 290, 76, "guild_take_back", size=(230, 68), colour="gold"),
    )


# --- Church


def church():
    member = row(
        780,
        90,
        player(45, 270),
        picture(8007, 490, 45, "button_up", scaleX=0.6, scaleY=0.6, visible=False),
        picture(8008, 490, 45, "button_down", scaleX=0.6, scaleY=0.6, visible=False),
        picture(8009, 560, 45, f"{GUILD}candle.png", visible=False),
        button(POPUP + 7002, 684, 45, "guild_bless", size=(150, 58), colour="gold"),
    )
    return popup(
        1160,
        640,
        keeper(160, 9001),
        level(50000, 700, 512),
        text(9000, 480, 512, size=20, box=(310, 34), align="left", colour=GOLD),
        button(POPUP + 7003, 1000, 512, "guild_blessings", size=(200, 58), colour="green"),
        picture(8003, 1094, 536, "red_dot", visible=False, zorder=3),
        table(610000, 720, 250, 780, 450, member),
        spinner(8002, 720, 260),
        toast(100000, 720, 300),
        title="ui.guild.church",
        action=None,
    )


def bless():
    def kind(number, icon, price):
        return group(
            (number + 1) * 10000,
            170 + 270 * number,
            250,
            256,
            360,
            picture(None, 128, 180, "panel_light", size=(252, 356)),
            picture(None, 128, 270, f"{GUILD}{icon}.png"),
            text(9000, 128, 196, size=18, box=(230, 50)),
            picture(None, 96, 146, "Kelda/image/mask/ui_attend_wing.png", scaleX=0.6, scaleY=0.6),
            text(9001, 156, 146, size=26, colour=GOLD),
            picture(None, 70, 100, price) if price else None,
            text(9002, 138, 100, size=22),
            button(POPUP + 7002 + number, 128, 44, "guild_bless", size=(170, 60), colour="gold"),
            picture(8005, 128, 180, "panel_dark", size=(252, 356), opacity=150, visible=False, zorder=3)
            if number < 2
            else [
                picture(8006, 206, 330, "notice", size=(104, 36), visible=False),
                group(8007, 206, 330, 0, 0, visible=False, zorder=2),
            ],
        )

    return popup(
        880,
        540,
        kind(0, "candle_small", None),
        kind(1, "candle_tall", COIN),
        kind(2, "candle_great", "Kelda/image/mask/icon_crystal_29x46.png"),
        title="ui.guild.bless",
    )


def blessings():
    return popup(
        640,
        500,
        text(9000, 320, 370, size=22, box=(560, 90)),
        picture(None, 320, 220, "panel_dark", size=(560, 170)),
        text(9001, 320, 270, size=22, colour=GREEN),
        text(9002, 320, 226, size=20, colour=GREY),
        picture(None, 250, 178, COIN),
        text(9003, 330, 178, size=28, colour=GOLD),
        button(POPUP + 7002, 320, 78, "take", size=(220, 68), colour="gold"),
        toast(100000, 320, 240, width=600),
        title="ui.guild.blessings",
    )


# --- Buildings


def buildings():
    building = row(
        780,
        112,
        picture(8000, 64, 56, scaleX=0.85, scaleY=0.85),
        text(9000, 240, 88, size=24, box=(220, 32), align="left", colour=GOLD),
        text(9001, 440, 88, size=20, box=(140, 30), align="left"),
        text(9003, 470, 88, size=18, box=(200, 30), align="left", colour=GREY),
        rich(9002, 350, 38, 440, 60),
        group(
            8001, 685, 90, 160, 36, picture(None, 18, 18, "Kelda/image/mask/guild_shop_medal_52x53.png", scaleX=0.6, scaleY=0.6)
        ),
        text(9004, 706, 90, size=20),
        button(POPUP + 7002, 685, 38, "guild_build", size=(150, 58), colour="gold"),
        picture(8009, 64, 60, "lock", visible=False, zorder=2),
        button(POPUP + 7003, 685, 38, "guild_soon", size=(150, 58), visible=False, zorder=2),
    )
    points = [
        picture(None, 430, 512, "Kelda/image/mask/guild_shop_medal_52x53.png", scaleX=0.8, scaleY=0.8),
        text(9000, 530, 512, size=26, colour=GOLD),
    ]
    return popup(
        1160,
        640,
        keeper(160, 9001),
        points,
        table(620000, 720, 250, 780, 450, building),
        toast(100000, 720, 300),
        title="ui.guild.buildings",
        action=None,
    )


def building_info():
    def state(tag, y):
        lines = [rich(9000 + number, 280, 104 - 28 * number, 500, 28) for number in range(4)]
        return group(tag, 310, y, 560, 130, lines, panel="panel_dark")

    return popup(
        620,
        520,
        text(9000, 310, 474, size=28, colour=GOLD),
        text(9001, 310, 412, size=20, box=(540, 60)),
        state(20000, 300),
        state(30000, 150),
    )


def build():
    def cell(label, x, y, size=22, **look):
        return text(label, x, y, size=size, **look)

    comparison = group(
        20000,
        330,
        330,
        580,
        140,
        cell(9000, 250, 116, 18, colour=GREY),
        cell(9001, 450, 116, 18, colour=GREY),
        cell(9002, 80, 76, 20, colour=GREY),
        cell(9003, 80, 32, 20, colour=GREY),
        cell(9004, 250, 76),
        cell(9005, 450, 76, colour=GREEN),
        cell(9006, 250, 32),
        cell(9007, 450, 32, colour=GREEN),
        panel="panel_dark",
    )
    return popup(
        660,
        600,
        text(9000, 330, 556, size=28, colour=GOLD),
        text(9001, 330, 450, size=20, box=(580, 80)),
        comparison,
        [text(9002 + line, 330, 226 - 34 * line, size=22) for line in range(3)],
        button(POPUP + 7002, 330, 74, "guild_build", size=(220, 68), colour="gold"),
        toast(50000, 330, 300),
    )


# --- Raid

SPOTS = ((190, 170), (420, 260), (300, 430), (560, 480), (700, 300), (860, 170), (960, 400), (1120, 250))


def raid():
    spots = []
    for number, (x, y) in enumerate(SPOTS):
        own = element("MENUITEMSPRITE", tag=7003 + number, normalImage=f"{GUILD}spot{number + 1}.png", action=1)
        words = text(9000, 100, 20, size=18, box=(190, 30))
        spots += [
            element("ACTIONBUTTON", own, tag=POPUP, x=x, y=y),
            picture(8000 + number, x, y + 6, zorder=2),
            group((number + 1) * 10000, x, y - 74, 200, 40, words, panel="panel_dark", visible=False, zorder=3),
        ]
    # Clouds drift through the whole window.
    high = [picture(8000 + number, 0, 90 + 52 * number, f"{GUILD}cloud.png", opacity=110) for number in range(10)]
    low = [picture(8000 + number, 0, 140 + 260 * number, f"{GUILD}cloud_near.png", opacity=90) for number in range(2)]
    bubble = group(
        90000,
        880,
        560,
        420,
        120,
        picture(8000, 210, 60, "bubble", size=(420, 120)),
        text(9000, 210, 60, size=20, colour=INK, box=(380, 0)),
        visible=False,
        zorder=30,
    )
    return popup(
        1280,
        720,
        picture(None, 640, 360, f"{GUILD}raid_map.jpg"),
        group(10000, 640, 340, 1280, 640, spots, zorder=1),
        group(40000, 0, 0, 1, 1, high, zorder=2),
        group(50000, 0, 0, 1, 1, low, zorder=2),
        button(POPUP + 7011, 1080, 672, size=(64, 64), icon="icon_gift", visible=False, zorder=5),
        sign(POPUP + 7002, 1160, 672, "info", zorder=5),
        bubble,
        toast(100000, 640, 340),
        text(None, 640, 672, "ui.guild.raid", size=32, colour=GOLD, zorder=5),
        panel="panel_dark",
        action=None,
    )


def layouts():
    return {
        "GuildMainCampPopup.xml": camp(),
        "GuildMyCharacterListPopup.xml": my_heroes(),
        "GuildMercenaryRegisterPopup.xml": lend(),
        "GuildMercenaryReturnPopup.xml": come_home(),
        "GuildMercenaryRulePopup.xml": rule(),
        "GuildMainChurchPopup.xml": church(),
        "GuildBlessPopup.xml": bless(),
        "GuildBlessRulePopup.xml": blessings(),
        "GuildMainReinforcementPopup.xml": buildings(),
        "GuildReinforcementInfoPopup.xml": building_info(),
        "GuildReinforcementDetailPopup.xml": build(),
        "GuildReinforcementComingSoonPopup.xml": rule(),
        "GuildMainRaidPopup.xml": raid(),
        "GuildMainRaidRulePopup.xml": rule(),
    }
