"""Parts of the info popup that belong to single ways of growing, and their popups."""

from elements import CREAM, GOLD, GREEN, GREY, NOTHING, POPUP, button, group, picture, plate, popup
from elements import reward_parts, rich, row, sign, table, text, toast, toned

from . import items

SKILLS, INFO = 4000000, 5000000


def skill():
    """Closed ones have a lock and tell what opens them."""
    icon = group(10000, 50, 50, 80, 80, toned(8000, 40, 40), scaleX=0.8, scaleY=0.8)
    return group(
        10000,
        190,
        52,
        380,
        100,
        plate(SKILLS + 7004, 50, 50, (86, 86), normal="slot", chosen="row"),
        icon,
        picture(8003, 50, 50, "lock", visible=False, zorder=3),
        text(9000, 215, 76, size=20, box=(230, 28), align="left", colour=GOLD),
        picture(8000, 125, 46, "slot", size=(70, 30), visible=False),
        text(9001, 125, 46, size=18),
        picture(8001, 115, 18, "Kelda/image/mask/icon_coin_30x32.png", scaleX=0.7, scaleY=0.7, visible=False),
        text(9002, 175, 18, size=18),
        group(8002, 50, 20, 0, 0, zorder=4),
        sign(SKILLS + 7002, 345, 42, "plus", visible=False),
        text(9003, 235, 46, size=17, box=(270, 24), align="left"),
        text(9004, 235, 20, size=17, box=(270, 24), align="left"),
    )


def skill_pane():
    points = [
        text(None, 70, 24, "ui.point.type.10", size=18, box=(110, 28), align="left", colour=GREY),
        text(9000, 165, 24, size=22, colour=CREAM),
        text(9001, 245, 24, size=18, colour=GREY),
        button(INFO + 7008, 335, 26, "buy", size=(100, 46), colour="gold", visible=False),
    ]
    skills = table(510000, 195, 304, 384, 500, row(380, 104, skill()))
    return group(40000, 1050, 290, 390, 560, skills, points, panel="panel_dark", visible=False)


def skill_description():
    """Comes while the picture of a skill is held."""
    return group(
        50000,
        640,
        320,
        0,
        0,
        picture(8000, 0, 0, "notice", size=(460, 120)),
        text(9000, 0, 0, size=24, box=(420, 0), colour=GOLD),
        text(9001, 0, 0, size=20, box=(420, 0)),
        visible=False,
        zorder=20,
    )


def step_preview():
    """Comes while a step to the next star is held."""
    return group(
        90000,
        640,
        410,
        460,
        440,
        picture(8000, 130, 408, visible=False),
        picture(8001, 230, 408, visible=False),
        text(9000, 290, 408, size=22, colour=GOLD, visible=False),
        text(9001, 230, 374, size=20, colour=GREY),
        text(9002, 150, 184, size=17, box=(250, 340), align="right", valign="top"),
        text(9003, 355, 184, size=17, box=(130, 340), align="left", valign="top", colour=GREEN),
        panel="notice",
        visible=False,
        zorder=20,
    )


# --- Experience items for many heroes


def study_item():
    return row(
        310,
        104,
        plate(POPUP + 7006, 155, 52, (306, 100)),
        picture(8011, 155, 52, "row_selected", size=(306, 100), visible=False),
        picture(8000, 52, 52, scaleX=0.8, scaleY=0.8),
        picture(8001, 52, 52, scaleX=0.8, scaleY=0.8),
        picture(8002, 82, 24, scaleX=0.8, scaleY=0.8),
        text(9000, 205, 76, size=19, box=(190, 28), align="left", colour=GOLD),
        text(9001, 205, 48, size=17, box=(190, 24), align="left", colour=GREY),
        text(9002, 205, 22, size=20, box=(190, 26), align="left"),
        panel=None,
    )


