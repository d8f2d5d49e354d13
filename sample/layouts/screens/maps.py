"""The world map with a page for each chapter, and the overview of the chapters."""

from elements import GOLD, GREEN, GREY, INK, action_button, button, element, group, picture, plate, reward_parts, scrolling, sign
from elements import text, toast
from tables import maps

from .challenges import event_mark

DOORS, MODES, CHAPTERS = 2000000, 6000000, 7000000
MASKS = "Kelda/image/mask/"
FRAME = "Kelda/image/mask/frame_reinforcement_4.png"
SPOTS = (
    ((150, 290), (320, 420), (480, 270), (640, 430), (800, 270), (960, 400), (1120, 280)),
    ((150, 430), (300, 270), (470, 400), (650, 270), (810, 420), (980, 270), (1110, 400)),
    ((170, 260), (200, 450), (420, 410), (600, 260), (760, 430), (920, 280), (1110, 360)),
)
EPISODES = (1,)  # chapters that tell a story of their own
UNSEEN = {"visible": False}


def marks(size):
    """What the screen shows at a spot: who is met in an event and what he brings, and missions that ask for this map."""
    boss = [picture(None, 0, 0, "halo", size=(150, 150)), picture(8000, 0, 0), picture(None, 0, 0, FRAME)]
    mission = [picture(None, 0, 0, "notice", size=(54, 36)), text(9000, 0, 0, size=20)]
    return [
        group(10000, -size, size - 8, 0, 0, boss, scaleX=0.5, scaleY=0.5, **UNSEEN),
        picture(8005, 0, size + 10, "road", **UNSEEN),
        group(20000, 0, size + 78, 104, 116, panel="bubble", **UNSEEN),
        group(40000, -size, 0, 0, 0, mission, **UNSEEN),
    ]


def stars(y):
    places = ((8002, -32, y + 5), (8003, 0, y), (8004, 32, y + 5))
    return [picture(tag, x, at, "star_on", **UNSEEN) for tag, x, at in places]


def big_spot(tag, x, y, episode=False, **look):
    """A boss holds it. Places count from its middle."""
    count = [picture(None, 0, 0, "panel_dark", size=(72, 34)), text(9000, 0, 0, size=20, colour=GREEN)]
    return group(
        tag,
        x,
        y,
        0,
        0,
        picture(None, 0, -44, "shadow"),
        scrolling([plate(DOORS + 7002, 0, 0, (100, 100), "slot", "slot")]),
        picture(8000, 0, 0, scaleX=0.85, scaleY=0.85, zorder=1),
        picture(8001, 0, 0, FRAME, scaleX=0.85, scaleY=0.85, zorder=1),
        element("DIALOG", stars(-56), tag=50000, filename="zeropoint.png", pattern=1, x=0, y=0, w=0, h=0, zorder=2),
        group(30000, 0, 62, 0, 0, count, zorder=2, **UNSEEN),
        scrolling([button(DOORS + 7003, 0, -94, "story_again", size=(120, 44), colour="green")]) if episode else None,
        element("DIALOG", marks(50), tag=60000, filename="zeropoint.png", pattern=1, x=0, y=0, w=0, h=0, zorder=3),
        **look,
    )


def small_spot(tag, x, y):
    dot = f"{MASKS}btn_spot_normal_0.png"
    return group(
        tag,
        x,
        y,
        0,
        0,
        scrolling([action_button(DOORS + 7002, 0, 0, None, (56, 56), dot, None, None)]),
        picture(8000, 0, 0, f"{MASKS}btn_spot_normal_1.png", **UNSEEN),
        group(60000, 0, 0, 0, 0, marks(28), zorder=3),
    )


def road(places):
    for (x, y), (to_x, to_y) in zip(places, places[1:]):
        for step in range(1, 8):
            yield picture(None, round(x + (to_x - x) * step / 8), round(y + (to_y - y) * step / 8), "road")


def chapter(number):
    places = SPOTS[number % len(SPOTS)]
    spots = []
    for place, (x, y) in enumerate(places):
        if place in maps.BIG:
            spots.append(big_spot((place + 1) * 10000, x, y, number in EPISODES and place == len(places) - 1))
        else:
            spots.append(small_spot((place + 1) * 10000, x, y))
    ground = picture(None, 640, 360, f"Kelda/image/worldmap/{number:02}_map.jpg")
    return element("LAYOUT", ground, list(road(places)), spots, w=1280, h=720)


