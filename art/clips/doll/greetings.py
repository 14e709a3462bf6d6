"""How each doll greets a friend: nobody has the manner of another one. After a tenth of its time its voice is heard."""
from studio.motion import between, spring, wave
from studio.poses import also_with_full_hands, speak, stand


@also_with_full_hands(2.3)
def velvetine_greeting(f, t, phase):
    """A curtsy, with a mitten at her skirt."""
    down = between(t, (.1, 0), (.65, 1), (1.25, 1), (1.75, 0))
    proud = between(t, (1.5, 0), (1.8, 1), (2.1, 1), (2.3, 0))
    stand(f)
    f.pelvis((0, -.005 - .046 * down, -.014 * down), 4 * down)
    f.spine(x=9 * down - 5 * proud, z=3 * down)
    f.head(x=2 + 11 * down - 8 * proud, y=-5 * down, z=8 * down)
    f.feet(heels=(0, 24 * down))
    for side, hand in ((1, "L"), (-1, "R")):
        f.hand(hand, (side * .270, -.150, .050), elbow=(1, -.2, -.4), share=down, hand=(0, 0, 26 * down))
    f.moods["smile"] = max(.8 * down, proud)
    f.moods["blink"] = between(t, (.45, 0), (.65, 1), (1.2, 1), (1.4, 0))
    speak(f, t, (.23, .85), loud=.55)


@also_with_full_hands(2.3)
def boltessa_greeting(f, t, phase):
    """A salute, one beat too late: for a moment she has forgotten how it goes."""
    lost = between(t, (0, 0), (.2, 1), (.62, 1), (.75, 0))
    up = between(t, (.66, 0), (.88, 1), (1.7, 1), (2.1, 0))
    snap = spring(t, .88, 3, 7)
    stand(f)
    f.pelvis((0, -.005 - .010 * lost + .006 * up, 0))
    f.spine(x=3 * lost - 6 * up - 2 * snap)
    f.head(x=2 + 3 * lost - 5 * up, y=10 * lost * wave(t, 1.6), z=-6 * lost)
    f.feet()
    f.bone("Clav_R_skn", z=-14 * up, shift=(-.012 * up, .020 * up, .020 * up))
    f.hand("R", (-.325, .155 + .012 * snap, .105), elbow=(1, -.2, 0), share=up, hand=(0, 20 * up, -34 * up))
    f.arm("L", -4, 8 - 6 * up, -24 - 12 * up, 16 - 12 * up)
    f.moods["surprised"] = .5 * lost
    f.moods["smile"] = up
    speak(f, t, (.23, .75), loud=.55)


@also_with_full_hands(2.5)
def howlina_greeting(f, t, phase):
    """Waves, yawns in the middle of it, and waves on."""
    up = between(t, (.1, 0), (.5, 1), (2.0, 1), (2.4, 0))
    yawn = between(t, (.75, 0), (1.0, 1), (1.45, 1), (1.65, 0))
    swing = up * (1 - yawn) * wave(t, 2.4)
    stand(f)
    f.pelvis((.012 * up, -.005 - .008 * yawn, 0), 0, -3 * up, 2 * up)
    f.spine(x=-3 * up - 6 * yawn, z=-5 * up)
    f.head(x=2 - 3 * up - 12 * yawn, z=-8 * up + 5 * yawn)
    f.feet()
    f.bone("Clav_R_skn", z=-12 * up, shift=(-.012 * up, .016 * up, .020 * up))
    f.hand("R", (-.305 - .010 * swing, .120 - .060 * yawn, .050), elbow=(1, -1, 0), share=up,
           hand=(0, 0, 34 * up - 26 * swing - 20 * yawn))
    f.moods["open"] = .9 * yawn
    f.moods["blink"] = between(t, (.7, 0), (.95, 1), (1.5, 1), (1.7, 0))
    f.moods["smile"] = up * (1 - yawn)
    speak(f, t, (.25, .72), loud=.55)


@also_with_full_hands(2.2)
def tidelle_greeting(f, t, phase):
    """Opens both arms: come here!"""
    open_wide = between(t, (.1, 0), (.5, 1), (1.2, 1), (1.4, .45), (1.75, .45), (2.1, 0))
    hug = between(t, (1.2, 0), (1.45, 1), (1.75, 1), (2.1, 0))
    stand(f)
    f.pelvis((0, -.005 + .008 * open_wide, .010 * hug), 0, 4 * hug * wave(t, 2.4))
    f.spine(x=-5 * open_wide + 6 * hug)
    f.head(x=2 - 5 * open_wide + 2 * hug, z=8 * open_wide)
    f.feet()
    for hand in "LR":
        f.arm(hand, -4, 8 + 30 * open_wide + 30 * hug, -24 + 44 * open_wide, 16 + 4 * open_wide + 46 * hug,
              hand=(0, 0, 18 * open_wide))
    f.moods["smile"] = open_wide
    f.moods["blink"] = hug
    speak(f, t, (.22, .78), loud=.55)


