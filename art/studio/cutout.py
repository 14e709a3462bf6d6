"""Flat pictures cut from felt, wood and paper, lit from above left like everything in the toy world.

    picture = Picture(100, 100, pixels=1.92)
    moon = cut(picture.oval(0, 0, 40), picture.oval(18, -8, 34))
    picture.felt(moon, MUSTARD, seam=CREAM)
    picture.sticker()
    picture.save(folder / "moon.png")

Units: x to the right, y down, the middle of the picture is (0, 0). A shape is an array of coverage, 0 to 1, as large as
the picture while it is being made; join, cut and common combine shapes. Pieces are laid one on the other and throw soft
shadows on what lies below them. Outlines stand in outlines.py."""
import functools
import json
import math
import subprocess
import cairo
import numpy as np
from PIL import Image
from scipy import ndimage
from . import outlines
from .colours import CREAM, rgb
from .recipe import files

PICTOGRAM = 192          # pixels

# Strong felt colours for what must be seen at once; the soft ones are in colours.py
RED, ORANGE, GREEN, BLUE, VIOLET = "#DB5A5A", "#E9875F", "#5BA383", "#5A94C0", "#8C79C2"
PINK, TEAL, BROWN, STEEL, INK = "#E88BA2", "#4C969B", "#A9714B", "#9AA6AE", "#54424C"

# Soft felt for what lies behind a pictogram
FELT = {"cream": CREAM, "coral": "#F09A80", "mustard": "#F2C263", "mint": "#8FCBB0", "blue": "#8DBEDB",
        "lilac": "#B7A3DB", "rose": "#F2A9B5"}

FINE = 2                                    # pictures are made this much larger than they are saved
LIGHT = np.array([-0.46, -0.62, 0.636], np.float32)     # where the light stands: left, above, before the picture
SHADE = np.array([0.36, 0.16, 0.13], np.float32)        # what a shadow leaves of red, green and blue
GROUND = np.array([0.27, 0.14, 0.12], np.float32)       # a shadow on the screen


def join(*shapes):
    return functools.reduce(np.maximum, shapes)


def cut(shape, *others):
    return shape * (1 - join(*others))


def common(*shapes):
    return functools.reduce(np.multiply, shapes)


def mirrored(shape):
    return np.maximum(shape, shape[:, ::-1])


