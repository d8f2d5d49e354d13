"""Reads the hand-written lists: one record a line, columns parted by " | ", the header line starts with "#id"."""

from pathlib import Path
from types import SimpleNamespace

FOLDER = Path(__file__).resolve().parent.parent / "lists"


def read(name, *columns):
    """The records of a list as objects with the given column names; numbers become integers."""
    records = []
    for line in (FOLDER / name).read_text(encoding="utf-8").splitlines():
        if not line.strip() or line.startswith("#"):
            continue
        fields = [field.strip() for field in line.split("|")]
        if len(fields) != len(columns):
            raise ValueError(f"{name}: {len(columns)} columns expected: {line}")
        records.append(SimpleNamespace(**{c: int(f) if f.isdigit() else f for c, f in zip(columns, fields)}))
    return records
