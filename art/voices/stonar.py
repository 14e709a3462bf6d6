"""Stonar, the pebble tortoise: low, slow and kind."""
from studio.voice import Voice
from studio.voice_lines import babble


@babble
def stonar():
    return Voice(pitch=147, mouth=0.86, syllables="mo do bom mu lo no", pace=3.2, softness=1.15, breath=0.06,
                 slide=0.07,
                 vibrato=0.20, laugh="ho"), {
        # He thinks before each word.
        "chat": ["calm, waves, 4 syllables"] * 8, "question": ["curious, question, 3 syllables"] * 3,
        "break": ["happy, falling, mo mm"]}      # here he is again
