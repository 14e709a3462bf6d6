"""The robot's workshop: turquoise tin, cogs and pipes. Her charging dock stands on the left, the workbench below the board
of tools on the right."""
import numpy as np
from studio.colours import CORAL, HONEY, MUSTARD, lighter
from studio.materials import FELT, GLAZE, GLOW, PAPER
from studio.models import model
from studio.rooms import DEPTH, HEIGHT, SIDE, furniture, lay, shelf, shell
from studio.wood import Kit, at, circle

TEAL, COPPER, IVORY = "#7FBFC4", "#E39A6A", "#F8F1DC"
PETROL = "#4B8490"                          # behind the dolls: darker than the robot herself


@furniture
def places():
    return {"ChargingDock": ("charging_dock/charging_dock", -1.34, 1.60), "Workbench": ("workbench/workbench", 1.04, 1.70),
            "WallCogs": ("wall_cogs/wall_cogs", -1.46, DEPTH, 1.88)}


@model
def workshop():
    lay("boltessa_wallpaper", "floor_workshop")
    kit = Kit(seed=15, front_only=True)
    shell(kit, panelling=PETROL, panel_height=.74, rail=IVORY, ceiling="#E3EFEA")
    with kit.flat():
        tool_board(kit, 1.02, 1.40)
        porthole(kit, -.18, 1.62)
    pipes(kit)
    shelf(kit, -.16, 1.00, .98)
    floor_mat(kit)
    for x in (-.65, .75):
        lamp(kit, x, .95, 1.86)
    lamps = [((x, .95, 1.80), "#FFE2B0", .45, .9) for x in (-.65, .75)]
    return [kit.build_room("Workshop", lamps=lamps, sky="#F3FBFB", shade="#5F6F78")]


def gear(radius, teeth, depth=.16):
    """The outline of a cog."""
    points = []
    for i in range(teeth):
        for part, r in ((.07, 1), (.41, 1), (.52, 1 - depth), (.96, 1 - depth)):
            t = 2 * np.pi * (i + part) / teeth
            points.append((np.cos(t) * r * radius, np.sin(t) * r * radius))
    return points


def pipes(kit):
    """Copper pipes with thick joints along the ceiling and down the corner."""
    y = DEPTH - .09
    routes = ([(x, y, 2.24) for x in (-SIDE, -SIDE + .07, *np.linspace(-1.6, .9, 7), 1.08, 1.16, 1.2)],
              [(SIDE - .10, y, 0), (SIDE - .10, y, 2.10), (SIDE - .115, y, 2.165), (SIDE - .165, y, 2.215),
               (SIDE - .23, y, 2.24), (1.5, y, 2.24), (1.32, y, 2.24), (1.24, y, 2.24), (1.2, y, 2.24)])
    for route, colour in zip(routes, (COPPER, "#8CCFC0")):
        kit.tube(route, .045, 9, colour, GLAZE, smooth=0)
    for x, z, upright, colour in ((-SIDE + .03, 2.24, 0, COPPER), (1.2, 2.24, 0, COPPER), (SIDE - .10, .9, 1, "#8CCFC0"),
                                  (SIDE - .10, 1.7, 1, "#8CCFC0")):
        kit.turned([(0, -.03), (.062, -.03), (.062, .03), (0, .03)], 10, .01, IVORY, GLAZE, steps=1,
                   place=at(x, y, z, turn_y=0 if upright else 90))
    kit.turned([(.09, 0), (.095, .02), (.08, .04), (0, .04)], 16, .006, CORAL, GLAZE, steps=1,
               place=at(-.28, y - .04, 2.24, turn_x=90))
    kit.turned([(.07, 0), (0, .004)], 14, 0, "#FFF3C9", GLOW, place=at(-.28, y - .08, 2.24, turn_x=90))
    kit.box((-.28, y - .088, 2.262), (.010, .006, .05), .002, "#7A4A42")


