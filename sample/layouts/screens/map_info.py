"""One stage of the adventure: who waits there, what can be found, the way in and the sweep."""

from elements import GOLD, GREEN, GREY, INK, POPUP, action_button, button, element, file_of, group, picture, plate, popup, row, table, text
from elements import toast

MENU = 2000000
ITEM = "Kelda/image/face/item_{}.jpg"
COIN = "Kelda/image/mask/icon_coin_30x32.png"
STAMINA = "Kelda/image/mask/ui_attend_wing.png"
STARS = (-74, 0, 74)


def across(view):
    """A table that scrolls sideways."""
    view.set("layout_direction", "horizontal")
    return view


def frame(tag, width, height, name, y):
    """Hangs from its place and can grow."""
    look = {"filename": file_of(name), "size": 20, "w": width, "h": height, "x": 0, "y": y - height // 2}
    return element("SACLE9SPRITE", tag=tag, **look)


def face_parts(x, y, level=True):
    """A hero or an enemy."""
    return [
        picture(8000, x, y),
        picture(8001, x, y),
        picture(8002, x, y - 42),
        picture(8004, x + 38, y + 40, "notice", size=(40, 30)) if level else None,
        text(9004, x + 38, y + 40, size=18) if level else None,
    ]


def bubble(tag):
    """What a finger learns that rests on something. It hangs from its top and grows with its text."""
    price = [picture(None, 14, 14, COIN, scaleX=0.8, scaleY=0.8), text(9000, 90, 14, size=20, box=(110, 28), align="left", colour=INK)]
    return group(
        tag,
        640,
        600,
        0,
        0,
        frame(8005, 420, 160, "bubble", 0),
        frame(8003, 396, 70, "panel_dark", -84),
        group(10000, -162, -44, 0, 0, face_parts(0, 0, level=False), scaleX=0.6, scaleY=0.6),
        text(9000, 45, -28, size=22, box=(320, 30), align="left", colour=INK),
        text(9001, -15, -60, size=20, box=(200, 28), align="left", colour=INK),
        group(20000, 140, -60, 28, 28, price, visible=False),
        group(30000, -101, -60, 28, 28, price, visible=False),
        group(8006, 160, -30, 0, 0, picture(None, 0, 0, "Kelda/ko/image/mask/txt_boss.png"), visible=False),
        text(9002, 0, -89, size=20, box=(370, 0), align="left", valign="top", ax=0.5, ay=1),
        visible=False,
        zorder=30,
    )


def tickets():
    """Golden or plain ones: the chosen kind can't be pressed."""
    kinds = []
    for own, count, item, x in ((7011, 9000, 1233, 95), (7012, 9001, 1231, 265)):
        kinds += [
            action_button(MENU + own, x, 36, None, (160, 64), file_of("tab"), None, file_of("tab_selected")),
            picture(None, x - 45, 36, ITEM.format(item), scaleX=0.42, scaleY=0.42, zorder=1),
            text(count, x + 25, 36, size=24, box=(80, 34), zorder=1),
        ]
    return group(30000, 1070, 285, 360, 72, kinds, visible=False)


def special_tickets():
    return group(
        40000,
        1070,
        285,
        360,
        72,
        picture(None, 180, 36, "panel_dark", size=(180, 64)),
        picture(None, 135, 36, ITEM.format(1232), scaleX=0.42, scaleY=0.42),
        text(9000, 205, 36, size=24, box=(80, 34)),
        visible=False,
    )


def screen():
    enemy = row(
        124,
        160,
        picture(8003, 62, 82, "halo", size=(124, 156), visible=False),
        group(10000, 62, 76, 0, 0, face_parts(0, 0)),
        panel=None,
    )
    drop = row(116, 124, picture(None, 58, 62, "slot", size=(108, 108)), item_parts(58, 62), panel=None)
    stars = [picture(None, 1070 + x, 572, "star_off", scaleX=1.5, scaleY=1.5) for x in STARS]
    stars += [picture(8001 + n, 1070 + x, 572, "star_on", scaleX=1.5, scaleY=1.5) for n, x in enumerate(STARS)]
    captions = ("story_normal", "story_hard", "story_heroic")
    difficulties = [
        button(MENU + 7006 + n, 1070, 500, name, size=(240, 60), visible=False, colour=colour)
        for n, (name, colour) in enumerate(zip(captions, ("green", "gold", "red")))
    ]
    count = group(
        20000,
        1070,
        438,
        340,
        46,
        picture(None, 170, 23, "panel_dark", size=(300, 44)),
        text(None, 95, 23, "ui.map.info.today", size=22, box=(130, 30), colour=GREY),
        text(9000, 225, 23, size=24, box=(130, 32), colour=GOLD),
        visible=False,
    )
    return [
        picture(None, 640, 360, "Kelda/image/bg_special_map.jpg", zorder=-2),
        picture(None, 440, 320, "panel", size=(840, 600), zorder=-1),
        text(9000, 440, 582, size=32, box=(780, 44), colour=GOLD),
        text(9001, 440, 534, size=22, box=(780, 56)),
        text(8010, 440, 452, "ui.map.info.enemies", size=22, box=(780, 30), colour=GREY),
        text(8011, 440, 452, "ui.map.info.helpers", size=22, box=(780, 30), colour=GREY, visible=False),
        across(table(510000, 440, 352, 790, 160, enemy)),
        text(None, 440, 242, "ui.map.info.drops", size=22, box=(780, 30), colour=GREY),
        across(table(500000, 440, 152, 790, 124, drop)),
        text(9002, 290, 490, "ui.prove.best.record", size=24, box=(260, 34), align="right", visible=False),
        text(9003, 570, 490, size=26, box=(280, 36), align="left", colour=GOLD, visible=False),
        picture(None, 1070, 320, "panel_light", size=(380, 600), zorder=-1),
        stars,
        difficulties,
        count,
        button(MENU + 7002, 1070, 378, "buy_clears", size=(240, 60), colour="green", visible=False),
        tickets(),
        special_tickets(),
        button(MENU + 7003, 980, 208, "pass", size=(170, 64), visible=False),
        text(9005, 1038, 210, size=24, box=(40, 30), colour=GOLD, visible=False, zorder=2),
        button(MENU + 7004, 1160, 208, "pass", size=(170, 64), visible=False),
        picture(None, 1030, 142, STAMINA, scaleX=0.5, scaleY=0.5),
        text(9004, 1095, 142, size=28, box=(80, 36), align="left", colour=GREEN),
        button(MENU + 7005, 1070, 74, "fight", size=(320, 88), colour="gold"),
        bubble(50000),
        bubble(60000),
        toast(100000, 640, 360),
    ]


def item_parts(x, y, scale=1):
    look = {"scaleX": scale, "scaleY": scale}
    corner = round(36 * scale)
    return [picture(8000, x, y, **look), picture(8001, x, y, **look), picture(8002, x + corner, y - corner, **look)]


def difficulties():
    """Their names and from which level they open."""
    rows = []
    for number in range(3):
        y = 330 - number * 100
        rows += [
            plate(POPUP + 7002 + number, 280, y, (460, 88)),
            text(9000 + number, 280, y + 16, size=28, box=(420, 36), zorder=1),
            text(9003 + number, 280, y - 20, size=20, box=(420, 28), zorder=1),
        ]
    return popup(560, 460, rows, title="ui.difficulty")


def templates(*rows):
    """A table's rows of different kinds: the screen says which is which."""
    for number, each in enumerate(rows):
        each.set("idx", str(number))
    return rows


def swept():
    width = 660
    title = row(
        width,
        46,
        text(8000, 300, 23, "ui.pass.popup.round", size=24, box=(120, 32), align="right", colour=GOLD),
        text(9000, 400, 23, size=26, box=(60, 32), align="left", colour=GOLD),
        text(8001, 330, 23, "ui.pass.popup.bonus", size=24, box=(400, 32), colour=GREEN, visible=False),
        panel="row_selected",
    )
    gains = row(
        width,
        44,
        text(None, 120, 22, "ui.point.type.11", size=20, box=(180, 30), align="right", colour=GREY),
        text(9000, 280, 22, size=22, box=(110, 30), align="left"),
        picture(None, 420, 22, COIN),
        text(9001, 520, 22, size=22, box=(150, 30), align="left"),
        panel=None,
    )
    boxes = [
        group(
            (number + 1) * 10000,
            66 + number * 132,
            78,
            120,
            140,
            picture(None, 60, 84, "slot", size=(108, 108)),
            item_parts(60, 84),
            text(9000, 60, 14, size=20),
        )
        for number in range(5)
    ]
    items = row(width, 156, boxes, text(9000, width // 2, 78, "ui.pass.popup.no.item", size=24, visible=False), panel=None)
    rows = table(550000, 360, 300, width, 380, title)
    rows.remove(title)
    rows.extend(templates(title, gains, items))
    return popup(
        720,
        580,
        picture(8014, 360, 290, "Kelda/image/effect/rays.png", visible=False, zorder=-1),
        picture(None, 360, 300, "panel_dark", size=(680, 400)),
        rows,
        button(POPUP + 7002, 360, 56, "ok", colour="gold"),
        title="ui.pass.popup.title",
    )


def shop_notice():
    """The wagon, the flying boat, or both."""
    return popup(
        700,
        420,
        picture(8000, 220, 250, "icon_wagon", scaleX=1.6, scaleY=1.6),
        picture(8001, 220, 170, "shadow"),
        picture(8002, 480, 250, "icon_boat", scaleX=1.6, scaleY=1.6),
        picture(8003, 480, 170, "shadow"),
        text(9000, 350, 365, size=26, box=(540, 60), colour=GOLD),
        button(POPUP + 7011, 350, 70, "go", size=(220, 66), colour="gold"),
    )


def layouts():
    return {
        "MapInfoUITest.xml": screen(),
        "MapDifficultySelectPopup.xml": difficulties(),
        "PopupTicketResult.xml": swept(),
        "PopupShopOpenNoti.xml": shop_notice(),
    }
