#pragma once
#include "object/maths.h"

// The part of the picture that screens are laid out in, in units of the GUI camera, whose middle is (0, 0).
namespace ScreenUtility {
float ScreenWidth();
float ScreenHeight();
inline float HalfScreenWidth() { return ScreenWidth() / 2; }
inline float HalfScreenHeight() { return ScreenHeight() / 2; }
bool IsPointOnScreen(Vec3 point, float edgeBuffer = 0);
void UpdateDimensions();  // they are measured once
}  // namespace ScreenUtility
