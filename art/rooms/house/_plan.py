"""Measures and colours of the whole house."""
WIDTH, HEIGHT, DEPTH = 2.0, 1.26, 1.0            # of a room
GROUND, UPPER = .34, 1.72                        # heights of the two floors
ROOF = UPPER + HEIGHT + .06
GOLD, NIGHT = "#EFBF62", "#BBB6E6"
