"""What rooms share: the wooden box that is open to the front, and its usual fittings.

A room's origin is the middle of its floor's front edge. Rooms stand side by side every 4 m: each brings half of
the wall between two. Floors follow each other every 2.6 m."""
import numpy as np
from .colours import CREAM, HONEY, MUSTARD, WALNUT, rgb
from .materials import FELT, GLAZE, GLOW, WOOD
from .sweep import vertex_normals
from .wood import at, circle

WIDTH, HEIGHT, DEPTH = 4.0, 2.4, 2.0
SIDE = WIDTH / 2 - 0.05                 # x of the inner faces of the side walls


def shell(kit, frame=HONEY, wall="wall", floor="floor", windows=(), panelling=None, panel_height=0.74, rail=CREAM):
    """Floor, three walls and the plywood box around them. wall and floor are materials of the room (see
    materials.define) that the child can repaint. windows: (x, z, width, height) of holes in the back wall.
    panelling: colour of the boards below the wallpaper."""
    bottom = panel_height if panelling else 0
    kit.surface((-SIDE, -0.05, 0), (2 * SIDE, 0, 0), (0, DEPTH + 0.05, 0), material=floor)
    holes = [(SIDE + x - w / 2, z - h / 2 - bottom, SIDE + x + w / 2, z + h / 2 - bottom) for x, z, w, h in windows]
    kit.surface((-SIDE, DEPTH, bottom), (2 * SIDE, 0, 0), (0, 0, HEIGHT - bottom), material=wall, holes=holes)
    kit.surface((-SIDE, 0, bottom), (0, DEPTH, 0), (0, 0, HEIGHT - bottom), material=wall, cut_every=0.2)
    kit.surface((SIDE, DEPTH, bottom), (0, -DEPTH, 0), (0, 0, HEIGHT - bottom), material=wall, cut_every=0.2)
    kit.surface((-SIDE, DEPTH, HEIGHT), (2 * SIDE, 0, 0), (0, -DEPTH, 0), material=WOOD, colour=CREAM, cut_every=0.3)

    ends = "-x +x"
    kit.box((0, -0.03, -0.05), (WIDTH, 0.07, 0.10), 0.025, frame, steps=2, cut_every=0.3, skip=ends)
    kit.box((0, -0.03, HEIGHT + 0.05), (WIDTH, 0.07, 0.10), 0.025, frame, steps=2, cut_every=0.3, skip=ends)
    for side in (-1, 1):
        kit.box((side * (SIDE + 0.025), -0.03, HEIGHT / 2), (0.05, 0.07, HEIGHT), 0.02, frame, cut_every=0.3)
    if panelling:
        _panelling(kit, panelling, panel_height, rail)


def _panelling(kit, colour, height, rail):
    boards = 20
    width = 2 * SIDE / boards
    for i in range(boards):
        kit.box((-SIDE + (i + 0.5) * width, DEPTH - 0.006, height / 2), (width - 0.004, 0.022, height), 0.008, colour,
                grain="z", cut_every=0.37, skip="-z +z")
    for side in (-1, 1):
        outer = "+x" if side > 0 else "-x"
        for i in range(10):
            kit.box((side * (SIDE - 0.006), (i + 0.5) * DEPTH / 10, height / 2), (0.022, DEPTH / 10 - 0.004, height),
                    0.008, colour, grain="z", cut_every=0.37, skip="-z +z " + outer)
        for z, thickness, tall in ((height + 0.015, 0.04, 0.045), (0.05, 0.035, 0.10)):
            kit.box((side * (SIDE - thickness / 2 + 0.006), DEPTH / 2, z), (thickness, DEPTH, tall), 0.012, rail,
                    grain="y", cut_every=0.3, skip=outer)
    for z, thickness, tall in ((height + 0.015, 0.04, 0.045), (0.05, 0.035, 0.10)):
        kit.box((0, DEPTH - thickness / 2 + 0.006, z), (2 * SIDE, thickness, tall), 0.012, rail, grain="x", cut_every=0.25)


