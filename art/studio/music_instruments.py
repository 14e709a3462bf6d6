"""The toy orchestra. Each instrument is a function of (pitch in Hz, seconds held, strength 0..1, take 0..2).

Strength changes the colour as well as the loudness, as on real instruments; `take` is one of three slightly different
strokes, so that a repeated note never sounds copied. Levels are set by the score.
"""
import functools

import numpy as np

from .sound import RATE, band, dice, ending, fade, glide, noise, samples, struck, swell, times, tone
from .sound_materials import WOOD, rub, touch


def instrument(play):
    """Equal notes are made once."""
    @functools.lru_cache(1000)
    @functools.wraps(play)
    def remembered(*note):
        return play(*note).astype(np.float32)
    return remembered


def _hall_of(frequency, *resonances):
    """What a wooden body adds: (centre, width in octaves, gain) for each of its resonances."""
    return 1 + sum(gain * np.exp(-(np.log2(frequency / centre) / width) ** 2) for centre, width, gain in resonances)


# ---- plucked strings ----

def _string(pitch, seconds, strength, take, place, colour, ring, body, damped=0.05, stiffness=0.00006, highest=7000):
    """A string plucked at `place` of its length; high partials fade first, and every partial fades in two stages."""
    rng = dice("string", take, round(pitch))
    t = times(seconds + damped * 5)
    sound = np.zeros(len(t))
    for number in range(1, 36):
        partial = number * pitch * np.sqrt(1 + stiffness * number ** 2)
        if partial > highest:
            break
        gain = np.sin(np.pi * number * place) / number ** (colour + 0.5 * (1 - strength)) * _hall_of(partial, *body)
        fades = ring * (220 / pitch) ** 0.45 / (1 + 0.045 * number ** 1.6 + (partial / 4200) ** 2)
        envelope = 0.72 * np.exp(-t / (0.45 * fades)) + 0.28 * np.exp(-t / (1.5 * fades))
        sound += gain * envelope * np.sin(2 * np.pi * partial * t + 0.3 * rng.normal())
    finger = touch(rng, 200, 2600, 0.005, 0.03) * 0.05 * strength
    sound[:len(finger)] += finger
    held = samples(seconds)
    release = np.ones(len(t))
    release[held:] = np.exp(-np.arange(len(t) - held) / (damped * RATE))
    return sound * release * np.minimum(1, t / 0.0018) * ending(len(t), 0.08)


GUITAR_BODY = ((105, 0.35, 0.9), (215, 0.30, 0.9), (430, 0.5, 0.5), (2400, 0.8, 0.3))


@instrument
def guitar(pitch, seconds, strength, take):
    return _string(pitch, max(seconds, 0.5), strength, take, 0.21 + 0.02 * take, 0.95, 1.2, GUITAR_BODY)


@instrument
def ukulele(pitch, seconds, strength, take):
    return _string(pitch, seconds, strength, take, 0.26 + 0.02 * take, 0.75, 0.55,
                   ((300, 0.4, 0.9), (620, 0.4, 0.6), (2900, 0.7, 0.4)), damped=0.04)


@instrument
def harp(pitch, seconds, strength, take):
    return _string(pitch, seconds + 1.4, strength, take, 0.36, 0.95, 2.0, ((180, 0.6, 0.5), (800, 0.8, 0.3)),
                   damped=0.2)


@instrument
def upright_bass(pitch, seconds, strength, take):
    """Rich between 150 and 700 Hz, so that it is heard on a phone too."""
    return _string(pitch, seconds, strength, take, 0.23, 0.62, 0.42, ((98, 0.4, 0.6), (190, 0.5, 0.8), (420, 0.7, 0.7)),
                   damped=0.05, highest=2600)


@instrument
def pizzicato(pitch, seconds, strength, take):
    """A few violins pluck together, nearly."""
    players = [_string(pitch * 2 ** (cents / 1200), 0.35, strength, (take + player) % 3, 0.14, 0.85, 0.16,
                       ((290, 0.4, 0.8), (480, 0.4, 0.6), (1100, 0.7, 0.5)), damped=0.03)
               for player, cents in enumerate((-5, 1, 6))]
    sound = np.zeros(max(map(len, players)) + samples(0.02))
    for player, late in zip(players, (0, 0.005, 0.011)):
        sound[samples(late):samples(late) + len(player)] += player
    return sound


# ---- struck bars and tines ----

