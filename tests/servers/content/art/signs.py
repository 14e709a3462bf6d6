"""What stands around the maker's other games: the round button's mask and ring, the tray's mask and highlight, and the
hub's title in eight languages."""
import sys
from pathlib import Path

sys.path[:0] = [str(Path(__file__).parents[4] / "art")]
import numpy as np
from PIL import Image, ImageDraw, ImageFont
from studio.colours import CREAM, MUSTARD
from studio.cutout import RED, Picture, cut, save

CONTENT = Path(__file__).parents[1]
NOTO = "/usr/share/fonts/truetype/noto/NotoSans"
CJK = "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc"
LATIN = "/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf"
TITLES = {"EN": ("More games", LATIN, 0), "DE": ("Mehr Spiele", LATIN, 0), "FR": ("Autres jeux", LATIN, 0),
          "ES": ("Más juegos", LATIN, 0), "HI": ("और खेल", f"{NOTO}Devanagari-Bold.ttf", 0),
          "TH": ("เกมอื่น ๆ", f"{NOTO}Thai-Bold.ttf", 0), "JA": ("ほかのゲーム", CJK, 0), "ZH": ("更多游戏", CJK, 2)}


def white(shape, path):
    alpha = Image.fromarray((shape * 255).astype(np.uint8)).resize((256, 256), Image.LANCZOS)
    image = Image.new("RGBA", (256, 256), "#FFFFFF")
    image.putalpha(alpha)
    image.save(path, optimize=True)


def masks(folder):
    p = Picture(128, 128, 2)
    white(p.oval(0, 0, 53), folder / "Button_Mask_1.png")
    white(p.box(0, 0, 126, 126, 25), folder / "Tray_Mask_1.png")


def ring(folder):
    p = Picture(128, 128, 2)
    p.felt(cut(p.oval(0, 0, 60), p.oval(0, 0, 49)), CREAM, round=4)
    around = np.linspace(0, 2 * np.pi, 90)[:-1]
    p.sew([(54.5 * np.cos(a), 54.5 * np.sin(a)) for a in around], RED, 5, 4, 1.7, closed=True)
    p.ground(0.25, 0.4, 1.2, 1)
    save(p.image(), folder / "Button_Ring_1.png")


def highlight(folder):
    """Light that falls on a patch from above left."""
    p = Picture(128, 128, 2, bleeds=True)
    patch = p.box(0, 0, 124, 124, 24)
    p.lay(patch, "#FFFFFF", round=1, height=0, shadow=0)
    p.alpha = patch * np.clip(p.softened(cut(patch, p.box(5, 7, 124, 124, 26)), 2) * 0.9, 0, 1)
    p.image().save(folder / "Tray_Highlight_1.png", optimize=True)


def title(folder, language, text, font, face):
    p = Picture(420, 84, 1.5)
    letters = Image.new("L", p.size[::-1])
    drawn = ImageFont.truetype(font, round(44 * p.scale), index=face, layout_engine=ImageFont.Layout.RAQM)
    ImageDraw.Draw(letters).text((letters.width / 2, letters.height / 2), text, 255, drawn, "mm")
    shape = p.grown(np.asarray(letters, np.float32) / 255, 0.8)
    p.felt(shape, MUSTARD, round=3.4)
    p.sticker(5, "#6B4A5E", holes=False)
    p.save(folder / f"MoreVantor_{language}.png")


if __name__ == "__main__":
    products = CONTENT / "prod"
    masks(products)
    ring(products)
    highlight(products)
    banners = CONTENT / "VantorNetworkHub/Localization/MoreVantorBanner"
    banners.mkdir(parents=True, exist_ok=True)
    for language, (text, font, face) in TITLES.items():
        title(banners, language, text, font, face)
