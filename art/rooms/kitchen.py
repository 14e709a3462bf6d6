"""The sunny kitchen: papered walls, mint panelling, a hood over the oven's place. Cupboards and sink stand along the back
wall, the fridge in the right corner; the dining table stands free on the left."""
from studio.colours import CORAL, CREAM, DUSTY_BLUE, MINT, MUSTARD
from studio.materials import GLAZE, PAPER
from studio.models import model
from studio.rooms import DEPTH, bunting, curtains, furniture, hanging_lamp, lay, rug, shelf, shell, window
from studio.wood import Kit, at

WINDOW = (0.63, 1.50, 0.64, 0.64)         # x, z, width, height


@furniture
def places():
    cupboards = {f"Cupboard{i + 1}": ("kitchen_cupboard/kitchen_cupboard", x, 1.70)
                 for i, x in enumerate((-1.62, -1.04, .35))}
    return {**cupboards, "Sink": ("kitchen_cupboard/kitchen_sink", .93, 1.70), "Oven": ("oven/oven", -.35, 1.70),
            "Fridge": ("fridge/fridge", 1.58, 1.72), "DiningTable": ("dining_table/dining_table", -1.26, .92)}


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
    for x, colour, height, lid in ((-1.74, "#F3C9A8", .15, CORAL), (-1.58, "#CFE3C6", .19, MINT),
                                   (-1.42, "#F6E2A4", .13, MUSTARD)):
        jar(kit, x, 1.34, colour, height, lid)
    for i, colour in enumerate((DUSTY_BLUE, CREAM, CORAL)):
        kit.turned([(0, 0), (.10, .004), (.125, .022), (.122, .026), (0, .012)], 14, .006, colour, GLAZE, steps=1,
                   place=at(-1.22 + i * .115, DEPTH - .05 - i * .012, 1.465, turn_x=80))

    rug(kit, -.10, .72, 1.55, .86, (MUSTARD, "#FBEBD0", CORAL, "#FBEBD0"))
    hanging_lamp(kit, -.05, .95, 1.94, MINT)
    bunting(kit, (CORAL, MUSTARD, DUSTY_BLUE, CREAM, MINT))
    daylight = ((WINDOW[0], DEPTH - .35, 1.5), "#FFF3D8", .35, .9)
    lamp = ((-.05, .95, 1.88), "#FFD9A0", .28, .8)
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


def jar(kit, x, z, colour, height, lid):
    place = at(x, DEPTH - .13, z)
    kit.turned([(0, 0), (.055, 0), (.060, .02), (.060, height * .8), (.045, height), (0, height)], 12, .012, colour,
               GLAZE, steps=1, place=place)
    kit.turned([(.048, height - .004), (.054, height), (.054, height + .025), (.014, height + .03),
                (.018, height + .05),
                (0, height + .058)], 14, .005, lid, steps=1, place=place)
    kit.box((x, DEPTH - .192, z + height * .42), (.055, .004, .045), .0015, "#FFF9EC", PAPER)
