"""Frames and marks that tell grades, ranks and stars apart. A face is 104 points wide, its frame 112."""

from math import cos, pi, sin

from .svg import CREAM, EDGE, GOLD, WORTH, Drawing, icon, star

MASK = "Kelda/image/mask/"
FRAME, FACE = 112, 104


def worth_of_grade(grade):
    """Grades 1 to 3 are green, 4 to 6 blue, 7 to 9 purple, 10 to 12 gold; each colour comes plain, +1 and +2."""
    return WORTH[(grade + 2) // 3], (grade + 2) % 3 if grade else 0


def grade_frame(grade, width=FRAME, height=FRAME):
    (light, dark), plus = worth_of_grade(grade)
    drawing = (
        Drawing(width, height)
        .box(3, 3, width - 6, height - 6, "none", 12, EDGE, 6)
        .box(4, 4, width - 8, height - 8, "none", 11, (light, dark), 5)
    )
    drawing.box(8, 8, width - 16, height - 16, "none", 8, "#000000", 1.5, 0.5)
    for corner in range(plus):
        drawing.path(**diamond(width - 17 - 16 * corner, 16, 8, light))
    return drawing


def diamond(x, y, reach, fill):
    return {
        "points": f"M{x} {y - reach} L{x + reach} {y} L{x} {y + reach} L{x - reach} {y} Z",
        "fill": fill,
        "edge": EDGE,
        "thick": 2.5,
    }


def piece_frame(rank):
    light, dark = WORTH[rank]
    drawing = Drawing(FRAME, FRAME).path(PIECE, "none", EDGE, 7).path(PIECE, "none", (light, dark), 4.5)
    return drawing


# The outline of a torn-off piece, inside the frame.
PIECE = "M16 8 H70 Q74 22 86 18 Q98 14 104 26 V88 Q104 104 88 104 H52 Q46 92 34 96 Q22 100 8 90 V22 Q8 8 16 8 Z"


def piece_stencil():
    """Drawn inverted: what is opaque here is cut away from the face."""
    move = (FRAME - FACE) / 2
    return Drawing(FACE, FACE).add(
        f'<path fill-rule="evenodd" fill="#ffffff" transform="translate({-move} {-move})" d="M0 0 H{FRAME} V{FRAME} H0 Z {PIECE}"/>'
    )


def profile_frame(number):
    light, dark = WORTH[number % 5]
    drawing = (
        Drawing(FRAME, FRAME)
        .box(4, 4, FRAME - 8, FRAME - 8, "none", 20, EDGE, 8)
        .box(5, 5, FRAME - 10, FRAME - 10, "none", 19, (light, dark), 5)
    )
    for corner in range(number // 5 + 1 if number else 0):
        drawing.path(**star(FRAME / 2 + 18 * (corner - (number // 5) / 2), 11, 10, light, EDGE))
    return drawing


def stars(count, size=24, total=None, off="#2b3247"):
    total = total or count
    drawing = Drawing(max(1, round(total * size * 0.86)), size)
    for place in range(total):
        colour = "#ffd95e" if place < count else off
        drawing.path(
            **star(
                size * 0.43 + place * size * 0.86,
                size * 0.54,
                size * 0.46,
                colour,
                "#5a3608" if place < count else EDGE,
                1.6,
            )
        )
    return drawing


def league_badge(number):
    """Seven leagues of three steps; 1 is the best."""
    colours = (
        ("#ffb3f0", "#b0328c"),
        ("#b9f3ff", "#2d8fb8"),
        ("#d7ffe4", "#2f9a7a"),
        WORTH[4],
        WORTH[0],
        ("#f0b184", "#8c4a1e"),
        ("#b8b0a4", "#5c554b"),
    )[(number - 1) // 3]
    drawing = (
        Drawing(96, 96)
        .path("M48 4 L86 18 V50 Q86 78 48 92 Q10 78 10 50 V18 Z", colours, EDGE, 4)
        .path("M48 12 L78 23 V50 Q78 72 48 84 Q18 72 18 50 V23 Z", "none", CREAM, 2, 0.6)
    )
    for step in range(3 - (number - 1) % 3):
        drawing.path(**star(48 + 20 * (step - (2 - (number - 1) % 3) / 2), 48, 12, CREAM, EDGE))
    return drawing


def medal(place):
    return icon(("🥇", "🥈", "🥉")[place - 1], 64)


def skill_frame():
    return Drawing(FRAME, FRAME).circle(56, 56, 50, "none", GOLD, 5)


def collection_step(step, state):
    """Steps of the hero collection: waiting, open, done."""
    light, dark = WORTH[min(4, step)]
    fill = {"": ("#39435e", "#232b42"), "open": (light, dark), "done": (light, dark)}[state]
    drawing = (
        Drawing(72, 72)
        .circle(36, 36, 31, fill, EDGE if state == "" else GOLD, 4)
        .path(**star(36, 37, 17, CREAM if state else "#55628a", EDGE))
    )
    if state == "done":
        drawing.path("M20 38 L31 50 L54 22", edge=EDGE, thick=13).path("M20 38 L31 50 L54 22", edge="#9bef7a", thick=8)
    return drawing


def sunburst(colour, size=300):
    drawing = Drawing(size, size)
    middle = size / 2
    for ray in range(12):
        left, right = (ray * pi / 6 + turn for turn in (-0.12, 0.12))
        drawing.path(
            f"M{middle} {middle} L{middle + middle * sin(left):.1f} {middle - middle * cos(left):.1f} L{middle + middle * sin(right):.1f} {middle - middle * cos(right):.1f} Z",
            colour,
            opacity=0.55,
        )
    return drawing


def pictures():
    out = {}
    for grade in range(13):
        out[f"frame_reinforcement_{grade}"] = grade_frame(grade)
        out[f"frame_detail_reinforcement_{grade}"] = grade_frame(grade, 300, 420)
    for rank in range(5):
        out[f"frame_piece_reinforcement_{rank}"] = piece_frame(rank)
    for number in range(21):
        out[f"frame_profile_{number}"] = profile_frame(number)
    for count in range(1, 8):
        out[f"icon_character_star{count}"] = stars(count)
    for count in range(6):
        out[f"icon_item_star{count}"] = stars(count, 22, 5, "none") if count else Drawing(1, 1)
        out[f"icon_item_star_bg{count}"] = stars(0, 22, count) if count else Drawing(1, 1)
        out[f"icon_substarrank_{count}"] = (
            Drawing(44, 44).path(**diamond(22, 22, 19, WORTH[min(4, count)])).text(22, 30, 22, str(count))
        )
    for step in range(7):
        out[f"collection_step_{step}_{step}"] = collection_step(step, "open")
        out[f"collection_step_{step}_{step}_{step}"] = collection_step(step, "done")
        out[f"collection_step_{step}_{step}_on"] = sunburst(WORTH[min(4, step)][0], 140)
    for number in range(1, 22):
        out[f"pvp3_icon_{number}"] = league_badge(number)
    for group in range(1, 8):
        out[f"pvp3_icon_bg_{group}"] = sunburst(
            ("#ff9be8", "#9beaff", "#b0ffd0", "#ffd768", "#e3e6ee", "#f0b184", "#b8b0a4")[group - 1]
        )
    for place in (1, 2, 3):
        out[f"pvp_rank_{place}"] = medal(place)
    out |= {
        "frame_weapon": grade_frame(10),
        "icon_piece_mini": icon("🧩", 32),
        "icon_soul_mini": icon("💠", 32),
        "frame_skill": skill_frame(),
    }
    named = {MASK + name + ".png": drawing for name, drawing in out.items()}
    return (
        named
        | {"Kelda/image/piece_stencil.png": piece_stencil(), "Kelda/image/effect/char_grade_main_7.png": stars(7, 64)}
        | {f"Kelda/image/lua/icon_character_star{count}.png": stars(count, 32) for count in range(1, 8)}
    )
