#pragma once
// A narrow screen shows only a part of a room.
#include "object/maths.h"

constexpr float HalfRoom = 2;  // metres

bool IsDollInPicture(Vec3 place);   // all of it, if it stands there
void BringIntoPicture(Vec3 place);  // at once, while something covers the room
void GlideIntoPicture(Vec3 place);  // while a child looks
