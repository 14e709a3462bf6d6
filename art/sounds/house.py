"""Doors, drawers, the elevator, and what stands about in the rooms."""
import numpy as np

from studio.notes import in_tune
from studio.sound import Tape, band, fade, glide, noise, room, struck, sweep, swell, tone
from studio.sound_effects import PASSING, PLAY, TOUCH, effect
from studio.sound_materials import BELL, GLASS, METAL, WOOD, crumbs, rub, thud, touch


def creak(rng, seconds, start, end):
    """Dry wood on wood sticks and slips: a row of tiny knocks so close that they sing."""
    sound = Tape(seconds + 0.05)
    at = 0.0
    while at < seconds:
        pitch = start * (end / start) ** (at / seconds)
        sound.add(struck(0.03, 820, [(1, 1, .006), (1.9, .7, .004), (3.3, .4, .003)], 0.0004), at,
                  0.6 + 0.4 * rng.random())
        at += (1 + 0.07 * rng.normal()) / pitch
    return band(sound.mix(), 350, 4000)[:int(seconds * 48000)] * swell(seconds, seconds * 0.3, seconds * 0.4)


def latch(rng, pitch=1500):
    sound = Tape(0.2)
    sound.add(struck(0.1, pitch, METAL, 0.0006), 0, 0.35)
    sound.add(struck(0.12, pitch * 0.34, WOOD, 0.0008), 0.018, 0.8)
    sound.add(touch(rng, 1000, 6000, 0.003), 0, 0.5)
    return sound.mix()


@effect(PLAY, variants=2)
def door_open(take):
    sound = Tape(0.9)
    sound.add(latch(take.rng, 1500 * take.pitch), 0, 0.8)
    sound.add(creak(take.rng, 0.34, 95 * take.pitch, 170 * take.pitch), 0.07, 0.35)
    sound.add(rub(take.rng, 0.3, 250, 1400), 0.08, 0.12)
    return room(sound.mix(), 0.16)


@effect(PLAY, variants=2)
def door_close(take):
    """Heard when it has struck its frame, as all that shuts: it begins with the blow."""
    sound = Tape(0.75)
    sound.add(thud(0.25, 110 * take.pitch, 0.05), 0, 1.0)
    sound.add(struck(0.3, 190 * take.pitch, WOOD, 0.002), 0, 0.8)
    sound.add(latch(take.rng, 1350 * take.pitch), 0.06, 0.45)
    return room(sound.mix(), 0.18)


@effect(PASSING, variants=4)
def knock(take):
    """A fingertip on boards behind which there is nothing: softer than all that answers."""
    sound = Tape(0.3)
    sound.add(struck(0.14, 300 * take.pitch, WOOD, 0.003), 0, 0.7)
    sound.add(thud(0.1, 170 * take.pitch, 0.02), 0, 0.8)
    sound.add(touch(take.rng, 300, 1800, 0.006), 0, 0.3)
    return room(sound.mix(), 0.12)


@effect(PLAY, variants=2)
def drawer_open(take):
    sound = Tape(0.8)
    slide = sweep(rub(take.rng, 0.30, 150, 4000, grain=120), glide(420, 900, 0.30) * take.pitch, 0.7)
    sound.add(slide, 0, 0.9)
    sound.add(struck(0.25, 280 * take.pitch, WOOD, 0.0015), 0.28, 0.5)
    sound.add(crumbs(take.rng, 0.12, 8, 1500, 6000), 0.28, 0.2)
    return room(sound.mix(), 0.14)


@effect(PLAY, variants=2)
def drawer_close(take):
    sound = Tape(0.6)
    sound.add(struck(0.3, 205 * take.pitch, WOOD, 0.0015), 0, 0.9)
    sound.add(thud(0.2, 120, 0.035), 0, 0.7)
    sound.add(crumbs(take.rng, 0.1, 6, 1500, 6000), 0.02, 0.2)
    return room(sound.mix(), 0.14)


@effect(PLAY)
def fridge_open(take):
    """The seal lets go with a kiss, bottles greet in the door, cold air rolls out."""
    sound = Tape(1.1)
    sound.add(tone(glide(170, 320, 0.06)) * fade(0.06, 0.02), 0, 0.9)
    sound.add(touch(take.rng, 300, 2500, 0.016, 0.09), 0, 0.9)
    for at, pitch in ((0.16, 2100), (0.215, 2480), (0.30, 1880)):
        sound.add(struck(0.3, pitch, GLASS, 0.001), at, 0.13)
    sound.add(band(noise(0.6, take.rng), 500, 2600) * swell(0.6, 0.15, 0.42), 0.06, 0.06)
    return room(sound.mix(), 0.14)


