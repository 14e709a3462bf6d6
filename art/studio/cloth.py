"""Garments. A piece of cloth is wrapped round a part of the shared body: marching out from an axis to the body, plus
how loose it lies. It keeps its flat pattern, so prints run straight, and it moves with the same weights as the body.

    dress = Garment("Dress")
    dress.wrap(torso, (0, 0, .14), (0, 0, .47), [(0, .05), (.16, .012), (.33, .010)], printed(strawberries, .12))
    return dress.build()

Flat patterns count metres: x from the front's middle to the doll's left, y from the piece's first row upwards."""
import functools
import json
from collections import namedtuple
import numpy as np
from scipy import ndimage
from .blender import mesh_object, remove, set_vertex_colours
from .body import ARM_DIRECTION, body_mesh, body_version, weights as body_weights
from .colours import rgb
from .light import Surroundings
from .materials import define, material
from .maths import mix, normalised, smooth_step, vec
from .paint import Texels, plain, warm_creases
from .paths import BUILD
from .pictures import save_png
from .skeleton import INDEX, armature, bind
from .sweep import vertex_normals
from .tile_picture import TURNED

SHOULDER = {side: vec(.070 * side, .002, .466) for side in (1, -1)}


def along_arm(side, distance):
    """A place on the line from shoulder to wrist."""
    return SHOULDER[side] + normalised(vec(*ARM_DIRECTION) * vec(side, 1, 1)) * distance


# ---- what cloth looks like, in layers that a picture can also show one by one ----

def _nowhere(flat):
    return np.zeros(len(flat), int)


# Each layer is a function of flat points (x, y, 0). dye: colours; stitched: where thread runs over it; stickers: the
# number of the place for one, from 1 on.
Cloth = namedtuple("Cloth", "dye stitched stickers", defaults=[_nowhere, _nowhere])
THREAD = "#FFF7EA"


def printed(picture, metres):
    """A repeating picture (bottom row first); one repeat covers that many metres."""
    def paint(flat):
        size = np.array(picture.shape[:2])
        rows, columns = (flat[:, 1] / metres * size[0]) % size[0], (flat[:, 0] / metres * size[1]) % size[1]
        return np.stack([ndimage.map_coordinates(picture[..., c], [rows, columns], order=1, mode="grid-wrap")
                         for c in range(3)], 1)
    return Cloth(paint)


def dyed(colour):
    return Cloth(lambda flat: plain(flat, colour))


def banded(cloth, start, end, colour, stitched=True):
    """A band of another colour from height start to end, with a line of stitches in its middle."""
    def inside(flat):
        return smooth_step(start - .0008, start + .0008, flat[:, 1]) * smooth_step(end + .0008, end - .0008, flat[:, 1])

    def thread(flat):
        on_line = (np.abs(flat[:, 1] - (start + end) / 2) < .0016) & (flat[:, 0] / .014 % 1 < .55)
        return np.where(inside(flat) > .5, on_line & stitched, cloth.stitched(flat))
    return cloth._replace(dye=lambda flat: mix(cloth.dye(flat), rgb(colour), inside(flat)), stitched=thread)


def with_stickers(cloth, places, first=1):
    """places: (x, y, width) of squares, each for one sticker; first: the number of the first one."""
    def stickers(flat):
        result = cloth.stickers(flat)
        for number, (x, y, width) in enumerate(places, first):
            result[(np.abs(flat[:, :2] - (x, y)) < width / 2).all(1)] = number
        return result
    return cloth._replace(stickers=stickers)


# ---- the garment ----

_Flat = namedtuple("_Flat", "points quads normal uv weights openness texels")


