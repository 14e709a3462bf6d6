"""The set of the film that a child sees first, and all that happens on it. `art/film` films it anew.

The house's own tune leads: a bar is 2.5 seconds, and cuts stand on bar lines (art/music/intro.py). What matters stays in
the middle 960 of 1600 pixels, which is all that a 4:3 screen shows."""
import json
import re

import numpy as np
from studio.paths import ASSETS
from studio.recipe import files, picture

BAR, END = 2.5, 40.0
MAIN, DORM = 100, 200                      # where the two floors stand, out of each other's sight
DOLLS = ("Howlina", "Velvetine", "Boltessa", "Tidelle", "Glacia", "Osiria", "Stonar", "Fangor")


def bar(number, beat=1):
    return (number - 1) * BAR + (beat - 1) * BAR / 4


# ---- the house in its garden, dark at first ----

ROOMS = {                                  # x, floor, and when its lamp is lit: a note each
    "Attic": (-3, 1.72, bar(4)), "Hangout": (1, 1.72, bar(4, 2)), "Kitchen": (-2, .34, bar(4, 2.5)),
    "Workshop": (3, 1.72, bar(4, 3)), "Cafe": (2, .34, bar(4, 4)), "Velvet": (-1, 1.72, bar(5)),
    "Hall": (0, .34, bar(5, 2.5))}


def sprite(picture, position, scale, tint, **more):
    return {"position": position, "scale": [*scale, 1], "components": {"SpriteRenderer": {"Picture": picture,
                                                                                        "Tint": tint}}, **more}


def house(tracks):
    children = {"Model": {"extends": "rooms/house/house.glb", "rotation": [0, 180, 0],
                          "components": {"ClipPlayer": {"Default": "UI/Map/Living"}}}}
    for name, (x, floor, lit) in ROOMS.items():
        middle = [x, floor + .63]
        children[f"{name}Night"] = sprite("Sprites/Square", [*middle, -.05], (1.96, 1.28), "#241F4CD0")
        children[f"{name}Glow"] = sprite("screens/hints/glow", [*middle, -.08], (1, 1), "#FFDF9000")
        # Dark again while all dolls are in the garden, whom the rooms' pictures show inside.
        tracks[f"House/{name}Night"] = {"SpriteRenderer.Tint": {
            "0": "#241F4CD0", key(lit): "#241F4CD0", key(lit + .2): "#241F4C00", key(bar(14) - .01): "#241F4C00",
            key(bar(14)): "#241F4CD0", key(bar(15) - .01): "#241F4CD0", key(bar(15)): "#241F4C00"}}
        tracks[f"House/{name}Glow"] = {"SpriteRenderer.Tint": {
            "0": "#FFDF9000", key(lit): "#FFDF9000", key(lit + .12): "#FFDF90C0", key(lit + .9): "#FFDF9000"}}
    tracks["House/Fireflies"] = {"active": {"0": False, key(bar(3)): True, key(bar(15)): False}}
    children["Fireflies"] = {"active": False, "position": [0, .6, -1.9], "components": {"ParticleSystem": {
        "Materials": ["UI/Map/Firefly"], "Shape": "Box", "ShapeSize": [7, .9, .5], "EmissionRate": 4, "MaxCount": 30,
        "StartLife": 6, "LifeSpread": .3, "StartSpeed": .05, "StartSize": .2, "SizeSpread": .3, "Noise": .25,
        "NoiseSize": 1, "StartColor": {"Mode": "TwoColors", "A": "#FFE9A0", "B": "#FFD060"},
        "ColorOverLife": {"Mode": "OneGradient", "First": {"Alphas": [
            {"Time": 0, "Value": 0}, {"Time": .3, "Value": 1}, {"Time": .5, "Value": .4}, {"Time": .8, "Value": 1},
            {"Time": 1, "Value": 0}]}}}}}
    return {"components": {}, "position": [0, -9, 0], "children": children}


# ---- its floors, furnished as the child will find them ----

