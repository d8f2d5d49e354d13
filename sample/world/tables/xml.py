"""Writes the table files: one document element, one element per record, values as attributes."""

from xml.sax.saxutils import quoteattr


def element(tag, attributes, children=()):
    head = "<" + tag + "".join(f" {name}={quoteattr(str(value))}" for name, value in attributes.items())
    if not children:
        return head + "/>"
    return head + ">\n" + "\n".join(children) + f"\n</{tag}>"


def document(root, elements):
    return '<?xml version="1.0" encoding="utf-8"?>\n' + element(root, {}, list(elements) or ["<!-- empty -->"]) + "\n"


def table(rows, root="root", record="row"):
    """A flat table from a list of dictionaries."""
    return document(root, [element(record, row) for row in rows])


def numbered(stem, values, first=1):
    """Numbered attributes: stem1, stem2, ..."""
    return {f"{stem}{number}": value for number, value in enumerate(values, first)}
