"""How strong a hero is at a level. Enemies, prices and experience follow from it, so the story stays playable.

Growth per level depends on the kind and the star; what the gear of earlier grades adds is in items.py.
"""

KINDS = {"power": 0, "mind": 1, "agility": 2}
PLACES = {"front": 0, "middle": 1, "back": 2}
TOP_LEVEL = 100

#                   power  agility  mind
GROWTH = {"power": (3.0, 1.0, 0.8), "agility": (1.4, 2.6, 1.0), "mind": (1.2, 1.0, 3.2)}
BASE = {"power": (24, 12, 10), "agility": (16, 24, 12), "mind": (14, 12, 26)}
LIFE = {"front": 900, "middle": 760, "back": 640}
# Life and attack that a full set of gear adds for each point of its value (see GEAR in items.py).
GEAR_LIFE = {"power": 91, "agility": 55, "mind": 55}
GEAR_ATTACK = {"power": 7, "agility": 8.5, "mind": 10.8}
STAR_GROWTH = (1.0, 1.25, 1.55, 1.9, 2.3, 2.75, 3.25)

# Player (and hero) level at which gear of a grade can be worn; a hero at that level is expected to have the grade.
GRADE_LEVELS = (1, 4, 8, 14, 20, 27, 35, 44, 54, 65, 77, 88)
STAR_LEVELS = (1, 1, 15, 30, 48, 66, 84)


def usual_grade(level):
    return sum(level >= need for need in GRADE_LEVELS) - 1


def usual_star(level):
    return sum(level >= need for need in STAR_LEVELS)


def gear_value(grade):
    """The main number on a piece of gear; everything on it is a share of this."""
    return 3 + 2 * grade + grade * grade // 3


def hero_stats(kind, place, level, star, grade):
    """What the hero formulas give for a hero with all gear up to the grade, without skills and weapon."""
    power, agility, mind = (growth * STAR_GROWTH[star - 1] * (level - 1) for growth in GROWTH[kind])
    gear = sum(map(gear_value, range(grade + 1)))
    attack = {"power": power + 0.4 * agility, "agility": 1.4 * agility, "mind": 2.4 * mind}[kind] + GEAR_ATTACK[
        kind
    ] * gear
    return {
        "power": round(BASE[kind][0] + power),
        "agility": round(BASE[kind][1] + agility),
        "intelligence": round(BASE[kind][2] + mind),
        "life": round(LIFE[place] + 18 * power + GEAR_LIFE[kind] * gear),
        "phygicAttack": 40 if kind == "mind" else round(60 + attack),
        "magicAttack": round(60 + attack) if kind == "mind" else 20,
        "phygicDefence": round(10 + power / 7 + agility / 14 + 0.8 * gear),
        "magicDefence": round(10 + mind / 10 + 0.6 * gear),
        "phygicCritical": round(20 + 0.4 * agility),
    }


def player_need(level):
    """Player experience from a level to the next; a map gives 10 for each point of stamina."""
    if level >= TOP_LEVEL:
        return 0
    return 10 + 20 * level + max(0, level - 40) * level // 2


def hero_need(level):
    return 20 + 12 * level + level * level * 2


def gold_at(level):
    """What one story map pays; prices are counted in maps."""
    return 200 + 45 * level + level * level // 2
