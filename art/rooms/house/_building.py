"""Walls, posts and the three roofs."""
import numpy as np
from studio.colours import CORAL, CREAM, HONEY, MUSTARD, WALNUT, darker, lighter, rgb
from studio.materials import FELT, GLAZE, GLOW, PAPER, WOOD, define
from studio.maths import normalised, vec
from studio.paths import ROOM_PICTURES
from studio.wood import at, circle
from rooms.house._plan import GROUND, HEIGHT, ROOF, UPPER, WIDTH


def box(kit, room):
    """One room: its picture a little way behind its frame, and the rim that is seen when it comes forward."""
    side, front, deep = WIDTH / 2 - .04, -.12, .16
    for x, z, width, height in ((0, .015, 2 * side, .03), (0, HEIGHT - .015, 2 * side, .03),
                                (-side + .015, HEIGHT / 2, .03, HEIGHT), (side - .015, HEIGHT / 2, .03, HEIGHT)):
        kit.box((x, -.09, z), (width, .06, height), .012, lighter(HONEY, .25), cut_every=.7)
    into, up = (0, deep - front, 0), (0, 0, HEIGHT)
    kit.surface((-side, front, 0), (2 * side, 0, 0), into, lighter(HONEY, .1), cut_every=.4)
    kit.surface((-side, front, 0), into, up, HONEY, cut_every=.4)
    kit.surface((side, deep, 0), (0, front - deep, 0), up, HONEY, cut_every=.4)
    kit.surface((-side, deep, HEIGHT), (2 * side, 0, 0), (0, front - deep, 0), HONEY, cut_every=.4)
    picture(kit, room, side, deep)


def picture(kit, room, side, y):
    """What the game has taken of the real room."""
    name = f"{room}_picture"
    define(name, picture=ROOM_PICTURES / f"{room}.png", roughness=.9, specular=.1, is_lit=True)
    rows, columns = 9, 15
    v, u = [grid.ravel() for grid in np.meshgrid(np.linspace(0, 1, rows), np.linspace(0, 1, columns), indexing="ij")]
    k = (np.arange(rows - 1)[:, None] * columns + np.arange(columns - 1)).ravel()
    edge = np.clip(np.hypot(2 * u - 1, 1.6 * v - .8) - .45, 0, 1)[:, None]           # dusk comes in from the sides
    evening = rgb("#FFF8EC") * (1 - edge) + rgb("#B9A6DC") * edge
    points = np.stack([side * (2 * u - 1), 0 * u + y, HEIGHT * v], 1)
    kit.piece(points, np.tile((0, -1, 0), (len(u), 1)), np.stack([u, v], 1),
              np.stack([k, k + 1, k + columns + 1, k + columns], 1), evening, name)


def frame(kit):
    """Slabs and posts, and the brackets that carry the upper floor."""
    kit.box((0, .42, GROUND - .10), (6.16, 1.20, .18), .05, "#C9B7A8", GLAZE, cut_every=.4)
    for z in (UPPER - .078, ROOF - .01):                       # placed, not centred there: their tops are seen
        kit.box((0, .45, 0), (8.18, 1.16, .13), .04, HONEY, cut_every=.5, place=at(z=z))
    for z, posts in ((GROUND, (-3, -1, 1, 3)), (UPPER, (-4, -2, 0, 2, 4))):
        for x in posts:
            kit.box((x, -.02, z + HEIGHT / 2), (.10, .10, HEIGHT), .03, HONEY, cut_every=.4)
    for side in (-1, 1):
        kit.box((side * 3.02, .5, GROUND + HEIGHT / 2), (.08, 1.0, HEIGHT), .02, "#E9C9A4", cut_every=.3)
        t = np.linspace(0, 1.5, 14)
        x, z = side * (3.06 + .86 * (1 - np.cos(t))), .86 + .80 * np.sin(t)       # a slender bow up to the upper floor
        bow = np.stack([np.stack([x, 0 * t + .04, 0 * t + 1.66], 1), np.stack([x, 0 * t + .04, z], 1)])
        kit.sheet(bow, HONEY, WOOD)
        for i in range(3):                                                # steps of the hall
            if side > 0:
                kit.box((0, -.30 - i * .20, GROUND - .08 - i * .10), (1.3 + i * .16, .26, .12), .04, "#D9C7B4", GLAZE,
                        steps=1, cut_every=.4)


