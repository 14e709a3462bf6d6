"""What lies about in a workshop: cogs to pile up, and tools that stand on their heads or hang on a hook by their ends."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, HONEY, MUSTARD, lighter
from studio.materials import GLAZE, WOOD
from studio.models import prop
from studio.tile_picture import SLANTED
from studio.wood import Kit, at, circle

TEAL, COPPER, TIN = "#6FB9B4", "#E39A6A", "#B9CDD6"


def cog(name, radius, teeth, thickness, colour):
    kit, t = Kit(), np.linspace(0, 2 * np.pi, teeth * 4, endpoint=False)
    reach = radius * np.tile((1, 1, .80, .80), teeth)
    kit.cutout(np.stack([reach * np.cos(t), reach * np.sin(t)], 1), thickness, .010, colour, GLAZE,
               place=at(z=thickness / 2, turn_x=-90))
    kit.turned([(radius * .58, thickness - .002), (radius * .52, thickness + .006), (0, thickness + .006)], 20, 0,
               lighter(colour, .35), GLAZE)
    kit.cutout(circle(radius * .20, 6), .004, 0, CREAM, GLAZE, place=at(z=thickness + .007, turn_x=-90), glued=True)
    return [kit.build(name)]


@prop(view=SLANTED)
def large_cog():
    return cog("LargeCog", .130, 10, .055, MUSTARD)


@prop(view=SLANTED)
def middle_cog():
    return cog("MiddleCog", .100, 8, .055, TEAL)


@prop(view=SLANTED)
def small_cog():
    return cog("SmallCog", .072, 7, .055, COPPER)


def loop(kit, height, colour):
    """To hang it up by."""
    kit.tube([(np.sin(t) * .017, 0, height + np.cos(t) * .017) for t in np.linspace(0, 2 * np.pi, 13)], .005, 6, colour,
             GLAZE, smooth=0, caps=False)


@prop(lean=45)
def hammer():
    """Stands on its head."""
    kit = Kit()
    kit.box((0, 0, .036), (.120, .064, .064), .020, BERRY, GLAZE, steps=1)
    for side in (-1, 1):
        kit.turned([(.036, 0), (.040, .006), (.040, .020), (.034, .026), (0, .026)], 16, 0, CREAM, GLAZE,
                   place=at(side * .056, 0, .040, turn_y=side * 90))
    kit.turned([(.016, .060), (.019, .120), (.024, .190), (.020, .250), (0, .258)], 12, .006, HONEY, WOOD, steps=1)
    loop(kit, .272, CORAL)
    return [kit.build("Hammer")]


@prop(lean=45)
def spanner():
    """Stands on its jaws."""
    kit = Kit()
    jaws = [(-.058, .000), (-.024, .000), (-.024, .034), (.024, .034), (.024, .000), (.058, .000), (.066, .050),
            (.036, .092), (.022, .110), (.018, .220), (-.018, .220), (-.022, .110), (-.036, .092), (-.066, .050)]
    kit.cutout(jaws, .046, .010, TIN, GLAZE)
    kit.box((0, 0, .180), (.052, .058, .090), .020, TEAL, GLAZE, steps=1)
    loop(kit, .240, CORAL)
    return [kit.build("Spanner")]
