"""What dolls do: walk, land, rustle, eat and drink. Their words are in art/voices."""
import numpy as np

from studio.notes import hertz, in_tune
from studio.sound import Tape, band, fade, glide, noise, room, struck, sweep, swell, times, tone
from studio.sound_effects import PLAY, TOUCH, effect
from studio.sound_materials import BELL, bubble, crumbs, rub, thud, touch
from studio.voice import MOODS, Syllable, Voice, sing


# ---- on their way ----

@effect(PLAY, variants=3)
def land(take):
    """A doll is let go and lands on its bottom: flop, and the stuffing settles."""
    sound = Tape(0.6)
    sound.add(thud(0.24, 88 * take.pitch, 0.055), 0, 1.0)
    sound.add(rub(take.rng, 0.14, 200, 1800, rise=0.06), 0, 0.9)
    sound.add(rub(take.rng, 0.20, 600, 3000, rise=0.3), 0.10, 0.16)
    sound.add(tone(glide(210, 260, 0.10) * take.pitch) * fade(0.10, 0.035, 0.01), 0.03, 0.3)
    return room(sound.mix(), 0.10)


@effect(TOUCH, variants=4)
def cloth(take):
    """A sleeve, a skirt, a hug."""
    rustle = rub(take.rng, 0.26, 450, 5200, grain=55, depth=0.8, rise=0.4)
    return room(sweep(rustle, glide(900, 1900, 0.26) * take.pitch, 0.8), 0.06)


@effect(PLAY, variants=2)
def dressed(take):
    """New clothes are on: a rustle, a tug, and how do I look?"""
    sound = Tape(1.2)
    sound.add(sweep(rub(take.rng, 0.28, 450, 6000, grain=55, depth=0.8), glide(700, 2200, 0.28), 0.8), 0, 0.8)
    for order, pitch in enumerate((hertz("G5", "C6", "E6"), hertz("A5", "C6", "F6"))[take.number]):
        sound.add(struck(0.7, pitch, BELL, 0.003), 0.22 + 0.06 * order, 0.30)
    return room(sound.mix(), 0.16, 0.12)


@effect(TOUCH, variants=3)
def page(take):
    """It is lifted, swings over, and lies down."""
    sound = Tape(0.7)
    turn = rub(take.rng, 0.34, 900, 8500, grain=80, depth=0.9, rise=0.5)
    sound.add(sweep(turn, glide(1000, 2500, 0.34) * take.pitch, 0.7), 0, 0.9)
    sound.add(touch(take.rng, 500, 3200, 0.012, 0.10), 0.33, 0.6)
    return room(sound.mix(), 0.06)


@effect(PLAY, variants=3)
def powder(take):
    """A powder puff: three dabs on a felt cheek."""
    sound = Tape(0.7)
    for dab in range(3):
        at = 0.13 * dab + 0.01 * take.rng.random()
        sound.add(touch(take.rng, 350, 2200, 0.014, 0.09), at, 0.9 - 0.15 * dab)
        sound.add(tone(glide(300, 240, 0.08) * take.pitch) * fade(0.08, 0.02, 0.004), at, 0.25)
    sound.add(struck(0.5, in_tune(2093 * take.pitch), BELL, 0.004), 0.34, 0.10)
    return room(sound.mix(), 0.10)


# ---- at table ----

def _bite(rng, low, crispness):
    """Teeth meet: many small breaks, heard through a closed mouth."""
    grains = crumbs(rng, 0.09, 34, 300, 8000)
    sound = band(grains, 380, 1050) * 1.3 + band(grains, 1400, 2900) * 0.8 + band(grains, 3000, 5500) * crispness
    jaw = tone(glide(low, low * 0.7, 0.09)) * fade(0.09, 0.022)
    sound[:len(jaw)] += 0.10 * jaw[:len(sound)] * np.abs(sound).max() * 4
    return sound


