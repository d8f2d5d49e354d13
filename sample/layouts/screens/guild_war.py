"""The guild war's lobby: enemies, the war, the castles' defenders, finished wars."""

from elements import (
    GOLD,
    GREEN,
    GREY,
    POPUP,
    button,
    element,
    group,
    picture,
    plate,
    popup,
    rich,
    row,
    sign,
    table,
    table_or_words,
    text,
    toast,
)

from .guild import emblem, spinner

WAR = "Kelda/image/guild/war_"
MAIN, CASTLES, ENEMIES, FIGHT, HISTORY = 2000000, 3000000, 4000000, 5000000, 6000000
# Main Castle, east, west, south and north gate, watchtower, bridge; battlefield and lobby show them alike.
PLACES = ((640, 330), (975, 385), (305, 385), (640, 185), (640, 478), (1090, 235), (190, 235))


def lines(first, x, y, count, width=400, step=34):
    return [rich(first + number, x, y - step * number, width, 32) for number in range(count)]


def page(view, *children, **look):
    return group((view + 1) * 10000, 640, 270, 1280, 540, *children, visible=view == 2, **look)


# --- Views


def bar():
    """Of two buttons at one place the gold one stands for the open view."""
    places = (
        (170, 7002, "blue", "war_enemies"),
        (170, 7008, "gold", "war_enemies"),
        (170, 7003, "red", "war_now"),
        (370, 7004, "blue", "war_castles"),
        (370, 7009, "gold", "war_castles"),
        (570, 7005, "blue", "war_history"),
        (570, 7010, "gold", "war_history"),
    )
    return group(
        90000,
        640,
        590,
        1280,
        80,
        [button(MAIN + own, x, 40, caption, (190, 58), colour) for x, own, colour, caption in places],
        picture(None, 800, 40, "notice", size=(230, 50)),
        text(9000, 800, 40, size=22, box=(220, 30)),
        sign(MAIN + 7007, 942, 40, "plus"),
        button(MAIN + 7006, 1060, 40, "war_summon", size=(160, 58), colour="green"),
        sign(MAIN + 7011, 1190, 40, "info"),
    )


def enemies():
    enemy = row(
        1120,
        130,
        emblem(10000, 80, 65),
        picture(None, 160, 96, "star_on", scaleX=0.7, scaleY=0.7),
        text(9000, 192, 96, size=22, colour=GOLD),
        rich(9001, 430, 96, 420, 34),
        rich(9002, 430, 40, 420, 34),
        rich(9003, 780, 96, 260, 34),
        rich(9004, 780, 40, 260, 34),
        button(ENEMIES + 7002, 1010, 65, "war_look", size=(170, 64), colour="gold"),
    )
    return page(0, table(500000, 640, 265, 1120, 500, enemy), spinner(8000, 640, 280))


def war():
    def side(tag, x, caption, colour):
        return group(
            tag,
            x,
            300,
            320,
            330,
            picture(None, 160, 290, f"Kelda/ko/image/mask/{caption}.png"),
            [picture(part, 160, 180, scaleX=1.7, scaleY=1.7) for part in (8000, 8001, 8002)],
            text(9000, 160, 50, size=26, box=(300, 64), colour=colour),
            panel="panel_dark",
        )

    return page(
        1,
        picture(None, 640, 270, f"{WAR}eve.jpg"),
        side(10000, 240, "txt_defense", (150, 190, 255)),
        side(20000, 1040, "txt_offense", (255, 190, 110)),
        picture(None, 640, 400, "notice", size=(320, 110)),
        text(9000, 640, 430, size=24),
        text(9001, 640, 384, size=44, colour=GOLD),
        button(FIGHT + 7003, 640, 250, "war_heroes", size=(280, 76), colour="green", visible=False),
        button(FIGHT + 7004, 640, 250, "war_enter", size=(280, 76), colour="red", visible=False),
        button(FIGHT + 7002, 640, 160, "war_help", size=(280, 70)),
    )


