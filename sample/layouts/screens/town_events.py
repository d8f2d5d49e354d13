"""What the town tells: lists of banners, running events, questions and answers, what opens when."""

from elements import (
    CREAM,
    GOLD,
    GREY,
    NOTHING,
    POPUP,
    button,
    element,
    group,
    picture,
    plate,
    popup,
    rich,
    row,
    scroll,
    sign,
)
from elements import table, text, toast

from .purchases import banner

FIRST, SECOND = POPUP + 7002, POPUP + 7003
FAQ_WIDTH, FAQ_SLOTS = 670, 15


def banner_list():
    return banner(sign(POPUP + 7005, 36, 360, "left", zorder=2), sign(POPUP + 7006, 924, 360, "right", zorder=2))


def special_events():
    event = row(
        440,
        110,
        plate(FIRST, 220, 55, (436, 106), normal=NOTHING, chosen="row_selected"),
        picture(8001, 220, 55, "row_selected", size=(436, 106), visible=False),
        picture(8000, 56, 55),
        text(9000, 268, 72, size=20, box=(320, 52), align="left"),
        text(9001, 268, 26, size=15, box=(320, 24), align="left", colour=GREY),
    )
    article = rich(9000, 14, 330, 576, 40, ax=0, ay=1)
    details = group(
        10000, 810, 302, 620, 416, scroll(10000, 310, 208, 600, 388, 388, article), panel="panel_dark", visible=False
    )
    return popup(
        1160,
        640,
        text(9001, 250, 598, size=32, colour=GOLD),
        text(9000, 790, 540, size=26, colour=GOLD, box=(580, 40)),
        group(20000, 250, 300, 460, 530, table(550000, 230, 265, 440, 520, event), panel="panel_dark"),
        details,
        button(SECOND, 810, 40, "go", colour="gold", visible=False),
        toast(100000, 580, 320),
    )


def questions_and_answers():
    """Screens place the texts one below the other."""
    width = FAQ_WIDTH - 30

    def column(tag, size, colour):
        labels = [
            text(8000 + n, FAQ_WIDTH // 2, 0, size=size, box=(width, 0), align="left", colour=colour)
            for n in range(FAQ_SLOTS)
        ]
        return group(tag, 0, 0, 0, 0, labels)

    lines = [picture(8000 + n, FAQ_WIDTH // 2, 0, "line", scaleX=1.6, visible=False) for n in range(FAQ_SLOTS)]
    texts = column(10000, 24, GOLD), column(20000, 20, CREAM)
    back = picture(None, 380, 310, "panel_dark", size=(710, 440))
    return popup(
        760,
        640,
        back,
        element(
            "SCROLLVIEW",
            element("LAYOUT", texts, lines, tag=10000, w=FAQ_WIDTH, h=420),
            tag=20000,
            x=45,
            y=100,
            w=FAQ_WIDTH,
            h=420,
            inner_w=FAQ_WIDTH,
            inner_h=420,
            direction="vertical",
        ),
        button(FIRST, 380, 46, "community", size=(240, 64)),
        title="ui.faq.title",
    )


def openings():
    entry = row(
        700,
        116,
        plate(SECOND, 350, 58, (696, 112)),
        picture(8000, 66, 58),
        text(9000, 152, 58, size=20, box=(70, 60), colour=GOLD),
        text(9001, 370, 80, size=24, box=(340, 34), align="left"),
        text(9002, 370, 38, size=17, box=(340, 48), align="left", colour=GREY),
        picture(8001, 350, 58, "blackpoint.png", scaleX=692, scaleY=108, opacity=110),
        picture(8002, 626, 58, "lock"),
        button(FIRST, 620, 58, "go", size=(120, 60), colour="gold"),
    )
    level = group(
        30000,
        210,
        78,
        340,
        100,
        text(9001, 170, 74, size=30, colour=GOLD),
        picture(None, 170, 30, "bar_back"),
        picture(8001, 20, 30, "bar_green", ax=0),
        text(9004, 170, 30, size=18),
        text(9005, 170, 30, size=18),
        panel="panel_dark",
    )
    return popup(
        1160,
        640,
        picture(8002, 210, 320),
        level,
        table(550000, 775, 290, 700, 520, entry),
        toast(100000, 580, 320),
        title="ui.openings.title",
    )


def layouts():
    return {
        "BannerListPopup.xml": banner_list(),
        "PopupSpecialEvent.xml": special_events(),
        "FAQPopup.xml": questions_and_answers(),
        "OpenContentsLvPopup.xml": openings(),
    }
