"""What stands on the screen while something loads: the house in the evening and by day, and a curtain.

A backdrop is made of layers, so that it fills every screen from 4:3 to 20:9 and its parts can move. backdrops.json
says where they stand: in units of a screen that is 768 high, from its middle, y upwards, the hindmost first."""
import json
import numpy as np
from studio.colours import CREAM, CORAL, darker, lighter, rgb
from studio.cutout import SHADE, Picture, common, cut, join, piece
from studio.outlines import star_points
from studio.recipe import files

DUSK = {
    "sky": ("#3B3F73", "#8D6FA0", "#F0A88C"), "hills": ("#5B5088", "#4A4478", "#383662"), "glow": "#FFD477",
    "wall": "#5A4C80", "roof": "#433C70", "trim": "#786AA0", "door": "#3C3563", "leaves": "#46507E", "path": "#6C5E92",
}
DAY = {
    "sky": ("#8CC8E6", "#C2E4EC", "#FDEBCB"), "hills": ("#B5D9B0", "#9CCB9B", "#82B986"), "glow": "#BFE3EE",
    "wall": "#F7DDB0", "roof": "#E5806B", "trim": "#FFF6E4", "door": "#5FA3A6", "leaves": "#7DB582", "path": "#EBD3A7",
}
LAYOUT = {}


def layer(name, x, y, width, height, pixels):
    """A recipe for both times of the day: draw(picture, paints) on width x height units. x, y: where its middle is on
    the screen."""
    def declare(draw):
        for time, paints in (("dusk", DUSK), ("day", DAY)):
            place = {"picture": f"{time}_{name}", "x": x, "y": y, "width": width, "height": height}
            LAYOUT.setdefault(time, []).append(place)

            @files
            def write(folder, time=time, paints=paints):
                picture = Picture(width, height, pixels, bleeds=True)
                draw(picture, paints)
                picture.save(folder / f"{time}_{name}.png")
                # What lies along one edge must not shine through at the opposite one.
                (folder / f"{time}_{name}.png.import.json").write_text('{"Wrap": "Clamp"}\n')
        return draw
    return declare


@layer("sky", 0, 0, 1720, 776, 0.59)
def sky(p, paints):
    top, middle, low = (rgb(colour) for colour in paints["sky"])
    down = np.linspace(0, 1, p.size[0])[:, None, None]
    paint = np.where(down < 0.55, top + (middle - top) * down / 0.55, middle + (low - middle) * (down - 0.55) / 0.45)
    p.lay(np.ones(p.size, np.float32), paint * np.ones(p.size + (1,)), round=1, height=0, shadow=0)
    chance = np.random.default_rng(11)
    if paints is DUSK:
        for x, y, size in chance.random((46, 3)) * (1700, 430, 1) - (850, 380, 0):
            p.ink(p.polygon(star_points(4, 5 + 8 * size, 0.36, x, y), 1), "#FFF1C9", 0.45 + 0.5 * size)


@layer("hills", 0, -270, 1720, 300, 0.59)
def hills(p, paints):
    for number, colour in enumerate(paints["hills"]):
        x = np.linspace(-960, 960, 13)
        y = -92 + 62 * number + 30 * np.sin(x / 240 + 2.1 * number) + 10 * np.sin(x / 97 + number)
        ridge = np.concatenate([np.stack([x, y], 1), [(980, 400), (-980, 400)]])
        p.felt(p.polygon(ridge, 70), colour, round=14, fibres=0.05, shadow=0.35)


@layer("house", 0, -44, 720, 680, 1.42)
def house(p, paints):
    path = [(-30, 250), (30, 250), (92, 360), (-92, 360)]
    p.felt(p.polygon(path, 12), paints["path"], round=6, fibres=0.06)
    for x, y, size in ((-268, 150, 74), (-318, 196, 52), (276, 168, 66), (322, 214, 42)):
        p.felt(p.box(x, y + size, 16, size, 6), darker(paints["door"], 0.1), round=5)
        p.felt(join(p.oval(x, y, size * 0.62, size), p.oval(x, y + size * 0.3, size * 0.72, size * 0.7)),
               paints["leaves"], round=16, fibres=0.07)
    _chimney(p, paints)
    _wall(p, paints, 0, 116, 380, 272)
    _roof(p, paints, [(0, -222), (230, -6), (212, 22), (-212, 22), (-230, -6)])
    _tower(p, paints)
    _attic(p, paints)
    for x in (-98, 18, 132):
        _window(p, paints, x, 74, 50, 58)
    for x in (-98, 132):
        _window(p, paints, x, 186, 54, 62)
    _door(p, paints, 0, 202)
    for x in range(-190, 191, 38):
        if abs(x) > 60:
            p.felt(p.polygon([(x - 11, 234), (x, 220), (x + 11, 234), (x + 11, 272), (x - 11, 272)], 4), paints["trim"],
                   round=4)


