"""Flat pictures cut from felt, wood and paper, lit from above left like everything in the toy world.

    picture = Picture(100, 100, pixels=1.92)
    moon = cut(picture.oval(0, 0, 40), picture.oval(18, -8, 34))
    picture.felt(moon, MUSTARD, seam=CREAM)
    picture.sticker()
    picture.save("moon.png")

Units: x to the right, y down, the middle of the picture is (0, 0). A shape is an array of coverage, 0 to 1, as large
as the picture while it is being made; join, cut and common combine shapes. Pieces are laid one on the other and throw
soft shadows on what lies below them.
"""
import functools
import json
import math
import subprocess
import cairo
import numpy as np
from PIL import Image
from scipy import ndimage
from .colours import CREAM, rgb
from .recipe import files

PICTOGRAM = 192          # pixels

# Strong felt colours for what must be seen at once; the soft ones are in colours.py
RED, ORANGE, GREEN, BLUE, VIOLET = "#DB5A5A", "#E9875F", "#5BA383", "#5A94C0", "#8C79C2"
PINK, TEAL, BROWN, STEEL, INK = "#E88BA2", "#4C969B", "#A9714B", "#9AA6AE", "#54424C"

FINE = 2                # pictures are made this much larger than they are saved
LIGHT = np.array([-0.46, -0.62, 0.636])     # where the light stands: left, above, before the picture
SHADE = np.array([0.36, 0.16, 0.13])        # what a shadow leaves of red, green and blue

# Soft felt for what lies behind a pictogram
FELT = {"cream": CREAM, "coral": "#F09A80", "mustard": "#F2C263", "mint": "#8FCBB0", "blue": "#8DBEDB", "lilac": "#B7A3DB",
        "rose": "#F2A9B5"}


def join(*shapes):
    return functools.reduce(np.maximum, shapes)


def cut(shape, *others):
    return shape * (1 - join(*others))


def common(*shapes):
    return functools.reduce(np.multiply, shapes)


def mirrored(shape):
    return np.maximum(shape, shape[:, ::-1])


def turned(points, degrees, middle=(0, 0)):
    c, s = math.cos(math.radians(degrees)), math.sin(math.radians(degrees))
    shifted = np.asarray(points, float) - middle
    return shifted @ np.array([[c, s], [-s, c]]) + middle


def ring(count, radius, start=-90, middle=(0, 0)):
    """Points on a circle, the first one at the top."""
    angle = np.radians(start + 360 * np.arange(count) / count)
    return np.stack([np.cos(angle), np.sin(angle)], 1) * np.reshape(radius, (-1, 1)) + middle


