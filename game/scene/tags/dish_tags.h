#pragma once
// DishTags: what our own kitchen knows besides the words of PropTags. The cook book speaks of both.
#include "game/scene/tags/tag.h"

TAG_SET(DishTags,
        // Foods, in the forms that PropTags gives to others. A raw sausage is RawMeat, a cooked one Meat.
        Banana, BananaCooked, BananaSliced, Carrot, CarrotCooked, CarrotSliced, Egg, EggCooked, EggSliced, Pear,
        PearCooked, PearSliced, Pumpkin, PumpkinCooked, PumpkinSliced, Watermelon, WatermelonCooked, WatermelonSliced,
        SausageSliced,
        // Slices from pan or oven
        AppleSlicedCooked, ArtichokeSlicedCooked, BananaSlicedCooked, CarrotSlicedCooked, CheeseSlicedCooked,
        ChocolateSlicedCooked, EggSlicedCooked, GrapesSlicedCooked, LettuceSlicedCooked, MandrakeRootSlicedCooked,
        MushroomSlicedCooked, OrangeSlicedCooked, PearSlicedCooked, PineappleSlicedCooked, PumpkinSlicedCooked,
        RedOnionSlicedCooked, SausageSlicedCooked, StrawberrySlicedCooked, TomatoSlicedCooked, WatermelonSlicedCooked,
        // One slice by itself; from the knife come two
        CarrotSlice, MushroomSlice, TomatoSlice,
        // Two of them, from the knife
        AppleCookedSlices, ArtichokeCookedSlices, BananaCookedSlices, CarrotCookedSlices, CheeseCookedSlices,
        ChocolateCookedSlices, EggCookedSlices, GrapesCookedSlices, LettuceCookedSlices, MandrakeRootCookedSlices,
        MushroomCookedSlices, OrangeCookedSlices, PearCookedSlices, PineappleCookedSlices, PumpkinCookedSlices,
        RedOnionCookedSlices, StrawberryCookedSlices, TomatoCookedSlices, WatermelonCookedSlices, MeatSlices,
        // What all forms of one food share; knives and ovens don't ask for it, or they would never stop
        AnyApple, AnyArtichoke, AnyBanana, AnyCarrot, AnyCheese, AnyChocolate, AnyEgg, AnyGrapes, AnyLettuce,
        AnyMandrakeRoot, AnyMushroom, AnyOrange, AnyPear, AnyPineapple, AnyPumpkin, AnyRedOnion, AnySausage,
        AnyStrawberry, AnyTomato, AnyWatermelon,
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