def shingles(kit, surface, rows, across, colours, size):
    """Tongues of felt, row over row. surface(u, v): points of the roof for u from left to right and v upwards, 0..1."""
    below = np.array([[surface(u, v) for v in np.linspace(0, 1, 6)] for u in np.linspace(0, 1, 13)])
    kit.sheet(below, darker(colours[0], .2))
    tongue = [(-.5, 1.5), (-.5, .38), (-.42, .17), (-.24, .03), (0, -.02), (.24, .03), (.42, .17), (.5, .38), (.5, 1.5)]
    for row in range(rows):
        v = row / (rows + .6)
        count = across(v)
        for i in range(count + row % 2):
            u = np.clip((i + (0 if row % 2 else .5)) / count, .002, .998)
            here = surface(u, v)
            right = normalised(surface(min(u + .01, 1), v) - surface(max(u - .01, 0), v))
            up = normalised(surface(u, min(v + .02, 1)) - surface(u, max(v - .02, 0)))
            out = normalised(np.cross(right, up))
            wide = size * 1.08
            points = [here + right * a * wide + up * b * size * .9 + out * (.050 - .034 * b) for a, b in tongue]
            middle = here + up * size * .6 + out * .034
            corners = len(points)
            faces = [(corners, k, (k + 1) % corners, (k + 1) % corners) for k in range(corners - 1)]
            normals = [normalised(out - up * .25)] * (corners + 1)
            kit.piece([*points, middle], normals, np.zeros((corners + 1, 2)), faces,
                      colours[(i * 2 + row) % len(colours)],
                      FELT)


def hat(kit, x):
    """A pointed hat on the owl's tower, with a tip that droops."""
    def surface(u, v):
        turn = np.radians(-112 + 224 * u)
        radius = 1.22 * (1 - v)**1.25 + .03
        lean = .42 * v**3
        return vec(x + np.sin(turn) * radius + lean, .46 - np.cos(turn) * radius * .66,
                   ROOF + .04 + 1.95 * v - .25 * v**4)

    shingles(kit, surface, 12, lambda v: max(5, int(19 * (1 - v)**1.1)), ("#8E7CC6", "#7C6BB6", "#9C8CD0"), .20)
    tip = surface(.5, 1)
    kit.turned([(np.cos(t) * .145, np.sin(t) * .14) for t in np.linspace(-1.3, np.pi / 2, 9)], 18, 0, "#FFD98A", GLOW,
               place=at(*tip))
    dormer(kit, x + .02, .46 - .70, ROOF + .52, .20, "#7C6BB6")


def pane(kit, x, y, z, radius, corners=24):
    """A round window with a lamp behind it: brightest in its middle."""
    for size, rim, middle in ((1, "#F5A95C", "#FFD98C"), (.62, "#FFD07C", "#FFF3C4")):
        edge = circle(radius * size, corners)
        colours = np.concatenate([np.tile(rgb(rim), (4 * corners, 1)), np.tile(rgb(middle), (2, 1))])
        kit.cutout(edge, .02, 0, colours, GLOW, place=at(x, y - .004 * (size < 1), z), glued=True)


def dormer(kit, x, y, z, radius, colour):
    """A round lit window that looks out of a roof."""
    front = y - .07 - radius * .6
    kit.tube([(x, front + .03, z), (x, y + .5, z)], radius + .05, 20, colour, FELT, smooth=0, caps=False)
    pane(kit, x, front - .005, z, radius)
    kit.ring((x, front, z), radius + .01, .035, 24, 6, CREAM)
    for a, b in ((radius, 0), (0, radius)):
        kit.tube([(x - a, y - .09 - radius * .6, z - b), (x + a, y - .09 - radius * .6, z + b)], .012, 4, CREAM,
                 smooth=0,
                 caps=False)


