"""Items: gear for twelve grades, the pieces it is crafted from, soul stones, and the things of lists/items.txt.

Ids: gear 2000 + grade * 20 + kind, its pieces 3000 + the same, soul stones 4000 + hero id.
Every grade has a weapon, an armour and a helmet for each hero kind, and boots, ring and amulet for all.
Gear of grades 0 to 2 is found whole; from grade 3 on it is crafted from pieces, from grade 6 on also from the gear
of the same kind three grades below.
"""

from . import lists, points
from .strength import GRADE_LEVELS, KINDS, gear_value
from .xml import numbered, table

GRADES = (
    ("Worn", "낡은"),
    ("Copper", "구리"),
    ("Bronze", "청동"),
    ("Iron", "무쇠"),
    ("Steel", "강철"),
    ("Silver", "은빛"),
    ("Mithril", "미스릴"),
    ("Dragonbone", "용뼈"),
    ("Moonlit", "달빛"),
    ("Stormforged", "폭풍"),
    ("Sunforged", "태양"),
    ("Eternal", "영원의"),
)
GRADE_RANK = (0, 1, 1, 1, 2, 2, 2, 3, 3, 3, 4, 4)

# name, Korean name, stats as shares of the gear value; the first nine belong to one hero kind each.
GEAR = (
    ("Sword", "검", {"slPhysicalAttack": 4, "slPower": 1}),
    ("Plate", "판금 갑옷", {"slLifeForce": 40, "ucPhysicalDefenseProbability": 0.6}),
    ("Helm", "투구", {"slPower": 1, "slLifeForce": 15}),
    ("Staff", "지팡이", {"slMagicAttack": 5, "slIntelligence": 1}),
    ("Robe", "로브", {"slLifeForce": 55, "ucMagicDefenseProbability": 0.6}),
    ("Circlet", "서클릿", {"slIntelligence": 1, "ucMagicFatalAttackProbability": 0.5}),
    ("Bow", "활", {"slPhysicalAttack": 4, "slAgility": 1}),
    ("Coat", "가죽 외투", {"slLifeForce": 55, "ucSideStepProbability": 0.4}),
    ("Hood", "두건", {"slAgility": 1, "ucPhysicalFatalAttackProbability": 0.5}),
    ("Boots", "장화", {"slAgility": 0.5, "ucPhysicalDefenseProbability": 0.4}),
    ("Ring", "반지", {"slBloodsucking": 0.2, "slPhysicalAttack": 1, "slMagicAttack": 1}),
    ("Amulet", "목걸이", {"slLifeForceAfterBattle": 6, "slEnergyAfterBattle": 1, "ucMagicDefenseProbability": 0.3}),
)
SHARED = (10, 11, 12)

FOUND, CRAFTED, REFORGED = 1, 2, 4  # kinds of whole gear
PIECE, HIGH_PIECE, SOUL_STONE = 0, 3, 9
KIND_NUMBERS = {
    "ticket": 5,
    "study": 6,
    "treasure": 7,
    "powder": 8,
    "food": 10,
    "special": 11,
    "golden": 12,
    "ore": 13,
    "wildstone": 14,
    "box": 15,
}

# Experience of gear for each further star, by rank.
STAR_STEPS = (
    (10, 20, 30, 40, 50),
    (20, 40, 80, 120, 160),
    (40, 80, 160, 320, 500),
    (80, 160, 320, 640, 1000),
    (160, 320, 640, 1280, 2000),
)

