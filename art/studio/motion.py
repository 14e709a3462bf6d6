"""Clips by code. A clip is a function of time that poses a Figure; legs and arms follow where feet and hands shall be,
ears, hair and tail swing behind by themselves, and `clip_file` writes all clips as one .glb.

Axes as in glTF: x the doll's left, y up, z to the front; degrees and metres."""
import functools
import numpy as np
from .export import write_glb
from .faces import MOODS
from .maths import normalised, smooth_step, vec
from .skeleton import BONES, PARENT, POSITION

FRAMES_A_SECOND = 30
REST = {bone: vec(p[0], p[2], -p[1]) for bone, p in POSITION.items()}
OFFSET = {bone: REST[bone] - (REST[PARENT[bone]] if PARENT[bone] else 0) for bone in BONES}
BALL = vec(0, -.068, .075)                        # of the foot, from the ankle
PELVIS = ("Hips_skn", "Spine_01_skn")             # these two turn and move as one


def turn(x=0.0, y=0.0, z=0.0):
    """Rotation matrix: about x, then z, then y. Degrees."""
    (sx, sy, sz), (cx, cy, cz) = np.sin(np.radians([x, y, z])), np.cos(np.radians([x, y, z]))
    about_x = np.array([[1, 0, 0], [0, cx, -sx], [0, sx, cx]])
    about_y = np.array([[cy, 0, sy], [0, 1, 0], [-sy, 0, cy]])
    about_z = np.array([[cz, -sz, 0], [sz, cz, 0], [0, 0, 1]])
    return about_y @ about_z @ about_x


