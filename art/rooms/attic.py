"""The owl's attic: rafters, the place of a round window, a stave of ropes with notes and feathers. Her nest stands on the
left, what makes music on the right."""
import numpy as np
from studio.colours import lighter
from studio.materials import FELT, GLOW, PAPER
from studio.models import model
from studio.rooms import DEPTH, HEIGHT, SIDE, furniture, lay, rug, shell
from studio.wood import Kit, at, circle, star

BEAM, BOARD, ROPE = "#B98E78", "#D9CBE6", "#F6E6C6"
EAVES, RIDGE = 1.42, .95                    # height of the roof's foot; half the width of the flat top
FEATHERS = ("#8E7CC6", "#F3C46B", "#7FA9D6", "#E79AB0", "#F6EDDC")


@furniture
def places():
    return {"NestBed": ("nest_bed/nest_bed", -1.36, 1.55), "Piano": ("piano/piano", 1.36, 1.74)}


@model
def attic():
    lay("howlina_wallpaper", "floor_dorm")
    kit = Kit(seed=9, front_only=True)
    shell(kit, panelling="#E6DBF0", panel_height=.82, rail="#B79FD0", ceiling=BOARD)
    roof(kit)
    stave(kit, .64)
    garland(kit)
    rug(kit, 0, .74, 1.6, .82, ("#7C6DB8", "#F1E4C8", "#A79CCB", "#F3C46B"), 26)
    lantern(kit, -.86, 1.70)
    lantern(kit, .92, 1.67)
    lamps = [((-.86, DEPTH - .45, 1.68), "#FFD08A", .55, .8), ((.92, DEPTH - .45, 1.65), "#FFD08A", .55, .8),
             ((0, DEPTH - .3, 1.5), "#BFD2FF", .45, .8)]
    return [kit.build_room("Attic", lamps=lamps, sky="#E6E0F5", shade="#6A5A88")]


def roof(kit):
    """Boards from the eaves to the flat top, rafters over them."""
    run, rise = SIDE - RIDGE, HEIGHT - EAVES
    length, slope = np.hypot(run, rise), np.degrees(np.arctan2(rise, run))
    for side in (-1, 1):
        low, high = (side * SIDE, EAVES), (side * RIDGE, HEIGHT)
        boards = 6
        for i in range(boards):
            (x0, z0), (x1, z1) = ((low[0] + (high[0] - low[0]) * t,
                                   low[1] + (high[1] - low[1]) * t) for t in (i / boards, (i + 1) / boards))
            kit.box(((x0 + x1) / 2, DEPTH / 2 + .03, (z0 + z1) / 2 - .02),          # behind the first rafter's face
                    (length / boards - .006, DEPTH - .06, .03), .008,
                    BOARD if i % 2 else lighter(BOARD, .25),
                    grain="y", cut_every=.3,
                    bend=lambda p, x=(x0 + x1) / 2, z=(z0 + z1) / 2, s=side: tilted(p, x, z, s * slope))
        for y in (.06, .72, 1.36, DEPTH - .06):
            x, z = (low[0] + high[0]) / 2, (low[1] + high[1]) / 2 - .05
            kit.box((x, y, z), (length + .06, .09, .09), .02, BEAM, grain="x", cut_every=.4,
                    bend=lambda p, x=x, z=z, s=side: tilted(p, x, z, s * slope))
        kit.box((side * (SIDE - .05), DEPTH / 2, EAVES - .02), (.10, DEPTH, .10), .025, BEAM, grain="y", cut_every=.3)
        gable(kit, side)
        kit.cutout(star(.23, inner=.55), .03, .01, "#F3C46B", FELT,
                   place=at(side * (SIDE - .71), -.015, HEIGHT - .135, turn_y=side * 12))     # clear of the round button
    for y in (.06, .72, 1.36, DEPTH - .06):
        kit.box((0, y, HEIGHT - .05), (2 * RIDGE + .06, .09, .09), .02, BEAM, grain="x", cut_every=.4)


def gable(kit, side, boards=6):
    """Boards one above the other, each as long as the roof lets it."""
    outer, tall, top = side * (SIDE + .01), (HEIGHT - EAVES) / boards, HEIGHT + .03     # behind the room's own beam

    def reach(z):
        return (z - EAVES + .02) * (SIDE - RIDGE + .05) / (HEIGHT - EAVES + .03)

    kit.cutout([(outer, EAVES), (outer - side * reach(top), top), (outer, top)], 0, 0, "#8E7FB8",
               place=at(y=.03))                                                             # seen between them
    for i in range(boards):
        z = EAVES + (i + .5) * tall
        kit.box((outer - side * reach(z) / 2, .02, z), (reach(z), .05, tall), .012, "#A99AD2" if i % 2 else "#B3A5DA",
                grain="x", cut_every=.2,
                bend=lambda p, z=z: np.stack([outer + (p[:, 0] - outer) * reach(p[:, 2]) / reach(z), *p.T[1:]], 1))


