"""The trials tower: fifteen floors to climb, who keeps them, and what is found there."""

from elements import GOLD, GREY, INK, POPUP, RED, action_button, button, group, hero_box, picture, plate, popup, reward_parts
from elements import row, scroll, sign, table, text, toast

FLOORS, SIDE = 2000000, 4000000
ART = "Kelda/image/challenge/"
MEDAL = "Kelda/image/mask/tower_medal_52x53.png"
COIN = "Kelda/image/mask/icon_coin_30x32.png"
CRYSTAL = "Kelda/image/mask/ui_attend_crystal.png"
WIDTH, HEIGHT = 640, 170  # the screen's stops on the way up are made for this height and a window of 595
LEVELS = (("story_normal", "green"), ("story_hard", "gold"), ("story_heroic", "red"))


def gate(own, name):
    return action_button(FLOORS + own, 320, 86, None, (170, 128), f"{ART}{name}.png", f"{ART}{name}_pressed.png", None, scaleAction=False)


def storey():
    """The lowest one is the ground."""
    floor = group(
        10000,
        320,
        85,
        WIDTH,
        HEIGHT,
        picture(8003, 320, 85, f"{ART}storey.png"),
        picture(8004, 320, 85, f"{ART}storey_strong.png"),
        picture(8002, 320, 152, f"{ART}battlements.png", visible=False),
        gate(7002, "gate"),
        gate(7003, "gate_strong"),
        picture(None, 212, 78, "panel_dark", size=(58, 46)),
        text(9000, 212, 78, size=28, colour=GOLD),
        group(8001, 320, 60, 150, 44, picture(None, 75, 22, "notice", size=(130, 44)), picture(None, 75, 22, "Kelda/ko/image/mask/icon_complete.png", scaleX=0.7, scaleY=0.7), zorder=4),
        action_button(FLOORS + 7004, 432, 86, None, (96, 96), f"{ART}here.png", None, None, zorder=5),
    )
    return row(WIDTH, HEIGHT, floor, picture(8000, 320, 85, f"{ART}ground.png"), panel=None)


def upwards(view):
    view.set("layout_verticalfillorder", "bottomup")
    view.set("activeScroll", "false")
    return view


def screen():
    far = [picture(8000 + n, 0, 90 + 58 * n, f"{ART}cloud.png", opacity=70 + 8 * n) for n in range(10)]
    near = [picture(8000 + n, 0, 120 + 330 * n, f"{ART}cloud_near.png", opacity=70) for n in range(2)]
    levels = [button(SIDE + 7005 + n, 1040, 500, name, size=(300, 76), colour=colour, visible=False) for n, (name, colour) in enumerate(LEVELS)]
    bubble = group(90000, 880, 470, 420, 120, picture(8000, 210, 60, "bubble", size=(420, 120)), text(9000, 210, 60, size=20, colour=INK, box=(380, 0)), visible=False, zorder=30)
    return [
        picture(None, 640, 360, f"{ART}sky.jpg", zorder=-3),
        group(20000, 0, 0, 1, 1, far, zorder=-2),
        group(10000, 640, 360, 1280, 720, group(10000, 640, 360, 1280, 720, upwards(table(500000, 440, 318, WIDTH, 595, storey())))),
        group(30000, 0, 0, 1, 1, near, zorder=1),
        picture(None, 1040, 300, "panel", size=(400, 520), zorder=2),
        group(
            40000,
            640,
            360,
            1280,
            720,
            text(None, 1040, 500, "ui.tower.begin", size=24, box=(330, 76), colour=GREY),
            levels,
            picture(None, 1040, 412, "panel_dark", size=(340, 56)),
            picture(None, 906, 412, MEDAL, scaleX=0.8, scaleY=0.8),
            text(9001, 1060, 412, size=28, box=(240, 38), colour=GOLD),
            button(SIDE + 7003, 1040, 340, "tower_shop", size=(300, 68)),
            picture(None, 1040, 262, "panel_dark", size=(340, 56)),
            text(9000, 1040, 262, size=22, box=(320, 34)),
            button(SIDE + 7004, 1040, 190, "tower_reset", size=(300, 68), colour="gold"),
            button(SIDE + 7002, 1040, 108, "tower_rules", size=(300, 64)),
            zorder=3,
        ),
        button(FLOORS + 7011, 70, 580, size=(72, 72), icon="icon_gift", visible=False, zorder=4),
        bubble,
    ]


