"""Heroes, monsters and raid bosses: stats, gear by grade, stars, skills and weapons.

Skill ids are hero id * 10 + slot. Players' heroes have six skills: two to use in battle, four that always help.
"""

from types import SimpleNamespace

from . import items, lists, points
from .strength import BASE, GROWTH, KINDS, LIFE, PLACES, STAR_GROWTH, TOP_LEVEL, gear_value, gold_at, hero_need
from .xml import numbered, table

# Where soul stones come from; 1 lists the maps, the others name the place.
STONE_SOURCES = {"summon": 0, "maps": 1, "arena": 2, "guild": 3, "tower": 4, "wagon": 5}

STATS = (
    "siPower siAgility siIntelligence siLifeForce siPhysicalAttack siMagicAttack ucPhysicalDefenseProbability "
    "ucMagicDefenseProbability ucPhysicalFatalAttackProbability ucMagicFatalAttackProbability siBloodsucking "
    "ucAvoidancePhysicalDefenseProbability ucSideStepProbability siLifeForceAfterBattle siEnergyAfterBattle "
    "ucMinusEnergyProbability ucAvoidanceMagicDefenseProbability ucRemedialValueProbability "
    "rlPhysicalAttackPlusPercent rlMagicattackPlusPercent rlLifeforcePlusPercent rlDamagePlusPercent "
    "rlEnemyPamagePlusPercent rlDamagePlusPercent_CounterType rlEnemyPamagePlusPercent_CounterType"
).split()

# star: top level, top grade, top weapon level, stones to reach it, gold to reach it, stones for a duplicate, sub-steps
STARS = {
    1: (30, 4, 2, 10, 1000, 7, (3, 4, 5)),
    2: (45, 6, 4, 20, 5000, 14, (5, 6, 7)),
    3: (60, 8, 6, 50, 20000, 30, (8, 10, 12)),
    4: (75, 10, 8, 80, 80000, 50, (15, 18, 21, 24)),
    5: (85, 11, 10, 120, 250000, 80, (25, 30, 35, 40)),
    6: (95, 11, 11, 180, 600000, 120, (40, 45, 50, 55, 60)),
    7: (TOP_LEVEL, 11, 12, 250, 1200000, 160, ()),
}

# The skills that always help: name, Korean name, value type, base, per level. The last two slots differ by kind.
MASTERIES = {
    "power": (
        ("Broad Shoulders", "넓은 어깨", "rlLifeForce", 60, 30),
        ("Swordcraft", "검술", "rlPhysicalAttack", 8, 4),
        ("Fox Hunter", "여우 사냥꾼", "rlDamagePlusPercent_CounterType", 2, 0.1),
        ("Champion's Heart", "용사의 심장", "rlLifeForcePlusPercent", 2, 0.15),
    ),
    "mind": (
        ("Deep Focus", "깊은 집중", "rlMagicAttack", 10, 6),
        ("Ward", "보호막", "rlMagicDefense", 5, 2),
        ("Giant Charmer", "거인 조련사", "rlDamagePlusPercent_CounterType", 2, 0.1),
        ("Inner Light", "내면의 빛", "rlMagicAttackPlusPercent", 2, 0.15),
    ),
    "agility": (
        ("Quick Feet", "빠른 발", "rlAgility", 4, 2),
        ("Sharp Eyes", "날카로운 눈", "rlPhysicalCritical", 6, 3),
        ("Spell Dancer", "주문의 춤", "rlDamagePlusPercent_CounterType", 2, 0.1),
        ("Second Wind", "두 번째 숨", "rlPhysicalAttackPlusPercent", 2, 0.15),
    ),
}
HELP_TEXT = {
    "rlLifeForce": ("+%.2f HP", "체력 +%.2f"),
    "rlPhysicalAttack": ("+%.2f physical attack", "물리 공격 +%.2f"),
    "rlMagicAttack": ("+%.2f magic attack", "마법 공격 +%.2f"),
    "rlMagicDefense": ("+%.2f magic defence", "마법 방어 +%.2f"),
    "rlAgility": ("+%.2f agility", "민첩 +%.2f"),
    "rlPhysicalCritical": ("+%.2f critical", "치명타 +%.2f"),
    "rlDamagePlusPercent_CounterType": ("Against %s heroes: +%.2f%% damage", "%s 영웅에게 피해 +%.2f%%"),
    "rlLifeForcePlusPercent": ("+%.2f%% HP", "체력 +%.2f%%"),
    "rlMagicAttackPlusPercent": ("+%.2f%% magic attack", "마법 공격 +%.2f%%"),
    "rlPhysicalAttackPlusPercent": ("+%.2f%% physical attack", "물리 공격 +%.2f%%"),
}

