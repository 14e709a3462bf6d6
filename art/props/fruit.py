"""Fruit, each as large as a doll's hand can hold."""
import numpy as np
from studio.colours import BERRY, LEAF, WALNUT, rgb
from studio.food import CARAMEL, food, standing
from studio.materials import FELT, GLAZE, RUBBER
from studio.maths import mix, smooth_step
from studio.wood import at, curve, leaf, star

FLESH = "#FFF3D6"


def ripe(points):
    """An apple is red where the sun was; round its stalk and on the other side it stays yellow."""
    yellow = smooth_step(.6, 1.5, points[:, 2] * 9 + points[:, 0] * 8)
    return mix(rgb(BERRY), rgb("#F8CF5A"), yellow)


@food
def apple(kit):
    side = curve([(0, .014), (.030, 0), (.068, .040), (.080, .088), (.058, .126), (.026, .130), (0, .108)], 4)
    with kit.placed(standing() if kit.cut else at()):
        if kit.cut:
            kit.halved(side, ripe, 18)
            kit.face(side, .90, FLESH)
            kit.face(side, .34, "#F3DDA4", .007)
            kit.pips([(-.011, .064, 12), (.011, .064, -12)], y=-.010)
        else:
            kit.turned(side, 26, 0, ripe, RUBBER)
        kit.stalk(.125, material=RUBBER)                            # all of one: a child may heap up hundreds
        kit.leaf(.085, .050, at(.006, 0, .140, turn_y=62, turn_z=-15), RUBBER)
        if kit.cooked and kit.cut:
            kit.honey(.075, at(0, -.012, .070))
        elif kit.cooked:
            kit.coat(side, .125)


@food
def pear(kit):
    side = curve([(0, .010), (.034, 0), (.076, .040), (.074, .085), (.044, .135), (.034, .165), (.016, .180),
                  (0, .178)],
                 4)
    with kit.placed(standing() if kit.cut else at()):
        if kit.cut:
            kit.halved(side, "#B9CC5C", 16)
            kit.face(side, .90, FLESH)
            kit.face(side[:17], .45, "#EAD9A0", .007)
            kit.pips([(-.011, .062, 12), (.011, .062, -12)], y=-.010)
        else:
            kit.turned(side, 23, 0, "#B9CC5C", RUBBER)
        kit.stalk(.185, -.015)
        kit.leaf(.085, .050, at(-.004, 0, .195, turn_y=-70, turn_z=15))
        if kit.cooked and kit.cut:
            kit.honey(.070, at(0, -.012, .066))
        elif kit.cooked:
            kit.coat(side, .135)


@food
def banana(kit):
    if kit.cut:                                                     # a thick coin in its peel
        with kit.placed(standing(-24) @ at(z=.06, turn_x=90)):
            kit.disc(.066, .050, "#F8D048")
            kit.disc(.057, .010, "#FFF3C4", 22, place=at(z=.046))
            kit.disc(.034, .004, "#F9DF93", 18, place=at(z=.0545))
            for turn in (90, 210, 330):
                kit.turned([(.007, 0), (0, .004)], 6, 0, "#C79A4B", GLAZE,
                           place=at(turn_z=turn) @ at(x=.015, z=.058, scale=(1.6, 1, 1)))
            if kit.cooked:
                kit.honey(.085, at(z=.058, turn_x=-90))
        return
    arc = [(np.sin(t) * .155, 0, .185 - np.cos(t) * .155) for t in np.radians(np.linspace(-68, 62, 22))]

    def thick(t):
        return .38 + .62 * np.sin(np.pi * (.08 + .84 * t))**.55
    kit.tube(arc, .034, 7, "#F8D048", RUBBER, smooth=0, taper=thick)
    kit.tube([arc[0], (-.160, 0, .150)], .015, 7, "#B9A03F", RUBBER, smooth=0)
    kit.tube([arc[-1], (.140, 0, .120)], .014, 7, "#7A5A3A", RUBBER, smooth=0)
    if kit.cooked:                                                  # stripes of caramel round it
        for first in (4, 8, 12, 16):
            kit.tube(arc[first:first + 3], .0365 * thick(first / 21), 9, CARAMEL, RUBBER, smooth=0, caps=False)


