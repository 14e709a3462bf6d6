"""Fruit, each as large as a doll's hand can hold."""
import numpy as np
from studio.colours import BERRY, LEAF, WALNUT
from studio.materials import FELT, GLAZE, RUBBER
from studio.models import prop
from studio.wood import Kit, at, curve, leaf, star


def stalk(kit, z, lean=.015):
    kit.tube([(0, 0, z - .025), (lean * .3, 0, z + .010), (lean, 0, z + .035)], .008, 6, WALNUT, GLAZE, smooth=2)


@prop
def apple():
    kit = Kit()
    kit.turned(curve([(0, .014), (.030, 0), (.068, .040), (.080, .088), (.058, .126), (.026, .130), (0, .108)], 4), 26,
               0, BERRY, RUBBER)
    stalk(kit, .125)
    kit.cutout(leaf(.085, .050), .012, .004, LEAF, FELT, place=at(.006, 0, .140, turn_y=62, turn_z=-15))
    return [kit.build("Apple")]


@prop
def pear():
    kit = Kit()
    kit.turned(curve([(0, .010), (.034, 0), (.076, .040), (.074, .085), (.044, .135), (.034, .165), (.016, .180),
                      (0, .178)], 4), 23, 0, "#B9CC5C", RUBBER)
    stalk(kit, .185, -.015)
    kit.cutout(leaf(.085, .050), .012, .004, LEAF, FELT, place=at(-.004, 0, .195, turn_y=-70, turn_z=15))
    return [kit.build("Pear")]


@prop
def banana():
    kit = Kit()
    arc = [(np.sin(t) * .155, 0, .185 - np.cos(t) * .155) for t in np.radians(np.linspace(-68, 62, 22))]
    kit.tube(arc, .034, 7, "#F8D048", RUBBER, smooth=0,
             taper=lambda t: .38 + .62 * np.sin(np.pi * (.08 + .84 * t))**.55)
    kit.tube([arc[0], (-.160, 0, .150)], .015, 7, "#B9A03F", RUBBER, smooth=0)
    kit.tube([arc[-1], (.140, 0, .120)], .014, 7, "#7A5A3A", RUBBER, smooth=0)
    return [kit.build("Banana")]


@prop
def strawberry():
    kit = Kit()
    side = curve([(.012, .003), (.052, .055), (.072, .105), (.052, .142), (0, .146)], 4)
    kit.turned([(0, 0)] + side, 24, 0, BERRY, RUBBER)
    for ring, (radius, z, lean) in enumerate(((.044, .045, 38), (.066, .078, 22), (.0725, .110, 0))):
        for i in range(6):
            place = at(turn_z=i * 60 + ring * 30 + 12) @ at(x=radius, z=z, turn_y=90 + lean, scale=(1.5, 1, 1))
            kit.turned([(.0060, -.001), (.0035, .003), (0, .0035)], 5, 0, "#FFE08A", GLAZE, place=place)
    kit.cutout(star(.15, 6, .45), .010, .003, LEAF, FELT, place=at(z=.152, turn_x=-90),
               bend=lambda p: p + np.array([0, 4.5, 0]) * (p[:, :1]**2 + p[:, 2:]**2))
    kit.tube([(0, 0, .148), (.004, 0, .170), (.018, 0, .186)], .009, 6, LEAF, GLAZE, smooth=2)
    return [kit.build("Strawberry")]


@prop
def orange():
    """Cut in half, so that its pieces show."""
    kit, radius = Kit(), .085
    with kit.placed(at(y=-.032, z=radius, turn_x=90)):
        kit.turned(curve([(0, -.080), (.050, -.064), (.080, -.024), (radius, 0)], 3) + [(.080, .008), (0, .008)], 36, 0,
                   "#F49436", RUBBER)
        kit.turned([(.079, .0085), (.077, .011), (0, .011)], 36, 0, "#FFF1D2", GLAZE)
        for i in range(8):
            wedge = [(0, .012), (.022, .058), (.012, .068), (-.012, .068), (-.022, .058)]
            kit.cutout(wedge, .008, .002, "#F9A640", RUBBER, place=at(z=.012, turn_z=i * 45) @ at(turn_x=-90),
                       glued=True)
    return [kit.build("Orange")]


@prop
def watermelon():
    """A slice that rocks on its rind."""
    kit = Kit()

    def half(radius):
        return [(np.cos(t) * radius, np.sin(t) * radius) for t in np.linspace(np.pi, 2 * np.pi, 25)]
    kit.cutout(half(.170), .075, .010, "#5C9E5A", RUBBER, place=at(z=.170))
    kit.cutout(half(.152), .080, .006, "#EAF3C8", RUBBER, place=at(z=.172))
    kit.cutout(half(.138), .088, .008, "#EE5D62", RUBBER, place=at(z=.175))
    for side in (-1, 1):
        for x, z in ((-.085, .135), (-.035, .142), (.030, .138), (.085, .130), (-.050, .090), (.005, .092),
                     (.052, .085)):
            kit.turned([(.011, 0), (.007, .005), (0, .006)], 7, 0, "#5A3036", GLAZE,
                       place=at(x, side * -.043, z, turn_x=90 * side, scale=(.75, 1, 1.3)))
    return [kit.build("Watermelon")]


@prop
def grapes():
    kit = Kit()
    rows = ((.026, 1, 0), (.064, 3, .030), (.104, 5, .050), (.144, 6, .062))
    for row, (z, count, radius) in enumerate(rows):
        for i in range(count):
            t = 2 * np.pi * i / count + row * .6 - np.pi / 2
            kit.turned([(0, -.028), (.020, -.019), (.028, 0), (.020, .019), (0, .028)], 9, 0, "#8E6BC0", RUBBER,
                       place=at(np.cos(t) * radius, np.sin(t) * radius, z))
    kit.turned([(.045, .145), (.040, .170), (0, .178)], 9, 0, "#8E6BC0", RUBBER)
    kit.tube([(0, 0, .165), (.005, 0, .205), (.030, 0, .225)], .010, 6, WALNUT, GLAZE, smooth=2)
    for turn in (-75, 65):
        kit.cutout(leaf(.095, .070), .012, .004, LEAF, FELT, place=at(0, -.010, .188, turn_y=turn, turn_x=-20))
    return [kit.build("Grapes")]
