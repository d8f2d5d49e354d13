"""The keepers who stand in popups and at counters: half-length, drawn from the same few shapes."""

from .svg import CREAM, GOLD, Drawing
from .town import BLUE, GREEN, INK, RED

SKIN = ("#ffe0c2", "#f0b88e")


def hair(drawing, colour):
    return drawing.path("M66 112 Q58 40 120 38 Q182 40 174 112 Z", colour, INK, 3)


def face(drawing, brows):
    drawing.path("M104 150 V178 H136 V150 Z", SKIN, INK, 3)
    drawing.path("M74 104 Q72 164 120 168 Q168 164 166 104 Q160 70 120 70 Q80 70 74 104 Z", SKIN, INK, 3)
    for x in (100, 140):
        drawing.add(f'<ellipse cx="{x}" cy="116" rx="7" ry="10" fill="{INK}"/>').circle(x + 2.5, 111, 3, "#ffffff")
        drawing.path(f"M{x - 10} 97 Q{x} 91 {x + 10} 97", edge=brows, thick=4)
        drawing.circle(x + (x - 120) * 0.7, 134, 8, "#f58a7a", opacity=0.35)
    return drawing.path("M108 140 Q120 152 132 140", "#b04a4a", INK, 2.5)


def robe(drawing, colour):
    drawing.path("M38 320 Q40 196 104 176 L120 192 L136 176 Q200 196 202 320 Z", colour, INK, 3)
    drawing.path("M104 176 L120 214 L136 176", edge=CREAM, thick=7)
    return drawing.path("M120 214 V320", edge=GOLD, thick=4).circle(120, 222, 9, GOLD, INK, 2.5)


def steward(colour=GREEN, thing="📜"):
    """Keeps the lists: moustache, cap, and whatever the place needs."""
    drawing = hair(Drawing(240, 320), ("#8a6a58", "#553c33"))
    robe(drawing, colour)
    face(drawing, "#553c33")
    drawing.path("M94 136 Q107 124 120 134 Q133 124 146 136 Q134 148 120 140 Q106 148 94 136 Z", "#6b4a3d", INK, 2)
    drawing.path("M62 78 Q66 26 120 24 Q174 26 178 78 Q120 58 62 78 Z", colour, INK, 3).circle(120, 24, 8, GOLD, INK, 2.5)
    return drawing.emoji(196, 262, 66, thing)


def pictures():
    people = {
        "steward": steward(),
        "clerk": steward(BLUE, "📋"),
        "marshal": steward(RED, "🏆"),
        "ruins_keeper": steward(BLUE, "🗝️"),
        "guild_shopkeeper": steward(GREEN, "🛒"),
        "guild_recruiter": steward(RED, "⚔️"),
        "guild_priest": steward(BLUE, "🕯️"),
        "guild_mason": steward(GREEN, "🔨"),
        "chef": steward(("#fdfdfb", "#d8dbe6"), "🍳"),
        "trader": steward(("#c98f3c", "#8a5a22"), "⚖️"),
        "smith": steward(("#9a5a3c", "#5c3322"), "🔨"),
        "shop_normal": steward(GREEN, "🧺"),
        "shop_wagon": steward(("#a8713d", "#6b4423"), "🐴"),
        "shop_plane": steward(BLUE, "🎈"),
        "shop_arena": steward(RED, "🏅"),
        "shop_tower": steward(("#8f94a8", "#5a5f75"), "🗼"),
    }
    return {f"Kelda/image/effect/{name}.png": drawing for name, drawing in people.items()}
