"""The sky behind the house."""
import numpy as np
from studio.materials import GLOW
from studio.models import model
from studio.wood import Kit, at, circle, star


@model
def evening():
    """Cut paper, 3 m behind the house: dusk, hills, the moon, stars and two bats. Wider than the widest window shows, and
    with hills alone in its middle: there stand the rooms, of both floors, and only the hedge below lets some through."""
    left, middle, right = part("Evening", -20, -6), part("Middle", -6, 2.4, has_sky=False), part("Right", 2.4, 20)
    middle.parent = right.parent = left
    return [left, middle, right]


def part(name, start, end, has_sky=True):
    kit = Kit(seed=4, front_only=True)
    y = 4.0

    def band(crest, foot, colour, away):
        """Paper from a line of heights down to its foot."""
        x = np.linspace(start, end, int((end - start) / .8) + 1)
        rows = [np.stack([x, 0 * x + y - away, 0 * x + z], 1) for z in (crest(x), foot)]
        kit.sheet(np.array(rows), colour, GLOW)

    def is_seen(x):
        return has_sky and start < x < end

    bands = ("#4C4F8E", "#5E5A9E", "#7A69AC", "#9A7AB4", "#BC8DB4", "#DCA3AE", "#F0BCA6")
    for i, colour in enumerate(bands):
        if i < 5 and not has_sky:
            continue                                          # too high to be seen below the rooms
        # None reaches further down than behind the next one: each layer takes as long to draw as what is seen.
        foot = 8.6 - (i + 1) * 1.25 - .8 if i + 1 < len(bands) else .2
        band(lambda x: 8.6 - i * 1.25 + .22 * np.sin(x * .55 + i * 1.7) if i else 0 * x + 12, foot, colour, i * .02)
    hills = (("#8C7DB4", 1.3, .5, .6, .3, -.5), ("#6E74A0", .65, .4, 2.4, .5, -1), ("#5C7F88", .1, .3, 4.2, .7, -3))
    for colour, height, wave, phase, near, foot in hills:
        band(lambda x: height + wave * np.sin(x * .6 + phase) + .1 * np.sin(x * 2.3), foot, colour, near)
    if is_seen(5.2):
        kit.cutout(circle(.95, 32), 0, 0, "#8078B4", GLOW, place=at(5.2, y - .25, 5.75))
        with kit.placed(at(5.2, y - .27, 5.75)):
            moon(kit)
    random = np.random.default_rng(12)
    for i in range(34):
        x, z = -9.5 + 19 * ((i * .618) % 1), 4.9 + 3.8 * random.random()
        if abs(x - 5.2) > 1.3 or abs(z - 5.75) > 1.2:
            size, turn = .10 + .14 * random.random(), random.random() * 60
            if is_seen(x):
                kit.cutout(star(size, inner=.45), 0, 0, "#FFF3CF", GLOW, place=at(x, y - .22, z, turn_y=turn))
    wing = [(0, -.06), (0, .05), (.07, .10), (.20, .17), (.36, .17), (.52, .08), (.56, -.04), (.47, -.01), (.40, -.08),
            (.31, -.03), (.23, -.11), (.14, -.05), (.07, -.12)]
    for x, z, size, turn in ((-5.6, 5.6, 1, 10), (-4.5, 6.4, .7, -12), (1.2, 6.3, .6, 8)):
        if is_seen(x):
            with kit.placed(at(x, y - .6, z, turn_y=turn, scale=size)):
                bat(kit, wing)
    return kit.build_room(name, rays=1)


def moon(kit):
    """The paper moon of the start screen. It sleeps and smiles."""
    def crescent(radius, bite, y, colour):
        """A disc of which another one, to the upper right, has bitten."""
        away = radius * .62
        half = np.arccos((radius**2 + away**2 - bite**2) / (2 * radius * away))
        back = np.arcsin(np.sin(half) * radius / bite)
        if radius * np.cos(half) < away:
            back = np.pi - back
        t = np.linspace(0, 1, 26)
        outer, inner = half + t * 2 * (np.pi - half), back + t * 2 * (np.pi - back)
        rows = [[(np.cos(a) * radius, np.sin(a) * radius), (away + np.cos(b) * bite, np.sin(b) * bite)]
                for a, b in zip(outer, inner)]
        c, s = np.cos(np.radians(38)), np.sin(np.radians(38))
        kit.sheet(np.array([[(x * c - z * s, y, x * s + z * c) for x, z in row] for row in rows]), colour, GLOW)

    def arc(x, z, wide, tall):
        line = [(x + np.cos(t) * wide, -.05, z + np.sin(t) * tall) for t in np.linspace(np.pi, 2 * np.pi, 7)]
        kit.tube(line, .018, 4, "#6B4A4A", GLOW, smooth=0)

    crescent(.80, .66, 0, "#FFF3D6")
    crescent(.72, .68, -.02, "#FAD978")
    arc(-.36, -.10, .09, .05)
    arc(-.24, -.30, .08, .05)
    kit.cutout(circle(.07, 12), 0, 0, "#F2B27C", GLOW, place=at(-.44, -.035, -.24))


def bat(kit, wing):
    """Of paper, with round eyes: it is somebody's friend."""
    fur = "#45437F"
    for side in (-1, 1):
        kit.cutout([(side * (x + .04), z) for x, z in wing], 0, 0, fur, GLOW)
        kit.cutout([(side * .02, .08), (side * .11, .08), (side * .085, .20)], 0, 0, fur, GLOW, place=at(y=-.005))
        kit.cutout(circle(.024, 10), 0, 0, "#FFF3CF", GLOW, place=at(side * .04, -.03, .05))
    kit.cutout([(x, z * 1.15) for x, z in circle(.115, 16)], 0, 0, fur, GLOW, place=at(y=-.015))
