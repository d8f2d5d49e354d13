"""The ruins with their five places, the proving ground, and the popup in which both let choose a difficulty."""

from elements import GOLD, GREY, INK, POPUP, action_button, button, clear, element, file_of, group, long_text, picture, plate, popup
from elements import rich, row, sign, table, text, toast

from .map_info import across, item_parts

DOORS, TURNING = 2000000, 6000000
UNSEEN = {"visible": False}
PLACES = (("laboratory", "lab"), ("treasury", "treasure"), ("swords", "sword"), ("magic", "magic"), ("roses", "woman"))


def drop_row():
    return row(116, 124, picture(None, 58, 62, "slot", size=(108, 108)), item_parts(58, 62), panel=None)


def event_mark(x, y):
    told = [picture(8000, 0, 0, "bubble", size=(440, 100)), text(9000, 0, 0, size=20, box=(400, 0), align="left", colour=INK)]
    return [
        button(DOORS + 7011, x, y, icon="icon_events", size=(66, 66), **UNSEEN),
        group(100000, x + 280, y - 60, 0, 0, told, zorder=20, **UNSEEN),
    ]


def place(number, icon, key):
    x, y = 140 + 250 * number, 440
    over = element("SPRITE", normalImage=file_of(f"icon_{icon}"), scaleX=1.8, scaleY=1.8, offsety=20)
    look = file_of("row"), file_of("row_selected"), None
    return [
        action_button(DOORS + 7002 + number, x, y, over, (230, 250), *look),
        text(None, x, y - 52, f"ui.special.map.{key}", size=22, box=(214, 56), zorder=1),
        picture(8014 + number, x, y - 100, "panel_dark", size=(110, 36), zorder=1),
        text(9000 + number, x, y - 100, size=22, zorder=2),
        picture(8019 + number, x, y + 105, "Kelda/ko/image/mask/txt_today_done.png", zorder=2, **UNSEEN),
    ]


def ruins():
    return [
        picture(None, 640, 360, "Kelda/image/bg_special_map.jpg", zorder=-2),
        [place(number, *each) for number, each in enumerate(PLACES)],
        picture(8012, 120, 135, scaleX=0.8, scaleY=0.8),
        clear(DOORS + 7007, 120, 135, 180, 250),
        picture(None, 405, 190, "bubble", size=(340, 130)),
        text(9009, 405, 190, size=20, box=(310, 110), colour=INK),
        picture(None, 930, 140, "panel", size=(660, 230)),
        text(None, 740, 226, "ui.special.drops", size=20, box=(240, 28), align="left", colour=GREY),
        text(9006, 1060, 226, size=24, box=(360, 34), align="right", colour=GOLD),
        across(table(500000, 930, 120, 630, 130, drop_row())),
        event_mark(55, 590),
        toast(20000, 640, 360),
    ]


def difficulties():
    plates = []
    for number in range(6):
        x, y = 185 + 270 * (number % 2), 330 - 84 * (number // 2)
        plates += [
            plate(POPUP + 7006 + number, x, y, (256, 74)),
            text(None, x, y, f"ui.special.level.{number}", size=26, box=(230, 36), zorder=1),
        ]
    return popup(
        640,
        520,
        plates,
        text(9000, 320, 418, size=24, box=(560, 34), colour=GOLD),
        text(9001, 320, 74, size=22, box=(560, 34)),
        toast(20000, 320, 260, 560),
        title="ui.special.choose",
    )


def closed_place():
    boxes = [
        group((number + 1) * 10000, 86 + number % 5 * 122, 210 - number // 5 * 118, 0, 0, picture(None, 0, 0, "slot", size=(104, 104)), item_parts(0, 0))
        for number in range(10)
    ]
    return popup(
        660,
        480,
        long_text(500000, 330, 340, 590, 110),
        boxes,
        title="ui.special.closed",
    )


# --- The proving ground


def proving_ground():
    pages = element("PAGEVIEW", tag=10000, x=0, y=0, w=1280, h=720)
    dots = [picture(8000 + number, (number - 1.5) * 34, 0, "road", **UNSEEN) for number in range(4)]
    return [
        picture(None, 640, 360, "Kelda/image/battle/arena.jpg", zorder=-2),
        group(
            10000,
            640,
            360,
            1280,
            720,
            group(10000, 640, 360, 1280, 720, pages, sign(TURNING + 7004, 44, 340, "left", **UNSEEN), sign(TURNING + 7005, 1236, 340, "right", **UNSEEN)),
            group(20000, 640, 26, 0, 0, dots, picture(8019, 0, 0, "star_on", scaleX=0.9, scaleY=0.9, **UNSEEN)),
        ),
        toast(20000, 640, 360),
    ]


def boss_page():
    """The boss and what he leaves on the left, what there is to know on the right."""
    seen = group(
        20000,
        340,
        335,
        500,
        580,
        picture(8000, 250, 350),
        picture(None, 250, 78, "panel_dark", size=(500, 140)),
        across(table(500000, 250, 78, 480, 124, drop_row())),
    )
    known = group(
        10000,
        900,
        335,
        560,
        580,
        text(9000, 280, 542, size=22, box=(500, 30), colour=GREY),
        text(9001, 280, 502, size=36, box=(500, 48), colour=GOLD),
        text(9004, 280, 444, size=20, box=(500, 28), align="left", colour=GREY),
        text(9005, 280, 428, size=22, box=(500, 0), align="left", ax=0.5, ay=1),
        rich(9007, 280, 226, 520, 40),
        rich(9009, 280, 226, 520, 40),
        text(9002, 190, 150, size=24, box=(220, 34), align="right"),
        text(9003, 360, 150, size=26, box=(100, 34), align="left"),
        button(DOORS + 7002, 280, 70, "face_test", size=(300, 84), colour="gold"),
        panel="panel",
    )
    return element("LAYOUT", seen, known, tag=10000, x=0, y=0, w=1280, h=720)


def layouts():
    return {
        "HistoricSiteUI.xml": ruins(),
        "PopupHistoricSiteUI.xml": difficulties(),
        "PopupSpecialMapInfo.xml": closed_place(),
        "ProveUI.xml": proving_ground(),
        "ProveLayout.xml": boss_page(),
    }
