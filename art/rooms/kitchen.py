"""The sunny kitchen: papered walls, mint panelling, a hood over the oven's place. Cupboards and sink stand along the back
wall, the fridge in the right corner; the dining table stands free on the left."""
from studio.colours import CORAL, CREAM, DUSTY_BLUE, MINT, MUSTARD
from studio.materials import FELT, GLAZE
from studio.models import model
from studio.rooms import DEPTH, bunting, curtains, furniture, hanging_lamp, lay, rug, shelf, shell, window
from studio.wood import Kit, at, heart, leaf

WINDOW = (0.63, 1.50, 0.64, 0.64)         # x, z, width, height


@furniture
def places():
    cupboards = {f"Cupboard{i + 1}": ("kitchen_cupboard/kitchen_cupboard", x, 1.70)
                 for i, x in enumerate((-1.62, -1.04, .35))}
    return {**cupboards, "Sink": ("kitchen_cupboard/kitchen_sink", .93, 1.70), "Oven": ("oven/oven", -.35, 1.70),
            "Fridge": ("fridge/fridge", 1.58, 1.72), "DiningTable": ("dining_table/dining_table", -1.26, .40)}


@model
def kitchen():
    lay("wall_kitchen", "floor_kitchen")
    kit = Kit(seed=3, front_only=True)
    shell(kit, windows=[WINDOW], panelling=MINT)

    window(kit, *WINDOW)
    x, z, width, height = WINDOW
    curtains(kit, x, z + height / 2 + .11, width + .34, .80, CORAL, "#F6C3AE")
    extractor(kit, -.35)

    shelf(kit, -1.35, 1.32, 1.0)
    rug(kit, -.10, .72, 1.55, .86, (MUSTARD, "#FBEBD0", CORAL, "#FBEBD0"))
    hanging_lamp(kit, -.74, .95, 1.94, MINT)                                    # beside the hood
    bunting(kit, (CORAL, MUSTARD, DUSTY_BLUE, "#D9849C", MINT), y=DEPTH - .09, sag=.03, length=.14)      # above the menu
    daylight = ((WINDOW[0], DEPTH - .35, 1.5), "#FFF3D8", .35, .9)
    lamp = ((-.74, .95, 1.88), "#FFD9A0", .28, .8)
    return [kit.build_room("Kitchen", lamps=[daylight, lamp])]


def extractor(kit, x):
    """A hood over the oven's place."""
    def narrower_upwards(points):
        t = ((points[:, 2] - 1.36) / .42).clip(0, 1)
        t = t * t * (3 - 2 * t)
        bent = points.copy()
        bent[:, 0] = x + (points[:, 0] - x) * (1 - .52 * t)
        bent[:, 1] = DEPTH - (DEPTH - points[:, 1]) * (1 - .45 * t)
        return bent

    kit.box((x, DEPTH - .24, 1.56), (.84, .46, .44), .03, CREAM, GLAZE, steps=2, cut_every=.16, bend=narrower_upwards)
    kit.box((x, DEPTH - .25, 1.345), (.90, .50, .06), .022, CORAL, GLAZE, steps=2)
    kit.box((x, DEPTH - .14, 2.08), (.34, .26, .64), .03, CREAM, GLAZE, steps=2, cut_every=.2)
    kit.box((x, DEPTH - .15, 1.80), (.40, .31, .05), .022, MINT, GLAZE, steps=2)
    with kit.placed(at(x, DEPTH - .385, 1.545, turn_x=-26)):
        for side in (-1, 1):
            kit.cutout(leaf(.115, .060, 7), .012, .004, "#8FB98B", FELT, place=at(side * .030, 0, -.050, turn_y=side * 68))
        kit.cutout(heart(.150, 30), .020, .007, CORAL, FELT, place=at(y=-.010))
