"""Skirts give way to the legs below them. In a clip a skirt swings from the hips; where a knee, a heel or a shoe would
come through the cloth, it leans that way, and rises a little. So no clip has to think of skirts."""
import functools
import numpy as np
from .body import body_mesh, weights
from .figure import REST, about
from .maths import smooth_step, vec
from .skeleton import BONES, INDEX

# The narrowest skirt, in the valleys of its folds: heights in rest, and how far it is from its middle to a side, and to
# the front. Longer and wider ones have more room.
HEIGHT, WIDE, DEEP = np.array([(.05, .190, .162), (.10, .177, .153), (.16, .165, .142), (.19, .154, .131),
                               (.22, .143, .127), (.30, .140, .125)]).T
MIDDLE = vec(0, 0, .010)
HEM = .100                                  # what is lower is seen below it
BOOTS = (.10, .016), (.15, .022), (.16, .012)    # heights, and how far what is worn there is from the skin
FURTHEST, HIGHEST = .35, .070               # radians, metres
LAZY = vec(20, 20, 120)                     # what leaning and rising cost, against each centimetre that sticks out


@functools.lru_cache(None)
def _legs():
    """Places on dressed legs, and the bones that carry them."""
    points, _, normals = body_mesh()
    chosen = points[:, 2] < .200
    shares = weights(points[chosen])
    loose = np.interp(points[:, 2:], *np.transpose(BOOTS))
    return (points + normals * loose)[chosen] @ np.array([(1, 0, 0), (0, 0, -1), (0, 1, 0)]), shares


def make_room(figures, loops):
    """In all moments of a clip, unless its poses themselves say where the skirt lies. Cloth takes its time."""
    needed = np.array([_needed(figure) for figure in figures])
    around = np.pad(needed, ((2, 2), (0, 0)), "wrap" if loops else "edge")
    for index, figure in enumerate(figures):
        if needed.any() and not figure.shift["Skirt_skn"].any():
            change = np.average(around[index:index + 5], axis=0, weights=(1, 2, 3, 2, 1))
            figure.rotation["Skirt_skn"], figure.shift["Skirt_skn"] = _hung(change, figure.rotation["Skirt_skn"])


def _needed(figure):
    """How the skirt has to lean and rise in this moment: see _hung."""
    if figure.shift["Skirt_skn"].any():
        return np.zeros(3)
    places, shares = _legs()
    hips_turn, hips = figure.world("Hips_skn")
    moved = np.zeros_like(places)
    for bone in np.flatnonzero(shares.max(0) > 0):
        turned, position = figure.world(BONES[bone])
        moved += shares[:, bone, None] * ((places - REST[BONES[bone]]) @ turned.T + position)
    legs = (moved - hips) @ hips_turn + REST["Hips_skn"]
    swings = figure.rotation["Skirt_skn"]

    def wrong(change):
        return np.concatenate([100 * np.maximum(_outside(legs, *_hung(change, swings)) - _at_rest(), 0), LAZY * change])
    return _least(wrong, np.array([FURTHEST, FURTHEST, HIGHEST]))


def _hung(change, swings):
    """change: radians to the front and to a side, metres upwards."""
    ahead, aside, up = change
    if ahead or aside:
        swings = about(vec(ahead, 0, aside), np.degrees(np.hypot(ahead, aside))) @ swings
    return swings, vec(0, up, 0)


@functools.lru_cache(None)
def _at_rest():
    return _outside(_legs()[0], np.eye(3), np.zeros(3))


def _outside(places, turned, shift):
    """Metres by which places beside the hips are out of the skirt. It hangs on the hips above and swings below."""
    swinging = smooth_step(.33, .10, places[:, 1] - shift[1])[:, None]
    down = vec(0, 1, 0) * (places[:, 1:2] - REST["Skirt_skn"][1])
    inside = places - (down @ turned.T - down + shift) * swinging - MIDDLE
    size = np.column_stack([np.interp(inside[:, 1], HEIGHT, values) for values in (WIDE, DEEP)])
    across = inside[:, [0, 2]]
    share = np.maximum(np.linalg.norm(across / size, axis=1), 1e-6)
    out = np.linalg.norm(across, axis=1) * (1 - 1 / share)
    return np.maximum(out, 0) * smooth_step(HEM - .012, HEM + .012, inside[:, 1])


def _least(wrong, limits, step=1e-3):
    """The change with the smallest sum of squares, from none on."""
    change = np.zeros(len(limits))
    faults = wrong(change)
    while faults.any():
        slope = np.column_stack([(wrong(change + one) - faults) / step for one in np.eye(len(limits)) * step])
        way = -np.linalg.solve(slope.T @ slope + np.eye(len(limits)), slope.T @ faults)
        for share in (1, .5, .25, .1):
            tried = np.clip(change + share * way, (-limits[0], -limits[1], 0), limits)
            left = wrong(tried)
            if left @ left < faults @ faults * .999:
                break
        else:
            break
        change, faults = tried, left
    return change
