"""What guides the player: the tutorial script, the lines of the shopkeepers, event names, tips and error texts."""

from . import lists
from .maps import story_id
from .xml import document, element

SPEAKERS = (
    "SHOP_NORMAL SHOP_PVP SHOP_TOWER SHOP_WAGON SHOP_PLANE SHOP_GUILD DAILY_QUEST MISSION GACHA SPECIAL_DUNGEON FORGE GUILD_CAMP "
    "GUILD_CHURCH GUILD_REINFORCEMENT RESTAURANT_CHEF RESTAURANT_EXCHANGE"
).split()

# Groups that point out a new place when the player reaches its level; the levels come from the level table at start.
NEW_PLACES = (
    "POINT_PVP POINT_PVE_HERO POINT_SPECIAL_DUNGEON1 POINT_SPECIAL_DUNGEON2 POINT_FORGE POINT_TOWER POINT_GUILD POINT_FOREST"
).split()
HUB, ALEN = "CONDITION_TRIGGER", 9
LINKS = ("Facebook", "Naver", "Google", "Twitter")
STORE_OPENS_AFTER = story_id(1, 4)


def say(place, *keys):
    """Somebody comes, says one text after the other, each until the player presses on, and leaves."""

    def step(act, target, **more):
        return {
            "place": place,
            "act": act,
            "target": target,
            "continue": "DELAY",
            "act_duration": 0.2,
            "continue_delay": 0.2,
        } | more

    yield step("SHOW", "NPCL", groupStart=1)
    yield step("SHOW", "MSG_BOX")
    for key in keys:
        yield step("SHOW", "TEXT", msg="ui.tutorial." + key)
        yield step("SHOW", "BTN_NEXT") | {"continue": "TOUCH_NEXT", "continue_delay": -1}
        yield step("HIDE", "BTN_NEXT")
        yield step("HIDE", "TEXT")
    yield step("HIDE", "MSG_BOX")
    yield step("HIDE", "NPCL")


def group(kind, place, after, *keys, **more):
    """A tutorial that talks and then hands over to the next one."""
    steps = [*say(place, *keys), {"place": place, "act": "JUMP", "group_type": after}]
    return element("group", {"type": kind} | more, [element("step", step) for step in steps])


def tutorial():
    """A welcome for the new player; after that the hub waits for levels and maps that open something."""
    jumps = [
        element("jump", {"continue": "USER_RANK", "group_type": kind, "target_tag": 1, "place": "MAIN"})
        for kind in NEW_PLACES
    ]
    jumps.append(
        element(
            "jump",
            {"continue": "MAP_CLEAR", "group_type": "POINT_STORE", "target_tag": STORE_OPENS_AFTER, "place": "MAIN"},
        )
    )
    hub = element("group", {"type": HUB}, [element("step", {"place": "ANY", "act": "PAUSE", "groupStart": 1}, jumps)])
    return document(
        "root",
        [
            group("PROLOG", "ANY", "GET_ALEN", "welcome.1", "welcome.2", force="true", skipable="true"),
            group("GET_ALEN", "MAIN", HUB, "alen.1", "alen.2", target_char_unique=ALEN),
            hub,
            *[group(kind, "MAIN", HUB, kind.lower()) for kind in (*NEW_PLACES, "POINT_STORE")],
        ],
    )


def npc_lines(texts):
    """lists/npc.txt: who speaks, when, what; the voice file has the name of the line."""
    spoken = {}
    for line in lists.read("npc.txt", "speaker", "moment", "en", "ko"):
        key = f"npc.{line.speaker.lower()}.{line.moment.lower()}"
        texts.interface[key] = (line.en, line.ko)
        spoken.setdefault(line.speaker, []).append(element("chat", {"type": line.moment, "msg": key}))
    return document(
        "root", [element("npc", {"kind": speaker}, spoken[speaker]) for speaker in SPEAKERS if speaker in spoken]
    )


def events(texts):
    for event in lists.read("events.txt", "kind", "title", "korean", "text", "korean_text"):
        texts.interface[f"special.event.title.{event.kind}"] = (event.title, event.korean)
        texts.interface[f"special.event.des.{event.kind}"] = (event.text, event.korean_text)


def account_links(texts):
    """What is said when an account can't be linked: from which service to which, and whose account is in the way."""
    for first in LINKS:
        for second in LINKS:
            key = "PopupText.Error." + first + ("" if first == second else second) + "Migration"
            texts.interface[key + "_To"] = (
                f"This {second} account belongs to another player.",
                f"다른 플레이어가 쓰는 {second} 계정입니다.",
            )
            texts.interface[key + "_From"] = (
                f"This player is linked to another {second} account.",
                f"이미 다른 {second} 계정에 연동되어 있습니다.",
            )


def tips(texts):
    for number, tip in enumerate(lists.read("tips.txt", "en", "ko"), 1):
        texts.say(f"patch_tip_script.{number}", tip.en, tip.ko)
        texts.say(f"patch_npc_script.{number}", tip.en, tip.ko)


def files(texts):
    events(texts)
    account_links(texts)
    tips(texts)
    return {"tutorial_info.xml": tutorial(), "npc_chat.xml": npc_lines(texts)}