class Garment:
    def __init__(self, name, view=TURNED):
        """view: from where its picture is taken."""
        self.name, self.view = name, view
        self._pieces = []
        self._stickers = 0                                       # places for them so far
        self._covered = np.zeros(len(body_mesh()[0]), bool)      # vertices of the body that can't be seen any more

    def wrap(self, shape, start, end, rows, cloth, sides=28, hangs=False, folds=0.0, skirt=False, hides=(.03, .015),
             stickers=()):
        """shape: what the cloth lies on (body.torso, or an arm or leg); start, end: the axis to march out from.
        rows: (metres along the axis, looseness), at least two, finely cut where the body curves.
        hangs: below its widest place cloth falls straight. folds: their depth at the first row, growing downwards.
        skirt: it swings, and lies on the lap. hides: margins at both ends inside of which the body is
        taken to be covered; None hides nothing.
        stickers: where each of them has its place, as (degrees from the front's middle to the doll's left, metres above
        the first row, width); the cloth's seam then lies below an arm. Returns the points of the first row."""
        start, end = vec(*start), vec(*end)
        axis = normalised(end - start)
        front = normalised(vec(0, -1, 0) - axis * (vec(0, -1, 0) @ axis))
        left = np.cross(axis, front)
        mirrored = left[0] < 0                                   # an axis that leads down: prints would read backwards
        left = -left if mirrored else left
        distance, loose = np.array(rows, float).T
        angles = np.linspace(-np.pi, np.pi, sides + 1) + (np.pi / 2 if stickers else 0)
        directions = np.outer(np.cos(angles), front) + np.outer(np.sin(angles), left)
        radii = np.array([self._surface(shape, start + axis * d, directions) for d in distance])
        if hangs:                                                # the widest place above counts
            radii = np.maximum.accumulate(radii[::-1], axis=0)[::-1]
        depth = np.clip((distance[-1] - distance) / np.ptp(distance), 0, 1)[:, None]
        radii = radii + loose[:, None] + folds * depth**1.5 * np.cos(angles * 8 + .6)
        points = (start + distance[:, None, None] * axis + radii[..., None] * directions).reshape(-1, 3)

        length = np.concatenate([[0], np.cumsum(np.hypot(np.diff(distance), np.diff(radii.mean(1))))])
        across = angles[None] * radii.mean()
        flat = np.stack([np.broadcast_to(across, radii.shape), np.broadcast_to(length[:, None], radii.shape),
                         np.zeros_like(radii)], -1).reshape(-1, 3)
        columns, k = sides + 1, np.arange(sides)
        quads = np.concatenate([np.stack([i * columns + k, i * columns + k + 1, (i + 1) * columns + k + 1,
                                          (i + 1) * columns + k], 1) for i in range(len(rows) - 1)])
        quads = quads[:, ::-1] if mirrored else quads
        weights = body_weights(points)
        if skirt:
            weights = self._skirt_weights(points, weights)
        places = [(np.radians(turn) * radii.mean(), height, width) for turn, height, width in stickers]
        self.piece(points, quads, flat, with_stickers(cloth, places, self._stickers + 1), weights)
        self._stickers += len(places)
        if hides:
            self._hide(start, axis, front, left, distance, radii, angles, hides)
        return points[:columns]

    def piece(self, points, quads, flat, cloth, weights=None):
        """Any other piece of cloth: a collar, a pocket, a bow. Quads run anticlockwise seen from outside."""
        weights = body_weights(points) if weights is None else weights
        self._pieces.append((points, quads, flat, cloth, weights))

    def close(self, rim, cloth, sag=0.0):
        """Closes the opening below a piece's first row. sag: how far the cloth hangs down in the middle; the body inside
        of it is taken to be covered."""
        middle, count = rim.mean(0), len(rim)
        points = np.concatenate([rim, middle + (rim - middle) * .5, middle + (rim - middle) * .01])
        points[count:] -= (0, 0, sag)
        k = np.arange(count - 1)
        quads = np.concatenate([np.stack([r + k, r + count + k, r + count + k + 1, r + k + 1], 1) for r in (0, count)])
        self.piece(points, quads, points * (1, 1, 0), cloth)
        if sag:
            away = body_mesh()[0] - middle
            inside = np.hypot(away[:, 0], away[:, 1]) < np.hypot(*(rim - middle)[:, :2].T).min() * .5
            self._covered |= inside & (away[:, 2] > -sag) & (away[:, 2] < .03)

    def cover(self, lies_below):
        """Hides more of the body than the pieces do by themselves. lies_below(points) says which."""
        self._covered |= lies_below(body_mesh()[0])

    @staticmethod
    def _surface(shape, middle, directions):
        """Distance from the middle to the body in each direction."""
        radii = np.full(len(directions), .001)
        for _ in range(50):
            radii = np.minimum(radii + np.clip(-shape(middle + directions * radii[:, None]), -.02, .03) * .9, .3)
        return radii

    @staticmethod
    def _skirt_weights(points, weights):
        """A skirt is wide enough for bent knees, so it ignores the legs: it hangs from the hips on bones of its own."""
        low, in_front = smooth_step(.33, .10, points[:, 2]), smooth_step(.06, -.13, points[:, 1])
        hanging = np.zeros_like(weights)
        for bone, share in (("Hips_skn", 1 - low), ("Skirt_skn", low * (1 - in_front)), ("Lap_skn", low * in_front)):
            hanging[:, INDEX[bone]] = share
        loose = smooth_step(.30, .24, points[:, 2])[:, None]
        return weights * (1 - loose) + hanging * loose

    def _hide(self, start, axis, front, left, distance, radii, angles, margins):
        away = body_mesh()[0] - start
        along = away @ axis
        x, y = away @ left, away @ front
        turn, out = np.arctan2(x, y), np.hypot(x, y)
        turn = np.where(turn < angles[0], turn + 2 * np.pi, turn)
        row = np.interp(along, distance, np.arange(len(distance)))
        column = np.interp(turn, angles, np.arange(len(angles)))
        cloth = ndimage.map_coordinates(radii, [row, column], order=1, mode="nearest")
        between = (along > distance[0] + margins[0]) & (along < distance[-1] - margins[1])
        self._covered |= between & (out < cloth - .002)

    def build(self):
        """The skeleton and one mesh in its dyes, sewn with light thread."""
        return self.sewn(np.where(self.layer("stitched")[:, None], rgb(THREAD), self.layer("dye")))

    def sewn(self, colours):
        """The skeleton and one mesh of cloth in these colours, one a texel. Its extras list the body's triangles that it
        hides, as ranges."""
        points, quads, normal, uv, weights, openness, _ = self._flat
        BUILD.mkdir(parents=True, exist_ok=True)
        path = BUILD / f"cloth_{self.name}.png"
        save_png(path, self.picture(colours * self.creases()), small=True)
        define("cloth", picture=path, roughness=.9, sheen=.35, specular=.2, relief="weave_n.png", relief_repeats=12,
               relief_strength=.35, two_sided=True)
        skeleton = armature()
        thing = mesh_object(self.name, points, quads, normal, uv, [material("cloth")])
        set_vertex_colours(thing, np.column_stack([np.ones((len(points), 3)), openness]))
        bind(thing, weights, skeleton)
        thing["body"] = body_version()
        thing["hides"] = json.dumps({"Body": self.hidden_triangles()})
        return [skeleton, thing]

    def layer(self, name):
        """One layer of all cloth, texel by texel: see Cloth."""
        texels = self._flat.texels
        values = [getattr(piece[3], name)(texels.positions[texels.parts == index])
                  for index, piece in enumerate(self._pieces)]
        result = np.zeros((len(texels.parts), *values[0].shape[1:]))
        for index, own in enumerate(values):
            result[texels.parts == index] = own
        return result

    def creases(self):
        """What the paint of each texel is multiplied by."""
        return warm_creases(self._flat.texels.openness)

    def picture(self, colours):
        """Colours of the texels as the picture that the garment wears."""
        return self._flat.texels.picture(colours)

    @functools.cached_property
    def _flat(self):
        """All pieces as one mesh, which lie flat side by side on its texture."""
        points, flat, weights = (np.concatenate([piece[i] for piece in self._pieces]) for i in (0, 2, 4))
        starts = np.cumsum([0] + [len(piece[0]) for piece in self._pieces])
        quads = np.concatenate([piece[1] + start for piece, start in zip(self._pieces, starts)])
        owner = np.concatenate([np.full(len(piece[1]), i) for i, piece in enumerate(self._pieces)])
        normal = vertex_normals(points, quads)
        uv, metres = self._packed(starts, flat)

        body_points, body_quads, _ = body_mesh()
        everything = np.concatenate([points, body_points])
        surroundings = Surroundings(everything, quads.tolist() + (body_quads + len(points)).tolist(), floor=False)
        openness = .35 + .65 * surroundings.openness(points, normal, .18, 32)

        pattern = mesh_object("pattern", flat, quads, uv=uv, materials=[None] * len(self._pieces),
                              material_of_face=owner)
        texels = Texels(pattern, 2**round(np.log2(500 * metres)), openness)     # all cloth is equally fine
        remove(pattern)
        return _Flat(points, quads, normal, uv, weights, openness, texels)

    def hidden_triangles(self):
        """Ranges [first, end) of the body's triangles of which no corner can be seen."""
        covered = self._covered[body_mesh()[1]].all(1)
        ranges = []
        for quad in np.nonzero(covered)[0]:
            if ranges and ranges[-1][1] == 2 * quad:
                ranges[-1][1] = int(2 * quad + 2)
            else:
                ranges.append([int(2 * quad), int(2 * quad + 2)])
        return ranges

    def _packed(self, starts, flat):
        """Lays the flat pieces side by side on the texture, all at one scale. Returns also how many metres it shows."""
        boxes = [(flat[a:b, :2].min(0), np.ptp(flat[a:b, :2], axis=0)) for a, b in zip(starts, starts[1:])]
        order = sorted(range(len(boxes)), key=lambda i: -round(boxes[i][1][1], 5))     # left and right are equally high
        gap = .012
        for metres in np.arange(.2, 4, .01):
            places, x, y, row = {}, gap, gap, 0
            for i in order:
                width, height = boxes[i][1] / metres
                if x + width + gap > 1:
                    x, y, row = gap, y + row + gap, 0
                places[i] = vec(x, y)
                x, row = x + width + gap, max(row, height)
            if y + row + gap <= 1 and max(size[0] for _, size in boxes) / metres + 2 * gap <= 1:
                break
        uv = np.zeros((len(flat), 2))
        for i, (a, b) in enumerate(zip(starts, starts[1:])):
            uv[a:b] = (flat[a:b, :2] - boxes[i][0]) / metres + places[i]
        return uv, metres
