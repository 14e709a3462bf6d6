"""The maker's other games, as its server shows them: for each an icon, a picture, and a film that loops. None of them
exists. Writes them into ../prod, or only those whose names contain a word:  games.py [WORD...]"""
import subprocess
import sys
import tempfile
from pathlib import Path

sys.path[:0] = [str(Path(__file__).parent), str(Path(__file__).parents[4] / "art")]
import numpy as np
from PIL import Image
import cast
from studio.colours import CREAM, MUSTARD, darker, lighter, rgb
from studio.cutout import BROWN, RED, TEAL, VIOLET, Picture, common, cut, join, save
from studio.outlines import star_points

FOLDER = Path(__file__).parents[1] / "prod"
WIDTH, HEIGHT = 512, 288            # of picture and film, in units; the middle is (0, 0)
SECONDS, RATE = 6, 15
GAMES = {}


def game(code, still, icons, sizes=(360,)):
    """play(stage, t) puts a game's figures onto its stage; t runs from 0 to 1, and what is there at 1 is there at 0.
    still: the moment of the picture; icons: name, colour, and figures with x, y, size, turn; sizes: of films."""
    def declare(play):
        GAMES[code] = (play, still, icons, sizes)
        return play
    return declare


def wave(t, times=1, late=0.0):
    return np.sin(2 * np.pi * (times * t - late))


def hop(t, times=1, late=0.0):
    """0 on the ground, 1 in the air."""
    return abs(np.sin(np.pi * (times * t - late)))


class Stage:
    def __init__(self, ground, pixels):
        self.pixels = pixels
        self.image = _ground(ground, pixels).copy()

    def put(self, figure, x, y, size=1.0, turn=0.0, tall=1.0):
        """x, y: where the figure's middle is. tall: stretched in height, and narrower for it."""
        picture = _scaled(figure, size * self.pixels / cast.PIXELS)
        angle = np.radians(turn)
        grow = np.array([[np.cos(angle) / tall ** 0.5, -np.sin(angle) * tall],
                         [np.sin(angle) / tall ** 0.5, np.cos(angle) * tall]])
        back = np.linalg.inv(grow)
        middle = np.array([x, y]) * self.pixels + np.array(self.image.size) / 2
        reach = int(np.hypot(*picture.size) * max(tall, 1 / tall) / 2) + 2
        corner = np.floor(middle - reach).astype(int)
        offset = np.array(picture.size) / 2 - back @ (middle - corner)
        rows = (*back[0], offset[0], *back[1], offset[1])
        moved = picture.transform((2 * reach, 2 * reach), Image.AFFINE, rows, Image.BICUBIC)
        left, top = np.maximum(-corner, 0)
        if left < 2 * reach and top < 2 * reach:
            self.image.alpha_composite(moved, tuple(int(v) for v in np.maximum(corner, 0)), (int(left), int(top)))


SCALED, GROUNDS = {}, {}


def _scaled(figure, factor):
    """Premultiplied while it shrinks, or dark seams would show."""
    key = figure.draw, round(factor, 3)
    if key not in SCALED:
        image = figure()
        size = [max(round(length * factor), 1) for length in image.size]
        SCALED[key] = image.convert("RGBa").resize(size, Image.LANCZOS).convert("RGBA")
    return SCALED[key]


def _ground(draw, pixels):
    if (draw, pixels) not in GROUNDS:
        if draw not in GROUNDS:
            picture = Picture(WIDTH, HEIGHT, 2, bleeds=True)
            draw(picture)
            GROUNDS[draw] = picture.image().convert("RGBA")
        size = round(WIDTH * pixels), round(HEIGHT * pixels)
        GROUNDS[draw, pixels] = GROUNDS[draw].resize(size, Image.LANCZOS)
    return GROUNDS[draw, pixels]


def sky(p, top, low):
    down = np.linspace(0, 1, p.size[0])[:, None, None]
    paint = (rgb(top) * (1 - down) + rgb(low) * down) * np.ones(p.size + (1,))
    p.lay(np.ones(p.size, np.float32), paint, round=1, height=0, shadow=0)


def hill(p, y, colour, bend=14, late=0.0):
    x = np.linspace(-300, 300, 9)
    ridge = np.concatenate([np.stack([x, y + bend * np.sin(x / 90 + late)], 1), [(310, 200), (-310, 200)]])
    p.felt(p.polygon(ridge, 30), colour, round=10, fibres=0.08, shadow=0.35)


# ---- Puddle Post: snails bring letters ----