def tool_board(kit, x, z):
    """A board with the painted shadows of tools: each has the shape of what hangs there, by its end."""
    width, height, y = 1.30, .74, DEPTH - .02
    kit.box((x, y, z), (width, .04, height), .02, HONEY, steps=1, cut_every=.2)
    kit.box((x, y - .014, z), (width - .10, .03, height - .10), .008, "#F6E3BC", cut_every=.2)

    def shadow(outline, dx, dz=.145):                                                     # where the pin holds it
        kit.cutout(outline, 0, 0, "#D7A06E", PAPER, place=at(x + dx, y - .0318, z + dz), glued=True)

    def tool(right, dx):
        """From the right half of its outline."""
        shadow([(-x, z) for x, z in right] + right[::-1], dx)

    tool([(.012, .004), (.019, -.022), (.024, -.070), (.020, -.190), (.064, -.194), (.072, -.206), (.092, -.210),
          (.096, -.226), (.096, -.268), (.092, -.284), (.072, -.288), (.064, -.300)], -.47)         # hammer
    tool([(.014, .004), (.026, -.014), (.028, -.110), (.020, -.150), (.034, -.168), (.060, -.190), (.072, -.220), (.068, -.252),
          (.052, -.282), (.034, -.284), (.015, -.232)], -.18)                           # spanner
    tool([(.018, .004), (.034, -.010), (.034, -.072), (.026, -.092), (.034, -.112), (.030, -.130), (.014, -.142),
          (.014, -.246), (.022, -.264), (.018, -.292), (.008, -.300)], .10)                            # screwdriver
    shadow(gear(.128, 8), .40, .065)
    for dx in (-.47, -.18, .10, .40):
        kit.turned([(.012, 0), (.010, .05), (.018, .06), (0, .07)], 8, .003, CORAL, GLAZE, steps=1,
                   place=at(x + dx, y - .03, z + .16, turn_x=90))


def porthole(kit, x, z, radius=.27):
    y = DEPTH - .012
    kit.cutout(circle(radius, 26), .010, .001, "#BFE6F0", GLOW, place=at(x, y, z))
    for dx, dz, size in ((-.09, -.06, .07), (-.02, -.04, .09), (.06, -.07, .06)):
        kit.cutout(circle(size, 16), .004, .001, "#FFFFFF", GLOW, place=at(x + dx, y - .005, z + dz))
    kit.ring((x, y - .01, z), radius, .045, colour=COPPER, material=GLAZE)
    for i in range(8):
        t = np.pi * (i + .5) / 4
        kit.turned([(.016, 0), (.012, .012), (0, .016)], 7, 0, IVORY, GLAZE,
                   place=at(x + np.cos(t) * radius, y - .052, z + np.sin(t) * radius, turn_x=90))


def floor_mat(kit):
    """A mat like a big cog."""
    with kit.placed(at(0, .74, scale=(1, .55, 1))):
        layers = ((gear(.80, 16, .085), MUSTARD), (circle(.60, 40), IVORY), (circle(.50, 40), TEAL),
                  (circle(.18, 26), COPPER))
        for layer, (outline, colour) in enumerate(layers):
            kit.cutout(outline, .006, .003, colour, FELT, place=at(z=.003 + layer * .002, turn_x=-90))


def lamp(kit, x, y, z):
    """A tin lamp with a big bulb."""
    kit.tube([(x, y, HEIGHT), (x, y, z + .15)], .007, 5, "#6A7A80", smooth=0)
    kit.turned([(0, .12), (.05, .10), (.160, .004), (.175, 0), (.17, .03), (.06, .12), (.05, .18), (.03, .20)], 20, .01,
               COPPER, GLAZE, steps=1, place=at(x, y, z))
    kit.turned([(0, -.055), (.05, -.035), (.06, .01), (.03, .06), (0, .07)], 14, .015, "#FFEFC0", GLOW, steps=2,
               place=at(x, y, z + .02))
