"""How an asset script says what it makes.

A recipe is a function with a decorator; its name is the asset's name. `art/KIND/NAME.py` fills the folder
`assets/KIND/NAME/`, and nothing else:

    @picture                  # art/screens/buttons.py -> assets/screens/buttons/felt_round.png
    def felt_round():
        ...
        return image

`@files` is the general form: the function gets the folder and writes what it likes. All others are built on it;
those for models stand in models.py. This module needs no Blender."""
import functools
from .pictures import save_png

_recipes = []
output_folder = None         # set by run.py


def beside(name):
    """The path of another file of the same script, for instance the wallpaper that a room's model shows. Recipes
    run in the order in which they stand."""
    return output_folder / name


def files(recipe):
    """recipe(folder) writes files into the folder."""
    _recipes.append(recipe)
    return recipe


def recipes():
    return list(_recipes)


def picture(recipe):
    """The function returns a PIL image, or an sRGB array 0..1 with the bottom row first; saved as NAME.png."""
    @functools.wraps(recipe)
    def write(folder):
        result, path = recipe(), folder / f"{recipe.__name__}.png"
        if hasattr(result, "save"):
            result.save(path, optimize=True)
        else:
            save_png(path, result)
    files(write)
    return recipe
