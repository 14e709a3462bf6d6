#pragma once
// The front of an open drawer hides its floor: whoever holds something to that front, or over it, means the drawer.
#include "physics/physics.h"

// Where on the floor of such a drawer the finger is; what it points at, if there is none or the thing does not fit.
RayHit IntoDrawer(const Ray& finger, const RayHit& pointed, const Collider& held);
