"""What rooms share: the wooden box that is open to the front, its usual fittings, and where furniture belongs.

A room's origin is the middle of its floor's front edge. Rooms stand side by side every 4 m: each brings half of
the wall between two. Floors follow each other every 2.6 m."""
import functools
import json
import numpy as np
from .colours import CREAM, HONEY, MUSTARD, WALNUT, darker, lighter, rgb
from .materials import FELT, GLAZE, GLOW, WOOD, define
from .paths import FLOORS, WALLPAPERS
from .recipe import files
from .wood import at, circle

WIDTH, HEIGHT, DEPTH = 4.0, 2.4, 2.0
SIDE = WIDTH / 2 - 0.05                 # x of the inner faces of the side walls
TOWARDS_VIEWER = (0, -1, 0)             # how side walls take the game's light: their paper keeps its colour
LIP = 0.036                             # of the posts before them: as thick as the panelling, whose edge it hides

# From where rooms are seen: by the gliding view, by a film, and in the mirror of a dressing table.
CAMERAS = [*((x, -6.2, 2.2) for x in (-5.5, -4, -2.7, -1.5, -.5, .5, 1.5, 2.7, 4, 5.5)), (0, -9, 1.75),
           (-.6, -3.6, 1.2), (.6, -3.6, 1.2), (-1.2, -.7, .8), (0, -.7, .8), (1.2, -.7, .8)]


def furniture(places):
    """A recipe: the function returns {place: (prop, x, y, z, turn)}, in the room's own axes; z and turn may be left out.
    Makes places.json for who furnishes the stage, in the game's axes (x right, y up, z away from the viewer; props and
    the room itself stand there turned by 180 degrees, to front the viewer)."""
    @functools.wraps(places)
    def write(folder):
        result = {}
        for name, (thing, x, y, *rest) in places().items():
            z, turn = (*rest, 0, 0)[:2]
            result[name] = {"Model": f"props/{thing}.glb", "Position": [x, z, y], "Turn": (180 - turn) % 360}
        lines = ",\n".join(f"  {json.dumps(name)}: {json.dumps(place)}" for name, place in result.items())
        (folder / "places.json").write_text("{\n" + lines + "\n}\n")
    files(write)
    return places


def lay(wallpaper, floor):
    """The materials `wall` and `floor` as a new house begins with them: names of art/screens/wallpapers.py and floors.py,
    which the child can lay too."""
    define("wall", picture=WALLPAPERS / f"{wallpaper}.png", roughness=0.9, specular=0.15)
    define("floor", picture=FLOORS / f"{floor}.png", roughness=0.45)


def shell(kit, frame=HONEY, wall="wall", floor="floor", windows=(), panelling=None, panel_height=0.74, rail=CREAM,
          wall_from=0, ceiling=CREAM):
    """Floor, three walls and the plywood box around them. wall and floor are materials of the room (see
    materials.define) that the child can repaint. windows: (x, z, width, height) of holes in the back wall.
    panelling: colour of the boards below the wallpaper. wall_from: where the wallpaper begins when the room brings a
    panelling of its own."""
    kit.cameras = CAMERAS
    bottom = panel_height if panelling else wall_from
    kit.surface((-SIDE, -0.02, 0), (2 * SIDE, 0, 0), (0, DEPTH + 0.02, 0), material=floor, smooth=True)
    holes = [(SIDE + x - w / 2, max(0, z - h / 2 - bottom), SIDE + x + w / 2, z + h / 2 - bottom) for x, z, w,
             h in windows]
    kit.surface((-SIDE, DEPTH, bottom), (2 * SIDE, 0, 0), (0, 0, HEIGHT - bottom), material=wall, holes=holes, smooth=True)
    long = DEPTH + 0.03                                       # the side walls reach behind the frame
    side = dict(material=wall, cut_every=0.2, smooth=True, shaded_as=TOWARDS_VIEWER)
    kit.surface((-SIDE, -0.03, bottom), (0, long, 0), (0, 0, HEIGHT - bottom), **side)
    kit.surface((SIDE, DEPTH, bottom), (0, -long, 0), (0, 0, HEIGHT - bottom), **side)
    kit.surface((-SIDE, DEPTH, HEIGHT), (2 * SIDE, 0, 0), (0, -DEPTH, 0), material=WOOD, colour=ceiling, cut_every=0.3)

    ends = "-x +x"
    beam = WIDTH + 0.05                                         # without ends it is shorter by its roundings
    sill = 0.004                                                # above the floor: level with it, they would flicker
    long_ones = dict(steps=2, cut_every=0.3, runs_on=True, skip=ends)
    kit.box((0, -0.03, sill / 2 - 0.05), (beam, 0.07, 0.10 + sill), 0.025, frame, **long_ones)
    kit.box((0, -0.03, HEIGHT + 0.07), (beam, 0.07, 0.14), 0.025, frame, **long_ones)
    half_post(kit, 1, WIDTH / 2, frame)
    half_post(kit, -1, -WIDTH / 2, frame)
    if panelling:
        _panelling(kit, panelling, panel_height, rail)


