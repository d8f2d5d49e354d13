"""Parts of the info popup that belong to single ways of growing, and their popups."""

from elements import group, table, row


def skill_pane():
    skills = row(380, 104)
    return group(40000, 1050, 290, 390, 560, table(510000, 195, 280, 384, 552, skills))


def skill_description():
    return group(50000, 640, 320, 0, 0, visible=False)


def step_preview():
    return group(90000, 640, 320, 0, 0, visible=False)


def layouts():
    return {}
