"""The first screen: loading, with something to read meanwhile; and the choice of a region."""

from elements import GOLD, INK, POPUP, button, clear, group, picture, plate, popup, text, toast

MENU = 2000000
REGIONS = 3


def loading():
    """The bar is put on the first of its pictures, at the place of the second."""
    guide = [
        picture(None, 250, 440, "Kelda/image/character/illust_char005.png", scaleX=0.8, scaleY=0.8),
        picture(None, 770, 470, "bubble", size=(640, 170)),
        text(9003, 770, 470, size=26, box=(580, 140), colour=INK),
        clear(MENU + 7003, 250, 440, 380, 460),
        clear(MENU + 7004, 770, 470, 640, 170),
    ]
    progress = [
        picture(None, 640, 190, "panel_dark", size=(1120, 104)),
        text(9001, 440, 214, size=22, box=(640, 34), align="left"),
        text(9000, 1020, 214, size=22, box=(280, 34), align="right", colour=GOLD),
        picture(8002, 640, 170, "bar_back", size=(1060, 30)),
        picture(8001, 0, 0),
    ]
    tip = [
        picture(None, 640, 80, "panel_dark", size=(1120, 84)),
        text(9002, 640, 80, size=22, box=(1060, 70)),
        clear(MENU + 7002, 640, 80, 1120, 84),
    ]
    return group(20000, 640, 360, 1280, 720, guide, progress, tip, visible=False)


def regions():
    entries = [
        group(
            (number + 1) * 10000,
            210,
            215 - number * 80,
            400,
            72,
            plate(POPUP + 7002 + number, 200, 36, (396, 70)),
            picture(None, 38, 36, "check_off"),
            picture(8000, 38, 36, "check_on", visible=False),
            text(9000, 220, 36, size=28, box=(300, 40)),
            visible=False,
        )
        for number in range(REGIONS)
    ]
    return popup(
        520,
        460,
        group(10000, 260, 245, 420, 260, entries),
        button(POPUP + 7021, 260, 60, "ok", colour="gold"),
        toast(100000, 260, 230, width=480),
        title="ui.popup.region",
        close=False,
    )


def layouts():
    return {
        "InitUITest.xml": [picture(None, 640, 360, "Kelda/image/battle/meadow.jpg"), loading()],
        "SelectServerPopup.xml": regions(),
    }
