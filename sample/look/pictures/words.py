"""Pictures that carry text, in each language: names, titles, loading and unlock pictures."""

from pathlib import Path

from tables import heroes, maps, quests

from .places import landscape
from .svg import GOLD, NIGHT, PANEL, Drawing, label
from .things import face, skill_faces

LANGUAGES = ("en", "ko")
SKILL_LEFT = 110

# The picture of a place that is still closed: content, sign
CLOSED = {
    3: "📚",
    4: "🏟️",
    5: "🦸",
    6: "🪙",
    7: "👺",
    8: "🎯",
    9: "🔨",
    10: "🗼",
    11: "🏰",
    12: "🌳",
    13: "⚖️",
    14: "🍽️",
    15: "🐢",
    16: "🎪",
    17: "🏚️",
    18: "🏆",
    19: "🛒",
    20: "🎈",
    21: "🎉",
    22: "⚒️",
    23: "🗼",
    24: "🗼",
    25: "🦋",
    26: "🔔",
    27: "🪖",
    28: "❄️",
    29: "🐂",
    30: "🚪",
    31: "☀️",
    32: "🚩",
}
LOADING = (
    ("meadow", "🗺️", 1),
    ("cave", "🔨", 9),
    ("castle", "🗼", 10),
    ("harbour", "🏰", 11),
    ("forest", "🌳", 12),
    ("desert", "🏟️", 4),
    ("snow", "🍽️", 14),
)


def listed():
    """A name that stands twice would hide one of its captions."""
    known = set()
    for path in sorted((Path(__file__).resolve().parent.parent / "words").glob("*.txt")):
        for line in path.read_text(encoding="utf-8").splitlines():
            if line and not line.startswith("#"):
                name, size, english, korean = (field.strip() for field in line.split("|"))
                assert name not in known, f"{name} stands twice"
                known.add(name)
                yield name, int(size), (english, korean)


def closed_place(sign, name, text):
    drawing = (
        Drawing(1220, 700).box(4, 4, 1212, 692, PANEL, 26, GOLD, 4).circle(610, 270, 170, NIGHT, "#55628a", 6, 0.8)
    )
    drawing.emoji(610, 272, 230, sign).emoji(750, 390, 90, "🔒")
    return drawing.text(610, 520, 54, name, ("#fffbe0", "#ffc861")).text(610, 580, 30, text)


def loading_picture(kind, sign, name, text):
    drawing = landscape(kind, 1280, 720)
    drawing.box(0, 520, 1280, 200, "#000000", opacity=0.55)
    return (
        drawing.emoji(150, 610, 120, sign)
        .text(250, 605, 48, name, ("#fffbe0", "#ffc861"), anchor="start")
        .text(250, 660, 28, text, anchor="start")
    )


def skill_card(name, drawing):
    """The skill panel of a new hero: the skill's face and its name."""
    drawing.width, drawing.height = 430, 120
    return drawing.text(SKILL_LEFT + 10, 64, 28, name, anchor="start")


def english_name(name, is_alone):
    """Where the name is shown in another language too, it is a small line above that."""
    drawing = label(name, 44 if is_alone else 28)
    drawing.height = 66
    return drawing


def hero_pictures(hero, column):
    name = (hero.name, hero.korean)
    yield f"mask/name_character_eng_{hero.id}", english_name(name[0], column == 0)
    yield f"mask/name_character_local_{hero.id}", label(name[column], 56)
    yield f"mask/drop_hero_{hero.id}", face(hero.face, ("#74bdf7", "#235c9e"), 84)
    for slot, drawing in list(skill_faces(hero, True))[:4]:
        skill = hero.skills[slot] if slot < 2 else heroes.MASTERIES[hero.kind][slot - 2]
        yield f"skill/{hero.id:03}_Skill{slot + 1}", skill_card(skill[column], drawing)


def language_pictures(column, texts):
    for name, size, words in listed():
        yield name, label(words[column], size)
    for chapter in maps.chapters():
        yield f"mask/text_ch{chapter.id:02}", label(f"{chapter.id}. {(chapter.name, chapter.korean)[column]}", 36)
    for page, (*names, _) in enumerate(quests.PAGES):
        yield f"mask/collection.title.{page}", label(names[column], 40)
    for step in range(7):
        yield f"mask/collection_step_{step}", label((f"Step {step + 1}", f"{step + 1}단계")[column], 28)
    for level in range(16):
        yield f"mask/txt_vip_{level}", label(f"VIP {level}", 34)
        yield f"mask/txt_attend_vip{level}", label(f"VIP {level} x2", 22)
    for day in range(1, 8):
        yield f"mask/icon_7days_reward{day}", face("🎁", ("#e2b35c", "#7a4a14")).text(
            52, 96, 24, (f"Day {day}", f"{day}일")[column]
        )
    for boss in heroes.raid_bosses():
        yield f"name/t_a{boss.id}", label((boss.name, boss.korean)[column], 48)
    for hero in heroes.collectable():
        yield from hero_pictures(hero, column)
    for kind, sign in CLOSED.items():
        yield f"mask/bg_contents_lock_{kind}", closed_place(
            sign, *(texts[f"{key}.contents.type.{kind}"][column] for key in ("unlock", "description"))
        )
    for number, (ground, sign, kind) in enumerate(LOADING):
        name = ("Adventure", "모험")[column] if kind == 1 else texts[f"unlock.contents.type.{kind}"][column]
        hint = (
            ("The road is long. Bring bread.", "길은 멉니다. 빵을 챙기세요.")[column]
            if kind == 1
            else texts[f"description.contents.type.{kind}"][column]
        )
        yield f"battle_loading{number}.jpg", loading_picture(ground, sign, name, hint)


def pictures():
    from tables.texts import Texts

    texts = Texts().interface
    out = {}
    for column, language in enumerate(LANGUAGES):
        for name, drawing in language_pictures(column, texts):
            out[f"Kelda/{language}/image/{name}" + ("" if name.endswith(".jpg") else ".png")] = drawing
        out[f"Kelda/image/mask/txt_{language}.png"] = label(("English", "한국어")[column], 32)
    return out
