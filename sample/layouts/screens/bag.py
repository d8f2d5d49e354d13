"""The bag with everything that the player owns, and what can be done with it."""

from elements import GOLD, GREY, POPUP, button, clear, group, input_box, picture, plate, popup, reward_parts
from elements import rich, row, sign, tab, table, text, toast

from .hero_growth import pupil
from .pieces import line, sell, slot

TABS, ACTIONS, SKIP = 2000000, 4000000, 21000000
OK = POPUP + 7002


def bag():
    names = ("all", "gear", "reforged", "souls", "supplies", "pieces", "food")
    tabs = [tab(TABS + 7002 + i, 78 + i * 117, 596, f"bag_{name}", size=(114, 56)) for i, name in enumerate(names)]
    shown = table(500000, 400, 265, 784, 530, row(784, 194, [slot(number) for number in range(4)], panel=None))
    listed = group(10000, 430, 290, 820, 560, shown, panel="panel_dark")
    nothing = text(9000, 430, 290, "ui.bag.empty", size=26, box=(640, 80), colour=GREY, visible=False, zorder=2)
    return [group(10000, 640, 360, 1280, 720, listed, tabs, nothing), chosen(), toast(30000, 640, 360), skip_buttons()]


def skip_buttons():
    """Over whatever effect is played: a press anywhere shows the word, a press on it skips."""
    return [
        clear(SKIP + 7002, 640, 360, 1280, 720, visible=False),
        clear(SKIP + 7003, 1150, 660, 240, 110, visible=False),
    ]


def chosen():
    name = text(9000, 245, 65, size=24, box=(215, 70), align="left", colour=GOLD)
    about = group(
        20000,
        190,
        210,
        350,
        220,
        text(9000, 175, 150, size=21, box=(330, 130), align="left", valign="top"),
        text(9001, 175, 45, size=19, box=(330, 80), align="left", valign="top", colour=GREY),
    )
    actions = ((7003, "bag_about"), (7004, "give"), (7005, "craft"), (7006, "change"), (7007, "bag_open"))
    return group(
        20000,
        1055,
        320,
        380,
        580,
        group(10000, 190, 480, 360, 130, reward_parts(65, 65, count=False), name),
        line(390, "ui.have", 0, text(9000, 290, 390, size=24)),
        line(352, "ui.pieces.price", 0, text(9001, 290, 352, size=24), text(9002, 290, 352, size=20, colour=GREY)),
        about,
        button(ACTIONS + 7002, 100, 60, "sell", size=(160, 68)),
        [button(ACTIONS + own, 275, 60, caption, size=(170, 68), colour="gold") for own, caption in actions],
        panel="panel",
        visible=False,
    )


def detail():
    """Sections with a header each; two things in a row."""

    def entry(column):
        return group(
            (column + 1) * 10000,
            215 + column * 430,
            62,
            420,
            116,
            picture(None, 210, 58, "row", size=(416, 112)),
            group(10000, 60, 58, 120, 120, reward_parts(60, 60, count=False), scaleX=0.85, scaleY=0.85),
            text(9000, 265, 58, size=22, box=(270, 60), align="left"),
            rich(9001, 130, 58, 280, 34, ax=0),
            text(9002, 210, 58, size=22, box=(390, 64)),
            visible=False,
        )

    header = group(30000, 430, 58, 860, 60, picture(8000, 430, 30), picture(None, 430, 4, "line"), visible=False)
    nothing = text(9000, 430, 70, "ui.bag.nothing", size=20, colour=GREY, visible=False)
    rows = row(860, 124, header, entry(0), entry(1), nothing, panel=None)
    return popup(940, 620, table(560000, 470, 275, 860, 500, rows), title="ui.bag.about")


def training():
    heroes = row(900, 168, [pupil(column, many=False) for column in range(2)], panel=None)
    return popup(
        960,
        640,
        text(9000, 480, 560, size=20, colour=GREY),
        table(550000, 480, 275, 900, 530, heroes),
        toast(40000, 480, 320),
        title="ui.growth.training",
    )


def stone_heroes():
    def hero(column):
        return group(
            (column + 1) * 10000,
            225 + column * 450,
            74,
            444,
            144,
            plate(OK + column, 222, 72, (440, 140)),
            picture(8000, 66, 80, scaleX=0.85, scaleY=0.85),
            picture(8001, 66, 80, scaleX=0.85, scaleY=0.85),
            picture(8002, 66, 18, zorder=3, scaleX=0.75, scaleY=0.75),
            text(9000, 215, 112, size=22, box=(170, 30), align="left", colour=GOLD),
            picture(8003, 370, 112, scaleX=0.8, scaleY=0.8),
            text(9001, 145, 78, size=24),
            picture(None, 275, 40, "bar_back", size=(290, 30)),
            picture(8006, 134, 40, "bar_purple", size=(282, 20), ax=0),
            text(9002, 275, 40, size=18),
            text(9003, 275, 40, size=18, colour=GOLD),
            visible=False,
        )

    heroes = row(900, 148, [hero(column) for column in range(2)], panel=None)
    return popup(960, 620, table(570000, 480, 275, 900, 500, heroes), title="ui.change.soulstone.title")


def boxes():
    """How many to open; the number can be typed."""
    name = text(9000, 290, 65, size=26, box=(320, 70), align="left", colour=GOLD)
    return popup(
        620,
        470,
        group(20000, 310, 335, 480, 130, reward_parts(65, 65, count=False), name),
        text(None, 250, 246, "ui.have", size=22, colour=GREY),
        text(9000, 370, 246, size=26),
        button(POPUP + 7006, 80, 165, "bag_one", size=(100, 60)),
        sign(POPUP + 7003, 175, 165, "minus"),
        input_box(6000, 310, 165, 160, size=30, maxlength=3),
        sign(POPUP + 7004, 445, 165, "plus"),
        button(POPUP + 7005, 540, 165, "most", size=(100, 60)),
        button(OK, 310, 62, "bag_open", size=(220, 68), colour="gold"),
        title="ui.bag.boxes",
    )


def revealed():
    """One thing that chance has given, in the middle of its socket."""
    return group(
        10000,
        50,
        50,
        200,
        200,
        reward_parts(100, 100, count=False),
        text(9000, 170, 62, size=24),
        text(9001, 100, 22, size=20, box=(200, 52)),
    )


def received():
    thing = [
        [picture(tag, 66, 50, scaleX=0.72, scaleY=0.72) for tag in (8004, 8000, 8001, 8002, 8003)],
        text(9001, 320, 50, size=24, box=(360, 60), align="left"),
    ]
    return popup(
        600,
        600,
        table(580000, 300, 315, 540, 430, row(540, 100, thing)),
        button(POPUP + 7001, 300, 56, "ok", size=(220, 68), colour="gold"),
        title="ui.bag.received",
        close=False,
    )


def layouts():
    return {
        "EquipmentUITest.xml": bag(),
        "EquipmentSellPopup.xml": sell("ui.bag.sell"),
        "EquipmentDetailPopup.xml": detail(),
        "EquipmentUsePopup.xml": training(),
        "EquipmentUseSoulStonePopup.xml": stone_heroes(),
        "EquipmentUseRandomBoxPopup.xml": boxes(),
        "EquipmentRandomboxRewardPopup.xml": received(),
        "RewadItemBox.xml": revealed(),
    }