class Picture:
    def __init__(self, width, height, pixels=1.0, bleeds=False, stretch=None, seed=1):
        """width and height in units; pixels: how many pixels of the saved picture a unit has; bleeds: may be cut off.
        stretch=(side, above): between these borders, in units, the game stretches the picture to any size."""
        self.bleeds, self.stretch = bleeds, stretch
        self.width, self.height = width, height
        self.scale = pixels * FINE
        self.size = (round(height * pixels) * FINE, round(width * pixels) * FINE)
        self.colour = np.zeros(self.size + (3,), np.float32)
        self.alpha = np.zeros(self.size, np.float32)
        self.chance = np.random.default_rng(seed)
        self.roughness = self._roughness()

    def _roughness(self):
        """Texture fades where the picture is stretched, or it would be drawn out into streaks. The wider that part, the
        less it is stretched."""
        if not self.stretch:
            return 1
        rows, columns = (np.arange(length) / self.scale for length in self.size)
        down, across = (np.clip((border - np.minimum(at, at[-1] - at)) / (0.4 * border), 0, 1)
                        for at, border in ((rows, self.stretch[1]), (columns, self.stretch[0])))
        least = np.clip((self.width - 2 * self.stretch[0]) / 450, 0.1, 0.6)
        return (least + (1 - least) * down[:, None] * across).astype(np.float32)

    # Shapes

    def shape(self, draw):
        """draw gets a cairo context in units."""
        rows, columns = self.size
        surface = cairo.ImageSurface(cairo.FORMAT_A8, columns, rows)
        pen = cairo.Context(surface)
        pen.translate(columns / 2, rows / 2)
        pen.scale(self.scale, self.scale)
        pen.set_line_cap(cairo.LINE_CAP_ROUND)
        pen.set_line_join(cairo.LINE_JOIN_ROUND)
        draw(pen)
        surface.flush()
        stride = surface.get_stride()
        pixels = np.frombuffer(surface.get_data(), np.uint8).reshape(rows, stride)[:, :columns]
        return pixels.astype(np.float32) / 255

    def oval(self, x, y, across, down=None, turn=0):
        """across and down are radii."""
        def draw(pen):
            pen.translate(x, y)
            pen.rotate(math.radians(turn))
            pen.scale(across, down or across)
            pen.arc(0, 0, 1, 0, 2 * math.pi)
            pen.fill()
        return self.shape(draw)

    def box(self, x, y, width, height, corner=4, turn=0):
        """x, y: its middle."""
        w, h = width / 2, height / 2
        points = turned([(-w, -h), (w, -h), (w, h), (-w, h)], turn) + (x, y)
        return self.polygon(points, corner)

    def polygon(self, points, corner=3):
        """corner: how far before each corner the edge begins to bend; one number or one for each point."""
        return self.shape(lambda pen: (trace_polygon(pen, points, corner), pen.fill()))

    def blob(self, points):
        """A smooth outline through all points."""
        return self.shape(lambda pen: (trace_curve(pen, points, closed=True), pen.fill()))

    def line(self, points, width, smooth=False):
        def draw(pen):
            pen.set_line_width(width)
            if smooth:
                trace_curve(pen, points, closed=False)
            else:
                for point in points:
                    pen.line_to(*point)
            pen.stroke()
        return self.shape(draw)

    def arc(self, x, y, radius, start, end, width):
        """Clockwise from start to end, in degrees; 0 is to the right."""
        def draw(pen):
            pen.set_line_width(width)
            pen.arc(x, y, radius, math.radians(start), math.radians(end))
            pen.stroke()
        return self.shape(draw)

    def letters(self, text, size, x=0, y=0, turn=0, font="Quicksand"):
        """x, y: the middle of the letters as drawn."""
        def draw(pen):
            pen.select_font_face(font, cairo.FONT_SLANT_NORMAL, cairo.FONT_WEIGHT_BOLD)
            pen.set_font_size(size)
            left, top, width, height = pen.text_extents(text)[:4]
            pen.translate(x, y)
            pen.rotate(math.radians(turn))
            pen.move_to(-left - width / 2, -top - height / 2)
            pen.text_path(text)
            pen.fill()
        return self.shape(draw)

    def grown(self, shape, by):
        """The shape with its edge moved outwards (or inwards, if by is negative), corners rounded."""
        if by >= 0:
            distance = ndimage.distance_transform_edt(shape < 0.5)
            return np.clip(by * self.scale + 1 - distance, 0, 1).astype(np.float32)
        distance = ndimage.distance_transform_edt(shape >= 0.5)
        return np.clip(distance + by * self.scale, 0, 1).astype(np.float32)

    def softened(self, shape, by):
        return ndimage.gaussian_filter(shape, by * self.scale, mode="constant")

    def torn(self, shape, by=1.3):
        """With the wavy edge of handmade paper."""
        distance = ndimage.distance_transform_edt(shape >= 0.5) - ndimage.distance_transform_edt(shape < 0.5)
        wave = sum(share * spread(ndimage.gaussian_filter(self.chance.random(self.size), width * self.scale))
                   for share, width in ((1.0, 4.0), (0.45, 1.6)))
        return np.clip(distance + (wave - 1.2) * by * self.scale + 0.5, 0, 1).astype(np.float32)

    # Materials

    def felt(self, shape, colour, seam=None, inset=3.6, round=3.2, shadow=0.5, fibres=0.13):
        """seam: the colour of stitches that run along the edge, inset units from it."""
        paint = rgb(colour) * (1 + fibres * self._tile(felt_tile()))[..., None]
        self.lay(shape, paint, round=round, height=0.8, shadow=shadow)
        if seam:
            self.stitches(shape, seam, inset)

    def wood(self, shape, colour, round=4.0, upright=False, grain=1.0, shadow=0.5):
        tile = wood_tile()
        figure = self._tile(tile.T if upright else tile, along_grain=True)
        paint = rgb(colour) * (1 + 0.10 * grain * figure)[..., None]
        self.lay(shape, paint, round=round, height=1.0, shadow=shadow, gloss=0.22)

    def paper(self, shape, colour, shadow=0.4):
        paint = rgb(colour) * (1 + 0.035 * self._tile(felt_tile()))[..., None]
        self.lay(shape, paint, round=0.8, height=0.35, shadow=shadow)

    def glaze(self, shape, colour, round=6.0, shadow=0.5):
        """Smooth and shiny: buttons, glass, pottery."""
        self.lay(shape, rgb(colour) * np.ones(self.size + (1,)), round=round, height=1.0, shadow=shadow, gloss=0.55)

    def ink(self, shape, colour, strength=1.0):
        """Printed or dyed: no thickness. Only where something lies already."""
        cover = (shape * strength)[..., None]
        self.colour += (rgb(colour) - self.colour) * cover

    def sunken(self, shape, colour, fibres=0.05, depth=3.0):
        """A recess lined with cloth: the rim throws its shadow inwards."""
        lining = rgb(colour) * (1 + fibres * self._tile(felt_tile()))[..., None]
        self.lay(shape, lining, round=1, height=0, shadow=0)
        dark = (1 - self._moved(self.softened(shape, depth), depth * 0.5, depth)) * shape
        light = (1 - self._moved(self.softened(shape, 0.5), -0.5, -0.8)) * shape
        self.colour *= 1 - 0.62 * dark[..., None] * (1 - SHADE)
        self.colour += 0.12 * light[..., None]

    def lay(self, shape, paint, round, height, shadow, gloss=0.0):
        """round: how wide the edge bends, in units; height: how steeply."""
        self._drop_shadow(shape, shadow)
        paint = self._lit(shape, paint, round, height, gloss)
        cover = shape[..., None]
        seen = self.alpha[..., None] * (1 - cover)
        total = np.maximum(cover + seen, 1e-6)
        self.colour = ((paint * cover + self.colour * seen) / total).astype(np.float32)
        self.alpha = shape + self.alpha * (1 - shape)

    def _lit(self, shape, paint, round, height, gloss):
        solid = np.pad(shape >= 0.5, 1, mode="edge" if self.bleeds else "constant")
        depth = ndimage.distance_transform_edt(solid)[1:-1, 1:-1] / (round * self.scale)
        dome = np.sqrt(1 - (1 - np.clip(depth, 0, 1)) ** 2)
        dome = ndimage.gaussian_filter(dome, 0.28 * round * self.scale) * round * self.scale * height
        down, right = np.gradient(dome)
        normal = np.stack([-right, -down, np.ones_like(dome)], -1)
        normal /= np.linalg.norm(normal, axis=-1, keepdims=True)
        shade = np.clip(normal @ LIGHT / LIGHT[2] - 1, -1, 0.55)[..., None]        # 0 where the surface is flat
        lit = paint * (1 + np.where(shade > 0, 0.32, 0.40 + 0.14 * (1 - SHADE)) * shade)
        if gloss:
            halfway = (LIGHT + (0, 0, 1)) / np.linalg.norm(LIGHT + (0, 0, 1))
            shine = (normal @ halfway) ** 40 - halfway[2] ** 40
            lit = lit + gloss * np.clip(shine, 0, 1)[..., None]
        return np.clip(lit, 0, 1)

    def _drop_shadow(self, shape, strength):
        if strength <= 0 or not self.alpha.any():
            return
        dark = self._moved(self.softened(shape, 1.5), 1.0, 1.7) * strength
        near = self.softened(shape, 0.6) * strength * 0.5
        dark = np.maximum(dark, near)[..., None]
        self.colour *= 1 - dark * (1 - SHADE) * 0.9

    def _moved(self, field, right, down):
        return ndimage.shift(field, (down * self.scale, right * self.scale), order=1)

    def _tile(self, tile, along_grain=False):
        """A piece of an endless tile, from another place each time."""
        rows, columns = self.size
        y, x = self.chance.integers(0, tile.shape[0], 2)
        piece = tile[np.ix_((np.arange(rows) + y) % tile.shape[0], (np.arange(columns) + x) % tile.shape[1])]
        return piece if along_grain else piece * self.roughness

    # Thread

    def stitches(self, shape, colour, inset=3.6, length=3.4, gap=2.5, width=1.25):
        """Running stitches along the edge of a shape."""
        for path in self.contours(shape, inset):
            self.sew(path, colour, length, gap, width, closed=True)

    def sew(self, path, colour, length=3.4, gap=2.5, width=1.25, closed=False):
        """Dashes of thread along a path, in units, each in a small dent."""
        path = np.asarray(path, float)
        if closed:
            path = np.concatenate([path, path[:1]])
        along = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(path, axis=0), axis=1))])
        count = max(1, round((along[-1] + (0 if closed else gap)) / (length + gap)))
        step = (along[-1] + (0 if closed else gap)) / count
        at = lambda s: np.stack([np.interp(s, along, path[:, k]) for k in (0, 1)], -1)

        def draw(pen):
            pen.set_line_width(width)
            for number in range(count):
                start = number * step
                for point in at(np.linspace(start, start + step - gap, 5)):
                    pen.line_to(*point)
                pen.stroke()
        self.thread(self.shape(draw), colour)

    def thread(self, shape, colour):
        """Embroidery: a shape of thread that presses into the cloth."""
        dent = self.softened(shape, 0.7)[..., None]
        self.colour *= 1 - 0.55 * dent * (1 - SHADE) * 0.8
        self.lay(shape, rgb(colour) * np.ones(self.size + (1,)), round=0.7, height=0.7, shadow=0)

    def contours(self, shape, inset):
        """The lines that run inset units inside the edge, as arrays of points in units."""
        solid = np.pad(shape >= 0.5, 1)
        depth = ndimage.distance_transform_edt(solid)[1:-1, 1:-1] / self.scale
        depth = ndimage.gaussian_filter(depth, 0.6 * self.scale)
        return [(line - np.array(self.size) / 2)[:, ::-1] / self.scale for line in follow(depth - inset)]

    # Finishing

    def sticker(self, width=3.6, colour=CREAM, shadow=0.34):
        """Cuts the picture out with a border of felt and lets it throw a shadow on the screen."""
        top, alpha = self.colour, self.alpha
        backing = self.grown(self.grown(alpha, width + 2.5), -2.5)      # small holes close
        backing = np.clip((self.softened(backing, 0.7) - 0.5) * self.scale * 1.2 + 0.5, 0, 1)
        self.colour, self.alpha = np.zeros_like(top), np.zeros_like(alpha)
        self.felt(backing, colour, round=1.4, shadow=0)
        self._drop_shadow(alpha, 0.40)
        cover = alpha[..., None]
        self.colour = self.colour * (1 - cover) + top * cover
        self.ground(shadow)

    def ground(self, strength=0.34, right=0.7, down=1.9, blur=1.5):
        """A soft shadow below the whole picture, kept inside its frame."""
        dark = self._moved(self.softened(self.alpha, blur), right, down) * strength
        total = self.alpha + dark * (1 - self.alpha)
        share = (self.alpha / np.maximum(total, 1e-6))[..., None]
        self.colour = self.colour * share + np.array([0.27, 0.14, 0.12], np.float32) * (1 - share)
        self.alpha = total

    def image(self):
        alpha = np.clip(self.alpha, 0, 1)[..., None]
        full = np.concatenate([np.clip(self.colour, 0, 1) * alpha, alpha], -1)
        rows, columns = self.size[0] // FINE, self.size[1] // FINE
        small = full.reshape(rows, FINE, columns, FINE, 4).mean((1, 3))
        small[..., :3] /= np.maximum(small[..., 3:], 1e-6)
        return Image.fromarray((np.clip(small, 0, 1) * 255 + 0.5).astype(np.uint8), "RGBA")

    def save(self, path, colours=256):
        rim = np.concatenate([self.alpha[[0, -1]].ravel(), self.alpha[:, [0, -1]].ravel()])
        if rim.max() > 0.12 and not self.bleeds:
            raise ValueError(f"{path} is cut off at its edge")
        save(self.image(), path, colours)
        if self.stretch:
            pixels = self.scale / FINE
            side, above = (round(border * pixels) for border in self.stretch)
            settings = {"border": {"left": side, "right": side, "top": above, "bottom": above},
                        "pixelsPerUnit": round(100 * pixels)}
            path.with_name(path.name + ".import.json").write_text(json.dumps(settings) + "\n")


