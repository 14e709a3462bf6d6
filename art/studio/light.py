"""Light that is baked into vertices."""
import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree
from .colours import linear, rgb
from .maths import normalised, vec


class Surroundings:
    """Everything that can cast a shadow on the vertices of one model."""

    def __init__(self, vertices, faces, floor=True):
        points = [tuple(v) for v in vertices]
        triangles = [face[:3] for face in faces] + [(face[0], face[2], face[3]) for face in faces if len(face) == 4]
        if floor:                                  # the table or ground on which a thing stands
            first, z = len(points), float(vertices[:, 2].min()) - 0.0005
            points += [(-9, -9, z), (9, -9, z), (9, 9, z), (-9, 9, z)]
            triangles += [(first, first + 1, first + 2), (first, first + 2, first + 3)]
        self._tree = BVHTree.FromPolygons(points, triangles)

    def openness(self, vertices, normals, reach=0.5, rays=40):
        """0..1: how much of the sky above each vertex is free. Near things darken more than far ones."""
        i = np.arange(rays) + 0.5
        turn, height = i * 2.399963, np.sqrt(1 - i / rays)
        spread = np.sqrt(1 - height**2)
        hemisphere = np.stack([spread * np.cos(turn), spread * np.sin(turn), height], 1)
        result, known = np.ones(len(vertices)), {}
        for index, (vertex, normal) in enumerate(zip(vertices, normals)):
            key = (*np.round(vertex * 500).astype(int), *np.round(normal * 8).astype(int))
            if key not in known:
                side = normalised(np.cross(normal, vec(0, 1, 0) if abs(normal[1]) < 0.9 else vec(1, 0, 0)))
                directions = hemisphere @ np.stack([side, np.cross(normal, side), normal])
                start, covered = Vector(vertex + normal * 0.003), 0
                for direction in directions:
                    distance = self._tree.ray_cast(start, Vector(direction), reach)[3]
                    if distance is not None:
                        covered += 1 - (distance / reach) ** 0.7
                known[key] = 1 - covered / rays
            result[index] = known[key]
        return np.clip(result * 1.08, 0, 1)

    def lamp(self, vertices, normals, position, colour, strength, reach, size=0.05):
        """Linear light that a small round lamp throws on each vertex, with a soft shadow."""
        towards = vec(*position) - vertices
        distance = np.linalg.norm(towards, axis=1)
        facing = np.clip((normals * towards).sum(1) / (distance + 1e-6) * 0.8 + 0.2, 0, 1)
        power = strength * facing / (1 + (distance / reach) ** 2) * np.clip(1 - distance / (reach * 4), 0, 1)
        offsets = np.array([(1, 1, 1), (-1, -1, 1), (-1, 1, -1), (1, -1, -1)]) * size
        for index in np.nonzero(power > 0.01)[0]:
            start = Vector(vertices[index] + normals[index] * 0.004)
            seen = 0
            for offset in offsets:
                ray = Vector(vec(*position) + offset) - start
                length = max(ray.length - size * 2.5, 0.001)
                seen += self._tree.ray_cast(start, ray.normalized(), length)[3] is None
            power[index] *= seen / len(offsets)
        return power[:, None] * linear(rgb(colour))
