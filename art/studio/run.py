"""Runs one asset script, in Blender or in plain Python: run.py SCRIPT."""
import runpy
import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parent.parent))
from studio.paths import folder_of            # noqa: E402
from studio import recipe                     # noqa: E402

script = Path(sys.argv[-1]).resolve()
folder = folder_of(script)
folder.mkdir(parents=True, exist_ok=True)
runpy.run_path(str(script), run_name="asset")
recipes = recipe.recipes("asset")
if not recipes:
    sys.exit(f"{script.name} declares no recipe")
for write in recipes:
    write(folder)
