"""Velvetine, the hare: gracious, a little vain; she slides from note to note."""
from studio.voice import Voice
from studio.voice_lines import babble


@babble
def velvetine():
    return Voice(pitch=290, mouth=1.12, syllables="la vi lu na fe mio", pace=4.6, softness=1.25, breath=0.22,
                 slide=0.08, span=1.3, vibrato=0.40, laugh="hi"), {
        "chat": ["calm, waves, 2 2 2 syllables"] * 8,
        "question": ["curious, question, 2 1 2 syllables"] * 3,
        "break": ["proud, exclamation, la vi"]}      # her ear is smooth again
