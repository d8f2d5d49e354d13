"""The town with its three layers of depth, and the menu around it.

Buildings stand on the ground: their places are given as the middle and the height of their base.
"""

from elements import GOLD, NOTHING, button, clear, element, group, picture, plate, scrolling, text, toast

TOP, DOORS = 1000000, 2000000
TOWN = "Kelda/image/town/"
WIDTH = 2428

# button, picture and caption, middle, base, size of the picture, how large it is shown; far ones first
BUILDINGS = (
    (7003, "tower", 150, 350, (170, 380), 0.8),
    (7009, "ruins", 440, 345, (250, 190), 1),
    (7006, "guild", 1060, 330, (340, 330), 0.95),
    (7004, "arena", 1510, 345, (320, 210), 1),
    (7011, "pier", 1920, 340, (250, 250), 0.95),
    (7002, "forest", 2185, 335, (320, 270), 0.95),
    (7012, "wagon", 130, 175, (220, 180), 1),
    (7015, "restaurant", 415, 180, (240, 220), 1),
    (7008, "shop", 700, 180, (220, 210), 1),
    (7007, "summons", 955, 165, (240, 240), 1),
    (7010, "adventure", 1290, 170, (300, 280), 0.95),
    (7005, "forge", 1590, 185, (230, 220), 1),
    (7013, "ranking", 1950, 180, (180, 200), 0.95),
)
LOCKS = {7002: 8020, 7003: 8021, 7004: 8022, 7005: 8023, 7006: 8024, 7008: 8026, 7009: 8027, 7015: 8028}
EVENTS = {
    7009: 8000,
    7003: 8002,
    7004: 8003,
    7002: 8004,
    7010: 8005,
    7015: 8006,
    7012: 8007,
    7011: 8008,
    7006: 8009,
    7007: 8010,
}
NEWS = {7002: (8010, 8011), 7004: (8012,), 7007: (8013,), 7015: (8014,)}

# What moves: tag and place. The castle's flags, its light, sun and lanterns share one.
FIGURES = {
    8000: (1752, 250),
    8001: (1800, 420),
    8002: (1770, 424),
    8003: (1060, 490),
    8005: (1510, 440),
    8006: (1290, 290),
    8007: (150, 590),
    8008: (1590, 290),
    8009: (2185, 400),
    8029: (1150, 116),
    8030: (2080, 425),
}


def spot(tag, name, x, base, size, scale, action=1):
    """A building that is pressed where it can be seen, with its name before it."""
    height = size[1] * scale
    lift = 32 if base > 300 else 6  # roofs in front would cover the names of those behind
    caption = element("SPRITE", normalImage=f"Kelda/ko/image/town/{name}.png", offsety=-size[1] / 2 + lift)
    item = element("MENUITEMSPRITE", caption, tag=tag, normalImage=f"{TOWN}{name}.png", action=action)
    door = element("ACTIONBUTTON", item, tag=DOORS, x=x, y=round(base + height / 2 - 14), scaleX=scale, scaleY=scale)
    return scrolling([door])


def top_of(row):
    return row[3] + row[4][1] * row[5]


