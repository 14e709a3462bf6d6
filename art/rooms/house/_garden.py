"""The garden round the house."""
import numpy as np
from studio.colours import CORAL, CREAM, WALNUT, rgb
from studio.materials import FELT, GLAZE, GLOW
from studio.wood import at, circle
from rooms.house._felt import LEAVES, ball, flower, stitches

LANTERNS = ((-3.75, -.75, .52), (3.75, -.85, .52), (-1.75, -2.35, .30), (1.75, -2.35, .30))    # low before the rooms
GRASS = "#8FBF7F"
HILL = 3.9                                       # half as wide as what runs down to the viewer, in front of the round lawn
NEAR = -9.4                                      # no screen is so upright that it shows the hill's end


def level(x, y):
    """The height of the lawn."""
    x, y = np.asarray(x, float), np.asarray(y, float)
    far = np.clip((np.hypot(x / 6.4, (y + .6) / 3.4) - .78) / .3, 0, 1)
    on_hill = np.clip((5.2 - np.abs(x)) / 1.6, 0, 1) * (y < -.6)
    down = .15 * np.logaddexp(0, (-3.5 - y) * 3) / 3
    return .035 * np.sin(x * 1.3 + .5) * np.sin(y * 1.7) - .55 * far**2 * (1 - on_hill) - down * on_hill


def garden(kit):
    lawn(kit)
    for i in range(24):                                                        # stepping stones
        y = -1.15 - i * .33
        x = .30 * np.sin(i * .8)
        kit.turned([(.20 - .01 * (i % 3), 0), (.17, .05), (0, .055)], 9, 0, ("#D9CCC0", "#CFC0B8", "#E3D6C8")[i % 3],
                   GLAZE,
                   place=at(x, y, level(x, y), scale=(1.25, .72, 1)))
    tree(kit, -5.15, .45, 1.0, ("#6FA56F", "#7FB37A", "#639A6C"), "#EE6F63")
    tree(kit, 5.2, .45, .92, ("#C98BA8", "#D79BB2", "#BC7D9E"), "#FFCB6E")
    swing(kit, -4.80, .30)
    for x, y, size in ((-2.75, -.42, .30), (-2.25, -.40, .24), (-1.55, -.38, .27), (1.45, -.38, .25), (2.05, -.42, .30),
                       (2.75, -.40, .24)):
        bush(kit, x, y, size)
    for x, y, tall in LANTERNS:
        lantern(kit, x, y, tall)
    for side in (-1, 1):
        fence(kit, side)
    pond(kit, 3.2, -1.75)
    patch(kit, -3.0, -1.75)
    for x, y, size in ((-4.5, -1.1, .17), (-4.25, -1.3, .11), (4.6, -.75, .15), (2.2, -2.45, .12), (-2.1, -2.2, .13),
                       (1.35, -4.3, .13), (1.6, -4.5, .09), (-1.5, -5.5, .12)):
        mushroom(kit, x, y, size)


def bent(x, y):
    """Where a seam that begins at x runs."""
    return x + .30 * np.sin(y * 1.2 + x)


def lawn(kit):
    """Five patches of felt, sewn together from the house to the fence, and on down the hill."""
    seams = (-6.6, -3.5, -1.3, 1.3, 3.5, 6.6)

    def ground(across, y):
        round_one = 6.6 * np.sqrt(np.clip(1 - ((y + .6) / 3.5)**2, 0, 1))
        reach = np.where(y < -.6, np.maximum(round_one, HILL), round_one)
        x = np.clip(across, -reach, reach)
        return np.stack([x, y, level(x, y)], -1)

    for left, right, colour in zip(seams, seams[1:], (GRASS, "#A3CF8C", "#86B87A", "#9CC985", "#86BB80")):
        rows = np.concatenate([np.linspace(NEAR, -4.5, 10), np.linspace(-4.1, 2.2, 19)])
        part, y = np.meshgrid(np.linspace(0, 1, 10), rows, indexing="ij")
        kit.sheet(ground(bent(left, y) * (1 - part) + bent(right, y) * part, y), colour, LEAVES)
    for x in seams[1:-1]:
        y = np.linspace(NEAR, .2, 100)
        stitches(kit, ground(bent(x, y), y) + (0, 0, .012), (0, 0, 1), .13, .10, .016)
    t = np.linspace(0, 2 * np.pi, 49)                                           # the edge of the turf, beside the hill
    ring = np.concatenate([np.stack([np.cos(t) * 6.6 * r, np.sin(t) * 3.5 * r - .6,
                                     level(np.cos(t) * 6.6, np.sin(t) * 3.5 - .6) - d], 1)
                           for r, d in ((1, 0), (.985, .20), (.95, .42))])
    k = np.flatnonzero((np.abs(ring[:48, 0]) > HILL) | (ring[:48, 1] > -.6))
    k = np.concatenate([k, k + 49])
    kit.piece(ring, np.tile(np.stack([np.cos(t), np.sin(t), 0 * t], 1), (3, 1)), ring[:, [0, 2]],
              np.stack([k + 49, k + 50, k + 1, k], 1), "#A77B5E", FELT)