class Picture:
    def __init__(self, width, height, pixels=1.0, bleeds=False, stretch=None, endless=False, seed=1):
        """width and height in units; pixels: how many pixels of the saved picture a unit has.
        bleeds: may be cut off at its edge.
        stretch=(side, above): between these borders, in units, the game stretches the picture to any size.
        endless: a tile; what leaves it on one side comes in on the other."""
        self.width, self.height = width, height
        self.bleeds, self.stretch, self.endless = bleeds, stretch, endless
        self.scale = pixels * FINE
        self.margin = round(24 * self.scale) if endless else 0      # room for what neighbouring tiles throw over
        self.size = tuple(round(length * pixels) * FINE + 2 * self.margin for length in (height, width))
        self.colour = np.zeros(self.size + (3,), np.float32)
        self.alpha = np.zeros(self.size, np.float32)
        self.chance = np.random.default_rng(seed)
        self.roughness = self._roughness()

    def _roughness(self):
        """Texture fades where the picture is stretched, or it would be drawn out into streaks. The wider that part, the
        less it is stretched."""
        if not self.stretch:
            return None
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
        around = (-1, 0, 1) if self.endless else (0,)
        for right in around:
            for down in around:
                pen = cairo.Context(surface)
                pen.translate(columns / 2, rows / 2)
                pen.scale(self.scale, self.scale)
                pen.translate(right * self.width, down * self.height)
                pen.set_line_cap(cairo.LINE_CAP_ROUND)
                pen.set_line_join(cairo.LINE_JOIN_ROUND)
                draw(pen)
        surface.flush()
        pixels = np.frombuffer(surface.get_data(), np.uint8).reshape(rows, surface.get_stride())[:, :columns]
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
        points = outlines.turned([(-w, -h), (w, -h), (w, h), (-w, h)], turn) + (x, y)
        return self.polygon(points, corner)

    def polygon(self, points, corner=3):
        """corner: how far before each point the edge begins to bend; one number, or one for each point."""
        return self.shape(lambda pen: (outlines.trace_polygon(pen, points, corner), pen.fill()))

    def blob(self, points):
        """A smooth outline through all points."""
        return self.shape(lambda pen: (outlines.trace_curve(pen, points, closed=True), pen.fill()))

    def heart(self, x=0, y=0, size=36):
        return self.blob(outlines.heart_points(x, y, size))

    def line(self, points, width, smooth=False):
        def draw(pen):
            pen.set_line_width(width)
            if smooth:
                outlines.trace_curve(pen, points, closed=False)
            else:
                for point in points:
                    pen.line_to(*point)
            pen.stroke()
        return self.shape(draw)

    def arc(self, x, y, radius, start, end, width):
        """Clockwise from start to end, in degrees; 0 is to the right."""
        return self.line(outlines.arc_points(x, y, radius, start, end), width)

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
        part, grown = self._around(shape, abs(by) + 2), np.zeros_like(shape)
        if by >= 0:
            grown[part] = np.clip(by * self.scale + 1 - _depth(shape[part] < 0.5), 0, 1)
        else:
            grown[part] = np.clip(by * self.scale + _depth(shape[part] >= 0.5), 0, 1)
        return grown

    def softened(self, shape, by):
        part, soft = self._around(shape, 3 * by + 1), np.zeros_like(shape)
        soft[part] = _blurred(shape[part], by * self.scale)
        return soft

    def torn(self, shape, by=1.3):
        """With the wavy edge of handmade paper."""
        wave = sum(share * spread(ndimage.gaussian_filter(self.chance.random(self.size), width * self.scale))
                   for share, width in ((1.0, 4.0), (0.45, 1.6)))
        distance = _depth(shape >= 0.5) - _depth(shape < 0.5)
        return np.clip(distance + (wave - 1.2) * by * self.scale + 0.5, 0, 1).astype(np.float32)

    # Materials

    def felt(self, shape, colour, seam=None, inset=3.6, round=3.2, shadow=0.5, fibres=0.13):
        """seam: the colour of stitches that run along the edge, inset units from it."""
        self.lay(shape, colour, round=round, height=0.8, shadow=shadow, texture=felt_tile(), strength=fibres)
        if seam:
            self.stitches(shape, seam, inset)

    def wood(self, shape, colour, round=4.0, upright=False, grain=1.0, shadow=0.5):
        tile = wood_tile().T if upright else wood_tile()
        self.lay(shape, colour, round=round, height=1.0, shadow=shadow, gloss=0.22, texture=tile, strength=0.10 * grain)

    def paper(self, shape, colour, shadow=0.4):
        self.lay(shape, colour, round=0.8, height=0.35, shadow=shadow, texture=felt_tile(), strength=0.035)

    def glaze(self, shape, colour, round=6.0, shadow=0.5):
        """Smooth and shiny: buttons, glass, pottery."""
        self.lay(shape, colour, round=round, height=1.0, shadow=shadow, gloss=0.55)

    def ink(self, shape, colour, strength=1.0):
        """Printed or dyed: no thickness. Only where something lies already."""
        part = self._around(shape, 1)
        self.colour[part] += (_paint(colour) - self.colour[part]) * (shape[part] * strength)[..., None]

    def sunken(self, shape, colour, fibres=0.05, depth=3.0):
        """A recess lined with cloth: the rim throws its shadow inwards."""
        self.lay(shape, colour, round=1, height=0, shadow=0, texture=felt_tile(), strength=fibres)
        part = self._around(shape, 4 * depth)
        hole, colour = shape[part], self.colour[part]
        dark = (1 - self._moved(_blurred(hole, depth * self.scale), depth * 0.5, depth)) * hole
        light = (1 - self._moved(_blurred(hole, 0.5 * self.scale), -0.5, -0.8)) * hole
        colour *= 1 - 0.62 * dark[..., None] * (1 - SHADE)
        colour += 0.12 * light[..., None]

    def lay(self, shape, paint, round, height, shadow, gloss=0.0, texture=None, strength=0.0):
        """paint: a colour, or one for each pixel; round: how wide the edge bends, in units; height: how steeply.
        texture: a tile that makes the paint lighter and darker."""
        part = self._around(shape, 8 + round)
        paint = np.broadcast_to(_paint(paint), self.size + (3,))[part]
        if texture is not None:
            paint = paint * (1 + strength * self._piece_of(texture, part))[..., None]
        shape, colour, alpha = shape[part], self.colour[part], self.alpha[part]
        self._drop_shadow(shape, shadow, part)
        lit = self._lit(shape, paint, round, height, gloss)
        cover = shape[..., None]
        seen = alpha[..., None] * (1 - cover)
        colour[:] = (lit * cover + colour * seen) / np.maximum(cover + seen, 1e-6)
        alpha[:] = shape + alpha * (1 - shape)

    def _around(self, shape, margin):
        """The part of the picture that a shape and its shadow can reach."""
        part = []
        for axis in (1, 0):
            touched = np.flatnonzero(shape.any(axis))
            first, last = (touched[0], touched[-1]) if len(touched) else (0, 0)
            part.append(slice(max(int(first - margin * self.scale), 0), int(last + margin * self.scale) + 2))
        return tuple(part)

    def _lit(self, shape, paint, round, height, gloss):
        if not height:
            return paint
        solid = np.pad(shape >= 0.5, 1, mode="edge" if self.bleeds or self.endless else "constant")
        depth = np.minimum(_depth(solid)[1:-1, 1:-1] / (round * self.scale), 1)
        dome = ndimage.gaussian_filter(np.sqrt(1 - (1 - depth) ** 2), 0.28 * round * self.scale, truncate=3)
        down, right = np.gradient(dome * round * self.scale * height)
        normal = np.stack([-right, -down, np.ones_like(dome)], -1)
        normal /= np.linalg.norm(normal, axis=-1, keepdims=True)
        shade = np.clip(normal @ LIGHT / LIGHT[2] - 1, -1, 0.55)[..., None]        # 0 where the surface is flat
        lit = paint * (1 + np.where(shade > 0, 0.32, 0.40 + 0.14 * (1 - SHADE)) * shade)
        if gloss:
            halfway = (LIGHT + (0, 0, 1)) / np.linalg.norm(LIGHT + (0, 0, 1))
            shine = (normal @ halfway) ** 40 - halfway[2] ** 40
            lit = lit + gloss * np.clip(shine, 0, 1)[..., None]
        return np.clip(lit, 0, 1)

    def _drop_shadow(self, shape, strength, part=...):
        if strength <= 0 or not self.alpha[part].any():
            return
        far = self._moved(_blurred(shape, 1.5 * self.scale), 1.0, 1.7)
        near = _blurred(shape, 0.6 * self.scale) * 0.5
        self.colour[part] *= 1 - np.maximum(far, near)[..., None] * (strength * 0.9 * (1 - SHADE))

    def _moved(self, field, right, down):
        down, right = round(down * self.scale), round(right * self.scale)
        rows, columns = field.shape
        moved = np.zeros_like(field)
        moved[max(down, 0):rows + min(down, 0), max(right, 0):columns + min(right, 0)] = \
            field[max(-down, 0):rows - max(down, 0), max(-right, 0):columns - max(right, 0)]
        return moved

    def _piece_of(self, tile, part):
        """Of an endless tile, from another place each time."""
        y, x = self.chance.integers(0, tile.shape[0], 2)
        rows, columns = (np.arange(side.start, min(side.stop, length)) for side, length in zip(part, self.size))
        piece = tile[np.ix_((rows + y) % tile.shape[0], (columns + x) % tile.shape[1])]
        return piece if self.roughness is None or tile is not felt_tile() else piece * self.roughness[part]

    # Thread

    def stitches(self, shape, colour, inset=3.6, length=3.4, gap=2.5, width=1.25):
        """Running stitches along the edge of a shape."""
        for path in self.contours(shape, inset):
            self.sew(path, colour, length, gap, width, closed=True)

    def sew(self, path, colour, length=3.4, gap=2.5, width=1.25, closed=False):
        """Dashes of thread along a path, in units."""
        path = np.asarray(path, float)
        if closed:
            path = np.concatenate([path, path[:1]])
        along = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(path, axis=0), axis=1))])
        whole = along[-1] + (0 if closed else gap)
        count = max(1, round(whole / (length + gap)))
        step = whole / count

        def draw(pen):
            pen.set_line_width(width)
            for start in step * np.arange(count):
                for at in np.linspace(start, start + step - gap, 5):
                    pen.line_to(np.interp(at, along, path[:, 0]), np.interp(at, along, path[:, 1]))
                pen.stroke()
        self.thread(self.shape(draw), colour)

    def thread(self, shape, colour):
        """Embroidery: a shape of thread that presses a dent into the cloth."""
        part = self._around(shape, 4)
        self.colour[part] *= 1 - _blurred(shape[part], 0.7 * self.scale)[..., None] * (0.44 * (1 - SHADE))
        self.lay(shape, colour, round=0.7, height=0.7, shadow=0)

    def contours(self, shape, inset):
        """The lines that run inset units inside the edge, as arrays of points in units."""
        part = self._around(shape, 3)
        corner = np.array([part[0].start, part[1].start]) - np.array(self.size) / 2
        depth = ndimage.gaussian_filter(_depth(shape[part] >= 0.5), 0.6 * self.scale)
        return [(line + corner)[:, ::-1] / self.scale for line in outlines.follow(depth - inset * self.scale)]

    # Finishing

    def sticker(self, width=3.6, colour=CREAM, shadow=0.34, holes=True):
        """Cuts the picture out with a border of felt and lets it throw a shadow on the screen."""
        top, alpha = self.colour, self.alpha
        backing = self.grown(self.grown(alpha, width + 2.5), -2.5)      # small holes close
        if not holes:
            backing = ndimage.binary_fill_holes(backing > 0.5).astype(np.float32)
        backing = np.clip((self.softened(backing, 0.7) - 0.5) * self.scale * 1.2 + 0.5, 0, 1)
        self.colour, self.alpha = np.zeros_like(top), np.zeros_like(alpha)
        self.felt(backing, colour, round=1.4, shadow=0)
        self._drop_shadow(alpha, 0.40)
        self.colour += (top - self.colour) * alpha[..., None]
        self.ground(shadow)

    def ground(self, strength=0.34, right=0.7, down=1.9, blur=1.5):
        """A soft shadow below the whole picture, kept inside its frame."""
        dark = self._moved(self.softened(self.alpha, blur), right, down) * strength
        total = self.alpha + dark * (1 - self.alpha)
        share = (self.alpha / np.maximum(total, 1e-6))[..., None]
        self.colour = (self.colour * share + GROUND * (1 - share)).astype(np.float32)
        self.alpha = total

    def image(self):
        inner = slice(self.margin, -self.margin or None)
        alpha = np.clip(self.alpha, 0, 1)[inner, inner, None]
        full = np.concatenate([np.clip(self.colour[inner, inner], 0, 1) * alpha, alpha], -1)
        rows, columns = full.shape[0] // FINE, full.shape[1] // FINE
        small = full.reshape(rows, FINE, columns, FINE, 4).mean((1, 3))
        small[..., :3] /= np.maximum(small[..., 3:], 1e-6)
        image = Image.fromarray((np.clip(small, 0, 1) * 255 + 0.5).astype(np.uint8), "RGBA")
        return image.convert("RGB") if small[..., 3].min() > 0.999 else image

    def save(self, path):
        rim = np.concatenate([self.alpha[[0, -1]].ravel(), self.alpha[:, [0, -1]].ravel()])
        if rim.max() > 0.12 and not self.bleeds and not self.endless:
            raise ValueError(f"{path} is cut off at its edge")
        if max(self.size) - 2 * self.margin > 1024 * FINE:
            raise ValueError(f"{path} is larger than a texture may be")
        save(self.image(), path)
        settings = {}
        if self.stretch:
            pixels = self.scale / FINE
            side, above = (round(border * pixels) for border in self.stretch)
            settings |= {"Border": [side, above, side, above], "PixelsPerUnit": round(100 * pixels)}
        if self.stretch or self.bleeds:               # else one edge would shine through at the opposite one
            settings["Wrap"] = "Clamp"
            path.with_name(path.name + ".import.json").write_text(json.dumps(settings) + "\n")


