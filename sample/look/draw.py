#!/usr/bin/env python3
"""Draws the pictures of the game, plays its sounds into files and fetches its font.

    draw.py FOLDER --cache FOLDER

What has been drawn once stays in the cache, so a second run only draws what has changed.
"""

import argparse
import os
import shutil
import subprocess
import sys
import threading
from concurrent.futures import ProcessPoolExecutor, ThreadPoolExecutor
from functools import partial
from hashlib import sha1
from pathlib import Path

HERE = Path(__file__).resolve().parent
sys.path.insert(0, str(HERE.parent / "world"))

import bitmap_fonts  # noqa: E402
import sounds  # noqa: E402
from pictures import (  # noqa: E402
    arena,
    battle,
    challenge,
    effects,
    emoji,
    fighters,
    frames,
    guide,
    guild,
    icons,
    interface,
    outcome,
    people,
    places,
    stage,
    story,
    summons,
    things,
    title,
    town,
    truetype,
    war,
    words,
)

WORKERS = min(4, os.cpu_count() or 1)


def place(source, target):
    """Copies a finished file unless the same is there."""
    if (
        target.exists()
        and target.stat().st_mtime_ns == source.stat().st_mtime_ns
        and target.stat().st_size == source.stat().st_size
    ):
        return
    target.parent.mkdir(parents=True, exist_ok=True)
    shutil.copy2(source, target)


def finish(wanted, make):
    """The cached file of that name; make writes it first when it is not there. Several builds may share the cache."""
    if not wanted.exists():
        unfinished = wanted.with_stem(f"{wanted.stem}-{os.getpid()}-{threading.get_ident()}")
        make(unfinished)
        unfinished.replace(wanted)
    return wanted


def draw(cache, drawing):
    svg = str(drawing)
    return finish(
        cache / f"{sha1(svg.encode()).hexdigest()}.png",
        lambda path: subprocess.run(
            ["rsvg-convert", "--output", path], input=emoji.put_in(svg, cache).encode(), check=True
        ),
    )


def draw_all(folder, cache):
    """Pictures named .jpg are PNG inside: the engine looks at the content, and nothing is lost."""
    drawings = {}
    places_and_people = battle, places, people, fighters, stage, story, summons, title, town, arena, challenge
    for part in (interface, effects, frames, guide, guild, war, outcome, things, icons, *places_and_people, words, bitmap_fonts):
        drawings |= part.pictures()
    with ThreadPoolExecutor(WORKERS) as pool:
        for name, finished in zip(drawings, pool.map(lambda drawing: draw(cache, drawing), drawings.values())):
            place(finished, folder / name)


def play(cache, sound):
    tune, rounds = sound
    return finish(
        cache / f"{sha1(repr(sound).encode()).hexdigest()}.mp3",
        lambda path: sounds.write(path, sounds.play(*tune), rounds),
    )


def play_all(folder, cache):
    tunes = sounds.tunes()
    with ProcessPoolExecutor(WORKERS) as pool:
        for name, finished in zip(tunes, pool.map(partial(play, cache), tunes.values())):
            place(finished, folder / name)


def main():
    arguments = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    arguments.add_argument("folder", type=Path)
    arguments.add_argument("--cache", type=Path, required=True)
    options = arguments.parse_args()
    options.cache.mkdir(parents=True, exist_ok=True)

    draw_all(options.folder, options.cache)
    play_all(options.folder, options.cache)
    place(truetype.font_file(), options.folder / "f/NanumGothicBold.ttf")
    for name, text in (bitmap_fonts.files() | stage.files() | story.files() | summons.files() | fighters.files()).items():
        (options.folder / name).parent.mkdir(parents=True, exist_ok=True)
        (options.folder / name).write_text(text, encoding="utf-8")


if __name__ == "__main__":
    main()
