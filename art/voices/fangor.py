"""Fangor, the small dragon: gravel in the throat, and now and then a spark."""
from studio.voice import Voice
from studio.voice_lines import babble


@babble
def fangor():
    return Voice(pitch=205, mouth=0.97, syllables="ga ra bu kam go ro", pace=4.8, softness=0.90, breath=0.05,
                 slide=0.03, span=1.2, vibrato=0.15, growl=0.55, laugh="ga"), {
        "chat": ["calm, waves, 3 4 syllables"] * 8,
        "question": ["curious, question, 2 3 syllables"] * 3,
        "break": ["disgusted, level, boaoup"]}      # whoever was that?
