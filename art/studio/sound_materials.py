"""What the toy world is made of, for the ear: wood, clay, glass, metal, cloth, paper, water and air."""
import numpy as np

from .sound import RATE, Tape, band, fade, glide, noise, samples, struck, swell, times, tone

# Partials: times the pitch, loudness, seconds until faded to a third.
WOOD = [(1, 1, .055), (2.42, .62, .034), (3.9, .40, .022), (5.6, .22, .014), (7.9, .12, .008)]
CLAY = [(1, 1, .075), (1.51, .5, .060), (2.32, .45, .045), (3.18, .28, .030), (4.35, .18, .020), (5.9, .08, .012)]
GLASS = [(1, 1, .12), (1.006, .35, .11), (2.32, .50, .085), (4.25, .26, .055), (6.63, .10, .03)]
METAL = [(1, .8, .17), (1.013, .4, .15), (1.72, .7, .13), (2.41, .55, .11), (2.46, .3, .10), (3.37, .4, .08),
         (4.48, .25, .055), (5.9, .14, .04)]
BELL = [(1, 1, .75), (2.0, .30, .40), (3.01, .20, .22), (4.1, .07, .12), (5.43, .05, .07)]
BAR = [(1, 1, .24), (3.93, .20, .07), (9.2, .05, .02)]            # a tuned wooden bar, like a marimba's


def thud(seconds=0.12, pitch=150, decay=0.03):
    """Weight landing on a table. Its overtones tell the ear of a depth that a phone can't play."""
    return tone(glide(pitch * 1.5, pitch, seconds, 0.4), harmonics=(1, 0.45, 0.25, 0.10)) * fade(seconds, decay, 0.003)


def touch(rng, low=300, high=3200, decay=0.004, seconds=0.025):
    """The first instant of any contact: a tiny puff of noise."""
    return band(noise(seconds, rng), low, high) * fade(seconds, decay, 0.0006)


def set_down(rng, pitch, partials, softness=0.0012, weight=0.5, table=165, bounces=2, seconds=0.9):
    """A thing put on a wooden table: it lands, and rattles a little before it stands."""
    take = Tape(seconds)
    at, strength, gap = 0.0, 1.0, 0.085 + 0.03 * rng.random()
    for _ in range(bounces + 1):
        off_centre = [(ratio, gain * (0.75 + 0.5 * rng.random()), decay) for ratio, gain, decay in partials]
        take.add(struck(seconds * 0.7, pitch * (1 + 0.01 * rng.normal()), off_centre, softness), at, strength)
        take.add(thud(0.16, table, 0.032), at, weight * strength)
        take.add(touch(rng), at, 0.3 * strength)
        at, gap, strength = at + gap, gap * 0.62, strength * (0.24 + 0.12 * rng.random())
    return take.mix()


def rub(rng, seconds, low, high, grain=90, depth=0.6, rise=0.3):
    """Cloth, bristles or paper sliding: noise whose loudness trembles as fibres catch and let go."""
    t = times(seconds)
    catches = band(rng.normal(size=len(t) + RATE // 10), high=grain)[RATE // 10:]
    tremble = np.clip(1 + depth * catches / catches.std(), 0, None)
    return band(noise(seconds, rng), low, high) * tremble * swell(seconds, seconds * rise, seconds * (1 - rise) * 0.95)


def crumbs(rng, seconds, count, low, high, decay=0.0012, early=1.5):
    """Many tiny breaks: biting, crumpling, sprinkling. `early` above 1 puts most of them at the start."""
    take = Tape(seconds + 0.03)
    for _ in range(count):
        place = rng.random() ** early
        grain = rng.normal(size=samples(decay * 6)) * np.exp(-times(decay * 6) / decay)
        take.add(grain, place * seconds, (1 - 0.8 * place) * rng.random() ** 1.5)
    return band(take.mix(), low, high)


def bubble(pitch, rise=0.5, decay=None, softness=0.0015):
    """Air in water: a small sine whose pitch climbs as the bubble reaches the surface."""
    decay = decay or 9.0 / pitch
    seconds = decay * 5
    climb = pitch * (1 + rise * np.minimum(times(seconds) / (decay * 3), 1.3))
    return tone(climb) * fade(seconds, decay, softness)


def plop(rng, pitch, size=1.0):
    """Something falls into water: the skin breaks, one deep bubble answers, drops fall back."""
    take = Tape(0.7 * size + 0.2)
    take.add(touch(rng, 500, 5000, 0.010 * size, 0.06 * size), 0, 0.35)
    take.add(bubble(pitch, 1.0, 0.035 * size), 0.018, 1.0)
    for _ in range(int(5 * size)):
        take.add(bubble(pitch * (1.6 + 2.2 * rng.random()), 0.7), 0.07 + 0.28 * size * rng.random(),
                 0.10 + 0.16 * rng.random())
    return take.mix()


def stream(rng, seconds, low, high, density=250, tape=None):
    """A stream is hundreds of bubbles; `low` and `high` are the pitches at the start and at the end."""
    take = tape or Tape(seconds + 0.25)
    for _ in range(int(density * seconds)):
        place = rng.random()
        pitch = low * (high / low) ** (place ** 1.3) * np.exp(0.36 * rng.normal())
        edge = 1 if take.wraps else min(1, place / 0.08, (1 - place) / 0.18)
        take.add(bubble(pitch, 0.45, (0.5 + rng.random()) * 6 / pitch), place * seconds, edge * (0.3 + rng.random()))
    return take
