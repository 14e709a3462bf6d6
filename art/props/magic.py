"""What lies about in a room where magic is made."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, MINT, MUSTARD, darker
from studio.materials import FELT, GLAZE, GLOW, RUBBER, WOOD
from studio.models import prop
from studio.wood import Kit, at, curve, star

GOLD, PLUM = "#EFBF62", "#8A5F9E"


def crystal(kit, place, height, radius, colour):
    """Six flat sides and a point: each side has its own normal."""
    t = np.radians(np.arange(7) * 60)
    for side, (a, b) in enumerate(zip(t, t[1:])):
        low = [(np.cos(s) * radius * .72, np.sin(s) * radius * .72, 0) for s in (a, b)]
        wide = [(np.cos(s) * radius, np.sin(s) * radius, height * .68) for s in (b, a)]
        for corners in (low + wide, wide[::-1] + [(0, 0, height)] * 2):
            corners = np.array(corners)
            normal = np.cross(corners[1] - corners[0], corners[2] - corners[0])
            kit.piece(corners, np.tile(normal / np.linalg.norm(normal), (4, 1)), corners[:, :2], [(0, 1, 2, 3)],
                      darker(colour, .10 * (side % 2)), RUBBER, place)


@prop
def crystals():
    kit = Kit()
    kit.turned([(0, 0), (.110, 0), (.122, .020), (.090, .044), (0, .052)], 15, .012, "#9A8CA8", GLAZE, steps=1,
               squash=.8)
    for x, y, lean_x, lean_y, height, radius, colour in ((0, .010, 0, 0, .230, .040, "#4F8FEA"),
                                                         (-.052, 0, 0, -24, .160, .032, "#7FB4F7"),
                                                         (.054, .004, 0, 24, .175, .033, "#6AA2F0"),
                                                         (.020, -.045, 24, 10, .110, .026, "#A9D2FB"),
                                                         (-.030, -.042, 26, -12, .095, .024, "#8CCBF7"),
                                                         (-.080, -.022, 14, -38, .080, .020, "#5F97E6"),
                                                         (.078, -.026, 16, 40, .085, .021, "#BFE0FC")):
        crystal(kit, at(x, y, .030, turn_x=lean_x, turn_y=lean_y), height, radius, colour)
    return [kit.build("Crystals")]


@prop
def crystal_ball():
    kit = Kit()
    kit.turned([(0, 0), (.078, 0), (.084, .014), (.058, .034), (.066, .058), (.052, .060), (0, .050)], 18, .005, GOLD,
               GLAZE, steps=1)
    for i in range(3):
        kit.turned([(0, -.016), (.016, 0), (0, .016)], 8, 0, BERRY, GLAZE,
                   place=at(turn_z=i * 60 - 150) @ at(x=.070, z=.026))
    body = kit.build("CrystalBall")
    light = Kit()
    light.turned(curve([(0, -.098), (.070, -.070), (.100, 0), (.070, .070), (0, .098)], 4), 28, 0, "#9C8AE6", RUBBER,
                 place=at(z=.146))
    for x, z, size in ((-.022, .172, .050), (.034, .142, .036), (-.020, .112, .026)):
        light.cutout(star(size), .010, 0, "#FFF3B8", GLOW,
                     place=at(x, -np.sqrt(.1**2 - x**2 - (z - .146)**2), z, turn_z=x * 600, turn_x=(z - .146) * -600),
                     glued=True)
    return [body, light.build("Light", floor=False, pivot=(0, 0, .146), parent=body)]


def candle_stick(kit, flames, x, low, high, radius, colour):
    """Wax that has run down, and a flame, which is a part of its own."""
    kit.turned([(0, low), (radius, low), (radius, high - .006), (radius * .8, high), (0, high - .006)], 10, 0, colour,
               RUBBER, place=at(x))
    for turn, length in ((-100, .042), (-30, .028), (150, .034)):
        kit.tube([(radius * .85, 0, high - .002), (radius * 1.02, 0, high - .010), (radius * 1.02, 0, high - length)],
                 radius * .22, 4, colour, RUBBER, smooth=0, place=at(x, turn_z=turn))
    kit.tube([(x, 0, high - .01), (x + .002, 0, high + .014)], .0035, 4, "#6A4A44", FELT, smooth=0)
    flames.turned(curve([(0, 0), (.017, .016), (.013, .038), (0, .066)], 2), 8, 0, "#FFB648", GLOW,
                  place=at(x, 0, high + .006, scale=radius / .028))
    flames.turned(curve([(0, 0), (.010, .012), (0, .034)], 2), 6, 0, "#FFF3B0", GLOW,
                  place=at(x, -.010 * radius / .028, high + .010, scale=radius / .028))


@prop
def candle():
    """On a saucer with a ring to carry it."""
    kit, flames = Kit(), Kit()
    kit.turned([(0, .006), (.060, 0), (.086, .014), (.090, .028), (.080, .024), (.054, .012), (0, .012)], 20, 0, MINT,
               GLAZE)
    kit.tube([(.104 + np.cos(t) * .026, 0, .024 + np.sin(t) * .026) for t in np.linspace(0, 2 * np.pi, 13)], .008, 6,
             MINT, GLAZE, smooth=0, caps=False, place=at(z=.010))
    candle_stick(kit, flames, 0, .010, .140, .034, CREAM)
    body = kit.build("Candle")
    return [body, flames.build("Flame", floor=False, pivot=(0, 0, .146), parent=body)]


@prop
def candelabra():
    """Three candles on one foot."""
    kit, flames = Kit(), Kit()
    kit.turned([(0, 0), (.074, 0), (.080, .014), (.030, .030), (.014, .050), (.024, .080), (.014, .110), (.014, .170),
                (0, .170)], 12, 0, GOLD, GLAZE)
    for side in (-1, 1):
        kit.tube([(side * .008, 0, .105), (side * .070, 0, .085), (side * .110, 0, .110), (side * .110, 0, .150)], .010,
                 5, GOLD, GLAZE, smooth=2)
    for x, low, colour in ((-.110, .150, "#F0A0B8"), (0, .175, "#B79AE0"), (.110, .150, "#F0A0B8")):
        kit.turned([(.010, low - .010), (.034, low + .002), (.034, low + .010), (0, low + .010)], 8, 0, GOLD, GLAZE,
                   place=at(x))
        candle_stick(kit, flames, x, low + .008, low + .085, .021, colour)
    body = kit.build("Candelabra")
    return [body, flames.build("Flame", floor=False, pivot=(0, 0, .25), parent=body)]


@prop(without=["MagicWand"], lean=45)
def magic_wand():
    """Stands upright in its little cushion; a star at its tip."""
    kit = Kit()
    kit.turned([(0, 0), (.056, 0), (.066, .022), (.050, .046), (0, .048)], 16, .01, PLUM, FELT, steps=1)
    body = kit.build("MagicWand")
    wand = Kit()
    wand.tube([(0, 0, .036), (0, 0, .270)], .011, 8, CREAM, WOOD, smooth=0)
    for z in (.080, .130, .180):
        wand.turned([(.0110, -.009), (.0145, -.005), (.0145, .005), (.0110, .009)], 10, 0, BERRY, GLAZE, place=at(z=z))
    for size, thickness in ((.165, .020), (.125, .042)):
        wand.cutout(star(size, 5, .55), thickness, .007, "#FFD65C", GLOW, place=at(z=.320))
    return [body, wand.build("Wand", floor=False, pivot=(0, 0, .04), parent=body)]


@prop
def mortar():
    """With a pestle that stirs."""
    kit = Kit()
    kit.turned([(0, 0), (.062, 0), (.066, .012), (.046, .030), (.078, .066), (.094, .120), (.098, .130), (.086, .132),
                (.066, .076), (0, .060)], 20, .005, PLUM, GLAZE, steps=1)
    kit.turned([(.086, .108), (.0945, .104), (.0985, .116), (.094, .122)], 20, 0, GOLD, GLAZE)
    kit.turned([(.080, .106), (0, .112)], 14, 0, "#F5A9C6", FELT)
    body = kit.build("Mortar")
    pestle = Kit()
    with pestle.placed(at(.004, 0, .100, turn_y=34)):
        pestle.turned([(0, 0), (.026, .010), (.017, .046), (.014, .110), (.026, .136), (.020, .158), (0, .164)], 12,
                      .004, CREAM, GLAZE, steps=1)
    return [body, pestle.build("Pestle", floor=False, pivot=(.004, 0, .10), parent=body)]


@prop
def witch_hat():
    kit = Kit()
    kit.turned([(0, .004), (.170, 0), (.178, .008), (.168, .016), (.096, .020)], 24, 0, PLUM, FELT)

    def crooked(points):
        return points + np.stack([1.9 * np.clip(points[:, 2] - .10, 0, 1)**2, 0 * points[:, 0],
                                  -1.0 * np.clip(points[:, 2] - .16, 0, 1)**2], 1)
    kit.turned(curve([(.104, .014), (.084, .080), (.056, .160), (.030, .240), (0, .300)], 3), 20, 0, PLUM, FELT,
               bend=crooked)
    kit.turned([(.100, .014), (.109, .020), (.101, .054), (.090, .058)], 22, 0, CORAL, FELT)
    kit.cutout(star(.078, 5, .55), .016, .005, MUSTARD, GLAZE, place=at(0, -.104, .046, turn_x=-10), glued=True)
    return [kit.build("WitchHat")]
