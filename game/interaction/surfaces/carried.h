#pragma once
// What carries things.
#include "object/maths.h"

class Collider;

// Does anything carry what has that shape, or would it with its pivot at `place`? Floors, tops and other things do;
// what only stands beside it does not.
bool IsCarried(const Collider& shape, Vec3 place);

// Can it stay there: carried, and in nothing else? What was there when the room was left may be in other loose things:
// so they lay.
bool CanStay(const Collider& shape, Vec3 place, bool wasThere);
