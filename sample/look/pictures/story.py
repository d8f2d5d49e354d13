"""The story before the game: pages of a picture book, and the two figures that turn them.

A page is a landscape that slowly comes nearer, the people in front of it, and a text.
"""

from tables import lists
from tables.xml import document, element

from .places import landscape
from .svg import NIGHT, Drawing

LANGUAGES = ("en", "ko")
FIGURES = {"prologue": lambda number: number < 11, "prologue2": lambda number: number >= 11}
FRAMES = 60  # a second


def pages():
    return lists.read("story.txt", "motion", "seconds", "ground", "signs", "en", "ko")


def people(page):
    drawing = Drawing(1280, 460)
    for place, sign in enumerate(page.signs.split()):
        x, size = 300 + 340 * place, (210, 250, 210)[place % 3]
        drawing.add(
            f'<ellipse cx="{x}" cy="436" rx="{size * 0.42:.0f}" ry="{size * 0.08:.0f}" fill="#000000" opacity="0.35"/>'
        )
        drawing.emoji(x, 430 - size / 2, size, sign)
    return drawing


def words(text):
    lines = text.split(" / ")
    drawing = Drawing(1280, 150).box(0, 0, 1280, 150, NIGHT, opacity=0.82)
    for number, line in enumerate(lines):
        drawing.text(640, 90 + 44 * (number - (len(lines) - 1) / 2), 32, line)
    return drawing


def pictures():
    out = {}
    for page in pages():
        for language in LANGUAGES:
            folder = f"Kelda/{language}/prologue/{page.motion}_"
            out[folder + "place.jpg"] = landscape(page.ground, 1408, 792)
            out[folder + "people.png"] = people(page)
            out[folder + "words.png"] = words(getattr(page, language))
    return out


def key(frame, **change):
    return element("key", {"frame": frame} | change)


def page_bones(page):
    """The page is hidden while another one is open."""
    for part, ending, y in (("place", "jpg", 0), ("people", "png", 10), ("words", "png", -285)):
        name = f"{page.motion}_{part}"
        shown = element("display", {"name": name, "image": f"{name}.{ending}"})
        yield element("bone", {"name": name, "y": y, "opacity": 0}, [shown])


def turned(page, stays):
    """One motion: its own page opens and closes, the others rest hidden. The last one stays open without its words."""
    end, left = page.seconds * FRAMES, 255 if stays else 0
    tracks = {
        "place": [
            key(0, opacity=0, scaleX=0.95, scaleY=0.95),
            key(40, opacity=255),
            key(end - 30),
            key(end, opacity=left, scaleX=1.08, scaleY=1.08),
        ],
        "people": [
            key(0, opacity=0, y=-50, ease="out"),
            key(30, opacity=0, ease="out"),
            key(75, opacity=255, y=10),
            key(end - 30),
            key(end, opacity=left),
        ],
        "words": [key(0, opacity=0), key(50, opacity=0), key(80, opacity=255), key(end - 30), key(end, opacity=0)],
    }
    listed = [element("track", {"bone": f"{page.motion}_{part}"}, keys) for part, keys in tracks.items()]
    return element("motion", {"name": page.motion, "frames": end}, listed)


def figure(name, belongs):
    told = [page for page in pages() if belongs(int(page.motion[1:]))]
    parts = [bone for page in told for bone in page_bones(page)]
    parts += [turned(page, page is told[-1]) for page in told]
    return element("armature", {"name": name}, parts) + "\n"


def files():
    return {
        f"Kelda/{language}/prologue/{name}.csb": figure(name, belongs)
        for name, belongs in FIGURES.items()
        for language in LANGUAGES
    }
