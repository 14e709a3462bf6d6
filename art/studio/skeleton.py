"""The one skeleton of all dolls. In the rest pose every bone points straight up, so every rest rotation in the .glb
is identity: clips, garments and the game's code all speak plain axes."""
import bpy
import numpy as np
from .blender import add_object, select_only
from .maths import vec

# name: (parent, position). The doll looks along -y; its left is +x.
_MIDDLE = {
    "Root_skn": (None, (0, 0, 0)),
    "Hips_skn": ("Root_skn", (0, .005, .245)),
    "Spine_01_skn": ("Root_skn", (0, .005, .245)),       # the same place: both turn together as the pelvis
    "Spine_02_skn": ("Spine_01_skn", (0, .004, .345)),
    "Spine_03_skn": ("Spine_02_skn", (0, .002, .435)),
    "Spine_01_jnt": ("Spine_03_skn", (0, -.100, .420)),  # in front of the chest: holds what both hands carry
    "Neck_skn": ("Spine_03_skn", (0, .004, .510)),
    "Head_skn": ("Neck_skn", (0, .004, .555)),
    "Jaw_skn": ("Head_skn", (0, -.080, .658)),
    "Hair_01_skn": ("Head_skn", (0, .010, .940)),
    "Skirt_skn": ("Hips_skn", (0, .005, .320)),          # only garments hang on it
    "Lap_skn": ("Skirt_skn", (0, -.140, .280)),          # the front of a skirt
    "Cape_01_skn": ("Spine_03_skn", (0, .090, .485)),    # from between the shoulders: capes, wings, whatever hangs there
    "Cape_02_skn": ("Cape_01_skn", (0, .150, .330)),     # the lower half of a long one
    "Tail_01_skn": ("Hips_skn", (0, .115, .230)),
    "Tail_02_skn": ("Tail_01_skn", (0, .200, .225)),
    "Tail_03_skn": ("Tail_02_skn", (0, .285, .270)),
}
_LEFT = {                                                # and mirrored: _L_ becomes _R_
    "Eye_L_skn": ("Head_skn", (.108, -.100, .726)),
    "Ear_L_01_skn": ("Head_skn", (.105, .010, .905)),
    "Ear_L_02_skn": ("Ear_L_01_skn", (.160, .015, 1.095)),
    "Clav_L_skn": ("Spine_03_skn", (.040, .002, .480)),
    "Arm_L_skn": ("Clav_L_skn", (.098, .002, .462)),
    "Forearm_L_skn": ("Arm_L_skn", (.186, .002, .402)),
    "Hand_L_skn": ("Forearm_L_skn", (.274, .000, .332)),
    "Thumb_L_skn": ("Hand_L_skn", (.272, -.034, .314)),
    "Prop_L_jnt": ("Hand_L_skn", (.302, -.040, .292)),   # the palm
    "Thigh_L_skn": ("Hips_skn", (.078, .002, .205)),
    "Shin_L_skn": ("Thigh_L_skn", (.086, .000, .140)),
    "Foot_L_skn": ("Shin_L_skn", (.090, .002, .072)),
}


def other_side(name):
    return name.replace("_L_", "_R_")


PARENT, POSITION = {}, {}
for _name, (_parent, _position) in _MIDDLE.items():
    PARENT[_name], POSITION[_name] = _parent, vec(*_position)
for _mirror in (False, True):
    for _name, (_parent, _position) in _LEFT.items():
        _bone = other_side(_name) if _mirror else _name
        PARENT[_bone] = other_side(_parent) if _mirror else _parent
        POSITION[_bone] = vec(*_position) * (vec(-1, 1, 1) if _mirror else 1)
BONES = list(PARENT)
INDEX = {bone: index for index, bone in enumerate(BONES)}


def armature(name="Doll"):
    data = bpy.data.armatures.new(name)
    thing = add_object(name, data)
    select_only([thing])
    bpy.ops.object.mode_set(mode="EDIT")
    for bone in BONES:
        made = data.edit_bones.new(bone)
        made.head = POSITION[bone]
        made.tail = POSITION[bone] + vec(0, 0, .04)
        made.roll = 0
        if PARENT[bone]:
            made.parent = data.edit_bones[PARENT[bone]]
    bpy.ops.object.mode_set(mode="OBJECT")
    return thing


def bind(thing, weights, skeleton):
    """weights: one row a vertex, one column a bone (see BONES)."""
    weights = four_strongest(weights)
    for bone, column in zip(BONES, weights.T):
        users = np.nonzero(column > 0)[0]
        if len(users):
            group = thing.vertex_groups.new(name=bone)
            for vertex in users:
                group.add([int(vertex)], float(column[vertex]), "REPLACE")
    thing.parent = skeleton
    thing.modifiers.new("Skeleton", "ARMATURE").object = skeleton


def four_strongest(weights):
    """At most four bones a vertex, adding up to 1."""
    weights = np.array(weights)
    np.put_along_axis(weights, np.argsort(-weights, axis=1)[:, 4:], 0, 1)
    weights[weights < 0.01] = 0
    return weights / weights.sum(1, keepdims=True)


def chain_weights(p, joints):
    """Shares of the links of a chain, summing to 1. joints: (position, direction, softness) of each bend."""
    shares = [np.ones(len(p))]
    for position, direction, softness in joints:
        direction = vec(*direction) / np.linalg.norm(direction)
        beyond = np.clip((p - position) @ direction / (2 * softness) + 0.5, 0, 1)
        beyond = beyond * beyond * (3 - 2 * beyond)
        shares.append(shares[-1] * beyond)
        shares[-2] = shares[-2] * (1 - beyond)
    return shares
