"""Backgrounds: battlefields, chapters of the world map, rooms of the town."""

from random import Random

from tables import maps

from .svg import NIGHT, Drawing

# ground -> sky from top to bottom, far hills, near hills, what stands around, what shines above
GROUNDS = {
    "meadow": (("#5fb4ee", "#d4f0f7"), "#7cc27a", "#4d9a4f", "🌳 🌻 🐑 🏡 🌾", "☀️"),
    "forest": (("#3d8a8a", "#bfe3c2"), "#3f7f57", "#22523a", "🌲 🌲 🍄 🦉 🌳", "🌤️"),
    "swamp": (("#3a4a66", "#8fa88a"), "#4f6b52", "#2c4238", "🪷 🐸 🌿 🏮 🌾", "🌙"),
    "harbour": (("#4a9ad8", "#f5e6c4"), "#4b89b8", "#2a5f8f", "⛵ ⚓ 🐚 🏖️ ⛵", "☀️"),
    "desert": (("#f0a860", "#fbe6b4"), "#e0b56a", "#c08a42", "🌵 🐫 🏺 🌵 🦂", "☀️"),
    "cave": (("#1a1a2c", "#3c3a58"), "#2f2d48", "#1c1b30", "💎 🪨 ⛏️ 🕯️ 🪨", "🦇"),
    "snow": (("#7ab0dc", "#eef6fb"), "#d3e4f0", "#a9c6dc", "🌲 ⛄ 🌲 🏔️ 🛷", "❄️"),
    "castle": (("#2a2748", "#7a5a86"), "#3f3860", "#252140", "🏰 🕯️ ⚰️ 🦇 🗝️", "🌕"),
    "volcano": (("#3a1420", "#d8602e"), "#5c2a2c", "#331a20", "🌋 🔥 🪨 🌋 🔥", "☄️"),
    "sky": (("#5a7ae0", "#fbd5ec"), "#e9e2fa", "#c4b8ee", "☁️ 🏛️ ☁️ 🌈 ☁️", "✨"),
    "laboratory": (("#22404a", "#4f8a7a"), "#2f5a58", "#1c3a3c", "⚗️ 🧪 📚 🔭 🧫", "💡"),
    "treasury": (("#4a3418", "#b88a3c"), "#7a5a24", "#4a3414", "💰 🪙 👑 🏺 💎", "🗝️"),
    "arena": (("#c98a5a", "#f7dfb8"), "#b9805a", "#8a5638", "🚩 🏟️ ⚔️ 🚩 🥁", "☀️"),
}
RAID_GROUNDS = ("meadow", "swamp", "harbour", "castle", "snow", "arena", "cave", "volcano")
ROOMS = {
    "bg_dailyquest": "meadow",
    "bg_gacha": "castle",
    "bg_mission": "arena",
    "bg_shop": "treasury",
    "bg_special_map": "laboratory",
}


def hill(width, height, base, swing, chance):
    """A soft line of hills, closed along the bottom."""
    points, step = [f"M0 {base + chance.uniform(-swing, swing):.0f}"], width / 4
    for part in range(4):
        middle, end = base + chance.uniform(-swing, swing) * 1.6, base + chance.uniform(-swing, swing)
        points.append(f"Q{step * (part + 0.5):.0f} {middle:.0f} {step * (part + 1):.0f} {end:.0f}")
    return " ".join(points) + f" V{height} H0 Z"


def landscape(kind, width=1280, height=720):
    sky, far, near, signs, above = GROUNDS[kind]
    chance, drawing = Random(kind), Drawing(width, height).box(0, 0, width, height, sky)
    drawing.emoji(width * 0.8, height * 0.17, height * 0.16, above, 0.9)
    drawing.path(hill(width, height, height * 0.55, height * 0.07, chance), far)
    signs = signs.split()
    for place in range(11):
        size = height * (0.11, 0.2, 0.14, 0.17)[place * 3 % 4]
        drawing.emoji(width * (0.04 + 0.092 * place), height * 0.70 - size * 0.36, size, signs[place * 2 % len(signs)])
    drawing.path(hill(width, height, height * 0.72, height * 0.04, chance), near)
    return drawing.path(hill(width, height, height * 0.88, height * 0.03, chance), "#000000", opacity=0.12)


def chapter_map(kind, number):
    """A chapter from above; the screen puts its seven spots on it."""
    sky, far, near, signs, _ = GROUNDS[kind]
    chance, drawing = Random(number), Drawing(1280, 720).box(0, 0, 1280, 720, (far, near))
    for _ in range(14):
        x, y, reach = chance.randrange(1280), chance.randrange(720), chance.randrange(60, 200)
        drawing.add(
            f'<ellipse cx="{x}" cy="{y}" rx="{reach}" ry="{reach * 0.45:.0f}" fill="{chance.choice((far, near, sky[1]))}" opacity="0.28"/>'
        )
    signs = signs.split()
    for place in range(24):
        x, y = 110 + place % 6 * 212 + chance.randrange(-60, 60), 120 + place // 6 * 165 + chance.randrange(-45, 45)
        drawing.emoji(x, y, chance.randrange(64, 112), signs[chance.randrange(len(signs))], 0.85)
    return drawing.box(0, 0, 1280, 720, "none", 0, "#000000", 30, 0.18)


def common_background():
    """Behind most screens: dark, with a faint pattern that doesn't disturb the panels."""
    drawing = Drawing(1280, 720).box(0, 0, 1280, 720, ("#232c46", "#10131f"))
    for column in range(11):
        for row in range(7):
            x, y = 64 * (2 * column + row % 2), 60 + 100 * row
            drawing.path(f"M{x} {y - 40} L{x + 40} {y} L{x} {y + 40} L{x - 40} {y} Z", "none", "#7f8db5", 1.5, 0.10)
    return drawing


def room(kind):
    return landscape(kind).box(0, 0, 1280, 720, NIGHT, opacity=0.35)


def town():
    return landscape("meadow")


def pictures():
    out = {f"mapicon/{kind}.jpg": landscape(kind, 220, 130) for kind in GROUNDS}
    out |= {f"battle/{kind}.jpg": landscape(kind) for kind in GROUNDS}
    chapters = [chapter.ground for chapter in maps.chapters()]
    for number in range(14):
        out[f"worldmap/{number:02}_map.jpg"] = chapter_map(chapters[(number - 1) % len(chapters)], number)
    for spot, kind in enumerate(RAID_GROUNDS, 1):
        out[f"bg_guild_raid{spot}.jpg"] = room(kind)
        out[f"mapicon/raid{spot}.jpg"] = landscape(kind, 220, 130)
        out[f"battle/raid{spot}.jpg"] = landscape(kind)
    out |= {f"{name}.jpg": room(kind) for name, kind in ROOMS.items()}
    return {"Kelda/image/" + name: drawing for name, drawing in out.items()} | {"viewScreen.jpg": common_background()}
