"""What lies on the menu's slate: felt things between -46 and 46 each way, put down anywhere, and chalk."""
import functools
import json
import numpy as np
from scipy import ndimage
from studio.cutout import Picture, common, join, spread
from studio.outlines import arc_points, star_points, turned
from studio.recipe import files

WIDTH, HEIGHT = 240, 192
CHALK, SLATE = "#FFF6E4", "#5B5876"


class Spot:
    """A place on the slate, with a scale and a turn of its own: draws as Picture does."""

    def __init__(self, picture, x, y, size=1.0, turn=0):
        self.picture, self.x, self.y, self.size, self.turned_by = picture, x, y, size, turn

    def at(self, points):
        return turned(np.asarray(points, float).reshape(-1, 2) * self.size, self.turned_by) + (self.x, self.y)

    def spot(self, x, y, size=1.0, turn=0):
        return Spot(self.picture, *self.at((x, y))[0], self.size * size, self.turned_by + turn)

    def oval(self, x, y, across, down=None, turn=0):
        return self.picture.oval(*self.at((x, y))[0], across * self.size, (down or across) * self.size,
                                 turn + self.turned_by)

    def box(self, x, y, width, height, corner=4, turn=0):
        return self.picture.box(*self.at((x, y))[0], width * self.size, height * self.size, corner * self.size,
                                turn + self.turned_by)

    def polygon(self, points, corner=3):
        return self.picture.polygon(self.at(points), np.asarray(corner) * self.size)

    def blob(self, points):
        return self.picture.blob(self.at(points))

    def line(self, points, width, smooth=False):
        return self.picture.line(self.at(points), width * self.size, smooth)

    def arc(self, x, y, radius, start, end, width):
        return self.line(arc_points(x, y, radius, start, end), width)

    def star(self, x, y, size, turn=0):
        return self.polygon(star_points(outer=size, x=x, y=y, turn=turn), size * .14)

    def felt(self, shape, colour, round=3.2, **how):
        self.picture.felt(shape, colour, round=round * self.size, **how)

    def wood(self, shape, colour, round=4.0, **how):
        self.picture.wood(shape, colour, round=round * self.size, **how)

    def glaze(self, shape, colour, round=6.0, **how):
        self.picture.glaze(shape, colour, round=round * self.size, **how)

    def ink(self, shape, colour, strength=1.0):
        self.picture.ink(shape, colour, strength)


def chalk(picture, shape):
    """It skips the slate's pores."""
    grain = spread(ndimage.gaussian_filter(picture.chance.random(picture.size), .45 * picture.scale))
    picture.lay(shape * np.clip(1.25 + .5 * grain, .25, 1), CHALK, round=1, height=0, shadow=0)


def arrow(picture, points, tip, way):
    """Through the points to its tip; way: where that points, in degrees, 0 to the right."""
    head = turned([(0, 0), (-19, -15), (-19, 15)], way) + tip
    shaft = [*points, turned([(-12, 0)], way)[0] + tip]
    shape = join(picture.line(shaft, 8, smooth=True), picture.polygon(head, 3))
    # Where it reaches over a thing, that is wiped away round it.
    picture.ink(common(picture.grown(shape, 3), picture.alpha), SLATE)
    chalk(picture, shape)


def slate(draw):
    """A recipe: draw(picture) becomes NAME.png, and the template NAME that shows it on a board."""
    @functools.wraps(draw)
    def write(folder):
        picture = Picture(WIDTH, HEIGHT, 2)
        draw(picture)
        picture.save(folder / f"{draw.__name__}.png")
        shown = {"extends": "props/menu_board/picture",
                 "components": {"SpriteRenderer": {"Picture": f"screens/menu/{draw.__name__}"}}}
        (folder / f"{draw.__name__}.template.json").write_text(json.dumps(shown) + "\n")
    files(write)
    return draw


def onto(picture, thing, place, top=-40, middle=48, size=1.0, turn=0):
    """This comes onto that, whose upper edge is at `top` and whose middle is at `middle`. Always in the same way, so
    that a child has to understand it only once."""
    place(Spot(picture, 48, 26, 1.28))
    thing(Spot(picture, -63, -14, size, turn))
    picture.sticker(2.6, CHALK, shadow=.5)
    over, down = (middle - 40) / 2, -72 + max(top + 40, 0) * .4
    arrow(picture, [(-40, -68), (over - 15, -83), (over + 13, -83), (middle - 9, down)], (middle, top), 90)


def into(picture, thing, place, tip, size=1.0):
    """This goes in there from the front."""
    place(Spot(picture, 52, 4, 1.24))
    thing(Spot(picture, -70, tip[1] - 8, size))
    picture.sticker(2.6, CHALK, shadow=.5)
    arrow(picture, [(-22, tip[1]), (-4, tip[1])], tip, 0)


def payoff(picture, dish, size=1.45):
    """It is done: the dish, stars, and the bell that calls everybody."""
    dish(Spot(picture, -4, 14, size))
    for x, y, across, turn in ((-96, -50, 17, -12), (-100, 42, 12, 10), (-58, -78, 11, 8), (92, 62, 14, -8)):
        s = Spot(picture, x, y)
        s.felt(s.star(0, 0, across, turn), "#F7C64E", round=3)
    bell(Spot(picture, 86, -52, .52, 12))
    picture.sticker(2.6, CHALK, shadow=.5)
    for start, end in (((54, -72), (48, -77)), ((53, -57), (45, -57)), ((112, -30), (114, -25))):
        chalk(picture, picture.line([start, end], 4))


def bell(s):
    s.felt(s.oval(0, 36, 9), "#C98A2E")
    s.glaze(s.polygon([(-10, -38), (10, -38), (24, -16), (27, 16), (40, 32), (-40, 32), (-27, 16), (-24, -16)],
                      [8, 8, 12, 12, 4, 4, 12, 12]), "#F7C64E", round=9)
    s.felt(s.oval(0, -41, 7), "#C98A2E")
    s.ink(s.line([(-15, -12), (-17, 14)], 6), "#FFF3C4", .8)
