"""Teams of five and opponents, as several screens show them."""

from elements import GOLD, POPUP, button, group, picture, popup, text, toast

def screen(*parts, beside=()):
    """Everything stands in two dialogs as large as the window."""
    inner = group(10000, 640, 360, 1280, 720, parts)
    return [group(10000, 640, 360, 1280, 720, inner, beside), toast(20000, 640, 360)]


PANEL = {"face": (8004, 2), "star": (8014, 1), "plate": 8019, "level": 9004}
DIALOG = {"face": (8000, 3), "star": (8002, 3), "plate": 8015, "level": 9000}


def team(x, y, step=78, scale=0.64, tags=PANEL):
    """Five heroes side by side; x is the middle of the first one."""
    out = []
    for place in range(5):
        middle = x + place * step
        (face, faces), (star, stars) = tags["face"], tags["star"]
        face, star = face + place * faces, star + place * stars
        size = {"scaleX": scale, "scaleY": scale}
        out += [
            picture(None, middle, y, "slot", size=(round(112 * scale), round(112 * scale))),
            picture(face, middle, y, **size),
            picture(face + 1, middle, y, **size),
            picture(star, middle, y - 56 * scale, zorder=1, **size),
            picture(tags["plate"] + place, middle - 42 * scale, y + 42 * scale, "slot", size=(28, 24), zorder=1),
            text(tags["level"] + place, middle - 42 * scale, y + 42 * scale, size=15, zorder=2),
        ]
    return out


def face(x, y, picture_tag, frame_tag, level_tag, scale=0.7):
    """A player's picture with his level."""
    size = {"scaleX": scale, "scaleY": scale}
    return [
        picture(picture_tag, x, y, **size),
        picture(frame_tag, x, y, **size),
        picture(None, x - 40 * scale, y - 42 * scale, "slot", size=(36, 26)),
        text(level_tag, x - 40 * scale, y - 42 * scale, size=16, colour=GOLD),
    ]


def opponent():
    """Another player's team; the button is to practise against it."""
    heroes = group(
        10000,
        330,
        190,
        600,
        130,
        team(76, 66, step=112, scale=0.9, tags=DIALOG),
        group(20000, 300, 136, 600, 24, text(None, 300, 12, "ui.pvp.event.tag.order", size=16, colour=GOLD)),
    )
    return popup(
        660,
        480,
        face(96, 386, 8000, 8001, 9009, scale=0.9),
        text(9000, 330, 422, size=28, box=(320, 40), align="left", colour=GOLD),
        text(9006, 360, 380, size=20, box=(380, 30), align="left"),
        text(9001, 235, 340, size=20, box=(130, 30), align="left"),
        text(9002, 350, 340, size=20, box=(100, 30), align="left", colour=GOLD),
        text(9003, 445, 340, size=20, box=(110, 30), align="left"),
        text(9004, 555, 340, size=20, box=(110, 30), align="left", colour=GOLD),
        heroes,
        text(9005, 330, 100, size=18),
        button(POPUP + 7002, 330, 54, "practise", size=(220, 64)),
    )