# What comes out of a box: (chance per 10000, point type, amount, parameter).
BOXES = {
    1241: ((6000, points.GOLD, 1000, 0), (4000, points.ITEM, 3, 1211)),
    1242: ((5000, points.GOLD, 4000, 0), (3000, points.ITEM, 3, 1231), (2000, points.ITEM, 3, 1212)),
    1243: ((5000, points.ITEM, 5, 1201), (3500, points.ITEM, 3, 1202), (1500, points.ITEM, 2, 1204)),
    1244: ((5000, points.ITEM, 5, 1221), (3000, points.ITEM, 3, 1222), (2000, points.ITEM, 3, 1213)),
    1245: ((4000, points.ITEM, 3, 4009), (3000, points.ITEM, 3, 4002), (3000, points.ITEM, 3, 4027)),
    1246: ((5000, points.CRYSTAL, 50, 0), (4000, points.CRYSTAL, 100, 0), (1000, points.CRYSTAL, 500, 0)),
    1247: (
        (4000, points.GOLD, 10000, 0),
        (3000, points.STAMINA, 20, 0),
        (2000, points.CRYSTAL, 30, 0),
        (1000, points.ITEM, 5, 1234),
    ),
    1248: ((5000, points.GOLD, 200000, 0), (3000, points.ITEM, 3, 1225), (2000, points.ITEM, 10, 1234)),
}


def gear_id(grade, kind):
    return 2000 + grade * 20 + kind


def piece_id(grade, kind):
    return 3000 + grade * 20 + kind


def soul_stone(hero):
    return 4000 + hero


def gear_of(hero, grade):
    """The six things a hero wears at a grade."""
    first = 1 + 3 * KINDS[hero.kind]
    return [gear_id(grade, kind) for kind in (first, first + 1, first + 2, *SHARED)]