def meadow(p):
    sky(p, "#A9CBDD", "#E4EEE4")
    hill(p, 6, "#B7D6B4")
    hill(p, 42, "#98C59A", late=2)
    hill(p, 78, "#7FB586", 6, 4)
    for x, y, across in ((-150, 122, 78), (96, 112, 92), (214, 134, 40)):
        p.felt(p.oval(x, y, across + 5, across * 0.2 + 4), "#6C9F75", round=4, shadow=0.2)
        p.glaze(p.oval(x, y, across, across * 0.2), "#8EC3DE", round=6, shadow=0)


@game("PUD", 0.40, {"Snail": ("#8DBEDB", [(cast.snail, 2, 4, 0.60, 0)]),
                    "Letter": ("#F2C263", [(cast.post, 0, 6, 0.86, 0), (cast.drop, -30, -34, 0.62, 12),
                                           (cast.drop, 32, -32, 0.45, -10)])})
def puddle_post(stage, t):
    for x, late, size in ((-190, 0, 1), (60, 0.3, 0.8)):
        stage.put(cast.far_cloud, x + 12 * wave(t, 1, late), -106, size)
    stage.put(cast.letterbox, 176, 18 - 3 * hop(t, 2), 1.2, 3 * wave(t, 2))
    crawl = wave(t, 3)
    stage.put(cast.snail, -62 + 22 * wave(t), 38, 1.25, 0, 1 + 0.035 * crawl)
    for number in range(9):
        fall = (t * 3 + number * 0.37) % 1
        stage.put(cast.drop, -236 + 59 * number, -170 + 300 * fall, 0.34)
    for x, size in ((-226, 1.0), (232, 0.9), (118, 0.6)):
        stage.put(cast.blade, x, 92, size, 5 * wave(t, 2, x / 300))


# ---- Beetle Garage: tiny cars get new wheels ----

def garage(p):
    p.wood(p.box(0, 0, 560, 320, 1), "#E9C795", round=2, upright=True)
    for x in range(-256, 257, 64):
        p.ink(p.box(x, -20, 2.5, 330, 1), "#B98A58", 0.6)
    window = p.box(-150, -64, 118, 84, 12)
    p.wood(window, "#A8744A", round=6)
    p.glaze(p.grown(window, -9), "#BFE3EE", round=4)
    p.wood(join(p.box(-150, -64, 6, 74, 1), p.box(-150, -64, 106, 6, 1)), "#A8744A", round=2)
    p.wood(p.box(118, -92, 204, 13, 4), "#A8744A", round=4)
    for x, colour in ((42, RED), (80, TEAL), (118, MUSTARD), (156, VIOLET), (194, "#8FCBB0")):
        p.felt(p.box(x, -116, 27, 36, 6), colour, round=6)
        p.felt(p.box(x, -134, 19, 8, 3), CREAM, round=3)
    p.felt(p.box(0, 118, 560, 90, 4), "#8FA9B2", round=5, fibres=0.07)
    for x in range(-240, 250, 80):
        p.ink(p.polygon([(x, 76), (x + 30, 76), (x + 18, 86), (x - 12, 86)], 1), MUSTARD)


@game("BEE", 0.70, {"": ("#8FCBB0", [(cast.car, 4, -4, 0.60, 0), (cast.wheel, -17, 20, 0.62, 0),
                               (cast.wheel, 26, 20, 0.62, 0)])})
def beetle_garage(stage, t):
    lift = 11 * hop(t, 2)
    stage.put(cast.car, -52, 30 - lift, 1.45, 1.6 * wave(t, 2))
    for x in (-108, 2):
        stage.put(cast.wheel, x, 86 - lift * 0.8, 1.2, 720 * t)
    stage.put(cast.mechanic, 130, 42 - 5 * hop(t, 4), 1.12, 4 * wave(t, 2))
    roll = (t + 0.55) % 1
    stage.put(cast.wheel, 300 - 600 * roll, 120, 0.85, -1440 * roll)


# ---- Moon Laundry: clouds are washed and hung up ----

def night(p):
    sky(p, "#4A4F86", "#A987A8")
    chance = np.random.default_rng(4)
    for x, y, size in chance.random((34, 3)) * (500, 190, 1) - (250, 140, 0):
        p.ink(p.polygon(star_points(4, 3 + 5 * size, 0.36, x, y), 1), "#FFF1C9", 0.5 + 0.5 * size)
    hill(p, 104, "#6A5F98", 8)
    p.wood(join(p.box(-236, 20, 11, 230, 4), p.box(242, 20, 11, 230, 4)), "#A8744A", upright=True, round=4)


