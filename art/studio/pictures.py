"""Flat pictures: prints, wood, paper and cloth, drawn by code. Arrays are sRGB 0..1, bottom row first
(as texture coordinates count). Needs no Blender."""
import math
import os
import subprocess
import numpy as np
from PIL import Image, ImageDraw
from scipy import ndimage
from .colours import rgb
from .maths import mix, normalised, smooth_step, vec

SUPERSAMPLING = 4


def save_png(path, picture, small=False):
    """small: a palette picture, about half the size with no visible loss."""
    values = (np.clip(picture, 0, 1) * 255 + 0.5).astype(np.uint8)[::-1]
    temporary = f"{path}.{os.getpid()}.tmp"          # whole or not at all: builds run side by side
    Image.fromarray(values).save(temporary, "PNG", optimize=True)
    if small:
        quantise(temporary, temporary)
    os.replace(temporary, path)
    return str(path)


def quantise(source, path, speed=3):
    """A palette instead of true colours. One thread, so that the same picture always gives the same bytes."""
    subprocess.run(["pngquant", "--force", "--speed", str(speed), "--quality", "70-98", "--output", str(path),
                    str(source)],
                   check=True, env={**os.environ, "OMP_NUM_THREADS": "1"})


class Tile:
    """Anti-aliased drawing on a tile that wraps round; coordinates 0..1, y up."""

    def __init__(self, width, height, ground):
        self.width, self.height = width, height
        self.image = Image.new("RGB", (width * SUPERSAMPLING, height * SUPERSAMPLING), ground)
        self.pen = ImageDraw.Draw(self.image)

    def polygon(self, points, colour):
        points = np.asarray(points, float)
        size = vec(self.width, self.height) * SUPERSAMPLING
        for shift_x in (-1, 0, 1):
            for shift_y in (-1, 0, 1):
                q = (points + vec(shift_x, shift_y)) * size
                q[:, 1] = size[1] - q[:, 1]
                if (q.max(0) >= 0).all() and (q.min(0) <= size).all():
                    self.pen.polygon([tuple(point) for point in q], fill=colour)

    def ellipse(self, x, y, a, b, colour, degrees=0, corners=40):
        t = np.linspace(0, 2 * np.pi, corners, endpoint=False)
        self.polygon(_turned(x, y, a * np.cos(t), b * np.sin(t), degrees), colour)

    def line(self, points, width, colour):
        for (x0, y0), (x1, y1) in zip(points, points[1:]):
            length = math.hypot(x1 - x0, y1 - y0) or 1e-9
            nx, ny = -(y1 - y0) / length * width / 2, (x1 - x0) / length * width / 2
            self.polygon([(x0 + nx, y0 + ny), (x1 + nx, y1 + ny), (x1 - nx, y1 - ny), (x0 - nx, y0 - ny)], colour)
            self.ellipse(x1, y1, width / 2, width / 2, colour, corners=12)
        self.ellipse(*points[0], width / 2, width / 2, colour, corners=12)

    def flower(self, x, y, size, colour, middle, petals=5, degrees=0):
        for i in range(petals):
            turn = degrees + i * 360 / petals
            a = math.radians(turn)
            self.ellipse(x + size * 0.58 * math.cos(a), y + size * 0.58 * math.sin(a), size * 0.44, size * 0.36, colour,
                         turn)
        self.ellipse(x, y, size * 0.28, size * 0.28, middle)

    def leaf(self, x, y, size, colour, degrees=0):
        t = np.linspace(-1, 1, 14)
        along = np.concatenate([t, t[::-1]]) * size
        across = np.concatenate([1 - t * t, -(1 - t[::-1]**2)]) * size * 0.42
        self.polygon(_turned(x, y, along, across, degrees), colour)

    def berry(self, x, y, size, degrees=0, colour="#D9504F", leaves="#6F9A5B", seeds="#F9DDA4"):
        def place(u, v):
            return _turned(x, y, np.asarray(u, float) * size, np.asarray(v, float) * size, degrees)

        t = np.linspace(0, 2 * np.pi, 48, endpoint=False)
        u, v = np.cos(t) * (0.80 + 0.16 * np.sin(t)) * 0.88, np.sin(t) * 0.92
        self.polygon(place(u * (1 - 0.18 * np.maximum(-v, 0)), v), colour)
        for a, b in ((-.32, .2), (.32, .2), (0, 0), (-.3, -.25), (.3, -.25), (0, -.52), (0, .42)):
            self.polygon(place([a - .05, a, a + .05, a], [b, b + .09, b, b - .09]), seeds)
        for i in range(5):
            a = math.radians(90 + (i - 2) * 44)
            (px, py), = place([0.42 * math.cos(a)], [0.80 + 0.13 * math.sin(a)])
            self.leaf(px, py, size * 0.36, leaves, degrees + 90 + (i - 2) * 44)

    def picture(self):
        return np.asarray(self.image.resize((self.width, self.height), Image.LANCZOS), float)[::-1] / 255