def read(file):
    """Authored data, without its comments."""
    return json.loads(re.sub(r'("(?:[^"\\]|\\.)*")|//.*', lambda found: found[1] or "", (ASSETS / file).read_text()))


def merged(below, above):
    if not (isinstance(below, dict) and isinstance(above, dict)):
        return above
    return {**below, **{key: merged(below.get(key), value) for key, value in above.items()}}


def looks(node, is_part=False):
    """What a template shows, without what makes it a thing: its models, and of what they are. is_part: of a model."""
    while (base := node.get("extends")) and not base.endswith(".glb"):
        node = merged(read(f"{base}.template.json"), {key: value for key, value in node.items() if key != "extends"})
    if not node.get("active", True):
        return {"active": False} if is_part and not base else None
    shown = {key: node[key] for key in ("extends", "position", "rotation", "scale") if key in node}
    materials = (node.get("components", {}).get("MeshRenderer") or {}).get("Materials")
    if materials:
        shown["components"] = {"MeshRenderer": {"Materials": materials}}
    children = {name: looks(child, is_part or bool(base)) for name, child in node.get("children", {}).items() if child}
    if is_part and "Lit" in children:
        children["Lit"] = {"scale": [1.01, 1.01, 1.01]}                          # it is evening: lamps burn
    children = {name: child for name, child in children.items() if child}
    if list(children) == ["Model"] and not shown:
        return children["Model"]
    if children:
        shown["children"] = children
    return shown if materials or children or base else None


def furniture(floor, offset, without=()):
    """All that stands on a floor when a child comes for the first time."""
    children = {}

    def place(thing):
        model, content = (f"{thing['Placeholder']}.{kind}" for kind in ("glb", "content"))
        if thing["Name"] not in without and not content.startswith("dolls/"):
            is_authored = (ASSETS / f"{content}.template.json").exists()         # much food is not
            shown = looks({"extends": content if is_authored else model, "active": True})
            x, y, z = thing["Position"]
            if shown:
                children[thing["Name"]] = {**shown, "position": [round(x + offset, 3), y, z],
                                           "rotation": thing.get("Rotation", [0, 0, 0])}
        for child in thing.get("Children", []):
            place(child)
    for file in sorted((ASSETS / "floors").glob(f"{floor}*.arrangement.json")):
        for thing in read(file)["Objects"]:
            place(thing)
    return children


JUICES = ("strawberry", "grapes", "orange")


def juice(fruit):
    return {"components": {"MeshRenderer": {"Materials": [f"films/intro/{fruit}"]}}}


def slush():
    """What the machine in the café begins with, and pieces of fruit in it."""
    pieces, parts = read("props/slushie_machine/frozen.template.json")["children"]["Piece"]["children"], {}
    for side, x, fruit in (("Left", .135, "strawberry"), ("Right", -.135, "grapes")):
        parts[f"Liquid{side}"] = juice(fruit)
        parts[f"Pieces{side}"] = {"components": {}, "position": [x, 0, 0], "children": {
            name: {"extends": f"props/fruit/{fruit}_slice.glb", **place} for name, place in pieces.items()}}
    return parts


def floors():
    rooms = {}
    for name, x in (("kitchen", MAIN - 4), ("hall", MAIN), ("cafe", MAIN + 4), ("attic", DORM - 8),
                    ("velvet", DORM - 4), ("hangout", DORM), ("workshop", DORM + 4)):
        rooms[name.capitalize()] = {"extends": f"rooms/{name}/{name}.glb", "position": [x, 0, 0],
                                    "rotation": [0, 180, 0], "components": {"MeshRenderer": {"CastsShadows": False}}}
    things = {**furniture("MainFloor", MAIN, ("SillTulips", "CocoaMachine", "Basket", "Carrot", "KitchenBin",
                                              "SaladLettuce", "SaladMushroom", "SaladOnion", "StewPumpkin")),
              **{f"Dorm{name}": thing for name, thing in furniture("DormRoom", DORM, ("WorkshopBin",)).items()}}
    things["SlushieMachine"]["children"]["Model"]["children"] = slush()
    things["FruitJug"]["children"] = {"Liquid": juice("orange")}
    for towel in ("Green", "Purple"):
        things[f"{towel}Towel"]["children"] = {"Hanging": {"extends": f"props/linen/{towel.lower()}_towel_hanging.glb"}}
    for menu in ("KitchenMenu", "CafeMenu"):
        things[menu]["children"]["Picture"] = {"extends": "screens/menu/jam_bread_1", "position": [0, 0, .014]}
    # It is evening, also where the rooms' windows show a sunny day.
    evening = {"KitchenEvening": sprite("Sprites/Square", [MAIN - 3.37, 1.5, 2.05], (.60, .60), "#3D3A80A8"),
               "WorkshopEvening": sprite("Sprites/Circle", [DORM + 3.82, 1.62, 1.972], (.40, .40), "#3D3A80A8")}
    return {"components": {}, "children": {**rooms, **things, **evening}}


