"""Gold and stamina for crystals, the crystal shop, banners."""

from elements import GOLD, GREEN, GREY, INK, POPUP, button, clear, group, picture, plate, popup, rich, row, scroll
from elements import sign, tab, table, text, toast

FIRST, SECOND = POPUP + 7002, POPUP + 7003
COIN = "Kelda/image/mask/ui_attend_coin.png"
CRYSTAL = "Kelda/image/mask/ui_attend_crystal.png"
STAMINA = "Kelda/image/mask/ui_attend_wing.png"


def trade(cost, gain, cost_tag, gain_tag, x=280, y=40):
    """So much of one thing for so much of another."""
    return [
        picture(None, x, y, "panel_dark", size=(560, 80)),
        picture(None, x - 220, y, cost),
        text(cost_tag, x - 120, y, size=30, box=(130, 40)),
        picture(None, x, y, "Kelda/image/effect/arrow_right.png", scaleX=0.6, scaleY=0.6),
        picture(None, x + 70, y, gain),
        text(gain_tag, x + 185, y, size=30, box=(170, 40), colour=GOLD),
    ]


def gold():
    purchase = row(
        600,
        56,
        picture(None, 36, 28, CRYSTAL, scaleX=0.5, scaleY=0.5),
        text(9000, 105, 28, size=22, box=(90, 30), align="left"),
        text(9001, 190, 28, size=18, box=(80, 30), colour=GREY),
        picture(None, 260, 28, COIN, scaleX=0.5, scaleY=0.5),
        text(9002, 350, 28, size=22, box=(130, 30), align="left", colour=GOLD),
        text(9003, 455, 28, size=18, box=(80, 30), colour=GREY),
        text(9004, 545, 28, size=18, box=(100, 30), colour=GREEN),
    )
    price = group(
        10000,
        360,
        475,
        640,
        170,
        text(9000, 320, 145, size=26),
        group(10000, 320, 80, 560, 80, trade(CRYSTAL, COIN, 9000, 9001)),
        group(20000, 320, 80, 560, 80, visible=False),
        text(9001, 320, 18, size=20, colour=GREEN),
    )
    purchases = group(
        20000,
        360,
        260,
        640,
        246,
        table(500000, 320, 123, 600, 226, purchase),
        clear(25007003, 320, 123, 640, 246),
        panel="panel_dark",
        visible=False,
    )
    return popup(
        720,
        640,
        picture(None, 360, 260, "Kelda/image/icon_reward_gold.png", scaleX=2, scaleY=2),
        price,
        purchases,
        group(90000, 120, 80, 180, 70, button(POPUP + 7005, 90, 35, "vip", size=(120, 60), colour="green")),
        button(SECOND, 340, 80, "buy_more", size=(220, 68)),
        button(FIRST, 580, 80, "buy", size=(200, 68), colour="gold"),
        toast(30000, 360, 300),
        toast(100000, 360, 300),
        title="ui.popup.gold",
    )


def more_gold():
    return popup(
        660,
        440,
        group(
            10000,
            330,
            250,
            600,
            220,
            text(9000, 300, 180, size=26, box=(560, 50)),
            trade(CRYSTAL, COIN, 9001, 9002, x=300, y=100),
            text(9003, 300, 34, size=20, colour=GREEN),
        ),
        button(SECOND, 200, 70, "cancel"),
        button(FIRST, 460, 70, "buy", colour="gold"),
        toast(30000, 330, 240, width=580),
        title="ui.popup.gold",
    )


def stamina():
    tickets = [
        text(None, 170, 36, "ui.popup.tickets", size=20, box=(310, 60)),
        button(POPUP + 7010, 440, 36, "tickets", size=(160, 54), colour="green"),
    ]
    return popup(
        660,
        520,
        text(9000, 330, 420, size=22),
        group(
            10000,
            330,
            330,
            600,
            200,
            text(9000, 300, 170, size=26, box=(560, 40)),
            trade(CRYSTAL, STAMINA, 9001, 9002, x=300, y=100),
            text(9003, 300, 34, size=20, colour=GREEN),
        ),
        group(90000, 330, 170, 560, 72, tickets, panel="panel_dark"),
        button(SECOND, 200, 70, "cancel"),
        button(FIRST, 460, 70, "buy", colour="gold"),
        toast(30000, 330, 260, width=580),
        title="ui.popup.stamina",
    )


