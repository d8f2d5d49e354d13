"""Popups that say something or ask for a yes or no; screens give them a name and a text."""

from elements import GOLD, POPUP, button, group, picture, popup, reward_box, reward_parts, rich, row, sign, table, text, toast

CLOSE, FIRST, SECOND, THIRD = (POPUP + own for own in (7001, 7002, 7003, 7004))


def question(*buttons, height=380):
    """The main text, with a line above and one below it that few screens use. Only its buttons close it."""
    return popup(
        680,
        height,
        text(9000, 340, height // 2 + 46, size=26, box=(580, 170)),
        text(9001, 340, height - 54, size=24, box=(620, 60), colour=GOLD),
        text(9002, 340, 132, size=22, box=(580, 60)),
        buttons,
        toast(100000, 340, height // 2),
        close=False,
    )


def cancel_or_ok(cancel, ok):
    return button(cancel, 210, 64, "cancel"), button(ok, 470, 64, "ok", colour="gold")


def tickets():
    """Leads to what gives some every day; the screen shows one of the three buttons."""
    offers = [
        button(POPUP + own, 470, 36, "tickets", size=(150, 54), colour="green", visible=False)
        for own in (7008, 7009, 7010)
    ]
    words = text(None, 200, 36, "ui.popup.tickets", size=20, box=(360, 60))
    return group(90000, 340, 150, 570, 72, words, offers, panel="panel_dark", visible=False)


def farewell():
    """What tomorrow brings, for who wants to leave."""
    second_box = group(
        20000,
        470,
        110,
        240,
        170,
        group(10000, 120, 100, 120, 120, reward_parts(60, 60, count=False)),
        group(20000, 120, 100, 120, 120, reward_parts(60, 60, count=False)),
        group(30000, 120, 100, 120, 120, picture(8000, 60, 60)),
        text(9000, 120, 22, size=20),
        visible=False,
    )
    rewards = group(
        20000,
        390,
        110,
        780,
        220,
        reward_box(10000, 75, 110, visible=False),
        second_box,
        group(30000, 270, 120, 240, 80, rich(9000, 120, 40, 240, 80)),
        group(40000, 660, 120, 230, 80, rich(9000, 115, 40, 230, 80)),
    )
    reminder = group(10000, 390, 290, 780, 90, text(9000, 390, 45, size=26, box=(740, 90)))
    return popup(
        860,
        520,
        group(10000, 430, 290, 780, 340, reminder, rewards, panel="panel_dark"),
        button(THIRD, 130, 66, "fanpage", size=(190, 60)),
        button(SECOND, 340, 66, "community", size=(190, 60)),
        button(FIRST, 720, 66, "leave", colour="red"),
    )


def rewards():
    return popup(
        620,
        460,
        text(9000, 310, 380, size=26, box=(500, 90)),
        reward_box(20000, 310, 225),
        reward_box(30000, 210, 225),
        reward_box(40000, 410, 225),
        button(FIRST, 310, 70, "ok", colour="gold"),
    )


def gifts():
    gift = row(520, 130, reward_parts(80, 65, count=False), text(9000, 260, 65, size=28, box=(200, 40), align="left"))
    return popup(
        600,
        560,
        text(9000, 300, 515, size=30),
        table(550000, 300, 290, 520, 390, gift),
        button(CLOSE, 300, 52, "ok", colour="gold"),
        close=False,
    )


def locked_place():
    return popup(
        1240,
        716,
        picture(8000, 620, 358),
        text(9000, 620, 60, size=30, visible=False),
        sign(CLOSE, 1190, 666, "close", zorder=5),
        close=False,
    )


def layouts():
    single = button(SECOND, 340, 64, "ok", colour="gold", visible=False)
    other_cancel = button(THIRD, 210, 64, "cancel", visible=False)
    return {
        "PopupOkCancel.xml": question(cancel_or_ok(CLOSE, FIRST), other_cancel, single),
        "PopupOkCancel_NotClose.xml": question(cancel_or_ok(FIRST, SECOND)),
        "PopupOk_NotClose.xml": question(button(FIRST, 340, 64, "ok", colour="gold")),
        "PopupNetworkError.xml": question(button(FIRST, 340, 64, "ok", colour="gold")),
        "PopupOkCancel_goCharge.xml": question(cancel_or_ok(CLOSE, FIRST), tickets(), height=440),
        "AppClosePopup.xml": farewell(),
        "PopupRewardItem.xml": rewards(),
        "PopupGiftRecv.xml": gifts(),
        "ContentsLockPopup.xml": locked_place(),
    }
