"""A light touch of dusk magic, never scary."""
from studio.notes import hertz
from studio.sound import Tape, band, ending, fade, glide, noise, room, struck, sweep, swell, tone
from studio.sound_effects import PLAY, REWARD, effect
from studio.sound_materials import BAR, BELL, GLASS, bubble, plop, rub, thud, touch
from studio.voice import MOODS, Syllable, Voice, sing

# The magic scale: the house's notes from F, a major scale whose fourth is raised. It always seems to look up.
MAGIC = hertz("F5", "G5", "A5", "B5", "C6", "D6", "E6", "F6")


def glitter(rng, seconds, count, octaves=(1, 2, 4), gain=0.2):
    """Notes of the magic scale, thrown like confetti."""
    sound = Tape(seconds + 1.0)
    for _ in range(count):
        pitch = rng.choice(MAGIC) * rng.choice(octaves)
        sound.add(struck(0.7, pitch, BELL, 0.002), seconds * rng.random() ** 1.2, gain * (0.3 + 0.7 * rng.random()))
    return sound.mix()


@effect(PLAY, variants=3)
def ingredient(take):
    """It falls in, and the brew takes notice."""
    sound = Tape(1.6)
    sound.add(plop(take.rng, 240 * take.pitch, 1.0), 0, 1.0)
    sound.add(glitter(take.rng, 0.3, 6), 0.12, 0.5)
    return room(sound.mix(), 0.16, 0.10)


@effect(REWARD, variants=2)
def poof(take):
    """A soft cloud, with something shining in it."""
    sound = Tape(1.8)
    cloud = band(noise(0.55, take.rng), 120, 1900) * fade(0.55, 0.12, 0.012)
    sound.add(cloud, 0, 0.8)
    sound.add(tone(glide(230, 62, 0.30, 0.5) * take.pitch) * fade(0.30, 0.10, 0.006), 0, 1.1)
    sound.add(glitter(take.rng, 0.5, 12), 0.07, 0.55)
    return room(sound.mix(), 0.20, 0.14)


