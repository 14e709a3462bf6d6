"""Measures finished sounds as a listener would notice them; art/make runs it on what it has built.

    /usr/bin/python3 art/studio/sound_check.py assets/sounds assets/music assets/voices
"""
import importlib
import os
import sys
from concurrent.futures import ProcessPoolExecutor
from pathlib import Path

import numpy as np

sys.path.insert(0, str(Path(__file__).resolve().parent.parent))
from studio import listener, music, sound_effects, tuning, voice_lines                     # noqa: E402
from studio.paths import ASSETS                                                    # noqa: E402
from studio.sound import band, loudness, programme_loudness, read_ogg, samples, seam     # noqa: E402

MEGABYTES = 14                 # all sounds, tunes and voices together
SHRILL = 0.35                  # of a sound's energy, above 5 kHz: small ears hurt there first
PIERCING = {"voices": 0.30, "sounds": 0.60, "music": 0.10}     # of it, from 2.5 to 6 kHz, where ears are keenest
ENDING_TUNES = ("last_note",)
UNPITCHED = ("drum", "maracas")                                                    # instruments


def _has_notes(path, kind):
    instrument = path.parent.name == "instruments" and not path.stem.startswith(UNPITCHED)
    return kind == "music" or instrument or path.stem.startswith("singing")


def faults(path):
    return list(_faults(path))


def _faults(path):
    sound = read_ogg(path)
    kind = path.relative_to(ASSETS).parts[0]
    rings = path.stem.endswith("_loop") or kind == "music" and path.stem not in ENDING_TUNES
    peak = np.abs(sound).max()
    if len(sound) != (2 if kind == "music" else 1):
        yield f"has {len(sound)} channels"
    if peak > 0.98:
        yield f"is cut off at its peaks ({peak:.2f})"
    if (band(sound, low=5000) ** 2).sum() > SHRILL * (sound ** 2).sum():
        yield "is shrill"
    piercing = (band(sound, 2500, 6000) ** 2).sum() / (sound ** 2).sum()
    if piercing > PIERCING[kind]:
        yield f"pierces: {100 * piercing:.0f} of 100 parts of it lie between 2.5 and 6 kHz"
    if np.abs(sound.mean(1)).max() > 0.002:
        yield "has an offset"
    if rings and seam(sound) > 2:
        yield f"clicks where it goes round ({seam(sound):.1f})"
    if not rings and np.argmax(np.abs(sound).max(0) > 0.01 * peak) > samples(0.012):
        yield "begins late"
    if not rings and np.abs(sound[:, -samples(0.003):]).max() > 0.02 * peak:
        yield "ends on a step"
    if kind == "music":
        level, wanted = programme_loudness(sound), music.LOUDNESS
    elif kind == "voices":
        sings = path.stem.rsplit("_", 1)[0] == "singing"
        level, wanted = loudness(sound), voice_lines.SONG_LOUDNESS if sings else voice_lines.LOUDNESS
    else:
        script = importlib.import_module(".".join(path.relative_to(ASSETS).parent.parts)).__name__
        level, wanted = sound_effects.in_a_moment(sound), sound_effects.FAMILY_OF[script, path.stem]
    if _has_notes(path, kind):
        yield from tuning.faults(sound.mean(0))
    if abs(level - wanted) > 1:
        yield f"has {level:.1f} LUFS, its family {wanted:g}"


def check(folders):
    """Prints what is wrong; true when nothing is."""
    paths = sorted(path for folder in folders for path in Path(folder).resolve().rglob("*.ogg"))
    with ProcessPoolExecutor() as pool:
        found = list(pool.map(faults, paths, chunksize=8))
    for path, complaints in zip(paths, found):
        for complaint in complaints:
            print(f"FAULT {path.relative_to(ASSETS)} {complaint}")
    misheard = list(listener.complaints()) if any("voices" in path.parts for path in paths) else []
    for complaint in misheard:
        print(f"FAULT voices: {complaint}")
    size = sum(os.path.getsize(path) for path in ASSETS.rglob("*.ogg")) / 1e6
    print(f"{len(paths)} sounds checked; all sounds: {size:.1f} MB of {MEGABYTES}")
    return not any(found) and not misheard and size < MEGABYTES


if __name__ == "__main__":
    sys.exit(0 if check(sys.argv[1:]) else 1)