GRADE_COLOURS = (("White", "흰색"), ("Green", "초록"), ("Blue", "파랑"), ("Purple", "보라"), ("Gold", "황금"))

# slot: grade and star at which it opens, level limit against the hero's level
SLOTS = ((0, 0, 0), (1, 1, -5), (2, 1, -10), (4, 1, -15), (6, 3, -20), (8, 4, -25))

# Option ranges that the forge can roll on a weapon, at weapon level 1; they grow with the level.
WEAPON_OPTIONS = {
    "siPower": (1, 4),
    "siAgility": (1, 4),
    "siIntelligence": (1, 4),
    "siLifeForce": (20, 60),
    "siPhysicalAttack": (4, 12),
    "siMagicAttack": (4, 12),
    "ucPhysicalDefenseProbability": (1, 4),
    "ucMagicDefenseProbability": (1, 4),
    "ucPhysicalFatalAttackProbability": (1, 4),
}
OPTION_POWER = (6, 6, 6, 0.3, 1.5, 1.5, 4, 4, 4, 4, 4, 4, 4, 0.2, 0.5, 3, 4, 4, 30, 30, 30, 40, 40, 25, 25)

# Melting a soul stone: great fire, stone of a rare hero, gold, crystals, chances of the five ranks of Powernite
MELTING = (
    (0, 0, 5000, 0, (600, 280, 100, 18, 2)),
    (0, 1, 10000, 0, (300, 350, 250, 85, 15)),
    (1, 0, 50000, 0, (200, 350, 300, 120, 30)),
    (1, 1, 0, 200, (50, 250, 400, 220, 80)),
)


def collectable():
    heroes = lists.read(
        "heroes.txt",
        "id",
        "name",
        "korean",
        "kind",
        "place",
        "sex",
        "star",
        "stones",
        "face",
        "first",
        "korean_first",
        "second",
        "korean_second",
        "story",
        "korean_story",
    )
    for hero in heroes:
        hero.skills = [(hero.first, hero.korean_first), (hero.second, hero.korean_second)]
    return heroes


def foes():
    """Monsters, and the forms of the raid bosses as heroes of their own."""
    found = lists.read(
        "monsters.txt",
        "id",
        "name",
        "korean",
        "kind",
        "place",
        "face",
        "skill",
        "korean_skill",
        "story",
        "korean_story",
    )
    for boss in raid_bosses():
        for form, face in enumerate(boss.faces):
            found.append(SimpleNamespace(**vars(boss) | {"id": boss.id + form, "place": "front", "face": face}))
    for foe in found:
        foe.star, foe.stones, foe.sex = 1, "summon", "m"
        foe.skills = [(foe.skill, foe.korean_skill)]
    return found


def raid_bosses():
    bosses = lists.read(
        "raids.txt", "id", "name", "korean", "kind", "faces", "skill", "korean_skill", "story", "korean_story", "level"
    )
    for boss in bosses:
        boss.faces = boss.faces.split()
        boss.brief = boss.name, boss.korean  # the advice has the story below it
        boss.blow = "One blow that nobody forgets.", "한번 맞으면 잊지 못할 일격입니다."
    return bosses


