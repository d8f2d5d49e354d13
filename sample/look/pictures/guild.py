"""The guild: its yard with houses, the bosses on the map of the raid, candles of the church."""

from random import Random

from tables import heroes

from .places import hill
from .svg import GOLD, PANEL_DARK, Drawing, icon

FOLDER = "Kelda/image/guild/"
HOUSES = {"hall": "🏰", "camp": "⛺", "church": "⛪", "shop": "🏪", "board": "📜"}
CHOICES = {"gate": "🤝", "castle": "🏰", "search": "🔎"}
SMALL = {"candle": "🕯️", "leaf": "🍃", "power": "⚔️", "war": "⚔️"}


def house(sign):
    """On a patch of ground of its own."""
    return (
        Drawing(200, 190)
        .add('<ellipse cx="100" cy="164" rx="92" ry="22" fill="#2d6a35" opacity="0.75"/>')
        .emoji(100, 92, 168, sign)
    )


def yard():
    chance = Random("yard")
    drawing = Drawing(880, 600).box(0, 0, 880, 600, ("#6db8ee", "#dff3f8"))
    for base, colour in ((150, "#9fd49a"), (215, "#7cc27a"), (430, "#5fae62")):
        drawing.path(hill(880, 600, base, 18, chance), colour)
    for x, y in ((60, 200), (300, 190), (590, 205), (830, 210), (40, 470), (300, 520), (600, 540)):
        drawing.emoji(x, y, 62, "🌳", 0.9)
    return drawing.box(2, 2, 876, 596, "none", 6, GOLD, 4)


def raid_map():
    drawing = Drawing(1276, 716).box(0, 0, 1276, 716, ("#31506b", "#16263a"))
    chance = Random("raid")
    for _ in range(60):
        x, y, reach = chance.randrange(1276), chance.randrange(716), chance.randrange(40, 170)
        colour = chance.choice(("#3f6b52", "#4b7a5a", "#2f5a66", "#5c6b45"))
        drawing.add(f'<ellipse cx="{x}" cy="{y}" rx="{reach}" ry="{reach * 0.45:.0f}" fill="{colour}" opacity="0.4"/>')
    return drawing


def spot(face):
    return (
        Drawing(120, 120)
        .circle(60, 62, 56, "#000000", opacity=0.35)
        .circle(60, 58, 54, PANEL_DARK, GOLD, 4)
        .emoji(60, 60, 78, face)
    )


def cloud(size):
    drawing = Drawing(size * 2, size)
    for x, y, reach in ((0.5, 0.62, 0.3), (0.95, 0.45, 0.4), (1.45, 0.6, 0.33)):
        drawing.circle(size * x, size * y, size * reach, "#ffffff")
    return drawing


def candles(count):
    drawing = Drawing(150, 130).circle(75, 65, 60, GOLD, opacity=0.12 + 0.1 * count)
    for number in range(count):
        drawing.emoji(75 + (number - (count - 1) / 2) * 42, 65, 84, "🕯️")
    return drawing


def pictures():
    out = {name: house(sign) for name, sign in HOUSES.items()}
    out |= {name: icon(sign, 150) for name, sign in CHOICES.items()}
    out |= {name: icon(sign, 40) for name, sign in SMALL.items()}
    out |= {f"candle_{name}": candles(count) for count, name in enumerate(("small", "tall", "great"), 1)}
    out |= {f"spot{number}": spot(boss.faces[0]) for number, boss in enumerate(heroes.raid_bosses(), 1)}
    out |= {"cloud": cloud(120), "cloud_near": cloud(260)}
    drawn = {f"{FOLDER}{name}.png": drawing for name, drawing in out.items()}
    return drawn | {f"{FOLDER}yard.jpg": yard(), f"{FOLDER}raid_map.jpg": raid_map()}
