"""Every battlefield: the story in three difficulties, hero, food, special, proving and raid maps.

A chapter has seven maps. Four are big: they can be played again, have a boss and a hero map with that boss's soul
stones, and come back in both higher difficulties. The three small ones are played once.

Ids: story 1 to 70, second difficulty 1000 +, third 2000 +, hero 3000 +, food 4000 +, special 5000 + category * 10 +
difficulty, proving 6000 + place * 10 + difficulty (the rules read the difficulty from the last digit), raid 7000 + spot.
"""

from random import Random

from . import heroes, items, lists, points
from .strength import TOP_LEVEL, gold_at, hero_need, hero_stats, usual_grade, usual_star
from .xml import document, element, numbered, table

BIG = (1, 3, 4, 6)  # places of the big maps in a chapter, from 0
HIGHER_LEVELS = (0, 15, 30)  # what each difficulty adds to the enemies' level
STORY, HERO, SPECIAL, PROVING, FOOD, SECOND, THIRD = 0, 1, 2, 8, 9, 10, 11
STAMINA = {STORY: (1, 5), SECOND: (1, 7), THIRD: (1, 9), HERO: (1, 9), FOOD: (1, 5)}

SPECIAL_LEVELS = (15, 25, 38, 52, 66, 80)
PROVING_LEVELS = (28, 38, 50, 62, 75, 88)
DIFFICULTIES = (
    ("Easy", "쉬움"),
    ("Normal", "보통"),
    ("Hard", "어려움"),
    ("Expert", "전문가"),
    ("Hell", "지옥"),
    ("Firehell", "불지옥"),
)
# name, Korean, opening level, open weekdays from Sunday, ground, foes, what the boss leaves for each difficulty
SPECIALS = (
    (
        "Goblin Laboratory",
        "고블린 연구소",
        15,
        (1, 1, 0, 1, 0, 1, 0),
        "laboratory",
        (104, 105, 111),
        (1201, 1202, 1202, 1204, 1204, 1205),
    ),
    (
        "Goblin Treasury",
        "고블린 보물 창고",
        17,
        (1, 0, 1, 0, 1, 0, 1),
        "treasury",
        (131, 104, 131),
        (1254, 1256, 1257, 1258, 1260, 1261),
    ),
    (
        "Hall of Swords",
        "검의 전당",
        15,
        (1, 1, 0, 0, 1, 0, 0),
        "arena",
        (132, 124, 119),
        (1211, 1212, 1212, 1213, 1214, 1215),
    ),
    (
        "Hall of Magic",
        "마법의 전당",
        15,
        (1, 0, 1, 0, 0, 1, 0),
        "arena",
        (132, 117, 120),
        (1221, 1222, 1222, 1223, 1224, 1225),
    ),
    (
        "Hall of Roses",
        "장미의 전당",
        15,
        (1, 0, 0, 1, 0, 0, 1),
        "arena",
        (132, 126, 125),
        (1211, 1212, 1213, 1213, 1214, 1215),
    ),
)
PROVING_HOSTS = (37, 38, 39, 40, 41, 42)
PROVING_HELP = (9, 27, 10, 14, 19)
PROVING_BOXES = (1241, 1243, 1247, 1245, 1245, 1248)
RESETS = {
    "init_heromap.xml": ("init_hero", (20, 50, 50, 100, 100, 200)),
    "Raid_Add.xml": ("init_Raid", (50, 100, 200, 300)),
}
SPECIAL_RESETS = {
    "Training_Add.xml": ("init_Training", 10),
    "Goblin1_Add.xml": ("init_GoblinLab", 15),
    "Goblin2_Add.xml": ("init_GoblinTreasure", 20),
}


def file_name(identity):
    return f"Kelda/data/map_{identity:04}.xml"


def drop(rate, *content):
    """A group of things that fall together: rate per thousand, then (item, count)."""
    return element(
        "DropItem",
        {"rate": rate},
        [
            element("ItemCandidate", {"id": number, "itemId": item, "count": count})
            for number, (item, count) in enumerate(content, 1)
        ],
    )


