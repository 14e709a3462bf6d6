"""Boltessa, the robot: quick, even notes in a tin head."""
from studio.voice import Voice
from studio.voice_lines import babble


@babble
def boltessa():
    return Voice(pitch=320, mouth=0.93, syllables="bi bo ti ta pi dot ke", pace=6.2, softness=0.70, breath=0.0,
                 slide=0.006, span=0.8, swing=0.0, vibrato=0.0, opens=1.0, tin=0.6, laugh="bi"), {
        "chat": ["calm, waves, 1 1 1 3 syllables"] * 8,
        "question": ["curious, question, 1 1 1 2 syllables"] * 3,
        "break": ["happy, statement, bi bo"]}      # no loose bolt in there