class Figure:
    """One moment of a doll. Start with pelvis, spine and head, then place feet and hands."""

    def __init__(self):
        self.rotation = {bone: np.eye(3) for bone in BONES}
        self.shift = {bone: np.zeros(3) for bone in BONES}
        self.moods = dict.fromkeys(MOODS, 0.0)
        self.tip = 0.0                       # degrees by which held things lean towards the mouth

    # ---- trunk and head ----

    def pelvis(self, shift=(0, 0, 0), x=0, y=0, z=0):
        for bone in PELVIS:
            self.shift[bone], self.rotation[bone] = vec(*shift), turn(x, y, z)

    def spine(self, x=0, y=0, z=0, squash=0.0):
        """Bends all three links alike. squash: metres by which the trunk gets shorter."""
        for bone in ("Spine_02_skn", "Spine_03_skn", "Neck_skn"):
            self.rotation[bone] = turn(x / 3, y / 3, z / 3)
            self.shift[bone] = vec(0, -squash / 3, 0)

    def head(self, x=0, y=0, z=0):
        self.rotation["Head_skn"] = turn(x, y, z)

    def eyes(self, x=0, y=0):
        for bone in ("Eye_L_skn", "Eye_R_skn"):
            self.rotation[bone] = turn(x, y, 0)

    def jaw(self, opening):
        """0..1"""
        self.shift["Jaw_skn"] = vec(0, -.014 * opening, 0)

    def bone(self, name, x=0, y=0, z=0, shift=(0, 0, 0)):
        self.rotation[name], self.shift[name] = turn(x, y, z), vec(*shift)

    # ---- limbs ----

    def feet(self, left=(0, 0, 0), right=(0, 0, 0), left_turn=(0, 0, 0), right_turn=(0, 0, 0), heels=(0, 0),
             knees=(.25, 0, 1)):
        """Ankles at their resting place plus a shift, whatever the pelvis does: planted feet never slide.
        turns: of the feet, in the world; heels: degrees by which left and right roll up onto the ball."""
        for side, shift, rotation, heel in (("L", left, left_turn, heels[0]), ("R", right, right_turn, heels[1])):
            mirror = vec(1 if side == "L" else -1, 1, 1)
            names = [f"{link}_{side}_skn" for link in ("Thigh", "Shin", "Foot")]
            rolled = turn(*rotation) @ turn(heel)
            ankle = REST[names[2]] + BALL - turn(heel) @ BALL + vec(*shift)
            self._reach(names, ankle, vec(*knees) * mirror, vec(0, 0, 1), stretches=True)
            self.rotation[names[2]] = self.world(names[1])[0].T @ rolled

    def leg(self, side, x=0, y=0, z=0, knee=0, foot=0):
        """A free leg in plain angles: x negative lifts it to the front, z spreads it; knee bends it back."""
        mirror = 1 if side == "L" else -1
        self.rotation[f"Thigh_{side}_skn"] = turn(x, y * mirror, z * mirror)
        self.rotation[f"Shin_{side}_skn"] = turn(knee, 0, 0)
        self.rotation[f"Foot_{side}_skn"] = turn(foot, 0, 0)

    def arm(self, side, x=0, y=0, z=0, elbow=0, clavicle=0, hand=(0, 0, 0)):
        """Plain angles, for a doll's left arm as for its right one: z raises, y brings forward, x twists; elbow bends
        it forward."""
        mirror = 1 if side == "L" else -1
        self.rotation[f"Clav_{side}_skn"] = turn(0, 0, clavicle * mirror)
        self.rotation[f"Arm_{side}_skn"] = turn(x, -y * mirror, z * mirror)
        self.rotation[f"Forearm_{side}_skn"] = _about(vec(-.6 * mirror, -.8, 0) * mirror, elbow)
        self.rotation[f"Hand_{side}_skn"] = turn(hand[0], -hand[1] * mirror, hand[2] * mirror)

    def hand(self, side, place, of="Spine_03_skn", elbow=(1, -.7, -.3), share=1.0, hand=(0, 0, 0)):
        """The wrist goes to a place given relative to a bone (in its axes); elbow: where that points, for the left
        arm; share: 0 keeps what arm() said, 1 reaches."""
        mirror = 1 if side == "L" else -1
        names = [f"{link}_{side}_skn" for link in ("Arm", "Forearm", "Hand")]
        before = [self.rotation[name] for name in names]
        rotation, position = self.world(of)
        chest = self.world("Spine_03_skn")[0]
        self._reach(names, rotation @ vec(*place) + position, chest @ (vec(*elbow) * vec(mirror, 1, 1)), vec(0, 0, -1))
        self.rotation[names[2]] = turn(hand[0], -hand[1] * mirror, hand[2] * mirror)
        for name, old in zip(names, before):
            self.rotation[name] = _between(old, self.rotation[name], share)

    def keep_upright(self):
        """Whatever the mittens hold stands upright and looks where the chest looks."""
        chest = self.world("Spine_03_skn")[0]
        level = turn(-self.tip, np.degrees(np.arctan2(chest[0, 2], chest[2, 2])))
        for side in "LR":
            self.rotation[f"Prop_{side}_jnt"] = self.world(f"Hand_{side}_skn")[0].T @ level

    def _reach(self, names, target, pole, rest_pole, stretches=False):
        """Two links turn so that the third joint lies on target, the middle one towards pole."""
        upper, lower, end = names
        parent_rotation, parent_position = self.world(PARENT[upper])
        start = parent_position + parent_rotation @ (OFFSET[upper] + self.shift[upper])
        upper_length, lower_length = np.linalg.norm(OFFSET[lower]), np.linalg.norm(OFFSET[end])
        way = target - start
        distance = np.linalg.norm(way)
        straight = upper_length + lower_length
        longer = max(distance / (straight * .9995), 1.0) if stretches else 1.0       # felt gives a little
        upper_length, lower_length = upper_length * longer, lower_length * longer
        reach = np.clip(distance, abs(upper_length - lower_length) * 1.01, straight * longer * .9995)
        way = way / max(distance, 1e-6)
        out = normalised(pole - way * (pole @ way))
        along = (reach**2 + upper_length**2 - lower_length**2) / (2 * reach)
        height = np.sqrt(max(upper_length**2 - along**2, 0))
        joint = way * along + out * height
        upper_world = _frame(joint, np.cross(out, way)) @ _rest_frame(upper, lower, end, rest_pole, OFFSET[lower]).T
        lower_world = _frame(way * reach - joint, np.cross(out, way)) @ _rest_frame(upper, lower, end, rest_pole, OFFSET[end]).T
        self.rotation[upper] = parent_rotation.T @ upper_world
        self.rotation[lower] = upper_world.T @ lower_world
        if stretches:
            self.shift[lower], self.shift[end] = OFFSET[lower] * (longer - 1), OFFSET[end] * (longer - 1)

    def world(self, bone):
        """Rotation and position of a bone now."""
        if bone is None:
            return np.eye(3), np.zeros(3)
        rotation, position = self.world(PARENT[bone])
        return rotation @ self.rotation[bone], position + rotation @ (OFFSET[bone] + self.shift[bone])


def _frame(direction, axis):
    direction = normalised(direction)
    axis = normalised(axis - direction * (axis @ direction))
    return np.stack([direction, axis, np.cross(direction, axis)], 1)


