"""Things that help in the house and the garden."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, DUSTY_BLUE, HONEY, MINT, MUSTARD
from studio.materials import FELT, GLAZE, LIQUID, WOOD
from studio.models import prop
from studio.wood import Kit, at, heart


@prop(lean=45)
def broom():
    """Stands on its bristles."""
    kit = Kit()
    kit.turned([(0, 0), (.100, 0), (.104, .012), (.082, .110), (.036, .178), (0, .180)], 16, 0, "#EBC46E", FELT,
               squash=.55)
    for i in range(11):
        t = np.pi * (i + .5) / 11 + np.pi
        x, y = np.cos(t), np.sin(t) * .55
        kit.tube([(x * .1045, y * .1045, .004), (x * .084, y * .084, .108)], .0045, 4, "#C99A48", FELT, smooth=0,
                 caps=False)
    kit.turned([(.074, .112), (.084, .118), (.072, .146), (.058, .150)], 16, 0, BERRY, FELT, squash=.55)
    kit.tube([(0, 0, .165), (0, 0, .720)], .016, 8, HONEY, WOOD, smooth=0)
    kit.turned([(.017, .640), (.020, .646), (.020, .690), (.017, .696)], 10, 0, MINT, GLAZE)
    return [kit.build("Broom")]


@prop
def bucket():
    kit = Kit()
    kit.turned([(0, 0), (.086, 0), (.092, .008), (.120, .178), (.128, .184), (.126, .196), (.112, .194), (.086, .020),
                (0, .014)], 22, .004, DUSTY_BLUE, GLAZE, steps=1)
    kit.turned([(.1045, .070), (.1100, .074), (.1145, .104), (.1110, .110)], 22, 0, CREAM, GLAZE)
    body = kit.build("Bucket")
    water = Kit()
    water.turned([(.109, .148), (0, .150)], 18, 0, "#8FD8EE", LIQUID)
    handle = Kit()
    arc = [(np.cos(t) * .126, 0, .180 + np.sin(t) * .125) for t in np.linspace(0, np.pi, 13)]
    handle.tube(arc, .0065, 6, CREAM, GLAZE, smooth=0)
    handle.tube(arc[5:8], .015, 8, CORAL, WOOD, smooth=0)
    return [body, water.build("Liquid", floor=False, pivot=(0, 0, .014), parent=body),
            handle.build("Handle", floor=False, pivot=(0, 0, .180), parent=body)]


@prop
def watering_can():
    kit = Kit()
    kit.turned([(0, 0), (.092, 0), (.098, .010), (.090, .140), (.074, .158), (.060, .160), (.056, .150), (0, .140)], 20,
               .005, MINT, GLAZE, steps=1)
    kit.tube([(-.080, 0, .040), (-.150, 0, .110), (-.205, 0, .190)], .022, 8, MINT, GLAZE, smooth=2,
             taper=lambda t: 1 - .35 * t)
    kit.turned([(.012, -.010), (.042, .020), (.040, .028), (0, .034)], 14, 0, MUSTARD, GLAZE,
               place=at(-.206, 0, .190, turn_y=-38))
    kit.tube([(.030, 0, .150), (.055, 0, .225), (.130, 0, .205), (.140, 0, .110), (.088, 0, .060)], .0125, 7, CORAL,
             GLAZE, smooth=3, caps=False)
    kit.cutout(heart(.062), .020, 0, CREAM, GLAZE, place=at(0, -.094, .080), glued=True)
    return [kit.build("WateringCan")]


@prop
def umbrella():
    """Open, it stands on its rim's tips like a tent."""
    kit, ribs = Kit(), 8
    for i in range(ribs):
        t = np.radians((i + np.linspace(0, 1, 4)) * 360 / ribs)
        rows = [(.02, .300), (.120, .282), (.205, .225), (.255, .140)]
        points = np.array([(np.cos(a) * r, np.sin(a) * r, z + (.022 * np.sin(np.pi * k / 3) if r > .25 else 0)) for r,
                           z in rows for k, a in enumerate(t)])
        normals = points / np.array([1, 1, 1.6]) - [0, 0, .02]
        normals /= np.linalg.norm(normals, axis=1)[:, None]
        faces = np.array([(r * 4 + c, (r + 1) * 4 + c, (r + 1) * 4 + c + 1,
                           r * 4 + c + 1) for r in range(3) for c in range(3)])
        colour = (CORAL, CREAM)[i % 2]
        kit.piece(points, normals, points[:, :2], faces, colour, FELT, place=at(z=.215))
        kit.piece(points - [0, 0, .004], -normals, points[:, :2], faces[:, ::-1], colour, FELT, place=at(z=.215))
    kit.tube([(0, 0, .060), (0, 0, .550)], .009, 7, HONEY, WOOD, smooth=0)
    kit.tube([(0, 0, .075), (0, 0, .030), (.030, 0, .014), (.060, 0, .030), (.062, 0, .060)], .014, 8, DUSTY_BLUE,
             GLAZE, smooth=3)
    kit.turned([(.022, -.010), (.016, .012), (0, .030)], 10, 0, DUSTY_BLUE, GLAZE, place=at(z=.518))
    return [kit.build("Umbrella")]


