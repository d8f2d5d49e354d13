#!/usr/bin/env python3
"""Fills the folder that the local server gives out: banner pictures, patches and the first full set of resources.

    downloads.py FOLDER --packaged FOLDER --cache FOLDER
"""

import argparse
import sys
from pathlib import Path
from zipfile import ZIP_DEFLATED, ZipFile, ZipInfo

sys.path.insert(0, str(Path(__file__).resolve().parent.parent / "look"))

import draw  # noqa: E402
from pictures.places import GROUNDS, landscape  # noqa: E402
from pictures.svg import CREAM, NIGHT  # noqa: E402

BASE_VERSION = 17090600
LOCALES = ("en", "ko")

# folder -> scenery, sign, headline by locale
BANNERS = {
    "harvest": ("meadow", "🎃", ("Harvest Fair", "추수 잔치")),
    "summoning": ("sky", "🌟", ("Summoning Nights", "소환의 밤")),
    "crystals": ("treasury", "💎", ("Crystal Market", "크리스탈 장터")),
    "package_start": ("meadow", "🎁", ("Starter Pack", "시작 꾸러미")),
    "package_week": ("sky", "🧺", ("Weekly Pack", "주간 꾸러미")),
    "ticket_crystal": ("treasury", "💎", ("Daily Crystals", "매일 크리스탈")),
    "ticket_stamina": ("meadow", "🪽", ("Daily Stamina", "매일 날개")),
    "ticket_gold": ("treasury", "🪙", ("Daily Gold", "매일 골드")),
    "booster_exp": ("sky", "📚", ("Experience Boost", "경험치 두 배")),
    "pass_level": ("sky", "⛰️", ("Level Pass", "레벨 패스")),
}
SIZES = {
    "big.jpg": (860, 480),
    "mini_top.jpg": (420, 72),
    "mini_town.jpg": (200, 120),
    "mini_gacha.jpg": (300, 90),
    "mini_crystal_shop.jpg": (440, 60),
    "mini_dailybonus.jpg": (300, 90),
    "pack.jpg": (170, 108),
    "icon.png": (96, 96),
}

# Patches bring news; each replaces the one before.
PATCHES = {
    BASE_VERSION + 1: "The fair has opened its gates.\n",
    BASE_VERSION + 2: "The fair stays for another week.\n",
}


def banner(ground, sign, headline, width, height):
    """Wide ones have the sign before the headline, others above it; an icon is the sign alone."""
    drawing = landscape(ground, width, height)
    if width < 1.2 * height:
        return drawing.emoji(width / 2, height / 2, height * 0.7, sign)
    if width > 3 * height:
        drawing.emoji(height * 0.6, height / 2, height * 0.8, sign)
        left, top, tall = height * 1.1, height * 0.25, height * 0.5
    else:
        drawing.emoji(width / 2, height * 0.38, height * 0.55, sign)
        left, top, tall = width * 0.08, height * 0.72, height * 0.2
    wide = width - left - width * 0.08
    drawing.box(left, top, wide, tall, NIGHT, tall * 0.25, opacity=0.75)
    return drawing.text(left + wide / 2, top + tall * 0.72, tall * 0.64, headline, CREAM)


def pack(archive, entries):
    """Equal contents give equal bytes, whenever they are packed."""
    archive.parent.mkdir(parents=True, exist_ok=True)
    with ZipFile(archive, "w", ZIP_DEFLATED) as out:
        for name, content in entries:
            out.writestr(ZipInfo(name, (2017, 9, 6, 0, 0, 0)), content, ZIP_DEFLATED)


def packaged_files(packaged, part):
    return [("res/" + str(path.relative_to(packaged)), path.read_bytes()) for path in sorted(packaged.glob(part)) if path.is_file()]


def write_list(path, *names):
    path.write_bytes("".join(f"{name}\r\n" for name in names).encode())


def main():
    options = argparse.ArgumentParser()
    options.add_argument("folder", type=Path)
    options.add_argument("--packaged", type=Path)
    options.add_argument("--cache", type=Path)
    options = options.parse_args()
    options.cache.mkdir(parents=True, exist_ok=True)

    for name, (ground, sign, headlines) in BANNERS.items():
        for locale, headline in zip(LOCALES, headlines):
            for picture, size in SIZES.items():
                drawing = banner(ground, sign, headline, *size)
                draw.place(draw.draw(options.cache, drawing), options.folder / "banner" / name / locale / picture)

    for version, news in PATCHES.items():
        pack(options.folder / "patch" / f"{version}.zip", [("res/Kelda/news.txt", news)])

    full = options.folder / "full_patch" / str(BASE_VERSION)
    pack(full / "sounds.zip", packaged_files(options.packaged, "s/*"))
    for locale in LOCALES:
        pack(full / locale / "pictures.zip", packaged_files(options.packaged, f"Kelda/{locale}/image/**/*"))
    font = "f/NanumGothicBold.ttf"
    draw.place(options.packaged / font, options.folder / "res" / font)

    # By these lists the client knows the parts of the full set, and the packaged files that it copies for itself.
    write_list(options.packaged.parent / "zipfilelist.txt", "sounds.zip")
    write_list(options.packaged.parent / "zipfilelist_locale.txt", "pictures.zip")
    write_list(options.packaged.parent / "filelist.txt", f"./res/{font}")


if __name__ == "__main__":
    main()
