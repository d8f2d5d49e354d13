"""What the effect animations move about."""

from .svg import EDGE, GOLD, PANEL, PANEL_LIGHT, Drawing, icon, star


def spark(size=64):
    middle, thin = size / 2, size * 0.06
    points = f"M{middle} 0 L{middle + thin} {middle - thin} L{size} {middle} L{middle + thin} {middle + thin} L{middle} {size} L{middle - thin} {middle + thin} L0 {middle} L{middle - thin} {middle - thin} Z"
    return Drawing(size, size).circle(middle, middle, size * 0.2, "#fff6c8", opacity=0.35).path(points, "#fffbe6")


def ring(size=200):
    drawing = Drawing(size, size)
    for thick, opacity in ((18, 0.2), (10, 0.4), (4, 1)):
        drawing.circle(size / 2, size / 2, size / 2 - 12, "none", "#ffe28a", thick, opacity)
    return drawing


def arrow_up():
    return Drawing(80, 96).path("M40 4 L76 44 H54 V92 H26 V44 H4 Z", ("#d9ff9a", "#3fa63a"), EDGE, 4)


def arrow_right():
    return Drawing(44, 32).path("M42 16 L24 2 V10 H2 V22 H24 V30 Z", ("#ffe9a8", "#d9952f"), EDGE, 2)


def board():
    """A panel that carries a badge on its upper edge."""
    return (
        Drawing(640, 500)
        .box(4, 90, 632, 406, PANEL, 24, GOLD, 5)
        .circle(320, 90, 84, PANEL_LIGHT, GOLD, 6)
        .path(**star(320, 90, 74, "#ffd95e", "#7a4a10"), opacity=0.25)
    )


def rays(size=700):
    """Beams that fade outwards."""
    middle = size / 2
    drawing = Drawing(size, size).add(
        '<radialGradient id="fade" cx="0" cy="0" r="1" gradientUnits="userSpaceOnUse"'
        f' gradientTransform="scale({middle})"><stop offset="0.1" stop-color="#fff3c4" stop-opacity="0.9"/>'
        '<stop offset="1" stop-color="#ffd768" stop-opacity="0"/></radialGradient>'
    )
    for beam in range(14):
        turn, width = beam * 360 / 14, (60, 36)[beam % 2]
        drawing.add(
            f'<path d="M0 0 L{-width} {-middle} H{width} Z" fill="url(#fade)" transform="translate({middle} {middle}) rotate({turn:.1f})"/>'
        )
    return drawing


def pictures():
    drawings = {
        "rays": rays(),
        "spark": spark(),
        "ring": ring(),
        "arrow_up": arrow_up(),
        "arrow_right": arrow_right(),
        "board": board(),
        "ship": icon("⛵", 110),
        "hero": icon("🧙", 56),
        "stamina": icon("⚡", 56),
        "gift": icon("🎁", 56),
    }
    return {f"Kelda/image/effect/{name}.png": drawing for name, drawing in drawings.items()}
