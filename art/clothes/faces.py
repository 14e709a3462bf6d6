"""Glasses, and what is worn on the cheeks: thin felt that leaves eyes and mouth free in every mood."""
import numpy as np
from studio.colours import BERRY, CORAL
from studio.headwear import headwear
from studio.materials import FELT
from studio.maths import vec
from studio.tile_picture import FRONT
from studio.wood import at, heart, star

GOLD, SNOW, PINK = "#FFCE54", "#FFFBF2", "#F2A3B8"
LENS = .064                                                      # there is room for surprised eyes


def glasses(head, kit, outline, frame, arms, back=None, bridge=True, both=True):
    """outline: how far the rim reaches in each of its directions, from the lens's middle outwards to the left of the
    doll; frame: its colour. The frames bend round the face a little. Returns a place on the left rim, for a cord."""
    x, z = head.eye_x, head.eye_z + .004
    depth = head.front(np.linspace(.04, x + .05, 6), z)[0][:, 1].min() - .030
    angles = np.linspace(0, 2 * np.pi, len(outline) + 1)
    outline = np.append(outline, outline[0])

    def bent(points):
        return points + np.stack([0 * points[..., 0], 1.3 * points[..., 0]**2, 0 * points[..., 0]], -1)
    for side in (1, -1) if both else (1,):
        rows = []
        for share, y in ((0, .008), (0, -.008), (.5, -.014), (1, -.008), (1, .008)):
            radius = LENS + (outline - LENS) * share
            rows.append(np.stack([side * (x + radius * np.cos(angles)), np.full(len(angles), depth + y),
                                  z + radius * np.sin(angles)], -1))
        rows = bent(np.array(rows))
        kit.rings(rows if side < 0 else rows[:, ::-1], frame)
        if both:
            start = bent(vec(side * (x + LENS + .012), depth + .004, z + .012))
            behind = head.on(side * np.array([78, 100, 125]), 6, .012)
            kit.tube([start, *behind], .011, 6, arms, FELT, smooth=3)
    if both:
        span = x - LENS - .002
        kit.tube([bent(vec(side * span, depth - .004, z + .010 + lift)) for side, lift in ((-1, 0), (0, .012), (1, 0))],
                 .011, 6, arms, FELT, smooth=3)
    return bent(vec(x + .071, depth, z - .022))


def polar(points, count, size):
    """The outline of a star or heart as distances from its middle."""
    angles = np.linspace(0, 2 * np.pi, count, endpoint=False)
    line = np.concatenate([points, points[:1]])
    result = []
    for angle in angles:
        ray, best = vec(np.cos(angle), np.sin(angle)), 0
        for a, b in zip(line, line[1:]):
            edge = b - a
            under = ray[0] * edge[1] - ray[1] * edge[0]
            if abs(under) > 1e-9:
                far = (a[0] * edge[1] - a[1] * edge[0]) / under
                along = (a[0] * ray[1] - a[1] * ray[0]) / under
                if far > 0 and -1e-6 <= along <= 1 + 1e-6:
                    best = max(best, far)
        result.append(best * size)
    return np.array(result)


@headwear
def star_glasses(head, kit):
    angles = np.arange(30) * 12
    valley = np.abs((angles - 90 + 36) % 72 - 36) / 36
    glasses(head, kit, .126 - .052 * valley**.7, GOLD, CORAL)


@headwear
def round_glasses(head, kit):
    glasses(head, kit, np.full(22, .083), "#C75B4E", "#C75B4E")


@headwear
def heart_glasses(head, kit):
    points = heart(1, 40)
    points = points - (0, .06)
    outline = np.clip(polar(points, 32, .235), LENS + .012, .116)
    glasses(head, kit, outline, "#EE6F86", SNOW)


@headwear
def sun_glasses(head, kit):
    """Each lens is a little sun."""
    glasses(head, kit, np.tile([.108, .082, .082], 10), "#FFB83D", "#FFB83D")


@headwear
def butterfly_glasses(head, kit):
    """Each lens has two wings, with a spot."""
    angles = np.radians(np.arange(32) * 11.25)
    high, low = np.cos(angles - np.radians(38)), np.cos(angles + np.radians(52))
    wings = LENS + .013 + .066 * np.clip(high, 0, 1)**5 + .046 * np.clip(low, 0, 1)**7
    glasses(head, kit, wings, "#9B78C8", "#6A4C93")
    depth = head.front(np.linspace(.04, head.eye_x + .05, 6), head.eye_z + .004)[0][:, 1].min() - .040
    for side in (1, -1):
        for turn, far, size, colour in ((38, .106, .018, GOLD), (-52, .092, .014, PINK)):
            x = head.eye_x + far * np.cos(np.radians(turn))
            z = head.eye_z + .004 + far * np.sin(np.radians(turn))
            kit.knob((side * x, depth + 1.3 * x**2, z), size, colour, 8)


