"""What the result of a battle is announced with."""

from .svg import EDGE, GOLD, PANEL, Drawing, icon, star


def ribbon(fill, dark):
    """Carries a word; its ends are folded back."""
    drawing = Drawing(620, 130)
    for points in ("M8 34 H110 V118 H8 L40 76 Z", "M612 34 H510 V118 H612 L580 76 Z"):
        drawing.path(points, dark, EDGE, 4)
    return drawing.path("M70 12 H550 V100 H70 Z", fill, EDGE, 4).path("M78 22 H542 M78 90 H542", "none", GOLD, 3)


def gains():
    """Level, experience and gold."""
    drawing = Drawing(330, 210).box(3, 3, 324, 204, PANEL, 18, GOLD, 3)
    drawing.path(**star(40, 44, 22))
    return drawing.emoji(40, 106, 38, "📖").emoji(40, 166, 38, "🪙")


def pictures():
    drawings = {
        "ribbon_won": ribbon(("#e0574a", "#a32b2b"), "#7a1f24"),
        "ribbon_lost": ribbon(("#66708c", "#3d455c"), "#2b3144"),
        "gains": gains(),
        "result_star": Drawing(110, 110).path(**star(55, 58, 50, ("#fff0a0", "#ffb52e"), "#7a4a10", 4)),
        "crow": icon("🐦‍⬛", 72),
    }
    return {f"Kelda/image/effect/{name}.png": drawing for name, drawing in drawings.items()}
