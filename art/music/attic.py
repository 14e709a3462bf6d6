"""The owl's attic: a cradle song for those who get up when others go to bed. F lydian, which never quite comes down."""
from studio.music import tune
from studio.music_instruments import celesta, choir, harp, ocarina, strings, triangle, upright_bass


@tune(tempo=168, bars=24, beats=6, wet=0.24, size=0.36)        # six quavers in a bar
def attic(score):
    score.harmony("""F | G F/A | Em7 | C        | F | Dm7 | G | F
                   | Dm | Am7 | G7 | F/A        | G | Am | Dm7 G7 | C G/B
                   | F | G F/A | Em7 | C        | F | Dm7 | G7 C | F""")
    score.melody(ocarina, """
        A4:2 C5 B4 C5 F5 | D5:2 C5 A4:3 | B4:2 D5 C5 D5 G5 | E5:2 D5 C5:3
        | A4:2 C5 B4 C5 F5 | A5:2 G5 F5:3 | D5:2 B4 G4 A4 B4 | A4:5 -""", level=-20, pan=0.1, legato=0.97)
    score.melody(choir, """
        F4:3 A4:3 | G4:2 E4 C4:3 | D4:3 F4:3 | C4:5 - | B3:3 D4:3 | C4:3 E4:3 | F4:2 D4 B3:3 | C4:3 B3:3""",
                 bar=9, level=-20.5, pan=-0.1, legato=1.0)
    score.melody(celesta, """
        -:3 F5 A5 D6 | -:3 E5 G5 C6 | -:3 D5 F5 B5 | -:3 C5 F5 A5
        | -:3 D5 G5 B5 | -:3 E5 A5 C6 | -:3 D5 F5 B5 | -:3 G5 D5 B4""", bar=9, level=-26, pan=0.35)
    score.melody(celesta, """
        A5:2 C6 B5 C6 F6 | D6:2 C6 A5:3 | B5:2 D6 C6 D6 G6 | E6:2 D6 C6:3""", bar=17, level=-22, pan=0.25,
                 transpose=-12)
    score.melody(ocarina, """
        A4:2 C5 B4 C5 F5 | A5:2 G5 F5:3 | D5:2 B4 G4:2 E4 | F4:5 -""", bar=21, level=-20, pan=0.1, legato=0.97)
    score.melody(choir, """
        C4:3 F4:3 | G4:3 F4:3 | E4:3 D4:3 | C4:3 E4:3 | F4:3 C4:3 | D4:3 A4:3 | B3:3 C4:3 | A3:5 -""", bar=17,
                 level=-27, pan=-0.2)
    score.chords(harp, "1 2 3 4 3 2", level=-24, pan=-0.25, bars="1-8 17-24", low=50, high=72)
    score.chords(harp, "1 3 2 4 . 3 | 1 3 4 2 . .", level=-25, pan=-0.25, bars="9-16", low=50, high=72)
    score.chords(strings, "234 .", level=-32, pan=0.2, bars="5-8 13-16 21-24", low=55, high=72)
    score.bass(upright_bass, "R . . . . . | R . . 5 . .", level=-23)
    score.drums(triangle, "o . . . . .", level=-37, pan=0.5, bars="1 9 17")