def long_roof(kit, left, right):
    """Over the two middle rooms: its slope looks at the viewer."""
    def surface(u, v):
        sag = .10 * np.sin(np.pi * v)
        inset = .34 * v
        return vec(left + inset + (right - left - 2 * inset) * u, -.20 + .95 * v + sag, ROOF + .05 + 1.12 * v - sag)

    shingles(kit, surface, 8, lambda v: int(21 - 3 * v), ("#D9705C", "#E58A6B", "#CF6355", "#E07D64"), .20)
    kit.tube([surface(u, 1) + vec(0, .03, .03) for u in (0, .25, .5, .75, 1)], .07, 7, "#B9574C", FELT, smooth=2)
    for x in (-.95, .95):
        dormer(kit, x, .12, ROOF + .50, .19, "#CF6355")
    kit.box((1.6, .62, ROOF + 1.32), (.26, .26, .60), .04, "#E9C9B0", GLAZE,
            steps=1)                  # a chimney in the form of a pot
    kit.box((1.6, .62, ROOF + 1.64), (.36, .34, .10), .04, "#CF8F78", GLAZE, steps=1)
    for i, (dx, dz, size) in enumerate(((.05, .16, .10), (.18, .34, .14), (.42, .54, .18))):
        place = (1.6 + dx, .62, ROOF + 1.68 + dz)
        with kit.part(f"Smoke{i + 1}", place):
            for lobe in range(5):                     # each a disc: the notches of a single outline get lost from afar
                x, z = size * .56 * np.cos(1.2566 * lobe + .3), size * .56 * np.sin(1.2566 * lobe + .3)
                kit.cutout(circle(size * .62, 16), .05, .015, "#EFE8FA", PAPER,
                           place=at(place[0] + x, place[1] + .002 * lobe, place[2] + z))


def barrel(kit, x):
    """The workshop's round tin roof with a windmill, whose sails take turns in two colours: so one sees them whirl."""
    half = np.linspace(0, np.pi, 15)
    kit.cutout([(np.cos(t) * 1.0, np.sin(t) * .72) for t in half], .10, .02, "#C3EDEA", GLAZE,
               place=at(x, .02, ROOF + .04))
    for radius, y, colour in ((1.03, -.10, "#E39A6A"), (1.03, .35, "#D98C5C")):
        kit.tube([(x + np.cos(t) * radius, y, ROOF + .04 + np.sin(t) * .75) for t in half], .07, 7, colour, GLAZE,
                 smooth=0)
    pane(kit, x, -.05, ROOF + .36, .24)
    kit.ring((x, -.06, ROOF + .36), .25, .045, 24, 6, "#E39A6A", GLAZE)
    for side in (-1, 1):
        kit.turned([(.035, 0), (.02, .02), (0, .024)], 8, 0, CREAM, GLAZE,
                   place=at(x + side * .55, -.03, ROOF + .22, turn_x=90))
    kit.tube([(x + .45, .3, ROOF + .5), (x + .45, .3, ROOF + 1.15), (x + .62, .3, ROOF + 1.24)], .085, 8, "#6DB3B6",
             GLAZE,
             smooth=0)
    kit.tube([(x - .25, .3, ROOF + .6), (x - .25, .3, ROOF + 1.2)], .025, 6, WALNUT, smooth=0)
    vane = (x - .25, .28, ROOF + 1.32)
    with kit.part("Vane", vane):
        for sail in range(6):
            colour = (CORAL, "#FFD24A")[sail % 2]
            kit.cutout(windmill_sail(.34, sail * np.pi / 3), .05, .012, colour, GLAZE, place=at(*vane))
        kit.cutout(circle(.08, 12), .08, .012, CREAM, GLAZE, place=at(*vane))


def windmill_sail(radius, turn):
    """An outline from the hub outwards, with one straight edge and a round one."""
    corners = [(.12, .2), (.97, 0), (1, .1), (.93, .4), (.74, .68), (.42, .85)]
    return [(np.cos(turn + t) * r * radius, np.sin(turn + t) * r * radius) for r, t in corners]
