"""The whole house at dusk, open to the front, with its garden: for the world map and the intro. Each room can come
forward by itself."""
from studio.models import model
from studio.wood import at
from rooms.house._building import barrel, box, frame, hat, long_roof
from rooms.house._garden import LANTERNS, garden
from rooms.house._kit import HouseKit
from rooms.house._likenesses import attic, cafe, hall, hangout, kitchen, velvet, workshop
from rooms.house._plan import DEPTH, GROUND, HEIGHT, NIGHT, UPPER


@model
def house():
    kit = HouseKit(seed=21, front_only=True)
    lamps = []
    rooms = [("Kitchen", kitchen, -2, GROUND, "#FBEBC8"), ("Hall", hall, 0, GROUND, "#D3DDAE"),
             ("Gloamery", cafe, 2, GROUND, "#9A6C92"), ("Howlina", attic, -3, UPPER, "#AFA2D8"),
             ("Velvetine", velvet, -1, UPPER, "#F3BEC4"), ("Hangout", hangout, 1, UPPER, "#F8D58E"),
             ("Boltessa", workshop, 3, UPPER, "#A9D6D6")]
    for name, furnish, x, z, wall in rooms:
        with kit.part(name, (x, DEPTH, z + HEIGHT / 2)), kit.placed(at(x, 0, z)):       # it grows forward
            box(kit, wall)
            furnish(kit)
        lamps.append(((x, .30, z + HEIGHT - .22), "#FFD9A6", 2.6 if furnish is not cafe else 2.0, .80))
    frame(kit)
    hat(kit, -3)
    long_roof(kit, -2.05, 2.05)
    barrel(kit, 3)
    garden(kit)
    lamps += [((x, y, .62), "#FFC98A", .9, .5) for x, y in LANTERNS]
    return kit.build_house("House", lamps=lamps, sky=NIGHT, front=NIGHT, shade="#5D4F80", rays=24)
