"""A doll is the shared body in its own colours, and a head, ears and tail of its own. One class per doll says only
what is special about it; see dolls/velvetine.py.

Heads are modelled around their own middle: (0, -.2, 0) is the tip of the nose, (0, 0, .21) the crown."""
import numpy as np
from .blender import mesh_object, remove, set_vertex_colours, unwrap
from .body import body_mesh, body_version, weights as body_weights
from .colours import rgb
from .faces import MOODS, Face
from .light import Surroundings
from .materials import define, material
from .maths import smooth_step, vec
from .paint import Texels, felt, inlay, plain, stitches, warm_creases
from .paths import BUILD
from .pictures import save_png
from .shapes import ellipsoid, join, mesh, normals
from .skeleton import BONES, INDEX, POSITION, armature, bind, chain_weights
from .sweep import Strip, mirrored

HEAD, HEAD_SIZE = vec(0, 0, .732), 1.09   # where the middle of every head lies, and how much heads grow there
RIGID = {"Hair": "Hair_01_skn", "Head": "Head_skn", "Back": "Spine_02_skn"}


def from_head(p):
    """Head space -> world."""
    return HEAD + p * HEAD_SIZE


def to_head(p):
    return (p - HEAD) / HEAD_SIZE


class Part:
    """A sewn piece of its own: an ear, a horn, a tail. shape: a Strip, or a distance function with the cell size of
    its mesh. colour: one, or a function of points. bone: the chain it swings with: 'Ear_L', 'Ear_R', 'Tail',
    'Hair'; or what it is fixed to: 'Head', 'Back'."""

    def __init__(self, shape, colour, bone="Head", cell=.025, low=None, high=None):
        self.shape, self.colour, self.bone = shape, colour, bone
        if isinstance(shape, Strip):
            self.vertices, self.quads, self.normals = shape.mesh()
        else:
            self.vertices, self.quads = mesh(shape, low, high, cell)
            self.normals = normals(shape, self.vertices)

    def paint(self, p):
        return self.colour(p) if callable(self.colour) else plain(p, self.colour)

    def weights(self, p):
        """p in the world."""
        result = np.zeros((len(p), len(BONES)))
        if self.bone == "Tail":
            bones = ["Tail_01_skn", "Tail_02_skn", "Tail_03_skn"]
            shares = chain_weights(p, [(POSITION[bone], (0, 1, .2), .035) for bone in bones[1:]])
        elif self.bone.startswith("Ear"):
            bones = [self.bone + "_01_skn", self.bone + "_02_skn"]
            outwards = .4 if self.bone == "Ear_L" else -.4
            shares = chain_weights(p, [(POSITION[bones[1]], (outwards, 0, 1), .11)])
        else:
            bones, shares = [RIGID[self.bone]], [np.ones(len(p))]
        for bone, share in zip(bones, shares):
            result[:, INDEX[bone]] = share
        return result


def pair(points, radii, colour, bone="Head", **strip):
    """The same strip on both sides; points are those of the doll's left. colour may be a function (points, strip)."""
    result = []
    for side, line in (("L", points), ("R", mirrored(points))):
        shape = Strip(line, radii, **strip)
        own = (lambda p, shape=shape: colour(p, shape)) if callable(colour) else colour
        result.append(Part(shape, own, bone + "_" + side if bone == "Ear" else bone))
    return result


