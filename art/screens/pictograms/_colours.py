"""What pictograms need besides the colours of studio/cutout.py."""
SNOW = "#FFFBF0"
SKIN = "#F0B58C"