def tree(kit, x, y, size, colours, fruit):
    foot = level(x, y) - .05
    kit.tube([(x - .05, y, foot), (x + .03, y, foot + .7 * size), (x - .02, y, foot + 1.5 * size)], .14 * size, 8,
             "#9A6F58", smooth=3, taper=lambda t: 1.35 - .6 * t)
    for dx, dy, dz, r, colour in ((0, 0, 2.15, .72, 0), (-.52, -.10, 1.72, .52, 1), (.50, -.06, 1.78, .54, 2),
                                  (.05, -.35, 1.62, .46, 1)):
        ball(kit, x + dx * size, y + dy * size, foot + dz * size, r * size, colours[colour], sides=18, rows=7,
             seam=True)
    for i, (dx, dz) in enumerate(((-.46, 1.82), (.12, 2.28), (.52, 1.92), (.0, 1.66), (-.22, 2.56))):
        apple(kit, x + dx * size, y - .86 * size, foot + dz * size, fruit, (-9, 6, 14, -4, 8)[i])


def apple(kit, x, y, z, colour, lean, size=.085):
    """Cut from felt, and sewn onto the leaves."""
    t = np.linspace(0, 2 * np.pi, 17)[:-1]
    dent = .30 * np.exp(-(np.minimum(t, 2 * np.pi - t) / .42)**2)
    with kit.placed(at(x, y, z, turn_y=lean)):
        kit.cutout([(np.sin(a) * size, (np.cos(a) * .92 - d) * size) for a, d in zip(t, dent)], .01, 0, colour, GLOW,
                   glued=True)
        kit.cutout([(0, .05), (.035, .055), (.075, .10), (.035, .10)], .01, 0, "#8FCB86", GLOW, place=at(y=-.004),
                   glued=True)
        kit.cutout(circle(.016, 8), .01, 0, "#FFF3DC", GLOW, place=at(-.036, -.004, .024, scale=(.8, 1, 1.3)),
                   glued=True)


def swing(kit, x, y):
    top = level(x, y) + 1.45
    with kit.part("Swing", (x, y - .25, top)):
        for side in (-1, 1):
            kit.tube([(x + side * .17, y - .25, top), (x + side * .17, y - .25, .42)], .012, 4, CREAM, FELT, smooth=0,
                     caps=False)
        kit.box((x, y - .25, .40), (.44, .20, .045), .015, CORAL)


def bush(kit, x, y, size):
    z = level(x, y)
    for dx, r, colour in ((-.7, .75, "#6C9F74"), (.7, .72, "#78AC7C"), (0, 1, "#82B684")):
        ball(kit, x + dx * size, y - .1 * r, z + size * .45 * r, size * r, colour, .8, 9, seam=r == 1)
    for i, (dx, dz) in enumerate(((-.75, .62), (-.2, .95), (.3, .55), (.8, .70))):
        flower(kit, x + dx * size, y - size * 1.02, z + dz * size, i)


def lantern(kit, x, y, tall):
    """A ball of paper on a post, with a hat."""
    z = level(x, y)
    kit.tube([(x, y, z), (x, y, z + tall)], .030, 6, WALNUT, smooth=0)
    ball_of_paper = [(.11 * np.cos(t), .10 * np.sin(t)) for t in np.linspace(-np.pi / 2, 1.2, 8)]
    kit.turned(ball_of_paper, 14, 0, "#FFE3A0", GLOW, place=at(x, y, z + tall + .08))
    kit.turned([(.12, 0), (.05, .08), (0, .11)], 12, 0, CORAL, GLAZE, place=at(x, y, z + tall + .155))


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
    water = np.concatenate([np.tile(rgb("#6F7FC8"), (4 * 32, 1)), np.tile(rgb("#A9B4EE"), (2, 1))])       # of the evening sky
    kit.cutout(circle(.53, 32), .03, 0, water, GLOW, place=at(x, y, z + .040, **place))
    for dx, colour, up in ((0, "#FFF2C4", .043), (.07, "#99A6E4", .046)):                 # the moon in it
        kit.cutout(circle(.13, 14), .03, 0, colour, GLOW, place=at(x - .22 + dx, y - .04, z + up, **place), glued=True)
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
        kit.tube([(px, py, z + .08 + size * 1.3), (px + .03, py, z + .16 + size * 1.4)], .022, 5, "#6C9F74", FELT,
                 smooth=0)


def mushroom(kit, x, y, size):
    z = level(x, y)
    kit.turned([(.35 * size, 0), (.28 * size, size)], 7, 0, CREAM, FELT, place=at(x, y, z))
    kit.turned([(size * .9, size * .8), (size * .95, size * 1.0), (size * .6, size * 1.45), (0, size * 1.62)], 14, 0,
               "#F27F74", GLOW, place=at(x, y, z))
    for dx, dz, dot in ((-.45, 1.08, .15), (.05, 1.28, .18), (.52, 1.04, .13)):
        kit.cutout(circle(dot * size, 8), .004, 0, "#FFF3DC", GLOW,
                   place=at(x + dx * size, y - size * .97, z + dz * size), glued=True)
