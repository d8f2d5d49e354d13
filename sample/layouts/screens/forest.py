"""The mysterious forest: a page for each gathering team, one for somebody to rob, and one to begin."""

from elements import GOLD, GREEN, GREY, INK, POPUP, RED, button, clear, element, group, hero_box, picture, plate, player_parts, popup, row
from elements import scroll, sign, table, text

START, GATHER, ROB, COMMON = 2000000, 3000000, 4000000, 5000000
MASKS = "Kelda/image/mask/"
COIN, CRYSTAL, MEAT = MASKS + "ui_attend_coin.png", MASKS + "ui_attend_crystal.png", MASKS + "icon_meat_58x42.png"
NECTAR = "Kelda/image/face/item_1203.jpg"
GOLDEN, GROWING = MASKS + "mysteriousgoldtree{}.png", MASKS + "mysteriousgrowtree{}.png"
HOURS = (1, 3, 10)
KINDS = ((40000, COIN, 0.8), (50000, NECTAR, 0.5))  # a group for gold and one for nectar
LEFT, RIGHT = 390, 880


def card(number, x, press, art, caption, colour):
    """A way to begin, pressed as a whole or by its button."""
    return [
        plate(START + press, x, 318, (300, 420)),
        art,
        text(None, x, 208, f"ui.mysteryforest.start.{number}", size=20, box=(270, 60), zorder=2),
        button(START + press + 3, x, 142, caption, size=(230, 66), colour=colour, zorder=2),
    ]


def start():
    fee = group(30000, 960, 254, 200, 30, picture(None, 60, 15, COIN, scaleX=0.4, scaleY=0.4), text(9000, 120, 15, size=20, colour=GOLD), zorder=3)
    return group(
        10000,
        640,
        360,
        1280,
        720,
        card(1, 320, 7002, picture(None, 320, 378, GOLDEN.format(2), scaleX=0.8, scaleY=0.8, zorder=2), "forest_gather", "gold"),
        card(2, 640, 7003, picture(None, 640, 378, GROWING.format(2), scaleX=0.8, scaleY=0.8, zorder=2), "forest_gather", "green"),
        card(3, 960, 7004, picture(None, 960, 388, "Kelda/image/animation/reading_glass.png", zorder=2), "forest_search", "blue"),
        fee,
        visible=False,
    )


def amount(tag, icon, scale, lines):
    """Grows while one looks at it."""
    return group(
        tag,
        RIGHT,
        390,
        440,
        220,
        picture(None, 70, 165, icon, scaleX=scale, scaleY=scale),
        text(9000, 250, 165, size=44, box=(280, 60), colour=GOLD),
        [text(9001 + n, 220, 100 - 46 * n, size=24, box=(420, 36)) for n in range(lines)],
        panel="panel",
        visible=False,
    )


def stage(tag, button_tag=None):
    """Where an effect shows what was won."""
    under = button(button_tag, RIGHT, 96, "forest_take", size=(280, 76), colour="gold", zorder=4) if button_tag else None
    return group(tag, 640, 360, 1280, 720, group(8000, RIGHT, 290, 0, 0), under, visible=False)


def gathering():
    return group(
        20000,
        640,
        360,
        1280,
        720,
        picture(8000, LEFT, 330),
        [amount(tag, icon, scale, 2) for tag, icon, scale in KINDS],
        button(GATHER + 7002, RIGHT, 216, "forest_team", size=(280, 76)),
        stage(60000, GATHER + 7005),
        stage(70000, GATHER + 7006),
        visible=False,
    )


def robbing():
    return group(
        30000,
        640,
        360,
        1280,
        720,
        picture(8000, LEFT, 330),
        [amount(tag, icon, scale, 1) for tag, icon, scale in KINDS],
        group(
            20000,
            640,
            360,
            1280,
            720,
            group(10000, RIGHT, 216, 300, 80, button(ROB + 7002, 150, 40, "forest_attack", size=(280, 76), colour="red")),
            stage(20000, ROB + 7005),
            stage(30000),
        ),
        button(ROB + 7008, LEFT, 96, "forest_search", size=(260, 66), zorder=2),
        picture(None, LEFT + 160, 96, COIN, scaleX=0.4, scaleY=0.4, zorder=2),
        text(9000, LEFT + 220, 96, size=20, box=(90, 30), align="left", colour=GOLD, zorder=2),
        visible=False,
    )


def indicators():
    """What the pages are; the one that is open shines."""
    signs = ("Kelda/image/ui/icon_forest.png", COIN, NECTAR, "Kelda/image/ui/icon_arena.png", "Kelda/image/ui/icon_arena.png")
    out = []
    for place in range(6):
        marks = [picture(8000 + n, 24, 24, name, scaleX=0.42, scaleY=0.42, visible=False) for n, name in enumerate(signs)]
        marks += [picture(8005 + n, 24, 24, "halo", size=(50, 50), visible=False) for n in range(5)]
        out.append(group((place + 1) * 10000, 24 + 56 * place, 24, 48, 48, marks, visible=False))
    return group(60000, 640, 36, 340, 48, out)


