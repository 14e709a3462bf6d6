"""Glasses, and what is worn on the cheeks: thin felt that leaves eyes and mouth free in every mood."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, LEAF, MUSTARD
from studio.headwear import headwear
from studio.materials import FELT
from studio.maths import vec
from studio.wood import heart

GOLD, SNOW, PINK, SKY, TEAL = "#FFCE54", "#FFFBF2", "#F2A3B8", "#6FB3D9", "#4FA9A3"
LENS = .064                                                      # there is room for surprised eyes


def glasses(head, kit, outline, frame, arms, back=None, bridge=True, both=True):
    """outline: how far the rim reaches in each of its directions, from the lens's middle outwards to the left of the
    doll; frame: its colour. The frames bend round the face a little."""
    x, z = head.eye_x, head.eye_z + .004
    depth = head.front(np.linspace(.04, x + .05, 6), z)[0][:, 1].min() - .030
    angles = np.linspace(0, 2 * np.pi, len(outline) + 1)
    outline = np.append(outline, outline[0])

    def bent(points):
        return points + np.stack([0 * points[..., 0], 1.3 * points[..., 0]**2, 0 * points[..., 0]], -1)
    for side in (1, -1) if both else (1,):
        rows = []
        for share, y in ((0, .008), (0, -.008), (.5, -.014), (1, -.008), (1, .008)):
            radius = LENS + (outline - LENS) * share
            rows.append(np.stack([side * (x + radius * np.cos(angles)), np.full(len(angles), depth + y),
                                  z + radius * np.sin(angles)], -1))
        rows = bent(np.array(rows))
        kit.rings(rows if side < 0 else rows[:, ::-1], frame)
        if both:
            start = bent(vec(side * (x + LENS + .012), depth + .004, z + .012))
            behind = head.on(side * np.array([78, 100, 125]), 6, .012)
            kit.tube([start, *behind], .011, 6, arms, FELT, smooth=3)
    if both:
        span = x - LENS - .002
        kit.tube([bent(vec(side * span, depth - .004, z + .010 + lift)) for side, lift in ((-1, 0), (0, .012), (1, 0))],
                 .011, 6, arms, FELT, smooth=3)


def polar(points, count, size):
    """The outline of a star or heart as distances from its middle."""
    angles = np.linspace(0, 2 * np.pi, count, endpoint=False)
    line = np.concatenate([points, points[:1]])
    result = []
    for angle in angles:
        ray, best = vec(np.cos(angle), np.sin(angle)), 0
        for a, b in zip(line, line[1:]):
            edge = b - a
            under = ray[0] * edge[1] - ray[1] * edge[0]
            if abs(under) > 1e-9:
                far = (a[0] * edge[1] - a[1] * edge[0]) / under
                along = (a[0] * ray[1] - a[1] * ray[0]) / under
                if far > 0 and -1e-6 <= along <= 1 + 1e-6:
                    best = max(best, far)
        result.append(best * size)
    return np.array(result)


@headwear
def star_glasses(head, kit):
    angles = np.arange(30) * 12
    valley = np.abs((angles - 90 + 36) % 72 - 36) / 36
    glasses(head, kit, .126 - .052 * valley**.7, GOLD, CORAL)


@headwear
def round_glasses(head, kit):
    glasses(head, kit, np.full(22, .083), "#C75B4E", "#C75B4E")


@headwear
def heart_glasses(head, kit):
    points = heart(1, 40)
    points = points - (0, .06)
    outline = np.clip(polar(points, 32, .235), LENS + .012, .116)
    glasses(head, kit, outline, "#EE6F86", SNOW)


@headwear
def sun_glasses(head, kit):
    """Each lens is a little sun."""
    glasses(head, kit, np.tile([.108, .082, .082], 10), "#FFB83D", "#FFB83D")
