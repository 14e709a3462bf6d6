"""Pictures drawn by the game's own engine (tools/look). Axes are the game's: x right, y up, z away from the viewer.

    draw([thing(mug, x=.3), *doll("stonar", clip="Waving", moment=.5)], Camera(y=.6, distance=8, height=1.5), (600, 600))
"""
import functools
import json
import os
import subprocess
import tempfile
from collections import namedtuple
import numpy as np
from PIL import Image
from .glb import read_glb, write_glb
from .paths import ASSETS, BUILD, REPOSITORY

LOOK = REPOSITORY / "build" / "release" / "look"

Clip = namedtuple("Clip", "file seconds")
# Looks at (0, y, 0) from a distance and some degrees above, and sees `height` metres there.
Camera = namedtuple("Camera", "y distance height down", defaults=[0])


def thing(model, x=0, y=0, z=0, turn=0, scale=1):
    """A model somewhere; unturned it fronts the viewer."""
    return f"{model}@{x:.4f},{y:.4f},{z:.4f},{180 - turn},{scale:.4f}"


def doll(name, clothes=(), clip=None, moment=0.0, mood=None, **place):
    """A doll and each of its garments. moment: 0..1 of the clip."""
    pose = ""
    if clip:
        file, seconds = all_clips()[clip]
        pose = f":{file}/{clip}/{moment * seconds * .9999:.4f}"
    body = thing(_without_covered(name, clothes), **place) + pose + (f"+{mood}=1" if mood else "")
    return [body] + [thing(garment, **place) + pose if has_bones(garment) else on_head(garment) for garment in clothes]


def has_bones(garment):
    return "skins" in read_glb(garment)[0]


def on_head(model):
    """Headwear has no bones: it hangs on the head of the doll before it."""
    return f"{model}>Head_skn@0,-.555,.004"


def in_hand(model, side="R", grip=0):
    """What the doll before it has in its mitten; grip: how high it is held."""
    return f"{model}>Prop_{side}_jnt@0,{-grip},0"


def outfit(folder):
    return sorted((ASSETS / "clothes" / folder).glob("*.glb"))


@functools.lru_cache(None)
def all_clips():
    """All that dolls can do: {name: (file, seconds)}."""
    result = {}
    for file in sorted((ASSETS / "clips" / "doll").glob("*.glb")):
        document, _ = read_glb(file)
        for clip in document["animations"]:
            length = max(document["accessors"][sampler["input"]]["max"][0] for sampler in clip["samplers"])
            result[clip["name"]] = Clip(file, length)
    return result


def draw(models, camera, size, rooms=()):
    """rooms: models that carry their light."""
    down = np.radians(camera.down)
    field = 2 * np.degrees(np.arctan(camera.height / 2 / camera.distance))
    eye = f"0,{camera.y + camera.distance * np.sin(down)},{-camera.distance * np.cos(down)},{camera.down},0,{field}"
    with tempfile.NamedTemporaryFile(suffix=".png") as file:
        subprocess.run([LOOK, "-o", file.name, "--size", f"{2 * size[0]},{2 * size[1]}", "--camera", eye,
                        *[word for room in rooms for word in ("--room", room)], *models], check=True)
        return Image.open(file.name).convert("RGB").resize(size, Image.LANCZOS)


def write_copy(model, name, document, binary):
    """A changed model, for pictures only."""
    copy = BUILD / f"{name}.glb"
    copy.parent.mkdir(parents=True, exist_ok=True)
    for image in document.get("images", ()):
        if "uri" in image:
            image["uri"] = os.path.relpath(model.parent / image["uri"], copy.parent)
    write_glb(copy, document, binary)
    return copy


def _without_covered(name, clothes):
    """The doll's file; under clothes a copy, in which the triangles that they hide have no area."""
    model = ASSETS / "dolls" / name / f"{name}.glb"
    if not clothes:
        return model
    document, binary = read_glb(model)
    binary = bytearray(binary)
    for garment in clothes:
        hides = next((node["extras"]["hides"] for node in read_glb(garment)[0]["nodes"] if "extras" in node), "{}")
        for covered, ranges in json.loads(hides).items():
            part = next(node for node in document["nodes"] if node["name"] == covered)
            accessor = document["accessors"][document["meshes"][part["mesh"]]["primitives"][0]["indices"]]
            corners = np.frombuffer(binary, "<u2", accessor["count"],
                                    document["bufferViews"][accessor["bufferView"]]["byteOffset"])
            for first, end in ranges:
                corners[3 * first:3 * end] = 0
    return write_copy(model, "dressed/" + "_".join([name] + [garment.stem for garment in clothes]), document, binary)
