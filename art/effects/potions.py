"""What is seen around a doll that has drunk a potion. Each fronts the viewer; what moves by itself is a node."""
import numpy as np
from studio.colours import CREAM, LEAF, MUSTARD, rgb
from studio.materials import FELT, GLOW, PAPER
from studio.models import model
from studio.wood import Kit, at, circle, curve, leaf, plump_star

INK = "#4A3152"
RAINBOW = ("#EF6B6B", "#F7A04C", "#FBD75B", "#7CCB74", "#6CA8F0", "#A98BE8")


def ball(kit, radius, colour, place, material=FELT, squash=1.0, sides=14):
    outline = np.array([(0, -1), (.72, -.70), (1, 0), (.72, .70), (0, 1)]) * radius
    kit.turned(curve(outline, 3), sides, 0, colour, material, place=place, squash=squash)


def face(kit, size, y, colour=INK, material=FELT):
    """Two eyes and a smile, as large as a child would sew them."""
    for side in (-1, 1):
        kit.cutout(circle(size * .105, 10), .006, 0, colour, material, place=at(side * size * .30, y, size * .10),
                   glued=True)
    t = np.radians(np.linspace(205, 335, 9))
    kit.tube([(np.cos(a) * size * .30, y, np.sin(a) * size * .30) for a in t], size * .040, 5, colour, material,
             smooth=0)


@model
def bee():
    """Flies to the left."""
    kit = Kit()
    for x, radius, colour in ((-.046, .034, MUSTARD), (-.018, .044, INK), (.012, .046, MUSTARD), (.040, .037, INK),
                              (.060, .024, MUSTARD)):
        ball(kit, radius, colour, at(x), sides=12)
    for side in (-1, 1):
        ball(kit, .0085, INK, at(-.072, side * .018 - .004, .012), sides=6)
        kit.tube([(-.062, side * .010, .026), (-.084, side * .020, .056)], .005, 4, INK, FELT, smooth=0)
    body = kit.build("Bee", floor=False)
    wings = []
    for name, side in (("WingL", 1), ("WingR", -1)):
        wing = Kit()
        wing.cutout(circle(.040, 12) * (.62, 1.1) + (0, .042), .007, 0, "#F4FAFF", PAPER,
                    place=at(.006, side * .012, .034, turn_x=-side * 32))
        wings.append(wing.build(name, floor=False, pivot=(.006, side * .012, .034), parent=body))
    return [body, *wings]


@model
def butterfly():
    kit = Kit()
    kit.turned(curve([(0, -.044), (.010, -.028), (.013, .010), (.011, .034), (0, .044)], 2), 8, 0, INK, FELT)
    for side in (-1, 1):
        kit.tube([(0, 0, .036), (side * .022, 0, .072)], .0035, 4, INK, FELT, smooth=0)
    body = kit.build("Butterfly", floor=False)
    wings = []
    for name, side in (("WingL", 1), ("WingR", -1)):
        wing = Kit()
        for radius, x, z, colour in ((.044, .046, .028, "#F7B2CE"), (.031, .036, -.028, "#8FD3E8")):
            middle = np.array((side * x, z))
            wing.cutout(circle(radius, 14) + middle, .007, 0, colour, PAPER)
            wing.cutout(circle(radius * .45, 14) + middle, .012, 0, "#FFF0A8", PAPER)
        wings.append(wing.build(name, floor=False, parent=body))
    return [body, *wings]


@model
def sun():
    """Its rays turn, its face does not."""
    kit = Kit()
    kit.turned(curve([(0, -.032), (.082, -.022), (.098, 0), (.082, .022), (0, .032)], 3), 28, 0, "#FFE36E", GLOW,
               place=at(turn_x=90))
    face(kit, .16, -.036, "#C9652E", GLOW)
    for side in (-1, 1):
        kit.cutout(circle(.014, 10), .004, 0, "#FFB26B", GLOW, place=at(side * .062, -.030, -.014), glued=True)
    disc = kit.build("Sun", floor=False)
    rays = Kit()
    for i in range(10):
        long = .062 if i % 2 else .046
        rays.cutout([(-.025, .108), (.025, .108), (0, .108 + long)], .014, 0, "#FFC23D", GLOW, place=at(turn_y=36 * i))
    return [disc, rays.build("Rays", floor=False, parent=disc)]


