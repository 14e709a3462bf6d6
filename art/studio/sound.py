"""Sounds made of numbers: what effects, tunes and voices share.

A sound is a numpy array of samples at 48,000 a second, between -1 and 1. Three steps make one:

    body = struck(0.4, pitch=215, partials=WOOD)       # something that sounds
    take = Tape(0.6)                                   # lay sounds on a tape, each at its own time
    take.add(body, at=0.0)
    take.add(body, at=0.12, gain=0.3)                  # the little bounce
    sound = room(take.mix())                           # everything stands in the same small wooden room

A `Loop` is a tape whose end is glued to its beginning: what rings past the end goes on at the start,
so the sound repeats without a seam.
"""
import io
import os
import subprocess
import warnings
import wave
import zlib

import numpy as np
from scipy import linalg, signal
from scipy.io import wavfile

RATE = 48000
SILENCE = 1e-9


# ---- time and chance ----

def samples(seconds):
    return int(round(seconds * RATE))


def times(seconds):
    """The time of each sample."""
    return np.arange(samples(seconds)) / RATE


def dice(*names):
    """Random numbers that depend on names alone, so that a new sound never changes an old one."""
    return np.random.default_rng(zlib.crc32("/".join(map(str, names)).encode()))


# ---- what sounds ----

def tone(frequency, seconds=None, harmonics=(1.0,)):
    """A sine, or a few harmonics, on a steady pitch or along an array of frequencies."""
    if seconds is not None:
        frequency = np.full(samples(seconds), float(frequency))
    turn = 2 * np.pi * np.cumsum(frequency) / RATE
    return sum(gain * np.sin(turn * (number + 1)) for number, gain in enumerate(harmonics))


def glide(start, end, seconds, bend=1.0):
    """Frequencies from start to end; a bend below 1 hurries at first, above 1 at the end."""
    place = np.linspace(0, 1, samples(seconds)) ** bend
    return start * (end / start) ** place


def noise(seconds, rng):
    return rng.normal(size=samples(seconds))


def struck(seconds, pitch, partials, softness=0.0012):
    """Something struck: partials (times the pitch, loudness, seconds until it has faded to a third).

    `softness` is how long the stick touches: short is a nail, long a mitten.
    """
    t = times(seconds)
    sound = np.zeros(len(t))
    for ratio, gain, decay in partials:
        if pitch * ratio < RATE * 0.42:
            sound += gain * np.exp(-t / decay) * np.sin(2 * np.pi * pitch * ratio * t)
    return sound * np.minimum(1, t / softness) * ending(len(t), 0.15)


def ending(count, share):
    """1, falling to 0 over the last share: a sound never ends on a step."""
    place = np.linspace(1, 0, count) / share
    return np.clip(place, 0, 1)


def swell(seconds, rise, fall):
    """Grows for `rise` seconds, stays, fades for `fall` seconds, with rounded shoulders."""
    t = times(seconds)
    level = np.clip(np.minimum(t / max(rise, 1e-4), (seconds - t) / max(fall, 1e-4)), 0, 1)
    return np.sin(level * np.pi / 2) ** 2


def fade(seconds, decay, attack=0.002):
    """A quick start and a natural decay."""
    t = times(seconds)
    return np.minimum(1, t / attack) * np.exp(-t / decay) * ending(len(t), 0.2)


# ---- filters ----

def band(sound, low=None, high=None, steepness=2):
    """Keeps what lies between two frequencies; either may be left out."""
    if low and high:
        kind, edges = "band", [low, high]
    elif low:
        kind, edges = "high", low
    else:
        kind, edges = "low", high
    return signal.sosfilt(signal.butter(steepness, edges, kind, fs=RATE, output="sos"), sound)


def sweep(sound, centre, width=0.5, window=1024):
    """Noise through a band that moves: `centre` is an array of frequencies over the sound's length."""
    return shaped(sound, lambda frequencies, place: np.exp(
        -(np.log(frequencies / np.interp(place, np.linspace(0, 1, len(centre)), centre)) / width) ** 2), window)


def shaped(sound, loudness_at, window=1024):
    """Multiplies the spectrum, piece by piece, with loudness_at(frequencies, place 0..1)."""
    hop = window // 4
    padded = np.concatenate([np.zeros(window), sound, np.zeros(window)])
    shape = np.hanning(window + 1)[:-1]
    frequencies = np.maximum(np.fft.rfftfreq(window, 1 / RATE), 20.0)
    result = np.zeros(len(padded))
    for start in range(0, len(padded) - window, hop):
        place = np.clip((start - window / 2) / max(len(sound), 1), 0, 1)
        spectrum = np.fft.rfft(padded[start:start + window] * shape) * loudness_at(frequencies, place)
        result[start:start + window] += np.fft.irfft(spectrum, window) * shape / 1.5
    return result[window:window + len(sound)]


