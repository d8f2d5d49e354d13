"""The attendance board, and the developers' picture show."""

from elements import GOLD, POPUP, button, clear, group, picture, plate, popup, reward_parts, row, table, text, toast

BOARD, BANNER = 3000000, 11000000
WIDTH, HEIGHT = 176, 168


def day(number):
    """What is taken is darkened and ticked off."""
    x = WIDTH * number - WIDTH // 2
    middle = WIDTH // 2
    badge = [
        picture(8005, 118, 142, "notice", size=(112, 34), visible=False, zorder=4),
        picture(8007, 118, 142, visible=False),
        group(8006, 118, 142, 0, 0, visible=False, zorder=5),
    ]
    return group(
        number * 10000,
        x,
        HEIGHT // 2,
        WIDTH,
        HEIGHT,
        plate(BOARD + 7002, middle, HEIGHT // 2, (WIDTH - 8, HEIGHT - 8), zorder=-1),
        reward_parts(middle, 92),
        badge,
        picture(8008, middle, HEIGHT // 2, "panel_dark", size=(WIDTH - 8, HEIGHT - 8), opacity=170, zorder=6),
        picture(8009, middle, 88, "check_on", scaleX=1.5, scaleY=1.5, zorder=7),
        text(8010, middle, 56, "ui.daily.attend.more", size=20, colour=GOLD, zorder=8, visible=False),
    )


def board():
    days = row(WIDTH * 5, HEIGHT, [day(number) for number in range(1, 6)], panel=None)
    return [
        picture(None, 800, 310, "panel", size=(920, 590)),
        table(500000, 800, 310, WIDTH * 5, 560, days),
        picture(8009, 0, 0, "halo", size=(WIDTH - 8, HEIGHT - 8), visible=False),
        picture(None, 172, 310, "panel_light", size=(316, 590)),
        group(8001, 172, 555, 0, 0),
        text(None, 172, 492, "ui.daily.attend.title", size=24, box=(280, 60), colour=GOLD),
        text(None, 172, 340, "ui.daily.attend.rule", size=20, box=(270, 220), valign="top"),
        clear(BANNER + 7011, 172, 90, 300, 90),
        picture(8014, 172, 90),
        group(10000, 640, 360, 1280, 720, toast(20000, 640, 360), zorder=20),
    ]


def info():
    """A reward of another day."""
    return popup(
        620,
        360,
        reward_parts(110, 190, count=False),
        text(9000, 390, 238, size=28, box=(390, 40), align="left", colour=GOLD),
        text(9001, 390, 196, size=24, box=(390, 34), align="left"),
        text(9002, 390, 110, size=20, box=(390, 110), align="left", valign="top"),
        title="ui.daily.attend.title",
    )


def received():
    return popup(
        520,
        420,
        reward_parts(260, 240, count=False),
        text(9001, 260, 156, size=28, box=(460, 40), colour=GOLD),
        text(9000, 260, 118, size=26),
        picture(8006, 370, 290, "Kelda/image/effect/double.png", visible=False, zorder=5),
        button(POPUP + 7002, 260, 56, "ok", colour="gold"),
        title="ui.daily.attend.received",
        close=False,
    )


def boast():
    """The month is complete, or the tower is climbed."""
    return popup(
        760,
        480,
        picture(None, 380, 290, "Kelda/image/effect/rays.png", scaleX=0.45, scaleY=0.45),
        picture(8001, 380, 290, "Kelda/image/effect/month_done.png", visible=False),
        picture(8000, 380, 290, "Kelda/image/effect/tower_done.png", visible=False),
        text(9000, 380, 142, "ui.facebook.boast.attend", size=26, box=(660, 60), colour=GOLD),
        button(POPUP + 7002, 380, 64, "share", size=(240, 68)),
    )


def picture_show():
    return clear(2007002, 640, 360, 1280, 720)


def layouts():
    return {
        "DailyAttendUITest.xml": board(),
        "PopupDailyAttend.xml": info(),
        "PopupDailyAttendCheck.xml": received(),
        "FacebookBoastingBannerPopup.xml": boast(),
        "TestUITest.xml": picture_show(),
    }
