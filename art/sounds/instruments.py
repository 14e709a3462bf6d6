"""What children play on themselves. Keys and bars go from low to high, so that songs can be found on them."""
from studio.notes import hertz
from studio.sound import Tape, band, fade, noise, room, struck
from studio.sound_effects import PLAY, effect
from studio.sound_materials import BAR, crumbs, thud, touch

SCALE = hertz("C4", "D4", "E4", "F4", "G4", "A4", "B4")
STRING = [(1, 1, .55), (2.002, .55, .38), (3.006, .30, .26), (4.014, .16, .17), (5.03, .08, .11), (6.05, .04, .07)]
TUNED_GLASS = [(1, 1, .36), (1.003, .35, .33), (1.998, .22, .28), (2.997, .40, .20), (5.99, .14, .09)]
NYLON = [(1, 1, .50), (2.001, .60, .30), (3.003, .38, .20), (4.006, .18, .12), (5.01, .10, .08)]


@effect(PLAY, variants=7)
def piano(take):
    """A felt hammer on two strings that are not quite of one mind."""
    pitch = SCALE[take.number]
    sound = Tape(1.9)
    sound.add(struck(1.7, pitch, STRING, 0.003), 0, 1.0)
    sound.add(struck(1.7, pitch * 1.0016, STRING, 0.004), 0.001, 0.5)
    sound.add(thud(0.1, 150, 0.02), 0, 0.25)
    return room(sound.mix(), 0.14, 0.09)


@effect(PLAY, variants=7)
def xylophone(take):
    """An octave above the piano, so that two can play together."""
    pitch = SCALE[take.number] * 2
    sound = Tape(1.0)
    sound.add(struck(0.9, pitch, BAR, 0.0012), 0, 1.0)
    sound.add(touch(take.rng, 900, 5000, 0.002), 0, 0.25)
    return room(sound.mix(), 0.14)


@effect(PLAY, variants=6)
def bottle(take):
    """A spoon on a bottle. Each colour has its own note, and every two of them agree."""
    pitch = hertz("C5", "D5", "E5", "G5", "A5", "C6")[take.number]
    sound = Tape(1.4)
    sound.add(struck(1.3, pitch, TUNED_GLASS, 0.0008), 0, 1.0)
    sound.add(touch(take.rng, 2500, 8000, 0.0015), 0, 0.15)
    return room(sound.mix(), 0.14, 0.08)


@effect(PLAY, variants=4)
def drum(take):
    """Two sticks on a small skin, never quite in one place."""
    sound = Tape(0.7)
    skin = [(1, 1, .12), (1.59, .55, .08), (2.14, .35, .06), (2.65, .22, .04), (3.5, .12, .03)]
    for at, strength in ((0.0, 1.0), (0.13, 0.55))[:1 + take.number % 2]:
        sound.add(struck(0.5, hertz("G3", "A3", "F3", "C4")[take.number], skin, 0.0015), at, strength)
        sound.add(thud(0.16, 120, 0.04), at, 0.6 * strength)
        sound.add(touch(take.rng, 600, 4500, 0.008, 0.05), at, 0.45 * strength)
    return room(sound.mix(), 0.14)


@effect(PLAY, variants=4)
def guitar(take):
    """A thumb goes down over the strings: four chords that follow each other well."""
    chord = ((0, 2, 4), (5, 0, 2), (3, 5, 0), (4, 6, 1))[take.number]
    sound = Tape(1.9)
    for string, step in enumerate((*chord, *chord[:2])):
        pitch = SCALE[step] * (2 if string > 2 or step < chord[0] else 1)
        sound.add(struck(1.6, pitch, NYLON, 0.001), 0.028 * string, 0.7)
        sound.add(touch(take.rng, 900, 4500, 0.002), 0.028 * string, 0.12)
    return room(sound.mix(), 0.14, 0.09)


GOURD = [(1, 1, .020), (1.9, .5, .012)]


@effect(PLAY, variants=3)
def maracas(take):
    """Beans in two gourds: one there, one back."""
    sound = Tape(0.6)
    for at, strength in ((0.0, 0.6), (0.12, 1.0), (0.30, 0.7)):
        beans = band(noise(0.11, take.rng), 1300 * take.pitch, 4200)
        sound.add(beans * fade(0.11, 0.022, 0.018), at, strength)
        sound.add(crumbs(take.rng, 0.08, 14, 1500, 5000), at, 0.5 * strength)
        sound.add(struck(0.10, 420 * take.pitch, GOURD, 0.004), at + 0.015, 0.25 * strength)
    return room(sound.mix(), 0.10)