# ---- who stands where, and does what ----

MARKS = {                                  # x, y, z, turn, size
    "Roof": {"Howlina": (-.95, 4.2, .45, 180, .5)},
    # Behind the pictures of the rooms, which show them.
    "Rooms": {name: (x, floor + .02, 1.4, 180, .5) for name, x, floor in (
        ("Howlina", -3, 1.72), ("Velvetine", -.75, 1.72), ("Boltessa", 2.85, 1.72), ("Tidelle", .65, 1.72), ("Glacia", 1.3, 1.72),
        ("Osiria", 1.7, .34), ("Stonar", 2.35, .34), ("Fangor", -2.1, .34))},
    "Floors": {"Velvetine": (DORM - 4.65, 0, .8, 165, 1), "Boltessa": (DORM + 4.55, 0, 1.0, 180, 1),
               "Tidelle": (DORM - .5, .04, .65, 180, 1), "Glacia": (DORM + .35, .04, .65, 180, 1),
               "Osiria": (MAIN + 3.85, 0, .75, 192, 1), "Stonar": (MAIN + 4.55, 0, .75, 168, 1),
               "Fangor": (MAIN - 3.37, 0, .95, 180, 1)},
    # As for a picture of all of them: four on the steps, four before them.
    "Garden": {name: (-.6 + i * .4 + (i > 3) * -1.6, *((.17, -.95) if i < 4 else (-.02, -1.62)), 180, .5)
               for i, name in enumerate(("Osiria", "Velvetine", "Boltessa", "Stonar", "Glacia", "Howlina", "Fangor",
                                         "Tidelle"))}}

ACTS = {                                   # (when, what, with what); "at" is a mark, "Be" comes without a transition
    "Howlina": [(0, "At", "Roof"), (bar(3) + .1, "Do", "HowlinaBreak"), (bar(4), "At", "Rooms")],
    "Velvetine": [(0, "At", "Rooms"), (bar(5), "Do", "Waving"), (bar(6), "At", "Floors"), (bar(6), "Be", "VelvetineBreak")],
    "Boltessa": [(0, "At", "Rooms"), (bar(4, 3), "Do", "Waving"), (bar(7), "At", "Floors"), (bar(7), "Be", "BoltessaBreak")],
    "Tidelle": [(0, "At", "Rooms"), (bar(4, 2), "Do", "Dancing1"), (bar(8), "At", "Floors"), (bar(8), "Be", "Dancing3")],
    "Glacia": [(0, "At", "Rooms"), (bar(4, 2), "Do", "Dancing3"), (bar(8), "At", "Floors"), (bar(8), "Be", "Dancing1")],
    "Osiria": [(0, "At", "Rooms"), (bar(9), "At", "Floors"), (bar(9), "Be", "OsiriaBreak")],
    "Stonar": [(0, "At", "Rooms"), (bar(4, 4), "Do", "Waving"), (bar(9), "At", "Floors"), (bar(9), "Be", "StonarBreak")],
    "Fangor": [(0, "At", "Rooms"), (bar(4, 2.5), "Do", "Surprised"), (bar(10), "At", "Floors"), (bar(10), "Be", "Idle"),
               (bar(10, 1.8), "Do", "Surprised"), (bar(11), "Do", "StandingBreak2"),
               (bar(12, 1.9), "Do", "Surprised"), (bar(13), "Do", "EatingTwoHands"),
               (bar(13, 1.8), "Take", None)]}
