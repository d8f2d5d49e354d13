"""The forge: strengthening gear, melting soul stones, working on weapons."""

from elements import GOLD, GREEN, GREY, INK, POPUP, action_button, button, clear, faces, group, hero_box, picture
from elements import popup, reward_parts, rich, row, sign, tab, table, text, toast

WORK, SLOTS, MATERIALS, HEROES, SMITH = 2000000, 3000000, 4000000, 5000000, 11000000
COIN, CRYSTAL = "Kelda/image/mask/icon_coin_30x32.png", "Kelda/image/mask/icon_crystal_29x46.png"
WIDTH = 900


def material(place):
    """How many there are; how many of them go in."""
    return group(
        (place + 1) * 10000,
        88 + place * 174,
        90,
        166,
        176,
        picture(None, 83, 124, "slot", size=(94, 94)),
        picture(8000, 83, 124, scaleX=0.84, scaleY=0.84),
        picture(8001, 83, 124, scaleX=0.84, scaleY=0.84),
        picture(8002, 115, 94, scaleX=0.9, scaleY=0.9),
        picture(8003, 83, 124, "halo", size=(108, 108), visible=False, zorder=-1),
        text(9000, 54, 60, size=19, box=(104, 26), zorder=4),
        text(9001, 134, 60, size=17, box=(60, 26), colour=GREEN, zorder=4),
        action_button(MATERIALS + 7002 + 2 * place, 118, 22, None, (52, 52), *faces("button_plus")),
        action_button(MATERIALS + 7003 + 2 * place, 48, 22, None, (52, 52), *faces("button_minus")),
    )


