"""What hangs from the shoulders: wings, capes, a rucksack. It is of felt, as headwear is, and swings on its own bones:

    @backwear
    def bat_wings(back, kit):
        kit.cutout(outline, .02, colour=PLUM, material=FELT, place=at(y=back.surface(0, .42).max()))

writes bat_wings.glb for all dolls, and bat_wings_stonar.glb, which goes over his shell. Of wings there is also a model
for Boltessa: they lean back below the corners of her head. A cape also gets a model for each doll whose tail would come
through it, or hardly stick out of it: there the tail isn't seen. Points are in the world."""
import functools
import json
import numpy as np
from mathutils import Vector
from mathutils.bvhtree import BVHTree
from dolls.stonar import Stonar
from .blender import empty_scene
from .body import body_version, torso, weights as body_weights
from .export import export
from .glb import read_glb
from .headwear import BARELY, CAST, HeadKit
from .maths import smooth_step
from .paths import ASSETS
from .recipe import files
from .skeleton import INDEX, POSITION, armature, bind, chain_weights
from .tile_picture import TURNED, tile_picture


BEHIND = (-1.5, 2.9, 1.0)                                         # where capes are pictured from


class Back:
    """The back of a doll, with the shell of the one who has one. lean: metres for each metre upwards that wings lean
    back, to keep clear of a head."""

    def __init__(self, shell=None, lean=0):
        self._shell, self.lean = shell, lean

    def surface(self, x, z):
        """How far behind the middle the back is at these places; 0 beside it."""
        x, z = np.broadcast_arrays(np.asarray(x, float), z)
        p = np.stack([x.ravel(), np.full(x.size, .42), z.ravel()], 1)
        for _ in range(70):
            distance = torso(p) if self._shell is None else np.minimum(torso(p), self._shell(p))
            p[:, 1] = np.maximum(p[:, 1] - np.clip(distance, -.01, .04) * .9, 0)
        return p[:, 1].reshape(x.shape)


    @staticmethod
    def around(degrees, z, off):
        """Round neck and chest, from the front's middle on: so many metres off the body."""
        way = np.stack([np.sin(np.radians(degrees)), -np.cos(np.radians(degrees)), 0 * z], 1)
        p = way * .25 + np.stack([0 * z, 0 * z, z], 1)
        for _ in range(50):
            p -= way * np.clip(torso(p) - off, -.01, .04)[:, None] * .9
        return p

    @staticmethod
    def front(z):
        """Where the chest is, in its middle."""
        p = np.array([(0, -.30, z)])
        for _ in range(50):
            p[:, 1] += np.clip(torso(p), -.01, .04) * .9
        return p[0, 1]


def on_cape(p):
    """From the shoulders down: the chest, the upper half of a cape, the lower one."""
    result = np.zeros((len(p), len(INDEX)))
    links = chain_weights(p, [(POSITION["Cape_01_skn"], (0, 0, -1), .03), (POSITION["Cape_02_skn"], (0, 0, -1), .09)])
    hangs = smooth_step(0, .06, p[:, 1])                         # a clasp in front doesn't
    for bone, share in zip(("Spine_03_skn", "Cape_01_skn", "Cape_02_skn"), links):
        result[:, INDEX[bone]] = share * hangs
    result[:, INDEX["Spine_03_skn"]] += 1 - hangs
    return result


def on_wings(p):
    """Stiff, and held by the chest; their tips flutter."""
    result = np.zeros((len(p), len(INDEX)))
    loose = smooth_step(.05, .30, np.abs(p[:, 0]))
    result[:, INDEX["Spine_03_skn"]], result[:, INDEX["Cape_01_skn"]] = 1 - loose, loose
    return result


def on_body(p):
    return body_weights(p)


def _hidden_tails(cape):
    """Of each doll whose tail is best hidden below the cape: how many triangles it has."""
    def above(point, way):
        return cloth.ray_cast(Vector(point), Vector((0, way, 0)))[0] is not None
    cloth = BVHTree.FromPolygons([tuple(vertex.co) for vertex in cape.data.vertices],
                                 [tuple(face.vertices) for face in cape.data.polygons])
    for doll in (kind.__name__.lower() for kind in CAST if kind is not Stonar):
        document, binary = read_glb(ASSETS / "dolls" / doll / f"{doll}.glb")
        number = next(node["mesh"] for node in document["nodes"] if node["name"] == "Tail")
        tail = document["meshes"][number]["primitives"][0]
        places = document["accessors"][tail["attributes"]["POSITION"]]
        start = document["bufferViews"][places["bufferView"]]["byteOffset"] + places.get("byteOffset", 0)
        points = np.frombuffer(binary, "<f4", places["count"] * 3, start).reshape(-1, 3)
        seen = [point for point in points[:, [0, 2, 1]] * (1, -1, 1) if not above(point, 1)]
        if len(seen) < BARELY * len(points) or any(above(point, -1) for point in seen):
            yield doll, document["accessors"][tail["indices"]]["count"] // 3


def backwear(recipe=None, weights=on_wings, view=TURNED, over_shell=True):
    """recipe(back, kit) makes the piece. weights: on_wings, on_cape or on_body. over_shell: what lies in front needs no
    model for Stonar."""
    if recipe is None:
        return functools.partial(backwear, weights=weights, view=view, over_shell=over_shell)

    @functools.wraps(recipe)
    def write(folder):
        name = "".join(word.title() for word in recipe.__name__.split("_"))
        backs = {"": Back()}
        if over_shell:
            backs["_stonar"] = Back(Stonar().tail()[0].shape)
        if weights is on_wings:
            backs["_boltessa"] = Back(lean=.6)
        for suffix, back in backs.items():
            empty_scene()
            kit = HeadKit()
            recipe(back, kit)
            thing, skeleton = kit.build(name, floor=False), armature()
            points = np.empty(len(thing.data.vertices) * 3)
            thing.data.vertices.foreach_get("co", points)
            bind(thing, weights(points.reshape(-1, 3)), skeleton)
            thing["body"], thing["hides"] = body_version(), json.dumps({"Body": []})
            export(folder / f"{recipe.__name__}{suffix}.glb", [skeleton, thing])
            for doll, triangles in _hidden_tails(thing) if weights is on_cape and not suffix else ():
                thing["hides"] = json.dumps({"Body": [], "Tail": [[0, triangles]]})
                export(folder / f"{recipe.__name__}_{doll}.glb", [skeleton, thing])
        tile_picture(folder / f"{recipe.__name__}.glb", folder / f"{recipe.__name__}.png", view)
    files(write)
    return recipe
