"""What the television shows. Four channels of eight pictures each, which go round, and three stills. Their names give
their order."""
import functools
import numpy as np
from PIL import Image
from studio.colours import CREAM, CORAL, MUSTARD
from studio.cutout import (BLUE, BROWN, GREEN, INK, ORANGE, PINK, RED, STEEL, TEAL, VIOLET, Picture, common, cut,
                           join, save)
from studio.outlines import star_points
from studio.paths import ASSETS
from studio.recipe import files

WIDTH, HEIGHT, MOMENTS = 128, 96, 8                         # units, of which each has two pixels
DOLLS = ("velvetine", "fangor", "stonar", "boltessa", "howlina", "glacia", "tidelle", "osiria")


def screen():
    return Picture(WIDTH, HEIGHT, 2, bleeds=True)


def keep(picture, path):
    picture.save(path)
    path.with_name(path.name + ".import.json").write_text('{"Wrap": "Clamp"}\n')


def channel(draw):
    """draw(picture, turn) makes one moment; turn goes from 0 to 1 and begins anew."""
    @functools.wraps(draw)
    def write(folder):
        for moment in range(MOMENTS):
            picture = screen()
            draw(picture, moment / MOMENTS)
            keep(picture, folder / f"{draw.__name__}_{moment + 1}.png")
    files(write)
    return draw


def still(draw):
    @functools.wraps(draw)
    def write(folder):
        picture = screen()
        draw(picture)
        keep(picture, folder / f"{draw.__name__}.png")
    files(write)
    return draw


def wave(turn, shift=0.0):
    return np.sin(2 * np.pi * (turn + shift))


def backdrop(p, colour):
    p.felt(p.box(0, 0, WIDTH + 20, HEIGHT + 20), colour, shadow=0, fibres=.07)


def eyes(p, x, y, apart, size=3.4, mirror=1):
    for side in (-1, 1):
        p.ink(p.oval(x + side * apart, y, size, size * 1.15), INK)
        p.ink(p.oval(x + side * apart - size * .3 * mirror, y - size * .4, size * .35), CREAM)


@channel
def fish(p, turn):
    backdrop(p, "#8FD0DF")
    p.felt(p.blob([(-80, 38), (-40, 31), (0, 36), (40, 30), (80, 37), (80, 70), (-80, 70)]), "#F0D9A0", shadow=.3)
    for x, tall, colour in ((-50, 40, GREEN), (-40, 26, "#7DB582"), (52, 34, GREEN)):
        sway = 5 * wave(turn, x / 60)
        p.felt(p.line([(x, 42), (x + sway * .4, 42 - tall / 2), (x + sway, 42 - tall)], 7, smooth=True), colour)
    tail = 7 * wave(turn)
    y = 3 * wave(turn, .25)
    p.felt(p.polygon([(22, y), (44, y - 16 + tail), (47, y + tail), (44, y + 16 + tail)], 5), MUSTARD)
    p.felt(p.polygon([(-12, y - 16), (6, y - 32), (16, y - 14)], 6), MUSTARD)
    p.felt(p.oval(-2, y, 31, 22), PINK, round=9)
    for x, up, size in ((10, -8, 4.5), (17, 4, 3.6), (4, 9, 3.4), (1, -13, 3)):
        p.felt(p.oval(x, y + up, size), CREAM, shadow=.08)
    p.felt(p.polygon([(-2, y + 5), (10, y + 16 + 3 * wave(turn, .4)), (8, y + 3)], 3), MUSTARD)
    p.ink(p.oval(-19, y - 5, 4.2, 4.8), INK)
    p.ink(p.oval(-20.4, y - 7, 1.5), CREAM)
    p.ink(p.arc(-25, y + 3, 5, 20, 110, 2), INK)
    for number in range(4):
        rise = (turn + number / 4) % 1
        p.ink(p.oval(-42 + 3 * wave(rise, number * .3), 8 - 50 * rise, 2 + 2 * rise), "#E9FBFF", .9 * (1 - rise * .5))


