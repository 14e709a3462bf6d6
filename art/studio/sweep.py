"""Stuffed strips: ears, horns, fins, wings, petals. Thin things come out ragged when meshed as a distance
field, so an ellipse is swept along a curve instead."""
import numpy as np
from .maths import catmull_rom, normalised, vec
from .shapes import cone


def mirrored(points):
    return [(-x, y, z) for x, y, z in points]


def vertex_normals(vertices, quads):
    normals = np.zeros_like(vertices)
    for corners in ((0, 1, 2), (0, 2, 3)):
        a, b, c = (vertices[quads[:, i]] for i in corners)
        face = np.cross(b - a, c - a)
        for i in corners:
            np.add.at(normals, quads[:, i], face)
    return normalised(normals)


class Strip:
    """points and radii describe the curve; flatness 2 is half as thick as wide; cup < 1 presses the front in."""

    def __init__(self, points, radii, flatness=2.0, cup=0.5, sides=12, rings=13):
        self.points = [vec(*point) for point in points]
        self.radii = radii
        self.flatness, self.cup = flatness, cup
        self.sides, self.rings = sides, rings
        samples = [self.at(t) for t in np.linspace(0, 1, 4 * len(points))]
        self._segments = list(zip(samples, samples[1:]))
        self._low = np.min([centre - radius for centre, radius in samples], 0)
        self._high = np.max([centre + radius for centre, radius in samples], 0)

    def at(self, t):
        """Centre and radius at position 0..1."""
        row = catmull_rom(np.column_stack([self.points, self.radii]), t)
        return row[:3], max(row[3], 0.002)

    def mesh(self):
        """Vertices, quads and normals, with a domed tip; the root is open and meant to be pushed in."""
        rings = [(t, 0) for t in np.linspace(0, 1, self.rings)] + [(1, 30), (1, 55), (1, 78)]
        angles = 2 * np.pi * np.arange(self.sides) / self.sides
        vertices, centres = [], []
        for t, dome in rings:
            centre, radius = self.at(t)
            centres += [centre] * self.sides
            direction = normalised(self.at(min(t + 0.02, 1))[0] - self.at(max(t - 0.02, 0))[0])
            side = normalised(np.cross(direction, vec(0, 1, 0)))
            front = np.cross(side, direction)
            centre = centre + direction * radius * np.sin(np.radians(dome))
            radius = radius * np.cos(np.radians(dome))
            for angle in angles:
                thickness = front * np.sin(angle) / self.flatness
                if thickness[1] < 0:
                    thickness = thickness * self.cup
                vertices.append(centre + (side * np.cos(angle) + thickness) * radius)
        vertices = np.array(vertices)

        k, n = np.arange(self.sides), self.sides
        quads = [np.stack([i * n + k, i * n + (k + 1) % n, (i + 1) * n + (k + 1) % n, (i + 1) * n + k], 1)
                 for i in range(len(rings) - 1)]
        vertices = np.concatenate([vertices, vertices[-n:].mean(0, keepdims=True)])
        last, tip, even = (len(rings) - 1) * n, len(vertices) - 1, k[::2]
        quads.append(np.stack([last + even, last + (even + 1) % n, last + (even + 2) % n, np.full(len(even), tip)], 1))
        quads = np.concatenate(quads)

        normals = vertex_normals(vertices, quads)
        outwards = vertices - np.array(centres + [self.points[-1]])
        if (normals * outwards).sum() < 0:
            quads, normals = quads[:, ::-1], -normals
        return vertices, quads, normals

    def distance(self, p):
        """Exact near the strip, a cheap bound far from it."""
        result = np.linalg.norm(np.maximum(np.maximum(self._low - p, p - self._high), 0), axis=1)
        near = result < 0.05
        result = result + 0.01
        if near.any():
            squash = (1, self.flatness, 1)
            result[near] = np.minimum.reduce(
                [cone(p[near], a, b, ra, rb, squash) for (a, ra), (b, rb) in self._segments])
        return result

    def inner(self, p, inset=0.02):
        """Distance to the same outline, smaller, seen from the front: the lining of an ear."""
        flat = vec(1, 0, 1)
        return np.minimum.reduce([
            cone(p * flat, a * flat, b * flat, max(ra - inset, 0.004), max(rb - inset, 0.004))
            for (a, ra), (b, rb) in self._segments])

    def in_front(self, p):
        """1 for points on the side that faces the viewer."""
        nearest, depth = np.full(len(p), np.inf), np.zeros(len(p))
        for t in np.linspace(0, 1, 12):
            centre, _ = self.at(t)
            distance = np.hypot(p[:, 0] - centre[0], p[:, 2] - centre[2])
            closer = distance < nearest
            nearest[closer], depth[closer] = distance[closer], centre[1]
        return (p[:, 1] < depth + 0.001) * 1.0
