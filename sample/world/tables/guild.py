"""The guild: emblems, buildings, levels, blessings, and the helps of raid and war."""

from . import points
from .xml import numbered, table

TOP_LEVEL = 30
# part of the emblem: how many, how many of them every guild owns, name, Korean name
EMBLEMS = ((12, 3, "Shield", "방패"), (16, 3, "Mark", "문장"), (12, 4, "Ornament", "장식"))
# building: name, Korean name, what it is good for, what each level adds
BUILDINGS = (
    ("Mercenary Hall", "용병 회관", "Mercenaries bring home more gold.", "용병이 더 많은 골드를 법니다.", lambda level: (3 * level, 0, 0)),
    ("Church", "교회", "Blessings give more stamina.", "축복으로 얻는 행동력이 늘어납니다.", lambda level: (level, 2 * level, 3 * level)),
    ("Trade Office", "무역소", "The guild sells its spoils for more.", "길드 전리품을 더 비싸게 팝니다.", lambda level: (2 * level, 0, 0)),
    ("War Academy", "전쟁 학교", "A war won brings more guild points.", "전쟁 승리 시 길드 포인트가 늘어납니다.", lambda level: (2 * level, 0, 0)),
)
BUILDING_LEVELS = 10
# blessing: paid with, price, stamina
BLESSINGS = ((0, 0, 10), (points.GOLD, 10000, 25), (points.CRYSTAL, 50, 60))
# In the order of the battle script: name, what it does
RAID_HELPS = (
    ("Battle Drum", "전투의 북", "All heroes strike a tenth harder.", "모든 영웅의 공격력이 10% 오릅니다."),
    ("Iron Polish", "무쇠 광택제", "All heroes defend a tenth better.", "모든 영웅의 방어력이 10% 오릅니다."),
    ("Thick Soup", "걸쭉한 수프", "All heroes have a tenth more life.", "모든 영웅의 체력이 10% 오릅니다."),
    ("Lucky Charm", "행운의 부적", "All heroes are a tenth more agile.", "모든 영웅의 민첩이 10% 오릅니다."),
    ("War Banner", "전쟁 깃발", "All heroes begin with energy for their skills.", "모든 영웅이 기술 기력을 가지고 시작합니다."),
)
WAR_HELPS = (("Attack", "공격"), ("Defence", "방어"), ("Life", "체력"), ("Speed", "속도"), ("Spirit", "투지"))


def emblems(texts):
    for part, (count, free, name, korean) in enumerate(EMBLEMS):
        for picture in range(count):
            identity, paid = 20001 + 1000 * part + picture, picture >= free
            key = texts.say(f"emblem.{identity}", f"{name} {picture + 1}", f"{korean} {picture + 1}")
            yield {
                "siEmblemUniqueNumber": identity,
                "cstrEngName": key,
                "cstrEngScriptName": key,
                "siEmblemImageUniqueNumber": picture,
                "ucEmblemPartsType": part,
                "ucFlagDisplayType": 1,
                "ucIsBuyDefault": int(not paid),
                "ssOpenConditionRanking": 0,
                "siOpenConditionRaidClearCount": 0,
                "siOpenConditionGuildLevel": picture // 4,
                "ucEmblemPriceType": points.GOLD if picture < 8 else points.CRYSTAL,
                "siEmblemPriceValue": (100000 if picture < 8 else 50 * (picture // 4)) if paid else 0,
            }


def buildings(texts):
    """The place in the file is the level, from 0; a row says what its level gives and what the next one takes."""
    for kind, (name, korean, use, korean_use, value) in enumerate(BUILDINGS):
        texts.say(f"guildReinforcement.{kind}", name, korean)
        texts.say(f"guildReinforcement.{kind}.use", use, korean_use)
        for level in range(BUILDING_LEVELS + 1):
            row = {
                "siGuildReinforcementUniqueNumber": 100 * (kind + 1) + level,
                "ucType": kind,
                "cstrEngName": f"guildReinforcement.{kind}",
                "cstrEngScriptName": f"guildReinforcement.{kind}.use",
                "ssReinforcementLevel": level,
                "ssOpenGuildLevel": 3 * level + 1,
                "siNeedGuildPoint": 1000 * (level + 1) ** 2 if level < BUILDING_LEVELS else 0,
            } | numbered("ucGrowValue", value(level))
            if kind == 3 and level < BUILDING_LEVELS:
                row |= {
                    "siNeedReinforcementUniquenNumber": 101 + level,
                    "ucConditionReinforcementType": 0,
                    "ssConditionReinforcementLevel": level + 1,
                }
            yield row


def levels():
    total = 0
    for level in range(1, TOP_LEVEL + 1):
        need = 2000 * level * level
        yield {"ssLevel": level, "siStartExp": total, "siEndExp": total + need}
        total += need


def named(texts, key, name, korean, use, korean_use):
    return {
        "cstrEngName": texts.say(key, name, korean),
        "cstrEngScriptName": texts.say(f"{key}.use", use, korean_use),
    }


def files(texts):
    hours = {4: 100, 12: 60, 24: 30, 48: 15, 72: 5}
    for kind, (name, korean) in enumerate(WAR_HELPS, 1):
        texts.say(f"guildwar.buff.{kind}", name, korean)
    return {
        "guild_emblem.xml": table(emblems(texts)),
        "guild_reinforcement.xml": table(buildings(texts)),
        "guild_level.xml": table(levels()),
        "guild_bless.xml": table(
            {"ucBlessType": kind, "ucFeePointType": purse, "ssFeePointValue": price, "ssRewardStaminaValue": stamina}
            for kind, (purse, price, stamina) in enumerate(BLESSINGS)
        ),
        "guildraid_earlyBonus.xml": table(
            ({"ucEarlyMinClearTime": hour, "siEarlyBouns": bonus} for hour, bonus in hours.items()),
            "root",
            "earlyBonus",
        ),
        "guildraid_buff_info.xml": table(
            ({"ucBuffType": kind, **named(texts, f"raidBuff.{kind}", *names)} for kind, names in enumerate(RAID_HELPS)),
            "root",
            "guild_buff",
        ),
        "guildraid_buff_price.xml": table(
            ({"siBuffDuration": 3600 * hour, "ssNeedCrystal": price} for hour, price in ((1, 20), (6, 80), (24, 200))),
            "root",
            "guildraid_buff_price",
        ),
        "guildwar_buff_info.xml": table(
            {"ucGuildWarBuffType": kind, "ucBuffIncreasePercent": 10, "ssCrystalFee": 100}
            for kind in range(1, len(WAR_HELPS) + 1)
        ),
        "guildwar_stamina_chargefee.xml": table(
            ({"count": n, "crystal": 30 * n} for n in range(1, 6)), "guildwar_stamina"
        ),
        "guildwar_characters_rebirth.xml": table(
            ({"count": n, "crystal": 20 * n} for n in range(1, 11)), "guildwar_characters_rebirth"
        ),
    }
