"""Howlina, the night owl: hoots more than she speaks, and would rather sing."""
from studio.voice import Voice
from studio.voice_lines import babble


@babble
def howlina():
    return Voice(pitch=262, mouth=1.0, syllables="hu ku lu ho fu ne", pace=3.9, softness=1.20, breath=0.32, slide=0.05,
                 span=1.1, swing=1.6, vibrato=0.45, laugh="hu", words={"two long notes": "huuuuuuuu:4 huuuuu:9"}), {
        "chat": ["calm, waves, 2 2 syllables"] * 8,
        "question": ["curious, question, 2 2 syllables"] * 3,
        "break": ["singing, two long notes"]}