@effect(REWARD)
def magic_rise(take):
    """The brew makes up its mind: higher, faster, then light."""
    sound = Tape(3.4)
    at = 0.0
    for step in range(20):
        pitch = MAGIC[step % 7] * 2 ** (step // 7) / 2
        sound.add(struck(0.7, pitch, BELL, 0.003), at, 0.16 + 0.022 * step)
        sound.add(struck(0.4, pitch / 2, BAR, 0.003), at, 0.20)
        at += 0.105 * 0.965 ** step
    wind = sweep(noise(at, take.rng), glide(350, 4200, at), 0.4) * swell(at, at * 0.9, 0.05)
    sound.add(wind, 0, 0.16)
    for pitch in (MAGIC[0], MAGIC[2], MAGIC[4], MAGIC[6], MAGIC[7] * 1.5):
        sound.add(struck(1.7, pitch, BELL, 0.004), at + 0.03, 0.30)
    sound.add(thud(0.3, 90, 0.08), at + 0.03, 0.7)
    return room(sound.mix(), 0.26, 0.24)


@effect(PLAY, variants=4)
def sparkle(take):
    """Light on small bells, and the wood that they hang from."""
    sound = Tape(1.4)
    sound.add(glitter(take.rng, 0.32, 7, (1, 2), gain=0.5))
    for step in range(2):
        sound.add(struck(0.5, take.rng.choice(MAGIC), BAR, 0.003), 0.11 * step, 0.30)
    return room(sound.mix(), 0.22, 0.16)


@effect(PLAY)
def change_back(take):
    """The effect of a potion wears off: the scale runs home."""
    sound = Tape(1.8)
    for step in range(8):
        pitch = MAGIC[7 - step]
        sound.add(struck(0.6, pitch, BELL, 0.003), 0.055 * step, 0.55 - 0.03 * step)
    sound.add(band(noise(0.3, take.rng), 150, 1500) * fade(0.3, 0.07, 0.01), 0.46, 0.35)
    sound.add(tone(glide(260, 110, 0.2)) * fade(0.2, 0.06), 0.46, 0.6)
    return room(sound.mix(), 0.2, 0.15)


@effect(PLAY, variants=2)
def shake(take):
    """A bottle is shaken: with each jolt the potion hits the glass and foams a little more."""
    sound = Tape(1.6)
    for number in range(6):
        at = 0.222 * number + 0.012 * take.rng.random()
        force = 0.6 + 0.08 * number
        sound.add(band(noise(0.11, take.rng), 500, 2600 + 300 * number) * swell(0.11, 0.025, 0.07), at, 0.5 * force)
        sound.add(struck(0.25, 1500 * take.pitch, GLASS, 0.002), at + 0.05, 0.10 * force)
        for _ in range(5 + 2 * number):
            sound.add(bubble(500 + 900 * take.rng.random(), 0.7, 0.010), at + 0.04 + 0.16 * take.rng.random(), 0.22 * force)
    return room(sound.mix(), 0.10)


@effect(PLAY, variants=2)
def cork(take):
    """Out of the bottle."""
    sound = Tape(0.6)
    sound.add(rub(take.rng, 0.08, 900, 4000, grain=260, rise=0.8), 0, 0.35)
    sound.add(tone(glide(420, 900, 0.05) * take.pitch, harmonics=(1, 0.3)) * fade(0.05, 0.016, 0.001), 0.085, 1.0)
    sound.add(touch(take.rng, 800, 6000, 0.003), 0.085, 0.6)
    sound.add(struck(0.4, 1350 * take.pitch, GLASS, 0.002), 0.09, 0.10)
    return room(sound.mix(), 0.14)


@effect(PLAY)
def candle_light(take):
    """A match: scratch, flare, and a small warm note."""
    sound = Tape(1.3)
    sound.add(rub(take.rng, 0.14, 2000, 9000, grain=320, depth=0.9, rise=0.7), 0, 0.5)
    flare = sweep(noise(0.5, take.rng), glide(2600, 700, 0.5, 0.5), 0.6) * fade(0.5, 0.13, 0.02)
    sound.add(flare, 0.13, 0.9)
    sound.add(struck(0.9, MAGIC[4] * 2, BELL, 0.02), 0.22, 0.12)
    return room(sound.mix(), 0.12)


@effect(PLAY, variants=2)
def candle_out(take):
    """Fff."""
    breath = sweep(noise(0.28, take.rng), glide(1500, 700, 0.28) * take.pitch, 0.6) * swell(0.28, 0.05, 0.17)
    return room(breath, 0.08)


@effect(PLAY)
def book_open(take):
    """A heavy old book with light between its pages."""
    sound = Tape(1.8)
    sound.add(thud(0.2, 120, 0.04), 0, 0.6)
    sound.add(sweep(rub(take.rng, 0.35, 300, 8000, grain=45, depth=0.8), glide(900, 3000, 0.35), 0.7), 0.03, 0.9)
    sound.add(glitter(take.rng, 0.5, 9), 0.25, 0.35)
    return room(sound.mix(), 0.18, 0.13)


@effect(PLAY)
def book_close(take):
    sound = Tape(0.9)
    sound.add(sweep(rub(take.rng, 0.2, 300, 8000, grain=45, depth=0.8), glide(2600, 800, 0.2), 0.7), 0, 0.5)
    sound.add(thud(0.3, 95, 0.05), 0.18, 1.0)
    sound.add(touch(take.rng, 200, 2000, 0.018, 0.1), 0.18, 0.9)
    return room(sound.mix(), 0.14)


@effect(PLAY, variants=3)
def cushion_sigh(take):
    """Somebody sits down on magic: the filling sinks, a sleepy voice in it breathes out, and a few sparks escape."""
    throat = Voice(pitch=220 * take.pitch, mouth=0.92, softness=1.45, breath=0.55, vibrato=0.15)
    fall = ((0, 1.5, -2, -6), (1, 2, -1, -4), (0, -1, -3, -8))[take.number]
    sound = Tape(2.0)
    sound.add(rub(take.rng, 0.35, 180, 1400, rise=0.12), 0, 0.25)
    sigh = sing(throat, [Syllable(("hao", "hoa", "hau")[take.number], 3, 0.85, fall)], MOODS["sleepy"], take.rng)
    sound.add(sigh * ending(len(sigh), 0.85), 0.09, 0.9)
    sound.add(glitter(take.rng, 0.4, 6, octaves=(1, 2)), 0.40, 0.5)
    return room(sound.mix(), 0.16, 0.12)
