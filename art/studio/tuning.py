"""Hears whether something is in tune: which notes sound from moment to moment, and how far they lie from the house's seven.

    /usr/bin/python3 art/studio/tuning.py assets/music/cafe/cafe.ogg build/films/cafe.webm

Notes are the peaks of the spectrum that are no overtone of a lower one. Noise, knocks and slides hardly count: their
energy lies everywhere.
"""
import subprocess
import sys
from pathlib import Path

import numpy as np

sys.path.insert(0, str(Path(__file__).resolve().parent.parent))
from studio.notes import SEVEN                       # noqa: E402
from studio.sound import RATE                        # noqa: E402

WINDOW, HOP = 16384, 4096                            # a third of a second tells half tones apart, down to the bass
LOWEST, HIGHEST = 60, 3200                           # Hz
OUTSIDE, OFF_PITCH = 0.10, 5                         # what is let through: of the energy; hundredths of a half tone


def notes(sound):
    """For each moment the notes that sound, as (half tones, energy), in tune or not."""
    padded = np.concatenate([np.zeros(WINDOW // 2), sound, np.zeros(WINDOW // 2)])
    frequencies = np.fft.rfftfreq(WINDOW, 1 / RATE)
    first, last = np.searchsorted(frequencies, (LOWEST, HIGHEST))
    shape = np.hanning(WINDOW)
    for start in range(0, len(padded) - WINDOW, HOP):
        power = np.abs(np.fft.rfft(padded[start:start + WINDOW] * shape)) ** 2 * frequencies     # ears care less for bass
        here = power[first:last]
        around = np.minimum(power[first - 5:last - 5], power[first + 5:last + 5])
        peaks = first + np.nonzero((here > power[first - 1:last - 1]) & (here >= power[first + 1:last + 1]) &
                                   (here > 1e-3 * here.max()) & (here > 30 * around))[0]
        yield _without_overtones(peaks, power) if power.max() > 1e-4 else np.zeros((0, 2))


def _without_overtones(peaks, power):
    found = []
    for peak in peaks:
        before, at, after = np.log(power[peak - 1:peak + 2] + 1e-20)
        place = peak + 0.5 * (before - after) / (before - 2 * at + after)
        multiples = [place / lower for lower, energy in found if energy > 0.01 * power[peak]]
        if not any(multiple > 1.5 and abs(12 * np.log2(multiple / round(multiple))) < 0.35 for multiple in multiples):
            found.append((place, power[peak]))
    return np.array([(69 + 12 * np.log2(place * RATE / WINDOW / 440), energy) for place, energy in found]).reshape(-1, 2)


def shares_outside(sound):
    """For each moment that is not silent, how much of its notes' energy belongs to none of the seven."""
    moments = [moment for moment in notes(sound) if len(moment)]
    energy = np.array([moment[:, 1].sum() for moment in moments])
    outside = np.array([moment[~np.isin(np.round(moment[:, 0]) % 12, SEVEN), 1].sum() for moment in moments])
    loud = energy > 1e-4 * energy.max()
    return outside[loud] / energy[loud], energy[loud]


def off_pitch(sound):
    """How far all of it lies beside equal steps from 440 Hz, in hundredths of a half tone."""
    found = np.concatenate([moment for moment in notes(sound)])
    beside = 100 * (found[:, 0] - np.round(found[:, 0]))
    order = np.argsort(beside)
    weight = np.cumsum(found[order, 1])
    return beside[order][np.searchsorted(weight, weight[-1] / 2)]


def faults(sound):
    shares, energy = shares_outside(sound)
    outside = (shares * energy).sum() / energy.sum()
    if outside > OUTSIDE:
        yield f"has {100 * outside:.0f} of 100 parts of its notes outside the house's seven"
    if abs(off_pitch(sound)) > OFF_PITCH:
        yield f"lies {off_pitch(sound):+.0f} hundredths beside its pitch"


def read(path):
    """Of anything that has sound, films too; one channel."""
    raw = subprocess.run(["ffmpeg", "-v", "error", "-i", path, "-ac", "1", "-ar", str(RATE), "-f", "f32le", "-"],
                         capture_output=True, check=True).stdout
    return np.frombuffer(raw, np.float32).astype(float)


def main(paths):
    for path in paths:
        sound = read(path)
        shares, energy = shares_outside(sound)
        print(f"{Path(path).stem:24} outside: {100 * np.mean(shares > 0.25):3.0f} of 100 moments, "
              f"{100 * (shares * energy).sum() / energy.sum():3.0f} of the energy; {off_pitch(sound):+5.1f} hundredths off")


if __name__ == "__main__":
    main(sys.argv[1:])
