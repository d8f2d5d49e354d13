"""The mail box, the friends screen, and writing to others."""

from elements import (
    GOLD,
    GREEN,
    GREY,
    POPUP,
    button,
    element,
    group,
    hero_box,
    input_box,
    long_text,
    picture,
    player_parts,
    popup,
    reward_parts,
    rich,
    row,
    sign,
    tab,
    table,
    table_or_words,
    text,
    toast,
)

WIDTH = 1160
BAR, CELL, PAGE = 2000000, 3000000, 4000000


def tabs(first, captions, dots):
    """Over the panel. The dots tell of news."""
    places = [168 + 220 * place for place in range(len(captions))]
    return [
        [tab(first + place, places[place], 556, caption, size=(212, 60)) for place, caption in enumerate(captions)],
        [picture(8000 + dot, places[dot] + 92, 578, "red_dot", visible=False, zorder=5) for dot in range(dots)],
    ]


# --- The mail box


def gift():
    height = 136

    def thing(number):
        return group(number * 10000, 420 + number * 92, 68, 120, 150, reward_parts(60, 90), scaleX=0.72, scaleY=0.72)

    return row(
        WIDTH - 40,
        height,
        text(9002, 235, 96, size=20, box=(430, 76), align="left", colour=GOLD),
        text(9000, 235, 46, size=18, box=(430, 26), align="left"),
        text(9001, 235, 22, size=17, box=(430, 24), align="left", colour=GREY),
        [thing(number) for number in range(1, 6)],
        text(9003, 1030, 104, size=16, box=(170, 46), colour=GREEN),
        button(CELL + 7002, 1030, 46, "take", size=(150, 58), colour="gold"),
        picture(8004, (WIDTH - 40) // 2, height // 2, "panel_dark", size=(WIDTH - 46, height - 6), opacity=150, zorder=4),
        picture(8005, 1030, 68, "check_on", scaleX=1.4, scaleY=1.4, zorder=5),
    )


def letter():
    height = 176
    return row(
        WIDTH - 40,
        height,
        picture(8000, 70, height // 2, scaleX=0.8, scaleY=0.8),
        picture(8001, 70, height // 2, scaleX=0.8, scaleY=0.8),
        text(9000, 350, height - 24, size=19, box=(420, 28), align="left", colour=GOLD),
        text(9001, 770, height - 24, size=17, box=(360, 26), align="right", colour=GREY),
        text(9002, 545, 72, size=18, box=(810, 130), align="left"),
        button(CELL + 7003, 1040, height // 2, "mail_answer", size=(140, 58)),
        button(CELL + 7004, 1040, height // 2, "mail_answer", size=(140, 58), visible=False),
    )


def mail_list():
    return group(
        10000,
        640,
        265,
        WIDTH,
        520,
        picture(None, WIDTH // 2, 260, "panel", size=(WIDTH, 520)),
        table_or_words(500000, WIDTH // 2, 300, WIDTH - 40, 410, gift()),
        table(510000, WIDTH // 2, 300, WIDTH - 40, 410, letter()),
        text(9004, 350, 62, size=20, box=(640, 28), align="left"),
        text(9005, 350, 34, size=18, box=(640, 26), align="left", colour=GREY),
        button(BAR + 7006, 1010, 48, "mail_take_all", size=(230, 66), colour="gold"),
        button(BAR + 7007, 1010, 48, "mail_write", size=(230, 66), colour="gold"),
    )


def notices():
    width, height = 980, 350
    page = element("LAYOUT", long_text(500000, width // 2, height // 2, width, height), tag=10000, w=width, h=height)
    return group(
        20000,
        640,
        265,
        WIDTH,
        520,
        picture(None, WIDTH // 2, 260, "panel", size=(WIDTH, 520)),
        group(
            10000,
            WIDTH // 2,
            460,
            WIDTH,
            90,
            text(9000, 480, 44, size=28, box=(740, 60), align="left", colour=GOLD),
            text(9002, 990, 58, size=19, box=(220, 26), align="right", colour=GREY),
            text(9001, 990, 30, size=19, box=(220, 26), align="right", colour=GREY),
        ),
        group(
            20000,
            WIDTH // 2,
            205,
            WIDTH,
            390,
            element("PAGEVIEW", page, tag=10000, x=90, y=20, w=width, h=height),
            sign(PAGE + 7002, 46, 195, "left"),
            sign(PAGE + 7003, WIDTH - 46, 195, "right"),
        ),
        visible=False,
    )


def mail_box():
    captions = ("mail_gifts", "mail_letters", "mail_news", "mail_notices")
    panel = group(10000, 640, 320, 1280, 640, tabs(BAR + 7002, captions, 4), mail_list(), notices())
    return [group(10000, 640, 320, 1280, 640, panel), toast(100000, 640, 330)]


# --- Writing


def paper(x, y, width, height):
    box = element("EDITBOX", tag=6000, x=x, y=y, w=width, h=height, fontSize=20, maxlength=250, colorR=248, colorG=255, colorB=220)
    return [box, text(None, x, y - height // 2 - 18, "ui.mail.write.hint", size=17, box=(width, 26), colour=GREY)]


def writer():
    person = row(
        420,
        90,
        player_parts(52, 48, name_width=170),
        button(POPUP + 7004, 340, 45, "mail_choose", size=(120, 52)),
    )
    return popup(
        1120,
        600,
        group(
            30000,
            245,
            280,
            440,
            500,
            picture(None, 220, 280, "panel_dark", size=(440, 420)),
            table(550000, 220, 280, 420, 400, person),
            button(POPUP + 7003, 220, 34, "mail_whom", size=(210, 58)),
        ),
        text(9000, 780, 500, "ui.mail.write.whom", size=24, box=(560, 36), colour=GOLD),
        paper(780, 330, 560, 270),
        button(POPUP + 7002, 780, 64, "send", size=(210, 66), colour="gold"),
        title="ui.mail.write.title",
    )


def writer_to_one():
    return popup(
        760,
        540,
        text(9000, 380, 482, size=26, box=(600, 40), colour=GOLD),
        paper(380, 300, 640, 270),
        button(POPUP + 7002, 380, 62, "send", size=(210, 66), colour="gold"),
    )


# --- Friends


def person(*buttons):
    return row(
        WIDTH - 40,
        104,
        picture(8002, 60, 52, scaleX=0.7, scaleY=0.7),
        picture(8003, 60, 52, scaleX=0.7, scaleY=0.7),
        picture(None, 130, 52, "slot", size=(50, 36)),
        text(9000, 130, 52, size=20, colour=GOLD),
        text(9002, 320, 68, size=24, box=(310, 34), align="left"),
        group(8005, 178, 32, 0, 0),
        text(9004, 350, 32, size=18, box=(310, 26), align="left", colour=GREY),
        [
            button(PAGE + tag, x, 52, caption, size=(160, 60), colour=colour)
            for tag, x, caption, colour in buttons
        ],
    )


def page(number, rows, *below, height=410):
    return group(
        number * 10000,
        640,
        265,
        WIDTH,
        520,
        picture(None, WIDTH // 2, 260, "panel", size=(WIDTH, 520)),
        table_or_words(500000, WIDTH // 2, 505 - height // 2, WIDTH - 40, height, rows),
        below,
        visible=number == 1,
    )


def for_all(tag, x, caption, colour="blue"):
    return button(PAGE + tag, x, 48, caption, size=(220, 64), colour=colour)


def count(y, tag, colour=GOLD):
    return text(tag, 330, y, size=20, box=(600, 28), align="left", colour=colour)


def mine():
    rows = person(
        (7002, 680, "friends_profile", "blue"), (7003, 1030, "friends_thanks", "gold"), (7004, 855, "friends_greet", "green")
    )
    return page(1, rows, count(62, 9000), count(34, 9001, GREY), for_all(7005, 1030, "friends_all_thanks", "gold"), for_all(7006, 800, "friends_all_greet", "green"))


def applicants():
    rows = person(
        (7002, 680, "friends_profile", "blue"), (7003, 855, "friends_reject", "red"), (7004, 1030, "friends_accept", "gold")
    )
    return page(2, rows, count(62, 9000), count(34, 9001, GREY), for_all(7005, 800, "friends_all_reject", "red"), for_all(7006, 1030, "friends_all_accept", "gold"))


def search():
    rows = person((7002, 855, "friends_profile", "blue"), (7003, 1030, "friends_ask", "gold"))
    return page(
        3,
        rows,
        text(9000, 130, 48, size=20, box=(220, 28), align="left", colour=GOLD),
        input_box(6000, 400, 48, 290, size=22, maxlength=31),
        button(PAGE + 7004, 640, 48, "friends_search", size=(160, 64)),
        button(PAGE + 7005, 820, 48, "friends_others", size=(160, 64)),
        button(PAGE + 7006, 1010, 48, "friends_all_ask", size=(180, 64), colour="gold"),
    )


def invitations():
    reward = row(
        WIDTH - 40,
        136,
        group(10000, 80, 68, 120, 150, reward_parts(60, 90), scaleX=0.76, scaleY=0.76),
        text(9001, 480, 86, size=26, box=(620, 36), align="left", colour=GOLD),
        text(9002, 480, 44, size=20, box=(620, 30), align="left"),
        button(PAGE + 7002, 1010, 68, "take", size=(160, 60), colour="gold"),
        picture(8001, 1010, 68, "check_on", scaleX=1.4, scaleY=1.4, visible=False),
    )
    return page(
        4,
        reward,
        text(None, 170, 48, "ui.social.invited", size=20, box=(280, 28), align="left"),
        text(9001, 350, 48, size=26, colour=GOLD),
        for_all(7003, 1010, "friends_invite", "gold"),
    )


def friends():
    captions = ("friends_mine", "friends_requests", "friends_find", "friends_invite")
    bar = group(20000, 640, 320, 1280, 640, tabs(CELL + 7002, captions, 2))
    pages = group(30000, 640, 320, 1280, 640, mine(), applicants(), search(), invitations())
    return [group(10000, 640, 320, 1280, 640, group(10000, 640, 320, 1280, 640, bar, pages)), toast(100000, 640, 330)]


def profile():
    about = group(
        10000,
        600,
        496,
        640,
        170,
        rich(9000, 320, 146, 620, 30),
        rich(9001, 320, 114, 620, 30),
        rich(9002, 320, 82, 620, 30),
        rich(9003, 320, 50, 620, 30),
        text(9004, 320, 18, size=18, box=(620, 26), align="left", colour=GREY),
    )
    deeds = group(
        20000,
        270,
        318,
        470,
        170,
        picture(None, 235, 85, "panel_dark", size=(470, 170)),
        text(None, 70, 146, "ui.social.profile.story", size=17, box=(110, 26), align="left", colour=GREY),
        text(9000, 290, 146, size=18, box=(320, 26), align="left"),
        text(9001, 290, 118, size=18, box=(320, 26), align="left"),
        text(None, 130, 86, "ui.profile.rank.teambattle", size=17, box=(230, 26), align="left", colour=GREY),
        text(9002, 350, 86, size=20, box=(200, 28), align="left", colour=GOLD),
        text(None, 130, 56, "ui.social.profile.second", size=17, box=(230, 26), align="left", colour=GREY),
        text(9003, 350, 56, size=20, box=(200, 28), align="left", colour=GOLD),
    )
    team = group(
        30000,
        755,
        318,
        470,
        170,
        picture(None, 235, 85, "panel_dark", size=(470, 170)),
        [hero_box(place * 10000, place * 92 - 40, 62, 0.74) for place in range(1, 6)],
        text(9000, 235, 148, size=20, colour=GOLD),
    )
    words = group(
        40000, 510, 186, 960, 66, picture(None, 480, 33, "panel_dark", size=(960, 66)), text(9000, 480, 33, size=20, box=(920, 56))
    )
    return popup(
        1020,
        660,
        picture(None, 150, 500, "slot", size=(150, 150)),
        picture(8002, 150, 500, scaleX=1.15, scaleY=1.15),
        picture(8003, 150, 500, scaleX=1.15, scaleY=1.15),
        about,
        deeds,
        team,
        words,
        [
            button(POPUP + tag, 165 + 230 * place, 84, caption, size=(210, 66), colour=colour)
            for place, (tag, caption, colour) in enumerate(
                (
                    (7002, "friends_whisper", "blue"),
                    (7003, "friends_write", "blue"),
                    (7004, "friends_practice", "gold"),
                    (7005, "friends_remove", "red"),
                )
            )
        ],
        text(9000, 625, 34, size=17, box=(330, 26), colour=GREY),
        toast(100000, 510, 330),
    )


def layouts():
    return {
        "MailBoxUITest.xml": mail_box(),
        "PopupMessageEditor.xml": writer(),
        "PopupMessageEditorTo.xml": writer_to_one(),
        "SocialUI.xml": friends(),
        "SoicalUserInfoPopup.xml": profile(),
    }
