#!/usr/bin/env python3
"""Writes the layout files of the screens from the descriptions in screens/.

    write.py FOLDER

Every module there has a function layouts() that gives file names with their elements. elements.py has the words that
they are described with; each word is one element of a layout file, or a few that belong together.
"""

import importlib
import sys
from pathlib import Path

import elements

HERE = Path(__file__).resolve().parent
sys.path.insert(0, str(HERE.parent / "world"))


def main():
    folder = Path(sys.argv[1])
    written = {}
    for path in sorted((HERE / "screens").glob("*.py")):
        for name, content in importlib.import_module(f"screens.{path.stem}").layouts().items():
            if name in written:
                raise ValueError(f"{name} is described in {written[name]} and in {path.name}")
            written[name] = path.name
            (folder / name).write_text(elements.document(content), encoding="utf-8")


if __name__ == "__main__":
    main()
