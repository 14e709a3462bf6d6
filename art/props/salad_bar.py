"""Six bowls in a wooden counter, with a rest for the tongs."""
from studio.colours import BERRY, CORAL, CREAM, HONEY, LEAF, MINT
from studio.materials import FELT, GLAZE, WOOD
from studio.models import prop
from studio.wood import Kit, at, circle, leaf


@prop
def salad_bar():
    kit = Kit()
    kit.box((0, 0, .040), (.620, .300, .080), .022, HONEY, WOOD, steps=1, grain="x")
    kit.box((0, -.152, .042), (.560, .006, .040), .003, MINT, GLAZE, skip="+y")
    for x in (-.19, 0, .19):
        kit.cutout(leaf(.032, .026), .004, 0, LEAF, GLAZE, place=at(x, -.157, .026, turn_y=20), glued=True)
        for y in (-.070, .062):
            kit.turned([(.062, .076), (.064, .100), (.058, .105), (.050, .097),
                       (.040, .083)], 18, 0, CREAM, GLAZE, place=at(x, y))
            kit.turned([(.042, .0835), (0, .080)], 14, 0, "#9CBFAE", GLAZE, place=at(x, y))
    for side in (-1, 1):
        kit.tube([(side * .270, .120, .075), (side * .270, .120, .250)], .011, 7, HONEY, WOOD, smooth=0)
    kit.box((0, .120, .262), (.640, .060, .022), .010, CORAL, GLAZE)
    kit.cutout(circle(.066, 16), .006, 0, CREAM, FELT, place=at(0, .088, .272), glued=True)      # what belongs here, seen from afar
    for turn, colour in ((-58, LEAF), (58, LEAF), (0, "#A9D27C")):
        kit.cutout(leaf(.056, .044, 3), .004, 0, colour, FELT, place=at(0, .083, .264, turn_y=turn), glued=True)
    kit.cutout(circle(.022, 10), .005, 0, BERRY, FELT, place=at(0, .079, .264), glued=True)
    return [kit.build("SaladBar")]
