"""The popups that tell about one item: what it is, what it is made of, where it is found; and universal soul stones."""

from elements import GOLD, GREY, NOTHING, POPUP, button, group, picture, plate, popup, rich, row, sign, table
from elements import text, toast, toned

WIDTH, HEIGHT = 1260, 640
SIDE, MIDDLE = 612, 306  # one of the two sides that stand beside each other
COIN = "Kelda/image/mask/icon_coin_30x32.png"


def item_box(tag, x, y, *more, scale=1, name=False, press=None, **look):
    """Its name or number stands below."""
    words = text(9000, 60, -16, size=20, box=(280 if name else 120, 28), colour=GOLD) if name else None
    parts = [
        None if press is not None else picture(None, 60, 60, "slot", size=(116, 116)),
        toned(8000, 60, 60),
        picture(8001, 60, 60),
        picture(8002, 94, 26, zorder=2),
    ]
    return group(tag, x, y, 120, 120, press, parts, words, more, scaleX=scale, scaleY=scale, **look)


def side(tag, *children, x=WIDTH // 2, **look):
    cross = sign(POPUP + 7001, SIDE - 40, 590, "close", zorder=5)
    return group(tag, x, HEIGHT // 2, SIDE, 628, children, cross, panel="panel", visible=False, **look)


def item():
    stats = [rich(9000 + line, 0, 216 - line * 27, 540, 27, ax=0) for line in range(9)]
    return side(
        10000,
        item_box(10000, 96, 530, picture(8003, 60, 14, visible=False, zorder=3)),
        text(9001, 340, 572, size=26, box=(330, 34), align="left", colour=GOLD),
        text(9000, 340, 532, size=22, box=(330, 30), align="left"),
        text(9002, 340, 496, size=22, box=(330, 30), align="left"),
        group(30000, MIDDLE, 400, 560, 90, text(9000, 280, 45, size=20, box=(550, 88), align="left", colour=GREY)),
        group(20000, 36, 110, 0, 0, stats),
        button(POPUP + 7002, MIDDLE, 54, "item_put_on", size=(240, 68), colour="gold", visible=False),
        button(POPUP + 7005, MIDDLE, 54, "item_worn", size=(240, 68), visible=False),
        button(POPUP + 7007, MIDDLE, 54, "item_use", size=(240, 68), colour="gold", visible=False),
    )


def part(number, count):
    apart = 138
    x = MIDDLE + round((number - (count - 1) / 2) * apart)
    words = [text(9000, 60, -18, size=20, box=(130, 28)), toast(10000, 60, 60, width=420)]
    press = plate(POPUP + 7011 + number, 60, 60, (116, 116), normal="slot")
    return item_box((number + 1) * 10000, x, 78, *words, press=press, scale=0.95)


def recipe():
    layouts = [
        group(count * 10000 + 10000, MIDDLE, 206, SIDE, 160, [part(number, count) for number in range(count)], visible=False)
        for count in range(1, 5)
    ]
    return group(
        20000,
        MIDDLE,
        240,
        SIDE,
        480,
        item_box(10000, MIDDLE, 404, name=True),
        picture(None, MIDDLE, 304, "line"),
        layouts,
        picture(8002, 230, 98, COIN),
        picture(8004, 230, 98, COIN),
        text(9000, 320, 98, size=26),
        button(POPUP + 7006, MIDDLE, 42, "item_craft", size=(260, 68), colour="gold"),
        button(POPUP + 7008, MIDDLE, 42, "item_craft_all", size=(260, 68), colour="green"),
    )


def source_row(width=580, height=104):
    return row(
        width,
        height,
        plate(POPUP + 7016, width // 2, height // 2, (width - 4, height - 4)),
        toned(8001, 72, height // 2, scaleX=0.58, scaleY=0.58),
        text(9001, 292, height // 2, size=21, box=(286, 70), align="left"),
        picture(8002, width - 70, height // 2, "lock", visible=False),
        button(POPUP + 7018, width - 76, height // 2, "go", size=(120, 60), colour="gold", visible=False),
        panel=None,
    )


def sources():
    return group(
        30000,
        MIDDLE,
        240,
        SIDE,
        480,
        item_box(10000, 80, 410, scale=0.9),
        text(9000, 370, 410, size=26, box=(420, 70), align="left", colour=GOLD),
        table(590000, MIDDLE, 172, 580, 330, source_row()),
    )


def way():
    """From the item at the left to the part that is looked at."""
    step = row(
        104,
        96,
        plate(POPUP + 7021, 46, 48, (88, 88), normal="slot"),
        toned(8000, 46, 48, scaleX=0.72, scaleY=0.72),
        picture(8001, 46, 48, scaleX=0.72, scaleY=0.72),
        picture(8002, 72, 24, scaleX=0.7, scaleY=0.7),
        picture(8003, 97, 48, "arrow_next", scaleX=0.4, scaleY=0.4, zorder=2),
        panel=None,
    )
    path = table(580000, 0, 0, 440, 96, step)
    path.set("layout_direction", "horizontal")
    path.set("x", "0")
    path.set("y", "0")
    return group(
        20000,
        MIDDLE + 8,
        HEIGHT // 2,
        SIDE,
        628,
        sign(POPUP + 7019, 48, 572, "back"),
        group(10000, 322, 572, 440, 96, path),
        recipe(),
        sources(),
        panel="panel",
        visible=False,
    )


def listed(tag, table_tag, title, *more, height=480):
    """Four things in a row; a press tells how to get one."""
    boxes = [
        group(
            (column + 1) * 10000,
            72 + column * 140,
            84,
            132,
            160,
            plate(POPUP + 7900 + column, 66, 94, (118, 118), normal="slot"),
            toned(8000, 66, 94),
            picture(8001, 66, 94),
            picture(8002, 100, 60, zorder=2),
            picture(8003, 66, 94),
            picture(8004, 66, 94, zorder=-1),
            text(9000, 66, 18, size=20),
            visible=False,
        )
        for column in range(4)
    ]
    shown = table(table_tag, MIDDLE, 548 - height // 2, 564, height, row(564, 168, boxes, panel=None))
    return side(tag, text(None, MIDDLE - 20, 588, title, size=28, box=(480, 44), colour=GOLD), shown, more)


def item_popup():
    confirm = button(POPUP + 7904, MIDDLE, 54, "ok", size=(260, 68), colour="gold")
    out = popup(
        WIDTH,
        HEIGHT,
        way(),
        item(),
        listed(30000, 600000, "ui.reinforcement.missing", height=510),
        listed(40000, 610000, "ui.reinforcement.costs", confirm, height=440),
        toast(100000, WIDTH // 2, HEIGHT // 2),
        close=False,
        panel=NOTHING,
    )
    return out


def change_stones():
    def stones(tag, x):
        count = text(9000, 60, -20, size=30, scaleX=0.8, scaleY=0.8)
        return item_box(tag, x, 262, group(8004, 60, 60, 0, 0, zorder=3), count)

    panel = group(
        10000,
        320,
        230,
        640,
        460,
        text(9000, 320, 362, size=22, box=(560, 64)),
        stones(10000, 140),
        group(8003, 320, 262, 0, 0, picture(None, 0, 0, "arrow_next", scaleX=0.8, scaleY=0.8)),
        stones(20000, 500),
        picture(None, 320, 142, "bar_back", size=(440, 34)),
        picture(8001, 104, 142, "bar_purple", size=(432, 24), ax=0),
        text(9001, 320, 142, size=20),
        text(9002, 320, 142, size=20, colour=GOLD),
    )
    return popup(
        640,
        470,
        panel,
        button(POPUP + 7002, 210, 62, "add_one", size=(180, 68), colour="green"),
        button(POPUP + 7003, 430, 62, "add_ten", size=(180, 68), colour="green"),
        toast(40000, 320, 235, width=560),
        title="ui.change.soulstone.title",
    )


def layouts():
    return {"CharacterItemEquipPopup.xml": item_popup(), "ChangeSoulStonePopup.xml": change_stones()}
