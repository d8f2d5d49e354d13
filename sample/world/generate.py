#!/usr/bin/env python3
"""Writes the sample world: the game tables into data.zip, the string tables and word lists beside it.

    generate.py FOLDER --password PASSWORD

FOLDER becomes what the client sees as its packaged resources. The same lists always give the same tables.
"""

import argparse
import shutil
import subprocess
from pathlib import Path

from tables import (
    account,
    arena,
    check,
    forest,
    guidance,
    guild,
    heroes,
    items,
    lists,
    maps,
    quests,
    restaurant,
    shops,
    texts,
    tower,
)


def game_tables(said):
    return (
        account.files(said)
        | items.files(said, heroes.collectable())
        | heroes.files(said)
        | maps.files(said)
        | shops.files()
        | arena.files(said)
        | forest.files()
        | guild.files(said)
        | tower.files()
        | restaurant.files(said)
        | quests.files(said)
        | guidance.files(said)
    )


def word_lists():
    """Each word on its own line, every line ended as the filter expects it."""
    for locale in ("en", "ko"):
        words = (lists.FOLDER / f"bad_words_{locale}.txt").read_text(encoding="utf-8").split()
        for name in ("BadWordChat.txt", "BadWordNickName.txt"):
            yield f"Kelda/{locale}/data/{name}", "".join(word + "\r\n" for word in words)


def write(folder, files):
    for name, text in files.items():
        path = folder / name
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_bytes(text.encode("utf-8"))


def main():
    arguments = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    arguments.add_argument("folder", type=Path)
    arguments.add_argument("--password", required=True)
    options = arguments.parse_args()

    said = texts.Texts()
    tables = game_tables(said)
    check.check(tables, said)
    write(options.folder, said.files() | dict(word_lists()))

    packing = options.folder / "packing"
    shutil.rmtree(packing, ignore_errors=True)
    write(packing, {f"Kelda/data/{name}": text for name, text in tables.items()})
    (packing / "new.zip").unlink(missing_ok=True)
    subprocess.run(["zip", "-q", "-r", "-X", "-D", "-P", options.password, "new.zip", "Kelda"], cwd=packing, check=True)
    (packing / "new.zip").replace(options.folder / "data.zip")
    shutil.rmtree(packing)


if __name__ == "__main__":
    main()