def half_post(kit, side, x, frame=HONEY):
    """The half of a post before the end of a wall whose middle stands at x. side: 1 for its left half, which the room
    left of the wall brings."""
    rounding = 0.022
    inner, outer = x - side * (WIDTH / 2 - SIDE + LIP), x + side * rounding         # without its face it ends at x
    kit.box(((inner + outer) / 2, -0.035, HEIGHT / 2), (abs(outer - inner), 0.08, HEIGHT), rounding, frame, steps=1,
            cut_every=0.3, skip="+x" if side > 0 else "-x")


def _panelling(kit, colour, height, rail):
    joints = dict(colour=darker(colour, 0.3), cut_every=1)                     # what is seen between the boards
    kit.surface((-SIDE, DEPTH, 0), (2 * SIDE, 0, 0), (0, 0, height), **joints)
    kit.surface((-SIDE, -0.03, 0), (0, DEPTH, 0), (0, 0, height), **joints)
    kit.surface((SIDE, DEPTH, 0), (0, -DEPTH - 0.03, 0), (0, 0, height), **joints)
    boards = 20
    width = 2 * SIDE / boards
    for i in range(boards):
        kit.box((-SIDE + (i + 0.5) * width, DEPTH - 0.006, height / 2), (width - 0.004, 0.022, height), 0.008, colour,
                grain="z", cut_every=0.37, skip="-z +z")
    for side in (-1, 1):
        outer = "+x" if side > 0 else "-x"
        for i in range(10):
            front = i * DEPTH / 10 - (0.03 if i == 0 else 0)
            end = (i + 1) * DEPTH / 10
            kit.box((side * (SIDE - 0.006), (front + end) / 2, height / 2), (0.022, end - front - 0.004, height),
                    0.008, colour, grain="z", cut_every=0.37, skip="-z +z " + outer)
        for z, thickness, tall in ((height + 0.015, 0.04, 0.045), (0.05, 0.035, 0.10)):
            kit.box((side * (SIDE - thickness / 2 + 0.006), DEPTH / 2, z), (thickness, DEPTH, tall), 0.012, rail,
                    grain="y", cut_every=0.3, skip=outer)
    for z, thickness, tall in ((height + 0.015, 0.04, 0.045), (0.05, 0.035, 0.10)):
        kit.box((0, DEPTH - thickness / 2 + 0.006, z), (2 * SIDE, thickness, tall), 0.012, rail, grain="x",
                cut_every=0.25)


