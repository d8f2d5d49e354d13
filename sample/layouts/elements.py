"""The words that layouts are described with.

Tags are the numbers that the screens use; a button's is its menu's and its own, 22007002. Places are the middle of an
element, counted from the bottom left corner of what it stands in. Texts that begin with "ui." come from the string
table; captions of buttons are pictures of words, see ../look/words/.
"""

from xml.etree import ElementTree

LOOK = "Kelda/image/ui/"
NOTHING = "zeropoint.png"
CREAM, GOLD, GREY, GREEN, RED = (248, 255, 220), (255, 215, 108), (168, 174, 192), (155, 239, 122), (255, 150, 134)
INK = (60, 50, 30)

# Tags of one kind: name, first, count, step
FAMILIES = (
    ("TAG_EDITBOX_", 6000, 3, 1),
    ("TAG_BUTTON", 7002, 20, 1),
    ("TAG_SPRITE_", 8000, 40, 1),
    ("TAG_TEXT_", 9000, 20, 1),
    ("TAG_DLG_", 10000, 30, 10000),
    ("TAG_TABLEVIEW", 500000, 5, 10000),
    ("TAG_POPUP_TABLEVIEW", 550000, 10, 10000),
    ("TAG_MENU_", 2000000, 20, 1000000),
    ("TAG_NOTIFICATION_EDITBOX_", 6003, 3, 1),
    ("TAG_NOTIFICATION_BUTTON", 7900, 9, 1),
    ("TAG_NOTIFICATION_TABLEVIEW", 650000, 5, 10000),
)
SINGLE = {
    7000: "TAG_BUTTON_BACK_SCENE",
    7001: "TAG_BUTTON_CLOSE",
    1000000: "TAG_MENU_TOP",
    22000000: "TAG_MENU_POPUP",
    23000000: "TAG_MENU_RIGHTTOP",
    24000000: "TAG_MENU_SIDETOP",
    25000000: "TAG_MENU_EVENTLOCK",
    26000000: "TAG_NOTIFICATION_MENU",
    7909: "TAG_NOTIFICATION_EVENTLOCK",
    26000001: "TAG_PARALLAXNODE",
}


def tag_name(tag):
    if tag in SINGLE:
        return SINGLE[tag]
    for stem, first, count, step in FAMILIES:
        if first <= tag < first + count * step and (tag - first) % step == 0:
            return f"{stem}{(tag - first) // step + 1}"
    raise ValueError(f"no element can have the tag {tag}")


def element(kind, *children, tag=None, **attributes):
    """Attributes that are None are left out."""
    out = ElementTree.Element(kind)
    if tag is not None:
        out.set("tag", tag_name(tag))
    for name, value in attributes.items():
        if value is not None:
            out.set(name, str(value).lower() if isinstance(value, bool) else str(value))
    out.extend(flat(children))
    return out


def flat(children):
    for child in children:
        if isinstance(child, (list, tuple)):
            yield from flat(child)
        elif child is not None:
            yield child


def document(content):
    root = element("ROOT", content)
    ElementTree.indent(root)
    return ElementTree.tostring(root, encoding="unicode") + "\n"


def file_of(name):
    """Names without a folder are pieces of the interface."""
    return name if "/" in name or "." in name else f"{LOOK}{name}.png"


def coloured(colour):
    return dict(zip(("colorR", "colorG", "colorB"), colour))


# --- Pictures and texts


def picture(tag, x, y, name=NOTHING, size=None, **look):
    """With a size it is stretched, and its edge stays as it is."""
    stretched = {"pattern": 9, "size": 20, "w": size[0], "h": size[1]} if size else {}
    return element("SPRITE", tag=tag, filename=file_of(name), x=x, y=y, **stretched, **look)


def toned(tag, x, y, name=NOTHING, **look):
    """A picture that the screen can turn grey."""
    return element("EFFSPRITE", tag=tag, filename=file_of(name), x=x, y=y, **look)