def round_noise(seconds, loudness_at, rng):
    """Noise with the given spectrum that repeats without a seam."""
    count = samples(seconds)
    frequencies = np.maximum(np.fft.rfftfreq(count, 1 / RATE), 1.0)
    spectrum = np.fft.rfft(rng.normal(size=count)) * loudness_at(frequencies)
    spectrum[0] = 0
    sound = np.fft.irfft(spectrum, count)
    return sound / sound.std()


def hump(centre, width):
    """A spectrum around one frequency; width in octaves, for `round_noise`."""
    return lambda frequencies: np.exp(-(np.log2(frequencies / centre) / width) ** 2)


# ---- tapes ----

class Tape:
    """Sounds side by side and over each other. One channel, or two with `stereo`."""
    wraps = False

    def __init__(self, seconds, stereo=False):
        self.length = samples(seconds)
        self.channels = np.zeros((2 if stereo else 1, self.length))

    def add(self, sound, at=0.0, gain=1.0, pan=0.0):
        """`pan` runs from -1, left, to 1, right."""
        start = samples(at)
        sides = (np.cos((pan + 1) * np.pi / 4), np.sin((pan + 1) * np.pi / 4)) if len(self.channels) == 2 else (1.0,)
        for channel, side in zip(self.channels, sides):
            self._lay(channel, sound * (gain * side), start)

    def _lay(self, channel, sound, start):
        count = min(len(sound), self.length - start)
        if count <= 0:
            return
        if count < len(sound):                      # what still rings at the tape's end would click there
            sound = sound[:count] * ending(count, 0.15)
        channel[start:start + count] += sound

    def mix(self):
        return self.channels if len(self.channels) == 2 else self.channels[0]


class Loop(Tape):
    """A tape glued into a ring."""
    wraps = True

    def _lay(self, channel, sound, start):
        start %= self.length
        while len(sound):
            count = min(len(sound), self.length - start)
            channel[start:start + count] += sound[:count]
            sound, start = sound[count:], 0


# ---- the room everything stands in ----

def _echo(seconds, side):
    """What a small wooden room answers to a click: a few early echoes, then a soft tail that darkens."""
    rng = dice("room", side)
    count = samples(seconds * 5)
    t = np.arange(count) / RATE
    tail = np.zeros(count)
    for low, high, share in ((180, 700, 1.0), (700, 2400, 0.75), (2400, 6500, 0.42)):
        tail += band(rng.normal(size=count), low, high) * np.exp(-t / (seconds * share)) * share
    tail *= np.minimum(1, t / 0.012)
    tail /= np.sqrt((tail ** 2).sum())
    for number in range(7):
        tail[samples(0.004 + 0.0042 * number + 0.002 * rng.random())] += 0.34 * 0.78 ** number * rng.choice((-1, 1))
    return tail


def room(sound, wet=0.10, size=0.07, ring=False):
    """`ring` keeps a loop a loop: its echoes go round with it."""
    if sound.ndim == 2:
        return np.stack([room(channel, wet, size, ring) if side == 0 else _in_room(channel, wet, size, ring, side)
                         for side, channel in enumerate(sound)])
    return _in_room(sound, wet, size, ring, 0)


def _in_room(sound, wet, size, ring, side):
    echo = _echo(size, side)
    if not ring:
        sound = np.concatenate([sound, np.zeros(len(echo))])
        return sound + wet * signal.fftconvolve(sound, echo)[:len(sound)]
    echoes = signal.fftconvolve(sound, echo)
    echoes = np.pad(echoes, (0, -len(echoes) % len(sound)))
    return sound + wet * echoes.reshape(-1, len(sound)).sum(0)


# ---- loudness ----

# How ears weigh frequencies (ITU-R BS.1770, the coefficients for 48 kHz).
_EARS = np.array([[1.53512485958697, -2.69169618940638, 1.19839281085285, 1, -1.69065929318241, 0.73248077421585],
                  [1.0, -2.0, 1.0, 1, -1.99004745483398, 0.99007225036621]])


def loudness(sound, window=0.4):
    """How loud the loudest stretch is, in LUFS; short sounds want a short window."""
    channels = np.atleast_2d(sound)
    count = min(samples(window), channels.shape[1])
    power = sum(signal.sosfilt(_EARS, np.concatenate([channel, np.zeros(samples(0.05))])) ** 2 for channel in channels)
    total = np.concatenate([[0], np.cumsum(power)])
    loudest = (total[count:] - total[:-count]).max() / samples(window)
    return -0.691 + 10 * np.log10(loudest + SILENCE)


