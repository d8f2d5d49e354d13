"""The shapes that all pictures are made of, and the colours of the game."""

from functools import lru_cache
from html import escape

from .truetype import text_width

NIGHT, EDGE, CREAM, GOLD = "#131726", "#0b0e18", "#f8ffdc", "#e2b35c"
PANEL, PANEL_LIGHT, PANEL_DARK = ("#36425f", "#222b44"), ("#4b5a80", "#33405f"), ("#1d243a", "#141a2b")
# Colours of worth: white, green, blue, purple, gold; grades of heroes, ranks of items and weapons use them alike.
WORTH = (
    ("#e3e6ee", "#7d8499"),
    ("#8ee070", "#2f7d33"),
    ("#74bdf7", "#235c9e"),
    ("#d48df2", "#6b2a93"),
    ("#ffd768", "#a8641a"),
)


class Drawing:
    """Collects shapes; str() gives the finished SVG."""

    def __init__(self, width, height):
        self.width, self.height, self.shapes, self.gradients = width, height, [], {}

    def __str__(self):
        gradients = "".join(
            f'<linearGradient id="{name}" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{top}"/>'
            f'<stop offset="1" stop-color="{bottom}"/></linearGradient>'
            for (top, bottom), name in self.gradients.items()
        )
        return (
            f'<svg xmlns="http://www.w3.org/2000/svg" width="{self.width}" height="{self.height}">'
            f"<defs>{gradients}</defs>{''.join(self.shapes)}</svg>"
        )

    def paint(self, colour):
        """A colour, or a pair of colours from top to bottom."""
        if isinstance(colour, str):
            return colour
        return f"url(#{self.gradients.setdefault(tuple(colour), f'g{len(self.gradients)}')})"

    def add(self, shape):
        self.shapes.append(shape)
        return self

    def box(self, x, y, width, height, fill, radius=0, edge="none", thick=0, opacity=1):
        return self.add(
            f'<rect x="{x}" y="{y}" width="{width}" height="{height}" rx="{radius}" fill="{self.paint(fill)}" '
            f'stroke="{self.paint(edge)}" stroke-width="{thick}" opacity="{opacity}"/>'
        )

    def circle(self, x, y, radius, fill, edge="none", thick=0, opacity=1):
        return self.add(
            f'<circle cx="{x}" cy="{y}" r="{radius}" fill="{self.paint(fill)}" stroke="{self.paint(edge)}" '
            f'stroke-width="{thick}" opacity="{opacity}"/>'
        )

    def path(self, points, fill="none", edge="none", thick=0, opacity=1):
        return self.add(
            f'<path d="{points}" fill="{self.paint(fill)}" stroke="{self.paint(edge)}" stroke-width="{thick}" '
            f'stroke-linejoin="round" stroke-linecap="round" opacity="{opacity}"/>'
        )

    def text(self, x, y, size, words, fill=CREAM, edge=EDGE, thick=None, anchor="middle"):
        """y is the baseline. The outline lies behind the letters."""
        thick = size / 7 if thick is None else thick
        style = (
            f'x="{x}" y="{y}" font-family="NanumGothic" font-weight="bold" font-size="{size}" text-anchor="{anchor}"'
        )
        words = escape(words)
        if thick:
            self.add(
                f'<text {style} fill="{edge}" stroke="{edge}" stroke-width="{thick}" stroke-linejoin="round">{words}</text>'
            )
        return self.add(f'<text {style} fill="{self.paint(fill)}">{words}</text>')

    def emoji(self, x, y, size, sign, opacity=1, turn=0):
        """A colour picture centred at x, y."""
        place = f'x="{x - size / 2}" y="{y - size / 2}" width="{size}" height="{size}"'
        return self.add(f'<image {place} opacity="{opacity}" transform="rotate({turn} {x} {y})" href="emoji:{sign}"/>')


def star(x, y, radius, fill="#ffd95e", edge="#7a4a10", thick=2):
    """Arguments for Drawing.path of a five-pointed star."""
    return {"points": star_points(x, y, radius), "fill": fill, "edge": edge, "thick": thick}


@lru_cache(maxsize=None)
def star_points(x, y, radius):
    from math import cos, pi, sin

    corners = []
    for corner in range(10):
        reach = radius if corner % 2 == 0 else radius * 0.45
        corners.append(f"{x + reach * sin(corner * pi / 5):.1f},{y - reach * cos(corner * pi / 5):.1f}")
    return "M" + " L".join(corners) + " Z"


def label(words, size=30, fill=("#fffbe0", "#ffc861")):
    """A picture that is only text, as wide as the text."""
    width = round(text_width(words, size) + size * 0.6)
    return Drawing(max(8, width), round(size * 1.5)).text(width / 2, size * 1.1, size, words, fill)


def icon(sign, width=64, height=None):
    """A colour picture by itself on nothing."""
    height = height or width
    return Drawing(width, height).emoji(width / 2, height / 2, min(width, height) * 0.94, sign)
