"""Faces of heroes, monsters, gear, items, skills and food; all stand on a ground in the colour of their worth."""

from tables import heroes, items, restaurant

from .frames import FACE
from .svg import CREAM, EDGE, GOLD, WORTH, Drawing, icon

KIND_GROUNDS = {"power": ("#c96a5a", "#54222a"), "mind": ("#6f7fe0", "#282c66"), "agility": ("#69b87c", "#1d4a3c")}
GEAR_SIGNS = ("🗡️", "🛡️", "🪖", "🪄", "🥋", "👑", "🏹", "🧥", "🎩", "🥾", "💍", "📿")
WEAPON_SIGNS = {"power": "⚔️", "mind": "🪄", "agility": "🏹"}
SKILL_SIGNS = {"power": "💥", "mind": "⚡", "agility": "💨"}
MASTERY_SIGNS = {"power": ("💪", "🗡️", "🦊", "❤️‍🔥"), "mind": ("🧠", "🔮", "🪨", "💡"), "agility": ("🦶", "👁️", "🧙", "🍃")}
# Rays behind gear tell the grades of one rank apart.
EMBLEM_SHAPES = (
    "M50 6 L90 18 V52 Q90 80 50 94 Q10 80 10 52 V18 Z",
    "M50 4 L94 50 L50 96 L6 50 Z",
    "M50 5 A45 45 0 1 1 49 5 Z",
    "M12 10 H88 V70 L50 94 L12 70 Z",
)
EMBLEM_COLOURS = (("#c94f4f", "#6b1f2c"), ("#4f7fc9", "#1f3a6b"), ("#4fae6b", "#1c5a36"), ("#caa04a", "#6b4a14"))
EMBLEM_MARKS = "🦁 🐺 🦅 🐉 🐻 🦊 🦄 🐢 🦉 🐍 🦌 🐗 🦈 🐝 🦂 🐙".split()
EMBLEM_ORNAMENTS = "⭐ 🌙 ☀️ ❄️ 🔥 🌿 ⚓ 🗝️ 🍀 ⚡ 🌹 👑".split()


def ground(fill, size=FACE):
    return (
        Drawing(size, size)
        .box(0, 0, size, size, fill, 9)
        .circle(size / 2, size * 0.42, size * 0.4, "#ffffff", opacity=0.12)
    )


def face(sign, fill, size=FACE):
    return ground(fill, size).emoji(size / 2, size * 0.53, size * 0.8, sign)


def worth(rank):
    light, dark = WORTH[rank]
    return (light, dark) if rank else ("#8b93a8", "#434a5e")


def gear_face(grade, kind):
    """Gear of one kind looks alike; its ground has the colour of the rank and a bead for each grade within it."""
    rank = items.GRADE_RANK[grade]
    drawing = face(GEAR_SIGNS[kind - 1], worth(rank))
    for bead in range(grade - items.GRADE_RANK.index(rank)):
        drawing.circle(13 + 14 * bead, FACE - 13, 5.5, CREAM, EDGE, 2)
    return drawing


def portrait(hero, size=480):
    """The large picture of a hero: a card with rays in the colour of the kind."""
    light, dark = KIND_GROUNDS[hero.kind]
    drawing = Drawing(size, round(size * 1.25)).add(f'<g transform="translate({size / 2} {size * 0.6})">')
    for ray in range(16):
        drawing.add(
            f'<path d="M0 0 L-26 {-size} L26 {-size} Z" fill="{light}" opacity="0.22" transform="rotate({ray * 22.5}) scale(0.55)"/>'
        )
    drawing.add("</g>").circle(size / 2, size * 0.6, size * 0.4, (light, dark), GOLD, 5, 0.9)
    drawing.add(
        f'<ellipse cx="{size / 2}" cy="{size * 1.08}" rx="{size * 0.32}" ry="{size * 0.05}" fill="#000000" opacity="0.4"/>'
    )
    return drawing.emoji(size / 2, size * 0.62, size * 0.74, hero.face)


