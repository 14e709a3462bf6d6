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
from scipy.spatial import cKDTree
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
HALF_ROUND = .50              # metres of cloth round one leg or one half of the hips
SHADE = .016                  # metres of cloth that lie in it beside a strap or a button
SEWN_ON = .75                 # openness of trimmings: they are small, and would be nothing but creases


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


def with_stickers(cloth, places):
    """places: (number, x, y, size) of squares, or of rectangles if size is a pair, each for one sticker."""
    def stickers(flat):
        result = cloth.stickers(flat)
        for number, x, y, size in places:
            result[(np.abs(flat[:, :2] - (x, y)) < np.array(size) / 2).all(1)] = number
        return result
    return cloth._replace(stickers=stickers)


# ---- how it hangs ----

def skirt_weights(points):
    """A skirt is wide enough for bent knees, so it ignores the legs: it hangs from the hips on bones of its own."""
    low, in_front = smooth_step(.33, .10, points[:, 2]), smooth_step(.06, -.13, points[:, 1])
    in_front = in_front * (1 - .75 * smooth_step(.07, .025, np.abs(points[:, 0])))        # between legs it sinks on the lap
    return _hanging(points, Hips_skn=1 - low, Skirt_skn=low * (1 - in_front), Lap_skn=low * in_front)


def gown_weights(points):
    """A long one goes a third as far as the legs in front, and so lies on them when its doll sits, and its hem on the
    ground."""
    low, on_left = smooth_step(.33, .12, points[:, 2]), smooth_step(-.09, .09, points[:, 0])
    on_legs = low * .3 * smooth_step(.13, -.03, points[:, 1])
    gathered = (low - on_legs) * smooth_step(.18, .05, points[:, 2]) * smooth_step(-.12, .06, points[:, 1])
    return _hanging(points, Hips_skn=1 - low, Skirt_skn=low - on_legs - gathered, Lap_skn=gathered,
                    Thigh_L_skn=on_legs * on_left,
                    Thigh_R_skn=on_legs * (1 - on_left))


def flare_weights(points):
    """Of wide legs. They go with the shins and feet inside, not with the hand beside them; and up to the hips with the
    thighs, whose boots would come through otherwise. In front their hems lag behind, with the hips: so they sink onto the
    shins of a seated doll."""
    x, y, z = points.T
    inside = y * (1 - .25 * smooth_step(.190, .160, z))
    weights = body_weights(np.column_stack([np.sign(x) * np.minimum(np.abs(x), .153), inside,
                                            z - .030 * smooth_step(.235, .175, z)]))
    lags = .22 * smooth_step(.130, .075, z) * smooth_step(-.070, -.130, y)
    weights *= 1 - lags[:, None]
    weights[:, INDEX["Hips_skn"]] += lags
    return weights


def sleeve_weights(points, side, falls=False):
    """They go with the arm inside, the wider the more, not with the trunk beside it. One that falls open does so all round
    its cuff, or that would be torn when the arm is raised."""
    start = along_arm(side, 0)
    direction = along_arm(side, 1) - start
    distance = ((points - start) @ direction)[:, None]
    middles = start + distance * direction
    away = np.linalg.norm(points - middles, axis=1, keepdims=True)
    inside = np.where(away > .070, np.maximum(.105 - away / 2, .010), away)
    if falls:
        inside = inside + (.010 - inside) * smooth_step(.010, .125, distance)
    return body_weights(middles + (points - middles) * inside / np.maximum(away, 1e-6))


def _loose(looseness, directions, aside):
    """aside: how loose cloth is at most in front, if it is wide at its sides only. Behind it is half of that: dolls sit on it."""
    if aside is None:
        return looseness
    most = aside * (1 - .5 * np.maximum(directions[..., 1], 0))
    return np.minimum(looseness, most + (looseness - aside) * directions[..., 0]**2)


