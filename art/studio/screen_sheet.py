"""Contact sheets of the screens' pictures, and sample screens put together from them as the game does it.
Run through art/sheet."""
import json
import sys
from pathlib import Path
import numpy as np
from PIL import Image, ImageDraw

sys.path.insert(0, str(Path(__file__).resolve().parent.parent))
from studio.paths import ASSETS, SHEETS          # noqa: E402

SCREENS = ASSETS / "screens"
HEIGHT = 768             # units of a screen


def draw(words):
    """One sheet for each folder; without words also the sample screens."""
    for folder in [*sorted(path for path in SCREENS.iterdir() if path.is_dir()), ASSETS / "Sprites",
                   ASSETS / "Sprites/ExitGate"]:
        if not words or any(word in folder.name for word in words):
            _save(_overview(sorted(folder.glob("*.png"))), f"screens_{folder.name}")
    if not words:
        for time in ("dusk", "day"):
            _save(_backdrop(time, 1707), f"screen_{time}")
        _save(_play(), "screen_play")
        _save(_question(), "screen_question")
        _save(_settings(), "screen_settings")


def _save(image, name):
    path = SHEETS / f"{name}.png"
    image.convert("RGB").save(path)
    print(path)


def _overview(pictures, cell=136, columns=10):
    """Each picture, and small and without colour beside it. Pictures that tile are shown twice each way."""
    rows = -(-len(pictures) // columns)
    sheet = Image.new("RGBA", (columns * cell, rows * (cell + 62)), "#8FC3B4")
    for number, path in enumerate(pictures):
        picture = Image.open(path).convert("RGBA")
        x, y = number % columns * cell, number // columns * (cell + 62)
        if picture.getextrema()[3][0] == 255 and picture.width == picture.height:
            twice = Image.new("RGBA", (2 * picture.width, 2 * picture.height))
            for corner in ((0, 0), (picture.width, 0), (0, picture.height), (picture.width, picture.height)):
                twice.paste(picture, corner)
            picture = twice
        picture.thumbnail((cell - 8, cell - 8), Image.LANCZOS)
        small = picture.copy()
        small.thumbnail((44, 44), Image.LANCZOS)
        sheet.alpha_composite(picture, (x + (cell - picture.width) // 2, y + (cell - picture.height) // 2))
        sheet.alpha_composite(small, (x + 16, y + cell))
        sheet.alpha_composite(small.convert("LA").convert("RGBA"), (x + 72, y + cell))
        ImageDraw.Draw(sheet).text((x + 6, y + cell + 48), path.stem, fill="#3A4A48")
    return sheet


# Screens from parts. x and y count units from the upper left corner to the middle of a part.

class Screen:
    def __init__(self, width=1366, colour="#BFE0D2"):
        self.image = Image.new("RGBA", (width, HEIGHT), colour)

    def put(self, picture, x, y, width, height=None, tint=None, dye=None):
        """tint: a colour to multiply with; dye: the name of a colour ramp."""
        path = SCREENS / f"{picture}.png"
        settings = path.with_name(path.name + ".import.json")
        part = Image.open(path).convert("RGBA")
        size = round(width), round(height or width * part.height / part.width)
        imported = json.loads(settings.read_text()) if settings.exists() else {}
        if "Border" in imported:
            part = _stretched(part, imported, size)
        part = part.resize(size, Image.LANCZOS)
        pixels = np.asarray(part).copy()
        if tint:
            pixels[..., :3] = pixels[..., :3] * (np.array([int(tint[i:i + 2], 16) for i in (1, 3, 5)]) / 255)
        if dye:
            ramp = np.asarray(Image.open(SCREENS / "ramps" / f"{dye}.png").convert("RGB"))[0]
            pixels[..., :3] = ramp[pixels[..., :3].mean(-1).astype(int)]
        whole = Image.new("RGBA", self.image.size)
        whole.paste(Image.fromarray(pixels), (round(x - size[0] / 2), round(y - size[1] / 2)))
        self.image = Image.alpha_composite(self.image, whole)

    def button(self, felt, picture, x, y, size=112):
        self.put(f"buttons/{felt}", x, y, size)
        self.put(picture, x, y - size * 0.03, size * 0.68)


def _stretched(part, settings, size):
    """Corners keep their shape, edges stretch along, the middle both ways."""
    pixels = settings["PixelsPerUnit"] / 100
    left, below, right, above = settings["Border"]
    whole = Image.new("RGBA", tuple(round(length * pixels) for length in size))
    columns, rows = ([[0, first, length - last, length] for length in (part_length, whole_length)]
                     for first, last, part_length, whole_length in
                     ((left, right, part.width, whole.width), (above, below, part.height, whole.height)))
    for i in range(3):
        for j in range(3):
            piece = part.crop((columns[0][i], rows[0][j], columns[0][i + 1], rows[0][j + 1]))
            room = (columns[1][i + 1] - columns[1][i], rows[1][j + 1] - rows[1][j])
            if min(room) > 0 and min(piece.size) > 0:
                whole.paste(piece.resize(room, Image.BILINEAR), (columns[1][i], rows[1][j]))
    return whole


def _backdrop(time, width):
    screen = Screen(width)
    for part in json.loads((SCREENS / "backdrops" / "backdrops.json").read_text())[time]:
        screen.put(f"backdrops/{part['picture']}", width / 2 + part["x"], HEIGHT / 2 - part["y"], part["width"],
                   part["height"],
                   part.get("tint"))
    return screen.image


def _play():
    """The tray in a room."""
    screen = Screen()
    for x in range(160, 1600, 320):
        screen.put("wallpapers/garden", x, 160, 320)
        screen.put("floors/floor_dorm", x, 480, 320)
    screen.button("round_cream", "pictograms/home", 74, 74)
    screen.button("round_coral", "signs/close", 1292, 74)
    tabs = (("dolls", "rose"), ("things", "mustard"), ("paint", "mint"), ("wallpaper", "lilac"))
    for number, (picture, dye) in enumerate(tabs):
        screen.put("controls/tab_white", 250 + 134 * number, 520 - 10 * (number == 1), 124, 104, dye=dye)
        screen.put(f"pictograms/{picture}", 250 + 134 * number, 522 - 10 * (number == 1), 78)
    screen.put("panels/tray", 683, 668, 1100, 220)
    screen.put("controls/lining_white", 683, 668, 1056, 176, dye="mustard")
    for number, picture in enumerate(("apple", "mug", "toys", "potion", "armchair", "food")):
        screen.put("controls/tile_white", 268 + 166 * number, 668, 150, 150, dye="cream")
        screen.put(f"pictograms/{picture}", 268 + 166 * number, 666, 108)
    screen.put("controls/chosen", 434, 668, 158, 158)
    screen.put("controls/mark", 494, 606, 50)
    screen.put("hints/hand_tap", 800, 690, 312)
    return screen.image


def _question():
    screen = Screen()
    screen.image = _backdrop("dusk", 1366)
    screen.put("panels/dialog", 683, 400, 760, 470)
    screen.put("controls/banner", 683, 172, 430, 104)
    screen.put("pictograms/door", 683, 330, 150)
    screen.button("round_mint", "signs/check", 540, 510, 140)
    screen.button("square_coral", "signs/close", 826, 510, 140)
    return screen.image


def _settings():
    screen = Screen()
    screen.put("panels/felt_cream", 683, 390, 900, 640)
    for number, (picture, state) in enumerate((("music", "on"), ("sound", "off"), ("voice", "on"))):
        y = 200 + 120 * number
        screen.put(f"signs/{picture}", 380, y, 90)
        screen.put(f"controls/switch_{state}", 560, y, 148)
        screen.put("controls/switch_knob", 594 if state == "on" else 526, y, 66)
    screen.put("controls/slider_track", 860, 200, 360, 40)
    screen.put("controls/slider_fill", 790, 199, 200, 22)
    screen.put("controls/slider_knob", 880, 199, 70)
    screen.put("controls/field", 860, 310, 300, 80)
    screen.put("buttons/long_mint", 860, 420, 260, 88)
    screen.put("buttons/long_lilac", 860, 530, 360, 88)
    for number in range(5):
        screen.put("controls/step_" + ("done" if number < 3 else "open"), 400 + 60 * number, 590, 52)
    for number, tint in enumerate(("#E46A8A", "#F2B84B", "#6FA6E8")):
        screen.put("controls/paint_white", 1250, 180 + 150 * number, 120, tint=tint)
        screen.put("controls/paint_shine", 1250, 180 + 150 * number, 120)
        screen.put("controls/swatch_white", 110, 180 + 150 * number, 96, tint=tint)
    return screen.image


if __name__ == "__main__":
    draw(sys.argv[2:])
