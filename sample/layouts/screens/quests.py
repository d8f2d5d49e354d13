"""Today's quests, and the missions of a lifetime with the hero collection."""

from elements import GOLD, GREEN, GREY, INK, POPUP, button, clear, group, hero_box, picture, plate, popup, reward_parts, row
from elements import tab, table, text, toast

ROW, TABS, KEEPER = 2000000, 3000000, 11000000
WIDTH = 860


def keeper(*more):
    """On the left, with what is said."""
    return [
        picture(None, 180, 60, "shadow", scaleX=1.8),
        group(8002, 180, 212, 0, 0, scaleX=1.15, scaleY=1.15),
        clear(KEEPER + 7002, 180, 212, 260, 360),
        picture(None, 180, 520, "bubble", size=(320, 130)),
        text(9000, 180, 520, size=20, box=(290, 116), colour=INK),
        more,
    ]


def rewards():
    def box(tag, x):
        return group(tag, x, 64, 120, 120, reward_parts(60, 60, count=False), scaleX=0.62, scaleY=0.62)

    return [box(20000, 506), text(9003, 506, 20, size=18), box(30000, 592), text(9004, 592, 20, size=18)]


def quest_row():
    press = {"size": (160, 62)}
    return row(
        WIDTH,
        128,
        group(10000, 62, 64, 0, 0, group(8003, 0, 0, 0, 0)),
        text(9000, 284, 96, size=24, box=(330, 32), align="left", colour=GOLD),
        text(9001, 284, 58, size=18, box=(330, 46), align="left"),
        text(9002, 284, 20, size=19, box=(330, 26), align="left", colour=GREEN),
        text(9005, 284, 20, size=19, box=(330, 26), align="left", colour=GREY),
        rewards(),
        button(ROW + 7002, 752, 64, "take", colour="gold", visible=False, **press),
        button(ROW + 7003, 752, 64, "go", **press),
        button(ROW + 7005, 752, 64, "tickets", colour="green", visible=False, **press),
        button(ROW + 7006, 752, 64, "tickets", colour="green", visible=False, **press),
        picture(8005, WIDTH // 2, 64, "row_selected", size=(WIDTH - 4, 124), visible=False, zorder=-1),
    )


def daily():
    inside = group(
        10000,
        640,
        320,
        1280,
        640,
        keeper(),
        picture(None, 810, 308, "panel", size=(900, 600)),
        text(None, 810, 574, "ui.quests.daily", size=30, colour=GOLD),
        table(500000, 810, 282, WIDTH, 530, quest_row()),
    )
    return [group(10000, 640, 320, 1280, 640, inside), toast(20000, 640, 330)]


# --- Missions


def mission_row():
    return row(
        WIDTH,
        128,
        group(10000, 62, 64, 120, 120, reward_parts(60, 60, count=False), scaleX=0.8, scaleY=0.8),
        text(9000, 290, 96, size=24, box=(330, 32), align="left", colour=GOLD),
        text(9001, 290, 58, size=18, box=(330, 46), align="left"),
        text(9002, 290, 20, size=19, box=(330, 26), align="left", colour=GREEN),
        rewards(),
        button(ROW + 7003, 752, 64, "mission_open", size=(160, 62), colour="blue"),
        button(ROW + 7002, 752, 64, "take", size=(160, 62), colour="gold", visible=False),
        picture(8005, WIDTH // 2, 64, "row_selected", size=(WIDTH - 4, 124), visible=False, zorder=-1),
    )


def gift(tag, x, y, words, scale=0.5):
    box = group(tag, x, y, 120, 120, reward_parts(60, 60, count=False), scaleX=scale, scaleY=scale)
    return [box, text(words, x, y - 42 * scale * 2, size=17)]


def archive_row():
    heroes = [hero_box((slot + 1) * 10000, 236 + slot * 74, 50, 0.56, visible=False) for slot in range(6)]
    return row(
        WIDTH,
        154,
        plate(ROW + 7002, WIDTH // 2, 77, (WIDTH - 4, 150), zorder=-1),
        text(9000, 190, 130, size=23, box=(350, 30), align="left", colour=GOLD),
        group(8003, 92, 64, 0, 0),
        picture(None, 540, 130, "bar_back", size=(300, 24)),
        picture(8005, 394, 130, "bar_gold", size=(292, 16), ax=0),
        text(9005, 540, 130, size=17),
        heroes,
        [gift(8000 + slot + 10, 690 + slot * 66, 74, 9002 + slot) for slot in range(3)],
        picture(8007, 820, 130, "check_on", visible=False, zorder=5),
    )


def missions():
    achievements = group(20000, 0, 0, 0, 0)
    collection = group(
        30000,
        0,
        0,
        0,
        0,
        table(510000, 810, 236, WIDTH, 430, archive_row()),
        text(9001, 460, 484, size=20, box=(150, 30), align="left"),
        picture(None, 700, 484, "bar_back", size=(330, 30)),
        picture(8001, 539, 484, "bar_gold", size=(322, 20), ax=0),
        text(9000, 700, 484, size=19),
        text(9002, 0, 0, visible=False),
        picture(None, 1010, 484, "Kelda/image/mask/collection_medal_icon.png", scaleX=0.8, scaleY=0.8),
        text(9003, 1090, 484, size=22, box=(120, 30), align="left"),
        visible=False,
    )
    inside = group(
        10000,
        640,
        320,
        1280,
        640,
        keeper(),
        picture(None, 810, 288, "panel", size=(900, 560)),
        tab(TABS + 7002, 500, 592, "missions_tab", size=(230, 60)),
        tab(TABS + 7003, 740, 592, "collection_tab", size=(230, 60)),
        picture(8004, 604, 612, "red_dot", visible=False, zorder=5),
        picture(8005, 844, 612, "red_dot", visible=False, zorder=5),
        achievements,
        table(500000, 810, 282, WIDTH, 530, mission_row()),
        collection,
    )
    return [group(10000, 640, 320, 1280, 640, inside, toast(20000, 640, 330))]


def step(level):
    x = 80 + level * 132
    return [
        picture(7999 + level, x - 66, 44, "bar_gold", size=(12, 12), visible=False, ax=0) if level else None,
        group(
            (level + 1) * 10000,
            x,
            44,
            90,
            90,
            picture(8002, 45, 45, visible=False),
            picture(8003, 45, 45, visible=False, zorder=2),
            group(8000, 45, 45, 0, 0, scaleX=0.6, scaleY=0.6, zorder=4),
            picture(8004, 74, 70, "check_on", visible=False, zorder=3),
        ),
    ]


def archive():
    heroes = [hero_box((slot + 1) * 10000, 130 + slot * 148, 330, 1, POPUP + 7004 + slot, visible=False) for slot in range(6)]
    return popup(
        1000,
        640,
        group(
            10000,
            500,
            320,
            1000,
            640,
            group(8005, 500, 594, 0, 0),
            group(8002, 150, 500, 0, 0),
            heroes,
            text(9002, 330, 500, size=21, box=(180, 30), align="left"),
            picture(None, 640, 500, "bar_back", size=(440, 34)),
            picture(8006, 424, 500, "bar_gold", size=(432, 24), ax=0),
            text(9001, 640, 500, size=21),
        ),
        group(20000, 500, 200, 960, 90, [step(level) for level in range(7)]),
        group(30000, 500, 78, 600, 110, [gift(8002 + slot, 180 + slot * 130, 66, 9000 + slot, 0.7) for slot in range(3)]),
        toast(40000, 500, 330),
    )


def layouts():
    return {
        "DailyQuestUI.xml": daily(),
        "MissionUI.xml": missions(),
        "PopupCollection.xml": archive(),
        "PopupCollection_7star.xml": archive(),
    }
