"""The title: accounts, servers, and the popups between a player and the game."""

from elements import GOLD, GREY, POPUP, button, clear, group, input_box, picture, plate, popup, rich, row, table
from elements import text, toast

MENU = 2000000
CLOSE, FIRST, SECOND = POPUP + 7001, POPUP + 7002, POPUP + 7003
ICONS = "Kelda/ko/image/mask/txticon_{}_login_46x49.png"

# Kind of account: the button that chooses it, the one that goes on with it, colour
ACCOUNTS = {
    "guest": (7003, 7007, "gold"),
    "facebook": (7004, 7008, "blue"),
    "google": (7005, 7009, "red"),
    "naver": (7006, 7010, "green"),
    "twitter": (7017, 7018, "blue"),
}
SERVICES = list(ACCOUNTS)[1:]


def first_sign_in():
    services = [
        button(MENU + ACCOUNTS[kind][0], 125 + number * 220, 42, kind, size=(205, 62), colour=ACCOUNTS[kind][2])
        for number, kind in enumerate(SERVICES)
    ]
    guest = button(MENU + 7003, 455, 125, "guest", size=(360, 80), colour="gold")
    return group(10000, 640, 120, 910, 180, guest, services, visible=False)


def last_account():
    go_on = [button(MENU + own, 590, 132, "go_on", size=(200, 68), colour="gold") for _, own, _ in ACCOUNTS.values()]
    others = [
        button(MENU + first, 330 + number * 84, 40, size=(72, 60), icon=ICONS.format(kind))
        for number, (kind, (first, _, _)) in enumerate(ACCOUNTS.items())
    ]
    return group(
        20000,
        640,
        120,
        720,
        190,
        picture(8001, 60, 132),
        text(9000, 290, 132, size=28, box=(390, 40), align="left"),
        go_on,
        text(None, 165, 40, "ui.title.other", size=20, box=(250, 30), align="left", colour=GREY),
        others,
        panel="panel",
        visible=False,
    )


def id_panel():
    return group(
        30000,
        640,
        250,
        640,
        370,
        text(None, 320, 328, "ui.title.id", size=28, colour=GOLD),
        text(None, 130, 250, "ui.title.id.name", size=22, box=(180, 40), align="left"),
        input_box(6000, 410, 250, 360, maxlength=9),
        text(None, 130, 170, "ui.title.id.password", size=22, box=(180, 40), align="left"),
        input_box(6001, 410, 170, 360, maxlength=9, password=1),
        button(MENU + 7013, 200, 62, "back"),
        button(MENU + 7012, 440, 62, "sign_in", colour="gold"),
        toast(10000, 320, 210, width=600),
        panel="panel",
        visible=False,
    )


def server_bar():
    bar = group(
        40000,
        640,
        110,
        620,
        76,
        picture(8000, 48, 38),
        text(9000, 265, 38, size=26, box=(350, 40)),
        button(MENU + 7014, 530, 38, "server", size=(150, 56)),
        panel="panel",
        visible=False,
    )
    character = group(
        50000,
        640,
        38,
        620,
        60,
        text(9000, 265, 30, size=22, box=(430, 34)),
        button(MENU + 7016, 530, 30, "change", size=(150, 46)),
        panel="panel_dark",
        visible=False,
    )
    return [bar, character]


def title():
    start = group(10000, 640, 360, 1280, 720, clear(MENU + 7002, 640, 360, 1280, 720, visible=False))
    panels = group(30000, 640, 360, 1280, 720, first_sign_in(), last_account(), id_panel(), server_bar())
    return [
        group(20000, 640, 360, 1280, 720),
        start,
        picture(8002, 640, 176, "Kelda/ko/image/mask/txt_touch_to_start.png", visible=False),
        panels,
        group(40000, 130, 672, 220, 60, button(MENU + 7015, 110, 30, "account_id", size=(200, 56), visible=False)),
        group(60000, 1160, 672, 200, 60, button(MENU + 7019, 100, 30, "quality", size=(170, 56)), visible=False),
        group(80000, 1130, 20, 280, 30, text(9000, 140, 15, size=16, box=(270, 24), align="right")),
    ]


# --- Popups