@game("MLN", 0.0, {"": ("#6C6AA6", [(cast.moon, 0, 2, 0.54, 0)])}, (180, 360))
def moon_laundry(stage, t):
    stage.put(cast.moon, 150, 66 + 4 * wave(t), 0.80, 3 * wave(t))
    stage.put(LINE, 0, -87, 1)
    for number, cloud in enumerate((cast.clean_cloud, cast.pink_cloud, cast.blue_cloud)):
        x, y, swing = -178 + 124 * number, -83 + (0, 7, 3)[number], 5 * wave(t, 2, number * 0.22)
        stage.put(cloud, x - swing * 0.7, y + 39, 0.9, swing)
        for side in (-27, 27):
            stage.put(cast.peg, x + side - swing * 0.25, y + 8 + side * swing * 0.012, 0.8, swing)
    stage.put(cast.tub, -86, 96, 1.15, 1.2 * wave(t, 4))
    for number in range(7):
        rise = (t * 2 + number / 7) % 1
        size = 0.7 * np.sin(np.pi * rise) * (0.6 + 0.1 * (number % 3))
        if size > 0.05:
            x = -142 + 19 * number + 9 * wave(rise, 1, number / 3)
            stage.put(cast.bubble, x, 62 - 96 * rise, round(size * 16) / 16 or 0.06)


@cast.figure(470, 50)
def LINE(p):
    p.felt(p.line([(-232, -12), (-110, -1), (0, 3), (110, -1), (232, -12)], 3.4, smooth=True), CREAM, round=1.6)


# ---- Sock Library: lost socks tell stories ----

def library(p):
    p.felt(p.box(0, 0, 560, 320, 1), "#D9B7C4", round=2, fibres=0.06)
    chance = np.random.default_rng(9)
    colours = (RED, TEAL, MUSTARD, VIOLET, "#8FCBB0", "#E9875F", "#8DBEDB", CREAM)
    for y in (-66, 16):
        x = -252
        while x < 250:
            width, height = 12 + 12 * chance.random(), 42 + 18 * chance.random()
            colour = colours[chance.integers(len(colours))]
            p.felt(p.box(x + width / 2, y - height / 2, width - 1, height, 3), colour, round=3)
            p.ink(p.box(x + width / 2, y - height * 0.72, width - 5, 3, 1), lighter(colour, 0.6))
            x += width + (26 if chance.random() < 0.12 else 0.4)
        p.wood(p.box(0, y + 6, 560, 13, 3), "#B07C4A", round=4)
    p.felt(p.box(0, 120, 560, 96, 3), "#8C6FA0", round=5)
    p.felt(p.oval(0, 112, 216, 24), "#F2C9A8", seam=CREAM, inset=5, round=5)


@game("SOK", 0.1, {"": ("#B7A3DB", [(cast.red_sock, -3, -8, 0.72, -6), (cast.book, 0, 34, 0.62, 0)])})
def sock_library(stage, t):
    for number, (sock, x) in enumerate(((cast.blue_sock, -146), (cast.red_sock, 0), (cast.green_sock, 146))):
        late = number / 3
        stage.put(sock, x, 40 - 9 * hop(t, 3, late), 1.16, 4 * wave(t, 3, late), 1 + 0.03 * wave(t, 6, late))
    stage.put(cast.book, -2, 104 - 4 * hop(t, 3, 1 / 3), 0.95)


# ---- Button Band: buttons play music ----

def sewing_box(p):
    sky(p, "#5B5088", "#8C6FA0")
    for x, colour in ((-120, "#FFE9A0"), (0, "#FFD0C0"), (120, "#C9E9F4")):
        light = p.polygon([(x - 12, -150), (x + 12, -150), (x * 1.2 + 84, 108), (x * 1.2 - 84, 108)], 4)
        p.ink(p.softened(light, 7), colour, 0.27)
    p.wood(p.box(0, 122, 560, 72, 4), "#C68E55", round=5)
    for side in (-1, 1):
        for fold in range(3):
            p.felt(p.box(side * (250 - 26 * fold), -10, 34, 300, 12), darker("#E2706A", 0.07 * (2 - fold)), round=9)
    for x in range(-260, 261, 52):
        p.felt(p.oval(x, -142, 34, 30), "#E2706A", round=7)
        p.sew([(x + 27 * np.cos(a), -142 + 23 * np.sin(a)) for a in np.linspace(0.5, 2.6, 12)], "#F6CB73")


