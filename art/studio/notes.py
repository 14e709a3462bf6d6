"""The seven notes of the house: the white keys, in equal steps from 440 Hz.

Whatever sings, rings or is struck keeps to them, so that it fits every song that may be playing. Each song has its own mood
by where it is at home: C is sunny, A sad, D cool, F floats, G is bold.
"""
import re

import numpy as np

STEPS = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}
SEVEN = tuple(STEPS.values())


def note_number(name):
    """ "A4" -> 69, "F#5" -> 78, "Bb3" -> 58. """
    letter, sign, octave = re.fullmatch(r"([A-G])([#b]?)(-?\d)", name).groups()
    return 12 * (int(octave) + 1) + STEPS[letter] + {"#": 1, "b": -1, "": 0}[sign]


def frequency(note):
    return 440.0 * 2 ** ((note - 69) / 12)


def hertz(*names):
    """The frequencies of notes by their names."""
    return np.array([frequency(note_number(name)) for name in names])


def in_tune(pitch):
    """Of the seven notes the one nearest to a frequency, as a frequency."""
    place = 69 + 12 * np.log2(pitch / 440)
    return frequency(min((note for note in range(int(place) - 2, int(place) + 4) if note % 12 in SEVEN),
                         key=lambda note: abs(note - place)))


def walk(home, steps):
    """The note that lies so many of the seven above another one of them."""
    octave, degree = divmod(SEVEN.index(home % 12) + steps, 7)
    return home - home % 12 + 12 * octave + SEVEN[degree]
