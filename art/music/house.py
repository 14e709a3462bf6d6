"""The whole house at dusk, with light in every window. F lydian; it goes on where the film has ended."""
from studio.music import tune
from studio.music_instruments import celesta, clarinet, flute, harp, strings, triangle, upright_bass


@tune(tempo=72, bars=16, wet=0.24, size=0.38)
def house(score):
    score.harmony("""F | G F/A | Em7 | C      | F | Dm7 | G Em7 | F
                   | Dm7 | F/A | G/B | C G/B  | F | G F/A | G C | F""")
    score.melody(flute, """
        A4 C5:.5 B4:.5 C5 F5 | D5:1.5 C5:.5 A4:2 | B4 D5:.5 C5:.5 D5 G5 | E5:1.5 D5:.5 C5:2
        | A4 C5:.5 B4:.5 C5 F5 | A5:1.5 G5:.5 F5:2 | D5 B4 G4:.5 A4:.5 B4 | A4:3 -""", level=-20, pan=0.1, legato=0.98)
    score.melody(clarinet, """
        -:4 | -:4 | -:4 | -:4 | F4:2 A4:2 | F4:2 D4:2 | G4:2 E4:2 | F4:3 -""", level=-25.5, pan=-0.2, legato=0.98)
    score.melody(clarinet, "D5:2 F5:2 | C5:3 A4 | B4:2 D5:2 | C5:2 B4:2", bar=9, level=-20, pan=-0.1, transpose=-12,
                 legato=0.98)
    score.melody(celesta, """
        - - F5:.5 A5:.5 D6 | - - F5:.5 A5:.5 C6 | - - G5:.5 B5:.5 D6 | - - G5:.5 B5:.5 D6""", bar=9, level=-25,
                 pan=0.35)
    score.melody(celesta, "A4 C5:.5 B4:.5 C5 F5 | D5:1.5 C5:.5 A4:2", bar=13, level=-21, pan=0.2, transpose=12)
    score.melody(flute, "A4 C5:.5 B4:.5 C5 F5 | D5:1.5 C5:.5 A4:2 | B4 D5 C5:.5 B4:.5 G4 | F4:3 -", bar=13,
                 level=-21, pan=0.1, legato=0.98)
    score.chords(harp, "1 2 3 4 3 2 3 4", level=-25, pan=-0.25, bars="1-8 13-16", low=50, high=73)
    score.chords(harp, "1 2 3 4 . 4 3 2", level=-26, pan=-0.25, bars="9-12", low=54, high=78)
    score.chords(strings, "134 .", level=-27.5, pan=0.15, low=54, high=71)
    score.bass(upright_bass, "R . 5 .", level=-22.5)
    score.drums(triangle, "o . . .", level=-37, pan=0.5, bars="1 9 13")
