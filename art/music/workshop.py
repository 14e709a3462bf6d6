"""The robot's workshop: little hammers, and an idea in every other bar."""
from studio.music import tune
from studio.music_instruments import (bassoon, glockenspiel, marimba, soft_kick, tin, toy_lead, toy_piano, upright_bass,
                                      wood_high,
                                      wood_low)


@tune(tempo=120, bars=24)
def workshop(score):
    score.harmony("""Eb | F/Eb | Cm7 | F7      | Eb | Cm7 | Fm7 Bb7 | Eb
                   | Ab | Gm7 | Fm7 | Eb       | Ab | G7 | Cm F7 | Bb7
                   | Eb | F/Eb | Cm7 | F7      | Eb | Cm7 | Fm7 Bb7 | Eb""")
    score.melody(toy_piano, """
        G4:.5 G4:.5 Bb4:.5 A4:.5 Bb4 Eb5 | C5:.5 C5:.5 A4:.5 G4:.5 A4 - | G4:.5 G4:.5 C5:.5 B4:.5 C5 Eb5 | C5:.5 A4:.5 C5 F5 -
        | G4:.5 G4:.5 Bb4:.5 A4:.5 Bb4 Eb5 | G5:.5 F5:.5 Eb5:.5 D5:.5 C5 - | Ab4:.5 C5:.5 F4 D5:.5 C5:.5 Ab4 | G4 Bb4 Eb5 -""",
                 level=-20, pan=0.1, transpose=12)
    score.melody(toy_lead, """
        C5:2 Eb5:2 | Bb4:3 G4 | Ab4:2 C5:2 | G4:3 - | C5:2 Eb5:2 | D5:2 F5:2 | Eb5:2 C5 A4 | Bb4:3 Ab4""", bar=9,
                 level=-21.5, pan=-0.1)
    score.melody(glockenspiel, """
        - - Eb6:.5 C6:.5 Ab5:.5 -:.5 | - - D6:.5 Bb5:.5 G5:.5 -:.5 | - - C6:.5 Ab5:.5 F5:.5 -:.5 | - - Eb6:.5 D6:.5 Eb6:.5 -:.5
        | - - Eb6:.5 C6:.5 Ab5:.5 -:.5 | - - F6:.5 D6:.5 B5:.5 -:.5 | - - G5:.5 Eb5:.5 F5:.5 -:.5 | - - D6:.5 F6:.5 D6:.5 -:.5""",
                 bar=9, level=-27, pan=0.35)
    score.melody(toy_piano, """
        G4:.5 G4:.5 Bb4:.5 A4:.5 Bb4 Eb5 | C5:.5 C5:.5 A4:.5 G4:.5 A4 - | G4:.5 G4:.5 C5:.5 B4:.5 C5 Eb5 | C5:.5 A4:.5 C5 F5 -
        | G4:.5 G4:.5 Bb4:.5 A4:.5 Bb4 Eb5 | G5:.5 F5:.5 Eb5:.5 D5:.5 C5 - | Ab4:.5 C5:.5 F5 D5:.5 C5:.5 D5 | Eb5 -:.5 Bb4:.5 Eb5 -""",
                 bar=17, level=-20, pan=0.1)
    score.melody(glockenspiel, """
        - - - G5:.5 -:.5 | - - - C6:.5 A5:.5 | - - - G5:.5 -:.5 | - - - A5:.5 C6:.5 | - - - G5:.5 -:.5 | -:4 | -:4 | - G5:.5 Bb5:.5 Eb6 -""",
                 bar=17, level=-27, pan=0.35)
    score.melody(bassoon, """
        Eb4 - G3 - | F4 - C4 A3 | G3 - C4 - | A3 - F3:.5 G3:.5 A3 | Bb3 - G3 - | C4 Eb4 G4 - | F4 C4 D4 Bb3 | Eb4 Bb3 Eb3 -""",
                 bar=17, level=-24, pan=-0.25, legato=0.6)
    score.chords(marimba, "2 3 4 3 2 3 4 3", level=-27, pan=-0.25, bars="1-8 17-24", low=53, high=72)
    score.chords(marimba, "1 . 34 2 . 34 1 .", level=-27, pan=-0.25, bars="9-16", low=53, high=72)
    score.bass(upright_bass, "R . R . 5 . . . | R . R . 5 . a .", level=-22, legato=0.6)
    score.drums(tin, ". . x . . . x o | . . x . . x . o", level=-31, pan=0.35)
    score.drums(wood_high, "x . . o . . x . . . o . . . x .", level=-32, pan=-0.4)
    score.drums(wood_low, ". . . . x . . . . . . . x . . .", level=-32, pan=-0.35)
    score.drums(soft_kick, "x . . . x . . .", level=-30, bars="5-8 13-24")