def _rest_frame(upper, lower, end, pole, link):
    whole = normalised(OFFSET[lower] + OFFSET[end])
    return _frame(link, np.cross(pole, whole))


def _about(axis, degrees):
    axis = normalised(axis)
    x, y, z = axis
    cross = np.array([[0, -z, y], [z, 0, -x], [-y, x, 0]])
    angle = np.radians(degrees)
    return np.eye(3) + np.sin(angle) * cross + (1 - np.cos(angle)) * cross @ cross


def _between(a, b, share):
    """The rotation part of the way from a to b."""
    difference = a.T @ b
    angle = np.degrees(np.arccos(np.clip((np.trace(difference) - 1) / 2, -1, 1)))
    if share in (0, 1) or angle < 1e-4:
        return b if share else a
    axis = vec(difference[2, 1] - difference[1, 2], difference[0, 2] - difference[2, 0], difference[1, 0] - difference[0, 1])
    return a @ _about(axis, angle * share)


# ---- timing ----

def wave(phase, times=1, shift=0.0):
    """A sine that closes after phase 1."""
    return np.sin(2 * np.pi * (times * phase + shift))


def between(t, *keys):
    """A value that eases from key to key: between(t, (0, 0), (.4, 30), (1.2, 30), (1.5, 0)). Values may be tuples."""
    if t <= keys[0][0]:
        return _value(keys[0][1])
    for (start, a), (end, b) in zip(keys, keys[1:]):
        if t <= end:
            return _value(a) + (_value(b) - _value(a)) * smooth_step(start, end, t)
    return _value(keys[-1][1])


def _value(value):
    return np.asarray(value, float) if np.ndim(value) else float(value)


def spring(t, start, bounces=2.5, fade=5.0):
    """Overshoot after a sudden move: 1 at start, swinging out."""
    return 0.0 if t < start else float(np.exp(-fade * (t - start)) * np.cos(2 * np.pi * bounces * (t - start)))


# ---- what swings behind: each link a point on a spring at its tip ----

_SWINGING = [                # bone, tip in rest (from the bone), stiffness, damping
    ("Ear_L_01_skn", (.050, .190, 0), 190, 9), ("Ear_L_02_skn", (.060, .120, -.02), 120, 7),
    ("Ear_R_01_skn", (-.050, .190, 0), 190, 9), ("Ear_R_02_skn", (-.060, .120, -.02), 120, 7),
    ("Hair_01_skn", (0, .120, 0), 210, 7),
    ("Tail_01_skn", (0, 0, -.085), 170, 9), ("Tail_02_skn", (0, .045, -.085), 130, 8), ("Tail_03_skn", (0, .060, -.080), 100, 7),
]


def _swing(figures, loops, strength):
    """Ears, hair and tail lag behind whatever carries them."""
    steps, points = 4, {}
    step = 1 / FRAMES_A_SECOND / steps
    rounds = 4 if loops else 1
    for turn_number in range(rounds):
        for index, figure in enumerate(figures):
            for bone, tip, stiffness, damping in _SWINGING:
                own = figure.rotation[bone] = figure.__dict__.setdefault("authored", {}).setdefault(bone, figure.rotation[bone])
                rotation, position = figure.world(PARENT[bone])
                position = position + rotation @ OFFSET[bone]
                goal = position + rotation @ own @ vec(*tip)
                at, speed = points.get(bone, (goal, np.zeros(3)))
                for _ in range(steps):
                    speed = speed + ((goal - at) * stiffness - speed * damping) * step
                    at = at + speed * step
                points[bone] = at, speed
                length = np.linalg.norm(tip)
                behind = goal + np.clip(np.linalg.norm(at - goal), 0, length * .40) * normalised(at - goal) * strength
                rest, now = normalised(own @ vec(*tip)), normalised(rotation.T @ (behind - position))
                angle = np.degrees(np.arccos(np.clip(rest @ now, -1, 1)))
                if angle > 1e-3:
                    figure.rotation[bone] = _about(np.cross(rest, now), angle) @ own


# ---- clips ----

_clips = []


def clip(seconds, loop=False, swing=1.0, events=()):
    """A recipe for one clip: the function gets a fresh Figure, the time, and its share of the clip's length. Its name
    in CamelCase is the clip's name. events: (time, operation) pairs for the game."""
    def register(pose):
        name = "".join(word.capitalize() for word in pose.__name__.split("_"))
        _clips.append((name, pose, seconds, loop, swing, events))
        return pose
    return register


