"""Runs one asset script, in Blender or in plain Python: run.py SCRIPT."""
import runpy
import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parent.parent))
from studio.paths import ART, ASSETS          # noqa: E402
from studio import recipe                     # noqa: E402

script = Path(sys.argv[-1]).resolve()
folder = ASSETS / script.relative_to(ART).with_suffix("")
folder.mkdir(parents=True, exist_ok=True)
runpy.run_path(str(script), run_name="asset")
recipes = recipe.recipes("asset")
if not recipes:
    sys.exit(f"{script.name} declares no recipe")
for write in recipes:
    write(folder)