@headwear
def diving_goggles(head, kit):
    """One large window, and a snorkel."""
    x, z = head.eye_x, head.eye_z + .004
    angles = np.linspace(0, 2 * np.pi, 33)
    rows = []
    for wider, lift in ((0, .002), (0, .026), (.010, .036), (.024, .030), (.028, -.004)):
        across = np.sign(np.cos(angles)) * np.abs(np.cos(angles))**.45 * (x + .058 + wider)
        up = np.sign(np.sin(angles)) * np.abs(np.sin(angles))**.55 * (.064 + wider)
        rows.append(head.front(across, z + up, lift)[0])
    kit.rings(np.array(rows)[:, ::-1], "#3FA7C4")
    strap(head, kit, x + .076, head.front(x + .076, z, .010)[0][1], z, "#2F6F93")
    pipe = head.on(72, 4, .026)
    kit.tube([pipe - (0, 0, .10), pipe, pipe + (.012, .02, .14), pipe + (.008, .03, .25)], .018, 8, "#F2703F", FELT,
             smooth=3)
    kit.knob(pipe + (.008, .03, .25), .026, SNOW, 8)


def strap(head, kit, x, y, z, colour):
    """A broad band from rim to rim, round the back of the head and over hair."""
    is_square = len(head.edges(12)) > 0                                   # it goes round the corners of such a head
    first, columns = (40, 41) if is_square else (np.degrees(np.arctan2(x, -y)) + 5, 21)
    turns = np.linspace(first, 360 - first, columns)
    # Close to the rims it is as high as they are, or else full cheeks would swallow it.
    near = 0 if is_square else np.clip(1 - (180 - first - np.abs(turns - 180)) / 40, 0, 1)
    slope = near * (np.degrees(np.arctan2(z, np.hypot(x, y))) - 3)
    profile = (-2, -.004), (-1.5, .019), (7.5, .019), (8, -.004)
    rows = np.array([head.on(turns, rise + slope, out) for rise, out in profile])
    for side, column in ((1, 0), (-1, -1)):
        rows[:, column] = (side * x, y, z)
        rows[:, column, 2] += (-.018, -.017, .017, .018)
    kit.rings(rows, colour, closed=False)


@headwear
def workshop_goggles(head, kit):
    """Two brass rims on a leather strap."""
    x, z = head.eye_x, head.eye_z + .004
    depth = head.front(np.linspace(.04, x + .05, 6), z)[0][:, 1].min()
    for side in (1, -1):
        with kit.placed(at(side * x, depth + 1.3 * x**2, z, turn_z=side * 10) @ at(turn_x=90)):
            kit.turned([(.086, -.040), (.092, .010), (.090, .040), (.080, .048), (.068, .042), (.064, .000)], 20, 0,
                       "#D9A04E", FELT)
            for turn in range(4):
                c, s = np.cos(turn * np.pi / 2 + .78), np.sin(turn * np.pi / 2 + .78)
                kit.knob((.084 * c, .084 * s, .040), .010, GOLD, 6)
    kit.tube([(side * (x - .070), depth - .016, z + .006) for side in (-1, 1)], .014, 6, "#8A5640", FELT, smooth=0)
    strap(head, kit, x + .080, depth + .050, z, "#8A5640")


@headwear
def eyeglass(head, kit):
    """For one eye only, on a cord."""
    rim = glasses(head, kit, np.full(24, .084), GOLD, GOLD, both=False)
    x, z = head.eye_x + .080, head.eye_z - .02
    cord = [rim, *(head.front(x + dx, z + dz, .014)[0] for dx, dz in ((.020, -.05), (.030, -.10)))]
    kit.tube(cord, .007, 5, "#8A5FB0", FELT, smooth=3)
    kit.knob(cord[-1], .018, BERRY, 7)


# ---- on the cheeks ----

def felt_on(head, kit, outline, x, z, colour, height=.006, turn=0, size=1.0):
    """A patch with a soft edge that lies on the face around (x, z)."""
    points = np.asarray(outline, float) * size
    if turn:
        c, s = np.cos(np.radians(turn)), np.sin(np.radians(turn))
        points = points @ np.array([[c, s], [-s, c]])
    if (points[:, 0] * np.roll(points[:, 1], -1) - np.roll(points[:, 0], -1) * points[:, 1]).sum() < 0:
        points = points[::-1]
    points = np.concatenate([points, points[:1]])
    middle = points[:-1].mean(0)
    rows = []
    for share, lift in ((1, -.003), (1, .55 * height), (.86, height), (.45, 1.15 * height), (.0001, 1.2 * height)):
        across, up = (middle + (points - middle) * share).T
        rows.append(head.front(x + across, z + up, lift)[0])
    kit.rings(np.array(rows), colour)


def cheeks(head, out=.000, up=.000):
    """Where both cheeks are, clear of eyes and mouth."""
    x, z = head.cheek
    return [(side, side * (x - .012 + out), min(z, head.eye_z - .092) + up) for side in (1, -1)]


@headwear(view=FRONT)
def heart_cheeks(head, kit):
    for side, x, z in cheeks(head):
        felt_on(head, kit, heart(.080, 28), x, z, "#E8485F", turn=side * 10)


@headwear(view=FRONT)
def star_cheeks(head, kit):
    for side, x, z in cheeks(head):
        felt_on(head, kit, star(.092, 5, .52), x, z, GOLD, turn=side * 12)


