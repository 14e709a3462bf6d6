"""When a doll's mouth speaks in its turn of a talk: beginning and end of each word, in seconds of its clip.

`clips/doll/talks.py` moves the mouths by it, and voices fill it with syllables: "2 2 3 syllables" are three words.
"""
SPOKEN = .30                   # the first word of most (VoiceMoment in assets/dolls/moves/company)
TURNS = {
    "velvetine": ((SPOKEN, .82), (.95, 1.47), (1.6, 2.25)),
    "boltessa": ((SPOKEN, .62), (.8, 1.1), (1.25, 1.45), (1.75, 2.3)),
    "howlina": ((SPOKEN, 1.15), (1.25, 2.25)),
    "tidelle": ((SPOKEN, .8), (.9, 1.45), (1.6, 2.25)),
    "osiria": ((.4, .95), (1.15, 2.15)),
    "glacia": ((SPOKEN, .75), (1.0, 1.3), (1.4, 2.2)),
    "stonar": ((.9, 1.2), (1.3, 1.6), (1.7, 2.05)),
    "fangor": ((SPOKEN, 1.05), (1.3, 2.25)),
}


def words_of(doll):
    """The same as the voice counts: from the first word."""
    turn = TURNS.get(doll, ())
    return tuple((begin - turn[0][0], end - turn[0][0]) for begin, end in turn)
