"""The curtain of the intro goes up."""
from studio.music import tune
from studio.music_instruments import drum, glockenspiel, harp, strings, tin_trumpet, triangle, upright_bass


@tune(tempo=112, bars=5, rings=False, wet=0.24, size=0.34)
def fanfare(score):
    score.harmony("C | F C/E | Dm7 G7 | C | C")
    score.melody(tin_trumpet, "E4 G4:.5 F4:.5 G4 C5 | A4 C5 G4:.5 E4:.5 G4 | A4:.5 C5:.5 F5 D5:.5 E5:.5 F5 | E5:4 | -:4", level=-20, pan=-0.1)
    score.melody(tin_trumpet, "C4 E4:.5 D4:.5 E4 G4 | F4 A4 E4:.5 C4:.5 E4 | F4:.5 A4:.5 A4 B4:.5 B4:.5 B4 | C5:4 | -:4", level=-24, pan=0.15)
    score.melody(glockenspiel, """
        E6 G6:.5 F6:.5 G6 C7 | -:4 | - - G5:.25 A5:.25 B5:.25 C6:.25 D6:.25 E6:.25 F6:.25 B6:.25 | C7 G6:.5 E6:.5 C6:2 | -:4""",
                 level=-27, pan=0.3, transpose=-12)
    score.chords(harp, "1 2 3 4 3 2 3 4", level=-27, pan=-0.3, bars="1-3")
    score.chords(harp, "1 2 3 4 . . . .", level=-27, pan=-0.3, bars="4", high=84)
    score.chords(strings, "1234", level=-27, bars="1-4")
    score.bass(upright_bass, "R . 5 .", level=-22, bars="1-3")
    score.bass(upright_bass, "R . . .", level=-22, bars="4")
    score.drums(drum, "X . x x X . x . | X . x x X . x . | X . x x x x x x x x x x x x x x | X . . .", level=-27,
                pan=0.1, bars="1-4")
    score.drums(triangle, "X . . .", level=-29, pan=0.4, bars="1 4")