def save(image, path):
    """A small PNG with a palette. One thread, so that the same picture always gives the same bytes."""
    image.save(path, optimize=True)
    command = ["pngquant", "--force", "--skip-if-larger", "--strip", "--speed", "3", "--output", path, "256", path]
    result = subprocess.run(command, env={"PATH": "/usr/bin:/bin", "OMP_NUM_THREADS": "1"})
    if result.returncode not in (0, 98):          # 98: the palette would not make it smaller
        raise OSError(f"pngquant failed on {path}")


def _depth(solid):
    """How many pixels each point lies inside."""
    return ndimage.distance_transform_edt(solid).astype(np.float32)


def _blurred(shape, pixels):
    return ndimage.gaussian_filter(shape, pixels, mode="constant", truncate=3)


def _paint(colour):
    return rgb(colour).astype(np.float32)


def piece(width, height, pixels=1.5, **shape):
    """A recipe: draw(picture) on width x height units of the screen; saved as NAME.png. shape: see Picture."""
    def declare(draw):
        @functools.wraps(draw)
        def write(folder):
            picture = Picture(width, height, pixels, **shape)
            draw(picture)
            picture.save(folder / f"{draw.__name__}.png")
        files(write)
        return draw
    return declare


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


# What felt and wood look like, as endless tiles; mean 0

