"""What a child's hand does: picking up, putting down, turning, snapping on."""
import numpy as np

from studio.notes import hertz, in_tune
from studio.sound import Tape, band, fade, glide, room, struck, times, tone
from studio.sound_effects import TOUCH, effect
from studio.sound_materials import (BAR, CLAY, GLASS, METAL, WOOD, crumbs, rub, set_down, thud, touch)


FLESH = [(1, 1, .024), (1.9, .35, .014), (3.1, .12, .008)]


@effect(TOUCH, variants=4)
def pick_up(take):
    """A soft "thup" that goes up: mitten, air, and a hint of wood."""
    sound = Tape(0.3)
    sound.add(tone(glide(290, 560, 0.09, 0.7) * take.pitch, harmonics=(1, 0.25, 0.08)) * fade(0.09, 0.030, 0.004))
    sound.add(struck(0.12, hertz("D5", "F5", "C5", "G5")[take.number], BAR, 0.003), 0.035, 0.35)
    sound.add(rub(take.rng, 0.09, 900, 4000), 0, 0.10)
    return room(sound.mix(), 0.12)


@effect(TOUCH, variants=4)
def put_down_wood(take):
    return room(set_down(take.rng, 225 * take.pitch, WOOD, weight=0.35), 0.14)


@effect(TOUCH, variants=4)
def put_down_clay(take):
    return room(set_down(take.rng, 980 * take.pitch, CLAY, softness=0.0008, weight=0.9), 0.12)


@effect(TOUCH, variants=4)
def put_down_glass(take):
    return room(set_down(take.rng, 1480 * take.pitch, GLASS, softness=0.0010, weight=0.9), 0.12)


@effect(TOUCH, variants=4)
def put_down_metal(take):
    return room(set_down(take.rng, 560 * take.pitch, METAL, softness=0.0014, weight=0.7), 0.12)


@effect(TOUCH, variants=4)
def put_down_cloth(take):
    """A cushion falls on a sofa."""
    sound = Tape(0.5)
    sound.add(thud(0.2, 105 * take.pitch, 0.045), 0, 1.0)
    sound.add(band(rub(take.rng, 0.16, 160, 1500, rise=0.08), high=1200), 0, 0.9)
    sound.add(rub(take.rng, 0.22, 1200, 5000, rise=0.15), 0.03, 0.10)
    return room(sound.mix(), 0.08)


@effect(TOUCH, variants=4)
def put_down_food(take):
    """A bun, an apple, half a tomato: soft, round, and never quite still at once."""
    sound = Tape(0.5)
    for at, strength in ((0.0, 1.0), (0.085 + 0.02 * take.rng.random(), 0.22)):
        sound.add(thud(0.14, 185 * take.pitch, 0.026), at, strength)
        sound.add(struck(0.12, 350 * take.pitch, FLESH, 0.005), at, 0.7 * strength)
        sound.add(band(rub(take.rng, 0.07, 250, 1600, rise=0.08), high=1300), at, 0.5 * strength)
    return room(sound.mix(), 0.08)


@effect(TOUCH, variants=4)
def put_down_paper(take):
    sound = Tape(0.5)
    sound.add(touch(take.rng, 400, 3500, 0.012, 0.07), 0, 1.0)
    sound.add(crumbs(take.rng, 0.16, 26, 1400, 7000), 0.01, 0.7)
    sound.add(thud(0.1, 170 * take.pitch, 0.02), 0, 0.35)
    return room(sound.mix(), 0.10)


@effect(TOUCH, variants=3)
def snap_on(take):
    """Two wooden parts find each other: tick, tock, a step higher."""
    sound = Tape(0.4)
    sound.add(struck(0.15, 520 * take.pitch, WOOD, 0.0008), 0, 0.55)
    sound.add(struck(0.25, in_tune(780 * take.pitch), BAR, 0.0010), 0.055, 1.0)
    sound.add(touch(take.rng, 800, 5000), 0.055, 0.25)
    return room(sound.mix(), 0.12)


@effect(TOUCH, variants=3)
def take_off(take):
    sound = Tape(0.4)
    sound.add(struck(0.15, in_tune(760 * take.pitch), BAR, 0.0012), 0, 0.8)
    sound.add(struck(0.2, 540 * take.pitch, WOOD, 0.0012), 0.05, 0.7)
    sound.add(tone(glide(360, 600, 0.07) * take.pitch) * fade(0.07, 0.02), 0.06, 0.35)
    return room(sound.mix(), 0.12)


@effect(TOUCH, variants=3)
def turn(take):
    """A wooden ratchet moves on by three teeth."""
    sound = Tape(0.4)
    for tooth, strength in enumerate((0.7, 0.8, 1.0)):
        sound.add(struck(0.12, (640 + 70 * tooth) * take.pitch, WOOD, 0.0006), 0.048 * tooth, strength)
        sound.add(touch(take.rng, 1500, 6000, 0.002), 0.048 * tooth, 0.2)
    return room(sound.mix(), 0.10)


@effect(TOUCH, variants=6)
def wiggle(take):
    """A spring under a toy: a wooden ruler let go at the edge of a table. Most things answer so: no two taps sound alike."""
    t = times(0.45)
    sway = 1 + take.rng.uniform(0.09, 0.17) * np.exp(-t / 0.16) * np.sin(2 * np.pi * take.rng.uniform(12, 17) * t)
    pitch = (330 + 90 * t / 0.45) * sway * take.pitch
    return room(tone(pitch, harmonics=(1, 0.35, 0.12)) * fade(0.45, 0.13, 0.004), 0.12)
