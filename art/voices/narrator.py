"""The narrator: warm and near, as if reading at a bedside. It speaks to the child, and of things, not of itself.

Each room and each corner has a word of its own, always on the same notes, and every line about it ends with that word:
after a week a child knows what the fridge is called. A clip bears the name of the line that the game makes of it,
`NarratorFridge_1`; lines that differ only in their number take turns as `NarratorFridge`.
"""
from studio.voice import Voice
from studio.voice_lines import narration

# Syllables with their notes, in half tones above the narrator's own: each word sounds a little like its place.
ROOMS = {
    "Kitchen": "na:0 mi:4 yo:7", "Hall": "ho:7 la:7 ho:12", "Cafe": "ko:4 lu:2 me:9", "Attic": "hu:0 wu:7 la:4",
    "Velvet": "ve:5 la:4 vi:7", "Hangout": "ho:0 pa:9 la:7", "Workshop": "bo:4 ti:4 bo:0"}
CORNERS = {
    "DiningTable": "nya:7 mi:4 ta:0", "Oven": "ho:2 wam:0", "Fridge": "bri:4 ri:7 ri:4", "Lockers": "ka:0 la:4 klak:0",
    "VendingMachine": "pli:4 do:-1 pli:7", "Study": "mu:4 sa:5 li:4", "CozyTable": "ku:5 mu:2 li:5",
    "SlushieMachine": "cu:0 lu:5 cu:9", "SodaMachine": "bu:0 bli:7 bo:12", "Sofa": "plu:7 mo:-3", "Boombox": "bum:0 ba:7 bum:0",
    "Piano": "pli:0 pla:4 lo:12", "Cauldron": "blu:-3 bo:4 go:-3", "Vanity": "la:7 si:4 li:7", "Elevator": "wi:0 yu:12",
    "FlowerChair": "fu:9 fa:2 li:7", "DanceFloor": "ta:0 ka:0 ta:9", "Catwalk": "ta:7 ta:9 laa:12",
    "Workbench": "to:5 ki:12 tok:5"}

LINES = {
    # The map: when the house has come down from the moon, and later.
    "Welcome": ["happy, waves, 6 syllables", "calm, waves, 7 syllables"],
    "Hello": ["happy, call, 2 syllables", "happy, exclamation, 3 syllables", "calm, call, 3 syllables"],
    "Dolls": ["curious, question, 4 syllables", "happy, waves, 5 syllables", "curious, call, 3 syllables"],
    # What dolls eat and drink, and how it was.
    "Eating": ["happy, statement, 4 syllables", "calm, waves, 5 syllables", "proud, statement, 4 syllables"],
    "Snack": ["happy, exclamation, 3 syllables", "curious, statement, 3 syllables", "happy, call, 2 syllables"],
    "Drinking": ["calm, statement, 3 syllables", "happy, waves, 4 syllables", "curious, exclamation, 3 syllables"],
    "Joy": ["happy, exclamation, 4 syllables", "laughing, falling, laugh laugh laugh"],
    "Yuck": ["surprised, exclamation, ou", "curious, question, 3 syllables"],
    "Burp": ["surprised, exclamation, 3 syllables", "laughing, waves, laugh laugh laugh laugh"],
    "Shiver": ["surprised, falling, bru ru ru"],
    # What comes of recipes.
    "FirstCake": ["proud, waves, 7 syllables"],
    "Cake": ["proud, waves, 5 syllables", "happy, exclamation, 4 syllables"],
    "Pie": ["happy, waves, 4 syllables", "calm, statement, 5 syllables"],
    "Pizza": ["happy, exclamation, 3 syllables", "proud, statement, 5 syllables"],
    "Bread": ["calm, statement, 4 syllables"],
    "Cut": ["curious, statement, 3 syllables", "happy, call, 2 syllables"],
    # Machines that fill cups.
    "CocoaHandle": ["curious, question, 4 syllables"],
    "CocoaReady": ["calm, call, 3 syllables"],
    "CocoaNewCup": ["happy, statement, 4 syllables"],
    "CocoaSameCup": ["curious, exclamation, 4 syllables"],
    "SlushNoCup": ["curious, question, 5 syllables"],
    "SlushCup": ["happy, exclamation, 3 syllables", "calm, statement, 4 syllables"],
    "SlushSameFlavour": ["surprised, waves, 5 syllables"],
    # Magic.
    "Potion": ["curious, waves, 5 syllables", "proud, exclamation, 4 syllables", "curious, question, 5 syllables"],
    "PotionRainbow": ["surprised, waves, 6 syllables"],
    "PotionCrystal": ["surprised, question, 4 syllables"],
    "PotionPrismatic": ["proud, waves, 7 syllables"],
    "Feather": ["curious, exclamation, fu fi fa"],
    "Mushroom": ["curious, statement, mu co mo"],
    "MandrakeRoot": ["surprised, statement, ga ru go"],
    "Artichoke": ["curious, call, ta ti co"],
    "Crystal": ["happy, exclamation, pli kli ti"],
    "Lavender": ["calm, call, la ve lu"],
    "CauldronRefuses": ["thoughtful, falling, mm mm no"],
    "CauldronTap": ["curious, call, 2 syllables, Cauldron"],
    "MenuTap": ["curious, question, 5 syllables"],
    # Who comes and goes.
    "ElevatorDepartUp": ["happy, question, 2 syllables, Elevator"],
    "ElevatorDepartDown": ["calm, falling, 2 syllables, Elevator"],
    "ElevatorArriveUp": ["happy, exclamation, 3 syllables"],
    "ElevatorArriveDown": ["happy, statement, 3 syllables"],
    "Booth": ["happy, waves, 5 syllables"],
    # Dressing up: the wardrobe opens, a garment is put on, something else, and done.
    "DressUp": ["curious, question, 5 syllables"],
    "Dress": ["proud, exclamation, 3 syllables"],
    "DressMore": ["happy, statement, 3 syllables"],
    "DressDone": ["proud, waves, 6 syllables"],
}


def lines():
    """Of each room its word alone, called on the map, and two greetings; two little calls for each corner."""
    for name in ROOMS:
        yield name, [name]
        yield f"{name}Greeting", [f"happy, call, 2 syllables, {name}", f"calm, waves, 4 syllables, {name}"]
    for name in CORNERS:
        yield name, [f"curious, call, 2 syllables, {name}", f"calm, statement, 3 syllables, {name}"]
    yield from LINES.items()


@narration
def narrator():
    voice = Voice(pitch=220, mouth=1.0, syllables="la ma so le wa mi do fa", pace=4.7, softness=1.20, breath=0.25,
                  slide=0.05, vibrato=0.25, laugh="ha", words=ROOMS | CORNERS)
    return voice, {f"Narrator{name}": spoken for name, spoken in lines()}
