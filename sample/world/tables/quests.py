"""Daily quests, mission chains, level rewards and the hero collection."""

from . import lists, points
from .maps import chapters, story_id
from .strength import TOP_LEVEL
from .xml import table

P = points
# kind: how often, from level, reward, second reward
DAILY = {
    1: (5, 1, (P.PLAYER_EXP, 60, 0), (P.GOLD, 3000, 0)),
    2: (3, 8, (P.PLAYER_EXP, 80, 0), (P.ITEM, 2, 1231)),
    3: (2, 10, (P.GOLD, 5000, 0), (P.ITEM, 3, 1211)),
    4: (3, 3, (P.GOLD, 4000, 0), (P.ITEM, 2, 1201)),
    5: (1, 21, (P.CRYSTAL, 10, 0), (P.GOLD, 5000, 0)),
    6: (1, 7, (P.PLAYER_EXP, 40, 0), P.NOTHING),
    7: (1, 2, (P.ITEM, 1, 1202), (P.GOLD, 2000, 0)),
    8: (3, 5, (P.ARENA_MEDAL, 30, 0), (P.GOLD, 4000, 0)),
    9: (1, 15, (P.PLAYER_EXP, 80, 0), (P.ITEM, 2, 1232)),
    10: (1, 15, (P.PLAYER_EXP, 80, 0), (P.ITEM, 2, 1212)),
    11: (1, 18, (P.GUILD_MEDAL, 30, 0), (P.GOLD, 3000, 0)),
    12: (1, 20, (P.GUILD_MEDAL, 50, 0), (P.CRYSTAL, 5, 0)),
    13: (1, 23, (P.CRYSTAL, 5, 0), (P.GOLD, 4000, 0)),
    14: (1, 1, (P.STAMINA, 60, 0), P.NOTHING),
    15: (1, 1, (P.STAMINA, 60, 0), P.NOTHING),
    16: (1, 1, (P.STAMINA, 60, 0), P.NOTHING),
    17: (1, 1, (P.CRYSTAL, 120, 0), P.NOTHING),
    18: (1, 1, (P.ITEM, 1, 1231), (P.ITEM, 0, 1233)),
    19: (1, 29, (P.CRYSTAL, 5, 0), (P.GOLD, 6000, 0)),
    20: (1, 1, (P.STAMINA, 60, 0), P.NOTHING),
    21: (1, 5, (P.GOLD, 5000, 0), P.NOTHING),
}

STAR_MISSIONS = {7: 2, 8: 3, 9: 4, 10: 5, 15: 6, 16: 7}  # mission type -> star that is asked for

# The collection: six heroes a page, asked for at rising stars.
PAGES = (
    ("Friends of Home", "고향 친구들", (9, 2, 27, 4, 5, 6)),
    ("Kitchen and Field", "부엌과 들판", (7, 8, 1, 10, 11, 12)),
    ("Wild at Heart", "야생의 마음", (13, 14, 15, 16, 17, 18)),
    ("Crown and Court", "왕관과 궁정", (19, 20, 21, 22, 23, 24)),
    ("Halls of Fame", "명예의 전당", (25, 26, 3, 28, 29, 30)),
    ("Odd Company", "별난 친구들", (31, 32, 33, 34, 35, 36)),
    ("Legends", "전설들", (37, 38, 39, 40, 41, 42)),
)


def daily_rows(texts):
    for quest in lists.read("daily_quests.txt", "kind", "title", "korean", "text", "korean_text"):
        count, level, *rewards = DAILY[quest.kind]
        yield {
            "cstrDailyQuestTitle": texts.say(f"dailyQuest.{quest.kind}", quest.title, quest.korean),
            "cstrDailyQuestDescription": texts.say(f"dailyQuestScript.{quest.kind}", quest.text, quest.korean_text),
            "ucDailyQuestType": quest.kind,
            "ucDailyQuestClearCount": count,
            "ssLimitLevel": level,
        } | points.attributes(
            rewards,
            "ucDailyQuestReward_PointType{}",
            "ssDailyQuestReward_PointValue{}",
            "slDailyQuestReward_PointParam{}",
        )


