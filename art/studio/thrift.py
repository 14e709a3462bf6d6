"""Fewer triangles that look the same. Whoever makes a room need not count: a thing is built as round and as finely cut as
its baked light asks for, and afterwards loses each vertex whose absence nobody could see."""
import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree

# How far a picture may be beside the true one. The largest screens show a room with 1.8 mm to the pixel.
PLACE = .0025                               # metres, of surfaces and of the pattern on them
TURN, SHADE = .003, .0004                   # of normals and colours (0..1) on a triangle one metre wide; narrow ones may err more
WIDEST = .62                                # half the width of the widest picture at a distance of one metre
LEAST_TURN, MOST_TURN = .05, .8
LEAST_SHADE, MOST_SHADE = .018, .08
LARGE = .06                                 # of triangles that are compared between their corners too
NEXT, LAST = [1, 2, 0], [2, 0, 1]           # axes
# Lamps that the game adds are worked out at vertices: how long edges may become.
LONGEST, LONGEST_ON_WALLS = 1.2, .43


def seen(points, triangles, materials, hiding, eyes, spared=(), two_sided=()):
    """Which triangles any of the eyes sees, as a list of truths. hiding: which of them hide others; what sways or can be
    taken away does not. spared: materials that are always kept."""
    tree = BVHTree.FromPolygons([tuple(p) for p in points], [t for t, hides in zip(triangles, hiding) if hides])
    eyes = [np.array(eye, float) for eye in eyes]

    def is_seen(triangle, material):
        if material in spared:
            return True
        a, b, c = points[list(triangle)]
        normal = np.cross(b - a, c - a)
        before = [eye for eye in eyes if (eye - a) @ normal > 0 or material in two_sided]
        longest = max(np.linalg.norm(b - a), np.linalg.norm(c - b), np.linalg.norm(a - c))
        if before and np.linalg.norm(normal) > .12 * longest:
            return True                                # seen through a joint, it may be
        parts = int(np.clip(np.ceil(longest / .05), 2, 10))
        share = np.array([(i + 1 / 3, j + 1 / 3) for i in range(parts) for j in range(parts - i)]) / parts
        spots = a + share @ np.array([b - a, c - a])
        for eye in before:
            start = Vector(eye)
            for spot in spots[np.abs(spots[:, 0] - eye[0]) < WIDEST * (spots[:, 1] - eye[1])]:
                ray = Vector(spot) - start
                length = ray.length
                if tree.ray_cast(start, ray / length, length - .004)[3] is None:
                    return True
        return False

    return [is_seen(triangle, material) for triangle, material in zip(triangles, materials)]


def thinned(points, normals, uv, colours, pieces, triangles, materials):
    """The triangles that remain, and their materials. All arrays but the last two have a row a vertex.
    pieces: only vertices of the same piece hang together."""
    work = _Thinning(points, normals, uv, colours, pieces, triangles, materials)
    for tolerance in (.1, .4, 1):
        work.sweep(tolerance)
    return work.result()


def nearest_on(points, a, b, c):
    """For each point where it lies on each triangle, as shares of the corners, and how far away it is."""
    across, up, away = b - a, c - a, points[:, None] - a
    d00, d01, d11 = (across * across).sum(1), (across * up).sum(1), (up * up).sum(1)
    d20, d21 = (away * across).sum(2), (away * up).sum(2)
    scale = d00 * d11 - d01 * d01 + 1e-20
    v, w = (d11 * d20 - d01 * d21) / scale, (d00 * d21 - d01 * d20) / scale
    share = np.clip(np.stack([1 - v - w, v, w], 2), 0, 1)
    share /= share.sum(2, keepdims=True)
    there = share[..., :1] * a + share[..., 1:2] * b + share[..., 2:] * c
    return share, length(there - points[:, None])


def cross(a, b):
    return a[:, NEXT] * b[:, LAST] - a[:, LAST] * b[:, NEXT]


def length(vectors):
    return np.sqrt((vectors * vectors).sum(-1))


