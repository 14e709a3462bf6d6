"""Painting in 3D: colours are a function of points in space, asked once for every texel of an unwrapped mesh. So
nothing is unwrapped by hand, and no seam shows."""
import numpy as np
from scipy import ndimage
from .colours import rgb
from .maths import mix, smooth_step, vec

_random = np.random.default_rng(7).random((32, 32, 32)).astype(np.float32)


def noise(p, frequency):
    """Smooth random values 0..1 in space."""
    where = (np.asarray(p) * frequency) % 32
    return ndimage.map_coordinates(_random, where.T, order=1, mode="grid-wrap")


def clouds(p, frequency, octaves=4):
    """Noise with finer and finer detail."""
    weights = [0.5**i for i in range(octaves)]
    layers = [noise(p + i * 3.7, frequency * 2**i) * weight for i, weight in enumerate(weights)]
    return sum(layers) / sum(weights)


def plain(p, colour):
    return np.tile(rgb(colour), (len(p), 1))


def felt(colours, p):
    """Felt is never one flat colour: large soft stains and fine specks."""
    stains, specks = clouds(p, 28, 3) - 0.5, noise(p, 240) - 0.5
    return colours * (1 + 0.13 * stains + 0.10 * specks)[:, None]


def inlay(colours, distance, colour, where=1.0, edge=0.0035, groove=0.30):
    """A sewn-on patch where distance < 0, with a crisp rim and the darker groove of its seam."""
    patch = smooth_step(0.0012, -0.0012, distance) * where
    seam = smooth_step(edge * 1.6, edge * 0.3, np.abs(distance)) * where
    return mix(colours, rgb(colour), patch) * (1 - groove * seam)[:, None]


def stitches(colours, distance, along, colour, width=0.0030, pitch=0.020):
    """Dashes of thread along the line distance = 0; `along` measures metres on that line."""
    on_line = smooth_step(width, width * 0.5, np.abs(distance))
    dash = smooth_step(0.34, 0.28, np.abs((along / pitch) % 1 - 0.5))
    return mix(colours, rgb(colour), on_line * dash * 0.9)


def dots(p, ground, dot, spacing=0.021, radius=0.0048):
    """Printed cotton, seen from the front."""
    row = np.floor(p[:, 2] / spacing)
    x = (p[:, 0] / spacing + 0.5 * (row % 2)) % 1 - 0.5
    z = p[:, 2] / spacing % 1 - 0.5
    inside = smooth_step(radius * 1.15, radius * 0.85, np.hypot(x, z) * spacing)
    return mix(plain(p, ground), rgb(dot), inside)


def warm_creases(openness, strength=0.30):
    """Multiplies paint: creases go brown-red, never grey. Their darkness is in the vertices' alpha."""
    return 1 - (1 - openness)[:, None] * strength * vec(0.45, 1.0, 1.15)


class Texels:
    """The painted texels of an unwrapped mesh: where in space they lie. Colours for them become a picture.

        texels = Texels(thing, 512, openness)
        picture = texels.picture(plain(texels.positions, MINT))"""

    def __init__(self, thing, size, openness, worn=None):
        """openness: one value a vertex. `parts` is the material index of each texel's face.
        worn: where the vertices of a flat pattern come to lie; `worn` then says it of each texel."""
        mesh = thing.data
        mesh.calc_loop_triangles()
        count = len(mesh.loop_triangles)

        def read(collection, name, shape, kind=np.float64):
            values = np.empty(int(np.prod(shape)), kind)
            collection.foreach_get(name, values)
            return values.reshape(shape)

        uv = read(mesh.uv_layers.active.data, "uv", (len(mesh.loops), 2)) * size
        at_vertex = np.column_stack([read(mesh.vertices, "co", (len(mesh.vertices), 3)), openness])
        if worn is not None:
            at_vertex = np.column_stack([at_vertex, worn])
        loops = read(mesh.loop_triangles, "loops", (count, 3), np.int32)
        corners = read(mesh.loop_triangles, "vertices", (count, 3), np.int32)
        part_of = read(mesh.loop_triangles, "material_index", (count,), np.int32)

        values, parts = np.zeros((size, size, at_vertex.shape[1])), np.zeros((size, size), int)
        self._painted = np.zeros((size, size), bool)
        for loop, corner, part in zip(loops, corners, part_of):
            a, b, c = uv[loop]
            x0, y0 = np.floor(np.min([a, b, c], 0) - 1).astype(int).clip(0, size - 1)
            x1, y1 = np.ceil(np.max([a, b, c], 0) + 1).astype(int).clip(0, size)
            area = (b[0] - a[0]) * (c[1] - a[1]) - (c[0] - a[0]) * (b[1] - a[1])
            if abs(area) < 1e-9:
                continue
            x, y = np.meshgrid(np.arange(x0, x1) + 0.5, np.arange(y0, y1) + 0.5)
            second = ((x - a[0]) * (c[1] - a[1]) - (c[0] - a[0]) * (y - a[1])) / area
            third = ((b[0] - a[0]) * (y - a[1]) - (x - a[0]) * (b[1] - a[1])) / area
            first = 1 - second - third
            inside = (first > -0.02) & (second > -0.02) & (third > -0.02)
            shares = np.stack([first[inside], second[inside], third[inside]], 1)
            values[y0:y1, x0:x1][inside] = shares @ at_vertex[corner]
            parts[y0:y1, x0:x1][inside] = part
            self._painted[y0:y1, x0:x1] |= inside
        self.positions = values[self._painted][:, :3]
        self.openness = np.clip(values[self._painted][:, 3], 0, 1)
        self.worn = values[self._painted][:, 4:]
        self.parts = parts[self._painted]

    def picture(self, colours):
        """(size, size, 3), bottom row first; gaps take the colour of the nearest texel, so that seams don't show."""
        picture = np.zeros((*self._painted.shape, 3))
        picture[self._painted] = colours
        nearest = ndimage.distance_transform_edt(~self._painted, return_distances=False, return_indices=True)
        return picture[nearest[0], nearest[1]]
