"""Panels, buttons, bars, checks and arrows: Kelda/image/ui/.

The pieces named panel_*, button_* and tab_* may be stretched with an edge of 20 points.
"""

from .svg import CREAM, EDGE, GOLD, NIGHT, PANEL, PANEL_DARK, PANEL_LIGHT, Drawing, star

FOLDER = "Kelda/image/ui/"

# name -> fill, edge
PANELS = {
    "panel": (PANEL, GOLD),
    "panel_light": (PANEL_LIGHT, "#7f8db5"),
    "panel_dark": (PANEL_DARK, "#3c4868"),
    "row": (("#2a3a57", "#25344e"), "#46537a"),
    "row_selected": (("#5a6ea3", "#3d4f80"), GOLD),
    "slot": (("#10141f", "#1a2032"), "#55628a"),
    "input": (("#0e121d", "#171d2e"), "#55628a"),
    "bubble": (("#fdf8e4", "#e9dfbd"), "#7a6236"),
    "notice": (("#5b2330", "#3a1622"), "#e58a7a"),
}

BUTTONS = {
    "gold": ("#ffd76c", "#d8861c"),
    "blue": ("#6fb6f5", "#2a5fb3"),
    "green": ("#8bda72", "#2e8a40"),
    "red": ("#f58a78", "#ad302d"),
}
STATES = {"": 0, "_pressed": 1, "_disabled": 2}
GREY = ("#6c7386", "#474d5e")

BUTTON_SIZES = {"": (80, 64), "_small": (130, 52), "_medium": (190, 64), "_large": (280, 76)}

# Signs on the square buttons, drawn in a field of 64 x 64.
SIGNS = {
    "back": "M40 16 L22 32 L40 48 M24 32 H50",
    "close": "M20 20 L44 44 M44 20 L20 44",
    "plus": "M32 16 V48 M16 32 H48",
    "minus": "M16 32 H48",
    "left": "M40 14 L22 32 L40 50",
    "right": "M24 14 L42 32 L24 50",
    "up": "M14 40 L32 22 L50 40",
    "down": "M14 24 L32 42 L50 24",
    "check": "M15 33 L27 45 L49 20",
    "menu": "M16 20 H48 M16 32 H48 M16 44 H48",
    "info": "M32 28 V46 M32 17 V18",
    "refresh": "M46 24 A17 17 0 1 0 49 36 M48 14 V25 H37",
}

BARS = {
    "green": ("#6fc24c", "#256f27"),
    "blue": ("#8fd0ff", "#2b6fc4"),
    "gold": ("#ffe38a", "#d98c1d"),
    "red": ("#ff9a86", "#c0342f"),
    "purple": ("#dca0ff", "#7a35b0"),
}


def panel(fill, edge):
    drawing = Drawing(80, 80).box(2, 2, 76, 76, EDGE, 14).box(4, 4, 72, 72, fill, 12, edge, 2)
    return drawing.box(8, 8, 64, 2, "#ffffff", 1, opacity=0.10)


def halo():
    """Lies over what waits to be taken, which must stay readable."""
    return Drawing(80, 80).box(4, 4, 72, 72, "#ffe9a8", 12, opacity=0.3).box(4, 4, 72, 72, "none", 12, "#ffd75e", 6)


def button_face(drawing, width, height, colours, state):
    top, bottom = GREY if state == 2 else colours
    if state == 1:
        top, bottom = bottom, top
    sink = 3 if state == 1 else 0
    drawing.box(1, 1, width - 2, height - 2, EDGE, 14)
    drawing.box(3, 3 + sink, width - 6, height - 9, (top, bottom), 12, "#fff6d0" if state == 0 else "#2a3147", 1.5)
    if state == 0:
        drawing.box(9, 7, width - 18, (height - 9) * 0.34, "#ffffff", 8, opacity=0.22)
    return drawing


def button(width, height, colours, state):
    return button_face(Drawing(width, height), width, height, colours, state)


def sign_button(sign, state):
    colours = BUTTONS["red"] if sign == "close" else BUTTONS["blue"]
    drawing = button(64, 64, colours, state)
    sink = 2 if state == 1 else -1
    drawing.add(f'<g transform="translate(32 {32 + sink}) scale(0.72) translate(-32 -32)">')
    drawing.path(SIGNS[sign], edge=EDGE, thick=13).path(SIGNS[sign], edge=CREAM if state != 2 else "#a8aec0", thick=7)
    return drawing.add("</g>")


def tab(selected):
    fill = PANEL_LIGHT if selected else PANEL_DARK
    drawing = Drawing(80, 60).path(
        "M2 60 V18 Q2 2 18 2 H62 Q78 2 78 18 V60 Z", fill, GOLD if selected else "#3c4868", 2
    )
    return drawing.box(14, 6, 52, 3, GOLD, 1) if selected else drawing


def check(on):
    drawing = Drawing(48, 48).box(3, 3, 42, 42, PANEL_DARK, 10, "#7f8db5", 3)
    return drawing.path("M12 25 L21 34 L37 14", edge="#9bef7a", thick=7) if on else drawing


def bar(width, height, colours):
    return (
        Drawing(width, height)
        .box(0, 0, width, height, colours, height / 2)
        .box(4, height * 0.18, width - 8, height * 0.25, "#ffffff", height / 8, opacity=0.35)
    )


def bar_back(width, height):
    return Drawing(width, height).box(1, 1, width - 2, height - 2, ("#0a0d16", "#1b2134"), height / 2, "#55628a", 2)


def dot(colour):
    return Drawing(24, 24).circle(12, 12, 9, colour, EDGE, 3).circle(9.5, 9, 2.8, "#ffffff", opacity=0.6)


