"""The figures that stand in teams and fight: heroes with a body, arms and boots, monsters as they are.

All play the same motions: wait, run, attack, skill, hurt, win, die. At the event "hit" a blow or a spell lands.
"""

from tables import heroes

from .svg import CREAM, GOLD, Drawing
from .things import KIND_GROUNDS, WEAPON_SIGNS

INK = "#2a2033"

# A hero's boots stand on the figure's origin; everything else hangs on the body.
HERO = """
  <bone name="all"/>
  <bone name="back_boot" parent="all" x="-16" y="10"><display image="boot.png"/></bone>
  <bone name="boot" parent="all" x="18" y="9"><display image="boot.png"/></bone>
  <bone name="body" parent="all" y="44"><display image="body_{kind}.png"/></bone>
  <bone name="head" parent="body" y="62"><display image="head{id:03}.png"/></bone>
  <bone name="arm" parent="body" x="34" y="2" rotation="20"><display image="arm_{kind}.png" ax="0.3" ay="0.3"/></bone>
"""
MONSTER = """
  <bone name="all"/>
  <bone name="body" parent="all" y="62"><display image="head{id:03}.png" scaleX="-1"/></bone>
"""

# Frames with what changes there; bones that a figure lacks are left out.
MOTIONS = {
    "wait": (
        'frames="90" loop="true" blend="8"',
        {
            "body": ['frame="0" ease="inout"', 'frame="45" y="+3" ease="inout"', 'frame="90" y="+0"'],
            "head": [
                'frame="0" rotation="-2" ease="inout"',
                'frame="45" rotation="2" ease="inout"',
                'frame="90" rotation="-2"',
            ],
            "arm": [
                'frame="0" rotation="20" ease="inout"',
                'frame="45" rotation="12" ease="inout"',
                'frame="90" rotation="20"',
            ],
        },
    ),
    "run": (
        'frames="28" loop="true" blend="6"',
        {
            "back_boot": [
                'frame="0" x="-30" y="20"',
                'frame="14" x="24" y="10"',
                'frame="21" x="0" y="24"',
                'frame="28" x="-30" y="20"',
            ],
            "boot": [
                'frame="0" x="24" y="10"',
                'frame="7" x="0" y="24"',
                'frame="14" x="-30" y="20"',
                'frame="28" x="24" y="10"',
            ],
            "body": [
                'frame="0" rotation="8" ease="out"',
                'frame="7" y="+9" ease="in"',
                'frame="14" y="+0" ease="out"',
                'frame="21" y="+9" ease="in"',
                'frame="28" y="+0"',
            ],
            "arm": ['frame="0" rotation="-10"', 'frame="14" rotation="40"', 'frame="28" rotation="-10"'],
        },
    ),
    "attack": (
        'frames="40" blend="3"',
        {
            "all": [
                'frame="0" ease="in"',
                'frame="12" x="-10" ease="in"',
                'frame="19" x="34" event="hit"',
                'frame="26" ease="out"',
                'frame="40" x="0"',
            ],
            "body": ['frame="0"', 'frame="12" rotation="-12"', 'frame="19" rotation="18"', 'frame="40" rotation="0"'],
            "arm": [
                'frame="0" rotation="20"',
                'frame="12" rotation="-70"',
                'frame="19" rotation="95"',
                'frame="40" rotation="20"',
            ],
        },
    ),
    "skill": (
        'frames="70" blend="4"',
        {
            "all": [
                'frame="0" ease="out"',
                'frame="24" y="46" ease="in"',
                'frame="38" y="0" x="26" event="hit"',
                'frame="54"',
                'frame="70" x="0"',
            ],
            "body": [
                'frame="0"',
                'frame="24" scaleX="1.12" scaleY="1.12"',
                'frame="38" rotation="16"',
                'frame="70" rotation="0" scaleX="1" scaleY="1"',
            ],
            "arm": [
                'frame="0" rotation="20"',
                'frame="24" rotation="-120"',
                'frame="38" rotation="100"',
                'frame="70" rotation="20"',
            ],
        },
    ),
    "hurt": (
        'frames="20" blend="2"',
        {
            "all": ['frame="0" ease="out"', 'frame="5" x="-16" rotation="-9"', 'frame="20" x="0" rotation="0"'],
            "body": ['frame="0" g="110" b="110"', 'frame="14"', 'frame="20" g="255" b="255"'],
            "head": ['frame="0" g="110" b="110"', 'frame="14"', 'frame="20" g="255" b="255"'],
        },
    ),
    "win": (
        'frames="48" loop="true" blend="6"',
        {
            "all": ['frame="0" ease="out"', 'frame="14" y="26" ease="in"', 'frame="28" y="0"', 'frame="48"'],
            "arm": [
                'frame="0" rotation="-60"',
                'frame="14" rotation="-100"',
                'frame="28" rotation="-60"',
                'frame="48"',
            ],
        },
    ),
    "die": (
        'frames="56" blend="4"',
        {
            "all": [
                'frame="0" ease="in"',
                'frame="24" rotation="-88" x="-30" y="14"',
                'frame="38" ease="in"',
                'frame="56" opacity="0"',
            ],
        },
    ),
}


