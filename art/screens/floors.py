"""Floors, and what walls are built of. As in wallpapers.py a tile is one metre."""
import numpy as np
from studio.cutout import join
from studio.prints import dot, everywhere, half_drop, stamped, strewn
from studio.surfaces import surface


def _dealt(shapes, colours):
    """Each colour with the shape of all pieces that have it: laid together they cost as much as one."""
    return [(join(*shapes[number::len(colours)]), colour) for number, colour in enumerate(colours)]


def _boards(floor, places, colours, grain=1.0):
    """places: x, y, width, height of each board; all lie the same way."""
    shapes = [floor.box(x, y, width - 0.7, height - 0.7, 1.2) for x, y, width, height in places]
    for shape, colour in _dealt(shapes, colours):
        floor.wood(shape, colour, round=1.2, upright=places[0][3] > places[0][2], grain=grain, shadow=0)


@surface
def floor_kitchen(floor):
    """Painted boards, laid like a chessboard."""
    floor.wood(everywhere(floor), "#A98A68", shadow=0)
    squares = [(x - 37.5, y - 37.5, 25, 25) for x in range(0, 100, 25) for y in range(0, 100, 25)]
    light = [place for place in squares if (place[0] + place[1]) % 50]
    _boards(floor, light, ["#F6E9D2", "#F3E3C9"], grain=0.5)
    _boards(floor, [place for place in squares if place not in light], ["#A9CDBB", "#A2C7B5"], grain=0.6)


@surface
def floor_gloamery(floor):
    """Herringbone of dark wood."""
    floor.wood(everywhere(floor), "#5A3B33", shadow=0)
    steps = [(step * 12.5 + column * 50 - 50, step * 12.5 - 50) for step in range(8) for column in range(2)]
    browns = ["#9A6A50", "#8C5E49", "#A57457", "#946350", "#9F6E52"]
    _boards(floor, [(x + 12.5, y + 6.25, 25, 12.5) for x, y in steps], browns)
    _boards(floor, [(x + 31.25, y, 12.5, 25) for x, y in steps], browns)


def _long_boards(floor, gaps, colours, grain=1.0):
    floor.wood(everywhere(floor), gaps, shadow=0)
    joints = [0, 62, 28, 80, 46]
    places = [(joint - 50 + 50 * half, row * 20 - 40, 50, 20) for row, joint in enumerate(joints) for half in (0, 1)]
    _boards(floor, places, colours, grain)


@surface
def floor_dorm(floor):
    """Honey."""
    _long_boards(floor, "#8F6238", ["#E4B57E", "#DCA96F", "#E9BD88", "#E0AE76", "#D8A56C", "#E6B983", "#DFAF79"])


@surface
def floor_workshop(floor):
    """Painted, and easy to sweep."""
    _long_boards(floor, "#7F9794", ["#C6D3CC", "#BCCCC6", "#CFDAD2", "#C1D0CB", "#B8C9C4", "#CAD7CF"], grain=0.6)


@surface
def plain_dorm(floor):
    """A carpet of thick wool."""
    floor.felt(everywhere(floor), "#DCC8E0", shadow=0, fibres=0.16)
    floor.felt(stamped(floor, dot, half_drop(8, 4, 2.3)), "#F3E8EF", round=2, shadow=0.25)


@surface
def stone_dorm(floor):
    """Round pebbles in sand."""
    floor.felt(everywhere(floor), "#B9AD9D", shadow=0, fibres=0.1)
    spots = np.array([(x, y) for x, y, _, _ in strewn(42, 1, seed=2)])
    shapes = []
    for spot in spots:
        others = (spots - spot + 50) % 100 - 50
        others = others[np.hypot(*others.T).argsort()[1:9]]
        shapes.append(floor.polygon(_cell(others) * 0.92 + spot, 5))
    for shape, colour in _dealt(shapes, ["#D5D0C6", "#C6CCCB", "#DDD3C2", "#C9C3BC", "#CFD3C4"]):
        floor.felt(shape, colour, round=3.4, fibres=0.09, shadow=0.3)


def _cell(neighbours):
    """What is nearer to (0, 0) than to any neighbour."""
    corners = np.array([(-30, -30), (30, -30), (30, 30), (-30, 30)], float)
    for neighbour in neighbours:
        limit = neighbour @ neighbour / 2
        kept = []
        for a, b in zip(corners, np.roll(corners, -1, 0)):
            inside_a, inside_b = a @ neighbour <= limit, b @ neighbour <= limit
            if inside_a:
                kept.append(a)
            if inside_a != inside_b:
                kept.append(a + (b - a) * (limit - a @ neighbour) / ((b - a) @ neighbour))
        corners = np.array(kept)
    return corners


@surface
def brick_dorm(wall):
    """Painted bricks."""
    wall.felt(everywhere(wall), "#D9C2B4", shadow=0, fibres=0.08)
    shapes = [wall.box(column * 25 - 37.5 + 12.5 * (row % 2), row * 12.5 - 43.75, 23, 10.6, 3)
              for row in range(8) for column in range(4)]
    for shape, colour in _dealt(shapes, ["#EDB9A2", "#E9AE97", "#F1C3AD", "#E6B49F", "#EFBDA9"]):
        wall.felt(shape, colour, round=2.2, fibres=0.09, shadow=0.25)