def save(image, path, colours=256):
    """A small PNG. One thread, so that the same picture always gives the same bytes."""
    image.save(path, optimize=True)
    if colours:
        subprocess.run(["pngquant", "--force", "--skip-if-larger", "--strip", "--speed", "1", "--output", str(path),
                        str(colours), str(path)], check=False, env={"PATH": "/usr/bin", "OMP_NUM_THREADS": "1"})


def trace_polygon(pen, points, corner):
    points = np.asarray(points, float)
    corner = np.broadcast_to(corner, len(points))
    for i, point in enumerate(points):
        before, after = points[i - 1] - point, points[(i + 1) % len(points)] - point
        reach = [min(corner[i] / np.linalg.norm(side), 0.5) for side in (before, after)]
        a, b = point + before * reach[0], point + after * reach[1]
        pen.line_to(*a)
        pen.curve_to(*(a + (point - a) * 0.6), *(b + (point - b) * 0.6), *b)
    pen.close_path()


def trace_curve(pen, points, closed):
    """Catmull-Rom through the points."""
    points = np.asarray(points, float)
    count = len(points)
    at = lambda i: points[i % count] if closed else points[min(max(i, 0), count - 1)]
    pen.move_to(*points[0])
    for i in range(count if closed else count - 1):
        pen.curve_to(*(at(i) + (at(i + 1) - at(i - 1)) / 6), *(at(i + 1) - (at(i + 2) - at(i)) / 6), *at(i + 1))
    if closed:
        pen.close_path()