def _wall(p, paints, x, y, width, height):
    wall = p.box(x, y, width, height, 14)
    p.felt(wall, paints["wall"], round=9, fibres=0.06)
    p.felt(p.box(x, y + 10, width, 12, 4), paints["trim"], round=4, shadow=0.3)


def _roof(p, paints, outline):
    roof = p.polygon(outline, 24)
    p.felt(roof, paints["roof"], round=10, fibres=0.07)
    inside = p.grown(roof, -9)
    left, top = np.min(outline, 0)
    tiles = [p.arc(x, y - 16, 18, 10, 170, 4)
             for row, y in enumerate(np.arange(np.max(outline, 0)[1] - 26, top + 30, -30))
             for x in np.arange(left + 18 * (row % 2), -left + 30, 36)]
    p.ink(common(inside, join(*tiles)), lighter(paints["roof"], 0.16))


def _chimney(p, paints):
    p.felt(p.box(118, -150, 38, 110, 6), paints["wall"], round=6)
    p.felt(p.box(118, -206, 52, 18, 6), paints["trim"], round=5)


def _tower(p, paints):
    p.felt(p.box(-196, 60, 104, 390, 12), lighter(paints["wall"], 0.06), round=9, fibres=0.06)
    _roof(p, paints, [(-196, -286), (-122, -128), (-134, -110), (-258, -110), (-270, -128)])
    p.felt(p.polygon(star_points(outer=17, x=-196, y=-290), 3), paints["glow"] if paints is DUSK else "#F2C263",
           round=4)
    for y in (-64, 62, 178):
        _window(p, paints, -196, y, 44, 56)


def _attic(p, paints):
    """A round window in the gable."""
    _lit(p, paints, p.oval(0, -84, 30))
    p.felt(cut(p.oval(0, -84, 42), p.oval(0, -84, 30)), paints["trim"], round=5)
    p.felt(common(p.oval(0, -84, 31), join(p.box(0, -84, 64, 6, 1), p.box(0, -84, 6, 64, 1))), paints["trim"],
           round=2.4)


def _window(p, paints, x, y, width, height):
    frame = join(p.box(x, y, width, height, 6), p.oval(x, y - height / 2 + 4, width / 2, width * 0.34))
    pane = p.grown(frame, -7)
    p.felt(frame, paints["trim"], round=4)
    _lit(p, paints, pane)
    p.felt(common(pane, join(p.box(x, y - 4, width, 5, 1), p.box(x, y - 4, 5, height * 1.5, 1))), paints["trim"],
           round=2)
    p.felt(p.box(x, y + height / 2 + 3, width + 14, 9, 4), paints["trim"], round=3.5)


def _lit(p, paints, pane):
    """In the evening the light falls on the wall around."""
    if paints is DUSK:
        p.ink(p.softened(pane, 14), paints["glow"], 0.55)
    p.sunken(pane, paints["glow"], fibres=0.02, depth=2)
    p.ink(common(pane, p.softened(pane, 7)), lighter(paints["glow"], 0.6), 0.7)


def _door(p, paints, x, y):
    frame = join(p.box(x, y + 6, 74, 100, 6), p.oval(x, y - 42, 37, 30))
    p.felt(frame, paints["trim"], round=5)
    p.wood(p.grown(frame, -8), paints["door"], upright=True, round=4)
    _lit(p, paints, p.heart(x, y - 30, 13))
    p.glaze(p.oval(x + 20, y + 12, 4.6), "#F2C263", round=3)


# What moves in the sky

