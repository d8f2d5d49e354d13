"""What battles are drawn with: bars over the fighters, cards of the heroes, shots, chests."""

from .svg import EDGE, GOLD, Drawing

FOLDER = "Kelda/image/lua/"


def bar(top, bottom):
    return Drawing(84, 9).box(2, 2, 80, 5, (top, bottom), 2)


def shot(sign, glow):
    return Drawing(80, 60).circle(40, 30, 24, glow, opacity=0.45).emoji(40, 30, 44, sign)


def card(edge, thick):
    return Drawing(112, 116).box(4, 4, 104, 108, ("#2c3858", "#161d30"), 14, edge, thick)


def pictures():
    out = {
        "fighter_bar": Drawing(88, 13).box(1, 1, 86, 11, "#10131f", 4, "#000000", 1, 0.8),
        "fighter_life": bar("#b6f59a", "#3fae3a"),
        "fighter_foe": bar("#ffb09a", "#d23c30"),
        "fighter_energy": bar("#ffe98c", "#e39a1e"),
        "boss_bar": Drawing(620, 34).box(2, 2, 616, 30, "#10131f", 12, GOLD, 3, 0.92),
        "boss_life": Drawing(600, 18).box(0, 0, 600, 18, ("#ffb09a", "#c22a22"), 6),
        "card": card("#7f8db5", 3),
        "card_ready": Drawing(112, 116).box(4, 4, 104, 108, "none", 14, GOLD, 7),
        "clock": Drawing(170, 56).box(3, 3, 164, 50, ("#2c3858", "#161d30"), 24, GOLD, 3, 0.92),
        "chest": Drawing(64, 64).emoji(32, 32, 58, "🎁"),
        "shot_magic": Drawing(80, 60).circle(40, 30, 26, "#b78cff", opacity=0.4).circle(40, 30, 16, ("#ffffff", "#c79bff")),
        "shot_arrow": Drawing(90, 30)
        .box(8, 12, 60, 6, ("#b98250", "#7a4a24"), 3)
        .path("M62 4 L86 15 L62 26 Z", ("#f4f7ff", "#9aa6c8"), EDGE, 2)
        .path("M6 5 L20 15 L6 25 L14 15 Z", "#e0574a"),
    }
    return {f"{FOLDER}{name}.png": drawing for name, drawing in out.items()}
