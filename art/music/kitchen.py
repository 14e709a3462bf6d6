"""Sunny kitchen: the house's melody in its everyday clothes."""
from studio.music import tune
from studio.music_instruments import (clarinet, marimba, music_box, shaker, ukulele, upright_bass, whistle, wood_high)


@tune(tempo=108, bars=24, swing=0.12)
def kitchen(score):
    score.harmony("""C | F C/E | Dm7 | G7    | C | Am7 | F G7 | C
                   | F | C/E | Dm7 | Am7     | F | Em7 | Am7 Dm7 | G7sus G7
                   | C | F C/E | Dm7 | G7    | C | Am7 | Dm7 G7 | C6""")
    score.melody(music_box, """
        E5 G5:.5 F5:.5 G5 C6 | A5:1.5 G5:.5 E5:2 | F5 A5:.5 G5:.5 A5 D6 | B5:1.5 A5:.5 G5:2""", level=-20, pan=0.15)
    score.melody(whistle, """
        E5 G5:.5 F5:.5 G5 C6 | E6:1.5 D6:.5 C6:2 | A5 F5 D5:.5 E5:.5 F5 | E5:3 -""", bar=5, level=-20, pan=-0.1)
    score.melody(clarinet, """
        A4:2 C5:2 | G4:3 E4 | F4:2 A4:2 | E4:3 - | A4:2 C5:2 | B4:2 D5:2 | C5:2 A4 F4 | G4:3 F4""", bar=9, level=-20.5,
                 pan=-0.15)
    score.melody(music_box, """
        - - C6:.5 A5:.5 F5 | - - G5:.5 E5:.5 C5 | - - A5:.5 F5:.5 D5 | - - E5:.5 G5:.5 C6
        | - - C6:.5 A5:.5 F5 | - - G5:.5 B5:.5 E6 | - - D6:.5 C6:.5 A5 | - - D6:.5 B5:.5 G5""", bar=9, level=-26,
                 pan=0.3)
    score.melody(music_box, """
        E5 G5:.5 F5:.5 G5 C6 | A5:1.5 G5:.5 E5:2 | F5 A5:.5 G5:.5 A5 D6 | B5:1.5 A5:.5 G5:2
        | E5 G5:.5 F5:.5 G5 C6 | E6:1.5 D6:.5 C6:2 | F5 A5 G5:.5 F5:.5 D5 | C5:3 -""", bar=17, level=-20, pan=0.15)
    score.melody(clarinet, """
        G4:2 E4:2 | F4:2 - G4:.5 A4:.5 | A4:2 F4:2 | G4:2 - B4:.5 D5:.5
        | C5:2 G4:2 | A4:2 - G4:.5 E4:.5 | F4:2 B4:2 | E4:3 -""", bar=17, level=-25, pan=-0.2)
    score.chords(ukulele, "1 3 2 4 3 2 4 3 | 1 3 2 4 3 4 2 3", level=-26, pan=-0.3, bars="1-8 17-24", low=55, high=74)
    score.chords(ukulele, "1 . 234 . 2 . 134 3", level=-26, pan=-0.3, bars="9-16", low=55, high=74)
    score.chords(marimba, ". . 23 . . . 23 .", level=-29, pan=0.35, bars="5-16 21-24", low=57, high=74)
    score.bass(upright_bass, "R . 5 . | R . 5 a", level=-22)
    score.drums(shaker, "x o X o x o X o", level=-33, pan=0.4)
    score.drums(wood_high, ". . . . . . o . | . . . x . . o .", level=-32, pan=-0.4, bars="5-8 13-16 21-24")