def snail(p, x, y, shell, stretch):
    p.felt(join(p.blob([(x - 22 - stretch, y + 13), (x - 20 - stretch, y + 5), (x, y + 3), (x + 18, y + 4),
                        (x + 24 + stretch, y - 8), (x + 33 + stretch, y - 7), (x + 33 + stretch, y + 6),
                        (x + 26 + stretch, y + 13)]),
                p.line([(x + 27 + stretch, y - 6), (x + 24 + stretch, y - 19)], 3),
                p.line([(x + 31 + stretch, y - 6), (x + 35 + stretch, y - 18)], 3)), "#F4CF9C", round=5)
    p.felt(p.oval(x - 1, y - 5, 18, 17), shell, round=8)
    p.ink(p.line([(x + 8, y - 2), (x + 3, y + 5), (x - 8, y + 2), (x - 9, y - 9), (x, y - 14), (x + 6, y - 7),
                  (x, y - 4)], 2.6, smooth=True), CREAM, .85)
    for dx in (24, 35):
        p.ink(p.oval(x + dx + stretch, y - 20, 2.6), INK)
    p.ink(p.arc(x + 29 + stretch, y - 2, 3.4, 20, 150, 1.6), INK)


@channel
def snails(p, turn):
    """Neck and neck."""
    backdrop(p, "#BFE3EE")
    p.felt(p.box(0, 34, 200, 76, 2), "#9CCB8B")
    for number in range(-1, 6):                              # what stands beside the track runs past
        x = -64 + (number - turn) * 32
        p.felt(p.box(x, -10, 5, 20, 2), CREAM)
    p.felt(p.box(0, -12, 200, 4, 1), CREAM, shadow=.2)
    for number in range(-1, 6):
        p.felt(p.box(-50 + (number - turn) * 32, 20, 12, 3, 1), "#E7F3D5", shadow=0)
    snail(p, -16 + 3 * wave(turn), 4, PINK, 3 * wave(turn, .25))
    snail(p, 2 - 3 * wave(turn), 34, TEAL, 3 * wave(turn, .75))


@channel
def rocket(p, turn):
    backdrop(p, "#3B3F73")
    for number, (x, y, size) in enumerate(((-52, 0, 5), (-34, 40, 3.5), (48, 24, 5), (36, 66, 3.5), (-14, 78, 3), (56, 80, 4))):
        p.ink(p.polygon(star_points(4, size, .36, x, -58 + (y + 112 * turn) % 112), .5), "#FFF1C9", .95)
    p.felt(p.oval(46, -34, 15), MUSTARD, round=6)
    x, y = 2 * wave(turn, .25), 1.5 * wave(turn, .5)
    flame = 1 + .25 * wave(2 * turn)
    p.felt(p.blob([(x - 9, y + 22), (x, y + 22 + 22 * flame), (x + 9, y + 22)]), ORANGE, shadow=.2)
    p.felt(p.blob([(x - 5, y + 21), (x, y + 20 + 13 * flame), (x + 5, y + 21)]), MUSTARD, shadow=0)
    for side in (-1, 1):
        p.felt(p.polygon([(x + side * 9, y + 4), (x + side * 25, y + 20), (x + side * 23, y + 27), (x + side * 9, y + 20)], 4), RED)
    body = p.blob([(x, y - 38), (x + 13, y - 16), (x + 14, y + 8), (x + 9, y + 24), (x - 9, y + 24), (x - 14, y + 8),
                   (x - 13, y - 16)])
    p.felt(body, CREAM, round=7)
    p.felt(common(body, p.box(x, y - 34, 40, 24, 0)), RED, shadow=.1)
    p.felt(p.oval(x, y - 4, 9), STEEL)
    p.glaze(p.oval(x, y - 4, 6.6), "#8FD0DF", shadow=0)