@prop
def basket():
    """Woven: two colours go over and under each other."""
    kit = Kit()
    kit.turned([(0, 0), (.110, 0), (.112, .010), (0, .014)], 20, 0, "#C98F58", FELT)
    for row in range(5):
        t = np.linspace(0, 2 * np.pi, 21)
        r = .112 + row * .007 + .0045 * np.cos(10 * t + row * np.pi)
        kit.tube(np.stack([r * np.cos(t), r * np.sin(t), np.full(21, .018 + row * .024)], 1), .0145, 5,
                 ("#DDAA68", "#C98F58")[row % 2], FELT, smooth=0, caps=False)
    kit.turned([(.130, .118), (.152, .122), (.154, .138), (.140, .146), (.128, .138)], 22, 0, CORAL, FELT)
    arc = [(np.cos(t) * .140, 0, .130 + np.sin(t) * .135) for t in np.linspace(0, np.pi, 12)]
    kit.tube(arc, .0115, 6, "#C98F58", FELT, smooth=0)
    return [kit.build("Basket")]


@prop
def present():
    """The lid comes off."""
    kit = Kit()
    kit.box((0, 0, .070), (.180, .180, .140), .010, "#8FB8E8", GLAZE, steps=1, skip="+z")
    kit.box((0, 0, .020), (.160, .160, .020), .004, CREAM, GLAZE)
    for turn in (0, 90):
        kit.box((0, 0, .070), (.036, .188, .138), .005, BERRY, FELT, skip="+z", place=at(turn_z=turn))
    body = kit.build("Present")
    lid = Kit()
    lid.box((0, 0, .156), (.200, .200, .046), .012, "#A9CBF2", GLAZE, steps=1)
    for turn in (0, 90):
        lid.box((0, 0, .156), (.036, .207, .053), .006, BERRY, FELT, place=at(turn_z=turn))
    for side in (-1, 1):
        loop = [(side * x, 0, .184 + z) for x,
                z in ((.004, .004), (.040, .050), (.085, .052), (.082, .014), (.004, .004))]
        lid.tube(loop, .0135, 7, BERRY, FELT, smooth=3, caps=False)
    lid.turned([(.020, 0), (.022, .014), (0, .026)], 10, 0, BERRY, FELT, place=at(z=.180))
    return [body, lid.build("Lid", floor=False, pivot=(0, 0, .134), parent=body)]


@prop
def telephone():
    """The receiver can be lifted."""
    kit = Kit()
    kit.box((0, 0, .046), (.210, .160, .092), .034, CORAL, GLAZE, steps=2)
    kit.turned([(.064, 0), (.062, .010), (0, .012)], 20, 0, CREAM, GLAZE,
               place=at(0, -.072, .048, turn_x=78, scale=(1, .62, 1)))
    for side in (-1, 1):
        kit.box((side * .052, .010, .102), (.026, .070, .034), .010, CREAM, GLAZE)
    with kit.placed(at(0, -.085, .048, turn_x=78, scale=(1, .62, 1))):
        for i in range(8):
            t = i * np.pi / 4
            kit.turned([(.0125, 0), (.010, .004), (0, .005)], 8, 0, (MUSTARD, DUSTY_BLUE)[i % 2], GLAZE,
                       place=at(np.cos(t) * .042, np.sin(t) * .042))
    body = kit.build("Telephone")
    receiver = Kit()
    receiver.tube([(-.110, .010, .132), (-.060, .010, .156), (.060, .010, .156), (.110, .010, .132)], .020, 8, MUSTARD,
                  GLAZE, smooth=2)
    for side in (-1, 1):
        receiver.turned([(0, -.030), (.036, -.026), (.038, -.010), (.022, .018), (0, .020)], 14, 0, MUSTARD, GLAZE,
                        place=at(side * .108, .010, .130, turn_y=side * 14))
    return [body, receiver.build("Receiver", floor=False, pivot=(0, .010, .118), parent=body)]
