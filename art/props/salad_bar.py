"""Six bowls in a wooden counter, with a rest for the tongs."""
from studio.colours import CORAL, CREAM, HONEY, LEAF, MINT
from studio.materials import GLAZE, WOOD
from studio.models import prop
from studio.wood import Kit, at, leaf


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
    return [kit.build("SaladBar")]