@functools.lru_cache
def felt_tile(size=512):
    """Thousands of short curled fibres."""
    chance = np.random.default_rng(7)
    surface = cairo.ImageSurface(cairo.FORMAT_RGB24, size, size)
    pen = cairo.Context(surface)
    pen.set_source_rgb(0.5, 0.5, 0.5)
    pen.paint()
    pen.set_line_cap(cairo.LINE_CAP_ROUND)
    pen.set_line_width(1.1)
    for _ in range(9000):
        x, y, angle, bend, tone, length = chance.random(6) * (size, size, 2 * math.pi, 3, 1, 9) + (0, 0, 0, -1.5, 0, 5)
        grey = round(tone)
        pen.set_source_rgba(grey, grey, grey, 0.16)
        steps = [(length * far * math.cos(way), length * far * math.sin(way))
                 for far, way in ((1, angle), (1, angle + bend), (1.6, angle + bend / 2))]
        for right in (-size, 0, size):
            for down in (-size, 0, size):
                if -24 < x + right < size + 24 and -24 < y + down < size + 24:
                    pen.move_to(x + right, y + down)
                    pen.rel_curve_to(*steps[0], *steps[1], *steps[2])
                    pen.stroke()
    surface.flush()
    fibres = np.frombuffer(surface.get_data(), np.uint8).reshape(size, -1, 4)[:, :size, 0].astype(np.float32)
    clouds = ndimage.gaussian_filter(chance.random((size, size)), 16, mode="wrap")
    return spread(fibres) * 0.35 + spread(clouds) * 0.16


@functools.lru_cache
def wood_tile(size=512):
    """Grain that runs from left to right."""
    chance = np.random.default_rng(3)

    def noise(down, across):
        return spread(ndimage.gaussian_filter(chance.random((size, size)), (down, across), mode="wrap"))

    rings = np.sin(2 * np.pi * (np.arange(size)[:, None] * 9 / size + 0.55 * noise(26, 90)))
    return (0.5 * rings + 0.4 * noise(1, 40) + 0.35 * noise(3, 70)).astype(np.float32)


def spread(field):
    """Moved and scaled to mean 0 and deviation 1."""
    return ((field - field.mean()) / field.std()).astype(np.float32)