def materials(y, height):
    rows = row(WIDTH - 20, 184, [material(place) for place in range(5)], panel=None)
    words = text(9000, WIDTH // 2, height // 2, size=24, box=(640, 100), colour=GREY, visible=False)
    return group(40000, WIDTH // 2, y, WIDTH, height, table(500000, WIDTH // 2, height // 2, WIDTH - 20, height, rows), words)


def panel(tag, *children):
    return group(tag, 810, 280, WIDTH, 540, *children, panel="panel")


def chosen(x, y):
    """Who stands at the anvil. The button lies below, so that the hero hides its plus."""
    return [
        action_button(WORK + 7002, x, y, None, (110, 110), *["Kelda/image/ui/slot.png"] * 3),
        picture(None, x, y, "button_plus", scaleX=0.9, scaleY=0.9),
    ]


def gauge(x, y, width):
    return [
        picture(8001, x, y, "bar_back", size=(width, 30)),
        picture(8002, x - width // 2 + 4, y, "bar_green", size=(width - 8, 20), ax=0),
        text(9004, x, y, size=19),
        text(9008, x + 60, y + 20, size=24),
    ]


def gear():
    def worn(slot):
        x = 216 + slot * 80
        parts = [picture(8000, 56, 56), picture(8001, 56, 56), picture(8002, 56, 10, zorder=3), picture(8003, 56, 10, zorder=4)]
        under = action_button(SLOTS + 7002 + slot, 56, 56, None, (110, 110), *["Kelda/image/ui/slot.png"] * 3)
        return group((slot + 1) * 10000, x, 470, 112, 112, under, parts, scaleX=0.68, scaleY=0.68)

    return panel(
        10000,
        chosen(84, 466),
        group(10000, 84, 466, 120, 140, picture(8000, 60, 72), picture(8001, 60, 72), picture(8002, 60, 18), text(9004, 28, 118, size=20), text(9000, 60, -14, size=19), visible=False),
        group(20000, WIDTH // 2, 0, WIDTH, 0, [worn(slot) for slot in range(6)]),
        text(9001, 796, 512, size=20, box=(196, 30), colour=GOLD),
        group(30000, 700, 470, 0, 0, [rich(9000 + line, 0, 12 - line * 22, 196, 24, ax=0) for line in range(9)], scaleX=0.9, scaleY=0.9),
        gauge(396, 380, 420),
        text(9005, 396, 380, size=19),
        picture(8011, 646, 380, scaleX=0.8, scaleY=0.8),
        picture(8003, 36, 316, COIN, visible=False),
        text(9006, 94, 316, size=20, visible=False),
        button(WORK + 7003, 238, 316, "forge_strengthen", size=(180, 56), colour="gold", visible=False),
        picture(8004, 362, 316, CRYSTAL, visible=False, scaleX=0.7, scaleY=0.7),
        text(9007, 418, 316, size=20, visible=False),
        button(WORK + 7004, 562, 316, "forge_finish", size=(180, 56), colour="green", visible=False),
        materials(142, 270),
    )


def melting():
    def fire(number, x, caption, colour):
        costs = [
            picture(None, -100, 44, COIN),
            text(9000, -40, 44, size=21),
            picture(None, 40, 44, CRYSTAL, scaleX=0.7, scaleY=0.7) if number else None,
            text(9001, 86, 44, size=21, visible=bool(number)),
        ]
        return [group((number + 5) * 10000, x, 56, 0, 0, costs), button(WORK + 7008 + number, x, 48, caption, size=(260, 64), colour=colour)]

    return group(
        20000,
        810,
        280,
        WIDTH,
        540,
        group(20000, WIDTH // 2, 500, 0, 0, text(9000, 0, 0, size=21, box=(800, 56))),
        materials(300, 340),
        fire(0, 270, "forge_melt", "gold"),
        fire(1, 640, "forge_melt_great", "green"),
        panel="panel",
        visible=False,
    )


def weapon():
    option = row(300, 30, text(9000, 150, 15, size=18, box=(290, 28), align="left"), panel=None)
    return group(
        30000,
        810,
        280,
        WIDTH,
        540,
        chosen(84, 466),
        group(10000, 84, 466, 120, 140, picture(8000, 60, 72), picture(8001, 60, 72), picture(8002, 60, 18), text(9004, 28, 118, size=20), text(9000, 60, -14, size=19), visible=False),
        group(20000, 240, 466, 120, 140, picture(8000, 60, 72), text(9000, 98, 24, size=24, colour=GOLD, zorder=3), text(9001, 60, -14, size=18, box=(190, 26)), visible=False),
        group(
            30000,
            500,
            450,
            320,
            160,
            text(9000, 160, 146, size=18, box=(310, 26), align="left", colour=GREY),
            text(9001, 160, 122, size=20, box=(310, 28), align="left"),
            text(9002, 160, 88, size=18, box=(310, 44), align="left", colour=GREY),
            table(510000, 160, 30, 300, 66, option),
            visible=False,
        ),
        sign(WORK + 7012, 866, 508, "info"),
        button(WORK + 7010, 772, 444, "forge_powers", size=(190, 56), visible=False),
        gauge(330, 352, 420),
        text(9005, 624, 352, size=19, colour=GREEN),
        materials(164, 298),
        picture(8003, 712, 394, COIN, visible=False),
        text(9006, 770, 394, size=20, visible=False),
        button(WORK + 7011, 790, 346, "forge_weapon", size=(190, 56), colour="gold", visible=False),
        panel="panel",
        visible=False,
    )


def forge():
    tabs = [tab(WORK + 7005 + number, 480 + number * 236, 584, caption, size=(228, 58)) for number, caption in enumerate(("forge_tab_gear", "forge_tab_melt", "forge_tab_weapon"))]
    inside = group(
        10000,
        640,
        320,
        1280,
        640,
        picture(None, 180, 60, "shadow", scaleX=1.8),
        group(8000, 180, 212, 0, 0, scaleX=1.15, scaleY=1.15),
        clear(SMITH + 7002, 180, 212, 260, 360),
        picture(None, 180, 520, "bubble", size=(320, 120)),
        text(9009, 180, 520, size=20, box=(290, 106), colour=INK),
        tabs,
        gear(),
        melting(),
        weapon(),
    )
    return [group(10000, 640, 320, 1280, 640, inside, group(8000, 640, 320, 0, 0, zorder=20)), toast(20000, 640, 330)]


# --- Popups


def heroes(with_weapon):
    def hero(place):
        note = text(9001, 60, -14, size=17, box=(140, 24)) if with_weapon else None
        lock = picture(8004, 60, 72, "lock", visible=False, zorder=4)
        box = hero_box((place + 1) * 10000, 80 + place * 150, 92, 1, HEROES + 7002 + place, note, lock)
        for element in box.iter():
            if element.get("tag") == "TAG_TEXT_5":
                element.set("tag", "TAG_TEXT_1")
        return box

    line = row(770, 186, [hero(place) for place in range(5)], panel=None)
    return popup(860, 600, table(550000, 430, 270, 770, 470, line), toast(100000, 430, 300), title="ui.forge.choose")


def stones():
    def box(rank):
        x = 110 + rank * 150
        return group((rank + 1) * 10000, x, 150, 130, 170, reward_parts(65, 110, count=False), text(9000, 65, 36, size=17, box=(146, 40)), text(9001, 65, 6, size=22, colour=GOLD))

    def page(tag):
        shine = group(100000, 410, 170, 0, 0, group(8000, 0, 0, 0, 0), visible=False, zorder=-1)
        return group(tag, 410, 200, 820, 320, shine, text(9000, 410, 286, size=28, colour=GOLD), [box(rank) for rank in range(5)], visible=False)

    return popup(820, 440, page(10000), page(20000), button(POPUP + 7001, 410, 52, "ok", size=(180, 58), colour="gold"))


def weapon_box(x, y):
    return group(10000, x, y, 200, 180, picture(8000, 100, 110), text(9000, 146, 64, size=26, colour=GOLD, zorder=3), text(9001, 100, 28, size=22, box=(240, 30)))


def chance():
    return popup(
        580,
        420,
        text(9000, 290, 360, size=27, colour=GOLD),
        text(9001, 290, 280, size=22),
        text(9002, 290, 230, size=44, colour=GREEN),
        rich(9003, 290, 152, 500, 50),
        button(POPUP + 7002, 290, 62, "forge_weapon", colour="gold"),
    )


def outcome():
    grown = group(20000, 300, 246, 0, 0, text(None, 0, 20, "ui.forge.grown", size=30, colour=GOLD), visible=False)
    failed = group(30000, 300, 246, 0, 0, text(None, 0, 20, "ui.forge.failed", size=30, colour=GREY), visible=False)
    return popup(
        600,
        540,
        weapon_box(300, 390),
        grown,
        failed,
        text(9000, 300, 222, size=20),
        text(9001, 160, 160, size=21, box=(230, 60), colour=GREY),
        picture(None, 300, 160, "arrow_next", scaleX=0.7, scaleY=0.7),
        text(9002, 440, 160, size=21, box=(230, 60), colour=GREEN),
        button(POPUP + 7001, 300, 60, "ok", colour="gold"),
    )


def rules():
    return popup(700, 460, text(9000, 350, 230, size=22, box=(620, 300), align="left", valign="top"), title="ui.forge.rules")


def powers():
    small = {"size": (124, 46)}
    line = row(
        520,
        72,
        group(
            10000,
            260,
            36,
            520,
            72,
            text(9000, 130, 36, size=19, box=(230, 30), align="left"),
            button(POPUP + 7004, 320, 36, "show", **small),
            button(POPUP + 7002, 448, 36, "forge_remove", colour="red", **small),
        ),
        group(20000, 260, 36, 520, 72, picture(None, 40, 36, CRYSTAL, scaleX=0.7, scaleY=0.7), text(9000, 90, 36, size=22), button(POPUP + 7003, 400, 36, "forge_add", size=(190, 50), colour="gold")),
        group(30000, 260, 36, 520, 72, picture(None, 40, 36, "lock", scaleX=0.5, scaleY=0.5), text(None, 290, 36, "ui.forge.power.locked", size=18, box=(420, 30), align="left", colour=GREY)),
        group(40000, 260, 36, 520, 72, text(None, 150, 36, "ui.forge.power.later", size=18, box=(260, 30), align="left", colour=GREY), button(POPUP + 7005, 400, 36, "forge_add", size=(190, 50))),
    )
    lines = [text(9000 + option, 130, 230 - option * 19, size=16, box=(270, 20), align="left") for option in range(12)]
    return popup(
        960,
        620,
        weapon_box(180, 470),
        group(
            20000,
            180,
            200,
            320,
            340,
            text(9000, 160, 334, size=18, colour=GREY),
            text(9001, 160, 299, size=18, box=(300, 46)),
            text(9002, 160, 260, size=18, colour=GREY),
            group(10000, 160, 125, 270, 250, lines),
        ),
        group(30000, 640, 280, 540, 520, table(560000, 270, 260, 520, 510, line)),
        title="ui.forge.powers",
    )


def ranges(height, *more):
    line = row(500, 40, rich(9000, 250, 20, 480, 32), panel=None)
    inner = group(10000, 290, 250, 500, 260, table(570000, 250, 130, 500, 260, line))
    return popup(580, height, text(9000, 290, height - 46, size=27, box=(450, 40), colour=GOLD), text(9001, 290, height - 96, size=20, box=(500, 50)), inner, *more)


def new_power():
    return popup(
        520,
        320,
        text(9000, 260, 250, size=30, colour=GOLD),
        text(9001, 260, 166, size=30, box=(460, 50)),
        button(POPUP + 7001, 260, 62, "ok", colour="gold"),
    )


def layouts():
    return {
        "ForgeUITest.xml": forge(),
        "ForgeCharacterPopup.xml": heroes(False),
        "ForgeCharacter_WeaponPopup.xml": heroes(True),
        "ForgeSoulStoneDivideResultPopup.xml": stones(),
        "ForgeWeaponUpgradeOkCancelPopup.xml": chance(),
        "ForgeWeaponUpgradeResultPopup.xml": outcome(),
        "ForgeWeaponUpgradeRulePopup.xml": rules(),
        "ForgeWeaponOptionPopup.xml": powers(),
        "ForgeWeaponOptionUpgradeOkCancelPopup.xml": ranges(540, button(POPUP + 7002, 290, 60, "forge_add", colour="gold")),
        "ForgeWeaponOptionUpgradeInfoPopup.xml": ranges(540),
        "ForgeWeaponOptionUpgradeResultPopup.xml": new_power(),
    }
