"""Pictures of felt in wooden frames. They stand by themselves, or hang."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, DUSTY_BLUE, HONEY, LEAF, MINT, MUSTARD
from studio.materials import FELT, GLAZE, WOOD
from studio.models import prop
from studio.wood import Kit, at, circle, leaf, star


def frame(kit, width, height, colour, ground, material=WOOD):
    """One piece of wood, round at its corners and on its edges."""
    half, lath, soft = .018, .036, .013
    turn = np.radians([0, 45, 90, 90, 135, 180, 180, 225, 270, 270, 315, 360, 360])
    out = np.stack([np.cos(turn), np.sin(turn)], 1)
    corner = np.array([(1, 1)] * 3 + [(-1, 1)] * 3 + [(-1, -1)] * 3 + [(1, -1)] * 3 + [(1, 1)])
    points, normals, uv = [], [], []
    for inset, y, lean in ((0, half, 0), (0, soft - half, 0), (soft * .3, soft * .3 - half, 45), (soft, -half, 90),
                           (lath - soft, -half, 90), (lath - soft * .3, soft * .3 - half, 135), (lath, soft - half, 180),
                           (lath, half, 180)):
        radius = max(.026 - inset, .0005)
        x, z = (corner * (np.array([width, height]) / 2 - inset - radius) + out * radius).T
        c, s = np.cos(np.radians(lean)), np.sin(np.radians(lean))
        points.append(np.stack([x, np.full(13, y), z + height / 2], 1))
        normals.append(np.stack([out[:, 0] * c, np.full(13, -s), out[:, 1] * c], 1))
        along = np.concatenate([[0], np.cumsum(np.hypot(np.diff(x), np.diff(z)))])
        uv.append(np.stack([along, np.full(13, inset + y)], 1))
    k = (np.arange(7)[:, None] * 13 + np.arange(12)).ravel()
    kit.piece(np.concatenate(points), np.concatenate(normals), np.concatenate(uv),
              np.stack([k, k + 1, k + 14, k + 13], 1), colour, material)
    kit.box((0, .004, height / 2), (width - .03, .016, height - .03), .004, ground, FELT, cut_every=.05)


@prop
def moon_picture():
    kit = Kit()
    frame(kit, .300, .360, HONEY, "#5E6FA8")
    turn = np.radians(np.linspace(48, 312, 14))
    outer = [(np.cos(t) * .085, np.sin(t) * .085) for t in turn]
    inner = [(.030 + np.cos(t) * .070, np.sin(t) * .070) for t in np.radians(np.linspace(292, 68, 14))]
    for i in range(13):                                   # a crescent's middle does not see its horns: strips do
        kit.cutout([outer[i], outer[i + 1], inner[12 - i], inner[13 - i]], .012, 0, "#FFE9A0", FELT,
                   place=at(.005, -.008, .190), glued=True)
    for x, z, size in ((.070, .275, .050), (.085, .170, .036), (-.090, .290, .034), (.045, .095, .042)):
        kit.cutout(star(size), .012, .003, CREAM, FELT, place=at(x, -.008, z), glued=True)
    return [kit.build("MoonPicture", rays=160)]


@prop
def boat_picture():
    kit = Kit()
    frame(kit, .380, .300, CORAL, "#CDE8EC", GLAZE)
    for z, y, colour, shift in ((.088, -.010, DUSTY_BLUE, 0), (.066, -.018, "#5F94B5", .3)):
        waves = [(x, .010 * np.sin(x * 70 + shift * 8)) for x in np.linspace(.158, -.158, 21)]
        kit.cutout([(-.158, -.055), (.158, -.055)] + waves, .010, 0, colour, FELT, place=at(0, y, z), glued=True)
    kit.cutout([(-.060, 0), (.060, 0), (.085, .042), (-.085, .042)], .010, .003, BERRY, FELT, place=at(0, -.013, .080),
               glued=True)
    kit.cutout([(0, 0), (.066, 0), (0, .105)], .010, .003, "#FFFDF4", FELT, place=at(.006, -.012, .130), glued=True)
    kit.cutout([(0, 0), (0, .080), (-.048, 0)], .010, .003, MUSTARD, FELT, place=at(-.006, -.012, .130), glued=True)
    kit.cutout(circle(.024, 14), .010, .003, MUSTARD, FELT, place=at(-.115, -.010, .230), glued=True)
    return [kit.build("BoatPicture", rays=160)]


@prop
def flower_picture():
    """An oval frame."""
    kit = Kit()
    t = np.linspace(0, 2 * np.pi, 25)
    kit.tube([(np.cos(a) * .125, 0, .180 + np.sin(a) * .160) for a in t], .020, 8, MINT, GLAZE, smooth=0, caps=False)
    kit.turned([(.118, -.010), (.104, 0), (.070, .002), (.040, .002), (0, .002)], 20, 0, "#FFF1DC", FELT,
               place=at(0, 0, .180, turn_x=90, scale=(1, 1.28, 1)))
    kit.cutout([(-.007, 0), (.007, 0), (.007, .140), (-.007, .140)], .010, 0, LEAF, FELT, place=at(0, -.006, .070),
               glued=True)
    for side in (-1, 1):
        kit.cutout(leaf(.075, .040), .010, .003, LEAF, FELT, place=at(0, -.008, .095, turn_y=side * 55), glued=True)
    for i in range(6):
        kit.cutout(leaf(.062, .052), .010, .003, "#EE8FA6", FELT,
                   place=at(0, -.010 - .002 * (i % 2), .215, turn_y=i * 60), glued=True)
    kit.turned([(.022, 0), (.016, .010), (0, .012)], 12, 0, MUSTARD, FELT, place=at(0, -.014, .215, turn_x=90))
    return [kit.build("FlowerPicture")]
