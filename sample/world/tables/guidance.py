"""What guides the player: the tutorial script, the lines of the shopkeepers, event names, tips and error texts."""

from . import lists, tutorial
from .xml import document, element

SPEAKERS = (
    "SHOP_NORMAL SHOP_PVP SHOP_TOWER SHOP_WAGON SHOP_PLANE SHOP_GUILD DAILY_QUEST MISSION GACHA SPECIAL_DUNGEON FORGE GUILD_CAMP "
    "GUILD_CHURCH GUILD_REINFORCEMENT RESTAURANT_CHEF RESTAURANT_EXCHANGE"
).split()

LINKS = ("Facebook", "Naver", "Google", "Twitter")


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
    """Why an account could not move to a service: the new account has an owner, or the old one was not accepted."""
    for new in LINKS:
        for old in LINKS:
            is_guest = old == new
            key = "PopupText.Error." + new + ("" if is_guest else old) + "Migration"
            texts.interface[key + "_To"] = (
                f"This {new} account belongs to another player.",
                f"다른 플레이어가 쓰는 {new} 계정입니다.",
            )
            texts.interface[key + "_From"] = (
                f"Your {'guest' if is_guest else old} account could not be confirmed.",
                f"{'게스트' if is_guest else old} 계정을 확인할 수 없습니다.",
            )


def tips(texts):
    for number, tip in enumerate(lists.read("tips.txt", "en", "ko"), 1):
        texts.say(f"patch_tip_script.{number}", tip.en, tip.ko)
    for number, line in enumerate(lists.read("guide.txt", "en", "ko"), 1):
        texts.say(f"patch_npc_script.{number}", line.en, line.ko)


def files(texts):
    events(texts)
    account_links(texts)
    tips(texts)
    return {"tutorial_info.xml": tutorial.script(), "npc_chat.xml": npc_lines(texts)}
