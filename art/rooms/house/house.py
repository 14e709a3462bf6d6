"""The whole house at dusk, open to the front, with its garden: for the world map and the intro."""
from studio.models import model
from studio.wood import Kit, at
from rooms.house._building import barrel, box, frame, hat, long_roof
from rooms.house._garden import LANTERNS, garden
from rooms.house._likenesses import attic, cafe, hall, hangout, kitchen, velvet, workshop
from rooms.house._plan import GROUND, HEIGHT, NIGHT, UPPER


@model
def house():
    kit = Kit(seed=21, front_only=True)
    lamps = []
    rooms = [(kitchen, -2, GROUND, "#FBEBC8"), (hall, 0, GROUND, "#D3DDAE"), (cafe, 2, GROUND, "#9A6C92"),
             (attic, -3, UPPER, "#AFA2D8"), (velvet, -1, UPPER, "#F3BEC4"), (hangout, 1, UPPER, "#F8D58E"),
             (workshop, 3, UPPER, "#A9D6D6")]
    for furnish, x, z, wall in rooms:
        with kit.placed(at(x, 0, z)):
            box(kit, wall)
            furnish(kit)
        lamps.append(((x, .30, z + HEIGHT - .22), "#FFD9A6", 2.6 if furnish is not cafe else 2.0, .80))
    frame(kit)
    hat(kit, -3)
    long_roof(kit, -2.05, 2.05)
    barrel(kit, 3)
    garden(kit)
    lamps += [((x, y, .62), "#FFC98A", .9, .5) for x, y in LANTERNS]
    return [kit.build_room("House", lamps=lamps, sky=NIGHT, front=NIGHT, shade="#5D4F80", rays=24)]
