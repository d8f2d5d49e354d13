"""Stops the build when a table names something that does not exist, and says where."""

import re

# What an attribute must name, by the attribute.
REFERENCES = (
    (
        "item",
        r"itemId|srcId|slItemUniqueNumber(?:Part)?\d|siNeedItemUniqueNumber\d|slSoulUniqueNumber|siItemUniqueNumber",
    ),
    ("hero", r"charId|char\d\d_id|character_\d\d_id|siOnwerCharacterUniqueNumber|siboss_id|unique"),
    ("skill", r"exSkill\d+|skill\d"),
    ("map", r"fileName|imFileName|adFileName|heroFileName|foodFileName"),
    ("text", r"cstr\w+Name|cstrDailyQuest\w+|cstrMission\w+"),
)
KEYS = {
    "item": ("item.xml", "slItemUniqueNumber"),
    "hero": ("character.xml", "slCharacterUniqueNumber"),
    "skill": ("skill.xml", "slSkillUniqueNumber"),
}
ITEM_POINT = re.compile(r'PointType(\d?)="1" \w*PointValue\1="\d+" \w*PointParam\1="(\d+)"')


def known_names(tables, texts):
    names = {kind: set(re.findall(rf' {key}="(\d+)"', tables[file])) | {"0"} for kind, (file, key) in KEYS.items()}
    return names | {"map": {"Kelda/data/" + name for name in tables}, "text": set(texts.plain)}


def check(tables, texts):
    names = known_names(tables, texts)
    for file, content in tables.items():
        for kind, attributes in REFERENCES:
            for attribute, value in re.findall(rf' ({attributes})="([^"]*)"', content):
                if value not in names[kind]:
                    raise ValueError(f'{file}: {attribute}="{value}" names no {kind}')
        for _, value in ITEM_POINT.findall(content):
            if value not in names["item"]:
                raise ValueError(f"{file}: a reward of item {value}, which does not exist")