@also_with_full_hands(2.3)
def osiria_greeting(f, t, phase):
    """Her ears have heard who it is; then a mitten beckons."""
    ears = between(t, (.02, 0), (.16, 1), (.6, 1), (.9, .3), (2.0, .3), (2.3, 0))
    up = between(t, (.5, 0), (.85, 1), (1.85, 1), (2.2, 0))
    beckon = up * (.5 - .5 * wave(t, 2.2, .1))
    stand(f)
    f.pelvis((.010 * up, -.005, .006 * up), 0, 4 * up)
    f.spine(x=-4 * ears + 7 * up, z=3 * up)
    f.head(x=2 - 3 * ears + 3 * up, z=9 * up)
    f.feet()
    f.bone("Ear_L_01_skn", y=-30 * ears, z=16 * ears)
    f.bone("Ear_R_01_skn", y=30 * ears, z=-16 * ears)
    f.bone("Clav_R_skn", shift=(0, .012 * up, .020 * up))
    f.hand("R", (-.255, -.015 + .020 * beckon, .235 - .040 * beckon), elbow=(1, -.9, 0), share=up,
           hand=(-50 * beckon, 10, 20))
    f.moods["surprised"] = .5 * ears * (1 - up)
    f.moods["smile"] = up
    speak(f, t, (.23, .80), loud=.55)


@also_with_full_hands(2.2)
def glacia_greeting(f, t, phase):
    """A deep bow with her wings back."""
    bow = between(t, (.15, 0), (.65, 1), (1.25, 1), (1.8, 0))
    stand(f)
    f.pelvis((0, -.005 - .010 * bow, -.024 * bow), 6 * bow)
    f.spine(x=24 * bow)
    f.head(x=2 + 8 * bow)
    f.feet()
    for hand, side in (("L", 1), ("R", -1)):
        f.arm(hand, -4, 8 - 40 * bow, -24 + 40 * bow, 16 - 14 * bow)
        f.bone(f"Hand_{hand}_skn", z=34 * side * bow)
    f.moods["smile"] = between(t, (.2, 0), (.6, 1), (2.0, 1), (2.2, 0))
    f.moods["blink"] = between(t, (.4, 0), (.6, 1), (1.3, 1), (1.5, 0))
    speak(f, t, (.22, .76), loud=.55)


@also_with_full_hands(2.5)
def stonar_greeting(f, t, phase):
    """His head comes out of the shell, and one mitten gets half-way up."""
    inside = between(t, (0, 0), (.25, 1), (.5, 1), (1.15, 0))
    out = between(t, (.5, 0), (1.15, 1), (1.9, 1), (2.45, 0))
    up = between(t, (.75, 0), (1.35, 1), (1.8, 1), (2.4, 0))
    stand(f)
    f.pelvis((0, -.005 - .014 * inside, 0))
    f.spine(x=5 * inside - 4 * out, squash=.016 * inside)
    f.head(x=2 + 4 * inside - 4 * out, z=7 * out)
    f.shift["Head_skn"] = f.shift["Head_skn"] + (0, -.026 * inside + .010 * out, .004 * inside)
    f.feet()
    f.bone("Clav_R_skn", shift=(0, .006 * up, .010 * up))
    f.hand("R", (-.265, -.040, .170), elbow=(1, -1, 0), share=up, hand=(0, 0, 30 + 12 * wave(t, 1.2)))
    f.moods["blink"] = between(t, (.1, 0), (.3, .8), (.6, .8), (.9, 0))
    f.moods["smile"] = out
    speak(f, t, (.25, 1.10), loud=.55)


@also_with_full_hands(2.3)
def fangor_greeting(f, t, phase):
    """Hops twice, both arms up."""
    ready = between(t, (0, 0), (.2, 1), (.36, 0))
    hops = [max(1 - ((t - start - .2) / .2)**2, 0.0) for start in (.34, .92)]
    height = .085 * max(hops)
    land = spring(t, .74, 2.4, 7) + spring(t, 1.32, 2.4, 6)
    up = between(t, (.2, 0), (.5, 1), (1.6, 1), (2.1, 0))
    stand(f)
    f.pelvis((0, -.005 - .034 * ready + height - .022 * land, 0))
    f.spine(x=8 * ready - 7 * up + 4 * land, squash=.014 * ready + .008 * land)
    f.head(x=2 + 6 * ready - 8 * up + 4 * land, z=5 * wave(t, 1.7) * up)
    f.feet(left=(0, height, 0), right=(0, height, 0), left_turn=(26 * max(hops), 0, 0),
           right_turn=(26 * max(hops), 0, 0))
    for hand in "LR":
        f.arm(hand, -4, 8 - 4 * up, -24 + 71 * up - 10 * ready + 5 * land, 16 - 6 * up, hand=(0, 0, 14 * up))
    f.moods["smile"] = up
    f.moods["open"] = .6 * up