def boot():
    return Drawing(40, 26).path("M8 3 H24 V11 Q38 12 37 23 H5 Z", ("#8a5a3c", "#54321f"), INK, 2.5)


def body(kind):
    """A tunic in the colour of the hero's kind."""
    drawing = Drawing(84, 76).path("M24 6 Q42 0 60 6 L76 66 Q42 78 8 66 Z", KIND_GROUNDS[kind], INK, 3)
    drawing.path("M30 5 L42 24 L54 5", edge=CREAM, thick=4)
    return drawing.path("M15 44 Q42 52 69 44", edge="#4a3020", thick=8).circle(42, 48, 6, GOLD, INK, 2)


def arm(kind):
    """The hand is where the arm's picture turns."""
    drawing = Drawing(100, 100).emoji(52, 46, 72, WEAPON_SIGNS[kind])
    return drawing.circle(30, 70, 11, ("#ffe0c2", "#f0b88e"), INK, 2.5)


def fighters():
    return heroes.collectable(), heroes.foes()


def pictures():
    out = {"boot": boot()}
    for kind in KIND_GROUNDS:
        out |= {f"body_{kind}": body(kind), f"arm_{kind}": arm(kind)}
    for group, size in zip(fighters(), (104, 128)):
        for fighter in group:
            out[f"head{fighter.id:03}"] = Drawing(size, size).emoji(size / 2, size / 2, size * 0.96, fighter.face)
    return {f"a/{name}.png": drawing for name, drawing in out.items()}


def motion(name, places):
    about, tracks = MOTIONS[name]
    lines = [f'  <motion name="{name}" {about}>']
    for bone, keys in tracks.items():
        if bone not in places:
            continue
        lines.append(f'    <track bone="{bone}">')
        for key in keys:
            for rise in (0, 3, 9):  # heights are told from where the bone rests
                key = key.replace(f'"+{rise}"', f'"{places[bone] + rise}"')
            lines.append(f"      <key {key}/>")
        lines.append("    </track>")
    return "\n".join(lines + ["  </motion>"])


def fighter_name(fighter):
    return f"char{fighter.id:03}"


def figure(fighter, bones, places, name=None):
    motions = "\n".join(motion(name, places) for name in MOTIONS)
    body = bones.format(id=fighter.id, kind=fighter.kind)
    return f'<armature name="{name or fighter_name(fighter)}">{body}{motions}\n</armature>\n'


def files():
    ours, foes = fighters()
    hero_places = {"all": 0, "back_boot": 10, "boot": 9, "body": 44, "head": 62, "arm": 2}
    out = {f"a/char{hero.id:03}.csb": figure(hero, HERO, hero_places) for hero in ours}
    foe_places = {"all": 0, "body": 62}
    out |= {f"a/char{foe.id:03}.csb": figure(foe, MONSTER, foe_places) for foe in foes}
    # A raid boss waits for its guild in a file of its own.
    first_forms = {boss.id for boss in heroes.raid_bosses()}
    for foe in foes:
        if foe.id in first_forms:
            name = f"{fighter_name(foe)}wait"
            out[f"a/{name}.csb"] = figure(foe, MONSTER, foe_places, name)
    return out
