"""Pictures of sounds: the wave, and below it what it is made of, from 60 Hz up to 16 kHz; over that of a voice its pitch.
Run through art/sheet."""
import sys
from pathlib import Path

import numpy as np
from PIL import Image, ImageDraw, ImageFont

sys.path.insert(0, str(Path(__file__).resolve().parent.parent))
from studio import listener                          # noqa: E402
from studio.paths import ASSETS, SHEETS              # noqa: E402
from studio.sound import RATE, read_ogg              # noqa: E402

WAVE, SPECTRUM, LABEL, GAP = 34, 96, 15, 8
PAPER, INK, FELT = (251, 240, 220), (92, 66, 48), (233, 139, 111)
PITCH = (120, 255, 240)
LOW, HIGH = 60, 16000


def spectrogram(sound, width, height):
    """Brightness 0..1, quiet to loud, over 70 dB."""
    window = 2048 if len(sound) > RATE // 3 else 1024
    padded = np.concatenate([np.zeros(window // 2), sound, np.zeros(window)])
    starts = np.linspace(0, max(len(sound), 1), width).astype(int)
    pieces = np.stack([padded[start:start + window] for start in starts]) * np.hanning(window)
    power = np.abs(np.fft.rfft(pieces)) ** 2
    frequencies = np.geomspace(HIGH, LOW, height)
    columns = [np.interp(frequencies, np.fft.rfftfreq(window, 1 / RATE), column) for column in power]
    decibels = 10 * np.log10(np.array(columns).T + 1e-12)
    return np.clip((decibels - decibels.max() + 70) / 70, 0, 1)


def tile(path, width):
    sound = read_ogg(path)
    seconds = sound.shape[1] / RATE
    mono = sound.mean(0)
    picture = Image.new("RGB", (width, LABEL + WAVE + SPECTRUM), PAPER)
    draw = ImageDraw.Draw(picture)
    draw.text((2, 1), f"{path.stem}  {seconds:.2f} s", INK, font=ImageFont.load_default())
    middle = LABEL + WAVE // 2
    for x, piece in enumerate(np.array_split(mono, width)):
        if len(piece):
            draw.line([(x, middle - min(piece.max() * WAVE, WAVE / 2)),
                       (x, middle - max(piece.min() * WAVE, -WAVE / 2))], FELT)
    bright = spectrogram(mono, width, SPECTRUM)[..., None]
    dusk, glow = np.array((38, 30, 58)), np.array((255, 226, 150))
    colours = np.where(bright < 0.5, dusk + (np.array(FELT) - dusk) * bright * 2,
                       FELT + (glow - FELT) * (bright * 2 - 1))
    picture.paste(Image.fromarray(colours.astype(np.uint8)), (0, LABEL + WAVE))
    if path.relative_to(ASSETS).parts[0] == "voices":
        _draw_pitch(draw, mono, width)
    return picture


def _draw_pitch(draw, sound, width):
    """The melody, on the spectrum's own scale."""
    _, notes = listener.listen(sound)
    heights = np.log(HIGH / 55 / 2 ** (notes / 12)) / np.log(HIGH / LOW) * SPECTRUM + LABEL + WAVE
    places = np.arange(len(notes)) * width / max(len(notes), 1)
    for x, y in zip(places, heights):
        if not np.isnan(y):
            draw.ellipse([x - 1, y - 1, x + 1, y + 1], PITCH)


def sheet(paths, columns, width):
    rows = -(-len(paths) // columns)
    height = LABEL + WAVE + SPECTRUM + GAP
    picture = Image.new("RGB", (columns * (width + GAP) + GAP, rows * height + GAP), PAPER)
    for number, path in enumerate(paths):
        picture.paste(tile(path, width), (GAP + number % columns * (width + GAP), GAP + number // columns * height))
    return picture


def main(kind, words):
    """One picture for each folder; the tunes, which are long, together on one."""
    folders = {}
    for path in sorted((ASSETS / kind).rglob("*.ogg")):
        if not words or any(word in str(path.relative_to(ASSETS)) for word in words):
            folders.setdefault(kind if kind == "music" else f"{kind}_{path.parent.name}", []).append(path)
    for name, paths in folders.items():
        target = SHEETS / f"{name}.png"
        sheet(paths, *((1, 1500) if kind == "music" else (6, 250))).save(target)
        print(target)


if __name__ == "__main__":
    main(sys.argv[1], sys.argv[2:])
