"""Contact sheets. Run through art/sheet."""
import json
import runpy
import subprocess
import sys
from pathlib import Path
import numpy as np

sys.path.insert(0, str(Path(__file__).resolve().parent.parent))
from studio import preview                       # noqa: E402
from studio.blender import empty_scene           # noqa: E402
from studio.export import read_glb               # noqa: E402
from studio.paths import ART, ASSETS, SHEETS     # noqa: E402
from studio.wood import at                       # noqa: E402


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


def dolls(words):
    """The cast side by side, in colour and in black; then the moods of each."""
    models = chosen("dolls", words)
    for black in (False, True):
        empty_scene()
        for index, model in enumerate(models):
            preview.bring(model, at((index % 4 - 1.5) * .86, 0, 1.55 if index < 4 and len(models) > 4 else 0))
        preview.black() if black else preview.game_look()
        preview.soft_light(.55, 1.6, (0, 0, 1))
        preview.backdrop("#F3E6D3" if black else "#A9D3C6")
        rows = 2 if len(models) > 4 else 1
        preview.camera((0, -13, .62 + .80 * rows), (0, 0, -.15 + .78 * rows), lens=118)
        path = SHEETS / ("dolls_black.png" if black else "dolls.png")
        preview.render(path, 1400, 650 * rows, 16 if black else 48)
        print(path)


def faces(words):
    """Every doll in every mood."""
    shots = []
    for model in chosen("dolls", words):
        empty_scene()
        things = preview.bring(model)
        preview.game_look()
        preview.soft_light(.55)
        preview.backdrop()
        preview.camera((0, -5.2, .95), (0, 0, .80), lens=185)
        keys = next(thing for thing in things if thing.name.startswith("Face")).data.shape_keys.key_blocks
        for mood in ("Basis", "blink", "smile", "open", "surprised", "sad"):
            for key in keys[1:]:
                key.value = key.name == mood
            shots.append(SHEETS / f"_{model.stem}_{mood}.png")
            preview.render(shots[-1], 300, 300, 40)
    montage(shots, SHEETS / "faces.png", 6)
    for shot in shots:
        shot.unlink()


def clips(words):
    """Each clip as a film of a dozen moments. A word may name a clip or a doll."""
    runpy.run_path(str(ART / "clips" / "doll.py"))
    from studio import motion
    model = next(iter(chosen("dolls", [w for w in words if (ASSETS / "dolls" / w).exists()] or ["velvetine"])))
    names = [clip.name for clip in motion.clips()]
    wanted = [name for name in names if any(word in name.lower() for word in words)] or names
    empty_scene()
    things = preview.bring(model)
    armature = next(thing for thing in things if thing.type == "ARMATURE")
    face = next(thing for thing in things if thing.name.startswith("Face"))
    armature.rotation_mode = "XYZ"
    preview.game_look()
    preview.soft_light(.55)
    preview.backdrop()
    preview.ground("#93C4B4")
    preview.camera((0, -7.2, 1.0), (0, 0, .62), lens=172)
    for name in wanted:
        moments, shots = motion.frames(name), []
        armature.rotation_euler.z = np.radians(90 if name == "Lying" else 14)
        for index in np.linspace(0, len(moments) - 1, 10).round().astype(int):
            motion.apply(armature, face, moments[index])
            shots.append(SHEETS / f"_{name}_{index:03}.png")
            preview.render(shots[-1], 200, 260, 10)
        montage(shots, SHEETS / f"clip_{name}.png", 10, 1)
        for shot in shots:
            shot.unlink()


def clothes(words):
    """Every garment on two dolls, front and back and in motion: nothing may poke through."""
    poses = [("Idle", 0, 0), ("Idle", 0, 160), ("Waving", .5, 0), ("Sitting", 0, 30), ("Dancing1", .1, -25), ("Dancing3", .06, 20)]
    shots = []
    for garment in chosen("clothes", words):
        for name in ("velvetine", "stonar"):
            shots += dressed(name, [garment], poses, middle=.46, lens=220)
    film(shots, SHEETS / "clothes.png", len(poses))


def outfits(words):
    """All garments of a folder together, on the doll after whom it is named."""
    poses = [("Idle", 0, 8), ("Idle", 0, 165), ("Waving", .5, -20), ("Sitting", 0, 35), ("Dancing1", .1, -25)]
    shots = []
    for folder in sorted({garment.parent for garment in chosen("clothes", words)}):
        shots += dressed(folder.name.split("_")[0], sorted(folder.glob("*.glb")), poses, middle=.56, lens=165)
    film(shots, SHEETS / "outfits.png", len(poses))


