"""The hall on the main floor: green panelling, brass, and the elevator's shaft in the middle. Lockers have their place
on the left, the vending machine right of the elevator, the study in the right corner."""
import numpy as np
from studio.colours import CORAL, CREAM, HONEY, MUSTARD
from studio.materials import FELT, GLAZE, GLOW, PAPER
from studio.models import model
from studio.rooms import DEPTH, furniture, lay, raised_panels, shaft, shelf, shell
from studio.wood import Kit, at, circle, star

PANEL, RAIL, BRASS = "#A9C7A0", "#F4EBCF", "#E8B552"
SHAFT = (-.30, .95, 1.10, 1.90)              # x, z, width, height


@furniture
def places():
    return {"Lockers": ("lockers/lockers", -1.44, 1.76), "Elevator": ("elevator/elevator", SHAFT[0], DEPTH + .5),
            "ElevatorSign": ("elevator/sign_up", SHAFT[0], DEPTH - .03, 1.965),
            "VendingMachine": ("vending_machine/vending_machine", .73, 1.75), "Study": ("desk/desk", 1.49, 1.74)}


@model
def hall():
    lay("wall_hall", "floor_dorm")
    kit = Kit(seed=5, front_only=True)
    x, _, width, height = SHAFT
    shell(kit, windows=[SHAFT], wall_from=1.16)
    raised_panels(kit, PANEL, 1.16, 9, RAIL, gaps=[(x - width / 2, x + width / 2)])
    shaft(kit, x, width, height, "#6F86B4")                            # neither of those who wait there is blue
    portal(kit, *SHAFT)
    for side in (-1, 1):
        sconce(kit, x + side * .80, 1.76)
    frame(kit, -1.60, 1.74, .32, "#F3D9A2", "sun")
    frame(kit, .92, 1.80, .28, "#BFE0EA", "hill")
    shelf(kit, 1.48, 1.44, .74)
    runner(kit, 0, .78, 2.7, .74)
    lamps = [((x + side * .80, DEPTH - .22, 1.78), "#FFD9A0", .35, .6) for side in (-1, 1)]
    return [kit.build_room("Hall", lamps=lamps + [((0, 1.0, 2.2), "#FFF0D2", .25, 1.2)], shade="#7F8A64")]


def portal(kit, x, _, width, height):
    """Posts and a beam round the shaft; the sign above is part of the elevator."""
    y = DEPTH - .03
    for side in (-1, 1):
        kit.box((x + side * (width / 2 + .05), y, height / 2), (.13, .10, height), .03, HONEY, steps=1, cut_every=.4)
        kit.box((x + side * (width / 2 + .05), y, .07), (.17, .14, .14), .03, HONEY, steps=1)
    kit.box((x, y, height + .03), (width + .30, .14, .10), .03, HONEY, steps=1, cut_every=.3)


def sconce(kit, x, z):
    """A globe of amber glass on a brass arm: white would vanish on the paper."""
    kit.turned([(0, 0), (.05, 0), (.04, .02), (0, .025)], 12, .006, BRASS, GLAZE, steps=1,
               place=at(x, DEPTH, z - .08, turn_x=90))
    kit.tube([(x, DEPTH - .02, z - .08), (x, DEPTH - .10, z - .10), (x, DEPTH - .13, z - .03)], .012, 6, BRASS, GLAZE,
             smooth=3)
    kit.turned([(0, 0), (.055, .005), (.045, .02), (0, .03)], 12, .006, BRASS, GLAZE, steps=1,
               place=at(x, DEPTH - .13, z - .04))
    kit.turned([(0, -.07), (.05, -.055), (.075, 0), (.05, .055), (0, .07)], 18, .05, "#FFE2A2", GLOW, steps=2,
               place=at(x, DEPTH - .13, z + .05))


def frame(kit, x, z, size, ground, motif):
    """A picture of cut paper."""
    y = DEPTH - .02
    kit.box((x, y, z), (size, .035, size * 1.2), .014, HONEY, steps=1)
    kit.box((x, y - .016, z), (size - .07, .01, size * 1.2 - .07), .003, ground, PAPER)
    if motif == "sun":
        kit.cutout(star(size * .62, 11, .72), .008, .002, CORAL, FELT, place=at(x, y - .024, z))
        kit.cutout(circle(size * .19, 20), .008, .002, "#F9CB52", FELT, place=at(x, y - .029, z))
        for side in (-1, 1):
            kit.turned([(.0085, 0), (0, .003)], 9, 0, "#6A4A44", GLAZE, place=at(x + side * .021, y - .033, z + .010, turn_x=90))
            kit.turned([(.0085, 0), (0, .002)], 9, 0, "#F08F78", GLAZE, place=at(x + side * .037, y - .033, z - .008, turn_x=90))
        kit.tube([(x - .014, y - .035, z - .010), (x, y - .036, z - .019), (x + .014, y - .035, z - .010)], .0032, 5, "#6A4A44",
                 GLAZE, smooth=4)
    else:
        for colour, top, height, middle in (("#A9CF9C", -.012, .038, .050), ("#7FB082", -.030, .030, -.040)):
            ridge = [(t, top + height * np.cos((t - middle) * 17)) for t in np.linspace(.1045, -.1045, 15)]
            kit.cutout([(-.1045, -.132), (.1045, -.132), *ridge], 0, 0, colour, FELT, place=at(x, y - .0225 + top / 9, z))
        for layer, (outline, colour) in enumerate((([(-.026, 0), (.026, 0), (.026, .046), (-.026, .046)], "#FFF6E4"),
                                                    ([(-.040, .044), (.040, .044), (0, .088)], CORAL),
                                                    ([(-.009, 0), (.009, 0), (.009, .028), (-.009, .028)], "#6E9FBC"))):
            kit.cutout(outline, 0, 0, colour, PAPER, place=at(x - .030, y - .0280 - .0015 * layer, z - .012))
        kit.cutout(star(.085, inner=.56), .008, .002, "#F9CB52", FELT, place=at(x + .052, y - .026, z + .092))


def runner(kit, x, y, length, depth):
    """A long carpet with a border and fringes."""
    for layer, (colour, inset) in enumerate(((("#D9765C"), 0), ("#F2D7A0", .07), ("#DE8468", .10))):
        outline = [(-length / 2 + inset, -depth / 2 + inset), (length / 2 - inset, -depth / 2 + inset),
                   (length / 2 - inset, depth / 2 - inset), (-length / 2 + inset, depth / 2 - inset)]
        kit.cutout(outline, .006, .003, colour, FELT, place=at(x, y, .003 + layer * .002, turn_x=-90))
    for side in (-1, 1):
        for i in range(9):
            kit.box((x + side * (length / 2 + .03), y - depth / 2 + .045 + i * (depth - .09) / 8, .003),
                    (.09, .035, .006), .002, "#FFF3DC", FELT)
