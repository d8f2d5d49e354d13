"""The first hour of a new player: Alen, four friends from the summoning circle, the first battle. After that the hub
waits for levels and maps that open something, and each new place is pointed out once.

Up to the first battle only what the owl shows can be pressed: with fewer than five heroes it would be lost. Every later
lesson may be left at any time by pressing something else.
"""

from . import lists
from .maps import story_id
from .xml import document, element

HUB, ALEN = "CONDITION_TRIGGER", 9
STORE_OPENS_AFTER = story_id(1, 4)

# Buildings of the town: the button, and how far to the right it stands (see layouts/screens/town.py).
ARENA, FORGE, TOWER, GUILD = (2007004, 1510), (2007005, 1590), (2007003, 150), (2007006, 1060)
FOREST, RUINS, SHOP = (2007002, 2185), (2007009, 440), (2007008, 700)
SUMMONING, ADVENTURE = (2007007, 955), (2007010, 1290)
TOWN_WIDTH, SCREEN_WIDTH = 2428, 1280

# What is new there. The levels that open it come from the level table at start.
NEW_PLACES = {
    "POINT_PVP": ARENA,
    "POINT_PVE_HERO": ADVENTURE,
    "POINT_SPECIAL_DUNGEON1": RUINS,
    "POINT_SPECIAL_DUNGEON2": RUINS,
    "POINT_FORGE": FORGE,
    "POINT_TOWER": TOWER,
    "POINT_GUILD": GUILD,
    "POINT_FOREST": FOREST,
}
SUMMON_ONE, CONTINUE, SUMMON_CLOSE, BACK = 4007002, 22007001, 22007003, 1007000
CHAPTER, PLACE, TEAM, START = 7007002, 2007002, 2007005, 4007002
HERO_BOXES, HEROES_IN_ROW, TEAM_SIZE = 3007002, 3, 5
FINGER_LEFT = 8004


def group(kind, *steps, **more):
    listed = resumable(step for part in steps for step in part)
    return element("group", {"type": kind} | more, [element("step", step) for step in listed])


def forced(kind, *steps, **more):
    return group(kind, *steps, force="true", **more)


def resumable(steps):
    """Play can go on at the first of them after a login."""
    first, *others = steps
    return [{"groupStart": 1} | first, *others]


def act(what, target, place="MAIN", **more):
    return {
        "place": place,
        "act": what,
        "target": target,
        "continue": "DELAY",
        "act_duration": 0.2,
        "continue_delay": 0.15,
    } | more


def say(*keys, place="MAIN"):
    """The owl comes, says one text after the other, each until the player presses on, and leaves."""
    yield act("SHOW", "NPCL", place)
    yield act("SHOW", "MSG_BOX", place)
    for key in keys:
        yield act("SHOW", "TEXT", place, msg="ui.tutorial." + key)
        yield act("SHOW", "BTN_NEXT", place) | {"continue": "TOUCH_NEXT", "continue_delay": -1}
    for target in ("TEXT", "MSG_BOX", "NPCL"):
        yield act("HIDE", target, place, continue_delay=0)


def tell(target, *motions, **first):
    """Pages of the picture book, one after the other; who skips one skips the rest of them."""
    for motion in motions:
        yield {
            "place": "ANY",
            "act": "SHOW",
            "target": target,
            "continue": "FX_DELAY",
            "msg": motion,
            "reservedAction": 1,
            "fowardGroup": 1,
        } | first
        first = {}


def story():
    """The first pages, the battle where there is one, and what became of it."""
    pages = [page.motion for page in lists.read("story.txt", "motion", "seconds", "ground", "signs", "en", "ko")]
    before = [page for page in pages if int(page[1:]) < 11]
    yield from tell("PROLOG_PRE_ARM", *before)
    yield act("SHOW", "PROLOG_PRE_LOADING", "ANY", groupStart=1)
    yield {"place": "ANY", "act": "SHOW", "target": "PROG_BATTLE", "continue": "DELAY"}
    yield from tell("PROLOG_POST_ARM", *pages[len(before) :])


def hint(key, place, corner="UL"):
    """A bubble that stays until the button is pressed that comes next."""
    yield act("SHOW", "CHAT_BOX_" + corner, place)
    yield act("SHOW", "CHAT_TEXT_" + corner, place, msg="ui.tutorial." + key)


def press(button, place="MAIN", parent="VIEW", wait=0.5, **more):
    """The finger shows what to press; by then the screen may still be opening."""
    yield {
        "place": place,
        "act": "POINTING",
        "parent": parent,
        "target_tag": button,
        "continue": "TOUCH_TARGET",
        "act_delay": wait,
        "continue_delay": 0.5,
        "hide_all": "true",
    } | more


