"""The whole house at dusk, open to the front, with its garden: for the world map and the intro. Every room is a small
likeness of the real one, 2 m wide. `evening` is the sky behind."""
import numpy as np
from studio.colours import CORAL, CREAM, DUSTY_BLUE, HONEY, MINT, MUSTARD, WALNUT, darker, lighter, rgb
from studio.materials import FELT, GLAZE, GLOW, PAPER
from studio.maths import normalised, vec
from studio.models import model
from studio.wood import Kit, arch, at, circle, heart, star

WIDTH, HEIGHT, DEPTH = 2.0, 1.26, 1.0            # of a room
GROUND, UPPER = .34, 1.72                        # heights of the two floors
ROOF = UPPER + HEIGHT + .06
GOLD, NIGHT = "#EFBF62", "#BBB6E6"


@model
def house():
    kit = Kit(seed=21, front_only=True)
    lamps = []
    rooms = [(kitchen, -2, GROUND, "#FBEBC8"), (hall, 0, GROUND, "#D3DDAE"), (cafe, 2, GROUND, "#9A6C92"),
             (attic, -3, UPPER, "#AFA2D8"), (velvet, -1, UPPER, "#F3BEC4"), (hangout, 1, UPPER, "#F8D58E"),
             (workshop, 3, UPPER, "#A9D6D6")]
    for furnish, x, z, wall in rooms:
        with kit.placed(at(x, 0, z)):
            box(kit, wall)
            furnish(kit)
        lamps.append(((x, .30, z + HEIGHT - .22), "#FFD9A6", 2.6 if furnish is not cafe else 2.0, .80))
    frame(kit)
    hat(kit, -3)
    long_roof(kit, -2.05, 2.05)
    barrel(kit, 3)
    garden(kit)
    lamps += [((x, y, .62), "#FFC98A", .9, .5) for x, y in LANTERNS]
    return [kit.build_room("House", lamps=lamps, sky=NIGHT, front=NIGHT, shade="#5D4F80", rays=24)]


# ---- the building ----

def box(kit, wall):
    """Floor, walls and ceiling of one room."""
    side = WIDTH / 2 - .04
    kit.surface((-side, -.12, 0), (2 * side, 0, 0), (0, DEPTH + .12, 0), "#E0B07A", cut_every=.28)
    kit.surface((-side, DEPTH, 0), (2 * side, 0, 0), (0, 0, HEIGHT), wall, PAPER, cut_every=.2)
    kit.surface((-side, 0, 0), (0, DEPTH, 0), (0, 0, HEIGHT), darker(wall, .06), PAPER, cut_every=.34)
    kit.surface((side, DEPTH, 0), (0, -DEPTH, 0), (0, 0, HEIGHT), darker(wall, .06), PAPER, cut_every=.34)
    kit.surface((-side, DEPTH, HEIGHT), (2 * side, 0, 0), (0, -DEPTH - .10, 0), CREAM, PAPER, cut_every=.5)
    kit.tube([(0, .30, HEIGHT), (0, .30, HEIGHT - .12)], .008, 4, WALNUT, smooth=0, caps=False)
    kit.turned([(0, -.02), (.09, 0), (.075, .05), (.02, .09)], 10, 0, "#FFE7AE", GLOW, place=at(0, .30, HEIGHT - .20))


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
        t = np.linspace(0, np.pi / 2, 8)
        arc = [(side * (3.06 + .86 * (1 - np.cos(a))), .86 + .80 * np.sin(a)) for a in t]
        outline = arc + [(side * 3.06, 1.66)]
        kit.cutout(outline, .12, .03, HONEY, place=at(y=.10))
        for i in range(3):                                                # steps of the hall
            if side > 0:
                kit.box((0, -.30 - i * .20, GROUND - .08 - i * .10), (1.3 + i * .16, .26, .12), .04, "#D9C7B4", GLAZE,
                        steps=1, cut_every=.4)


def shingles(kit, surface, rows, across, colours, size):
    """Tongues of felt, row over row. surface(u, v): points of the roof for u from left to right and v upwards, 0..1."""
    below = np.array([[surface(u, v) for v in np.linspace(0, 1, 6)] for u in np.linspace(0, 1, 13)])
    kit.sheet(below, darker(colours[0], .2))
    tongue = [(-.5, 1.5), (-.5, .35), (-.36, .10), (0, 0), (.36, .10), (.5, .35), (.5, 1.5)]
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
            kit.piece([*points, middle], normals, np.zeros((corners + 1, 2)), faces, colours[(i * 2 + row) % len(colours)],
                      FELT)


