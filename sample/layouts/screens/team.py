"""The team screen: heroes to choose from on the left, the team before the gate on the right."""

from elements import (
    CREAM,
    GOLD,
    GREEN,
    POPUP,
    button,
    clear,
    group,
    hero_box,
    picture,
    plate,
    popup,
    rich,
    row,
    tab,
    table,
    text,
    toast,
)

TABS, BOXES, ACTIONS, FIGURES = 2000000, 3000000, 4000000, 5000000
PLACES, WIDTH, HEIGHT = 5, 396, 148
MASKS = "Kelda/image/mask/"


def order_marks(x, y):
    """One for each place in the order of the picks."""
    marks = [text(None, 20, 20, str(place + 1), size=24, colour=GOLD) for place in range(PLACES)]
    return [
        group(8000 + place, x, y, 40, 40, mark, panel="notice", visible=False) for place, mark in enumerate(marks)
    ]


def lamps(tag, count, first):
    """Skills that are ready: one lamp each, beside the face."""
    dark, lit = MASKS + "icon_light_black.png", MASKS + "icon_light_green.png"
    spots = [[picture(None, 10, 12 + 20 * i, dark), picture(first + i, 10, 12 + 20 * i, lit)] for i in range(count)]
    return group(tag, 10, 32, 20, 64, spots, visible=False)


def gauge(back, bar, y, colour):
    """Grows from the left as the screen scales it."""
    frame = picture(None, 52, 5, "bar_back", scaleX=0.34, scaleY=0.4)
    fill = picture(None, 50, 4, colour, scaleX=0.333, scaleY=0.35)
    return [
        group(back, 60, y, 104, 10, frame, visible=False, zorder=2),
        group(bar, 10, y, 100, 8, fill, ax=0, visible=False, zorder=3),
    ]


def marks():
    """What is over a hero's face: chosen, busy elsewhere, wounded."""
    skills = lamps(8000, 1, 8004), lamps(8001, 2, 8007), lamps(8002, 3, 8004)
    return [
        gauge(8004, 8005, 44, "bar_green"),
        gauge(8009, 8010, 34, "bar_blue"),
        group(20000, 104, 82, 20, 64, skills, visible=False, zorder=4),
        text(8006, 60, 78, "ui.team.fallen", size=20, colour=(255, 150, 134), visible=False, zorder=5),
        text(8008, 60, 78, "ui.team.gathers", size=20, colour=GOLD, visible=False, zorder=5),
        text(8011, 60, 78, "ui.team.away", size=20, colour=GOLD, visible=False, zorder=5),
        picture(8003, 60, 78, "check_on", visible=False, zorder=6),
        group(30000, 96, 112, 40, 40, order_marks(20, 20), zorder=7),
    ]


def hero(place):
    return hero_box((place + 1) * 10000, 68 + 130 * place, HEIGHT // 2, 1, BOXES + 7002 + place, marks())


def mercenary():
    """Whose hero it is, and what he costs."""
    return group(
        40000,
        WIDTH // 2,
        HEIGHT // 2,
        WIDTH,
        HEIGHT,
        plate(BOXES + 7005, WIDTH // 2, HEIGHT // 2, (WIDTH - 8, HEIGHT - 8), sensitive=True),
        hero_box(10000, 74, HEIGHT // 2, 1, None, marks()),
        text(9000, 264, 104, size=24, box=(230, 32), align="left"),
        picture(8001, 166, 52, MASKS + "icon_coin_30x32.png"),
        text(9001, 282, 52, size=24, box=(190, 32), align="left", colour=GOLD),
        text(9002, 264, 52, size=24, box=(230, 32), align="left", colour=GREEN),
        text(9003, 264, 52, size=22, box=(230, 32), align="left", visible=False),
        visible=False,
    )


def place(number):
    """The front stands on the right, next to the gate."""
    x, y = 1168 - 131 * number, 250 + 46 * (number % 2)
    hired = text(None, 42, 17, "ui.team.hired", size=18, colour=GOLD)
    return group(
        50000 + number * 10000,
        x,
        y,
        130,
        260,
        picture(8004, 65, 62, "shadow", zorder=-1, visible=False),
        group(8002, 65, 64, 0, 0),
        picture(8001, 65, 130, "Kelda/image/loading.png", visible=False),
        group(10000, 65, 246, 40, 40, order_marks(20, 20), visible=False),
        group(8003, 65, 246, 84, 34, hired, panel="notice", visible=False),
        text(9000, 65, 36, size=20, box=(130, 28)),
        text(9001, 65, 12, size=20, colour=GOLD),
        zorder=5 - number % 2,
    )


def screen():
    captions = {0: "all", 1: "front", 2: "middle", 3: "back", 5: "hired"}
    tabs = [
        tab(TABS + 7002 + number, 82, 586 - 66 * row_number, f"team_{caption}", size=(140, 58))
        for row_number, (number, caption) in enumerate(captions.items())
    ]
    boxes = row(WIDTH, HEIGHT, [hero(number) for number in range(3)], mercenary(), panel=None)
    heroes = group(
        10000,
        364,
        312,
        420,
        600,
        picture(None, 210, 300, "panel", size=(420, 600)),
        table(500000, 210, 280, WIDTH, 540, boxes),
    )
    strength = group(
        100000,
        760,
        72,
        330,
        60,
        picture(None, 165, 30, "panel_dark", size=(330, 60)),
        text(9000, 105, 30, size=22, box=(180, 30), align="left"),
        text(9001, 255, 30, size=26, colour=GOLD, box=(130, 34), align="right"),
    )
    figures = [
        clear(FIGURES + 7002 + i, 1168 - 131 * i, 284 + 46 * (i % 2), 110, 190) for i in range(PLACES)
    ]
    stage = group(
        10000,
        640,
        360,
        1280,
        720,
        picture(8010, 920, 400, visible=True),
        tabs,
        heroes,
        text(9003, 364, 584, size=22, colour=CREAM, zorder=2),
        [place(number) for number in range(PLACES)],
        figures,
        strength,
        button(ACTIONS + 7002, 1100, 72, "team_start", size=(280, 76), colour="gold"),
        button(ACTIONS + 7003, 1100, 72, "save", size=(280, 76), colour="gold", visible=False),
    )
    return [
        group(10000, 640, 360, 1280, 720, stage),
        picture(8008, 920, 590, "panel_dark", size=(660, 50)),
        text(9009, 920, 590, size=22, box=(640, 44)),
        text(9000, 640, 100, size=30, visible=False),
        toast(20000, 640, 330),
    ]


def hire():
    return popup(
        680,
        400,
        rich(9000, 340, 290, 600),
        rich(9001, 340, 235, 600),
        text(9003, 340, 290, size=21, visible=False),
        picture(None, 290, 160, MASKS + "icon_coin_30x32.png"),
        text(9002, 380, 160, size=28, colour=GOLD, box=(140, 36), align="left"),
        button(POPUP + 7001, 210, 64, "cancel"),
        button(POPUP + 7002, 470, 64, "team_hire", colour="gold"),
        close=False,
    )


def layouts():
    return {"MapEnterCharacterUITest.xml": screen(), "GuildMercenaryUsePopup.xml": hire()}