@effect(PLAY)
def fridge_close(take):
    sound = Tape(0.87)
    sound.add(thud(0.25, 92, 0.055), 0, 1.1)
    sound.add(touch(take.rng, 200, 1400, 0.02, 0.12), 0, 0.8)
    for at, pitch in ((0.02, 2300), (0.06, 1950)):
        sound.add(struck(0.25, pitch, GLASS, 0.001), at, 0.11)
    return room(sound.mix(), 0.14)


@effect(PLAY, variants=2)
def locker_open(take):
    """A tin door with a rattle of its own."""
    sound = Tape(1.1)
    sound.add(latch(take.rng, 1250 * take.pitch), 0, 0.7)
    for knock, strength in ((0.05, 0.7), (0.12, 0.4), (0.17, 0.2)):
        sound.add(struck(0.5, 310 * take.pitch, METAL, 0.002), knock, strength * 0.6)
    sound.add(creak(take.rng, 0.22, 210, 330), 0.10, 0.2)
    return room(sound.mix(), 0.16)


@effect(PASSING)
def window_open(take):
    """Evening air and two far crickets. Its frame is heard by itself."""
    sound = Tape(1.8)
    sound.add(sweep(noise(1.3, take.rng), glide(500, 900, 1.3), 0.7) * swell(1.3, 0.4, 0.7), 0, 0.3)
    for at, pitch in ((0.40, 3300), (0.80, 3520)):
        for chirp in range(3):
            sound.add(tone(pitch, 0.035) * swell(0.035, 0.01, 0.02), at + 0.05 * chirp, 0.05)
    return room(sound.mix(), 0.18, 0.12)


@effect(TOUCH, variants=2)
def lamp(take):
    """A pull on the little chain."""
    sound = Tape(0.4)
    sound.add(crumbs(take.rng, 0.05, 7, 3000, 9000), 0, 0.5)
    sound.add(struck(0.1, 1350 * take.pitch, WOOD, 0.0005), 0.06, 1.0)
    sound.add(struck(0.2, 2500 * take.pitch, GLASS, 0.001), 0.065, 0.15)
    return room(sound.mix(), 0.10)


@effect(PLAY)
def television_on(take):
    """The picture wakes up: a click and a glow."""
    sound = Tape(0.9)
    sound.add(struck(0.1, 700, WOOD, 0.0006), 0, 0.9)
    sound.add(tone(glide(180, 720, 0.4, 0.5), harmonics=(1, 0.3, 0.15)) * swell(0.4, 0.05, 0.3), 0.03, 0.45)
    return room(sound.mix(), 0.12)


@effect(PLAY)
def television_off(take):
    sound = Tape(0.9)
    sound.add(tone(glide(760, 110, 0.30, 0.6), harmonics=(1, 0.3, 0.15)) * swell(0.30, 0.01, 0.22), 0, 0.5)
    sound.add(struck(0.1, 600, WOOD, 0.0006), 0, 0.8)
    return room(sound.mix(), 0.12)


@effect(PLAY)
def vending_machine(take):
    """A wheel turns, something drops, a flap swings."""
    sound = Tape(1.7)
    for tooth in range(9):
        sound.add(struck(0.08, 420 + 18 * tooth, WOOD, 0.0008), 0.055 * tooth, 0.35)
    sound.add(rub(take.rng, 0.5, 200, 1500, grain=45), 0, 0.25)
    sound.add(struck(0.4, 250, METAL, 0.003), 0.66, 0.6)
    sound.add(thud(0.2, 120, 0.045), 0.66, 1.0)
    for swing, strength in ((0.84, 0.35), (0.97, 0.2), (1.06, 0.1)):
        sound.add(struck(0.25, 610, METAL, 0.002), swing, strength)
    return room(sound.mix(), 0.14)


@effect(PLAY)
def telephone(take):
    """It rings twice: two small bells under the dial."""
    sound = Tape(1.5)
    for ring in (0, 0.62):
        for i in range(9):
            sound.add(struck(0.35, in_tune((1560, 1870)[i % 2]), BELL, 0.0010), ring + 0.042 * i, 0.7)
    return room(sound.mix(), 0.12)


