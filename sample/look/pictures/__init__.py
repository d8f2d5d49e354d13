"""Draws everything that the game shows. Each module is a table of picture names with the way they are drawn."""
