"""The town where players come home to: its three layers of depth, its buildings, and the parts of what moves there.

The ground is 2428 points wide, the hills behind it 1750 and the sky 1480: what is farther away moves less.
"""

from random import Random

from .svg import CREAM, GOLD, Drawing

FOLDER, MOVING = "Kelda/image/town/", "Kelda/image/animation/"
INK = "#3a2c2a"

PLASTER, STONE, WOOD, SAND = ("#fbeccb", "#e2c596"), ("#cfd5e4", "#949db6"), ("#c08d5c", "#875836"), ("#f0d9a8", "#cda56a")
RED, BLUE, GREEN, VIOLET, TEAL = (
    ("#ee7f66", "#b2423c"),
    ("#6fa3e8", "#345da3"),
    ("#8fce78", "#3f8a4c"),
    ("#b78be0", "#6a3f9b"),
    ("#6fcfc4", "#2c8580"),
)
GLOW = ("#fff2b0", "#ffb84d")
GRASS, PATH, WATER = ("#a3d977", "#5fa653"), "#ecd7a4", ("#9be0f5", "#4aa5d8")


# --- Pieces of architecture; x is the middle, base the height of the ground


def ground_shadow(drawing, x, base, width):
    return drawing.add(
        f'<ellipse cx="{x}" cy="{base}" rx="{width / 2}" ry="{width / 11:.0f}" fill="#1d3a20" opacity="0.32"/>'
    )


def wall(drawing, x, base, width, height, fill=PLASTER, radius=4):
    """The right third lies in the shade."""
    drawing.box(x - width / 2, base - height, width, height, fill, radius, INK, 3)
    return drawing.box(x + width / 6, base - height + 2, width / 3 - 2, height - 4, "#5a3d55", radius, opacity=0.14)


def gable(drawing, x, base, width, height, fill=RED):
    """A roof seen from its long side, with rows of tiles."""
    left, right, top = x - width / 2, x + width / 2, base - height
    drawing.path(f"M{left} {base} L{left + height * 0.55} {top} H{right - height * 0.55} L{right} {base} Z", fill, INK, 3)
    for row in range(1, 4):
        y, inset = top + height * row / 4, height * 0.55 * (1 - row / 4)
        drawing.path(f"M{left + inset + 5} {y} H{right - inset - 5}", edge=INK, thick=1.5, opacity=0.28)
    return drawing.path(f"M{left + height * 0.55 + 6} {top + 5} H{right - height * 0.55 - 6}", edge="#fff", thick=3, opacity=0.45)


def cone(drawing, x, base, width, height, fill=BLUE):
    drawing.path(f"M{x - width / 2} {base} Q{x} {base + width * 0.12} {x + width / 2} {base} L{x} {base - height} Z", fill, INK, 3)
    return drawing.path(f"M{x - width * 0.26} {base - 4} L{x - 2} {base - height + 14}", edge="#fff", thick=4, opacity=0.3)


def window(drawing, x, y, width=18, height=24, fill=GLOW):
    drawing.path(
        f"M{x - width / 2} {y + height / 2} V{y - height / 6} A{width / 2} {width / 2} 0 0 1 {x + width / 2} {y - height / 6} V{y + height / 2} Z",
        fill,
        INK,
        2.5,
    )
    return drawing.path(f"M{x} {y - height / 2 + 2} V{y + height / 2}", edge=INK, thick=1.5, opacity=0.7)


def door(drawing, x, base, width=30, height=46, fill=("#9a6238", "#5d3620")):
    drawing.path(
        f"M{x - width / 2} {base} V{base - height + width / 2} A{width / 2} {width / 2} 0 0 1 {x + width / 2} {base - height + width / 2} V{base} Z",
        fill,
        INK,
        3,
    )
    return drawing.circle(x + width / 4, base - height * 0.4, 2.2, GOLD)


