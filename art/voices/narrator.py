"""The narrator: warm and near, as if reading at a bedside."""
from studio.voice import Voice
from studio.voice_lines import babble


@babble
def narrator():
    return Voice(pitch=220, mouth=1.0, syllables="la ma no le wa mi do na", pace=4.7, softness=1.20, breath=0.08,
                 slide=0.05,
                 vibrato=0.25, laugh="ha"), {
        "look": ["curious, call, 3 syllables"] * 3, "invitation": ["happy, question, 6 syllables"] * 3,
        "praise": ["happy, exclamation, 4 syllables"] * 3, "not_here": ["calm, level, mm mm"] * 2,
        "how": ["calm, waves, 7 syllables"] * 3, "story": ["calm, waves, 10 syllables"] * 3,
                                             "magic": ["curious, waves, 6 syllables"] * 2}
