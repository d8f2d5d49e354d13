"""The player's own tables: levels and what they open, VIP, attendance, buying gold and wings, switches and constants."""

from . import points
from .strength import TOP_LEVEL, gold_at, player_need
from .xml import element, document, numbered, table

# Player level -> the kind of content that opens there; one kind a level.
OPENS = {
    3: 3,
    5: 4,
    7: 6,
    8: 5,
    10: 9,
    12: 14,
    13: 21,
    15: 7,
    17: 8,
    18: 11,
    20: 15,
    21: 10,
    23: 12,
    25: 16,
    26: 19,
    28: 25,
    29: 13,
    30: 22,
    32: 20,
    34: 17,
    36: 26,
    38: 18,
    40: 23,
    42: 32,
    44: 27,
    52: 28,
    61: 29,
    63: 24,
    70: 30,
    80: 31,
}

# Which loading pictures tell about which content: picture, content, store offer (0 none)
LOADING = ((0, 1, 0), (1, 9, 0), (2, 10, 0), (3, 11, 0), (4, 12, 0), (5, 4, 0), (6, 14, 0))

# Crystals bought for each VIP level from 0 to 15.
VIP_CRYSTALS = (0, 100, 300, 700, 1500, 3000, 5000, 8000, 12000, 18000, 26000, 38000, 55000, 80000, 120000, 180000)

# name in the constants file -> value; prices in crystals
CONSTANTS = {
    "pass_ticket_buy_fee": 1,
    "weapon_upgrade_enable_min_reinforcementLevel": 3,
    "trialstower_deckinit_maxcount": 3,
    "dailybonus_add_reward_price_crystal_value": 20,
    "max_daily_connectrequest_receive_count": 5,
    "daily_connectrequest_receive_type": points.GOLD,
    "daily_connectrequest_receive_value": 2000,
    "daily_connectrequest_receive_param": 0,
    "max_levelup_mission_purchase_level": 60,
}

# Features that can be hidden; all are shown here.
SWITCHES = (
    "ios_review_mode social character_substar change_soulstone prologue_skip restaurant pvp2 pvp3 guild_raid guild_war "
    "tower_target_reload tower_reward_reload mainbox_collectall"
).split()

# The attendance round: seven rewards that repeat, growing by the week; the last day of the month gives a hero's stones.
WEEK = (
    (points.GOLD, 5000, 0),
    (points.ITEM, 5, 1202),
    (points.CRYSTAL, 20, 0),
    (points.ITEM, 5, 1231),
    (points.STAMINA, 30, 0),
    (points.ITEM, 3, 1213),
    (points.CRYSTAL, 50, 0),
)
MONTH_HEROES = (25, 26, 3, 28, 29, 30, 31, 32, 33, 34, 35, 36)
DAYS = (31, 29, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31)

BEGINNER = (
    (points.HERO, 1, 10),
    (points.GOLD, 20000, 0),
    (points.ITEM, 10, 1202),
    (points.CRYSTAL, 100, 0),
    (points.ITEM, 20, 1231),
    (points.ITEM, 5, 1234),
    (points.HERO, 1, 20),
)


def unlock_names(texts):
    """The town's hint about what opens next uses the same names as the list."""
    for kind in OPENS.values():
        texts.interface[f"unlock.contents.type.inbox.{kind}"] = texts.interface[f"unlock.contents.type.{kind}"]


def levels():
    total = 0
    for level in range(1, TOP_LEVEL + 1):
        row = {
            "ssLevel": level,
            "slAccrueExp": total,
            "slNeedExp": player_need(level),
            "ssLevelUpBonusStamina": 20 + level // 4,
            "ssStaminaMax": 60 + level,
            "ssCharacterLevelMax": level,
            "ssPVPWinExp": 20 + level,
            "ssPVPWinPVEExp": 10 + level // 2,
            "ssMysteriousForestWinPVEExp": 10 + level // 2,
        }
        if level in OPENS:
            row["ucOpenContentsType"] = OPENS[level]
        yield row
        total += player_need(level)