def crenels(drawing, x, top, width, fill=STONE, count=5):
    step = width / (2 * count - 1)
    for place in range(count):
        drawing.box(x - width / 2 + place * 2 * step, top - 12, step, 15, fill, 1, INK, 2.5)
    return drawing


def turret(drawing, x, base, width, height, roof, roof_height, fill=STONE):
    wall(drawing, x, base, width, height, fill)
    for row in range(int(height // 60)):
        window(drawing, x, base - height + 36 + 60 * row, 14, 22)
    return cone(drawing, x, base - height + 3, width + 22, roof_height, roof)


def flag(drawing, x, top, colour="#e8564a", size=26):
    drawing.path(f"M{x} {top + size * 1.7} V{top}", edge=INK, thick=3)
    return drawing.path(f"M{x} {top} L{x + size} {top + size * 0.32} L{x} {top + size * 0.66} Z", colour, INK, 2)


def column(drawing, x, base, height, width=16, fill=("#fffaf0", "#cfc6b4")):
    drawing.box(x - width / 2, base - height, width, height, fill, 2, INK, 2)
    for y in (base - height - 6, base - 6):
        drawing.box(x - width / 2 - 4, y, width + 8, 8, fill, 2, INK, 2)
    return drawing


def tree(drawing, x, base, size, fill=GREEN):
    drawing.box(x - size * 0.06, base - size * 0.35, size * 0.12, size * 0.35, WOOD, 2, INK, 2)
    for dx, dy, reach in ((-0.2, 0.5, 0.22), (0.2, 0.5, 0.22), (0, 0.68, 0.28)):
        drawing.circle(x + dx * size, base - dy * size, reach * size, fill, INK, 2)
    return drawing.circle(x - size * 0.07, base - size * 0.76, size * 0.09, "#fff", opacity=0.25)


# --- The buildings


def shop():
    drawing = ground_shadow(Drawing(220, 210), 110, 196, 205)
    wall(drawing, 110, 196, 160, 96)
    gable(drawing, 110, 106, 200, 70, TEAL)
    door(drawing, 146, 194)
    window(drawing, 74, 158, 50, 34)
    for stripe in range(8):
        fill = "#f7f3e6" if stripe % 2 else "#e8604f"
        drawing.path(f"M{30 + stripe * 20} 104 h20 v18 a10 10 0 0 1 -20 0 Z", fill, INK, 2)
    return drawing.circle(110, 62, 26, PLASTER, INK, 3).emoji(110, 62, 36, "🪙")


def forge():
    drawing = ground_shadow(Drawing(230, 220), 115, 206, 215)
    drawing.box(158, 34, 34, 90, STONE, 3, INK, 3).box(153, 28, 44, 12, STONE, 3, INK, 3)
    wall(drawing, 108, 206, 166, 92, STONE)
    gable(drawing, 108, 120, 204, 66, ("#8b93a8", "#4b5470"))
    door(drawing, 76, 204, 58, 64, ("#ffd36b", "#e0562a"))
    window(drawing, 150, 166, 24, 26)
    return drawing.emoji(196, 184, 46, "⚒️")


def restaurant():
    drawing = ground_shadow(Drawing(240, 220), 120, 206, 225)
    drawing.box(60, 40, 26, 60, RED, 3, INK, 3)
    wall(drawing, 120, 206, 180, 100)
    drawing.path("M32 156 H208 M76 108 V206 M164 108 V206", edge="#8a5a3a", thick=6)
    gable(drawing, 120, 112, 224, 74, RED)
    door(drawing, 120, 204, 36, 52)
    for x in (54, 186):
        window(drawing, x, 134, 22, 26)
        drawing.box(x - 16, 150, 32, 8, GREEN, 4, INK, 2)
    return drawing.circle(120, 66, 28, PLASTER, INK, 3).emoji(120, 66, 38, "🍲")


def guild():
    drawing = ground_shadow(Drawing(340, 330), 170, 312, 330)
    for x, roof in ((52, BLUE), (288, BLUE)):
        turret(drawing, x, 312, 56, 170, roof, 74)
    turret(drawing, 170, 250, 76, 130, VIOLET, 88)
    flag(drawing, 170, 4, "#ffd34d", 30)
    wall(drawing, 170, 312, 190, 110, STONE)
    crenels(drawing, 170, 202, 190, STONE, 6)
    door(drawing, 170, 310, 58, 72)
    for x in (104, 236):
        drawing.path(f"M{x - 15} 214 H{x + 15} V268 L{x} 256 L{x - 15} 268 Z", ("#f07a5a", "#b03a3a"), INK, 2.5)
        drawing.emoji(x, 232, 20, "🦁")
    return drawing


def tower():
    drawing = ground_shadow(Drawing(170, 380), 85, 364, 160)
    drawing.path("M34 364 L48 96 H122 L136 364 Z", STONE, INK, 3)
    drawing.path("M96 96 H122 L136 364 H102 Z", "#5a3d55", opacity=0.15)
    for ring in range(4):
        y = 130 + ring * 62
        drawing.path(f"M{46 - ring * 3} {y} Q85 {y + 14} {124 + ring * 3} {y}", edge=INK, thick=2.5, opacity=0.45)
        window(drawing, 72 + ring % 2 * 26, y + 34, 16, 24)
    wall(drawing, 85, 104, 96, 26, SAND)
    cone(drawing, 85, 80, 118, 70, VIOLET)
    return door(drawing, 85, 362, 34, 48)


def arena():
    drawing = ground_shadow(Drawing(320, 210), 160, 192, 310)
    drawing.path("M14 90 V172 Q160 214 306 172 V90 Z", SAND, INK, 3)
    drawing.path("M230 100 L306 92 V172 Q270 184 230 190 Z", "#5a3d55", opacity=0.13)
    drawing.add(f'<ellipse cx="160" cy="88" rx="146" ry="36" fill="#8a5a3a" stroke="{INK}" stroke-width="3"/>')
    drawing.add(f'<ellipse cx="160" cy="94" rx="118" ry="24" fill="#f6dba0" stroke="{INK}" stroke-width="2"/>')
    for arch in range(7):
        x = 44 + arch * 38.6
        window(drawing, x, 154 + 12 * (1 - abs(arch - 3) / 3), 22, 36, ("#7a4a36", "#4a2a28"))
    for x, colour in ((24, "#e8564a"), (92, "#ffd34d"), (228, "#6fa3e8"), (296, "#e8564a")):
        flag(drawing, x, 30 if x in (92, 228) else 46, colour, 24)
    return drawing.emoji(160, 66, 54, "⚔️")


def summons():
    drawing = ground_shadow(Drawing(240, 240), 120, 224, 230)
    drawing.box(22, 208, 196, 16, STONE, 4, INK, 3).box(38, 194, 164, 16, STONE, 4, INK, 3)
    drawing.box(56, 106, 128, 90, ("#5b3f8c", "#2c2350"), 4)
    drawing.circle(120, 152, 34, "#d9b8ff", opacity=0.35).emoji(120, 152, 50, "🔮")
    for x in (54, 186):
        column(drawing, x, 194, 82)
    drawing.path("M34 106 Q120 -24 206 106 Z", VIOLET, INK, 3)
    drawing.path("M70 88 Q96 34 132 30", edge="#fff", thick=5, opacity=0.35)
    return drawing.circle(120, 38, 9, GOLD, INK, 3)


def adventure():
    drawing = ground_shadow(Drawing(300, 280), 150, 262, 290)
    drawing.path("M96 262 V150 A54 54 0 0 1 204 150 V262 Z", ("#bfe8ff", "#8fd078"))
    drawing.path("M128 262 L144 196 H158 L184 262 Z", PATH)
    drawing.path(
        "M70 262 V146 A80 80 0 0 1 230 146 V262 H204 V150 A54 54 0 0 0 96 150 V262 Z", SAND, INK, 3
    )
    for x in (52, 248):
        turret(drawing, x, 262, 50, 130, RED, 66, SAND)
    drawing.path("M84 82 H216 L206 124 H94 Z", WOOD, INK, 3)
    return drawing.emoji(150, 102, 44, "🗺️")


def ruins():
    drawing = ground_shadow(Drawing(250, 190), 125, 172, 240)
    drawing.box(24, 158, 202, 14, STONE, 3, INK, 3)
    drawing.path("M46 60 H128 L136 78 L150 84 L154 112 L176 124 L182 158 H46 Z", ("#7f86a3", "#565c78"), INK, 2)
    for x, height in ((46, 98), (98, 98), (152, 56), (204, 82)):
        column(drawing, x, 158, height, 20, STONE)
    drawing.path("M26 58 L72 30 L124 50 V60 H26 Z", STONE, INK, 3)
    drawing.path("M170 158 L184 138 L214 146 L226 158 Z", STONE, INK, 3)
    return drawing.emoji(126, 134, 52, "👺")


def forest():
    drawing = Drawing(320, 270).add('<g transform="translate(20 0)">')
    ground_shadow(drawing, 140, 250, 300)
    for x, base, size in ((54, 236, 160), (226, 236, 160), (140, 190, 170)):
        tree(drawing, x, base, size, ("#6fc28a", "#22694f"))
    drawing.path("M92 252 V186 A48 50 0 0 1 188 186 V252 Z", ("#d8ffe4", "#3fae9a"), "#4a3326", 9)
    drawing.circle(140, 198, 30, "#ffffff", opacity=0.4)
    for x, y, size in ((82, 238, 30), (200, 240, 34), (112, 120, 22), (188, 108, 20)):
        drawing.emoji(x, y, size, "🍄" if y > 200 else "✨")
    return drawing.add("</g>")


def pier():
    """The flying boat lands on top."""
    drawing = ground_shadow(Drawing(250, 250), 125, 236, 170)
    drawing.path("M78 236 L98 92 M172 236 L152 92 M84 190 L164 150 M166 190 L88 150", edge=INK, thick=13)
    drawing.path("M78 236 L98 92 M172 236 L152 92 M84 190 L164 150 M166 190 L88 150", edge="#a9754a", thick=8)
    drawing.box(38, 80, 190, 16, WOOD, 4, INK, 3)
    drawing.path("M44 80 V56 H120 M44 66 H120", edge="#a9754a", thick=5)
    return drawing.emoji(125, 214, 38, "🎈")


def wagon():
    drawing = ground_shadow(Drawing(220, 180), 110, 164, 205)
    drawing.path("M34 104 Q26 26 110 26 Q194 26 186 104 Z", ("#fffaf0", "#dcc9a8"), INK, 3)
    for x in (72, 110, 148):
        drawing.path(f"M{x} {104} Q{x + (x - 110) * 0.25} 60 {x} 30", edge=INK, thick=2, opacity=0.35)
    drawing.path("M84 104 V70 A26 26 0 0 1 136 70 V104 Z", ("#5d3f60", "#33213c"), INK, 2.5).emoji(110, 82, 34, "🏺")
    drawing.box(26, 100, 168, 28, WOOD, 5, INK, 3)
    for x in (62, 158):
        drawing.circle(x, 138, 26, WOOD, INK, 4).circle(x, 138, 16, "#e8cfa0", INK, 2).circle(x, 138, 5, INK)
    return drawing


def ranking():
    drawing = ground_shadow(Drawing(180, 200), 90, 186, 170)
    for x, height, number in ((90, 84, "1"), (38, 58, "2"), (142, 44, "3")):
        drawing.box(x - 26, 184 - height, 52, height, ("#fff4d0", "#d9a94e"), 3, INK, 3)
        drawing.text(x, 172, 24, number)
    return drawing.emoji(90, 66, 66, "🏆")


def proving():
    drawing = ground_shadow(Drawing(200, 170), 100, 156, 180)
    drawing.box(14, 144, 172, 12, STONE, 3, INK, 3)
    for x in (32, 77, 123, 168):
        column(drawing, x, 144, 62, 13)
    drawing.path("M12 76 L100 26 L188 76 Z", ("#fffaf0", "#d7c9ad"), INK, 3)
    return drawing.emoji(100, 58, 30, "⚖️").emoji(100, 114, 40, "🔥")


def notice_board():
    """Banners of 200 x 120 hang on it."""
    drawing = ground_shadow(Drawing(260, 220), 130, 206, 230)
    drawing.path("M34 206 V40 M226 206 V40", edge=INK, thick=17).path("M34 206 V40 M226 206 V40", edge="#a9754a", thick=11)
    drawing.box(18, 34, 224, 144, WOOD, 6, INK, 3)
    return gable(drawing, 130, 38, 256, 30, GREEN)


def notice():
    """What hangs on the board while there is no banner."""
    drawing = Drawing(200, 120).box(2, 2, 196, 116, ("#fff7e0", "#ecd9ac"), 6, INK, 2)
    for y, width in ((34, 120), (54, 150), (74, 134), (94, 90)):
        drawing.path(f"M{100 - width / 2} {y} h{width}", edge="#b99a6a", thick=5)
    return drawing.circle(12, 12, 5, RED, INK, 1.5).circle(188, 12, 5, RED, INK, 1.5)


def event():
    """Floats over a place where something is going on."""
    drawing = Drawing(64, 76).path("M32 74 L22 56 H42 Z", CREAM, INK, 2).circle(32, 32, 28, (CREAM, "#ffd98a"), INK, 3)
    return drawing.emoji(32, 32, 38, "🎉")


# --- The land


def sky():
    drawing = Drawing(1480, 720).box(0, 0, 1480, 720, ("#4fa8ea", "#dff4fb"))
    drawing.circle(1130, 150, 110, "#fff6c8", opacity=0.35).circle(1130, 150, 62, "#fff3b0", opacity=0.95)
    drawing.path("M0 310 L150 190 L270 290 L430 130 L600 300 L760 210 L930 320 L1100 160 L1290 310 L1400 230 L1480 290 V720 H0 Z", "#a9cbe6")
    drawing.path("M430 130 L476 176 L452 188 L428 170 L402 186 L382 178 Z M1100 160 L1146 204 L1116 214 L1094 198 L1068 212 L1056 202 Z", "#ffffff", opacity=0.85)
    return drawing.path("M0 300 Q240 220 480 280 T960 270 T1480 280 V720 H0 Z", "#8fc3b0")


def hills():
    chance = Random("hills")
    drawing = Drawing(1750, 720)
    drawing.path("M690 560 L892 216 Q940 196 988 216 L1190 560 Z", ("#b7c4a4", "#6f9a68"))
    drawing.path("M0 270 Q200 190 430 244 T900 234 T1350 222 T1750 254 V720 H0 Z", ("#93cf86", "#6fb26b"))
    for _ in range(60):
        x = chance.randrange(20, 1730)
        size = chance.randrange(34, 62)
        base = 262 + chance.randrange(-12, 40)
        drawing.path(f"M{x - size / 3:.0f} {base} L{x} {base - size} L{x + size / 3:.0f} {base} Z", ("#5fa06a", "#3d7f55"))
    return drawing


def river(drawing, edge, thick, opacity=1):
    return drawing.path("M1770 318 C1700 380 1860 420 1790 500 S1640 600 1750 740", edge=edge, thick=thick, opacity=opacity)


def ground():
    chance = Random("ground")
    drawing = Drawing(2428, 720)
    drawing.path("M0 300 Q300 236 620 280 T1214 262 T1800 280 T2428 270 V720 H0 Z", GRASS)
    for row, (y, shade) in enumerate(((420, 0.10), (560, 0.10))):
        drawing.path(f"M0 {y} Q500 {y - 60} 1000 {y} T2000 {y} T2428 {y - 20} V720 H0 Z", "#2f7a3f", opacity=shade)
    for edge, thick in (("#cfae70", 62), (PATH, 50)):
        drawing.path("M-20 560 C300 500 620 610 960 560 S1620 510 2000 570 S2300 560 2450 550", edge=edge, thick=thick)
        drawing.path("M1110 560 C1090 480 1090 420 1060 380 M440 560 C430 480 460 420 440 380 M2240 560 C2260 480 2230 420 2260 380", edge=edge, thick=thick * 0.62)
    river(drawing, "#3b86b8", 92)
    river(drawing, WATER[1], 82)
    river(drawing, WATER[0], 46, 0.6)
    drawing.path("M1690 520 Q1790 470 1880 530 L1884 588 Q1790 530 1688 580 Z", WOOD, INK, 3)
    for plank in range(1, 8):
        x = 1690 + plank * 24
        drawing.path(f"M{x} {506 - 12 * (1 - abs(plank - 4) / 4):.0f} v58", edge=INK, thick=1.5, opacity=0.4)
    for _ in range(90):
        x, y = chance.randrange(2428), chance.randrange(310, 710)
        if abs(y - 560) > 46 and not 1610 < x < 1900:
            sign_, size = chance.choice((("🌼", 16), ("🌷", 18), ("🌿", 22), ("🪨", 16), ("🌼", 14)))
            drawing.emoji(x, y, size, sign_, 0.9)
    for x, base, size in ((60, 330, 110), (420, 318, 96), (800, 312, 110), (1000, 306, 90), (1440, 304, 96), (1980, 312, 110), (2390, 330, 130), (30, 690, 170), (1130, 716, 120), (2330, 712, 170)):
        tree(drawing, x, base, size)
    return drawing


def cloud(width, height, opacity):
    drawing = Drawing(width, height).add(f'<g opacity="{opacity}">')
    for x, y, reach in ((0.22, 0.7, 0.22), (0.34, 0.52, 0.34), (0.5, 0.46, 0.42), (0.66, 0.56, 0.32), (0.8, 0.72, 0.2)):
        drawing.circle(width * x, height * y, height * reach, "#ffffff")
    return drawing.box(width * 0.12, height * 0.66, width * 0.76, height * 0.26, "#ffffff", height * 0.13).add("</g>")


# --- What moves


def light(size, colour):
    middle = size / 2
    return Drawing(size, size).add(
        f'<radialGradient id="light"><stop offset="0" stop-color="{colour}"/><stop offset="1" stop-color="{colour}" stop-opacity="0"/></radialGradient>'
        f'<circle cx="{middle}" cy="{middle}" r="{middle}" fill="url(#light)"/>'
    )


def fireworks():
    drawing = Drawing(120, 120)
    for ray in range(16):
        colour, reach = (("#ffe28a", 54), ("#ff9ad5", 40))[ray % 2]
        drawing.add(f'<g transform="rotate({ray * 22.5} 60 60)">').path(f"M60 {60 - reach * 0.35} V{62 - reach}", edge=colour, thick=4)
        drawing.circle(60, 60 - reach, 3.5, "#ffffff").add("</g>")
    return drawing


def sails():
    drawing = Drawing(200, 200)
    for turn in range(4):
        drawing.add(f'<g transform="rotate({turn * 90} 100 100)">')
        drawing.path("M100 100 V8", edge=INK, thick=5).path("M103 12 H128 V76 H103 Z", ("#fffaf0", "#dcc9a8"), INK, 2.5)
        drawing.path("M103 34 H128 M103 55 H128", edge=INK, thick=1.5).add("</g>")
    return drawing.circle(100, 100, 8, WOOD, INK, 3)


def mill():
    drawing = ground_shadow(Drawing(150, 190), 75, 178, 130)
    drawing.path("M34 178 L50 62 H100 L116 178 Z", PLASTER, INK, 3)
    cone(drawing, 75, 66, 76, 50, RED)
    window(drawing, 75, 104, 16, 22)
    return door(drawing, 75, 176, 26, 38)


def beams():
    drawing = Drawing(900, 500)
    for beam in range(5):
        x = 140 + beam * 150
        drawing.path(f"M{x} 0 L{x + 50} 0 L{x - 90} 500 L{x - 210} 500 Z", "#fff3b0", opacity=0.16)
    return drawing


def moving():
    return {
        "smoke": light(80, "#ffffff"),
        "glow": light(160, "#ffd36b"),
        "mist": light(160, "#c9fff0"),
        "foam": Drawing(60, 14).path("M4 9 Q16 1 30 8 T56 6", edge="#ffffff", thick=4),
        "drop": light(40, "#e8faff"),
        "pennant": Drawing(64, 40).path("M2 4 Q22 -4 38 6 T62 8 L44 20 L60 34 Q40 40 24 30 T2 34 Z", ("#f0705c", "#b53a38"), INK, 2.5),
        "sails": sails(),
        "mill": mill(),
        "sunbeams": beams(),
        "walker": Drawing(56, 64).add('<ellipse cx="28" cy="59" rx="16" ry="4" fill="#1d3a20" opacity="0.3"/>').emoji(28, 32, 50, "🧑‍🌾"),
        "child": Drawing(48, 52).add('<ellipse cx="24" cy="48" rx="13" ry="3" fill="#1d3a20" opacity="0.3"/>').emoji(24, 26, 40, "👧"),
        "dog": Drawing(44, 40).add('<ellipse cx="22" cy="36" rx="14" ry="3" fill="#1d3a20" opacity="0.3"/>').emoji(22, 20, 34, "🐕"),
        "smith": Drawing(64, 70).add('<ellipse cx="32" cy="65" rx="18" ry="4" fill="#1d3a20" opacity="0.3"/>').emoji(32, 35, 56, "🧑‍🏭"),
        "guard": Drawing(64, 70).add('<ellipse cx="32" cy="65" rx="18" ry="4" fill="#1d3a20" opacity="0.3"/>').emoji(32, 35, 56, "💂"),
        "traveller": Drawing(64, 70).add('<ellipse cx="32" cy="65" rx="18" ry="4" fill="#1d3a20" opacity="0.3"/>').emoji(32, 35, 56, "🧙"),
        "fireworks": fireworks(),
        "spark": Drawing(40, 40).path("M20 0 L23 17 L40 20 L23 23 L20 40 L17 23 L0 20 L17 17 Z", "#fffbe0"),
        "lantern": Drawing(36, 48).emoji(18, 24, 36, "🏮"),
        "door_frame": Drawing(320, 420).path("M10 420 V160 A150 150 0 0 1 310 160 V420 H270 V165 A110 110 0 0 0 50 165 V420 Z", STONE, INK, 5),
        "door_wing": Drawing(112, 360).path("M4 356 V110 A106 106 0 0 1 110 4 V356 Z", WOOD, INK, 4).circle(92, 220, 7, GOLD, INK, 2),
    }


def pictures():
    buildings = (shop, forge, restaurant, guild, tower, arena, summons, adventure, ruins, forest, pier, wagon, ranking, proving, notice_board)
    out = {FOLDER + make.__name__: make() for make in (*buildings, notice, event, sky, hills, ground)}
    out |= {FOLDER + name: cloud(*size) for name, size in {"cloud_far": (420, 130, 0.75), "cloud": (560, 170, 0.5), "cloud_near": (760, 190, 0.35)}.items()}
    out |= {MOVING + name: drawing for name, drawing in moving().items()}
    return {name + ".png": drawing for name, drawing in out.items()}
