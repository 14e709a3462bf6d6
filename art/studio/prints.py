"""Printed cloth and wallpaper: motifs that are stamped again and again on an endless picture.

    paper = Picture(100, 100, 5.12, endless=True)
    paper.paper(everywhere(paper), "#F6E4C6")
    stamp(paper, half_drop(4, 4, size=5), (petals, "#E0705C"), (middle, "#F2C263"))

A motif draws with a cairo pen on a circle of radius 1; a place is x, y, size, turn in degrees."""
import math
import numpy as np
from . import outlines


def everywhere(picture):
    return np.ones(picture.size, np.float32)


def stamped(picture, motif, places):
    """The shape of all stamps together."""
    def draw(pen):
        for x, y, size, turn in places:
            pen.save()
            pen.translate(x, y)
            pen.rotate(math.radians(turn))
            pen.scale(size, size)
            pen.set_line_width(0.2)
            motif(pen)
            pen.restore()
    return picture.shape(draw)


def stamp(picture, places, *layers):
    """layers: pairs of motif and colour, the lowest first."""
    for motif, colour in layers:
        picture.ink(stamped(picture, motif, places), colour)


def half_drop(columns, rows, size, turn=0, turns=(0,), start=(0, 0), tile=100):
    """Places in columns, every second one half a step lower. columns must be even, or the tile shows."""
    places = []
    for column in range(columns):
        for row in range(rows):
            x = (column + 0.5) * tile / columns + start[0]
            y = (row + 0.25 + 0.5 * (column % 2)) * tile / rows + start[1]
            places.append((x - tile / 2, y - tile / 2, size, turn + turns[(column + row) % len(turns)]))
    return places


def strewn(count, size, seed=1, beside=(), tile=100, wobble=180):
    """Places without order, each as far from the others as it can be, across the seams too."""
    chance, places = np.random.default_rng(seed), []
    taken = [(x, y) for x, y, _, _ in beside]
    for _ in range(count):
        spots = (chance.random((300, 2)) - 0.5) * tile
        if taken:
            apart = (spots[:, None] - np.array(taken)[None] + tile / 2) % tile - tile / 2
            spots = spots[np.hypot(*apart.T).min(0).argsort()]
        taken.append(tuple(spots[-1]))
        places.append((*spots[-1], size, (chance.random() * 2 - 1) * wobble))
    return places


# Motifs

def dot(pen):
    pen.arc(0, 0, 1, 0, 2 * math.pi)
    pen.fill()


def middle(pen):
    pen.arc(0, 0, 0.3, 0, 2 * math.pi)
    pen.fill()


def _ovals(pen, places, across, down):
    """places: x, y, turn."""
    for x, y, turn in places:
        pen.save()
        pen.translate(x, y)
        pen.rotate(turn)
        pen.scale(across, down)
        pen.arc(0, 0, 1, 0, 2 * math.pi)
        pen.restore()
        pen.fill()


def _around(count, radius):
    return [(radius * math.cos(a), radius * math.sin(a),
             a) for a in np.arange(count) * 2 * math.pi / count - math.pi / 2]


def petals(pen):
    _ovals(pen, _around(5, 0.58), 0.42, 0.35)


def _curve(pen, points):
    outlines.trace_curve(pen, points, closed=True)
    pen.fill()


def _polygon(pen, points, corner):
    outlines.trace_polygon(pen, points, corner)
    pen.fill()


def heart(pen):
    _curve(pen, outlines.heart_points(0, 0, 0.95))


def star(pen):
    _polygon(pen, outlines.star_points(5, 1, 0.5), 0.16)


def spark(pen):
    _polygon(pen, outlines.star_points(4, 1, 0.34), 0.1)


def moon(pen):
    pen.arc(0, 0, 1, math.radians(55), math.radians(305))
    pen.arc_negative(0.46, 0, 0.83, math.radians(-101), math.radians(101))
    pen.fill()


def leaf(pen):
    _polygon(pen, [(0, -1), (0.62, 0), (0, 1), (-0.62, 0)], [0.05, 0.9, 0.05, 0.9])


def sprig(pen):
    """A stem with leaves, to go below a flower."""
    pen.move_to(0, 0)
    pen.curve_to(0.1, 0.6, -0.1, 1.1, 0, 1.9)
    pen.stroke()
    _ovals(pen, [(-0.36, 1.05, 0.6), (0.36, 1.35, -0.6)], 0.38, 0.15)


