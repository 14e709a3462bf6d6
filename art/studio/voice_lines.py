"""What everybody in the house can say, and how a doll's voice becomes files.

    @babble                                    # art/voices/velvetine.py -> assets/voices/velvetine/greeting_1.ogg ...
    def velvetine():
        return Voice(pitch=290, mouth=1.12, syllables="la vi lu na mio")

A function may also return the voice and lines of its own: `return Voice(...), {"proud": ["proud, waves, 5 syllables"]}`.
"""
import functools
from dataclasses import replace

import numpy as np

from .notes import frequency, note_number, walk
from .recipe import files
from .sound import dice, levelled, loudness, trimmed, write_ogg
from .turns import words_of
from .voice import MOODS, Syllable, sing, speak

LOUDNESS = -20.0                 # of every line, in LUFS over its loudest 0.4 seconds
SONG_LOUDNESS = -21.5            # it goes on for longer than a word, over the room's own song

# Each line becomes one clip; equal lines are spoken differently every time.
EVERYDAY = {
    "greeting": ["happy, call, 2 syllables"] * 3,
    "goodbye": ["calm, call, 2 syllables"] * 2,
    "happy": ["happy, exclamation, 3 syllables"] * 3,
    "laugh": ["laughing, falling, laugh laugh laugh laugh laugh", "laughing, waves, laugh laugh laugh laugh",
              "laughing, falling, laugh laugh laugh laugh laugh laugh laugh"],
    "thanks": ["happy, statement, 3 syllables"] * 2,
    "question": ["curious, question, 4 syllables"] * 3,
    "answer": ["calm, statement, 4 syllables"] * 3,
    "chat": ["calm, waves, 6 syllables"] * 8,
    "thinking": ["thoughtful, level, mm mm", "thoughtful, question, mm"],
    "surprised": ["surprised, exclamation, wao", "surprised, exclamation, oo", "surprised, question, ua"],
    "yum": ["yummy, statement, mm nyam nyam", "yummy, waves, mm", "yummy, exclamation, nyam nyam nyam"],
    "yuck": ["disgusted, falling, bloe", "disgusted, falling, bua", "disgusted, statement, e bloe"],
    "admiring": ["proud, waves, 4 syllables"] * 2,
    "sleepy": ["sleepy, falling, haaoum", "sleepy, waves, haoa mm"],
    "sad": ["sad, falling, 3 syllables", "sad, falling, ou"],
    "whee": ["surprised, question, uii", "surprised, exclamation, yui"],
}

# The house's own melody (how many of its seven notes above the home note, beats), as each doll hums it to itself: from
# the note nearest to its voice that has a bright third, so that it fits whatever song the room has.
SONGS = {
    "singing_1": ((2, 1), (4, .5), (3, .5), (4, 1), (7, 2)),
    "singing_2": ((5, 1.5), (4, .5), (2, 1), (3, .5), (1, .5), (0, 2)),
}
HOMES = [note_number(name) for octave in range(2, 6) for name in (f"C{octave}", f"F{octave}", f"G{octave}")]


SPEAKERS = {}                    # of scripts that have been imported: name -> a function that tells voice and lines


def babble(recipe):
    """The function returns a doll's voice."""
    return _speaker(recipe, EVERYDAY, SONGS)


def narration(recipe):
    """The function returns a voice and all that it ever says: `Voice(...), {"NarratorHello": ["happy, call, 2 syllables"]}`."""
    return _speaker(recipe, {}, {})


def _speaker(recipe, everyday, songs):
    def spoken():
        result = recipe()
        voice, own = result if isinstance(result, tuple) else (result, {})
        voice = replace(voice, turn=words_of(recipe.__name__))
        return voice, {name if len(lines) == 1 else f"{name}_{take + 1}": (line, take)
                       for name, lines in {**everyday, **own}.items() for take, line in enumerate(lines)}

    @functools.wraps(recipe)
    def write(folder):
        voice, lines = spoken()
        for name, (line, take) in lines.items():
            _save(folder / f"{name}.ogg", speak(voice, line, take))
        for name, notes in songs.items():
            _save(folder / f"{name}.ogg", _hum(voice, notes, name), SONG_LOUDNESS)
    SPEAKERS[recipe.__name__] = spoken
    files(write)
    return recipe


def _hum(voice, notes, name):
    rng = dice(voice.pitch, name)
    beat = 2.0 / voice.pace
    words = rng.permutation(voice.syllables.split() * 3)
    home = min(HOMES, key=lambda note: abs(np.log(frequency(note) / voice.pitch)))
    syllables = [Syllable(word, 12 * np.log2(frequency(walk(home, steps)) / voice.pitch), beats * beat)
                 for word, (steps, beats) in zip(words, notes)]
    # A growl lies between the notes: nobody sings with all of it.
    return sing(replace(voice, growl=voice.growl / 3), syllables, MOODS["singing"], rng)


def _save(path, sound, level=LOUDNESS):
    write_ogg(path, levelled(trimmed(sound), level, loudness), quality=1)
