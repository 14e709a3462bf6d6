"""Recipes for models: see recipe.py for how they work."""
import functools
from .blender import empty_scene
from .export import export
from .recipe import files
from .tile_picture import tile_picture


def prop(recipe):
    """The function returns the objects of a thing that stands on its origin and fronts the viewer.
    Makes NAME.glb, and NAME.png for trays."""
    return _model(recipe, tray_picture=True)


def model(recipe):
    """The function returns the objects of any other model: a room, a doll, a garment. Makes NAME.glb."""
    return _model(recipe)


def _model(recipe, tray_picture=False):
    @functools.wraps(recipe)
    def write(folder):
        empty_scene()
        path = folder / f"{recipe.__name__}.glb"
        export(path, recipe())
        if tray_picture:
            tile_picture(path, folder / f"{recipe.__name__}.png")
    files(write)
    return recipe
