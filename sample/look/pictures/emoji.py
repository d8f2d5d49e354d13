"""Colour pictures from the emoji font. A drawing names them as "emoji:SIGN"; they are put in when it is finished."""

import base64
import os
import re
import subprocess
import threading
from functools import lru_cache
from hashlib import sha1


def put_in(svg, cache):
    """The drawing with every emoji in it."""
    return re.sub(r'"emoji:([^"]+)"', lambda found: f'"{data(found[1], cache)}"', svg)


@lru_cache(maxsize=None)
def data(sign, cache):
    """The picture as a data address, drawn by pango-view when it is met for the first time."""
    path = cache / f"emoji-{sha1(sign.encode()).hexdigest()[:16]}.png"
    if not path.exists():
        unfinished = path.with_suffix(f".{os.getpid()}-{threading.get_ident()}.png")
        subprocess.run(
            [
                "pango-view",
                "--no-display",
                "--background=transparent",
                "--margin=0",
                "--font=Noto Color Emoji 96",
                "--text",
                sign,
                "--output",
                unfinished,
            ],
            check=True,
        )
        unfinished.replace(path)
    return "data:image/png;base64," + base64.b64encode(path.read_bytes()).decode()
