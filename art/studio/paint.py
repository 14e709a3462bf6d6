"""Painting in 3D: a painter is a function (points, normals) -> sRGB colours. `bake` asks it once for every
texel, so there is no unwrapping by hand and no seam."""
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


def inlay(colours, distance, colour, where=1.0, edge=0.0035):
    """A sewn-on patch where distance < 0, with a crisp rim and the darker groove of its seam."""
    patch = smooth_step(0.0012, -0.0012, distance) * where
    groove = smooth_step(edge * 1.6, edge * 0.3, np.abs(distance)) * where
    return mix(colours, rgb(colour), patch) * (1 - 0.30 * groove)[:, None]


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


def occlusion(shape, p, normals, reach=0.12):
    """How open a point lies, 0..1, read from the distance field for free."""
    covered = 0
    for i in range(1, 6):
        step = reach * i / 5
        covered = covered + (step - np.minimum(shape(p + normals * step), step)) / step * 0.5 ** (i * 0.35)
    return np.clip(1 - covered / 3.0, 0, 1)


def warm_creases(openness, strength=0.22):
    """Multiplies paint: creases go brown-red, never grey. The darkness itself is in the vertices' alpha."""
    return 1 - (1 - openness)[:, None] * strength * vec(0.55, 1.0, 1.15)


def bake(mesh_object, painter, size, slot=0):
    """The texture of one material of an unwrapped mesh: array (size, size, 3), bottom row first."""
    mesh = mesh_object.data
    mesh.calc_loop_triangles()
    triangles = len(mesh.loop_triangles)

    def read(collection, name, shape, kind=float):
        values = np.empty(int(np.prod(shape)), kind)
        collection.foreach_get(name, values)
        return values.reshape(shape)

    uv = read(mesh.uv_layers.active.data, "uv", (len(mesh.loops), 2)) * size
    position = read(mesh.vertices, "co", (len(mesh.vertices), 3))
    normal = read(mesh.vertices, "normal", (len(mesh.vertices), 3))
    loops = read(mesh.loop_triangles, "loops", (triangles, 3), np.int32)
    corners = read(mesh.loop_triangles, "vertices", (triangles, 3), np.int32)
    slots = read(mesh.loop_triangles, "material_index", (triangles,), np.int32)

    positions, normals = np.zeros((size, size, 3)), np.zeros((size, size, 3))
    painted = np.zeros((size, size), bool)
    for loop, corner in zip(loops[slots == slot], corners[slots == slot]):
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
        weights = np.stack([first[inside], second[inside], third[inside]], 1)
        positions[y0:y1, x0:x1][inside] = weights @ position[corner]
        normals[y0:y1, x0:x1][inside] = weights @ normal[corner]
        painted[y0:y1, x0:x1] |= inside

    picture = np.zeros((size, size, 3))
    picture[painted] = painter(positions[painted], normals[painted])
    nearest = ndimage.distance_transform_edt(~painted, return_distances=False, return_indices=True)
    return picture[nearest[0], nearest[1]]
