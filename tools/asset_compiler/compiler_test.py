#!/usr/bin/env python3
"""compiler_test.py ASSET_COMPILER: every mistake is told with its file and line, in one run; and only what has changed is
compiled again."""
import json
import os
import re
import shutil
import struct
import subprocess
import sys
import tempfile
import zlib
from pathlib import Path

SHADER = 'property color _Tint = 1 1 1 1\nproperty texture _MainTex = white\nkeyword _SOFT\nvoid Surface(inout SurfaceData s) {}\n'
SOUND = {
    'shaders/plain.shader': SHADER,
    'materials/paint.material.json': '{ "shader": "plain", "values": { "_Tint": "#FF8040" }, "keywords": ["_SOFT"] }',
    'props/lamp.template.json': '{ "components": { "MeshRenderer": { "Materials": ["materials/paint"] }, "Light": {} } }',
    'props/tall_lamp.template.json': '{ "extends": "props/lamp", "scale": [1, 2, 1] }',
    'Configs/lamps.json': '{ /* all of them */ "Lamp": "asset:props/lamp" }',
    'scenes/Hall.scene.json': '{ "objects": [{ "name": "Lamp", "extends": "props/tall_lamp" }] }',
}
LAMP = '{\n "extends": "props/lamp",\n '


def chunk(kind, data):
    return struct.pack('>I4s', len(data), kind) + data + struct.pack('>I', zlib.crc32(kind + data))


PICTURE = (b'\x89PNG\r\n\x1a\n' + chunk(b'IHDR', struct.pack('>2I5B', 1, 1, 8, 0, 0, 0, 0)) +
           chunk(b'IDAT', zlib.compress(b'\0\x80')) + chunk(b'IEND', b''))


def painted(*squares):
    """A picture of 32 pixels a side, black but for squares (colour, left, top, width, height)."""
    rows = [[b'\0\0\0'] * 32 for _ in range(32)]
    for colour, left, top, width, height in squares:
        for row in rows[top:top + height]:
            row[left:left + width] = [colour] * width
    return (b'\x89PNG\r\n\x1a\n' + chunk(b'IHDR', struct.pack('>2I5B', 32, 32, 8, 2, 0, 0, 0)) +
            chunk(b'IDAT', zlib.compress(b''.join(b'\0' + b''.join(row) for row in rows))) + chunk(b'IEND', b''))


def cut(name, said, *stickers, without=None):
    """What a cut of the clothing designer is made of."""
    text = b'{"asset": {"version": "2.0"}, "scenes": [{"nodes": [0]}], "nodes": [{"name": "Cut"}]}   '
    model = struct.pack('<4s4I', b'glTF', 2, 20 + len(text), len(text), 0x4E4F534A) + text
    parts = {'.glb': model, '.png': PICTURE, '_cloth.png': PICTURE, '_dyes.png': PICTURE,
             '_stickers.png': painted(*stickers)}
    return {name + part: (data, None) for part, data in parts.items() if part != without} | {name + '.cut.json': said}


SPOKEN = (Path(__file__).parents[2] / 'assets/voices/velvetine/greeting_1.ogg').read_bytes()
RED, GREEN = b'\xff\0\0', b'\0\xff\0'


def states(named, transitions=''):
    """A controller with its states from line 2 on, and its transitions in the line after them."""
    return ('{ "triggers": ["Go"], "layers": [{ "name": "Base", "start": "Idle",\n "states": { ' + named +
            ' },\n "transitions": [' + transitions + '] }] }')


