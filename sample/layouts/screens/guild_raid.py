"""A raid spot: the boss with its life, who fights it, what it drops, and the helps that run."""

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
    hero_box,
    picture,
    popup,
    row,
    sign,
    table,
    table_or_words,
    text,
    toast,
)

MAIN, HELPS = 2000000, 3000000
RAID = "Kelda/image/guild/raid_"


def item(x, y, scale=0.7):
    parts = [picture(part, 60, 60) for part in (8000, 8001)]
    return group(10000, x, y, 120, 120, parts, picture(8002, 96, 24), scaleX=scale, scaleY=scale)


def life():
    """The line below is the next one: it shows where the upper one is gone."""
    lines = group(10000, 26, 22, 600, 26, picture(8001, 0, 13, ax=0), picture(8000, 0, 13, ax=0, zorder=1), scaleX=0.84, ax=0)
    return group(
        90000,
        470,
        520,
        640,
        80,
        picture(None, 320, 22, "bar_back", size=(604, 34)),
        lines,
        text(9000, 320, 22, size=22, zorder=2),
        picture(8005, 560, 60),
    )


def buffs():
    places = [
        [
            picture(8009 + kind, 56 + 96 * kind, 66, f"Kelda/image/face/raid_buff_{kind}.jpg", scaleX=0.6, scaleY=0.6),
            text(9000 + kind, 56 + 96 * kind, 18, size=17, box=(94, 24)),
            clear(HELPS + 7002 + kind, 56 + 96 * kind, 60, 90, 100, zorder=2),
        ]
        for kind in range(5)
    ]
    return group(120000, 470, 72, 496, 120, places, panel="panel_dark", visible=False, zorder=3)


def state():
    """How it stands, what a victory brings, and the way to wake the boss again."""
    return group(
        30000,
        1060,
        470,
        400,
        180,
        group(10000, 200, 150, 380, 40, picture(8001, 190, 20)),
        text(9000, 130, 108, size=20, box=(230, 30), colour=GREY),
        text(9001, 300, 108, size=22, box=(170, 30), colour=GOLD),
        picture(None, 90, 50, "Kelda/image/mask/guild_shop_medal_52x53.png", scaleX=0.8, scaleY=0.8),
        text(9002, 140, 50, size=26),
        button(MAIN + 7002, 300, 48, "raid_wake", size=(170, 60), colour="green"),
        panel="panel_dark",
    )


def fighter():
    return group(
        70000,
        210,
        410,
        330,
        90,
        picture(8000, 46, 45, scaleX=0.7, scaleY=0.7),
        picture(8001, 46, 45, scaleX=0.7, scaleY=0.7, zorder=1),
        text(9002, 46, 14, size=16, zorder=2),
        text(9000, 206, 58, size=22, box=(230, 30), align="left"),
        text(9001, 206, 28, size=18, box=(230, 26), align="left", colour=GREEN),
        panel="panel_dark",
        visible=False,
    )


def spot():
    drop = row(380, 100, item(56, 50), text(9000, 200, 50, size=22), picture(8000, 320, 50, "check_on", visible=False))
    story = element("LAYOUT", text(9000, 180, 60, size=19, box=(350, 0), align="left"), tag=10000, w=360, h=70)
    room = {"w": 360, "h": 70, "inner_w": 360, "inner_h": 70}
    scroll = element("SCROLLVIEW", story, tag=10000, x=20, y=8, direction="vertical", **room)
    bubble = group(
        50000,
        0,
        0,
        0,
        0,
        picture(None, 690, 420, "bubble", size=(330, 110)),
        text(9000, 690, 424, size=20, colour=INK, box=(290, 80)),
        zorder=3,
    )
    stages = [group(8000 + number, 460, 190, 0, 0, scaleX=2.4, scaleY=2.4) for number in range(1, 9)]
    panel = group(
        10000,
        640,
        320,
        1280,
        640,
        picture(8001, 640, 320),
        picture(8000, 470, 300),
        group(110000, 0, 0, 0, 0, stages),
        group(10000, 220, 586, 400, 60, picture(8000, 200, 30)),
        life(),
        bubble,
        clear(MAIN + 7007, 460, 270, 300, 260, zorder=2),
        fighter(),
        buffs(),
        state(),
        group(40000, 1060, 330, 400, 86, scroll, panel="panel_dark"),
        group(60000, 1060, 178, 400, 208, table(500000, 200, 104, 380, 196, drop), panel="panel_dark"),
        group(
            20000,
            120,
            210,
            220,
            60,
            text(9000, 110, 30, size=20, box=(210, 30)),
            button(MAIN + 7008, 110, 86, "raid_more", size=(190, 56), colour="green", visible=False),
            panel="panel_dark",
        ),
        button(MAIN + 7003, 120, 130, "raid_fight", size=(210, 84), colour="red"),
        button(MAIN + 7006, 120, 54, "raid_advice", size=(190, 58)),
        button(MAIN + 7005, 960, 40, "raid_queue", size=(190, 60), colour="gold"),
        button(MAIN + 7004, 1160, 40, "raid_ranking", size=(190, 60)),
        toast(100000, 640, 330),
    )
    return group(10000, 640, 320, 1280, 640, panel, toast(100000, 640, 330))