@channel
def pancake(p, turn):
    """Up it goes, turns over, and is caught."""
    backdrop(p, "#F7DDB0")
    for x in (-48, -16, 16, 48):
        p.felt(p.box(x, -20, 29, 29, 4), "#FBEBD0", shadow=.08)
    high = np.sin(np.pi * turn)
    push = 4 * max(wave(turn, .9), 0)
    p.felt(p.line([(20, 35 - push), (64, 29 - push)], 8), BROWN)
    p.felt(p.box(-8, 36 - push, 62, 11, 5), "#5D5A68", round=5)
    p.felt(p.oval(-8, 31 - push, 31, 4), "#454350", shadow=.1)
    flat = abs(np.cos(np.pi * turn))
    y = 27 - push * (1 - high) - 52 * high
    p.felt(p.oval(-8, y, 25, 4 + 15 * (1 - flat) * (1 if .1 < turn < .9 else 0), turn=24 * wave(turn / 2)), "#E8A75A", round=6)
    p.felt(p.oval(-8, y - 1.5, 19, 2 + 12 * (1 - flat) * (1 if .1 < turn < .9 else 0), turn=24 * wave(turn / 2)), "#F6CB85",
           shadow=0)
    for side in (-1, 1):
        p.ink(p.line([(-8 + side * 37, 14), (-8 + side * 40, 2)], 2.4), CREAM, .9 * (1 - high))


@still
def asleep(p):
    """Its own face, with a nightcap of stars."""
    backdrop(p, "#4B4A78")
    for x, y, size in ((-48, -32, 6), (-26, -38, 3.5), (50, -12, 4), (24, -37, 3), (-54, 10, 3.5)):
        p.ink(p.polygon(star_points(4, size, .36, x, y), .5), "#FFF1C9", .9)
    p.felt(cut(p.oval(45, -32, 12), p.oval(51, -36, 11)), MUSTARD, round=4)
    for side in (-1, 1):
        p.ink(p.arc(side * 22, 2, 10, 20, 160, 3.6), CREAM)
        p.ink(p.oval(side * 36, 16, 7, 5), PINK, .55)
    p.ink(p.oval(0, 20, 4.5, 5.5), CREAM)


@still
def static(p):
    """Grains of all felts, as if somebody had shaken the box."""
    chance = np.random.default_rng(5)
    backdrop(p, "#B9A9A4")
    for colour in (CREAM, "#7D6F78", CORAL, TEAL, CREAM, "#6B5F6B", MUSTARD, VIOLET, CREAM):
        grains = [p.box(x, y, w, 4, 1) for x, y, w in chance.random((26, 3)) * (140, 104, 15) - (70, 52, -4)]
        p.felt(join(*grains), colour, shadow=.12)


@files
def friends(folder):
    """All eight, waving at whoever looks."""
    p = screen()
    backdrop(p, "#8FCBB0")
    for number in range(14):
        p.felt(p.oval(-64 + number % 7 * 21.5, -44 + number // 7 * 8, 4), (CORAL, MUSTARD, CREAM, BLUE)[number % 4], shadow=.2)
    picture = p.image().convert("RGBA")
    for number, name in enumerate(DOLLS):
        doll = Image.open(ASSETS / "dolls" / name / f"{name}.png").convert("RGBA")
        doll = doll.crop(doll.getbbox())
        tall = 118
        doll = doll.resize((round(doll.width * tall / doll.height), tall), Image.LANCZOS)
        row, column = divmod(number, 4)
        x, y = 35 + column * 62, 20 + row * 62
        picture.alpha_composite(doll, (max(x - doll.width // 2, 0), y)) if y + tall <= 2 * HEIGHT else \
            picture.alpha_composite(doll.crop((0, 0, doll.width, 2 * HEIGHT - y)), (max(x - doll.width // 2, 0), y))
    save(picture.convert("RGB"), folder / "friends.png")
    (folder / "friends.png.import.json").write_text('{"Wrap": "Clamp"}\n')
