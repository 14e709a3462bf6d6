"""Buttons, trays and everything made of paper, and the small tunes that say "well done" or "not there"."""
import numpy as np

from studio.notes import hertz, in_tune
from studio.sound import Tape, band, glide, noise, room, struck, sweep, swell, times, tone
from studio.sound_effects import PASSING, PLAY, REWARD, TOUCH, YIELDING, effect
from studio.sound_materials import BAR, BELL, WOOD, bubble, crumbs, plop, rub, thud, touch

# Notes of the house's scale, in the fifth octave.
C, D, E, G, A = 523.25, 587.33, 659.26, 783.99, 880.0


# ---- buttons ----

FELTED = [(ratio, gain, 0.3 * decay) for ratio, gain, decay in BAR]      # quick fingers must not make it ring


@effect(TOUCH, variants=4)
def tap(take):
    """A felt-covered wooden button."""
    sound = Tape(0.3)
    sound.add(struck(0.2, hertz("E5", "F5", "D5", "G5")[take.number], FELTED, 0.002), 0, 1.0)
    sound.add(thud(0.08, 200, 0.016), 0, 0.6)
    return room(sound.mix(), 0.08)


@effect(YIELDING)
def let_go(take):
    """It comes up again, and its felt catches it."""
    sound = Tape(0.2)
    sound.add(struck(0.1, 880, FELTED, 0.004), 0, 0.5)
    sound.add(touch(take.rng, 300, 1600, 0.006, 0.04), 0, 0.6)
    return room(sound.mix(), 0.08)


@effect(TOUCH)
def back(take):
    sound = Tape(0.4)
    sound.add(struck(0.2, G, BAR, 0.002), 0, 0.8)
    sound.add(struck(0.25, C, BAR, 0.002), 0.075, 1.0)
    return room(sound.mix(), 0.10)


@effect(TOUCH, variants=4)
def choose(take):
    """A carousel moves on by one."""
    sound = Tape(0.2)
    sound.add(struck(0.12, 1180 * take.pitch, WOOD, 0.0007), 0, 0.6)
    sound.add(touch(take.rng, 900, 5000, 0.003), 0, 0.3)
    return room(sound.mix(), 0.10)


# ---- trays, panels and pages ----

@effect(PLAY)
def tray_open(take):
    """A wooden tray runs out on its rails and knocks softly at the end."""
    sound = Tape(0.8)
    sound.add(sweep(rub(take.rng, 0.26, 200, 6000, grain=140), glide(500, 1900, 0.26), 0.55), 0, 0.9)
    sound.add(struck(0.3, 330, WOOD, 0.0015), 0.235, 0.6)
    sound.add(struck(0.35, G, BAR, 0.003), 0.25, 0.35)
    return room(sound.mix(), 0.14)


@effect(PLAY)
def tray_close(take):
    sound = Tape(0.8)
    sound.add(sweep(rub(take.rng, 0.24, 200, 6000, grain=140), glide(1800, 480, 0.24), 0.55), 0, 0.9)
    sound.add(struck(0.3, 250, WOOD, 0.0015), 0.215, 0.75)
    sound.add(thud(0.14, 130, 0.03), 0.215, 0.5)
    return room(sound.mix(), 0.14)


@effect(PLAY)
def drawer_open(take):
    """A small drawer, lined with felt: it glides, and something in it rolls a little."""
    sound = Tape(0.8)
    sound.add(sweep(rub(take.rng, 0.24, 200, 3500, grain=60), glide(420, 1200, 0.24), 0.7), 0, 0.8)
    sound.add(thud(0.12, 170, 0.025), 0.22, 0.5)
    for step, pitch in enumerate((D, A)):
        sound.add(struck(0.3, pitch, WOOD, 0.003), 0.24 + 0.07 * step, 0.3)
    return room(sound.mix(), 0.14)


@effect(PLAY)
def drawer_close(take):
    sound = Tape(0.8)
    sound.add(sweep(rub(take.rng, 0.22, 200, 3500, grain=60), glide(1100, 380, 0.22), 0.7), 0, 0.8)
    sound.add(struck(0.25, 210, WOOD, 0.002), 0.2, 0.6)
    sound.add(thud(0.14, 120, 0.03), 0.2, 0.5)
    return room(sound.mix(), 0.14)