def gauge(x, y):
    """Grows from the left as the screen scales it."""
    frame = group(None, x, y, 108, 12, picture(None, 54, 6, "bar_back", scaleX=0.35, scaleY=0.45))
    return [frame, group(8005, x - 50, y, 100, 8, picture(None, 50, 4, "bar_green", scaleX=0.333, scaleY=0.38), ax=0)]


def keeper():
    """Who waits on a floor."""
    boxes = []
    for place in range(5):
        fallen = group(8003, 60, 74, 116, 116, picture(None, 58, 58, "panel_dark", size=(112, 112), opacity=170), text(None, 58, 58, "ui.team.fallen", size=20, colour=RED), visible=False, zorder=5)
        boxes.append(hero_box((place + 1) * 10000, 90 + 140 * place, 100, 1, None, gauge(60, -6), fallen))
    return popup(
        820,
        520,
        picture(8000, 110, 410, scaleX=0.9, scaleY=0.9),
        picture(8001, 110, 410, scaleX=0.9, scaleY=0.9),
        text(9000, 450, 432, size=28, box=(540, 38), align="left", colour=GOLD),
        text(9001, 450, 388, size=22, box=(540, 30), align="left"),
        group(10000, 410, 230, 740, 210, boxes, panel="panel_dark"),
        button(POPUP + 7006, 410, 66, "fight", size=(300, 76), colour="gold", visible=False),
        group(
            20000,
            410,
            66,
            740,
            80,
            button(POPUP + 7008, 200, 40, "tower_other", size=(280, 76)),
            button(POPUP + 7007, 540, 40, "fight", size=(280, 76), colour="gold"),
            visible=False,
        ),
    )


def price_question():
    """Costs crystals."""
    return popup(
        680,
        360,
        text(9000, 340, 240, size=26, box=(600, 110)),
        picture(None, 300, 148, CRYSTAL, scaleX=0.6, scaleY=0.6),
        text(9001, 370, 148, size=28, box=(90, 38), align="left", colour=GOLD),
        button(POPUP + 7001, 210, 62, "cancel"),
        button(POPUP + 7002, 470, 62, "ok", colour="gold"),
        close=False,
    )


def begin_anew():
    return popup(
        560,
        280,
        text(9000, 280, 180, size=26, box=(500, 100)),
        button(POPUP + 7001, 165, 62, "cancel"),
        button(POPUP + 7002, 395, 62, "ok", colour="gold"),
        close=False,
    )


def open_again():
    """The chest of a floor, for crystals."""
    return popup(
        680,
        400,
        group(20000, 340, 346, 600, 50, text(9000, 300, 25, size=24, colour=GOLD)),
        group(
            30000,
            340,
            210,
            600,
            200,
            text(9000, 300, 120, size=26, box=(580, 100)),
            picture(None, 260, 30, CRYSTAL, scaleX=0.6, scaleY=0.6),
            text(9001, 335, 30, size=28, box=(100, 38), align="left", colour=GOLD),
        ),
        button(POPUP + 7001, 210, 62, "cancel"),
        button(POPUP + 7002, 470, 62, "ok", colour="gold"),
        close=False,
    )


def gain(words, icon, x, tag, scale):
    return [
        picture(tag + 2, x, 60, "panel_dark", size=(210, 50)),
        picture(tag, x - 74, 60, icon, scaleX=scale, scaleY=scale),
        text(words, x + 24, 60, size=24, box=(140, 34)),
    ]


def reward(has_medals):
    """The small one also serves the ruins, which give a single thing (50000)."""
    gains = [gain(9002, COIN, 170, 8002, 1), gain(9001, MEDAL, 410, 8003, 0.8)] if has_medals else gain(9002, COIN, 290, 8002, 1)
    only = [
        group(50000, 290, 200, 120, 130, reward_parts(60, 65, count=False), scaleX=1.2, scaleY=1.2, visible=False),
        text(9004, 290, 118, size=28, colour=GOLD, visible=False),
    ]
    found = group(
        20000,
        310,
        230,
        580,
        280,
        picture(None, 290, 200, "Kelda/image/effect/rays.png", scaleX=0.4, scaleY=0.4),
        group(10000, 290, 200, 120, 130, reward_parts(60, 65, count=False), scaleX=1.2, scaleY=1.2),
        text(9000, 290, 118, size=28, colour=GOLD),
        gains,
        None if has_medals else only,
    )
    again = group(
        50000,
        310,
        66,
        580,
        80,
        button(POPUP + 7012, 160, 40, "tower_again", size=(250, 70)),
        button(POPUP + 7001, 420, 40, "ok", size=(250, 70), colour="gold"),
        visible=False,
    )
    return popup(
        620,
        500,
        found,
        button(POPUP + 7001, 310, 66, "ok", size=(250, 70), colour="gold"),
        again,
        title="ui.tower.reward.title" if has_medals else "ui.reward",
        close=False,
    )


