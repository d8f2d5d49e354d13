"""The pieces that gear is crafted from, and the popups that sell them or put them together."""

from elements import CREAM, GOLD, GREY, POPUP, button, group, picture, plate, popup, reward_parts, row, sign, tab, table
from elements import text, toast

TABS, SLOTS, ACTIONS = 2000000, 3000000, 4000000
OK, MINUS, PLUS, MOST = POPUP + 7002, POPUP + 7003, POPUP + 7004, POPUP + 7005
COIN = "Kelda/image/mask/icon_coin_30x32.png"


def price(tag, x, y, size=26):
    return [picture(None, x - 70, y, COIN), text(tag, x + 15, y, size=size, colour=GOLD)]


def line(y, words, width, *values):
    """A caption at the left, what it is at the right."""
    return [text(None, 130, y, words, size=22, box=(200, 32), align="left", colour=GREY), values]


def slot(number):
    parts = [
        plate(SLOTS + 7002 + number, 94, 94, (180, 180)),
        picture(None, 94, 108, "slot", size=(108, 108)),
        picture(8000, 94, 108),
        picture(8001, 94, 108),
        picture(8002, 130, 72),
        text(9000, 94, 36, size=22),
        picture(8003, 170, 170, "red_dot", zorder=3),  # ready to be put together
    ]
    return group((number + 1) * 10000, 98 + number * 194, 96, 188, 188, parts, visible=False)


def pieces():
    tabs = [tab(TABS + 7002 + i, 135 + i * 200, 596, f"pieces_{name}") for i, name in enumerate(("all", "plain", "fine"))]
    shown = table(500000, 400, 265, 784, 530, row(784, 194, [slot(number) for number in range(4)], panel=None))
    listed = group(10000, 430, 290, 820, 560, shown, panel="panel_dark")
    nothing = text(9000, 430, 290, "ui.pieces.none", size=26, box=(640, 80), colour=GREY, visible=False, zorder=2)
    return [group(10000, 640, 360, 1280, 720, listed, tabs, nothing), chosen(), toast(30000, 640, 360)]


def chosen():
    name = text(9000, 245, 65, size=24, box=(215, 70), align="left", colour=GOLD)
    box = group(10000, 190, 480, 360, 130, reward_parts(65, 65, count=False), name)
    about = group(
        20000,
        190,
        195,
        350,
        180,
        text(9000, 175, 125, size=21, box=(330, 110), align="left", valign="top"),
        text(9001, 175, 40, size=19, box=(330, 70), align="left", valign="top", colour=GREY),
    )
    return group(
        20000,
        1055,
        320,
        380,
        580,
        box,
        line(390, "ui.have", 0, text(9000, 290, 390, size=24)),
        line(352, "ui.pieces.needed", 0, text(9001, 290, 352, size=24)),
        line(314, "ui.pieces.price", 0, price(9002, 290, 314, size=24)),
        about,
        button(ACTIONS + 7002, 100, 60, "sell", size=(160, 68)),
        button(ACTIONS + 7003, 275, 60, "craft", size=(170, 68), colour="gold"),
        panel="panel",
        visible=False,
    )


def sell(title="ui.pieces.sell"):
    name = text(9000, 290, 65, size=26, box=(320, 70), align="left", colour=GOLD)
    return popup(
        620,
        520,
        group(20000, 310, 385, 480, 130, reward_parts(65, 65, count=False), name),
        text(None, 190, 295, "ui.have", size=22, colour=GREY),
        text(9000, 190, 262, size=26),
        text(None, 430, 295, "ui.pieces.price", size=22, colour=GREY),
        price(9001, 430, 262),
        picture(None, 290, 195, "slot", size=(200, 60)),
        text(9002, 290, 195, size=30, colour=CREAM),
        sign(MINUS, 150, 195, "minus"),
        sign(PLUS, 430, 195, "plus"),
        button(MOST, 525, 195, "most", size=(110, 60)),
        price(9003, 310, 130, size=30),
        button(OK, 310, 60, "sell", size=(220, 68), colour="gold"),
        toast(40000, 310, 250, width=560),
        title=title,
    )


def compose():
    arrow = picture(None, -55, 65, "button_right", scaleX=0.7, scaleY=0.7)
    result = group(30000, 440, 300, 130, 130, reward_parts(65, 65, count=False), arrow)
    return popup(
        640,
        500,
        group(20000, 200, 300, 130, 130, reward_parts(65, 65, count=False)),
        text(9000, 200, 210, size=26),
        result,
        text(9001, 440, 205, size=24, box=(280, 60), colour=GOLD),
        price(9002, 320, 135, size=28),
        button(OK, 320, 60, "craft", size=(220, 68), colour="gold"),
        toast(40000, 320, 250, width=560),
        title="ui.pieces.craft",
    )


def layouts():
    return {"PieceUITest.xml": pieces(), "PieceSellPopup.xml": sell(), "PieceCompositePopup.xml": compose()}
