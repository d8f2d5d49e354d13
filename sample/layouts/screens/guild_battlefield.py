"""The battlefield of the guild war: castles, the score, the own team, and the popups over them."""

from elements import (
    GOLD,
    NOTHING,
    POPUP,
    button,
    element,
    group,
    picture,
    popup,
    rich,
    row,
    table,
    text,
    toast,
)

from .guild import emblem
from .guild_war import CASTLES, MAIN, PLACES, WAR, castle_popup, hero, owner

PIPS = "Kelda/image/guild/war_pip"


def war_hero(number, x, y, *marks, press=None, scale=1):
    """A hero with what the war has left of him: life, energy, and how often his skill is ready."""
    pips = [
        [
            picture(8000 + pip, 8, 14 + 17 * pip, f"{PIPS}_empty.png", visible=False),
            picture(8004 + pip, 8, 14 + 17 * pip, f"{PIPS}_full.png", visible=False),
        ]
        for pip in range(3)
    ]
    state = group(
        10000,
        60,
        -4,
        108,
        30,
        picture(None, 54, 22, "Kelda/image/ui/bar_back.png", size=(108, 12)),
        picture(8001, 0, 22, f"{WAR}life.png", ax=0, zorder=1),
        picture(None, 54, 10, "Kelda/image/ui/bar_back.png", size=(108, 8)),
        picture(8003, 0, 10, f"{WAR}energy.png", ax=0, zorder=1),
        picture(8006, 54, 76, f"{WAR}fallen.png", visible=False),
        group(10000, 100, 78, 16, 60, pips),
        zorder=4,
    )
    return hero(number, x, y, state, *marks, press=press, scale=scale)


def face(tag, x, y, *more):
    """A player with his side's colour; the swords cross over him while he is attacked."""
    return group(
        tag,
        x,
        y,
        60,
        60,
        picture(8007, 30, 24, f"{WAR}ribbon.png"),
        picture(8000, 30, 38, scaleX=0.42, scaleY=0.42),
        picture(8001, 30, 38, scaleX=0.42, scaleY=0.42, zorder=1),
        text(9000, 30, 2, size=14, box=(136, 20), zorder=2),
        text(9001, 52, 18, size=14, colour=GOLD, zorder=2),
        picture(8003, 30, 70, scaleX=0.6, scaleY=0.6, zorder=2),
        picture(8006, -38, 40, visible=False, zorder=3),
        more,
    )


def castle(number, x, y):
    """The pictures of the castles are figures below."""
    own = element("MENUITEMSPRITE", tag=7002 + number, normalImage=f"{WAR}castle_area.png")
    return group(
        (number + 1) * 10000,
        x,
        y,
        160,
        130,
        element("ACTIONBUTTON", own, tag=CASTLES, x=80, y=65),
        picture(8000, 132, 24, scaleX=0.34, scaleY=0.34),
        picture(8001, 80, 4, zorder=2),
        face(
            10000,
            184,
            58,
            picture(8004, 30, 92, scaleX=0.7, scaleY=0.7, visible=False, zorder=3),
            picture(8005, 30, 60, visible=False, zorder=4),
        ),
    )


def battle():
    """Stands beside a castle while it is held down."""
    return group(
        100000,
        640,
        320,
        260,
        150,
        picture(8001, 130, 130),
        face(10000, 66, 54),
        picture(None, 130, 62, "Kelda/image/animation/guildwar_swords.png", scaleX=0.6, scaleY=0.6),
        face(20000, 194, 54),
        panel="panel_dark",
        visible=False,
        zorder=5,
    )


def team():
    slots = [war_hero(number + 1, 250 + 92 * number, 56, scale=0.6) for number in range(5)]
    return group(
        100000,
        640,
        52,
        720,
        100,
        picture(8001, 100, 50, f"{WAR}team_attack.png"),
        picture(8002, 100, 50, f"{WAR}team_defence.png", visible=False),
        slots,
        panel="panel_dark",
    )


def score():
    return group(
        20000,
        640,
        600,
        760,
        76,
        emblem(20000, 50, 40, 0.66),
        text(9001, 170, 54, size=20, box=(170, 28), colour=(150, 190, 255)),
        text(9003, 170, 24, size=28, colour=(150, 190, 255)),
        picture(None, 380, 38, "notice", size=(170, 66)),
        text(9004, 380, 38, size=36, colour=GOLD),
        text(9000, 590, 54, size=20, box=(170, 28), colour=(255, 190, 110)),
        text(9002, 590, 24, size=28, colour=(255, 190, 110)),
        emblem(10000, 710, 40, 0.66),
        panel="panel_dark",
    )


