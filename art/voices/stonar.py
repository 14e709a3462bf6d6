"""Stonar, the pebble tortoise: low, slow and kind."""
from studio.voice import Voice
from studio.voice_lines import babble


@babble
def stonar():
    return Voice(pitch=147, mouth=0.86, syllables="mo ta bom ke lo na", pace=3.2, softness=1.15, breath=0.25,
                 slide=0.07, span=0.6, vibrato=0.20, laugh="ho"), {
        "chat": ["calm, waves, 1 1 1 syllables"] * 8,
        "question": ["curious, question, 1 1 1 syllables"] * 3,
        "break": ["happy, falling, mo mm"]}      # here he is again