def defence():
    def castle(number, x, y):
        owner = group(
            10000,
            100,
            58,
            200,
            60,
            picture(None, 100, 30, "notice", size=(196, 52)),
            picture(8000, 30, 30, scaleX=0.42, scaleY=0.42),
            picture(8001, 30, 30, scaleX=0.42, scaleY=0.42, zorder=1),
            text(9000, 126, 42, size=18, box=(136, 24)),
            text(9001, 126, 18, size=18, colour=GOLD),
            visible=False,
        )
        face = f"{WAR}castle{number}.png"
        own = element("MENUITEMSPRITE", tag=7002 + number, normalImage=face, action=1)
        return group(
            (number + 1) * 10000,
            x,
            y - 30,
            200,
            150,
            element("ACTIONBUTTON", own, tag=CASTLES, x=100, y=78),
            picture(8001, 100, 14, zorder=3),
            owner,
        )

    field = group(10000, 640, 270, 1280, 540, [castle(number, x, y) for number, (x, y) in enumerate(PLACES)])
    return page(2, picture(None, 640, 270, f"{WAR}field.jpg"), field, spinner(8000, 640, 280))


def history():
    finished = row(
        1120,
        130,
        emblem(10000, 80, 65),
        picture(None, 160, 96, "star_on", scaleX=0.7, scaleY=0.7),
        text(9000, 192, 96, size=22, colour=GOLD),
        rich(9001, 430, 96, 420, 34),
        rich(9002, 430, 40, 420, 34),
        picture(8002, 720, 96),
        rich(9003, 740, 40, 240, 34),
        picture(8001, 908, 65),
        text(9004, 1030, 100, size=18, box=(160, 26), colour=GREY),
        button(HISTORY + 7002, 1030, 50, "show", size=(150, 58)),
    )
    return page(3, table_or_words(510000, 640, 265, 1120, 500, finished), spinner(8000, 640, 280))


def lobby():
    panel = group(10000, 640, 320, 1280, 640, enemies(), war(), defence(), history(), bar())
    return [group(10000, 640, 320, 1280, 640, panel), toast(100000, 640, 330)]


# --- Popups


def enemy():
    return popup(
        760,
        590,
        group(
            10000,
            380,
            300,
            700,
            440,
            picture(None, 130, 270, "panel_dark", size=(230, 320)),
            emblem(10000, 130, 300, 1.8),
            picture(None, 112, 170, "star_on", scaleX=0.8, scaleY=0.8),
            text(9000, 150, 170, size=24, colour=GOLD),
            lines(9001, 475, 410, 7, 420, 44),
            text(9008, 350, 70, size=24, box=(660, 60)),
        ),
        button(POPUP + 7002, 380, 70, "war_declare", size=(260, 72), colour="red"),
        title="ui.guild.war.title",
    )


def heroes(slots=5, gap=126):
    return [hero(number + 1, 70 + gap * number, 80) for number in range(slots)]


def hero(number, x, y, *marks, press=None, scale=1):
    """As `guild::showHero` fills it: the level is text 9000."""
    under = plate(press, 60, 72, (116, 116), "slot", "slot") if press else None
    back = None if press else picture(None, 60, 72, "slot", size=(112, 112))
    parts = [picture(8000, 60, 72), picture(8001, 60, 72), picture(8002, 60, 18), text(9000, 28, 118, size=20)]
    return group(number * 10000, x, y, 120, 140, under, back, parts, marks, scaleX=scale, scaleY=scale)


def owner(x, y):
    return group(
        20000,
        x,
        y,
        100,
        100,
        picture(8000, 50, 50, scaleX=0.8, scaleY=0.8),
        picture(8001, 50, 50, scaleX=0.8, scaleY=0.8, zorder=1),
    )


def castle_popup(held, press, caption):
    """Of a castle that somebody holds, or a free one with its button."""
    free = group(
        20000,
        360,
        210,
        720,
        400,
        text(None, 360, 250, "ui.guild.war.castle.free", size=24, box=(640, 60)),
        button(press, 360, 130, caption, size=(260, 72), colour="gold"),
        visible=False,
    )
    return popup(
        780,
        530,
        picture(8000, 390, 488),
        group(10000, 390, 230, 720, 420, held, free),
        toast(100000, 390, 270),
        action=None,
    )


def castle():
    held = group(
        10000,
        360,
        210,
        720,
        360,
        picture(None, 360, 230, "panel_dark", size=(690, 190)),
        group(10000, 360, 236, 660, 160, heroes()),
        owner(80, 70),
        text(9000, 270, 90, size=24, box=(250, 32), align="left"),
        rich(9001, 285, 52, 280, 30),
        button(POPUP + 7002, 500, 70, "war_change", size=(150, 62), colour="green"),
        button(POPUP + 7003, 650, 70, "war_remove", size=(130, 62), colour="red"),
    )
    return castle_popup(held, POPUP + 7004, "war_defend")


