"""A crate of apples from the garden, which never runs out."""
from props.fruit import ripe
from studio.colours import BERRY, CREAM, HONEY, LEAF, WALNUT
from studio.food import FoodKit
from studio.materials import FELT, GLAZE, RUBBER, WOOD
from studio.models import prop
from studio.wood import Kit, at, circle, leaf

WIDTH, DEPTH = .380, .270


def apple(kit, place):
    side = [(.030, 0), (.068, .040), (.080, .088), (.058, .126), (.026, .130), (0, .104)]     # nobody sees it from below
    with kit.placed(place):
        kit.turned(side, 12, 0, ripe, RUBBER)
        kit.tube([(0, 0, .100), (.010, 0, .160)], .0075, 4, WALNUT, FELT, smooth=0, caps=False)
        kit.cutout(leaf(.080, .046, 3), .008, 0, LEAF, FELT, place=at(.006, 0, .140, turn_y=62))


@prop
def apple_crate():
    kit = Kit()
    kit.box((0, 0, .012), (WIDTH - .02, DEPTH - .02, .020), .006, WALNUT, WOOD, skip="-z")
    for side in (-1, 1):
        for z in (.040, .102):
            kit.box((0, side * (DEPTH / 2 - .010), z), (WIDTH, .020, .052), .009, HONEY, WOOD, grain="x")
            kit.box((side * (WIDTH / 2 - .010), 0, z), (.020, DEPTH - .03, .052), .009, HONEY, WOOD, grain="y")
        kit.box((side * (WIDTH / 2 - .026), .026 - DEPTH / 2, .070), (.028, .028, .134), .007, WALNUT, WOOD)
    kit.cutout(circle(.040, 13), .008, 0, CREAM, GLAZE, place=at(0, -DEPTH / 2 - .003, .070), glued=True)
    kit.turned([(.022, 0), (.016, .006), (0, .008)], 9, 0, BERRY, GLAZE, place=at(0, -DEPTH / 2 - .006, .067, turn_x=90))
    kit.cutout(leaf(.022, .014, 3), .004, 0, LEAF, FELT, place=at(.002, -DEPTH / 2 - .008, .086, turn_y=40), glued=True)
    body = kit.build("AppleCrate")
    apples = FoodKit()
    for i, (x, y, z, turn) in enumerate(((-.104, .040, .048, 20), (.104, .042, .048, 80), (-.058, -.046, .056, 165),
                                         (.062, -.048, .054, 25), (.002, .028, .112, 40))):
        apple(apples, at(x, y, z, turn_z=turn, turn_x=(8, -6, 9, -8, 5)[i]))
    return [body, apples.build("Apples", floor=False, pivot=(0, 0, .05), parent=body)]