def missions():
    """(type, condition, parameter, reward, second reward) in the order in which each chain is played."""
    for place, count in enumerate((3, 5, 8, 12, 16, 20, 25, 30, 36, 42)):
        yield 1, count, 0, (P.CRYSTAL, 20 + 10 * place, 0), P.NOTHING
    for grade in range(1, 12):
        yield 2, min(5, grade + 1), grade, (P.GOLD, 3000 * grade, 0), (P.ITEM, 3, 1211 + min(4, grade // 3))
    for level in range(5, TOP_LEVEL + 1, 5):
        yield 3, level, 0, (P.STAMINA, 30, 0), (P.CRYSTAL, 10 + level // 5, 0)
    for level in range(10, TOP_LEVEL + 1, 10):
        yield 4, level, 0, (P.ITEM, level // 5, 1234), P.NOTHING
    bosses = [story_id(chapter.id, place) for chapter in chapters() for place in (3, 6)]
    for place, story in enumerate(bosses):
        yield 5, story, 0, (P.HERO, 1, 2) if place == 0 else (P.HERO, 1, 27) if place == 2 else (P.CRYSTAL, 20, 0), (
            P.GOLD,
            2000 * (place + 1),
            0,
        )
    big = [3000 + story_id(chapter.id, place) for chapter in chapters() for place in (3, 6)]
    for place, story in enumerate(big):
        yield 6, story, 0, (P.ITEM, 5, 1231), (P.GOLD, 3000 * (place + 1), 0)
    for kind, star in STAR_MISSIONS.items():
        for count in (1, 3, 5, 10):
            yield kind, count, star, (P.CRYSTAL, 10 * star * count, 0), (P.ITEM, count, 1234)
    for count in (5, 20, 50, 100, 200, 500, 1000):
        yield 11, count, 0, (P.GOLD, 200 * count, 0), (P.ITEM, 5, 1212)
    for story in big:
        yield 12, story, 3, (P.ITEM, 3, 1202), P.NOTHING
    for chapter in chapters():
        yield 13, 1000 + story_id(chapter.id, 6), 0, (P.CRYSTAL, 50, 0), P.NOTHING
        yield 14, 2000 + story_id(chapter.id, 6), 0, (P.CRYSTAL, 100, 0), P.NOTHING


# kind -> title, 제목; the screen fills in the numbers and names of the description
MISSION_TITLES = {
    1: ("Good Company", "좋은 동료"),
    2: ("Well Dressed", "잘 차려입기"),
    3: ("Growing Up", "성장"),
    4: ("Milestone", "이정표"),
    5: ("The Story", "이야기"),
    6: ("Hero's Trial", "영웅의 시련"),
    11: ("Blacksmith's Friend", "대장장이의 친구"),
    12: ("Once More", "한 번 더"),
    13: ("The Hard Road", "험한 길"),
    14: ("The Hardest Road", "가장 험한 길"),
}
MISSION_TEXTS = {
    1: ("Own %d heroes.", "영웅 %d명을 모으세요."),
    2: ("Reach %s with %d heroes.", "%s 등급 영웅 %d명을 만드세요."),
    11: ("Strengthen gear %d times.", "장비를 %d번 강화하세요."),
}
LEVEL_TEXT = ("Reach player level %d.", "플레이어 레벨 %d에 도달하세요.")
MAP_TEXT = ("Clear chapter %d: %s.", "챕터 %d의 %s 지도를 완료하세요.")


def mission_texts(texts, kind):
    if kind in STAR_MISSIONS:
        star = STAR_MISSIONS[kind]
        title, text = (f"{star} Stars", f"별 {star}개"), (f"Raise heroes to {star} stars.", f"영웅을 별 {star}개까지 올리세요.")
    else:
        title = MISSION_TITLES[kind]
        text = LEVEL_TEXT if kind in (3, 4) else MISSION_TEXTS.get(kind, MAP_TEXT)
    return texts.say(f"mission.{kind}", *title), texts.say(f"missionScript.{kind}", *text)


def mission_rows(texts):
    keys = {}
    for kind, condition, parameter, *rewards in missions():
        if kind not in keys:
            keys[kind] = mission_texts(texts, kind)
        yield {
            "cstrMissionTitle": keys[kind][0],
            "cstrMissionDescription": keys[kind][1],
            "ucMissionType": kind,
            "slMissionClearCondition": condition,
            "ucMissionClearParam": parameter,
        } | points.attributes(
            rewards,
            "ucMissionReward_PointType{}",
            "siMissionReward_PointValue{}",
            "slMissionReward_PointParam{}",
        )


def collection(texts):
    """Levels 0 to 4 of a page ask for 3 to 7 stars."""
    for page, (name, korean, members) in enumerate(PAGES):
        texts.say(f"historyRecord.{page}", name, korean)
        for level in range(5):
            row = {"type": page, "quest_level": level} | {f"char{n:02}_id": hero for n, hero in enumerate(members, 1)}
            row |= {f"need{n:02}_star": level + 3 for n in range(1, 7)}
            rewards = (
                (P.CRYSTAL, 50 * (level + 1), 0),
                (P.COLLECTION_MEDAL, 20 * (level + 1), 0),
                (P.ITEM, 5 * (level + 1), 1234),
            )
            names = "reward{:02}_type", "reward{:02}_amount", "reward{:02}_id"
            yield row | points.attributes(rewards, *names, first=1)


def files(texts):
    return {
        "dailyquest.xml": table(daily_rows(texts), "Root"),
        "mission.xml": table(mission_rows(texts)),
        "mission_levelup.xml": table(
            {"ssReceiveLevel": level, "ucPointType": P.CRYSTAL, "siPointValue": 10 * level, "siPointParam": 0}
            for level in (5, 10, 15, 20, 30, 40, 50, 60)
        ),
        "historyRecord.xml": table(collection(texts)),
    }