def _bars(pitch, strength, take, partials, ring, softness):
    """Bright when struck hard; low notes ring longer."""
    longer = (523 / pitch) ** 0.35
    coloured = [(ratio * (1 + 0.0007 * (take - 1) * (ratio > 1)),
                 gain * strength ** (0.35 * (ratio > 1.5) * ratio ** 0.5),
                 decay * longer) for ratio, gain, decay in partials]
    return struck(ring * longer, pitch, coloured, softness * (1.5 - 0.6 * strength))


@instrument
def music_box(pitch, seconds, strength, take):
    return _bars(pitch, strength, take, ((1, 1, .50), (1.0015, .3, .42), (2.003, .20, .25), (3.0, .13, .12),
                                         (5.2, .08, .035),
                                         (8.4, .03, .012)), 1.8, 0.0020)


@instrument
def glockenspiel(pitch, seconds, strength, take):
    return _bars(pitch, strength, take, ((1, 1, .70), (2.76, .20, .22), (5.40, .10, .06), (8.93, .03, .02)), 2.2,
                 0.0014)


@instrument
def celesta(pitch, seconds, strength, take):
    return _bars(pitch, strength, take, ((1, 1, .60), (2.0, .12, .35), (4.0, .18, .11), (6.3, .07, .04)), 2.0, 0.0035)


@instrument
def marimba(pitch, seconds, strength, take):
    return _bars(pitch, strength, take, ((1, 1, .26), (3.93, .17, .055), (9.2, .04, .014)), 1.1, 0.0035)


@instrument
def kalimba(pitch, seconds, strength, take):
    sound = _bars(pitch, strength, take, ((1, 1, .42), (2.0, .12, .16), (5.9, .16, .030), (6.7, .08, .022)), 1.5,
                  0.0022)
    nail = struck(0.05, 900 + 60 * take, WOOD, 0.0008)
    sound[:len(nail)] += 0.06 * nail
    return sound


@instrument
def vibraphone(pitch, seconds, strength, take):
    sound = _bars(pitch, strength, take, ((1, 1, 1.1), (4.0, .14, .25), (9.8, .03, .04)), seconds + 1.0, 0.005)
    return sound * (1 - 0.22 * (0.5 - 0.5 * np.cos(2 * np.pi * 4.8 * times(len(sound) / RATE)[:len(sound)])))


@instrument
def toy_piano(pitch, seconds, strength, take):
    sound = _bars(pitch, strength, take, ((1, 1, .34), (2.02, .28, .22), (3.1, .10, .12), (4.35, .16, .07),
                                          (6.6, .07, .03)), 1.2, 0.0014)
    hammer = struck(0.06, 420, WOOD, 0.001)
    sound[:len(hammer)] += 0.10 * hammer
    return sound


@instrument
def electric_piano(pitch, seconds, strength, take):
    """A tine before a pickup: round when soft, barking a little when not."""
    t = times(seconds + 0.35)
    turn = 2 * np.pi * pitch * t
    bark = (0.25 + 0.9 * strength ** 2) * np.exp(-t / 0.35)
    body = np.sin(turn + bark * np.sin(turn + 0.3)) * (0.6 * np.exp(-t / 0.5) + 0.4 * np.exp(-t / 1.8))
    tine = 0.10 * strength * np.sin(turn * 7.03) * np.exp(-t / 0.07)
    release = np.minimum(1, np.exp(-(t - seconds) / 0.09))
    return (body + tine) * release * np.minimum(1, t / 0.003) * ending(len(t), 0.1)


# ---- wind and reeds ----

def _blown(pitch, seconds, strength, take, harmonics, attack=0.045, release=0.09, vibrato=0.20, breath=0.02,
           chiff=0.05):
    """Overtones come in after the ground tone and fade before it; vibrato waits until the note is settled."""
    seconds = max(seconds, 0.09)
    length = seconds + release
    t = times(length)
    rng = dice("wind", take, round(pitch))
    settled = np.clip((t - 0.22) / 0.25, 0, 1)
    wave = np.sin(2 * np.pi * (5.1 + 0.2 * take) * t + take)
    bent = pitch * 2 ** ((vibrato * settled * wave - 0.35 * np.exp(-t / 0.02)) / 12)
    turn = 2 * np.pi * np.cumsum(bent) / RATE
    sound = np.zeros(len(t))
    for number, gain in enumerate(harmonics, 1):
        if gain and number * pitch < 9000:
            rise = np.clip(t / (attack * (1 + 0.10 * number)), 0, 1)
            fall = np.clip((length - t) / (release / (1 + 0.05 * number)), 0, 1)
            shape = np.sin(np.minimum(rise, fall) * np.pi / 2) ** 2
            sound += gain * strength ** (0.22 * (number - 1)) * shape * np.sin(number * turn)
    sound *= 1 + 0.06 * settled * wave
    shape = swell(length, attack, release)[:len(t)]
    air = band(noise(length, rng), pitch * 0.9, min(pitch * 5, 9000))
    sound += breath * air * shape + chiff * air * np.exp(-t / 0.022) * np.minimum(1, t / 0.004)
    return sound