def product_row():
    """A heap of crystals, or the picture of a package or ticket, 170 x 108."""
    return row(
        1080,
        124,
        picture(8000, 95, 62),
        picture(8002, 90, 62, scaleX=0.75, scaleY=0.75),
        picture(8001, 36, 96, "star_on", visible=False),
        picture(8004, 140, 100, "green_dot", visible=False),
        picture(8005, 160, 100, "red_dot", visible=False),
        text(9001, 330, 84, size=30, box=(280, 40), align="left", colour=GOLD),
        text(9000, 330, 38, size=18, box=(280, 50), align="left", colour=GREY),
        text(9003, 660, 62, size=20, box=(340, 108), align="left", colour=GREEN),
        text(9004, 660, 28, size=18, box=(340, 26), align="left", colour=GREY),
        text(9005, 800, 100, size=20, box=(110, 26)),
        button(FIRST, 970, 62, size=(170, 72), colour="gold"),
        text(9002, 970, 66, size=26, box=(160, 40), colour=INK),
    )


def vip_page():
    page = group(
        10000,
        540,
        215,
        1080,
        430,
        picture(8001, 540, 385),
        text(9000, 540, 385, size=40, colour=GOLD),
        sign(FIRST, 50, 215, "left"),
        sign(SECOND, 1030, 215, "right"),
        scroll(10000, 540, 175, 860, 330, 620, group(10000, 430, 310, 860, 620, rich(9000, 430, 310, 840, 610))),
    )
    return group(20000, 590, 235, 1080, 430, page, panel="panel_dark", visible=False)


def crystal_shop():
    vip = [
        picture(8000, 100, 595),
        text(9000, 100, 595, size=34, colour=GOLD),
        picture(None, 340, 595, "bar_back", size=(306, 28)),
        picture(8002, 190, 595, "bar_gold", ax=0),
        text(9001, 340, 564, size=18),
        picture(8005, 580, 595),
        text(9004, 580, 595, size=34, colour=GOLD),
        text(9002, 690, 595, size=26, box=(90, 36), align="right"),
        text(None, 850, 595, "ui.popup.vip.missing", size=18, box=(200, 50), align="left", colour=GREY),
        text(9006, 100, 555, size=18, colour=GREEN),
    ]
    goods = group(
        10000,
        590,
        235,
        1080,
        430,
        table(560000, 540, 215, 1080, 430, product_row()),
        text(9000, 540, 215, "ui.popup.shop.empty", visible=False),
    )
    return popup(
        1180,
        650,
        vip,
        tab(POPUP + 7004, 150, 482, "shop_crystals"),
        tab(POPUP + 7005, 350, 482, "shop_packages"),
        tab(POPUP + 7006, 550, 482, "shop_tickets"),
        group(40000, 890, 490, 460, 60, picture(8000, 230, 30), clear(POPUP + 7007, 230, 30, 460, 60), visible=False),
        goods,
        vip_page(),
        button(POPUP + 7020, 1020, 595, "vip", size=(110, 56), colour="green"),
        button(POPUP + 7021, 1020, 595, "back", size=(110, 56)),
        toast(30000, 590, 300),
    )


def banner(*more):
    """A picture of 900 x 538 that leads somewhere; it may be hidden for a while, and it may sell something."""
    hide = group(
        10000,
        250,
        44,
        440,
        56,
        plate(POPUP + 7004, 220, 28, (440, 56), normal="panel_dark", chosen="panel"),
        picture(8001, 34, 28, "check_off", scaleX=0.8, scaleY=0.8),
        picture(8002, 34, 28, "check_on", scaleX=0.8, scaleY=0.8),
        text(9000, 250, 28, size=22, box=(360, 40), align="left"),
        text(9001, 510, 28, size=22),
    )
    clock = group(10000, 90, 28, 160, 52, picture(None, 80, 26, "slot", size=(150, 44)), text(9000, 80, 26, size=22))
    sale = group(
        20000,
        480,
        122,
        900,
        56,
        clock,
        rich(9000, 430, 26, 500, 32),
        rich(9001, 370, 26, 640, 32),
        text(9005, 430, 26, size=16, visible=False),
        text(9006, 370, 26, size=18, visible=False),
        picture(None, 800, 28, "button_gold", size=(180, 50)),
        text(9002, 800, 31, size=26, colour=INK),
        text(9003, 800, 31, size=26, colour=INK, visible=False),
        panel="panel_dark",
        visible=False,
    )
    return popup(
        960,
        650,
        picture(8000, 480, 360),
        clear(SECOND, 480, 360, 900, 430),
        hide,
        sale,
        button(FIRST, 850, 44, "close", size=(160, 60)),
        toast(30000, 480, 330),
        more,
        close=False,
    )


def layouts():
    return {
        "ChargeGameMoneyPopup.xml": gold(),
        "ChargeGameMoneyMorePopup.xml": more_gold(),
        "ChargeWingPopup.xml": stamina(),
        "ChargeCrystalPopup.xml": crystal_shop(),
        "BannerUITest.xml": banner(),
    }
