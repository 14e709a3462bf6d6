"""Potions: flasks with something that glows. Each has an outline and a mark of its own, so that it is known without its
colour too. The bubbly one of each foams over instead of being corked. The liquid is a node: it sinks when it is made
lower."""
import numpy as np
from studio.colours import CREAM, MUSTARD, lighter
from studio.materials import CLEAR_GLASS, FELT, GLAZE, LIQUID, WOOD
from studio.models import prop
from studio.wood import Kit, at, circle, curve, heart, leaf, star

CORK, INK = "#C98F58", "#4A3152"


def potion(function):
    """The function says what is special about a potion: its wall, colour and mark. Makes its bottle and the bubbly one."""
    name = function.__name__

    def make(suffix, is_bubbly):
        def recipe():
            title = "".join(word.capitalize() for word in (name + suffix).split("_"))
            return flask(title, is_bubbly=is_bubbly, **function())
        recipe.__name__ = name + suffix
        prop(recipe)
    if name != "prismatic_potion":
        make("", False)
    make("_bubbly", True)
    return function


def flask(name, is_bubbly, wall, level, colour, mark, smooth=2, sides=20, bend=None, extra=None):
    """wall: (radius, height) up to the neck; level: how high the liquid stands, as a part of the height; mark draws onto a
    kit whose origin is the middle of the belly's front."""
    glass = curve(wall, smooth) if smooth > 1 else [np.array(p, float) for p in wall]
    neck, top = glass[-1]
    kit = Kit()
    kit.turned([(0, .001)] + glass, sides, 0, "#FFFFFF", CLEAR_GLASS, bend=bend)
    kit.turned([(neck - .002, top - .006), (neck + .011, top - .002), (neck + .011, top + .010),
                (neck - .004, top + .012)], 16, 0, "#E4F3F3", GLAZE)
    kit.turned([(neck * 1.06, top - .034), (neck * 1.06 + .008, top - .030), (neck * 1.06 + .008, top - .020),
                (neck * 1.06, top - .016)], 16, 0, MUSTARD, GLAZE)
    deepest, belly = max((r, z) for r, z in glass)
    with kit.placed(at(0, -deepest - .003, belly, scale=1.2)):
        mark(kit)
    if extra:
        extra(kit)
    if is_bubbly:
        foam(kit, neck, top, lighter(colour, .55))
    body = kit.build(name)
    drink, surface = Kit(), top * level
    wet = [(r * .93, .008 + z * .965) for r, z in glass if z < surface]
    end = np.interp(surface, [z for _, z in glass], [r for r, _ in glass]) * .93
    wet += [(end, surface), (end * .94, surface + .004), (0, surface + .004)]
    drink.turned([(0, .008)] + wet, sides, 0, colour, LIQUID, bend=bend)
    parts = [body, drink.build("Liquid", floor=False, pivot=(0, 0, .008), parent=body)]
    if not is_bubbly:
        cork = Kit()
        cork.turned([(0, top - .018), (neck - .006, top - .018), (neck + .006, top + .034), (0, top + .036)], 14, .006,
                    CORK, WOOD, steps=1)
        parts.append(cork.build("Cork", floor=False, pivot=(0, 0, top), parent=body))
    return parts


def foam(kit, neck, top, colour):
    """It wells out of the neck, and runs down on one side."""
    def ball(bands):
        return [(np.cos(a), np.sin(a)) for a in np.linspace(-np.pi / 2, np.pi / 2, bands + 1)]
    drops = [(0, 0, .022, 1.0), (-.8, -.3, .010, .78), (.8, -.4, .012, .85), (.1, .8, .010, .8), (-.25, -.9, .002, .72),
             (.55, .3, .040, .62), (-.45, .1, .046, .58), (.1, -.4, .054, .55), (1.25, -.5, -.022, .52),
             (1.35, -.5, -.046, .38), (-1.2, -.5, -.014, .42)]
    wide = neck * .55 + .021
    for x, y, z, size in drops:
        size *= wide
        bands, sides = (6, 10) if size > .6 * wide else (4, 8)
        kit.turned([(r * size, h * size) for r, h in ball(bands)], sides, 0, colour, GLAZE, place=at(x * wide, y * wide, top + z))