class _Thinning:
    def __init__(self, points, normals, uv, colours, pieces, triangles, materials):
        self.points = np.asarray(points, float)
        self.look = np.column_stack([normals, colours[:, :3], uv])
        rows = np.round(np.column_stack([pieces, self.points]), 5)
        place = np.unique(rows, axis=0, return_inverse=True)[1].ravel()
        corner = np.unique(np.round(np.column_stack([place, self.look]), 4), axis=0, return_index=True,
                           return_inverse=True)
        self.first, same = corner[1], corner[2].ravel()     # a corner: a vertex that looks different from others of its place
        self.place = place[self.first]
        self.spot = np.empty((place.max() + 1, 3))
        self.spot[place] = self.points
        self.at, self.look = self.points[self.first], self.look[self.first]
        self.sample_at, self.sample_look = list(self.at), list(self.look)
        self.triangles, self.materials, self.longest = {}, {}, {}
        self.around = [set() for _ in range(place.max() + 1)]
        self.samples = {}                     # for each triangle the original spots that it stands for
        self.rims = {}                        # and the places for each edge where a surface ends
        taken = set()
        for triangle, material in zip(triangles, materials):
            own = tuple(same[list(triangle)].tolist())
            places = {int(self.place[c]) for c in own}
            if len(places) < 3:
                continue
            index = len(self.triangles)
            self.triangles[index], self.materials[index] = own, material
            span = length(self.at[list(own)] - self.at[list(own[1:] + own[:1])]).max()
            self.longest[index] = max(1.0001 * span, LONGEST_ON_WALLS if material in ("wall", "floor") else LONGEST)
            self.samples[index] = [c for c in own if c not in taken]
            taken.update(own)
            if span > LARGE:              # between its corners the light must stay as well
                for share in ((1 / 3, 1 / 3, 1 / 3), (.5, .5, 0), (0, .5, .5), (.5, 0, .5)):
                    self.samples[index].append(len(self.sample_at))
                    self.sample_at.append(share @ self.at[list(own)])
                    self.sample_look.append(share @ self.look[list(own)])
            for p in places:
                self.around[p].add(index)
        self.sample_at, self.sample_look = np.array(self.sample_at), np.array(self.sample_look)

    def sweep(self, tolerance):
        """Takes out vertices until none can go any more."""
        waiting = set(range(len(self.around)))
        while waiting:
            again = set()
            for place in sorted(waiting):
                if self.around[place]:
                    touched = self.take_out(place, tolerance)
                    again |= touched
            waiting = again

    def take_out(self, place, tolerance):
        around = sorted(self.around[place])
        neighbours = {}
        for t in around:
            for corner in self.triangles[t]:
                other = int(self.place[corner])
                if other != place:
                    neighbours.setdefault(other, []).append(t)
        edges = [other for other, shared in neighbours.items() if len(shared) == 1]
        if len(edges) not in (0, 2) or any(len(shared) > 2 for shared in neighbours.values()):
            return set()                                       # surfaces cross here
        best = None
        for other in sorted(neighbours):
            if edges and other not in edges:
                continue                                       # a rim moves along itself only
            if edges and not self.is_straight(place, other, next(edge for edge in edges if edge != other), tolerance):
                continue
            found = self.without(place, other, around, neighbours, tolerance)
            if found and (best is None or found[0] < best[0]):
                best = (*found, other)
        if not best:
            return set()
        _, kept, samples, other = best
        if edges:
            beyond = next(edge for edge in edges if edge != other)
            self.rims[min(beyond, other), max(beyond, other)] = self.rim(place, other) + self.rim(place, beyond) + [place]
        for t in neighbours[other]:
            for corner in self.triangles[t]:
                self.around[self.place[corner]].discard(t)
            del self.triangles[t], self.samples[t]
        for t, corners in kept.items():
            self.triangles[t], self.samples[t] = corners, samples[t]
            self.around[other].add(t)
        self.around[place] = set()
        return {int(self.place[c]) for t in self.around[other] for c in self.triangles[t]}

    def rim(self, a, b):
        return self.rims.get((min(a, b), max(a, b)), [])

    def is_straight(self, place, other, beyond, tolerance):
        """Whether the end of a surface stays where it is when a place moves along it."""
        start, along = self.spot[beyond], self.spot[other] - self.spot[beyond]
        away = self.spot[self.rim(place, other) + self.rim(place, beyond) + [place]] - start
        part = np.clip(away @ along / (along @ along + 1e-12), 0, 1)
        return length(away - part[:, None] * along).max() <= PLACE * tolerance

    def without(self, place, other, around, neighbours, tolerance):
        """What is left when a place moves onto its neighbour: the error (1 is all that is allowed), the new triangles and
        the samples of each; or None."""
        shared = neighbours[other]
        successor = {}
        for t in shared:
            mine, its = ([c for c in self.triangles[t] if self.place[c] == p][0] for p in (place, other))
            if successor.setdefault(mine, its) != its:
                return None
        kept = [t for t in around if t not in shared]
        if not kept:
            return None
        moved = {}
        for t in kept:
            corners = self.triangles[t]
            own = next(c for c in corners if self.place[c] == place)
            if own not in successor:
                return None
            moved[t] = tuple(successor[own] if c == own else c for c in corners)
        beside = {int(self.place[c]) for t in kept for c in moved[t]} - {other}
        linked = {int(self.place[c]) for t in self.around[other] for c in self.triangles[t]}
        if len(beside & linked) > len(shared):
            return None
        new = np.array([moved[t] for t in kept])
        a, b, c = (self.at[new[:, k]] for k in range(3))
        old = np.array([self.triangles[t] for t in kept])
        across, up = b - a, c - a
        normal = cross(across, up)
        area, longest = length(normal), length(np.stack([across, up, b - c])).max(0)
        wide = area / longest                                   # how narrow the triangle is
        if wide.min() < 1e-4:
            return None
        if (longest > [self.longest[t] for t in kept]).any():
            return None
        first = self.at[old[:, 0]]
        before = cross(self.at[old[:, 1]] - first, self.at[old[:, 2]] - first)
        if ((normal * before).sum(1) < .5 * area * length(before)).any():
            return None
        samples = [s for t in around for s in self.samples[t]]
        if not samples:
            return 0, moved, {t: [] for t in kept}
        point, look = self.sample_at[samples], self.sample_look[samples]
        share, distance = nearest_on(point, a, b, c)
        seen = (share[..., None] * self.look[new]).sum(2)
        seen[..., 3:6], look[:, 3:6] = (np.clip(part, 0, 1)**(1 / 2.2) for part in (seen[..., 3:6], look[:, 3:6]))
        wrong = np.abs(seen - look[:, None])
        turn = length(wrong[..., :3]) / np.clip(TURN / wide, LEAST_TURN, MOST_TURN)
        shade = wrong[..., 3:6].max(2) / np.clip(SHADE / wide, LEAST_SHADE, MOST_SHADE)
        pattern = wrong[..., 6:].max(2) / (2 * PLACE)
        error = np.maximum(np.maximum(distance / PLACE, turn), np.maximum(shade, pattern))
        nearest = np.round(error, 6).argmin(1)
        worst = round(error[np.arange(len(samples)), nearest].max(), 6)       # the last digits differ from run to run
        if worst > tolerance:
            return None
        former = np.array([self.triangles[t] for t in around])             # it may not span what was open, either
        if nearest_on((a + b + c) / 3, *(self.at[former[:, k]] for k in range(3)))[1].min(1).max() > PLACE * tolerance:
            return None
        divided = {t: [] for t in kept}
        for sample, k in zip(samples, nearest):
            divided[kept[k]].append(sample)
        return worst, moved, divided

    def result(self):
        order = sorted(self.triangles)
        return [tuple(int(self.first[c]) for c in self.triangles[t]) for t in order], [self.materials[t] for t in order]
