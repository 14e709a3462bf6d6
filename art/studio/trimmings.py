"""What is sewn onto clothes: patches and buttons, rolls of fur, straps, ears. It goes where the cloth below goes.

    shirt = top("Shirt", dyed(CORAL), CREAM)
    patch(shirt, "trunk", star(.030), GOLD, at=(0, .14))        # degrees from the front's middle, metres along the axis

Pieces of cloth are known by the names that the cuts give them: trunk, hips, skirt; left_sleeve, left_leg, left_shoe.

Outlines count metres, x to the right and y upwards as seen from outside; a few large corners are enough."""
import numpy as np
from . import outlines
from .cloth import SEWN_ON, dyed, grid_quads
from .maths import normalised
from .sweep import Strip


SMALL = 1, .85               # rings of a patch


def disc(radius, corners=10):
    return outlines.ring(corners, radius)


def oval(width, height, corners=12):
    return outlines.ring(corners, 1) * (width / 2, height / 2)


def star(radius, points=5, inner=.50):
    return _upright(outlines.star_points(points, radius, inner))


def heart(size):
    return _upright(outlines.heart_points(0, 0, size))


def square(width, height, corner=.25):
    """corner: how much of the shorter side each rounding takes."""
    x, y, cut = width / 2, height / 2, min(width, height) * corner
    return np.array([(x, -y + cut), (x, y - cut), (x - cut, y), (-x + cut, y), (-x, y - cut), (-x, -y + cut),
                     (-x + cut, -y), (x - cut, -y)])


def _upright(points):
    return np.asarray(points) * (1, -1)


def patch(garment, part, outline, colour, at, thickness=.006, turned=0, beside=(0, 0), rings=(1, .93, .65)):
    """A stuffed shape. colour: of it, or its own cloth. beside: metres from the place, along the cloth.
    rings: where it is divided; two are enough for something small."""
    outline, count = outlines.turned(outline, turned), len(outline)
    flat = np.concatenate([outline * ring for ring in rings] + [np.zeros((1, 2))])
    height = thickness * np.concatenate([np.repeat((-.15, .75, 1)[:len(rings)], count), [1.1]])
    points, normals, weights = garment.parts[part].at(*at, *(flat + beside).T)
    k, last = np.arange(count), (len(rings) - 1) * count
    quads = [np.stack([r + k, r + (k + 1) % count, r + count + (k + 1) % count, r + count + k], 1)
             for r in range(0, last, count)]
    even = k[::2]                                                    # two triangles in each of the last quads
    quads.append(np.stack([last + even, last + (even + 1) % count, last + (even + 2) % count,
                           np.full(len(even), last + count)], 1))
    _sew(garment, points + normals * height[:, None], np.concatenate(quads), normals, flat, colour, weights)


def buttons(garment, part, colour, places, radius=.015):
    for place in places:
        patch(garment, part, disc(radius, 8), colour, place, thickness=.010, rings=SMALL)


def roll(garment, part, colour, at, width, bulge, fluffy=0.0):
    """A stuffed ring along the whole cloth, at metres along the axis: fur, ribbing, a belt. bulge: one number, or a
    function of the degrees from the front's middle. fluffy: how ragged, 0..1."""
    degrees = np.degrees(garment.parts[part].angles)
    columns = np.arange(len(degrees))
    thick = np.array([bulge(abs((turn + 180) % 360 - 180)) if callable(bulge) else bulge for turn in degrees])
    thick = thick * (1 + fluffy * np.where(columns % 2, .5, -.5) * (columns < len(degrees) - 1))
    wide = width * thick / thick.max() if callable(bulge) else np.full(len(degrees), width)
    inside = degrees + np.where(columns > 0, -1e-6, 1e-6)
    pieces = []
    for across, out in ((-.5, -.15), (-.40, .65), (0, 1), (.40, .65), (.5, -.15)):
        points, normals, weights = garment.parts[part].at(inside, at, 0, across * wide)
        flat = np.stack([np.radians(degrees) * .12, across * wide], 1)
        pieces.append((points + normals * (out * thick)[:, None], normals, flat, weights))
    points, normals, flat, weights = map(np.concatenate, zip(*pieces))
    _sew(garment, points, grid_quads(len(pieces), len(degrees)), normals, flat, colour, weights)


def strap(garment, part, colour, path, width, thickness=.005, steps=8):
    """A flat band through places (degrees, metres along the axis)."""
    path = np.array(path, float)
    t = np.linspace(0, len(path) - 1, steps + 1)
    turn, distance = (np.interp(t, np.arange(len(path)), column) for column in path.T)
    middle, normals, weights = garment.parts[part].at(turn, distance)
    across = normalised(np.cross(np.gradient(middle, axis=0), normals)) * width / 2
    length = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(middle, axis=0), axis=1))])
    points, flat = [], []
    for side, out in ((-1, -.3), (-.8, 1), (.8, 1), (1, -.3)):
        points.append(middle + across * side + normals * thickness * out)
        flat.append(np.stack([np.full(len(length), side * width / 2), length], 1))
    _sew(garment, np.concatenate(points), grid_quads(4, steps + 1), np.tile(normals, (4, 1)), np.concatenate(flat),
         colour, np.tile(weights, (4, 1)))


def stuffed(garment, colour, points, radii, flatness=1.0, faces="y", sides=7, rings=5):
    """An ear, a flame, a curled toe: see sweep.Strip. faces: along which axis it is flat; it must not lead that way. It
    moves as the body would there."""
    turns = {"y": 0, "z": 1, "x": 2}[faces]                                    # strips are flat along the second axis
    strip, quads, normals = Strip(np.roll(points, -turns, 1), radii, flatness, 1, sides, rings).mesh()
    strip, normals = np.roll(strip, turns, 1), np.roll(normals, turns, 1)
    flat = strip[:, [0, 2]] + strip[:, 1:2] * (.41, .29)                       # slanted: no side of it is but a line
    _sew(garment, strip, quads, normals, flat, colour, None)


def bow(garment, part, colour, at, size, turned=0):
    """Two loops and a knot. size: from the knot to a loop's end."""
    loop = np.array([(-.42, -.15), (.10, -.50), (.42, -.42), (.48, 0), (.42, .42), (.10, .50), (-.42, .15),
                     (-.47, 0)]) * size
    for side in (1, -1):
        patch(garment, part, loop * (side, 1), colour, at, size * .26, turned,
              outlines.turned([(.52 * size * side, 0)], turned)[0], rings=SMALL)
    patch(garment, part, disc(size * .24, 8), colour, at, size * .36, rings=SMALL)


def _sew(garment, points, quads, outwards, flat, colour, weights):
    a, b, c = (points[quads[:, i]] for i in range(3))
    if (np.cross(b - a, c - a) * outwards[quads[:, 0]]).sum() < 0:
        quads = quads[:, ::-1]
    cloth = dyed(colour) if isinstance(colour, str) else colour
    garment.piece(points, quads, np.column_stack([flat, np.zeros(len(flat))]), cloth, weights, openness=SEWN_ON)
