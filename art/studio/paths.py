"""Where things lie in the repository."""
from pathlib import Path

ART = Path(__file__).resolve().parent.parent
REPOSITORY = ART.parent
ASSETS = REPOSITORY / "assets"
TEXTURES = ASSETS / "textures"          # tiles that many models share
WALLPAPERS = ASSETS / "screens" / "wallpapers"
FLOORS = ASSETS / "screens" / "floors"
ROOM_PICTURES = ASSETS / "rooms" / "house"      # taken by the game: art/map_pictures
BUILD = REPOSITORY / "build" / "art"    # ignored by git: stamps, temporary files, sheets
SHEETS = BUILD / "sheets"


def folder_of(script):
    """Where its outputs go. The scripts in art/KIND/NAME/ together stand for art/KIND/NAME.py."""
    return ASSETS.joinpath(*script.relative_to(ART).with_suffix("").parts[:2])
