"""The woodshop: props, furniture and rooms are put together from rounded boxes, turned shapes, bent tubes and
cut-outs. Every piece brings its own smooth normals, texture coordinates (in metres), colour and material.

    kit = Kit()
    kit.box((0, 0, 0.28), (0.34, 0.32, 0.035), colour=HONEY)                      # centre and size
    kit.turned([(0, 0), (0.02, 0), (0.02, 0.27), (0, 0.27)], place=at(0.15, 0.14))  # a leg: radius, height
    return kit.build("Chair")

Axes while building: x right, y away from the viewer (a front looks along -y), z up. Metres."""
from contextlib import contextmanager
import bpy
import numpy as np
from mathutils import Matrix
from .blender import mesh_object, set_vertex_colours
from .colours import linear, rgb
from .light import Surroundings
from .materials import FELT, GLASS, GLAZE, GLOW, PAPER, WOOD, brings_its_light, has_texture, material as material_named
from .maths import catmull_rom, mix, normalised, smooth_step, vec
from .sweep import vertex_normals
from .thrift import seen, thinned


def at(x=0, y=0, z=0, turn_x=0, turn_y=0, turn_z=0, scale=1):
    """Where a piece goes: scaled, turned about x, then y, then z (degrees), then moved."""
    sizes = (scale,) * 3 if np.isscalar(scale) else scale
    return (Matrix.Translation((x, y, z)) @ Matrix.Rotation(np.radians(turn_z), 4, "Z")
            @ Matrix.Rotation(np.radians(turn_y), 4, "Y") @ Matrix.Rotation(np.radians(turn_x), 4, "X")
            @ Matrix.Diagonal((*sizes, 1)))


# ---- outlines ----

def rounded(profile, radius, steps=3):
    """Rounds every inner corner of a line of points."""
    points = [vec(*p) for p in profile]
    result = [points[0]]
    for a, b, c in zip(points, points[1:], points[2:]):
        back, forth = a - b, c - b
        length_back, length_forth = np.linalg.norm(back), np.linalg.norm(forth)
        cut = min(radius, length_back * 0.48, length_forth * 0.48)
        start, end = b + back / length_back * cut, b + forth / length_forth * cut
        for t in np.linspace(0, 1, steps + 1):
            result.append((1 - t)**2 * start + 2 * t * (1 - t) * b + t * t * end)
    return result + [points[-1]]


def curve(points, steps=6):
    """A smooth line through all the points."""
    count = (len(points) - 1) * steps
    return [catmull_rom(points, i / count) for i in range(count + 1)]


def circle(radius, corners=24, scallops=0, depth=0.035):
    """An outline for cutouts; with scallops, the edge of a doily."""
    t = np.linspace(0, 2 * np.pi, corners, endpoint=False)
    r = radius * (1 + depth * np.abs(np.sin(t * scallops / 2)))
    return np.stack([r * np.cos(t), r * np.sin(t)], 1)


def arch(width, foot, height, corners=11):
    """An outline that stands on its base and is round above `foot`."""
    t = np.linspace(0, np.pi, corners)
    round_top = np.stack([np.cos(t) * width / 2, foot + np.sin(t) * (height - foot)], 1)
    return np.concatenate([[(-width / 2, 0), (width / 2, 0)], round_top])


def heart(size, corners=18):
    t = np.linspace(0, 2 * np.pi, corners, endpoint=False) + 0.13
    x = 12.5 * np.sin(t)**3 + 3.5 * np.sin(t)                  # the second part blunts tip and notch
    y = 13 * np.cos(t) - 5 * np.cos(2 * t) - 2 * np.cos(3 * t) - np.cos(4 * t)
    return np.stack([x, y], 1)[::-1] * size / 32


def star(size, points=5, inner=0.5):
    t = np.pi / 2 + np.arange(points * 2) * np.pi / points
    r = np.where(np.arange(points * 2) % 2 == 0, size / 2, size / 2 * inner)
    return np.stack([r * np.cos(t), r * np.sin(t)], 1)


