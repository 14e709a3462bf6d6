"""What children design: each cut in its parts."""
from studio.cloth import banded, dyed
from studio.designs import DYES, design
from studio import tailor

SKIRT, BODICE, SLEEVES, HEMS = DYES


@design
def dress():
    cloth = banded(dyed(SKIRT), .205, 1, BODICE, stitched=False)
    return tailor.dress("Dress", cloth, HEMS, sleeve_cloth=dyed(SLEEVES),
                        stickers=[(0, .300, .075), (0, .115, .090), (180, .115, .090)])
