"""Clips: a script in art/clips/doll/ is nothing but functions that pose a Figure, each a clip of its own.

    @clip(2.6)                         # art/clips/doll/company.py -> the animation Waving in assets/clips/doll/company.glb
    def waving(f, t, phase):
        stand(f)
        f.hand("R", (-.305, .120, .050), share=between(t, (0, 0), (.5, 1), (2, 1), (2.4, 0)))

The .glb holds the bare skeleton, a stand-in for the face so that moods have a target, and the animations, whose extras
say whether they loop. No .glb is written while a clip has a fault that motion_check.py knows."""
import inspect
from pathlib import Path
import numpy as np
from mathutils import Matrix
from .faces import MOODS
from .figure import OFFSET
from .glb import write_glb
from .maths import vec
from .motion import FRAMES_A_SECOND, Clip, frames
from .motion_check import faults
from .recipe import files
from .skeleton import BONES, PARENT

_clips = {}                            # those of each module


def clip(seconds, loop=False, swing=1.0, whole=True, stands=True, arms=True):
    """The function gets a fresh Figure, the time, and its share of the clip's length. Its name in CamelCase is the
    clip's name, which no other script may use. swing: how much ears, tails and clothes lag behind.
    whole: else it only ever moves what is above the waist, over whatever the legs do. stands: its feet carry it.
    arms: else they go on with whatever they do, such as holding a mug."""
    def register(pose):
        name = "".join(word.capitalize() for word in pose.__name__.split("_"))
        if pose.__module__ not in _clips:
            _write_at_the_end(pose)
        _clips.setdefault(pose.__module__, []).append(Clip(name, pose, seconds, loop, swing, whole, stands, arms))
        return pose
    return register


def _write_at_the_end(pose):
    def write(folder):
        wrong = [f"{clip.name}: {fault}" for clip in _clips[pose.__module__] for fault in faults(clip)]
        if wrong:
            raise ValueError("\n".join(wrong))
        _write(folder / Path(inspect.unwrap(pose).__code__.co_filename).with_suffix(".glb").name, _clips[pose.__module__])
    write.__module__ = pose.__module__
    files(write)


def _quaternions(matrices):
    result = []
    for matrix in matrices:
        w, x, y, z = Matrix(matrix).to_quaternion()
        q = vec(x, y, z, w)
        result.append(-q if result and q @ result[-1] < 0 else q)          # the short way round
    return np.array(result)


def _needed_keys(values, tolerance):
    """Frames that a straight line between their neighbours doesn't give."""
    keep, stack = {0, len(values) - 1}, [(0, len(values) - 1)]
    while stack:
        start, end = stack.pop()
        if end - start < 2:
            continue
        t = np.arange(1, end - start)[:, None] / (end - start)
        error = np.abs(values[start] * (1 - t) + values[end] * t - values[start + 1:end]).max(1)
        if error.max() > tolerance:
            middle = start + 1 + int(error.argmax())
            keep.add(middle)
            stack += [(start, middle), (middle, end)]
    return sorted(keep)


def _is_at(bone, *tops):
    """It is one of them, or hangs on it."""
    return bone in tops or (PARENT[bone] is not None and _is_at(PARENT[bone], *tops))


def _is_moved(clip, bone):
    return (clip.whole or _is_at(bone, "Spine_02_skn")) and (clip.arms or not _is_at(bone, "Clav_L_skn", "Clav_R_skn"))


def _write(path, clips):
    binary, views, accessors = b"", [], []

    def store(values, kind, **more):
        nonlocal binary
        data = np.asarray(values, "<f4")
        views.append({"buffer": 0, "byteOffset": len(binary), "byteLength": data.nbytes})
        accessors.append({"bufferView": len(views) - 1, "componentType": 5126, "count": len(data), "type": kind,
                          **more})
        binary += data.tobytes()
        return len(accessors) - 1

    corners = np.eye(3) * .001
    position = store(corners, "VEC3", min=[0, 0, 0], max=[float(np.float32(.001))] * 3)
    still = store(np.zeros((3, 3)), "VEC3", min=[0, 0, 0], max=[0, 0, 0])
    nodes = [{"name": "Doll", "children": [1, 2]}, {"name": "Face", "mesh": 0}]
    nodes += [{"name": bone, "translation": [round(float(x), 6) for x in OFFSET[bone]]} for bone in BONES]
    for index, bone in enumerate(BONES):
        children = [2 + i for i, child in enumerate(BONES) if PARENT[child] == bone]
        if children:
            nodes[2 + index]["children"] = children

    animations = []
    for clip in clips:
        channels, samplers, moments = [], [], frames(clip)

        def track(node, what, values, tolerance, rest, kind):
            if np.abs(values - rest).max() < tolerance:
                return
            keys = _needed_keys(values, tolerance)
            times = np.array(keys) / FRAMES_A_SECOND
            samplers.append({"input": store(times, "SCALAR", min=[0.0], max=[float(np.float32(times[-1]))]),
                             "output": store(values[keys].ravel() if kind == "SCALAR" else values[keys], kind)})
            channels.append({"sampler": len(samplers) - 1, "target": {"node": node, "path": what}})

        for index, bone in enumerate(BONES):
            if not _is_moved(clip, bone):
                continue
            turns = _quaternions([moment.rotation[bone] for moment in moments])
            track(2 + index, "rotation", turns, .0012, vec(0, 0, 0, 1), "VEC4")
            places = np.array([OFFSET[bone] + moment.shift[bone] for moment in moments])
            track(2 + index, "translation", places, .0006, OFFSET[bone], "VEC3")
        moods = np.array([[moment.moods[mood] for mood in MOODS] for moment in moments])
        track(1, "weights", np.clip(moods, 0, 1), .01, 0, "SCALAR")
        animations.append({"name": clip.name, "channels": channels, "samplers": samplers,
                           "extras": {"wrap": "Loop" if clip.loops else "Once"}})

    face = {"name": "Face", "primitives": [{"attributes": {"POSITION": position},
                                            "targets": [{"POSITION": still}] * len(MOODS)}],
            "weights": [0] * len(MOODS), "extras": {"targetNames": list(MOODS)}}
    write_glb(path, {"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}], "nodes": nodes,
                     "meshes": [face],
                     "accessors": accessors, "bufferViews": views, "buffers": [{"byteLength": len(binary)}],
                     "animations": animations}, binary)
