"""The sounds, written as little tunes and played by a small synthesiser; sox packs them.

A tune is a line of notes "name:beats", "-" is a pause, "+" joins notes of one chord; several lines sound together.
"""

import math
import struct
import subprocess
import wave
from array import array
from functools import cache
from operator import add
from zlib import crc32

from tables import heroes, lists

RATE = 22050
NOTES = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}

# name -> beat in seconds, how fast a note fades (per second), lines
EFFECTS = {
    "BUTTON_TOUCH": (0.05, 30, "E6:1 B6:1"),
    "BACKBUTTON_TOUCH": (0.05, 30, "B5:1 E5:1"),
    "MAP_MOVE": (0.06, 14, "C5:1 E5:1 G5:1"),
    "SELECT_ADVENTURE": (0.09, 9, "G4:1 C5:1 E5:1 G5:2"),
    "BATTLE_START": (0.14, 6, "C4+G4:1 C4+G4:1 E4+C5:1 G4+E5:3"),
    "CHARACTER_POP": (0.05, 18, "C5:1 G5:2"),
    "CHARACTER_PUSH": (0.05, 18, "G5:1 C5:2"),
    "CHARACTER_UPGRADE": (0.08, 8, "C5:1 E5:1 G5:1 C6+E6:4"),
    "CHARACTER_EVOLUTION": (0.1, 5, "C5:1 F5:1 A5:1 C6:1 F6+A6:6"),
    "CHARACTER_EQIUPITEM": (0.05, 22, "A4:1 E5:1 A5:2"),
    "CHARACTER_STATUP": (0.05, 14, "E5:1 G5:1 B5:2"),
    "CHARACTER_LEVELUP": (0.08, 7, "G5:1 C6:1 E6+G6:4"),
    "USE_EXPITEM": (0.05, 16, "C6:1 D6:1 E6:2"),
    "PLAYER_RANKUP": (0.13, 4, "C5:1 C5:1 C5:1 F5+A5:3 E5+G5:1 F5+A5+C6:6"),
    "CONTENTS_OPEN": (0.1, 5, "F5:1 A5:1 C6:1 F6+C6:6"),
    "ITEM_COMPOSITE1": (0.07, 12, "A4:1 A4:1 E5+A5:3"),
    "CHARACTER_SUMMON": (0.11, 4, "C4:1 G4:1 C5:1 E5:1 G5:1 C6+E6+G6:8"),
    "CHARACTER_CHANGESOUL": (0.06, 10, "E6:1 D6:1 B5:1 E6:3"),
    "CHARACTER_SUBEVOLUTION": (0.07, 9, "E5:1 A5:1 C6+E6:4"),
    "SOULSTONE_DIVIDE": (0.05, 14, "B5:1 G5:1 E5:1 B4:3"),
    "WEAPON_UPGRADE_FAIL": (0.12, 6, "E4:1 D#4:1 D4:3"),
}
JINGLES = {
    "logo_publisher_1": (0.16, 4, "G4:1 C5:1 E5:3"),
    "logo_publisher_2": (0.1, 4, "G5:1 C6+E6:6"),
    "active_skill": (0.04, 16, "C5:1 E5:1 G5:1 C6:1 E6:3"),
    "battle_hit": (0.03, 34, "C3+F#3:1 C2:1"),
    "battle_magic": (0.03, 22, "A5:1 E6:1 C6+G6:1"),
    "battle_shield": (0.05, 14, "E4+B4:1 E5+B5:2"),
    "battle_coin": (0.04, 18, "B5:1 E6:3"),
    "battle_win": (0.15, 3, "C5+E5:1 C5+E5:1 C5+E5:1 G5+C6:3 E5+G5:1 G5+C6+E6:8"),
    "battle_lose": (0.25, 2.5, "E5+G4:1 D5+F4:1 C5+E4:1 A4+C4:4"),
    "common_exp_up": (0.03, 20, "C6:1 E6:1 G6:1 C7:2"),
    "gacha_pop_bgm": (0.16, 3, "C4:1 D4:1 E4:1 G4:1 A4:1 C5:1 D5:1 E5:1 G5+C5:8"),
    "item_reinforcement": (0.09, 12, "A4+E5:1 -:1 A4+E5:1 -:1 A4+E5+A5:4"),
    "opendoor": (0.2, 4, "C3+G3:2 C3+C4:3"),
    "pvp_rank_new_record": (0.12, 4, "G5:1 A5:1 B5:1 D6+G6:6"),
}
MUSIC = {
    "login_title": (
        0.34,
        1.6,
        "C5:2 E5:1 G5:1 A5:2 G5:2 F5:2 A5:1 C6:1 B5:2 G5:2 E5:2 G5:1 C6:1 D6:2 C6:2 B5:1 A5:1 G5:2 C6:4",
        "C3+G3:4 F3+C4:4 F3+C4:4 G3+D4:4 C3+G3:4 A3+E4:4 G3+D4:4 C3+G3:4",
    ),
    "ZYR_SOUND_BGM_START": (
        0.36,
        1.5,
        "E5:2 D5:1 C5:1 G4:4 A4:2 C5:1 E5:1 D5:4 E5:2 G5:1 A5:1 G5:4 F5:1 E5:1 D5:1 B4:1 C5:4",
        "C3+E4:4 E3+G3:4 F3+A3:4 G3+B3:4 C3+E4:4 A3+C4:4 G3+B3:4 C3+G3:4",
    ),
    "ZYR_SOUND_BGM_MAIN": (
        0.26,
        2.2,
        "G5:1 E5:1 C5:1 E5:1 G5:2 A5:2 F5:1 D5:1 B4:1 D5:1 F5:2 G5:2 E5:1 G5:1 C6:1 G5:1 E5:2 A5:2 G5:1 F5:1 E5:1 D5:1 C5:4",
        "C3:2 G3+E4:2 C3:2 G3+E4:2 G3:2 D4+F4:2 G3:2 D4+F4:2 A3:2 E4+C5:2 F3:2 C4+A4:2 G3:2 D4+B4:2 C3:2 G3+E4:2",
    ),
    "battle_music": (
        0.2,
        2.6,
        "A4:1 A4:1 C5:1 A4:1 E5:2 D5:1 C5:1 B4:1 B4:1 D5:1 B4:1 F5:2 E5:2 A5:1 G5:1 E5:1 G5:1 A5:2 E5:2 D5:1 C5:1 B4:1 C5:1 A4:4",
        "A2:1 E3:1 A2:1 E3:1 A2:1 E3:1 A2:1 E3:1 G2:1 D3:1 G2:1 D3:1 G2:1 D3:1 G2:1 D3:1 F2:1 C3:1 F2:1 C3:1 F2:1 C3:1 F2:1 C3:1 E2:1 B2:1 E2:1 B2:1 A2:1 E3:1 A2:2",
    ),
    "ZYR_SOUND_BGM_EP1": (
        0.42,
        1.2,
        "A4:2 C5:2 E5:3 D5:1 C5:2 B4:2 A4:4 F4:2 A4:2 C5:3 B4:1 A4:2 G#4:2 A4:4",
        "A3+E4:4 C3+G3:4 F3+C4:4 A3+E4:4 D3+A3:4 F3+C4:4 E3+B3:4 A3+E4:4",
    ),
}
MUSIC_ROUNDS = 3


