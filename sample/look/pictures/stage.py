"""The stage on which a new hero appears: the strip of the hero's first skill, the burst of light, the ranks as stars."""

from tables import heroes
from tables.xml import document, element

from .svg import EDGE, GOLD, Drawing, icon, star
from .things import KIND_GROUNDS, SKILL_SIGNS

FOLDER = "Kelda/image/effect/"
RANKS = (10, 20, 24, 28, 32, 36, 40)  # tag of the first of four pictures for each rank


def strip(hero):
    """Across the whole screen, with lines of speed."""
    light, dark = KIND_GROUNDS[hero.kind]
    drawing = Drawing(1280, 300).path("M0 40 L1280 0 V260 L0 300 Z", (light, dark), GOLD, 6)
    for line in range(14):
        x, y = line * 397 % 1180, 46 + line * 61 % 200
        drawing.box(x, y, 90 + line * 37 % 160, 4, "#ffffff", 2, opacity=0.35)
    drawing.emoji(900, 150, 170, SKILL_SIGNS[hero.kind], 0.9)
    return drawing.emoji(470, 150, 230, hero.face)


def backdrop():
    drawing = Drawing(1280, 1000).box(0, 0, 1280, 1000, "#0d1120")
    drawing.add(
        '<radialGradient id="light" cx="640" cy="470" r="620" gradientUnits="userSpaceOnUse">'
        '<stop offset="0" stop-color="#4a5da8"/><stop offset="1" stop-color="#0d1120"/></radialGradient>'
    )
    return drawing.add('<rect width="1280" height="1000" fill="url(#light)"/>')


def pictures():
    out = {f"active{hero.id:03}.png": strip(hero) for hero in heroes.collectable()}
    out |= {
        "stage.png": backdrop(),
        "rank_star.png": Drawing(48, 48).path(**star(24, 25, 21)),
        "double.png": Drawing(90, 60).path(**star(45, 30, 30, "#ff7a5c", "#7a2418")).text(45, 40, 30, "x2"),
        "month_done.png": icon("🗓️", 190).emoji(150, 150, 80, "🏆"),
        "flash.png": Drawing(300, 300).circle(150, 150, 140, "#fffbe6", opacity=0.5).circle(150, 150, 90, "#ffffff"),
        "slash.png": Drawing(900, 40).path("M0 20 Q450 -14 900 20 Q450 54 0 20 Z", "#fffbe6", EDGE, 0),
    }
    return {FOLDER + name: drawing for name, drawing in out.items()}


# --- Effect files; manager/EffectFile.md describes them


def at(frames, **change):
    return element("Keyframe", {"frameCount": frames} | change)


def shown(picture, *keys, **more):
    """The first keyframe makes it visible."""
    named = {"bitmapData": picture} if picture else {}
    return element("node", named | more, keys)


def skill_motion(hero):
    begin = {"onStart": "visible:1"}
    return element(
        "Motion",
        {"name": f"active_char{hero.id:03}"},
        [
            shown(
                f"active{hero.id:03}.png",
                at(0, x=-1300, y=20, **begin),
                at(8, tween=1, x=0, y=0),
                at(24, tween=1, x=30, y=0),
                at(8, tween=1, x=1330, y=-20, onComplete="visible:0"),
            ),
            shown(
                "slash.png",
                at(0, x=0, y=0, scaleX=0, scaleY=1, rotation=-24, delay=30, **begin),
                at(5, tween=1, scaleX=1.7, scaleY=2),
                at(9, tween=1, scaleX=2.2, scaleY=0, onComplete="visible:0"),
                Modulate=1,
            ),
        ],
    )


def rank_marks():
    """Stars along the left edge of the hero's picture, each with a ring and two sparks."""
    for rank, tag in enumerate(RANKS):
        place = {"x": -186, "y": -270 + 44 * rank}
        start = {"delay": 56 + 4 * rank, "onStart": "visible:1"}
        yield shown(
            "rank_star.png",
            at(0, **place, scaleX=0, scaleY=0, **start),
            at(6, tween=1, scaleX=1.5, scaleY=1.5),
            at(4, tween=1, scaleX=1, scaleY=1),
            Tag=tag,
        )
        yield shown(
            "ring.png",
            at(0, **place, scaleX=0.1, scaleY=0.1, alpha=1, **start),
            at(10, tween=1, scaleX=0.6, scaleY=0.6, alpha=0, onComplete="visible:0"),
            Tag=tag + 1,
            Modulate=1,
        )
        for number, way in enumerate((-40, 40)):
            yield shown(
                "spark.png",
                at(0, **place, scaleX=0.5, scaleY=0.5, alpha=1, **start),
                at(10, tween=1, x=place["x"] + way, y=place["y"] - 16, alpha=0, onComplete="visible:0"),
                Tag=tag + 2 + number,
                Modulate=1,
            )


def summons_motion():
    """Node 1 takes the hero's picture; 2 and 3 carry what glows behind and before it; 110 to 112 are the stage."""
    begin = {"onStart": "visible:1"}
    return element(
        "Motion",
        {"name": "effect_char_summons_star5"},
        [
            shown("stage.png", at(0, x=0, y=0, alpha=0, **begin), at(8, tween=1, alpha=1), Tag=110),
            shown("", at(0, x=0, y=-40, **begin), Tag=2),
            shown(
                "ring.png",
                at(0, x=0, y=-40, scaleX=0.2, scaleY=0.2, alpha=1, delay=6, **begin),
                at(24, tween=1, scaleX=5, scaleY=5, alpha=0, onComplete="visible:0"),
                Tag=111,
                Modulate=1,
            ),
            shown("", at(0, x=0, y=-40, scaleX=0.92, scaleY=0.92, **begin), Tag=1),
            shown("", at(0, x=0, y=-40, **begin), Tag=3),
            shown(
                "flash.png",
                at(0, x=0, y=-40, scaleX=0, scaleY=0, alpha=1, delay=4, **begin),
                at(10, tween=1, scaleX=5, scaleY=5, alpha=1),
                at(20, tween=1, scaleX=6, scaleY=6, alpha=0, onComplete="visible:0"),
                Tag=112,
            ),
            *rank_marks(),
            shown("", at(100), Tag=0),  # what the screens add moves until then
        ],
    )


def files():
    return {
        "e/eff_active.xml": document("Effects", map(skill_motion, heroes.collectable())),
        "e/effect_char_summons.xml": document("Effects", [summons_motion()]),
    }
