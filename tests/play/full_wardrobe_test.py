#!/usr/bin/env python3
"""full_wardrobe_test.py DOLLHOUSE: a child makes one garment more than the wardrobe has room for. The game ends by an
accident while it is asked which one must go: ten are there, and the new one is still being made."""
import subprocess
import sys
import tempfile
from pathlib import Path

INTO_THE_ROOM = '''
    until view DORMROOM
'''
TO_THE_STICKERS = '''
    until visible "GoOn"
    tap "GoOn"
    until visible "Cells/E98B6FFF"
    DYE
    tap "GoOn"
    until visible "Cells/TextilePattern_Stars"
    tap "GoOn"
    until visible "Cells/TextileDecal_Heart"
    tap "GoOn"
    until visible "GoOn" within 6
    tap "GoOn"
'''
GO_THERE = '''
    until visible "Osiria/character"
    tap "Make clothes"
    until view CLOTHING_DESIGNER
'''
GO_THERE_AGAIN = '''
    tap "Osiria/character"
    until visible "Make clothes"
    tap "Make clothes"
    until view CLOTHING_DESIGNER
'''
MAKE_A_JUMPER = '''
    until visible "Cells/Jumper"
    tap "Cells/Jumper"
''' + TO_THE_STICKERS
COUNT_THEM = '''
    tap "Osiria/character"
    until visible "Dress up"
    tap "Dress up"
    until view DRESS_UP
    until visible "ClothingDesignerItems"
    tap "ClothingDesignerItems"
    until count "DesignTile" == 10
    restart
'''
GO_ON_AND_CHOOSE = '''
    until dyed 0 E98B6FFF
''' + TO_THE_STICKERS.replace('DYE', '') + '''
    until visible "GoOn"
    tap "GoOn"
    until visible "Paper/Yes"
    tap "Paper/Yes"
'''

story = ['begin DormRoom', INTO_THE_ROOM, GO_THERE]
story += 10 * [MAKE_A_JUMPER.replace('DYE', ''), INTO_THE_ROOM, GO_THERE_AGAIN]
story += [MAKE_A_JUMPER.replace('DYE', 'tap "Cells/E98B6FFF"'), 'until visible "GoOn"', 'kill', INTO_THE_ROOM, COUNT_THEM]
story += [INTO_THE_ROOM, GO_THERE, GO_ON_AND_CHOOSE, INTO_THE_ROOM, COUNT_THEM, 'expect not log "error"']
with tempfile.NamedTemporaryFile('w', suffix='.play') as script:
    print('\n'.join(story), file=script, flush=True)
    sys.exit(subprocess.run([sys.argv[1], '--headless', '--play', script.name, '--out', Path(__file__).stem]).returncode)