# ---- Marks: felt on the glass ----

def felt(kit, outline, colour=CREAM, x=0, y=0, z=0, turn=0, thick=.010):
    kit.cutout(outline, thick, 0, colour, FELT, place=at(x, -y, z, turn_y=turn), glued=True)


def flame(kit):
    t = np.linspace(0, 1, 9)
    for size, colour, depth in ((.095, CREAM, 0), (.050, "#F7A23B", .004)):
        wide = size * .44 * np.sin(np.pi * t**.55)
        right = np.stack([wide, t * size], 1)
        felt(kit, np.concatenate([right, (right * (-1, 1))[-2:0:-1]]) - (0, .040), colour, y=depth)


def popcorn(kit):
    """A striped bag, and what springs out of it."""
    for x, z, size in ((-.026, .016, .017), (.026, .016, .017), (0, .020, .019), (-.014, .034, .016), (.014, .035, .016),
                       (0, .048, .013)):
        felt(kit, circle(size, 10), "#FFF3C4", x, 0, z)
    for i, colour in enumerate((CREAM, "#C93A2E", CREAM, "#C93A2E", CREAM)):
        left, right = i / 5 - .5, (i + 1) / 5 - .5
        felt(kit, [(left * .056, -.044), (right * .056, -.044), (right * .078, .010), (left * .078, .010)], colour, y=.006)


def smile(kit):
    felt(kit, circle(.046, 22), "#FFE7A3")
    for side in (-1, 1):
        felt(kit, circle(.0075, 8), INK, side * .017, .004, .012)
    mouth = [(np.cos(t) * .026, -.009, np.sin(t) * .024 - .002) for t in np.linspace(np.pi * 1.08, np.pi * 1.92, 8)]
    kit.tube(mouth, .005, 5, INK, GLAZE, smooth=0)


def bee(kit):
    for side in (-1, 1):
        felt(kit, circle(1, 11) * (.017, .027), "#EAF6F8", side * .018, 0, .026, side * 30)
    felt(kit, circle(1, 18) * (.044, .028), INK, 0, .004, -.010)
    for x, tall in ((-.020, .044), (.002, .052), (.024, .042)):
        felt(kit, circle(1, 8) * (.0065, tall / 2), "#FFD34D", x, .008, -.010)


def sun(kit):
    felt(kit, star(.112, 11, .66), CREAM)
    felt(kit, circle(.028, 18), "#F28C38", y=.004)


def butterfly(kit):
    for side in (-1, 1):
        felt(kit, circle(1, 12) * (.023, .027), "#F7A6C4", side * .027, 0, .016, side * 35)
        felt(kit, circle(1, 10) * (.016, .019), "#FBC6A0", side * .021, .001, -.020, side * -35)
        felt(kit, circle(.0085, 8), CREAM, side * .029, .004, .018)
        kit.tube([(side * .002, -.006, .022), (side * .014, -.006, .044)], .0028, 4, INK, GLAZE, smooth=0)
    felt(kit, circle(1, 12) * (.0065, .030), INK, y=.006)


def sprig(kit):
    felt(kit, leaf(.096, .062, 9) - (0, .046), "#F2F5D0")
    kit.tube([(0, -.006, -.044), (0, -.006, .030)], .0032, 4, "#4E8F4A", GLAZE, smooth=0)


def bubble(kit):
    kit.ring((0, -.004, 0), .036, .0065, 20, 5, CREAM, GLAZE)
    felt(kit, circle(.009, 10), CREAM, -.014, .002, .014)
    kit.ring((.036, -.004, .036), .013, .005, 12, 5, CREAM, GLAZE)


