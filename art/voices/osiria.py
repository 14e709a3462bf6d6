"""Osiria, the fennec: an airy storyteller with many small words."""
from studio.voice import Voice
from studio.voice_lines import babble


@babble
def osiria():
    return Voice(pitch=285, mouth=1.20, syllables="sa ca ni si ra fa", pace=5.6, softness=1.40, breath=0.45,
                 slide=0.035, span=0.8, vibrato=0.20, laugh="ha"), {
        "chat": ["calm, waves, 3 5 syllables"] * 8,
        "question": ["curious, question, 2 4 syllables"] * 3,
        "break": ["laughing, waves, hi hi hi hi hi"]}      # giggles behind her mitten