@effect(PLAY, variants=4)
def munch(take):
    """Three bites, mouth closed."""
    sound = Tape(1.0)
    for number, at in enumerate((0.0, 0.25, 0.48)):
        sound.add(_bite(take.rng, 150 * take.pitch, 0.18), at + 0.015 * take.rng.normal() ** 2, 1 - 0.2 * number)
    return room(sound.mix(), 0.07)


@effect(PLAY, variants=4)
def crunch(take):
    """An apple, a biscuit: one bite that everybody hears."""
    sound = Tape(0.6)
    sound.add(_bite(take.rng, 170 * take.pitch, 0.6), 0, 1.0)
    sound.add(crumbs(take.rng, 0.16, 20, 1200, 5000), 0.07, 0.5)
    return room(sound.mix(), 0.08)


def _swallow(pitch):
    sound = Tape(0.3)
    sound.add(tone(glide(pitch * 1.5, pitch * 0.8, 0.07), harmonics=(1, 0.5, 0.2)) * swell(0.07, 0.012, 0.03), 0, 0.7)
    sound.add(bubble(pitch * 1.5, 1.5, 0.022), 0.065, 1.0)
    return sound.mix()


@effect(PLAY, variants=3)
def gulp(take):
    sound = Tape(0.5)
    sound.add(_swallow(205 * take.pitch))
    sound.add(touch(take.rng, 300, 1500, 0.006), 0.06, 0.2)
    return room(sound.mix(), 0.06)


@effect(PLAY, variants=2)
def slurp(take):
    """The last of the soup, through a straw if need be."""
    seconds = 0.55
    t = times(seconds)
    flutter = 1 + 0.8 * np.sin(2 * np.pi * np.cumsum(glide(24, 38, seconds)) / 48000)
    air = sweep(noise(seconds, take.rng), glide(900, 2500, seconds, 1.6) * take.pitch, 0.28) * flutter
    sound = Tape(0.8)
    sound.add(air * swell(seconds, 0.10, 0.06), 0, 1.0)
    for _ in range(26):
        at = seconds * take.rng.random()
        sound.add(bubble(600 + 900 * at, 0.8, 0.010), at, 0.35 * take.rng.random())
    sound.add(touch(take.rng, 500, 3000, 0.006), t[-1], 0.6)
    return room(sound.mix(), 0.06)


@effect(PLAY, variants=4)
def burp(take):
    """Small, round, and very sorry."""
    throat = Voice(pitch=118 * take.pitch, mouth=0.95, softness=1.1, breath=0.04, growl=0.9, vibrato=0.0)
    sound = Tape(0.9)
    words = ("boa", "buo", "oa", "boae")
    croak = sing(throat, [Syllable(words[take.number], 0, 0.24 + 0.05 * take.number, (0, 2, 5))], MOODS["calm"],
                 take.rng)
    sound.add(croak, 0, 1.0)
    if take.number == 3:               # the dragon's: with sparks
        sound.add(crumbs(take.rng, 0.3, 30, 2500, 9000, early=1.0), 0.28, 2.0)
    return room(sound.mix(), 0.08)


@effect(PLAY, variants=2)
def shiver(take):
    """Brrr! Closed lips, and felt that trembles with them."""
    seconds = 0.85
    tremble = 0.55 + 0.45 * np.sin(2 * np.pi * 16 * times(seconds))
    hum = tone(glide(330, 262, seconds) * take.pitch, harmonics=(1, 0.35, 0.2, 0.08)) * swell(seconds, 0.06, 0.25)
    sound = Tape(1.1)
    sound.add(hum * tremble, 0, 0.8)
    sound.add(rub(take.rng, seconds, 500, 3600, grain=60) * tremble, 0, 0.35)
    sound.add(struck(0.5, in_tune(2349 * take.pitch), BELL, 0.004), 0.02, 0.10)
    return room(sound.mix(), 0.10)
