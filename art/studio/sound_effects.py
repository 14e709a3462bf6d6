"""Effects: one short function each.

    @effect(TOUCH, variants=4)         # art/sounds/screens.py -> assets/sounds/screens/tap_1.ogg to tap_4.ogg
    def tap(take):
        return room(struck(0.2, 620 * take.pitch, BAR))

Every variant gets a `take` of its own: other dice (`take.rng`) and a slightly other pitch. How loud an effect is
depends on its family alone, never on the recipe.
"""
import functools

from .recipe import files
from .sound import band, dice, levelled, loudness, trimmed, write_ogg, write_ring

# Families: everything in one family is equally loud, in LUFS over the loudest fifth of a second.
TOUCH = -19.0          # heard all the time: taps, picking up, putting down
YIELDING = -29.0       # what only ends a touch: a button that comes up again
PLAY = -17.0           # what things and dolls do
REWARD = -15.0         # what shall be noticed
PASSING = -23.0        # what is heard while a room gives way to another
MURMUR = -26.0         # loops that go on in the background for a while
ENDLESS = -32.0        # what never stops, far below the room's song

FAMILY_OF = {}         # (script, name of the file): family; for who measures the files

PITCHES = (1.0, 1.07, 0.94, 1.13, 0.89, 1.19)


class Take:
    """One performance of an effect."""

    def __init__(self, name, number):
        self.number = number
        self.rng = dice(name, number)
        self.pitch = PITCHES[number % len(PITCHES)]


def in_a_moment(sound):
    """Loudness on a small speaker, which has no use for deep notes; but headphones have, and shall not boom."""
    return max(loudness(band(sound, low=180), window=0.2), loudness(sound, window=0.2) - 2)


def effect(family, variants=1):
    """A sound that plays once."""
    return _recipe(family, variants, rings=False)


def loop(family=MURMUR):
    """A sound that goes round; end its name in _loop. The function returns a ring without a seam."""
    return _recipe(family, 1, rings=True)


def _recipe(family, variants, rings):
    def declare(recipe):
        name = recipe.__name__
        stems = [f"{name}_{number + 1}" for number in range(variants)] if variants > 1 else [name]
        FAMILY_OF.update({(recipe.__module__, stem): family for stem in stems})

        @functools.wraps(recipe)
        def write(folder):
            for number, stem in enumerate(stems):
                file = f"{stem}.ogg"
                sound = recipe(Take(name, number))
                if rings:
                    write_ring(folder / file, levelled(sound, family, in_a_moment), quality=5, shift=0.137)
                else:
                    write_ogg(folder / file, levelled(trimmed(sound), family, in_a_moment), quality=4)
        files(write)
        return recipe
    return declare
