"""The point types: everything that can be paid or won is (type, amount, parameter)."""

ITEM, STAMINA, CRYSTAL, GOLD, FOREST_STAMINA, TOWER_MEDAL, ARENA_MEDAL, LEAGUE_POINT, GUILD_MEDAL = range(1, 10)
SKILL_POINT, PLAYER_EXP, ARENA_STAMINA, LEAGUE_STAMINA, HERO, HERO_EXP, COLLECTION_MEDAL, SUMMON_STONE = range(10, 18)
EVENT_STAMINA, GUILD_WAR_POINT = 18, 19
GUILD_POINT = 50

NOTHING = (0, 0, 0)


def attributes(rewards, kind, amount, parameter, first=0):
    """The rewards as numbered attributes; the names have a {} where the number stands."""
    row = {}
    for place, reward in enumerate(rewards, first):
        row |= {name.format(place): value for name, value in zip((kind, amount, parameter), reward)}
    return row
