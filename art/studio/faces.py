"""Faces. Every feature is a patch described in the face plane (x, z, height above the head) and laid on the head along
y. A mood is the same patch with other numbers: nothing is sculpted.

Coordinates are relative to the middle of the head."""
import numpy as np
from mathutils.bvhtree import BVHTree
from .colours import linear, rgb
from .maths import mix, smooth_step
from .shapes import normals
from .sweep import vertex_normals

MOODS = ("blink", "smile", "open", "surprised", "sad")      # morph targets, besides the resting face
EYES, THREAD = 0, 1                                         # materials: glossy and embroidered
WHITE, PUPIL = "#FFFDF8", "#1D1318"


def lash_line(z, height, u):
    """Where the lids of an eye meet; u: -1 to 1 across it."""
    return z - height * (.20 + .34 * np.clip(1 - u * u, 0, 1)**.75)


def eye_outlines(u, v, side):
    """Where places of the unit disc lie in each mood: cheeks push a glad eye up, a sad one droops outwards."""
    from_top, outwards = (1 - v) / 2, (1 + u * side) / 2
    return {"rest": (u, v),
            "smile": (u * 1.06, v + .72 * (1 - u * u) * from_top**1.5),
            "surprised": (u * 1.16, v * 1.24 + .06),
            "sad": (u, v - (.10 + .62 * outwards) * np.clip(v, 0, 1))}