# --- Popups


def help_for_sale():
    return popup(
        620,
        480,
        group(
            10000,
            310,
            270,
            560,
            280,
            picture(8000, 90, 190),
            text(9000, 350, 226, size=28, box=(380, 40), align="left", colour=GOLD),
            text(9001, 350, 170, size=20, box=(380, 70), align="left"),
            picture(None, 280, 60, "slot", size=(220, 60)),
            text(9002, 280, 60, size=24),
            picture(None, 482, 60, "Kelda/image/mask/icon_crystal_29x46.png", scaleX=0.8, scaleY=0.8),
            text(9003, 526, 60, size=24),
        ),
        sign(POPUP + 7003, 170, 190, "left"),
        sign(POPUP + 7004, 450, 190, "right"),
        button(POPUP + 7005, 200, 74, "raid_longest", size=(180, 64)),
        button(POPUP + 7002, 420, 74, "buy", size=(200, 68), colour="gold"),
    )


def member_parts(y, name_width=260):
    return [
        text(9002, 40, y, size=26, colour=GOLD),
        picture(8000, 110, y, scaleX=0.65, scaleY=0.65),
        picture(8001, 110, y, scaleX=0.65, scaleY=0.65, zorder=1),
        text(9000, 110, y - 28, size=16, zorder=2),
        text(9001, 160 + name_width // 2, y, size=22, box=(name_width, 30), align="left"),
    ]


def ranking():
    share = group(10000, 590, 30, 220, 20, picture(None, 110, 10, "bar_back", size=(220, 18)), picture(8001, 0, 10, f"{RAID}bar.png", ax=0, zorder=1))
    entry = row(900, 90, member_parts(45), text(9003, 590, 60, size=20), share, text(9004, 800, 45, size=24, colour=GOLD))
    return popup(980, 620, table_or_words(550000, 490, 270, 900, 500, entry), title="ui.guild.raid.ranking", action=None)


def advice():
    skill = row(
        460,
        110,
        picture(8000, 58, 55, scaleX=0.8, scaleY=0.8),
        text(9000, 280, 82, size=20, box=(320, 28), align="left", colour=GOLD),
        text(9001, 280, 40, size=17, box=(320, 50), align="left"),
    )
    helper = row(150, 150, hero_box(10000, 75, 72))
    return popup(
        820,
        600,
        text(9000, 390, 550, size=22, box=(660, 40), colour=GOLD),
        text(9001, 410, 480, size=20, box=(740, 80)),
        table(580000, 280, 220, 460, 380, skill),
        text(None, 650, 420, "ui.guild.raid.helpers", size=20, box=(240, 30), colour=GREEN),
        table(590000, 650, 205, 150, 350, helper),
        action=None,
    )


def queue():
    waiting = row(
        440,
        90,
        picture(8004, 220, 45, "row_selected", size=(436, 86), visible=False),
        text(9000, 34, 45, size=26, colour=GOLD),
        picture(8000, 96, 48, scaleX=0.65, scaleY=0.65),
        picture(8001, 96, 48, scaleX=0.65, scaleY=0.65, zorder=1),
        text(9001, 96, 18, size=16, zorder=2),
        text(9002, 284, 58, size=20, box=(270, 28), align="left"),
        text(9003, 284, 26, size=16, box=(270, 24), align="left", colour=GREEN),
    )
    thing = row(
        600,
        110,
        picture(8004, 300, 55, "row_selected", size=(596, 106), visible=False),
        item(60, 55, 0.75),
        text(9000, 220, 76, size=20, box=(210, 50), align="left"),
        text(9001, 220, 30, size=18, box=(210, 28), align="left", colour=GREEN),
        text(9002, 352, 55, size=24, colour=GOLD),
        button(POPUP + 7004, 430, 55, "show", size=(104, 54)),
        button(POPUP + 7003, 540, 55, "raid_reserve", size=(108, 54), colour="gold"),
        button(POPUP + 7002, 540, 55, "raid_give_up", size=(108, 54), colour="red", visible=False),
    )
    return popup(
        1140,
        640,
        text(None, 570, 540, "ui.guild.raid.reward.guild", size=19, box=(1040, 30), colour=GREY),
        table(570000, 344, 260, 600, 500, thing),
        table(560000, 884, 260, 440, 500, waiting),
        toast(100000, 570, 300),
        title="ui.guild.raid.reward.guild.title",
        action=None,
    )


def layouts():
    return {
        "GuildRaidUI.xml": spot(),
        "GuildMainRaidBuffPopup.xml": help_for_sale(),
        "GuildMainRaidAttackRankPopup.xml": ranking(),
        "GuildMainRaidAttackInfoPopup.xml": advice(),
        "GuildMainRaidRewardOrderPopup.xml": queue(),
    }
