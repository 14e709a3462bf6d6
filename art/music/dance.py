"""Three tunes for the dance floor and the boombox.

They run side by side, and a switch only changes which one is heard: all three have 120 beats a minute, 16 bars, the same
first beat and neighbouring keys. Dance moves should last a whole number of half seconds.
"""
from studio.music import tune
from studio.music_instruments import (clap, drum, electric_piano, glockenspiel, hat, marimba, open_hat, pizzicato,
                                      round_bass, shaker,
                                      soft_kick, strings, tambourine, tin, toy_lead, ukulele, upright_bass, whistle,
                                      wood_high)


@tune(tempo=120, bars=16, wet=0.12)
def glitter_ball(score):
    """Four on the floor, in felt shoes."""
    score.harmony("C | Am7 | Dm7 | G7     | C | Am7 | F G7 | C     | F | Em7 | Dm7 | C     | F | Em7 | Am7 Dm7 | G7")
    score.melody(electric_piano, """
        E5:.5 G5:.5 F5:.5 G5 C6 -:.5 | A5:.5 G5 E5:1.5 - | F5:.5 A5:.5 G5:.5 A5 D6 -:.5 | B5:.5 A5 G5:1.5 -
        | E5:.5 G5:.5 F5:.5 G5 C6 -:.5 | E6:.5 D6 C6:1.5 - | A5:.5 F5:.5 D5 E5:.5 F5 -:.5 | E5:2 -:2""", level=-20,
                 pan=0.1)
    score.melody(toy_lead, "A5:1.5 C6:2.5 | G5:1.5 E5:2.5 | F5:1.5 A5:2.5 | E5:3 - | A5:1.5 C6:2.5 | B5:1.5 D6:2.5 | C6 A5 F5 A5 | G5:2 F5:2",
                 bar=9, level=-21, pan=-0.1)
    score.chords(strings, "234 . . .", level=-28, pan=0.25, low=57, high=76)
    score.chords(electric_piano, ". 234 . 234 . 234 . 234", level=-28, pan=-0.3, low=57, high=74, legato=0.4,
                 bars="9-16")
    score.bass(round_bass, "R 8 R 8 R 8 R 8", level=-22.5, legato=0.7, loose=0.002)
    score.drums(soft_kick, "X x X x", level=-22.5, loose=0.001)
    score.drums(clap, ". X . X", level=-28, pan=0.1, loose=0.002)
    score.drums(open_hat, ". x . x . x . x", level=-34, pan=0.3, loose=0.002)
    score.drums(hat, "x o x o x o x o x o x o x o x o", level=-37, pan=-0.3, loose=0.002)


@tune(tempo=120, bars=16, wet=0.12)
def robot_hop(score):
    """Boltessa wrote this one with a screwdriver."""
    score.harmony("Am | F | Dm | Em7     | Am | F | Dm Em7 | Am     | F | G | Em | Am     | F | G | Em7 | Em7")
    score.melody(toy_lead, """
        C5:.5 E5:.5 D5:.5 E5:.5 A5:.5 -:.5 E5:.5 -:.5 | A5:.5 -:.5 F5:.5 -:.5 C5 - | D5:.5 F5:.5 E5:.5 F5:.5 A5:.5 -:.5 F5:.5 -:.5
        | G5:.5 -:.5 E5:.5 -:.5 B4 - | C5:.5 E5:.5 D5:.5 E5:.5 A5:.5 -:.5 C6:.5 -:.5 | A5:.5 -:.5 F5:.5 -:.5 C5 -
        | D5:.5 F5:.5 A5 G5:.5 E5:.5 B4 | A4 - A5:.5 A5:.5 -""", level=-20, pan=0.1, legato=0.7, loose=0.003)
    score.melody(glockenspiel, """
        A5:1.5 C6:1.5 F6 | G5:1.5 B5:1.5 D6 | B5:1.5 G5:1.5 E5 | A5:2 -:2 | A5:1.5 C6:1.5 F6 | G5:1.5 B5:1.5 D6 | E6:1.5 D6:1.5 B5 | G5:2 B5:2""",
                 bar=9, level=-21, pan=-0.15)
    score.chords(toy_lead, "1 3 2 4 1 3 2 4 1 3 2 4 1 3 2 4", level=-30, pan=-0.3, low=57, high=76, legato=0.5,
                 loose=0.002)
    score.bass(round_bass, "R . R R . R 5 .", level=-22.5, legato=0.7, loose=0.002)
    score.drums(soft_kick, "X . . x . . X . | X . . x X . . .", level=-22.5, loose=0.001)
    score.drums(clap, ". X . X", level=-28, pan=-0.1, loose=0.002)
    score.drums(tin, ". . x . . x . x . . x . . x x .", level=-29, pan=0.35, loose=0.002)
    score.drums(hat, "x o x o x o x o", level=-36, pan=0.25, loose=0.002)


@tune(tempo=120, bars=16, wet=0.14)
def beach_ball(score):
    """Sun, sand between the toes, everybody in a row."""
    score.harmony("F | C | G7 | C     | F | C | G7 | C     | Am | Dm | G7 | C     | F | Em | Dm G7 | C")
    score.melody(whistle, """
        A5:.5 C6 B5:.5 C6:.5 A5:1.5 | G5:.5 E5 C5:2.5 | F5:.5 A5:.5 G5 F5:.5 D5:1.5 | E5:3 -
        | A5:.5 C6 B5:.5 C6:.5 D6:1.5 | C6:.5 G5 E5:2.5 | D5:.5 F5:.5 A5 G5:.5 B4:1.5 | C5:3 -""", level=-20, pan=-0.1)
    score.melody(marimba, """
        E5:.5 E5:.5 A5:.5 G5:.5 A5 C6 | A5:.5 F5:.5 D5 -:2 | D5:.5 D5:.5 G5:.5 F5:.5 G5 B5 | G5:.5 E5:.5 C5 -:2
        | F5:.5 A5:.5 C6 A5:.5 F5:.5 A5 | G5:.5 B5:.5 E5 -:2 | F5 A5 G5 B5 | C6 G5 E5 -""", bar=9, level=-20.5,
                 pan=0.15)
    score.chords(ukulele, ". 1234 . 234 . 1234 . 234", level=-26, pan=-0.3, low=57, high=74, legato=0.5)
    score.chords(pizzicato, ". . 34 . . 34 . .", level=-30, pan=0.3, low=57, high=76, bars="9-16")
    score.bass(upright_bass, "R . . 5 R . 5 .", level=-22.5, legato=0.7)
    score.drums(soft_kick, "X . . x X . . x", level=-25, loose=0.002)
    score.drums(drum, ". . x . . . x x", level=-28, pan=0.2)
    score.drums(tambourine, "o x X x o x X x", level=-35, pan=-0.35)
    score.drums(shaker, "x o X o x o X o x o X o x o X o", level=-36, pan=0.35)
    score.drums(wood_high, "x . . x . . x . . . x . x . . .", level=-30, pan=0.4)
