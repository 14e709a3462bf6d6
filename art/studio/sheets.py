"""Contact sheets of models, drawn by the game's engine. Run through art/sheet."""
import json
import re
import sys
from pathlib import Path
import numpy as np
from PIL import Image
from scipy import ndimage

sys.path.insert(0, str(Path(__file__).resolve().parent.parent))
from studio.colours import linear, rgb                                       # noqa: E402
from studio.glb import bounds, read_glb                                     # noqa: E402
from studio.paths import ASSETS, SHEETS                                     # noqa: E402
from studio.stage import (Camera, all_clips, doll, draw, in_hand, outfit, thing,    # noqa: E402
                          write_copy)

CAST = sorted(model.stem for model in (ASSETS / "dolls").glob("*/*.glb"))
MOODS = (None, "blink", "smile", "open", "surprised", "sad")
# Parts that take the colour of an ingredient, and which of its colours: see PaintableIngredient and IcingLayer.
PAINTED = dict(Topping=None, Filling=None, Flavour="Icing", Icing="Icing", Batter="Icing")
POSES = [("Idle", 0, 8), ("Idle", 0, 160), ("Waving", .5, -20), ("Sitting", 0, 35), ("Dancing1", .1, -25),
         ("Dancing3", .06, 20)]                                             # clip, moment, degrees turned
HARD = [("Idle", 0, 0), ("Idle", 0, 150), ("BeachTwist", .25, -30), ("Dancing2", .27, 40), ("GlitterHop", .19, 0),
        ("TappingFoot", .6, 60), ("Sitting", 0, 35), ("Lying", 0, 60)]
PLAYTHINGS = ("mug/mug", "baking/cake", "fruit/apple", "crockery/teapot", "toys/ball", "books/book_pile",
              "potions/love_potion", "toys/toy_robot", "plants/cactus", "toys/drum")

# What mittens have in clips that begin so, and how high they hold it.
HELD = {"Holding": ("mug/mug", 0), "Refusing": ("vegetables/cheese", 0), "Eating": ("fruit/apple", 0),
        "Drinking": ("mug/mug", 0), "Shaking": ("bottles/rose_bottle", 0), "Sweeping": ("household/broom", .38),
        "Reading": ("books/story_book", 0), "Singing": ("microphone/microphone", .33), "Lifting": ("trophies/trophy", 0),
        "Strumming": ("instruments/guitar", 0)}


def chosen(kind, words, suffix=".glb"):
    files = sorted((ASSETS / kind).rglob("*" + suffix))
    files = [file for file in files if not words or any(word in str(file.relative_to(ASSETS)) for word in words)]
    return files or sys.exit(f"Nothing in assets/{kind} has {' or '.join(words)} in its path.")


