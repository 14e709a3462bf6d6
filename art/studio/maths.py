"""Small numeric helpers. Points are arrays of shape (count, 3); z is up, the viewer looks along +y."""
import numpy as np


def vec(*values):
    return np.array(values, float)


def smooth_step(start, end, x):
    """0 before start, 1 after end, an S in between. start may be the larger one."""
    t = np.clip((x - start) / (end - start), 0, 1)
    return t * t * (3 - 2 * t)


def mix(a, b, share):
    """Blends two colours (or rows of colours); share has one value for each row."""
    share = np.asarray(share, float)[..., None]
    return a * (1 - share) + b * share


def normalised(vectors):
    return vectors / (np.linalg.norm(vectors, axis=-1, keepdims=True) + 1e-12)


def rotation(axis, degrees):
    """3x3 matrix turning column vectors about 'x', 'y' or 'z'."""
    angle = np.radians(degrees)
    c, s = np.cos(angle), np.sin(angle)
    if axis.lower() == "x":
        return np.array([[1, 0, 0], [0, c, -s], [0, s, c]])
    if axis.lower() == "y":
        return np.array([[c, 0, s], [0, 1, 0], [-s, 0, c]])
    return np.array([[c, -s, 0], [s, c, 0], [0, 0, 1]])


def catmull_rom(points, position):
    """The smooth curve through rows of numbers, at position 0..1."""
    points = np.asarray(points, float)
    before = 2 * points[0] - points[1]
    after = 2 * points[-1] - points[-2]
    padded = np.concatenate([[before], points, [after]])
    spans = len(points) - 1
    span = min(int(position * spans), spans - 1)
    u = position * spans - span
    a, b, c, d = padded[span:span + 4]
    return 0.5 * (2 * b + (c - a) * u + (2 * a - 5 * b + 4 * c - d) * u**2 + (3 * b - a - 3 * c + d) * u**3)