def marks():
    """Locks, dots for news, and presents over the places where an event is going on."""
    out, events = [], []
    for row in BUILDINGS:
        tag, _, x, base = row[:4]
        top = top_of(row)
        if tag in LOCKS:
            out.append(picture(LOCKS[tag], x, base + 70, "lock", scaleX=1.2, scaleY=1.2, visible=False))
        for place, dot in enumerate(NEWS.get(tag, ())):
            out.append(picture(dot, x + 70 + 26 * place, top - 40, "red_dot", scaleX=1.3, scaleY=1.3, visible=False))
        if tag in EVENTS:
            events.append(picture(EVENTS[tag], x - 60, min(top + 6, 600), f"{TOWN}event.png", visible=False))
    return out, group(50000, WIDTH // 2, 360, WIDTH, 720, events)


def layer(tag, name, width, *children):
    back = element("DIALOG", children, tag=tag, filename=f"{TOWN}{name}.png", x=0, y=0)
    return element("PARALLAXCHILDDIALOG", back, w=width)


def poster(tag, x, y, name=NOTHING, **look):
    """A button that takes the size of the banner that it shows."""
    item = element("MENUITEMSPRITE", tag=tag % 1000000, normalImage=name, action=2)
    return element("ACTIONBUTTON", item, tag=tag // 1000000 * 1000000, x=x, y=y, **look)


def notice_board():
    banner = poster(DOORS + 7016, 130, 112, f"{TOWN}notice.png")
    return group(100000, 725, 440, 260, 220, picture(None, 130, 110, f"{TOWN}notice_board.png"), banner)


def town():
    clouds = [picture(8001, -256, 600, f"{TOWN}cloud_far.png"), picture(8002, 1109, 600, f"{TOWN}cloud_far.png")]
    near = [
        picture(tag, x, y, f"{TOWN}{name}.png")
        for tag, x, y, name in (
            (8004, -479, 520, "cloud"),
            (8005, 1109, 520, "cloud"),
            (8006, -512, 630, "cloud_near"),
            (8007, 1109, 630, "cloud_near"),
        )
    ]
    temple = spot(7014, "proving", 965, 503, (200, 170), 0.8, action=2)  # its name stands before gaps
    locked = picture(8008, 965, 557, "lock", visible=False)
    signs, events = marks()
    figures = [picture(tag, x, y) for tag, (x, y) in FIGURES.items()]
    far = [spot(*row) for row in BUILDINGS[:6]]
    close = [spot(*row) for row in BUILDINGS[6:]]
    behind = [figure for figure, tag in zip(figures, FIGURES) if tag in (8000, 8001, 8002, 8030)]
    before = [figure for figure in figures if figure not in behind]
    return [
        element(
            "PARALLAXNODE",
            layer(50000, "sky", 1480, clouds),
            layer(10000, "hills", 1750, near, temple, locked),
            layer(20000, "ground", WIDTH, behind, far, close, notice_board(), before, signs, events),
            tag=26000001,
            w=WIDTH,
        ),
        toast(20000, 640, 360),
        picture(8009, 0, 0),
    ]


# --- The menu


def entry(tag, x, y, icon, caption, dot=None, size=76):
    """An icon with its name; the dot tells that there is something new."""
    return [
        button(TOP + tag, x, y, size=(size, size), icon=f"icon_{icon}"),
        picture(None, x, y - 46, "blackpoint.png", scaleX=92, scaleY=20, opacity=110),
        text(None, x, y - 46, caption, size=16),
        picture(dot, x + 30, y + 30, "red_dot", visible=False) if dot else None,
    ]


def gift(tag, own, y, icon, caption):
    parts = entry(own, 50, 56, icon, caption, dot=8000)
    return group(tag, 56, y, 100, 110, parts, visible=False)


def next_contents():
    """What the next level opens. It slides to the left, where only its end stays to be seen."""
    return group(
        50000,
        128,
        84,
        256,
        74,
        plate(TOP + 7015, 128, 37, (256, 74), normal="panel_dark", chosen="panel"),
        text(9000, 62, 52, size=18, colour=GOLD),
        text(9001, 68, 24, size=16, box=(122, 34)),
        picture(8000, 168, 37, scaleX=0.7, scaleY=0.7),
        picture(8001, 225, 37, "button_right", scaleX=0.7, scaleY=0.7, visible=False),
        picture(8002, 225, 37, "button_left", scaleX=0.7, scaleY=0.7),
        clear(TOP + 7016, 225, 37, 54, 66),
    )


def crystal_set():
    offer = group(
        10000,
        50,
        56,
        100,
        110,
        button(TOP + 7011, 50, 62, size=(76, 76), icon="icon_crystals", colour="gold"),
        picture(None, 50, 12, "bar_back", size=(100, 28)),
        text(9000, 50, 12, size=16, colour=GOLD),
        visible=False,
    )
    daily = group(20000, 50, 56, 100, 110, entry(7012, 50, 62, "crystals", "ui.town.crystals", dot=8000), visible=False)
    return group(40000, 660, 580, 100, 110, offer, daily)


def banners():
    icon = group(
        60000,
        794,
        602,
        100,
        110,
        poster(TOP + 7018, 50, 62, scaleX=0.85, scaleY=0.85),
        picture(None, 50, 10, "bar_back", size=(104, 28)),
        text(9000, 50, 10, size=16, colour=GOLD),
        visible=False,
    )
    bar = group(100000, 1000, 598, 300, 56, poster(TOP + 7013, 150, 28, scaleX=0.7, scaleY=0.7), visible=False)
    return icon, bar


def guild_war():
    return group(
        110000,
        470,
        598,
        200,
        60,
        picture(8000, 100, 43, scaleX=0.8, scaleY=0.8),
        text(9000, 100, 18, size=22, colour=GOLD),
        panel="notice",
        visible=False,
    )


def menu():
    """The part of the top bar's layout that only the town shows."""
    social = group(
        20000,
        908,
        96,
        96,
        110,
        group(10000, 48, 55, 96, 110, entry(7017, 48, 55, "friends", "ui.town.friends")),
        group(20000, 48, 55, 96, 110, entry(7017, 48, 55, "help", "ui.town.ask"), visible=False),
    )
    help_button = group(8000, 48, 55, 96, 110, entry(7019, 48, 55, "help", "ui.town.help"))
    # The lowest 36 points belong to the chat.
    return [
        clear(TOP + 7002, 170, 655, 320, 110),
        gift(30000, 7009, 540, "gift", "ui.town.welcome"),
        gift(80000, 7020, 430, "welcome", "ui.town.return"),
        gift(90000, 7021, 320, "growth", "ui.town.growth"),
        crystal_set(),
        banners(),
        guild_war(),
        next_contents(),
        group(70000, 720, 96, 96, 110, help_button),
        entry(7010, 814, 96, "events", "ui.town.events", dot=8007),
        social,
        picture(8006, 938, 126, "red_dot", visible=False),
        entry(7008, 1002, 96, "mail", "ui.town.mail", dot=8005),
        entry(7007, 1096, 96, "attendance", "ui.town.attendance", dot=8004),
    ]


def layouts():
    return {"MainUITest.xml": town()}
