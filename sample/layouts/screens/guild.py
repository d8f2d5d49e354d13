"""The guild: finding one, and its home with members, log, settings and emblem."""

from elements import (
    GOLD,
    GREEN,
    GREY,
    POPUP,
    button,
    element,
    group,
    input_box,
    picture,
    plate,
    popup,
    rich,
    row,
    sign,
    tab,
    table,
    table_or_words,
    text,
    toast,
)

DOORS = 2000000
GUILD = "Kelda/image/guild/"


def emblem(tag, x, y, scale=1.0):
    """A shape, a mark and an ornament, one above the other."""
    parts = [picture(part, 50, 50) for part in (8000, 8001, 8002)]
    return group(tag, x, y, 100, 100, parts, scaleX=scale, scaleY=scale)


def player(y, width=260):
    """Face, frame, level and name at the left end of a row."""
    return [
        picture(8000, 56, y, scaleX=0.7, scaleY=0.7),
        picture(8001, 56, y, scaleX=0.7, scaleY=0.7, zorder=1),
        picture(None, 120, y, "slot", size=(48, 34)),
        text(9000, 120, y, size=20, colour=GOLD),
        text(9001, 156 + width // 2, y + 14, size=22, box=(width, 30), align="left"),
        text(9002, 156 + width // 2, y - 16, size=18, box=(width, 26), align="left", colour=GREEN),
    ]


def spinner(tag, x, y):
    return picture(tag, x, y, "Kelda/image/loading.png", visible=False, zorder=5)


# --- Without a guild


def choice(first, x, icon, caption, words):
    """A large picture with a button below; both do the same."""
    return [
        plate(DOORS + first, x, 330, (340, 440), normal="panel", chosen="panel_light"),
        picture(None, x, 400, f"{GUILD}{icon}.png"),
        text(None, x, 250, words, size=20, box=(290, 90)),
        button(DOORS + first + 1, x, 160, caption, size=(280, 68), colour="gold"),
    ]


def no_guild():
    panel = group(
        10000,
        640,
        320,
        1280,
        640,
        choice(7002, 270, "gate", "guild_find", "ui.guild.find.about"),
        choice(7004, 640, "castle", "guild_found", "ui.guild.found.about"),
        choice(7006, 1010, "search", "guild_search", "ui.guild.search.about"),
        text(9000, 640, 586, "ui.guild.first", size=26, colour=GOLD),
    )
    return group(10000, 640, 320, 1280, 640, panel)


def guild_row():
    return row(
        1040,
        120,
        emblem(30000, 64, 60, 0.9),
        text(9000, 290, 92, size=24, box=(320, 32), align="left", colour=GOLD),
        picture(None, 470, 92, "star_on", scaleX=0.7, scaleY=0.7),
        text(9004, 504, 92, size=20, colour=GOLD),
        text(9001, 650, 92, size=20, box=(220, 30), align="left"),
        rich(9002, 455, 40, 650, 56),
        text(None, 836, 84, "ui.guild.minlevel", size=16, colour=GREY, box=(110, 24)),
        text(9003, 836, 52, size=26),
        button(POPUP + 7002, 960, 60, "guild_join", size=(140, 60), colour="gold"),
        button(POPUP + 7003, 960, 60, "guild_ask", size=(150, 60), colour="green", visible=False),
    )


def join_list():
    return popup(
        1120,
        640,
        table(550000, 560, 285, 1040, 520, guild_row()),
        spinner(8000, 560, 300),
        toast(40000, 560, 300),
        title="ui.guild.find",
        action=None,
    )


def search():
    return popup(
        1120,
        640,
        input_box(6000, 440, 536, 640, maxlength=31),
        button(POPUP + 7004, 890, 536, "guild_search", size=(200, 60), colour="gold"),
        table(570000, 560, 255, 1040, 460, guild_row()),
        spinner(8004, 560, 280),
        toast(40000, 560, 300),
        title="ui.guild.search",
        action=None,
    )


def detail():
    members = row(560, 84, player(42, 330))
    return popup(
        920,
        600,
        picture(None, 170, 300, "panel_dark", size=(270, 470)),
        emblem(40000, 170, 410, 1.7),
        text(9000, 170, 290, size=24, box=(250, 60), colour=GOLD),
        picture(None, 146, 236, "star_on", scaleX=0.8, scaleY=0.8),
        text(9004, 184, 236, size=22, colour=GOLD),
        text(9001, 170, 196, size=20),
        button(POPUP + 7002, 170, 116, "guild_join", size=(220, 68), colour="gold"),
        button(POPUP + 7003, 170, 116, "guild_ask", size=(220, 68), colour="green"),
        table(560000, 610, 275, 560, 480, members),
        spinner(8004, 610, 290),
        title="ui.guild.members",
        action=None,
    )


def creation():
    return popup(
        720,
        520,
        emblem(20000, 150, 280, 1.8),
        button(POPUP + 7002, 150, 130, "guild_emblem", size=(180, 60)),
        text(None, 460, 380, "ui.guild.found.name", size=22, box=(420, 30)),
        input_box(6000, 460, 330, 420, maxlength=31),
        text(None, 460, 262, "ui.guild.found.price", size=20, box=(420, 30)),
        picture(None, 420, 212, "Kelda/image/mask/icon_crystal_29x46.png"),
        text(None, 480, 212, "500", size=28, colour=GOLD),
        button(POPUP + 7003, 460, 130, "guild_found", size=(280, 72), colour="gold"),
        toast(30000, 360, 280),
        title="ui.guild.found",
    )


def presets():
    places = [
        group(
            (number + 1) * 10000,
            120 + 160 * number,
            240,
            150,
            170,
            plate(POPUP + 7002 + number, 75, 85, (150, 170)),
            picture(8001, 75, 85, "row_selected", size=(150, 170), visible=False),
            emblem(20000, 75, 85, 1.2),
        )
        for number in range(5)
    ]
    return popup(
        880,
        420,
        places,
        button(POPUP + 7007, 440, 76, "ok", colour="gold"),
        title="ui.guild.emblem",
        close=False,
    )


# --- Home


def house(first, x, y, icon, caption, scale=1.0):
    """A building of the yard and the board with its name; both lead inside."""
    own = element("MENUITEMSPRITE", tag=first, normalImage=f"{GUILD}{icon}.png", action=1)
    return [
        element("ACTIONBUTTON", own, tag=DOORS, x=x, y=y, scaleX=scale, scaleY=scale),
        button(DOORS + first + 1, x, y - 96, caption, size=(170, 52), zorder=2),
    ]


def banner():
    """Who the guild is."""
    points = group(
        60000,
        95,
        66,
        170,
        44,
        picture(None, 85, 22, "slot", size=(166, 42)),
        picture(None, 24, 22, "Kelda/image/mask/guild_shop_medal_52x53.png", scaleX=0.65, scaleY=0.65),
        text(9000, 98, 22, size=20, colour=GOLD),
    )
    experience = [
        picture(None, 254, 436, "bar_back", size=(206, 26)),
        picture(8005, 154, 436, "Kelda/image/lua/BR_expBar.png", ax=0),
        text(9004, 254, 436, size=14),
    ]
    return experience, points


def home():
    experience, points = banner()
    master = [
        button(DOORS + own, x, 180, caption, size=(112, 50))
        for own, x, caption in (
            (7013, 72, "guild_settings"),
            (7014, 190, "guild_notice"),
            (7015, 308, "guild_emblem"),
        )
    ]
    panel = group(
        10000,
        640,
        320,
        1280,
        640,
        picture(None, 830, 320, f"{GUILD}yard.jpg"),
        picture(None, 190, 320, "panel", size=(372, 580)),
        group(20000, 190, 296, 344, 150, panel="panel_dark"),
        emblem(50000, 78, 486, 1.2),
        text(9000, 254, 550, size=24, box=(210, 60), colour=GOLD),
        text(9002, 254, 496, size=20),
        text(None, 200, 464, "ui.guild.members", size=16, colour=GREY, box=(100, 24)),
        text(9001, 310, 464, size=18),
        experience,
        rich(9005, 190, 296, 316, 120),
        master,
        points,
        button(DOORS + 7012, 282, 66, "guild_houses", size=(176, 58), colour="green"),
        house(7010, 560, 430, "hall", "guild_members"),
        house(7002, 820, 430, "camp", "guild_camp"),
        house(7008, 1090, 430, "church", "guild_church"),
        house(7006, 560, 190, "shop", "guild_shop"),
        house(7004, 820, 190, "board", "guild_log"),
        picture(8000, 672, 150, scaleX=0.4, scaleY=0.4, zorder=3),
        picture(8001, 932, 390, scaleX=0.4, scaleY=0.4, zorder=3),
        picture(8010, 1160, 500, "red_dot", scaleX=1.3, scaleY=1.3, visible=False, zorder=3),
        button(DOORS + 7016, 1110, 210, "guild_raid", size=(240, 76), colour="red"),
        button(DOORS + 7017, 1110, 118, "guild_war", size=(240, 76), colour="gold"),
        picture(8011, 1224, 150, f"{GUILD}war.png", visible=False, zorder=3),
    )
    return [group(10000, 640, 320, 1280, 640, panel), toast(20000, 640, 360)]


def member_list():
    """What the last column tells changes with the tab."""
    member = row(
        920,
        90,
        player(45, 300),
        picture(8004, 540, 45),
        group(8006, 640, 62, 0, 0),
        text(9003, 640, 28, size=20, box=(220, 28)),
        button(POPUP + 7005, 830, 45, "show", size=(140, 56)),
    )
    tabs = [
        tab(POPUP + 7002 + number, 210 + 200 * number, 548, name)
        for number, name in enumerate(("guild_last_seen", "guild_contribution", "guild_position"))
    ]
    return popup(
        1000,
        660,
        tabs,
        group(10000, 500, 270, 960, 500, spinner(8000, 480, 250)),
        table(560000, 500, 265, 920, 490, member),
        toast(50000, 500, 300),
        toast(100000, 500, 300),
        title="ui.guild.members",
        action=None,
    )


def member():
    """Making an elder and taking it back share a place."""
    return popup(
        620,
        480,
        picture(None, 310, 350, "panel_dark", size=(540, 110)),
        picture(8000, 110, 350, scaleX=0.85, scaleY=0.85),
        picture(8001, 110, 350, scaleX=0.85, scaleY=0.85, zorder=1),
        text(9000, 190, 350, size=24, colour=GOLD),
        text(9001, 390, 366, size=26, box=(330, 34), align="left"),
        text(9002, 390, 332, size=20, box=(330, 28), align="left", colour=GREEN),
        button(POPUP + 7002, 180, 230, "guild_promote", size=(230, 64)),
        button(POPUP + 7006, 180, 230, "guild_demote", size=(230, 64), visible=False),
        button(POPUP + 7003, 440, 230, "guild_hand_over", size=(230, 64), colour="gold"),
        button(POPUP + 7004, 180, 140, "guild_expel", size=(230, 64), colour="red"),
        button(POPUP + 7005, 440, 140, "guild_leave", size=(230, 64), colour="red"),
        toast(50000, 310, 240, width=580),
    )


# --- Log, settings, emblem


def log():
    days, width, height = 30, 980, 520
    headers = [
        group(
            (day + 1) * 10000,
            width // 2,
            0,
            width,
            44,
            picture(None, width // 2, 22, "panel_light", size=(width, 40)),
            text(9000, width // 2, 22, size=22, colour=GOLD),
            visible=False,
        )
        for day in range(days)
    ]
    ends = [picture(8000 + day, width // 2, 0, "line", scaleX=2.2, visible=False) for day in range(days)]
    inside = element("LAYOUT", headers, ends, tag=10000, w=width, h=height)
    room = {"w": width, "h": height, "inner_w": width, "inner_h": height}
    view = element("SCROLLVIEW", inside, tag=20000, x=540 - width // 2, y=30, direction="vertical", **room)
    empty = text(None, 540, 30 + height - 22, "ui.list.empty", size=20, colour=GREY)  # the first day covers it
    return popup(1080, 640, empty, view, title="ui.guild.log")


def settings():
    applicant = row(
        820,
        90,
        player(45, 260),
        button(POPUP + 7009, 570, 45, "guild_accept", size=(140, 56), colour="green"),
        button(POPUP + 7008, 725, 45, "guild_refuse", size=(140, 56), colour="red"),
    )
    requests = group(
        10000,
        450,
        240,
        860,
        440,
        text(9000, 430, 412, size=22),
        table_or_words(570000, 430, 195, 820, 380, applicant),
        spinner(8000, 430, 200),
    )

    def stepper(y, words, label, less, more, width):
        return [
            text(None, 230, y, words, size=22, box=(300, 60), align="left"),
            sign(POPUP + less, 440, y, "left"),
            picture(None, 600, y, "slot", size=(230, 60)),
            text(label, 600, y, size=24, box=(width, 40)),
            sign(POPUP + more, 760, y, "right"),
        ]

    options = group(
        20000,
        450,
        240,
        860,
        440,
        stepper(330, "ui.guild.minlevel", 9000, 7004, 7005, 220),
        stepper(220, "ui.guild.jointype", 9001, 7006, 7007, 220),
        button(POPUP + 7010, 430, 80, "save", size=(240, 70), colour="gold"),
        visible=False,
    )
    return popup(
        900,
        620,
        tab(POPUP + 7002, 340, 508, "guild_applicants"),
        tab(POPUP + 7003, 560, 508, "guild_options"),
        requests,
        options,
        toast(50000, 450, 300),
        title="ui.guild.joining",
        action=None,
    )


def emblems():
    def place(column):
        return group(
            (column + 1) * 10000,
            84 + 168 * column,
            95,
            160,
            184,
            plate(POPUP + 7002 + column, 80, 92, (158, 182)),
            picture(8000, 80, 120, scaleX=0.9, scaleY=0.9),
            picture(8001, 80, 120, scaleX=0.9, scaleY=0.9),
            text(9000, 80, 54, size=16, box=(150, 24)),
            picture(8002, 40, 24, "Kelda/image/mask/icon_coin_30x32.png", scaleX=0.8, scaleY=0.8, visible=False),
            picture(8003, 40, 24, "Kelda/image/mask/icon_crystal_29x46.png", scaleX=0.6, scaleY=0.6, visible=False),
            text(9001, 92, 24, size=18, colour=GOLD),
            text(9002, 80, 24, size=18),
        )

    tabs = [
        tab(POPUP + 7007 + number, 470 + 200 * number, 556, name)
        for number, name in enumerate(("guild_shapes", "guild_marks", "guild_ornaments"))
    ]
    preview = group(
        20000,
        180,
        360,
        300,
        350,
        emblem(10000, 150, 230, 2),
        picture(None, 70, 76, "Kelda/image/mask/icon_coin_30x32.png"),
        text(9000, 170, 76, size=22),
        picture(None, 70, 32, "Kelda/image/mask/icon_crystal_29x46.png", scaleX=0.8, scaleY=0.8),
        text(9001, 170, 32, size=22),
        panel="panel_dark",
    )
    return popup(
        1080,
        670,
        preview,
        button(POPUP + 7010, 180, 140, "guild_reset", size=(220, 56)),
        button(POPUP + 7006, 180, 66, "save", size=(220, 64), colour="gold"),
        tabs,
        table(630000, 690, 270, 680, 500, row(680, 190, [place(column) for column in range(4)], panel=None)),
        spinner(8001, 690, 280),
        toast(100000, 540, 330),
        title="ui.guild.emblem",
        action=None,
    )


def layouts():
    return {
        "GuildUI.xml": no_guild(),
        "GuildJoinPopup.xml": join_list(),
        "GuildFindPopup.xml": search(),
        "GuildJoinDetailPopup.xml": detail(),
        "GuildCreatePopup.xml": creation(),
        "GuildCreateSelectEmblemPopup.xml": presets(),
        "GuildMainUI.xml": home(),
        "GuildMainMemberListPopup.xml": member_list(),
        "GuildMainMemberListDetailPopup.xml": member(),
        "GuildMainRecordPopup.xml": log(),
        "GuildMainSettingPopup.xml": settings(),
        "GuildMainSelectEmblemPopup.xml": emblems(),
    }
