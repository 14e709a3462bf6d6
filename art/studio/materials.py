"""Materials by name. The game has its own material of the same name; what stands here is what a viewer of
the .glb sees, and our previews. All of them multiply their texture by the vertex colour."""
import bpy
from .colours import linear, rgb
from .paths import TEXTURES

WOOD, GLAZE, FELT, METAL = "wood", "glaze", "felt", "metal"
GLASS, LIQUID, RUBBER, GLOW, PAPER = "glass", "liquid", "rubber", "glow", "paper"
CLEAR_GLASS = "clear_glass"  # of drinking glasses: their colours shine through
DRINK = "drink"             # what vessels hold: the game fills them in layers and cuts those at the surface

_known = {
    WOOD: dict(tile="grain.png", roughness=0.55, specular=0.35),
    GLAZE: dict(roughness=0.25, clearcoat=0.25),
    FELT: dict(roughness=0.92, sheen=0.7, relief="felt_n.png", relief_repeats=5, specular=0.2),
    METAL: dict(roughness=0.32, metallic=0.85),
    GLASS: dict(colour="#CDEBF5", roughness=0.06, opacity=0.40, specular=0.8),
    CLEAR_GLASS: dict(colour="#E4F6FA", roughness=0.06, opacity=0.14, specular=0.8),
    LIQUID: dict(roughness=0.15),
    DRINK: dict(roughness=0.15),
    RUBBER: dict(roughness=0.18, specular=0.6, clearcoat=0.5),
    GLOW: dict(roughness=0.9),                      # shines in the dark: lamps, bottles, the view from a window
    PAPER: dict(roughness=0.9, specular=0.15, two_sided=True),
}


def define(name, **properties):
    """A material of one asset's own, for instance a wallpaper: define("kitchen_wall", picture=..., metres=0.62)."""
    _known[name] = properties


def material(name):
    """The named material in the current scene."""
    return bpy.data.materials.get(name) or _create(name, **_known[name])


def brings_its_light(name):
    """Such a material is left alone when a room's light is baked."""
    return name == GLOW or _known[name].get("is_lit", False)


def has_texture(name):
    return any(key in _known[name] for key in ("picture", "tile", "relief"))


def load_picture(path, is_data=False):
    image = bpy.data.images.load(str(path), check_existing=True)
    image.colorspace_settings.name = "Non-Color" if is_data else "sRGB"
    image.pack()
    return image


def _create(name, colour="#FFFFFF", picture=None, tile=None, metres=1.0, roughness=0.8, metallic=0.0, specular=0.5,
            clearcoat=0.0, sheen=0.0, opacity=1.0, relief=None, relief_repeats=1, relief_strength=0.5,
            roughness_picture=None, glow_picture=None, vertex_colours=True, two_sided=False, is_lit=False):
    """picture: a path; tile: a name in assets/textures; metres: what one repeat of the picture covers when the
    texture coordinates count metres; is_lit: the picture has its light already."""
    made = bpy.data.materials.new(name)
    made.use_nodes = True
    made.use_backface_culling = not two_sided
    nodes, link = made.node_tree.nodes, made.node_tree.links.new
    surface = nodes["Principled BSDF"]
    inputs = surface.inputs
    inputs["Base Color"].default_value = (*linear(rgb(colour)), 1)
    for key, value in (("Roughness", roughness), ("Metallic", metallic), ("Specular", specular),
                       ("Clearcoat", clearcoat), ("Sheen", sheen), ("Sheen Tint", 0.6)):
        inputs[key].default_value = value

    def texture(path, repeats=1.0, is_data=False):
        node = nodes.new("ShaderNodeTexImage")
        node.image = load_picture(path, is_data)
        if repeats != 1:
            uv, scale = nodes.new("ShaderNodeUVMap"), nodes.new("ShaderNodeMapping")
            uv.uv_map = "UVMap"
            scale.inputs["Scale"].default_value = (repeats, repeats, 1)
            link(uv.outputs[0], scale.inputs[0])
            link(scale.outputs[0], node.inputs[0])
        return node.outputs["Color"]

    base = None
    if picture or tile:
        base = texture(picture or TEXTURES / tile, 1 / metres)
    if vertex_colours:
        paint = nodes.new("ShaderNodeVertexColor")
        paint.layer_name = "Color"
        if base:
            product = nodes.new("ShaderNodeMixRGB")
            product.blend_type = "MULTIPLY"
            product.inputs["Fac"].default_value = 1
            link(base, product.inputs[1])
            link(paint.outputs["Color"], product.inputs[2])
            base = product.outputs[0]
        else:
            base = paint.outputs["Color"]
    if base:
        link(base, inputs["Base Color"])
    if roughness_picture:
        channels = nodes.new("ShaderNodeSeparateRGB")
        link(texture(roughness_picture, is_data=True), channels.inputs[0])
        link(channels.outputs["G"], inputs["Roughness"])
    if glow_picture:
        link(texture(glow_picture), inputs["Emission"])
    if relief:
        bump = nodes.new("ShaderNodeNormalMap")
        bump.inputs["Strength"].default_value = relief_strength
        link(texture(TEXTURES / relief, relief_repeats, is_data=True), bump.inputs["Color"])
        link(bump.outputs[0], inputs["Normal"])
    if opacity < 1:
        inputs["Alpha"].default_value = opacity
        made.blend_method = "BLEND"
    return made
