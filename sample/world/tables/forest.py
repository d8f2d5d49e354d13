"""The mysterious forest: what searching and refilling cost, and what a gathering team finds by the hour."""

from .xml import numbered, table

SEARCH_FEES = (500, 1000, 1500, 2000, 3000, 4000, 5000, 7000, 9000, 12000)
REFILL_PRICES = (30, 50, 80, 120, 200)
HOURS = (4, 8, 12)
# Crystals or summon stones after a won fight: amount, chance per thousand, chance that it is crystals
SPOILS = ((1, 600, 300), (2, 250, 300), (3, 100, 400), (5, 50, 500))


def gathered(hours, name, percent, amount):
    """Extra percent for each of the 40 hero levels of strength."""
    return {"ucHour": hours, name: amount} | numbered(percent, (hours * (2 + step) // 4 for step in range(41)), 0)


def files():
    return {
        "mysteriousforest_searchfee.xml": table(
            ({"ucStep": step, "usSearchFee": fee} for step, fee in enumerate(SEARCH_FEES, 1)), "Root"
        ),
        "mysteriousforest_staminarefill.xml": table(
            ({"ucStep": step, "usCrystalFee": fee} for step, fee in enumerate(REFILL_PRICES, 1)), "Root"
        ),
        "mysteriousforest_gathercrystalinfo.xml": table(
            (gathered(hours, "ucCrystal", "usCrystalPercent", hours // 4) for hours in HOURS), "Root"
        ),
        "mysteriousforest_gathersummoninfo.xml": table(
            (gathered(hours, "ucSummon", "ucSummonPercent", hours // 2) for hours in HOURS), "Root"
        ),
        "mysteriousforest_battlecrystalinfo.xml": table(
            (
                {
                    "ucCrystalCount": amount,
                    "ucSummonCount": amount,
                    "ssProbability": chance,
                    "ssCrystalProbability": crystals,
                }
                for amount, chance, crystals in SPOILS
            ),
            "Root",
        ),
        "mysteriousforest_battlestaminainfo.xml": table(
            ({"ucStaminaCount": count, "ucProbability": 40 - 10 * count} for count in (1, 2, 3)), "Root"
        ),
    }