for name in DOLLS:
    ACTS[name] += [(bar(14), "At", "Garden"), (bar(14), "Be", "Idle"),
                   (bar(14) + .05 * list(MARKS["Garden"]).index(name), "Do", "Waving")]

# The script of each clip, art/clips/doll/*.py, and whether it goes round.
CLIPS = {"Idle": ("daily", True), "Sitting": ("daily", True), "Dancing1": ("dances", True), "Dancing2": ("dances", True),
         "Dancing3": ("dances", True), "Waving": ("company", False), "Surprised": ("company", False),
         "StandingBreak1": ("daily", False), "StandingBreak2": ("daily", False), "SeatedBreak1": ("daily", False),
         "SeatedBreak2": ("daily", False), "EatingTwoHands": ("meals", False), "TastingLikes": ("meals", False),
         "DrinkingTwoHands": ("meals", False), **{f"{name}Break": ("daily", False) for name in DOLLS}}


def acts():
    """Whatever a doll has done, it breathes again afterwards."""
    clip = "clips/doll/{}.glb#{}".format
    return {"bools": {"Blinking": True}, "triggers": ["Blink"], "layers": [
        {"name": "Base Layer", "start": "Idle",
         "states": {name: {"clip": clip(script, name)} for name, (script, _) in CLIPS.items()},
         "transitions": [{"from": name, "to": "Idle", "at": .95, "fade": .2} for name, (_, goes_round) in CLIPS.items()
                         if not goes_round]},
        {"name": "Eyelids", "additive": True, "start": "Open",
         "states": {"Open": {}, "Blink": {"clip": clip("daily", "Blink")}},
         "transitions": [{"from": "Open", "to": "Blink", "when": ["Blink"]}, {"from": "Blink", "to": "Open", "at": 1}]}]}


# ---- what the camera sees ----

SHOTS = {                                  # lens, then from when on: place and turn
    "Dusk": (24, {0: (0, 2.85, -17, 0)}),
    "Roof": (22, {bar(3): (-.75, 4.62, -3.1, 3), bar(4): (-.8, 4.6, -2.6, 3)}),
    "Lamps": (24, {bar(4): (0, 2.6, -16.2, 0), bar(6): (0, 2.35, -13.3, 0)}),
    "Velvet": (20, {bar(6): (DORM - 4.75, 1.2, -4.3, 5), bar(7): (DORM - 4.7, 1.15, -3.7, 5)}),
    "Workshop": (20, {bar(7): (DORM + 4.4, 1.2, -3.7, 5), bar(8): (DORM + 4.65, 1.15, -3.5, 5)}),
    "Hangout": (20, {bar(8): (DORM - .08, 1.3, -4.8, 6), bar(9): (DORM - .08, 1.2, -4.2, 6)}),
    "Cafe": (20, {bar(9): (MAIN + 4.1, 1.2, -4.2, 5), bar(10): (MAIN + 4.25, 1.15, -3.9, 5)}),
    "Kitchen": (22, {bar(10): (MAIN - 3.45, 1.2, -3.9, 4), bar(12): (MAIN - 3.4, 1.2, -3.4, 4)}),
    "Strawberry": (22, {bar(12): (MAIN - 3.4, 1.42, -1.9, 2), bar(12, 2): (MAIN - 3.4, 1.42, -1.9, 2),
                        bar(13): (MAIN - 3.4, .78, -2.5, 2)}),
    "Meal": (20, {bar(13): (MAIN - 3.37, .78, -2.9, 2), bar(14): (MAIN - 3.37, .76, -2.5, 2)}),
    "Friends": (24, {bar(14): (0, .74, -4.7, 4), bar(15): (0, .7, -4.3, 4)}),
    "Night": (24, {bar(15): (0, 2.5, -14.6, 0), bar(15, 3): (0, 2.85, -17, 0)})}


