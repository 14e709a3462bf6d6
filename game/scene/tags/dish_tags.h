#pragma once
// DishTags: what our own kitchen knows besides the words of PropTags. The cook book speaks of both, and of the tags
// that each food has by its name: Apple, AppleCooked, AppleSliced, AppleSlicedCooked, AppleCookedSlices, and AnyApple
// for what all its forms share. Knives and ovens don't ask for that one, or they would never stop. A raw sausage is
// RawMeat, a cooked one Meat.
#include "game/scene/tags/tag.h"

TAG_SET(DishTags,
        // One slice by itself; from the knife come two
        CarrotSlice, MushroomSlice, TomatoSlice,
        // Two of them, from the knife
        MeatSlices,
        // What fills rather than sweetens: cheese, egg, sausage
        Hearty,
        // Dough and what comes of it
        CakePiece, CakePieces, DoughFlat, Bread, BreadSlice, Toast, Doughnut, Pancakes, IceCream,
        // On flat dough, before and after the oven
        TartRaw, Tart, BurritoRaw, PizzaRaw, Pizza, PizzaSlice, ChocolateRollRaw, ChocolateRoll, RoseTartRaw, RoseTart,
        // On bread, pancakes and ice cream: by class, then those that wait to be discovered
        JamBread, Sandwich, CheeseToast, ChocolateBread, FruitPancakes, PancakeFace, ChocolatePancakes, Sundae, Snowman,
        ChocolateSundae, BananaBoat, RabbitPancakes, SunToast, MouseToast, HotDog, LadybirdBread, HeartPancakes,
        ChickPancakes, PalmIsland, MelonLolly,
        // Tools and tins
        ChoppingBoard, Toaster, PieTin, TopperCandles);