def tilted(points, x, z, degrees):
    c, s = np.cos(np.radians(degrees)), np.sin(np.radians(degrees))
    moved = points.copy()
    moved[:, 0] = x + (points[:, 0] - x) * c + (points[:, 2] - z) * s
    moved[:, 2] = z - (points[:, 0] - x) * s + (points[:, 2] - z) * c
    return moved


def stave(kit, low):
    """Five ropes along the wall; notes of paper sit on them like birds."""
    def rope(x, line):
        return low + .10 * line + .05 * np.sin(x * 1.7 + .4) + .30

    for line in range(5):
        kit.tube([(x, DEPTH - .003, rope(x, line)) for x in np.linspace(-SIDE, SIDE, 17)], .0075, 5, ROPE, PAPER,
                 smooth=0,
                 caps=False)
    tune = ((-1.62, 1, 0), (-1.28, 2, 2), (-.92, 3, 3), (-.56, 2, 0), (.50, 1, 4), (.84, 3, 3), (1.20, 2, 0),
            (1.58, 3, 2))
    for x, line, colour in tune:
        note(kit, x, rope(x, line), FEATHERS[colour])


def note(kit, x, z, colour):
    y = DEPTH - .03
    kit.cutout(circle(.062, 16), .035, .012, colour, PAPER, place=at(x, y, z, turn_y=-20, scale=(1.15, 1, .82)))
    kit.box((x + .062, y, z + .13), (.018, .022, .26), .006, colour, PAPER)
    kit.cutout([(0, 0), (.09, -.07), (.10, -.13), (.06, -.10), (0, -.07)], .022, .005, colour, PAPER,
               place=at(x + .064, y, z + .26))


def feather(kit, x, y, z, size, colour, lean):
    t = np.linspace(0, 1, 9)
    wide = .17 * np.sin(np.pi * t**.8) + .02
    outline = [(w * size, -s * size) for s, w in zip(t, wide)][::-1] + [(-w * size, -s * size) for s, w in zip(t, wide)]
    with kit.placed(at(x, y, z, turn_y=lean)):
        kit.cutout(outline, .010, .003, colour, FELT)
        kit.box((0, -.008, -size * .52), (.010, .006, size * 1.1), .002, lighter(colour, .5), FELT)


def garland(kit, y=DEPTH - .05):
    """Feathers on a thread along the wall, from rafter to rafter."""
    reach = RIDGE + .22

    def thread(x):
        return HEIGHT - .36 + .10 * (x / reach)**2

    kit.tube([(x, y, thread(x)) for x in np.linspace(-reach, reach, 13)], .005, 4, ROPE, FELT, smooth=0)
    for i in range(12):                                          # none hangs before a lantern
        x = -reach * .9 + i * reach * 1.8 / 11
        feather(kit, x, y, thread(x), .20 + .03 * (i % 3), FEATHERS[i % 5], (-8, 6, -3, 9)[i % 4])


def lantern(kit, x, z):
    """Half a paper moon on a thread, flat against the wall: dolls are held before it."""
    y = DEPTH - .01
    kit.tube([(x, y - .01, HEIGHT), (x, y - .01, z + .12)], .005, 4, ROPE, smooth=0)
    turns = np.linspace(-np.pi / 2, np.pi / 2, 9)
    with kit.placed(at(x, y, z, scale=(1, .4, 1))):
        kit.turned([(.125 * np.cos(t), .125 * np.sin(t)) for t in turns], 26, 0, "#FFE8AE", GLOW)
        for side in (-1, 1):                                                   # it sleeps and smiles
            arc(kit, side * .048, -.118, .010, .020, .014)
            kit.cutout(circle(.016, 10), .004, 0, "#F7B79A", GLOW, place=at(side * .070, -.108, -.025), glued=True)
        arc(kit, 0, -.126, -.026, .020, .014)


def arc(kit, x, y, z, wide, deep):
    """A shut eye, or a smile."""
    kit.tube([(x + np.cos(t) * wide, y, z + np.sin(t) * deep) for t in np.linspace(np.pi, 2 * np.pi, 6)], .0045, 4,
             "#7A5248", GLOW, smooth=0, caps=False)