def shots(tracks):
    children, starts = {}, [min(way) for _, way in SHOTS.values()] + [END + 9]
    for i, (name, (lens, way)) in enumerate(SHOTS.items()):
        is_outside = name in ("Dusk", "Roof", "Lamps", "Friends", "Night")
        children[name] = {"active": False, "components": {"Camera": {
            "FieldOfView": lens, "Near": .1, "Far": 40, "Depth": 1, "Clear": "Depth" if is_outside else "Color",
            "Background": "#5E5A9E", "Mask": ["Default", "Touchable"]}}}
        if not is_outside or name == "Friends":
            children[name]["children"] = {"Lamplight": {
                "extends": "shapes/plain/plane.glb", "position": [0, 0, .5], "scale": [.52, .24, 1],
                "components": {"MeshRenderer": {"Materials": ["films/intro/lamp"], "CastsShadows": False}}}}
        tracks[f"Shots/{name}"] = {
            "active": {"0": i == 0, **({key(starts[i]): True} if i else {}), key(starts[i + 1]): False},
            "position": eased("InOutSine", {time: view[:3] for time, view in way.items()}),
            "rotation": eased("InOutSine", {time: (view[3], 0, 0) for time, view in way.items()})}
    return {"components": {}, "children": children}


def key(time):
    return f"{time:.4f}".rstrip("0").rstrip(".")


def eased(ease, keys):
    return {"ease": ease, **{key(time): list(value) if isinstance(value, tuple) else value for time, value in keys.items()}}


def sky(tracks):
    """Moon and stars are pulled up on their threads, and come back to where the start screen has them."""
    canvas = "Sky/Root/Canvas/"
    back = bar(15, 2)
    for i, (star, x) in enumerate((("Star1", -470), ("Star4", 480), ("Star2", -275), ("Star3", 285))):
        gone, again = bar(1, 3) + i * .3125, back + .4 + i * .3125
        tracks[canvas + star] = {
            "CanvasRect.AnchoredPosition": eased("InOutSine", {
                0: (x, 20), gone: (x, 20), gone + .2: (x, 4), gone + .8: (x, 420), again: (x, 420), again + 1: (x, 12),
                again + 1.3: (x, 20)}),
            "rotation": eased("InOutSine", {0: (0, 0, 0), again + .8: (0, 0, 0), again + 1.2: (0, 0, 3 - i),
                                            again + 1.8: (0, 0, i - 2), again + 2.4: (0, 0, 0)})}
    tracks[canvas + "Moon"] = {
        "CanvasRect.AnchoredPosition": eased("InOutSine", {
            0: (0, 20), bar(1, 4): (0, 20), bar(2): (0, -6), bar(2, 2): (0, 90), bar(2, 2.4): (0, 74), bar(2, 4): (0, 640),
            back + .8: (0, 640), back + 2.2: (0, 2), back + 2.7: (0, 24), back + 3.1: (0, 20)}),
        "rotation": eased("InOutSine", {
            0: (0, 0, 0), .5: (0, 0, 0), 1.2: (0, 0, -2.4), 1.9: (0, 0, 1.6), bar(2): (0, 0, 0), back + 1.6: (0, 0, 0),
            back + 2.3: (0, 0, 3.2), back + 2.9: (0, 0, -2.2), back + 3.4: (0, 0, 1), back + 3.9: (0, 0, 0)})}
    tracks["House"] = {"position": eased("InOutSine", {
        0: (0, -9, 0), bar(2, 1.5): (0, -9, 0), bar(2, 4): (0, .15, 0), bar(3) - .1: (0, 0, 0), back + .2: (0, 0, 0),
        back + 2: (0, -9, 0)})}


