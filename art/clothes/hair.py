"""Hair of thick wool. What lies flat fits below any hat."""
import numpy as np
from studio.colours import BERRY, CORAL, darker, lighter
from studio.headwear import headwear
from studio.materials import FELT
from studio.maths import smooth_step, vec

HONEY, CHESTNUT, COPPER, NIGHT, PINK = "#F7C862", "#96614A", "#E88349", "#5B5688", "#F294B4"
RAINBOW = ("#E8615A", "#F6A04D", "#F9D24F", "#7DBE6A", "#5AA7D8", "#9A78C4")
STRANDS = 18


def edge_of(head, turns):
    """How many degrees up the sides of a square head end."""
    rises = np.arange(20, 80, 2)
    places = head.on(turns[:, None], rises)
    return rises[(np.linalg.norm(places[..., :2], axis=-1) + places[..., 2]).argmax(1)]


def wig(head, kit, colour, forehead=40, sides=8, neck=-24, thick=.013, hang=0.0, colours=None):
    """Strands that lie on the head, from the crown down to so many degrees above its middle: over the forehead, at the
    sides, behind. hang: metres that they fall further behind the cheeks; colours: of each strand."""
    temple = 48
    if head.name == "boltessa":
        forehead, temple = min(forehead, 34), 60                 # below the edge of her head, and behind its corner
    turns = np.linspace(0, 360, 2 * STRANDS + 1)
    away = np.abs((turns + 180) % 360 - 180)                     # from the front
    beside, behind = smooth_step(temple, 72, away), smooth_step(85, 150, away)
    valley = np.arange(len(turns)) % 2
    end = forehead + (sides - forehead) * beside + (neck - sides) * behind - 3.5 * (1 - valley)
    steps = [(1, .1), (.97, .9), (.86, 1), (.70, 1), (.48, 1), (.24, 1), (.02, 1)]
    if head.name == "boltessa":                                  # a row lies on the edge, or hair would stand off there
        edge = np.clip((89.5 - edge_of(head, turns)) / (89.5 - end), .20, .80)
        steps[3:-1] = [((.86 + edge) / 2, 1), (edge, 1), (edge / 2, 1)]
    rows = [head.on(turns, 89.5 - (89.5 - end) * share, thick * fill - .006 * valley * np.minimum(1, share * 2))
            for share, fill in steps]
    ends = np.arange(3 if colours else len(turns))
    if hang:
        loose = smooth_step(56, 70, away)[:, None]
        wider = (-.26 + .46 * smooth_step(60, 100, away))[:, None] * (1, 0, 0)
        if head.name == "boltessa":
            wider = np.maximum(wider, 0)                         # nor do her cheeks leave room below them
        start = rows[0]
        for share in (.33, .66, 1):                              # over the shoulders, and behind them
            rows.insert(0, start + loose * (start * wider * np.sin(share * 1.57) - vec(0, 0, hang * share)))
        ends = np.flatnonzero(np.tile(loose[:, 0] < .5, 4))
    rows, shade = np.array(rows), .26 * valley
    if colours:
        for strand in range(STRANDS):
            own = [(2 * strand + k - 1) % (2 * STRANDS) for k in range(3)]
            kit.rings(rows[:, own], colours[strand % len(colours)], closed=False, shade=shade[own])
    else:
        kit.rings(rows, colour, shade=shade)
    kit.lie_on(head, ends)


def knots(kit, places, sizes, colour, sides=8):
    """A chain of woollen balls."""
    for index, (place, size) in enumerate(zip(places, sizes)):
        kit.knob(place, size, colour if index % 2 else darker(colour, .10), sides)


@headwear
def plaits(head, kit):
    """Two, with a bow each."""
    wig(head, kit, HONEY, forehead=42, neck=-10)
    for side in (1, -1):
        root = head.on(side * 82, -4, .030)
        fall = [root + (side * .030 * np.sin(t * 2.4), -.020 * t, -.215 * t) for t in np.linspace(0, 1, 5)]
        knots(kit, fall, np.linspace(.052, .040, 5), HONEY, 7)
        kit.knob(fall[-1] - vec(0, 0, .034), .024, BERRY, 7)
        kit.knob(fall[-1] - vec(0, 0, .066), .030, HONEY, 6)


@headwear
def pigtails(head, kit):
    """Tied high, with woollen balls."""
    wig(head, kit, COPPER, forehead=38, neck=-14)
    for side in (1, -1):
        root, out = head.on(side * 78, 18, .020), vec(side, 0, 0)
        kit.knob(root, .032, "#5AA7A0", 8)
        fall = [root + out * away - (0, 0, down) for away, down in ((.046, -.004), (.070, .054), (.060, .122))]
        knots(kit, fall, (.046, .052, .038), COPPER, 9)


@headwear
def curls(head, kit):
    """Balls of wool all over."""
    wig(head, kit, CHESTNUT, forehead=46, sides=16, neck=-16)
    for rise, count, size, start in ((42, 8, .054, 0), (8, 5, .060, 70)):
        for index in range(count):
            turn = index * 45 if not start else start + index * (360 - 2 * start) / (count - 1)
            kit.knob(head.on(turn, rise, .012), size, CHESTNUT if index % 2 else lighter(CHESTNUT, .10), 8)


@headwear
def fringe(head, kit):
    """Cut straight above the eyes, and round the ears."""
    wig(head, kit, NIGHT, forehead=30, sides=-26, neck=-38, thick=.015)


@headwear
def long_hair(head, kit):
    """Down to the shoulders, over ruffs."""
    wig(head, kit, PINK, forehead=40, sides=-16, neck=-24, thick=.016, hang=.20)
    kit.hide(head, lambda ornament: ornament[0].bone == "Head" and kit.seen(ornament) < .65)


@headwear
def rainbow_hair(head, kit):
    """A strand of each colour."""
    wig(head, kit, None, forehead=36, sides=-20, neck=-34, thick=.015, colours=RAINBOW)


def in_place_of_hair(head, kit):
    """An antenna or a sprout is not seen where a bun or a crest stands."""
    kit.hide(head, lambda ornament: ornament[0].bone == "Hair")


@headwear
def bun(head, kit):
    """A ball of wool with a ribbon."""
    in_place_of_hair(head, kit)
    wig(head, kit, CHESTNUT, forehead=40, sides=6, neck=-14)
    top = head.on(180, 76)
    kit.knob(top + (0, 0, .066), .080, CHESTNUT, 12)
    turns = np.linspace(0, 2 * np.pi, 13)
    kit.tube(np.stack([.066 * np.cos(turns), .066 * np.sin(turns), 0 * turns], 1) + top + (0, 0, .022), .016, 6,
             CORAL, FELT, smooth=0, caps=False)


@headwear
def crest(head, kit):
    """Stands up from the forehead to the neck."""
    in_place_of_hair(head, kit)
    for index, rise in enumerate(np.linspace(48, 165, 8)):
        root = head.on(0 if rise < 90 else 180, rise if rise < 90 else 180 - rise, -.010)
        out, side = root / np.linalg.norm(root), vec(.016 if index % 2 else -.016, 0, 0)
        kit.tube([root, root + out * .065 + side, root + out * .150 + side * 2.6 + (0, -.020, 0)], .042, 7,
                 RAINBOW[(3, 4)[index % 2]], FELT, smooth=2, taper=lambda t: 1 - .72 * t**1.5)
