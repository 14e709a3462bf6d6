"""Recipes for models: see recipe.py for how they work."""
import functools
from .blender import empty_scene
from .export import export
from .recipe import files
from .tile_picture import FRONT, tile_picture


def prop(recipe=None, view=FRONT, without=(), lean=0):
    """The function returns the objects of a thing that stands on its origin and fronts the viewer.
    Makes NAME.glb, and NAME.png for trays. Flat things are pictured from above: @prop(view=ABOVE). Cups are pictured
    as they come, empty: @prop(without=["Liquid"]). What is long and thin lies slantwise in its tile: @prop(lean=45)."""
    if recipe is None:
        return functools.partial(prop, view=view, without=without, lean=lean)
    return _model(recipe, view, without, lean)


def model(recipe):
    """The function returns the objects of any other model: a room, a doll. Makes NAME.glb."""
    return _model(recipe)


def garment(recipe=None, in_wardrobe=True):
    """The function returns a Garment: one of the cuts in tailor.py, or one of its own. Makes NAME.glb, and NAME.png for
    the wardrobe's trays; what does not hang there needs none: @garment(in_wardrobe=False)."""
    if recipe is None:
        return functools.partial(garment, in_wardrobe=in_wardrobe)

    @functools.wraps(recipe)
    def write(folder):
        empty_scene()
        piece, path = recipe(), folder / f"{recipe.__name__}.glb"
        export(path, piece.build())
        if in_wardrobe:
            tile_picture(path, path.with_suffix(".png"), piece.view, reshaped=piece.pictured)
    files(write)
    return recipe


def _model(recipe, view=None, without=(), lean=0):
    @functools.wraps(recipe)
    def write(folder):
        empty_scene()
        path = folder / f"{recipe.__name__}.glb"
        export(path, recipe())
        if view:
            tile_picture(path, folder / f"{recipe.__name__}.png", view, without=without, lean=lean)
    files(write)
    return recipe
