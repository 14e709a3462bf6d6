"""The whole house at dusk, with light in every window."""
from studio.music import tune
from studio.music_instruments import celesta, clarinet, flute, harp, strings, triangle, upright_bass


@tune(tempo=72, bars=16, wet=0.24, size=0.38)
def house(score):
    score.harmony("""A | D A/C# | Bm7 | E7      | A | F#m7 | D E7 | A
                   | D | A/C# | Bm7 | E7sus E7  | A | D A/C# | Bm7 E7 | A""")
    score.melody(flute, """
        C#5 E5:.5 D#5:.5 E5 A5 | F#5:1.5 E5:.5 C#5:2 | D5 F#5:.5 F5:.5 F#5 B5 | G#5:1.5 F#5:.5 E5:2
        | C#5 E5:.5 D#5:.5 E5 A5 | C#6:1.5 B5:.5 A5:2 | F#5 D5 B4:.5 C#5:.5 D5 | C#5:3 -""", level=-20, pan=0.1,
                 legato=0.98)
    score.melody(clarinet, """
        -:4 | -:4 | -:4 | -:4 | A4:2 C#5:2 | A4:2 F#4:2 | A4:2 G#4:2 | A4:3 -""", level=-25.5, pan=-0.2, legato=0.98)
    score.melody(clarinet, "F#5:2 A5:2 | E5:3 C#5 | D5:2 F#5:2 | E5:2 D5:2", bar=9, level=-20, pan=-0.1, transpose=-12,
                 legato=0.98)
    score.melody(celesta, """
        - - F#5:.5 A5:.5 D6 | - - E5:.5 A5:.5 C#6 | - - F#5:.5 B5:.5 D6 | - - A5:.5 B5:.5 E6""", bar=9, level=-25,
                 pan=0.35)
    score.melody(celesta, "C#5 E5:.5 D#5:.5 E5 A5 | F#5:1.5 E5:.5 C#5:2", bar=13, level=-21, pan=0.2, transpose=12)
    score.melody(flute, "C#5 E5:.5 D#5:.5 E5 A5 | F#5:1.5 E5:.5 C#5:2 | D5 F#5 E5:.5 D5:.5 B4 | A4:3 -", bar=13,
                 level=-21, pan=0.1, legato=0.98)
    score.chords(harp, "1 2 3 4 3 2 3 4", level=-25, pan=-0.25, bars="1-8 13-16", low=50, high=73)
    score.chords(harp, "1 2 3 4 . 4 3 2", level=-26, pan=-0.25, bars="9-12", low=54, high=78)
    score.chords(strings, "134 .", level=-27.5, pan=0.15, low=54, high=71)
    score.bass(upright_bass, "R . 5 .", level=-22.5)
    score.drums(triangle, "o . . .", level=-37, pan=0.5, bars="1 9 13")
