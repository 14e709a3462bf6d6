"""Cooking: water, heat, knives and machines."""
import numpy as np

from studio.sound import Loop, Tape, band, glide, hump, noise, room, round_noise, struck, sweep, swell, times, tone
from studio.sound_effects import PLAY, REWARD, TOUCH, effect, loop
from studio.sound_materials import (BELL, CLAY, METAL, WOOD, bubble, crumbs, plop, rub, stream, thud,
                                    touch)


# ---- water ----

@effect(PLAY, variants=2)
def pour(take):
    """A glass fills: the pitch climbs with the water."""
    seconds = 1.6
    sound = stream(take.rng, seconds, 420 * take.pitch, 1150 * take.pitch)
    splash = band(noise(seconds, take.rng), 700, 3600) * swell(seconds, 0.12, 0.3)
    sound.add(splash, 0, 0.12)
    return room(sound.mix(), 0.10)


@loop(PLAY)
def pour_loop(take):
    """A tap that runs for as long as it is held."""
    seconds = 2.0
    sound = stream(take.rng, seconds, 700, 700, 280, tape=Loop(seconds))
    sound.add(round_noise(seconds, hump(1700, 0.8), take.rng), gain=0.10)
    return room(sound.mix(), 0.10, ring=True)


@effect(TOUCH, variants=4)
def drop(take):
    """One drop."""
    sound = Tape(0.4)
    sound.add(touch(take.rng, 2000, 8000, 0.002), 0, 0.15)
    sound.add(bubble(880 * take.pitch, 0.9, 0.022), 0.012, 1.0)
    return room(sound.mix(), 0.14)


@effect(PLAY, variants=3)
def splash(take):
    return room(plop(take.rng, 300 * take.pitch, 1.2), 0.12)


@loop()
def fizz_loop(take):
    """Soda: thousands of very small bubbles."""
    seconds = 2.0
    sound = Loop(seconds)
    sound.add(round_noise(seconds, hump(3400, 0.8), take.rng), gain=0.04)
    for _ in range(420):
        pitch = 1600 * np.exp(0.4 * take.rng.normal())
        sound.add(bubble(pitch, 0.3, 0.0035), seconds * take.rng.random(), 0.5 * take.rng.random() ** 2)
    return sound.mix()


# ---- heat ----

@loop()
def sizzle_loop(take):
    """Butter in a pan."""
    seconds = 2.5
    sound = Loop(seconds)
    waves = 1 + 0.35 * round_noise(seconds, lambda frequencies: (frequencies < 9) * 1.0, take.rng) * 0.5
    sound.add(round_noise(seconds, hump(1700, 0.9), take.rng) * waves, gain=0.10)
    for _ in range(190):
        crackle = touch(take.rng, 700, 3600, 0.0016, 0.010)
        sound.add(crackle, seconds * take.rng.random(), 0.9 * take.rng.random() ** 2.2)
    return sound.mix()


@loop()
def simmer_loop(take):
    """Stew: slow, fat bubbles under a lid of steam."""
    seconds = 4.0
    sound = Loop(seconds)
    sound.add(round_noise(seconds, hump(1500, 1.0), take.rng), gain=0.018)
    for number in range(34):
        pitch = 190 * np.exp(0.35 * take.rng.normal())
        at = (number + take.rng.random()) * seconds / 34
        sound.add(bubble(pitch, 0.8, 0.035), at, 0.25 + 0.6 * take.rng.random())
        sound.add(touch(take.rng, 500, 2400, 0.005, 0.03), at + 0.05, 0.08)
    return room(sound.mix(), 0.12, ring=True)


@effect(PLAY, variants=2)
def steam(take):
    """A kettle sighs."""
    seconds = 0.9
    breath = sweep(noise(seconds, take.rng), glide(1400, 2300, seconds) * take.pitch, 0.5) * swell(seconds, 0.10, 0.65)
    whistle = tone(glide(1500, 1850, seconds, 0.5) * take.pitch) * swell(seconds, 0.35, 0.45)
    return room(breath + 0.05 * whistle, 0.12)


@loop()
def oven_loop(take):
    """The timer of the oven: tick, tock, two a second."""
    sound = Loop(2.0)
    for tick in range(4):
        sound.add(struck(0.15, 1150 if tick % 2 else 1420, WOOD, 0.0005), 0.03 + tick * 0.5, 1.0)
        sound.add(struck(0.2, 3100, METAL, 0.0005), 0.03 + tick * 0.5, 0.05)
    return room(sound.mix(), 0.16, ring=True)


@effect(REWARD)
def oven_ready(take):
    """Ding! Something smells good."""
    sound = Tape(2.2)
    sound.add(struck(0.1, 900, WOOD, 0.0005), 0, 0.3)
    sound.add(struck(1.9, 1567.98, BELL, 0.001), 0.03, 1.0)
    sound.add(struck(1.9, 1573.0, BELL, 0.001), 0.03, 0.3)
    return room(sound.mix(), 0.18, 0.16)


@effect(REWARD)
def toaster_pop(take):
    """The spring lets go, and the toast hops up."""
    sound = Tape(1.2)
    sound.add(struck(0.08, 620, WOOD, 0.0005), 0, 0.7)
    for step, pitch in enumerate((392, 494, 622, 784)):                 # the spring
        sound.add(struck(0.12, pitch, METAL, 0.0008), 0.01 + step * 0.022, 0.5)
    sound.add(struck(1.1, 1567.98, BELL, 0.001), 0.10, 1.0)
    return room(sound.mix(), 0.16, 0.12)


