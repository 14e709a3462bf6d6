"""Where things lie in the repository."""
from pathlib import Path

ART = Path(__file__).resolve().parent.parent
REPOSITORY = ART.parent
ASSETS = REPOSITORY / "assets"
TEXTURES = ASSETS / "textures"          # tiles that many models share
WALLPAPERS = ASSETS / "screens" / "wallpapers"
FLOORS = ASSETS / "screens" / "floors"
BUILD = REPOSITORY / "build" / "art"    # ignored by git: stamps, temporary files, sheets
SHEETS = BUILD / "sheets"
