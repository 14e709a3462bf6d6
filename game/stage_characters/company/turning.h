#pragma once
// How far a doll turns to a friend or a noise. As on a theatre's stage: body and head half-way at most, so that a child
// always sees its face; only the eyes go on.
#include "scene/pose.h"

namespace Turning {
constexpr float FurthestBody = 45;    // degrees
constexpr float SeatedReaction = 40;  // a seated doll has no eyes for what is further aside
constexpr float SeatedCompany = 110;  // but it always has for a friend

// Degrees from where a doll looks to a point, on the floor's plane; to its right they are positive.
float AngleTo(const Pose& doll, Vec3 point);
// Whether two that stand are side by side rather than one behind the other.
bool AreSideBySide(Vec3 one, Vec3 other);
}  // namespace Turning
