"""The summoning circle: its signs, its keeper, and the effects in which things appear.

A thing has its socket in each effect, the picture with the tag 1 for the first. It flies there, and its trigger tells
the screen when it lands.
"""

from math import cos, pi, sin

from tables.xml import document, element

from .stage import at, shown
from .svg import GOLD, Drawing, icon

SIGNS = {"gold": "🪙", "crystals": "💎", "stones": "🔮", "souls": "🌠", "things": "🧰"}

FRAMES = 30  # a second
FIRST_LANDS, APART = 2.2, 0.14  # seconds; the last thing is the first that lands
FLIGHT = 8  # frames


def circle(size=620):
    middle = size / 2
    drawing = Drawing(size, size)
    for radius, thick, opacity in ((300, 6, 0.9), (276, 2, 0.7), (190, 3, 0.8), (96, 2, 0.6)):
        drawing.circle(middle, middle, radius, "none", "#9fc4ff", thick, opacity)
    for start in (0, 1):
        corners = [start * pi / 3 + turn * 2 * pi / 3 for turn in range(3)]
        points = " L".join(f"{middle + 276 * sin(turn):.1f} {middle - 276 * cos(turn):.1f}" for turn in corners)
        drawing.path(f"M{points} Z", "none", "#9fc4ff", 3, opacity=0.7)
    for rune in range(12):
        turn = rune * pi / 6
        drawing.circle(middle + 288 * sin(turn), middle - 288 * cos(turn), 7, "#fff3c4")
    return drawing


def banner():
    drawing = Drawing(300, 90).box(2, 2, 296, 86, ("#4a3f8f", "#241d4d"), 14, GOLD, 3)
    for star in range(16):
        drawing.circle(20 + star * 97 % 262, 14 + star * 41 % 62, 1 + star % 3, "#ffffff", opacity=0.6)
    return drawing.emoji(60, 45, 60, "🔮").emoji(150, 45, 66, "🌟").emoji(240, 45, 60, "🔮")


def pictures():
    out = {f"Kelda/image/summons/{name}.png": icon(sign, 96) for name, sign in SIGNS.items()}
    return out | {
        "Kelda/image/summons/banner.png": banner(),
        "Kelda/image/effect/summon_circle.png": circle(),
        "Kelda/image/effect/summoner.png": icon("🧙‍♀️", 280),
        "Kelda/image/effect/summon_orb.png": icon("🔮", 84),
    }


# --- Effects

BEGIN = {"onStart": "visible:1"}


def ground(frames, turns):
    """Night, and the circle that turns in it."""
    return [
        shown("stage.png", at(0, x=0, y=0, alpha=0, **BEGIN), at(6, tween=1, alpha=1), at(frames)),
        shown(
            "summon_circle.png",
            at(0, x=0, y=0, scaleX=0.4, scaleY=0.4, alpha=0, rotation=0, **BEGIN),
            at(20, tween=1, scaleX=1, scaleY=1, alpha=0.8, rotation=40),
            at(frames, tween=1, rotation=360 * turns),
            Modulate=1,
        ),
        shown(
            "rays.png",
            at(0, x=0, y=0, scaleX=0.1, scaleY=0.1, alpha=0, delay=34, **BEGIN),
            at(30, tween=1, scaleX=1.3, scaleY=1.3, alpha=1),
            at(40, tween=1, scaleX=1.8, scaleY=1.8, alpha=0, onComplete="visible:0"),
            Modulate=1,
        ),
    ]


def socket(tag, place, count, scale):
    """It comes out of the middle."""
    x, y = place
    lands = round(FRAMES * (FIRST_LANDS + APART * (count - tag)))
    start = at(0, x=0, y=0, scaleX=0.1, scaleY=0.1, delay=lands - FLIGHT, **BEGIN)
    flight = at(FLIGHT, tween=1, x=x, y=y, scaleX=scale, scaleY=scale, onComplete="trigger:0")
    return shown("", start, flight, Tag=tag)


def draw(name, places, seconds, scale=1):
    frames = round(FRAMES * seconds)
    sockets = [socket(number, place, len(places), scale) for number, place in enumerate(places, 1)]
    return {name: element("Motion", {"name": name}, [*ground(frames, 1), *sockets, shown("", at(frames), Tag=0)])}


def result(name, places, scale=1):
    """What was drawn, for as long as the player looks at it."""
    frames = 900
    sockets = [
        shown("", at(0, x=x, y=y, scaleX=scale, scaleY=scale, **BEGIN), at(frames), Tag=number)
        for number, (x, y) in enumerate(places, 1)
    ]
    night = shown("stage.png", at(0, x=0, y=0, alpha=1, **BEGIN), at(frames))
    turning = shown(
        "summon_circle.png",
        at(0, x=0, y=0, scaleX=1, scaleY=1, alpha=0.5, rotation=0, **BEGIN),
        at(frames, tween=1, rotation=360),
        Modulate=1,
    )
    return {name: element("Motion", {"name": name, "state": "loop"}, [night, turning, *sockets])}


def keeper():
    """She breathes, and her orb floats."""
    body = shown(
        "summoner.png",
        at(0, x=0, y=140, scaleX=1, scaleY=1, **BEGIN),
        at(45, tween=1, x=0, y=140, scaleX=0.99, scaleY=1.02),
        at(45, tween=1, x=0, y=140, scaleX=1, scaleY=1),
        AnchorPoint="0.5:0",
    )
    orb = shown(
        "summon_orb.png",
        at(0, x=88, y=52, **BEGIN),
        at(45, tween=1, x=92, y=30),
        at(45, tween=1, x=88, y=52),
    )
    return {"npc_gacha": element("Motion", {"name": "npc_gacha", "state": "loop"}, [body, orb])}


def files():
    middle = [(0, -20)]
    ten = [(column * 215 - 430, line * 220 - 130) for line in range(2) for column in range(5)]
    six = [(0, -20), (-280, -130), (280, -130), (-280, 110), (280, 110), (0, 170)]
    motions = (
        draw("gacha_single", middle, 6.8, 1.6)
        | draw("gacha_6", six, 6.4, 1.2)
        | draw("gacha_10", ten, 5.2)
        | draw("gacha_multi", middle, 9.9, 1.6)
        | result("gacha_res_single", middle, 1.6)
        | result("gacha_res_6", six, 1.2)
        | result("gacha_res_10", ten)
        | keeper()
    )
    return {f"e/{name}.xml": document("Effects", [motion]) for name, motion in motions.items()}
