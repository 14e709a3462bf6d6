"""A simple listener: hears whose voice that is, and whether it asks or answers.

It knows of a line its timbre (the mean of 13 mel cepstra), its pitch from moment to moment, and how long it lasts. Nine
voices must be told apart without seeing who speaks, a question without words, and a place by its melody. Nobody hums like
a recorder, and who talks with others is silent while its mouth is shut:

    for complaint in complaints():
        print(complaint)
"""
import importlib
import re
from concurrent.futures import ProcessPoolExecutor
from dataclasses import dataclass

import numpy as np
from scipy import fft

from .paths import ART, ASSETS
from .sound import RATE, read_ogg, samples
from .voice import Voice, read_line
from .voice_lines import SPEAKERS

LOWEST, HIGHEST = 80, 9000                 # Hz, of what tells voices apart
BANDS, CEPSTRA = 40, 13
WINDOW, HOP = 2048, 480                    # samples; a hundred moments a second


# ---- what is heard ----

def listen(sound):
    """(timbre, pitch): the latter in half tones above 55 Hz, a hundred times a second, nan where nobody sings."""
    pieces = _pieces(sound)
    return _timbre(pieces), _pitch(pieces)


def _pieces(sound):
    padded = np.concatenate([np.zeros(WINDOW // 2), sound, np.zeros(WINDOW)])
    starts = np.arange(0, len(sound), HOP)
    return np.stack([padded[start:start + WINDOW] for start in starts])


def _mel(frequency):
    return 2595 * np.log10(1 + frequency / 700)


def _filters():
    """Triangles, equally wide for ears."""
    edges = 700 * (10 ** (np.linspace(_mel(LOWEST), _mel(HIGHEST), BANDS + 2) / 2595) - 1)
    frequencies = np.fft.rfftfreq(WINDOW, 1 / RATE)
    return np.stack([np.clip(np.minimum((frequencies - low) / (middle - low), (high - frequencies) / (high - middle)), 0, 1)
                     for low, middle, high in zip(edges, edges[1:], edges[2:])])


def _timbre(pieces):
    power = np.abs(np.fft.rfft(pieces * np.hanning(WINDOW))) ** 2
    level = power.sum(1)
    bands = power[level > level.max() * 0.03] @ _filters().T
    return fft.dct(np.log(bands + 1e-12), norm="ortho")[:, 1:CEPSTRA + 1].mean(0)      # the first is mere loudness


def _pitch(pieces):
    """The shortest time after which the sound is nearly the same again."""
    pieces = pieces - pieces.mean(1, keepdims=True)
    shape = np.hanning(WINDOW)
    power = np.abs(np.fft.rfft(pieces * shape, 2 * WINDOW)) ** 2
    shortest, longest = RATE // 1600, RATE // 90
    likeness = np.fft.irfft(power)[:, :longest + 2]
    itself = np.fft.irfft(np.abs(np.fft.rfft(shape, 2 * WINDOW)) ** 2)[:longest + 2]
    loud = likeness[:, 0] > likeness[:, 0].max() * 0.004
    likeness = likeness / (likeness[:, :1] + 1e-12) * (itself[0] / itself)
    notes = np.full(len(pieces), np.nan)
    for moment in np.nonzero(loud)[0]:
        here = likeness[moment, shortest - 1:longest + 1]
        peaks = 1 + np.nonzero((here[1:-1] > here[:-2]) & (here[1:-1] >= here[2:]))[0]
        if not len(peaks) or here[peaks].max() < 0.5:
            continue
        first = peaks[np.argmax(here[peaks] > 0.88 * here[peaks].max())]
        before, at, after = here[first - 1:first + 2]
        lag = first + shortest - 1 + 0.5 * (before - after) / (before - 2 * at + after)
        notes[moment] = 12 * np.log2(RATE / lag / 55)
    return notes


def _third_octaves(sound, *centres):
    """How much there is around each of these frequencies."""
    power, frequencies = np.abs(np.fft.rfft(sound)[1:]) ** 2, np.fft.rfftfreq(len(sound), 1 / RATE)[1:]
    return np.array([power[np.abs(np.log2(frequencies / centre)) < 1 / 6].sum() for centre in centres])


def _audible(sound):
    """Where something is heard, a hundred times a second."""
    moments = sound[:len(sound) // HOP * HOP].reshape(-1, HOP)
    level = (moments ** 2).mean(1)
    return level > level.max() * 0.001


# ---- what it means ----

KNOWN, CONFUSED = 0.95, 0.06               # of all sentences; of those of two voices
ASKS, ANSWERS = 4, -2                      # half tones from the middle of a line to its end
ALIKE = 0.9                                # how much a word's melody is the same each time
DULL = 23                                  # decibels from the strongest of its low sounds down to those at 2 kHz
SILENT = 0.80                              # of a chat's pauses; the last one counts for 0.3 seconds


@dataclass
class Line:
    speaker: str
    voice: Voice
    name: str
    text: str
    timbre: np.ndarray
    pitch: np.ndarray
    low_and_clear: np.ndarray              # its strength around 400, 500, 630 and 2000 Hz
    audible: np.ndarray

    @property
    def middle(self):
        return np.nanmedian(self.pitch)

    @property
    def ending(self):
        return np.median(self.pitch[~np.isnan(self.pitch)][-5:]) - self.middle

    @property
    def word(self):
        """Of the place that it speaks of."""
        return next((part.strip() for part in self.text.split(",") if part.strip() in self.voice.words), None)

    @property
    def is_sentence(self):
        """In its own syllables, and neither tired nor sad: those sound like anybody."""
        return re.search(r"([2-9]|\d \d) syllables", self.text) and not re.search("sad|sleepy|surprised", self.text)


def all_lines():
    """Of all voices, as their files sound."""
    found = []
    for script in sorted((ART / "voices").glob("[!_]*.py")):
        importlib.import_module(f"voices.{script.stem}")
        voice, lines = SPEAKERS[script.stem]()
        found += [(script.stem, voice, name, text) for name, (text, _) in lines.items()]
    with ProcessPoolExecutor() as pool:
        heard = pool.map(_heard, [ASSETS / "voices" / speaker / f"{name}.ogg" for speaker, _, name, _ in found], chunksize=16)
        return [Line(*line, *sound) for line, sound in zip(found, heard)]


def _heard(path):
    sound = read_ogg(path).mean(0)
    return *listen(sound), _third_octaves(sound, 400, 500, 630, 2000), _audible(sound)


def complaints():
    lines = all_lines()
    yield from _who_speaks([line for line in lines if line.is_sentence])
    for line in lines:
        if line.is_sentence and not line.word:
            if "question" in line.text and line.ending < ASKS:
                yield f"{line.speaker}/{line.name} asks, but ends {line.ending:+.1f} half tones from its middle"
            if "statement" in line.text and line.ending > ANSWERS:
                yield f"{line.speaker}/{line.name} answers, but ends {line.ending:+.1f} half tones from its middle"
    yield from _recorders([line for line in lines if line.is_sentence])
    yield from _pauses([line for line in lines if line.name.startswith("chat")])
    yield from _moods(lines)
    yield from _places(lines)


def recognised(sentences):
    """Who spoke, and whose voice it is like: (speakers, a square of how often). Compared with the means of all other lines."""
    speakers = sorted({line.speaker for line in sentences})
    whose = np.array([speakers.index(line.speaker) for line in sentences])
    heard = np.array([np.append(line.timbre, line.middle) for line in sentences])
    means = np.array([heard[whose == speaker].mean(0) for speaker in range(len(speakers))])
    usual = np.sqrt(np.mean([heard[whose == speaker].var(0) for speaker in range(len(speakers))], 0))
    guesses = np.zeros((len(speakers), len(speakers)), int)
    for sound, speaker in zip(heard, whose):
        others, count = means.copy(), (whose == speaker).sum()
        others[speaker] = (means[speaker] * count - sound) / (count - 1)
        guesses[speaker, np.argmin((((sound - others) / usual) ** 2).sum(1))] += 1
    return speakers, guesses


def _who_speaks(sentences):
    speakers, guesses = recognised(sentences)
    known = np.trace(guesses) / guesses.sum()
    if known < KNOWN:
        yield f"of 100 sentences only {100 * known:.0f} tell who speaks"
    for first in range(len(speakers)):
        for second in range(first):
            wrong = guesses[first, second] + guesses[second, first]
            share = wrong / (guesses[first].sum() + guesses[second].sum())
            if share > CONFUSED:
                yield f"{speakers[second]} and {speakers[first]} are taken for each other in {100 * share:.0f} of 100 sentences"


def _recorders(sentences):
    """Without consonants and breath a voice has nothing up there."""
    for speaker in sorted({line.speaker for line in sentences}):
        *low, clear = sum(line.low_and_clear for line in sentences if line.speaker == speaker)
        down = 10 * np.log10(max(low) / clear)
        if down > DULL:
            yield f"{speaker} hums: its 2 kHz lie {down:.0f} dB down"


def _pauses(chats):
    for line in chats:
        times = np.arange(round((line.voice.turn[-1][1] + 0.3) * RATE / HOP)) * HOP / RATE
        audible = np.pad(line.audible, (0, len(times)))[:len(times)]
        is_shut = ~np.any([(times >= begin) & (times < end) for begin, end in line.voice.turn], 0)
        silent = 1 - audible[is_shut].mean()
        if silent < SILENT:
            yield f"{line.speaker}/{line.name} is silent in only {100 * silent:.0f} of 100 parts of its pauses"


def _moods(lines):
    """Happy is higher and quicker than sad."""
    for speaker in {line.speaker for line in lines}:
        happy, sad = ([line for line in lines if line.speaker == speaker and line.name.startswith(mood)]
                      for mood in ("happy", "sad"))
        if not happy or not sad:
            continue
        if np.mean([line.middle for line in happy]) <= np.mean([line.middle for line in sad]):
            yield f"{speaker} is happy no higher than sad"
        if np.mean([len(line.pitch) for line in happy]) >= np.mean([len(line.pitch) for line in sad]):
            yield f"{speaker} is happy no quicker than sad"


def _places(lines):
    """Each place's word has the same melody, whatever is said before it."""
    for name in {line.word for line in lines if line.word}:
        spoken = [line for line in lines if line.word == name]
        _, syllables = read_line(spoken[0].voice, name, None)
        length = round(samples(sum(syllable.seconds for syllable in syllables)) / HOP)
        for line in spoken[1:]:
            likeness = max(_likeness(spoken[0].pitch[-length:], line.pitch[-length - shift:][:length])
                           for shift in range(-6, 7))
            if likeness < ALIKE:
                yield f"{line.speaker}/{line.name} sings \"{name}\" unlike {spoken[0].name} ({likeness:.2f})"


def _likeness(first, second):
    count = min(len(first), len(second))
    both = np.stack([first[:count], second[:count]])
    both = both[:, ~np.isnan(both).any(0)]
    return np.corrcoef(both)[0, 1] if both.shape[1] > 5 else 0.0