def screen():
    pages = element("PAGEVIEW", tag=500000, x=0, y=0, w=1280, h=620)
    lines = [text(9000 + n, 190, 178 - 34 * n, size=20, colour=INK) for n in range(5)]
    bubble = group(90000, 310, 190, 420, 120, picture(8000, 210, 60, "bubble", size=(420, 120)), text(9000, 210, 60, size=20, colour=INK, box=(380, 0)), visible=False, zorder=30)
    searching = group(
        50000,
        640,
        360,
        1280,
        720,
        clear(COMMON + 7010, 640, 360, 1280, 720, name="blackpoint.png", opacity=200),
        group(10000, 640, 380, 0, 0),
        text(None, 640, 548, "ui.mysteryforest.searching", size=28),
        visible=False,
        zorder=20,
    )
    return [
        picture(None, 640, 360, "Kelda/image/challenge/glade.jpg", zorder=-3),
        pages,
        group(
            10000,
            640,
            360,
            1280,
            720,
            start(),
            gathering(),
            robbing(),
            picture(None, 470, 596, "panel_dark", size=(400, 56)),
            group(8000, 470, 596, 0, 0),
        ),
        group(
            20000,
            640,
            360,
            1280,
            720,
            indicators(),
            sign(COMMON + 7002, 60, 330, "left"),
            sign(COMMON + 7003, 1220, 330, "right"),
            button(COMMON + 7004, 110, 46, "forest_records", size=(170, 60)),
            picture(8000, 190, 72, "red_dot", visible=False, zorder=3),
            sign(COMMON + 7005, 1220, 46, "info"),
            zorder=2,
        ),
        group(
            30000,
            130,
            596,
            200,
            56,
            picture(None, 100, 28, "slot", size=(196, 50)),
            picture(None, 40, 28, MEAT, scaleX=0.9, scaleY=0.9),
            text(9000, 108, 28, size=26),
            text(9001, 152, 28, size=22, colour=GREY),
            zorder=3,
        ),
        group(40000, 230, 460, 380, 200, lines, panel="bubble", visible=False, zorder=10),
        button(START + 7011, 60, 130, size=(64, 64), icon="icon_gift", visible=False, zorder=4),
        bubble,
        searching,
    ]


def trees():
    """How long the team stays."""
    sorts = []
    for tag, art, first in ((10000, GOLDEN, 7002), (20000, GROWING, 7005)):
        choices = []
        for size, hours in enumerate(HOURS, 1):
            x = 170 + 300 * (size - 1)
            choices += [
                plate(POPUP + first + size - 1, x, 190, (280, 360)),
                picture(None, x, 210, art.format(size), scaleX=0.62, scaleY=0.62, zorder=2),
                text(None, x, 50, f"ui.mysteryforest.hours.{hours}", size=24, colour=GOLD, zorder=2),
            ]
        sorts.append(group(tag, 490, 220, 940, 380, choices, visible=False))
    return popup(980, 500, sorts, title="ui.mysteryforest.tree")


def team(extra=lambda: []):
    """Five heroes in a row."""
    boxes = [hero_box((place + 1) * 10000, 80 + 140 * place, 84, 1, None, extra()) for place in range(5)]
    return boxes


def hidden():
    """A hero whom the scouts didn't see."""
    return [group(8003, 60, 72, 116, 116, picture(None, 58, 58, "slot", size=(112, 112)), text(None, 58, 58, "?", size=54, colour=GOLD), visible=False, zorder=5)]


def yields(y, tags=(20000, 30000)):
    return [
        group(tag, 560, y, 320, 44, picture(None, 26, 22, icon, scaleX=scale * 0.6, scaleY=scale * 0.6), text(9000, 180, 22, size=22, box=(250, 30), align="left", colour=GREEN), visible=False)
        for tag, (_, icon, scale) in zip(tags, KINDS)
    ]


def own_deck():
    return popup(
        800,
        500,
        picture(8000, 100, 400, scaleX=0.8, scaleY=0.8),
        picture(8001, 100, 400, scaleX=0.8, scaleY=0.8),
        text(9001, 100, 356, size=20),
        text(9000, 330, 420, size=26, box=(320, 36), align="left", colour=GOLD),
        text(9002, 330, 384, size=20, box=(320, 30), align="left", colour=GREY),
        yields(378),
        group(10000, 400, 230, 740, 170, team(), panel="panel_dark"),
        text(None, 100, 112, "ui.mysteryforest.power", size=22, box=(150, 30)),
        text(9003, 230, 112, size=26, box=(120, 36), align="left", colour=GOLD),
        button(POPUP + 7002, 400, 62, "change", size=(240, 70), colour="gold"),
    )