@effect(PLAY, variants=2)
def panel_close(take):
    sound = Tape(0.7)
    sound.add(sweep(rub(take.rng, 0.20, 300, 9000, grain=60), glide(3000, 800, 0.20), 0.6), 0, 0.8)
    sound.add(touch(take.rng, 300, 2500, 0.010, 0.06), 0.18, 0.8)
    sound.add(thud(0.12, 150, 0.025), 0.18, 0.5)
    return room(sound.mix(), 0.14)


@effect(PLAY, variants=3)
def page(take):
    """A page of stiff paper: it bends, flies over and lies down."""
    sound = Tape(0.7)
    sound.add(sweep(rub(take.rng, 0.30, 400, 10000, grain=45, depth=0.8), glide(900, 2600, 0.30) * take.pitch, 0.7), 0,
              1.0)
    sound.add(crumbs(take.rng, 0.2, 22, 1200, 5000), 0.05, 0.3)
    sound.add(touch(take.rng, 300, 2500, 0.014, 0.08), 0.31, 0.8)
    return room(sound.mix(), 0.08)


@effect(PLAY, variants=3)
def whoosh(take):
    """Something soft flies by."""
    seconds = 0.42
    rise_and_fall = np.concatenate([glide(380, 1700, seconds * 0.45), glide(1700, 500, seconds * 0.55)]) * take.pitch
    return room(sweep(noise(seconds, take.rng), rise_and_fall, 0.55) * swell(seconds, 0.2, 0.2), 0.12)


# ---- paint, scissors, cloth: the designer's table ----

@effect(PLAY, variants=4)
def brush(take):
    """Bristles full of paint, one stroke."""
    stroke = rub(take.rng, 0.34, 500, 5200, grain=170, depth=0.55, rise=0.35)
    there = glide(1500, 2600, len(stroke) / 48000) * take.pitch
    wet = Tape(0.45)
    wet.add(sweep(stroke, there, 0.6), 0, 1.0)
    for _ in range(5):
        wet.add(bubble(900 + 900 * take.rng.random(), 0.5), 0.05 + 0.25 * take.rng.random(), 0.05)
    return room(wet.mix(), 0.06)


@effect(PLAY, variants=3)
def splat(take):
    """A full brush slaps against a wall, and drops fall after it."""
    wet = Tape(0.7)
    slap = sweep(rub(take.rng, 0.13, 250, 4200, grain=220, depth=0.4, rise=0.06), glide(2300, 520, 0.13) * take.pitch, 0.7)
    wet.add(slap, 0, 1.0)
    wet.add(thud(0.10, 175 * take.pitch, 0.022), 0.004, 0.7)
    wet.add(plop(take.rng, 420 * take.pitch, 0.8), 0.03, 0.5)
    for drop in range(4):
        wet.add(bubble(760 + 700 * take.rng.random(), 0.5), 0.16 + 0.09 * drop + 0.04 * take.rng.random(), 0.10)
    return room(wet.mix(), 0.10)


@effect(PLAY, variants=3)
def sticker(take):
    """Peeled off its sheet, pressed on with a thumb."""
    sound = Tape(0.6)
    peel = sweep(rub(take.rng, 0.14, 800, 10000, grain=260, depth=0.8, rise=0.8), glide(1400, 3300, 0.14), 0.5)
    sound.add(peel, 0, 0.55)
    sound.add(touch(take.rng, 250, 2200, 0.012, 0.07), 0.17, 1.0)
    sound.add(thud(0.1, 190 * take.pitch, 0.022), 0.17, 0.7)
    return room(sound.mix(), 0.08)


@effect(PLAY, variants=2)
def pattern(take):
    """Cloth takes on its print: a brush of air and three small notes."""
    sound = Tape(0.9)
    sound.add(rub(take.rng, 0.35, 700, 5000, rise=0.4), 0, 0.22)
    for step, pitch in enumerate(((D, G, A), (E, C, G))[take.number]):
        sound.add(struck(0.4, 2 * pitch, BAR, 0.002), 0.07 * step + 0.05, 0.4 + 0.1 * step)
    return room(sound.mix(), 0.18, 0.12)