@headwear(view=FRONT)
def flower_cheek(head, kit):
    """One large flower, one small."""
    t = np.linspace(0, 2 * np.pi, 20, endpoint=False)
    petals = np.stack([np.cos(t), np.sin(t)], 1) * (.74 + .26 * np.cos(t * 5))[:, None]
    for (side, x, z), size, colour in zip(cheeks(head), (.048, .034), ("#F28CA8", "#FFFBF2")):
        felt_on(head, kit, petals, x, z, colour, size=size)
        felt_on(head, kit, petals * 0 + np.stack([np.cos(t), np.sin(t)], 1), x, z, GOLD, .013, size=size * .32)


@headwear(view=FRONT)
def rainbow_cheek(head, kit):
    """An arch on each cheek, and a cloud."""
    t = np.linspace(0, np.pi, 9)
    for side, x, z in cheeks(head, up=-.014):
        for radius, colour in ((.046, "#E8615A"), (.035, "#F9D24F"), (.024, "#5AA7D8")):
            line = [head.front(x + radius * np.cos(a), z + radius * np.sin(a), .001)[0] for a in t]
            kit.tube(line, .0068, 5, colour, FELT, smooth=0)
        for dx in (-.034, .034):
            place, outwards = head.front(x + dx, z - .002, .002)
            kit.knob(place, .015, SNOW, 7)


@headwear(view=FRONT)
def freckles(head, kit):
    t = np.linspace(0, 2 * np.pi, 8, endpoint=False)
    dot = np.stack([np.cos(t), np.sin(t)], 1)
    for side, x, z in cheeks(head):
        for dx, dz, size in ((-.026, .010, .0095), (.002, .020, .0080), (.026, .006, .0095), (-.010, -.010, .0080),
                             (.014, -.014, .0090)):
            felt_on(head, kit, dot, x + side * dx, z + dz, "#B5643C", .004, size=size)


@headwear(view=FRONT)
def moustache(head, kit):
    """Curled up at its ends."""
    z = head.mouth + .026                                        # whatever the mouth does below it
    for side in (1, -1):
        line = [head.front(side * x, z + up, .010)[0] for x, up in
                ((.012, .004), (.040, -.002), (.070, .008), (.086, .032))]
        kit.tube(line, .0125, 8, "#7A4A34", FELT, smooth=3,
                 taper=lambda t: .75 + .45 * np.sin(np.pi * min(t * 1.6, 1)) - .55 * t**2)


@headwear(view=FRONT)
def whiskers(head, kit):
    """Three on each side, in gold."""
    for side, x, z in cheeks(head, out=-.040):
        for rise in (-1, 0, 1):
            line = [head.front(side * (abs(x) + far), z + rise * (.014 + far * .28), .003)[0]
                    for far in (0, .030, .060)]
            end = line[-1] + vec(side * .055, .004, rise * .020)
            kit.tube([*line, end], .0058, 5, GOLD, FELT, smooth=2)


@headwear(view=FRONT)
def moon_cheek(head, kit):
    """A moon on one side, three stars on the other."""
    (_, x, z), (_, x2, z2) = cheeks(head)
    arc = np.linspace(-1, 1, 9)
    line = [head.front(x - .030 * np.cos(a * 1.9), z + .036 * np.sin(a * 1.9), .003)[0] for a in arc]
    kit.tube(line, .015, 7, "#F7DC7B", FELT, smooth=0, taper=lambda s: .15 + .85 * np.sin(np.pi * s))
    for dx, dz, size in ((-.018, .014, .060), (.026, .002, .044), (-.008, -.032, .038)):
        felt_on(head, kit, star(size * 1.15, 5, .52), x2 + dx, z2 + dz, "#4F86D6")


@headwear(view=FRONT)
def glitter(head, kit):
    """A trail of sequins below each eye."""
    t = np.linspace(0, 2 * np.pi, 6, endpoint=False)
    dot = np.stack([np.cos(t), np.sin(t)], 1)
    for side, x, z in cheeks(head, up=.012):
        for index in range(7):
            turn = index / 6 * 2 - 1
            felt_on(head, kit, dot, x + side * .050 * turn, z - .016 * (1 - turn**2) + .014 * (index % 2),
                    ("#F28CC0", "#8FD3E8", GOLD)[index % 3], .006, size=.0145 - .0035 * abs(turn))


@headwear(view=FRONT)
def butterfly_cheek(head, kit):
    """It has settled on one cheek."""
    _, x, z = cheeks(head)[0]
    t = np.linspace(0, 2 * np.pi, 10, endpoint=False)
    egg = np.stack([np.cos(t), np.sin(t) * .72], 1)
    for side in (1, -1):
        felt_on(head, kit, egg + (1, 0), x, z + .008, "#5AA7D8", turn=35 if side > 0 else 145, size=.023)
        felt_on(head, kit, egg + (1, 0), x, z, "#F28CC0", turn=-35 if side > 0 else 215, size=.017)
    kit.tube([head.front(x, z + dz, .007)[0] for dz in (-.022, .024)], .0065, 6, "#5B4A6E", FELT, smooth=0)
