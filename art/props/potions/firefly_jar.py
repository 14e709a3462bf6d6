"""A bit of night in a jar."""
from studio.colours import CORAL, CREAM
from studio.materials import FELT, GLASS, GLAZE, GLOW
from studio.models import prop
from studio.wood import Kit, at, curve, leaf, rounded, star

DARK = "#4A2F2C"


@prop
def firefly_jar():
    """And a firefly that lights it."""
    kit = Kit()
    kit.turned([(0, .001)] + curve([(.074, 0), (.092, .014), (.094, .090), (.090, .150), (.070, .176)], 2), 20, 0,
               "#FFFFFF", GLASS)
    kit.turned([(0, .172), (.080, .172), (.084, .182), (.082, .206), (0, .210)], 20, 0, CORAL, GLAZE)
    kit.turned([(.080, .006), (.078, .018), (.040, .026), (0, .026)], 16, 0, "#7DB36A", FELT)
    kit.cutout(rounded([(0, .012), (.086, .012), (.086, .168), (-.086, .168), (-.086, .012), (-.001, .012)], .03), .004,
               0, "#39407F", GLOW, place=at(y=.020))
    body = kit.build("FireflyJar")
    light = Kit()
    with light.placed(at(0, -.020, .092, turn_y=-28)):
        firefly(light)
    for x, z, size in ((.056, .140, .028), (-.058, .052, .024), (.060, .096, .016)):
        light.cutout(star(size, 4, .4), .004, 0, "#FFF3A0", GLOW, place=at(x, .012, z), glued=True)
    return [body, light.build("Light", floor=False, pivot=(0, 0, .1), parent=body)]


def firefly(kit):
    """Upright, with its waist at the origin."""
    kit.cutout(star(.100, 10, .72), .002, 0, "#F2B23C", GLOW, place=at(0, .020, -.022), glued=True)
    kit.turned(curve([(0, -.052), (.026, -.030), (.022, -.004), (0, .008)], 2), 12, 0, "#FFF06A", GLOW)
    kit.turned(curve([(0, -.002), (.022, .018), (0, .042)], 3), 12, 0, "#F08F7A", GLAZE)
    kit.tube([(-.007, -.020, .014), (0, -.022, .010), (.007, -.020, .014)], .0016, 4, DARK, GLAZE, smooth=0, caps=False)
    for side in (-1, 1):
        kit.cutout(leaf(.056, .034, 7), .004, 0, "#DDF3FF", GLOW, place=at(side * .010, .010, .002, turn_y=side * 72),
                   glued=True)
        kit.turned([(.0038, 0), (0, .003)], 7, 0, DARK, GLAZE, place=at(side * .009, -.019, .023, turn_x=90))
        kit.tube([(side * .007, 0, .038), (side * .013, 0, .054), (side * .022, 0, .058)], .0022, 4, CREAM, GLAZE,
                 smooth=0, caps=False)
