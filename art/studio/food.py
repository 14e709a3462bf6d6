"""Food is modelled once, and the same function makes its slice and both of them cooked:

    @food
    def apple(kit):
        side = curve([(0, .014), (.068, .040), (.058, .126), (0, .108)], 4)
        if kit.cut:
            kit.halved(side, BERRY)
            kit.face(side, .9, CREAM)
        else:
            kit.turned(side, 26, 0, BERRY, RUBBER)

makes apple, apple_slice, apple_cooked and apple_slice_cooked. What is cooked turns golden and slumps a little by
itself; honey or butter on top says that it is good now. Only whole food lies in a tray and has a picture."""
from contextlib import contextmanager
import numpy as np
from .colours import BERRY, LEAF, WALNUT, rgb
from .materials import FELT, GLAZE, RUBBER
from .maths import mix, vec
from .models import model, prop
from .tile_picture import FRONT
from .wood import Kit, at, curve, heart, leaf

CARAMEL, HONEY_SAUCE, BUTTER, CHOCOLATE = "#B4672B", "#F09A22", "#FFE27A", "#7A4632"
DOUGH, BAKED, CREAM_TOP = "#FBE9C8", "#DDA25E", "#FFF8EC"
GOLDEN = rgb("#BE6E2A")
AS_IT_IS = {LEAF, CARAMEL, HONEY_SAUCE, BUTTER, CHOCOLATE}          # colours that no heat changes


def golden(colour, toast):
    """What heat makes of it. Greens stay fresh."""
    colour = rgb(colour)
    green = np.clip((colour[..., 1] - np.maximum(colour[..., 0], colour[..., 2])) * 6, 0, 1)
    return mix(colour, GOLDEN, toast * (1 - .75 * green))


def back_quarter(points, faces):
    """Pushes everything into the quarter round +y, and drops what has no part in it."""
    turn, far = np.arctan2(points[:, 0], points[:, 1]), np.hypot(points[:, 0], points[:, 1])
    outside = (np.abs(turn) > np.pi / 4 + 1e-6) | (far < 1e-9)
    turn = np.clip(turn, -np.pi / 4, np.pi / 4)
    pushed = np.stack([np.sin(turn) * far, np.cos(turn) * far, points[:, 2]], 1)
    a, b, c, d = (pushed[faces[:, i]] for i in range(4))
    area = np.linalg.norm(np.cross(c - a, d - b), axis=1) + np.linalg.norm(np.cross(b - a, c - a), axis=1)
    return pushed, faces[~outside[faces].all(1) & (area > 1e-9)]


def food(recipe=None, view=FRONT, lean=0):
    if recipe is None:
        return lambda function: food(function, view, lean)
    for ending, cut, cooked in (("", False, False), ("_slice", True, False), ("_cooked", False, True),
                                ("_slice_cooked", True, True)):
        def make(name=recipe.__name__ + ending, cut=cut, cooked=cooked):
            kit = FoodKit(cut, cooked)
            recipe(kit)
            return kit.built(name)
        make.__name__, make.__module__ = recipe.__name__ + ending, recipe.__module__
        model(make) if ending else prop(make, view=view, lean=lean)
    return recipe


def dish(recipe=None, raw=False, tray=None, without=()):
    """What is made of food: recipe(kit) again. raw: there is also NAME_raw, which is pale until it has been in the
    oven; kit.dough is the colour of both. tray: from where its picture is taken, if it lies in one; without: parts that
    it does not have yet when it comes out of there."""
    if recipe is None:
        return lambda function: dish(function, raw, tray, without)
    for ending in ("_raw", "") if raw else ("",):
        def make(name=recipe.__name__ + ending, cooked=not ending):
            kit = FoodKit()
            kit.dough = BAKED if cooked else DOUGH
            recipe(kit)
            return kit.built(name)
        make.__name__, make.__module__ = recipe.__name__ + ending, recipe.__module__
        prop(make, view=tray, without=without) if tray and not ending else model(make)
    return recipe


