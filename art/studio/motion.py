"""Clips by code. A clip is a function of time that poses a Figure; ears, hair, tail, skirt
and cape swing behind by themselves."""
import functools
from collections import namedtuple
import numpy as np
from .figure import OFFSET, Figure, about
from .maths import normalised, smooth_step, vec
from .skeleton import PARENT
from .skirts import make_room

FRAMES_A_SECOND = 30


# ---- timing ----

def wave(phase, times=1, shift=0.0):
    """A sine that closes after phase 1."""
    return np.sin(2 * np.pi * (times * phase + shift))


def between(t, *keys):
    """A value that eases from key to key: between(t, (0, 0), (.4, 30), (1.2, 30), (1.5, 0))."""
    if t <= keys[0][0]:
        return float(keys[0][1])
    for (start, a), (end, b) in zip(keys, keys[1:]):
        if t <= end:
            return float(a + (b - a) * smooth_step(start, end, t))
    return float(keys[-1][1])


def spring(t, start, bounces=2.5, fade=5.0):
    """What follows an impact at `start`: swings out towards 1, back beyond 0, and comes to rest."""
    since = max(t - start, 0)
    return float(np.exp(-fade * since) * np.sin(2 * np.pi * bounces * since)) * 1.35


# ---- what swings behind: each link a point on a spring at its tip ----

_SWINGING = [                # bone, tip in rest (from the bone), stiffness, damping
    ("Ear_L_01_skn", (.050, .190, 0), 190, 9), ("Ear_L_02_skn", (.060, .120, -.02), 120, 7),
    ("Ear_R_01_skn", (-.050, .190, 0), 190, 9), ("Ear_R_02_skn", (-.060, .120, -.02), 120, 7),
    ("Hair_01_skn", (0, .120, 0), 210, 7),
    ("Skirt_skn", (0, -.100, 0), 110, 7),
    ("Cape_01_skn", (0, -.155, -.060), 150, 8), ("Cape_02_skn", (0, -.150, -.020), 100, 6),
    ("Tail_01_skn", (0, 0, -.085), 170, 9), ("Tail_02_skn", (0, .045, -.085), 130, 8),
             ("Tail_03_skn", (0, .060, -.080), 100, 7),
]
_FURTHEST = {"Skirt_skn": .17}                                   # share of its length: the legs must stay inside
_BEHIND = ("Cape_01_skn", "Cape_02_skn")                         # no further forward than at rest: there is the back


def _swing(figures, loops, strength):
    """Ears, hair, tail, skirt and cape lag behind whatever carries them."""
    steps = 4                                                    # of the spring, between two frames
    step = 1 / FRAMES_A_SECOND / steps
    authored = [dict(figure.rotation) for figure in figures]
    tips = {}
    for _ in range(4 if loops else 1):                           # until a loop's end fits its beginning
        for figure, rotations in zip(figures, authored):
            for bone, tip, stiffness, damping in _SWINGING:
                tip, own = vec(*tip), rotations[bone]
                carrier, place = figure.world(PARENT[bone])
                place = place + carrier @ OFFSET[bone]
                goal = place + carrier @ own @ tip
                at, speed = tips.get(bone, (goal, np.zeros(3)))
                for _ in range(steps):
                    speed = speed + ((goal - at) * stiffness - speed * damping) * step
                    at = at + speed * step
                tips[bone] = at, speed
                lag = min(np.linalg.norm(at - goal), np.linalg.norm(tip) * _FURTHEST.get(bone, .40))
                seen = goal + normalised(at - goal) * lag * strength
                way = carrier.T @ (seen - place)
                if bone in _BEHIND:
                    way[2] = min(way[2], (own @ tip)[2])
                figure.rotation[bone] = _towards(own @ tip, way) @ own


def _towards(a, b):
    """The shortest rotation from one direction to another."""
    a, b = normalised(a), normalised(b)
    angle = np.degrees(np.arccos(np.clip(a @ b, -1, 1)))
    return about(np.cross(a, b), angle) if angle > 1e-3 else np.eye(3)


# ---- clips ----

# Made by studio.clips.clip, which says what each of these means.
Clip = namedtuple("Clip", "name pose seconds loops swing whole stands arms", defaults=(True,))


@functools.lru_cache(None)
def frames(clip):
    """All moments of a clip; the last of a loop equals its first."""
    count = round(clip.seconds * FRAMES_A_SECOND)
    figures = []
    for index in range(count if clip.loops else count + 1):
        figure = Figure()
        clip.pose(figure, index / FRAMES_A_SECOND, index / count)
        figure.keep_upright()
        figures.append(figure)
    _swing(figures, clip.loops, clip.swing)
    if clip.whole:
        make_room(figures, clip.loops)
    return figures + figures[:1] if clip.loops else figures
