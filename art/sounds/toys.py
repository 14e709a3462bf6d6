"""The play room: balloons, squeakers, the dance floor and the small robot."""
import numpy as np

from studio.notes import hertz, in_tune
from studio.sound import RATE, Tape, band, fade, glide, noise, room, struck, sweep, swell, times, tone
from studio.sound_effects import PLAY, REWARD, TOUCH, effect
from studio.sound_materials import BAR, BELL, METAL, WOOD, crumbs, thud, touch


@effect(REWARD, variants=2)
def balloon_pop(take):
    """Round, not sharp: nobody shall be frightened."""
    sound = Tape(0.5)
    sound.add(tone(glide(330, 980, 0.10, 0.6) * take.pitch, harmonics=(1, 0.25)) * fade(0.10, 0.026), 0, 1.0)
    sound.add(touch(take.rng, 500, 5500, 0.007, 0.045), 0, 0.5)
    sound.add(thud(0.14, 130, 0.03), 0, 0.5)
    return room(sound.mix(), 0.14)


@effect(TOUCH, variants=4)
def balloon_squeak(take):
    """A finger on rubber: it sticks, slips, and sings."""
    seconds = 0.16 + 0.05 * take.rng.random()
    start = 620 * take.pitch
    path = glide(start, start * take.rng.choice((1.35, 1.5, 0.75)), seconds)
    path = path * (1 + 0.02 * band(take.rng.normal(size=len(path)), high=120) * 6)
    squeak = tone(path, harmonics=(1, 0.6, 0.45, 0.25, 0.15, 0.08)) * swell(seconds, 0.02, 0.05)
    return room(band(squeak, 500, 4500), 0.10)


@effect(TOUCH, variants=3)
def balloon_bump(take):
    """A balloon bounces off a hand."""
    sound = Tape(0.4)
    sound.add(tone(glide(250, 175, 0.2, 0.4) * take.pitch, harmonics=(1, 0.35, 0.12)) * fade(0.2, 0.05, 0.004), 0, 1.0)
    sound.add(touch(take.rng, 300, 1500, 0.008, 0.04), 0, 0.3)
    return room(sound.mix(), 0.14)


@effect(PLAY, variants=3)
def squeaker(take):
    """In, and out again."""
    sound = Tape(0.6)
    for at, start, end, seconds in ((0.0, 820, 1250, 0.11), (0.15, 1120, 760, 0.13)):
        reed = tone(glide(start, end, seconds) * take.pitch, harmonics=(1, 0.7, 0.5, 0.3, 0.2, 0.1))
        sound.add(band(reed, 600, 5000) * swell(seconds, 0.015, 0.04), at, 0.9)
        sound.add(band(noise(seconds, take.rng), 1500, 6000) * swell(seconds, 0.01, 0.05), at, 0.06)
    return room(sound.mix(), 0.10)


@effect(TOUCH, variants=4)
def block(take):
    """Block on block."""
    sound = Tape(0.4)
    sound.add(struck(0.25, 410 * take.pitch, WOOD, 0.0007), 0, 1.0)
    sound.add(struck(0.2, 610 * take.pitch, WOOD, 0.0007), 0.004, 0.5)
    sound.add(touch(take.rng, 800, 5000, 0.002), 0, 0.3)
    return room(sound.mix(), 0.12)


@effect(TOUCH, variants=8)
def floor_note(take):
    """The eight tiles of the dance floor, a scale in which every two notes agree."""
    pitch = hertz("C4", "D4", "E4", "G4", "A4", "C5", "D5", "E5")[take.number]
    sound = Tape(1.0)
    sound.add(struck(0.8, pitch, BAR, 0.003), 0, 1.0)
    sound.add(struck(0.8, pitch * 2, BELL, 0.004), 0, 0.18)
    sound.add(thud(0.1, 110, 0.02), 0, 0.3)
    return room(sound.mix(), 0.16, 0.10)


@effect(PLAY)
def mirror_ball(take):
    """It gathers way: notes of glass that run up and wander off."""
    sound = Tape(3.4)
    scale = hertz("C5", "D5", "E5", "G5", "A5", "C6", "D6", "E6", "G6", "E6", "C6", "E6", "G6")
    for number, pitch in enumerate(scale):
        begin = 0.16 * number + 0.012 * number**1.3
        sound.add(struck(0.9, pitch, BELL, 0.002), begin, 0.8 - 0.045 * number)
        sound.add(struck(0.5, pitch * 2, BELL, 0.002), begin + 0.05, 0.12)
    return room(sound.mix(), 0.24, 0.16)


@effect(PLAY)
def spinning_top(take):
    """A tin top hums: a chord that swells, sinks with its speed, and rattles out."""
    seconds = 3.4
    sound = Tape(seconds + 0.3)
    t = np.linspace(0, 1, int(seconds * RATE), endpoint=False)
    way = np.cumsum(1 - 0.35 * t**2) / RATE
    hum = sum(np.sin(2 * np.pi * pitch * way + k) * (1 + 0.25 * np.sin(2 * np.pi * 7 * way + k)) / (1 + 0.6 * k)
              for k, pitch in enumerate((261.6, 329.6, 392.0, 523.3)))
    sound.add(hum * np.minimum(t / 0.08, 1) * np.maximum(1 - t, 0)**0.8, 0, 0.22)
    for number in range(7):
        sound.add(struck(0.06, 900, METAL, 0.0008), seconds - 0.75 + 0.13 * number - 0.006 * number**2, 0.10)
    return room(sound.mix(), 0.14)