class FoodKit(Kit):
    def __init__(self, cut=False, cooked=False):
        super().__init__()
        self._parts = {}
        self.cut, self.cooked = cut, cooked
        self.toast = .38 if cooked else 0               # how golden heat makes it
        self._halving = self._quartering = False

    def piece(self, vertices, normals, uv, faces, colour="#FFFFFF", *rest, **named):
        """colour may also be a function of the points."""
        faces = np.asarray(faces)
        if self._quartering:
            vertices, faces = back_quarter(np.asarray(vertices, float), faces)
            used, faces = np.unique(faces, return_inverse=True)
            vertices, normals, uv, faces = vertices[used], np.asarray(normals)[used], np.asarray(uv)[used], faces.reshape(-1, 4)
        if self._halving:                                           # nobody sees what lies before the cut
            faces = faces[(np.asarray(vertices)[faces][:, :, 1] > 1e-6).any(1)]
        if callable(colour):
            colour = colour(np.asarray(vertices))
        if not (isinstance(colour, str) and colour in AS_IT_IS):
            colour = golden(colour, self.toast)
        super().piece(vertices, normals, uv, faces, colour, *rest, **named)

    def cutout_uv(self, vertices, out, half):
        """Crust has its pattern on thick rims too."""
        uv = super().cutout_uv(vertices, out, half).copy()
        if half > .0124:
            uv[:len(out)] += out * (vertices[:len(out), 1:2] + half)
        return uv

    def part(self, name):
        """A node of its own, for what the game colours or hides: `Topping`, `Icing`."""
        if name not in self._parts:
            self._parts[name] = FoodKit(self.cut, self.cooked)
            self._parts[name]._places = self._places
        return self._parts[name]

    def built(self, name):
        """Stands on its origin, whatever way it leans."""
        kits = [self, *self._parts.values()]
        points = np.concatenate([v for kit in kits for v in kit._vertices])
        low, high = points.min(0), points.max(0)
        middle = vec((low[0] + high[0]) / 2, (low[1] + high[1]) / 2, low[2])
        slump = vec(1.05, 1.05, .92) if self.cooked else vec(1, 1, 1)
        for kit in kits:
            kit._vertices = [np.round((v - middle) * slump, 9) + 0.0 for v in kit._vertices]
        root = self.build("".join(word.capitalize() for word in name.split("_")))
        return [root] + [kit.build(part, floor=False, parent=root) for part, kit in self._parts.items()]

    def turned(self, profile, sides=20, *rest, **named):
        """Sauce hides much of what is cooked."""
        super().turned(profile, round(sides * .7) if self.cooked and sides > 14 else sides, *rest, **named)

    # ---- cut ----

    def halved(self, profile, colour, sides=20, bend=None, material=RUBBER):
        """The back half of a turned shape. Its flat side looks at the viewer."""
        def flat(points):
            points = bend(points) if bend else points
            return np.stack([points[:, 0], np.maximum(points[:, 1], 0), points[:, 2]], 1)
        self._halving = True
        self.turned(profile, sides, 0, colour, material, bend=flat)
        self._halving = False
        side = np.array([point for point in profile if point[0] > 1e-4])
        self.cutout(np.concatenate([side, side[::-1] * (-1, 1)]), .001, 0, colour, material, glued=True)

    def face(self, profile, size, colour, depth=.004, material=RUBBER, up=0):
        """What a cut through the middle of a turned shape shows. size: of its outline; the smaller ones lie deeper in
        the fruit, so they get a larger depth."""
        side = np.array([point for point in profile if point[0] > 1e-4])
        outline = np.concatenate([side, side[::-1] * (-1, 1)])
        middle = vec(0, (side[:, 1].min() + side[:, 1].max()) / 2)
        self.cutout((outline - middle) * size + middle + vec(0, up), .004, .0015,
                    colour, material, place=at(y=-depth), glued=True)

    @contextmanager
    def quartered(self):
        """Of all that is made meanwhile only the back quarter is left. Its tip is towards the viewer."""
        self._quartering = True
        yield
        self._quartering = False

    def quarter(self, profile, colour, crumb, sides=40, material=FELT):
        """A quarter of a turned shape, with both sides of the cut."""
        with self.quartered():
            self.turned(profile, sides, 0, colour, material)
        for side in (-1, 1):
            self.cut_side(profile, side, crumb, material)

    def cut_side(self, outline, side, colour, material=FELT):
        """outline: (distance from the tip, height), from below and back along the top. side: -1 left, 1 right."""
        line, slant = np.array(outline, float), np.sqrt(.5)
        k = np.arange(1, len(line) - 1)
        faces = np.stack([0 * k, k, k + 1, k + 1], 1)
        self.piece(np.stack([side * line[:, 0] * slant, line[:, 0] * slant, line[:, 1]], 1),
                   np.tile(vec(side * slant, -slant, 0), (len(line), 1)), line, faces[:, ::side], colour, material)

    def pips(self, places, colour="#6B3F2E", size=.007, y=-.008):
        for x, z, lean in places:
            self.turned([(size, 0), (size * .7, size * .6), (0, size * .8)], 7, 0, colour, GLAZE,
                        place=at(x, y, z, turn_x=90, turn_y=lean, scale=(.7, 1.5, 1)))

    def disc(self, radius, thickness, colour, sides=24, material=RUBBER, bend=None, place=None):
        """A thick slice that lies flat."""
        edge = min(thickness * .35, .012)
        self.turned([(0, 0), (radius - edge, 0), (radius, edge), (radius, thickness - edge), (radius - edge, thickness),
                     (0, thickness)], sides, 0, colour, material, bend=bend, place=place)

    # ---- cooked ----

    def coat(self, profile, length, colour=HONEY_SAUCE, drips=5,
             depth=.55, thickness=.006, material=RUBBER, place=None):
        """Sauce or icing that runs down a turned shape from its top. length: how far its drips get, along the side."""
        line = np.array([vec(*point) for point in profile])[::-1]
        way = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(line, axis=0), axis=1))])
        slope = np.gradient(line, axis=0)
        out = np.stack([-slope[:, 1], slope[:, 0]], 1) / (np.linalg.norm(slope, axis=1, keepdims=True) + 1e-9)
        sides = drips * 6
        turn, drip = np.arange(sides) * 2 * np.pi / sides, np.arange(sides) / 6
        strength = .70 + .30 * np.sin(2.4 * np.floor(drip) + 1)
        reach = length * (1 - depth + depth * strength * np.sqrt(1 - (2 * (drip % 1) - 1)**2))
        # A few straight lines have corners, which must stay covered; then only what hangs below them drips.
        corners = [s for s in way[1:] if s < reach.min() * .98] if len(line) < 6 else []
        start = corners[-1] if corners else 0
        rows = [(0 * reach + s, 1) for s in corners]
        rows += [(start + along * (reach - start), height)
                 for along, height in ((.30, 1), (.64, 1.05), (.92, .95), (1, .2), (.97, -.6))[len(corners) // 2:]]
        vertices = [[[0, 0, line[0][1] + out[0][1] * thickness]]]
        for s, height in rows:
            r, z, out_r, out_z = (np.interp(s, way, values) for values in (*line.T, *out.T))
            r, z = r + out_r * thickness * height, z + out_z * thickness * height
            vertices.append(np.stack([r * np.cos(turn), r * np.sin(turn), z], 1))
        k = np.arange(sides)
        after = (k + 1) % sides
        faces = [np.stack([1 + k, 1 + after, 0 * k, 0 * k], 1)]
        for ring in range(len(vertices) - 2):
            above, below = 1 + ring * sides, 1 + (ring + 1) * sides
            faces.append(np.stack([below + k, below + after, above + after, above + k], 1))
        vertices = np.concatenate(vertices)
        self.piece(vertices, vertices, vertices[:, :2], np.concatenate(faces), colour, material, place, lambda p: p)

    def honey(self, size, place=None):
        """A heart of it on an upright face."""
        self.cutout(heart(size, 22), .016, .007, HONEY_SAUCE, RUBBER, place=place, glued=True)

    def pat(self, x, y, z, lean=-14, size=.040):
        """Butter on an upright face."""
        self.box((0, 0, 0), (size, .016, size), .007, BUTTER, GLAZE, steps=1,
                 skip="+y", place=at(x, y, z, turn_x=lean, turn_y=14))

    def butter(self, z, profile=None, length=.05):
        """A piece that melts on top."""
        if profile is not None:
            self.coat(profile, length, "#FBC94F", 5, thickness=.005)
        self.box((0, 0, z + .010), (.042, .042, .022), .007, BUTTER, GLAZE, skip="-z", place=at(turn_z=25))

    # ---- sweet ----

    def cherry(self, x, y, z, size=.022):
        line = curve([(0, 0), (size * .70, size * .22), (size, size * .95), (size * .68, size * 1.65), (0, size * 1.85)], 2)
        self.turned(line, 10, 0, BERRY, GLAZE, place=at(x, y, z))

    def cream(self, x, y, z, size=.030):
        """A curl of whipped cream."""
        self.turned([(size * .9, 0), (size, size * .3), (size * .62, size * .62), (size * .66, size * .85),
                     (size * .3, size * 1.25),
                     (0, size * 1.6)], 12, 0, CREAM_TOP, GLAZE, place=at(x, y, z))

    def eyes(self, x, y, z, size=.011, colour="#3B2320", lean=0):
        for side in (-1, 1):
            self.turned([(size, 0), (size * .85, size * .5), (0, size * .7)], 10, 0, colour, GLAZE,
                        place=at(side * x, y, z, turn_x=90 + lean, scale=(1, 1.25, 1)))
            self.turned([(size * .36, 0), (0, size * .25)], 6, 0, "#FFFFFF", GLAZE,
                        place=at(side * x - size * .3, y - size * .62, z + size * .45, turn_x=90 + lean))

    def smile(self, x, y, z, width=.030, colour="#3B2320"):
        line = [(x + np.cos(t) * width / 2, y, z - np.sin(t) * width * .42) for t in np.linspace(0, np.pi, 9)]
        self.tube(line, width * .11, 6, colour, GLAZE, smooth=0)

    # ---- green ----

    def stalk(self, z, lean=.015, material=GLAZE):
        self.tube([(0, 0, z - .025), (lean * .3, 0, z + .010), (lean, 0, z + .035)], .008, 6, WALNUT, material, smooth=2)

    def leaf(self, length, width, place, material=FELT):
        self.cutout(leaf(length, width), .012, 0 if self.cooked else .004, LEAF, material, place=place)


def standing(angle=-14):
    """Leans back a little, so that the cut shows from above too."""
    return at(turn_x=angle)

