"""Writes .glb files: Blender's exporter, then a pass that makes them smaller."""
import hashlib
import json
import os
import bpy
import numpy as np
from .blender import select_only
from .glb import read_glb, write_glb
from .paths import FLOORS, ROOM_PICTURES, TEXTURES, WALLPAPERS

FLOAT, UNSIGNED_SHORT = 5126, 5123
NOISE = 2.5e-9


def export(path, things):
    select_only(things)
    bpy.ops.export_scene.gltf(
        filepath=str(path), export_format="GLB", use_selection=True, export_yup=True, export_apply=False,
        export_colors=True, export_extras=True, export_all_influences=False, export_morph=True,
        export_morph_normal=False, export_animations=False, export_lights=False, export_cameras=False)
    document, binary = read_glb(path)
    chunks = [binary[view.get("byteOffset", 0):][:view["byteLength"]] for view in document.get("bufferViews", [])]
    _share_pictures(path, document, chunks)
    _drop_unused_coordinates(document, chunks)
    _shorten_attributes(document, chunks)
    _drop_noise(document, chunks)
    write_glb(path, document, _pack(document, chunks))


def _share_pictures(path, document, chunks):
    """Pictures that lie in a shared folder are not packed but named by a relative path."""
    files = [file for folder in (TEXTURES, WALLPAPERS, FLOORS, ROOM_PICTURES) for file in sorted(folder.glob("*.png"))]
    shared = {hashlib.md5(file.read_bytes()).digest(): file for file in files}
    for image in document.get("images", []):
        file = shared.get(hashlib.md5(chunks[image["bufferView"]]).digest())
        if file:
            chunks[image.pop("bufferView")] = None
            image.pop("mimeType", None)
            image["uri"] = os.path.relpath(file, path.parent)


def _drop_unused_coordinates(document, chunks):
    """Texture coordinates of materials without a texture."""
    primitives = [p for mesh in document.get("meshes", []) for p in mesh["primitives"]]
    for primitive in primitives:
        material = json.dumps(document["materials"][primitive["material"]])
        if "Texture" not in material and "TEXCOORD_0" in primitive["attributes"]:
            accessor = document["accessors"][primitive["attributes"].pop("TEXCOORD_0")]
            chunks[accessor.pop("bufferView")] = None
    _renumber_accessors(document, primitives)


def _renumber_accessors(document, primitives):
    """Leaves out accessors that have lost their data."""
    moved, kept = {}, []
    for index, accessor in enumerate(document["accessors"]):
        if "bufferView" in accessor:
            moved[index] = len(kept)
            kept.append(accessor)
    document["accessors"] = kept
    for primitive in primitives:
        for table in [primitive["attributes"], *primitive.get("targets", [])]:
            table.update({name: moved[index] for name, index in table.items()})
        primitive["indices"] = moved[primitive["indices"]]
    for skin in document.get("skins", []):
        skin["inverseBindMatrices"] = moved[skin["inverseBindMatrices"]]
    for clip in document.get("animations", []):
        for sampler in clip["samplers"]:
            sampler.update(input=moved[sampler["input"]], output=moved[sampler["output"]])


def _shorten_attributes(document, chunks):
    """Colours and weights need no floats: 16 bits do."""
    attributes = [p["attributes"] for mesh in document.get("meshes", []) for p in mesh["primitives"]]
    colours, weights = ({a[name] for a in attributes if name in a} for name in ("COLOR_0", "WEIGHTS_0"))
    for index in sorted(colours | weights):
        accessor = document["accessors"][index]
        if accessor["componentType"] == FLOAT:
            values = np.frombuffer(chunks[accessor["bufferView"]], "<f4").reshape(-1, 4)
            values = np.round(np.clip(values, 0, 1) * 65535)
            if index in weights:                                   # which must still add up to 1
                rows = np.arange(len(values))
                values[rows, values.argmax(1)] += 65535 - values.sum(1)
            chunks[accessor["bufferView"]] = values.astype("<u2").tobytes()
            accessor.update(componentType=UNSIGNED_SHORT, normalized=True)
            accessor.pop("min", None)
            accessor.pop("max", None)


def _drop_noise(document, chunks):
    """What should be 0 is some 1e-19, and another such number on another processor."""
    for accessor in document["accessors"]:
        if accessor["componentType"] == FLOAT:
            values = np.frombuffer(chunks[accessor["bufferView"]], "<f4")
            chunks[accessor["bufferView"]] = np.where(np.abs(values) < NOISE, 0, values).astype("<f4").tobytes()
            for limit in {"min", "max"} & accessor.keys():
                accessor[limit] = [0 if abs(value) < NOISE else value for value in accessor[limit]]


def _pack(document, chunks):
    kept, moved, packed = [], {}, b""
    for index, (view, chunk) in enumerate(zip(document.get("bufferViews", []), chunks)):
        if chunk is None:
            continue
        moved[index] = len(kept)
        kept.append({**view, "byteOffset": len(packed), "byteLength": len(chunk)})
        packed += chunk + b"\0" * (-len(chunk) % 4)
    for user in document.get("accessors", []) + document.get("images", []):
        if "bufferView" in user:
            user["bufferView"] = moved[user["bufferView"]]
    document["bufferViews"] = kept
    document["buffers"][0]["byteLength"] = len(packed)
    return packed