def vip(texts, level):
    texts.say(f"vip.{level}", f"VIP {level}", f"VIP {level}")
    return {
        "ucVIPLevel": level,
        "cstrEngScriptName": f"vip.{level}",
        "slChargeCrystalCount": VIP_CRYSTALS[level],
        "usDailyPassTicketCount": 5 * level,
        "usDailySpecialPassTicketCount": level // 3,
        "ucIsTenPassTicketUseAvailable": int(level >= 3),
        "ucIncreaseMaxSkillPoint": 5 * (level // 2),
        "ucTowerIncreaseUseCount": level // 5,
        "ucIsTowerDropProbabilityIncreaseFiftyPercent": int(level >= 9),
        "ucIsSecretShopAlwaysOpen": int(level >= 10),
        "ucTradeFlyingBoatAlwaysOpen": int(level >= 11),
        "ucIsPeriodGachaUseAvailable": int(level >= 7),
        "ucMysteryForestIncreaseCount": level // 4,
        "ucGuildMercenaryIncreaseCount": level // 6,
        "ucGuildBlessCount": 1 + level // 5,
        "ucIsGuildCrystalBlessOpen": int(level >= 4),
        "ucRestaurantFoodIncreaseCount": level // 5,
        "fCrystalBonusPercent": 0,
        "fStaminaChargeBonusPercent": round(0.02 * level, 2),
        "fGameMoneyChargeBonusPercent": round(0.05 * level, 2),
    }


def attendance(month):
    for day in range(1, DAYS[month] + 1):
        kind, amount, parameter = WEEK[(day - 1) % 7]
        amount *= 1 + (day - 1) // 7
        if day == DAYS[month]:
            kind, amount, parameter = points.ITEM, 20, 4000 + MONTH_HEROES[month]
        yield {
            "ucDay": day,
            "ucPointType": kind,
            "ssPointValue": amount,
            "slPointParam": parameter,
            "ucVIPLevelConditionForDoublePointValue": day % 7 + 1 if day % 2 else 0,
        }


def beginner(day, reward):
    kind, amount, parameter = reward
    row = {
        "ucDay": day,
        "ucResType": 0,
        "ucPointType": kind,
        "siPointValue": amount,
        "ucAutoReceive": 0,
        "ucMaxVIPLevelCondition": 1,
        "ucMaxVIPLevelCondition_RewardPointType": points.CRYSTAL,
        "siMaxVIPLevelCondition_RewardPointValue": 10 * day,
        "siMaxVIPLevelCondition_RewardPointParam": 0,
    }
    return row | ({"siPointParam": parameter} if parameter else {})


def welcome_back():
    """Gifts after an absence: number, days away, then a week of rewards."""
    for number, days in ((1, 7), (2, 30)):
        for day in range(1, 8):
            yield {
                "ucDay": day,
                "siDailySpecialBonusUniqueNumber": number,
                "ucCustomResourceID": 0,  # the reward itself is shown
                "ssReturnDaysCondition": days,
                "ssMinLevelCondtiion": 5,
                "ssMaxLevelCondtiion": TOP_LEVEL,
                "ucPointType": points.CRYSTAL,
                "siPointValue": 10 * day * number,
            }


def daily_crystals(first):
    for day in range(8):
        rewards = (
            (points.CRYSTAL, first + 10 * day, 0),
            (points.GOLD, 5000 * (day + 1), 0),
            points.NOTHING,
            points.NOTHING,
            points.NOTHING,
        )
        yield {"ucDay": day} | points.attributes(rewards, "ucPointType{}", "siPointValue{}", "siPointParam{}")


def gold_step(step):
    return {
        "ssDailyStep": step,
        "ssCrystal": min(100, 10 + 2 * (step - 1)),
        "slGameMoney": 5 * gold_at(20) + 200 * step,
    } | numbered("ssProbabilityx", (150, 60, 30, 15, 8, 4, 2, 1), 2)


def files(texts):
    unlock_names(texts)
    months = {f"dailybonus_{month + 1}.xml": table(attendance(month), "Root") for month in range(12)}
    return months | {
        "player_level.xml": table(levels()),
        "battle_loading_info.xml": table(
            {"ucLoadingID": picture, "ucContentsType": kind, "ucCashItemType": offer}
            for picture, kind, offer in LOADING
        ),
        "vip_info.xml": table((vip(texts, level) for level in range(len(VIP_CRYSTALS))), "VIPINFO"),
        "dailybonus_beginner.xml": table((beginner(day, reward) for day, reward in enumerate(BEGINNER, 1)), "Root"),
        "dailybonus_special.xml": table(welcome_back(), "Root"),
        "dailycrystal_beginner.xml": table(daily_crystals(20), "Root"),
        "dailycrystal_beginner_new.xml": table(daily_crystals(50), "Root"),
        "charge_gamemoney.xml": table(gold_step(step) for step in range(1, 101)),
        "charge_wing.xml": table(
            {"ssDailyStep": step, "ssCrystal": price, "ssWing": 120}
            for step, price in enumerate((50, 50, 100, 100, 100, 100, 200, 200, 200, 200, 400, 400), 1)
        ),
        "contents_hide.xml": table({"name": name, "hide": 0} for name in SWITCHES),
        "define_information.xml": document(
            "root", [element(name, {"value": value}) for name, value in CONSTANTS.items()]
        ),
    }
