"""The film that a child sees first: the house's own tune, a note for each lamp. A bar lasts 2.5 seconds; what happens
in which bar stands in art/films/intro.py."""
from studio.music import tune
from studio.music_instruments import (bassoon, celesta, choir, clarinet, flute, glockenspiel, harp, music_box, pizzicato,
                                      shaker, strings, triangle, upright_bass)


@tune(tempo=96, bars=17, rings=False, wet=0.24, size=0.36)
def intro(score):
    score.harmony("""F | G F/A | F | F | G F/A | Em7 C | F | G | Dm7 C
                   | G | Dm6 | C | F G | F | G C | F | F""")
    # The moon on its thread, the stars and the house.
    score.melody(celesta, """A5 C6:.5 B5:.5 C6:2 | B5:.5 D6:.5 G6:.5 D6:.5 A5:.5 C6:.5 F6""", level=-24, pan=0.25)
    score.chords(harp, "1 2 3 4 3 2 3 4", level=-25, pan=-0.25, bars="1-2 4-9", low=50, high=74)
    # Somebody on the roof sings the first note; whoever hears it lights a lamp with the next.
    score.melody(choir, "A4:3 -", bar=3, level=-22, legato=1.0)
    score.melody(flute, """A4 C5:.5 B4:.5 C5 F5 | D5:1.5 C5:.5 A4:2""", bar=4, level=-20, pan=0.1, legato=0.96)
    score.melody(glockenspiel, """A5 C6:.5 B5:.5 C6 F6 | D6:1.5 C6:.5 A5:2""", bar=4, level=-25, pan=0.3)
    # One room after the other.
    score.melody(music_box, "B4:.5 D5:.5 G5 E5:.5 G5:.5 C6", bar=6, level=-21, pan=0.2)
    score.melody(pizzicato, "F4:.5 A4:.5 C5:.5 B4:.5 C5:.5 A4:.5 F4", bar=7, level=-20, pan=-0.15)
    score.melody(flute, "D5:.5 G5:.5 D5:.5 B4:.5 D5 G5", bar=8, level=-20, pan=0.1)
    score.melody(clarinet, "A4:1.5 F4:.5 G4 E4", bar=9, level=-20, pan=-0.1, legato=0.98)
    # Too high for small paws.
    score.melody(bassoon, "D3 G3:.5 F3:.5 G3 B3 | B3:1.5 A3:.5 F3:2", bar=10, level=-19, pan=-0.1)
    score.chords(pizzicato, ". 24 . 24", level=-27, pan=0.2, bars="10")
    score.melody(celesta, """C5:.25 E5:.25 G5:.25 C6:.25 E5:.25 G5:.25 C6:.25 E6:.25 G5:.5 C6:.5 E6""", bar=12,
                 level=-23, pan=0.25)
    score.chords(strings, "1234", level=-26, bars="11-12", low=54, high=74)
    score.melody(bassoon, "F3:.5 A3:.5 C4:.5 A3:.5 B3:.5 D4:.5 G4", bar=13, level=-20, pan=-0.1)
    score.chords(pizzicato, "1 24 1 24", level=-26, pan=0.2, bars="13")
    # All together, and good night.
    score.melody(flute, "A4 C5:.5 B4:.5 C5 F5 | D5:1.5 B4:.5 C5 E5 | F5:4", bar=14, level=-19, pan=0.1, legato=0.97)
    score.melody(clarinet, "F4 A4:.5 G4:.5 A4 C5 | B4:1.5 G4:.5 E4 G4 | A4:4", bar=14, level=-23, pan=-0.15,
                 legato=0.97)
    score.melody(glockenspiel, "A5 C6:.5 B5:.5 C6 F6 | -:4 | - A5:.5 C6:.5 F6 -", bar=14, level=-25, pan=0.3)
    score.chords(harp, "1 2 3 4 3 2 3 4", level=-25, pan=-0.25, bars="13-15", low=50, high=74)
    score.chords(strings, "1234", level=-26, pan=0.1, bars="14-15", low=54, high=74)
    # The film is over in the middle of it; whoever shows it strikes the last note, which rings on.
    score.chords(strings, "1234", level=-20, pan=0.1, bars="16-17", low=54, high=74)
    score.bass(upright_bass, "R . 5 .", level=-22.5, bars="4-9 13-15")
    score.bass(upright_bass, "R . . .", level=-23, bars="16")
    score.drums(shaker, "x o X o x o X o", level=-36, bars="6-9 13-15")
    score.drums(triangle, "o . . .", level=-35, pan=0.5, bars="1 4 14 16")


@tune(tempo=96, bars=3, rings=False, wet=0.24, size=0.38)
def last_note(score):
    """Struck as the film ends; the map's song, which begins on the same chord, comes in below it."""
    score.harmony("F | F | F")
    score.chords(harp, "1 2 3 4 . . . .", level=-22, pan=-0.25, bars="1", low=53, high=77)
    score.melody(celesta, "A5:.5 C6:.5 F6:3 | -:4 | -:4", level=-24, pan=0.2)
    score.chords(strings, "1234", level=-25, pan=0.1, bars="1", low=53, high=72)
    score.bass(upright_bass, "R . . .", level=-25, bars="1")
