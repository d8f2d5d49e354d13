"""A shop: its keeper, the goods in rows of three, and the popups of buying and selling."""

from elements import GOLD, GREEN, GREY, INK, POPUP, button, clear, group, picture, plate, popup, reward_parts, row
from elements import table, text, toast

BUY, MORE = 3000000, 4000000
CARD, HEIGHT = 272, 262


def discount(x, y):
    return [picture(8008, x, y, "red_dot", scaleX=2.6, scaleY=2.6, visible=False, zorder=6), text(9003, x, y, size=18, zorder=7)]


def price(tag, x, y):
    """The kind of point; its amount stands beside."""
    return group(tag, x, y, 50, 50, picture(8001, 25, 25, visible=False), picture(8003, 25, 25, scaleX=0.8, scaleY=0.8))


def good(place):
    middle = CARD // 2
    return group(
        (place + 1) * 10000,
        middle + place * (CARD + 8),
        HEIGHT // 2,
        CARD,
        HEIGHT,
        plate(BUY + 7002 + place, middle, HEIGHT // 2, (CARD, HEIGHT - 8), zorder=-1),
        text(9000, middle, 228, size=20, box=(250, 30), colour=GOLD),
        picture(None, middle, 146, "slot", size=(112, 112)),
        picture(8000, middle, 146),
        picture(8001, middle, 146),
        picture(8002, middle + 36, 110),
        text(9002, middle + 76, 96, size=22),
        picture(8007, 34, 196, "green_dot", scaleX=1.2, scaleY=1.2, visible=False),
        discount(230, 192),
        price(10000, 70, 40),
        text(9001, 172, 40, size=26, box=(150, 34), align="left"),
        picture(8004, middle, HEIGHT // 2, "panel_dark", size=(CARD, HEIGHT - 8), opacity=170, visible=False, zorder=8),
        group(8005, middle, 146, 0, 0, text(None, 0, 0, "ui.shop.sold", size=34, colour=GREY), visible=False, zorder=9),
    )


def shop():
    goods = row(3 * (CARD + 8), HEIGHT, [good(place) for place in range(3)], panel=None)
    inside = group(
        10000,
        640,
        320,
        1280,
        640,
        picture(None, 180, 60, "shadow", scaleX=1.8),
        group(8004, 160, 242, 0, 0, scaleX=1.15, scaleY=1.15),
        group(8005, 180, 212, 0, 0, scaleX=1.15, scaleY=1.15),
        clear(MORE + 7003, 180, 212, 260, 360),
        picture(None, 180, 520, "bubble", size=(320, 120)),
        text(9000, 180, 520, size=20, box=(290, 106), colour=INK),
        picture(None, 810, 300, "panel", size=(900, 600)),
        picture(8002, 400, 570, "icon_bag", scaleX=0.45, scaleY=0.45, visible=False),
        text(9001, 438, 570, size=20, visible=False),
        text(9002, 792, 570, size=18, box=(230, 34)),
        button(MORE + 7002, 1000, 570, "shop_refresh", size=(170, 56)),
        button(MORE + 7004, 1164, 570, "shop_crystals", size=(150, 56), colour="green"),
        table(500000, 810, 268, 3 * (CARD + 8), 520, goods),
    )
    return [group(10000, 640, 320, 1280, 640, group(8000, 528, 570, 0, 0, zorder=3), inside), toast(20000, 640, 330)]


def buy():
    hero = row(
        118,
        130,
        group(10000, 58, 65, 104, 120, picture(8000, 52, 62, scaleX=0.85, scaleY=0.85), picture(8001, 52, 62, scaleX=0.85, scaleY=0.85), picture(8002, 52, 16, scaleX=0.8, scaleY=0.8), text(9000, 20, 100, size=17)),
        panel=None,
    )
    heroes = table(550000, 290, 66, 540, 130, hero)
    heroes.set("layout_direction", "horizontal")
    return popup(
        680,
        600,
        picture(None, 110, 480, "slot", size=(112, 112)),
        picture(8000, 110, 480),
        picture(8001, 110, 480),
        picture(8002, 146, 444),
        discount(170, 530),
        text(9000, 380, 520, size=27, box=(390, 38), align="left", colour=GOLD),
        text(9001, 380, 478, size=21, box=(390, 30), align="left"),
        text(9008, 380, 444, size=21, box=(390, 30), align="left", colour=GREEN),
        text(9002, 210, 336, size=20, box=(260, 130), align="left", valign="top"),
        text(9007, 460, 336, size=20, box=(260, 130), align="left", valign="top"),
        group(30000, 340, 176, 560, 170, text(9000, 280, 150, size=20, colour=GREY), heroes, visible=False),
        price(10000, 170, 56),
        text(9009, 276, 56, size=28, box=(160, 40), align="left"),
        button(POPUP + 7008, 450, 56, "buy", colour="gold"),
    )


def sell():
    thing = row(560, 124, group(10000, 66, 62, 120, 120, reward_parts(60, 60, count=False), scaleX=0.85, scaleY=0.85), text(9000, 340, 62, size=23, box=(400, 60), align="left"))
    return popup(
        660,
        600,
        table(550000, 330, 326, 560, 390, thing),
        picture(None, 130, 60, "Kelda/image/mask/icon_coin_30x32.png"),
        text(9001, 250, 60, size=25, box=(200, 36), align="left"),
        button(POPUP + 7012, 490, 60, "shop_sell", colour="gold"),
        title="ui.shop.junk",
    )


def layouts():
    return {"StoreUITest.xml": shop(), "PopupShopBuy.xml": buy(), "PopupCellItem.xml": sell()}