class Doll:
    fur = cream = "#FFFFFF"
    blush, blush_at = "#EE7F7B", (.180, -.165, -.115)       # colour; place of the left cheek
    stitch = "#B98F6E"
    crown_seam = True
    skull_cell = .0375

    # ---- what a doll says about itself ----

    def skull(self, p):
        """Distance to the head. The default is a plump one, wider than tall, with low cheeks."""
        return join(.075, ellipsoid(p, (0, 0, 0), (.243, .215, .208)), self.cheeks(p))

    def cheeks(self, p, width=.150, out=.125, low=-.088):
        return np.minimum(ellipsoid(p, (out, -.048, low), (width, .145, .120)),
                          ellipsoid(p, (-out, -.048, low), (width, .145, .120)))

    def parts(self):
        return []

    def tail(self):
        """Parts in the world, not around the head."""
        return []

    def paint_head(self, p, colours):
        """colours: the fur; returns it with patches."""
        return colours

    def paint_body(self, p, colours):
        """The default is a cream tummy with a line of stitches."""
        tummy = ellipsoid(p, (0, -.135, .292), (.098, .09, .108))
        front = (p[:, 1] < 0) * 1.0
        colours = inlay(colours, tummy, self.cream, front)
        along = np.arctan2(p[:, 2] - .292, p[:, 0]) * .095
        return stitches(colours, np.where(front > 0, tummy + .009, 1), along, self.stitch)

    def face(self, face):
        raise NotImplementedError

    # ---- putting it together ----

    def build(self):
        """The skeleton and the meshes Body, Head, Face and Tail."""
        skeleton = armature(type(self).__name__)
        body_points, body_quads, body_normals = body_mesh()
        skull = Part(self.skull, self._head_colours, "Skull", self.skull_cell, (-.36, -.40, -.30), (.36, .32, .28))
        face = Face(self.skull, skull.vertices, skull.quads)
        head = [skull] + self.parts()
        for part in head:
            part.vertices = from_head(part.vertices)
        pieces = head + self.tail()

        points = np.concatenate([body_points] + [part.vertices for part in pieces])
        starts = np.cumsum([len(body_points)] + [len(part.vertices) for part in pieces])
        quads = np.concatenate([body_quads] + [part.quads + start for part, start in zip(pieces, starts)])
        normal = np.concatenate([body_normals] + [part.normals for part in pieces])
        openness = Surroundings(points, quads.tolist(), floor=False).openness(points, normal, .22, 32)
        openness = .30 + .70 * openness

        things = [skeleton, self._body(skeleton, body_points, body_quads, body_normals, openness[:len(body_points)])]
        rest = slice(len(body_points), None)
        things += self._sewn(skeleton, pieces, len(head), quads[len(body_quads):] - len(body_points), openness[rest])
        things.insert(3, self._face(face, skeleton))
        return things

    def _head_colours(self, p):
        colours = self.paint_head(p, plain(p, self.fur))
        x, y, z = self.blush_at
        for side in (1, -1):
            distance = np.linalg.norm((p - vec(x * side, y, z)) * vec(1, .7, 1.2), axis=1)
            blush = .62 * np.exp(-(distance / .048)**2)[:, None]
            colours = colours * (1 - blush) + rgb(self.blush) * blush
        if self.crown_seam:
            behind = (p[:, 1] > -.11) | (p[:, 2] > .085)
            colours = colours * (1 - .20 * behind * smooth_step(.0050, .0012, np.abs(p[:, 0])))[:, None]
        return colours

    def _body(self, skeleton, points, quads, normal, openness):
        thing = mesh_object("Body", points, quads, normal)
        unwrap(thing)
        texels = Texels(thing, 512, openness)
        p = texels.positions
        colours = self.paint_body(p, plain(p, self.fur))
        thing.data.materials.append(self._felt("body", texels, colours, 7))
        set_vertex_colours(thing, np.column_stack([np.ones((len(points), 3)), openness]))
        thing["body"] = body_version()
        bind(thing, body_weights(points), skeleton)
        return thing

    def _sewn(self, skeleton, pieces, head_pieces, quads, openness):
        """Head and Tail share one texture."""
        points = np.concatenate([part.vertices for part in pieces])
        normal = np.concatenate([part.normals for part in pieces])
        owner = np.concatenate([np.full(len(part.quads), i) for i, part in enumerate(pieces)])
        whole = mesh_object("whole", points, quads, normal, materials=[None] * len(pieces), material_of_face=owner)
        unwrap(whole, .008)
        texels = Texels(whole, 512, openness)
        colours = np.zeros((len(texels.parts), 3))
        for index, part in enumerate(pieces):
            own = texels.parts == index
            p = texels.positions[own]
            colours[own] = part.paint(to_head(p) if index < head_pieces else p)
        cloth = self._felt("head", texels, colours, 9)
        coordinates = np.empty(len(whole.data.loops) * 2)
        whole.data.uv_layers.active.data.foreach_get("uv", coordinates)
        coordinates = coordinates.reshape(-1, 2)
        loops = np.concatenate([[0], np.cumsum([len(p.vertices) for p in whole.data.polygons])])
        remove(whole)

        weights = np.concatenate([self._skull_weights(part.vertices) if part.bone == "Skull" else part.weights(part.vertices)
                                  for part in pieces])
        things = []
        for name, mine in (("Head", owner < head_pieces), ("Tail", owner >= head_pieces)):
            if not mine.any():
                continue
            used = np.unique(quads[mine])
            renumbered = np.full(len(points), -1)
            renumbered[used] = np.arange(len(used))
            thing = mesh_object(name, points[used], renumbered[quads[mine]], normal[used], materials=[cloth])
            layer = thing.data.uv_layers.new(name="UVMap")
            corners = np.concatenate([np.arange(loops[i], loops[i + 1]) for i in np.nonzero(mine)[0]])
            layer.data.foreach_set("uv", coordinates[corners].ravel())
            set_vertex_colours(thing, np.column_stack([np.ones((len(used), 3)), openness[used]]))
            bind(thing, weights[used], skeleton)
            things.append(thing)
        return things

    def _felt(self, name, texels, colours, relief_repeats):
        """Cloth with its own picture."""
        colours = felt(colours, texels.positions) * warm_creases(texels.openness)
        BUILD.mkdir(parents=True, exist_ok=True)
        path = BUILD / f"{type(self).__name__.lower()}_{name}.png"
        save_png(path, texels.picture(colours), small=True)
        define(name, picture=path, roughness=.92, sheen=.9, specular=.2, relief="felt_n.png",
               relief_repeats=relief_repeats)
        return material(name)

    @staticmethod
    def _skull_weights(p):
        """The chin follows the jaw a little."""
        p = to_head(p)
        result = np.zeros((len(p), len(BONES)))
        jaw = smooth_step(-.11, -.16, p[:, 2]) * smooth_step(-.10, -.18, p[:, 1]) * .7
        result[:, INDEX["Jaw_skn"]], result[:, INDEX["Head_skn"]] = jaw, 1 - jaw
        return result

    def _face(self, face, skeleton):
        self.face(face)
        points, normal, colours, moods, shares = face.joined()
        define("eyes", roughness=.40)
        define("thread", roughness=.8, specular=.3)
        thing = mesh_object("Face", from_head(points), face.faces, normal,
                            materials=[material("eyes"), material("thread")],
                            material_of_face=face.materials)
        set_vertex_colours(thing, np.column_stack([colours, np.ones(len(points))]))
        thing.shape_key_add(name="Basis")
        for mood in MOODS:
            key = thing.shape_key_add(name=mood)
            key.data.foreach_set("co", from_head(moods[mood]).ravel())
        weights = np.zeros((len(points), len(BONES)))
        for column, bone in enumerate(("Jaw_skn", "Eye_L_skn", "Eye_R_skn")):
            weights[:, INDEX[bone]] = shares[:, column]
        weights[:, INDEX["Head_skn"]] = 1 - shares.sum(1)
        bind(thing, weights, skeleton)
        return thing