@model
def cloud():
    kit = Kit()
    for x, y, z, radius in ((-.155, 0, -.008, .066), (-.075, .010, .030, .092), (.030, .010, .046, .106),
                            (.125, 0, .012, .080), (.190, 0, -.014, .052), (-.030, -.030, -.018, .078),
                            (.070, -.030, -.020, .074)):
        ball(kit, radius, "#EAF1FA", at(x, y, z), squash=.8)
    for side in (-1, 1):
        kit.tube([(side * .036 - .015, -.100, .012), (side * .036, -.104, .004), (side * .036 + .015, -.100, .012)],
                 .0052, 5, "#6A7FA8", FELT, smooth=2)
    return [kit.build("Cloud", floor=False)]


@model
def flower():
    """Grows from the origin."""
    kit = Kit()
    kit.tube([(0, 0, 0), (.012, 0, .080), (-.004, 0, .170), (0, 0, .250)], .0115, 7, LEAF, FELT, smooth=3)
    for side, z in ((-1, .075), (1, .115)):
        kit.cutout(leaf(.105, .056), .012, .004, "#7DBB62", FELT, place=at(0, 0, z, turn_y=side * 62))
    top = at(0, -.012, .285)
    with kit.placed(top):
        for i in range(6):
            kit.cutout(circle(.046, 14) * (.86, 1.15) + (0, .070), .018, .005, "#F58FB4", FELT, place=at(turn_y=60 * i))
        kit.turned(curve([(0, -.024), (.038, -.016), (.046, 0), (.038, .016), (0, .024)], 2), 18, 0, "#FFD65C", FELT,
                   place=at(turn_x=90, y=-.012))
        face(kit, .070, -.038)
    return [kit.build("Flower", floor=False)]


@model
def glowing_star():
    kit = Kit()
    kit.stuffed(plump_star(.270), .105, "#FFE27A", GLOW)
    face(kit, .125, -.054, "#C9652E", GLOW)
    return [kit.build("GlowingStar", floor=False)]


@model
def rainbow():
    """From one mitten over the head to the other one; the origin lies between them. A small cloud at each end."""
    kit = Kit()
    t = np.linspace(0, np.pi, 25)
    for i, colour in enumerate(RAINBOW[::-1]):
        a, b = .335 + .030 * i, .600 + .030 * i
        kit.tube([(np.cos(s) * a, 0, np.sin(s) * b) for s in t], .0165, 6, colour, FELT, smooth=0, caps=False)
    for side in (-1, 1):
        for x, z, radius in ((.325, -.004, .050), (.400, .016, .066), (.478, -.002, .052)):
            ball(kit, radius, CREAM, at(side * x, -.012, z), sides=10)
    return [kit.build("Rainbow", floor=False)]


@model
def ribbon():
    """Winds round whoever stands at the origin, from the shoes to the shoulders: the face stays free."""
    kit = Kit()
    t = np.linspace(0, 1, 85)
    turn = 2 * np.pi * 2.1 * t
    radius = .42 - .05 * t
    width = .105 * np.clip(np.minimum(t, 1 - t) * 12, .05, 1)
    hues = t * 2 * len(RAINBOW)
    paint = np.array([rgb(colour) for colour in RAINBOW])
    low, share = np.floor(hues).astype(int), (hues % 1)[:, None]
    colours = paint[low % len(RAINBOW)] * (1 - share) + paint[(low + 1) % len(RAINBOW)] * share
    rows = [np.stack([np.cos(turn) * radius, np.sin(turn) * radius, .02 + .56 * t + side * width / 2], 1)
            for side in (-1, 1)]
    kit.sheet(np.stack(rows, 1), np.repeat(colours, 2, 0), PAPER)
    return [kit.build("Ribbon", floor=False)]


@model
def bulb():
    """An idea."""
    kit = Kit()
    kit.turned(curve([(.030, 0), (.040, .030), (.078, .090), (.066, .150), (.030, .178), (0, .182)], 3), 18, 0,
               "#FFF0A0", GLOW)
    for z in (-.006, -.022, -.038):
        kit.turned([(.018, -.009), (.030, -.006), (.030, .006), (.018, .009)], 12, 0, "#8FA3B0", FELT, place=at(z=z))
    return [kit.build("Bulb", floor=False)]