@instrument
def flute(pitch, seconds, strength, take):
    return _blown(pitch, seconds, strength, take, (1, .32, .12, .04, .015), breath=0.020, chiff=0.09)


@instrument
def ocarina(pitch, seconds, strength, take):
    return _blown(pitch, seconds, strength, take, (1, .06, .05, .01), breath=0.028, chiff=0.10, vibrato=0.25)


@instrument
def whistle(pitch, seconds, strength, take):
    return _blown(pitch, seconds, strength, take, (1, .035, .012), attack=0.05, breath=0.05, chiff=0.03, vibrato=0.32)


@instrument
def clarinet(pitch, seconds, strength, take):
    return _blown(pitch, seconds, strength, take, (1, .04, .50, .06, .26, .07, .12, .05, .05), breath=0.006,
                  chiff=0.015, vibrato=0.08)


@instrument
def tin_trumpet(pitch, seconds, strength, take):
    return _blown(pitch, seconds, strength, take, (1, .95, .80, .62, .42, .28, .17, .10, .06), attack=0.022,
                  release=0.07, vibrato=0.12,
                  breath=0.003, chiff=0.02)


@instrument
def bassoon(pitch, seconds, strength, take):
    """Its colour is a formant near 470 Hz, whatever it plays."""
    harmonics = tuple(float(_hall_of(pitch * number, (470, 0.6, 3.0),
                                     (1150, 0.5, 0.8)) / number ** 1.1 / 3) for number in range(1, 18))
    return _blown(pitch, seconds, strength, take, harmonics, attack=0.03, release=0.06, vibrato=0.10, breath=0.004,
                  chiff=0.02)


@instrument
def accordion(pitch, seconds, strength, take):
    """Two reeds that don't quite agree."""
    harmonics = tuple(1 / number ** 1.05 * (1.25 if number % 2 else 0.85) for number in range(1, 15))
    one = _blown(pitch, seconds, strength, take, harmonics, attack=0.05, release=0.08, vibrato=0.0, breath=0.002,
                 chiff=0)
    other = _blown(pitch + 2.6, seconds, strength, take, harmonics, attack=0.06, release=0.08, vibrato=0.0, breath=0,
                   chiff=0)
    return band(one + 0.7 * other, high=4200)


@instrument
def choir(pitch, seconds, strength, take):
    """Four small owls sing "oo"."""
    t = times(seconds + 0.35)
    sound = np.zeros(len(t))
    rng = dice("choir", take, round(pitch))
    for singer in range(4):
        wave = np.sin(2 * np.pi * (4.6 + 0.35 * singer) * t + 6 * rng.random())
        turn = 2 * np.pi * np.cumsum(pitch * 2 ** ((0.05 * (singer - 1.5) + 0.16 * wave) / 12)) / RATE + 6 * rng.random()
        for number in range(1, 9):
            colour = _hall_of(pitch * number, (360, 0.6, 3.0), (820, 0.4, 1.0), (2700, 0.3, 0.25)) / number ** 1.6
            sound += colour * np.sin(number * turn)
    return sound * swell(seconds + 0.35, 0.16, 0.34)[:len(t)]


@instrument
def strings(pitch, seconds, strength, take):
    """A handful of players, warm and far back."""
    length = seconds + 0.4
    t = times(length)
    sound = np.zeros(len(t))
    rng = dice("strings", take, round(pitch))
    for player in range(5):
        drift = 0.10 * np.sin(2 * np.pi * (4.9 + 0.3 * player) * t + 6 * rng.random()) + 0.05 * (player - 2)
        turn = 2 * np.pi * np.cumsum(pitch * 2 ** (drift / 12)) / RATE + 6 * rng.random()
        for number in range(1, 13):
            if number * pitch < 4500:
                colour = _hall_of(pitch * number, (290, 0.5, 0.7), (520, 0.5, 0.7), (1500, 0.8, 0.4))
                sound += colour / number ** 1.35 * np.sin(number * turn)
    return sound * swell(length, min(0.22, seconds / 2), 0.38)[:len(t)]


# ---- toys with a plug ----

