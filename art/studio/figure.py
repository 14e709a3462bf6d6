"""A doll in one moment. Axes as in glTF: x the doll's left, y up, z to the front; degrees and metres."""
import numpy as np
from .faces import MOODS
from .maths import normalised, vec
from .skeleton import BONES, PARENT, POSITION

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
        self.held = {}                       # "L", "R": how that is turned which a mitten plays with, else it stands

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

    def gather_clothes(self):
        """For sitting: hems of skirt and cape rest on the seat, and the skirt's front on the legs."""
        self.shift["Skirt_skn"], self.shift["Lap_skn"] = vec(0, .046, -.004), vec(0, .082, -.022)
        self.shift["Cape_02_skn"] = vec(0, .035, 0)

    # ---- limbs ----

    def feet(self, left=(0, 0, 0), right=(0, 0, 0), left_turn=(0, 0, 0), right_turn=(0, 0, 0), heels=(0, 0),
             swivel=0, knees=(.25, 0, 1)):
        """Ankles at their resting place plus a shift, whatever the pelvis does: planted feet never slide.
        turns: of the feet, in the world; heels: degrees by which left and right roll up onto the ball;
        swivel: degrees by which both turn on it."""
        for side, shift, rotation, heel in (("L", left, left_turn, heels[0]), ("R", right, right_turn, heels[1])):
            mirror = vec(1 if side == "L" else -1, 1, 1)
            names = [f"{link}_{side}_skn" for link in ("Thigh", "Shin", "Foot")]
            rolled = turn(*rotation) @ turn(heel, swivel)
            ankle = REST[names[2]] + BALL - turn(heel, swivel) @ BALL + vec(*shift)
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
        self.rotation[f"Forearm_{side}_skn"] = about(vec(-.6 * mirror, -.8, 0) * mirror, elbow)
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
            self.rotation[name] = part_way(old, self.rotation[name], share)

    def carry(self, side, place, x=0, y=0, z=0, of="Spine_03_skn"):
        """What a mitten plays with is at a place given relative to a bone, turned in its axes, whatever the mitten does:
        bring that there, too."""
        rotation, position = self.world(of)
        hand_turn, wrist = self.world(f"Hand_{side}_skn")
        self.held[side] = rotation @ turn(x, y, z)
        way = position + rotation @ vec(*place) - wrist
        self.shift[f"Prop_{side}_jnt"] = hand_turn.T @ way - OFFSET[f"Prop_{side}_jnt"]

    def keep_upright(self):
        """Whatever the mittens hold stands upright and looks where the chest looks."""
        chest = self.world("Spine_03_skn")[0]
        level = turn(-self.tip, np.degrees(np.arctan2(chest[0, 2], chest[2, 2])))
        for side in "LR":
            self.rotation[f"Prop_{side}_jnt"] = self.world(f"Hand_{side}_skn")[0].T @ self.held.get(side, level)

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
        upper_world = _frame(joint, np.cross(out, way)) @ _rest_frame(lower, end, rest_pole, OFFSET[lower]).T
        lower_world = _frame(way * reach - joint,
                             np.cross(out, way)) @ _rest_frame(lower, end, rest_pole, OFFSET[end]).T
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


def _rest_frame(lower, end, pole, link):
    whole = normalised(OFFSET[lower] + OFFSET[end])
    return _frame(link, np.cross(pole, whole))


def about(axis, degrees):
    """Rotation matrix about any axis."""
    axis = normalised(axis)
    x, y, z = axis
    cross = np.array([[0, -z, y], [z, 0, -x], [-y, x, 0]])
    angle = np.radians(degrees)
    return np.eye(3) + np.sin(angle) * cross + (1 - np.cos(angle)) * cross @ cross


def part_way(a, b, share):
    """The rotation part of the way from a to b."""
    difference = a.T @ b
    angle = np.degrees(np.arccos(np.clip((np.trace(difference) - 1) / 2, -1, 1)))
    if share in (0, 1) or angle < 1e-4:
        return b if share else a
    axis = vec(difference[2, 1] - difference[1, 2], difference[0, 2] - difference[2, 0],
               difference[1, 0] - difference[0, 1])
    return a @ about(axis, angle * share)
