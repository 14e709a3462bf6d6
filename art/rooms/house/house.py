"""The whole house at dusk, with its garden: for the world map and the intro. Its rooms are pictures of the real ones, and
each can come forward by itself."""
from studio.models import model
from studio.wood import at
from rooms.house._building import barrel, box, frame, hat, long_roof
from rooms.house._garden import LANTERNS, garden
from rooms.house._kit import HouseKit
from rooms.house._plan import DEPTH, GROUND, HEIGHT, NIGHT, UPPER


@model
def house():
    kit = HouseKit(seed=21, front_only=True)
    lamps = []
    rooms = [("Kitchen", "kitchen", -2, GROUND), ("Hall", "hall", 0, GROUND), ("Gloamery", "cafe", 2, GROUND),
             ("Howlina", "attic", -3, UPPER), ("Velvetine", "velvet", -1, UPPER), ("Hangout", "hangout", 1, UPPER),
             ("Boltessa", "workshop", 3, UPPER)]
    for name, room, x, z in rooms:
        with kit.part(name, (x, DEPTH, z + HEIGHT / 2)), kit.placed(at(x, 0, z)):       # it grows forward
            box(kit, room)
        lamps.append(((x, -.55, z + HEIGHT * .62), "#FFD9A6", .95, .9))
    frame(kit)
    hat(kit, -3)
    long_roof(kit, -2.05, 2.05)
    barrel(kit, 3)
    garden(kit)
    lamps += [((x, y, tall + .10), "#FFC98A", .9, .5) for x, y, tall in LANTERNS]
    lamps.append(((-2.75, -2.3, .6), "#FFD9A6", .8, .5))                        # pumpkins keep their orange
    return kit.build_house("House", lamps=lamps, sky=NIGHT, front=NIGHT, shade="#5D4F80", rays=24)
