"""The rules that turn the hand-written lists of this folder into the tables of the game."""
