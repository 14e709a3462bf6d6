"""The gate for grown-ups. Its shapes are drawn in Sprites.py, the prints of its T-shirts in Sprites/ExitGate.py."""
from studio.cutout import FELT, piece


@piece(100, 100, 1.6)
def shirt(p):
    """Waits for its print."""
    body = p.polygon([(-17, -42), (-9, -42), (0, -35), (9, -42), (17, -42), (46, -22), (36, -1), (27, -7), (28, 42),
                      (-28, 42), (-27, -7), (-36, -1), (-46, -22)], [3, 2, 9, 2, 3, 6, 5, 2, 6, 6, 2, 5, 6])
    p.felt(body, "#FFFBF0", seam=None, round=4, fibres=0.06)
    p.sew([(-24, 37), (24, 37)], FELT["coral"])
    p.ground()
