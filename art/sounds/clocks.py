"""Clocks: what goes on while nobody looks, and what wakes the house."""
from studio.notes import in_tune
from studio.sound import Loop, Tape, room, struck
from studio.sound_effects import ENDLESS, PLAY, effect, loop
from studio.sound_materials import BELL, WOOD, touch


@loop(ENDLESS)
def tick_loop(take):
    """Two seconds: tick, tock, tick, tock."""
    sound = Loop(2.0)
    for beat in range(4):
        sound.add(struck(0.15, (1250, 980)[beat % 2], WOOD, 0.0006), 0.05 + 0.5 * beat, 1.0)
        sound.add(touch(take.rng, 1500, 6000, 0.0015), 0.05 + 0.5 * beat, 0.4)
    return room(sound.mix(), 0.08, ring=True)


@effect(PLAY, variants=2)
def alarm(take):
    """The clapper runs between two little bells, and gives up soon."""
    sound = Tape(1.5)
    for i in range(14):
        sound.add(struck(0.5, in_tune((1180, 1320)[i % 2] * take.pitch), BELL, 0.0012), 0.045 * i, 0.7 * (1 - 0.03 * i))
    return room(sound.mix(), 0.12)
