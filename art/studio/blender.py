"""The little that we need of Blender: an empty scene, mesh objects from arrays, unwrapping."""
import bpy
import numpy as np


def empty_scene():
    bpy.ops.wm.read_factory_settings(use_empty=True)


def add_object(name, data):
    thing = bpy.data.objects.new(name, data)
    bpy.context.scene.collection.objects.link(thing)
    return thing


def mesh_object(name, vertices, faces, normals=None, uv=None, materials=(), material_of_face=None):
    """Faces are rows of vertex numbers; a row may be padded with -1. uv and normals have one row a vertex."""
    mesh = bpy.data.meshes.new(name)
    mesh.from_pydata([tuple(v) for v in vertices], [], [tuple(int(i) for i in face if i >= 0) for face in faces])
    for material in materials:
        mesh.materials.append(material)
    if material_of_face is not None:
        mesh.polygons.foreach_set("material_index", np.asarray(material_of_face, np.int32))
    mesh.polygons.foreach_set("use_smooth", [True] * len(mesh.polygons))
    if uv is not None:
        layer = mesh.uv_layers.new(name="UVMap")
        layer.data.foreach_set("uv", np.asarray(uv, float)[vertex_of_loop(mesh)].ravel())
    if normals is not None:
        mesh.use_auto_smooth = True          # Blender's own normals would dent rounded boxes
        mesh.normals_split_custom_set_from_vertices([tuple(n) for n in normals])
    return add_object(name, mesh)


def vertex_of_loop(mesh):
    vertices = np.empty(len(mesh.loops), np.int32)
    mesh.loops.foreach_get("vertex_index", vertices)
    return vertices


def set_vertex_colours(thing, colours):
    """colours: one row of four linear values a vertex; see 'Vertex colours' in the README."""
    layer = thing.data.color_attributes.new("Color", "FLOAT_COLOR", "POINT")
    layer.data.foreach_set("color", np.asarray(colours, np.float32).ravel())
    thing.data.color_attributes.active_color = layer


def select_only(things):
    bpy.ops.object.select_all(action="DESELECT")
    for thing in things:
        thing.hide_set(False)
        thing.select_set(True)
    bpy.context.view_layer.objects.active = things[0]


def unwrap(thing, margin=0.012):
    select_only([thing])
    bpy.ops.object.mode_set(mode="EDIT")
    bpy.ops.mesh.select_all(action="SELECT")
    bpy.ops.uv.smart_project(angle_limit=np.radians(66), island_margin=margin, area_weight=0, correct_aspect=True)
    bpy.ops.object.mode_set(mode="OBJECT")


def remove(thing):
    """With its mesh: the exporter stumbles over left meshes that have an empty material slot."""
    mesh = thing.data
    bpy.data.objects.remove(thing)
    bpy.data.meshes.remove(mesh)
