"""Contact sheets. Run through art/sheet."""
import subprocess
import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parent.parent))
from studio import preview                       # noqa: E402
from studio.blender import empty_scene           # noqa: E402
from studio.paths import ASSETS, SHEETS          # noqa: E402


def chosen(kind, words, suffix=".glb"):
    files = sorted((ASSETS / kind).rglob("*" + suffix))
    return [file for file in files if not words or any(word in str(file.relative_to(ASSETS)) for word in words)]


def montage(pictures, path, columns, spacing=4, background="#8FC3B4"):
    subprocess.run(["montage", *map(str, pictures), "-tile", f"{columns}x", "-geometry", f"+{spacing}+{spacing}",
                    "-background", background, str(path)], check=True)
    print(path)


def props(words):
    """Tray pictures at half size, about as large as on a phone."""
    pictures = chosen("props", words, ".png")
    small = [SHEETS / f"_{picture.stem}.png" for picture in pictures]
    for picture, copy in zip(pictures, small):
        subprocess.run(["convert", str(picture), "-resize", "160x160", str(copy)], check=True)
    montage(small, SHEETS / "props.png", 10)
    for copy in small:
        copy.unlink()


def rooms(words):
    for room in chosen("rooms", words):
        empty_scene()
        preview.bring(room)
        preview.game_look(own=0.85, lit=0.25)
        preview.soft_light(0.55, 2.2, (0, 1, 1))
        preview.camera((0, -7.4, 1.35), (0, 1, 1.16), lens=57)
        path = SHEETS / f"room_{room.stem}.png"
        preview.render(path, 1400, 880, 40)
        print(path)


if __name__ == "__main__":
    kind, *words = sys.argv[sys.argv.index("--") + 1:]
    {"props": props, "rooms": rooms}[kind](words)
