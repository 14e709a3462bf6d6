"""What grows in the garden, and a piece of cheese."""
import numpy as np
from studio.colours import BERRY, LEAF
from studio.materials import FELT, GLAZE, RUBBER
from studio.models import prop
from studio.wood import Kit, at, curve, leaf


@prop
def carrot():
    kit = Kit()
    with kit.placed(at(x=.168, z=.035, turn_y=-88)):
        kit.turned(curve([(0, 0), (.016, .012), (.030, .110), (.042, .200), (.030, .232), (0, .236)], 3), 14, 0,
                   "#F08A3C", RUBBER)
        for z, turn in ((.060, 20), (.110, 190), (.155, 80), (.185, 260), (.135, 300)):
            radius = .0185 + z * .1105
            arc = [(np.cos(t) * radius, np.sin(t) * radius, z) for t in np.radians(np.linspace(turn, turn + 80, 5))]
            kit.tube(arc, .0028, 4, "#D06E28", RUBBER, smooth=0, caps=False)
        for turn in (0, 72, 144, 216, 288):
            kit.cutout(leaf(.120, .046), .016, .005, LEAF, FELT, place=at(z=.225, turn_z=turn) @ at(turn_y=24))
    return [kit.build("Carrot")]


@prop
def pumpkin():
    kit = Kit()

    def ribs(points):
        turn = np.arctan2(points[:, 1], points[:, 0])
        return points * np.stack([1 - .13 * np.abs(np.cos(turn * 4))**3] * 2 + [np.ones(len(points))], 1)
    kit.turned(curve([(0, .016), (.060, 0), (.128, .050), (.125, .115), (.062, .160), (0, .140)], 3), 40, 0, "#F0913E",
               RUBBER, bend=ribs)
    kit.tube([(0, 0, .130), (.004, 0, .175), (.032, 0, .205)], .021, 7, LEAF, FELT, smooth=2,
             taper=lambda t: 1.15 - .4 * t)
    kit.cutout(leaf(.100, .075), .012, .004, LEAF, FELT, place=at(-.010, -.012, .160, turn_y=-72, turn_z=30))
    return [kit.build("Pumpkin")]


@prop
def tomato():
    kit = Kit()
    kit.turned(curve([(0, .010), (.040, 0), (.084, .040), (.078, .090), (.036, .112), (0, .100)], 3), 28, 0, "#E5533C",
               RUBBER)
    for i in range(5):
        kit.cutout(leaf(.058, .026), .010, .003, LEAF, FELT, place=at(z=.108, turn_z=i * 72) @ at(turn_y=96))
    kit.tube([(0, 0, .100), (.008, 0, .135)], .009, 6, LEAF, FELT, smooth=0)
    return [kit.build("Tomato")]


@prop
def cheese():
    """A wedge with holes."""
    kit = Kit()
    wedge = [(-.130, 0), (.100, -.082), (.122, 0), (.100, .082)]
    kit.cutout(wedge, .100, .010, "#F8C94C", RUBBER, place=at(z=.050, turn_x=-90))
    kit.cutout([(.092, -.084), (.104, -.088), (.132, 0), (.104, .088), (.092, .084), (.112, 0)], .103, .003, BERRY,
               GLAZE, place=at(z=.0515, turn_x=-90))
    for side in (-1, 1):
        with kit.placed(at(-.130, turn_z=side * 19.6)):             # along the edge of the cut
            for x, z, size in ((.195, .068, .021), (.130, .036, .019), (.205, .024, .012), (.085, .070, .013)):
                kit.turned([(size, 0), (size * .85, .002), (0, .003)], 12, 0, "#D99A2C", GLAZE,
                           place=at(x, side * .0005, z, turn_x=-90 * side))
    for x, y, size in ((.050, -.020, .018), (-.020, .005, .012), (.070, .036, .012)):
        kit.turned([(size, 0), (size * .85, .002), (0, .003)], 12, 0, "#D99A2C", GLAZE, place=at(x, y, .0995))
    return [kit.build("Cheese")]
