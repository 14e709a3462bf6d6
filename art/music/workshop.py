"""The robot's workshop: little hammers, and an idea in every other bar. G mixolydian."""
from studio.music import tune
from studio.music_instruments import (bassoon, glockenspiel, marimba, soft_kick, tin, toy_lead, toy_piano, upright_bass,
                                      wood_high,
                                      wood_low)


@tune(tempo=120, bars=24)
def workshop(score):
    score.harmony("""G | C/G | Em7 | F      | G | Em7 | Am7 F | G
                   | C | G/B | Am7 | G      | C | F | Em7 Am7 | Dm7
                   | G | C/G | Em7 | F      | G | Em7 | Am7 F | G""")
    score.melody(toy_piano, """
        B4:.5 B4:.5 D5:.5 C5:.5 D5 G5 | E5:.5 E5:.5 C5:.5 B4:.5 C5 - | B4:.5 B4:.5 E5:.5 D5:.5 E5 G5 | C5:.5 A4:.5 C5 F5 -
        | B4:.5 B4:.5 D5:.5 C5:.5 D5 G5 | G5:.5 F5:.5 E5:.5 D5:.5 B4 - | C5:.5 E5:.5 A4 F5:.5 E5:.5 C5 | B4 D5 G5 -""",
                 level=-20, pan=0.1, transpose=12)
    score.melody(toy_lead, """
        E5:2 G5:2 | D5:3 B4 | C5:2 E5:2 | B4:3 - | E5:2 G5:2 | F5:2 A5:2 | G5:2 E5 C5 | D5:3 C5""", bar=9,
                 level=-21.5, pan=-0.1)
    score.melody(glockenspiel, """
        - - E6:.5 C6:.5 G5:.5 -:.5 | - - D6:.5 B5:.5 G5:.5 -:.5 | - - C6:.5 A5:.5 E5:.5 -:.5 | - - G5:.5 A5:.5 B5:.5 -:.5
        | - - E6:.5 C6:.5 G5:.5 -:.5 | - - F6:.5 C6:.5 A5:.5 -:.5 | - - C6:.5 A5:.5 C6:.5 -:.5 | - - D6:.5 F6:.5 D6:.5 -:.5""",
                 bar=9, level=-27, pan=0.35)
    score.melody(toy_piano, """
        B4:.5 B4:.5 D5:.5 C5:.5 D5 G5 | E5:.5 E5:.5 C5:.5 B4:.5 C5 - | B4:.5 B4:.5 E5:.5 D5:.5 E5 G5 | C5:.5 A4:.5 C5 F5 -
        | B4:.5 B4:.5 D5:.5 C5:.5 D5 G5 | G5:.5 F5:.5 E5:.5 D5:.5 B4 - | C5:.5 E5:.5 A5 F5:.5 E5:.5 F5 | G5 -:.5 D5:.5 G5 -""",
                 bar=17, level=-20, pan=0.1)
    score.melody(glockenspiel, """
        - - - B5:.5 -:.5 | - - - E6:.5 C6:.5 | - - - B5:.5 -:.5 | - - - A5:.5 C6:.5 | - - - B5:.5 -:.5 | -:4 | -:4 | - B5:.5 D6:.5 G6 -""",
                 bar=17, level=-27, pan=0.35)
    score.melody(bassoon, """
        G3 - B3 - | E4 - C4 G3 | B3 - E4 - | A3 - F3:.5 G3:.5 A3 | D4 - B3 - | E4 G4 B3 - | A3 E4 F4 C4 | G4 D4 G3 -""",
                 bar=17, level=-24, pan=-0.25, legato=0.6)
    score.chords(marimba, "2 3 4 3 2 3 4 3", level=-27, pan=-0.25, bars="1-8 17-24", low=53, high=72)
    score.chords(marimba, "1 . 34 2 . 34 1 .", level=-27, pan=-0.25, bars="9-16", low=53, high=72)
    score.bass(upright_bass, "R . R . 5 . . . | R . R . 5 . a .", level=-22, legato=0.6)
    score.drums(tin, ". . x . . . x o | . . x . . x . o", level=-31, pan=0.35)
    score.drums(wood_high, "x . . o . . x . . . o . . . x .", level=-32, pan=-0.4)
    score.drums(wood_low, ". . . . x . . . . . . . x . . .", level=-32, pan=-0.35)
    score.drums(soft_kick, "x . . . x . . .", level=-30, bars="5-8 13-24")