def snowflake(kit):
    for turn in range(6):
        with kit.placed(at(0, -.004, 0, turn_y=turn * 60)):
            kit.tube([(0, 0, 0), (0, 0, .046)], .0055, 5, CREAM, GLAZE, smooth=0)
            for side in (-1, 1):
                kit.tube([(0, 0, .024), (side * .013, 0, .037)], .0045, 4, CREAM, GLAZE, smooth=0)


def five_points(kit):
    felt(kit, star(.098, 5, .52), "#FFE28A")


def note(kit):
    for x, z in ((-.020, -.026), (.022, -.020)):
        felt(kit, circle(1, 12) * (.015, .011), CREAM, x, 0, z, -16)
        felt(kit, [(-.004, 0), (.004, 0), (.004, .060), (-.004, .060)], CREAM, x + .010, .001, z)
    felt(kit, [(-.014, .020), (.036, .028), (.036, .046), (-.014, .038)], CREAM, y=.002)


def big_heart(kit):
    felt(kit, heart(.082))


def rainbow(kit):
    for radius, colour in ((.056, "#E8584F"), (.047, "#F7C548"), (.038, "#5DB46B"), (.029, "#4C8FE0"), (.020, CREAM)):
        arch = [(np.cos(t) * radius, np.sin(t) * radius) for t in np.linspace(0, np.pi, 14)]
        felt(kit, arch, colour, y=(.056 - radius) * .1, z=-.026)


def diamond(kit):
    felt(kit, [(-.046, .014), (-.026, .036), (.026, .036), (.046, .014), (0, -.044)], "#3F6FB5")
    for line in (((-.046, .014), (.046, .014)), ((-.016, .014), (0, -.040)), ((.016, .014), (0, -.040))):
        kit.tube([(x, -.007, z) for x, z in line], .0025, 4, CREAM, GLAZE, smooth=0)


def spiral(kit):
    t = np.linspace(0, 1, 22)
    line = [(np.cos(a * 15) * (.004 + a * .042), -.005, np.sin(a * 15) * (.004 + a * .042)) for a in t]
    kit.tube(line, .0058, 5, CREAM, GLAZE, smooth=0)


def lean(kit, mark, back, up, closer=0):
    """A mark that leans back by some degrees, sits higher than the widest place, or closer to the axis."""
    with kit.placed(at(0, closer, up, turn_x=-back)):
        mark(kit)


# ---- The potions, in the order of the rainbow ----

@potion
def red_potion():
    """An onion with a long neck, as a flame has it."""
    return dict(wall=[(.066, 0), (.104, .026), (.110, .066), (.070, .112), (.034, .156), (.027, .200), (.027, .250)],
                level=.40, colour="#E8483F", mark=lambda kit: lean(kit, flame, 4, .016, 0))


@potion
def vermilion_potion():
    """A tub that widens upwards."""
    return dict(wall=[(.062, 0), (.068, .006), (.104, .132), (.098, .146), (.052, .152), (.050, .176)], smooth=1, level=.72,
                colour="#F2673A", mark=lambda kit: lean(kit, popcorn, -16, -.052, .014))


@potion
def orange_potion():
    """A ball."""
    return dict(wall=[(.044, 0), (.092, .034), (.112, .092), (.084, .156), (.034, .184), (.032, .212)], level=.62,
                colour="#F79433", mark=smile)


@potion
def amber_potion():
    """A beehive."""
    wall = [(.070, 0)]
    for z, radius in ((.020, .098), (.060, .100), (.100, .088), (.138, .066)):
        wall += [(radius * .90, z - .018), (radius, z)]
    return dict(wall=wall + [(.046, .158), (.034, .166), (.032, .196)], smooth=2, level=.62, colour="#F0AE2E", mark=bee)


@potion
def yellow_potion():
    """A broad dome: the sun rises."""
    return dict(wall=[(.118, 0), (.126, .012), (.120, .058), (.090, .106), (.036, .130), (.032, .160)], level=.60,
                colour="#FFD93B", mark=lambda kit: lean(kit, sun, 14, .052, .010))