def model_clip(times, kind, values):
    """A model whose clip moves its only node."""
    numbers = struct.pack(f'<{len(times) + len(values)}f', *times, *values)
    text = json.dumps({
        'asset': {'version': '2.0'}, 'scenes': [{'nodes': [0]}], 'nodes': [{'name': 'Ball'}],
        'buffers': [{'byteLength': len(numbers)}], 'bufferViews': [{'buffer': 0, 'byteLength': len(numbers)}],
        'accessors': [{'bufferView': 0, 'componentType': 5126, 'type': 'SCALAR', 'count': len(times)},
                      {'bufferView': 0, 'componentType': 5126, 'type': kind, 'byteOffset': 4 * len(times),
                       'count': len(values) // (3 if kind == 'VEC3' else 1)}],
        'animations': [{'name': 'Hop', 'samplers': [{'input': 0, 'output': 1}],
                        'channels': [{'sampler': 0, 'target': {'node': 0, 'path': 'translation'}}]}]}).encode()
    text += b' ' * (-len(text) % 4)
    chunks = struct.pack('<I4s', len(text), b'JSON') + text + struct.pack('<I4s', len(numbers), b'BIN') + numbers
    return struct.pack('<4sII', b'glTF', 2, 12 + len(chunks)) + chunks


def thing(*tags):
    """One that takes part in recipes."""
    return '{ "components": { "CombinableBehaviour": {}, "SceneObjectTags": { "Tags": ' + json.dumps(tags) + ' } } }'


BROKEN = {  # file: (text, line and message)
    'a.template.json': ('{\n "components": }', '2: not JSON: *'),
    'b.template.json': (LAMP + '"colour": 1 }', '3: colour: a scene object has no such key'),
    'c.template.json': (LAMP + '"components": { "Lihgt": {} } }', '3: components: there is no component called "Lihgt"*'),
    'd.template.json': (LAMP + '"components": {\n "Light": { "Glow": 1 } } }', '4: Light: there is no field called "Glow"*'),
    'e.template.json': (LAMP + '"components": { "Light": {\n "Range": "far" } } }', '4: Light.Range: expected a number, got "far"'),
    'f.template.json': (LAMP + '"components": { "MeshRenderer": { "Mesh": "props/table" } } }',
                        '3: MeshRenderer.Mesh: there is no asset "props/table"'),
    'g.template.json': (LAMP + '"components": { "MeshRenderer": {\n "Mesh": "materials/paint" } } }',
                        '4: MeshRenderer.Mesh: expected a Mesh, "materials/paint" is a Material'),
    'h.template.json': ('{\n "extends": "props/lantern" }', '2: extends: there is no props/lantern.template.json'),
    'i.template.json': (LAMP + '"layer": "Somewhere" }', '3: layer: expected the name of a layer*'),
    'j.template.json': (LAMP + '"wire": [\n { "on": "Light.Broken", "call": "Light.SetEnabled" }] }',
                        '4: wire: there is no event of Light called "Broken"*'),
    'k.template.json': ('{ "id": "12", "name": 5 }', '1: id: expected a GUID, got "12"'),
    'l.asset.json': ('{\n "type": "Lamp" }', '2: type: expected a kind of asset, got "Lamp"'),
    'm.asset.json': ('{\n "type": "PostProfile",\n "Warmth": 3 }', '3: PostProfile: there is no field called "Warmth"*'),
    'n.material.json': ('{\n "shader": "matte" }', '2: there is no asset "shaders/matte"'),
    'o.material.json': ('{ "shader": "plain", "values": {\n "_Tnit": 1 } }', '2: values._Tnit: there is no property called "_Tnit"*'),
    'p.material.json': ('{ "shader": "plain", "values": {\n "_MainTex": "props/lamp" } }',
                        '2: values._MainTex: expected a Texture, "props/lamp" is a Template'),
    'q.material.json': ('{ "shader": "plain", "keywords": [\n "_HARD"] }', '2: keywords: there is no keyword called "_HARD"*'),
    'r.json': ('{\n "Lamp": "asset:props/lantern" }', '2: there is no asset "props/lantern"'),
    'props/cup.png': (PICTURE, None),
    'props/cup.template.json': ('{}', None),
    'ra.json': ('{ "Cup": "asset:Template:props/cup",\n "Picture": "asset:props/cup" }',
                '2: "props/cup" is a Te*write "asset:Te*:props/cup"'),
    's.json': ('{ "a": 1,\n "a": 2 }', '2: "a" stands already in line 1'),
    't.png': ('no picture', '1: not a readable picture'),
    'u.scene.json': ('{ "objects": [\n {}] }', '2: an object of a scene needs a "name"'),
    'v.shader': ('property color _Tint = 1 1 1 1\nvoid Surface(inout SurfaceData s) {\n  s.Albedo = colour;\n}\n', '3: *'),
    'y.controller.json': ('{ "layers": [\n { "name": "Base", "start": "Walk",\n "states": { "Idle": { "blend": "Side" } } }] }',
                          '3: there is no parameter "Side"'),
    'x.override.json': ('{ "base": "y", "clips": {\n "Wave": "z" } }', '2: clips: y plays no "Wave"'),
    'z.clip.json': ('{ "tracks": { "Lid": {\n "Light.Glow": { "0": 1 } } } }', '2: "Light.Glow" is nothing that a clip can drive'),
    'ya.controller.json': (states('"Idle": {\n "clip": "props/Dance" }'), '3: *there is no asset "props/Dance"'),
    'yb.controller.json': (states('"Idle": {}', '{ "from": "Idle",\n "to": "Run" }'), '4: there is no state "Run"'),
    'yc.controller.json': (states('"Idle": { "behaviours": [\n { "type": "Juggler" }] }'), '3: *"Juggler"*'),
    'yd.controller.json': (states('"Idle": {}', '{ "from": "Idle", "to": "exit", "when": [\n "Go < 1"] }'),
                           '4: the parameter "Go" is of another kind'),
    'ye.controller.json': (states('"Idle": {},\n "Eat": { "states": { "Bite": {} } }'), '3: "start" is missing'),
    'yf.controller.json': (states('"Idle": {},\n "Idle": {}'), '3: "Idle" stands already in line 2'),
    'yg.controller.json': (states('"Idle": {},\n "A.B": {}'), '3: "A.B" cannot be a name'),
    'yh.clip.json': ('{ "events": [{ "time": 1,\n "call": "Juggle" }] }', '2: nothing answers to "Juggle"*'),
    'Spin.clip.json': ('{ "tracks": { "": { "rotation": { "0": [0, 0, 0], "1": [0, 90, 0] } } } }', None),
    'yu.template.json': ('{ "components": {\n "ClipPlayer": { "Default": "Spin" } } }',
                         '2: the clip Spin sets the rotation of what is placed here, *'),
    'yv.template.json': ('{ "children": {\n "Wheel": { "components": { "ClipPlayer": { "Clips": ["Spin"] } } },\n'
                         '"Bent": { "rotation": [0, 0, 9], "components": { "ClipPlayer": { "Clips": ["Spin"] } } } } }',
                         '3: rotation: the clip Spin sets another one*'),
    'yi.glb': (model_clip([0, 1], 'VEC3', [0] * 3), '1: Clip "Hop" ends too early'),
    'yj.glb': (model_clip([0, 1], 'SCALAR', [0] * 2), '1: Clip "Hop" has values that are no translation'),
    'yk.glb': (model_clip([0, 2, 1], 'VEC3', [0] * 9), '1: Its clip Hop has a broken sampler*'),
    'yl.mixer.json': ('{ "groups": { "All": {} }, "parameters": {\n "Volume": "Music" } }', '2: The mixer has no group "Music"'),
    'ym.mixer.json': ('{ "groups": { "All": {} },\n "output": "ym#All" }', '2: A mixer cannot feed itself'),
    'yn.template.json': ('{ "components": { "AudioSource": {\n "Output": "ym#Music" } } }', '2: *there is no asset "ym#Music"'),
    'yo.ogg': ('no sound', '1: Not an Ogg Vorbis file'),
    'yp.webm': ('no film', '1: Not a file that can be played'),
    'za.template.json': ('{ "components": { "VUIButton": {}, "FlowButtonEffect": {\n "Action": "GO_ASTRAY" } } }',
                         '2: there is no action "GO_ASTRAY" in XML/Flow'),
    'XML/Flow/a.xml': ('<flow><view key="PORCH" name="Porch"/><action key="CLOSE"/></flow>', None),
    'scenes/Porch.scene.json': ('{ "objects": [{ "name": "Porch", "active": true, "components": { "VUIView": {} } }] }', None),
    'XML/Flow/b.xml': ('<flow><action key="UP" view="PORCH"/>\n<action key="DOWN" view="CELLAR"/></flow>', '2: there is no view "CELLAR"'),
    'XML/Flow/c.xml': ('<flow>\n<view key="HALL" name="Hall" defaultAction="CLOSE"/></flow>', '2: there is no scene "Hall" with*'),
    'XML/Flow/d.xml': ('<flow>\n<view key="STEPS" name="Porch" defaultAction="BACK"/></flow>', '2: there is no action "BACK"'),
    'XML/Flow/e.xml': ('<flow>\n<view key="PORCH" name="Porch"/></flow>', '2: XML/Flow/a.xml defines the view "PORCH" already'),
    'XML/Flow/f.xml': ('<flow>\n<action key="OVER"\n popup="yes"/></flow>', '2: this cannot be read: popup="yes"'),
    'XML/Flow/g.xml': ('<flow><view key="YARD" name="Porch">\n<action key="CLOSE" veiw="PORCH"/></view></flow>',
                       '2: there is no attribute "veiw"'),
    'XML/Flow/h.xml': ('<flow>\n<veiw key="ROOF"/></flow>', '2: there is no element "veiw" in a flow'),
    'XML/FlowOverrides.xml': ('<flow><view key="PORCH" name="Porch"/></flow>', None),
    'Configs/Localization/en/a.json': ('{ "YES": "Yes",\n "NO": "No" }', '2: warning: "NO" is not translated yet into de, fr'),
    'Configs/Localization/de/a.json': ('{ "YES": "Ja" }', None),
    'Configs/Localization/fr/a.json': ('{ "YES": "Oui" }', None),
    'yq.template.json': ('{ "components": { "VUIText": {\n "LocalizationKey": "YSE" } } }',
                         '2: LocalizationKey: there is no text "YSE" in Configs/Localization/en'),
    'Configs/Help.json': ('{ "HowToPlay": [{ "Question": "YES",\n "Answer": "YSE" }] }',
                          '2: Answer: there is no text "YSE" in Configs/Localization/en'),
    'zb.font.json': ('{ "Files": [\n "noto/Nothing.ttf"] }', '2: Font.Files: no font file "noto/Nothing.ttf" is installed'),
    'zc.font.json': ('{ "Files": [\n { "File": "quicksand/Quicksand-Bold.ttf", "Face": 1 }] }',
                     '2: Font.Files: "quicksand/Quicksand-Bold.ttf" has no face 1'),
    'zd.asset.json': ('{\n "type": "Material" }', '2: type: a Material comes from a file of its own kind'),
    'ze.png.import.json': ('{}', '1: there is no ze.png for these settings'),
    'zf.atlas.json': ('{ "Settings": { "ShaderType": "Custom", "CustomShader": "shaders/plain" },\n "TextureInfoContainer": ["faces"] }', '2: TextureInfoContainer: there are no pictures in "faces"'),
    'zg.snapshot.json': ('{\n "Mesh": "props/lamp" }', '2: Mesh: there is no mesh "props/lamp"'),
    'zh.glb': ('no model', '1: Not a readable model*'),
    'zi.template.json': ('{ "id": "0123456789abcdef0123456789abcde0" }', None),
    'zj.template.json': ('{\n "id": "01234567-89AB-cdef-0123-456789abcde0" }',
                         '2: zi.template.json is already the Template 0123456789abcdef0123456789abcde0'),
    'yr.template.json': ('{ "children": { "SafeArea": { "children": { "Title": {} } } } }', None),
    'ys.template.json': ('{ "extends": "yr", "children": {\n "SaveArea": { "components": { "Light": {} } } } }',
                         '2: children: is "SaveArea" the inherited "SafeArea"?*'),
    'yt.template.json': ('{ "extends": "yr", "children": {\n "Middle": { "children": { "Title": {} } } } }',
                         '2: children: there is no inherited "Middle", only SafeArea; a new one needs "extends" or "components"'),
    'zk.template.json': ('{ "components": { "Light": {}, "PointerTrigger": {} }, "wire": [\n'
                         '{ "on": "PointerTrigger.Clicked", "call": "Light.SetEnabled", "with": "yes" }] }',
                         '2: wire.with: expected true or false, got "yes"'),
    # Sound without keywords and with both: only a material's own set shows it.
    'shaders/odd.shader': ('keyword _A\nkeyword _B\nvoid Surface(inout SurfaceData s) {\n#if defined(_A) && !defined(_B)\n'
                           '  s.Albedo = colour;\n#endif\n}\n', '5: *colour*'),
    'zl.material.json': ('{ "shader": "odd", "keywords": ["_A"] }', None),
    'a.items.json': ('{ "Record": "PropItemData", "Collections": { "Toys": [\n"props/lamp",\n"props/lantern"] } }',
                     '3: there is no template "props/lantern": *'),
    'b.items.json': ('{ "Record": "PropItemData", "Collections": {\n"Lights": ["props/lamp"] } }', '2: "Lamp" is in these lists twice'),
    # What is sewn fits all dolls.
    'ads.module.xml': ('<module name="ads" version="1.0"/>', None),
    'flow.module.xml': ('<module name="flow"/>', '1: a module has a name and a version'),
    'dolls.items.json': ('{ "Record": "CharacterItemData", "Collections": { "Dolls": ["dolls/mia", "dolls/tom"] } }', None),
    'dolls/mia.template.json': ('{}', None),
    'dolls/tom.template.json': ('{}', None),
    'clothes.items.json': ('{ "Record": "AppearanceItemData", "Collections": { "Hats": [\n"clothes/cap",\n'
                           '"clothes/no_hat"] } }', '2: there is no model "clothes/cap" for Tom'),
    'clothes/no_hat.asset.json': ('{ "type": "CharacterCustomizationAsset" }', None),
    **cut('designs/a', ('{ "Colors": ["#010101"] }', '1: there is no designs/a_cloth.png'), without='_cloth.png'),
    **cut('designs/b', ('{ "ID": "B", "Colors": ["#010101", "#020202", "#030303", "#040404",\n"#050505"] }',
                        '2: a garment has at most 4 dyes')),
    **cut('designs/c', ('{ "ID": "C", "Colors": [\n"#EADCC3"] }',
                        '2: undyed cloth has the colour "#EADCC3", which designs/Trays.asset.json offers as a dye')),
    'designs/Trays.asset.json': ('{ "type": "ClothingDesignerViewAsset", "ColorPalettes": [{ "Colors": ["#EADCC3"] }] }', None),
    **cut('designs/d', ('{ "ID": "D", "Colors": ["#010101"] }',
                        '1: the place for sticker 1 is but a line in designs/d_stickers.png'), (RED, 4, 4, 1, 9)),
    **cut('designs/e', ('{ "ID": "E", "Colors": ["#010101"] }',
                        '1: the place for sticker 1 is there twice in designs/e_stickers.png'), (RED, 4, 4, 5, 5), (RED, 20, 4, 5, 5)),
    **cut('designs/f', ('{ "ID": "F", "Colors": ["#010101"] }',
                        '1: the place for sticker 2 comes without those before it in designs/f_stickers.png'), (GREEN, 4, 4, 5, 5)),
    **cut('designs/g', ('{ "ID": "G", "Colors": ["#010101"], "StickerTurns": [\n"left"] }',
                        '2: a sticker is turned by degrees, not by "left"'), (RED, 4, 4, 5, 5)),
    **cut('designs/h', ('{ "ID": "H", "Colors": ["#010101"], "StickerTurns": [90,\n180] }',
                        '2: it turns sticker 2, which has no place in designs/h_stickers.png'), (RED, 4, 4, 5, 5)),
    'props/ball.content.template.json': ('{ "components":\n{ "DollhouseDragAndDroppable": {} } }',
                                         '2: warning: a child can carry it, but no tray has it*'),
    'props/ball.template.json': ('{}', None),
    # A cook book. Apples are fruit, and one odd thing is cheese and egg.
    **{f'props/{name}.template.json': ('{}', None) for name in ('apple', 'dough', 'cake', 'pie', 'pie2', 'toast', 'bread')},
    'props/apple.content.template.json': (thing('Fruit', 'Apple', 'Cuttable'), '1: it is Cuttable, but no recipe says what it becomes: *'),
    'props/dough.content.template.json': (thing('Dough', 'Cookable'), '1: it is Cookable, but no recipe says what it becomes: *'),
    'props/omelette.content.template.json': (thing('Cheese', 'Egg'), None),
    'props/omelette.template.json': ('{}', None),
    'props/cake.content.template.json': (thing('Cake', 'PanCookable'), '1: it is PanCookable, but no recipe says what it becomes: *'),
    'props/pie.content.template.json': (thing('Pie'), None),
    'props/pie2.content.template.json': (thing('Pie'), None),
    'props/toast.content.template.json': (thing('Toast', 'NotVegan'), '1: it is NotVegan, but no recipe says what it becomes: *'),
    'props/bread.content.template.json': (thing('Bread', 'NotVegan'), None),
    'Recipes/a.recipes.csv': ('# All fruit makes a cake.\n, Dough\nFruit, Cake', None),
    'Recipes/b.recipes.csv': (', Dough\n\nAplle, Cake', '3: there is no tag "Aplle": *'),
    'Recipes/c.recipes.csv': (', Duogh\nApple, Cake', '2: there is no tag "Duogh": *'),
    'Recipes/d.recipes.csv': (', Dough\nTomato, Caek', '2: there is no tag "Caek": *'),
    'Recipes/e.recipes.csv': (', Dough, NA\nTomato, , Cake', '2: Cake would be made of one thing alone'),
    'Recipes/f.recipes.csv': (', Dough\nTomato, Pizza', '2: no template in props/ bears the tag Pizza'),
    'Recipes/g.recipes.csv': (', Dough\nCarrot, Pie', '2: props/pie* and props/pie* both bear the tag Pie'),
    'Recipes/h.recipes.csv': (', Egg\nCheese, Cake', '2: props/omelette.content.template.json is both Cheese and Egg, and would turn into '
                                                       'Cake with whatever it meets'),
    'Recipes/i.recipes.csv': (', Dough\nApple, Cake', '2: Cake is never made: [Fruit, Dough] * [Cake] always comes first'),
    'Recipes/j.recipes.csv': (', Vegan\nBread, Toast', '2: props/toast.content.template.json is NotVegan itself'),
    # A food is its models and one file; all else follows.
    'props/base/food.template.json': ('{}', None),
    'props/base/two_slices.template.json': ('{}', None),
    'props/base/placeholder.template.json': ('{}', None),
    'props/landings/fruit.asset.json': ('{ "type": "LandingManner" }', None),
    'props/landings/slice.asset.json': ('{ "type": "LandingManner" }', None),
    'props/pear.food.json': ('{ "Class": "Fruit", "Color": "#BFD35A" }',
                             '1: there is no props/pear.glb, props/pear_cooked.glb, *: a function under @food in art/props makes all*'),
    'props/grapes.food.json': ('{ "Class": "Fruit", "Color": "#BFD35A",\n "Juise": "#BFD35A" }',
                               '2: there is no field called "Juise", only Class, Color, Juice, StewLiquid, Icing, IngredientTags'),
    'props/banana.food.json': ('{ "Color": "#BFD35A",\n "Class": "Fruits" }', '2: Class: expected the name of a tag, got "Fruits"'),
    'Recipes/k.recipes.csv': (', Knife, Oven, Stovetop\nPear, PearSliced, PearCooked, PearCooked\n'
                              'PearSliced, , PearSlicedCooked, PearSlicedCooked\nPearCooked, PearCookedSlices', None),
    'ingredients/berry.asset.json': ('{ "type": "IngredientAsset",\n "ID": "Pear" }', None),
    'ingredients/pear.asset.json': ('{ "type": "IngredientAsset",\n "ID": "Pear" }',
                                    '2: ingredients/berry.asset.json has the ID "Pear" already; give this one another'),
    'props/stew.content.template.json': ('{ "components": {\n "IngredientProvider": { "ID": "Paer" } } }',
                                         '2: there is no ingredient "Paer": write one*'),
    'props/stew.template.json': ('{}', None),
    # Whoever has a clip can say it, and nothing else.
    'voices/all.mixer.json': ('{ "groups": { "VOMaster": { "Dolls": {} } } }', None),
    'zg.template.json': ('{ "components": { "ElevatorBehaviour": { "Voice": {\n "MixerGroupID": "VOMastre" } } } }',
                         '2: MixerGroupID: no mixer has a group "VOMastre"'),
    'voices/mia/greeting_1.ogg': (SPOKEN, None),
    'voices/narrator/NarratorDoor.ogg': (SPOKEN, None),
    'zm.controller.json': (states('"Idle": { "behaviours": [{ "type": "VoiceMoment", "Line": "greeting" }, { "type": "VoiceMoment",\n'
                                  '"Line": "greting" }] }'), '3: mia has no line "greting" in voices/'),
    'Voiceovers/a.lines.json': ('{ "NarratorDoor": { "Priority": "High" }, "MiaGreeting": { "IsQueueable": true },\n'
                                '"NarratorWindow": {} }', '2: no line is called "NarratorWindow"'),
    'Voiceovers/more/NarratorDoor.asset.json': ('{ "type": "Voiceover" }', '1: there is another line called "NarratorDoor"'),
    'floors/Corners.asset.json': ('{ "type": "TagVoiceoverMapAsset",\n "Entries": [{ "Key": "SubRegionOven", "Value": '
                                  '"Voiceovers/NarratorDoor" }] }', '2: there is no line for SubRegionFridge'),
    'floors/Rooms.asset.json': ('{ "type": "TagVoiceoverMapAsset",\n "Entries": [{ "Key": "RegionKitchn", "Value": '
                                '"Voiceovers/NarratorDoor" }] }', '2: TagVoiceoverMapAsset.Entries[0].Key: expected the name of a tag, got "RegionKitchn"'),
    'packing.json': ('{ "Packs": [{ "Name": "toys",\n "Provider": "Light" }] }', '2: Packs: there is no provider called "Light"'),
    'W/x.json': ('{}', None),
    'released_ids.txt': ('0123456789abcdef0123456789abcdef props/bed\n', '1: props/bed is gone, but saves may name it; moved? give it its old id *'),
    'w/x.json': ('{}', '1: differs from W/x.json only in the case of letters'),
}


def write(folder, files):
    for name, text in files.items():
        (folder / name).parent.mkdir(parents=True, exist_ok=True)
        (folder / name).write_bytes(text if isinstance(text, bytes) else text.encode())


with tempfile.TemporaryDirectory() as home:
    sources = Path(home) / 'assets'

    def compile_all():
        done = subprocess.run([sys.argv[1], home, Path(home) / 'data'], capture_output=True, text=True)
        return done.returncode, done.stdout, done.stderr.replace(f'{sources}/', '').splitlines()

    failed = False

    def check(holds, what):
        global failed
        if not holds:
            failed = True
            print(what)

    def check_run(changed, bundles):
        code, out, errors = compile_all()
        check(code == 0 and f'compiled {changed} files, packed {bundles} bundles' in out,
              f'expected {changed} compiled files and {bundles} bundles: {out} {errors}')

    write(sources, SOUND)
    check_run(len(SOUND), 5)
    packed = {file.name: file.read_bytes() for file in (Path(home) / 'data').iterdir()}
    check_run(0, 0)
    write(sources, {'props/lamp.template.json': SOUND['props/lamp.template.json'].replace('"Light": {}', '"Light": { "Range": 3 }')})
    check_run(3, 2)  # with the lamp and the scene that are made from it
    lamp = sources / 'props/lamp.template.json'
    dates = lamp.stat()
    lamp.write_text(lamp.read_text().replace('3', '4'))
    os.utime(lamp, ns=(dates.st_atime_ns, dates.st_mtime_ns))
    check_run(3, 2)  # though it is as long as before, and says that it is as old
    write(sources, SOUND)
    check_run(3, 2)
    check(packed == {file.name: file.read_bytes() for file in (Path(home) / 'data').iterdir()}, 'the same files give other bytes')

    write(sources, {name: text for name, (text, _) in BROKEN.items()})
    code, _, errors = compile_all()
    check(code == 1, f'expected exit code 1, got {code}')
    wanted = {name: f'{name}:{message}' for name, (_, message) in BROKEN.items() if message}
    for message in wanted.values():
        pattern = re.escape(message).replace(r'\*', '.*')
        check(any(re.fullmatch(pattern, error) for error in errors), f'missing: {message}')
    for error in errors:
        check(error.split(':')[0] in wanted, f'unexpected: {error}')
    if failed:
        print('all messages:', *errors, sep='\n  ')

    write(Path(home), {'engine/render/mips.cpp': ''})
    code, _, errors = compile_all()
    check(code == 1 and 'no source has "render/packed_" in its path' in errors[0], f'a packer has moved unseen: {errors}')

with tempfile.TemporaryDirectory() as home:  # the templates of assets/README.md do what they say
    real, sources = Path(__file__).parents[2] / 'assets', Path(home) / 'assets'
    for borrowed in ('materials', 'shaders', 'textures', 'shapes', 'sounds', 'props/base', 'props/lamps', 'props/balloons',
                     'props/landings', 'effects', 'screens/particles', 'screens/hints', 'Recipes', 'UI/Hints', 'dolls/reactions'):
        shutil.copytree(real / borrowed, sources / borrowed,
                        ignore=shutil.ignore_patterns('*.csv', '*balloon.content.template.json', 'potion.template.json'))
    shown = re.findall(r'```jsonc\n(// (\S+\.json): .*?)```', (real / 'README.md').read_text(), re.DOTALL)
    write(sources, {name: text for text, name in shown})
    done = subprocess.run([sys.argv[1], home, Path(home) / 'data'], capture_output=True, text=True)
    if done.returncode != 0 or len(shown) != 2:
        failed = True
        print(f'assets/README.md shows {len(shown)} templates:', done.stderr)
sys.exit(failed)
