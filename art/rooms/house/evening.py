"""The sky behind the house."""
import numpy as np
from studio.materials import GLOW
from studio.models import model
from studio.wood import Kit, at, circle, star


@model
def evening():
    """Cut paper, 3 m behind the house: dusk, hills, the moon, stars and two bats. Wider than the widest window shows."""
    kit = Kit(seed=4, front_only=True)
    y, far = 4.0, 20
    bands = ("#4C4F8E", "#5E5A9E", "#7A69AC", "#9A7AB4", "#BC8DB4", "#DCA3AE", "#F0BCA6")
    for i, colour in enumerate(bands):
        x = np.linspace(far, -far, 29)
        crest = [(a, 8.6 - i * 1.25 + .22 * np.sin(a * .55 + i * 1.7)) for a in x]
        # None reaches further down than behind the next one: each layer takes as long to draw as what is seen.
        end = 8.6 - (i + 1) * 1.25 - .8 if i + 1 < len(bands) else .2
        top = [(-far, end), (far, end)] + (crest if i else [(far, 12), (-far, 12)])
        kit.cutout(top, .01, 0, colour, GLOW, place=at(y=y - i * .02))
    hills = (("#8C7DB4", 1.3, .5, .6, .3, -.5), ("#6E74A0", .65, .4, 2.4, .5, -1), ("#5C7F88", .1, .3, 4.2, .7, -3))
    for colour, height, wave, phase, near, end in hills:
        x = np.linspace(far, -far, 51)
        crest = [(a, height + wave * np.sin(a * .6 + phase) + .1 * np.sin(a * 2.3)) for a in x]
        kit.cutout([(-far, end), (far, end)] + crest, .01, 0, colour, GLOW, place=at(y=y - near))
    kit.cutout(circle(.95, 32), .01, 0, "#8078B4", GLOW, place=at(5.2, y - .25, 5.75))
    with kit.placed(at(5.2, y - .27, 5.75)):
        moon(kit)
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
    kit.cutout(circle(.07, 12), .004, 0, "#F2B27C", GLOW, place=at(-.44, -.035, -.24))


def bat(kit, wing):
    """Of paper, with round eyes: it is somebody's friend."""
    fur = "#45437F"
    for side in (-1, 1):
        kit.cutout([(side * (x + .04), z) for x, z in wing], .01, 0, fur, GLOW)
        kit.cutout([(side * .02, .08), (side * .11, .08), (side * .085, .20)], .01, 0, fur, GLOW, place=at(y=-.005))
        kit.cutout(circle(.024, 10), .004, 0, "#FFF3CF", GLOW, place=at(side * .04, -.03, .05))
    kit.cutout([(x, z * 1.15) for x, z in circle(.115, 16)], .01, 0, fur, GLOW, place=at(y=-.015))