class Face:
    def __init__(self, skull, vertices, quads):
        """The head as a distance function, and its mesh: patches lie on the mesh, which is flatter in places."""
        self._skull = skull
        self._mesh = BVHTree.FromPolygons([tuple(v) for v in vertices], [tuple(int(i) for i in q) for q in quads])
        self._count = 0
        self.points, self.normals, self.colours, self.faces, self.materials = [], [], [], [], []
        self.moods = {mood: [] for mood in MOODS}
        self.bones = []                                     # (share of the jaw, share of the left eye, of the right)

    def joined(self):
        """Points, normals, linear colours, {mood: points}, bone shares."""
        points = np.concatenate(self.points)
        moods = {mood: points + np.concatenate(moved) for mood, moved in self.moods.items()}
        return points, np.concatenate(self.normals), np.concatenate(self.colours), moods, np.concatenate(self.bones)

    def patch(self, states, faces, colour, material=THREAD, jaw=0.0, eye=0):
        """states: {'rest': (x, z, height), mood: (x, z, height), ...}; moods left out look like rest.
        colour: one, or one a point. jaw: how far the patch moves with the jaw. eye: 1 left, -1 right."""
        points, normal = self._laid_on_head(*states["rest"])
        corners = np.array([face[:3] for face in faces])
        a, b, c = (points[corners[:, i]] for i in range(3))
        if (np.cross(b - a, c - a) * normal[corners[:, 0]]).sum() < 0:       # mirrored patches turn inside out
            faces = [face[::-1] for face in faces]
        self.faces += [tuple(i + self._count for i in face) for face in faces]
        self.materials += [material] * len(faces)
        self.points.append(points)
        round_faces = np.array([(*face, face[-1])[:4] for face in faces])
        self.normals.append(vertex_normals(points, round_faces))
        self.colours.append(linear(np.broadcast_to(rgb(colour), (len(points), 3))))
        for mood in MOODS:
            moved = self._laid_on_head(*states[mood])[0] - points if mood in states else np.zeros_like(points)
            self.moods[mood].append(moved)
        shares = np.zeros((len(points), 3))
        shares[:, 0] = jaw
        if eye:
            shares[:, 1 if eye > 0 else 2] = 0.5           # a turning eye slides over the felt
        self.bones.append(shares)
        self._count += len(points)

    def _laid_on_head(self, x, z, height):
        x, z, height = np.broadcast_arrays(np.asarray(x, float), z, height)
        points = np.stack([x, np.full_like(x, -0.6), z], 1)
        for point in points:
            hit = self._mesh.ray_cast(tuple(point), (0, 1, 0))[0]
            if hit is None:
                raise ValueError(f"a face patch reaches beyond the head at x {point[0]:.3f}, z {point[2]:.3f}")
            point[1] = hit.y
        normal = normals(self._skull, points)
        return points + normal * height[:, None], normal

    # ---- features ----

    def eye(self, side, x, z, width, height, iris, bulge=.018):
        """An oval near-black dome, warm at its lower rim, with two highlights that are part of the shape: they
        never depend on the lights, and lie on the same side in both eyes."""
        x = x * side
        u, v, r, faces = disc(5, 20)
        dome = np.sqrt(np.clip(1 - r * r, 0, 1))
        glow = smooth_step(.30, .80, r) * smooth_step(.30, -.85, v)
        colour = mix(np.tile(rgb(PUPIL), (len(u), 1)), rgb(iris), glow * .95)
        colour = colour * (1 - .55 * smooth_step(.86, 1, r))[:, None]

        def laid(u, v, lift):
            """Places on the unit disc, in every mood."""
            states = {mood: (x + width * a, z + height * b, lift) for mood, (a, b) in eye_outlines(u, v, side).items()}
            return {**states, "blink": (x + width * u, lash_line(z, height, u), 0 * u - .006)}

        self.patch(laid(u, v, dome * bulge - .003), faces, colour, EYES, eye=side)
        for middle_u, middle_v, size, rings in ((-.34, .40, .28, 2), (.32, -.38, .125, 1)):
            u, v, r, faces = disc(rings, 10)
            u, v = middle_u + u * size, middle_v + v * size * width / height
            lift = np.sqrt(1 - u * u - v * v) * bulge - .0008 + .0016 * (1 - r * r)
            self.patch(laid(u, v, lift), faces, WHITE, EYES, eye=side)
        self._shut_eye(side, x, z, width, height)
        if side > 0:
            self._tear(x + width * .55, z - height - .016)

    def _tear(self, x, z):
        """Waits deep in the felt, so that only a doll that is wholly sad cries."""
        u, v, r, faces = disc(2, 10)
        drop = x + .017 * u * (1 - .75 * np.clip(v, 0, 1)), z + .019 * v + .012 * np.clip(v, 0, 1)**2
        dome = .007 * np.sqrt(np.clip(1 - r * r, 0, 1)) + .002
        colours = mix(np.tile(rgb("#DDF3FF"), (len(u), 1)), rgb("#58B4EE"), r)
        self.patch({"rest": (*drop, dome - .045), "sad": (*drop, dome)}, faces, colours, EYES)

    def _shut_eye(self, side, x, z, width, height, colour="#3A2228"):
        """A line of lashes that waits in the felt; it comes up while a blink lets the eye sink. With a smile it arches
        the other way."""
        columns = 13
        u, across = np.repeat(np.linspace(-1, 1, columns), 3), np.tile([-1, 0, 1], columns)
        thickness = across * (.0052 - .0034 * u * u)
        hanging, arched = lash_line(z, height, u) + thickness, 2 * z - lash_line(z, height, u) - height * .45 + thickness
        places, padding = x + width * 1.08 * u, .003 * (across == 0)
        faces = [(3 * i + j, 3 * i + j + 1, 3 * i + j + 4, 3 * i + j + 3) for i in range(columns - 1) for j in range(2)]
        self.patch({"rest": (places, hanging, padding - .009), "smile": (places, arched, padding - .009),
                    "blink": (places, hanging, padding + .002)}, faces, colour, eye=side)

    def stroke(self, line, states, width=.0035, colour="#5A4038", points=9, taper=.6, material=THREAD):
        """A little padded thread. line(t, **state) -> (x, z) for t in -1..1; states: {'rest': {}, mood: {...}}."""
        t = np.repeat(np.linspace(-1, 1, points), 5)
        across = np.tile([-1, -.6, 0, .6, 1], points)
        faces = [(5 * i + j, 5 * i + j + 1, 5 * i + j + 6, 5 * i + j + 5) for i in range(points - 1) for j in range(4)]

        def laid(state):
            x, z = line(t, **state)
            next_x, next_z = line(t + .01, **state)
            dx, dz = next_x - x, next_z - z
            length = np.hypot(dx, dz) + 1e-9
            half = width * (1 - taper * np.abs(t)**3)
            return (x - dz / length * across * half, z + dx / length * across * half,
                    width * np.sqrt(1 - across**2 * .999) * (1 - .7 * np.abs(t)**4) - .0008)

        self.patch({mood: laid(state) for mood, state in states.items()}, faces, colour, material)

    def brows(self, x=.108, z=.062, length=.031, arch=.011, tilt=-.006, width=.0048, colour="#7A543C"):
        """They slope down outwards; the other way round a doll looks angry."""
        def line(t, side, lift=0.0, bend=1.0, lean=0.0):
            return side * (x + length * t), z + lift - arch * t * t * bend + (tilt + lean) * t

        for side in (1, -1):
            moods = {"rest": {}, "surprised": dict(lift=.026, bend=1.6), "smile": dict(lift=.008, bend=1.3),
                     "sad": dict(lift=-.008, lean=-.014, bend=-.5)}
            self.stroke(line, {mood: dict(side=side, **state) for mood, state in moods.items()}, width, colour)

    def lashes(self, x, z, width, height, angles=(20, 44), colour="#4A2A30"):
        for side in (1, -1):
            for angle in angles:
                c, s = np.cos(np.radians(angle)), np.sin(np.radians(angle))

                def line(t, closed=0):
                    open_z = (height + .002 + .0082 * (t + 1)) * s
                    closed_z = -.020 - .011 * (t + 1)
                    return side * (x + (width + .001 + .0092 * (t + 1)) * c), z + open_z * (1 - closed) + closed_z * closed

                self.stroke(line, {"rest": {}, "blink": dict(closed=1)}, .0032, colour, 4)

    def mouth(self, z, width, curve=.010, lip=.0048, cat=0.0, opening=.056, colour="#5A3038"):
        """z: height of its corners' middle; curve: how far it hangs; cat: depth of the two arcs below a muzzle."""
        columns, inside = 17, 5                                # rows: upper thread, the dark inside, lower thread
        from_top = np.concatenate([[0, 0], np.linspace(0, 1, inside), [1, 1]])
        thread = np.concatenate([[1, .6], np.zeros(inside), [-.6, -1]])
        padded = np.concatenate([[0, .8], np.ones(inside), [.8, 0]])
        parted = np.concatenate([[0, 1.7], np.full(inside, 1.2), [1.7, 0]])
        rows = len(thread)
        t, row = np.repeat(np.linspace(-1, 1, columns), rows), np.tile(np.arange(rows), columns)
        round_ends = np.sqrt(np.clip(1.02 - t * t, 0, 1))

        def smile_line(hang, cat_depth):
            return z - hang * (1 - t * t) - cat_depth * np.abs(np.sin(np.pi * t)) + cat_depth * .6

        def shape(half_width, top, bottom):
            gap = smooth_step(.002, .012, top - bottom)
            height = lip * (padded[row] * (1 - gap) + parted[row] * gap) * (1 - .5 * t**6) - .0002
            across = top * (1 - from_top[row]) + bottom * from_top[row] + thread[row] * lip * round_ends
            return half_width * t, across, height

        rest, happy = smile_line(curve, cat), smile_line(curve * 1.9, cat * .7)
        sorry = smile_line(-.020, 0)
        middle = z - curve * .6
        states = {
            "rest": shape(width, rest, rest),
            "smile": shape(width * 1.15 + .012, happy + .004, happy - .026 * (1 - t * t)**.7),
            "open": shape(width * .70 + .016, smile_line(curve * .35 - .004, cat * .5), middle - opening * round_ends),
            "surprised": shape(.022, middle - .016 + .023 * round_ends, middle - .016 - .023 * round_ends),
            "sad": shape(width * .55 + .018, sorry - .026, sorry - .026),
        }
        faces = [(rows * i + j + 1, rows * i + j, rows * i + j + rows, rows * i + j + rows + 1)
                 for i in range(columns - 1) for j in range(rows - 1)]
        dark = (thread[row] == 0)[:, None]
        tongue = smooth_step(.60, .35, np.abs(t)) * smooth_step(.45, .75, from_top[row])
        colours = np.where(dark, mix(np.tile(rgb("#5B1F2B"), (len(t), 1)), rgb("#E88A8C"), tongue), rgb(colour))
        self.patch(states, faces, colours, jaw=.7 * from_top[row])

    def button(self, x, z, width, height, bulge, colour, outline=None, material=THREAD, rings=3, sides=14, moods=None):
        """A padded felt shape: nose, beak, star, tooth. outline(u, v) bends the unit disc.
        moods: {mood: (x, z, scale)}."""
        u, v, r, faces = disc(rings, sides)
        if outline:
            u, v = outline(u, v)
        dome = bulge * np.sqrt(np.clip(1 - r * r, 0, 1)) - .0015

        def laid(x, z, scale=1.0):
            return x + width * u * scale, z + height * v * scale, dome * scale if scale else dome * 0 - .01

        states = {"rest": laid(x, z), **{mood: laid(*place) for mood, place in (moods or {}).items()}}
        self.patch(states, faces, colour, material)


def disc(rings, sides):
    """The unit disc as rings around a middle point: x, y, radius, faces."""
    r = np.concatenate([[0], np.repeat((np.arange(rings) + 1) / rings, sides)])
    angle = np.concatenate([[0], np.tile(np.arange(sides) * 2 * np.pi / sides, rings)])
    faces = [(0, 1 + i, 1 + (i + 1) % sides) for i in range(sides)]
    for ring in range(rings - 1):
        inner, outer = 1 + ring * sides, 1 + (ring + 1) * sides
        faces += [(inner + i, outer + i, outer + (i + 1) % sides, inner + (i + 1) % sides) for i in range(sides)]
    return r * np.cos(angle), r * np.sin(angle), r, faces


def snout(u, v):
    """Wider above than below."""
    return u * (1 + .25 * v), v

