"""What is worn on the head: hats, hair, glasses, make-up. Each is written once, as a function of the head that wears
it, and made for all dolls:

    @headwear
    def bowler(head, kit):
        band = head.band()                                       # where a hat sits: above the brows
        kit.rings(band.rows([(0, 1.4), (0, 1), (.10, .95), (.13, 0)]), MUSTARD)
        kit.let_through(head, RED)                               # ears and horns come out, each with a sewn rim
        kit.lining(band, 0, MUSTARD)                             # nobody looks in from below

writes bowler_velvetine.glb and its seven likenesses, and bowler.png, the picture on its tile. All of it is felt, and
rigid: the game hangs it on the head's bone. Points are those of dolls.py, around the middle of the head."""
import functools
import json
import numpy as np
from mathutils import Matrix, Vector
from mathutils.bvhtree import BVHTree
from dolls.boltessa import Boltessa
from dolls.fangor import Fangor
from dolls.glacia import Glacia
from dolls.howlina import Howlina
from dolls.osiria import Osiria
from dolls.stonar import Stonar
from dolls.tidelle import Tidelle
from dolls.velvetine import Velvetine
from .blender import empty_scene
from .colours import darker, rgb
from .dolls import HEAD, HEAD_SIZE, Doll, from_head, to_head
from .export import export
from .glb import read_glb
from .materials import FELT
from .maths import normalised, smooth_step, vec
from .paths import ASSETS, BUILD
from .recipe import files
from .shapes import normals
from .sweep import Strip, vertex_normals
from .tile_picture import TURNED, tile_picture
from .wood import Kit, at

CAST = (Velvetine, Boltessa, Howlina, Tidelle, Osiria, Glacia, Stonar, Fangor)
UNDER_A_HAT = .016                                              # hats stay so far off the skull: there is room for hair
OVER_HAIR = .040                                                # at the edges of a square head hair takes more room
BARELY = .58                                                    # a hat swallows ornaments of which less would be seen
AT_THE_EDGE = .095                                              # how widely felt gives way where a hat sits


class _Features:
    """Takes down where a doll's face has what, in place of making it."""

    def __init__(self):
        self.brow, self.nose = 0, -.085

    def eye(self, side, x, z, width, height, iris):
        self.eyes = x, z, width, height

    def brows(self, x=.108, z=.062, width=.0048, **_):
        self.brow = z + .026 + width                             # where surprise lifts them

    def mouth(self, z, width, **_):
        self.mouth_at, self.mouth_width = z, width

    def button(self, x, z, width, height, *_, **__):
        if x == 0:
            self.nose = z

    def lashes(self, *_):
        pass

    def stroke(self, *_, **__):
        pass


