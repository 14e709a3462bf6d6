"""Low stools before the drinks machines of the café, each with a long curly straw that ends before the mouth of whoever sits
there."""
import numpy as np
from studio.colours import CORAL, CREAM, MUSTARD
from studio.materials import FELT, GLAZE
from studio.maths import vec
from studio.models import model
from studio.wood import Kit, at

SEAT = .130
MOUTH = vec(0, -.300, SEAT + .500)


def stool(name, colour, straw, drink):
    """drink: the way of the straw out of that."""
    kit = Kit()
    kit.turned([(0, 0), (.150, 0), (.172, .030), (.176, .075), (.150, .118), (.060, SEAT), (0, SEAT - .006)], 24, .02,
               colour, FELT, steps=1)
    kit.turned([(.178, .046), (.184, .052), (.184, .066), (.178, .072)], 24, 0, CREAM, FELT)
    kit.turned([(.024, 0), (.018, .009), (0, .012)], 10, 0, MUSTARD, GLAZE, place=at(z=SEAT - .006))
    body, tube = kit.build(name), Kit()                          # the straw is there for who sits
    tube.tube(curly(drink), .0135, 6, straw, GLAZE, smooth=0)
    return [body, tube.build("Straw", floor=False, parent=body)]


def curly(drink, count=68):
    """Over the edge of the counter, three loops beside the doll's head, and round to its mouth."""
    bow = [*drink, vec(.44, .16, .76), vec(.41, .02, .66), vec(.40, -.08, .50),
           vec(.36, -.26, .47), vec(.16, -.42, .56), MOUTH - vec(0, .07, .004), MOUTH]
    t = np.linspace(0, 1, count)
    way = np.stack([np.interp(t, np.linspace(0, 1, len(bow)), axis) for axis in np.array(bow).T], 1)
    kernel = np.hanning(11)
    padded = np.concatenate([np.repeat(way[:1], 5, 0), way, np.repeat(way[-1:], 5, 0)])
    way = np.stack([np.convolve(axis, kernel / kernel.sum(), "valid") for axis in padded.T], 1)
    begin, end = .22, .62
    loops = np.clip(np.minimum(t - begin, end - t) / .06, 0, 1) * .042
    turn = 2 * np.pi * 3 * (t - begin) / (end - begin)
    return way + np.stack([loops * np.sin(turn), 0 * t, loops * np.cos(turn)], 1)


@model
def slushie_stool():
    tub = vec(.325, .43, 1.18)
    return stool("SlushieStool", CORAL, "#F2708C", [tub, tub + vec(0, 0, .17), vec(.37, .24, 1.30), vec(.42, .22, 1.0)])


@model
def soda_stool():
    tray = vec(.40, .36, .700)
    return stool("SodaStool", "#5FA9A4", MUSTARD, [tray, tray + vec(0, -.10, .07)])