# What the screens say by themselves, named as the program asks for it.
SYSTEM_MESSAGES = """
    welcome enjoy_the_journy enjoy_the_journy2 check_remained_mission should_upgrade_your_hero
    insufficient_gold buy_gold_ok buy_crystal_ok nick_has_been_chaged daily_attend_ok
    store_carrage_is_opend store_airplane_opened
    pvp1_welcome2 pvp1_congratulate_rank1 pvp1_best_record
    tower_welcome tower_has_been_init
""".split()
SPEECH = "C D E G A".split()


def voice(speaker, words):
    """Everybody hums what they say: the longer the words, the longer the tune."""
    octave = 4 + crc32(speaker.encode()) % 2
    chance = crc32(words.encode())
    notes = [f"{SPEECH[chance // 5**place % 5]}{octave}:1" for place in range(3 + min(len(words) // 12, 6))]
    return 0.09, 14, " ".join(notes)


def voices():
    out = {f"system/{name}": voice("system", name) for name in SYSTEM_MESSAGES}
    for line in lists.read("npc.txt", "speaker", "moment", "en", "ko"):
        out[f"npc/npc.{line.speaker.lower()}.{line.moment.lower()}"] = voice(line.speaker, line.en)
    for number in range(3):
        out[f"npc/npc.guild.enter.0{number}"] = voice("guild", "Welcome home!" * (number + 1))
    for line in lists.read("ui/tutorial.txt", "key", "en", "ko"):
        out[f"tutorial/{line.key}"] = voice("owl", line.en)
    for page in lists.read("story.txt", "motion", "seconds", "ground", "signs", "en", "ko"):
        out[f"prologue/pr_{page.motion}"] = voice("owl", page.en)
    for boss in heroes.raid_bosses():
        for form in (*range(len(boss.faces)), 5):
            for line in range(1, 4):
                out[f"raid/raid_boss_outside_ment.{boss.id + form}.{line}"] = voice(boss.name, boss.story[: 12 * line])
    heard = {"voice/" + name: (tune, 1) for name, tune in out.items()}
    for hero in heroes.collectable():
        heard[f"avatar/v{hero.id:02}_gacha"] = (voice(hero.name, hero.story), 1)
        heard[f"avatar/v{hero.id:02}_team"] = (voice(hero.name, hero.name), 1)
    return heard


def frequency(name):
    step = NOTES[name[0]] + ("#" in name) + 12 * int(name[-1])
    return 440 * 2 ** ((step - 57) / 12)


def play(beat, fade, *lines):
    """Samples of a tune; each note is a soft bell that fades."""
    length = max(sum(float(note.split(":")[1]) for note in line.split()) for line in lines) * beat
    samples = array("f", bytes(4 * int((length + 0.4) * RATE)))
    for line in lines:
        start = 0.0
        for note in line.split():
            names, beats = note.split(":")
            for name in names.split("+"):
                if name != "-":
                    bell = ring(frequency(name), min(float(beats) * beat + 0.35, 2.2), fade)
                    begin = int(start * RATE)
                    heard = samples[begin : begin + len(bell)]
                    samples[begin : begin + len(heard)] = array("f", map(add, heard, bell))
            start += float(beats) * beat
    return samples


@cache
def ring(pitch, length, fade):
    turn, volume = 2 * math.pi * pitch / RATE, 1.0
    softer, attack = math.exp(-fade / RATE), 0.004 * RATE
    last = int(length * RATE)
    samples = []
    for time in range(last):
        end = min(1.0, time / attack, (last - time) / 200)
        samples.append(
            volume * end * (math.sin(turn * time) + 0.35 * math.sin(2 * turn * time) + 0.12 * math.sin(3 * turn * time))
        )
        volume *= softer
    return samples


def write(path, samples, rounds=1):
    loudest = max(1.0, max(map(abs, samples))) * 1.35
    data = array("h", (int(32767 * sample / loudest) for sample in samples))
    raw = path.with_suffix(".wav")
    with wave.open(str(raw), "wb") as out:
        out.setparams((1, 2, RATE, 0, "NONE", ""))
        out.writeframes(struct.pack(f"<{len(data)}h", *data) * rounds)
    subprocess.run(["sox", raw, "-C", "64", path], check=True)
    raw.unlink()


def tunes():
    """File name -> (tune, rounds)."""
    out = {f"ZYR_SOUND_EFFECT_{name}": (tune, 1) for name, tune in EFFECTS.items()}
    out |= {name: (tune, 1) for name, tune in JINGLES.items()}
    out |= {name: (tune, MUSIC_ROUNDS) for name, tune in MUSIC.items()}
    for step, note in enumerate("C5 D5 E5 F5 G5 A5 B5 C6 D6 E6".split()):
        out[f"gacha_pop{step}"] = ((0.06, 10, f"{note}:1 {note[0]}{int(note[-1]) + 1}:3"), 1)
    return {f"s/{name}.mp3": tune for name, tune in (out | voices()).items()}