def top_reward():
    """Beside the top floor's chest stands what was chosen with the level."""
    return popup(
        620,
        480,
        picture(None, 310, 270, "Kelda/image/effect/rays.png", scaleX=0.45, scaleY=0.45),
        picture(8000, 310, 386, "Kelda/ko/image/button/story_hard.png", visible=False),
        picture(8001, 310, 386, "Kelda/ko/image/button/story_heroic.png", visible=False),
        group(10000, 310, 280, 120, 130, reward_parts(60, 65, count=False), scaleX=1.2, scaleY=1.2),
        text(9000, 310, 176, size=26, box=(560, 36), colour=GOLD),
        text(9001, 310, 138, "ui.tower.top.mail", size=20, box=(560, 28), colour=GREY),
        button(POPUP + 7001, 310, 64, "ok", colour="gold"),
        title="ui.tower.top.title",
        close=False,
    )


def choice(number, x):
    """A level to climb at. The first has no reward of its own at the top."""
    name, colour = LEVELS[number]
    press, renew = ((7002, 7003), None) if number == 0 else ((7004, 7005), 7006) if number == 1 else ((7007, 7008), 7009)
    parts = [
        plate(POPUP + press[0], 160, 210, (310, 410)),
        picture(None, 160, 380, f"Kelda/ko/image/button/{name}.png"),
    ]
    if renew:
        parts += [
            group(10000, 160, 280, 120, 130, reward_parts(60, 65, count=False)),
            text(9000, 160, 200, size=20, box=(280, 52)),
            button(POPUP + renew, 160, 140, size=(230, 52)),
            picture(None, 110, 142, "Kelda/ko/image/button/change.png", zorder=2),
            picture(None, 182, 140, CRYSTAL, scaleX=0.45, scaleY=0.45, zorder=2),
            text(9003, 236, 140, size=22, box=(70, 30), align="left", zorder=2),
            group(30000, 160, 280, 300, 120, picture(None, 150, 60, "Kelda/image/mask/iconcontents_lock.png"), zorder=6),
        ]
    else:
        parts += [picture(None, 160, 280, "icon_tower", scaleX=1.8, scaleY=1.8), text(None, 160, 190, "ui.tower.level.plain", size=20, box=(270, 80))]
    parts.append(button(POPUP + press[1], 160, 52, "tower_climb", size=(230, 64), colour=colour))
    return group((number + 1) * 10000, x, 236, 320, 420, parts)


def levels():
    return popup(
        1060,
        540,
        [choice(number, 195 + 335 * number) for number in range(3)],
        toast(100000, 530, 270),
        title="ui.tower.choose",
    )


def chosen():
    """The level of this run, and what waits at the top."""
    pages = []
    for number, (name, _) in enumerate(LEVELS):
        top = [
            group(10000, 250, 130, 120, 130, reward_parts(60, 65, count=False)) if number else text(None, 250, 120, "ui.tower.level.plain", size=22, box=(440, 120)),
            text(9000, 250, 40, size=22, box=(480, 52)) if number else None,
        ]
        pages.append(group((number + 1) * 10000, 280, 190, 500, 260, picture(None, 250, 222, f"Kelda/ko/image/button/{name}.png"), top, visible=False))
    return popup(560, 420, pages, title="ui.tower.level")


def rules():
    lines = [text(9000, 335, 0, size=26, box=(650, 0), align="left", colour=GOLD)]
    lines += [text(9001 + n, 335, 0, size=22, box=(650, 0), align="left") for n in range(9)]
    return popup(780, 560, scroll(20000, 390, 240, 690, 420, 420, group(10000, 345, 210, 670, 420, lines)), title="ui.tower.title")


def layouts():
    return {
        "TowerUITest.xml": screen(),
        "PopupTowerAttack.xml": keeper(),
        "PopupMiniOkCancel.xml": begin_anew(),
        "PopupTowerEnemyRefresh.xml": price_question(),
        "PopupTowerReward.xml": reward(True),
        "PopupTowerReward_small.xml": reward(False),
        "PopupTowerRewardRefresh.xml": open_again(),
        "PopupTowerTopFloorReward.xml": top_reward(),
        "PopupTowerSelectLevel.xml": levels(),
        "PopupTowerSelectedLevel.xml": chosen(),
        "PopupTowerExplanation.xml": rules(),
    }
