"""What surrounds a hero who has just joined: the skills from both sides, the name, and the way on."""

from elements import GOLD, LOOK, NOTHING, POPUP, button, clear, group, picture, popup, text


def skill(number):
    """Waits beside the screen. Its second picture stands where the whole moves to; there is nothing to be seen."""
    from_left = number % 2 == 1
    start, target = (-220, 205) if from_left else (1500, 1075)
    card = picture(8000, 0, 0, scaleX=0.86, scaleY=0.86)
    return group(number * 10000, start, 455 if number <= 2 else 325, 0, 0, card, picture(8001, target, 0))


def skills():
    return group(10000, 640, 360, 1280, 720, [skill(number) for number in range(1, 5)])


def way_on():
    """A press anywhere goes on."""
    names = group(10000, 640, 104, 900, 130, picture(8002, 450, 92), picture(8003, 450, 36, scaleX=0.8, scaleY=0.8))
    closing = popup(
        1280,
        720,
        group(10000, 640, 360, 1280, 720, names),
        picture(8000, 640, 196, "panel_dark", size=(560, 46)),
        text(9000, 640, 196, size=22, colour=GOLD),
        text(None, 640, 16, "ui.tap.continue", size=18),
        clear(POPUP + 7001, 640, 360, 1280, 720),
        button(POPUP + 7020, 1130, 60, "share", size=(230, 64), colour="gold", zorder=2),
        picture(8001, 980, 60, f"{LOOK}icon_chat.png", zorder=3),
        close=False,
        panel=NOTHING,
        action=None,
    )
    closing.set("bgOpacity", "0")
    return closing


def layouts():
    return {"HeroSummonSkills.xml": skills(), "PopupGachaContinue.xml": way_on()}