@effect(TOUCH, variants=3)
def chalk(take):
    """A tick on the menu board: short down, long up."""
    sound = Tape(0.5)
    for at, seconds, start, end in ((0.0, 0.06, 1900, 1600), (0.10, 0.13, 1600, 2300)):
        stroke = sweep(rub(take.rng, seconds, 700, 6000, grain=350, depth=0.8),
                       glide(start, end, seconds) * take.pitch, 0.35)
        sound.add(stroke, at, 0.8)
        sound.add(struck(0.08, 700 * take.pitch, WOOD, 0.0007), at, 0.30)
    return room(sound.mix(), 0.08)


# ---- the elevator, a birdcage on a rope ----

@effect(TOUCH)
def elevator_bell(take):
    """Here we are: a counter bell, struck by a small wooden bird."""
    sound = Tape(2.4)
    sound.add(struck(2.0, 1318.5, BELL, 0.001), 0, 1.0)
    sound.add(struck(2.0, 1323.5, BELL, 0.001), 0, 0.35)
    sound.add(struck(0.1, 2600, METAL, 0.0005), 0, 0.12)
    return room(sound.mix(), 0.20, 0.18)


@effect(TOUCH)
def elevator_open(take):
    """A folding grille: its bars run apart."""
    sound = Tape(1.1)
    for bar in range(9):
        sound.add(struck(0.2, 900 + 55 * bar, METAL, 0.001), 0.012 + 0.052 * bar ** 1.05, 0.16 + 0.01 * bar)
    sound.add(sweep(rub(take.rng, 0.5, 300, 6000, grain=90), glide(700, 1700, 0.5), 0.5), 0, 0.5)
    sound.add(struck(0.3, 240, WOOD, 0.002), 0.52, 0.7)
    return room(sound.mix(), 0.18, 0.10)


@effect(TOUCH)
def elevator_close(take):
    sound = Tape(1.1)
    for bar in range(9):
        sound.add(struck(0.2, 1340 - 55 * bar, METAL, 0.001), 0.012 + 0.048 * bar, 0.16 + 0.01 * bar)
    sound.add(sweep(rub(take.rng, 0.46, 300, 6000, grain=90), glide(1700, 650, 0.46), 0.5), 0, 0.5)
    sound.add(struck(0.3, 205, WOOD, 0.002), 0.46, 0.9)
    sound.add(latch(take.rng, 1300), 0.48, 0.5)
    return room(sound.mix(), 0.18, 0.10)


def ride(take, low, high):
    """A ride of 1.2 s: the wheel gathers speed and comes to rest, and what hums on the rope goes the way of the cage."""
    seconds = 1.25
    hum = tone(glide(low, high, seconds), harmonics=(1, 0.5, 0.16))
    sound = Tape(1.7)
    sound.add(hum * swell(seconds, 0.35, 0.45) * 0.30)
    for tick in range(11):
        at = 0.04 + 1.1 * (tick / 10 - np.sin(2 * np.pi * tick / 10) / 9)
        sound.add(struck(0.12, np.interp(tick, (0, 10), (low, high)) * 2.6, WOOD, 0.001), at, 0.30)
    sound.add(struck(0.35, 190, WOOD, 0.002), 1.18, 0.6)
    return room(sound.mix(), 0.14)


@effect(TOUCH)
def elevator_up(take):
    return ride(take, 150, 330)


@effect(TOUCH)
def elevator_down(take):
    return ride(take, 330, 150)


# ---- tidying up ----

@effect(PLAY, variants=4)
def broom(take):
    """One sweep over floorboards."""
    stroke = rub(take.rng, 0.40, 900, 7000, grain=75, depth=0.6, rise=0.4)
    path = np.concatenate([glide(900, 1700, 0.2), glide(1700, 1100, 0.2)]) * take.pitch
    sound = Tape(0.6)
    sound.add(sweep(stroke, path, 0.7), 0, 1.0)
    sound.add(rub(take.rng, 0.36, 180, 900, grain=60, rise=0.35), 0.02, 0.30)
    sound.add(crumbs(take.rng, 0.3, 16, 1500, 6000, early=1.0), 0.1, 0.15)
    return room(sound.mix(), 0.08)


@effect(PLAY, variants=2)
def bin(take):
    """Gone: the lid swallows it, a few crumbs fall."""
    sound = Tape(1.1)
    sound.add(struck(0.5, 290 * take.pitch, METAL, 0.003), 0, 0.45)
    sound.add(tone(glide(420, 130, 0.16)) * fade(0.16, 0.06), 0.03, 0.8)
    sound.add(crumbs(take.rng, 0.35, 26, 1200, 6000, early=1.0), 0.18, 0.45)
    sound.add(struck(0.4, 350 * take.pitch, METAL, 0.002), 0.42, 0.35)
    return room(sound.mix(), 0.14)