def enemy_deck():
    price = picture(None, 60, 22, MEAT, scaleX=0.7, scaleY=0.7)
    stamina = group(10000, 640, 62, 130, 44, price, text(9001, 105, 22, "2", size=24, visible=False), text(9000, 105, 22, "2", size=24, colour=RED, visible=False))
    return popup(
        800,
        500,
        picture(8000, 100, 400, scaleX=0.8, scaleY=0.8),
        picture(8001, 100, 400, scaleX=0.8, scaleY=0.8),
        text(9001, 100, 356, size=20),
        text(9000, 330, 420, size=26, box=(320, 36), align="left", colour=GOLD),
        text(9002, 330, 384, size=20, box=(320, 30), align="left", colour=GREY),
        group(40000, 400, 250, 800, 500, yields(378)),
        group(30000, 400, 230, 740, 170, team(hidden), panel="panel_dark"),
        group(20000, 400, 250, 800, 500, stamina),
        button(POPUP + 7002, 400, 62, "forest_attack", size=(260, 74), colour="red"),
    )


def records():
    record = row(
        920,
        110,
        picture(8000, 58, 55, "Kelda/ko/image/mask/txt_defense.png", scaleX=0.8, scaleY=0.8),
        picture(8001, 58, 55, "Kelda/ko/image/mask/txt_forest_robbed.png", scaleX=0.8, scaleY=0.8),
        text(9000, 250, 78, size=24, box=(270, 32), align="left", colour=GOLD),
        text(9001, 480, 78, size=20, box=(180, 30), align="left", colour=GREY),
        text(9002, 335, 34, size=20, box=(440, 44), align="left"),
        picture(8002, 590, 36, COIN, scaleX=0.5, scaleY=0.5),
        picture(8003, 590, 36, NECTAR, scaleX=0.35, scaleY=0.35),
        text(9003, 590, 78, size=20, colour=RED),
        button(POPUP + 7003, 700, 55, "details", size=(110, 56)),
        button(POPUP + 7002, 840, 55, "take", size=(130, 56), colour="gold"),
    )
    return popup(
        980,
        610,
        table(550000, 490, 305, 920, 450, record),
        text(9000, 490, 305, "ui.mysteryforest.record.none", size=24, box=(700, 80), colour=GREY, visible=False),
        button(POPUP + 7004, 490, 46, "forest_take_all", size=(220, 60), colour="gold", visible=False),
        group(20000, 490, 305, 620, 80, text(9000, 310, 40, box=(580, 70), size=22), panel="notice", visible=False, zorder=50),
        title="ui.mysteryforest.records",
    )


def fighter():
    """What the attack has left of a hero."""
    bars = [
        group(tag, 10, y, 100, 8, picture(None, 50, 4, colour, scaleX=0.333, scaleY=0.35), ax=0, zorder=3)
        for tag, y, colour in ((8005, -2, "bar_green"), (8007, -14, "bar_blue"))
    ]
    fallen = group(8003, 60, 74, 116, 116, picture(None, 58, 58, "panel_dark", size=(112, 112), opacity=170), text(None, 58, 58, "ui.team.fallen", size=20, colour=RED), visible=False, zorder=5)
    return [bars, fallen]


def record_deck():
    sides = [
        group(
            tag,
            470,
            y,
            880,
            230,
            group(None, 0, 0, 0, 0),
            player_parts(70, 130, 0)[:3],
            text(9001, 70, 190, size=20, box=(140, 28), colour=GOLD),
            picture(8003, 70, 40, "Kelda/ko/image/mask/txt_guildwar_win.png", scaleX=0.5, scaleY=0.5),
            picture(8004, 70, 40, "Kelda/ko/image/mask/txt_guildwar_lose.png", scaleX=0.5, scaleY=0.5),
            group(10000, 510, 120, 720, 200, team(fighter)),
            panel="panel_dark",
        )
        for tag, y in ((10000, 400), (20000, 150))
    ]
    return popup(940, 600, sides, title="ui.mysteryforest.record.deck")


def rules():
    lines = [text(9000, 345, 0, size=26, box=(670, 0), align="left", colour=GOLD)]
    lines += [text(9001 + n, 345, 0, size=22, box=(670, 0), align="left") for n in range(12)]
    return popup(800, 580, scroll(20000, 400, 250, 710, 440, 440, group(10000, 355, 220, 690, 440, lines)), title="ui.menu.forest")


def layouts():
    return {
        "MysteriousForestUI.xml": screen(),
        "MysteriousForestSelectTreePopup.xml": trees(),
        "MysteriousForestGatherDeckInfoPopup.xml": own_deck(),
        "MysteriousForestRobDeckInfoPopup.xml": enemy_deck(),
        "MysteriousForestDefenseRecordPopup.xml": records(),
        "MysteriousForestDefenseRecordDeckInfoPopup.xml": record_deck(),
        "MysteriousForestExplanationPopup.xml": rules(),
    }
