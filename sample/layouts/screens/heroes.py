"""The hero list and the info popup of a hero."""

from elements import (
    GOLD,
    button,
    action_button,
    element,
    file_of,
    group,
    picture,
    plate,
    popup,
    rich,
    row,
    sign,
    tab,
    table,
    text,
    toast,
    toned,
)

from . import hero_growth

TABS, CARDS, SKILLS, INFO, GEAR, STEPS = (number * 1000000 for number in range(2, 8))
CARD, CARD_HEIGHT = 528, 152


def gear_in_card(slot):
    """What can be put on has a plus; a grey one waits for the hero's level."""
    parts = [
        picture(None, 56, 56, "slot", size=(112, 112)),
        toned(8000, 56, 56),
        picture(8001, 56, 56),
        picture(8002, 56, 56, "button_plus_disabled", visible=False, scaleX=1.3, scaleY=1.3),
        picture(8003, 56, 56, "button_plus", visible=False, scaleX=1.3, scaleY=1.3),
    ]
    return group((slot + 1) * 10000, 172 + slot * 52, 70, 112, 112, parts, scaleX=0.42, scaleY=0.42, visible=False)


def card(column):
    middle, centre = CARD // 2, CARD_HEIGHT // 2
    stones = [
        picture(None, 308, 24, "bar_back", size=(324, 26)),
        picture(8006, 149, 24, "bar_purple", size=(318, 18), ax=0),
        text(9002, 308, 24, size=18),
        text(9003, 308, 24, size=18),
    ]
    return group(
        (column + 1) * 10000,
        middle + column * (CARD + 4),
        centre,
        CARD,
        CARD_HEIGHT,
        plate(CARDS + 7002 + column, middle, centre, (CARD, CARD_HEIGHT - 4)),
        toned(8000, 72, 82),
        picture(8001, 72, 82),
        picture(8013, 112, 124, zorder=3),
        picture(8002, 72, 18, scaleX=0.85, scaleY=0.85),
        picture(8012, 30, 126, "slot", size=(48, 36), visible=False, zorder=2),
        text(9001, 30, 126, size=20, colour=GOLD, zorder=3),
        rich(9000, 148, 120, 300, 36, ax=0),
        picture(8003, 478, 122),
        [gear_in_card(slot) for slot in range(6)],
        stones,
        picture(8009, middle, centre, "shadow", size=(CARD, CARD_HEIGHT - 4), visible=False, opacity=60),
        picture(8010, CARD - 14, CARD_HEIGHT - 16, "red_dot", visible=False, zorder=5),
        visible=False,
    )


def hero_list():
    captions = ("heroes_all", "heroes_front", "heroes_middle", "heroes_back")
    tabs = [tab(TABS + 7002 + number, 104, 520 - number * 72, name) for number, name in enumerate(captions)]
    heroes = row(CARD * 2 + 4, CARD_HEIGHT + 4, [card(0), card(1)], panel=None)
    window = group(10000, 640, 360, 1280, 720, table(500000, 740, 288, CARD * 2 + 4, 564, heroes))
    return [
        picture(None, 640, 602, "panel_dark", size=(1264, 56)),
        rich(9000, 40, 597, 360, 34, ax=0),
        text(9001, 620, 602, size=20, box=(300, 30), align="right"),
        picture(None, 950, 602, "bar_back", size=(330, 30)),
        picture(8002, 788, 602, "bar_gold", size=(324, 20), ax=0),
        text(9002, 950, 602, size=20),
        tabs,
        button(TABS + 7006, 104, 90, "hero_exp", size=(190, 72), colour="gold"),
        group(10000, 640, 360, 1280, 720, window),
    ]


# --- The info popup: the hero on the left, gear and stars in the middle, stats or skills on the right

WIDTH, HEIGHT = 1264, 640
MIDDLE = 640  # of the middle column


def lines(tag):
    """Grade, experience, level and strength."""
    rows = [rich(9000 + number, 0, 56 - number * 28, 400, 28, ax=0) for number in range(3)]
    return group(tag, MIDDLE, 584, 390, 84, rows, text(9003, 0, 0, size=20, visible=False), visible=False)


def portrait():
    signs = group(
        10000,
        220,
        320,
        440,
        640,
        group(8018, 220, 330, 0, 0),
        picture(8014, 220, 330, "halo", size=(316, 436), opacity=0),
        picture(8000, 220, 598, scaleX=0.8, scaleY=0.8),
        picture(8001, 220, 574, scaleX=0.65, scaleY=0.65),
        picture(8013, 74, 92),
        zorder=2,
    )
    stars = [
        [
            picture(8000 + place, 76 + place * 48, 40, "star_off", zorder=3),
            picture(8029 + place, 76 + place * 48, 40, "star_on", visible=False, zorder=4),
        ]
        for place in range(7)
    ]
    return group(
        10000,
        WIDTH // 2,
        HEIGHT // 2,
        WIDTH,
        HEIGHT,
        picture(8012, 220, 330),
        text(9000, 220, 500, size=26, zorder=10),  # where gains rise
        picture(8019, 220, 330, zorder=1),
        signs,
        picture(None, 220, 40, "panel_dark", size=(370, 54), zorder=2),
        stars,
        text(9000, 220, 330, size=26, box=(420, 0), visible=False),
        [lines(tag) for tag in (20000, 30000)],
    )


