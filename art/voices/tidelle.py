"""Tidelle, the sea otter: always a little water in her throat."""
from studio.voice import Voice
from studio.voice_lines import babble


@babble
def tidelle():
    return Voice(pitch=345, mouth=1.44, syllables="ba bli du wa pli yo", pace=5.8, softness=0.85, breath=0.12,
                 slide=0.03, span=1.5, vibrato=0.15, opens=0.85, bubbles=13.0, laugh="he"), {
        "chat": ["calm, waves, 2 2 3 syllables"] * 8,
        "question": ["curious, question, 2 2 2 syllables"] * 3,
        "break": ["happy, waves, blu blu bli blu blu"]}      # washes her cheeks
