"""The picture of a thing in a tray: rendered from its .glb, with a cream sticker outline and a little shadow."""
import os
import numpy as np
from PIL import Image
from scipy import ndimage
from .blender import empty_scene
from .colours import rgb
from .maths import vec
from .pictures import quantise
from . import preview


# Directions from the thing to the camera.
FRONT, ABOVE, SLANTED = (0.55, -3.2, 1.0), (0.35, -2.3, 2.5), (2.3, -2.1, 1.5)
TURNED, SIDEWAYS = (1.5, -2.9, 1.0), (3.0, -1.9, 1.5)        # clothes and shoes, as they would stand on a shelf
HANGING = (.9, -3.2, .45)                                       # trousers and skirts, as on a line


def tile_picture(model, path, view=FRONT, size=256, without=(), lean=0, reshaped=None, metres=None):
    """lean: by how many degrees the thing is turned clockwise in its picture. What is long and thin fills a tile from corner
    to corner only. reshaped: a function of the model's points, for what would not be told by its true shape.
    metres: how many the tile shows from side to side; without them, the thing fills it."""
    empty_scene()
    things = preview.bring(model, without)
    for mesh in [thing.data for thing in things if reshaped and thing.type == "MESH"]:
        points = np.empty(len(mesh.vertices) * 3)
        mesh.vertices.foreach_get("co", points)
        mesh.vertices.foreach_set("co", reshaped(points.reshape(-1, 3)).ravel())
        mesh.update()
    preview.turn(things, view, -lean)
    low, high, centre = preview.bounds(things)
    radius = np.linalg.norm(high - low) / 2
    preview.game_look()
    preview.soft_light(0.7, radius / 0.55, centre)
    preview.highlight(radius / 0.55, centre)
    eye = vec(*view) * radius * 1.75
    preview.camera(centre + eye, centre, lens=85)
    rendered = f"{path}.{os.getpid()}.png"
    preview.render(rendered, size * 2, size * 2, 40, transparent=True)
    scale = np.linalg.norm(eye) * 36 / 85 / metres if metres else np.inf
    _sticker(Image.open(rendered).convert("RGBA"), size * 2, scale).resize((size, size), Image.LANCZOS).save(rendered)
    quantise(rendered, path, speed=4)
    os.remove(rendered)


def _sticker(image, size, scale, width=10, paper="#FFFAF0"):
    """scale: of the rendered image; less where it would not fit."""
    image = image.crop(image.getbbox())
    scale = min(scale, (size - 56) / max(image.size))
    image = image.resize([max(1, round(side * scale)) for side in image.size], Image.LANCZOS)
    canvas = Image.new("RGBA", (size, size))
    canvas.paste(image, ((size - image.width) // 2, (size - image.height) // 2))
    picture = np.asarray(canvas, float) / 255
    alpha = picture[..., 3:]

    outline = np.clip(width + 1 - ndimage.distance_transform_edt(picture[..., 3] < 0.1), 0, 1)
    outline = np.maximum(outline, picture[..., 3])[..., None]
    shadow = 0.30 * ndimage.gaussian_filter(np.roll(outline, 10, 0), (8, 8, 0)) * (1 - outline)
    sticker = picture[..., :3] * alpha + rgb(paper) * (1 - alpha)
    total = outline + shadow
    colour = (sticker * outline + vec(.25, .15, .10) * shadow) / np.maximum(total, 1e-6)
    return Image.fromarray((np.clip(np.dstack([colour, total]), 0, 1) * 255 + 0.5).astype(np.uint8), "RGBA")
