"""Signs for points, contents and places that stand by themselves, without ground or frame."""

from .svg import CREAM, GOLD, Drawing, icon, label

# Points: sign, then every picture that shows it: name, width, height
POINTS = {
    "⚡": (("mask/ui_attend_wing", 64, 64), ("icon_reward_energy", 96, 96)),
    "💎": (("mask/ui_attend_crystal", 64, 64), ("icon_reward_crystal", 96, 96), ("mask/icon_crystal_29x46", 46, 46)),
    "🪙": (("mask/ui_attend_coin", 64, 64), ("icon_reward_gold", 96, 96), ("mask/icon_coin_30x32", 32, 32)),
    "🍖": (("mask/icon_meat_58x42", 58, 42), ("icon_reward_meat", 96, 96)),
    "🏅": (("mask/tower_medal_52x53", 52, 53), ("icon_reward_tower_medal", 96, 96)),
    "🎖️": (("mask/pvp_medal_52x53", 52, 53), ("icon_reward_pvp_medal", 96, 96)),
    "🏆": (("mask/pvp3_point_52x53", 52, 53), ("icon_reward_pvp3_point", 96, 96)),
    "🏵️": (("mask/guild_shop_medal_52x53", 52, 53), ("icon_reward_guildplayer_medal", 96, 96)),
    "🎗️": (("mask/collection_medal_icon", 52, 53), ("icon_reward_collection_medal", 96, 96)),
    "🔮": (("mask/icon_s_stone", 52, 53), ("mask/icon_summon_stone", 52, 53), ("icon_reward_summonstone", 96, 96)),
    "🔱": (("mask/icon_guildwar_point", 52, 53), ("icon_reawrd_guildwar_medal", 96, 96)),
}

# What a daily quest, an event or a newly opened place is about.
CONTENTS = {
    "icon_dailyquest_1": "🗺️",
    "icon_dailyquest_2": "🦸",
    "icon_dailyquest_3": "🔨",
    "icon_dailyquest_4": "📚",
    "icon_dailyquest_5": "🗼",
    "icon_dailyquest_6": "🪙",
    "icon_dailyquest_7": "🔮",
    "icon_dailyquest_8": "🏟️",
    "icon_dailyquest_9": "👺",
    "icon_dailyquest_10": "🎯",
    "icon_dailyquest_11": "🤝",
    "icon_dailyquest_12": "🏰",
    "icon_dailyquest_13": "🌳",
    "icon_dailyquest_14": "🍱",
    "icon_dailyquest_15": "🍲",
    "icon_dailyquest_16": "🍢",
    "icon_dailyquest_17": "🎫",
    "icon_dailyquest_18": "👑",
    "icon_dailyquest_19": "⚖️",
    "icon_dailyquest_20": "🍳",
    "icon_dailyquest_21": "⚡",
    "icon_contents_shop": "🏪",
    "icon_contents_shop_secret1": "🛒",
    "icon_contents_shop_secret2": "🎈",
    "icon_contents_event": "🎉",
    "icon_contents_event_battle": "🎪",
    "icon_contents_dark_ruins": "🏚️",
    "icon_contents_special_league": "🏆",
    "icon_contents_weaponupgrade": "⚒️",
    "icon_contents_guildwar": "🚩",
    "icon_restaurant": "🍽️",
    **{f"icon_contents_guildraid_{spot}": sign for spot, sign in enumerate("🐢 🦋 🔔 🪖 ❄️ 🐂 🚪 ☀️".split(), 1)},
}

# Signs for menus, Kelda/image/ui/icon_.
MENU = {
    "adventure": "🗺️",
    "shop": "🏪",
    "wagon": "🛒",
    "boat": "⛵",
    "forge": "⚒️",
    "tower": "🗼",
    "guild": "🏰",
    "forest": "🌳",
    "arena": "🏟️",
    "ruins": "🏛️",
    "proving": "⚖️",
    "restaurant": "🏡",
    "summon": "🔮",
    "heroes": "🏠",
    "bag": "🎒",
    "mail": "📬",
    "quests": "📜",
    "missions": "🏆",
    "friends": "👥",
    "settings": "⚙️",
    "chat": "💬",
    "ranking": "📊",
    "events": "🎉",
    "attendance": "📅",
    "gift": "🎁",
    "welcome": "🎀",
    "growth": "🌱",
    "crystals": "💎",
    "help": "❓",
    "laboratory": "🧪",
    "treasury": "💰",
    "swords": "⚔️",
    "magic": "🪄",
    "roses": "🌹",
}

SHOPKEEPERS = {
    "npc_normal_shop": "👩‍💼",
    "npc_wagon_shop": "🤠",
    "npc_plane_shop": "👨‍✈️",
    "npc_pvp_shop": "🤼",
    "npc_guild_shop": "🧑‍🌾",
    "npc_tower_shop": "🧓",
}


def lock():
    return Drawing(64, 72).emoji(32, 36, 60, "🔒")


def map_spot(kind):
    colours = {0: ("#ffe08a", "#d98c1d"), 1: ("#c5cce0", "#6c7692"), 2: ("#ff9a86", "#b3332f")}[kind]
    return (
        Drawing(56, 56)
        .circle(28, 30, 24, "#000000", opacity=0.35)
        .circle(28, 27, 23, colours, CREAM, 3)
        .circle(28, 27, 9, GOLD if kind != 1 else "#4b556e")
    )


def pictures():
    out = {}
    for sign, uses in POINTS.items():
        for name, width, height in uses:
            out[name] = icon(sign, width, height)
    out |= {"mask/" + name: icon(sign, 80) for name, sign in CONTENTS.items()}
    out |= {"ui/icon_" + name: icon(sign, 64) for name, sign in MENU.items()}
    out |= {"mask/" + name: icon(sign, 360) for name, sign in SHOPKEEPERS.items()}
    out |= {f"icon_buy_crystal_{group}": crystal_heap(group) for group in range(0, 9)}
    out |= {f"mask/btn_spot_normal_{kind}": map_spot(kind) for kind in range(3)}
    out |= {
        "mask/iconcontents_lock": lock(),
        "mask/guildwar_door": icon("🚪", 96),
        "mask/guildwar_door_offense": icon("💥", 96),
        "mask/ui_attend_out_red": Drawing(96, 96).circle(48, 48, 44, ("#e0604f", "#7a1f24"), GOLD, 4),
    }
    for value, colour in ((5, "#9bef7a"), (6, "#74bdf7"), (7, "#ffd768")):
        for side in ("", "_o"):
            out[f"mask/txt_plus_{value}{side}"] = label(f"+{value}", 40, colour if not side else ("#ffb08a", "#ff5a3c"))
    return {f"Kelda/image/{name}.png": drawing for name, drawing in out.items()}


def crystal_heap(group):
    drawing = Drawing(180, 140)
    for stone in range(min(9, group + 1)):
        x, y = 90 + (stone % 3 - 1) * 42 + (8 if stone // 3 % 2 else 0), 104 - stone // 3 * 32
        drawing.emoji(x, y, 58, "💎", turn=(stone * 37) % 30 - 15)
    return drawing