def gear_place(slot):
    """What is worn shines; a plus tells that there is something to put on or to craft."""
    parts = [
        plate(GEAR + 7002 + slot, 60, 84, (112, 112), normal="slot"),
        toned(8000, 60, 84),
        picture(8001, 60, 84, visible=False),
        picture(8002, 92, 52, "button_plus_disabled", visible=False, scaleX=0.6, scaleY=0.6),
        picture(8003, 92, 52, "button_plus", visible=False, scaleX=0.6, scaleY=0.6),
        picture(8004, 60, 40, visible=False, zorder=2),
        group(8005, 60, 84, 0, 0, zorder=3),
        text(9000, 60, 14, size=18, box=(126, 26)),
        text(9001, 60, 126, size=16),
    ]
    place = MIDDLE - 128 + slot % 3 * 128, 462 - slot // 3 * 132
    return group((slot + 1) * 10000, *place, 120, 144, parts, scaleX=0.92, scaleY=0.92)


def gear():
    return group(20000, WIDTH // 2, HEIGHT // 2, WIDTH, HEIGHT, [gear_place(slot) for slot in range(6)])


def steps(count):
    """The way to the next star. Held down, a step tells what it takes and gives."""
    first, apart = 195 - (count - 1) * 32, 64
    ways = [picture(8000 + step, first + step * apart + apart // 2, 20, "line", scaleX=0.1) for step in range(count - 1)]
    signs = [
        action_button(
            STEPS + 7002 + step,
            first + step * apart,
            20,
            None,
            (40, 40),
            file_of("star_off"),
            file_of("star_off"),
            file_of("star_on"),
        )
        for step in range(count)
    ]
    return group(count * 10000, 195, 20, 390, 40, group(10000, 195, 20, 390, 40, ways), signs, visible=False)


def evolution(tag):
    """Soul stones and what can be done with them."""
    return group(
        tag,
        MIDDLE,
        74,
        390,
        140,
        picture(None, 175, 108, "bar_back", size=(340, 32)),
        picture(8004, 9, 108, "bar_purple", size=(332, 22), ax=0),
        text(9003, 175, 108, size=20),
        text(9004, 175, 108, size=20),
        sign(INFO + 7007, 368, 108, "info", scaleX=0.7, scaleY=0.7),
        picture(8013, 30, 108),
        button(INFO + 7011, 95, 42, "hero_change_stones", size=(186, 62), colour="green"),
        group(8012, 170, 68, 0, 0, picture(None, 0, 0, "red_dot"), visible=False, zorder=2),
        text(9005, 170, 18, size=18, zorder=3),
        button(INFO + 7004, 295, 42, "hero_evolve", size=(186, 62), colour="gold"),
        picture(8008, 295, 42, "halo", size=(196, 72), visible=False),
        picture(8010, 295, 42, "halo", size=(206, 82), visible=False),
        visible=False,
    )


def stat_pane():
    rows = [rich(9000 + number, 10, 0, 350, 26, ax=0) for number in range(20)]
    sheet = element(
        "LAYOUT",
        [picture(8000 + number, (62, 308)[number % 2], 0, "line", scaleX=0.22, flipX=number % 2 == 1) for number in range(4)],
        text(9000, 185, 0, size=24, colour=GOLD),
        text(9001, 185, 0, size=20, box=(350, 0), align="left"),
        text(9002, 185, 0, size=24, colour=GOLD),
        text(9004, 185, 0, size=20, box=(350, 0), align="left"),
        rich(9003, 10, 0, 350, 26, ax=0),
        group(10000, 0, 0, 0, 0, rows),
        tag=10000,
        w=370,
        h=540,
    )
    room = {"w": 370, "h": 540, "inner_w": 370, "inner_h": 540}
    window = element("SCROLLVIEW", sheet, tag=20000, x=10, y=10, direction="vertical", **room)
    return group(30000, 1050, 290, 390, 560, window, panel="panel_dark", visible=False)


def info():
    return popup(
        WIDTH,
        HEIGHT,
        portrait(),
        sign(INFO + 7009, 34, 330, "left", zorder=5),
        sign(INFO + 7010, 406, 330, "right", zorder=5),
        gear(),
        button(INFO + 7003, MIDDLE, 236, "hero_reinforce", size=(240, 56), colour="gold"),
        picture(8007, MIDDLE, 236, "halo", size=(250, 66), visible=False),
        picture(8011, MIDDLE, 236, "halo", size=(260, 76), visible=False),
        group(70000, MIDDLE, 194, 390, 28, rich(9000, 10, 14, 390, 28, ax=0)),
        group(80000, MIDDLE, 156, 390, 40, [steps(count) for count in range(1, 6)]),
        [evolution(tag) for tag in (110000, 120000)],
        tab(INFO + 7005, 940, 602, "hero_stats", size=(160, 52)),
        tab(INFO + 7006, 1106, 602, "hero_skills", size=(160, 52)),
        stat_pane(),
        hero_growth.skill_pane(),
        hero_growth.skill_description(),
        hero_growth.step_preview(),
        toast(60000, WIDTH // 2, HEIGHT // 2),
    )


def layouts():
    return {"CharacterListUITest.xml": hero_list(), "CharacterInfoPopup.xml": info()}
