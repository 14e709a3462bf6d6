"""The two parts of a .glb file. Needs no Blender."""
import json
import struct
import numpy as np


def read_glb(path):
    """The JSON part as a dictionary, and the binary part."""
    data = open(path, "rb").read()
    length = struct.unpack("<I", data[12:16])[0]
    return json.loads(data[20:20 + length]), data[28 + length:]


def write_glb(path, document, binary):
    text = json.dumps(document, separators=(",", ":")).encode()
    text += b" " * (-len(text) % 4)
    with open(path, "wb") as file:
        file.write(struct.pack("<4sII", b"glTF", 2, 28 + len(text) + len(binary)))
        file.write(struct.pack("<I4s", len(text), b"JSON") + text)
        file.write(struct.pack("<I4s", len(binary), b"BIN\0") + binary)


def bounds(path):
    """The low and the high corner of a model whose nodes are not turned."""
    document, _ = read_glb(path)

    def corners(index, origin):
        node = document["nodes"][index]
        origin = origin + node.get("translation", 0)
        for primitive in document["meshes"][node["mesh"]]["primitives"] if "mesh" in node else ():
            positions = document["accessors"][primitive["attributes"]["POSITION"]]
            yield from (origin + positions["min"], origin + positions["max"])
        for child in node.get("children", ()):
            yield from corners(child, origin)

    found = np.array([corner for root in document["scenes"][0]["nodes"] for corner in corners(root, np.zeros(3))])
    return found.min(0), found.max(0)