class Head:
    """A doll's head as a hatter sees it."""

    def __init__(self, doll):
        self.skull, self.name = doll.skull, type(doll).__name__.lower()
        doll.face(features := _Features())
        self.eye_x, self.eye_z, self.eye_width, self.eye_height = features.eyes
        self.brow, self.nose, self.mouth, self.mouth_width = (features.brow, features.nose, features.mouth_at,
                                                              features.mouth_width)
        self.cheek = doll.blush_at[0], doll.blush_at[2]
        parts = doll.parts()
        self.ornaments = _ornaments(parts)
        self._sort(parts)

    def _sort(self, parts):
        self.lumps, self.stalks = [], []                         # a bow, which hats cover; ears, which come out of them
        for part in parts:
            if not isinstance(part.shape, Strip):                # the lamp on top of a mast
                self.stalks[-1] = self.stalks[-1][0], np.concatenate([self.stalks[-1][1], part.vertices])
            elif self.lies(part):
                self.lumps.append(part.vertices)
            else:
                self.stalks.append((part.shape, part.vertices))

    def lies(self, part):
        return isinstance(part.shape, Strip) and self.skull(part.shape.at(1)[0][None])[0] < .060

    def carries(self, stalk):
        """Whether leaves begin at its end."""
        return any(isinstance(part.shape, Strip) and np.linalg.norm(part.shape.at(0)[0] - stalk.at(1)[0]) < .020
                   for ornament in self.ornaments for part in ornament)

    def lose(self, ornaments):
        """The doll wears them no longer, as far as a hatter knows."""
        self.ornaments = [ornament for ornament in self.ornaments if not any(ornament is lost for lost in ornaments)]
        self._sort([part for ornament in self.ornaments for part in ornament])

    def reach(self, start, directions):
        """How far it is from start to the outside, in each direction."""
        far = np.full(len(directions), .42)
        for _ in range(60):
            far = far - np.clip(self.skull(start + directions * far[:, None]), -.01, .05) * .9
        return np.maximum(far, .001)

    def on(self, turn, rise, out=0.0):
        """Places on the skull: degrees from the front to the doll's left, and up; out: metres above it."""
        turn, rise, out = np.broadcast_arrays(np.radians(turn), np.radians(rise), out)
        directions = np.stack([np.sin(turn) * np.cos(rise), -np.cos(turn) * np.cos(rise), np.sin(rise)], -1)
        flat = directions.reshape(-1, 3)
        return (flat * (self.reach(vec(0, 0, 0), flat) + out.ravel())[:, None]).reshape(directions.shape)

    @functools.cached_property
    def scalp(self):
        """Places all over the upper half of the skull."""
        return np.concatenate([self.on(np.arange(0, 360, 7.5)[:, None], np.arange(12, 90, 5)).reshape(-1, 3),
                               self.edges(12)])

    def edges(self, lowest):
        """Places close together along the edges of a square skull, from so many degrees up. Others have none: cheeks
        don't count."""
        rises = np.arange(-40, 90, 3)
        grid = self.on(np.arange(0, 361, 3)[:, None], rises)
        outwards, sharp = normals(self.skull, grid.reshape(-1, 3)).reshape(grid.shape), np.cos(np.radians(9))
        across = (outwards[1:] * outwards[:-1]).sum(-1) < sharp
        up = (outwards[:, 1:] * outwards[:, :-1]).sum(-1) < sharp
        bends = np.zeros(grid.shape[:2], bool)
        for side in (slice(1, None), slice(-1)):
            bends[side] |= across
            bends[:, side] |= up
        is_square = bends[:, rises > 12].any()
        return grid[bends & (rises >= lowest) & is_square]

    def front(self, x, z, out=0.0):
        """Places on the face, seen from before it, out metres above the skin; and the skin's directions there."""
        x, z, out = np.broadcast_arrays(np.asarray(x, float), z, out)
        p = np.stack([x.ravel(), np.full(x.size, -.42), z.ravel()], 1)
        for _ in range(60):
            p[:, 1] += np.clip(self.skull(p), -.01, .05) * .9
        outwards = normals(self.skull, p)
        return (p + outwards * out.reshape(-1, 1)).reshape(*x.shape, 3), outwards.reshape(*x.shape, 3)

    def band(self, rise=.012, lean=12, loose=UNDER_A_HAT, sides=28):
        """The line on which a hat sits. rise: its front above the brows, or where a high forehead begins to lean back;
        lean: degrees that it is lower behind."""
        front = self.brow + rise
        while self.front(0, front)[1][2] < .44:
            front += .004
        return Band(self, front, lean, loose, sides)


