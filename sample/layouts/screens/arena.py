"""The arena: its gate, the leagues and the dark ruins."""

from elements import (
    CREAM,
    GOLD,
    GREEN,
    GREY,
    POPUP,
    RED,
    button,
    clear,
    element,
    group,
    picture,
    popup,
    row,
    scroll,
    sign,
    table,
    table_or_words,
    text,
)
from teams import face, opponent, screen, team

WAYS, ENTER, LEAGUE = 2000000, 3000000, 4000000
ARENA, MASK = "Kelda/image/arena/", "Kelda/image/mask/"
TITLES = "Kelda/ko/image/mask/txt_league"


# --- The gate

CARD = (296, 590)


def card(tag, place, name, title, *parts):
    width, height = CARD
    return group(
        tag,
        170 + place * 313,
        310,
        width,
        height,
        picture(None, width // 2, height // 2, "panel", size=CARD),
        picture(None, width // 2, 470, f"{ARENA}{name}.png"),
        text(None, width // 2, 346, title, size=26, box=(270, 40), colour=GOLD),
        parts,
    )


def lines(*rows, width=266):
    return [text(tag, 148, y, size=size, box=(width, 0), colour=colour) for tag, y, size, colour in rows]


def closed(*parts):
    """Between two seasons, or as long as the player's level doesn't open it."""
    return group(
        20000,
        148,
        180,
        296,
        220,
        lines((9000, 170, 20, CREAM), (9001, 134, 30, GOLD), (9002, 110, 20, CREAM), (9003, 60, 18, GREY)),
        picture(8004, 148, 176, "lock", visible=False),
        parts,
        visible=False,
    )


def league(number, name, title):
    placed = lines((9000, 180, 22, CREAM), (9001, 146, 20, CREAM), (9002, 106, 18, GREY), (9003, 80, 22, GOLD))
    if number == 3:
        placed = [
            picture(8000, 54, 166, scaleX=0.8, scaleY=0.8),
            text(9000, 186, 182, size=22, box=(180, 30), colour=GOLD),
            text(9001, 186, 150, size=22),
            text(9004, 148, 118, size=18, box=(266, 0)),
            *lines((9002, 88, 18, GREY), (9003, 64, 20, GOLD)),
        ]
    season = group(
        10000,
        148,
        180,
        296,
        220,
        group(10000, 148, 110, 296, 220, placed, visible=False),
        group(20000, 148, 110, 296, 220, lines((9000, 120, 22, CREAM)), visible=False),
        visible=False,
    )
    reason = clear(LEAGUE + 7002, 148, 110, 270, 200) if number == 2 else None
    return card(
        number * 10000,
        number - 1,
        name,
        title,
        season,
        closed(reason),
        button(ENTER + 7005 + number, 148, 44, "enter", size=(220, 64), colour="gold"),
        picture(8001, 268, 560, "red_dot", scaleX=1.4, scaleY=1.4, visible=False),
    )


def ruins():
    opened = group(
        10000,
        148,
        150,
        296,
        280,
        text(9000, 148, 160, size=22, box=(266, 0)),
        button(ENTER + 7009, 148, 34, "enter", size=(220, 64), colour="gold"),
        visible=False,
    )
    locked = group(
        20000,
        148,
        150,
        296,
        280,
        picture(None, 148, 206, "lock"),
        text(9002, 148, 140, size=20, box=(266, 0)),
        clear(LEAGUE + 7004, 148, 140, 270, 260),
        visible=False,
    )
    return card(40000, 3, "ruins", "ui.unlock.contents.type.17", opened, locked)


def gate():
    events = [
        button(WAYS + 7011, 1230, 570, size=(70, 70), icon="icon_events", visible=False, zorder=5),
        group(
            100000,
            1000,
            540,
            420,
            120,
            picture(8000, 210, 60, "bubble", size=(420, 120)),
            text(9000, 210, 60, size=18, box=(390, 0), colour=(60, 50, 30)),
            visible=False,
            zorder=6,
        ),
    ]
    return screen(
        league(1, "team", "ui.pvp.team.battle"),
        league(2, "event", "ui.pvp.event.battle"),
        league(3, "special", "ui.pvp3.special.league"),
        ruins(),
        beside=events,
    )


# --- What the leagues' screens have in common

LEFT, WIDE, HIGH = 430, 832, 590


def deck_panel(change, *parts, title=None):
    """The team that defends the place while its owner is away."""
    return group(
        10000,
        218,
        446,
        404,
        318,
        picture(None, 202, 159, "panel", size=(404, 318)),
        title or text(None, 202, 286, "ui.pvp.defence", size=26, colour=GOLD),
        team(46, 186),
        picture(None, 130, 112, "icon_arena", scaleX=0.5, scaleY=0.5),
        text(9000, 226, 112, size=26, box=(140, 34), align="left", colour=GOLD),
        button(change, 202, 48, "defence", size=(240, 64)),
        parts,
    )


def side_buttons(menu, rules, ranking, records, shop):
    places = ((rules, 104, 108, "rules"), (ranking, 300, 108, "ranking"), (records, 104, 42, "records"), (shop, 300, 42, "shop"))
    return [button(menu + tag, x, y, caption, size=(186, 58)) for tag, x, y, caption in places]


def notice():
    """No team yet, or no season."""
    return group(
        40000,
        LEFT + WIDE // 2,
        310,
        WIDE,
        HIGH,
        picture(None, WIDE // 2, HIGH // 2, "panel", size=(WIDE, HIGH)),
        picture(None, WIDE // 2, 400, f"{ARENA}team.png"),
        text(9000, WIDE // 2, 260, size=28, box=(700, 0), colour=GOLD),
        text(9001, WIDE // 2, 215, size=24, box=(700, 0)),
        text(9002, WIDE // 2, 160, size=40, colour=GOLD),
        visible=False,
    )


def opponents(*parts):
    return group(
        30000,
        LEFT + WIDE // 2,
        310,
        WIDE,
        HIGH,
        picture(None, WIDE // 2, HIGH // 2, "panel", size=(WIDE, HIGH)),
        parts,
    )


# --- Team battle and event battle


def ranked():
    titles = group(
        10000,
        202,
        286,
        400,
        50,
        picture(8002, 200, 25, f"{TITLES}1.png", visible=False),
        picture(8003, 200, 25, f"{TITLES}2.png", visible=False),
    )
    order = group(20000, 202, 244, 400, 24, text(None, 200, 12, "ui.pvp.event.tag.order", size=15, colour=GREY), visible=False)
    standing = group(
        20000,
        218,
        150,
        404,
        270,
        picture(None, 202, 135, "panel", size=(404, 270)),
        text(None, 202, 238, "ui.pvp.exp.cur.arena.rank", size=20, colour=GREY),
        text(9000, 202, 186, size=48, colour=GOLD),
        side_buttons(WAYS, 7005, 7006, 7007, 7008),
        picture(8001, 190, 66, "red_dot", scaleX=1.2, scaleY=1.2, visible=False, zorder=5),
    )
    enemy = row(
        800,
        116,
        face(64, 58, 8005, 8006, 9003, scale=0.8),
        text(9000, 260, 80, size=24, box=(260, 34), align="left"),
        picture(8001, 146, 38, f"{MASK}pvp_medal_52x53.png", scaleX=0.6, scaleY=0.6),
        text(9001, 214, 38, size=22, box=(90, 30), align="left", colour=GOLD),
        picture(8002, 290, 38, "icon_arena", scaleX=0.5, scaleY=0.5),
        text(9002, 384, 38, size=22, box=(140, 30), align="left"),
        text(9004, 450, 38, size=20, box=(620, 34), align="left", colour=GOLD, visible=False),
        button(WAYS + 7014, 540, 58, "look", size=(130, 60)),
        button(WAYS + 7010, 704, 58, "attack", size=(160, 64), colour="red"),
    )
    top = [
        text(9000, 110, 552, size=20, box=(170, 30), align="right", colour=GREY),
        text(9001, 245, 552, size=26, colour=GOLD),
        text(9009, 396, 552, size=18, box=(180, 30), align="right", colour=GREY),
        text(9010, 530, 552, size=22),
        text(9002, 245, 552, size=20, visible=False),
        button(ENTER + 7002, 720, 550, "others", size=(190, 58)),
        button(ENTER + 7004, 736, 550, "buy", size=(150, 58), colour="gold"),
        picture(8001, 612, 550, "slot", size=(84, 40)),
        picture(8002, 590, 550, f"{MASK}icon_crystal_29x46.png", scaleX=0.6, scaleY=0.6),
        text(9003, 628, 550, size=20),
    ]
    return screen(
        deck_panel(WAYS + 7004, order, title=titles),
        standing,
        opponents(top, table(500000, WIDE // 2, 262, 800, 500, enemy)),
        notice(),
    )


def ranked_record():
    record = row(
        760,
        112,
        picture(8001, 56, 56, f"{TITLES}_won.png"),
        picture(8002, 56, 56, f"{TITLES}_lost.png"),
        face(154, 56, 8006, 8007, 9003, scale=0.75),
        text(9001, 330, 74, size=22, box=(230, 32), align="left"),
        text(9002, 330, 38, size=18, box=(230, 28), align="left", colour=GREY),
        picture(8003, 494, 56, "button_up", scaleX=0.5, scaleY=0.5),
        picture(8004, 494, 56, "button_down", scaleX=0.5, scaleY=0.5),
        text(9000, 560, 56, size=24, box=(80, 32), align="left", colour=GOLD),
        button(WAYS + 7006, 672, 56, "look", size=(130, 58)),
    )
    return popup(820, 600, table_or_words(500000, 410, 270, 760, 480, record), title="ui.pvp.records")


def new_record(prize):
    crystals = group(
        10000,
        330,
        150,
        400,
        60,
        picture(8001, 160, 30, f"{MASK}icon_crystal_29x46.png", visible=False),
        text(9000, 220, 30, size=32, colour=GOLD),
        visible=False,
    )
    return popup(
        660,
        500,
        picture(8009, 330, 410, "Kelda/image/effect/rays.png", scaleX=0.24, scaleY=0.24, visible=False),
        picture(8000, 330, 410, f"{TITLES}_record.png", visible=False),
        picture(8008, 330, 410, f"{TITLES}_climbed.png", visible=False),
        text(9000, 220, 320, size=22, box=(240, 32), align="right"),
        text(9001, 410, 320, size=28, box=(120, 36), align="left"),
        text(9002, 220, 270, size=22, box=(240, 32), align="right"),
        text(9003, 395, 270, size=34, box=(90, 40), align="left", colour=GOLD),
        picture(None, 470, 270, "button_up", scaleX=0.4, scaleY=0.4),
        text(None, 494, 270, "(", size=24, colour=GREEN),
        text(9005, 550, 270, size=24, box=(100, 32), align="left", colour=GREEN),
        [crystals, text(9008, 330, 206, size=20, colour=GOLD)] if prize else None,
        button(POPUP + 7002, 330, 56, "ok", colour="gold"),
        close=False,
    )


# --- Their rules

PAGE = 900


def rewards(tag, x, y):
    """Filled from the file of reward rows."""
    return group(tag, x, y, 560, 60)


def reward_row():
    """Up to five points side by side."""
    out = []
    for place in range(5):
        x = 30 + place * 112
        parts = [picture(tag, 56, 56) for tag in (8000, 8001, 8002, 8003)]
        out.append(group((place + 1) * 10000, x, 30, 112, 112, parts, scaleX=0.42, scaleY=0.42, visible=False))
        out.append(text(9000 + place, x + 58, 30, size=17, box=(66, 26), align="left"))
    return group(10000, 280, 30, 560, 60, out)


def ranks(tag, y):
    """What each of the first ten places is worth; y is the upper edge."""
    height = 90 + 10 * 62
    rows = []
    for rank in range(1, 11):
        line = height - 70 - rank * 62 + 20
        rows += [
            text(8999 + rank, 70, line, size=20, box=(110, 30), align="right", colour=GOLD),
            rewards(rank * 10000, 430, line),
        ]
    head = [
        text(9010, 430, height - 20, size=24, box=(840, 34), align="left", colour=GOLD),
        text(9011, 430, height - 52, size=18, box=(840, 28), align="left", colour=GREY),
    ]
    return group(tag, PAGE // 2, y - height // 2, PAGE, height, head, rows)


def page_of_rules(has_tags):
    """Below the rules everything moves down when they are filled in."""
    own, tags, best = 200, 130 if has_tags else 0, 110
    height = own + 70 + tags + best
    rules = group(
        50000,
        PAGE // 2,
        height - own - 35,
        PAGE,
        70,
        text(9000, 430, 50, size=24, box=(840, 34), align="left", colour=GOLD),
        [text(9000 + line, 10, 26, size=19, box=(850, 0), align="left", valign="top", ax=0, ay=1) for line in range(1, 18)],
    )

    def block(tag, top, count, lift):
        rows = [
            text(9000 + line, 430, lift - 24 - line * 28, size=19, box=(840, 28), align="left") for line in range(1, count + 1)
        ]
        head = text(9000, 430, lift - 20, size=24, box=(840, 34), align="left", colour=GOLD)
        return group(tag, PAGE // 2, top - lift // 2, PAGE, lift, head, rows)

    first = group(
        10000,
        PAGE // 2,
        0,
        PAGE,
        height,
        text(9000, 430, height - 20, size=22, box=(840, 34), align="left", colour=GOLD),
        text(9002, 430, height - 52, size=20, box=(840, 30), align="left"),
        text(9001, 430, height - 90, size=18, box=(840, 28), align="left", colour=GREY),
        rewards(10000, 300, height - 138),
        rules,
        block(70000, height - own - 70, 3, tags) if has_tags else None,
        block(60000, height - own - 70 - tags, 2, best),
    )
    daily = 90 + 10 * 62
    whole = height + 2 * daily + 20
    first.set("y", str(whole - height // 2))
    content = [first, ranks(20000, whole - height), ranks(30000, whole - height - daily)]
    return popup(960, 620, window(480, 275, PAGE, 500, whole, content), title="ui.pvp.rules")


def window(x, y, width, height, inner_height, content):
    """A scrolled page; its tags are those that rules are looked for at."""
    view = scroll(50000, x, y, width, height, inner_height, content)
    view.find("LAYOUT").set("tag", "TAG_DLG_1")
    return view


# --- The special league


def special():
    enemy = row(
        800,
        124,
        text(9000, 28, 62, size=26, colour=GREY),
        group(10000, 98, 62, 100, 100, face(50, 50, 8000, 8001, 9000, scale=0.8)),
        text(9001, 280, 92, size=24, box=(240, 34), align="left"),
        text(9002, 280, 62, size=18, box=(240, 28), align="left", colour=GREY),
        picture(8002, 178, 30, scaleX=0.4, scaleY=0.4),
        text(9003, 270, 30, size=18, box=(140, 28), align="left", colour=GOLD),
        text(9004, 378, 30, size=20),
        text(None, 452, 84, "ui.pvp3.on.win", size=16, colour=GREY),
        text(9010, 530, 84, size=22, colour=GREEN),
        text(None, 452, 42, "ui.pvp3.on.loss", size=16, colour=GREY),
        text(9011, 530, 42, size=22, colour=RED),
        button(LEAGUE + 7010, 690, 62, "attack", size=(180, 64), colour="red"),
    )
    top = [
        picture(8000, 46, 542, scaleX=0.75, scaleY=0.75),
        text(9000, 172, 558, size=22, box=(170, 32), align="left", colour=GOLD),
        text(9003, 172, 526, size=24, box=(170, 32), align="left"),
        text(9004, 296, 558, size=18, colour=GREY),
        text(9005, 282, 526, size=26, colour=GOLD),
        text(9006, 316, 526, size=20),
        text(9007, 432, 558, size=18, colour=GREY),
        picture(None, 380, 526, f"{MASK}pvp_medal_52x53.png", scaleX=0.5, scaleY=0.5),
        text(9008, 420, 526, size=22, colour=GREEN),
        text(None, 448, 526, "/", size=20, colour=GREY),
        text(9009, 476, 526, size=22, colour=RED),
        button(LEAGUE + 7009, 584, 542, "buy", size=(130, 58), colour="gold", visible=False),
        button(LEAGUE + 7012, 738, 542, "others", size=(160, 58)),
    ]
    standing = group(
        20000,
        218,
        150,
        404,
        270,
        picture(None, 202, 135, "panel", size=(404, 270)),
        picture(None, 202, 208, "icon_ranking"),
        side_buttons(LEAGUE, 7005, 7006, 7007, 7008),
        picture(8001, 190, 66, "red_dot", scaleX=1.2, scaleY=1.2, visible=False, zorder=5),
    )
    return screen(
        deck_panel(LEAGUE + 7002),
        standing,
        opponents(top, table(500000, WIDE // 2, 252, 800, 480, enemy)),
        notice(),
    )


def special_opponent():
    return popup(
        620,
        420,
        face(100, 300, 8000, 8001, 9009, scale=1),
        text(9000, 370, 340, size=28, box=(360, 40), align="left", colour=GOLD),
        text(9001, 370, 300, size=20, box=(360, 30), align="left", colour=GREY),
        picture(None, 206, 258, "icon_arena", scaleX=0.5, scaleY=0.5),
        text(9004, 310, 258, size=22, box=(160, 30), align="left"),
        picture(8002, 92, 176, scaleX=0.7, scaleY=0.7),
        text(9002, 220, 192, size=22, box=(160, 32), align="left", colour=GOLD),
        text(9003, 220, 160, size=22, box=(160, 32), align="left"),
        text(None, 370, 192, "ui.pvp3.on.win", size=18, colour=GREY),
        text(9010, 480, 192, size=24, colour=GREEN),
        text(None, 370, 156, "ui.pvp3.on.loss", size=18, colour=GREY),
        text(9011, 480, 156, size=24, colour=RED),
        button(POPUP + 7003, 310, 60, "attack", size=(220, 66), colour="red"),
    )


def special_record():
    record = row(
        760,
        108,
        picture(8001, 56, 54, f"{TITLES}_won.png"),
        picture(8002, 56, 54, f"{TITLES}_lost.png"),
        face(154, 54, 8006, 8007, 9003, scale=0.75),
        text(9001, 350, 72, size=22, box=(270, 32), align="left"),
        text(9002, 350, 36, size=18, box=(270, 28), align="left", colour=GREY),
        picture(8009, 560, 54, "button_up", scaleX=0.5, scaleY=0.5),
        picture(8010, 560, 54, "button_down", scaleX=0.5, scaleY=0.5),
        text(9009, 650, 54, size=26, colour=GREEN),
        text(9010, 650, 54, size=26, colour=RED),
    )
    sums = group(
        30000,
        410,
        496,
        760,
        60,
        picture(None, 380, 30, "panel_dark", size=(760, 60)),
        text(9000, 60, 30, size=20, colour=GREY),
        text(9001, 170, 30, size=24),
        text(9002, 262, 30, size=16, colour=GREY),
        picture(None, 338, 30, "button_up", scaleX=0.35, scaleY=0.35),
        text(9003, 410, 30, size=22, colour=GREEN),
        text(9004, 500, 30, size=16, colour=GREY),
        picture(None, 566, 30, "button_down", scaleX=0.35, scaleY=0.35),
        text(9005, 634, 30, size=22, colour=RED),
        text(9006, 716, 30, size=16, colour=GREY),
    )
    return popup(820, 620, sums, table_or_words(500000, 410, 240, 760, 430, record), title="ui.pvp.records")


def grade():
    return popup(
        660,
        480,
        picture(8009, 470, 260, "Kelda/image/effect/rays.png", scaleX=0.24, scaleY=0.24, visible=False),
        picture(8001, 330, 424, "star_on", scaleX=1.4, scaleY=1.4, visible=False),
        picture(8002, 330, 424, "star_off", scaleX=1.4, scaleY=1.4, visible=False),
        text(9000, 330, 374, size=34, colour=GOLD),
        picture(8003, 190, 260),
        text(9002, 190, 180, size=22, colour=GREY),
        picture(None, 330, 260, "button_right", scaleX=0.7, scaleY=0.7),
        picture(8004, 470, 260, scaleX=1.2, scaleY=1.2),
        text(9003, 470, 180, size=24, colour=GOLD),
        text(9001, 330, 126, size=20, box=(600, 0)),
        button(POPUP + 7002, 330, 54, "ok", colour="gold"),
        close=False,
    )


def special_rules():
    rules = [text(9000, 430, 360, size=26, box=(800, 40), align="left", colour=GOLD)]
    rules += [text(9000 + line, 430, 356 - 44 * line, size=20, box=(800, 40), align="left") for line in range(1, 8)]
    page = group(10000, PAGE // 2, 200, PAGE, 400, rules)
    return popup(960, 500, window(480, 215, PAGE, 400, 400, page), title="ui.pvp.rules")


# --- The dark ruins


def tiles(tag, x, name):
    """Three pictures one above the other; the screen moves them."""
    return group(tag, 640, 720, 1280, 720, [picture(8000 + place, x, 0, f"{ARENA}{name}.png") for place in range(3)])


def clouds(tag, opacity):
    drifting = [
        group(
            (place + 1) * 10000,
            640,
            0,
            1280,
            720,
            picture(8000, 400, 200, f"{ARENA}mist.png", scaleX=1.6, scaleY=1.6, opacity=opacity),
            picture(8001, 800, 520, f"{ARENA}mist.png", scaleX=1.6, scaleY=1.6, opacity=opacity),
        )
        for place in range(3)
    ]
    return group(tag, 640, 720, 1280, 720, drifting)


def ruin_list():
    def power(*parts, colour):
        fight = button(5007002, 670, 62, "attack", size=(170, 64), colour=colour)
        return [
            text(9003, 196, 32, size=18, box=(130, 28), align="left", colour=GREY),
            text(9004, 320, 32, size=22, box=(110, 30), align="left", colour=GOLD),
            fight,
            parts,
        ]

    reward = group(10000, 404, 62, 90, 90, picture(None, 45, 45, "slot", size=(80, 80)), [
        picture(tag, x, y, scaleX=0.7, scaleY=0.7) for tag, x, y in ((8000, 45, 45), (8001, 45, 45), (8002, 70, 20))
    ])
    taken = [
        reward,
        text(9000, 516, 88, size=17, box=(140, 44)),
        text(9001, 516, 54, size=18, colour=GOLD),
        text(9002, 516, 28, size=16, colour=GREEN),
    ]
    prize = picture(None, 284, 64, "icon_gift", scaleX=0.5, scaleY=0.5)
    floor = row(
        780,
        124,
        picture(8001, 66, 62, f"{ARENA}ruins.png", scaleX=0.36, scaleY=0.46),
        text(9000, 240, 92, size=26, box=(220, 36), align="left", colour=GOLD),
        text(9001, 196, 62, size=18, box=(130, 28), align="left", colour=GREY),
        group(10000, 390, 62, 780, 124, power(taken, colour="blue"), visible=False),
        group(20000, 390, 62, 780, 124, power(prize, colour="red"), visible=False),
        group(30000, 390, 62, 780, 124, power(prize, picture(None, 545, 62, "lock"), colour="blue"), visible=False),
        group(40000, 390, 62, 780, 124, text(9000, 390, 62, size=24, colour=GREY), visible=False),
    )
    walls = group(10000, 640, 360, 1280, 720, tiles(10000, 640, "bricks"), tiles(20000, 640, "pillars"), clouds(100000, 160))
    front = group(20000, 640, 360, 1280, 720, clouds(10000, 90))
    rules = button(LEAGUE + 7002, 1150, 580, "rules", size=(150, 58))
    return screen(walls, table(500000, 640, 312, 780, 600, floor), front, rules)


def ruin_rules():
    lines_ = [text(9000 + line, 10, 236, size=21, box=(660, 0), align="left", ax=0) for line in range(1, 6)]
    page = group(10000, 340, 150, 680, 300, text(9000, 340, 280, size=26, box=(660, 40), align="left", colour=GOLD), lines_)
    return popup(740, 420, group(20000, 370, 190, 680, 300, group(10000, 340, 150, 680, 300, page)), title="ui.pvp.rules")


def layouts():
    return {
        "PVPEnterUI.xml": gate(),
        "PVPMainUI.xml": ranked(),
        "PopupPVPEnemyInfo.xml": opponent(),
        "PopupPVPRecord.xml": ranked_record(),
        "PopupPVPBestRecord.xml": new_record(True),
        "PopupPVPWin.xml": new_record(False),
        "PopupPVPExplanation.xml": page_of_rules(False),
        "PopupPVPTagExplanation.xml": page_of_rules(True),
        "PopupPVPExplanationItem.xml": reward_row(),
        "PVPSpecialUI.xml": special(),
        "PopupPVP3EnemyInfo.xml": special_opponent(),
        "PopupPVP3Record.xml": special_record(),
        "PopupPVP3Grade.xml": grade(),
        "PopupPVP3Explanation.xml": special_rules(),
        "PVPUndergroundUI.xml": ruin_list(),
        "PopupPVPUnderRule.xml": ruin_rules(),
    }