def follow(field):
    """The closed lines on which a field is 0: from each yet unseen crossing along the line, until it returns."""
    inside = field > 0
    inside[[0, -1]] = inside[:, [0, -1]] = False
    down, right = np.gradient(field)
    edge = inside & ~ndimage.binary_erosion(inside)
    lines = []
    while edge.any():
        start = np.argwhere(edge)[0].astype(float)
        point, line = start, []
        for _ in range(20000):
            near = [[point[0]], [point[1]]]
            value, gy, gx = (ndimage.map_coordinates(f, near, order=1, mode="nearest")[0] for f in (field, down, right))
            steep = gy * gy + gx * gx + 1e-9
            point = point - np.array([gy, gx]) * value / steep
            line.append(point)
            y, x = np.round(point).astype(int)
            edge[max(y - 3, 0):y + 4, max(x - 3, 0):x + 4] = False
            if len(line) > 6 and np.linalg.norm(point - line[0]) < 2.1:
                break
            point = point + np.array([-gx, gy]) / math.sqrt(steep) * 2
        edge[int(start[0]), int(start[1])] = False
        if len(line) > 12:
            lines.append(np.array(line))
    return lines


@functools.lru_cache
def felt_tile(size=512):
    """Thousands of short curled fibres; mean 0, spread 1."""
    chance = np.random.default_rng(7)
    surface = cairo.ImageSurface(cairo.FORMAT_RGB24, size, size)
    pen = cairo.Context(surface)
    pen.set_source_rgb(0.5, 0.5, 0.5)
    pen.paint()
    pen.set_line_cap(cairo.LINE_CAP_ROUND)
    for _ in range(9000):
        x, y, angle, bend, tone = chance.random(5) * (size, size, 2 * math.pi, 3, 1)
        length, bend = 5 + 9 * chance.random(), bend - 1.5
        pen.set_source_rgba(tone > 0.5, tone > 0.5, tone > 0.5, 0.16)
        pen.set_line_width(1.1)
        for dx in (-size, 0, size):
            for dy in (-size, 0, size):
                if -20 < x + dx < size + 20 and -20 < y + dy < size + 20:
                    pen.move_to(x + dx, y + dy)
                    pen.rel_curve_to(length * math.cos(angle), length * math.sin(angle),
                                     length * math.cos(angle + bend), length * math.sin(angle + bend),
                                     1.6 * length * math.cos(angle + bend / 2), 1.6 * length * math.sin(angle + bend / 2))
                    pen.stroke()
    surface.flush()
    grey = np.frombuffer(surface.get_data(), np.uint8).reshape(size, -1, 4)[:, :size, 0].astype(np.float32)
    cloudy = ndimage.gaussian_filter(chance.random((size, size)), 16, mode="wrap")
    return spread(grey) * 0.35 + spread(cloudy) * 0.16


