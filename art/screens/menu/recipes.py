"""The menu of the day: a picture for each step of each recipe, and one for the dish. What they wait for stands in
assets/props/menu_board/Menu."""
from screens.menu import _food as food, _kitchen as kitchen
from screens.menu._slate import into, onto, payoff, slate


@slate
def jam_bread_1(p):
    onto(p, food.apple, food.bread_slice)


@slate
def jam_bread(p):
    payoff(p, food.jam_bread)


@slate
def banana_boat_1(p):
    onto(p, food.banana, food.ice_cream, top=-42, size=.92)


@slate
def banana_boat(p):
    payoff(p, food.banana_boat)


@slate
def cheese_toast_1(p):
    onto(p, food.bread_slice, kitchen.toaster, top=-16)


@slate
def cheese_toast_2(p):
    onto(p, food.cheese, food.toast)


@slate
def cheese_toast(p):
    payoff(p, food.cheese_toast)


@slate
def pizza_1(p):
    onto(p, kitchen.rolling_pin, food.dough, top=-14, size=1.06, turn=-20)


@slate
def pizza_2(p):
    onto(p, food.tomato, food.flat_dough, top=2)


@slate
def pizza_3(p):
    into(p, food.pizza_raw, kitchen.oven, (50, 30), size=.86)


@slate
def pizza(p):
    payoff(p, food.pizza)


@slate
def rabbit_pancakes_1(p):
    onto(p, kitchen.rolling_pin, food.dough, top=-14, size=1.06, turn=-20)


@slate
def rabbit_pancakes_2(p):
    onto(p, food.flat_dough, kitchen.pan, top=0)


@slate
def rabbit_pancakes_3(p):
    onto(p, food.carrot, food.pancakes, top=0)


@slate
def rabbit_pancakes(p):
    payoff(p, food.rabbit_pancakes)


@slate
def strawberry_cake_1(p):
    onto(p, food.dough, kitchen.tin, top=-4)


@slate
def strawberry_cake_2(p):
    onto(p, food.strawberry, kitchen.tin_with_dough, top=-4)


@slate
def strawberry_cake_3(p):
    into(p, kitchen.tin_with_strawberry, kitchen.oven, (50, 30), size=.86)


@slate
def strawberry_cake(p):
    payoff(p, food.cake)


@slate
def orange_slush_1(p):
    onto(p, food.orange, kitchen.slush_machine, top=-6, middle=21)


@slate
def orange_slush_2(p):
    into(p, kitchen.cup, kitchen.slush_machine_with_orange, (38, 38))


@slate
def orange_slush(p):
    payoff(p, kitchen.slush_cup)


@slate
def cocoa_1(p):
    into(p, kitchen.mug, kitchen.cocoa_machine, (50, 36), size=.92)


@slate
def cocoa(p):
    payoff(p, kitchen.cocoa)


@slate
def stew_1(p):
    onto(p, food.carrot, kitchen.pot, top=-10)


@slate
def stew_2(p):
    onto(p, kitchen.ladle, kitchen.bowl, top=-6)


@slate
def stew(p):
    payoff(p, food.stew)


@slate
def salad_1(p):
    onto(p, food.lettuce, kitchen.salad_bar, top=10, size=.84)


@slate
def salad_2(p):
    onto(p, kitchen.tongs, kitchen.bowl, top=-6)


@slate
def salad(p):
    payoff(p, food.salad)