class Band:
    """A level line round the head. Rows of a hat are its likenesses, higher up and wider or narrower. Turns are degrees
    from the front to the doll's left."""

    def __init__(self, head, front, lean, loose, sides):
        lean = np.radians(lean)
        self.up, self._ahead = vec(0, np.sin(lean), np.cos(lean)), vec(0, -np.cos(lean), np.sin(lean))
        before = head.front(0, front)[0]
        self.middle = before - self._ahead * (before @ self._ahead)      # above the middle of the head
        self.turns = np.linspace(0, 360, sides + 1)
        self._radii = head.reach(self.middle, self.out(self.turns)) + loose
        self._radii[-1] = self._radii[0]
        summit = head.on(np.arange(0, 360, 30)[:, None], np.arange(30, 91, 10))
        self.top = ((summit - self.middle) @ self.up).max() + loose      # how high the head is above the line

    def clear_of(self, head, height):
        """That height, or a little more where the tip of something on the head would dent a flat crown there."""
        tips = [((points - self.middle) @ self.up).max() for _, points in head.stalks]
        return max([height, *(tip + .020 for tip in tips if tip < height + .040)])

    def out(self, turns):
        turns = np.radians(turns)
        return np.outer(np.cos(turns), self._ahead) + np.outer(np.sin(turns), (1, 0, 0))

    def row(self, height, scale=1.0, out=0.0, twist=0.0):
        """height, scale and out may have one value for each of the turns."""
        turns = self.turns + twist
        height, scale, out = (np.broadcast_to(np.asarray(value, float), turns.shape) for value in (height, scale, out))
        radii = np.interp(turns % 360, self.turns, self._radii)
        return self.middle + height[:, None] * self.up + (radii * scale + out)[:, None] * self.out(turns)

    def rows(self, steps):
        return np.array([self.row(*step) for step in steps])

    def spot(self, turn, height, scale=1.0, out=0.0, slope=0.0):
        """A place on a hat, and where it faces; slope: degrees that the felt there looks up."""
        outwards, slope = self.out([turn])[0], np.radians(slope)
        radius = np.interp(turn % 360, self.turns, self._radii) * scale + out
        return self.middle + height * self.up + radius * outwards, outwards * np.cos(slope) + self.up * np.sin(slope)


def facing(place, outwards, turn=0):
    """Puts what fronts the viewer onto felt that faces another way; turn: degrees about its own middle."""
    outwards = normalised(vec(*outwards))
    right = normalised(np.cross(-outwards, (0, 0, 1))) if abs(outwards[2]) < .99 else vec(1, 0, 0)
    return Matrix([(right[i], -outwards[i], np.cross(right, -outwards)[i], place[i]) for i in range(3)]
                  + [(0, 0, 0, 1)]) @ at(turn_y=turn)


