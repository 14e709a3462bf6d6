"""The body that all dolls share: its shape, its weights, its mesh.

THE ORDER OF THE BODY'S TRIANGLES IS A CONTRACT: garments list the triangles they hide. Whoever changes the shape,
the cell size or the meshing builds every garment anew."""
import functools
import hashlib
import numpy as np
from .maths import smooth_step, vec
from .shapes import cone, ellipsoid, join, mesh, normals, soft_max, soft_min
from .skeleton import BONES, INDEX, POSITION, chain_weights, four_strongest

CELL = 0.0264
ARM_DIRECTION = (.77, 0, -.60)          # from shoulder to mitten, doll's left


def torso(p):
    tummy = ellipsoid(p, (0, -.010, .292), (.152, .142, .122))
    chest = ellipsoid(p, (0, .004, .425), (.100, .095, .100))
    neck = ellipsoid(p, (0, .004, .520), (.078, .076, .070))
    return join(.075, tummy, chest, neck)


def arm(p, side):
    """side: 1 is the doll's left, -1 its right."""
    upper = cone(p, (.070 * side, .002, .466), (.186 * side, .002, .402), .050, .051)
    lower = cone(p, (.186 * side, .002, .402), (.266 * side, .000, .338), .051, .048)
    mitten = ellipsoid(p, (.300 * side, -.004, .310), (.062, .050, .055), "y", 38 * side)
    return join(.022, upper, lower, mitten, thumb(p, side))


def thumb(p, side):
    return cone(p, (.284 * side, -.022, .320), (.250 * side, -.056, .306), .026, .022)


def leg(p, side):
    shank = cone(p, (.078 * side, .002, .190), (.090 * side, .002, .070), .068, .058)
    foot = ellipsoid(p, (.098 * side, -.038, .052), (.068, .104, .054), "z", 8 * side)
    return join(.030, shank, foot)


def body(p):
    legs = soft_min(leg(p, 1), leg(p, -1), .005)
    whole = join(.034, torso(p), arm(p, 1), arm(p, -1), legs)
    return soft_max(whole, .004 - p[:, 2], .014)                  # flat soles


@functools.lru_cache(None)
def body_mesh():
    """Vertices, quads, normals."""
    vertices, quads = mesh(body, (-15 * CELL, -7 * CELL, -CELL), (15 * CELL, 7 * CELL, 23 * CELL), CELL)
    return vertices, quads, normals(body, vertices)


def body_version():
    """Changes with the numbering of the body's triangles; dolls and garments carry it, and art/make compares."""
    return hashlib.md5(body_mesh()[1].astype("<i4").tobytes()).hexdigest()[:8]


def weights(p):
    """Bone weights (see skeleton.BONES) as a function of position, for the body and for everything worn on it."""
    result = np.zeros((len(p), len(BONES)))
    trunk, trunk_distance = np.ones(len(p)), torso(p)

    for side, name in ((1, "L"), (-1, "R")):
        share = smooth_step(-.030, .030, trunk_distance - arm(p, side)) * (p[:, 0] * side > 0)
        direction = vec(*ARM_DIRECTION) * vec(side, 1, 1)
        clavicle, upper, lower, hand = chain_weights(p, [
            (POSITION[f"Arm_{name}_skn"], direction, .034), (POSITION[f"Forearm_{name}_skn"], direction, .034),
            (POSITION[f"Hand_{name}_skn"], direction, .020)])
        in_thumb = smooth_step(.006, -.014, thumb(p, side) + .004) * hand
        for bone, value in (("Clav", clavicle), ("Arm", upper), ("Forearm", lower), ("Hand", hand - in_thumb),
                            ("Thumb", in_thumb)):
            result[:, INDEX[f"{bone}_{name}_skn"]] = value * share
        trunk = trunk - share
    trunk = np.clip(trunk, 0, 1)

    in_legs = np.zeros(len(p))
    for side, name in ((1, "L"), (-1, "R")):
        share = smooth_step(-.040, .040, trunk_distance - leg(p, side)) * smooth_step(-.012, .012, p[:, 0] * side)
        thigh, shin, foot = chain_weights(p, [
            (POSITION[f"Shin_{name}_skn"], (0, 0, -1), .038), (POSITION[f"Foot_{name}_skn"], (0, -.5, -.8), .024)])
        for bone, value in (("Thigh", thigh), ("Shin", shin), ("Foot", foot)):
            result[:, INDEX[f"{bone}_{name}_skn"]] = value * share * trunk
        in_legs += share
    trunk = trunk * np.clip(1 - in_legs, 0, 1)

    up = (0, 0, 1)
    column = chain_weights(p, [(POSITION["Spine_01_skn"] + vec(0, 0, .035), up, .045),
                               (POSITION["Spine_02_skn"], up, .045),
                               (POSITION["Spine_03_skn"], up, .040), (POSITION["Neck_skn"], up, .028),
                               (POSITION["Head_skn"], up, .022)])
    for bone, value in zip(("Hips", "Spine_01", "Spine_02", "Spine_03", "Neck", "Head"), column):
        result[:, INDEX[bone + "_skn"]] += value * trunk
    return four_strongest(result)
