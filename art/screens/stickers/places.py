"""Where a sticker can be sewn on."""
from studio.cutout import PICTOGRAM, Picture
from studio.recipe import files


@files
def free_place(folder):
    """A ring of stitches, light on dark cloth and dark on light."""
    p = Picture(104, 104, PICTOGRAM / 104)
    ring = p.oval(0, 0, 45)
    p.stitches(ring, "#7A6A72", inset=2.6, length=8, gap=5.5, width=5.4)
    p.stitches(ring, "#FFFBF0", inset=2.6, length=8, gap=5.5, width=3.2)
    p.save(folder / "free_place.png")
