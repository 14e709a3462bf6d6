"""Tunes written as text, played by the instruments of music_instruments.py.

    @tune(tempo=108, bars=24, swing=0.1)              # art/music/kitchen.py -> assets/music/kitchen/kitchen.ogg
    def kitchen(score):
        score.harmony("C | F C/E | Dm7 | G7")
        score.melody(music_box, "E5 G5:.5 F#5:.5 G5 C6 | A5:1.5 G5:.5 E5:2", level=-20, pan=0.2)
        score.chords(ukulele, "1 3 2 4 3 2 4 3", level=-27)
        score.bass(upright_bass, "R . 5 .", level=-23)
        score.drums(shaker, "x o X o x o X o", level=-36)

Notes are NAME:BEATS, one beat when nothing is said; "-" rests, "_" holds the note before. Bars stand between "|" and
must be full. All of them are white keys (notes.py). Patterns divide a bar evenly and go round; every part may name its `bars`, as in "1-8 17-24".
Levels are loudnesses in LUFS, measured part by part, so that a mix does not depend on how loud an instrument is made.
A tune is a ring: what sounds past the last bar goes on in the first.
"""
import functools
import itertools
import re

import numpy as np

from .notes import SEVEN, STEPS, frequency, note_number, walk
from .recipe import files
from .sound import Loop, Tape, band, dice, levelled, programme_loudness, room, samples, trimmed, write_ogg, write_ring

LOUDNESS = -21.0                      # of every tune, in LUFS
QUALITIES = {
    "": (0, 4, 7), "m": (0, 3, 7), "6": (0, 4, 7, 9), "m6": (0, 3, 7, 9), "7": (0, 4, 7, 10), "maj7": (0, 4, 7, 11),
    "m7": (0, 3, 7, 10), "9": (0, 4, 10, 14), "maj9": (0, 4, 11, 14), "m9": (0, 3, 10, 14), "add9": (0, 4, 7, 14),
    "sus": (0, 5, 7), "7sus": (0, 5, 7, 10), "9sus": (0, 5, 10, 14), "dim": (0, 3, 6), "dim7": (0, 3, 6, 9),
    "m7b5": (0, 3, 6, 10), "aug": (0, 4, 8), "7b9": (0, 4, 10, 13), "13": (0, 4, 10, 21), "5": (0, 7)}


# ---- reading ----

def read_melody(text, beats_in_bar):
    """A list of (beat, note, beats)."""
    notes, start = [], 0.0
    for number, bar in enumerate(text.split("|")):
        place = start
        for word in bar.split():
            name, _, length = word.partition(":")
            length = float(length or 1)
            if name == "_":
                notes[-1][2] += length
            elif name != "-":
                notes.append([place, note_number(name), length])
            place += length
        if abs(place - start - beats_in_bar) > 0.01:
            raise ValueError(f"bar {number + 1} has {place - start:g} beats, not {beats_in_bar}: {bar.strip()}")
        start += beats_in_bar
    return notes


class Chord:
    def __init__(self, name):
        letter, sign, quality, over = re.fullmatch(r"([A-G])([#b]?)([^/]*)(?:/([A-G][#b]?))?", name).groups()
        self.name = name
        self.root = (STEPS[letter] + {"#": 1, "b": -1, "": 0}[sign]) % 12
        self.tones = [(self.root + step) % 12 for step in QUALITIES[quality]]
        self.steps = QUALITIES[quality]
        self.low = note_number(over + "0") % 12 if over else self.root


def read_chords(text):
    """One list of chords for each bar; "." repeats the chord before."""
    bars, last = [], None
    for bar in text.split("|"):
        bars.append([])
        for name in bar.split():
            last = last if name == "." else Chord(name)
            bars[-1].append(last)
    return bars


# ---- voice leading ----

def lead_voices(chords, low, high, voices=4):
    """Notes for each chord so that, all in all, the voices move as little as possible, from the last chord to the first too."""
    choices = [_voicings(tuple(sorted(set(chord.tones))), low, high, voices) for chord in chords]
    middle = (low + high) / 2

    def effort(one, other):
        return sum(abs(a - b) ** 1.3 for a, b in zip(one, other)) + 0.15 * abs(sum(other) / voices - middle)

    best = None
    for first in choices[0][:12]:
        costs, trails = {first: 0.0}, {first: [first]}
        for options in choices[1:]:
            following = {}
            for option in options:
                before = min(costs, key=lambda one: costs[one] + effort(one, option))
                following[option] = (costs[before] + effort(before, option), trails[before] + [option])
            costs = {option: cost for option, (cost, _) in following.items()}
            trails = {option: trail for option, (_, trail) in following.items()}
        last = min(costs, key=lambda one: costs[one] + effort(one, first))
        total = costs[last] + effort(last, first)
        if best is None or total < best[0]:
            best = total, trails[last]
    return best[1]