def notes(tracks):
    """What she sings flies over the roof."""
    children = {}
    for i, (beat, side, up) in enumerate(((2.2, .42, .28), (2.9, .75, .16), (3.6, .3, .4))):
        start, name = bar(3, beat), f"Note{i}"
        children[name] = sprite("screens/particles/note_white", [-.8, 4.62, .2], (0, 0), "#FFE08A")
        tracks[f"House/Notes/{name}"] = {
            "position": eased("OutSine", {0: (-.8, 4.62, .2), start: (-.8, 4.62, .2), start + 1.6: (-.8 + side, 4.6 + up, .1)}),
            "rotation": eased("InOutSine", {0: (0, 0, 14), start: (0, 0, 14), start + .8: (0, 0, -12), start + 1.6: (0, 0, 10)}),
            "scale": eased("InOutSine", {0: (0, 0, 1), start: (0, 0, 1), start + .3: (.22, .22, 1), start + 1.2: (.26, .26, 1),
                                         start + 1.7: (0, 0, 1)})}
    return {"components": {}, "children": children}


SOUNDS = [(0, "music/intro/intro", 1), (bar(2, 1.6), "sounds/screens/whoosh_2", .25), (bar(10, 2), "voices/fangor/question_1", .85),
          (bar(11, 3), "voices/fangor/sad_1", .85), (bar(11, 4), "sounds/potions/sparkle_1", .4),
          (bar(12, 1.5), "sounds/potions/magic_rise", .4), (bar(12, 3), "voices/fangor/surprised_2", .85),
          (bar(13, 3), "sounds/dolls/munch_1", .5), (bar(13, 4), "voices/fangor/yum_2", .85),
          (bar(14, 1.3), "voices/velvetine/greeting_1", .5), (bar(14, 1.8), "voices/stonar/greeting_2", .42),
          (bar(14, 2.3), "voices/glacia/greeting_1", .5), (bar(14, 2.8), "voices/boltessa/greeting_2", .42)]


def sounds(tracks):
    children = {}
    for i, (time, clip, volume) in enumerate(SOUNDS):
        children[f"Sound{i}"] = {"active": False, "components": {"AudioSource": {"Clip": clip, "Settings": {"Volume": volume}}}}
        tracks[f"Sounds/Sound{i}"] = {"active": {"0": True} if time == 0 else {"0": False, key(time): True}}
    tracks["Sounds/Sound0"]["AudioSource.Settings.Volume"] = {"0": 1, key(END - .1): 1, key(END): 0}
    return {"components": {}, "children": children}


def strawberry(tracks):
    """A ring of light, as from a finger, lifts it off the sill into his paws."""
    x, sill, paws = MAIN - 3.37, (MAIN - 3.37, 1.17, 1.86), (MAIN - 3.37, .40, .64)
    lit, lifted, given = bar(11, 3.5), bar(12, 1.8), bar(13)
    way = {0: sill, lifted: sill, bar(12, 2.4): (x - .12, 1.5, 1.1), bar(12, 3.4): (x - .5, .95, .35), given: paws,
           bar(13, 1.8): paws}
    tracks["Strawberry"] = {"position": eased("InOutSine", way)}
    ring = {time: (place[0], place[1] + .08, place[2] - .14) for time, place in way.items()}
    tracks["Ring"] = {"position": eased("InOutSine", ring),
                      "scale": eased("OutBack", {0: (0, 0, 1), lit: (0, 0, 1), lit + .4: (.3, .3, 1), given + .2: (.3, .3, 1),
                                                 given + .6: (0, 0, 1)})}
    tracks["Sparkle"] = {"scale": {"ease": "InOutSine", **{key(bar(10, beat)): [size, size, 1] for beat, size in (
        (1, 0), (1.4, .22), (2, 0), (6, 0), (6.4, .22), (7, 0))}}}
    return {"Strawberry": {"extends": "props/fruit/strawberry.glb", "position": list(sill), "rotation": [0, 180, 0],
                           "scale": [1.5, 1.5, 1.5]},
            "Sparkle": sprite("screens/hints/sparkle", [x + .07, 1.36, 1.7], (0, 0), "#FFFFFF"),
            "Ring": sprite("screens/hints/ring_light", [0, 0, 0], (0, 0), "#FFFFFF")}


