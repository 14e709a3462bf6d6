"""Glacia, the little penguin: high, crisp and cool."""
from studio.voice import Voice
from studio.voice_lines import babble


@babble
def glacia():
    return Voice(pitch=400, mouth=1.24, syllables="pi ki ni ti pe kli", pace=6.0, softness=0.95, breath=0.20,
                 slide=0.018, span=0.9, swing=0.5, vibrato=0.10, opens=1.0, laugh="ki"), {
        "chat": ["calm, waves, 2 1 3 syllables"] * 8,
        "question": ["curious, question, 1 1 2 syllables"] * 3,
        "break": ["proud, falling, pi ki"]}      # bows