@game("BAN", 0.10, {"": ("#5F92B5", [(cast.yellow_button, 0, 2, 0.80, 0), (cast.note, 33, -32, 0.52, 10)])})
def button_band(stage, t):
    stage.put(cast.red_button, -134, 12 - 10 * hop(t, 6), 1.06, 9 * wave(t, 3))
    stage.put(cast.drum, -134, 76, 1.06, 0, 1 - 0.05 * hop(t, 6, 0.5))
    stage.put(cast.yellow_button, 0, 22 - 17 * hop(t, 6, 0.25), 1.36, 12 * wave(t, 3, 0.2))
    stage.put(cast.blue_button, 134, 18 - 10 * hop(t, 6, 0.5), 1.06, -9 * wave(t, 3))
    stage.put(cast.guitar, 142, 66 - 8 * hop(t, 6, 0.5), 0.94, 58 + 5 * wave(t, 6))
    for number in range(5):
        rise = (t * 2 + number / 5) % 1
        stage.put(cast.note, -150 + 75 * number + 14 * wave(rise, 1, number / 4), -24 - 92 * rise,
                  round(0.62 * np.sin(np.pi * rise) * 16) / 16 + 0.02, 14 * wave(rise))


# ---- Acorn Balloon: a squirrel travels ----

def country(p):
    sky(p, "#8CC8E6", "#FDEBCB")
    hill(p, 88, "#B5D9B0", 12)
    hill(p, 112, "#8FC292", 9, 3)
    for x, y, size in ((-206, 78, 1.0), (-170, 92, 0.7), (204, 84, 0.9)):
        p.felt(p.box(x, y + 14 * size, 6 * size, 24 * size, 2), BROWN, round=2)
        p.felt(p.oval(x, y - 8 * size, 15 * size, 19 * size), "#6FA878", round=8)


@game("AAB", 0.2, {"": ("#E9875F", [(cast.squirrel, -3, 4, 0.62, 0)])})
def acorn_balloon(stage, t):
    for number, (y, size) in enumerate(((-96, 1.2), (-24, 0.9), (44, 1.3))):
        stage.put(cast.far_cloud, 330 - 660 * ((t + 0.38 * number + 0.1) % 1), y, size)
    x, y, swing = 10 * wave(t), 6 * wave(t, 2), 3 * wave(t, 1, 0.2)
    stage.put(cast.balloon, x, y - 56, 0.78, swing)
    for side in (-1, 1):
        stage.put(ROPE, x + side * 28 - swing * 1.1, y + 57, 1, swing - side * 9)
    stage.put(cast.squirrel, x - swing * 1.6, y + 82, 0.66, swing * 1.5)


@cast.figure(14, 110)
def ROPE(p):
    p.felt(p.line([(0, -47), (0, 47)], 2.2), "#8F5E3C", round=1)


# ---- What is written ----

def icon(colour, figures):
    """A felt patch. What matters lies within a circle, since the round button shows no more of it."""
    patch = Picture(128, 128, 2, bleeds=True)
    patch.felt(patch.box(0, 0, 126, 126, 25), colour, seam=CREAM, inset=5, round=7)
    patch.ink(patch.softened(patch.oval(0, 0, 34), 12), lighter(colour, 0.5), 0.6)
    stage = Stage.__new__(Stage)
    stage.pixels, stage.image = 2, patch.image().convert("RGBA")
    for figure, x, y, size, turn in figures:
        stage.put(figure, x, y, size, turn)
    return stage.image


def film(play, ground, height, path):
    with tempfile.TemporaryDirectory() as folder:
        for number in range(SECONDS * RATE):
            stage = Stage(ground, height / HEIGHT)
            play(stage, number / (SECONDS * RATE))
            stage.image.convert("RGB").save(f"{folder}/{number:03}.png", compress_level=1)
        subprocess.run(["ffmpeg", "-v", "error", "-y", "-framerate", str(RATE), "-i", f"{folder}/%03d.png",
                        "-c:v", "libvpx-vp9", "-pix_fmt", "yuv420p", "-b:v", "0", "-crf", "38", "-cpu-used", "3",
                        "-threads", "1", "-fflags", "+bitexact", "-flags", "+bitexact", path], check=True)


GROUND = {"PUD": meadow, "BEE": garage, "MLN": night, "SOK": library, "BAN": sewing_box, "AAB": country}

if __name__ == "__main__":
    FOLDER.mkdir(exist_ok=True)
    for code, (play, still, icons, sizes) in GAMES.items():
        if sys.argv[1:] and not any(word in code for word in sys.argv[1:]):
            continue
        for name, (colour, figures) in icons.items():
            save(icon(colour, figures), FOLDER / f"{code}_Icon_{name + '_' if name else ''}1.png")
        stage = Stage(GROUND[code], 2)
        play(stage, still)
        stage.image.convert("RGB").save(FOLDER / f"{code}_Picture_1.jpg", quality=84, optimize=True)
        for height in sizes:
            film(play, GROUND[code], height, FOLDER / f"{code}_Film_{height}.webm")