def _hanging(points, **shares):
    """Above the hips, cloth moves with the body."""
    weights = body_weights(points)
    hanging = np.zeros_like(weights)
    for bone, share in shares.items():
        hanging[:, INDEX[bone]] = share
    loose = smooth_step(.30, .24, points[:, 2])[:, None]
    return weights * (1 - loose) + hanging * loose


# ---- the garment ----

def grid_quads(rows, columns):
    """Of a net of points, given row by row."""
    k = np.arange(columns - 1)
    return np.concatenate([np.stack([i * columns + k, i * columns + k + 1, (i + 1) * columns + k + 1,
                                     (i + 1) * columns + k], 1) for i in range(rows - 1)])


class Wrapped:
    """Cloth that lies round a part of the body, for whatever is sewn onto it: see trimmings.py."""

    def __init__(self, grid, distance, radii, angles, directions, weights):
        self.grid, self.distance, self.angles = grid, distance, angles
        self._radii, self._weights = radii, weights
        slope = np.cross(np.gradient(grid, axis=1), np.gradient(grid, axis=0))
        self._normals = normalised(slope * np.sign((slope * directions).sum(-1, keepdims=True)))
        steps = np.linalg.norm(np.diff(grid, axis=0), axis=2)
        self._lengths = np.concatenate([np.zeros((1, len(angles))), np.cumsum(steps, axis=0)])

    def at(self, turn, distance, right=0.0, up=0.0):
        """Points, their normals and weights. turn: degrees from the front's middle to the doll's left; distance: metres
        along the axis; right, up: metres along the cloth from there. Any of them may be an array."""
        turn, distance, right, up = np.broadcast_arrays(*map(np.atleast_1d, (turn, distance, right, up)))
        count = np.arange(len(self.distance))
        places = np.empty((2, len(turn)))
        for index, (t, d, x, y) in enumerate(zip(np.radians(turn), distance, right, up)):
            row = np.interp(d, self.distance, count)
            t = t + x / self._sample(self._radii, row, self._column(t))
            column = self._column(t)
            lengths = self._sample(self._lengths, count, np.full(len(count), column))
            places[:, index] = np.interp(np.interp(row, count, lengths) + y, lengths, count), column
        points, normals, weights = (self._sample(field, *places) for field in (self.grid, self._normals, self._weights))
        return points, normalised(normals), weights

    def _column(self, angle):
        first = self.angles[0]
        return np.interp((angle - first) % (2 * np.pi) + first, self.angles, np.arange(len(self.angles)))

    @staticmethod
    def _sample(field, row, column):
        where = np.stack(np.broadcast_arrays(np.atleast_1d(row), np.atleast_1d(column)))
        if field.ndim == 2:
            sampled = ndimage.map_coordinates(field, where, order=1, mode="nearest")
            return sampled if np.ndim(row) else sampled[0]
        return np.stack([ndimage.map_coordinates(layer, where, order=1, mode="nearest")
                         for layer in np.moveaxis(field, -1, 0)], -1)


_Flat = namedtuple("_Flat", "points quads normal uv weights openness texels metres")


