"""Settings, languages, and questions to the support."""

from elements import GREY, POPUP, button, group, input_box, long_text, picture, plate, popup, rich, row, tab
from elements import table_or_words, text, toast

CLOSE, FIRST, SECOND = POPUP + 7001, POPUP + 7002, POPUP + 7003
PAGES = ("general", "graphics", "alarms", "support")
ALARMS = 13
LANGUAGES = 6


def line(tag, y, *children, words=""):
    return group(tag, 450, y, 880, 64, text(9000, 240, 32, words, box=(420, 40), align="left"), children)


def switch(tag, y, first_button, halves=2):
    """What it is for, and its values side by side."""
    width = 360 // halves
    parts = []
    for half in range(halves):
        press = plate(POPUP + first_button + half, width // 2, 30, (width - 6, 54), normal="slot", chosen="row")
        mark = picture(8001, 22, 30, "green_dot", visible=False)
        x = 500 + width // 2 + half * width
        parts.append(group((half + 1) * 10000, x, 32, width, 60, press, mark, text(9000, width // 2 + 8, 30, size=22)))
    return line(tag, y, parts)


def page(number, *children):
    return group((number + 1) * 10000, 500, 275, 900, 370, children, panel="panel_dark", visible=number == 0)


def general():
    return page(
        0,
        switch(10000, 325, 7011),
        switch(40000, 253, 7015),
        line(20000, 181, input_box(6000, 590, 32, 270), button(POPUP + 7013, 800, 32, "use", size=(120, 54))),
        line(30000, 109, button(POPUP + 7014, 800, 32, "show", size=(120, 54))),
        line(
            50000,
            37,
            text(9003, 590, 32, box=(260, 40)),
            button(POPUP + 7018, 800, 32, "change", size=(120, 54)),
            words="ui.popup.language",
        ),
    )


def graphics():
    return page(
        1,
        switch(10000, 320, 7011),
        switch(20000, 240, 7013),
        switch(30000, 160, 7015, halves=3),
        rich(9000, 450, 60, 840, 60),
    )


def alarms():
    """Thirteen of them, in two columns."""
    rows = []
    for alarm in range(ALARMS):
        turns = [
            button(POPUP + own, 378, 24, caption, size=(84, 46), colour=colour)
            for own, caption, colour in ((7011, "on", "green"), (7012, "off", "blue"))
        ]
        words = text(9000, 172, 24, size=19, box=(310, 46), align="left")
        rows.append(group((alarm + 1) * 10000, 230 + alarm // 7 * 440, 340 - alarm % 7 * 51, 430, 48, words, turns))
    return page(2, rows)


def support():
    return page(
        3,
        button(POPUP + 7011, 450, 290, "ask", size=(320, 72), colour="gold"),
        button(POPUP + 7012, 450, 190, "community", size=(320, 72)),
        button(POPUP + 7013, 450, 90, "fanpage", size=(320, 72)),
    )


def settings():
    tabs = [tab(POPUP + 7003 + page, 155 + page * 200, 490, f"settings_{name}") for page, name in enumerate(PAGES)]
    return popup(
        1000,
        610,
        tabs,
        general(),
        graphics(),
        alarms(),
        support(),
        button(FIRST, 500, 46, "save", size=(220, 64), colour="gold"),
        toast(100000, 500, 300),
        title="ui.popup.settings",
    )


def languages():
    """As many as a build may offer; what it doesn't offer stays hidden."""
    entries = [
        group(
            (number + 1) * 10000,
            140 + number % 2 * 270,
            235 - number // 2 * 80,
            260,
            72,
            plate(POPUP + 7002 + number, 130, 36, (256, 70)),
            picture(8002, 150, 36),
            picture(8000, 38, 36, "check_on", visible=False),
            visible=False,
        )
        for number in range(LANGUAGES)
    ]
    return popup(
        620,
        470,
        group(10000, 310, 260, 550, 290, entries),
        button(POPUP + 7021, 310, 60, "ok", colour="gold"),
        toast(100000, 310, 240, width=560),
        title="ui.popup.language",
    )


def question_form():
    regions = [
        group(tag, 400, 128, 700, 30, text(None, 350, 15, f"ui.popup.question.{region}", size=18, colour=GREY))
        for tag, region in ((30000, "all"), (40000, "eu"), (50000, "jp"))
    ]
    return popup(
        800,
        600,
        group(20000, 400, 375, 720, 250, long_text(500000, 360, 125, 680, 220), panel="panel_dark"),
        input_box(6000, 400, 192, 680, maxlength=120),
        regions,
        button(SECOND, 260, 60, "questions", size=(240, 64)),
        button(FIRST, 560, 60, "send", colour="gold"),
        title="ui.popup.question",
    )


def question_list():
    question = row(
        760,
        80,
        text(9000, 110, 40, size=18, box=(190, 40), colour=GREY),
        text(9001, 390, 40, size=22, box=(340, 32), align="left"),
        picture(9002, 600, 40, "green_dot"),
        picture(9003, 600, 40, "red_dot"),
        button(FIRST, 685, 40, "show", size=(110, 54)),
    )
    return popup(
        860,
        600,
        group(20000, 430, 310, 800, 400, table_or_words(550000, 400, 200, 760, 380, question), panel="panel_dark"),
        button(SECOND, 430, 56, "withdraw", size=(280, 60), colour="red"),
        title="ui.popup.questions",
    )


def question_detail():
    texts = group(
        20000,
        400,
        290,
        740,
        440,
        long_text(500000, 370, 330, 700, 190),
        picture(None, 370, 222, "line"),
        long_text(510000, 370, 110, 700, 190),
        panel="panel_dark",
    )
    return popup(800, 600, texts, title="ui.popup.questions")


def withdrawal():
    return popup(
        680,
        400,
        text(9000, 340, 230, size=26, box=(580, 180)),
        button(CLOSE, 200, 64, "cancel", colour="gold"),
        button(SECOND, 460, 64, "withdraw", size=(260, 64), colour="red"),
    )


def my_questions():
    return popup(
        560,
        340,
        button(FIRST, 280, 190, "questions", size=(320, 68)),
        button(SECOND, 280, 90, "ask", size=(320, 68), colour="gold"),
        title="ui.popup.questions",
    )


def layouts():
    return {
        "ChangeSettingsPopup.xml": settings(),
        "SelectLanguagePopup.xml": languages(),
        "RequestQnAPopup.xml": question_form(),
        "QnAListPopup.xml": question_list(),
        "QnADetailPopup.xml": question_detail(),
        "QnAWithDrawalPopup.xml": withdrawal(),
        "MyInfoPopup.xml": my_questions(),
    }
