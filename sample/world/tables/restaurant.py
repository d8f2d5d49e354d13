"""What the restaurant cooks, from lists/foods.txt."""

from . import lists
from .xml import numbered, table


def foods():
    return lists.read(
        "foods.txt", "id", "name", "korean", "level", "minutes", "stamina", "ingredients", "face", "note", "korean_note"
    )


def recipe(texts, food):
    needs = [tuple(map(int, part.split("x"))) for part in food.ingredients.split()]
    return {
        "siFoodUniqueNumber": food.id,
        "cstrEngName": texts.say(f"food.{food.id}", food.name, food.korean),
        "cstrEngScriptName": texts.say(f"foodScript.{food.id}", food.note, food.korean_note),
        "ssMakeMinLevel": food.level,
        "ucStaminaFromFood": food.stamina,
        "siFoodSellMoney": 500 * food.stamina,
        "siFoodCompleteMinute": food.minutes,
        "siFoodGetLimitMinute": 1440,
        "siRevivalCostCrystal": 2 * food.stamina,
        **numbered("siNeedItemUniqueNumber", (item for item, _ in needs)),
        **numbered("ssNeedItemCount", (count for _, count in needs)),
    }


def files(texts):
    return {
        "restaurantfood.xml": table(recipe(texts, food) for food in foods()),
        "restaurantdefine.xml": table([{"ucTodayReceiveMaxStamina": 120, "ucDefaultCookingMaxCount": 2}]),
    }
