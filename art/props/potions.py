"""Flasks with something that glows. The liquid is a node: it sinks when it is made lower."""
from studio.colours import CORAL, CREAM, MUSTARD
from studio.materials import FELT, GLASS, GLAZE, GLOW, LIQUID, WOOD
from studio.models import prop
from studio.wood import Kit, at, curve, heart, leaf, star

CORK = "#C98F58"


def flask(name, wall, level, colour, neck, tag, tag_colour):
    """wall: points of the glass up to the neck, whose radius is `neck`; level: how high the liquid stands."""
    glass = curve(wall, 3)
    top = glass[-1][1]
    kit = Kit()
    kit.turned([(0, .001)] + glass, 20, 0, "#FFFFFF", GLASS)
    kit.turned([(neck - .002, top - .006), (neck + .011, top - .002), (neck + .011, top + .010), (neck - .004, top + .012)], 16, 0, "#E4F3F3", GLAZE)
    kit.turned([(neck * 1.06, top - .040), (neck * 1.06 + .008, top - .036), (neck * 1.06 + .008, top - .026), (neck * 1.06, top - .022)], 16, 0, MUSTARD, GLAZE)
    front = -max(r for r, _ in glass) - .002
    kit.cutout(tag, .012, 0, tag_colour, FELT, place=at(0, front, wall[2][1]), glued=True)
    body = kit.build(name)
    drink = Kit()
    wet = [(r * .93, .008 + z * .965) for r, z in glass if z < level]
    drink.turned([(0, .008)] + wet + [(wet[-1][0] * .96, wet[-1][1] + .004), (0, wet[-1][1] + .004)], 18, 0, colour, LIQUID)
    for i, (x, z) in enumerate(((-.4, .55), (.45, .75), (.1, .9), (-.15, .3))):
        drink.turned([(0, -.010), (.009, 0), (0, .010)], 6, 0, CREAM, LIQUID, place=at(x * wet[len(wet) // 2][0], -.01, .02 + z * (level - .03), scale=.8 + .2 * (i % 2)))
    cork = Kit()
    cork.turned([(0, top - .018), (neck - .006, top - .018), (neck + .006, top + .038), (0, top + .040)], 14, .006, CORK, WOOD, steps=1)
    return [body, drink.build("Liquid", floor=False, pivot=(0, 0, .008), parent=body), cork.build("Cork", floor=False, pivot=(0, 0, top), parent=body)]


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
    """Two fireflies live in it."""
    kit = Kit()
    kit.turned([(0, .001)] + curve([(.074, 0), (.092, .014), (.094, .090), (.090, .150), (.070, .176)], 2), 18, 0, "#FFFFFF", GLASS)
    kit.turned([(0, .172), (.080, .172), (.084, .182), (.082, .206), (0, .210)], 18, .006, CORAL, GLAZE, steps=1)
    kit.turned([(0, .004), (.080, .006), (.078, .022), (.040, .032), (0, .030)], 16, 0, "#7DB36A", FELT)
    body = kit.build("FireflyJar")
    flies = Kit()
    for x, z, turn in ((-.026, .070, 24), (.024, .128, -20)):
        with flies.placed(at(x, -.014, z, turn_y=turn)):
            flies.turned(curve([(0, -.046), (.024, -.026), (.024, -.004), (0, .012)], 2), 10, 0, "#FFC93A", GLOW)
            flies.turned([(0, -.010), (.017, 0), (.015, .014), (0, .022)], 10, 0, "#8A5A48", GLAZE, place=at(z=.012))
            for side in (-1, 1):
                flies.cutout(leaf(.060, .034), .004, 0, "#FFFDF0", GLOW, place=at(side * .010, .008, .004, turn_y=side * 68))
                flies.turned([(.0048, 0), (0, .003)], 6, 0, CREAM, GLAZE, place=at(side * .006, -.015, .022, turn_x=90))
                flies.tube([(side * .005, 0, .030), (side * .014, 0, .046)], .0022, 4, "#8A5A48", GLAZE, smooth=0)
    return [body, flies.build("Light", floor=False, pivot=(0, 0, .1), parent=body)]
