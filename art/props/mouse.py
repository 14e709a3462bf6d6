"""A mouse of grey felt, who lives in a cupboard."""
from studio.colours import CREAM, ROSE
from studio.materials import FELT, GLAZE
from studio.models import prop
from studio.wood import Kit, at, circle, curve


@prop
def mouse():
    kit, grey, dark = Kit(), "#A9A3B4", "#3B2A2E"
    with kit.placed(at(scale=.88)):
        kit.turned(curve([(0, -.094), (.034, -.082), (.062, -.030), (.060, .030), (.030, .082), (0, .104)], 2), 18, 0, grey, FELT,
                   place=at(0, .010, .056, turn_x=90, scale=(1, 1, 1.02)))
        kit.turned([(.044, 0), (.030, .014), (0, .020)], 14, 0, CREAM, FELT, place=at(0, -.046, .040, turn_x=112))
        for side in (-1, 1):
            ear = at(side * .042, -.030, .118, turn_z=side * 14, turn_x=-12)
            kit.cutout(circle(.034, 16), .014, .005, grey, FELT, place=ear)
            kit.cutout(circle(.022, 14), .006, .002, ROSE, FELT, place=ear @ at(y=-.007), glued=True)
            kit.turned([(.0085, 0), (.007, .005), (0, .007)], 9, 0, dark, GLAZE,
                       place=at(side * .026, -.066, .078, turn_x=66, turn_z=side * 24))
            kit.turned([(0, -.012), (.014, 0), (0, .012)], 9, 0, ROSE, FELT, place=at(side * .034, -.052, .010, scale=(1, 1.4, .8)))
            for z in (-8, 8):
                kit.tube([(side * .012, -.090, .056), (side * .050, -.092, .056 + z * .0012)], .0016, 4, CREAM, FELT, smooth=0)
        kit.turned([(0, -.010), (.011, 0), (0, .010)], 10, 0, "#E98B8B", GLAZE, place=at(0, -.096, .058))
        kit.tube([(0, .098, .040), (.030, .130, .012), (.080, .120, .010), (.095, .080, .010)], .0070, 6, ROSE, FELT, smooth=3,
                 taper=lambda t: 1 - .45 * t)
    return [kit.build("Mouse")]
