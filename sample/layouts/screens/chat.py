"""The chat above all screens: notices, one line, the whole window, and the sign of a guild war."""

from elements import GOLD, NOTHING, action_button, element, faces, file_of, group, picture, rich, row, text, toast

CHAT = 26000000
CAPTIONS = "Kelda/ko/image/mask/txt_chat_"
LINE = 720  # width of a message in the window


def clear_button(tag, x, y, size):
    return action_button(CHAT + tag, x, y, None, size, file_of(NOTHING), None, None, scaleAction=False)


def tab(tag, x, caption):
    over = element("SPRITE", normalImage=f"{CAPTIONS}{caption}.png", offsety=2)
    look = file_of("tab"), None, file_of("tab_selected")
    return action_button(CHAT + tag, x, 560, over, (180, 56), *look, scaleAction=False)


def notice_bar():
    back = picture(None, 640, 22, "blackpoint.png", scaleX=1280, scaleY=44, opacity=170)
    return group(10000, 640, 600, 1280, 44, back, text(9000, 640, 22, colour=GOLD), visible=False)


def strip():
    """In the corner that screens leave free."""
    return group(
        110000,
        370,
        18,
        740,
        36,
        picture(None, 370, 18, "blackpoint.png", scaleX=740, scaleY=36, opacity=150),
        picture(None, 24, 18, "icon_chat", scaleX=0.45, scaleY=0.45),
        rich(9000, 48, 14, 536, 34, ax=0),
        rich(9001, 592, 14, 144, 34, ax=0),
        clear_button(7901, 370, 18, (740, 36)),
        visible=False,
    )


def messages():
    message = rich(9000, 10, 40, LINE, 40, ax=0, ay=1)
    time = rich(9001, LINE + 40, 40, 150, 40, ax=0, ay=1)
    way = {"layout_direction": "vertical", "layout_verticalfillorder": "bottomup"}
    template = row(930, 40, message, time, panel=None)
    return element("TABLEVIEW", template, tag=650000, x=175, y=150, w=930, h=370, **way)


def window():
    """The lock hears touches after everything that stands before it here."""
    typed = element(
        "EDITBOX", tag=6003, x=732, y=92, w=744, h=42, fontSize=26, maxlength=140, filename=NOTHING
    )
    target = group(20000, 252, 92, 170, 56, text(9000, 85, 28, size=26))
    return group(
        120000,
        640,
        360,
        1280,
        720,
        picture(None, 640, 360, "blackpoint.png", scaleX=1280, scaleY=720, opacity=110),
        picture(None, 640, 310, "panel", size=(980, 530)),
        picture(None, 640, 335, "panel_dark", size=(950, 386)),
        picture(None, 732, 92, "input", size=(766, 56)),
        typed,
        clear_button(7909, 640, 360, (1280, 720)),
        tab(7903, 270, "all"),
        tab(7904, 455, "guild"),
        tab(7905, 640, "personal"),
        action_button(CHAT + 7902, 1096, 565, None, (56, 56), *faces("button_down")),
        action_button(CHAT + 7906, 252, 92, None, (170, 56), file_of("slot"), file_of("row_selected"), None),
        target,
        messages(),
        toast(100000, 640, 330),
        visible=False,
    )


def war_box():
    return group(
        30000,
        640,
        470,
        760,
        150,
        picture(8000, 380, 75, "war_sign"),
        picture(8001, 90, 75, "Kelda/image/mask/icon_contents_guildwar.png"),
        text(9000, 420, 100, size=44),
        text(9001, 420, 45, size=26),
        visible=False,
    )


def layouts():
    close = action_button(CHAT + 7900, 458, 680, None, (56, 56), *faces("button_close"))
    return {
        "NotificationUI.xml": group(
            10000,
            640,
            360,
            1280,
            720,
            strip(),
            window(),
            group(100000, 640, 360, 1280, 720, close, visible=False),
            war_box(),
            notice_bar(),
            text(9009, 0, 0, size=25, box=(LINE, 0), align="left", visible=False),
        )
    }