@piece(150, 150)
def moon(p):
    """Smiles in its sleep."""
    p.felt(cut(p.oval(-4, 0, 62), p.oval(30, -14, 50)), "#F6D27C", seam=CREAM, inset=7, round=8)
    p.ink(p.arc(-38, 6, 7, 20, 160, 3.4), "#6B4A3E")
    p.ink(p.oval(-42, 20, 7, 5), CORAL, 0.5)
    p.ink(p.arc(-25, 22, 7, 60, 160, 3), "#6B4A3E")
    p.ground(0.2)


@piece(170, 170)
def sun(p):
    for turn in range(0, 360, 36):
        x, y = np.sin(np.radians(turn)) * 62, -np.cos(np.radians(turn)) * 62
        p.felt(p.oval(x, y, 8, 15, turn), "#F3A25E", round=5)
    p.felt(p.oval(0, 0, 48), "#F8CB63", seam=CREAM, inset=7, round=8)
    for side in (-1, 1):
        p.ink(p.oval(side * 15, -4, 4, 5), "#6B4A3E")
        p.ink(p.oval(side * 26, 8, 7, 5), CORAL, 0.5)
    p.ink(p.arc(0, 4, 9, 20, 160, 3.2), "#6B4A3E")
    p.ground(0.2)


@piece(260, 130)
def cloud(p):
    """White: the evening tints it."""
    puffs = join(p.oval(-72, 20, 38), p.oval(-26, -8, 48), p.oval(34, 0, 42), p.oval(82, 22, 34),
                 p.box(4, 36, 190, 44, 21))
    p.felt(puffs, "#F8F8F8", round=15, fibres=0.06)
    p.ground(0.2, 1, 4, 4)


@piece(120, 70)
def bat(p):
    """Of paper; flaps by its width."""
    wing = np.array([(6, -4), (18, -20), (52, -22), (48, 8), (37, 0), (27, 14), (16, 4), (5, 16)])
    p.felt(join(p.polygon(wing, 3), p.polygon(wing * (-1, 1), 3)), "#4A4480", round=4)
    for side in (-1, 1):
        p.felt(p.polygon(np.array([(2, -14), (9, -27), (12, -10)]) * (side, 1), 2), "#655DA3", round=2.5)
    p.felt(p.oval(0, 0, 14, 16), "#655DA3", round=5)
    for side in (-1, 1):
        p.ink(p.oval(side * 5, -3, 2, 2.6), "#FFF1C9")
    p.ground(0.2)


LAYOUT["dusk"][1:1] = [{"picture": "moon", "x": 330, "y": 240, "width": 150, "height": 150},
                       {"picture": "cloud", "x": -420, "y": 170, "width": 260, "height": 130, "tint": "#A88BB8"},
                       {"picture": "bat", "x": 180, "y": 190, "width": 90, "height": 52}]
LAYOUT["day"][1:1] = [{"picture": "sun", "x": 340, "y": 240, "width": 170, "height": 170},
                      {"picture": "cloud", "x": -430, "y": 200, "width": 260, "height": 130},
                      {"picture": "cloud", "x": 470, "y": 110, "width": 190, "height": 95}]


# A curtain that closes while a room is made ready

@files
def curtain(folder):
    """The left half; the right one is its mirror image. Stretches in height."""
    picture = Picture(900, 300, 1, bleeds=True, stretch=(46, 70))
    across = np.linspace(0, 1, picture.size[1])[None, :, None]
    hollow = 0.5 + 0.4 * np.sin(across * 62 + 2.4 * np.sin(across * 9)) + 0.1 * np.sin(across * 124 + 1)
    folds = 1.08 - 0.52 * hollow * (1 - SHADE)
    cloth = picture.box(-10, -10, 900, 316, 6)
    picture.lay(cloth, rgb("#E58775") * folds * np.ones(picture.size + (1,)), round=4, height=0.6, shadow=0)
    for y, width, colour in ((118, 26, "#F6CB73"), (98, 4, CREAM)):
        trim = common(cloth, picture.box(0, y, 920, width, 0.1))
        picture.lay(trim, rgb(colour) * folds * np.ones(picture.size + (1,)), round=3, height=0.6, shadow=0.3)
    braid = common(cloth, picture.box(424, 0, 24, 330, 0.1))    # along the edge that meets the other half
    picture.lay(braid, rgb("#F6CB73"), round=8, height=0.6, shadow=0.5)
    picture.save(folder / "curtain.png")
    (folder / "backdrops.json").write_text(json.dumps(LAYOUT, indent=1) + "\n")
