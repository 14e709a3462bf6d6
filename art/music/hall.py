"""The hall: tiptoes past the lockers, while the elevator climbs floor by floor. F lydian."""
from studio.music import tune
from studio.music_instruments import bassoon, celesta, clarinet, flute, pizzicato, triangle, upright_bass, wood_high, wood_low


@tune(tempo=96, bars=20, swing=0.08)
def hall(score):
    score.harmony("""F | G F/A | Em7 | Dm7 C     | F | Dm7 | Em7 G7 | F
                   | Fmaj7 | G | G7 | C             | Am7 | Dm | G7 | C G/B
                   | F | G F/A | G7 C | F""")
    score.melody(clarinet, """
        A4 C5:.5 B4:.5 C5:.5 -:.5 F5:.5 -:.5 | D5:.5 -:.5 C5:.5 -:.5 A4 -
        | B4 D5:.5 C5:.5 D5:.5 -:.5 G5:.5 -:.5 | F5:1.5 -:.5 E5 -
        | A4 C5:.5 B4:.5 C5:.5 -:.5 F5:.5 -:.5 | A5:.5 -:.5 G5:.5 -:.5 F5 -
        | D5 B4 G4:.5 A4:.5 B4 | A4:2 -:2""", level=-20, pan=-0.1, legato=0.8)
    score.melody(celesta, """
        -:4 | - - - A5:.5 C6:.5 | -:4 | - - - C6:.5 G5:.5 | -:4 | - - - D6:.5 A5:.5 | -:4 | - F5:.5 A5:.5 C6:.5 B5:.5 C6""",
                 level=-25, pan=0.35)
    score.melody(flute, """
        C5:2 E5:2 | D5:3 - | D5:2 F5:2 | E5:3 - | E5:2 G5:2 | F5:2 A5:2 | G5 F5 D5 B4 | C5:2 B4:2""", bar=9,
                 level=-20.5, pan=0.1)
    score.melody(bassoon, """
        - A3:.5 C4:.5 F4 - | - D4:.5 G4:.5 B3 - | - B3:.5 D4:.5 G4 - | - E4:.5 G4:.5 C4 -
        | - C4:.5 E4:.5 A4 - | - D4:.5 F4:.5 A3 - | - B3 D4 F4 | E4 C4 G3 D3""", bar=9, level=-23.5, pan=-0.25,
                 legato=0.7)
    score.melody(clarinet, """
        A4 C5:.5 B4:.5 C5:.5 -:.5 F5:.5 -:.5 | D5:.5 -:.5 C5:.5 -:.5 A4 - | B4 D5:.5 C5:.5 D5 E5 | F5:2 -:2""",
                 bar=17, level=-20, pan=-0.1, legato=0.8)
    score.melody(celesta, """
        A5 C6:.5 B5:.5 C6 F6 | D6 C6 A5 - | B5 D6:.5 C6:.5 D6 E6 | F6 C6:.5 A5:.5 F5 -""", bar=17, level=-25.5,
                 pan=0.35)
    score.chords(pizzicato, ". . 234 . . . 234 .", level=-25.5, pan=0.2, bars="1-8 17-20", low=55, high=74)
    score.chords(pizzicato, "1 . 2 . 3 . 4 .", level=-25.5, pan=0.2, bars="9-16", low=55, high=74)
    score.bass(upright_bass, "R . . . 5 . . . | R . . . 5 . a .", level=-21.5)
    score.drums(wood_high, "x . . . o . . .", level=-30, pan=0.3)
    score.drums(wood_low, ". . o . . . o .", level=-31, pan=0.3)
    score.drums(triangle, "x . . .", level=-34, pan=-0.4, bars="9 11 13 15")