def hat(kit, x):
    """A pointed hat on the owl's tower, with a tip that droops."""
    def surface(u, v):
        turn = np.radians(-112 + 224 * u)
        radius = 1.22 * (1 - v)**1.25 + .03
        lean = .42 * v**3
        return vec(x + np.sin(turn) * radius + lean, .46 - np.cos(turn) * radius * .66, ROOF + .04 + 1.95 * v - .25 * v**4)

    shingles(kit, surface, 12, lambda v: max(5, int(19 * (1 - v)**1.1)), ("#8E7CC6", "#7C6BB6", "#9C8CD0"), .20)
    tip = surface(.5, 1)
    kit.turned([(.06, -.13), (.13, -.05), (.14, .03), (.09, .11), (0, .14)], 10, 0, "#FFD98A", GLOW, place=at(*tip))
    dormer(kit, x + .02, .46 - .70, ROOF + .52, .20, "#7C6BB6")


def dormer(kit, x, y, z, radius, colour):
    """A round lit window that looks out of a roof."""
    kit.tube([(x, y + .02, z), (x, y + .5, z)], radius + .05, 14, colour, FELT, smooth=0)
    kit.cutout(circle(radius, 18), .02, .004, "#FFE2A0", GLOW, place=at(x, y - .075 - radius * .6, z))
    kit.ring((x, y - .07 - radius * .6, z), radius + .01, .035, 14, 5, CREAM)
    for a, b in ((radius, 0), (0, radius)):
        kit.tube([(x - a, y - .09 - radius * .6, z - b), (x + a, y - .09 - radius * .6, z + b)], .012, 4, CREAM, smooth=0,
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
    kit.box((.1, .62, ROOF + 1.32), (.26, .26, .60), .04, "#E9C9B0", GLAZE,
            steps=1)                  # a chimney in the form of a pot
    kit.box((.1, .62, ROOF + 1.64), (.36, .34, .10), .04, "#CF8F78", GLAZE, steps=1)
    for dx, dz, size in ((.05, .16, .10), (.18, .34, .14), (.08, .58, .18)):
        kit.cutout(circle(size, 20, 5, .22), .03, .01, "#DAD3EE", PAPER, place=at(.1 + dx, .62, ROOF + 1.68 + dz))


def barrel(kit, x):
    """The workshop's round tin roof with a cog that tells the wind."""
    half = np.linspace(0, np.pi, 15)
    kit.cutout([(np.cos(t) * 1.0, np.sin(t) * .72) for t in half], .10, .02, "#C3EDEA", GLAZE, place=at(x, .02, ROOF + .04))
    for radius, y, colour in ((1.03, -.10, "#E39A6A"), (1.03, .35, "#D98C5C")):
        kit.tube([(x + np.cos(t) * radius, y, ROOF + .04 + np.sin(t) * .75) for t in half], .07, 7, colour, GLAZE, smooth=0)
    kit.cutout(circle(.24, 20), .02, .004, "#FFE2A0", GLOW, place=at(x, -.05, ROOF + .36))
    kit.ring((x, -.06, ROOF + .36), .25, .045, 18, 6, "#E39A6A", GLAZE)
    for side in (-1, 1):
        kit.turned([(.035, 0), (.02, .02), (0, .024)], 8, 0, CREAM, GLAZE,
                   place=at(x + side * .55, -.03, ROOF + .22, turn_x=90))
    kit.tube([(x + .45, .3, ROOF + .5), (x + .45, .3, ROOF + 1.15), (x + .62, .3, ROOF + 1.24)], .085, 8, "#6DB3B6", GLAZE,
             smooth=0)
    kit.tube([(x - .25, .3, ROOF + .6), (x - .25, .3, ROOF + 1.2)], .025, 6, WALNUT, smooth=0)
    kit.cutout(cog(.26, 9), .05, .012, MUSTARD, GLAZE, place=at(x - .25, .28, ROOF + 1.32))
    kit.cutout(circle(.09, 12), .07, .012, CORAL, GLAZE, place=at(x - .25, .28, ROOF + 1.32))


def cog(radius, teeth):
    """The outline of a toothed wheel."""
    corners = [(2 * np.pi * (i + part) / teeth, r * radius)
               for i in range(teeth) for part, r in ((0, 1), (.3, 1), (.46, .8), (.84, .8))]
    return [(np.cos(turn) * r, np.sin(turn) * r) for turn, r in corners]


# ---- small likenesses of the rooms: x from -1 to 1, the back wall at DEPTH ----

def block(kit, x, y, z, width, depth, height, colour, material=GLAZE, radius=.025):
    """Stands on z."""
    kit.box((x, y, z + height / 2), (width, depth, height), radius, colour, material)


def disc(kit, x, z, radius, colour, material=GLOW, y=DEPTH - .03):
    kit.cutout(circle(radius, 16), .02, 0, colour, material, place=at(x, y, z))


def oval(kit, colour, inner):
    for size, tint, z in ((.46, colour, .008), (.30, inner, .014)):
        kit.cutout(circle(size, 20), .012, 0, tint, FELT, place=at(0, .36, z, turn_x=-90, scale=(1, .55, 1)))


def kitchen(kit):
    back = DEPTH - .16
    block(kit, 0, DEPTH - .01, 0, 1.9, .02, .40, MINT, FELT)
    for x in (-.72, -.34, .42):
        block(kit, x, back, 0, .36, .30, .34, DUSTY_BLUE)
    block(kit, 0, back, .34, 1.26, .33, .04, HONEY)
    block(kit, .04, back - .02, 0, .38, .32, .38, CORAL)
    block(kit, .04, back - .19, .08, .26, .02, .14, "#FFC773", GLOW, .008)
    block(kit, .78, back, 0, .34, .30, .74, "#F8E2A0")
    block(kit, .04, back, .70, .36, .26, .18, CREAM)
    block(kit, .04, back + .04, .88, .16, .16, .36, CREAM)
    block(kit, .46, DEPTH - .02, .58, .34, .03, .34, CREAM)
    block(kit, .46, DEPTH - .04, .61, .28, .02, .28, "#8FA6DA", GLOW, .005)
    block(kit, -.55, DEPTH - .06, .66, .56, .12, .03, HONEY)
    for i, colour in enumerate((CORAL, MINT, MUSTARD, DUSTY_BLUE)):
        block(kit, -.75 + i * .13, DEPTH - .07, .69, .08, .07, .11, colour)
    for i in range(9):
        kit.cutout([(-.06, 0), (0, -.12), (.06, 0)], .008, 0, (CORAL, MUSTARD, DUSTY_BLUE, MINT)[i % 4], FELT,
                   place=at(-.84 + i * .21, .04, HEIGHT - .05 - .05 * np.sin(i * np.pi / 8)))
    oval(kit, MUSTARD, CREAM)


def hall(kit):
    block(kit, 0, DEPTH - .01, 0, 1.9, .03, .58, "#A9C7A0", FELT)
    for i in range(8):
        block(kit, -.84 + i * .24, DEPTH - .03, .08, .17, .02, .42, lighter("#A9C7A0", .2), FELT, .008)
    block(kit, 0, DEPTH - .03, 0, .66, .05, 1.04, HONEY)
    block(kit, 0, DEPTH - .06, 0, .52, .03, .95, "#5F8A72")
    for i in range(7):                                                       # the birdcage
        t = np.radians(-75 + i * 25)
        x, y = np.sin(t) * .23, DEPTH - .10 - np.cos(t) * .18
        kit.tube([(x, y, .04), (x, y, .66), (x * .75, DEPTH - .10 + (y - DEPTH + .10) * .75, .80), (0, DEPTH - .10, .90)],
                 .011, 4, GOLD, GLAZE, smooth=0, caps=False)
    kit.turned([(.27, 0), (.27, .05), (0, .05)], 14, 0, CORAL, GLAZE, place=at(0, DEPTH - .14, 0, scale=(1, .8, 1)))
    kit.tube([(-.23, DEPTH - .16, .40), (0, DEPTH - .29, .40), (.23, DEPTH - .16, .40)], .012, 4, GOLD, GLAZE, smooth=3,
             caps=False)
    for i, colour in enumerate((CORAL, MUSTARD, DUSTY_BLUE)):
        block(kit, -.82 + i * .15, DEPTH - .13, 0, .145, .20, .68, colour)
    block(kit, .54, DEPTH - .14, 0, .28, .22, .66, "#E5806B")
    block(kit, .51, DEPTH - .26, .26, .16, .02, .32, "#FFE9B0", GLOW, .006)
    block(kit, .82, DEPTH - .14, .24, .24, .24, .04, HONEY)
    for side in (-1, 1):
        block(kit, .82 + side * .10, DEPTH - .14, 0, .03, .22, .24, HONEY, radius=.01)
        disc(kit, side * .44, .86, .05, "#FFE7AE", y=DEPTH - .08)
    kit.box((0, .34, .010), (1.3, .40, .02), .006, "#D9765C", FELT)


def cafe(kit):
    block(kit, -.62, DEPTH - .16, 0, .56, .30, .20, "#B5607C", FELT, .04)
    block(kit, -.62, DEPTH - .05, .14, .58, .09, .38, "#B5607C", FELT, .04)
    kit.turned([(.05, 0), (.02, .04), (.02, .20), (.17, .22), (.17, .24), (0, .24)], 14, 0, HONEY, place=at(-.60, .50))
    kit.turned([(.03, .24), (.025, .28), (0, .33)], 7, 0, "#FFD98A", GLOW, place=at(-.60, .50))
    block(kit, .10, DEPTH - .16, 0, .66, .26, .32, "#A66A4E")
    block(kit, .10, DEPTH - .17, .32, .74, .32, .04, HONEY)
    kit.cutout(arch(.64, .26, .46), .03, 0, "#5A4068",
               place=at(.10, DEPTH - .01, .60))
    for row, count in ((.62, 5), (.84, 4)):
        block(kit, .10, DEPTH - .05, row - .02, .62 - .06 * (5 - count), .08, .02, HONEY, radius=.006)
        for i in range(count):
            kit.turned([(.035, 0), (.038, .07), (.013, .11), (.013, .15), (0, .15)], 7, 0,
                       ("#7FE3D0", "#FFC36B", "#FF8FA8", "#B79BFF", "#9BE07F")[(i * 2 + count) % 5], GLOW,
                       place=at(.10 + (i - (count - 1) / 2) * .115, DEPTH - .06, row))
    for x, colour in ((-.06, "#F2708C"), (.07, "#62BFE8")):
        kit.turned([(.05, 0), (.05, .15), (0, .17)], 8, 0, colour, GLOW, place=at(x, DEPTH - .18, .36))
    block(kit, .70, DEPTH - .18, .04, .46, .28, .16, "#5B9C9E", FELT, .05)
    block(kit, .70, DEPTH - .08, .08, .46, .12, .32, "#5B9C9E", FELT, .05)
    for side in (-1, 1):
        block(kit, .70 + side * .22, DEPTH - .18, .04, .09, .29, .23, "#6FB0AE", FELT, .04)
    for i in range(8):
        kit.cutout(star(.09, inner=.55), .01, 0, "#FFD98A", GLOW,
                   place=at(-.80 + i * .23, .05, HEIGHT - .10 - .04 * (i % 2)))
    oval(kit, "#8A6AA0", GOLD)


def attic(kit):
    disc(kit, 0, .76, .25, "#4E62A6")
    disc(kit, .03, .79, .11, "#FFF0B8", y=DEPTH - .045)
    kit.ring((0, DEPTH - .04, .76), .26, .035, 16, 6, CREAM)
    for side in (-1, 1):
        corner = [(side * .97, .72), (side * .44, HEIGHT), (side * .97, HEIGHT)]
        kit.cutout(corner, .04, 0, "#8A6A86", place=at(y=.03))
        kit.tube([(side * .97, 0, .70), (side * .42, 0, HEIGHT - .01)], .04, 6, "#B98E78", smooth=0)
        kit.cutout(star(.13, inner=.55), .02, 0, GOLD, FELT, place=at(side * .83, -.005, HEIGHT - .14))
    kit.turned([(.20, 0), (.28, .05), (.28, .14), (.20, .15)], 14, 0, "#B98E68", place=at(-.60, .62, 0, scale=(1, .7, 1)))
    kit.turned([(.24, .12), (.20, .19), (0, .22)], 12, 0, "#F1E6F7", FELT, place=at(-.60, .62, 0, scale=(1, .7, 1)))
    block(kit, .60, DEPTH - .12, 0, .46, .16, .50, "#7C6DB8")
    block(kit, .60, DEPTH - .22, .22, .48, .16, .05, "#9C8FD0")
    for i, colour in enumerate(("#F08A8A", "#F5D26B", "#9FD18B", "#7FCDC4", "#84B4EA")):
        block(kit, .44 + i * .08, DEPTH - .25, .265, .07, .10, .02, colour, radius=.006)
    for x, z, colour in ((-.72, .74, "#F3C46B"), (-.44, .60, "#E79AB0"), (.44, .66, "#7FA9D6"), (.74, .80, "#F6EDDC")):
        kit.cutout(circle(.045, 10), .02, 0, colour, PAPER, place=at(x, DEPTH - .02, z))
        kit.box((x + .04, DEPTH - .02, z + .08), (.014, .016, .17), .004, colour, PAPER)
    oval(kit, "#7C6DB8", CREAM)


def velvet(kit):
    for i in range(5):
        x = -.78 + i * .39
        kit.cutout([(np.cos(t) * .20, np.sin(t) * .17) for t in np.linspace(np.pi, 2 * np.pi, 9)], .04, 0, "#D9778C", FELT,
                   place=at(x, .03, HEIGHT - .01))
    for side in (-1, 1):
        for i in range(3):
            kit.tube([(side * (.93 - i * .06), .05, HEIGHT), (side * (.95 - i * .035), .05, .50),
                      (side * (.93 - i * .06), .05,
                       .02)], .036, 6, "#C9647F" if i % 2 else "#DB8095", FELT, smooth=0, caps=False)
    block(kit, -.52, DEPTH - .09, 0, .50, .16, .46, CREAM)
    block(kit, -.52, DEPTH - .18, 0, .30, .02, .32, "#FF9E62", GLOW, .01)
    block(kit, -.52, DEPTH - .11, .46, .58, .22, .04, GOLD)
    for i, colour in enumerate(("#9BE3C8", "#C3A0FF", "#FFC873", "#FF94B4")):
        kit.turned([(.03, 0), (.038, .04), (.012, .08), (.012, .11), (0, .11)], 7, 0, colour, GLOW,
                   place=at(-.70 + i * .12, DEPTH - .12, .50))
    kit.turned([(.06, 0), (.13, .06), (.13, .14), (.10, .18), (.12, .20), (.10, .21), (0, .20)], 12, 0, "#8A4F72", GLAZE,
               place=at(-.52, .58))
    kit.turned([(.095, .215), (0, .225)], 10, 0, "#8FE8B8", GLOW, place=at(-.52, .58))
    kit.cutout(heart(.48, 18), .06, 0, "#CF6C85", FELT, place=at(.14, DEPTH - .05, .44))
    block(kit, .14, .68, .05, .40, .50, .13, CREAM, FELT, .03)
    block(kit, .14, .58, .13, .42, .34, .08, "#EE9FAC", FELT, .03)
    block(kit, .68, DEPTH - .12, .22, .42, .20, .04, CREAM)
    for side in (-1, 1):
        block(kit, .68 + side * .14, DEPTH - .12, 0, .11, .18, .22, "#EFA3AF")
    kit.cutout(heart(.34, 16), .03, 0, GOLD, GLAZE, place=at(.68, DEPTH - .06, .46))
    kit.cutout(heart(.26, 16), .03, 0, "#D5EEF3", GLOW, place=at(.68, DEPTH - .07, .465))
    oval(kit, "#C9647F", CREAM)


def hangout(kit):
    for i in range(12):
        t = np.linspace(i + .08, i + .92, 3) * np.pi / 6
        ray = [(np.cos(a) * r, np.sin(a) * r) for a, r in ((t[0], .12), (t[0], .31), (t[1], .31), (t[2], .31), (t[2], .12))]
        kit.cutout(ray, .02, 0, (CORAL, MUSTARD, "#F2A65A")[i % 3], PAPER, place=at(-.02, DEPTH - .015, .72))
    disc(kit, -.02, .72, .09, "#FFE9A8")
    block(kit, -.66, DEPTH - .03, 0, .52, .06, .96, "#DE7B4C")
    for side in (-1, 1):
        block(kit, -.66 + side * .105, DEPTH - .07, .02, .19, .03, .86, "#6FB3AC")
        block(kit, -.66 + side * .105, DEPTH - .09, .48, .12, .02, .32, "#FFE2A0", GLOW, .008)
    block(kit, .64, DEPTH - .03, 0, .58, .06, .94, "#5F9C9A")
    for i in range(6):
        kit.tube([(.44 + i * .08, DEPTH - .08, .88), (.44 + i * .08, DEPTH - .08, .03)], .042, 6,
                 CORAL if i % 2 else "#D2604A", FELT, smooth=0)
    for i in range(5):
        disc(kit, .40 + i * .12, .91, .022, "#FFF0B0", y=DEPTH - .07)
    block(kit, .64, .50, 0, .40, .60, .06, CREAM)
    for row in range(2):
        for i in range(4):
            kit.box((-.42 + i * .20, .24 + row * .17, .012), (.19, .16, .024), .006,
                    ("#FF9F8A", "#FFD36B", "#8FE0C8", "#A9B8FF")[(i + row * 2) % 4], GLOW)
    kit.turned([(0, -.10), (.07, -.07), (.10, 0), (.07, .07), (0, .10)], 10, 0, "#E9F3F8", GLOW,
               place=at(-.12, .22, HEIGHT - .36))
    for i in range(9):
        kit.turned([(0, -.05), (.022, -.03), (.01, 0)], 6, 0, (CORAL, "#FFD36B", "#8FE0C8")[i % 3], GLOW,
                   place=at(-.84 + i * .21, .05, HEIGHT - .03 - .06 * np.sin(i * np.pi / 8)))


def workshop(kit):
    block(kit, 0, DEPTH - .01, 0, 1.9, .02, .34, "#7FBFC4", FELT)
    for x, z, size, colour in ((-.74, .94, .17, MUSTARD), (-.48, .84, .11, "#E39A6A")):
        kit.cutout(cog(size, 9), .04, 0, colour, GLAZE, place=at(x, DEPTH - .03, z))
        disc(kit, x, z, size * .4, CREAM, GLAZE, y=DEPTH - .055)
    kit.cutout(arch(.42, .46, .66), .08, 0, "#6DB3B6", GLAZE,
               place=at(-.60, DEPTH - .08, .02))
    kit.cutout(arch(.32, .42, .59), .04, 0, CREAM, FELT,
               place=at(-.60, DEPTH - .13, .04))
    disc(kit, -.60, .74, .04, "#8FE8B8", y=DEPTH - .10)
    disc(kit, -.06, .80, .12, "#8FA6DA")
    kit.ring((-.06, DEPTH - .04, .80), .13, .025, 14, 6, "#E39A6A", GLAZE)
    block(kit, .50, DEPTH - .02, .56, .66, .03, .36, HONEY)
    block(kit, .50, DEPTH - .035, .59, .58, .02, .30, "#F6E3BC", PAPER, .004)
    for i, tall in enumerate((.20, .16, .22, .14)):
        block(kit, .30 + i * .135, DEPTH - .05, .64, .035, .01, tall, "#D98C5C", PAPER, .004)
    block(kit, .50, DEPTH - .17, .26, .62, .26, .05, HONEY)
    for side in (-1, 1):
        block(kit, .50 + side * .26, DEPTH - .17, 0, .05, .20, .26, "#E39A6A")
    block(kit, .64, DEPTH - .17, .12, .24, .20, .13, CORAL)
    kit.tube([(-.95, DEPTH - .06, 1.14), (.86, DEPTH - .06, 1.14), (.90, DEPTH - .06, 1.10), (.90, DEPTH - .06, 0)], .03, 6,
             "#E39A6A", GLAZE, smooth=0)
    oval(kit, "#E39A6A", CREAM)


# ---- the garden ----

LANTERNS = ((-3.75, -.75), (3.75, -.85), (-1.75, -2.35), (1.75, -2.35))
GRASS = "#8FBF7F"


def level(x, y):
    """The height of the lawn."""
    x, y = np.asarray(x, float), np.asarray(y, float)
    far = np.clip((np.hypot(x / 6.4, (y + .6) / 3.4) - .78) / .3, 0, 1)
    return .035 * np.sin(x * 1.3 + .5) * np.sin(y * 1.7) - .55 * far**2


def garden(kit):
    lawn(kit)
    for i in range(8):                                                         # stepping stones
        y = -1.15 - i * .33
        x = .30 * np.sin(i * .8)
        kit.turned([(.20 - .01 * (i % 3), 0), (.17, .05), (0, .055)], 9, 0, ("#D9CCC0", "#CFC0B8", "#E3D6C8")[i % 3], GLAZE,
                   place=at(x, y, level(x, y), scale=(1.25, .72, 1)))
    tree(kit, -5.15, .45, 1.0, ("#6FA56F", "#7FB37A", "#639A6C"))
    tree(kit, 5.2, .45, .92, ("#C98BA8", "#D79BB2", "#BC7D9E"))
    swing(kit, -4.80, .30)
    for x, y, size in ((-2.75, -.42, .30), (-2.25, -.40, .24), (-1.55, -.38, .27), (1.45, -.38, .25), (2.05, -.42, .30),
                       (2.75, -.40, .24)):
        bush(kit, x, y, size)
    for x, y in LANTERNS:
        lantern(kit, x, y)
    for side in (-1, 1):
        fence(kit, side)
    pond(kit, 3.2, -1.75)
    patch(kit, -3.0, -1.75)
    for x, y, size in ((-4.5, -1.1, .17), (-4.25, -1.3, .11), (4.6, -.75, .15), (2.2, -2.45, .12), (-2.1, -2.2, .13)):
        mushroom(kit, x, y, size)


def lawn(kit):
    x, y = np.meshgrid(np.linspace(-6.4, 6.4, 36), np.linspace(-4.0, 2.2, 19), indexing="ij")
    inside = np.hypot(x / 6.6, (y + .6) / 3.5)
    squeeze = np.where(inside > 1, 1 / np.maximum(inside, 1), 1)
    x, y = x * squeeze, (y + .6) * squeeze - .6
    tint = (.5 + .5 * np.sin(x * 2.1 + 1.3 * np.sin(y * 1.9))) * .12
    kit.sheet(np.stack([x, y, level(x, y)], -1), rgb(GRASS) * (1 - tint.reshape(-1, 1)))
    t = np.linspace(0, 2 * np.pi, 49)                                           # the edge of the turf
    ring = np.concatenate([np.stack([np.cos(t) * 6.6 * r, np.sin(t) * 3.5 * r - .6,
                                     level(np.cos(t) * 6.6, np.sin(t) * 3.5 - .6) - d], 1)
                           for r, d in ((1, 0), (.985, .20), (.95, .42))])
    k = np.concatenate([np.arange(48), np.arange(48) + 49])
    kit.piece(ring, np.tile(np.stack([np.cos(t), np.sin(t), 0 * t], 1), (3, 1)), ring[:, [0, 2]],
              np.stack([k + 49, k + 50, k + 1, k], 1), "#A77B5E", FELT)


def ball(kit, x, y, z, size, colour, squash=.9, sides=11, rows=5):
    profile = [(np.cos(t) * size, np.sin(t) * size * squash) for t in np.linspace(-1.15, 1.2, rows)]
    kit.turned([*profile, (0, size * squash)], sides, 0, colour, FELT, place=at(x, y, z))


def tree(kit, x, y, size, colours):
    foot = level(x, y) - .05
    kit.tube([(x - .05, y, foot), (x + .03, y, foot + .7 * size), (x - .02, y, foot + 1.5 * size)], .14 * size, 8,
             "#9A6F58", smooth=3, taper=lambda t: 1.35 - .6 * t)
    for dx, dy, dz, r, colour in ((0, 0, 2.15, .72, 0), (-.52, -.10, 1.72, .52, 1), (.50, -.06, 1.78, .54, 2),
                                  (.05, -.35, 1.62, .46, 1)):
        ball(kit, x + dx * size, y + dy * size, foot + dz * size, r * size, colours[colour], sides=18, rows=7)
    for i, (dx, dz) in enumerate(((-.4, 1.9), (.1, 2.3), (.45, 1.95), (-.05, 1.75),
                                  (.3, 2.55))):                # fruit that shines
        kit.turned([(0, -.07), (.06, -.03), (.05, .04), (0, .06)], 6, 0, "#FFD98A" if i % 2 else "#FFB08A", GLOW,
                   place=at(x + dx * size, y - .84 * size, foot + dz * size))


def swing(kit, x, y):
    top = level(x, y) + 1.45
    for side in (-1, 1):
        kit.tube([(x + side * .17, y - .25, top), (x + side * .17, y - .25, .42)], .012, 4, CREAM, FELT, smooth=0,
                 caps=False)
    kit.box((x, y - .25, .40), (.44, .20, .045), .015, CORAL)


def bush(kit, x, y, size):
    z = level(x, y)
    for dx, r, colour in ((-.7, .75, "#6C9F74"), (.7, .72, "#78AC7C"), (0, 1, "#82B684")):
        ball(kit, x + dx * size, y - .1 * r, z + size * .45 * r, size * r, colour, .8, 9)
    for i, (dx, dz) in enumerate(((-.75, .62), (-.2, .95), (.3, .55), (.8, .70))):
        kit.cutout(circle(.050, 20, 5, .5), .02, 0, ("#F3A0B0", "#FFE0A0", "#FFF3E6")[i % 3], PAPER,
                   place=at(x + dx * size, y - size * .93, z + dz * size))


def lantern(kit, x, y):
    z = level(x, y)
    kit.tube([(x, y, z), (x, y, z + .52)], .030, 6, WALNUT, smooth=0)
    kit.turned([(0, .50), (.07, .51), (.10, .60), (.08, .72), (0, .73)], 10, 0, "#FFE3A0", GLOW, place=at(x, y, z))
    kit.turned([(.12, .71), (.05, .80), (0, .84)], 10, 0, CORAL, GLAZE, place=at(x, y, z))


def fence(kit, side):
    for i in range(11):
        t = np.radians(24 + i * 5.5)
        x, y = side * np.sin(t) * 5.9, -.6 - np.cos(t) * 2.95
        z = level(x, y)
        kit.box((x, y, z + .19), (.11, .04, .42), .018, CREAM)
    rail = [(side * np.sin(t) * 5.9, -.58 - np.cos(t) * 2.95,
             float(level(side * np.sin(t) * 5.9,
                         -.6 - np.cos(t) * 2.95)) + .22) for t in np.radians(np.linspace(22, 81, 10))]
    kit.tube(rail, .022, 5, CREAM, smooth=0)


def pond(kit, x, y):
    z = level(x, y)
    place = dict(turn_x=-90, scale=(1.3, .62, 1))
    kit.cutout(circle(.62, 24), .03, 0, "#D9CCC0", GLAZE, place=at(x, y, z + .030, **place))
    kit.cutout(circle(.53, 24), .03, 0, "#8FC0E8", GLOW, place=at(x, y, z + .040, **place))
    kit.cutout(circle(.10, 12), .03, 0, "#FFF2C4", GLOW,
               place=at(x - .22, y - .04, z + .043, **place))          # the moon in it
    for dx, dy in ((.28, .08), (.42, -.10)):
        kit.turned([(.11, 0), (0, .02)], 9, 0, "#6FA56F", FELT, place=at(x + dx, y + dy, z + .058))
    kit.turned([(0, 0), (.05, .02), (.035, .07), (0, .05)], 7, 0, "#F3A0B0", FELT, place=at(x + .28, y + .08, z + .07))


def patch(kit, x, y):
    """Carrots and pumpkins."""
    z = level(x, y)
    kit.box((x, y, z + .03), (1.25, .62, .10), .04, "#8A6250", FELT, steps=1)
    for i in range(4):
        px = x - .45 + i * .19
        kit.turned([(0, .0), (.045, .03), (.05, .07), (0, .10)], 7, 0, "#F0915A", FELT, place=at(px, y - .12, z + .06))
        for lean in (-20, 20):
            kit.cutout([(-.018, 0), (.018, 0), (0, .16)], .01, 0, "#7FB37A", FELT,
                       place=at(px, y - .12, z + .14, turn_y=lean))
    for px, py, size in ((x + .38, y + .05, .17), (x + .12, y + .14, .12)):
        for turn in (-1, 0, 1):
            ball(kit, px + turn * size * .5, py - (turn == 0) * size * .25, z + .08 + size * .7, size * .72,
                 "#F2A55C" if turn else "#F6B56C", 1)
        kit.tube([(px, py, z + .08 + size * 1.3), (px + .03, py, z + .16 + size * 1.4)], .022, 5, "#6C9F74", FELT, smooth=0)


def mushroom(kit, x, y, size):
    z = level(x, y)
    kit.turned([(.35 * size, 0), (.28 * size, size)], 7, 0, CREAM, FELT, place=at(x, y, z))
    kit.turned([(size * .9, size * .8), (size * .95, size * 1.0), (size * .6, size * 1.45), (0, size * 1.62)], 11, 0,
               "#FF9E94", GLOW, place=at(x, y, z))


# ---- the sky ----

@model
def evening():
    """Cut paper, 3 m behind the house: dusk, hills, the moon, stars and two bats."""
    kit = Kit(seed=4, front_only=True)
    y = 4.0
    bands = ("#4C4F8E", "#5E5A9E", "#7A69AC", "#9A7AB4", "#BC8DB4", "#DCA3AE", "#F0BCA6")
    for i, colour in enumerate(bands):
        x = np.linspace(13, -13, 19)
        crest = [(a, 8.6 - i * 1.25 + .22 * np.sin(a * .55 + i * 1.7)) for a in x]
        top = [(-13, -3), (13, -3)] + (crest if i else [(13, 12), (-13, 12)])
        kit.cutout(top, .01, 0, colour, GLOW, place=at(y=y - i * .02))
    hills = (("#8C7DB4", 1.3, .5, .6, .3), ("#6E74A0", .65, .4, 2.4, .5), ("#5C7F88", .1, .3, 4.2, .7))
    for colour, height, wave, phase, near in hills:
        x = np.linspace(13, -13, 33)
        kit.cutout([(-13, -3), (13, -3)] + [(a, height + wave * np.sin(a * .6 + phase) + .1 * np.sin(a * 2.3)) for a in x],
                   .01, 0, colour, GLOW, place=at(y=y - near))
    moon = at(5.2, y - .25, 5.75)
    kit.cutout(circle(.95, 32), .01, 0, "#8078B4", GLOW, place=moon)
    kit.cutout(circle(.72, 32), .01, 0, "#FFF0C0", GLOW, place=at(5.2, y - .27, 5.75))
    for dx, dz, tall in ((-.20, .08, .10), (.20, .08, .10)):                       # it sleeps and smiles
        arc = [(5.2 + dx + np.cos(t) * .10, y - .30, 5.75 + dz + np.sin(t) * .05) for t in np.linspace(np.pi, 2 * np.pi, 7)]
        kit.tube(arc, .016, 4, "#C99A6E", GLOW, smooth=0)
    kit.tube([(5.2 + np.cos(t) * .17, y - .30, 5.63 + np.sin(t) * .12) for t in np.linspace(np.pi * 1.1, np.pi * 1.9, 7)],
             .018, 4, "#C99A6E", GLOW, smooth=0)
    for dx in (-.40, .40):
        kit.cutout(circle(.08, 12), .004, 0, "#F9CDA4", GLOW, place=at(5.2 + dx, y - .285, 5.63))
    random = np.random.default_rng(12)
    for i in range(34):
        x, z = -9.5 + 19 * ((i * .618) % 1), 4.9 + 3.8 * random.random()
        if abs(x - 5.2) > 1.3 or abs(z - 5.75) > 1.2:
            kit.cutout(star(.10 + .14 * random.random(), inner=.45), .004, 0, "#FFF3CF", GLOW,
                       place=at(x, y - .22, z, turn_y=random.random() * 60))
    wing = [(0, -.06), (0, .05), (.07, .10), (.20, .17), (.36, .17), (.52, .08), (.56, -.04), (.47, -.01), (.40, -.08),
            (.31, -.03), (.23, -.11), (.14, -.05), (.07, -.12)]
    for x, z, size, turn in ((-5.6, 5.6, 1, 10), (-4.5, 6.4, .7, -12), (1.2, 6.3, .6, 8)):
        with kit.placed(at(x, y - .6, z, turn_y=turn, scale=size)):
            bat(kit, wing)
    return [kit.build_room("Evening", rays=1)]


def bat(kit, wing):
    """Of paper, with round eyes: it is somebody's friend."""
    fur = "#45437F"
    for side in (-1, 1):
        kit.cutout([(side * (x + .04), z) for x, z in wing], .01, 0, fur, GLOW)
        kit.cutout([(side * .02, .08), (side * .11, .08), (side * .085, .20)], .01, 0, fur, GLOW, place=at(y=-.005))
        kit.cutout(circle(.024, 10), .004, 0, "#FFF3CF", GLOW, place=at(side * .04, -.03, .05))
    kit.cutout([(x, z * 1.15) for x, z in circle(.115, 16)], .01, 0, fur, GLOW, place=at(y=-.015))