def choice():
    """A defender's mark is a shield, a chosen hero's a tick."""
    slots = [
        hero(
            place + 1,
            72 + 134 * place,
            80,
            picture(8004, 96, 108, f"{WAR}shield.png", visible=False, zorder=3),
            picture(8005, 60, 72, "check_on", visible=False, zorder=3, scaleX=1.3, scaleY=1.3),
            press=POPUP + 7002 + place,
        )
        for place in range(7)
    ]
    return popup(
        1040,
        640,
        text(9000, 500, 590, size=24, colour=GOLD, box=(860, 36)),
        group(10000, 520, 330, 980, 450, table(560000, 490, 225, 944, 440, row(944, 160, slots, panel=None))),
        button(POPUP + 7010, 520, 62, "war_enter", size=(260, 72), colour="red", visible=False),
        button(POPUP + 7011, 520, 62, "save", size=(260, 72), colour="gold"),
        toast(100000, 520, 320),
        action=None,
    )


def helps():
    """The fifth is not for sale yet."""
    rows = [
        group(
            kind * 10000,
            128 + 200 * (kind - 1),
            205,
            190,
            330,
            picture(None, 95, 165, "panel_dark", size=(186, 326)),
            picture(None, 95, 240, f"{WAR}help{kind}.png"),
            text(None, 95, 160, f"@+id/guildwar.buff.{kind}", size=22),
            picture(None, 62, 116, "Kelda/image/mask/icon_crystal_29x46.png", scaleX=0.7, scaleY=0.7),
            text(9002, 112, 116, size=24, colour=GOLD),
            button(POPUP + 7001 + kind, 95, 50, "buy", size=(150, 60), colour="gold"),
            picture(8003, 95, 165, "row_selected", size=(186, 326), visible=False),
            picture(8004, 95, 240, "check_on", visible=False, zorder=3, scaleX=1.5, scaleY=1.5),
        )
        for kind in range(1, 5)
    ]
    return popup(860, 450, rows, title="ui.guild.war.helps", action=None)


def result():
    def side(tag, x, members):
        member = row(
            530,
            50,
            text(9000, 120, 25, size=19, box=(210, 28), align="left"),
            text(9001, 320, 25, size=18, box=(170, 28)),
            text(9002, 465, 25, size=18, box=(110, 28), colour=GREEN),
        )
        return group(
            tag,
            x,
            290,
            560,
            560,
            picture(None, 280, 465, "panel_dark", size=(540, 170)),
            emblem(10000, 70, 470, 1.1),
            text(9000, 300, 520, size=24, box=(300, 34), align="left", colour=GOLD),
            rich(9001, 300, 476, 300, 34),
            text(9002, 300, 430, size=18, box=(300, 28), align="left", colour=GREEN),
            picture(8003, 470, 500),
            table(members, 280, 190, 530, 360, member),
        )

    sides = group(10000, 590, 300, 1160, 580, side(10000, 295, 580000), side(20000, 865, 590000))
    return popup(1180, 670, sides, title="ui.guild.war.result", action=None)


def rules():
    width, height = 700, 420
    labels = [text(9000 + line, width // 2, 0, size=22, box=(640, 0), align="left") for line in range(20)]
    inner = element("LAYOUT", group(10000, 0, 0, 0, 0, labels, ax=0, ay=0), tag=10000, w=width, h=height)
    room = {"w": width, "h": height, "inner_w": width, "inner_h": height}
    view = element("SCROLLVIEW", inner, tag=20000, x=40, y=40, direction="vertical", **room)
    return popup(780, 560, view, title="ui.guild.war.rules")


def layouts():
    return {
        "GuildWarMenuUI.xml": lobby(),
        "GuildWarEnemyDetailPopup.xml": enemy(),
        "GuildWarDefenseDeckInfoPopup.xml": castle(),
        "GuildWarSelectDeckPopup.xml": choice(),
        "GuildWarBuyBuffPopup.xml": helps(),
        "GuildWarHistoryDetailPopup.xml": result(),
        "GuildWarRulePopup.xml": rules(),
    }