@effect(PLAY)
def cogs(take):
    """Wooden teeth that take hold of one another, quicker and slower again."""
    sound, at = Tape(3.2), 0.0
    while at < 2.8:
        sound.add(struck(0.07, (520, 660)[int(at * 20) % 2] * take.rng.uniform(0.97, 1.03), WOOD, 0.0008), at, 0.6)
        at += 0.075 + 0.13 * abs(at - 1.4)**2 / 1.96
    return room(sound.mix(), 0.12)


@effect(TOUCH, variants=2)
def boombox_key(take):
    """A big key goes down and stays."""
    sound = Tape(0.4)
    sound.add(struck(0.1, 480 * take.pitch, WOOD, 0.0008), 0, 0.8)
    sound.add(struck(0.12, 1400, METAL, 0.0006), 0.045, 0.25)
    sound.add(struck(0.12, 700 * take.pitch, WOOD, 0.0006), 0.045, 0.9)
    return room(sound.mix(), 0.10)


@effect(PLAY, variants=4)
def robot(take):
    """The toy robot has a thought: three or four tin notes."""
    sound = Tape(0.9)
    scale = hertz("C5", "D5", "E5", "G5", "A5", "C6")
    at = 0.0
    for _ in range(3 + take.number % 2):
        seconds = take.rng.choice((0.06, 0.09, 0.13))
        note = tone(take.rng.choice(scale), seconds, harmonics=(1, 0, 0.33, 0, 0.14))
        sound.add(note * swell(seconds, 0.006, 0.03), at, 0.7)
        sound.add(struck(0.08, 1900, METAL, 0.0008), at, 0.05)
        at += seconds + 0.025
    return room(sound.mix(), 0.12)


@effect(REWARD)
def applause(take):
    """Sixteen felt mittens."""
    sound = Tape(2.6)
    for _ in range(16):
        pace = 0.17 + 0.06 * take.rng.random()
        at = 0.15 * take.rng.random()
        palm = 240 + 160 * take.rng.random()
        while at < 1.9:
            strength = min(1, at / 0.3 + 0.3, (2.0 - at) / 0.8) * (0.4 + 0.6 * take.rng.random())
            sound.add(touch(take.rng, palm, palm * 6, 0.007, 0.04), at, 0.5 * strength)
            at += pace * (1 + 0.08 * take.rng.normal())
    return room(sound.mix(), 0.20, 0.16)


@effect(PLAY, variants=2)
def horn(take):
    """A paper party horn rolls out and back."""
    seconds = 0.5
    t = times(seconds)
    path = (392 + 26 * np.sin(np.pi * t / seconds)) * take.pitch * (1 + 0.006 * np.sin(2 * np.pi * 27 * t))
    reed = tone(path, harmonics=(1, 0.8, 0.7, 0.5, 0.4, 0.3, 0.2, 0.12)) * swell(seconds, 0.03, 0.08)
    sound = Tape(0.9)
    sound.add(band(reed, 450, 3800), 0, 0.8)
    sound.add(crumbs(take.rng, 0.4, 26, 1500, 7000, early=1.0), 0, 0.2)
    sound.add(touch(take.rng, 500, 4000, 0.006), 0.52, 0.4)
    return room(sound.mix(), 0.12)


@effect(TOUCH, variants=3)
def dome(take):
    """A fat knob goes down, and something inside agrees."""
    sound = Tape(0.6)
    sound.add(struck(0.12, 520 * take.pitch, WOOD, 0.0010), 0, 0.7)
    sound.add(thud(0.12, 150, 0.03), 0, 0.4)
    sound.add(struck(0.5, in_tune(784 * take.pitch), BAR, 0.0030), 0.035, 0.6)
    return room(sound.mix(), 0.12)


@effect(PLAY, variants=2)
def smoke(take):
    """The smoke machine breathes out, long and soft."""
    seconds = 1.8
    breath = sweep(noise(seconds, take.rng), glide(2600, 700, seconds) * take.pitch, 0.7) * swell(seconds, 0.08, 0.80)
    return room(breath + 0.25 * np.pad(thud(0.2, 90, 0.05), (0, len(breath) - len(thud(0.2, 90, 0.05)))), 0.16)


@effect(TOUCH, variants=2)
def static(take):
    """Between two channels: warm sand, not a hiss."""
    seconds = 0.42
    sand = band(noise(seconds, take.rng), 500, 4200) * swell(seconds, 0.05, 0.25)
    sound = Tape(0.6)
    sound.add(struck(0.10, 900 * take.pitch, WOOD, 0.0008), 0, 0.5)
    sound.add(sand, 0.01, 0.6)
    return room(sound.mix(), 0.08)


@effect(TOUCH, variants=3)
def cracker(take):
    """Something small is in there, and would like to come out."""
    sound, at = Tape(0.6), 0.0
    for knock in range(5):
        sound.add(touch(take.rng, 1400, 6000, 0.006), at, 0.5)
        sound.add(struck(0.08, (900 + 300 * take.rng.random()) * take.pitch, WOOD, 0.0008), at, 0.55 * 0.85**knock)
        at += 0.055 + 0.03 * take.rng.random()
    return room(sound.mix(), 0.10)
