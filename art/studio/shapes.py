"""Soft solid shapes. A shape is a function of points that returns their distance to its surface,
negative inside; shapes melt into each other with `join`, and `mesh` makes even quads of the result."""
import numpy as np
from .maths import vec, rotation


def ellipsoid(p, centre, radii, axis=None, degrees=0):
    centre, radii = vec(*centre), vec(*radii)
    q = p - centre
    if axis:
        q = q @ rotation(axis, degrees)          # rows times R = R transposed: turns the shape, not the points
    near = np.linalg.norm(q / radii, axis=1)
    slope = np.linalg.norm(q / (radii * radii), axis=1) + 1e-9
    return near * (near - 1) / slope


def cone(p, start, end, start_radius, end_radius, squash=None):
    """A round cone with domed ends. squash multiplies space first: (1, 2, 1) makes it half as deep."""
    start, end = vec(*start), vec(*end)
    if squash is not None:
        squash = vec(*squash)
        p = start + (p - start) * squash
        end = start + (end - start) * squash
    along = end - start
    t = np.clip((p - start) @ along / (along @ along), 0, 1)
    distance = np.linalg.norm(p - start - t[:, None] * along, axis=1) - (start_radius + (end_radius - start_radius) * t)
    return distance if squash is None else distance / max(squash)


def rounded_box(p, centre, half_size, radius):
    q = np.abs(p - vec(*centre)) - vec(*half_size)
    return np.linalg.norm(np.maximum(q, 0), axis=1) + np.minimum(q.max(1), 0) - radius


def soft_min(a, b, softness):
    share = np.clip(0.5 + 0.5 * (b - a) / softness, 0, 1)
    return b * (1 - share) + a * share - softness * share * (1 - share)


def soft_max(a, b, softness):
    return -soft_min(-a, -b, softness)


def join(softness, *distances):
    """One plush form of several: the seams between them are filled over `softness` metres."""
    result = distances[0]
    for distance in distances[1:]:
        result = soft_min(result, distance, softness)
    return result


def gradient(shape, p, step=1e-3):
    columns = [shape(p + np.eye(3)[i] * step) - shape(p - np.eye(3)[i] * step) for i in range(3)]
    return np.stack(columns, 1) / (2 * step)


def normals(shape, p):
    g = gradient(shape, p)
    return g / (np.linalg.norm(g, axis=1, keepdims=True) + 1e-9)


def mesh(shape, low, high, cell, relaxations=6):
    """Even quads lying exactly on the surface: one vertex for each grid cell that the surface crosses
    ("surface nets"), then smoothing along the surface. Returns vertices and quads."""
    low = vec(*low)
    count = np.ceil((vec(*high) - low) / cell).astype(int) + 1
    axes = [low[i] + cell * np.arange(count[i]) for i in range(3)]
    grid = np.stack(np.meshgrid(*axes, indexing="ij"), -1).reshape(-1, 3)
    parts = np.array_split(grid, max(1, len(grid) // 200000))
    value = np.concatenate([shape(part) for part in parts]).reshape(count)
    vertices, index = _vertices_in_cells(value, low, cell)
    quads = _quads_between_cells(value < 0, index)
    return _relax(shape, vertices, quads, relaxations), quads


def _vertices_in_cells(value, low, cell):
    inside = value < 0
    cells = np.array(value.shape) - 1
    corners = [(i, j, k) for i in (0, 1) for j in (0, 1) for k in (0, 1)]

    def at_corner(field, corner):
        return field[tuple(slice(o, o + c) for o, c in zip(corner, cells))]

    corners_inside = sum(at_corner(inside, corner).astype(int) for corner in corners)
    crossed = (corners_inside > 0) & (corners_inside < 8)
    where = np.argwhere(crossed)
    index = -np.ones(cells, int)
    index[crossed] = np.arange(len(where))

    total, weight = np.zeros((len(where), 3)), np.zeros(len(where))
    for a in corners:
        for b in corners:
            edge = np.subtract(b, a)
            if edge.min() < 0 or edge.sum() != 1:
                continue
            value_a, value_b = at_corner(value, a)[crossed], at_corner(value, b)[crossed]
            cuts = (value_a < 0) != (value_b < 0)
            t = np.where(cuts, value_a / (value_a - value_b + 1e-12), 0)
            total += cuts[:, None] * (np.array(a) + t[:, None] * edge)
            weight += cuts
    return low + cell * (where + total / weight[:, None]), index


def _quads_between_cells(inside, index):
    cells = np.array(index.shape)
    quads = []
    for d in range(3):
        u, v = (d + 1) % 3, (d + 2) % 3
        here = [slice(1, cells[i]) for i in range(3)]
        here[d] = slice(0, cells[d])
        there = list(here)
        there[d] = slice(1, cells[d] + 1)
        first, second = inside[tuple(here)], inside[tuple(there)]
        base = np.argwhere(first != second) + 1
        base[:, d] -= 1
        outwards = first[first != second]

        def cell(du, dv):
            q = base.copy()
            q[:, u] -= du
            q[:, v] -= dv
            return index[tuple(q.T)]

        quad = np.stack([cell(1, 1), cell(0, 1), cell(0, 0), cell(1, 0)], 1)
        quads.append(np.where(outwards[:, None], quad, quad[:, ::-1]))
    return np.concatenate(quads)


def _relax(shape, vertices, quads, rounds):
    edges = np.concatenate([quads[:, [i, (i + 1) % 4]] for i in range(4)])
    for _ in range(rounds):
        total, count = np.zeros_like(vertices), np.zeros(len(vertices))
        for a, b in ((0, 1), (1, 0)):
            np.add.at(total, edges[:, a], vertices[edges[:, b]])
            np.add.at(count, edges[:, a], 1)
        vertices = vertices * 0.4 + 0.6 * total / count[:, None]
        for _ in range(2):                       # back onto the surface
            g = gradient(shape, vertices)
            vertices = vertices - (shape(vertices) / ((g * g).sum(1) + 1e-6))[:, None] * g
    return vertices
