"""What is only a surface."""
from studio.models import model
from studio.wood import Kit


@model
def plane():
    """One metre each way around its middle, a texture once over it. It fronts the viewer."""
    kit = Kit()
    kit.surface((-.5, 0, -.5), (1, 0, 0), (0, 0, 1), cut_every=2)
    return [kit.build_room("Plane")]