def window(kit, x, z, width, height, frame=CREAM, sill=HONEY, sky="#BFE3EE", hills=("#B5D9A0", "#8CC084"),
           sun="#FFE08A"):
    """Frame, sill and a view of cut paper. The hole is made by shell(windows=...)."""
    y = DEPTH
    kit.box((x, y + 0.10, z), (width + 0.1, 0.01, height + 0.1), 0.002, sky, GLOW)
    for colour, level, wave, turns, phase, depth in ((hills[0], -.02, .05, 7, .4, .085), (hills[1], -.14, .04, 9, 2, .070)):
        crest = [(x + s, z + level * height / .62 + wave * np.sin(s * turns + phase))
                 for s in np.linspace(width / 2 + .05, -width / 2 - .05, 14)]
        kit.cutout([(x - width / 2 - .05, z - height / 2 - .05), (x + width / 2 + .05, z - height / 2 - .05)] + crest,
                   0.008, 0.002, colour, GLOW, place=at(y=y + depth))
    kit.cutout(circle(0.07, 20), 0.006, 0.002, sun, GLOW, place=at(x + width / 4, y + 0.088, z + height / 4))
    for side in (-1, 1):
        kit.box((x + side * (width / 2 + .02), y - .01, z), (.065, .10, height + .10), .016, frame, steps=2, grain="z")
        kit.box((x, y - .01, z + side * (height / 2 + .02)), (width + .10, .10, .065), .016, frame, steps=2, grain="x")
    kit.box((x, y + .01, z), (.03, .04, height), .008, frame)
    kit.box((x, y + .01, z), (width, .04, .03), .008, frame)
    kit.box((x, y - .06, z - height / 2 - .045), (width + .22, .17, .04), .014, sill, steps=2, grain="x")


def curtains(kit, x, z, width, length, colour, stripe, rod=WALNUT, tie=MUSTARD):
    """Striped curtains tied to the sides; z is the height of the rod."""
    y = DEPTH - 0.085
    kit.tube([(x - width / 2 - .05, y, z), (x + width / 2 + .05, y, z)], 0.013, 8, rod, smooth=0)
    pleats, rows = 22, 8
    for side in (-1, 1):
        kit.turned([(0, -.022), (.020, -.012), (.022, .006), (0, .022)], 10, .004, tie, steps=1,
                   place=at(x + side * (width / 2 + .06), y, z))
        u, v = np.meshgrid(np.linspace(0, 1, pleats + 1), np.linspace(0, 1, rows))
        gathered = 1 - 0.80 * np.sin(np.minimum(v / .62, 1) * np.pi / 2)**2
        reach = 0.10 + 0.30 * gathered + 0.13 * np.maximum(0, v - .62)
        loose = 1 - 0.4 * np.exp(-((v - .62) / .1)**2)
        points = np.stack([x + side * (width / 2 + .025 - u * reach * width / .9),
                           y - .01 - .018 * np.sin(u * 9 * np.pi) * loose, z - v * length], -1).reshape(-1, 3)
        k = (np.arange(rows - 1)[:, None] * (pleats + 1) + np.arange(pleats)).ravel()
        faces = np.stack([k, k + 1, k + pleats + 2, k + pleats + 1], 1)
        normals = vertex_normals(points, faces)
        if normals[:, 1].mean() > 0:
            faces, normals = faces[:, ::-1], -normals
        stripes = (np.floor(u.ravel() * pleats) % 2)[:, None]
        kit.piece(points, normals, np.stack([u.ravel() * .62, v.ravel() * length], 1), faces,
                  stripes * rgb(colour) + (1 - stripes) * rgb(stripe), FELT)
        kit.tube([(x + side * (width / 2 + .03), y, z - length * .62), (x + side * (width / 2 - .02), y - .04, z - length * .635),
                  (x + side * (width / 2 - .09), y - .01, z - length * .625)], .012, 6, tie, FELT, smooth=3)


def knob(kit, x, y, z, colour=MUSTARD):
    """A round knob that fronts the viewer."""
    kit.turned([(0, 0), (.011, 0), (.009, .012), (.020, .022), (.019, .034), (0, .040)], 8, .003, colour, GLAZE, steps=1,
               place=at(x, y, z, turn_x=90))