def battlefield():
    field = group(
        10000,
        640,
        320,
        1280,
        640,
        group(10000, 640, 320, 0, 0),
        picture(8002, 640, 320, f"{WAR}dusk.png", scaleX=20, scaleY=10, opacity=60, visible=False),
        group(90000, 640, 320, 1280, 640, [castle(number, x, y) for number, (x, y) in enumerate(PLACES)], battle()),
        team(),
        button(MAIN + 7002, 1092, 52, "war_deck", size=(160, 66), colour="green"),
        button(MAIN + 7003, 188, 52, "war_revive", size=(160, 66), colour="gold"),
    )
    return [field, score(), toast(100000, 640, 330)]


# --- Popups


def castle_info():
    slots = [war_hero(number + 1, 96 + 132 * number, 90) for number in range(5)]
    helps = [
        [
            picture(None, 24 + 48 * kind, 24, f"{WAR}help{kind + 1}.png", scaleX=0.4, scaleY=0.4),
            picture(8000 + kind, 24 + 48 * kind, 24, f"{WAR}cover.png", zorder=1),
        ]
        for kind in range(4)
    ]
    enemy = group(
        40000,
        560,
        74,
        280,
        100,
        picture(8000, 50, 50, scaleX=0.7, scaleY=0.7),
        picture(8001, 50, 50, scaleX=0.7, scaleY=0.7, zorder=1),
        picture(8002, 180, 70),
        text(9000, 186, 34, size=22, box=(180, 30)),
        panel="panel_dark",
        visible=False,
    )
    held = group(
        10000,
        360,
        210,
        720,
        400,
        picture(None, 360, 256, "panel_dark", size=(700, 210)),
        group(10000, 360, 256, 720, 180, slots),
        owner(64, 74),
        text(9000, 250, 122, size=22, box=(240, 30), align="left"),
        rich(9001, 265, 90, 270, 30),
        group(30000, 242, 40, 220, 48, helps),
        picture(8000, 360, 384, "Kelda/ko/image/mask/txt_offense.png", visible=False),
        picture(8001, 360, 384, "Kelda/ko/image/mask/txt_defense.png", visible=False),
        picture(8002, 392, 74, visible=False),
        enemy,
        button(POPUP + 7002, 570, 74, "war_change", size=(220, 72), colour="green"),
        button(POPUP + 7007, 570, 74, "war_attack", size=(220, 72), colour="red"),
    )
    return castle_popup(held, POPUP + 7012, "war_take")


def choice(list_tag, caption, *more):
    slots = [
        war_hero(
            place + 1,
            72 + 134 * place,
            104,
            picture(8004, 96, 108, f"{WAR}shield.png", visible=False, zorder=3),
            picture(8005, 60, 76, "check_on", visible=False, zorder=5, scaleX=1.3, scaleY=1.3),
            press=POPUP + 7002 + place,
        )
        for place in range(7)
    ]
    return popup(
        1040,
        620,
        text(9000, 500, 574, size=24, colour=GOLD, box=(860, 36)),
        group(10000, 520, 330, 980, 410, table(list_tag, 490, 205, 944, 400, row(944, 196, slots, panel=None))),
        more,
        button(POPUP + 7011, 520, 62, caption, size=(260, 72), colour="gold"),
        toast(100000, 520, 320),
        action=None,
    )


def outcome():
    return popup(
        1280,
        720,
        picture(8001, 640, 582, "Kelda/image/effect/rays.png", visible=False),
        group(8000, 640, 360, 0, 0, zorder=1),
        group(8002, 640, 360, 0, 0, zorder=1),
        button(POPUP + 7002, 640, 110, "ok", size=(240, 76), colour="gold", visible=False, zorder=3),
        panel=NOTHING,
        close=False,
        action=None,
    )


def layouts():
    return {
        "GuildWarUI.xml": battlefield(),
        "GuildWarCastleInfoPopup.xml": castle_info(),
        "GuildWarSelectPlayDeckPopup.xml": choice(560000, "ok"),
        "GuildWarRebirthSelectDeckPopup.xml": choice(
            570000, "war_revive", text(9001, 240, 62, size=22, box=(280, 34))
        ),
        "GuildWarResultEffectPopup.xml": outcome(),
    }