def prices(gold, rank):
    """The same worth in every purse of the shops."""
    return {
        "price_gamemoney": gold,
        "price_cristal": max(1, gold // 500),
        "price_tower_point": max(1, gold // 60),
        "price_pvp_point": max(1, gold // 60),
        "price_pvp3_point": max(1, gold // 80),
        "price_guild_point": max(1, gold // 60),
    }


def gear(texts, grade, kind):
    name, korean, shares = GEAR[kind - 1]
    identity, rank, value = gear_id(grade, kind), GRADE_RANK[grade], gear_value(grade)
    texts.say(f"item.{identity}", f"{GRADES[grade][0]} {name}", f"{GRADES[grade][1]} {korean}")
    texts.say(
        f"itemScript.{identity}",
        f"{GRADES[grade][0]} gear. Worn from level {GRADE_LEVELS[grade]} on.",
        f"{GRADES[grade][1]} 장비. 레벨 {GRADE_LEVELS[grade]}부터 착용할 수 있습니다.",
    )
    row = {
        "slItemUniqueNumber": identity,
        "cstrEngName": f"item.{identity}",
        "cstrEngScriptName": f"itemScript.{identity}",
        "slItemImageUniqueNumber": identity,
        "slEquipMinLevel": GRADE_LEVELS[grade],
        "slSellMoney": 40 * value * (grade + 1),
        "ucRank": rank,
        "ucType": FOUND if grade < 3 else CRAFTED if grade < 6 else REFORGED,
        "ucMaxReinforcementRank": min(5, rank + 1) if rank else 0,
        "ssReinforcementGage": 5 * (rank + 1),
        "rlItemBattlePower": 4 * value,
        "ucGachaPriority": rank,
        "ucNeedCount": 1,
    }
    row |= prices(200 * value * (grade + 1), rank)
    for stat, share in shares.items():
        row[stat] = max(1, round(share * value))
        row[stat + "2"] = max(1, round(share * value * 0.12))
    if grade >= 3:
        parts = [piece_id(grade, kind)] + ([gear_id(grade - 3, kind)] if grade >= 6 else [])
        row |= {"ucPartCount": len(parts), "sl64CompositeUseGameMoney": 100 * value * grade}
        row |= numbered("slItemUniqueNumberPart", parts)
    return row


def piece(texts, grade, kind):
    name, korean, _ = GEAR[kind - 1]
    identity, rank = piece_id(grade, kind), GRADE_RANK[grade]
    texts.say(f"item.{identity}", f"{GRADES[grade][0]} {name} Piece", f"{GRADES[grade][1]} {korean} 조각")
    texts.say(
        f"itemScript.{identity}",
        f"Collect enough to craft the {GRADES[grade][0]} {name}.",
        f"충분히 모으면 {GRADES[grade][1]} {korean}을(를) 만들 수 있습니다.",
    )
    row = {
        "slItemUniqueNumber": identity,
        "cstrEngName": f"item.{identity}",
        "cstrEngScriptName": f"itemScript.{identity}",
        "slItemImageUniqueNumber": gear_id(grade, kind),
        "slEquipMinLevel": GRADE_LEVELS[grade],
        "slSellMoney": 20 * (grade + 1),
        "ucRank": rank,
        "ucType": PIECE if grade < 7 else HIGH_PIECE,
        "ssReinforcementGage": rank + 1,
        "ucNeedCount": 3 + 2 * rank if grade < 9 else 15,
    }
    return row | prices(120 * (grade + 1), rank)


def stone(texts, hero):
    identity = soul_stone(hero.id)
    texts.say(f"item.{identity}", f"{hero.name}'s Soul Stone", f"{hero.korean}의 영혼석")
    texts.say(
        f"itemScript.{identity}",
        f"Summons {hero.name} or raises the hero's stars.",
        f"{hero.korean}을(를) 소환하거나 별을 올립니다.",
    )
    return {
        "slItemUniqueNumber": identity,
        "cstrEngName": f"item.{identity}",
        "cstrEngScriptName": f"item.{identity}",
        "slItemImageUniqueNumber": hero.id,
        "slSellMoney": 100,
        "ucRank": hero.star,
        "ucType": SOUL_STONE,
        "ucGachaPriority": hero.star,
    } | prices(4000 * hero.star, hero.star)


def thing(texts, item):
    """A line of lists/items.txt; what its worth means depends on its kind."""
    texts.say(f"item.{item.id}", item.name, item.korean)
    texts.say(f"itemScript.{item.id}", item.note, item.korean_note)
    row = {
        "slItemUniqueNumber": item.id,
        "cstrEngName": f"item.{item.id}",
        "cstrEngScriptName": f"itemScript.{item.id}",
        "slItemImageUniqueNumber": item.id,
        "ucRank": item.rank,
        "ucType": KIND_NUMBERS[item.kind],
        "slSellMoney": item.worth if item.kind == "treasure" else 10 * (item.rank + 1),
        "ucNeedCount": 1,
    }
    if item.kind == "study":
        row["slExp"] = item.worth
    if item.kind in ("powder", "ore"):
        row["ssReinforcementGage"] = item.worth
    price = {
        "study": 4 * item.worth,
        "powder": 60 * item.worth,
        "ore": 1500 * item.worth,
        "ticket": 500,
        "special": 2500,
        "golden": 5000,
        "wildstone": 10000,
        "box": 10 * item.worth,
    }.get(item.kind, 10 * item.worth)
    return row | prices(price, item.rank)


def things():
    return lists.read("items.txt", "id", "name", "korean", "kind", "rank", "worth", "face", "note", "korean_note")


def files(texts, heroes):
    kinds = range(1, len(GEAR) + 1)
    rows = [thing(texts, item) for item in things()]
    rows += [gear(texts, grade, kind) for grade in range(12) for kind in kinds]
    rows += [piece(texts, grade, kind) for grade in range(3, 12) for kind in kinds]
    rows += [stone(texts, hero) for hero in heroes]
    return {
        "item.xml": table(rows),
        "item_reinforcement.xml": table(
            {
                "ucRank": rank,
                **numbered("ssNeedExp", steps),
                "ssPerGameMoney": 20 * (rank + 1),
                "ucPerCrystal": rank + 1,
            }
            for rank, steps in enumerate(STAR_STEPS)
        ),
        "item_randomboxdata.xml": table(
            {
                "siItemUniqueNumber": box,
                "ssProbability": chance,
                "ucPointType": kind,
                "siPointValue": amount,
                "siPointParam": parameter,
            }
            for box, content in BOXES.items()
            for chance, kind, amount, parameter in content
        ),
    }