def quality():
    choices = []
    for name, x, press, mark, better in (("low", 190, FIRST, 8001, 8002), ("high", 510, SECOND, 8005, 8006)):
        choices += [
            plate(press, x, 150, (300, 220)),
            picture(mark, x, 150, "row_selected", size=(300, 220), visible=False),
            picture(None, x, 205, f"Kelda/ko/image/button/{name}.png"),
            text(None, x, 145, f"ui.title.quality.{name}", size=20, box=(260, 60)),
            picture(better, x - 118, 75, "star_on", scaleX=0.7, scaleY=0.7, visible=False),
            text(better + 1, x + 14, 75, "ui.title.quality.better", size=18, colour=GOLD, visible=False),
        ]
    return popup(
        760,
        450,
        group(10000, 380, 245, 700, 290, choices),
        button(POPUP + 7004, 380, 56, "ok", colour="gold"),
        title="ui.title.quality",
        close=False,
    )


def consent(tag, y, press, read=None, words=""):
    return group(
        tag,
        360,
        y,
        660,
        70,
        plate(press, 42, 35, (54, 54), normal="check_off", chosen="check_off"),
        picture(8002, 42, 35, "check_on", visible=False),
        text(9000, 300, 35, words, size=24, box=(440, 40), align="left"),
        button(read, 590, 35, "read", size=(110, 50)) if read else None,
        panel="panel_dark",
    )


def agreement():
    return popup(
        720,
        560,
        consent(50000, 440, POPUP + 7008, words="ui.title.agreement.all"),
        consent(20000, 345, POPUP + 7003, POPUP + 7002),
        consent(30000, 265, POPUP + 7005, POPUP + 7004),
        consent(40000, 185, POPUP + 7006),
        button(POPUP + 7007, 360, 66, "ok", colour="gold"),
        toast(100000, 360, 185),
        title="ui.title.agreement",
    )


def servers():
    welcome = [
        picture(None, 430, 480, "panel_dark", size=(800, 90)),
        text(None, 240, 497, "ui.title.servers.new", size=18, box=(380, 26), align="left", colour=GREY),
        text(9000, 240, 468, size=28, box=(380, 38), align="left"),
        button(FIRST, 730, 480, "enter", colour="gold"),
    ]
    ways = group(
        20000,
        430,
        220,
        800,
        380,
        button(SECOND, 400, 240, "all_servers", size=(360, 76)),
        button(POPUP + 7005, 400, 140, "region", size=(360, 76)),
    )
    server = row(
        780,
        84,
        text(9000, 150, 42, size=26, box=(240, 40), align="left"),
        text(9001, 450, 42, size=20, box=(340, 30), align="left", colour=GREY),
        picture(8000, 700, 42),
    )
    return popup(
        860,
        620,
        welcome,
        ways,
        group(30000, 430, 220, 800, 380, table(550000, 400, 190, 780, 370, server), visible=False),
        title="ui.title.servers",
    )


def characters():
    character = row(520, 76, text(9000, 260, 38, size=26, box=(460, 40)))
    return popup(600, 520, table(560000, 300, 230, 520, 380, character), title="ui.title.characters")


def maintenance():
    return popup(
        680,
        400,
        text(9000, 340, 255, size=26, box=(580, 100)),
        rich(9001, 340, 165, 450, 60),
        button(FIRST, 340, 66, "ok", colour="gold"),
        title="ui.title.maintenance",
        close=False,
    )


def question(ok):
    return popup(
        680,
        380,
        text(9000, 340, 235, size=26, box=(580, 170)),
        button(CLOSE, 210, 64, "cancel"),
        button(FIRST, 470, 64, ok, colour="gold"),
        close=False,
    )


def layouts():
    return {
        "StartUITest_Google.xml": title(),
        "StartUITest_Google_eu.xml": title(),
        "StartUITest_jp.xml": title(),
        "StartSettingPopup.xml": quality(),
        "AgreementPopup.xml": agreement(),
        "PopupOkCancel_guest_confirm.xml": question("ok"),
        "MigrationPopup.xml": question("sign_in"),
        "ChangeServerPopup.xml": servers(),
        "ChangeAccountPopup.xml": characters(),
        "PopupMaintenance.xml": maintenance(),
    }
