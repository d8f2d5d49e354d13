"""The trials tower: fifteen floors in three difficulties."""

from . import heroes, items, points
from .xml import table

SUFFIXES = ("", "_intermediate", "_advanced")
FLOORS = range(1, 16)
# What a floor can give beside gold: type, fewest, most (never reached), item; chances per 10000 are equal shares.
PRIZES = (
    ((points.ITEM, 1, 4, 1211), (points.ITEM, 1, 3, 1201), (points.ITEM, 1, 3, 1221), (points.STAMINA, 5, 11, 0)),
    ((points.ITEM, 1, 4, 1212), (points.ITEM, 1, 3, 1202), (points.ITEM, 1, 3, 1222), (points.CRYSTAL, 5, 16, 0)),
    ((points.ITEM, 1, 4, 1213), (points.ITEM, 1, 3, 1204), (points.ITEM, 1, 3, 1223), (points.CRYSTAL, 10, 31, 0)),
)


def floor_items(difficulty):
    choices = PRIZES[difficulty]
    for floor in FLOORS:
        for kind, low, high, parameter in choices:
            yield {
                "ucStep": floor,
                "ucPointType": kind,
                "ssMinPointValue": low + floor // 5,
                "ssMaxPointValue": high + floor // 5,
                "slPointParam": parameter,
                "ssProbability": 10000 // len(choices),
            }


def fixed_items(difficulty):
    stones = [items.soul_stone(hero.id) for hero in heroes.collectable() if hero.stones == "tower"]
    rewards = [(1, 2 + difficulty, stone, 2000) for stone in stones]
    rewards += [(1, 3, 1234, 10000 - 2000 * len(stones))]
    return (
        {
            "ucfixRewardType": points.ITEM,
            "ssfixRewardMinValue": low,
            "ssfixRewardMaxValue": high,
            "slfixRewardParam": item,
            "ssProbability": chance,
        }
        for low, high, item, chance in rewards
    )


def files():
    out = {}
    for difficulty, suffix in enumerate(SUFFIXES):
        out[f"trialstower_rewardinfo{suffix}.xml"] = table(
            {
                "ucStep": floor,
                "usRewardGameMoney_MinMultiply": floor * (difficulty + 2),
                "usRewardGameMoney_MaxMultiply": floor * (difficulty + 2) + 5,
                "usTrialsTowerPointValue": (10 + 5 * floor) * (difficulty + 1),
                "ssRewardPVEExp": 10 + 2 * floor,
            }
            for floor in FLOORS
        )
        out[f"trialstower_rewarditeminfo{suffix}.xml"] = table(floor_items(difficulty))
        if difficulty:
            out[f"trialstower_fixitem{suffix}.xml"] = table(fixed_items(difficulty))
    return out | {
        "trialstower_teambattlepower_machinginfo.xml": table(
            (
                {
                    "ucStep": floor,
                    "ssTeamBattlePower_MinPercent": 40 + 5 * floor,
                    "ssTeamBattlePower_MaxPercent": 55 + 5 * floor,
                }
                for floor in FLOORS
            ),
            "Root",
        ),
        "TrialsTower_Add.xml": table(
            {"ucStep": step, "ssDeckInit": 10 + 5 * step, "ssRewardRepeat": 10 * (step + 1), "ssIncrease": 10}
            for step in range(15)
        ),
        "trialstower_bot_matching_probability.xml": table(
            {
                "ucStep": floor,
                "ucPlayerPriority": int(floor > 3),
                "ucDeathHeroCount_intermediate": 0,
                "skillLevelPlusStep_intermediate": floor // 5,
                "ucDeathHeroCount_advanced": 0,
                "skillLevelPlusStep_advanced": floor // 3,
            }
            for floor in FLOORS
        ),
        "trialstower_fixitem_renew.xml": table(
            {"ssRenewCount": count, "ssCrystal": price} for count, price in enumerate((20, 40, 80, 150, 300), 1)
        ),
    }
