"""What stands around every screen: the top bar and the side menu; and the stage for a new level."""

from elements import GOLD, INK, NOTHING, POPUP, button, clear, group, picture, plate, popup, rich, sign, text, toast

from . import town

TOP, SIDE = 1000000, 23000000
ICONS = "Kelda/image/mask/"


def currency(tag, x, icon, more):
    parts = group(
        10000,
        110,
        28,
        220,
        56,
        picture(None, 110, 28, "slot", size=(210, 48)),
        picture(8000, 28, 28, ICONS + icon),
        text(9000, 110, 28, size=20),  # has room for 999,999,999
        sign(TOP + more, 195, 28, "plus", scaleX=0.6, scaleY=0.6),
    )
    return group(tag, x, 28, 220, 56, parts)


def stamina(tag, x):
    """Held down it tells when the next point comes."""
    parts = group(
        10000,
        110,
        28,
        220,
        56,
        picture(None, 110, 28, "slot", size=(210, 48)),
        plate(TOP + 7005, 110, 28, (210, 48), normal="slot", chosen="row"),
        picture(8000, 28, 28, ICONS + "ui_attend_wing.png", scaleX=0.6, scaleY=0.6),
        picture(8001, 28, 28, ICONS + "pvp_medal_52x53.png", scaleX=0.6, scaleY=0.6, visible=False),
        picture(8002, 28, 28, ICONS + "tower_medal_52x53.png", scaleX=0.6, scaleY=0.6, visible=False),
        picture(8003, 28, 28, ICONS + "guild_shop_medal_52x53.png", scaleX=0.6, scaleY=0.6, visible=False),
        picture(8004, 28, 28, ICONS + "pvp3_point_52x53.png", scaleX=0.6, scaleY=0.6, visible=False),
        picture(8005, 28, 28, ICONS + "icon_guildwar_point.png", scaleX=0.6, scaleY=0.6, visible=False),
        text(9000, 118, 28, size=22),
        rich(9001, 118, 28, 140, 32, ax=0),
        text(9004, 140, 28, size=26, visible=False),
    )
    return group(tag, x, 28, 220, 56, parts)


def profile():
    experience = group(
        10000,
        215,
        24,
        170,
        26,
        picture(None, 85, 13, "bar_back", size=(172, 28)),
        picture(8001, 5, 13, "Kelda/image/lua/BR_expBar.png", ax=0),
        text(9000, 130, 35, size=14),
    )
    return group(
        10000,
        170,
        655,
        320,
        110,
        picture(None, 160, 55, "panel_dark", size=(320, 110)),
        picture(8002, 60, 55, scaleX=0.85, scaleY=0.85),
        picture(8003, 60, 55, scaleX=0.85, scaleY=0.85),
        picture(None, 26, 24, "slot", size=(44, 40)),
        text(9003, 26, 24, size=20, colour=GOLD),
        text(9004, 215, 86, size=22, box=(180, 30), align="left"),
        picture(8004, 140, 56, "star_on", scaleX=0.7, scaleY=0.7),
        text(9001, 168, 56, size=20, colour=GOLD),
        experience,
    )


def top_bar():
    """The town shows the player where other screens have a way back."""
    in_town = group(10000, 640, 360, 1280, 720, profile(), town.menu(), visible=False)
    way_back = sign(TOP + 7000, 48, 680, "back")
    elsewhere = group(20000, 640, 360, 1280, 720, picture(None, 640, 675, "title_bar"), way_back)
    currencies = group(
        30000,
        790,
        680,
        720,
        56,
        button(TOP + 7006, 28, 28, size=(88, 88), icon="icon_chat", scaleX=0.65, scaleY=0.65),
        currency(10000, 174, "icon_coin_30x32.png", 7003),
        currency(20000, 398, "icon_crystal_29x46.png", 7004),
        stamina(30000, 622),
    )
    lines = [text(9000 + number, 190, 130 - number * 33, size=20, colour=INK) for number in range(4)]
    recharge = group(40000, 1000, 560, 380, 160, lines, panel="bubble", visible=False, zorder=10)
    return [group(10000, 640, 360, 1280, 720, elsewhere, in_town, currencies, recharge), toast(20000, 640, 360)]


def side_menu():
    """Its entries fold into the button that opens it; a press beside them folds them too."""
    entries = [
        group(
            (number + 1) * 10000,
            63,
            0,
            96,
            96,
            button(SIDE + 7004 + number, 48, 48, size=(88, 88), icon=f"icon_{name}"),
            picture(None, 48, -6, "blackpoint.png", scaleX=96, scaleY=20, opacity=110),
            text(None, 48, -6, f"ui.menu.{name}", size=16),
            picture(8001, 48, 48, "row_selected", size=(96, 96), visible=False, zorder=-1),
            picture(8000, 84, 84, "red_dot", visible=False),
        )
        for number, name in enumerate(("heroes", "bag", "quests", "missions", "settings"))
    ]
    opened = group(20000, 63, 50, 126, 100, sign(SIDE + 7003, 63, 88, "up"), entries, visible=False)
    dot = picture(8000, 90, 114, "red_dot", visible=False, zorder=1)
    closed = group(10000, 63, 50, 126, 100, sign(SIDE + 7002, 63, 88, "menu"), dot)
    beside = clear(SIDE + 7001, 640, 360, 1280, 720, name="blackpoint.png", opacity=90, visible=False)
    return [beside, group(10000, 1217, 642, 126, 100, opened, closed)]


def stage(*children):
    """An effect before a dark screen, and the button that comes when it has been seen."""
    return popup(
        1280,
        720,
        picture(8001, 640, 360, "blackpoint.png", opacity=0),
        group(8000, 640, 360, 0, 0, zorder=1),
        children,
        button(POPUP + 7002, 640, 38, "ok", colour="gold", visible=False, zorder=2),
        close=False,
        panel=NOTHING,
        action=None,
    )


def layouts():
    name = text(9000, 640, 360, size=40, colour=GOLD, visible=False)
    return {
        "MainUIMenuTest.xml": top_bar(),
        "UI_RifhtTop_Menu.xml": side_menu(),
        "PopupEffectTeamRank.xml": stage(),
        "PopupEffectUnlockContents.xml": stage(picture(8002, 640, 360, scaleX=2, scaleY=2, visible=False), name),
    }