@potion
def chartreuse_potion():
    """An hourglass."""
    return dict(wall=[(.092, 0), (.098, .022), (.080, .072), (.036, .106), (.072, .142), (.078, .172), (.038, .202),
                      (.034, .222)], level=.76, colour="#B9DC3C", mark=lambda kit: lean(kit, butterfly, 0, .032, -.002))


@potion
def leaf_potion():
    """Wide, like a jar."""
    return dict(wall=[(.074, 0), (.086, .012), (.088, .070), (.084, .128), (.046, .150), (.044, .176)], level=.62,
                colour="#5FBF5A", mark=sprig)


@potion
def teal_potion():
    """A large bubble, and a smaller one on it."""
    return dict(wall=[(.040, 0), (.088, .026), (.104, .078), (.078, .130), (.044, .146), (.060, .170), (.058, .194),
                      (.028, .216), (.026, .240)], level=.48, colour="#35BFB0", mark=bubble)


@potion
def blue_potion():
    """An icicle with six sides, on a foot."""
    return dict(wall=[(.080, 0), (.080, .014), (.058, .022), (.080, .070), (.074, .190), (.030, .222), (.028, .252)],
                smooth=1, sides=6, level=.64, colour="#4A8FEA", mark=lambda kit: lean(kit, snowflake, 0, .036))


@potion
def star_potion():
    """Tall, with a wide foot."""
    return dict(wall=[(.094, 0), (.100, .016), (.080, .080), (.050, .150), (.030, .196), (.030, .250)], level=.66,
                colour="#7A6BE8", mark=lambda kit: lean(kit, five_points, 18, .052, .014))


@potion
def purple_potion():
    """A bell."""
    return dict(wall=[(.112, 0), (.114, .010), (.084, .036), (.070, .090), (.064, .134), (.030, .164), (.028, .226)],
                level=.54, colour="#A458D8", mark=lambda kit: lean(kit, note, 8, .060, .030))


@potion
def love_potion():
    """Broad shoulders over a narrow foot, as a heart has them."""
    return dict(wall=[(.050, 0), (.062, .012), (.100, .082), (.116, .130), (.088, .168), (.032, .166), (.032, .206)],
                level=.64, colour="#F0589A", mark=lambda kit: lean(kit, big_heart, -22, -.036, .014))


@potion
def rainbow_potion():
    """With two handles."""
    def handles(kit):
        for side in (-1, 1):
            kit.tube([(side * .036, 0, .190), (side * .092, 0, .200), (side * .112, 0, .150), (side * .074, 0, .112)], .010,
                     7, MUSTARD, GLAZE, smooth=3, caps=False)
    return dict(wall=[(.052, 0), (.060, .010), (.084, .070), (.078, .124), (.034, .160), (.034, .218)], level=.56,
                colour="#F7A9C4", mark=rainbow, extra=handles)


@potion
def crystal_potion():
    """Cut like a diamond."""
    return dict(wall=[(.034, 0), (.040, .006), (.118, .104), (.086, .158), (.034, .164), (.032, .194)], smooth=1, sides=8,
                level=.62, colour="#BFE3F5", mark=lambda kit: lean(kit, diamond, -14, -.012, 0))


@potion
def prismatic_potion():
    """Twisted glass with five ribs."""
    def twist(points):
        x, y, z = points.T
        turn, radius = np.arctan2(y, x) + z * 14, np.hypot(x, y)
        wide = 1 + .17 * np.sin(5 * turn) * np.clip((.168 - z) / .03, 0, 1)
        return np.stack([x * wide, y * wide, z], 1)
    return dict(wall=[(.070, 0), (.082, .010), (.088, .080), (.078, .140), (.036, .176), (.034, .210)], sides=30, level=.62,
                colour="#D77BEA", bend=twist, mark=lambda kit: lean(kit, spiral, 0, 0, -.012))
