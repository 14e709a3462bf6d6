/*
 * Declares the words for props as one set, which code uses as enumerators and data as names. From
 * the single list below, TAG_SET makes the enum PropTags, a function TagsOf that turns the same
 * list into tags, and a constant whose initialization calls that function, so that the names are
 * declared even if no code uses one. Turning an enumerator into a Tag looks it up in that list by
 * its number. Objects then bear these tags through SceneObjectTags, where each stands by itself:
 * one that bears AppleCooked is not found under Apple or Cooked unless it bears those too.
 */
#pragma once
// PropTags: what kinds of props there are, what state their food is in, and how they are held and treated.
#include "game/scene/tags/tag.h"

// The numbers of the enumerators are their places in the list: Apple is 0, AppleCooked 1,
// AppleSliced 2, and Tag(PropTags::AppleSliced) takes element 2. So give no enumerator a value of
// its own, and put a space or line break after each comma, because the text is split at comma and
// space; two names without it would become one tag and shift those behind. The comments between
// the groups are gone before the list becomes text. Order may change, since records hold names,
// but a renamed tag is no longer known to data that holds the old name.
TAG_SET(PropTags,
        // Foods and ingredients, with their cooked, sliced and raw forms
        Apple, AppleCooked, AppleSliced, Artichoke, ArtichokeCooked, ArtichokeSliced, Brain, BrainCooked, BrainRaw,
        BrainSliced, Cheese, CheeseCooked, CheeseSliced, Chocolate, ChocolateCooked, ChocolateSliced, Eyeball,
        EyeballCooked, EyeballSliced, Grapes, GrapesCooked, GrapesSliced, Lettuce, LettuceCooked, LettuceSliced,
        MandrakeRoot, MandrakeRootCooked, MandrakeRootSliced, Meat, Mushroom, MushroomCooked, MushroomSliced, Orange,
        OrangeCooked, OrangeSliced, Pineapple, PineappleCooked, PineappleSliced, RawMeat, RedOnion, RedOnionCooked,
        RedOnionSliced, Strawberry, StrawberryCooked, StrawberrySliced, Tentacle, TentacleCooked, TentacleRaw,
        TentacleSliced, Tomato, TomatoCooked, TomatoSliced,
        // Dishes, baked goods, snacks and drinks
        Burrito, Cake, CakeCandles, CakeLarge, CakeLargeSlice, CakeLargeSlices, CakeSmall, CakeSmallSlice,
        CakeSmallSlices, CakeTall, CakeTallSlice, CakeTallSlices, CandyBag, ChipsBag, ColaCan, Cookie, CookieBox, Dough,
        DoughItem, EnergyDrink, HamburgerBunBottom, HamburgerBuns, HamburgerBunTop, Muffin, Pie, PieRaw, PieSlice,
        PieSlices,
        // Food classes
        AromaticIngredient, ContainerConsumable, Cooked, Dessert, Drink, Food, Fruit, NonAnchoredConsumable,
        PotionIngredient, SlicedFood, SlushieFlavor, Snack, SodaFlavour, Sweet, Vegetable, VegetablesAndMeats,
        WholeFood,
        // Potions, with their bubbly forms, and potion vessels
        CauldronVelvetine, Potion, PotionAmber, PotionAmberBubbly, PotionBlue, PotionBlueBubbly, PotionBottle,
        PotionChartreuse, PotionChartreuseBubbly, PotionCrystal, PotionCrystalBubbly, PotionFlask, PotionGreen,
        PotionGreenBubbly, PotionMagenta, PotionMagentaBubbly, PotionOrange, PotionOrangeBubbly, PotionPrismaticBubbly,
        PotionPurple, PotionPurpleBubbly, PotionRainbow, PotionRainbowBubbly, PotionRed, PotionRedBubbly, PotionTeal,
        PotionTealBubbly, PotionVermilion, PotionVermilionBubbly, PotionViolet, PotionVioletBubbly, PotionYellow,
        PotionYellowBubbly,
        // Kitchen appliances, tools, tins and vessels
        BagIcingItem, BarSalad, Bowl, CakeStand, CakeTinLarge, CakeTinLargeFilled, CakeTinSmall, CakeTinSmallFilled,
        CakeTinTall, CakeTinTallFilled, CakeTopper, CoffeeMachine, CoffeeMachineItem, CoffeeMachineVessel, CupCoffee,
        CupSlushie, CupSoda, DoughAndTin, DrinkingVessel, Fridge, GenericCakeTopper, GloameryTray, GloameryTraySlot,
        Knife, Ladle, LidRemover, LiquidDispenser, MuffinTray, MuffinTrayAndTin, MuffinTrayFilled, Oven, PipingBag,
        PlasticCup, PotStew, RollingPin, ServingBowl, SlushieMachine, SlushieMachineItem, SlushieMachineTubAndButton,
        SlushieMachineVessel, SodaMachine, SodaMachineItem, SodaMachineVessel, Stovetop, Tin, TongsSalad, TopperBat,
        TopperLightning, TopperMoon, TopperSkull, VendingMachine,
        // Spawners
        BalloonSpawner, BowlSpawner, CardHandSpawner, CupboardAndDoughSpawner, CupSlushieSpawner, DoughSpawner,
        MagicalIngredientSpawner, SlushieMachineAndCupSpawner, SnackSpawner, SodaMachineAndCupSpawner,
        // Furniture and room fittings
        Banner, BannerSquare, BeanBag, Bed, BinTrash, BlueprintBoards, Booth, BoothTable, BrainChair, Catwalk, Chair,
        CubeChair, Cupboard, CupboardBoltessa, Cushion, DeskBoltessa, DiningTable, DisplayCase, Elevator, GrimholtFlag,
        Locker, MicrophoneStand, Mirror, MirrorStand, PotionShelves, Seat, ShieldArms, ShieldCrest, SideTableHowlina,
        SideTableVelvetine, StudyTable, Table, TableBanner, Towel, TowelGreen, TowelPurple, VanityStation, WallLocker,
        // Decorations, plants, toys and small props
        AlarmClock, Balloon, Book, Boombox, BrainJar, Broom, BrushMakeup, Cactus, CandleSet, CardHand, CarnivorousPlant,
        CommonPottedPlant, Coral, Crystal, CrystalCollectionA, CrystalCollectionB, Decoration, EyeballDiary, Feather,
        Laptop, LaptopBlue, LaptopGreen, LaptopPurple, LaptopRed, LaptopYellow, LavaLamp, Lavender, Lipstick, Makeup,
        Microphone, MoonLamp, NailPolish, Screwdriver, Skull, SkullLeafPlant, SmallRobot, Spanner, Sparklers,
        SucculentRedLion, SucculentSnake, TableLamp, TeslaCoil, Tombhoop, VaseSkull, VaseTall, VaseTeeth,
        // Coins and trophies
        Coin, CoinCopper, CoinGold, CoinPlatinum, CoinRainbow, CoinSilver, Trophy, TrophyBall, TrophyCoffin,
        TrophyHorseShoe, TrophySkull,
        // Scraps
        Scrap, ScrapAlarmClock, ScrapBrainJar, ScrapEyeballDiary, ScrapLaptop, ScrapLavaLamp, ScrapSmallRobot,
        ScrapsTool, ScrapTeslaCoil,
        // Handling flags
        CupStyleHold, LayingDown, LeftHanded, OneHanded, RightHanded, TwoHanded, TwoHandedNarrow, TwoHandedWide,
        // Behaviour and placement flags
        AnimatedAttachment, AntiTag, Bouncy, Cookable, Cuttable, DanceAnchorPoint, DanceBoxAnchor, FloorBound,
        HandsFreeLoopingInteraction, Heavy, Indestructible, Large, LoopingInteraction, NotVegan, OutfitIconExclusion,
        PanCookable, PlacementIgnored, Retexturable, StandingReflectingAnchor, Vegan);
