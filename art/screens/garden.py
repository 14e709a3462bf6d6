"""The garden before the house, in the evening: a lawn with its path, and what stands beside that."""
import numpy as np
from studio.colours import CORAL, CREAM, MUSTARD, ROSE, darker, lighter
from studio.cutout import common, cut, join, piece

LAWN, HEDGE, PATH, GLOW = "#4F5C84", "#3F4B78", "#A48FB4", "#FFD98C"


@piece(1720, 400, pixels=0.59, bleeds=True)
def lawn(p):
    """Its path begins at the door, and comes towards whoever looks."""
    x = np.linspace(-900, 900, 15)
    ground = p.polygon(np.concatenate([np.stack([x, -168 + 10 * np.sin(x / 130)], 1), [(960, 300), (-960, 300)]]), 40)
    p.felt(ground, LAWN, round=12, fibres=0.1)
    for y, reach in ((-120, 90), (-20, 130), (100, 190)):
        p.ink(common(ground, p.softened(p.oval(0, y, 3.2 * reach, reach * 0.6), 40)), "#8C86A8", 0.3)
    path = p.polygon([(-46, -174), (46, -174), (120, -60), (250, 210), (-250, 210), (-120, -60)], 26)
    p.felt(common(path, ground), PATH, round=8, fibres=0.07)
    chance = np.random.default_rng(4)
    for row in range(6):
        y, half = -140 + 52 * row + 4 * row * row, 34 + 27 * row
        for side in (-1, 0, 1):
            stone = p.oval(side * half * 0.82 + (row % 2 - 0.5) * half * 0.4, y, half * 0.33, 8 + 3.4 * row)
            p.felt(common(stone, p.grown(path, -8)), lighter(PATH, 0.12 + 0.12 * chance.random()), round=5, shadow=0.35)
    for x, y, size in chance.random((60, 3)) * (1680, 300, 1) - (840, 140, 0):
        if abs(x) > 170 + 0.7 * (y + 140):
            blade = p.line([(x - 5, y - 9), (x, y), (x + 5, y - 11)], 2.4)
            p.ink(blade, lighter(LAWN, 0.22), 0.5 + 0.4 * size)


def _flower(p, x, y, size, colour):
    p.felt(p.line([(x, y), (x + 3, min(y + size * 2.4, 92))], 4, smooth=True), "#6E8F84", round=1.6)
    petals = [p.oval(x + size * 0.62 * np.cos(a), y + size * 0.62 * np.sin(a), size * 0.46)
              for a in np.arange(5) * 2 * np.pi / 5 - np.pi / 2]
    p.felt(join(*petals), colour, round=4)
    p.felt(p.oval(x, y, size * 0.34), MUSTARD, round=3)


@piece(390, 250)
def flowers(p):
    """A bed beside the path."""
    bush = join(p.oval(-104, 52, 66, 50), p.oval(-22, 40, 74, 62), p.oval(74, 54, 78, 48), p.box(-8, 82, 300, 34, 16))
    p.felt(bush, HEDGE, round=14, fibres=0.09)
    for x, y, size, colour in ((-122, 8, 24, ROSE), (-62, -34, 30, CORAL), (4, 2, 25, CREAM), (54, -30, 28, "#C9B4E6"),
                               (112, 16, 24, CORAL), (-92, 58, 19, "#C9B4E6"), (34, 54, 20, ROSE)):
        _flower(p, x, y, size, colour)
    p.ground(0.25, 1, 3, 3)


@piece(120, 250, bleeds=True)
def lantern(p):
    """Somebody expects visitors."""
    p.ink(p.softened(p.oval(0, -58, 46), 11), GLOW, 0.5)
    p.wood(p.box(0, 46, 14, 146, 5), "#6F5A86", upright=True)
    p.wood(p.box(0, 116, 46, 12, 5), "#6F5A86")
    p.glaze(p.polygon([(-22, -88), (22, -88), (28, -26), (-28, -26)], 8), "#FFE9B0", round=12)
    glass = cut(p.polygon([(-26, -90), (26, -90), (33, -22), (-33, -22)], 8),
                p.polygon([(-19, -84), (19, -84), (25, -30), (-25, -30)], 6))
    p.felt(join(glass, p.box(0, -56, 4, 64, 1)), "#6F5A86", round=3)
    p.wood(p.polygon([(0, -118), (38, -86), (-38, -86)], 7), darker(CORAL, 0.15))