@functools.lru_cache
def wood_tile(size=512):
    """Grain that runs from left to right; mean 0, spread 1."""
    chance = np.random.default_rng(3)
    noise = lambda down, across: spread(ndimage.gaussian_filter(chance.random((size, size)), (down, across), mode="wrap"))
    rings = np.sin(2 * np.pi * (np.arange(size)[:, None] * 9 / size + 0.55 * noise(26, 90)))
    return (0.5 * rings + 0.4 * noise(1, 40) + 0.35 * noise(3, 70)).astype(np.float32)


def spread(field):
    return ((field - field.mean()) / field.std()).astype(np.float32)


# Shapes that many pictures need

def heart(picture, x=0, y=0, size=36):
    """size: from the middle to the side."""
    outline = np.array([(0, -0.42), (0.30, -0.80), (0.72, -0.84), (1.0, -0.50), (0.92, 0.0), (0.52, 0.50), (0, 0.92)])
    right = picture.shape(lambda pen: (trace_curve(pen, np.concatenate([outline, [(-0.4, 0.3)]]) * size + (x, y), True),
                                       pen.fill()))
    left = picture.shape(lambda pen: (trace_curve(pen, np.concatenate([outline, [(-0.4, 0.3)]]) * (-size, size) + (x, y),
                                                  True), pen.fill()))
    return join(left, right)


def star_points(points=5, outer=38, inner=0.52, x=0, y=0, turn=0):
    radii = np.tile([outer, outer * inner], points)
    return ring(2 * points, radii, -90 + turn, (x, y))


def arrow_points(length=82, head=76, shaft=33, turn=0, x=0, y=0):
    """Points to the right."""
    a, b = length / 2, length / 2 - head * 0.56
    return turned([(a, 0), (b, head / 2), (b, shaft / 2), (-a, shaft / 2), (-a, -shaft / 2), (b, -shaft / 2),
                   (b, -head / 2)], turn) + (x, y)


def pictogram(draw):
    """A recipe: draw(picture) lays pieces between -46 and 46 each way; becomes a sticker NAME.png."""
    @functools.wraps(draw)
    def write(folder):
        picture = Picture(108, 108, PICTOGRAM / 108)
        draw(picture)
        picture.sticker()
        picture.save(folder / f"{draw.__name__.rstrip('_')}.png")
    files(write)
    return draw

