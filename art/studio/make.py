"""Builds what has changed, side by side. Run through art/make.

A script is built again when it or anything it imports has changed since the last build here. In a fresh clone
nothing has been built yet: committed outputs then count as made from the committed scripts."""
import ast
import hashlib
import os
import subprocess
import sys
import time
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path
from PIL import Image

sys.path.insert(0, str(Path(__file__).resolve().parent.parent))
from studio.paths import ART, ASSETS, BUILD, REPOSITORY, folder_of      # noqa: E402

STUDIO = ART / "studio"
FOLDERS = ART / "screens" / "folders.py"
OUTPUTS = (".glb", ".png", ".ogg", ".json")
ONE_THREAD = {**os.environ, "OPENBLAS_NUM_THREADS": "1"}     # scripts run side by side already


def all_scripts():
    """In the order in which they need what others have made: models name tiles, hats hide parts of a doll's finished model,
    and folders show pictures of things."""
    tiles = [ART / "textures.py", ART / "screens" / "wallpapers.py", ART / "screens" / "floors.py"]
    dolls = sorted((ART / "dolls").glob("*.py"))
    others = [script for script in sorted(ART.rglob("[!_]*.py"))
              if script.parent != STUDIO and script not in [*tiles, *dolls, FOLDERS]]
    return tiles, dolls, others, [FOLDERS]


def sources(script, found=None):
    """The script and all files of ours that it imports, directly or not."""
    found = {} if found is None else found
    if script in found:
        return found
    found[script] = tree = ast.parse(script.read_text())
    for node in ast.walk(tree):
        names = []
        if isinstance(node, ast.Import):
            names = [alias.name for alias in node.names]
        elif isinstance(node, ast.ImportFrom):
            package = (script.parent.relative_to(ART).as_posix().replace("/", ".") + ".") if node.level else ""
            names = [package + (node.module or "")]
            names += [names[0].rstrip(".") + "." + alias.name for alias in node.names]
        for name in names:
            file = ART / (name.strip(".").replace(".", "/") + ".py")
            if file.exists():
                sources(file, found)
    return found


def needs_blender(found):
    return any(isinstance(node, ast.Import) and any(alias.name == "bpy" for alias in node.names)
               for tree in found.values() for node in ast.walk(tree))


def fingerprint(found):
    """Comments and layout don't count."""
    text = "".join(f"{file.relative_to(ART)} {ast.dump(tree)}" for file, tree in sorted(found.items()))
    return hashlib.sha256(text.encode()).hexdigest()


def stamp_of(script):
    return BUILD / "stamps" / script.relative_to(ART)


def is_fresh(script, found):
    folder, stamp = folder_of(script), stamp_of(script)
    if stamp.exists():
        made_from, *outputs = stamp.read_text().splitlines()
        return made_from == fingerprint(found) and all((folder / output).exists() for output in outputs)
    if not folder.exists() or git("status", "--porcelain", "--", *found) or git("ls-files", "--deleted", "--", folder):
        return False
    remember(script, found)
    return True


def git(*words):
    return subprocess.run(["git", *words], cwd=REPOSITORY, capture_output=True, text=True).stdout


def remember(script, found):
    """A stamp holds what the outputs were made from, and their names."""
    outputs = sorted(file.name for file in folder_of(script).iterdir() if file.suffix in OUTPUTS)
    stamp_of(script).parent.mkdir(parents=True, exist_ok=True)
    stamp_of(script).write_text("\n".join([fingerprint(found), *outputs]))


def install_for_models():
    subprocess.run([ART / "install", "--models"], check=True)


def build(script):
    found, start = sources(script), time.time()
    command = ["/usr/bin/python3", str(STUDIO / "run.py"), str(script)]
    if needs_blender(found):
        command = ["blender", "--background", "--factory-startup", "--threads", "2", "--python-exit-code", "1",
                   "--python", str(STUDIO / "run.py"), "--", str(script)]
    result = subprocess.run(command, capture_output=True, text=True, cwd=REPOSITORY, env=ONE_THREAD)
    name = script.relative_to(ART)
    if result.returncode:
        print(f"FAILED {name}\n{result.stdout[-1500:]}\n{result.stderr[-3000:]}", flush=True)
        return False
    remember(script, found)
    print(f"{time.time() - start:6.1f} s  {name}", flush=True)
    return True


def check(folders):
    models = sorted(model for folder in folders for model in folder.glob("*.glb"))
    sounds = [folder for folder in folders if next(folder.glob("*.ogg"), None)]
    commands = []
    if models:
        install_for_models()
        commands.append(["node", str(STUDIO / "check_models.js"), *map(str, models)])
    if sounds:
        commands.append(["/usr/bin/python3", str(STUDIO / "sound_check.py"), *map(str, sounds)])
    too_large = [file for folder in folders for file in folder.glob("*.png") if max(Image.open(file).size) > 1024]
    for file in too_large:
        print(f"FAULT {file.relative_to(ASSETS)} is larger than 1024")
    return all([subprocess.run(command, cwd=REPOSITORY).returncode == 0 for command in commands]) and not too_large


def is_wanted(script, words, build_all):
    if words:
        return any(word in str(script.relative_to(ART)) for word in words)
    return build_all or not is_fresh(script, sources(script))


def main(arguments):
    words = [word for word in arguments if not word.startswith("--")]
    if words and not any(is_wanted(script, words, False) for script in sum(all_scripts(), [])):
        sys.exit(f"No script in art/ has {' or '.join(words)} in its path.")
    good, built = True, []
    for scripts in () if "--check" in arguments else all_scripts():
        wanted = [script for script in scripts if is_wanted(script, words, "--all" in arguments)]
        if scripts == [FOLDERS] and any(script.is_relative_to(ART / "props") for script in built):
            wanted = scripts
        if any(needs_blender(sources(script)) for script in wanted):
            install_for_models()
        with ThreadPoolExecutor(int(os.environ.get("JOBS", len(os.sched_getaffinity(0))))) as pool:
            results = list(pool.map(build, wanted))
        good = good and all(results)
        built += wanted
    checked = sum(all_scripts(), []) if "--check" in arguments else built
    good = check(sorted({folder_of(script) for script in checked})) and good
    size = sum(file.stat().st_size for file in ASSETS.rglob("*") if file.is_file()) / 1e6
    print(f"assets: {size:.1f} MB of 120")
    return good and size < 120


if __name__ == "__main__":
    sys.exit(0 if main(sys.argv[1:]) else 1)
