"""The café at dusk: lamps behind bottles, a clarinet that has all evening. D dorian."""
from studio.music import tune
from studio.music_instruments import brush, clarinet, electric_piano, snap, strings, upright_bass, vibraphone


@tune(tempo=76, bars=16, swing=0.30, wet=0.20, size=0.30)
def cafe(score):
    score.harmony("""Dm9 | G9 Fmaj7 | Em7 | Am7      | Dm9 | G7/B | Em7 G7 | Dm6
                   | Fmaj7 | Em7 | Am7 Dm7 | G9sus G7  | Dm9 | G9 Fmaj7 | Em7 Am7 | Dm6""")
    score.melody(clarinet, """
        F5:1.5 A5:.5 G5:.5 A5:.5 D6 | B5:1.5 A5:.5 F5:2 | G5:1.5 B5:.5 A5:.5 B5:.5 E6 | C6:1.5 B5:.5 A5:2""",
                 level=-20, pan=-0.15, transpose=-12, legato=0.97)
    score.melody(vibraphone, """
        F5:1.5 A5:.5 G5:.5 A5:.5 D6 | F6:1.5 E6:.5 D6:2 | B5 G5 E5:.5 F5:.5 G5 | F5:3 -""", bar=5, level=-20, pan=0.2)
    score.melody(clarinet, """
        A4:2 C5:2 | G4 B4 D5:2 | C5:2 A4 F4 | A4:2 G4 F4""", bar=9, level=-20, pan=-0.15, legato=0.97)
    score.melody(vibraphone, """
        - - E5:.5 G5:.5 C6 | - - G5:.5 B5:.5 E6 | - - C6:.5 A5:.5 F5 | - - B5:.5 D6:.5 F6""", bar=9, level=-26,
                 pan=0.3)
    score.melody(clarinet, """
        F5:1.5 A5:.5 G5:.5 A5:.5 D6 | B5:1.5 A5:.5 F5:2 | G5:1.5 B5:.5 A5:.5 G5:.5 E5 | D5:3 -""",
                 bar=13, level=-20, pan=-0.15, legato=0.97)
    score.melody(vibraphone, """
        D5:2 F5:2 | D5:2 C5:2 | B4:2 C5:2 | - F5:.5 A5:.5 D6:2""", bar=13, level=-25, pan=0.3)
    score.chords(electric_piano, "1234 . . 234 . . . . | . 1234 . . . . 234 .", level=-26, pan=0.1, low=50, high=70,
                 strum=0.016)
    score.chords(strings, "234 .", level=-32, pan=-0.3, bars="9-16", low=55, high=72)
    score.bass(upright_bass, "R . . . 5 . . . | R . . . 5 . 3 a", level=-21)
    score.drums(brush, "o . x o o . x .", level=-30, pan=0.25)
    score.drums(snap, ". x . x", level=-33, pan=-0.3, bars="5-8 13-16")
