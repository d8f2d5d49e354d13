"""What the seven shops sell. A shop has twelve places; each place draws one slot, each slot one item.

Slot ids: 100 * kind of place + number; the secret shops keep their soul stones in slots 2000 to 3000, which makes the
roll price them in crystals.
"""

from . import heroes, items
from .maps import found_gear
from .strength import TOP_LEVEL, usual_grade
from .xml import document, element, numbered, table

SHOPS = ("NORMAL", "SECRETE_1", "SECRETE_2", "PVP", "GUILD", "TOWER", "PVP3")
SLOT_FILES = ("normal", "secret1", "secret2", "pvp1", "guild", "top", "pvp3")
GOODS_FILES = ("normal", "secrete_1", "secrete_2", "pvp", "guild", "tower", "pvp3")
STONES = {
    "SECRETE_1": "wagon",
    "SECRETE_2": "wagon",
    "PVP": "arena",
    "PVP3": "arena",
    "GUILD": "guild",
    "TOWER": "tower",
}

# Player levels between which a shop keeps the same goods.
LEVEL_BANDS = (1, 11, 21, 31, 41, 51, 61, 71, 81, 91)

SUPPLIES = (
    (1201, 5, 10),
    (1202, 2, 5),
    (1211, 5, 10),
    (1212, 2, 5),
    (1221, 3, 5),
    (1231, 5, 10),
    (1204, 1, 2),
    (1213, 1, 3),
    (1222, 1, 3),
    (1234, 1, 3),
    (1242, 1, 1),
    (1244, 1, 1),
)
REFRESH_PRICES = (10, 20, 40, 80, 100, 150, 200)
REFRESH_HOURS = (9, 12, 18, 21)


def slots(shop):
    """id -> (description, [(item, fewest, most, chance)])"""
    found = {100 + n: ("supplies", [(item, low, high, 1000)]) for n, (item, low, high) in enumerate(SUPPLIES)}
    for grade in range(12):
        found[200 + grade] = (
            f"gear of grade {grade}",
            [(found_gear(grade, kind), 1, 1 if grade < 3 else 3, 1) for kind in range(1, len(items.GEAR) + 1)],
        )
    for hero in heroes.collectable():
        if hero.stones == STONES.get(shop):
            found[(2000 if shop.startswith("SECRETE") else 300) + hero.id] = (
                f"stones of {hero.name}",
                [(items.soul_stone(hero.id), 1, 3, 1)],
            )
    return found


def slot_table(shop):
    return table(
        (
            {
                "id": identity,
                "desc": text,
                "srcId": item,
                "sellMin": low,
                "sellMax": high,
                "sellMinProb": 700,
                "sellMaxProb": 300,
                "probablility": chance,
            }
            for identity, (text, units) in slots(shop).items()
            for item, low, high, chance in units
        ),
        "root",
        "Unit",
    )


def goods(candidates):
    return element("Goods", {}, [element("Candidate", {"slotId": slot, "Probablility": 1}) for slot in candidates])


def goods_table(shop):
    offered = slots(shop)
    stones = [slot for slot in offered if slot >= 300]
    infos = []
    for number, first in enumerate(LEVEL_BANDS, 1):
        last = LEVEL_BANDS[number] - 1 if number < len(LEVEL_BANDS) else TOP_LEVEL
        gear = [200 + grade for grade in {max(0, usual_grade(last) - 1), usual_grade(last)}]
        places = [goods(gear)] * 6 + [goods(range(100 + 2 * n, 102 + 2 * n)) for n in range(6 - min(2, len(stones)))]
        places += [goods(stones)] * min(2, len(stones))
        infos.append(
            element(
                "ShopInfo",
                {"id": number, "minUserLevel": first, "maxUserLevel": last, "desc": f"level {first}"},
                places,
            )
        )
    return document("root", [element("ShopInfoGroup", {"type": shop}, infos)])


def refresh_table():
    elements = [
        element(
            "shopRefresh",
            {"shopType": shop},
            [
                element("refresh", {"count": count, "point": price, "pointType": 3})
                for count, price in enumerate(REFRESH_PRICES, 1)
            ],
        )
        for shop in range(len(SHOPS))
    ]
    hours = [*REFRESH_HOURS, *[-1] * (10 - len(REFRESH_HOURS))]
    elements.append(
        element(
            "refreshTime",
            {},
            [
                element(
                    "refresh", {"shopType": shop, "vipAlways": {1: 10, 2: 11}.get(shop, 0)} | numbered("time", hours)
                )
                for shop in range(len(SHOPS))
            ],
        )
    )
    elements.append(
        element(
            "shopOpen",
            {},
            [
                element(
                    "open",
                    {
                        "shopType": shop,
                        "startPercent": start,
                        "maxPercent": 30,
                        "increaseRate": 1.2,
                        "durationTime": 3600,
                        "vipOpenPrice": price,
                    },
                )
                for shop, start, price in ((1, 3, 100), (2, 1.5, 300))
            ],
        )
    )
    return document("root", elements)


def files():
    out = {f"shop_slot_info_{name}.xml": slot_table(shop) for shop, name in zip(SHOPS, SLOT_FILES)}
    out |= {f"shop_info_{name}.xml": goods_table(shop) for shop, name in zip(SHOPS, GOODS_FILES)}
    return out | {"shop_refresh_info.xml": refresh_table()}