def programme_loudness(sound):
    """How loud a whole tune is, in LUFS, silence left out."""
    channels = np.atleast_2d(sound)
    power = sum(signal.sosfilt(_EARS, channel) ** 2 for channel in channels)
    total = np.concatenate([[0], np.cumsum(power)])
    block, hop = samples(0.4), samples(0.1)
    starts = np.arange(0, max(1, len(power) - block), hop)
    blocks = (total[np.minimum(starts + block, len(power))] - total[starts]) / block
    level = lambda values: -0.691 + 10 * np.log10(values + SILENCE)
    blocks = blocks[level(blocks) > -70]
    return level(blocks[level(blocks) > level(blocks.mean()) - 10].mean())


def soften_peaks(sound, ceiling=0.8):
    """Rounds off what rises above the ceiling, so that nothing is ever cut."""
    knee = ceiling * 0.7
    size = np.abs(sound)
    rounded = knee + (ceiling - knee) * np.tanh((size - knee) / (ceiling - knee))
    return np.where(size > knee, np.sign(sound) * rounded, sound)


def levelled(sound, target, measure=loudness):
    """The same sound at the loudness wanted."""
    sound = sound - sound.mean(axis=-1, keepdims=True)
    for _ in range(3):       # rounded peaks cost a little loudness: ask again
        sound = soften_peaks(sound * 10 ** ((target - measure(sound)) / 20))
    return sound


def trimmed(sound):
    """Without what nobody hears at either end: a finger expects an answer at once."""
    size = np.abs(np.atleast_2d(sound)).max(0)
    end = np.nonzero(size > size.max() * 0.0015)[0][-1] + 1
    open, close = samples(0.004), min(samples(0.012), end)
    start = max(0, np.argmax(size > size.max() * 0.03) - open)
    sound = sound[..., start:end].copy()
    if start:
        sound[..., :open] *= np.linspace(0, 1, open)
    sound[..., -close:] *= np.linspace(1, 0, close)
    return sound


# ---- files ----

def write_ogg(path, sound, quality):
    """Ogg Vorbis with a fixed serial number: the same sound gives the same bytes."""
    channels = np.atleast_2d(sound)
    data = np.clip(np.round(channels.T * 8388607), -8388608, 8388607).astype("<i4")
    packed = data.reshape(-1, 1).view(np.uint8).reshape(-1, 4)[:, :3].tobytes()       # 24 bits
    text = io.BytesIO()
    with wave.open(text, "wb") as file:
        file.setnchannels(len(channels))
        file.setsampwidth(3)
        file.setframerate(RATE)
        file.writeframes(packed)
    unfinished = f"{path}.part"
    subprocess.run(["oggenc", "--quiet", "--serial", "1", "--quality", str(quality), "--output", unfinished, "-"],
                   input=text.getvalue(), check=True)
    os.replace(unfinished, path)


def write_ring(path, sound, quality, shift):
    """A sound that goes round. Packing changes every sample a little, at the ends most: where that would tick, the ring
    is opened `shift` seconds earlier, until it doesn't."""
    attempts = {}
    for attempt in range(8):
        turned = np.roll(sound, samples(attempt * shift), axis=-1)
        write_ogg(path, turned, quality)
        attempts[seam(read_ogg(path))] = turned
        if min(attempts) < 1.2:
            return
    write_ogg(path, attempts[min(attempts)], quality)


def read_ogg(path):
    """The decoded samples, one row for each channel."""
    decoded = subprocess.run(["sox", path, "-e", "floating-point", "-b", "32", "-t", "wav", "-"], capture_output=True,
                             check=True).stdout
    with warnings.catch_warnings():
        warnings.simplefilter("ignore")            # sox can't know the length when it writes the header
        _, sound = wavfile.read(io.BytesIO(decoded))
    return np.atleast_2d(sound.T).astype(float)


def seam(sound):
    """How badly the first samples surprise someone who has heard the last tenth of a second; clicks are far above 1.

    A predictor learns from the end of the ring (each sample from the 32 before it) and goes on into the beginning."""
    worst = 0.0
    for channel in sound:
        past, first, order = channel[-samples(0.1):], channel[:24], 32
        likeness = signal.correlate(past, past, method="fft")[len(past) - 1:][:order + 1]
        likeness[0] = likeness[0] * (1 + 1e-9) + 1e-12
        weights = linalg.solve_toeplitz(likeness[:order], likeness[1:])
        surprise = np.abs(signal.lfilter(np.concatenate([[1], -weights]), 1, np.concatenate([past, first])))
        worst = max(worst, surprise[-len(first):].max() / surprise[order:-len(first)].max())
    return worst