@food
def strawberry(kit):
    side = [(0, 0), *curve([(.012, .003), (.052, .055), (.072, .105), (.052, .142), (0, .146)], 4)]
    with kit.placed(standing() if kit.cut else at()):
        if kit.cut:
            kit.halved(side, BERRY, 20)
            kit.face(side, .88, "#F58B83")
            kit.face(side, .52, "#FFEDE3", .007, up=.008)
        else:
            kit.turned(side, 24, 0, BERRY, RUBBER)
            for ring, (radius, z, lean) in enumerate(((.044, .045, 38), (.066, .078, 22), (.0725, .110, 0))):
                for i in range(6):
                    place = at(turn_z=i * 60 + ring * 30 + 12) @ at(x=radius, z=z, turn_y=90 + lean, scale=(1.5, 1, 1))
                    kit.turned([(.0060, -.001), (.0035, .003), (0, .0035)], 5, 0, "#FFE08A", GLAZE, place=place)
        kit.cutout(star(.15, 6, .45), .010, .003, LEAF, FELT, place=at(z=.152, turn_x=-90),
                   bend=lambda p: p + np.array([0, 4.5, 0]) * (p[:, :1]**2 + p[:, 2:]**2))
        kit.tube([(0, 0, .148), (.004, 0, .170), (.018, 0, .186)], .009, 6, LEAF, GLAZE, smooth=2)
        if kit.cooked and kit.cut:
            kit.honey(.070, at(0, -.012, .085))
        elif kit.cooked:
            kit.coat(side, .120)


@food
def orange(kit):
    radius = .085
    if not kit.cut:
        side = curve([(0, .006), (.045, .004), (.084, .050), (.084, .104), (.045, .152), (0, .150)], 3)
        kit.turned(side, 26, 0, "#F49436", RUBBER)
        kit.turned([(.014, .148), (.012, .156), (0, .157)], 5, 0, LEAF, FELT)
        for turn in (70, -60):
            kit.leaf(.080, .048, at(0, -.004, .152, turn_y=turn, turn_z=-20))
        if kit.cooked:
            kit.coat(side, .130, CARAMEL)
        return
    with kit.placed(standing() @ at(z=radius, turn_x=90)):
        kit.turned(curve([(0, -.050), (.050, -.042), (.080, -.018), (radius, 0)], 3) + [(.080, .008), (0, .008)], 30, 0,
                   "#F49436", RUBBER)
        kit.turned([(.079, .0085), (.077, .011), (0, .011)], 30, 0, "#FFF1D2", GLAZE)
        for i in range(8):
            wedge = [(0, .012), (.022, .058), (.012, .068), (-.012, .068), (-.022, .058)]
            kit.cutout(wedge, .008, .002, "#F9A640", RUBBER, place=at(
                z=.012, turn_z=i * 45) @ at(turn_x=-90), glued=True)
        if kit.cooked:
            kit.honey(.100, at(z=.018, turn_x=-90))


@food
def watermelon(kit):
    """Whole it is a striped ball; a slice rocks on its rind."""
    if not kit.cut:
        def stripes(points):
            wave = np.sin(np.arctan2(points[:, 1], points[:, 0]) * 7 + .7 * np.sin(points[:, 2] * 55))
            return np.where(wave[:, None] > 0, rgb("#93C46A"), rgb("#3F8050"))
        side = curve([(0, .004), (.060, .004), (.122, .062), (.122, .138), (.060, .196), (0, .196)], 3)
        kit.turned(side, 42, 0, stripes, RUBBER, squash=.92, place=at(z=.120, turn_y=90) @ at(z=-.100))
        kit.tube([(.100, 0, .120), (.135, 0, .130), (.140, 0, .160)], .009, 6, LEAF, GLAZE, smooth=2)
        if kit.cooked:
            kit.coat(curve([(0, -.120), (.080, -.090), (.118, 0), (.080, .090), (0, .120)], 4), .150, place=at(z=.122))
        return

    def half(radius):
        return [(np.cos(t) * radius, np.sin(t) * radius) for t in np.linspace(np.pi, 2 * np.pi, 21)]
    with kit.placed(at(scale=.80)):
        kit.cutout(half(.170), .075, .010, "#5C9E5A", RUBBER, place=at(z=.170))
        kit.cutout(half(.152), .080, .006, "#EAF3C8", RUBBER, place=at(z=.172))
        kit.cutout(half(.138), .088, .008, "#EE5D62", RUBBER, place=at(z=.175))
        for side in (-1, 1):
            for x, z in ((-.085, .135), (-.035, .142), (.030, .138), (.085, .130), (-.050, .090), (.005, .092),
                         (.052, .085)):
                kit.turned([(.011, 0), (.007, .005), (0, .006)], 6, 0, "#5A3036", GLAZE,
                           place=at(x, side * -.043, z, turn_x=90 * side, scale=(.75, 1, 1.3)))
        if kit.cooked:
            kit.honey(.090, at(0, -.049, .108))


