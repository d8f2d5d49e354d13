"""The summoning circle: one panel for each way to summon, and its popups."""

from elements import CREAM, GOLD, GREY, INK, NOTHING, POPUP, action_button, button, clear, faces, group, picture, popup
from elements import text, toast

from .bag import skip_buttons

WIDTH, HEIGHT = 308, 286
ICONS = "Kelda/image/mask/"
COIN, CRYSTAL = f"{ICONS}icon_coin_30x32.png", f"{ICONS}icon_crystal_29x46.png"
STONE, WAR = f"{ICONS}icon_summon_stone.png", f"{ICONS}icon_guildwar_point.png"
BANNER = 11000000


def way(tag, x, y, title, sign_, *more, buttons, icons, small=None):
    """Up to two buttons; what each costs stands on it."""
    places = (82, 226) if len(buttons) == 2 else (154,)
    parts = []
    for place, own, icon, price, times in zip(places, buttons, icons, (9001, 9002), ("ui.summon.one", "ui.summon.ten")):
        face, ink = ("button_blue", CREAM) if place == 82 else ("button_gold", INK)
        parts += [
            action_button(own, place, 56, None, (140, 88), *faces(face)),
            text(None, place, 76, times, size=20, colour=ink, zorder=2),
            picture(None, place - 48, 44, icon, scaleX=0.62, scaleY=0.62, zorder=2),
            text(price, place + 14, 44, size=small or 18, box=(106, 26), colour=ink, zorder=2),
        ]
    return group(
        tag,
        x,
        y,
        WIDTH,
        HEIGHT,
        picture(8008, WIDTH // 2, HEIGHT // 2, "halo", size=(WIDTH - 4, HEIGHT - 4), visible=False, zorder=3),
        text(None, WIDTH // 2, 254, title, size=24, box=(290, 34), colour=GOLD),
        picture(None, WIDTH // 2, 182, f"Kelda/image/summons/{sign_}.png"),
        parts,
        more,
        panel="panel",
    )


def status():
    """When the next free one comes."""
    return text(9000, WIDTH // 2, 116, size=18, box=(296, 26))


def for_vips(x, y):
    items = [
        group(20000 + place * 10000, 150 + place * 52, 196, 120, 120, small_parts(), scaleX=0.42, scaleY=0.42)
        for place in range(3)
    ]
    grades = [
        picture(8000 + grade, 0, 0, f"Kelda/image/lua/icon_character_star{grade}.png", visible=False)
        for grade in range(1, 6)
    ]
    hero = group(10000, 66, 182, 120, 120, small_parts(), text(9000, 60, 0, visible=False), scaleX=0.9, scaleY=0.9)
    return group(
        40000,
        x,
        y,
        WIDTH,
        HEIGHT,
        text(9000, WIDTH // 2, 256, size=22, box=(290, 32), colour=GOLD),
        text(9001, 205, 232, size=16, box=(180, 24), colour=GREY),
        hero,
        items,
        group(50000, 204, 146, 0, 0, grades),
        action_button(6007002, WIDTH // 2, 56, None, (200, 88), *faces("button_gold")),
        text(None, WIDTH // 2, 76, "ui.summon.vip", size=20, colour=INK, zorder=2),
        picture(None, WIDTH // 2 - 38, 44, CRYSTAL, scaleX=0.62, scaleY=0.62, zorder=2),
        text(9002, WIDTH // 2 + 18, 44, size=18, colour=INK, zorder=2),
        panel="panel",
    )


def small_parts():
    return [
        picture(None, 60, 60, "slot", size=(116, 116)),
        picture(8000, 60, 60),
        picture(8001, 60, 60),
        picture(8002, 60, 10),
    ]


def circle(is_global):
    first, second = 468, 156
    left, middle, right = 470, 788, 1106
    def ask(own):  # a press explains
        return button(own, 280, 252, size=(72, 72), icon="icon_help", scaleX=0.6, scaleY=0.6) if is_global else None

    gold = way(
        20000,
        left,
        first,
        "ui.summon.gold",
        "gold",
        status(),
        ask(10007002),
        buttons=(2007002, 3007002),
        icons=(COIN, COIN),
    )
    crystals = way(
        30000,
        middle,
        first,
        "ui.summon.crystal",
        "crystals",
        status(),
        ask(10007003),
        buttons=(4007002, 5007002),
        icons=(CRYSTAL, CRYSTAL if is_global else STONE),
        small=None if is_global else 14,  # how much is owned
    )
    owned = [picture(None, 112, 116, STONE, scaleX=0.5, scaleY=0.5), text(9004, 156, 116, size=18)]
    stones = way(
        50000,
        right,
        first,
        "ui.summon.stone",
        "stones",
        owned,
        ask(10007004),
        buttons=(7007002, 7007003),
        icons=(STONE, STONE),
    )
    souls = way(
        80000, 629, second, "ui.summon.soul", "souls", buttons=(12007002, 12007003), icons=(CRYSTAL, CRYSTAL)
    )
    things = way(
        90000, 947, second, "ui.summon.item", "things", buttons=(13007002, 13007003), icons=(CRYSTAL, CRYSTAL)
    )
    war = [
        way(60000, 629, 320, "ui.summon.war.hero", "crystals", buttons=(8007002, 8007003), icons=(WAR, WAR)),
        way(70000, 947, 320, "ui.summon.war.item", "things", buttons=(9007002, 9007003), icons=(WAR, WAR)),
    ]
    panels = [gold, crystals, for_vips(right, first), stones, souls, things, war]
    shown = group(10000, 640, 360, 1280, 720, panels, keeper(), events(), help_(is_global))
    return [
        group(10000, 640, 360, 1280, 720, shown),
        group(8010, 158, 290, 0, 0),
        toast(100000, 640, 360),
        skip_buttons(),
    ]


def keeper():
    return [
        picture(None, 158, 548, "bubble", size=(288, 130)),
        text(9000, 158, 552, size=19, box=(262, 112), colour=(60, 50, 30)),
        clear(BANNER + 7003, 158, 290, 260, 330),
        picture(8013, 158, 62, "Kelda/image/summons/banner.png"),
        picture(8014, 158, 62, visible=False),
        clear(BANNER + 7011, 158, 62, 300, 90),
    ]


def events():
    """What is going on stands in the bubble while the mark is held."""
    words = [picture(8000, 200, 50, "bubble", size=(400, 100)), text(9000, 200, 50, size=20, box=(370, 0), colour=GOLD)]
    return [
        button(2007011, 280, 465, size=(60, 60), icon="icon_events", visible=False, zorder=4),
        group(100000, 420, 400, 400, 100, words, visible=False, zorder=20),
    ]


def help_(is_global):
    if not is_global:
        return None
    return [
        group(
            110000 + place * 10000,
            470 + place * 318,
            400,
            300,
            100,
            text(9000, 150, 50, size=19, box=(270, 84), colour=(60, 50, 30)),
            panel="bubble",
            visible=False,
            zorder=20,
        )
        for place in range(3)
    ]


def result():
    """Once more, or enough."""
    icons = [
        picture(8001 + place, 752, 44, icon, scaleX=0.8, scaleY=0.8, visible=False, zorder=2)
        for place, icon in enumerate((COIN, CRYSTAL, STONE, WAR))
    ]
    out = popup(
        1280,
        720,
        button(POPUP + 7003, 490, 56, "close", size=(240, 84)),
        button(POPUP + 7002, 790, 56, size=(280, 92), colour="gold"),
        text(None, 790, 78, "ui.summon.again", size=24, colour=INK, zorder=2),
        icons,
        text(9000, 812, 44, size=24, colour=INK, zorder=2),
        close=False,
        panel=NOTHING,
        action=None,
    )
    out.set("bgOpacity", "0")
    return out


def currencies():
    """Crystals or summon stones, one or ten."""

    def offer(tag, own, x, icon, times):
        shape, ink = ("button_gold", INK) if times == "ui.summon.ten" else ("button_blue", CREAM)
        face = action_button(POPUP + own, x, 110, None, (230, 96), *faces(shape))
        price = [
            text(None, 115, 66, times, size=22, colour=ink),
            picture(None, 72, 30, icon, scaleX=0.7, scaleY=0.7),
            text(9000, 128, 30, size=22, colour=ink),
        ]
        return face, group(tag, x, 110, 230, 96, price, zorder=3)

    offers = [
        offer(10000, 7002, 190, CRYSTAL, "ui.summon.one"),
        offer(20000, 7003, 450, CRYSTAL, "ui.summon.ten"),
        offer(30000, 7004, 190, STONE, "ui.summon.one"),
        offer(40000, 7005, 450, STONE, "ui.summon.ten"),
    ]
    return popup(
        640,
        470,
        picture(8000, 320, 330, "Kelda/image/summons/crystals.png"),
        picture(8001, 320, 330, "Kelda/image/summons/stones.png"),
        picture(8002, 410, 248, CRYSTAL, scaleX=0.7, scaleY=0.7),
        picture(8003, 410, 248, STONE, scaleX=0.7, scaleY=0.7),
        text(9000, 230, 248, size=22, colour=GREY),
        text(9001, 340, 248, size=24),
        text(9004, 320, 210, size=18, box=(600, 26), colour=GREY),
        text(9005, 320, 184, size=18, box=(600, 26), colour=GREY),
        [face for face, _ in offers],
        group(10000, 320, 235, 640, 470, [price for _, price in offers], zorder=3),
        title="ui.summon.choice",
    )


def layouts():
    return {
        "GachaUITest.xml": circle(False),
        "GachaUITest_eu.xml": circle(True),
        "PopupGacha.xml": result(),
        "PopupGacha_crystal_summon.xml": currencies(),
    }
