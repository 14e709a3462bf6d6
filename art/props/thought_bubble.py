"""What a doll thinks of, beside its head. It grows out of its origin; each picture in it is a node."""
from studio.colours import LEAF, darker
from studio.materials import FELT
from studio.models import model
from studio.wood import Kit, at, circle, leaf


@model
def thought_bubble():
    kit, white = Kit(), "#FFFDF6"
    for x, z, radius in ((.020, .020, .016), (.050, .058, .025)):
        kit.cutout(circle(radius, 14), .022, .008, white, FELT, place=at(x, 0, z))
    kit.cutout(circle(.112, 64, 8, .16), .036, .014, white, FELT, place=at(.120, 0, .190))
    bubble = kit.build("ThoughtBubble", floor=False)
    green = Kit()
    with green.placed(at(.100, -.022, .118, turn_y=24)):
        green.cutout(leaf(.150, .098, 8), .016, .006, LEAF, FELT)
        green.tube([(0, -.010, -.022), (0, -.011, .050), (0, -.010, .125)], .0045, 5, darker(LEAF, .25), FELT, smooth=0)
    return [bubble, green.build("Leaf", floor=False, pivot=(.120, -.022, .190), parent=bubble)]