def raised_panels(kit, colour, height, columns, rail=CREAM, gaps=()):
    """Panelling of frames and fields instead of boards. columns: on the back wall; gaps: (left, right) spans of the back
    wall that stay free, for instance for an elevator."""
    inset, field = darker(colour, .04), lighter(colour, .16)
    width = 2 * SIDE / columns
    sides = [at(-SIDE, 0, turn_z=90), at(SIDE, DEPTH, turn_z=-90)]
    rows = [(.17, .45), (.52, height - .07)]

    def wall(place, left, right, count, thickest=1):
        """A piece of wall from left to right along x that is seen from -y."""
        step = (right - left) / count
        with kit.placed(place):
            kit.surface((left, -.004, 0), (right - left, 0, 0), (0, 0, height), inset, cut_every=.2)
            for i in range(count + 1):
                kit.box((left + i * step, -.012, height / 2), (.07, .03, height), .008, colour, grain="z", cut_every=.5,
                        skip="-z +z +y")
            for z, tall in ((.145, .07), (.485, .07), (height - .035, .07)):   # the lowest lies level along the skirting
                kit.box(((left + right) / 2, -.012, z), (right - left, .028, tall), .008, colour, grain="x",
                        cut_every=.4,
                        skip="-x +x +y")
            for i in range(count):
                for low, high in rows:
                    kit.box((left + (i + .5) * step, -.010, (low + high) / 2), (step - .13, .030, high - low - .05),
                            .014,
                            field, grain="z", skip="+y")
            for z, thickness, tall in ((height + .02, min(.075, thickest), .05), (.06, min(.045, thickest), .12)):
                kit.box(((left + right) / 2, -thickness / 2, z), (right - left, thickness, tall), .014, rail, grain="x",
                        cut_every=.3, skip="-x +x +y")

    start = -SIDE
    for left, right in [*gaps, (SIDE, SIDE)]:
        wall(at(y=DEPTH), start, left, max(1, round((left - start) / width)))
        start = right
    count = max(1, round(DEPTH / width))
    wall(sides[0], -.03, DEPTH, count, LIP)
    wall(sides[1], 0, DEPTH + .03, count, LIP)


def shaft(kit, x, width, height, colour, light="#FFE3B0", depth=1.0, pit=0):
    """A recess behind the back wall in which an elevator stands. The hole is made by shell(windows=...). pit: how far
    one sees down beside a cage that comes from below."""
    left, y, tall = x - width / 2, DEPTH, height + pit
    kit.surface((left, y, -pit), (width, 0, 0), (0, depth, 0), darker(colour, .25), cut_every=.2)
    kit.surface((left, y + depth + .012, -pit), (width, 0, 0), (0, 0, tall), darker(colour, .35), cut_every=1)
    boards = round(width / .16)
    for i in range(boards):
        kit.box((left + (i + .5) * width / boards, y + depth, tall / 2 - pit), (width / boards - .006, .02, tall), .004,
                colour, grain="z", cut_every=.4, skip="-z +z +y")
    kit.surface((left, y, -pit), (0, depth, 0), (0, 0, tall), colour, cut_every=.2)
    kit.surface((left + width, y + depth, -pit), (0, -depth, 0), (0, 0, tall), colour, cut_every=.2)
    kit.surface((left, y + depth, height), (width, 0, 0), (0, -depth, 0), light, GLOW)


def window(kit, x, z, width, height, frame=CREAM, sill=HONEY, sky="#BFE3EE", hills=("#B5D9A0", "#8CC084"),
           sun="#FFE08A"):
    """Frame, sill and a view of cut paper. The hole is made by shell(windows=...)."""
    y = DEPTH
    kit.box((x, y + 0.10, z), (width + 0.1, 0.01, height + 0.1), 0.002, sky, GLOW)
    for colour, level, wave, turns, phase, depth in ((hills[0], -.02, .05, 7, .4, .085),
                                                     (hills[1], -.14, .04, 9, 2, .070)):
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
                           y - .01 - .018 * np.sin(u * 9 * np.pi) * loose, z - v * length], -1)
        stripes = (np.floor(u.ravel() * pleats) % 2)[:, None]
        kit.sheet(points, stripes * rgb(colour) + (1 - stripes) * rgb(stripe))
        kit.tube([(x + side * (width / 2 + .03), y, z - length * .62),
                  (x + side * (width / 2 - .02), y - .04, z - length * .635),
                  (x + side * (width / 2 - .09), y - .01, z - length * .625)], .012, 6, tie, FELT, smooth=3)


