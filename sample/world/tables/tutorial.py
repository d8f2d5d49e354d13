"""The first hour of a new player: Alen, four friends from the summoning circle, the first battle. After that the hub
waits for levels and maps that open something, and each new place is pointed out once.

Every lesson may be left at any time by pressing something else; only the welcome has to be heard.
"""

from . import lists
from .maps import story_id
from .xml import document, element

HUB, ALEN = "CONDITION_TRIGGER", 9
STORE_OPENS_AFTER = story_id(1, 4)

# Buildings of the town: the button, and how far to the right it stands (see layouts/screens/town.py).
ARENA, FORGE, TOWER, GUILD = (2007004, 1510), (2007005, 1590), (2007003, 150), (2007006, 1060)
FOREST, RUINS, SHOP = (2007002, 2270), (2007009, 440), (2007008, 700)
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


def group(kind, *steps, **more):
    listed = resumable(step for part in steps for step in part)
    return element("group", {"type": kind} | more, [element("step", step) for step in listed])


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


def to_hub_and_on(place="MAIN", delay=1):
    """The hub looks at once whether the next lesson can begin."""
    return then(HUB, place, force_trigger="true", continue_delay=delay)


def summons():
    """One lesson for each friend who is missing; the circle asks nothing for them."""
    for missing in (4, 3, 2, 1):
        yield group(
            f"IN_GACHA_{missing}",
            hint(f"gacha.{missing}", "GACHA"),
            press(SUMMON_ONE, "GACHA"),
            press(CONTINUE, "GACHA", "POPUP", wait=6),
            press(SUMMON_CLOSE, "GACHA", "POPUP", wait=1),
            press(BACK, "GACHA", "MENU") if missing == 1 else (),
            to_hub_and_on("GACHA"),
        )


def first_battle():
    return group(
        "1ST_BATTLE",
        say("battle.1", "battle.2"),
        visit(ADVENTURE),
        press(7007002, "MAP", wait=1),  # the chapter that is open
        press(2007002, "MAP", wait=1.5, target_parent_tag=10000),  # its first place
        press(2007005, "MAP_INFO", wait=1),
        hint("battle.team", "TEAM_SETTING", "UR"),
        press(3007002, "TEAM_SETTING", target_index=0),
        press(4007002, "TEAM_SETTING"),
        then(HUB, "TEAM_SETTING"),
    )


def hub():
    """Of several lessons that could begin the last one does."""

    def jump(rule, kind, value, place="MAIN"):
        return element("jump", {"continue": rule, "group_type": kind, "target_tag": value, "place": place})

    waits_for = [jump("USER_RANK", kind, 1) for kind in NEW_PLACES]
    waits_for.append(jump("MAP_CLEAR", "POINT_STORE", STORE_OPENS_AFTER))
    waits_for.append(jump("USER_RANK", "1ST_BATTLE", 0))
    waits_for += [jump("NUM_HERO", f"IN_GACHA_{5 - heroes}", heroes, "GACHA") for heroes in (1, 2, 3, 4)]
    return element(
        "group", {"type": HUB}, [element("step", {"place": "ANY", "act": "PAUSE", "groupStart": 1}, waits_for)]
    )


def new_place(kind, building):
    return group(kind, say(kind.lower()), visit(building), then(HUB))


def script():
    return document(
        "root",
        [
            group(
                "PROLOG",
                story(),
                resumable(say("welcome.1", "welcome.2", place="ANY")),
                then("GET_ALEN", "ANY"),
                force="true",
                skipable="true",
            ),
            group(
                "GET_ALEN",
                [act("SHOW", "ALEN")],
                say("alen.1", "alen.2"),
                [act("HIDE", "ALEN")],
                then("IN_GACHA"),
                target_char_unique=ALEN,
            ),
            group("IN_GACHA", say("gacha.go"), visit(SUMMONING), to_hub_and_on(delay=1.5)),
            *summons(),
            first_battle(),
            hub(),
            *[new_place(kind, building) for kind, building in (NEW_PLACES | {"POINT_STORE": SHOP}).items()],
        ],
    )