@food
def grapes(kit):
    """Cut, it is a twig with three of them."""
    rows = (((.026, 1, 0), (.064, 3, .030), (.104, 5, .050), (.144, 6, .062)), ((.036, 1, 0), (.078, 2, .036)))[kit.cut]
    size = 1.35 if kit.cut else 1
    for row, (z, count, radius) in enumerate(rows):
        for i in range(count):
            t = 2 * np.pi * i / count + row * (.6 if not kit.cut else np.pi / 2) - np.pi / 2
            kit.turned([(0, -.028), (.020, -.019), (.028, 0), (.020, .019), (0, .028)], 9 + 3 * kit.cut, 0, "#8E6BC0",
                       RUBBER, place=at(np.cos(t) * radius, np.sin(t) * radius, z, scale=size))
    top = rows[-1][0] + .036
    if not kit.cut:
        kit.turned([(.045, .145), (.040, .170), (0, .178)], 9, 0, "#8E6BC0", RUBBER)
    kit.tube([(0, 0, top - .030), (.005, 0, top + .025), (.030, 0, top + .045)], .010, 6, WALNUT, GLAZE, smooth=2)
    for turn in (-75, 65)[kit.cut:]:
        kit.leaf(.095, .070, at(0, -.010, top + .008, turn_y=turn, turn_x=-20))
    if kit.cooked:
        kit.coat(curve([(.060, top - .120), (.088, top - .060), (.070, top - .010), (0, top + .004)], 3), .100)


@food
def pineapple(kit):
    rind, flesh = "#E9A63A", "#FFD95E"
    if kit.cut:                                                     # a ring
        def scallops(points):
            turn = np.arctan2(points[:, 1], points[:, 0])
            return points * np.stack([1 + .07 * np.abs(np.sin(turn * 5))] * 2 + [np.ones(len(points))], 1)
        with kit.placed(standing(-24) @ at(z=.08, turn_x=90)):
            kit.turned([(.026, .004), (.070, .004), (.078, .012), (.078, .032), (.070, .040), (.026, .040),
                        (.020, .022),
                        (.026, .004)], 30, 0, flesh, RUBBER, bend=scallops)
            for i in range(10):
                kit.tube([(.032, 0, .040), (.064, 0, .040)], .0030, 4, "#F0B93C", RUBBER, smooth=0, caps=False,
                         place=at(turn_z=i * 36 + 18))
            if kit.cooked:
                kit.turned(curve([(0, -.022), (.022, 0), (0, .022)], 4), 14, 0, BERRY, GLAZE, place=at(z=.034))
        return
    side = curve([(0, .004), (.044, 0), (.074, .050), (.072, .110), (.044, .152), (0, .156)], 3)
    kit.turned(side, 18, 0, rind, RUBBER)
    for ring, (radius, z, lean) in enumerate(
        ((.066, .030, 32), (.0745, .062, 8), (.0755, .094, -6), (.065, .126, -32))):
        for i in range(8):
            place = at(turn_z=i * 45 + ring * 22.5) @ at(x=radius, z=z, turn_y=90 + lean)
            kit.turned([(.021, -.004), (.008, .006), (0, .006)], 4, 0, "#F8C95A", RUBBER, place=place)
    for tier, (count, length, lean) in enumerate(((6, .075, 52), (5, .095, 28), (3, .105, 8))):
        for i in range(count):
            kit.cutout(leaf(length, .034, 4), .010, 0, LEAF, FELT,
                       place=at(z=.150, turn_z=i * 360 / count + tier * 25) @ at(turn_y=0, turn_x=lean))
    if kit.cooked:
        kit.coat(side, .105)
