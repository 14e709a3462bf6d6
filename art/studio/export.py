"""Writes .glb files. Pictures from assets/textures leave the file and are named by a relative path."""
import hashlib
import json
import os
import struct
import bpy
from .blender import select_only
from .paths import TEXTURES


def export(path, things, clips=False):
    select_only(things)
    bpy.ops.export_scene.gltf(
        filepath=str(path), export_format="GLB", use_selection=True, export_yup=True, export_apply=False,
        export_colors=True, export_extras=True, export_all_influences=False, export_morph=True,
        export_morph_normal=False, export_animations=clips, export_nla_strips=True, export_force_sampling=False,
        export_def_bones=False, export_lights=False, export_cameras=False)
    _share_tiles(path)


def read_glb(path):
    """The JSON part as a dictionary, and the binary part."""
    data = open(path, "rb").read()
    length = struct.unpack("<I", data[12:16])[0]
    return json.loads(data[20:20 + length]), data[28 + length:]


def write_glb(path, document, binary):
    text = json.dumps(document, separators=(",", ":")).encode()
    text += b" " * (-len(text) % 4)
    binary += b"\0" * (-len(binary) % 4)
    with open(path, "wb") as file:
        file.write(struct.pack("<4sII", b"glTF", 2, 28 + len(text) + len(binary)))
        file.write(struct.pack("<I4s", len(text), b"JSON") + text)
        file.write(struct.pack("<I4s", len(binary), b"BIN\0") + binary)


def _share_tiles(path):
    shared = {hashlib.md5(tile.read_bytes()).digest(): tile for tile in sorted(TEXTURES.glob("*.png"))}
    document, binary = read_glb(path)
    views, gone = document.get("bufferViews", []), set()
    for image in document.get("images", []):
        view = views[image["bufferView"]]
        start = view.get("byteOffset", 0)
        tile = shared.get(hashlib.md5(binary[start:start + view["byteLength"]]).digest())
        if tile:
            gone.add(image.pop("bufferView"))
            image.pop("mimeType", None)
            image["uri"] = os.path.relpath(tile, os.path.dirname(path))
    if not gone:
        return
    kept, moved, packed = [], {}, b""
    for index, view in enumerate(views):
        if index in gone:
            continue
        start = view.get("byteOffset", 0)
        packed += b"\0" * (-len(packed) % 4)
        moved[index] = len(kept)
        kept.append({**view, "byteOffset": len(packed)})
        packed += binary[start:start + view["byteLength"]]
    for user in document.get("accessors", []) + document.get("images", []):
        if "bufferView" in user:
            user["bufferView"] = moved[user["bufferView"]]
    document["bufferViews"] = kept
    document["buffers"][0]["byteLength"] = len(packed) + -len(packed) % 4
    write_glb(path, document, packed)
