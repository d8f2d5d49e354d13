"""The tutorial script and the lines of the shopkeepers; both are read beside the tables."""

from . import lists
from .maps import story_id
from .xml import document, element

SPEAKERS = ("SHOP_NORMAL SHOP_PVP SHOP_TOWER SHOP_WAGON SHOP_PLANE SHOP_GUILD DAILY_QUEST MISSION GACHA SPECIAL_DUNGEON FORGE GUILD_CAMP "
            "GUILD_CHURCH GUILD_REINFORCEMENT RESTAURANT_CHEF RESTAURANT_EXCHANGE").split()

# Groups that point out a new place when the player reaches its level; the levels come from the level table at start.
NEW_PLACES = ("POINT_PVP POINT_PVE_HERO POINT_SPECIAL_DUNGEON1 POINT_SPECIAL_DUNGEON2 POINT_FORGE POINT_TOWER POINT_GUILD POINT_FOREST").split()
STORE_OPENS_AFTER = story_id(1, 4)


def tutorial(texts):
    jumps = [element("jump", {"continue": "USER_RANK", "group_type": group, "target_tag": 1, "place": "MAIN"}) for group in NEW_PLACES]
    jumps.append(element("jump", {"continue": "MAP_CLEAR", "group_type": "POINT_STORE", "target_tag": STORE_OPENS_AFTER, "place": "MAIN"}))
    hub = element("step", {"place": "ANY", "act": "PAUSE"}, jumps)
    groups = [element("group", {"type": "CONDITION_TRIGGER"}, [hub])]
    for group in (*NEW_PLACES, "POINT_STORE"):
        steps = [{"place": "MAIN", "act": "SHOW", "target": "MSG_BOX", "groupStart": 1, "continue": "TOUCH_NEXT",
                  "msg": f"ui.tutorial.{group.lower()}"}, {"place": "MAIN", "act": "HIDE", "hide_all": "true"}]
        groups.append(element("group", {"type": group}, [element("step", step) for step in steps]))
    return document("root", groups)


def npc_lines(texts):
    """lists/npc.txt: who speaks, when, what; the voice file has the name of the line."""
    spoken = {}
    for line in lists.read("npc.txt", "speaker", "moment", "en", "ko"):
        key = f"npc.{line.speaker.lower()}.{line.moment.lower()}"
        texts.interface[key] = (line.en, line.ko)
        spoken.setdefault(line.speaker, []).append(element("chat", {"type": line.moment, "msg": key}))
    return document("root", [element("npc", {"kind": speaker}, spoken[speaker]) for speaker in SPEAKERS if speaker in spoken])


def files(texts):
    return {"tutorial_info.xml": tutorial(texts), "npc_chat.xml": npc_lines(texts)}
