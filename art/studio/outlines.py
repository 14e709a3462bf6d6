"""Outlines for flat pictures: arrays of points, x to the right, y down, in the picture's own units."""
import math
import numpy as np
from scipy import ndimage


def turned(points, degrees, middle=(0, 0)):
    c, s = math.cos(math.radians(degrees)), math.sin(math.radians(degrees))
    shifted = np.asarray(points, float) - middle
    return shifted @ np.array([[c, s], [-s, c]]) + middle


def ring(count, radius, start=-90, middle=(0, 0)):
    """Points on a circle, the first one at the top. radius: one number, or one for each point."""
    angle = np.radians(start + 360 * np.arange(count) / count)
    return np.stack([np.cos(angle), np.sin(angle)], 1) * np.reshape(radius, (-1, 1)) + middle


def arc_points(x, y, radius, start, end):
    """Points on an arc, clockwise from start to end in degrees; 0 is to the right."""
    angle = np.radians(np.linspace(start, end, 24))
    return np.stack([np.cos(angle), np.sin(angle)], 1) * radius + (x, y)


def star_points(points=5, outer=38, inner=0.52, x=0, y=0, turn=0):
    return ring(2 * points, np.tile([outer, outer * inner], points), -90 + turn, (x, y))


def arrow_points(length=82, head=76, shaft=33, turn=0, x=0, y=0):
    """Points to the right."""
    tip, neck = length / 2, length / 2 - head * 0.56
    return turned([(tip, 0), (neck, head / 2), (neck, shaft / 2), (-tip, shaft / 2), (-tip, -shaft / 2),
                   (neck, -shaft / 2),
                   (neck, -head / 2)], turn) + (x, y)


def heart_points(x=0, y=0, size=36):
    """For a smooth curve. size: from the middle to the side."""
    right = np.array([(0.30, -0.80), (0.72, -0.84), (1.0, -0.50), (0.92, 0.0), (0.52, 0.50)])
    left = right[::-1] * (-1, 1)
    dip, tip = [(0.06, -0.52), (-0.06, -0.52)], [(0.06, 0.88), (-0.06, 0.88)]
    return np.concatenate([dip[:1], right, tip, left, dip[1:]]) * size + (x, y)


def pinked_points(width, height, tooth=7, depth=5):
    """A rectangle that was cut out with pinking shears."""
    sides = []
    for quarter, (along, across) in enumerate([(width, height), (height, width)] * 2):
        teeth = 2 * round(along / tooth / 2)
        x = np.linspace(-along / 2, along / 2, 2 * teeth + 1)[:-1]
        sides.append(turned(np.stack([x, -across / 2 - depth * (np.arange(2 * teeth) % 2)], 1), 90 * quarter))
    return np.concatenate(sides)


def trace_polygon(pen, points, corner):
    """corner: how far before each point the edge begins to bend; one number, or one for each point."""
    points = np.asarray(points, float)
    corner = np.broadcast_to(corner, len(points))
    for i, point in enumerate(points):
        before, after = points[i - 1] - point, points[(i + 1) % len(points)] - point
        reach = [min(corner[i] / np.linalg.norm(side), 0.5) for side in (before, after)]
        a, b = point + before * reach[0], point + after * reach[1]
        pen.line_to(*a)
        pen.curve_to(*(a + (point - a) * 0.6), *(b + (point - b) * 0.6), *b)
    pen.close_path()


def trace_curve(pen, points, closed):
    """Smoothly through all points (Catmull-Rom)."""
    points = np.asarray(points, float)
    count = len(points)

    def at(i):
        return points[i % count] if closed else points[min(max(i, 0), count - 1)]

    pen.move_to(*points[0])
    for i in range(count if closed else count - 1):
        pen.curve_to(*(at(i) + (at(i + 1) - at(i - 1)) / 6), *(at(i + 1) - (at(i + 2) - at(i)) / 6), *at(i + 1))
    if closed:
        pen.close_path()


def follow(field):
    """The closed lines on which a field is 0, as arrays of (row, column): from each crossing not yet seen along the
    line until it returns."""
    inside = field > 0
    inside[[0, -1]] = inside[:, [0, -1]] = False
    down, right = np.gradient(field)
    edge = inside & ~ndimage.binary_erosion(inside)
    lines = []
    while edge.any():
        point = np.argwhere(edge)[0].astype(float)
        edge[int(point[0]), int(point[1])] = False
        line = []
        while len(line) < 20000:
            value, gy, gx = (_between(grid, *point) for grid in (field, down, right))
            steep = gy * gy + gx * gx + 1e-9
            point = point - np.array([gy, gx]) * (value / steep)
            line.append(point)
            y, x = np.round(point).astype(int)
            edge[max(y - 3, 0):y + 4, max(x - 3, 0):x + 4] = False
            if len(line) > 6 and math.dist(point, line[0]) < 2.1:
                break
            point = point + np.array([-gx, gy]) * (2 / math.sqrt(steep))
        if len(line) > 12:
            lines.append(np.array(line))
    return lines


def _between(grid, y, x):
    """Bilinear."""
    row = min(max(int(y), 0), grid.shape[0] - 2)
    column = min(max(int(x), 0), grid.shape[1] - 2)
    v, u = y - row, x - column
    above = grid[row, column] * (1 - u) + grid[row, column + 1] * u
    below = grid[row + 1, column] * (1 - u) + grid[row + 1, column + 1] * u
    return above * (1 - v) + below * v
