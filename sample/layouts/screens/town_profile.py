"""Who the player is: profile, name, introduction, face and frame."""

from elements import GOLD, GREY, POPUP, button, group, input_box, picture, popup, rich, row, sign, table, text, toast

FIRST, SECOND = POPUP + 7002, POPUP + 7003


def portrait():
    return group(
        10000,
        150,
        440,
        220,
        220,
        picture(None, 110, 130, "slot", size=(160, 160)),
        picture(8000, 110, 130, scaleX=1.25, scaleY=1.25),
        picture(8001, 110, 130, scaleX=1.25, scaleY=1.25),
    )


def info():
    gauge = [
        picture(None, 300, 152, "bar_back", size=(306, 28)),
        picture(8001, 150, 152, "bar_green", ax=0),
        text(9004, 300, 152, size=18),
        text(9005, 300, 152, size=18, colour=GOLD),
    ]
    words = group(
        10000, 290, 40, 580, 66, picture(None, 290, 33, "panel_dark", size=(576, 66)), zorder=-1
    )
    return group(
        30000,
        570,
        440,
        600,
        290,
        rich(9000, 300, 262, 560, 36),
        rich(9001, 300, 222, 560, 36),
        text(9002, 80, 152, size=20, colour=GREY),
        gauge,
        rich(9003, 300, 186, 560, 36),
        words,
        rich(9006, 290, 96, 560, 28),
        rich(9007, 290, 40, 552, 56),
    )


def guild():
    emblem = group(10000, 60, 62, 100, 100, picture(8000, 50, 50), picture(8001, 50, 50), picture(8002, 50, 50))
    return group(
        40000,
        440,
        206,
        820,
        126,
        picture(8000, 60, 62, visible=False),
        emblem,
        rich(9000, 360, 98, 460, 32),
        rich(9001, 360, 62, 460, 32),
        rich(9002, 360, 26, 460, 32),
        button(POPUP + 7007, 710, 62, "guild", size=(170, 60), colour="green", visible=False),
        button(POPUP + 7008, 710, 62, "leave", size=(170, 60), visible=False),
        panel="panel_dark",
    )


def account():
    return group(
        50000,
        330,
        92,
        600,
        70,
        rich(9000, 190, 50, 360, 32),
        rich(9001, 190, 18, 360, 32),
        sign(POPUP + 7005, 430, 34, "info", scaleX=0.8, scaleY=0.8),
    )


def profile():
    return popup(
        900,
        660,
        portrait(),
        button(FIRST, 100, 320, "face", size=(110, 50)),
        button(SECOND, 212, 320, "frame", size=(110, 50)),
        info(),
        button(POPUP + 7004, 800, 562, "change", size=(120, 50)),
        button(POPUP + 7009, 800, 400, "change", size=(120, 50)),
        guild(),
        account(),
        button(POPUP + 7006, 770, 88, "sign_out", size=(190, 60), colour="red"),
        toast(20000, 450, 330),
        title="ui.town.profile",
    )


def nickname():
    return popup(
        640,
        360,
        text(8000, 320, 296, "ui.town.name", size=28, colour=GOLD),
        text(9000, 320, 296, size=28, colour=GOLD, visible=False),
        input_box(6000, 320, 200, 480, size=26, maxlength=31),
        button(SECOND, 190, 70, "cancel"),
        button(FIRST, 450, 70, "ok", colour="gold"),
        toast(10000, 320, 200, width=580),
        close=False,
    )


def sentence():
    return popup(
        720,
        420,
        text(9000, 360, 360, size=26, colour=GOLD),
        rich(9001, 360, 270, 640, 80),
        input_box(6000, 360, 180, 600, size=22, maxlength=60),
        button(FIRST, 360, 70, "ok", colour="gold"),
        toast(10000, 360, 210),
    )


def faces():
    def hero(place):
        return group(
            (place + 1) * 10000,
            80 + place * 150,
            75,
            130,
            140,
            button(FIRST + place, 65, 75, size=(124, 124), colour="blue"),
            picture(8000, 65, 75),
            picture(8001, 65, 75),
            picture(8002, 65, 22),
            text(9000, 30, 118, size=20),
        )

    heroes = row(770, 150, [hero(place) for place in range(5)], panel=None)
    return popup(860, 600, table(550000, 430, 270, 770, 470, heroes), title="ui.town.face")


def frames():
    """Headers of what is open and what is locked, and five frames; the screen puts them in order."""

    def header(number, y, words):
        return group(number * 10000, 300, y, 600, 40, text(None, 300, 20, words, size=20, colour=GOLD))

    def frame(number, y):
        kind = number - 3
        return group(
            number * 10000,
            300,
            y,
            600,
            86,
            picture(None, 300, 43, "row", size=(596, 82)),
            picture(None, 56, 43, "Kelda/image/face/a10.png", scaleX=0.6, scaleY=0.6),
            picture(None, 56, 43, f"Kelda/image/mask/frame_profile_{kind}.png", scaleX=0.6, scaleY=0.6),
            text(None, 270, 43, f"ui.town.frame{kind}", size=20, box=(300, 70), align="left"),
            picture(8001, 430, 43, "lock", scaleX=0.9, scaleY=0.9),
            button(FIRST + kind, 515, 43, "use", size=(130, 54), colour="gold"),
        )

    rows = [header(1, 490, "ui.town.frames.open"), header(2, 20, "ui.town.frames.locked")]
    rows += [frame(number, 60 + 86 * (number - 3)) for number in range(3, 8)]
    box = group(10000, 320, 290, 600, 520, group(10000, 300, 260, 600, 520, rows))
    return popup(640, 640, box, toast(20000, 320, 300, width=580), title="ui.town.frame")


def layouts():
    return {
        "ChangeProfileUI.xml": profile(),
        "ChangeProfileNickNamePopup.xml": nickname(),
        "GuildChangeNoticePopup.xml": sentence(),
        "ChangeProfileImagePopup.xml": faces(),
        "ChangeProfileImageFramePopup.xml": frames(),
    }
