"""The hare's velvet room: a small waltz that looks at itself in the mirror."""
from studio.music import tune
from studio.music_instruments import bassoon, celesta, flute, harp, pizzicato, strings, triangle, upright_bass


@tune(tempo=126, bars=32, beats=3, wet=0.20, size=0.30)
def velvet(score):
    score.harmony("""Am | Dm/F | Em7 | Am     | Dm | Am/E | Bm7b5 | Em7
                   | Am | Dm/F | G7 | C      | Dm | Em7 | Am | Am
                   | F | C/E | Dm | Am       | F | Dm6 | Em7 | Em7
                   | Am | Dm/F | Em7 | Am     | Dm | Am/E | Em7 | Am""")
    score.melody(celesta, """
        C5 E5:.5 D5:.5 E5 | A5:2 F5 | E5:1.5 D5:.5 B4 | C5:3 | D5 F5:.5 E5:.5 F5 | A5:2 E5 | D5:1.5 F5:.5 A5 | G5:2 -""",
                 level=-20, pan=0.15)
    score.melody(flute, """
        C5 E5:.5 D5:.5 E5 | D6:2 C6 | B5:1.5 A5:.5 G5 | E5:3 | F5 A5 D5 | E5:1.5 D5:.5 G4 | A4:3 | -:3""",
                 bar=9, level=-20, pan=-0.1)
    score.melody(celesta, "- C6:.5 E6:.5 A6 | E6:1.5 D6:.5 B5", bar=15, level=-25, pan=0.3, transpose=-12)
    score.melody(flute, """
        C6:2 A5 | G5:3 | A5:2 F5 | E5:3 | F5 A5 C6 | B5:2 F5 | E5:1.5 F5:.5 E5 | D5:2 B4""", bar=17, level=-20,
                 pan=-0.1)
    score.melody(bassoon, """
        F3 A3 C4 | E4:2 G3 | D4 F4 A3 | C4:3 | A3 C4 F4 | D4:2 B3 | G3 B3 E4 | G3:2 -""", bar=17, level=-24,
                 pan=-0.25, legato=0.8)
    score.melody(celesta, """
        C5 E5:.5 D5:.5 E5 | A5:2 F5 | E5:1.5 D5:.5 B4 | C5:3 | D5 F5:.5 E5:.5 F5 | E5:2 C5 | B4:1.5 A4:.5 G4 | A4:2 -""",
                 bar=25, level=-20, pan=0.15)
    score.melody(flute, """
        E5:3 | F5:2 D5 | B4:2 G4 | A4:3 | A4:3 | C5:2 A4 | G4:1.5 F4:.5 E4 | E4:2 -""", bar=25, level=-26, pan=-0.2)
    score.chords(pizzicato, ". 234 234", level=-27, pan=0.25, low=55, high=74)
    score.chords(harp, "1 2 3 4 3 2", level=-29, pan=-0.3, bars="17-24", low=52, high=76)
    score.chords(strings, "234 . .", level=-32, pan=-0.2, bars="9-24", low=55, high=72)
    score.bass(upright_bass, "R . .", level=-21.5)
    score.drums(triangle, "o . .", level=-36, pan=0.45, bars="1 9 17 25")