class HeadKit(Kit):
    swallowed = ()                                               # the ornaments that a hat hides
    is_folded = False                                            # over edges: then it counts how the game folds felt
    _bulged = None                                               # there: felt as it was made, and how far it gave way

    def rings(self, rows, colours, closed=True, shade=None):
        """Felt through rows of points that lead round the head to the doll's left: upwards outside, downwards inside.
        colours: one, or one for each strip between two rows, where None leaves it out. shade: how much darker each
        column of points is, as between strands of wool."""
        rows = np.asarray(rows, float)
        count, columns = rows.shape[:2]
        colours = [colours] * (count - 1) if colours is None or isinstance(colours, str) else colours
        k = np.arange(columns - 1)
        quads = np.concatenate([np.stack([i * columns + k, i * columns + k + 1, (i + 1) * columns + k + 1,
                                          (i + 1) * columns + k], 1) for i in range(count - 1)])
        points = rows.reshape(-1, 3)
        merged = quads % columns == columns - 1 if closed else np.zeros(quads.shape, bool)
        normal = vertex_normals(points, quads - merged * (columns - 1)).reshape(rows.shape)
        if closed:
            normal[:, -1] = normal[:, 0]
        for i in (0, count - 1):
            if np.ptp(rows[i], axis=0).max() < .004:             # a crown's middle
                normal[i] = normalised(normal[i].mean(0))
        for corner in range(4):                                  # where points meet, a quad becomes a triangle
            before, here = quads[:, corner - 1], quads[:, corner]
            quads[:, corner] = np.where(np.linalg.norm(points[before] - points[here], axis=1) < 2e-4, before, here)
        along = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(rows, axis=0), axis=2).mean(1))])
        around = np.linalg.norm(np.diff(rows, axis=1), axis=2).max(0).cumsum()
        uv = np.stack(np.broadcast_arrays(np.concatenate([[0], around]), along[:, None]), -1)
        start = 0
        for end in range(1, count):
            if end < count - 1 and colours[end] is colours[start]:
                continue
            if colours[start] is not None:
                own = slice(start, end + 1)
                pieces = quads[start * (columns - 1):end * (columns - 1)] - start * columns
                light = 1 - np.tile(np.zeros(columns) if shade is None else shade, end + 1 - start)[:, None]
                self.piece(rows[own].reshape(-1, 3), normal[own].reshape(-1, 3), uv[own].reshape(-1, 2), pieces,
                           rgb(colours[start]) * light, FELT)
            start = end

    def knob(self, place, size, colour, sides=8):
        """A stuffed ball."""
        angles = np.radians(np.linspace(-90, 90, max(5, sides // 2 + 1)))
        self.turned([(max(np.cos(a), 0) * size, np.sin(a) * size) for a in angles], sides, 0, colour, FELT,
                    place=at(*place))

    def flower(self, place, outwards, size, colour, heart, petals=5, turn=0):
        def petalled(p):
            return p * vec(1, 1, 1) * (1 - .34 * np.abs(np.cos(np.arctan2(p[:, 1], p[:, 0]) * petals / 2))**3
                                       * (p[:, 2] < .9 * size * .2))[:, None]
        with self.placed(facing(place, outwards, turn) @ at(turn_x=90)):
            self.turned([(size * .6, -size * .05), (size, size * .08), (size * .62, size * .26), (0, size * .12)],
                        petals * 3, 0, colour, FELT, bend=petalled)
            self.turned([(size * .30, size * .14), (size * .24, size * .34), (0, size * .42)], 6, 0, heart, FELT)

    def let_through(self, head, colour, thickness=.009, reach=AT_THE_EDGE):
        """What stands high on the head comes out of all that has been made so far, with a sewn rim; over the rest the
        felt bulges. reach: how far around it; stiff felt gives way more widely, but never leaves the head at its
        edge."""
        self.swallow(head)
        self.is_folded = len(head.edges(12)) > 0
        small, through, cloth = [head.scalp, *head.lumps], [], self._cloth()
        for strip, points in head.stalks:
            sticks_out = -np.nanmin(_depths(cloth, points), initial=0)
            if sticks_out > .020 and _hole(cloth, strip):
                through.append(strip)
            elif sticks_out < .040 and _depths(cloth, strip.points[:1])[0] > 0 and not head.carries(strip):
                small.append(points)                             # it begins and nearly ends below the hat
        line, before = head.band(), to_head(np.concatenate(self._vertices))
        self._bulge(np.concatenate(small), lambda places: AT_THE_EDGE + (reach - AT_THE_EDGE) * smooth_step(
            .03, .10, (places - line.middle) @ line.up), OVER_HAIR if self.is_folded else .012)
        if self.is_folded:
            self._bulged = before, to_head(np.concatenate(self._vertices)) - before
        cloth = self._cloth()
        for hole in filter(None, [_hole(cloth, strip) for strip in through]):
            self.tube([*hole, hole[0]], thickness, 3 if len(through) > 4 else 4, colour, FELT, smooth=0, caps=False)

    def swallow(self, head, closed=True):
        """Ornaments above the brows are not seen while a hat is worn out of which they would barely stick, or only at
        its sides, where nothing but ears belongs; nor is what lies on the head, if the hat touches it. closed: it covers
        the crown."""
        cloth, top = self._cloth(), max(to_head(vertices)[:, 2].max() for vertices in self._vertices)

        def is_seen(ornament):
            points = np.concatenate([part.vertices for part in ornament])
            seen = np.mean(~(_depths(cloth, points) > 0))
            if points[:, 2].mean() < head.brow:
                return True
            if any(head.lies(part) for part in ornament):
                return seen > .95 and min(cloth.find_nearest(Vector(point))[3] for point in points) > .005
            return not closed or seen > BARELY and (ornament[0].bone.startswith("Ear") or points[:, 2].max() > top)
        self.hide(head, lambda ornament: not is_seen(ornament))

    def hide(self, head, is_hidden):
        """Ornaments that are not seen while this is worn."""
        self.swallowed = [ornament for ornament in head.ornaments if is_hidden(ornament)]
        head.lose(self.swallowed)

    def seen(self, ornament):
        """Which share of it is outside of all that has been made so far."""
        return np.mean(~(_depths(self._cloth(), np.concatenate([part.vertices for part in ornament])) > 0))

    def lining(self, band, height, colour):
        """Closes a hat from below, between the felt that begins at that height and the head: dolls are looked up at.
        Comes last, since nothing may bulge over it."""
        rows = band.rows([(height + .002, 1, -.008 - UNDER_A_HAT), (height + .004, 1, .006)])
        if self._bulged is None:
            return self.rings(rows[:, ::2], [darker(colour)])
        felt, moves = self._bulged                               # it goes along with the felt at its outer edge
        rows[1] += moves[np.linalg.norm(rows[1][:, None] - felt, axis=2).argmin(1)]
        self.rings(rows, [darker(colour)])

    def lie_on(self, head, ends):
        """Hair covers the corners of a square head, too. ends: which points of each piece lie on the skin there."""
        places = head.on(np.arange(0, 360, 8)[:, None], np.arange(-40, 90, 6)).reshape(-1, 3)
        edges = head.edges(-40)                                  # they lie far from the points of strands
        self.is_folded = len(edges) > 0
        reach, by = (.06, .013) if self.is_folded else (.05, .007)
        if self.is_folded:                                       # its flat sides lie close below long strands
            places = head.on(np.arange(0, 360, 4)[:, None], np.arange(-40, 90, 3)).reshape(-1, 3)
        self._bulge(np.concatenate([places, edges]), lambda places: reach, by)
        for vertices in self._vertices:
            ways = normalised(to_head(vertices[ends]))
            vertices[ends] = from_head(ways * head.reach(vec(0, 0, 0), ways)[:, None])

    def _cloth(self):
        faces = self._faces
        if self.is_folded:                                       # a quad is drawn as these two triangles
            faces = [face[:3] for face in faces] + [(face[0], face[2], face[3]) for face in faces if len(face) == 4]
        return BVHTree.FromPolygons([tuple(p) for p in to_head(np.concatenate(self._vertices))], faces)

    def _bulge(self, inside, reach, by=.012):
        """Moves all felt outwards where it does not cover the points inside. reach(places): how far away felt still
        gives way there."""
        for _ in range(12):
            missing = np.clip(by - np.nan_to_num(_depths(self._cloth(), inside), nan=by), 0, .03)
            points, missing = inside[missing > 1e-4], missing[missing > 1e-4]
            if not len(points):
                return
            outwards = normalised(points)
            for vertices in self._vertices:
                places = to_head(vertices)
                if np.ptp(places, axis=0).max() < .12:           # a berry or a star moves as one
                    places = places.mean(0, keepdims=True)
                away = np.linalg.norm(places[:, None] - points, axis=2)
                push = missing * np.clip(1 - (away / np.reshape(reach(places), (-1, 1)))**2, 0, 1)
                strongest = push.argmax(1)
                vertices += outwards[strongest] * push.max(1)[:, None] * HEAD_SIZE


def _ornaments(parts):
    """Parts that belong together: all feathers of both tufts, a sprout with its leaves."""
    mirror, ornaments = vec(-1, 1, 1), []
    for part in parts:
        root = part.shape.at(0)[0] if isinstance(part.shape, Strip) else part.vertices.mean(0)
        for ornament in ornaments:
            points = np.concatenate([one.vertices for one in ornament])
            away = min(np.linalg.norm(points - place, axis=1).min() for place in (root, root * mirror))
            if away < .035 and ornament[0].bone.split("_")[0] == part.bone.split("_")[0]:
                ornament.append(part)
                break
        else:
            ornaments.append([part])
    return ornaments


def _triangles(doll, ornaments):
    """Those of the mesh Head in a doll's finished model, as ranges."""
    if not ornaments:
        return []
    document, binary = read_glb(ASSETS / "dolls" / doll / f"{doll}.glb")
    head = document["meshes"][next(node["mesh"] for node in document["nodes"] if node["name"] == "Head")]["primitives"][0]

    def values(accessor, kind, width):
        accessor = document["accessors"][accessor]
        start = document["bufferViews"][accessor["bufferView"]]["byteOffset"] + accessor.get("byteOffset", 0)
        return np.frombuffer(binary, kind, accessor["count"] * width, start).reshape(-1, width)
    x, y, z = from_head(np.concatenate([part.vertices for ornament in ornaments for part in ornament])).T
    points, vertices = np.column_stack([x, z, -y]), values(head["attributes"]["POSITION"], "<f4", 3)
    own = np.array([np.abs(points - vertex).max(1).min() < 1e-5 for vertex in vertices])
    hidden = own[values(head["indices"], "<u2", 1).reshape(-1, 3)].all(1)
    if not hidden.any():
        raise ValueError(f"{doll} is not made from its script: build it first")
    ends = np.flatnonzero(np.diff(np.concatenate([[False], hidden, [False]])))
    return ends.reshape(-1, 2).tolist()


def _depths(cloth, points):
    """How deep points lie below the cloth, seen from the middle of the head; negative above it, nan where there is
    none."""
    result = np.full(len(points), np.nan)
    for i, (point, outwards) in enumerate(zip(points, normalised(np.array(points)))):
        start, outwards = Vector(point), Vector(outwards)
        above = cloth.ray_cast(start, outwards, .30)[3]
        below = None if above is not None else cloth.ray_cast(start, -outwards, min(.20, start.length * .6))[3]
        result[i] = above if above is not None else np.nan if below is None else -below
    return result


def _hole(cloth, strip):
    """Where an ear comes out of the cloth; nothing if it does not do so on all sides."""
    lines = strip.mesh()[0][:-1].reshape(-1, strip.sides, 3)
    hole = [_last_way_out(cloth, lines[:, side]) for side in range(strip.sides)]
    return None if any(place is None for place in hole) else hole


def _last_way_out(cloth, line):
    """Where a line through points leaves the cloth for good."""
    for start, end in zip(line[-2::-1], line[:0:-1]):
        length = np.linalg.norm(end - start)
        hit = cloth.ray_cast(Vector(end), Vector(start - end), length)[0] if length > 1e-6 else None
        if hit:
            return vec(*hit)
    return None


class _Nobody(Doll):
    """Wears what lies on the shelf; pairs lie close together there."""
    blush_at = (.075, 0, -.115)

    def face(self, face):
        face.eye(1, .108, -.020, .042, .050, None)
        face.brows()
        face.mouth(-.116, .044)


def headwear(recipe=None, view=TURNED):
    """recipe(head, kit) makes the piece; see above."""
    if recipe is None:
        return functools.partial(headwear, view=view)

    def write_for(doll, path):
        empty_scene()
        kit = HeadKit()
        with kit.placed(at(*HEAD, scale=HEAD_SIZE)):
            recipe(Head(doll), kit)
        thing = kit.build("".join(word.title() for word in recipe.__name__.split("_")), floor=False)
        if kit.swallowed and not isinstance(doll, _Nobody):
            thing["hides"] = json.dumps({"Body": [], "Head": _triangles(type(doll).__name__.lower(), kit.swallowed)})
        export(path, [thing])

    @functools.wraps(recipe)
    def write(folder):
        for doll in CAST:
            write_for(doll(), folder / f"{recipe.__name__}_{doll.__name__.lower()}.glb")
        alone = BUILD / f"alone_{recipe.__name__}.glb"
        write_for(_Nobody(), alone)
        tile_picture(alone, folder / f"{recipe.__name__}.png", view)
    files(write)
    return recipe
