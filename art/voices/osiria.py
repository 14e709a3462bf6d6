"""Osiria, the fennec: an airy storyteller with many small words."""
from studio.voice import Voice
from studio.voice_lines import babble


@babble
def osiria():
    return Voice(pitch=305, mouth=1.20, syllables="ra ya cha ni sa li ma", pace=5.6, softness=1.40, breath=0.30,
                 slide=0.035,
                 vibrato=0.20, laugh="ha"), {
        "story": ["curious, waves, 9 syllables"] * 3,
        "break": ["laughing, waves, hi hi hi hi hi"]}      # giggles behind her mitten