def page_dots(tag, x, y, count):
    """Odd ones stand on the left, even ones on the right; the marker takes the place of the shown page."""
    places = {number: (number // 2) * (-26 if number % 2 else 26) for number in range(1, count + 1)}
    dots = [picture(7999 + number, x, 0, "road", **UNSEEN) for number, x in places.items()]
    return group(tag, x, y, 0, 0, dots, picture(8019, 0, 0, "star_on", scaleX=0.8, scaleY=0.8, zorder=1, **UNSEEN))


def star_reward():
    """What all stars of a chapter bring."""
    return group(
        40000,
        965,
        48,
        610,
        84,
        text(None, 72, 58, "ui.difficulty", size=18, box=(130, 26), colour=GREY),
        text(9000, 72, 28, size=24, box=(130, 34)),
        picture(None, 172, 42, "star_off", scaleX=1.1, scaleY=1.1),
        picture(8000, 172, 42, "star_on", scaleX=1.1, scaleY=1.1),
        text(9001, 222, 42, size=26, box=(60, 36), align="right"),
        text(9002, 288, 42, size=26, box=(66, 36), align="left"),
        text(None, 355, 58, "ui.reward", size=18, box=(90, 26), colour=GREY),
        picture(8001, 326, 28, scaleX=0.6, scaleY=0.7),
        text(9003, 384, 28, size=22, box=(70, 30), align="left", colour=GOLD),
        group(
            10000,
            510,
            42,
            190,
            84,
            text(9000, 95, 67, "ui.reward.earn", size=16, box=(196, 24), colour=GOLD),
            button(MODES + 7010, 95, 32, "chapter_reward", size=(170, 50), colour="gold"),
            sign(MODES + 7011, 95, 42, "info"),
        ),
        text(9004, 510, 42, "ui.get_complete", size=22, box=(180, 34), colour=GREEN, **UNSEEN),
        panel="panel_dark",
    )


def world_map():
    tabs = [button(MODES + tag, x, 48, caption, size=(150, 60)) for tag, x, caption in ((7002, 95, "mode_story"), (7003, 255, "mode_heroes"), (7008, 415, "mode_food"))]
    pages = element("PAGEVIEW", [chapter(number) for number in range(1, len(maps.chapters()) + 1)], tag=10000, x=0, y=0, w=1280, h=720)
    return [
        group(
            10000,
            640,
            360,
            1280,
            720,
            pages,
            picture(None, 640, 596, "panel_dark", size=(460, 58)),
            element("MASKSPRITE", tag=8018, filename=f"Kelda/ko/image/mask/text_ch01", x=640, y=596),
            page_dots(20000, 640, 118, 14),
        ),
        picture(None, 640, 48, "title_bar", scaleY=1.1),
        tabs,
        button(MODES + 7009, 575, 48, "difficulty", size=(150, 60), colour="green"),
        star_reward(),
        button(MODES + 7006, 120, 590, size=(200, 56), colour="green"),
        text(9010, 120, 592, size=22, box=(190, 30), zorder=1),
        sign(MODES + 7004, 44, 350, "left"),
        sign(MODES + 7005, 1236, 350, "right"),
        big_spot(30000, 0, 0, True, **UNSEEN),
        picture(8019, 0, 0, "arrow_next", ax=1, zorder=5, **UNSEEN),
        event_mark(290, 588),
        toast(110000, 640, 360),
    ]


def event_gift():
    return group(10000, 52, 62, 120, 150, reward_parts(60, 86, colour=INK), scaleX=0.72, scaleY=0.72)


# --- The chapters


def overview():
    columns, doors = 5, []
    for number, each in enumerate(maps.chapters(), 1):
        row, column = divmod(number - 1, columns)
        x, y = 190 + 225 * (column if row % 2 == 0 else columns - 1 - column), 460 - 230 * row
        doors.append(
            group(
                number * 10000,
                x,
                y,
                200,
                150,
                plate(MODES + 7002, 100, 75, (200, 140), "row", "row_selected"),
                picture(None, 100, 82, f"Kelda/image/mapicon/{each.ground}.jpg", scaleX=0.82, scaleY=0.82, zorder=1),
                element("MASKSPRITE", filename=f"Kelda/ko/image/mask/text_ch{number:02}", x=100, y=18, scaleX=0.5, scaleY=0.5),
                picture(8000, 172, 126, "check_on", zorder=2, **UNSEEN),
                picture(8001, 100, 82, "lock", zorder=2, **UNSEEN),
            )
        )
    here = group(
        150000,
        0,
        0,
        200,
        150,
        plate(CHAPTERS + 7002, 100, 75, (216, 158), "halo", "halo"),
        picture(None, 100, 178, "finger_down", zorder=2, scaleX=0.8, scaleY=0.8),
        zorder=3,
        **UNSEEN,
    )
    return [
        picture(None, 640, 360, "Kelda/image/worldmap/01_map.jpg", zorder=-1),
        list(road([(190 + 225 * x, 460) for x in range(5)] + [(190 + 225 * x, 230) for x in range(4, -1, -1)])),
        doors,
        here,
        button(CHAPTERS + 7003, 1130, 66, "prologue", size=(200, 64), colour="green"),
    ]


def layouts():
    return {"MapUITest.xml": world_map(), "MapDropItem.xml": event_gift(), "MapChapterUI.xml": overview()}
