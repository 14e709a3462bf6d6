"""Boltessa, the robot: quick, even notes in a tin head."""
from studio.voice import Voice
from studio.voice_lines import babble


@babble
def boltessa():
    return Voice(pitch=320, mouth=1.05, syllables="bi bo ti ta pi dot ke", pace=6.2, softness=0.85, breath=0.0,
                 slide=0.006,
                 vibrato=0.0, tin=0.35, laugh="bi"), {"idea": ["surprised, question, 3 syllables"] * 2}