def lemon(pen):
    _curve(pen, [(-0.98, 0), (-0.52, -0.56), (0.42, -0.60), (0.82, -0.14), (1, 0), (0.82, 0.14), (0.42, 0.60),
                 (-0.52, 0.56)])


def strawberry(pen):
    _curve(pen, [(0, -0.52), (0.5, -0.6), (0.82, -0.22), (0.5, 0.5), (0, 0.95), (-0.5, 0.5), (-0.82, -0.22),
                 (-0.5, -0.6)])


def strawberry_seeds(pen):
    _ovals(pen,
           [(x, y, math.pi / 2) for x, y in ((-0.4, -0.2), (0, -0.28), (0.4, -0.2), (-0.2, 0.12), (0.2, 0.12),
                                             (0, 0.46))], 0.11, 0.06)


def strawberry_leaves(pen):
    _ovals(pen, [(-0.42, -0.66, 0.35), (0.42, -0.66, -0.35), (-0.14, -0.8, 1.1), (0.14, -0.8, -1.1)], 0.36, 0.15)


def note(pen):
    _ovals(pen, [(-0.50, 0.62, -0.3), (0.46, 0.46, -0.3)], 0.34, 0.25)
    _polygon(pen, [(-0.34, -0.72), (0.78, -0.94), (0.78, -0.58), (-0.34, -0.36)], 0.06)
    for x, top, bottom in ((-0.26, -0.6, 0.6), (0.70, -0.8, 0.44)):
        pen.rectangle(x - 0.08, top, 0.16, bottom - top)
    pen.fill()


def feather(pen):
    _curve(pen, [(0, -1), (0.36, -0.5), (0.38, 0.1), (0.05, 0.6), (-0.32, 0.15), (-0.34, -0.45)])
    pen.move_to(0.04, 0.5)
    pen.line_to(0, 1)
    pen.set_line_width(0.11)
    pen.stroke()


def feather_quill(pen):
    pen.move_to(0, -0.7)
    pen.line_to(0.03, 0.5)
    pen.set_line_width(0.07)
    pen.stroke()


def cog(pen):
    pen.set_line_width(0.34)
    for x, y, _ in _around(8, 0.83):
        pen.move_to(0.5 * x, 0.5 * y)
        pen.line_to(x, y)
    pen.stroke()
    pen.arc(0, 0, 0.5, 0, 2 * math.pi)
    pen.set_line_width(0.42)
    pen.stroke()


def lightning(pen):
    _polygon(pen, [(0.15, -1), (-0.55, 0.15), (-0.08, 0.15), (-0.2, 1), (0.55, -0.25), (0.08, -0.25), (0.45, -1)], 0.06)


def shell(pen):
    """A cockle with a wavy rim."""
    _ovals(pen, [(0.62 * math.sin(a), 0.25 - 0.62 * math.cos(a), 0) for a in np.radians((-84, -42, 0, 42, 84))], 0.36,
           0.36)
    _curve(pen, [(-0.62, 0.25), (0, -0.45), (0.62, 0.25), (0, 0.86)])


def shell_ribs(pen):
    pen.set_line_width(0.09)
    for angle in np.radians((-63, -21, 21, 63)):
        pen.move_to(0, 0.66)
        pen.line_to(0.72 * math.sin(angle), 0.25 - 0.72 * math.cos(angle))
    pen.stroke()


def starfish(pen):
    _polygon(pen, outlines.star_points(5, 1, 0.42), 0.3)


def flask(pen):
    _curve(pen, [(-0.22, -0.25), (-0.62, 0.22), (-0.5, 0.78), (0, 0.92), (0.5, 0.78), (0.62, 0.22), (0.22, -0.25)])
    pen.rectangle(-0.22, -0.85, 0.44, 0.75)
    pen.fill()


def flask_cork(pen):
    pen.rectangle(-0.3, -1.0, 0.6, 0.3)
    pen.fill()


def bow(pen):
    for side in (-1, 1):
        _polygon(pen, [(0, 0), (side * 0.95, -0.6), (side * 0.95, 0.5)], [0.05, 0.3, 0.3])
        _polygon(pen, [(0, 0), (side * 0.6, 0.9), (side * 0.2, 0.95)], 0.05)
    pen.arc(0, 0, 0.24, 0, 2 * math.pi)
    pen.fill()


def paw(pen):
    _ovals(pen, [(0, 0.35, 0)], 0.55, 0.45)
    _ovals(pen, [(-0.68, -0.1, 0), (-0.25, -0.52, 0), (0.25, -0.52, 0), (0.68, -0.1, 0)], 0.22, 0.27)