def cupboards(kit, left, right, count, colour, top=HONEY, knobs=MUSTARD, height=0.64):
    """A row of floor cupboards against the back wall, with a drawer above each door and a thick wooden top."""
    width, middle, front = (right - left) / count, (left + right) / 2, DEPTH - 0.60
    kit.box((middle, DEPTH - .28, height * .52), (right - left, .54, height * .86), .014, colour, cut_every=.25, grain="z")
    kit.box((middle, DEPTH - .25, .04), (right - left - .06, .46, .08), .01, WALNUT)
    kit.box((middle, DEPTH - .31, height), (right - left + .05, .62, .055), .018, top, steps=2, cut_every=.12, grain="x")
    for i in range(count):
        x = left + (i + .5) * width
        for z, tall, radius in ((height * .415, height * .56, .012), (height * .83, height * .18, .012)):
            kit.box((x, front + .035, z), (width - .035, .035, tall), radius, colour, grain="z")
        kit.box((x, front + .019, height * .415), (width - .135, .016, height * .56 - .10), .008,
                rgb(colour) * .93 + .05, grain="z")
        opens = 1 if i % 2 == 0 else -1
        knob(kit, x + opens * (width / 2 - .055), front + .015, height * .56, knobs)
        knob(kit, x, front + .015, height * .83, knobs)


def shelf(kit, x, z, width, depth=0.24, colour=HONEY):
    """A board on two curved brackets, against the back wall."""
    kit.box((x, DEPTH - depth / 2 - .01, z), (width, depth, .04), .014, colour, steps=2, cut_every=.12, grain="x")
    bracket = [(0, 0), (0, -.16), (.03, -.16), (.05, -.09), (.10, -.04), (.17, -.03), (.17, 0)]
    for side in (-1, 1):
        kit.cutout(bracket, .03, .006, colour, place=at(x + side * (width / 2 - .13), DEPTH - .005, z - .02, turn_z=-90))


def rug(kit, x, y, width, depth, colours, scallops=22):
    """An oval felt rug of several layers, outermost colour first."""
    with kit.placed(at(x, y, scale=(1, depth / width, 1))):
        for layer, (colour, size) in enumerate(zip(colours, (1, .79, .54, .22))):
            edge = circle(width / 2 * size, 66, scallops if layer < 2 else 14)
            kit.cutout(edge, .014, .004, colour, FELT, place=at(z=.007 + layer * .004, turn_x=-90))


def hanging_lamp(kit, x, y, z, shade, cord=WALNUT, bulb="#FFEFC0"):
    """z is the height of the shade's rim. Give build_room a lamp a little below."""
    kit.tube([(x, y, HEIGHT), (x, y, z + .16)], .006, 6, cord, smooth=0)
    kit.turned([(.03, .17), (.045, .16), (.09, .10), (.175, 0), (.185, -.004), (.172, .004), (.085, .09), (0, .14)],
               24, .01, shade, GLAZE, steps=1, place=at(x, y, z))
    kit.turned([(0, -.035), (.030, -.022), (.040, .01), (.024, .05), (0, .06)], 14, .012, bulb, GLOW, steps=2,
               place=at(x, y, z + .03))


def bunting(kit, colours, flags=13, y=0.10, sag=0.16):
    """Felt flags on a thread across the front."""
    reach = SIDE - .03

    def thread(x):
        return HEIGHT - .07 - sag * (1 - (x / reach)**2)

    kit.tube([(x, y, thread(x)) for x in np.linspace(-reach, reach, 15)], .005, 4, "#FFF6E6", FELT, smooth=0)
    for i in range(flags):
        x = -reach * .92 + i * reach * 1.84 / (flags - 1)
        lean = -np.degrees(np.arctan(2 * sag * x / reach**2))
        kit.cutout([(-.085, 0), (0, -.17), (.085, 0)], .008, .003, colours[i % len(colours)], FELT,
                   place=at(x, y, thread(x) + .004, turn_y=lean))
