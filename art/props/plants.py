"""Plants in pots, and flowers."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, DUSTY_BLUE, LEAF, MUSTARD
from studio.materials import FELT, GLAZE
from studio.models import prop
from studio.wood import Kit, at, curve, leaf

SOIL, DARK_LEAF = "#7A5444", "#4F8A5B"


def flower_pot(kit, radius, height, colour):
    kit.turned([(0, 0), (radius * .70, 0), (radius * .92, height * .72), (radius, height * .74),
                (radius * 1.04, height), (radius * .90, height),
                (radius * .88, height * .86), (0, height * .88)], 18, .005, colour, GLAZE, steps=1)
    kit.turned([(radius * .895, height * .88), (0, height * .94)], 14, 0, SOIL, FELT)


@prop
def cactus():
    """With a flower on its head."""
    kit = Kit()
    flower_pot(kit, .080, .100, CORAL)

    def ribs(points):
        turn = np.arctan2(points[:, 1], points[:, 0])
        return points * np.stack([1 - .12 * np.abs(np.cos(turn * 4))] * 2 + [np.ones(len(points))], 1)
    kit.turned(curve([(.046, .085), (.062, .150), (.056, .235), (0, .272)], 2), 24, 0, LEAF, FELT, bend=ribs)
    for side, low, high in ((-1, .160, .235), (1, .130, .200)):
        kit.tube([(side * .040, 0, low), (side * .095, 0, low + .004), (side * .106, 0, high)], .024, 9, LEAF, FELT,
                 smooth=3)
    for i in range(6):
        kit.cutout(leaf(.050, .034), .012, 0, "#F28CA8", FELT, place=at(z=.266, turn_z=i * 60) @ at(turn_y=58))
    kit.turned([(.014, 0), (.010, .010), (0, .013)], 9, 0, MUSTARD, FELT, place=at(z=.272))
    for side in (-1, 1):
        kit.turned([(.0090, -.004), (.0074, .0035), (0, .0050)], 9, 0, "#3B2F35", GLAZE,
                   place=at(side * .0205, -.0558, .188, turn_x=90, turn_z=side * 20))
        kit.turned([(.0110, -.005), (0, .003)], 9, 0, "#F28CA8", GLAZE, place=at(side * .037, -.0467, .170, turn_x=90, turn_z=side * 36))
    kit.tube([(-.015, -.0585, .173), (0, -.0612, .162), (.015, -.0585, .173)], .0037, 5, "#3B2F35", GLAZE, smooth=3)
    return [kit.build("Cactus")]


@prop
def house_plant():
    """Large leaves in a striped pot."""
    kit = Kit()
    flower_pot(kit, .120, .170, CREAM)
    kit.turned([(.098, .050), (.104, .054), (.1095, .082), (.106, .086)], 18, 0, DUSTY_BLUE, GLAZE)
    for i, (lean, length) in enumerate(((8, .42), (34, .40), (38, .36), (36, .40), (40, .37), (36, .39), (62, .30),
                                        (64, .30), (60, .31))):
        turn = i * 72 + (36 if i > 5 else 0) + 20
        droop = lambda points, bow=lean / 60: points + np.stack([0 * points[:, 0], -bow * 1.1 * points[:, 2]**2,
                                                                 -bow * .3 * points[:, 2]**2], 1)
        with kit.placed(at(z=.140, turn_z=turn) @ at(turn_x=lean)):
            kit.tube([(0, 0, 0), (0, 0, length * .5)], .009, 5, DARK_LEAF, FELT, smooth=0, caps=False, bend=droop)
            kit.cutout(leaf(length * .68, .150, 6) + np.array([0, length * .42]), .014, 0, LEAF if i % 2 else DARK_LEAF,
                       FELT, bend=droop)
    return [kit.build("HousePlant")]


@prop
def sunflower():
    kit = Kit()
    flower_pot(kit, .085, .105, DUSTY_BLUE)
    kit.tube([(0, 0, .09), (.010, 0, .25), (0, 0, .42)], .012, 7, LEAF, FELT, smooth=3)
    for side, z in ((-1, .200), (1, .255)):
        kit.cutout(leaf(.130, .075), .014, 0, LEAF, FELT, place=at(.006, 0, z, turn_y=side * 58))
    body, face = kit.build("Sunflower"), Kit()
    with face.placed(at(0, -.012, .425)):
        for i in range(12):
            face.cutout(leaf(.085, .056), .014, 0, "#F9C23C", FELT,
                        place=at(y=.004 * (i % 2), turn_y=i * 30) @ at(z=.050))
        face.turned([(.068, 0), (.064, .016), (.040, .024), (0, .026)], 18, 0, "#8A5A3C", FELT, place=at(turn_x=90))
    return [body, face.build("Face", floor=False, pivot=(0, 0, .425), parent=body)]


@prop
def tulips():
    """Three in a vase."""
    kit = Kit()
    kit.turned(curve([(.050, 0), (.078, .045), (.070, .095), (.036, .140), (.050, .170)],
                     3) + [(.042, .168), (.030, .140), (0, .136)], 18, 0, "#7FB9C9", GLAZE)
    for x, y, height, colour in ((-.075, .010, .290, BERRY), (.005, -.012, .330, MUSTARD),
                                 (.080, .008, .285, "#E58BB0")):
        kit.tube([(x * .15, 0, .140), (x * .45, y * .5, .220), (x, y, height)], .0085, 6, LEAF, FELT, smooth=3)
        with kit.placed(at(x, y, height, turn_y=x * 220)):
            kit.turned([(0, -.006), (.030, .006), (.037, .034), (.026, .060)], 10, 0, colour, FELT)
            for i in range(3):
                kit.cutout(leaf(.082, .058), .010, 0, colour, FELT, place=at(turn_z=i * 120) @ at(y=-.027, turn_x=3))
    for side in (-1, 1):
        kit.cutout(leaf(.150, .044), .010, 0, LEAF, FELT, place=at(side * .010, -.014, .150, turn_y=side * 38))
    return [kit.build("Tulips")]
