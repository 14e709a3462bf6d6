"""The upper landing, where there is always somebody dancing a little."""
from studio.music import tune
from studio.music_instruments import electric_piano, flute, hat, kalimba, round_bass, shaker, snap, soft_kick, vibraphone


@tune(tempo=100, bars=20, swing=0.16)
def hangout(score):
    score.harmony("""Cmaj7 | Fmaj7 Em7 | Dm7 | G7sus G7     | Cmaj7 | Am7 | Dm7 G7 | C6
                   | Fmaj7 | Em7 | Dm7 | Cmaj7            | Fmaj7 | Em7 | Am7 Dm7 | G7sus G7
                   | Cmaj7 | Fmaj7 Em7 | Dm7 G7 | C6""")
    score.melody(kalimba, """
        E4:.5 G4:.5 F4:.5 G4 C5 -:.5 | A4:.5 G4 E4:1.5 - | F4:.5 A4:.5 G4:.5 A4 D5 -:.5 | B4:.5 A4 G4:1.5 -
        | E4:.5 G4:.5 F4:.5 G4 C5 -:.5 | E5:.5 D5 C5:1.5 - | A4:.5 F4:.5 D4 E4:.5 F4:1.5 | E4:2 -:2""",
                 level=-20, pan=0.1, transpose=12)
    score.melody(flute, """
        A4:1.5 C5:2.5 | G4:1.5 E4:2.5 | F4:1.5 A4:2.5 | E4:3 - | A4:1.5 C5:2.5 | B4:1.5 D5:2.5 | C5:1.5 A4:.5 F4:2 | G4:2 F4:2""",
                 bar=9, level=-20.5, pan=-0.1, transpose=12)
    score.melody(vibraphone, """
        -:2.5 E5:.5 C5 | -:2.5 B4:.5 G4 | -:2.5 C5:.5 A4 | - G4:.5 B4:.5 E5:2
        | -:2.5 E5:.5 C5 | -:2.5 G4:.5 B4 | -:2.5 E5:.5 D5 | -:2.5 D5:.5 B4""", bar=9, level=-26, pan=0.35)
    score.melody(kalimba, """
        E4:.5 G4:.5 F4:.5 G4 C5 -:.5 | A4:.5 G4 E4:1.5 - | F4:.5 A4:.5 G4:.5 A4 B4 -:.5 | C5:2 -:2""",
                 bar=17, level=-20, pan=0.1, transpose=12)
    score.melody(flute, "G4:2 E4:2 | C5:2 B4:2 | A4:2 F4:2 | G4:3 -", bar=17, level=-26, pan=-0.2, transpose=12)
    score.chords(electric_piano, ". . 234 . . 234 . . | . . 234 . . . 234 .", level=-25, pan=-0.2, bars="1-8 17-20",
                 low=54, high=72,
                 legato=0.55)
    score.chords(electric_piano, "1234 . . . . 234 . .", level=-25.5, pan=-0.2, bars="9-16", low=54, high=72)
    score.bass(round_bass, "R . . R . . 5 . | R . . R . . a .", level=-23.5, legato=0.8)
    score.drums(soft_kick, "X . . . . x . . | X . . . x . . .", level=-27)
    score.drums(snap, ". . X . . . X .", level=-32, pan=0.2)
    score.drums(hat, "o x o x o x o x", level=-34, pan=0.3, bars="5-20")
    score.drums(shaker, "x o X o x o X o", level=-34, pan=-0.35)