class Garment:
    def __init__(self, name, view=TURNED, cloths=None, stickers=None, pictured=None):
        """view: from where its picture is taken; pictured: how it is reshaped for that, see tile_picture.
        cloths, stickers: by part, what it has instead of the cut's own cloth, and where each sticker has its place, as
        (number, degrees from the front's middle to the doll's left, metres above the first row, width); the cloth's seam
        then lies below an arm."""
        self.name, self.view, self.pictured = name, view, pictured
        self.cloths, self._stickers = cloths or {}, stickers or {}
        self.parts = {}                                          # Wrapped cloth by name, for trimmings
        self._pieces = []
        self._covered = np.zeros(len(body_mesh()[0]), bool)      # vertices of the body that can't be seen any more

    def wrap(self, shape, start, end, rows, cloth, sides=28, span=(-180, 180), hangs=False, folds=0.0, pleats=8,
             rise=0.0, weights=body_weights, hides=(.03, .015), part=None, side=0, aside=None):
        """shape: what the cloth lies on (body.torso, or an arm or leg); start, end: the axis to march out from.
        rows: (metres along the axis, looseness), at least two, finely cut where the body curves.
        span: degrees from the front's middle to the doll's left between which there is cloth.
        hangs: below its widest place cloth falls straight. folds: their depth at the first row, growing downwards;
        pleats: how many. rise: by which share the rows lie higher in front, and lower behind.
        weights: of its points; skirt_weights and gown_weights let it swing.
        hides: margins at both ends inside of which the body is taken to be covered; None hides nothing.
        cloth: None for a mere place, for trimmings on a cloth that was made in another way.
        part: its name for trimmings, and for what the garment has of its own.
        side: 1 or -1 for one of two legs, however wide it is: it ends at the middle.
        aside: how loose it is at most in front and behind, if it is wide at its sides only.
        Returns the Wrapped cloth."""
        stickers = self._stickers.get(part, ())
        start, end = vec(*start), vec(*end)
        axis = normalised(end - start)
        front = normalised(vec(0, -1, 0) - axis * (vec(0, -1, 0) @ axis))
        left = np.cross(axis, front)
        mirrored = left[0] < 0                                   # an axis that leads down: prints would read backwards
        left = -left if mirrored else left
        distance, loose = np.array(rows, float).T
        angles = np.radians(np.linspace(*span, sides + 1)) + (np.pi / 2 if stickers else 0)
        directions = np.outer(np.cos(angles), front) + np.outer(np.sin(angles), left)
        along = distance[:, None] * (1 + rise * np.cos(angles))
        middles = start + along[..., None] * axis
        radii = np.array([self._surface(shape, middle, directions) for middle in middles])
        if hangs:                                                # the widest place above counts
            radii = np.maximum.accumulate(radii[::-1], axis=0)[::-1]
        depth = np.clip((distance[-1] - distance) / np.ptp(distance), 0, 1)[:, None]
        radii = radii + _loose(loose[:, None], directions, aside) + folds * depth**1.5 * np.cos(angles * pleats + .6)
        grid = middles + radii[..., None] * directions
        if side:
            grid[..., 0] = side * np.maximum(side * grid[..., 0], .0005)
        points = grid.reshape(-1, 3)

        length = np.concatenate([[0], np.cumsum(np.hypot(np.diff(distance), np.diff(radii.mean(1))))])
        across = angles[None] * radii.mean()
        flat = np.stack([np.broadcast_to(across, radii.shape), np.broadcast_to(length[:, None], radii.shape),
                         np.zeros_like(radii)], -1).reshape(-1, 3)
        quads = grid_quads(len(rows), sides + 1)
        quads = quads[:, ::-1] if mirrored else quads
        places = []
        for number, turn, height, width in stickers:             # as wide as they are high, also where the cloth is narrow
            here = np.interp(height, length, radii[:, np.abs(angles - np.radians(turn)).argmin()])
            places.append((number, np.radians(turn) * radii.mean(), height, (width * radii.mean() / here, width)))
        if cloth:
            self.piece(points, quads, flat, with_stickers(self.cloths.get(part, cloth), places), weights(points))
        if hides:
            self._hide(start, axis, front, left, distance, radii, angles, rise, hides)
        wrapped = Wrapped(grid, distance, radii, angles, directions, weights(points).reshape(*radii.shape, -1))
        if part:
            self.parts[part] = wrapped
        return wrapped

    def wrap_legs(self, shape, rows, crotch, cloth, band, sides=18, weights=body_weights, aside=None):
        """One cloth from the hems to the waist. It is cut as real trousers are: a half for each leg, open inside the leg up to
        the crotch and in the middle above it, and sewn together there. What a garment has of its own for it, it calls
        "trousers"; the front of the left leg lies at 45 degrees.
        rows: (metres above the ground, looseness), one of them the crotch's. band: of its hems, and of a waist that can be
        seen. sides: of each half. aside: as for wrap."""
        heights = np.array(rows)[:, 0]
        halves = []
        cloth_at, known = np.array([-.5, -.42, -.34, 0, .34, .42, .5]), None         # shares of a half, from its outside
        for height, looseness in reversed(rows):
            turns, row = self._half_row(shape, height, looseness, crotch, aside)
            length = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(row, axis=0), axis=1))])
            if known is None or height > .205:                       # round the hips, prints keep their width
                core = np.interp(np.pi, turns, length) + cloth_at[2:5] * HALF_ROUND
                known = np.interp([(length[0] + core[0]) / 2, *core, (core[2] + length[-1]) / 2], length, turns)
            places = np.interp([turns[0], *known, turns[-1]], turns, length)         # below, they run straight down
            places = np.interp(np.linspace(-.5, .5, sides + 1), cloth_at, places)
            halves.insert(0, np.stack([np.interp(places, length, column) for column in row.T], 1))
        halves = np.array(halves)
        steps = np.linalg.norm(np.diff(halves, axis=0), axis=2)
        length = np.concatenate([[0], np.cumsum(steps[:, sides // 8:sides * 5 // 8].mean(1))])
        across = np.linspace(0, HALF_ROUND, sides + 1)

        grid = np.concatenate([halves[:, ::-1] * (-1, 1, 1), halves], 1)
        across = np.concatenate([-across[::-1], across])
        flat = np.stack([np.broadcast_to(across, grid.shape[:2]), np.broadcast_to(length[:, None], grid.shape[:2]),
                         np.zeros(grid.shape[:2])], -1).reshape(-1, 3)
        quads = grid_quads(len(rows), len(across))
        quads = quads[quads[:, 0] % len(across) != sides]                # there the halves meet
        points = grid.reshape(-1, 3)
        cloth = banded(cloth, 0, .014, band)
        if heights[-1] > .270:
            cloth = banded(cloth, length[-1] - .020, length[-1] + .002, band)
        places = [(number, turn / 180 * HALF_ROUND, height, width)
                  for number, turn, height, width in self._stickers.get("trousers", ())]
        self.piece(points, quads, flat, with_stickers(self.cloths.get("trousers", cloth), places), weights(points))

    def _half_row(self, shape, height, looseness, crotch, aside):
        """Of the left half, closely sampled from the front's middle, or the inside of the leg, round to the back. Also the
        angles at which its points lie round the leg."""
        middle = vec(.083, .002, height)
        ends = np.radians([0, 360])
        if height > crotch:
            front, back = self._surface(shape, middle * (0, 1, 1), vec((0, -1, 0), (0, 1, 0))) + looseness
            ends = np.arctan2((front, -back), middle[0]) + (0, 2 * np.pi)
        turns = np.linspace(*ends, 145)
        directions = np.column_stack([-np.cos(turns), -np.sin(turns), np.zeros(len(turns))])
        row = middle + directions * (self._surface(shape, middle, directions) + _loose(looseness, directions, aside))[:, None]
        row[:, 0] = np.maximum(row[:, 0], .0005 * (height < crotch))
        if height >= crotch:
            row[[0, -1], 0] = 0
        return turns, row

    def piece(self, points, quads, flat, cloth, weights=None, openness=.35):
        """Any other piece of cloth: a collar, a pocket, a bow. Quads run anticlockwise seen from outside.
        openness: the least; its creases get no darker."""
        weights = body_weights(points) if weights is None else weights
        self._pieces.append((points, quads, flat, cloth, weights, np.full(len(points), openness)))

    def close(self, wrapped, cloth):
        """Closes the opening below a piece's first row."""
        rim = wrapped.grid[0]
        middle, count = rim.mean(0), len(rim)
        points = np.concatenate([rim, middle + (rim - middle) * .5, middle + (rim - middle) * .01])
        k = np.arange(count - 1)
        quads = np.concatenate([np.stack([r + k, r + count + k, r + count + k + 1, r + k + 1], 1) for r in (0, count)])
        self.piece(points, quads, points * (1, 1, 0), cloth)

    def cover(self, lies_below):
        """Hides more of the body than the pieces do by themselves. lies_below(points) says which."""
        self._covered |= lies_below(body_mesh()[0])

    @staticmethod
    def _surface(shape, middle, directions):
        """Distance from the middle, or from one for each direction, to the body."""
        radii = np.full(len(directions), .001)
        for _ in range(50):
            radii = np.minimum(radii + np.clip(-shape(middle + directions * radii[:, None]), -.02, .03) * .9, .3)
        return radii

    def _hide(self, start, axis, front, left, distance, radii, angles, rise, margins):
        away = body_mesh()[0] - start
        along = away @ axis
        x, y = away @ left, away @ front
        turn, out = np.arctan2(x, y), np.hypot(x, y)
        along = along / (1 + rise * np.cos(turn))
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
        points, quads, normal, uv, weights, openness, _, _ = self._flat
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

    def ink(self, print_of, metres):
        """How much of a print's ink lies on each texel. print_of: its shape, top row first; a repeat covers so many metres."""
        picture = np.repeat(print_of[::-1, :, None], 3, 2)
        return printed(picture, metres).dye(self._flat.texels.positions)[:, 0]

    @property
    def metres(self):
        """How much cloth its picture would show from side to side."""
        return self._flat.metres

    def creases(self):
        """What the paint of each texel is multiplied by."""
        return warm_creases(self._flat.texels.openness)

    def picture(self, colours):
        """Colours of the texels as the picture that the garment wears."""
        return self._flat.texels.picture(colours)

    @functools.cached_property
    def _flat(self):
        """All pieces as one mesh, which lie flat side by side on its texture."""
        points, flat, weights, least = (np.concatenate([piece[i] for piece in self._pieces]) for i in (0, 2, 4, 5))
        starts = np.cumsum([0] + [len(piece[0]) for piece in self._pieces])
        quads = np.concatenate([piece[1] + start for piece, start in zip(self._pieces, starts)])
        owner = np.concatenate([np.full(len(piece[1]), i) for i, piece in enumerate(self._pieces)])
        piece = np.repeat(np.arange(len(self._pieces)), np.diff(starts))
        _, first, same = np.unique(np.column_stack([piece, points.round(5)]), axis=0, return_index=True, return_inverse=True)
        normal = vertex_normals(points[first], same[quads])[same]        # seams don't show in the light
        uv, metres = self._packed(starts, flat)

        body_points, body_quads, _ = body_mesh()
        everything = np.concatenate([points, body_points])
        casting = quads[least[quads[:, 0]] < SEWN_ON]                    # a strap would but smudge the coarse cloth below it
        surroundings = Surroundings(everything, casting.tolist() + (body_quads + len(points)).tolist(), floor=False)
        openness = least + (1 - least) * surroundings.openness(points, normal, .18, 32)

        pattern = mesh_object("pattern", flat, quads, uv=uv, materials=[None] * len(self._pieces),
                              material_of_face=owner)
        texels = Texels(pattern, 2**round(np.log2(500 * metres)), openness,     # all cloth is equally fine
                        np.column_stack([points, normal]))
        texels.openness *= self._beside_trimmings(texels)
        remove(pattern)
        return _Flat(points, quads, normal, uv, weights, openness, texels, metres)

    def _beside_trimmings(self, texels):
        """How open cloth lies to light beside what is sewn onto it: that shade is too narrow for its coarse net."""
        sewn_on = np.array([piece[5][0] >= SEWN_ON for piece in self._pieces])[texels.parts]
        openness = np.ones(len(sewn_on))
        if sewn_on.any():
            (places, outwards), trimmings = np.split(texels.worn[~sewn_on], 2, 1), texels.worn[sewn_on, :3]
            away, nearest = cKDTree(trimmings).query(places)
            lies_below = ((trimmings[nearest] - places) * outwards).sum(1) > -.003
            openness[~sewn_on] = 1 - .9 * lies_below * np.maximum(1 - away / SHADE, 0)**1.5
        return openness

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
