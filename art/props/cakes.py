"""Cakes in layers, their tins, muffins and pies. Layers are 16 cm high, so that they can be stacked and cut."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, DUSTY_BLUE, MINT, MUSTARD
from studio.food import BAKED, CREAM_TOP, DOUGH, dish
from studio.materials import FELT, GLAZE, GLOW, RUBBER
from studio.tile_picture import ABOVE
from studio.wood import at, curve, plump_star

HEIGHT = .16
SPONGE, CRUMB = "#F0C67E", "#FFE3A6"
SIZES = dict(cake_large=.200, cake_small=.145, cake_tall=.095)              # radius: three layers make a tower
TINS = dict(cake_large=DUSTY_BLUE, cake_small=CORAL, cake_tall=MINT)


def ice(icing, radius):
    """It shows once there is some."""
    icing.coat([(radius + .001, .020), (radius + .001, .143), (radius - .011, HEIGHT + .001), (0, HEIGHT + .001)],
               radius + .105, "#F7A9BC", max(5, round(radius * 45)), .26, .008)


def cake(kit, radius, put):
    """Two floors of sponge, which take the colour of what went into the dough, and cream between them."""
    flavour = kit.part("Flavour")
    put(flavour, [(0, 0), (radius - .008, 0), (radius, .010), (radius, .070), (0, .070)], SPONGE, FELT)
    put(kit, [(0, .068), (radius - .004, .068), (radius + .003, .074), (radius + .003, .084), (radius - .004, .090),
              (0, .090)], CREAM_TOP, GLAZE)
    put(flavour, [(0, .088), (radius, .088), (radius, .146), (radius - .012, HEIGHT), (0, HEIGHT)], SPONGE, FELT)


def layer(kit, radius):
    cake(kit, radius, lambda part, line, colour, material: part.turned(line, 30, 0, colour, material))
    ice(kit.part("Icing"), radius)


def quarter(kit, radius):
    """A piece of the layer."""
    cake(kit, radius, lambda part, line, colour, material:
         part.quarter(line, colour, CRUMB if colour == SPONGE else colour, 40, material))
    icing = kit.part("Icing")
    with icing.quartered():
        ice(icing, radius)
    for side in (-1, 1):
        edge, drop = (radius - .012, HEIGHT), (radius - .009, HEIGHT + .009)
        icing.cut_side([(0, HEIGHT), edge, drop, (0, HEIGHT + .009)], side, "#F7A9BC", RUBBER)
        icing.cut_side([edge, (radius, .146), (radius + .009, .143), drop], side, "#F7A9BC", RUBBER)


def tin(kit, radius, colour, height=.105, filled=False):
    kit.turned([(0, 0), (radius, 0), (radius + .010, height - .006), (radius + .020, height),
                (radius + .008, height + .004),
                (radius - .004, height - .010), (radius - .010, .012), (0, .010)], 28, .004, colour, GLAZE, steps=1)
    if filled:
        batter = kit.part("Batter")
        batter.turned([(radius, height * .78), (radius * .6, height * .84), (0, height * .88)], 24, 0, DOUGH, RUBBER)


def round_cakes():
    for name, radius in SIZES.items():
        colour = TINS[name]
        made = {name: lambda kit, r=radius: layer(kit, r), name + "_slice": lambda kit, r=radius: quarter(kit, r),
                name + "_tin": lambda kit, r=radius, c=colour: tin(kit, r, c),
                name + "_tin_filled": lambda kit, r=radius, c=colour: tin(kit, r, c, filled=True)}
        for title, recipe in made.items():
            recipe.__name__, recipe.__module__ = title, __name__
            dish(recipe, tray=ABOVE if title.endswith("_tin") else None)


round_cakes()


# ---- muffins ----

CUPS = [(x, y) for x in (-.085, .085) for y in (.085, -.085)]


def cups(kit, filled):
    kit.box((0, 0, .058), (.350, .350, .014), .006, CORAL, GLAZE)
    for x, y in CUPS:
        kit.turned([(0, 0), (.048, 0), (.066, .056)], 14, 0, CORAL, GLAZE, place=at(x, y))
        kit.turned([(.078, .064), (.076, .086), (.070, .090), (.064, .085),
                   (.058, .069)], 18, 0, CORAL, GLAZE, place=at(x, y))
        kit.turned([(.060, .0665), (0, .0665)], 14, 0, "#B9604A", GLAZE, place=at(x, y))
        if filled:
            kit.part("Batter").turned([(.064, .080), (.040, .092), (0, .096)], 14, 0, DOUGH, RUBBER, place=at(x, y))


@dish(tray=ABOVE)
def muffin_tray(kit):
    cups(kit, False)


@dish
def muffin_tray_filled(kit):
    cups(kit, True)


# ---- pies ----

def pie_tin(kit):
    kit.turned([(0, 0), (.115, 0), (.150, .048), (.162, .052), (.150, .056),
               (.112, .010), (0, .008)], 30, .003, MUSTARD, GLAZE, steps=1)


@dish(tray=ABOVE)
def pie_dish(kit):
    pie_tin(kit)


def fluted(points):
    turn, far = np.arctan2(points[:, 1], points[:, 0]), np.hypot(points[:, 0], points[:, 1])
    return points * np.stack([1 + .025 * np.cos(turn * 14) * (far > .10)] * 2 + [np.ones(len(points))], 1)


@dish(raw=True)
def pie(kit):
    pie_tin(kit)
    kit.turned([(.110, .030), (.150, .054), (.164, .066), (.152, .078),
               (.134, .072), (.130, .060)], 32, 0, kit.dough, FELT, bend=fluted)
    kit.part("Filling").turned([(.136, .058), (.080, .074), (0, .080)], 22, 0, "#FFE3A6", RUBBER)
    for turn in (0, 90):
        for x, length in ((-.070, .108), (0, .132), (.070, .108)):
            kit.tube([(x, -length, .070), (x, 0, .092 - abs(x) * .12), (x, length, .070)], .0125, 5, kit.dough, FELT,
                     smooth=1, caps=False,
                     place=at(turn_z=turn, scale=(1, 1, 1)))
    kit.part("Icing").cream(0, 0, .092, .036)


@dish
def pie_slice(kit):
    """A quarter, its tip towards the viewer."""
    t = np.radians(np.linspace(-45, 45, 9))

    def wedge(size):
        return np.array([(0, 0)] + [(np.sin(a) * size, np.cos(a) * size) for a in t])
    kit.quarter([(0, 0), (.142, 0), (.146, .004), (.146, .016), (0, .016)], BAKED, BAKED, 32)
    kit.part("Filling").cutout(wedge(.138), .046, .008, "#FFE3A6", RUBBER, place=at(z=.036, turn_x=-90))
    kit.tube([(np.sin(a) * .146, np.cos(a) * .146, .050)
             for a in np.linspace(-.76, .76, 9)], .021, 8, BAKED, FELT, smooth=0)
    for x in (-.036, .036):
        kit.tube([(x, abs(x) + .010, .061), (x, .130, .062)], .010, 6, BAKED, FELT, smooth=0)
    kit.tube([(-.070, .084, .062), (.070, .084, .062)], .010, 6, BAKED, FELT, smooth=0)
    kit.part("Icing").cream(0, .064, .062, .030)


# ---- buns: whatever lies between them holds ----

HALF_A_BUN = (0.45, -2.9, 1.7)                                      # crust and crumb are both seen


@dish(tray=HALF_A_BUN)
def bun_bottom(kit):
    kit.turned([(0, 0), (.080, 0), (.098, .014), (.099, .030), (.090, .041), (.084, .040)], 26, 0, BAKED, FELT)
    kit.turned([(.087, .0395), (.080, .042), (.040, .042), (0, .042)], 26, 0, CRUMB, FELT)
    for i in range(9):                                              # air that was in the dough
        t, far = i * 2.4, .012 + .0068 * i
        kit.turned([(.0065 + .0015 * (i % 3), -.002), (0, .0008)], 7, 0, "#EDBE74", FELT,
                   place=at(np.cos(t) * far, np.sin(t) * far, .042, turn_z=i * 50, scale=(1.4, 1, 1)))


@dish(tray=HALF_A_BUN, without=["Icing"])
def bun_top(kit):
    dome = curve([(.092, .002), (.100, .022), (.070, .062), (0, .078)], 3)
    kit.turned([(0, 0), (.090, 0), *dome], 26, 0, BAKED, FELT)
    kit.part("Icing").coat(dome, .100, "#F7A9BC", 6, .4, .006)
    for i in range(13):
        t, far = i * 2.4, .018 + .0042 * i
        z = np.interp(far, [p[0] for p in dome[::-1]], [p[1] for p in dome[::-1]])
        kit.turned([(.0055, -.001), (0, .004)], 6, 0, "#FFF3D6", GLAZE,
                   place=at(np.cos(t) * far, np.sin(t) * far, z, turn_z=i * 50, scale=(1.5, 1, 1)))


# ---- what stands on a cake ----

def stick(kit):
    kit.tube([(0, 0, 0), (0, 0, .050)], .006, 6, CREAM, GLAZE, smooth=0)


@dish(tray=(0.55, -3.2, 1.0))
def moon_topper(kit):
    t = np.linspace(-2.2, 2.2, 15)
    kit.tube([(np.cos(a + np.pi) * .046 + .012, 0, .104 + np.sin(a + np.pi) * .050) for a in t], .019, 9, "#FFD75E",
             GLAZE, smooth=0,
             taper=lambda s: .22 + .78 * np.sin(np.pi * s)**.8)
    kit.tube([(-.044, -.018, .116), (-.034, -.0205, .108), (-.024, -.018, .116)], .0036, 6, "#6B4A2E", GLAZE, smooth=2)
    kit.cutout(plump_star(.036), .012, .003, BERRY, GLAZE, place=at(.030, 0, .110))
    stick(kit)


@dish(tray=(0.55, -3.2, 1.0))
def bat_topper(kit):
    kit.turned(curve([(0, .058), (.026, .070), (.030, .096), (.018, .118), (0, .122)], 3), 16, 0, "#8E6BC0", RUBBER)
    for side in (-1, 1):
        wing = np.array([(0, .020), (.030, .044), (.082, .036), (.070, .008),
                        (.052, .014), (.036, -.010), (.018, .002), (0, -.012)]) * (side, 1)
        kit.cutout(wing + (side * .020, .090), .012, .003, "#A98BD3", RUBBER)
        kit.turned([(.010, 0), (0, .022)], 6, 0, "#8E6BC0", RUBBER, place=at(side * .015, 0, .114, turn_y=side * 16))
    kit.eyes(.011, -.027, .100, .0065)
    kit.smile(0, -.029, .088, .014)
    stick(kit)


@dish(tray=(0.55, -3.2, 1.0))
def lightning_topper(kit):
    bolt = np.array([(.030, .070), (-.050, -.012), (-.004, -.012), (-.030, -.070), (.050, .012), (.004, .012)])
    middles = (bolt + np.roll(bolt, -1, 0)) / 2
    bolt = np.stack([bolt * .97, middles], 1).reshape(-1, 2)
    kit.cutout(bolt + (0, .112), .030, .007, "#FFC93C", GLAZE)
    for y in (-.0155, .0155):
        kit.cutout(bolt * .55 + (0, .112), .004, .001, "#FFE98F", GLAZE, place=at(y=y))
    stick(kit)


@dish(tray=(0.55, -3.2, 1.0))
def candles_topper(kit):
    for x, height, colour in ((-.034, .082, "#F7A9BC"), (0, .104, "#8FCFD8"), (.034, .082, "#FFD75E")):
        kit.turned([(0, 0), (.012, 0), (.012, height), (0, height)], 10, .003, colour, GLAZE, steps=1, place=at(x))
        for z in (.022, .046, .070):
            kit.turned([(.0122, 0), (.0138, .004), (.0122, .008)], 10, 0, CREAM, GLAZE, place=at(x, 0, z, turn_x=12))
        kit.turned(curve([(0, 0), (.010, .012), (.005, .028), (0, .040)], 2),
                   9, 0, "#FFB52E", GLOW, place=at(x, 0, height + .004))