@instrument
def toy_lead(pitch, seconds, strength, take):
    """Half a square wave, rounded at the corners."""
    return _blown(pitch, seconds, strength, take, (1, .10, .30, .04, .15, .02, .07), attack=0.008, release=0.05,
                  vibrato=0.18, breath=0, chiff=0)


@instrument
def round_bass(pitch, seconds, strength, take):
    t = times(seconds + 0.06)
    turn = 2 * np.pi * pitch * t
    sound = sum(np.sin(number * turn) / number ** 1.1 * np.exp(-t * number * 1.6) for number in range(1, 9))
    return np.tanh(1.3 * sound) * np.minimum(1, t / 0.004) * np.clip((seconds + 0.06 - t) / 0.06, 0,
                                                                     1) * np.exp(-t / 0.9)


# ---- percussion: the pitch doesn't matter ----

@instrument
def shaker(pitch, seconds, strength, take):
    rng = dice("shaker", take)
    length = 0.075
    return band(noise(length, rng), 4500, 11500) * swell(length, 0.028, 0.045) * (0.8 + 0.2 * rng.random())


@instrument
def brush(pitch, seconds, strength, take):
    """Wire on a drum's skin."""
    rng = dice("brush", take)
    swish = rub(rng, 0.16, 1500, 8500, grain=200, depth=0.4, rise=0.12)
    skin = tone(glide(230, 185, 0.10)) * fade(0.10, 0.03)
    swish[:len(skin)] += 0.35 * strength * skin
    return swish


@instrument
def soft_kick(pitch, seconds, strength, take):
    """A mitten on a hat box."""
    sound = tone(glide(135, 54, 0.26, 0.35)) * fade(0.26, 0.085, 0.003)
    knock = touch(dice("kick", take), 150, 1400, 0.007, 0.04)
    sound[:len(knock)] += 0.22 * knock
    return sound


@instrument
def clap(pitch, seconds, strength, take):
    rng = dice("clap", take)
    sound = np.zeros(samples(0.22))
    for late, gain in ((0, 0.6), (0.011, 0.7), (0.024, 1.0)):
        puff = touch(rng, 750, 5200, 0.006 if gain < 1 else 0.030, 0.18) * gain
        sound[samples(late):samples(late) + len(puff)] += puff
    return sound


@instrument
def snap(pitch, seconds, strength, take):
    rng = dice("snap", take)
    return struck(0.09, 1650 + 60 * take, ((1, 1, .010), (1.5, .6, .007), (2.4, .4, .004)),
                  0.0005) + touch(rng, 1200, 7000, 0.006, 0.09)


@instrument
def hat(pitch, seconds, strength, take):
    rng = dice("hat", take)
    return band(noise(0.08, rng), 6500, 13500) * fade(0.08, 0.014 + 0.012 * strength, 0.0008)


@instrument
def open_hat(pitch, seconds, strength, take):
    return band(noise(0.24, dice("open hat", take)), 6000, 13000) * fade(0.24, 0.075, 0.001)


@instrument
def wood_high(pitch, seconds, strength, take):
    return struck(0.14, 1046.5, WOOD, 0.0006 + 0.0001 * take)


@instrument
def wood_low(pitch, seconds, strength, take):
    return struck(0.16, 783.99, WOOD, 0.0007 + 0.0001 * take)


@instrument
def triangle(pitch, seconds, strength, take):
    return struck(1.3, 3135.96, ((1, .6, .40), (1.62, 1, .34), (2.37, .6, .22), (3.11, .4, .14)), 0.0008)


@instrument
def tambourine(pitch, seconds, strength, take):
    rng = dice("tambourine", take)
    sound = np.zeros(samples(0.2))
    for _ in range(12):
        jingle = struck(0.12, 5200 + 3600 * rng.random(), ((1, 1, .022), (1.5, .5, .016)), 0.0004)
        start = samples(0.05 * rng.random() ** 2)
        sound[start:start + len(jingle)] += jingle[:len(sound) - start] * rng.random()
    return sound


@instrument
def tin(pitch, seconds, strength, take):
    """A small hammer on a tin can."""
    return struck(0.3, 880, ((1, 1, .045), (1.41, .7, .04), (2.27, .6, .03), (3.6, .35, .018)), 0.0007)


@instrument
def drum(pitch, seconds, strength, take):
    """A hand drum that keeps its pitch."""
    low = 123.47 if pitch < 250 else 174.61
    sound = tone(glide(low * 1.25, low, 0.25, 0.3), harmonics=(1, 0.3, 0.12)) * fade(0.25, 0.07, 0.002)
    slap = touch(dice("drum", take), 500, 3500, 0.004)
    sound[:len(slap)] += 0.25 * strength * slap
    return sound
