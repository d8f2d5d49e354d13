"""What the tutorial shows: the owl who explains everything, fingers, a ring around what to press."""

from .interface import FOLDER
from .svg import CREAM, EDGE, GOLD, Drawing, icon

RING = 130


def ring(step):
    """Four of them grow and fade."""
    drawing = Drawing(RING, RING)
    for thick, opacity in ((12, 0.25), (5, 1)):
        drawing.circle(RING / 2, RING / 2, 34 + 8 * step, "none", "#ffe28a", thick, opacity * (1 - 0.2 * step))
    return drawing


def skip_arrow(step):
    drawing = Drawing(48, 28)
    for arrow in range(3):
        x = 4 + arrow * 14
        fill = GOLD if arrow == step else CREAM
        drawing.path(f"M{x} 4 L{x + 11} 14 L{x} 24 Z", fill, EDGE, 2)
    return drawing


def pictures():
    drawings = {
        "finger_down": icon("👇", 96),
        "finger_left": icon("👈", 96),
        "arrow_next": Drawing(44, 40).path("M6 4 L38 20 L6 36 Z", CREAM, EDGE, 4),
    }
    drawings |= {f"tutorial_ring{step}": ring(step) for step in range(4)}
    drawings |= {f"skip_arrow{step}": skip_arrow(step) for step in range(3)}
    named = {FOLDER + name + ".png": drawing for name, drawing in drawings.items()}
    return named | {"Kelda/image/effect/owl.png": icon("🦉", 260), "Kelda/image/effect/owl_hat.png": icon("🎓", 120)}
