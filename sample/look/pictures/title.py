"""The title screen: its country, the name of the game, and a badge for each kind of account."""

from .places import landscape
from .svg import CREAM, EDGE, Drawing
from .truetype import text_width

# kind of account -> sign, colours
BADGES = {
    "guest": ("", ("#9aa6c4", "#566084")),
    "facebook": ("f", ("#5b8de8", "#2a4f9e")),
    "twitter": ("t", ("#74ccf5", "#2a86bb")),
    "google": ("G", ("#f59a8a", "#bb4438")),
    "naver": ("N", ("#7ad98a", "#2a8a44")),
}


def country():
    drawing = landscape("meadow")
    for x, y, size, sign in ((640, 300, 300, "🏰"), (250, 150, 130, "☁️"), (1010, 210, 100, "☁️"), (420, 90, 70, "🐉")):
        drawing.emoji(x, y, size, sign)
    return drawing


def name(words, size):
    width = round(text_width(words, size) + size)
    drawing = Drawing(width, round(size * 1.6))
    drawing.text(width / 2, size * 1.2, size, words, "#7a3a10", "#ffffff", size / 4)
    return drawing.text(width / 2, size * 1.16, size, words, ("#fff3b0", "#f0932b"), "#7a3a10", size / 12)


def badge(sign, colours):
    drawing = Drawing(46, 49).circle(23, 24, 21, colours, CREAM, 2)
    return drawing.text(23, 34, 30, sign, "#ffffff", EDGE, 2) if sign else drawing.emoji(23, 24, 34, "🙂")


def pictures():
    badges = {
        f"Kelda/{locale}/image/mask/txticon_{kind}_login_46x49": badge(*look)
        for locale in ("en", "ko")
        for kind, look in BADGES.items()
    }
    effects = {"title_country": country(), "title_name": name("켈다", 170), "title_name_global": name("Kelda", 170)}
    effects = {f"Kelda/image/effect/{picture}": drawing for picture, drawing in effects.items()}
    return {f"{path}.png": drawing for path, drawing in (badges | effects).items()}