# ---- knives, spoons and dough ----

@effect(PLAY, variants=4)
def chop(take):
    """A knife through a carrot, down to the board, twice."""
    sound = Tape(0.7)
    for start, pitch in ((0.05, 1.0), (0.22, 1.08)):
        sound.add(crumbs(take.rng, 0.025, 12, 900, 6000), start, 0.9)
        sound.add(struck(0.3, 260 * take.pitch * pitch, WOOD, 0.0009), start + 0.022, 1.0)
        sound.add(thud(0.14, 140, 0.03), start + 0.022, 0.5)
    return room(sound.mix(), 0.12)


@effect(PLAY, variants=2)
def roll(take):
    """A rolling pin, there and back."""
    sound = Tape(1.0)
    for way, at in enumerate((0.0, 0.40)):
        push = sweep(rub(take.rng, 0.40, 100, 2500, grain=38, depth=0.5, rise=0.45),
                     glide(260, 420, 0.40) if way == 0 else glide(420, 250, 0.40), 0.7)
        sound.add(push, at, 1.0)
        sound.add(struck(0.15, (330 + 40 * way) * take.pitch, WOOD, 0.002), at + 0.03, 0.12)
    return room(sound.mix(), 0.10)


@loop(PLAY)
def slush_loop(take):
    """Ice and syrup go round behind the glass."""
    seconds = 2.0
    sound = Loop(seconds)
    t = times(seconds)
    sound.add(np.sin(2 * np.pi * 80 * t) + 0.5 * np.sin(2 * np.pi * 160 * t), gain=0.03)
    for turn in range(4):
        sound.add(crumbs(take.rng, 0.45, 90, 1500, 7000, early=1.0) * swell(0.48, 0.2, 0.2), turn * 0.5, 0.5)
        sound.add(rub(take.rng, 0.42, 300, 1600, grain=40), turn * 0.5, 0.35)
    return room(sound.mix(), 0.08, ring=True)


@loop(PLAY)
def coffee_loop(take):
    """Gurgles in a tin pot."""
    seconds = 2.5
    sound = Loop(seconds)
    sound.add(round_noise(seconds, hump(2600, 0.7), take.rng), gain=0.03)
    for _ in range(60):
        pitch = 330 * np.exp(0.4 * take.rng.normal())
        sound.add(bubble(pitch, 0.6, 0.02), seconds * take.rng.random(), 0.2 + 0.5 * take.rng.random())
    return room(sound.mix(), 0.16, ring=True)


@effect(PLAY, variants=3)
def serve(take):
    """A ladle of something soft lands in a bowl."""
    sound = Tape(0.8)
    sound.add(plop(take.rng, 210 * take.pitch, 0.7), 0, 1.0)
    sound.add(rub(take.rng, 0.12, 200, 1500, grain=200, rise=0.1), 0, 0.5)
    sound.add(struck(0.3, 880 * take.pitch, CLAY, 0.003), 0.02, 0.18)
    return room(sound.mix(), 0.10)


@effect(PLAY, variants=3)
def squeeze(take):
    """Cream leaves the piping bag, a little rudely."""
    seconds = 0.34
    flutter = 1 + 0.75 * np.sin(2 * np.pi * np.cumsum(glide(46, 30, seconds)) / 48000)
    cream = sweep(noise(seconds, take.rng), glide(520, 1150, seconds) * take.pitch, 0.45) * flutter
    body = tone(glide(170, 250, seconds) * take.pitch, harmonics=(1, 0.5, 0.3)) * flutter
    return room((cream + 0.25 * body) * swell(seconds, 0.05, 0.10), 0.08)


@effect(PLAY, variants=3)
def sprinkle(take):
    """Sugar pearls on a cake."""
    sound = Tape(0.8)
    for _ in range(38):
        at = 0.5 * take.rng.random()
        pitch = (1300 + 1100 * take.rng.random()) * take.pitch
        sound.add(struck(0.05, pitch, [(1, 1, .008), (1.6, .4, .005)], 0.0008), at, 0.25 + 0.5 * take.rng.random())
        sound.add(touch(take.rng, 350, 1500, 0.003), at, 0.15)
    return room(sound.mix(), 0.12)


@effect(PLAY, variants=2)
def lid(take):
    """A lid finds its pot."""
    sound = Tape(1.1)
    at = 0.0
    for knock in range(4):
        sound.add(struck(0.7, 720 * take.pitch * (1 + 0.01 * knock), METAL, 0.0016), at, 0.7 * 0.55 ** knock)
        at += 0.11 * 0.62 ** knock
    return room(sound.mix(), 0.14)


@effect(TOUCH, variants=4)
def spoon(take):
    """A spoon touches a cup."""
    sound = Tape(0.7)
    sound.add(struck(0.5, 1450 * take.pitch, CLAY, 0.0008), 0, 1.0)
    sound.add(struck(0.5, 2350 * take.pitch, [(1, 1, .14), (2.6, .3, .05)], 0.0005), 0, 0.35)
    return room(sound.mix(), 0.12)