class MapWriter:
    def __init__(self, texts):
        self.texts = texts
        self.fighters = {hero.id: hero for hero in heroes.collectable() + heroes.foes()}
        self.files = {}

    def enemy(self, number, fighter, level, force, drops=()):
        """force: 1 is a hero of the same level; ordinary monsters are weaker, bosses stand longer."""
        who, life, attack = self.fighters[fighter], *force
        grade, star = usual_grade(level), usual_star(level)
        stats = hero_stats(who.kind, who.place, level, star, grade)
        stats["life"] = max(1, round(stats["life"] * life))
        for name in ("phygicAttack", "magicAttack"):
            stats[name] = max(1, round(stats[name] * attack))
        attributes = {
            "id": number,
            "charId": fighter,
            "name": who.name,
            "grade": grade,
            "level": level,
            "star": star,
        } | stats
        attributes |= {"skill": fighter * 10, "gameMoney": gold_at(level) // 8}
        return element(
            "Enemy",
            attributes,
            [element("AdditionalEffect", {f"{kind}{n}": 0 for n in (1, 2, 3) for kind in ("type", "effect")}), *drops],
        )

    def write(
        self,
        identity,
        kind,
        name,
        korean,
        ground,
        level,
        foes,
        boss,
        boss_drops,
        *,
        small=False,
        per_day=0,
        minimum=1,
        waves=(2, 3, 3),
        boss_first=False,
        boss_force=(2.5, 0.8),
        ticket_items=(),
    ):
        """One map file; the boss stands in the last wave, or alone in the first for proving maps."""
        chance, number, stages, boss_id = Random(identity), 0, [], 0
        crowd_drops = [drop(120, (1201, 1)), drop(60, (1211, 1))]
        for wave, size in enumerate(waves, 1):
            fighters = [foes[(wave + place + chance.randrange(len(foes))) % len(foes)] for place in range(size)]
            with_boss = boss and wave == (1 if boss_first else len(waves))
            enemies = []
            if with_boss and boss_first:
                fighters.insert(0, boss)
            elif with_boss:
                fighters.append(boss)
            for place, fighter in enumerate(fighters):
                number += 1
                is_boss = with_boss and place == (0 if boss_first else len(fighters) - 1)
                boss_id = number if is_boss else boss_id
                enemies.append(
                    self.enemy(
                        number,
                        fighter,
                        level,
                        boss_force if is_boss else (0.4, 0.35),
                        boss_drops if is_boss else crowd_drops,
                    )
                )
            stages.append(
                element(
                    "Stage",
                    {"id": wave, "name": f"wave{wave}", "enemyMinNum": len(enemies), "enemyMaxNum": len(enemies)},
                    enemies,
                )
            )
        enter, clear = STAMINA.get(kind, (0, 0) if kind == PROVING else (2, 8))
        spent = enter + clear
        self.texts.say(f"map.{identity}", name, korean)
        attributes = {
            "id": identity,
            "type": kind,
            "isSmallMap": int(small),
            "bg": ground,
            "name": name,
            "cstrEngName": f"map.{identity}",
            "cstrEngScriptName": f"mapScript.{identity}",
            "usableCountPerDay": per_day,
            "mapEnterMinLv": minimum,
            "costEnterEnergy": enter,
            "costClearEnergy": clear,
            "userWinExp": 10 * spent,
            "userLoseExp": enter,
            "characterExp": hero_need(level) // 4,
            "bossEnemyId": boss_id,
        }
        tickets = (
            [
                element(
                    "TicketItem",
                    {},
                    [
                        element("Item", {"id": n, "itemId": item, "count": count})
                        for n, (item, count) in enumerate(ticket_items, 1)
                    ],
                )
            ]
            if ticket_items
            else []
        )
        self.files[file_name(identity)] = document("Root", [element("Map", attributes, tickets + stages)])
        return file_name(identity)

    def tell(self, identity, english, korean):
        self.texts.say(f"mapScript.{identity}", english, korean)


def chapters():
    found = lists.read("chapters.txt", "id", "name", "korean", "open", "ground", "foes", "hosts", "maps", "korean_maps")
    for chapter, after in zip(found, [*found[1:], None]):
        chapter.foes = [int(foe) for foe in str(chapter.foes).split()]
        chapter.hosts = [int(host) for host in str(chapter.hosts).split()]
        chapter.maps = list(zip(chapter.maps.split("; "), chapter.korean_maps.split("; ")))
        chapter.end = after.open if after else 76
    return found


def story_id(chapter, place):
    return (chapter - 1) * 7 + place + 1


def found_gear(grade, kind):
    return items.gear_id(grade, kind) if grade < 3 else items.piece_id(grade, kind)


def write_story(writer, chapter):
    """The map buttons of one chapter."""
    links = []
    treasures = iter(range(1250 + chapter.id, 1253 + chapter.id))  # one for each small map
    for place, (name, korean) in enumerate(chapter.maps):
        story = story_id(chapter.id, place)
        level = chapter.open + (chapter.end - chapter.open) * place // 7
        link = {"btnTag": f"TAG_DLG_{place + 1}"}
        if place in BIG:
            host = chapter.hosts[BIG.index(place)]
            for difficulty, (attribute, kind) in enumerate(
                (("fileName", STORY), ("imFileName", SECOND), ("adFileName", THIRD))
            ):
                identity = story + 1000 * difficulty
                grade = min(11, chapter.id - 1 + difficulty)
                first = 3 * BIG.index(place) + 1
                spoils = [drop(450, (found_gear(grade, gear), 1)) for gear in range(first, first + 3)]
                link[attribute] = writer.write(
                    identity,
                    kind,
                    name,
                    korean,
                    chapter.ground,
                    min(TOP_LEVEL, level + HIGHER_LEVELS[difficulty]),
                    chapter.foes,
                    host,
                    spoils,
                    minimum=chapter.open,
                    ticket_items=((1201, 2), (1211, 1)),
                )
                writer.tell(
                    identity,
                    f"{writer.fighters[host].name} holds this place. Win, and the road goes on.",
                    f"{writer.fighters[host].korean}이(가) 이곳을 지키고 있다. 이기면 길이 열린다.",
                )
            link["heroFileName"] = hero_map(writer, chapter, story, level, host, name, korean)
            if place == BIG[0]:
                link["foodFileName"] = food_map(writer, chapter, story, level, name, korean)
        else:
            gear = found_gear(min(11, chapter.id - 1), 10 + place % 3)
            spoils = [drop(600, (gear, 1)), drop(30, (next(treasures), 1))]
            link["fileName"] = writer.write(
                story,
                STORY,
                name,
                korean,
                chapter.ground,
                level,
                chapter.foes,
                chapter.foes[-1],
                spoils,
                small=True,
                minimum=chapter.open,
                waves=(2, 2),
                boss_force=(1.0, 0.5),
            )
            writer.tell(
                story, f"A short fight on the way through {chapter.name}.", f"{chapter.korean}을(를) 지나는 길의 짧은 싸움."
            )
        links.append(link)
    return links


def hero_map(writer, chapter, story, level, host, name, korean):
    identity, hero = 3000 + story, writer.fighters[host]
    writer.tell(
        identity, f"{hero.name} waits for a rematch and pays in soul stones.", f"{hero.korean}이(가) 재대결을 기다린다. 대가는 영혼석."
    )
    return writer.write(
        identity,
        HERO,
        f"{name}: {hero.name}",
        f"{korean}: {hero.korean}",
        chapter.ground,
        min(TOP_LEVEL, level + 4),
        chapter.foes,
        host,
        [drop(650, (items.soul_stone(host), 1)), drop(250, (1212, 1))],
        per_day=3,
        minimum=chapter.open,
        boss_force=(3, 0.9),
        ticket_items=((1202, 1),),
    )


def food_map(writer, chapter, story, level, name, korean):
    identity, first = 4000 + story, 1301 + 3 * (chapter.id - 1)
    writer.tell(identity, "Good things grow here, and something guards them.", "맛있는 것이 자라고, 무언가가 지키고 있다.")
    return writer.write(
        identity,
        FOOD,
        f"{name}: Harvest",
        f"{korean}: 수확",
        chapter.ground,
        level,
        chapter.foes,
        chapter.foes[0],
        [drop(700, (food, 2)) for food in range(first, first + 3)],
        per_day=5,
        minimum=chapter.open,
    )


def write_special(writer, category, rule):
    name, korean, level, days, ground, foes, prizes = rule
    maps = []
    for difficulty, (need, prize) in enumerate(zip(SPECIAL_LEVELS, prizes), 1):
        identity = 5000 + 10 * category + difficulty
        english, local = DIFFICULTIES[difficulty - 1]
        writer.tell(identity, "Open on some days only. Bring a full team.", "정해진 요일에만 열린다. 팀을 꽉 채워 갈 것.")
        file = writer.write(
            identity,
            SPECIAL + category,
            f"{name} ({english})",
            f"{korean} ({local})",
            ground,
            need,
            foes,
            foes[-1],
            [drop(1000, (prize, 2 + difficulty // 2)), drop(400, (prize, 2))],
            per_day=2,
            minimum=need,
            ticket_items=((prize, 1),),
        )
        maps.append(element("map", {"fileName": file, "difficulty": difficulty, "level": max(need, level)}))
    return element("category", {"type": category + 1, "level": level, "maxClear": 2} | numbered("openDay", days), maps)


def write_proving(writer, place, host):
    hero, maps = writer.fighters[host], []
    for difficulty, need in enumerate(PROVING_LEVELS, 1):
        identity = 6000 + 10 * place + difficulty
        writer.tell(
            identity, f"{hero.name} gives no quarter. The clock is running.", f"{hero.korean}은(는) 봐주지 않는다. 시간을 잰다."
        )
        file = writer.write(
            identity,
            PROVING,
            f"Proof of {hero.name}",
            f"{hero.korean}의 시험",
            "arena",
            need,
            (132, 119),
            host,
            [
                drop(1000, (items.soul_stone(host), difficulty)),
                drop(200, (1234, 1)),
                drop(150, (PROVING_BOXES[difficulty - 1], 1)),
            ],
            per_day=1,
            minimum=need,
            waves=(0,),
            boss_first=True,
            boss_force=(6, 1.1),
            ticket_items=((items.soul_stone(host), 1),),
        )
        advice = [
            element("recommend_hero", {"unique": helper, "reinforceRank": usual_grade(need)}) for helper in PROVING_HELP
        ]
        maps.append(element("map", {"fileName": file, "difficulty": difficulty, "level": need}, advice))
    writer.texts.say(
        f"proveStoryScript.{host}", f"{hero.story} Now {hero.name} asks for proof.", f"{hero.korean_story} 이제 증명을 요구한다."
    )
    return element("prove_map", {"unique": host, "level": PROVING_LEVELS[0], "maxClear": 3}, maps)


def write_raid(writer, spot, boss):
    """The last enemy gives the boss its life; it is a multiple of ten lines in each of the three phases."""
    identity, forms = 7000 + spot, len(boss.faces)
    life = 20000 * boss.level * forms
    guards = [writer.enemy(number, foe, boss.level, (0.5, 0.4)) for number, foe in enumerate((101, 103), 1)]
    stats = hero_stats(boss.kind, "front", boss.level, usual_star(boss.level), usual_grade(boss.level))
    boss_row = writer.enemy(3, boss.id, boss.level, (life / stats["life"], 1.4))
    phases = []
    for phase in range(1, forms + 1):
        own = element("User", {}, [drop(1000, (1212, 2 * phase)), drop(500, (1222, phase))])
        shared = element(
            "Guild", {}, [drop(600, (found_gear(min(11, spot + 2), kind), 1)) for kind in (phase, phase + 3, phase + 6)]
        )
        phases.append(
            element("Phase", {"id": phase, "hp": life // forms // 10, "maxDamage": life // forms}, [own, shared])
        )
    writer.texts.say(f"map.{identity}", boss.name, boss.korean)
    writer.tell(identity, boss.story, boss.korean_story)
    for form in range(forms):
        for line in range(1, 4):
            writer.texts.say(f"raid_boss_outside_ment.{boss.id + form}.{line}", *RAID_LINES[line - 1])
    for line in range(1, 4):
        writer.texts.say(f"raid_boss_outside_ment.{boss.id + BEATEN}.{line}", *RAID_GOODBYES[line - 1])
    writer.files[file_name(identity)] = document(
        "Root",
        [
            element(
                "Map",
                {
                    "id": identity,
                    "isSmallMap": 0,
                    "bg": f"raid{spot}",
                    "name": boss.name,
                    "cstrEngName": f"map.{identity}",
                    "cstrEngScriptName": f"mapScript.{identity}",
                    "usableCountPerDay": 2,
                    "bossEnemyId": 3,
                },
                [
                    element(
                        "Stage", {"id": 1, "name": "wave1", "enemyMinNum": 3, "enemyMaxNum": 3}, [*guards, boss_row]
                    ),
                    *phases,
                ],
            )
        ],
    )
    reward = 200 + 60 * boss.level
    return {
        "fileName": file_name(identity),
        "recommendHeroes": ":".join(map(str, PROVING_HELP)),
        **{f"mostDamage{rank}Reward": reward // rank for rank in range(1, 6)},
        "spotID": spot,
        "enterPlayerMinLevel": boss.level,
        "openGuildPoint": 500 * spot,
        "initGuildpoint": 300 * spot,
        "clearBasicReward": reward,
        "after7DaysReward": reward // 2,
        "lastAttackReward": reward // 4,
        "rewardPVEExp": 60 + boss.level,
    }


BEATEN = 5  # a boss without life counts as in its last phase
RAID_GOODBYES = (
    ("Enough! I go back to sleep.", "그만! 다시 자러 간다."),
    ("Well fought. Take it all.", "잘 싸웠다. 다 가져가라."),
    ("Next time I wake up early.", "다음에는 일찍 일어나겠다."),
)
RAID_LINES = (
    ("You again? Bring more friends.", "또 너희냐? 친구를 더 데려와라."),
    ("I have all night.", "밤은 길다."),
    ("Small, but many. I like that.", "작지만 많군. 마음에 든다."),
)


def chapter_rewards():
    """All stars of a chapter; its small maps are in the first difficulty alone."""
    for chapter in chapters():
        for difficulty, places in enumerate((7, len(BIG), len(BIG))):
            yield {
                "ucChapter": chapter.id,
                "ucDifficulty": difficulty,
                "ucMaxStar": 3 * places,
                "ucRewardType": points.CRYSTAL,
                "siRewardValue": 50 * (difficulty + 1) + 10 * chapter.id,
                "siRewardParam": 0,
                "ssOpenLevel": min(95, chapter.open + (1, 12, 27)[difficulty]),
            }


def event_bonus(chapter):
    return {
        "map_id": story_id(chapter.id, 6),
        "siboss_id": chapter.hosts[-1],
        "ucPointType0": points.ITEM,
        "siPointValue0": 5,
        "siPointParam0": items.soul_stone(chapter.hosts[-1]),
        "ucPointType1": points.GOLD,
        "siPointValue1": 5 * gold_at(chapter.end),
        "ucPointType2": points.CRYSTAL,
        "siPointValue2": 20,
    }


def reset_prices():
    for name, (record, prices) in RESETS.items():
        yield name, table([{"ssInitCount": n, "ssCrystal": price} for n, price in enumerate(prices, 1)], "root", record)
    for name, (record, price) in SPECIAL_RESETS.items():
        yield name, table(
            [
                {"ssInitCount": n}
                | {difficulty: price * n + 5 * step for step, (difficulty, _) in enumerate(DIFFICULTIES)}
                for n in range(1, 11)
            ],
            "root",
            record,
        )


def files(texts):
    writer, story = MapWriter(texts), [element("review", {"mapId": story_id(2, 6), "rewardCrystal": 50})]
    for chapter in chapters():
        texts.say(f"chapter.{chapter.id}", chapter.name, chapter.korean)
        links = [element("mapLink", link) for link in write_story(writer, chapter)]
        story.append(
            element(
                "chapter",
                {
                    "id": chapter.id,
                    "x": 180 + 220 * ((chapter.id - 1) % 5),
                    "y": 480 - 240 * ((chapter.id - 1) // 5),
                    "name": f"chapter.{chapter.id}",
                    "ssEnterMinLevel": chapter.open,
                },
                links,
            )
        )
    special = [write_special(writer, category, rule) for category, rule in enumerate(SPECIALS)]
    proving = [write_proving(writer, place, host) for place, host in enumerate(PROVING_HOSTS)]
    raids = [write_raid(writer, spot, boss) for spot, boss in enumerate(heroes.raid_bosses(), 1)]
    maps = {name.removeprefix("Kelda/data/"): text for name, text in writer.files.items()}
    return (
        maps
        | dict(reset_prices())
        | {
            "battle_chapter_info.xml": document("root", story),
            "specialmap_link_info.xml": document("root", special),
            "provemap_link_info.xml": document("root", proving),
            "raidmap_link_info.xml": table(raids, "root", "map"),
            "chapterClearReward.xml": table(chapter_rewards()),
            "episode_Info.xml": table(
                [{"chapterID": 1, "mapID": story_id(1, 6), "ucEnterShow": 0, "zipFile": "episode_01"}], "Root"
            ),
            "mapclear_eventbonusinfo.xml": table([event_bonus(chapter) for chapter in chapters()], "root", "item"),
        }
    )
