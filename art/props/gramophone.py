"""A gramophone: a wooden box, a record, and a horn like a flower."""
import numpy as np
from studio.colours import BERRY, HONEY, MUSTARD
from studio.materials import GLAZE, WOOD
from studio.models import prop
from studio.wood import Kit, at

CASE, ROSE, INSIDE, THROAT, RECORD = "#9A6444", "#E0708A", "#F0919F", "#B4506C", "#5B4A66"


@prop
def gramophone():
    kit, petals = Kit(), 8

    def scallops(points):
        """The wider the horn, the deeper its petals."""
        radius = np.hypot(points[:, 0], points[:, 1])
        turn = np.arctan2(points[:, 1], points[:, 0])
        wave = 1 + .10 * np.clip((radius - .05) / .10, 0, 1) * np.cos(turn * petals)
        return points * np.stack([wave, wave, np.ones(len(points))], 1)

    kit.box((0, 0, .075), (.320, .280, .120), .030, CASE, WOOD, steps=1)
    kit.box((0, 0, .016), (.350, .310, .032), .014, HONEY, WOOD, steps=1)
    kit.box((0, 0, .136), (.345, .305, .022), .010, HONEY, WOOD, steps=1)
    for x in (-.070, 0, .070):
        kit.turned([(.017, 0), (.014, .010), (0, .012)], 10, 0, MUSTARD, GLAZE, place=at(x, -.139, .075, turn_x=90))
    kit.tube([(.158, 0, .080), (.205, 0, .080), (.205, 0, .125), (.240, 0, .125)], .009, 7, MUSTARD, GLAZE, smooth=0)
    kit.turned([(0, -.016), (.018, -.008), (.018, .008), (0, .016)], 9, .004, BERRY, GLAZE, steps=1,
               place=at(.245, 0, .125, turn_y=90))
    kit.tube([(.095, .085, .140), (.100, .100, .230), (.060, .105, .300), (-.005, .075, .335)], .019, 9, MUSTARD,
             GLAZE, smooth=3)
    with kit.placed(at(-.005, .078, .330, turn_x=68, turn_y=0, turn_z=-12)):
        kit.turned([(.020, -.010), (.036, .070), (.070, .140), (.135, .190), (.172, .200)], 32, 0, ROSE,
                   GLAZE, bend=scallops)
        kit.turned([(.166, .203), (.128, .194), (.070, .152)], 32, 0, INSIDE, GLAZE, bend=scallops)
        kit.turned([(.072, .154), (.038, .095), (.024, .060), (0, .050)], 32, 0, THROAT, GLAZE, bend=scallops)
    body = kit.build("Gramophone")
    record = Kit()
    record.turned([(.118, 0), (.118, .009), (0, .009)], 24, 0, RECORD, GLAZE, place=at(-.020, -.020, .148))
    record.turned([(.044, .009), (.044, .012), (0, .012)], 16, 0, MUSTARD, GLAZE, place=at(-.020, -.020, .148))
    record.turned([(.010, .010), (.008, .026), (0, .028)], 8, 0, BERRY, GLAZE, place=at(-.020, -.020, .148))
    return [body, record.build("Record", floor=False, pivot=(-.020, -.020, .148), parent=body)]
