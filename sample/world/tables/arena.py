"""Fights against other players: rank rewards, league grades, entry prices, and the teams of the dark ruins."""

from . import heroes, points
from .strength import TOP_LEVEL, usual_grade, usual_star
from .xml import table

# Rank bands: lowest, highest, daily crystals, daily medals, season crystals, crystals for each rank climbed
BANDS = (
    (1, 1, 200, 500, 2000, 100),
    (2, 10, 120, 400, 1000, 20),
    (11, 100, 80, 300, 500, 2),
    (101, 1000, 50, 200, 250, 0.2),
    (1001, 10000, 30, 120, 100, 0.02),
    (10001, 1000000, 15, 60, 50, 0.001),
)
ENTRY_PRICES = (20, 20, 40, 40, 80, 80, 100, 100, 150, 200)

# The special league: 21 grades over the battle point / 100, in seven groups of three from legend down to newcomer.
TOP_POINT, STEP, START = 3100, 100, 1200
LEAGUES = (
    ("Legend", "전설"),
    ("Diamond", "다이아몬드"),
    ("Platinum", "플래티넘"),
    ("Gold", "골드"),
    ("Silver", "실버"),
    ("Bronze", "브론즈"),
    ("Newcomer", "새내기"),
)

FLOORS = 30


def band(kind, low, high, crystals, medals, season, climb):
    rewards = (
        (points.CRYSTAL, crystals, 0),
        (points.ARENA_MEDAL, medals, 0),
        (points.GOLD, 500 * medals // 10, 0),
        points.NOTHING,
        points.NOTHING,
    )
    return (
        {"minRank": low, "maxRank": high, "ucPVPType": kind}
        | reward_attributes(rewards)
        | {
            "ucpvpSeasonalRewardType": points.CRYSTAL,
            "slpvpSeasonalRewardValue": season,
            "ucpvpAscendantRewardType": points.CRYSTAL,
            "slpvpAscendantRewardValue": climb,
        }
    )


def reward_attributes(rewards):
    return points.attributes(rewards, "ucpvpRewardType{}", "slpvpRewardValue{}", "ucpvpRewardParam{}")


def grades():
    """The lowest threshold lies at the floor that a battle point can't fall below."""
    for number in range(1, 22):
        yield {
            "grade": number,
            "bp_min": TOP_POINT - STEP * (number - 1),
            "ssReward": 60 - 2 * number,
            "group": (number - 1) // 3 + 1,
        }


def league_rewards():
    thresholds = [row["bp_min"] for row in grades()]
    for place, low in enumerate(reversed(thresholds)):
        high = low + STEP - 1 if place < 20 else 100000
        rewards = (
            (points.LEAGUE_POINT, 50 + 20 * place, 0),
            (points.CRYSTAL, 10 + 5 * place, 0),
            *[points.NOTHING] * 3,
        )
        yield {"minBattlePoint": 0 if place == 0 else low, "maxBattlePoint": high, "ucPVPType": 3} | reward_attributes(
            rewards
        )


def ruin_floor(floor, fighters):
    level = min(TOP_LEVEL, 30 + 2 * floor)
    team = [fighters[(floor * 5 + place * 8) % len(fighters)] for place in range(5)]
    return (
        {"index": floor}
        | {f"character_{place:02}_id": hero.id for place, hero in enumerate(team, 1)}
        | {
            "character_level": level,
            "character_star": usual_star(level),
            "character_grade": usual_grade(level),
            "character_skill": max(1, level - 10),
            "dropitem_type": points.ITEM if floor % 5 else points.CRYSTAL,
            "dropitem_id": 1221 + min(4, floor // 7) if floor % 5 else 0,
            "dropitem_amount": 3 if floor % 5 else 10 * floor,
            "player_exp": 40 + 2 * floor,
            "character_exp": 100 * floor,
        }
    )


def league_names(texts):
    for number in range(1, 22):
        name, korean = LEAGUES[(number - 1) // 3]
        texts.interface[f"pvp3.grade.{number}"] = (f"{name} {(number - 1) % 3 + 1}", f"{korean} {(number - 1) % 3 + 1}")
    for group, names in enumerate(LEAGUES, 1):
        texts.interface[f"pvp3.grade.level.{group}"] = names


def files(texts):
    league_names(texts)
    bands = [band(kind, *rule) for kind in (1, 2) for rule in BANDS]
    entry = [{"count": count, "crystal": price} for count, price in enumerate(ENTRY_PRICES, 1)]
    return {
        "pvp_reward_season.xml": table(bands),
        **{f"{name}_stamina_chargefee.xml": table(entry, "pvpstamina") for name in ("pvp", "pvp2", "pvp3")},
        "pvp3_reward.xml": table(league_rewards()),
        "pvp3_reward_season.xml": table(
            {
                "minRank": low,
                "maxRank": high,
                "ucpvp3SeasonalRewardType": points.CRYSTAL,
                "slpvp3SeasonalRewardValue": season,
            }
            for low, high, _, _, season, _ in BANDS
        ),
        "pvp3_grade_info.xml": table(grades(), "root", "grade"),
        "pvp3_constparam_info.xml": table(
            [{"pvp3point_constparam": 40, "pvp3point_lose_constparam": 3}], "root", "constparam"
        ),
        "dark_dungeon.xml": table(ruin_floor(floor, heroes.collectable()) for floor in range(1, FLOORS + 1)),
    }