def visit(building):
    """The town moves until the building stands in the middle, or as near to it as the town reaches."""
    button, place = building
    scrolled = min(max(SCREEN_WIDTH // 2 - place, SCREEN_WIDTH - TOWN_WIDTH), 0)
    yield {
        "place": "MAIN",
        "act": "DRAG",
        "posX": scrolled,
        "act_duration": 0.5,
        "continue": "DELAY",
        "continue_delay": 0.6,
    }
    yield from press(button, wait=0)


def then(kind, place="MAIN", **more):
    yield {"place": place, "act": "JUMP", "group_type": kind} | more


def to_hub_and_on(place="MAIN"):
    """The hub looks at once whether the next lesson can begin; until then everything can be pressed."""
    return then(HUB, place, force_trigger="true", continue_delay=0)


def again_when_needed(kind, *steps):
    """A group whose last step has been played is finished for good. This one begins anew for who still lacks friends."""
    return forced(kind, *steps, [{"place": "ANY", "act": "PAUSE"}])


def summons():
    """One lesson for each friend who is missing. With all of them there, only the way back is left after a login."""
    for missing in (4, 3, 2, 1):
        steps = [
            *hint(f"gacha.{missing}", "GACHA"),
            *press(SUMMON_ONE, "GACHA"),
            *press(CONTINUE, "GACHA", "POPUP", wait=6, posX=300, posY=-290),  # beside the new friend's face
            *press(SUMMON_CLOSE, "GACHA", "POPUP", wait=1),
        ]
        if missing == 1:
            steps = [{"groupStart": 0, "fowardGroup": 1} | step for step in steps]
            steps += press(BACK, "GACHA", "MENU", src_tag=FINGER_LEFT, groupStart=1)
        yield again_when_needed(f"IN_GACHA_{missing}", steps, to_hub_and_on("GACHA"))


def choose_team():
    """All five, one after the other."""
    yield from hint("battle.team", "TEAM_SETTING", "UR")
    for hero in range(TEAM_SIZE):
        row, place = divmod(hero, HEROES_IN_ROW)
        is_last = hero == TEAM_SIZE - 1
        yield from press(
            HERO_BOXES + place,
            "TEAM_SETTING",
            wait=0.1 if hero else 0.5,
            target_index=row,
            continue_delay=0.2,
            hide_all=str(is_last).lower(),
        )


def first_battle():
    return forced(
        "1ST_BATTLE",
        say("battle.1", "battle.2"),
        visit(ADVENTURE),
        press(CHAPTER, "MAP", wait=1),
        press(PLACE, "MAP", wait=1.5, target_parent_tag=10000),
        press(TEAM, "MAP_INFO", wait=1),
        choose_team(),
        press(START, "TEAM_SETTING"),
        then(HUB, "TEAM_SETTING"),
    )


def hub():
    """Of several lessons that could begin the last one does."""

    def jump(rule, kind, value, place="MAIN"):
        return element("jump", {"continue": rule, "group_type": kind, "target_tag": value, "place": place})

    waits_for = [jump("USER_RANK", kind, 1) for kind in NEW_PLACES]
    waits_for.append(jump("MAP_CLEAR", "POINT_STORE", STORE_OPENS_AFTER))
    waits_for.append(jump("NUM_HERO", "1ST_BATTLE", TEAM_SIZE))
    waits_for += [jump("NUM_HERO", "IN_GACHA", heroes) for heroes in range(1, TEAM_SIZE)]
    waits_for += [jump("NUM_HERO", f"IN_GACHA_{TEAM_SIZE - heroes}", heroes, "GACHA") for heroes in range(1, TEAM_SIZE)]
    return element(
        "group", {"type": HUB}, [element("step", {"place": "ANY", "act": "PAUSE", "groupStart": 1}, waits_for)]
    )


def new_place(kind, building):
    return group(kind, say(kind.lower()), visit(building), then(HUB))


def script():
    return document(
        "root",
        [
            forced(
                "PROLOG",
                story(),
                resumable(say("welcome.1", "welcome.2", place="ANY")),
                then("GET_ALEN", "ANY"),
                skipable="true",
            ),
            forced(
                "GET_ALEN",
                [act("SHOW", "ALEN")],
                say("alen.1", "alen.2"),
                [act("HIDE", "ALEN")],
                then("IN_GACHA"),
                target_char_unique=ALEN,
            ),
            again_when_needed("IN_GACHA", say("gacha.go"), visit(SUMMONING), to_hub_and_on()),
            *summons(),
            first_battle(),
            hub(),
            *[new_place(kind, building) for kind, building in (NEW_PLACES | {"POINT_STORE": SHOP}).items()],
        ],
    )
