"""Velvetine, the hare: gracious, a little vain; she slides from note to note."""
from studio.voice import Voice
from studio.voice_lines import babble


@babble
def velvetine():
    return Voice(pitch=290, mouth=1.12, syllables="la vi lu na mio ve", pace=4.6, softness=1.25, breath=0.06,
                 slide=0.06,
                 vibrato=0.40, laugh="hi"), {
        "admiring": ["proud, waves, 5 syllables"] * 2,
        "break": ["proud, exclamation, la vi"]}      # her ear is smooth again
