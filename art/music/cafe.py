"""The café at dusk: lamps behind bottles, a clarinet that has all evening."""
from studio.music import tune
from studio.music_instruments import brush, clarinet, electric_piano, snap, strings, upright_bass, vibraphone


@tune(tempo=76, bars=16, swing=0.30, wet=0.20, size=0.30)
def cafe(score):
    score.harmony("""Bbmaj7 | Ebmaj7 Dm7 | Cm9 | F13      | Bbmaj7 | Gm7 | Cm7 F7 | Bb6
                   | Ebmaj7 | D7 | Gm7 C7 | Cm7 F7        | Bbmaj7 | Ebmaj7 Dm7 | Cm7 F7 | Bb6""")
    score.melody(clarinet, """
        D5:1.5 F5:.5 E5:.5 F5:.5 Bb5 | G5:1.5 F5:.5 D5:2 | Eb5:1.5 G5:.5 F#5:.5 G5:.5 C6 | A5:1.5 G5:.5 F5:2""",
                 level=-20, pan=-0.15, transpose=-12, legato=0.97)
    score.melody(vibraphone, """
        D5:1.5 F5:.5 E5:.5 F5:.5 Bb5 | D6:1.5 C6:.5 Bb5:2 | G5 Eb5 C5:.5 D5:.5 Eb5 | D5:3 -""", bar=5, level=-20,
                 pan=0.2)
    score.melody(clarinet, """
        G4:2 Bb4:2 | F#4 A4 C5:2 | Bb4:2 G4 E4 | G4:2 F4 Eb4""", bar=9, level=-20, pan=-0.15, legato=0.97)
    score.melody(vibraphone, """
        - - D5:.5 F5:.5 Bb5 | - - F#5:.5 A5:.5 D6 | - - Bb5:.5 G5:.5 E5 | - - A5:.5 C6:.5 Eb6""", bar=9, level=-26,
                 pan=0.3)
    score.melody(clarinet, """
        D5:1.5 F5:.5 E5:.5 F5:.5 Bb5 | G5:1.5 F5:.5 D5:2 | Eb5:1.5 G5:.5 F5:.5 Eb5:.5 C5 | Bb4:3 -""",
                 bar=13, level=-20, pan=-0.15, legato=0.97)
    score.melody(vibraphone, """
        Bb4:2 D5:2 | D5:2 A4:2 | G4:2 A4:2 | - D5:.5 F5:.5 Bb5:2""", bar=13, level=-25, pan=0.3)
    score.chords(electric_piano, "1234 . . 234 . . . . | . 1234 . . . . 234 .", level=-26, pan=0.1, low=50, high=70,
                 strum=0.016)
    score.chords(strings, "234 .", level=-32, pan=-0.3, bars="9-16", low=55, high=72)
    score.bass(upright_bass, "R . . . 5 . . . | R . . . 5 . 3 a", level=-21)
    score.drums(brush, "o . x o o . x .", level=-30, pan=0.25)
    score.drums(snap, ". x . x", level=-33, pan=-0.3, bars="5-8 13-16")
