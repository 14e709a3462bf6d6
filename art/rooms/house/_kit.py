"""A kit for a whole house, of which some parts move."""
from contextlib import contextmanager
import numpy as np
from studio.wood import Kit


class HouseKit(Kit):
    """Pieces added inside `with kit.part(NAME, PIVOT):` become an object of their own below the house. Light is worked
    out for all together: a room is as dark in its corners as if it could not move."""

    def __init__(self, *arguments, **options):
        super().__init__(*arguments, **options)
        self._pivots = {}
        self._part, self._part_of_vertex = None, []

    @contextmanager
    def part(self, name, pivot):
        self._part, self._pivots[name] = name, pivot
        yield
        self._part = None

    def piece(self, vertices, *arguments, **options):
        super().piece(vertices, *arguments, **options)
        self._part_of_vertex += [self._part] * len(vertices)

    def build_house(self, name, **light):
        """All objects, the house first."""
        house = self.build_room(name, **light)
        return [house, *house.children]

    def _object(self, name, colours, pivot=(0, 0, 0)):
        every = list(zip(self._faces, self._materials))
        things = []
        for part, its_pivot in {None: pivot, **self._pivots}.items():
            own = [(face, material) for face, material in every if self._part_of_vertex[face[0]] == part]
            self._faces, self._materials = [list(column) for column in zip(*own)]
            things.append(super()._object(part or name, colours, its_pivot))
        for thing in things[1:]:
            thing.parent = things[0]
        return things[0]
