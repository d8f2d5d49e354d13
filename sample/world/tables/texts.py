"""The string tables: every text that a table names is said here in both languages."""

from . import lists
from .xml import table


class Texts:
    def __init__(self):
        self.plain = {row.key: (row.en, row.ko) for row in lists.read("texts.txt", "key", "en", "ko")}
        self.interface = {}
        for path in sorted((lists.FOLDER / "ui").iterdir()):
            for row in lists.read(f"ui/{path.name}", "key", "en", "ko"):
                if row.key in self.interface:
                    raise ValueError(f"text {row.key} is listed twice")
                self.interface[row.key] = (row.en, row.ko)

    def say(self, key, english, korean):
        """Defines a text and returns its key."""
        if key in self.plain:
            raise ValueError(f"text {key} is defined twice")
        self.plain[key] = (english, korean)
        return key

    def files(self):
        out = {}
        for column, locale in enumerate(("en", "ko")):
            for name, source in (("String.xml", self.plain), ("uiString.xml", self.interface)):
                rows = [{"n": key, "v": unescape(values[column])} for key, values in source.items()]
                out[f"Kelda/{locale}/data/{name}"] = table(rows, "Root", "t")
        return out


def unescape(text):
    """In the lists \\n is a line break and \\s a blank that must stay at the edge."""
    return str(text).replace("\\n", "\n").replace("\\s", " ")
