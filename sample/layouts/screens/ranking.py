"""The rankings of players and guilds. The bar on the left unfolds one kind of list at a time."""

from elements import GOLD, GREY, button, group, picture, rich, row, sign, tab, table, text
from teams import screen

MASK = "Kelda/image/mask/"
WIDTH = 984

# Menu of an open bar -> what it unfolds: own tag and caption of each list
LEAGUES = ((4007003, "league_team"), (4007004, "league_event"), (4007007, "league_special"))
LISTS = ((5007004, "by_strength"), (5007005, "by_level"))
GUILDS = ((7007005, "by_guild_level"), (7007006, "by_raid"), (7007007, "by_war"))


def bar(tag, toggles, opened=None, lists=()):
    """Three headings; below the open one stand its lists."""
    out, y = [], 556
    for place, (heading, caption) in enumerate(zip(toggles, ("ranked_players", "ranked_lists", "ranked_guilds"))):
        colour = "gold" if place == opened else "blue"
        out.append(button(heading, 120, y, caption, size=(220, 62), colour=colour))
        y -= 68
        if place == opened:
            for own, name in lists:
                out.append(tab(own, 130, y + 4, name, size=(196, 54)))
                y -= 58
            y -= 6
    return group(tag, 640, 360, 1280, 720, out, visible=False)


def period():
    special = group(
        20000,
        492,
        38,
        WIDTH,
        76,
        picture(8000, 180, 38, scaleX=0.24, scaleY=0.24, opacity=110),
        text(9000, 180, 38, size=24, colour=GOLD),
        text(None, 470, 38, "ui.pvp.exp.cur.arena.rank", size=18, box=(180, 50), align="right", colour=GREY),
        picture(8001, 594, 38, scaleX=0.6, scaleY=0.6),
        text(9001, 720, 38, size=22, box=(170, 30), align="left", colour=GOLD),
        text(9002, 880, 38, size=22, box=(130, 30), align="left"),
        visible=False,
    )
    return group(
        110000,
        768,
        560,
        WIDTH,
        76,
        picture(None, 492, 38, "panel_dark", size=(WIDTH, 76)),
        special,
        sign(6007004, 40, 38, "left", scaleX=0.8, scaleY=0.8),
        text(9000, 190, 38, size=21, box=(226, 60), colour=GOLD),
        sign(6007005, 340, 38, "right", scaleX=0.8, scaleY=0.8),
        visible=False,
    )


def periods():
    buttons = ((10007002, "season"), (10007003, "daily"), (10007004, "weekly"))
    tabs = [tab(own, 496 + 190 * place, 34, name, size=(184, 58)) for place, (own, name) in enumerate(buttons)]
    return group(120000, 768, 560, WIDTH, 76, tabs, visible=False)


def ranked():
    player = group(
        10000,
        480,
        56,
        960,
        112,
        picture(8000, 154, 56, scaleX=0.76, scaleY=0.76),
        picture(8001, 154, 56, scaleX=0.76, scaleY=0.76),
        rich(9000, 216, 76, 380, 30, ax=0),
        rich(9001, 216, 38, 380, 30, ax=0),
        text(9002, 672, 78, size=17, box=(160, 40), colour=GREY),
        picture(8002, 628, 38, f"{MASK}icon_crystal_29x46.png", scaleX=0.7, scaleY=0.7),
        text(9003, 690, 38, size=22, colour=GOLD),
        group(
            10000,
            780,
            56,
            320,
            100,
            picture(8000, 50, 50, scaleX=0.8, scaleY=0.8),
            text(9000, 200, 68, size=20, box=(200, 30), align="left", colour=GOLD),
            text(9001, 200, 34, size=22, box=(200, 30), align="left"),
            visible=False,
        ),
        button(6007002, 860, 56, "look", size=(150, 60)),
    )
    guild = group(
        20000,
        480,
        56,
        960,
        112,
        group(10000, 154, 56, 100, 100, [picture(tag, 50, 50, scaleX=0.7, scaleY=0.7) for tag in (8000, 8001, 8002)]),
        rich(9001, 216, 76, 360, 30, ax=0),
        rich(9002, 216, 38, 360, 30, ax=0),
        rich(9003, 590, 76, 360, 30, ax=0),
        rich(9004, 590, 38, 360, 30, ax=0),
        visible=False,
    )
    return row(
        960,
        112,
        picture(8000, 480, 56, "row", size=(956, 108)),
        picture(8001, 480, 56, "row_selected", size=(956, 108), visible=False),
        picture(8002, 54, 56, scaleX=0.9, scaleY=0.9),
        text(9000, 54, 56, size=28, colour=GOLD),
        player,
        guild,
        picture(None, 126, 26, "slot", size=(36, 26), zorder=2),
        text(9001, 126, 26, size=16, colour=GOLD, zorder=3),
        panel=None,
    )


def rankings():
    nothing = group(50000, 768, 280, 700, 80, text(9000, 350, 40, size=26, box=(680, 0), colour=GREY), visible=False)
    return screen(
        picture(None, 768, 310, "panel", size=(WIDTH + 16, 590)),
        bar(10000, (3007002, 3007003, 3007004)),
        bar(20000, (4007002, 4007005, 4007006), 0, LEAGUES[:2]),
        bar(60000, (4007002, 4007005, 4007006), 0, LEAGUES),
        bar(30000, (5007002, 5007003, 5007006), 1, LISTS),
        bar(40000, (7007002, 7007003, 7007004), 2, GUILDS),
        period(),
        periods(),
        table(500000, 768, 270, 960, 490, ranked()),
        nothing,
    )


def layouts():
    return {"RankingUI.xml": rankings()}