def plump_star(size, points=5):
    """With round tips, for what is stuffed or blown up."""
    t = np.pi / 2 + np.arange(points * 6) * np.pi / points / 3
    r = size / 2 * np.tile((1, .93, .74, .66, .74, .93), points)
    return np.stack([r * np.cos(t), r * np.sin(t)], 1)


def leaf(length, width, corners=5):
    """Its stalk is at the origin, its tip above."""
    t = np.linspace(0, 1, corners + 1)
    side = np.sin(np.pi * t**0.8) * width / 2
    return np.concatenate([np.stack([side, t * length], 1)[:-1], np.stack([-side, t * length], 1)[:0:-1]])


class Kit:
    """Collects pieces; `build` joins them into one object with its light baked in.

    front_only leaves out backs and undersides that the game's camera, which always looks into a room from the
    front, never sees."""

    def __init__(self, seed=1, front_only=False):
        self.front_only = front_only
        self.cameras = ()                        # of a room: what none of them can see is left out
        self._vertices, self._normals, self._uv, self._colours = [], [], [], []
        self._lit_at = []                        # where the light of a piece is looked for; none: where it stands
        self._shaded = []                        # the normals that the game sees
        self._faces, self._materials, self._count = [], [], 0      # a material for each face
        self._wholes, self._whole, self._is_whole = [], 0, False   # a number for each vertex: what it is a part of
        self._piece_materials = []
        self._places, self._flat = [], set()
        self._random = np.random.default_rng(seed)     # so that no two boards show the same grain

    @contextmanager
    def placed(self, place):
        """All pieces added inside the `with` are moved together."""
        self._places.append(place)
        yield
        self._places.pop()

    @contextmanager
    def flat(self):
        """What is added inside the `with` hangs so close to a wall that its soft shadow would fall between the few
        vertices of that, and show as a smudge: it casts none."""
        start = len(self._faces)
        yield
        self._flat.update(range(start, len(self._faces)))

    def piece(self, vertices, normals, uv, faces, colour="#FFFFFF", material=WOOD, place=None, bend=None, lit_at=None,
              shaded_as=None):
        """Any mesh. faces: rows of four (a corner may repeat), anticlockwise seen from outside.
        bend: a function that moves points, applied before the piece is placed; its normals are found anew.
        lit_at: where in the room to look for each vertex's light, if not where it stands.
        shaded_as: the normal that the game's own light sees, if not the true one."""
        vertices, normals = np.asarray(vertices, float), np.asarray(normals, float)
        faces = np.asarray(faces, int)
        if bend is not None:
            vertices = bend(vertices)
            normals = _bent_normals(vertices, faces, normals)
        for matrix in ([place] if place is not None else []) + self._places[::-1]:
            turn = np.array(matrix.to_3x3())
            vertices = vertices @ turn.T + np.array(matrix.translation)
            normals = normalised(normals @ np.linalg.inv(turn))
        # numpy's last digits differ from run to run, and round measures lie just where that tips the baking.
        self._vertices.append(np.round(vertices, 9) + 0.0)
        self._lit_at.append(None if lit_at is None else np.asarray(lit_at, float))
        self._normals.append(np.round(normals, 9) + 0.0)
        self._shaded.append(self._normals[-1] if shaded_as is None else np.tile(vec(*shaded_as), (len(vertices), 1)))
        self._uv.append(np.asarray(uv, float))
        self._piece_materials.append(material)
        self._whole += not self._is_whole
        self._wholes.append(np.full(len(vertices), self._whole))
        self._colours.append(linear(np.broadcast_to(rgb(colour), (len(vertices), 3))))
        for face in faces.tolist():
            corners = tuple(i + self._count for i in dict.fromkeys(face))     # repeated corners make triangles
            if len(corners) > 2:
                self._faces.append(corners)
                self._materials.append(material)
        self._count += len(vertices)

    @contextmanager
    def _one_whole(self):
        """All pieces added inside the `with` are the sides of one thing."""
        self._whole, self._is_whole = self._whole + 1, True
        yield
        self._is_whole = False

    def box(self, centre, size, radius=0.012, colour="#FFFFFF", material=WOOD, steps=0, cut_every=0, grain=None,
            skip="", place=None, bend=None, runs_on=False):
        """A board or block with rounded edges. steps: 0 rounds small edges by shading alone (44 triangles), 1 and 2
        are for edges seen in the silhouette (108, 300). cut_every: longest flat span, where soft shadows or a bend
        need vertices; grain: axis along which the wood runs (the longest by default); skip: sides to leave out,
        '+y -z'; runs_on: the grain goes on through the next one in line, whole metres away."""
        skip = skip.split()
        if self.front_only:
            skip += ["+y"] + (["-z"] if centre[2] < 1.0 else []) + (["+z"] if centre[2] > 1.62 else [])
        half = vec(*size) / 2
        radius = min(radius, *(half * 0.98))
        grain_axis = int(np.argmax(size)) if grain is None else "xyz".index(grain)
        offset = self._random.random(2) * (0 if runs_on else 7)

        def add(points, normals, faces, axis):
            u, v = [i for i in range(3) if i != axis]
            along = grain_axis if grain_axis in (u, v) else u
            across = v if along == u else u
            self.piece(points + vec(*centre), normals, points[:, [along, across]] + offset, faces, colour, material,
                       place, bend)

        def line(axis):
            """Rows of (position of the rounding's centre, -1..1 across the rounding)."""
            flat = half[axis] - radius
            cuts = max(1, int(np.ceil(2 * flat / cut_every))) if cut_every else 1
            inner = [(-flat + 2 * flat * k / cuts, 0) for k in range(1, cuts)]
            if steps == 0:
                return [(-flat, 0)] + inner + [(flat, 0)]
            return ([(-flat, t) for t in np.linspace(-1, 0, steps + 1)] + inner
                    + [(flat, t) for t in np.linspace(0, 1, steps + 1)])

        with self._one_whole():
            for axis in range(3):
                u, v = [i for i in range(3) if i != axis]
                line_u, line_v = line(u), line(v)
                columns = len(line_v)
                faces = np.array([(i * columns + j, (i + 1) * columns + j, (i + 1) * columns + j + 1, i * columns + j + 1)
                                  for i in range(len(line_u) - 1) for j in range(columns - 1)])
                for side in (-1, 1):
                    if "-+"[side > 0] + "xyz"[axis] in skip:
                        continue
                    normals = np.zeros((len(line_u) * columns, 3))
                    centres = np.zeros_like(normals)
                    normals[:, u] = [np.tan(a * np.pi / 4) for _, a in line_u for _ in line_v]
                    normals[:, v] = [np.tan(b * np.pi / 4) for _ in line_u for _, b in line_v]
                    normals[:, axis] = side
                    normals = normalised(normals)
                    centres[:, u] = [a for a, _ in line_u for _ in line_v]
                    centres[:, v] = [b for _ in line_u for b, _ in line_v]
                    centres[:, axis] = side * (half[axis] - radius)
                    turned_over = np.cross(np.eye(3)[u], np.eye(3)[v])[axis] * side < 0
                    add(centres + normals * radius, normals, faces[:, ::-1] if turned_over else faces, axis)
            if steps == 0:
                self._shaded_edges(half, radius, line, skip, add)

    @staticmethod
    def _shaded_edges(half, radius, line, skip, add):
        """One strip along each edge and one triangle at each corner, with the normals of the sides they join."""
        sides = {(axis, side): "-+"[side > 0] + "xyz"[axis] in skip for axis in range(3) for side in (-1, 1)}
        signs = [(a, b) for a in (-1, 1) for b in (-1, 1)]
        for along in range(3):
            a, b = (along + 1) % 3, (along + 2) % 3
            for sign_a, sign_b in signs:
                if sides[a, sign_a] or sides[b, sign_b]:
                    continue
                at_line = np.array([position for position, _ in line(along)])
                count = len(at_line)
                centres, normals = np.zeros((2 * count, 3)), np.zeros((2 * count, 3))
                centres[:, along] = np.tile(at_line, 2)
                centres[:, a], centres[:, b] = sign_a * (half[a] - radius), sign_b * (half[b] - radius)
                normals[:count, a], normals[count:, b] = sign_a, sign_b
                k = np.arange(count - 1)
                faces = np.stack([k, k + 1, count + k + 1, count + k], 1)
                if sign_a * sign_b > 0:
                    faces = faces[:, ::-1]
                add(centres + normals * radius, normals, faces, a)
        for corner in [(x, y, z) for x in (-1, 1) for y in (-1, 1) for z in (-1, 1)]:
            if not any(sides[axis, corner[axis]] for axis in range(3)):
                normals = np.diag(corner).astype(float)
                face = [0, 1, 2, 2] if np.prod(corner) > 0 else [2, 1, 0, 0]
                add((half - radius) * corner + normals * radius, normals, [face], 0)

    def turned(self, profile, sides=20, radius=0, colour="#FFFFFF", material=WOOD, steps=3, squash=1.0,
               place=None, bend=None):
        """Turned on a lathe about z from (radius, height) points: bottom to top along the outside, then down the
        inside if it is hollow. radius rounds the profile's corners."""
        line = np.array(rounded(profile, radius, steps) if radius else [vec(*p) for p in profile])
        slope = np.gradient(line, axis=0)
        slope = normalised(np.stack([slope[:, 1], -slope[:, 0]], 1))
        columns, rows = sides + 1, len(line)
        turn = np.tile(np.arange(columns) * 2 * np.pi / sides, rows)
        r, z = np.repeat(line[:, 0], columns), np.repeat(line[:, 1], columns)
        out, up = np.repeat(slope[:, 0], columns), np.repeat(slope[:, 1], columns)
        length = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(line, axis=0), axis=1))])
        vertices = np.stack([r * np.cos(turn), r * np.sin(turn) * squash, z], 1)
        normals = np.stack([out * np.cos(turn), out * np.sin(turn), up], 1)
        uv = np.stack([turn / (2 * np.pi) * max(line[:, 0].max() * 6.28, 0.01), np.repeat(length, columns)], 1)
        faces = []
        for i in range(rows - 1):
            for j in range(sides):
                face = [i * columns + j, i * columns + j + 1, (i + 1) * columns + j + 1, (i + 1) * columns + j]
                if r[face[0]] < 1e-6:              # on the axis a quad collapses to a triangle
                    face[1] = face[0]
                if r[face[3]] < 1e-6:
                    face[2] = face[3]
                faces.append(face)
        self.piece(vertices, normals, uv, faces, colour, material, place, bend)

    def tube(self, points, radius, sides=8, colour="#FFFFFF", material=WOOD, smooth=5, taper=None, caps=True,
             place=None, bend=None):
        """A bent rod through the points. smooth 0 keeps the corners; taper(0..1) scales the radius along it."""
        line = np.array(curve(points, smooth) if smooth else [vec(*p) for p in points])
        direction = normalised(np.gradient(line, axis=0))
        if np.allclose(line[0], line[-1]):                      # a ring
            direction[[0, -1]] = normalised(line[1] - line[-2])
        length = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(line, axis=0), axis=1))])
        last = len(line) - 1
        rings = [(i, 0) for i in range(len(line))]
        if caps:
            rings = [(0, -90), (0, -45)] + rings + [(last, 45), (last, 90)]
        side = normalised(np.cross(direction[0], vec(.3, .9, .2)))
        vertices, normals, uv = [], [], []
        for i, dome in rings:
            side = normalised(side - direction[i] * (side @ direction[i]))
            up = np.cross(direction[i], side)
            r = radius * (taper(i / last) if taper else 1)
            c, s = np.cos(np.radians(dome)), np.sin(np.radians(dome))
            for j in range(sides + 1):
                turn = 2 * np.pi * j / sides
                out = side * np.cos(turn) + up * np.sin(turn)
                vertices.append(line[i] + out * r * max(c, 1e-4) + direction[i] * r * s)
                normals.append(out * c + direction[i] * s)
                uv.append((length[i] + r * s, turn * r))
        columns = sides + 1
        faces = [(i * columns + j, i * columns + j + 1, (i + 1) * columns + j + 1, (i + 1) * columns + j)
                 for i in range(len(rings) - 1) for j in range(sides)]
        self.piece(vertices, normals, uv, faces, colour, material, place, bend)

    def ring(self, centre, radius, thickness, corners=28, sides=8, colour="#FFFFFF", material=WOOD, place=None):
        """An upright hoop that fronts the viewer, for instance round a porthole."""
        edge = circle(radius, corners)
        line = [vec(*centre) + vec(x, 0, z) for x, z in [*edge, edge[0]]]
        self.tube(line, thickness, sides, colour, material, smooth=0, caps=False, place=place)

    def cutout(self, outline, thickness, radius=0.006, colour="#FFFFFF", material=WOOD, place=None, bend=None,
               glued=False):
        """Felt, paper or plywood cut along an outline of (x, z) points, standing upright; its middle must see every
        corner. The edge is soft, or sharp and cheap with radius 0. glued: it lies on something that hides
        its back. Seen from the front only, it may have no thickness."""
        line = np.array(outline, float)
        x, z = line.T
        if (x * np.roll(z, -1) - np.roll(x, -1) * z).sum() < 0:
            line = line[::-1]
        corners, middle, half = len(line), line.mean(0), thickness / 2
        edge = np.roll(line, -1, 0) - np.roll(line, 1, 0)
        out = normalised(np.stack([edge[:, 1], -edge[:, 0]], 1))
        vertices, normals = [], []
        soft = ((radius, -half, 80), (radius * .3, -half + radius * .3, 45), (0, -half + radius, 0),
                (0, half - radius, 0), (radius * .3, half - radius * .3, -45), (radius, half, -80))
        sharp = ((0, -half, 90), (0, -half, 0), (0, half, 0), (0, half, -90))
        rings = soft if radius else sharp
        for inset, y, lean in rings:
            p = line - out * inset
            c, s = np.cos(np.radians(lean)), np.sin(np.radians(lean))
            vertices.append(np.stack([p[:, 0], np.full(corners, y), p[:, 1]], 1))
            normals.append(np.stack([out[:, 0] * c, np.full(corners, -s), out[:, 1] * c], 1))
        vertices.append(vec((middle[0], -half, middle[1]), (middle[0], half, middle[1])))
        normals.append(vec((0, -1, 0), (0, 1, 0)))
        vertices, normals = np.concatenate(vertices), np.concatenate(normals)
        k = np.arange(corners)
        last = len(rings) - 1
        next_k, front = (k + 1) % corners, np.full(corners, (last + 1) * corners)
        back = front + 1
        faces = [np.stack([(r + 1) * corners + k, (r + 1) * corners + next_k, r * corners + next_k, r * corners + k], 1)
                 for r in (range(last) if radius else (1,))]
        caps = [np.stack([k, next_k, front, front], 1),
                np.stack([last * corners + next_k, last * corners + k, back, back], 1)]
        faces = (faces[:3] if thickness else []) + caps[:1] if self.front_only or glued else faces + caps
        uv = self.cutout_uv(vertices, np.tile(out, (len(rings), 1)), half)
        self.piece(vertices, normals, uv, np.concatenate(faces), colour, material, place, bend)

    def cutout_uv(self, vertices, out, half):
        """The pattern goes straight through a cut-out, as the grain of plywood does."""
        return vertices[:, [0, 2]]

    def sheet(self, grid, colour="#FFFFFF", material=FELT):
        """Cloth or ground through a grid of points (rows, columns, 3), seen from the front and above. colour may have
        one row a point."""
        columns, points = grid.shape[1], grid.reshape(-1, 3)
        k = (np.arange(len(grid) - 1)[:, None] * columns + np.arange(columns - 1)).ravel()
        faces = np.stack([k, k + columns, k + columns + 1, k + 1], 1)
        normals = vertex_normals(points, faces)
        if (normals @ vec(0, -1, 1)).mean() < 0:
            faces, normals = faces[:, ::-1], -normals
        uv = np.stack([points[:, 0], points[:, 2] - points[:, 1]], 1)
        self.piece(points, normals, uv, faces, colour, material)

    def stuffed(self, outline, thickness, colour="#FFFFFF", material=WOOD, place=None):
        """A cushion or a balloon: two cut-outs sewn together along the outline of (x, z) points and filled."""
        line = np.array(outline, float)
        x, z = line.T
        if (x * np.roll(z, -1) - np.roll(x, -1) * z).sum() < 0:
            line = line[::-1]
        corners, middle = len(line), line.mean(0)
        rings = np.radians((-68, -45, -22, 0, 22, 45, 68))
        vertices = []
        for lean in rings:
            p = middle + (line - middle) * np.cos(lean)**.8
            vertices.append(np.stack([p[:, 0], np.full(corners, np.sin(lean) * thickness / 2), p[:, 1]], 1))
        vertices = np.concatenate(vertices + [vec((middle[0], -thickness / 2, middle[1]),
                                                  (middle[0], thickness / 2, middle[1]))])
        k = np.arange(corners)
        next_k, last, pole = (k + 1) % corners, (len(rings) - 1) * corners, np.full(corners, len(vertices) - 2)
        faces = [np.stack([r + corners + k, r + corners + next_k, r + next_k, r + k],
                          1) for r in range(0, last, corners)]
        faces += [np.stack([k, next_k, pole, pole], 1), np.stack([last + next_k, last + k, pole + 1, pole + 1], 1)]
        faces = np.concatenate(faces)
        self.piece(vertices, _bent_normals(vertices, faces, vertices), vertices[:, [0, 2]], faces, colour, material,
                   place)

    def surface(self, corner, across, up, colour="#FFFFFF", material=WOOD, cut_every=0.15, holes=(), place=None,
                smooth=False, shaded_as=None):
        """A flat rectangle, for walls and floors: from a corner along two vectors, texture coordinates in metres.
        Seen from the side where `across` leads right and `up` leads up. holes: (left, bottom, right, top) in metres.
        smooth: for what children paint. Its edge lies half in the next wall and half in the light, which showed as
        scallops on plain paint: light is looked for a little inside."""
        corner, across, up = vec(*corner), vec(*across), vec(*up)
        width, height = np.linalg.norm(across), np.linalg.norm(up)

        def cuts(length, edges):
            even = np.linspace(0, length, max(1, int(np.ceil(length / cut_every))) + 1)
            return np.unique(np.round(np.concatenate([even, edges]), 5))

        us = cuts(width, [x for hole in holes for x in (hole[0], hole[2])])
        vs = cuts(height, [y for hole in holes for y in (hole[1], hole[3])])
        u, v = [grid.ravel() for grid in np.meshgrid(us, vs, indexing="ij")]
        vertices = corner + np.outer(u / width, across) + np.outer(v / height, up)
        rows, faces = len(vs), []
        for i in range(len(us) - 1):
            for j in range(rows - 1):
                x, y = (us[i] + us[i + 1]) / 2, (vs[j] + vs[j + 1]) / 2
                if not any(left < x < right and bottom < y < top for left, bottom, right, top in holes):
                    faces.append((i * rows + j, (i + 1) * rows + j, (i + 1) * rows + j + 1, i * rows + j + 1))
        normal = normalised(np.cross(across, up))
        inside = 0.006 if smooth else 0
        lit_at = corner + (np.outer(np.clip(u, inside, width - inside) / width, across) +
                           np.outer(np.clip(v, inside, height - inside) / height, up))
        self.piece(vertices, np.tile(normal, (len(vertices), 1)), np.stack([u, v], 1), faces, colour, material, place,
                   lit_at=lit_at if smooth else None, shaded_as=shaded_as)

    def build(self, name, floor=True, pivot=(0, 0, 0), parent=None, rays=40):
        """One object of a prop. It is lit live by the game, so its vertices hold the paint, and in alpha how open
        they lie. floor: it stands on something that keeps light from below away.
        pivot, parent: a moving part (a door, a lid) turns about its pivot and hangs below the object it belongs to."""
        openness = self._openness(self._surroundings(floor), 0.5, rays)
        thing = self._object(name, np.column_stack([np.concatenate(self._colours), 0.25 + 0.75 * openness]), pivot)
        if parent:
            thing.parent = parent
            thing.location = vec(*pivot) - vec(*parent.matrix_world.translation)
        bpy.context.view_layer.update()
        return thing

    def build_room(self, name, lamps=(), shade="#8E6A5C", sky="#FFFFFF", front="#FFFFFF", rays=32):
        """A room carries its light: paint times openness, with warm creases, plus the pools of its lamps, each
        (position, colour, strength, reach in metres). sky: the light everywhere, darker for dusk; front: the light on the
        frame, which stands outside."""
        vertices, normals = self._joined()
        surroundings = self._surroundings(False)
        openness = self._openness(surroundings, 0.55, rays)[:, None]
        light = (linear(rgb(shade)) * (1 - openness) * 1.3 + openness)
        light *= mix(linear(rgb(front)), linear(rgb(sky)), smooth_step(-0.03, 0.15, vertices[:, 1]))
        for position, colour, strength, reach in lamps:
            light += surroundings.lamp(self._joined_lit_at(), normals, position, colour, strength, reach)
        light = np.where(light > 0.8, 0.8 + 0.6 * (1 - np.exp(-(light - 0.8) / 0.6)), light)     # soft shoulder
        light = np.where(self._shining()[:, None], self._glow(normals), light)
        colours = np.clip(np.concatenate(self._colours) * light, 0, 1)
        if self.front_only:
            self._drop_backs(vertices)
        self._thin_out(vertices, colours)
        return self._object(name, np.column_stack([colours, np.ones(len(colours))]))

    def _thin_out(self, vertices, colours):
        """Leaves out what nobody could tell from what remains: see thrift.py."""
        triangles = [((face[0], *face[k:k + 2]), material) for face, material in zip(self._faces, self._materials)
                     for k in range(1, len(face) - 1)]
        triangles, materials = [list(column) for column in zip(*triangles)]
        wholes, shaded = np.concatenate(self._wholes), np.concatenate(self._shaded)
        unlit = self._shining()                                              # nobody sees their normals
        triangles, materials = thinned(vertices, np.where(unlit[:, None], 0, shaded), self._texture_places(), colours,
                                       wholes, triangles, materials)
        if self.cameras:
            large = {whole for whole in np.unique(wholes) if np.ptp(vertices[wholes == whole], axis=0).max() > .45}
            hiding = [material in (WOOD, GLAZE, "wall", "floor") and wholes[triangle[0]] in large
                      for triangle, material in zip(triangles, materials)]      # what is small or of cloth may sway
            kept = seen(vertices, triangles, materials, hiding, self.cameras, ("wall", "floor"), (PAPER,))
            triangles, materials = ([entry for entry, keep in zip(rows, kept) if keep] for rows in (triangles, materials))
        self._faces, self._materials = triangles, materials

    def _drop_backs(self, vertices, limit=0.75):
        """Leaves out faces that a camera within 48 degrees of straight ahead never sees."""
        ends = np.array([(face[0], face[2], face[1], face[-1]) for face in self._faces])
        normals = normalised(np.cross(vertices[ends[:, 1]] - vertices[ends[:, 0]],
                                      vertices[ends[:, 3]] - vertices[ends[:, 2]]))
        seen = normals[:, 1] < limit
        self._faces = [face for face, keep in zip(self._faces, seen) if keep]
        self._materials = [material for material, keep in zip(self._materials, seen) if keep]

    def _joined(self):
        return np.concatenate(self._vertices), np.concatenate(self._normals)

    def _joined_lit_at(self):
        return np.concatenate([v if lit_at is None else lit_at for v, lit_at in zip(self._vertices, self._lit_at)])

    def _openness(self, surroundings, reach, rays):
        places, normals = self._joined_lit_at(), np.concatenate(self._normals)
        return np.where(self._shining(), 1, surroundings.openness(places, normals, reach, rays))

    def _glow(self, normals):
        """What shines is brightest where it looks at the viewer, and warm towards its rim: else balls would be discs."""
        is_glow = np.concatenate([np.full(len(v), m == GLOW) for v, m in zip(self._vertices, self._piece_materials)])
        turned_away = 1 - np.clip(normals @ normalised(vec(0, -1, .12)), 0, 1)
        return 1 - (is_glow * turned_away**1.4)[:, None] * vec(.30, .56, .68)

    def _shining(self):
        return np.concatenate([np.full(len(v), brings_its_light(m)) for v, m in zip(self._vertices, self._piece_materials)])

    def _surroundings(self, floor):
        """What keeps light away. Paper lies flat, glass lets it through."""
        solid = [face for i, (face, material) in enumerate(zip(self._faces, self._materials))
                 if material not in (PAPER, GLASS) and i not in self._flat]
        return Surroundings(np.concatenate(self._vertices), solid, floor)

    def _texture_places(self):
        textured = np.concatenate([np.full(len(v), has_texture(m)) for v,
                                   m in zip(self._vertices, self._piece_materials)])
        return np.concatenate(self._uv) * textured[:, None]

    def _object(self, name, colours, pivot=(0, 0, 0)):
        vertices, normals = np.concatenate(self._vertices) - vec(*pivot), np.concatenate(self._shaded)
        uv = self._texture_places()
        used = list(dict.fromkeys(self._materials))

        # Pieces share no vertices, but many of theirs are equal.
        rows = np.round(np.column_stack([vertices, normals, uv, colours]), 5)
        _, first, same = np.unique(rows, axis=0, return_index=True, return_inverse=True)
        faces = [tuple(dict.fromkeys(same[list(face)].tolist())) for face in self._faces]
        whole = [i for i, face in enumerate(faces) if len(face) > 2]
        thing = mesh_object(name, vertices[first], [faces[i] for i in whole], normals[first], uv[first],
                            [material_named(m) for m in used], [used.index(self._materials[i]) for i in whole])
        set_vertex_colours(thing, colours[first])
        thing.location = pivot
        return thing


def _bent_normals(vertices, faces, old):
    found = np.zeros_like(vertices)
    diagonals = np.cross(vertices[faces[:, 2]] - vertices[faces[:, 0]], vertices[faces[:, 3]] - vertices[faces[:, 1]])
    for corner in range(4):
        np.add.at(found, faces[:, corner], diagonals)
    length = np.linalg.norm(found, axis=1, keepdims=True)
    return np.where(length > 1e-12, found / (length + 1e-15), old)
