"""Flasks with something that glows. The liquid is a node: it sinks when it is made lower."""
from studio.colours import CORAL, CREAM, MUSTARD
from studio.materials import FELT, GLASS, GLAZE, GLOW, LIQUID, WOOD
from studio.models import prop
from studio.wood import Kit, at, curve, heart, leaf, rounded, star

CORK, DARK = "#C98F58", "#4A2F2C"


def flask(name, wall, level, colour, neck, tag, tag_colour):
    """wall: points of the glass up to the neck, whose radius is `neck`; level: how high the liquid stands."""
    glass = curve(wall, 3)
    top = glass[-1][1]
    kit = Kit()
    kit.turned([(0, .001)] + glass, 20, 0, "#FFFFFF", GLASS)
    kit.turned([(neck - .002, top - .006), (neck + .011, top - .002), (neck + .011, top + .010),
                (neck - .004, top + .012)], 16, 0, "#E4F3F3", GLAZE)
    kit.turned([(neck * 1.06, top - .040), (neck * 1.06 + .008, top - .036), (neck * 1.06 + .008, top - .026),
                (neck * 1.06, top - .022)], 16, 0, MUSTARD, GLAZE)
    front = -max(r for r, _ in glass) - .002
    kit.cutout(tag, .012, 0, tag_colour, FELT, place=at(0, front, wall[2][1]), glued=True)
    body = kit.build(name)
    drink = Kit()
    wet = [(r * .93, .008 + z * .965) for r, z in glass if z < level]
    drink.turned([(0, .008)] + wet + [(wet[-1][0] * .96, wet[-1][1] + .004), (0, wet[-1][1] + .004)], 18, 0, colour,
                 LIQUID)
    for i, (x, z) in enumerate(((-.4, .55), (.45, .75), (.1, .9), (-.15, .3))):
        drink.turned([(0, -.010), (.009, 0), (0, .010)], 6, 0, CREAM, LIQUID,
                     place=at(x * wet[len(wet) // 2][0], -.01, .02 + z * (level - .03), scale=.8 + .2 * (i % 2)))
    cork = Kit()
    cork.turned([(0, top - .018), (neck - .006, top - .018), (neck + .006, top + .038), (0, top + .040)], 14, .006,
                CORK, WOOD, steps=1)
    return [body, drink.build("Liquid", floor=False, pivot=(0, 0, .008), parent=body),
            cork.build("Cork", floor=False, pivot=(0, 0, top), parent=body)]


@prop
def love_potion():
    wall = [(.060, 0), (.100, .034), (.112, .086), (.070, .146), (.032, .172), (.032, .215)]
    return flask("LovePotion", wall, .125, "#F2709A", .032, heart(.070), CREAM)


@prop
def star_potion():
    """Tall, with a wide foot."""
    wall = [(.084, 0), (.090, .016), (.074, .080), (.050, .150), (.030, .196), (.030, .250)]
    return flask("StarPotion", wall, .165, "#7A7BE0", .030, star(.075, 5, .55), "#FFE28A")


@prop
def leaf_potion():
    """Wide, like a jar."""
    wall = [(.074, 0), (.086, .012), (.088, .070), (.084, .128), (.046, .150), (.044, .176)]
    return flask("LeafPotion", wall, .110, "#7CCB6B", .044, leaf(.080, .058) - (0, .040), CREAM)


@prop
def firefly_jar():
    """A bit of night in a jar, and a firefly that lights it."""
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
