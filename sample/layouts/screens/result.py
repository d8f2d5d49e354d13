"""The end of a battle: victory with its gains, or defeat with some advice."""

from elements import GOLD, POPUP, button, group, picture, plate, popup, row, table, text, toast

from screens.map_info import bubble, item_parts

MENU, DROP_MENU, TIP_MENU = 2000000, 3000000, 4000000
TIPS = ("levels", "teams", "heroes", "gear", "guild")


def hero(number):
    parts = [picture(tag, 45, y, scaleX=0.85, scaleY=0.85) for tag, y in ((8000, 45), (8001, 45), (8002, 6))]
    return group(
        number * 10000,
        640,
        52,
        90,
        90,
        parts,
        picture(None, 10, 84, "notice", size=(36, 28)),
        text(9001, 10, 84, size=18),
        text(9000, 45, -34, size=14, box=(100, 34), valign="top", colour=GOLD),
        group(8004, 45, 60, 0, 0, visible=False, zorder=5),
        picture(8005, 45, -14, "Kelda/ko/image/mask/txt_mercenary.png", visible=False),
        visible=False,
    )


def drop(number):
    needed = [
        group(8003, 50, -8, 90, 14, picture(None, 45, 7, "bar_back", size=(92, 16)), visible=False),
        group(8004, 6, -8, 0, 0),
        text(9001, 50, -8, size=14, zorder=3),
    ]
    return group(
        number * 10000,
        640,
        0,
        100,
        100,
        plate(DROP_MENU + 7002, 50, 50, (96, 96), "slot", "slot"),
        item_parts(50, 50, 0.84),
        text(9000, 78, 18, size=20, zorder=2),
        needed,
        visible=False,
    )


def raid():
    gains = group(
        30000,
        1090,
        375,
        300,
        190,
        picture(8000, 150, 95, "panel", size=(300, 190)),
        picture(8001, 44, 130, "icon_arena", scaleX=0.6, scaleY=0.6),
        picture(8002, 44, 55, "Kelda/image/mask/ui_attend_coin.png", scaleX=0.6, scaleY=0.6),
        text(9000, 180, 130, size=26, box=(200, 40), align="left"),
        text(9001, 180, 55, size=26, box=(200, 40), align="left", colour=GOLD),
        visible=False,
    )
    boss = group(
        40000,
        640,
        290,
        520,
        40,
        picture(8000, 260, 20, "bar_back", size=(500, 30)),
        picture(8002, 12, 20, "bar_red", size=(496, 24), ax=0),
        text(9000, 260, 20, size=20),
        visible=False,
    )
    return gains, boss


def screen():
    tips = [
        text(8004 + number, 640, 300, f"ui.battle.lose.tip.{name}", size=26, box=(760, 90), visible=False)
        for number, name in enumerate(TIPS)
    ]
    buttons = [
        button(MENU + 7005, 1140, 38, "details", size=(200, 60), visible=False),
        button(MENU + 7002, 900, 38, "again", size=(200, 60), visible=False),
        button(MENU + 7003, 640, 38, "continue", size=(240, 62), colour="gold", visible=False),
        button(MENU + 7004, 640, 38, "continue", size=(240, 62), colour="gold", visible=False),
    ]
    content = group(
        10000,
        640,
        360,
        1280,
        720,
        picture(8002, 640, 582, "Kelda/image/effect/rays.png", visible=False),
        group(8000, 640, 360, 0, 0, zorder=1),
        group(8003, 640, 360, 0, 0, zorder=1),
        picture(8001, 640, 360, "Kelda/image/loading.png", visible=False),
        tips,
        button(TIP_MENU + 7002, 640, 200, "hero_list", size=(220, 66), colour="green", visible=False),
        button(TIP_MENU + 7003, 640, 200, "forge", size=(220, 66), colour="green", visible=False),
        group(10000, 640, 490, 1280, 104, [hero(number) for number in range(1, 6)], zorder=2),
        group(20000, 640, 350, 1280, 0, [drop(number) for number in range(1, 11)], zorder=2),
        raid(),
        bubble(200000),
        buttons,
    )
    back = picture(None, 640, 360, "blackpoint.png", scaleX=1280, scaleY=720, opacity=150, zorder=-1)
    return [back, content, toast(20000, 640, 360)]


def fighter(tag, x, bar):
    return group(
        tag,
        x,
        50,
        360,
        100,
        picture(8000, 50, 50, scaleX=0.8, scaleY=0.8),
        picture(8001, 50, 50, scaleX=0.8, scaleY=0.8),
        picture(8002, 50, 16, scaleX=0.8, scaleY=0.8),
        picture(8004, 18, 84, "notice", size=(40, 28)),
        text(9004, 18, 84, size=18),
        text(9000, 230, 66, size=24, box=(230, 32), align="left"),
        picture(None, 115, 34, "bar_back", size=(230, 22), ax=0),
        picture(8003, 118, 34, bar, size=(224, 16), ax=0),
    )


def details():
    fallen = [picture(8009 + number, 680, 20, "green_dot", visible=False) for number in range(5)]
    line = row(760, 108, fighter(10000, 190, "bar_green"), fighter(20000, 570, "bar_red"), fallen)
    return popup(
        820,
        660,
        table(550000, 410, 310, 760, 548, line),
        title="ui.battle.result.details",
    )


def guild_rewards():
    line = row(560, 124, item_parts(66, 62), text(9000, 340, 62, size=24, box=(400, 60), align="left"))
    return popup(
        640,
        560,
        text(9000, 320, 512, size=30, box=(500, 40), colour=GOLD),
        text(9001, 320, 455, size=22, box=(560, 56)),
        table(560000, 320, 255, 560, 320, line),
        button(POPUP + 7002, 320, 50, "ok", colour="gold"),
    )


def layouts():
    return {
        "ResultUI.xml": screen(),
        "ResultDetailInfoPopup.xml": details(),
        "ResultGuildRaidRewardPopup.xml": guild_rewards(),
    }