def drape(kit, x, y, top, width, length, colour, stripe, tied=0, pleats=9, tie=MUSTARD):
    """A hanging cloth; y is where it hangs. tied: 1 gathers it to the left, -1 to the right."""
    columns, rows = pleats * 4 + 1, 12
    u, v = np.meshgrid(np.linspace(-1, 1, columns), np.linspace(0, 1, rows))
    gathered = 1 - .58 * np.exp(-((v - .62) / .16)**2) * abs(tied)
    shift = -tied * width * .26 * np.exp(-((v - .62) / .2)**2)
    depth = y - .022 * np.cos(u * pleats * np.pi) * (.5 + .5 * gathered)
    folds = (.5 + .5 * np.cos(u.ravel() * pleats * np.pi))[:, None]
    kit.sheet(np.stack([x + u * width / 2 * gathered + shift, depth, top - v * length], -1),
              folds * rgb(stripe) + (1 - folds) * rgb(colour))
    if tied:
        z, middle = top - .62 * length, x - tied * width * .26
        kit.tube([(middle - width * .24, y - .01, z), (middle, y - .05, z - .01), (middle + width * .24, y - .01, z)],
                 .018,
                 6, tie, FELT, smooth=3)


def shelf(kit, x, z, width, depth=0.24, colour=HONEY):
    """A board on two curved brackets, against the back wall."""
    kit.box((x, DEPTH - depth / 2 - .01, z), (width, depth, .04), .014, colour, steps=2, cut_every=.12, grain="x")
    bracket = [(0, 0), (0, -.16), (.03, -.16), (.05, -.09), (.10, -.04), (.17, -.03), (.17, 0)]
    for side in (-1, 1):
        kit.cutout(bracket, .03, .006, colour,
                   place=at(x + side * (width / 2 - .13), DEPTH - .005, z - .02, turn_z=-90))


def rug(kit, x, y, width, depth, colours, scallops=22):
    """An oval felt rug of several layers, outermost colour first. Thin: what stands on it stands on the floor."""
    with kit.placed(at(x, y, scale=(1, depth / width, 1))):
        for layer, (colour, size) in enumerate(zip(colours, (1, .79, .54, .22))):
            edge = circle(width / 2 * size, 5 * scallops, scallops, .028 if layer == 0 else 0)
            kit.cutout(edge, .006, .003, colour, FELT, place=at(z=.003 + layer * .002, turn_x=-90))


def hanging_lamp(kit, x, y, z, shade, cord=WALNUT, bulb="#FFEFC0"):
    """z is the height of the shade's rim. Give build_room a lamp a little below."""
    kit.tube([(x, y, HEIGHT), (x, y, z + .16)], .006, 6, cord, smooth=0)
    kit.turned([(0, .14), (.085, .09), (.172, .004), (.185, -.004), (.175, 0), (.09, .10), (.045, .16), (.03, .17)],
               24, .01, shade, GLAZE, steps=1, place=at(x, y, z))
    kit.turned([(0, -.035), (.030, -.022), (.040, .01), (.024, .05), (0, .06)], 14, .012, bulb, GLOW, steps=2,
               place=at(x, y, z + .03))


def bunting(kit, colours, flags=13, y=0.10, sag=0.16, length=0.17):
    """Felt flags on a thread across the front."""
    reach = SIDE - .03

    def thread(x):
        return HEIGHT - .07 - sag * (1 - (x / reach)**2)

    kit.tube([(x, y, thread(x)) for x in np.linspace(-reach, reach, 15)], .005, 4, "#FFF6E6", FELT, smooth=0)
    for i in range(flags):
        x = -reach * .92 + i * reach * 1.84 / (flags - 1)
        lean = -np.degrees(np.arctan(2 * sag * x / reach**2))
        kit.cutout([(-length / 2, 0), (0, -length), (length / 2, 0)], .008, .003, colours[i % len(colours)], FELT,
                   place=at(x, y, thread(x) + .004, turn_y=lean))