def title_bar():
    drawing = Drawing(1280, 90).box(0, 0, 1280, 84, ("#2b3552", "#171d30"))
    return drawing.box(0, 82, 1280, 3, GOLD).box(0, 85, 1280, 5, "#000000", opacity=0.35)


def pictures():
    out = {}
    for name, (fill, edge) in PANELS.items():
        out[name] = panel(fill, edge)
    for state, number in STATES.items():
        for colour, colours in BUTTONS.items():
            for size, (width, height) in BUTTON_SIZES.items():
                out[f"button_{colour}{size}{state}"] = button(width, height, colours, number)
        for sign in SIGNS:
            out[f"button_{sign}{state}"] = sign_button(sign, number)
    for colour, colours in BARS.items():
        out[f"bar_{colour}"] = bar(300, 22, colours)
    out |= {
        "halo": halo(),
        "tab": tab(False),
        "tab_selected": tab(True),
        "check_off": check(False),
        "check_on": check(True),
        "bar_back": bar_back(306, 28),
        "title_bar": title_bar(),
        # Red and blue titles are read on its light part, orange and pale words below.
        "war_sign": Drawing(760, 150)
        .box(2, 2, 756, 146, PANEL_DARK, 14, GOLD, 3)
        .box(170, 14, 500, 70, PANELS["bubble"][0], 10),
        "line": Drawing(400, 4).box(0, 1, 400, 2, "#7f8db5", 1, opacity=0.6),
        "red_dot": dot("#ff4b3e"),
        "green_dot": dot("#6fe05a"),
        "star_on": Drawing(40, 40).path(**star(20, 21, 18)),
        "star_off": Drawing(40, 40).path(**star(20, 21, 18, "#2b3247", "#55628a")),
        "road": Drawing(18, 14).add(f'<ellipse cx="9" cy="7" rx="7" ry="5" fill="{CREAM}" stroke="{EDGE}" stroke-width="2"/>'),
        "lock": Drawing(48, 56)
        .path("M14 26 V17 A10 10 0 0 1 34 17 V26", edge="#c7cede", thick=6)
        .box(6, 25, 36, 28, ("#d6dbe8", "#7d8499"), 6, EDGE, 2)
        .circle(24, 38, 5, NIGHT),
        "shadow": Drawing(120, 40).add('<ellipse cx="60" cy="20" rx="58" ry="18" fill="#000000" opacity="0.35"/>'),
    }
    named = {FOLDER + name + ".png": drawing for name, drawing in out.items()}
    return named | fixed()


def for_locales(name, drawing):
    return {f"Kelda/{locale}/image/{name}": drawing for locale in ("en", "ko")}


def fixed():
    """Pictures of the interface whose names the screens themselves know."""
    spinner = Drawing(96, 96)
    for spoke in range(8):
        spinner.add(
            f'<rect x="43" y="6" width="10" height="26" rx="5" fill="{CREAM}" opacity="{0.2 + spoke * 0.11:.2f}" transform="rotate({spoke * 45} 48 48)"/>'
        )
    deco = (
        Drawing(1022, 594).box(2, 2, 1018, 590, PANEL, 18, GOLD, 3).box(12, 12, 998, 570, "none", 12, "#7f8db5", 1, 0.5)
    )
    inner = Drawing(1022, 594).box(2, 2, 1018, 590, PANEL_DARK, 14, "#3c4868", 2)
    rating = Drawing(80, 96).box(2, 2, 76, 92, "#1f7a3a", 6, "#ffffff", 3).text(40, 62, 40, "ALL", "#ffffff", thick=0)
    return (
        {
            "zeropoint.png": Drawing(1, 1),
            "blackpoint.png": Drawing(1, 1).box(0, 0, 1, 1, "#000000"),
            "topbottomscreenbar.png": Drawing(1280, 120).box(0, 0, 1280, 120, "#000000"),
            "icon.png": Drawing(128, 128).box(2, 2, 124, 124, PANEL, 28, GOLD, 5).emoji(64, 64, 88, "🏰"),
            "Kelda/image/loading.png": spinner,
            "Kelda/image/patch_bar.png": bar(1050, 20, BARS["gold"]),
            "Kelda/image/black_edit.png": panel(*PANELS["input"]),
            "Kelda/image/bg_pattern_deco_1022x594.png": deco,
            "Kelda/image/bg_pattern_deco_innerbg_1022x594.png": inner,
            "Kelda/image/characterlist_bar.png": bar(220, 14, BARS["green"]),
            "Kelda/image/result_pieceitem_bar.png": bar(110, 12, BARS["blue"]),
            "Kelda/image/mask/bar_character_gorw.png": bar(420, 22, BARS["green"]),
            "Kelda/image/mask/collection_progress_bar.png": bar(420, 22, BARS["gold"]),
            "Kelda/image/mask/collection_progress_bar_7star.png": bar(560, 22, BARS["gold"]),
            "Kelda/image/lua/hpBG.png": bar_back(306, 28),
            "Kelda/image/lua/BR_expBar.png": bar(160, 14, BARS["green"]),
        }
        | for_locales("grac.png", rating)
        | for_locales("gracnotice.png", Drawing(600, 60).text(300, 40, 24, "A game for everybody · 전체 이용가"))
        | {f"Kelda/image/lua/raidHP{line}.png": bar(700, 30, list(BARS.values())[line % 5]) for line in range(1, 11)}
        | {
            f"Kelda/image/mask/icon_light_{name}.png": dot(colour)
            for name, colour in {"green": "#6fe05a", "yellow": "#ffd34d", "red": "#ff4b3e", "black": "#3a4156"}.items()
        }
    )
