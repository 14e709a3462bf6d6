"""Howlina, the night owl: hoots more than she speaks, and would rather sing."""
from studio.voice import Voice
from studio.voice_lines import babble


@babble
def howlina():
    return Voice(pitch=262, mouth=1.0, syllables="hu wu lu ho nu mu", pace=3.9, softness=1.45, breath=0.09, slide=0.05,
                 vibrato=0.45, laugh="hu",
                 words={"two long notes": "huuuuuuuu:4 huuuuu:9"}), {"break": ["singing, two long notes"]}