def pupil(column, many=True):
    """One press gives one; held down, many."""
    offer = [
        button(POPUP + 7004 + column, 388, 50, "give_many", size=(96, 50)),
        text(9003, 190, 24, size=17, box=(124, 24), align="left"),
        text(9004, 285, 24, size=17, box=(100, 24), align="left", colour=GREY),
    ]
    return group(
        (column + 1) * 10000,
        225 + column * 450,
        84,
        444,
        164,
        picture(None, 222, 82, "row", size=(440, 160)),
        picture(8000, 66, 90, scaleX=0.85, scaleY=0.85),
        picture(8001, 66, 90, scaleX=0.85, scaleY=0.85),
        picture(8002, 66, 24, zorder=3, scaleX=0.75, scaleY=0.75),
        text(9000, 205, 138, size=20, box=(150, 28), align="left", colour=GOLD),
        picture(8003, 315, 138, scaleX=0.8, scaleY=0.8),
        text(9001, 145, 104, size=24),
        picture(None, 250, 104, "bar_back", size=(164, 24)),
        picture(8006, 172, 104, "bar_green", size=(156, 16), ax=0),
        group(8008, 66, 60, 0, 0, zorder=5),
        text(9002, 250, 78, size=18, colour=GREEN),
        rich(9005, 128, 52, 212, 26, ax=0),
        picture(8007, 98, 60, "check_on", visible=False, zorder=5, scaleX=0.7, scaleY=0.7),
        button(POPUP + 7002 + column, 388, 110, "give", size=(96, 56), colour="gold"),
        offer if many else None,
        visible=False,
    )


def training():
    heroes = row(900, 168, [pupil(column) for column in range(2)], panel=None)
    return popup(
        1264,
        640,
        text(9000, 800, 600, size=20, colour=GREY),
        table(560000, 172, 288, 312, 540, study_item()),
        table(550000, 790, 288, 900, 540, heroes),
        toast(40000, 632, 320),
        title="ui.growth.training",
    )


def soul_stones():
    """Where a hero's soul stones come from: maps, or what is told instead."""
    maps = table(570000, 310, 175, 584, 340, items.source_row())
    stone = group(10000, 90, 420, 120, 120, reward_parts(60, 60, count=False))
    source = group(30000, 310, 260, 620, 520, stone, maps, text(9000, 310, 200, size=24, box=(500, 120)))
    name = text(9000, 350, 440, size=26, box=(360, 36), align="left", colour=GOLD)
    count = text(9001, 350, 400, size=22, box=(360, 30), align="left")
    return popup(620, 520, group(10000, 310, 260, 620, 520, name, source, count), toast(100000, 310, 260, width=560))


# --- Stages: what has changed moves along with the effect


def growth_stage(panel):
    return popup(
        1280,
        720,
        picture(None, 640, 360, "blackpoint.png", scaleX=1280, scaleY=720, opacity=130),
        group(8000, 640, 360, 0, 0, zorder=1),
        text(9000, 310, 250, size=26, zorder=30),
        panel,
        button(POPUP + 7002, 890, 60, "ok", size=(220, 68), colour="gold", zorder=5),
        close=False,
        panel=NOTHING,
        action=None,
    )


def new_skill(tag):
    return group(
        tag,
        280,
        62,
        520,
        100,
        picture(8000, 56, 50, scaleX=0.8, scaleY=0.8),
        text(9000, 315, 66, size=22, box=(400, 30), align="left", colour=GOLD),
        text(9001, 315, 32, size=19, box=(400, 30), align="left"),
        visible=False,
    )


def new_grade():
    rows = [
        [
            text(9010 + line, 150, 310 - line * 54, size=22, box=(230, 32), align="left", colour=GREY),
            text(9000 + line, 320, 310 - line * 54, size=22),
            picture(None, 390, 310 - line * 54, "arrow_next", scaleX=0.5, scaleY=0.5),
            text(9005 + line, 460, 310 - line * 54, size=24, colour=GREEN),
        ]
        for line in range(5)
    ]
    parts = [text(None, 280, 456, "ui.growth.grade", size=32, colour=GOLD), group(10000, 280, 285, 560, 360, rows)]
    return growth_stage(group(10000, 900, 390, 560, 500, parts, new_skill(20000), panel="panel"))


def new_star():
    rows = [
        group(
            (line + 1) * 10000,
            280,
            316 - line * 42,
            560,
            40,
            text(9000, 130, 20, size=20, box=(230, 30), align="left", colour=GREY),
            text(9001, 300, 20, size=20),
            picture(None, 356, 20, "arrow_next", scaleX=0.4, scaleY=0.4),
            text(9002, 415, 20, size=20, colour=GREEN),
            text(9003, 500, 20, size=18, colour=GREEN),
            visible=False,
        )
        for line in range(7)
    ]
    parts = [text(None, 280, 456, "ui.growth.star", size=32, colour=GOLD), group(10000, 280, 265, 560, 360, rows)]
    return growth_stage(group(10000, 900, 390, 560, 500, parts, new_skill(100000), panel="panel"))


def layouts():
    return {
        "ExpItemListPopup.xml": training(),
        "CharacterSoulInfoPopup.xml": soul_stones(),
        "PopupEffectUpgrade.xml": new_grade(),
        "PopupEffectEvolution.xml": new_star(),
    }
