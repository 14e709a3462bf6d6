"""Lights and camera for tray pictures, close to what the game's shader draws. Models come from their .glb, so a picture
also proves the export."""
import bpy
import numpy as np
np.bool = bool              # Blender 3.4's glTF importer needs the name that numpy 1.24 dropped
from mathutils import Matrix, Vector
from .blender import add_object
from .colours import linear, rgb
from .materials import GLOW
from .maths import vec


def bring(path, without=()):
    """Imports a .glb into an empty scene; returns its objects, but for those with the given names."""
    bpy.ops.import_scene.gltf(filepath=str(path))
    for name in without:
        bpy.data.objects.remove(bpy.data.objects[name])
    return list(bpy.data.objects)


def turn(things, axis, degrees):
    """Turns them together about an axis through the origin."""
    bpy.context.view_layer.update()
    rotation = Matrix.Rotation(np.radians(degrees), 4, Vector(axis))
    for thing in things:
        if thing.parent is None:
            thing.matrix_world = rotation @ thing.matrix_world


def game_look(own=0.58, lit=0.50):
    """Makes all materials look as in the game: their own colour as a base, one soft key light on top."""
    for material in bpy.data.materials:
        surface = material.node_tree and material.node_tree.nodes.get("Principled BSDF")
        if not surface:
            continue
        if material.blend_method == "BLEND":
            _clear(material)
            continue
        nodes, link = material.node_tree.nodes, material.node_tree.links.new
        base = surface.inputs["Base Color"]

        def times(a, colour):
            node = nodes.new("ShaderNodeMixRGB")
            node.blend_type = "MULTIPLY"
            node.inputs[0].default_value = 1
            link(a, node.inputs[1])
            if isinstance(colour, tuple):
                node.inputs[2].default_value = colour
            else:
                link(colour, node.inputs[2])
            return node.outputs[0]

        if base.links:
            paint = base.links[0].from_socket
        else:
            flat = nodes.new("ShaderNodeRGB")
            flat.outputs[0].default_value = base.default_value
            paint = flat.outputs[0]
        occlusion, shade = nodes.new("ShaderNodeVertexColor"), nodes.new("ShaderNodeMixRGB")
        shade.inputs[1].default_value = (.36, .23, .20, 1)
        shade.inputs[2].default_value = (1, 1, 1, 1)
        link(occlusion.outputs["Alpha"], shade.inputs[0])
        paint = times(paint, shade.outputs[0])

        glow, total = nodes.new("ShaderNodeEmission"), nodes.new("ShaderNodeAddShader")
        shines = material.name.startswith(GLOW)
        glow.inputs["Strength"].default_value = 1 if shines else own
        link(paint, glow.inputs["Color"])
        link(times(paint, (0 if shines else lit,) * 3 + (1,)), base)
        surface.inputs["Sheen"].default_value = 0.4 if surface.inputs["Roughness"].default_value > 0.85 else 0
        output = nodes["Material Output"]
        link(surface.outputs[0], total.inputs[0])
        link(glow.outputs[0], total.inputs[1])
        link(total.outputs[0], output.inputs[0])


def _clear(material):
    """Glass that mirrors the small lamp, and is pale at its rim. The strong lamps would turn all of it into milk."""
    nodes, link = material.node_tree.nodes, material.node_tree.links.new
    rim, share, glass = nodes.new("ShaderNodeLayerWeight"), nodes.new("ShaderNodeMapRange"), nodes.new("ShaderNodeMixShader")
    rim.inputs["Blend"].default_value = .15
    for name, value in (("To Min", .07), ("To Max", .60)):
        share.inputs[name].default_value = value
    mirror, pale, both = (nodes.new(f"ShaderNode{kind}") for kind in ("BsdfGlossy", "Emission", "AddShader"))
    mirror.inputs["Roughness"].default_value = .12
    pale.inputs["Color"].default_value = (*linear(rgb("#A9D3DC")), 1)
    link(mirror.outputs[0], both.inputs[0])
    link(pale.outputs[0], both.inputs[1])
    link(rim.outputs["Fresnel"], share.inputs["Value"])
    link(share.outputs[0], glass.inputs[0])
    link(nodes.new("ShaderNodeBsdfTransparent").outputs[0], glass.inputs[1])
    link(both.outputs[0], glass.inputs[2])
    link(glass.outputs[0], nodes["Material Output"].inputs[0])


def area_light(position, size, power, colour=(1, 1, 1), towards=(0, 0, .6)):
    data = bpy.data.lights.new("light", "AREA")
    data.size, data.energy, data.color = size, power, colour
    light = add_object("light", data)
    light.location = position
    light.rotation_euler = _look(position, towards)
    light.visible_glossy = False                    # big soft lights in the gloss would whiten eyes and glaze
    return light


def camera(position, towards, lens=70):
    data = bpy.data.cameras.new("camera")
    data.lens, data.clip_start = lens, 0.01
    result = add_object("camera", data)
    result.location = position
    result.rotation_euler = _look(position, towards)
    bpy.context.scene.camera = result
    return result


def _look(position, towards):
    return (Vector(towards) - Vector(position)).to_track_quat("-Z", "Y").to_euler()


def highlight(scale, centre):
    """A small lamp that glaze and metal reflect."""
    area_light(vec(*centre) + vec(-1.5, -2.8, 2.3) * scale, .9 * scale, 40 * scale**2, (1, .96, .9),
               centre).visible_glossy = True


def soft_light(ambient=0.55, scale=1.0, centre=(0, 0, .6)):
    """Warm key from the upper left front, cool fill, a rim behind; scale 1 fits a doll."""
    world = bpy.data.worlds.new("world")
    bpy.context.scene.world = world
    world.cycles_visibility.glossy = False          # nor may the sky lie on them like milk
    world.use_nodes = True
    background = world.node_tree.nodes["Background"]
    background.inputs[0].default_value = (*linear(rgb("#FFF1E0")), 1)
    background.inputs[1].default_value = ambient
    for position, size, power, colour in (((-2.0, -2.8, 2.4), 1.6, 130, (1, .92, .82)),
                                          ((3, -2.2, 1.0), 2.5, 14, (.86, .92, 1)),
                                          ((1.4, 2.2, 1.8), 1.0, 90, (1, .88, .76))):
        area_light(vec(*centre) + vec(*position) * scale, size * scale, power * scale**2, colour, centre)


def bounds(things):
    """Low and high corner, and centre, of some objects."""
    bpy.context.view_layer.update()
    corners = np.array([thing.matrix_world @ Vector(corner)
                        for thing in things if thing.type == "MESH" for corner in thing.bound_box])
    return corners.min(0), corners.max(0), (corners.min(0) + corners.max(0)) / 2


def render(path, width, height, samples=48, transparent=False):
    scene = bpy.context.scene
    scene.render.engine = "CYCLES"
    scene.cycles.samples = samples
    scene.cycles.use_denoising = False
    scene.cycles.use_adaptive_sampling = True
    scene.cycles.adaptive_threshold = 0.015
    scene.cycles.max_bounces = 4
    scene.cycles.sample_clamp_indirect = 3
    scene.render.resolution_x, scene.render.resolution_y = width, height
    scene.render.film_transparent = transparent
    scene.view_settings.view_transform = "Standard"      # a filmic curve would bleach the pastels
    scene.render.image_settings.file_format = "PNG"
    scene.render.image_settings.color_mode = "RGBA" if transparent else "RGB"
    scene.render.filepath = str(path)
    bpy.ops.render.render(write_still=True)