def save(name, pictures, columns=1, background="#8FC3B4"):
    """Pictures of one size, in rows."""
    width, height = pictures[0].size
    sheet = Image.new("RGB", (columns * width, -(-len(pictures) // columns) * height), background)
    for index, picture in enumerate(pictures):
        sheet.paste(picture, (index % columns * width, index // columns * height), picture.convert("RGBA"))
    sheet.save(SHEETS / f"{name}.png")
    print(SHEETS / f"{name}.png")


def row(dolls, width=1.0, low=-.08, high=1.45, pixels=220):
    """Dolls side by side, each given by the arguments of stage.doll. width, low, high: metres; pixels: to a metre."""
    models = [model for index, one in enumerate(dolls)
              for model in doll(**one, x=(index - (len(dolls) - 1) / 2) * width) + held(one.get("clip"))]
    size = round(len(dolls) * width * pixels), round((high - low) * pixels)
    return draw(models, Camera((low + high) / 2, 30, high - low, down=4), size)


def held(clip):
    """What the doll has in its mittens in that clip."""
    model, grip = next((thing for start, thing in HELD.items() if (clip or "").startswith(start)), (None, 0))
    if clip and clip.endswith("TwoHands"):
        model = "crockery/soup_bowl"
    return [in_hand(ASSETS / "props" / f"{model}.glb", "L" if clip.endswith("Left") else "R", grip)] if model else []


def in_black(picture):
    pixels = np.asarray(picture, int)
    covered = ndimage.binary_closing(np.abs(pixels - pixels[0, 0]).max(2) > 2, iterations=2)     # cream is close to the wall
    return Image.fromarray(np.where(covered[..., None], 20, pixels[0, 0]).astype(np.uint8))


def posed(name, clothes):
    return row([dict(name=name, clothes=clothes, clip=clip, moment=moment, turn=turn) for clip, moment, turn in POSES])


def props(words):
    """Tray pictures about as large as on a phone."""
    save("props", [Image.open(file).convert("RGBA").resize((160, 160), Image.LANCZOS)
                   for file in chosen("props", words, ".png")], 10)


def shelf(models, columns, pixels):
    """Rows of models, all made equally large."""
    rows = []
    for first in range(0, len(models), columns):
        placed = []
        for index, model in enumerate(models[first:first + columns]):
            low, high = bounds(model)
            scale = .74 / (high - low).max()
            x, y, _ = (low + high) / 2 * scale
            placed.append(thing(model, index - (columns - 1) / 2 - x, -y, turn=20, scale=scale))
        rows.append(draw(placed, Camera(0, 30, 1, down=16), (columns * pixels, pixels)))
    return rows


def things(words):
    """The models themselves as the game lights them; the fewer, the larger."""
    models = chosen("props", words)
    columns = min(len(models), 8)
    save("things", shelf(models, columns, min(1600 // columns, 600)))


def painted(model, food):
    """A copy of a dish as the game colours it with an ingredient."""
    document, binary = read_glb(model)
    binary, colours = bytearray(binary), {None: food["DefaultColor"], **food.get("ColorOverrides", {})}
    for node in (node for node in document["nodes"] if node["name"] in PAINTED):
        for primitive in document["meshes"][node["mesh"]]["primitives"]:
            accessor = document["accessors"][primitive["attributes"]["COLOR_0"]]
            start = document["bufferViews"][accessor["bufferView"]]["byteOffset"]
            paint = np.frombuffer(binary, "<u2", accessor["count"] * 4, start).reshape(-1, 4)
            paint[:, :3] = linear(rgb(colours.get(PAINTED[node["name"]], colours[None]))) * 65535
    return write_copy(model, f"painted/{model.stem}_{food['ID']}", document, binary)


def dishes(words):
    """Each dish that takes a colour, in that of every food."""
    foods = [json.loads(file.read_text()) for file in sorted((ASSETS / "ingredients").glob("*.asset.json"))]
    models = [model for model in chosen("props", words)
              if any(node["name"] in PAINTED for node in read_glb(model)[0]["nodes"])]
    for first in range(0, len(models), 12):
        save(f"dishes_{first // 12 + 1}", [row for food in foods for row in
                                           shelf([painted(model, food) for model in models[first:first + 12]], 12, 130)])


def dolls(words):
    """The cast from the front and from behind, and in black."""
    names = [model.stem for model in chosen("dolls", words)]
    front, back = ([row([dict(name=name, clip="Idle", turn=turn) for name in names[first:first + 4]], pixels=340)
                    for first in range(0, len(names), 4)] for turn in (0, 150))
    save("dolls", front)
    save("dolls_behind", back)
    save("dolls_black", [in_black(picture) for picture in front])


def faces(words):
    """Every doll in every mood."""
    save("faces", [row([dict(name=model.stem, mood=mood) for mood in MOODS], .86, .42, 1.08, 300)
                   for model in chosen("dolls", words)])


def clips(words):
    """Each clip as a film of ten moments, on a doll in a dress and on one in trousers. Words name clips and dolls."""
    names = [word for word in words if word in CAST] or ["velvetine", "fangor"]
    wanted = [clip for clip in all_clips() if any(word in clip.lower() for word in words)] or all_clips()
    for clip in wanted:
        moments = np.linspace(0, .45 if clip.startswith("Dancing") else 1, 10)        # dances repeat themselves
        turn = 80 if clip == "Lying" else 14
        save(f"clip_{clip}", [row([dict(name=name, clothes=outfit(f"{name}_default"), clip=clip, moment=moment,
                                        turn=turn)
                                   for moment in moments], 1.4 if clip == "Lying" else .9, pixels=200)
                              for name in names])


def poses(words):
    """Every doll in the middle of every clip."""
    for model in chosen("dolls", words):
        moments = [dict(name=model.stem, clip=clip, moment=.45,
                        turn=14) for clip in all_clips() if clip != "Blink"]
        save(f"poses_{model.stem}", [row(moments[first:first + 7]) for first in range(0, len(moments), 7)])


def clothes(words):
    """Every garment on two dolls, front and back and in motion: nothing may poke through."""
    garments = chosen("clothes", words)
    for folder in sorted({garment.parent for garment in garments}):
        save(f"clothes_{folder.name}", [posed(name, [garment]) for garment in garments if garment.parent == folder
                                        for name in ("velvetine", "stonar")], 2)


def wardrobe(words):
    """Every piece of headwear and backwear on all dolls: at rest, laughing, from the side and from behind."""
    models = chosen("clothes", words)
    pieces = {file.with_stem(file.stem.removesuffix("_" + CAST[0])) for file in models
              if file.stem.endswith("_" + CAST[0]) or file.parent.name == "capes" and file.stem.split("_")[-1] not in CAST}
    for piece in sorted(pieces):
        own = {name: piece.with_stem(f"{piece.stem}_{name}") for name in CAST}
        worn = [dict(name=name, clothes=[own[name] if own[name].exists() else piece]) for name in CAST]
        looks = (dict(clip="Idle"), dict(clip="Idle", mood="smile", turn=35), dict(clip="Idle", turn=90),
                 dict(clip="Idle", turn=160))
        low = -.05 if piece.parent.name == "capes" else .40
        save(f"wardrobe_{piece.stem}", [row([{**one, **look} for one in worn], .95, low, 1.45, 230) for look in looks])


def outfits(words):
    """All garments of a folder together, on the doll after whom it is named."""
    folders = sorted({garment.parent.name for garment in chosen("clothes", words)
                      if garment.parent.name.split("_")[0] in CAST})
    save("outfits", [posed(folder.split("_")[0], outfit(folder)) for folder in folders], min(2, len(folders)))


def mixed(words):
    """Every doll in pieces of all kinds, picked by chance, where clothes have a hard time: nothing may poke through."""
    lists = json.loads(re.sub(r"//.*", "", (ASSETS / "Items" / "outfits.items.json").read_text()))
    kinds = {name: [{"Asset": piece} if isinstance(piece, str) else piece for piece in pieces]
             for name, pieces in lists["Collections"].items() if name}
    chance = np.random.default_rng(1)
    for name in (model.stem for model in chosen("dolls", words)):
        rows = []
        for _ in range(6):
            worn, covered = [], ()
            for kind, pieces in kinds.items():
                piece = pieces[chance.integers(len(pieces))]
                models = [ASSETS / f"{piece['Asset']}{ending}.glb" for ending in (f"_{name}", "")]
                if kind != "WardrobeBottoms" or "Legs" not in covered:
                    worn += [model for model in models if model.exists()][:1]
                covered = piece.get("Region", ())
            rows.append(row([dict(name=name, clothes=worn, clip=clip, moment=moment, turn=turn)
                             for clip, moment, turn in HARD]))
        save(f"mixed_{name}", rows)


def rooms(words):
    """Each room with its furniture, four dolls and ten things: one place in one light? Do the dolls stand out?"""
    acts = [("Idle", .2, -1.45), ("Waving", .45, -.55), ("Dancing1", .1, .45), ("Idle", .6, 1.35)]
    for places in chosen("rooms", words, "places.json"):
        room = places.parent.name
        models = [thing(ASSETS / place["Model"], *place["Position"], turn=180 - place["Turn"])
                  for place in json.loads(places.read_text()).values()]
        models += [thing(ASSETS / "props" / f"{name}.glb", (index - 4.5) * .38, 0, .16) for index,
                   name in enumerate(PLAYTHINGS)]
        pictures = []
        for four in (CAST[:4], CAST[4:]):
            guests = [model for name, (clip, moment, x) in zip(four, acts)
                      for model in doll(name, outfit(f"{name}_default"), clip, moment, x=x, z=.55)]
            pictures.append(draw(models + guests, Camera(1.2, 6.5, 2.7, down=3), (1280, 840),
                                 [thing(places.with_name(f"{room}.glb"))]))
        save(f"room_{room}", pictures)


def house(words):
    """The house in its garden, as the world map shows it."""
    save("house", [draw([], Camera(2.25, 13.5, 6.9, down=1.5), (1400, 900), map(thing, chosen("rooms", ["house"])))])


if __name__ == "__main__":
    kind, *words = sys.argv[1:]
    {sheet.__name__: sheet for sheet in (props, things, dishes, dolls, faces, clips, poses, clothes, wardrobe, outfits,
                                         mixed, rooms, house)}[kind](words)