def skill_face(sign, fill):
    return (
        Drawing(FACE, FACE)
        .box(0, 0, FACE, FACE, fill, 20)
        .circle(52, 52, 42, "#000000", opacity=0.25)
        .emoji(52, 54, 66, sign)
    )


def skill_faces(hero, can_be_collected):
    """The first skill carries the hero's own face, so that it is found at once."""
    fill = KIND_GROUNDS[hero.kind]
    yield 0, skill_face(SKILL_SIGNS[hero.kind], fill).emoji(26, 78, 44, hero.face)
    if can_be_collected:
        yield 1, skill_face("💚" if hero.place == "back" else "🔰", fill).emoji(26, 78, 44, hero.face)
        for slot, sign in enumerate(MASTERY_SIGNS[hero.kind], 2):
            yield slot, skill_face(sign, ("#4b5a80", "#262f4a"))


def emblem_shape(number):
    return Drawing(100, 100).path(EMBLEM_SHAPES[number % 4], EMBLEM_COLOURS[number // 4 % 4], GOLD, 4)


def pictures():
    collectable, foes = heroes.collectable(), heroes.foes()
    fighters, out = collectable + foes, {}
    for hero in fighters:
        out[f"face/a{hero.id}.png"] = face(hero.face, KIND_GROUNDS[hero.kind])
        for slot, drawing in skill_faces(hero, hero in collectable):
            out[f"face/skill_{hero.id * 10 + slot}.jpg"] = drawing
    for hero in collectable:
        out[f"face/icon_weapon_{hero.id}.jpg"] = face(WEAPON_SIGNS[hero.kind], KIND_GROUNDS[hero.kind]).emoji(
            24, 80, 40, hero.face
        )
        out[f"character/illust_char{hero.id:03}.png"] = portrait(hero)
    # The title screen shows a fixed row of pictures that is longer than the list of heroes.
    for number, hero in zip((*range(43, 50), 51, 52, 53, 200, *range(201, 204)), foes[-14:]):
        out[f"character/illust_char{number:03}.png"] = portrait(hero)
    for boss in heroes.raid_bosses():
        form = next(foe for foe in foes if foe.id == boss.id)
        out[f"character/illust_char{boss.id:03}.png"] = portrait(form)
    for item in items.things():
        out[f"face/item_{item.id}.jpg"] = face(item.face, worth(item.rank))
    for grade in range(12):
        for kind in range(1, len(items.GEAR) + 1):
            out[f"face/item_{items.gear_id(grade, kind)}.jpg"] = gear_face(grade, kind)
    for food in restaurant.foods():
        out[f"face/food_{food.id}.jpg"] = face(food.face, ("#f3dfb0", "#a87a3e"))
    for number in range(12):
        out[f"face/emb_shape_{number}.png"] = emblem_shape(number)
        out[f"face/emb_submark_{number}.png"] = Drawing(100, 100).emoji(50, 22, 24, EMBLEM_ORNAMENTS[number])
    for number, sign in enumerate(EMBLEM_MARKS):
        out[f"face/emb_mark_{number}.png"] = Drawing(100, 100).emoji(50, 54, 50, sign)
    for number, sign in enumerate("⚔️ ⛪ ⚖️ 🏯".split(), 1):
        out[f"face/guild_reinforcement_{number}.png"] = face(sign, ("#4b5a80", "#262f4a"))
    for number, sign in enumerate("🥁 🛢️ 🍲 🍀 🚩".split()):
        out[f"face/raid_buff_{number}.jpg"] = face(sign, ("#7a4f8f", "#3a2350"))
    for rank in range(5):
        out[f"mask/exchange_equipment_{rank}.jpg"] = face("🗡️", worth(rank))
    out |= {
        "face/cant_find.png": face("❓", ("#39435e", "#232b42")),
        "face/a0.png": face("🙂", ("#39435e", "#232b42")),
        "mask/exchange_soulstone.jpg": face("💠", worth(2)),
        "mask/exchange_reward_box.png": icon("🎁", 96),
        "mask/exchange_unknown_reward_box.png": icon("📦", 96),
    }
    return {"Kelda/image/" + name: drawing for name, drawing in out.items()}
