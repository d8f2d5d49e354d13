"""What the tutorial draws over a screen: people, boxes, a finger, a ring. Everything waits unseen for its step."""

from elements import (
    GOLD,
    button,
    element,
    file_of,
    group,
    picture,
    rich,
    text,
)

OVERLAY = 21000000
GUIDE = "ui.tutorial.guide"
UNSEEN = {"visible": False}


def moving(tag, x, y, name, count, seconds, **look):
    """Pictures NAME0, NAME1, ... one after the other."""
    frames = {"count": count, "DelayPerUnit": seconds}
    return element("ANIMATION", tag=tag, filename=file_of(name + "%d"), x=x, y=y, **frames, **look)


def next_button(tag, x, y):
    return button(OVERLAY + tag, x, y, size=(76, 66), colour="gold", icon="arrow_next", zorder=10, **UNSEEN)


def message():
    """Along the lower edge, beside the person who speaks. "Next" lies where the town has nothing to press: one press too
    many opens nothing."""
    return [
        picture(8000, 740, 126, "panel", size=(1000, 208), **UNSEEN),
        picture(8001, 390, 234, "panel_light", size=(200, 50), **UNSEEN),
        text(9000, 390, 234, GUIDE, size=24, colour=GOLD, **UNSEEN),
        rich(9001, 740, 156, 880, 100),
        next_button(7021, 600, 72),
    ]


def bubble(tag, x, y, next_tag):
    """The lessons that can be left early have a way out in the corner of their bubble."""
    width, height = 560, 190
    return group(
        tag,
        x,
        y,
        width,
        height,
        picture(8000, width // 2, height // 2, "bubble", size=(width, height), **UNSEEN),
        rich(9000, width // 2, height // 2 + 8, width - 60, height - 50),
        next_button(next_tag, width - 54, 24),
        button(OVERLAY + 7015, 80, 8, "skip", size=(130, 48), **UNSEEN),
        moving(8014, 166, 8, "skip_arrow", 3, 0.25, **UNSEEN),
    )


def overlay():
    middle = {"x": 640, "y": 360}
    return group(
        10000,
        640,
        360,
        1280,
        720,
        group(8008, 640, 360, 1280, 720, zorder=-1),
        picture(8013, **middle, name="blackpoint.png", **UNSEEN),
        picture(8006, 900, 400, "Kelda/image/character/illust_char009.png", **UNSEEN),
        group(8002, 130, 170, 0, 0, zorder=1),
        group(8007, 1150, 170, 0, 0, zorder=1),
        message(),
        [
            bubble(10000, 330, 560, 7011),
            bubble(20000, 890, 560, 7012),
            bubble(30000, 330, 130, 7013),
            bubble(40000, 890, 130, 7014),
        ],
        moving(8005, 0, 0, "tutorial_ring", 4, 0.12, zorder=19, **UNSEEN),
        picture(8003, 0, 0, "finger_down", zorder=20, **UNSEEN),
        picture(8004, 0, 0, "finger_left", zorder=20, **UNSEEN),
        text(8012, 640, 360, "ui.tutorial.nickname", size=24, **UNSEEN),
        picture(9009, **middle, name="Kelda/image/loading.png", **UNSEEN),
        button(OVERLAY + 7019, 1180, 670, "skip", size=(150, 56), **UNSEEN),
        button(OVERLAY + 7020, 1180, 670, "skip", size=(150, 56), colour="gold", **UNSEEN),
        text(8010, 1080, 670, "ui.tutorial.skip.again", size=22, ax=1, **UNSEEN),
    )


def layouts():
    return {"TutorialUI.xml": overlay()}