@effect(PLAY)
def camera(take):
    """A wooden toy camera: the shutter opens, shuts, and the spring hums for a moment."""
    sound = Tape(0.7)
    for at, pitch, strength in ((0.0, 1250, 0.7), (0.075, 940, 1.0)):
        sound.add(struck(0.1, pitch, WOOD, 0.0005), at, strength)
        sound.add(touch(take.rng, 1200, 7000, 0.003), at, 0.7 * strength)
    sound.add(struck(0.25, 1700, [(1, 1, .05), (1.31, .6, .04), (2.2, .3, .02)], 0.001), 0.08, 0.10)
    for tooth in range(5):
        sound.add(struck(0.05, 1500 + 60 * tooth, WOOD, 0.0004), 0.20 + 0.034 * tooth, 0.18)
    return room(sound.mix(), 0.08)


# ---- words without words ----

@effect(PLAY, variants=2)
def not_here(take):
    """A friendly "nuh-uh": two soft low notes that shake their heads. Never a buzzer."""
    sound = Tape(0.7)
    for step, pitch in enumerate((311.1, 261.6)):
        t = times(0.2)
        shake = pitch * take.pitch * (1 + 0.025 * np.sin(2 * np.pi * 17 * t))
        sound.add(tone(shake, harmonics=(1, 0.22, 0.18, 0.04)) * swell(0.2, 0.02, 0.16), 0.15 * step, 1.0)
    return room(sound.mix(), 0.12)


@effect(REWARD)
def success(take):
    """Four bells, the last one glad to be there."""
    sound = Tape(2.2)
    for step, pitch in enumerate((C, E, G, 2 * C)):
        sound.add(struck(1.6, 2 * pitch, BELL, 0.0015), 0.085 * step, 0.75 + 0.1 * step)
        sound.add(struck(0.5, pitch, BAR, 0.002), 0.085 * step, 0.5)
    return room(sound.mix(), 0.22, 0.20)


@effect(REWARD)
def celebration(take):
    """For a finished design: a run upwards, a chord, and paper snow."""
    sound = Tape(3.2)
    for step, pitch in enumerate((C, D, E, G, A, 2 * C, 2 * D, 2 * E)):
        sound.add(struck(0.6, pitch, BAR, 0.002), 0.058 * step, 0.5 + 0.03 * step)
        sound.add(struck(0.9, 2 * pitch, BELL, 0.002), 0.058 * step, 0.22)
    for pitch in (C, E, G, 2 * C, 2 * G):
        sound.add(struck(2.2, pitch * 2, BELL, 0.003), 0.50 + 0.012 * take.rng.random(), 0.42)
        sound.add(struck(1.0, pitch, BAR, 0.003), 0.50, 0.45)
    sound.add(crumbs(take.rng, 1.3, 70, 2500, 9000, early=0.9), 0.55, 0.10)
    return room(sound.mix(), 0.24, 0.22)


@effect(PLAY, variants=2)
def surprise(take):
    """Oh! A slide up that ends on a bell."""
    sound = Tape(1.2)
    sound.add(tone(glide(330, 990, 0.20, 1.4) * take.pitch, harmonics=(1, 0.3, 0.1)) * swell(0.20, 0.04, 0.05), 0, 0.8)
    sound.add(struck(0.9, in_tune(1320 * take.pitch), BELL, 0.002), 0.20, 0.8)
    return room(sound.mix(), 0.18, 0.14)


@effect(PASSING)
def curtain(take):
    """A loading screen leaves: felt clouds drift apart."""
    sound = Tape(1.4)
    breath = noise(0.8, take.rng)
    sound.add(sweep(breath, glide(420, 1500, 0.8), 0.6) * swell(0.8, 0.3, 0.5), 0, 0.55)
    for step, pitch in enumerate((G, 2 * C, 2 * E)):
        sound.add(struck(0.7, pitch, BAR, 0.005), 0.16 * step + 0.1, 0.35)
    return room(band(sound.mix(), high=7000), 0.2, 0.18)