def _turned(x, y, u, v, degrees):
    c, s = math.cos(math.radians(degrees)), math.sin(math.radians(degrees))
    return np.stack([x + u * c - v * s, y + u * s + v * c], 1)


def _blurred_noise(random, shape, blur):
    """Wrapping noise with mean 0 and deviation 1."""
    n = ndimage.gaussian_filter(random.random(shape), blur, mode="wrap")
    return (n - n.mean()) / n.std()


def woven(picture, strength=0.045):
    """Adds threads and a soft mottling to a print."""
    shape, random = picture.shape[:2], np.random.default_rng(5)
    threads = _blurred_noise(random, shape, (0.6, 3)) + _blurred_noise(random, shape, (3, 0.6))
    mottling = _blurred_noise(random, shape, 14)
    return np.clip(picture * (1 + strength * 0.35 * threads + 0.018 * mottling)[..., None], 0, 1)


def paper(picture, strength=0.02):
    """Adds the fine tooth of wallpaper."""
    tooth = _blurred_noise(np.random.default_rng(1), picture.shape[:2], 1)
    return np.clip(picture * (1 + strength * tooth)[..., None], 0, 1)


def wood(width, height, base, dark, planks=1, figure=1.0, seed=1, gap=0.012, variety=0.06):
    """Tiling boards along u, with staggered joints when there are several. figure: strength of the grain."""
    random = np.random.default_rng(seed)
    shape = (height, width)
    y, x = np.mgrid[0:height, 0:width]
    plank_height = height / planks
    plank, v = (y / plank_height).astype(int), (y % plank_height) / plank_height
    offset = random.random(planks)[plank]
    warp = _blurred_noise(random, shape, (height / 16, width / 5))
    fine = _blurred_noise(random, shape, (0.7, width / 14))
    broad = _blurred_noise(random, shape, (2.5, width / 9))
    rings = np.sin(2 * np.pi * (v * (2.2 if planks > 1 else 5) + offset * 7 + warp * 0.42))
    grain = np.clip(0.30 + 0.20 * rings + 0.13 * fine + 0.16 * broad, 0, 1) * figure
    colour = mix(np.ones((*shape, 1)) * rgb(base), np.ones((*shape, 1)) * rgb(dark), grain * 0.75)
    colour = colour * (1 + variety * (random.random(planks)[plank] * 2 - 1))[..., None]
    if planks > 1:
        edge = np.minimum(v, 1 - v)
        colour = colour * (1 - 0.50 * smooth_step(gap * 1.6, gap * 0.4,
                                                  edge) - 0.10 * smooth_step(gap * 6, gap, edge))[..., None]
        joint = (x / width + offset) % 1
        joint = np.minimum(joint, 1 - joint) * width / plank_height
        colour = colour * (1 - 0.45 * smooth_step(gap * 1.4, gap * 0.4, joint))[..., None]
    return np.clip(colour, 0, 1)


def relief(height, strength):
    """A height picture -> normal map."""
    dx = (np.roll(height, -1, 1) - np.roll(height, 1, 1)) * strength
    dy = (np.roll(height, -1, 0) - np.roll(height, 1, 0)) * strength
    return normalised(np.stack([-dx, -dy, np.ones_like(height)], -1)) * 0.5 + 0.5