@picture
def lamplight():
    """Lies over the rooms: warm where it is looked at, dusk in the corners. It multiplies."""
    y, x = np.mgrid[-1:1:90j, -1:1:200j]
    far = np.clip((np.hypot(x * .95, y * .8) - .25) / .95, 0, 1)[..., None]
    far = far * far * (3 - 2 * far)
    light = (1 - far) * np.array([1.0, .93, .83]) + far * np.array([.44, .37, .62])
    return np.concatenate([light, np.ones_like(far)], 2)


@files
def intro(folder):
    tracks = {}
    marks = {group: {"components": {}, "children": {
        name: {"components": {}, "position": [round(v, 3) for v in place[:3]], "rotation": [0, place[3], 0],
               "scale": [place[4]] * 3} for name, place in dolls.items()}} for group, dolls in MARKS.items()}
    house_set = house(tracks)
    house_set["children"]["Marks"] = {"components": {}, "children": {g: marks[g] for g in ("Roof", "Rooms", "Garden")}}
    house_set["children"]["Notes"] = notes(tracks)
    timeline = [{"name": "Set", "target": ".", "clips": [{"clip": "films/intro/set", "at": 0}]}]
    dolls = {}
    for name in DOLLS:
        low = name.lower()
        dolls[name] = {"components": {"FilmDoll": {
            "Body": f"dolls/{low}/body", "Outfit": f"clothes/{low}_default/outfit", "Acts": "films/intro/acts"}}}
        if name == "Fangor":
            dolls[name]["components"]["FilmDoll"]["Gift"] = "../../Strawberry"
        timeline.append({"name": name, "target": f"Dolls/{name}", "clips": [{"clip": f"films/intro/{low}", "at": 0}]})
        events = []
        for time, what, word in sorted(ACTS[name], key=lambda act: act[0]):
            if what == "At":
                where = f"Marks/{word}" if word == "Floors" else f"House/Marks/{word}"
                events.append({"time": time, "call": "StandAt", "with": f"{where}/{name}"})
            else:
                events.append({"time": round(time, 4), "call": what, **({"with": word} if word else {})})
        write(folder / f"{low}.clip.json", {"length": END, "events": events})
    sky(tracks)
    children = {
        "Rolling": {"active": False, "components": {}},
        "Sky": {"extends": "Initialization/StartScreen", "components": {"LingeringInitializationScreen": None},
                "children": {"Root": {"active": True}}},
        "Sun": {"rotation": [38, 32, 0], "components": {"Light": {
            "Kind": "Directional", "Shadow": "Soft", "Tint": "#FFE6C8", "Intensity": 1.1}}},
        "Around": {"components": {"AmbientLight": {}}},
        "House": house_set, "Floors": floors(), "Marks": {"components": {}, "children": {"Floors": marks["Floors"]}},
        "Dolls": {"components": {}, "children": dolls}, "Shots": shots(tracks), "Sounds": sounds(tracks), **strawberry(tracks)}
    write(folder / "set.clip.json", {"length": END, "tracks": tracks})
    write(folder / "acts.controller.json", acts())
    write(folder / "lamp.material.json", {"shader": "particle", "values": {
        "_MainTex": "films/intro/lamplight", "_SrcBlend": 2, "_DstBlend": 0}})
    for fruit in JUICES:
        write(folder / f"{fruit}.material.json", {"shader": "surface", "values": {
            "_Color": read(f"props/fruit/{fruit}.food.json")["Juice"], "_Gloss": .6}})
    write(folder / "IntroFilm.scene.json", {"objects": [{
        "name": "Film", "components": {"FilmSet": {}, "TimelinePlayer": {"Tracks": timeline}}, "children": children,
        "wire": [{"on": "FilmSet.Ready", "call": "TimelinePlayer.Play"},
                 {"on": "FilmSet.Ready", "call": "Rolling/SceneObject.SetActive", "with": True}]}]})


def write(file, content):
    text = json.dumps(content, indent=1)
    file.write_text(re.sub(r"\[([^][{}]*)\]", lambda numbers: f"[{' '.join(numbers[1].split())}]", text) + "\n")