@functools.lru_cache(None)
def frames(name):
    """All moments of a clip; the last of a loop equals its first."""
    _, pose, seconds, loop, swing, _ = next(c for c in _clips if c[0] == name)
    count = round(seconds * FRAMES_A_SECOND)
    figures = []
    for index in range(count if loop else count + 1):
        figure = Figure()
        pose(figure, index / FRAMES_A_SECOND, index / count)
        figure.keep_upright()
        figures.append(figure)
    _swing(figures, loop, swing)
    return figures + figures[:1] if loop else figures


def clip_names():
    return [name for name, *_ in _clips]


def apply(armature, face, figure):
    """Shows a moment in Blender."""
    from mathutils import Matrix
    for bone in armature.pose.bones:
        if bone.name in figure.rotation:
            bone.rotation_mode = "QUATERNION"
            bone.rotation_quaternion = Matrix(figure.rotation[bone.name]).to_quaternion()
            bone.location = figure.shift[bone.name]
    for key in face.data.shape_keys.key_blocks[1:]:
        key.value = min(max(figure.moods[key.name], 0), 1)


# ---- the file ----

def _quaternions(matrices):
    result = []
    for m in matrices:
        w = np.sqrt(max(1 + m[0, 0] + m[1, 1] + m[2, 2], 1e-12)) / 2
        if w > .1:
            q = vec(m[2, 1] - m[1, 2], m[0, 2] - m[2, 0], m[1, 0] - m[0, 1], 4 * w * w) / (4 * w)
        else:                                                     # nearly half a turn: the largest axis first
            i = int(np.argmax(np.diag(m)))
            j, k = (i + 1) % 3, (i + 2) % 3
            s = 2 * np.sqrt(max(1 + m[i, i] - m[j, j] - m[k, k], 1e-12))
            q = np.zeros(4)
            q[i], q[j], q[k], q[3] = s / 4, (m[j, i] + m[i, j]) / s, (m[k, i] + m[i, k]) / s, (m[k, j] - m[j, k]) / s
        if result and q @ result[-1] < 0:                         # the short way round
            q = -q
        result.append(q / np.linalg.norm(q))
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


def clip_file(path):
    """Writes the bare skeleton, a stand-in for the face (so that moods have a target), and every clip."""
    binary, views, accessors = b"", [], []

    def store(values, kind, **more):
        nonlocal binary
        data = np.asarray(values, "<f4")
        views.append({"buffer": 0, "byteOffset": len(binary), "byteLength": data.nbytes})
        accessors.append({"bufferView": len(views) - 1, "componentType": 5126, "count": len(data), "type": kind, **more})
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
    for name, _, seconds, loop, _, events in _clips:
        channels, samplers, moments = [], [], frames(name)

        def track(node, what, values, tolerance, rest, kind):
            if np.abs(values - rest).max() < tolerance:
                return
            keys = _needed_keys(values, tolerance)
            times = np.array(keys) / FRAMES_A_SECOND
            samplers.append({"input": store(times, "SCALAR", min=[0.0], max=[float(np.float32(times[-1]))]),
                             "output": store(values[keys].ravel() if kind == "SCALAR" else values[keys], kind)})
            channels.append({"sampler": len(samplers) - 1, "target": {"node": node, "path": what}})

        for index, bone in enumerate(BONES):
            turns = _quaternions([moment.rotation[bone] for moment in moments])
            track(2 + index, "rotation", turns, .0012, vec(0, 0, 0, 1), "VEC4")
            places = np.array([OFFSET[bone] + moment.shift[bone] for moment in moments])
            track(2 + index, "translation", places, .0006, OFFSET[bone], "VEC3")
        moods = np.array([[moment.moods[mood] for mood in MOODS] for moment in moments])
        track(1, "weights", np.clip(moods, 0, 1), .01, 0, "SCALAR")
        extras = {"wrap": "Loop" if loop else "Once", "events": [{"time": t, "call": call} for t, call in events]}
        animations.append({"name": name, "channels": channels, "samplers": samplers, "extras": extras})

    face = {"name": "Face", "primitives": [{"attributes": {"POSITION": position}, "targets": [{"POSITION": still}] * len(MOODS)}],
            "weights": [0] * len(MOODS), "extras": {"targetNames": list(MOODS)}}
    write_glb(path, {"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}], "nodes": nodes, "meshes": [face],
                     "accessors": accessors, "bufferViews": views, "buffers": [{"byteLength": len(binary)}],
                     "animations": animations}, binary)
