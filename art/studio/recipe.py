"""How an asset script says what it makes.

A recipe is a function with a decorator; its name is the asset's name. `art/KIND/NAME.py` fills the folder
`assets/KIND/NAME/`, and nothing else:

    @picture                  # art/screens/buttons.py -> assets/screens/buttons/felt_round.png
    def felt_round():
        ...
        return image

`@files` is the general form: the function gets the folder and writes what it likes. All others are built on it, with
functools.wraps, which keeps the script's name; those for models stand in models.py. This module needs no Blender."""
import functools
from .pictures import save_png

_recipes = []


def files(recipe):
    """recipe(folder) writes files into the folder."""
    _recipes.append(recipe)
    return recipe


def recipes(script):
    """Those that the module `script` declares itself: what it imports from other scripts brings theirs along."""
    return [recipe for recipe in _recipes if recipe.__module__ == script]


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