def text(tag, x, y, words="", size=24, box=None, align="center", valign="center", colour=CREAM, **look):
    """A box limits the lines: (width, height), a height of 0 is as high as needed."""
    words = f"@+id/{words}" if words.startswith("ui.") else words
    width, height = box or (0, 0)
    boxed = {"w": width, "h": height, "alignment": align, "valignment": valign} if box else {}
    return element("LABEL", tag=tag, text=words, x=x, y=y, fontSize=size, **boxed, **coloured(colour), **look)


def rich(tag, x, y, width, height=40, **look):
    """Words in several colours, which the screen fills in."""
    return element("RICHTEXT", tag=tag, x=x, y=y, w=width, h=height, **look)


def group(tag, x, y, width, height, *children, panel=None, **look):
    if panel:
        look |= {"filename": file_of(panel), "pattern": 9, "size": 20}
    else:
        look |= {"filename": NOTHING, "pattern": 1}
    return element("DIALOG", children, tag=tag, x=x, y=y, w=width, h=height, **look)


def toast(tag, x, y, width=620):
    """Words that come for a moment."""
    words = text(9000, width // 2, 40, box=(width - 40, 70), size=22)
    return group(tag, x, y, width, 80, words, panel="notice", visible=False, zorder=50)


# --- Buttons


def button(tag, x, y, caption=None, size=(180, 64), colour="blue", icon=None, **look):
    """The caption is a picture of words (a new one is a line in ../look/words/), or an icon is shown instead."""
    shown = f"Kelda/ko/image/button/{caption}.png" if caption else icon and file_of(icon)
    over = element("SPRITE", normalImage=shown, offsety=3) if shown else None
    return action_button(tag, x, y, over, size, *faces(f"button_{colour}"), **look)


def faces(name):
    """Normal, pressed and disabled."""
    return [file_of(name + state) for state in ("", "_pressed", "_disabled")]


def tab(tag, x, y, caption, size=(190, 60)):
    """The one that is disabled is the one that is open."""
    over = element("SPRITE", normalImage=f"Kelda/ko/image/button/{caption}.png")
    return action_button(tag, x, y, over, size, file_of("tab"), None, file_of("tab_selected"), scaleAction=False)


def plate(tag, x, y, size, normal="row", chosen="row_selected", **look):
    """A panel that can be pressed; what it says stands over it."""
    return action_button(tag, x, y, None, size, file_of(normal), file_of(chosen), None, scaleAction=False, **look)


def action_button(tag, x, y, over, size, normal, pressed, disabled, **look):
    menu, own = tag // 1000000 * 1000000, tag % 1000000
    shown = {"normalImage": normal, "selectedImage": pressed, "disableImage": disabled}
    pictures = element("MENUITEMSPRITE", over, tag=own, w=size[0], h=size[1], action=2, **shown)
    return element("ACTIONBUTTON", pictures, tag=menu, x=x, y=y, **look)


def sign(tag, x, y, name, **look):
    """A square button: close, back, plus, minus, left, right, menu, info, refresh."""
    menu, own = tag // 1000000 * 1000000, tag % 1000000
    states = dict(zip(("normalImage", "selectedImage", "disabledImage"), faces(f"button_{name}")))
    return element("MENU", element("MENUITEMSPRITE", tag=own, **states), tag=menu, x=x, y=y, **look)


def clear(tag, x, y, width, height, name=NOTHING, **look):
    """Nothing to be seen, but it can be pressed, or it keeps presses from what lies below."""
    menu, own = tag // 1000000 * 1000000, tag % 1000000
    item = element("MENUITEMSPRITE", tag=own, normalImage=name, selectedImage=name)
    return element("MENU", item, tag=menu, x=x, y=y, scaleX=width, scaleY=height, **look)


# --- Input and lists


def input_box(tag, x, y, width, size=24, maxlength=40, **look):
    look |= coloured(CREAM)
    return element("EDITBOX", tag=tag, x=x, y=y, w=width, h=56, fontSize=size, maxlength=maxlength, **look)


def table(tag, x, y, width, height, row):
    """One row serves as the template of all."""
    way = {"layout_direction": "vertical", "layout_verticalfillorder": "topdown"}
    return element("TABLEVIEW", row, tag=tag, x=x - width // 2, y=y - height // 2, w=width, h=height, **way)


def table_or_words(tag, x, y, width, height, row):
    """Its first row covers the words that tell that there is none."""
    words = text(None, x, y + height // 2 - 44, "ui.list.empty", size=20, colour=GREY)
    return [words, table(tag, x, y, width, height, row)]


def scrolling(children):
    """Buttons that move under the finger: a drag that begins on one doesn't press it."""
    parts = list(flat(children))
    for part in parts:
        for pressed in part.iter("ACTIONBUTTON"):
            pressed.set("sensitive", "true")
    return parts


def row(width, height, *children, panel="row"):
    """Rows stand four points apart."""
    back = picture(None, width // 2, height // 2, panel, size=(width - 4, height - 4)) if panel else None
    return element("DIALOG", back, scrolling(children), tag=10000, filename=NOTHING, pattern=1, w=width, h=height)


def scroll(tag, x, y, width, height, inner_height, content):
    """A window on something higher."""
    inside = element("LAYOUT", scrolling([content]), tag=tag, w=width, h=inner_height)
    room = {"w": width, "h": height, "inner_w": width, "inner_h": inner_height}
    return element("SCROLLVIEW", inside, tag=tag, x=x - width // 2, y=y - height // 2, direction="vertical", **room)


def long_text(tag, x, y, width, height, size=22, colour=CREAM, align="left", **look):
    return element(
        "TEXT_TABLEVIEW",
        tag=tag,
        x=x - width // 2,
        y=y - height // 2,
        w=width,
        h=height,
        fontSize=size,
        line_h=size + 8,
        alignment=align,
        layout_direction="vertical",
        **coloured(colour),
        **look,
    )


# --- Things that many screens show


def reward_box(tag, x, y, scale=1, **look):
    """An item, a hero or any other point with its number below: 120 x 150."""
    return group(tag, x, y, 120, 150, reward_parts(60, 90), scaleX=scale, scaleY=scale, **look)


def reward_parts(x, y, count=True, **number):
    return [
        picture(8004, x, y, "slot", size=(108, 108)),
        picture(8000, x, y),
        picture(8001, x, y),
        picture(8002, x, y - 44),  # stars, or what kind of item it is
        picture(8003, x, y),
        text(9000, x, y - 72, size=22, **number) if count else None,
    ]


def hero_box(tag, x, y, scale=1, press=None, *marks, **look):
    """A hero as `ui::showHero` fills it: 120 x 140. With the tag of a button it can be pressed."""
    under = plate(press, 60, 72, (116, 116), "slot", "slot", sensitive=True) if press else None
    parts = [picture(8000, 60, 72), picture(8001, 60, 72), picture(8002, 60, 18), text(9004, 28, 118, size=20)]
    return group(tag, x, y, 120, 140, under, parts, marks, scaleX=scale, scaleY=scale, **look)


def player_parts(x, y, name_width=240):
    """A player as `ui::showPlayer` fills it: face, frame and level, and the name on their right."""
    return [
        picture(8000, x, y, scaleX=0.6, scaleY=0.6),
        picture(8001, x, y, scaleX=0.6, scaleY=0.6),
        text(9000, x, y - 23, size=17),
        text(9001, x + 48 + name_width // 2, y, size=22, box=(name_width, 30), align="left"),
    ]


# --- Popups

POPUP = 22000000


def popup(width, height, *children, title=None, close=True, panel="panel", action=1):
    """Over a dimmed screen. With `close` it has a cross, and a press beside it closes it as well."""
    head = text(None, width // 2, height - 42, title, size=32, colour=GOLD) if title else None
    cross = sign(POPUP + 7001, width - 44, height - 44, "close", zorder=5) if close else None
    dialog = element(
        "MENUITEMDIALOG",
        head,
        children,
        cross,
        tag=7001 if close else 7000,
        filename=file_of(panel),
        pattern=9,
        size=20,
        w=width,
        h=height,
    )
    return element("MENU", dialog, tag=POPUP, x=640, y=360, bgOpacity=150, action=action)