@functools.lru_cache(None)
def _voicings(tones, low, high, voices, closest=2):
    """Every way to place the chord's notes: each of them sounds, neighbours stand apart but not too far."""
    places = [note for note in range(low, high + 1) if note % 12 in tones]
    wanted = min(len(tones), voices)
    found = [notes for notes in itertools.combinations(places, voices)
             if len({note % 12 for note in notes}) >= wanted and all(closest <= b - a <= 9 for a,
                                                                     b in zip(notes, notes[1:]))]
    if not found and closest > 1:
        return _voicings(tones, low, high, voices, closest=1)
    middle = (low + high) / 2
    return sorted(found, key=lambda notes: abs(sum(notes) / voices - middle))


# ---- the score ----

class Score:
    """Collects parts; times are in beats until they reach the tape."""

    def __init__(self, name, tempo, bars, beats=4, swing=0.0, rings=True):
        self.name, self.beat, self.bars, self.beats, self.swing = name, 60.0 / tempo, bars, beats, swing
        self.seconds = bars * beats * self.beat
        self.rings = rings
        self.parts = 0
        self.total = np.zeros((2, samples(self.seconds)))
        self.notes = []               # (part, beat, note, beats): for whoever wants to read the score
        self.harmonies = []

    def harmony(self, text):
        """The chords of the whole tune, or of its first bars when the rest repeats them."""
        bars = read_chords(text)
        self.harmonies = [bars[number % len(bars)] for number in range(self.bars)]

    def melody(self, instrument, text, level, pan=0.0, bar=1, legato=0.92, transpose=0, loose=0.007):
        """A line of single notes that begins in the given bar."""
        events = [((bar - 1) * self.beats + beat, note + transpose, beats * legato, self._breath(beat, beats))
                  for beat, note, beats in read_melody(text, self.beats)]
        self._play(instrument, events, level, pan, loose)

    def chords(self, instrument, pattern, level, pan=0.0, bars=None, low=52, high=74, legato=1.0, strum=0.012,
               loose=0.007):
        """ "1" to "4" are the voices from below, "124" several at once, "." rests."""
        flat = [chord for bar in self.harmonies for chord in bar]
        voicings = iter(lead_voices(flat, low, high))
        voiced = [[next(voicings) for _ in bar] for bar in self.harmonies]
        events = []
        for number, cells in self._cells(pattern, bars):
            for place, cell, length in cells:
                for place, length, chord in self._through_changes(number, place, length):
                    for order, voice in enumerate(cell if cell != "." else ""):
                        beat = (number + place) * self.beats + order * strum / self.beat
                        events.append((beat, voiced[number][chord][int(voice) - 1], length * self.beats * legato,
                                       self._accent(beat) - 0.06 * order))
        self._play(instrument, events, level, pan, loose)

    def _through_changes(self, number, place, length):
        """A chord that is held while the harmony changes is struck again; one struck just before belongs to the new harmony."""
        count, end = len(self.harmonies[number]), place + length
        while place < end - 1e-6:
            chord = int(place * count + 1e-6)
            change = (chord + 1) / count
            if change < end - 1e-6 and (change - place) * self.beats <= 0.51:
                chord, change = chord + 1, (chord + 2) / count
            until = min(end, change)
            yield place, until - place, chord
            place = until

    def bass(self, instrument, pattern, level, pan=0.0, bars=None, low=36, legato=0.9, loose=0.005):
        """ "R" the lowest note of the chord, "3", "5" and "8" above it, "a" leads into the next chord
        when that lies further than a step away.

        Every new chord begins with its lowest note, whatever the pattern says."""
        events = []
        for number, cells in self._cells(pattern, bars, changes=True):
            chords = self.harmonies[number]
            for place, cell, length in cells:
                if cell == ".":
                    continue
                index = int(place * len(chords) + 1e-6)
                following = chords[index + 1] if index + 1 < len(chords) else self.harmonies[(number + 1) % self.bars][0]
                note = self._bass_note(chords[index], following, cell, low)
                events.append(((number + place) * self.beats, note, length * self.beats * legato,
                               1.0 if cell == "R" else 0.86))
        self._play(instrument, events, level, pan, loose)

    @staticmethod
    def _bass_note(chord, following, cell, low):
        home = low + (chord.low - low) % 12
        if cell == "R":
            return home
        if cell == "8":
            return home + 12
        goal = low + (following.low - low) % 12
        if cell == "a" and abs(goal - home) > 2:
            return walk(goal, -1 if home < goal else 1)
        wanted = {"3": 1, "5": 2, "a": 2}[cell]
        tone = (chord.root + chord.steps[min(wanted, len(chord.steps) - 1)]) % 12
        if tone == chord.low:
            tone = chord.root
        return home + (tone - home) % 12 if (tone - home) % 12 <= 7 else home - (home - tone) % 12

    def drums(self, instrument, pattern, level, pan=0.0, bars=None, loose=0.004):
        """ "X" strong, "x" plain, "o" hardly there."""
        strength = {"X": 1.0, "x": 0.7, "o": 0.4}
        events = [((number + place) * self.beats, 60, length * self.beats, strength[cell])
                  for number, cells in self._cells(pattern, bars) for place, cell, length in cells if cell != "."]
        self._play(instrument, events, level, pan, loose)

    # -- from beats to sound --

    def _cells(self, pattern, bars, changes=False):
        """For each bar that plays: its number and (place in the bar, cell, length as a share of the bar)."""
        patterns = [bar.split() for bar in pattern.split("|")]
        for order, number in enumerate(self._numbers(bars)):
            cells = list(patterns[order % len(patterns)])
            if changes:
                for chord in range(1, len(self.harmonies[number])):
                    cells[round(len(cells) * chord / len(self.harmonies[number]))] = "R"
            lengths = []
            for index in range(len(cells)):
                silent = next((n for n, cell in enumerate(cells[index + 1:]) if cell != "."), len(cells) - index - 1)
                lengths.append((1 + silent) / len(cells))
            yield number, [(index / len(cells), cell, length) for index,
                           (cell, length) in enumerate(zip(cells, lengths))]

    def _numbers(self, bars):
        if not bars:
            return range(self.bars)
        numbers = []
        for span in bars.split():
            first, _, last = span.partition("-")
            numbers += range(int(first) - 1, int(last or first))
        return numbers

    def _breath(self, beat, beats):
        """Long notes and first beats count more; a phrase of four bars grows and sinks."""
        phrase = (beat / (4 * self.beats)) % 1
        return 0.72 + 0.12 * (beat % self.beats == 0) + 0.06 * min(beats, 2) + 0.10 * np.sin(np.pi * phrase)

    def _accent(self, beat):
        """An accompaniment leans on the first beat and hurries lightly over what lies between beats."""
        place = beat % self.beats
        return 1.0 if place < 0.1 else 0.88 if place % 1 < 0.1 else 0.74

    def _swung(self, beat):
        whole, part = divmod(beat, 1)
        late = 0.5 + self.swing / 2
        return whole + (part * late / 0.5 if part < 0.5 else late + (part - 0.5) * (1 - late) / 0.5)

    def _play(self, instrument, events, level, pan, loose):
        self.parts += 1
        part = f"{self.parts} {instrument.__name__}"
        rng = dice(self.name, part)
        tape = (Loop if self.rings else Tape)(self.seconds, stereo=True)
        for beat, note, beats, strength in events:
            if note % 12 not in SEVEN:
                raise ValueError(f"{part} plays {note} at beat {beat:g}, which is none of the house's seven notes")
            self.notes.append((part, beat, note, beats))
            strength = float(np.clip(strength * (1 + 0.07 * rng.normal()), 0.15, 1.1))
            # Nobody plays exactly on time; but no note begins before the first sample.
            late = 0.012 + np.clip(rng.normal(), -1.8, 1.8) * loose * 0.6
            sound = instrument(frequency(note), beats * self.beat, round(strength * 12) / 12, rng.integers(3))
            tape.add(sound, self._swung(beat) * self.beat + late, strength, pan)
        played = tape.mix()
        self.total += played * 10 ** ((level - programme_loudness(played)) / 20)

    def mix(self, wet, size):
        return room(self._open_window(), wet, size, ring=self.rings)

    def _open_window(self):
        """A little more air above 2 kHz: toys are made of round sounds, and together they turn dull."""
        before = self.total[:, -samples(0.1):] if self.rings else np.zeros((2, samples(0.1)))
        air = np.stack([band(channel, low=2200, steepness=1) for channel in np.concatenate([before, self.total], 1)])
        return self.total + 0.8 * air[:, before.shape[1]:]


def tune(tempo, bars, beats=4, swing=0.0, rings=True, wet=0.16, size=0.26, quality=2.5):
    """A tune that goes round, or with rings=False one that ends (leave it a bar to fade)."""
    def declare(recipe):
        name = recipe.__name__

        @functools.wraps(recipe)
        def write(folder):
            score = Score(name, tempo, bars, beats, swing, rings)
            recipe(score)
            sound = score.mix(wet, size)
            if rings:
                write_ring(folder / f"{name}.ogg", levelled(sound, LOUDNESS, programme_loudness), quality, shift=0.0015)
            else:
                write_ogg(folder / f"{name}.ogg", levelled(trimmed(sound), LOUDNESS, programme_loudness), quality)
        files(write)
        return recipe
    return declare
