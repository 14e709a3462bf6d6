"""What lies in the folders of the tray: three of their things, so that nobody takes a folder for the one thing on it."""
from PIL import Image
from studio.paths import ASSETS
from studio.recipe import picture

SIZE = 256


def pile(front, left, right):
    """Tray pictures; the front one is the largest."""
    canvas = Image.new("RGBA", (SIZE, SIZE))
    for thing, size, middle in ((left, 148, (76, 86)), (right, 148, (180, 86)), (front, 176, (128, 160))):
        tile = Image.open(ASSETS / f"props/{thing}.png").convert("RGBA").resize((size, size), Image.LANCZOS)
        canvas.alpha_composite(tile, (middle[0] - size // 2, middle[1] - size // 2))
    return canvas


@picture
def plants():
    return pile("plants/tulips", "plants/sunflower", "plants/cactus")


@picture
def lights():
    return pile("lamps/table_lamp", "lamps/star_light", "lamps/lantern")


@picture
def cosy():
    return pile("cushions/heart_cushion", "snow_globe/snow_globe", "wall_pictures/moon_picture")


@picture
def magic():
    return pile("magic/witch_hat", "magic/crystal_ball", "potions/star_potion")