def grade_names(texts):
    """What a hero's grade is called, from the gear that it asks for."""
    for grade in range(13):
        name, korean = GRADE_COLOURS[(grade + 2) // 3]
        plus = f" +{(grade + 2) % 3}" if (grade + 2) % 3 and grade else ""
        texts.say(f"reinforcement.{grade}", name + plus, korean + plus)


def character(texts, hero, can_be_collected):
    texts.say(f"character.{hero.id}", hero.name, hero.korean)
    texts.say(f"characterScript.{hero.id}", hero.story, hero.korean_story)
    texts.say(f"characterSimpleScript.{hero.id}", *getattr(hero, "brief", (hero.story, hero.korean_story)))
    skills = [hero.id * 10 + slot for slot in range(len(SLOTS) if can_be_collected else len(hero.skills))]
    row = {
        "slCharacterUniqueNumber": hero.id,
        "cstrEngName": f"character.{hero.id}",
        "cstrEngScriptName": f"characterScript.{hero.id}",
        "slSoulUniqueNumber": items.soul_stone(hero.id) if can_be_collected else 0,
        "ucSoulItemDropType": STONE_SOURCES[hero.stones],
        "ucStartStarRank": hero.star,
        "ucType": KINDS[hero.kind],
        "ucPosition": PLACES[hero.place],
        "gender": int(hero.sex == "f"),
    }
    row |= dict(zip(("slPower", "slAgility", "slIntelligence"), BASE[hero.kind]))
    row |= {
        "slLifeForce": LIFE[hero.place],
        "slPhysicalAttack": 40 if hero.kind == "mind" else 60,
        "slMagicAttack": 60 if hero.kind == "mind" else 20,
        "ucPhysicalDefenseProbability": 10,
        "ucMagicDefenseProbability": 10,
        "ucPhysicalFatalAttackProbability": 20,
    }
    for letter, growth in zip("PAI", GROWTH[hero.kind]):
        row |= numbered("rlPlus" + letter, (round(growth * star, 2) for star in STAR_GROWTH))
    row |= {
        "skill1": skills[0],
        "skill2": skills[-1] if len(skills) < 2 else skills[1],
        "ucExtraSkillCount": len(skills),
    }
    row |= numbered("exSkill", skills)
    row |= numbered("ucExtraSkillMinReinforcementRank", (SLOTS[slot][0] for slot in range(len(skills))))
    return row | {"ucpremium": int(hero.star == 3), "ucGachaPriority": hero.star}


def skill_rows(texts, hero, can_be_collected):
    for slot, (name, korean) in enumerate(hero.skills):
        yield battle_skill(texts, hero, slot, name, korean)
    if can_be_collected:
        for slot, mastery in enumerate(MASTERIES[hero.kind], 2):
            yield mastery_skill(texts, hero.id * 10 + slot, slot, *mastery)


def battle_skill(texts, hero, slot, name, korean):
    """The first skill strikes; the second strengthens the one who uses it, or heals from the back row."""
    identity, magic = hero.id * 10 + slot, hero.kind == "mind"
    texts.say(f"skill.{identity}", name, korean)
    texts.say(f"skillTitle.{identity}", *getattr(hero, "blow", (name, korean)))
    if slot == 0:
        value, base, plus = ("rlMagicAttack" if magic else "rlPhysicalAttack"), 80, 12
        texts.say(f"skillScript.{identity}", "Strikes the enemy for %.2f extra damage.", "적에게 %.2f의 추가 피해를 줍니다.")
    elif hero.place == "back":
        value, base, plus = "rlRecoverHP", 120, 20
        texts.say(f"skillScript.{identity}", "Restores %.2f HP to the weakest friend.", "가장 약한 동료의 체력을 %.2f 회복합니다.")
    else:
        value, base, plus = "rlCommonShieldHP", 100, 18
        texts.say(f"skillScript.{identity}", "Raises a shield that takes %.2f damage.", "%.2f의 피해를 막는 보호막을 만듭니다.")
    return {
        "slSkillUniqueNumber": identity,
        "cstrEngName": f"skill.{identity}",
        "cstrEngScriptName": f"skillTitle.{identity}",
        "cstrEngScript2Name": f"skillScript.{identity}",
        "ucSkillGrade": 8 - slot,
        "siSkillBattlePower": 20,
        "ucSkillRange": PLACES[hero.place],
        "strValueType1": value,
        "rlDefaultValue1": base,
        "rlPlusValue1": plus,
        "ucScriptValue1": 1,
        "ucPassiveSkill1": 0,
    }


def mastery_skill(texts, identity, slot, name, korean, value, base, plus):
    texts.say(f"skill.{identity}", name, korean)
    texts.say(f"skillTitle.{identity}", name, korean)
    texts.say(f"skillScript.{identity}", *HELP_TEXT[value])
    return {
        "slSkillUniqueNumber": identity,
        "cstrEngName": f"skill.{identity}",
        "cstrEngScriptName": f"skillTitle.{identity}",
        "cstrEngScript2Name": f"skillScript.{identity}",
        "ucSkillGrade": 5,
        "siSkillBattlePower": 10 * slot,
        "strValueType1": value,
        "rlDefaultValue1": base,
        "rlPlusValue1": plus,
        "ucScriptValue1": 1,
        "ucPassiveSkill1": 1,
    }


def weapon_rows(hero):
    """What a hero's own weapon adds at each weapon level, beside the rolled options."""
    attack = "siMagicAttack" if hero.kind == "mind" else "siPhysicalAttack"
    for level in range(1, 13):
        yield {
            "ucWeaponLevel": level,
            "siOnwerCharacterUniqueNumber": hero.id,
            "siWeaponBattlePower": 30 * level + 5 * level**2,
            attack: 10 * level + 2 * level**2,
            "siLifeForce": 40 * level,
        }


def weapon_upgrade(level):
    row = {"ucWeaponLevel": level}
    for stat in STATS:
        low, high = WEAPON_OPTIONS.get(stat, (0, 0))
        row |= {stat + "Min": low * level, stat + "Max": high * level}
    return row | {
        "ssOptionAddNeedCrystal": 10 + 5 * level,
        "siUpgradeNeedGameMoney": 2000 * level**2,
        "siUpgradeNeedPowernitePoint": 5 * level * (level + 1),
    }


def sub_star(star, step):
    """Small gifts on the way to the next star."""
    return {
        "ucStarRank": star,
        "ucSubStarRank": step,
        "siLifeForce": 30 * star * step,
        "siPhysicalAttack": 3 * star * step,
        "siMagicAttack": 3 * star * step,
        "ucPhysicalDefenseProbability": star * step // 2,
        "ucMagicDefenseProbability": star * step // 2,
    }


def evolution(star):
    level, grade, weapon, stones, gold, duplicate, steps = STARS[star]
    return {
        "ucStartRank": star,
        "ssMaxCharacterLevel": level,
        "ucMaxCharacterReinforcement": grade,
        "ucMaxCharacterWeaponLevel": weapon,
        "ssNeedSoulCount": stones,
        "slEvolutionUseGameMoney": gold,
        "slSummonsUseGameMoney": gold // 2,
        "ssCharacterConvertSoulstoneCount": duplicate,
        "ssGachaCharacterConvertSoulstoneCount": duplicate,
    } | numbered("ssSubNeedSoulCount", steps)


def levels():
    total = 0
    for level in range(1, TOP_LEVEL + 1):
        yield {"ssLevel": level, "slAccrueExp": total, "slNeedExp": hero_need(level)}
        total += hero_need(level)


def skill_price(level, slot):
    return round(gold_at(level) * (0.25 + 0.05 * slot))


def files(texts):
    heroes, others = collectable(), foes()
    grade_names(texts)
    skills = [row for hero in heroes for row in skill_rows(texts, hero, True)]
    skills += [row for foe in others for row in skill_rows(texts, foe, False)]
    for hero in heroes:
        texts.say(f"weapon.{hero.id}", f"{hero.name}'s Weapon", f"{hero.korean}의 무기")
    return {
        "character.xml": table(
            [character(texts, hero, True) for hero in heroes] + [character(texts, foe, False) for foe in others]
        ),
        "character_equip.xml": table(
            {
                "ucReinforcementRank": grade,
                "slCharacterUniqueNumber": hero.id,
                **numbered("slItemUniqueNumber", items.gear_of(hero, grade)),
            }
            for hero in heroes
            for grade in range(12)
        ),
        "character_level.xml": table(levels()),
        "gradeTeamPower.xml": table(
            {"ucGrade": grade, "rlGradeTeamPower": 30 * grade + 4 * gear_value(grade)} for grade in range(12)
        ),
        "character_evolution.xml": table(evolution(star) for star in STARS),
        "character_upgradereward.xml": table(
            (
                {
                    "ssEqiupItemExpSumMin": low,
                    "ssEqiupItemExpSumMax": high,
                    "ucUpgradeReward_PointType": points.ITEM,
                    "ssUpgradeReward_PointValue": count,
                    "siUpgradeReward_PointParam": item,
                }
                for low, high, count, item in (
                    (1, 100, 2, 1211),
                    (101, 500, 3, 1212),
                    (501, 2000, 4, 1213),
                    (2001, 0, 5, 1214),
                )
            ),
            "Root",
        ),
        "character_substarrank.xml": table(
            sub_star(star, step) for star, rules in STARS.items() for step in range(len(rules[-1]) + 1)
        ),
        "avatar.xml": table(({"id": hero.id, "ad": hero.id} for hero in heroes), "Root"),
        "weapon_info.xml": table(row for hero in heroes for row in weapon_rows(hero)),
        "weapon_upgrade_info.xml": table(weapon_upgrade(level) for level in range(1, 13)),
        "weapon_upgrade_stat_battlepower.xml": table(
            {"ucStatType": stat, "rlStatBattlePower": power} for stat, power in enumerate(OPTION_POWER)
        ),
        "skill.xml": table(skills),
        "skill_levelinfo.xml": table(
            {
                "ucSkillIndex": slot,
                "ucSkillOpenReinforcementRank": grade,
                "ucSkillOpenEvolutionRank": star,
                "ssSkillLevelLimit": limit,
                **numbered("ssSkillLevelLimitPlus_Star", range(7)),
            }
            for slot, (grade, star, limit) in enumerate(SLOTS)
        ),
        "skill_levelup_priceinfo.xml": table(
            {"ssSkillLevel": level, **numbered("siLevelUpPrice", (skill_price(level, slot) for slot in range(10)))}
            for level in range(1, TOP_LEVEL + 1)
        ),
        "skillpoint_charge_info.xml": table({"point": price} for price in (10, 20, 30, 50, 80, 100)),
        "soulstoneDivideInfo.xml": table(
            (
                {
                    "ucDivideType": great,
                    "ucPremium": rare,
                    "siDivideCostGold": gold,
                    "ssDivideCostCrystal": crystals,
                    **numbered("ssProbabilityRank", chances, 0),
                }
                for great, rare, gold, crystals, chances in MELTING
            ),
            "SOULSTONEDIVIDEINFO",
        ),
    }