def dressed(name, garments, poses, middle, lens):
    """Pictures of a doll in its clothes, one for each pose: (clip, moment 0..1, degrees turned)."""
    runpy.run_path(str(ART / "clips" / "doll.py"))
    from studio import motion
    empty_scene()
    doll = preview.bring(ASSETS / "dolls" / name / f"{name}.glb")
    for garment in garments:
        preview.dress(doll, garment)
    armature = next(thing for thing in doll if thing.type == "ARMATURE")
    face = next(thing for thing in doll if thing.name.startswith("Face"))
    armature.rotation_mode = "XYZ"
    preview.game_look()
    preview.soft_light(.55)
    preview.backdrop()
    preview.camera((0, -7.2, middle + .42), (0, 0, middle), lens=lens)
    shots = []
    for clip, moment, degrees in poses:
        moments = motion.frames(clip)
        motion.apply(armature, face, moments[int(moment * (len(moments) - 1))])
        armature.rotation_euler.z = np.radians(degrees)
        shots.append(SHEETS / f"_{garments[0].parent.name}_{garments[0].stem}_{name}_{len(shots)}.png")
        preview.render(shots[-1], 260, 310, 20)
    return shots


def film(shots, path, columns):
    montage(shots, path, columns, 2)
    for shot in shots:
        shot.unlink()


def rooms(words):
    """Each room with its furniture, four dolls and things at their feet: do they stand out, is there space to play?"""
    runpy.run_path(str(ART / "clips" / "doll.py"))
    from studio import motion
    cast = [("stonar", "Idle", .2, -1.45), ("velvetine", "Waving", .45, -.55), ("fangor", "EatingOneHand", .3, .45),
            ("howlina", "Idle", .6, 1.35)]
    things = [model for model in chosen("props", []) if is_small(model)][:10]
    for room in chosen("rooms", words):
        places = room.with_name("places.json")
        if not places.exists():                                   # the house has a sheet of its own
            continue
        empty_scene()
        preview.bring(room)
        for place in json.loads(places.read_text()).values():
            x, up, away = place["Position"]
            preview.bring(ASSETS / place["Model"], at(x, away, up, turn_z=180 - place["Turn"]))
        for name, clip, moment, x in cast:
            doll = preview.bring(ASSETS / "dolls" / name / f"{name}.glb", at(x, .80))
            moments = motion.frames(clip)
            motion.apply(next(t for t in doll if t.type == "ARMATURE"), next(t for t in doll if t.name.startswith("Face")),
                         moments[int(moment * (len(moments) - 1))])
        for index, thing in enumerate(things):
            preview.bring(thing, at((index - (len(things) - 1) / 2) * .36, .22))
        preview.game_look(own=0.80, lit=0.32)
        preview.soft_light(0.55, 2.2, (0, 1, 1))
        preview.camera((0, -7.4, 1.35), (0, 1, 1.16), lens=57)
        path = SHEETS / f"room_{room.stem}.png"
        preview.render(path, 1400, 880, 24)
        print(path)


def house(words):
    """The house in its garden, as the world map shows it."""
    empty_scene()
    for model in chosen("rooms", ["house"]):
        preview.bring(model)
    preview.game_look(own=0.80, lit=0.32)
    preview.soft_light(0.55, 5, (0, 1, 2))
    preview.camera((0, -13.5, 2.6), (0, 0, 2.25), lens=45)
    preview.render(SHEETS / "house.png", 1400, 900, 32)
    print(SHEETS / "house.png")


def is_small(model):
    """Whether a thing stands on the floor and no part of it is larger than 40 cm; without importing it."""
    document, _ = read_glb(model)
    parts = [document["accessors"][p["attributes"]["POSITION"]]
             for mesh in document["meshes"] for p in mesh["primitives"]]
    return min(part["min"][1] for part in parts) > -.2 and max(value for part in parts for value in part["max"]) < .40


if __name__ == "__main__":
    kind, *words = sys.argv[sys.argv.index("--") + 1:]
    {"props": props, "rooms": rooms, "house": house, "dolls": dolls, "faces": faces, "clips": clips, "clothes": clothes,
     "outfits": outfits}[kind](words)
