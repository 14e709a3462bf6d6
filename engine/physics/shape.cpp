#include "physics/shape.h"

#include <algorithm>
#include <cmath>

#include "physics/hull.h"

using glm::dvec3;

namespace {
constexpr double Rounding = 1e-9;

// Shows every direction that can part two boxes, in a's space and of length 1, and how far both together reach along
// it; ends when `visit` says false.
template <class Visit>
void ForEachAxis(const ColliderShape& a, const ColliderShape& b, Visit visit) {
  const glm::dmat3 own(1), turn = glm::transpose(a.Axes) * b.Axes;  // from b's space into a's
  const auto show = [&](dvec3 axis) {
    return visit(axis, glm::dot(glm::abs(axis), a.Extents) + glm::dot(glm::abs(axis * turn), b.Extents));
  };
  for (int i = 0; i < 3; ++i)
    if (!a.IsPoint() && !show(own[i])) return;
  for (int i = 0; i < 3; ++i)
    if ((!b.IsPoint() || a.IsPoint()) && !show(turn[i])) return;
  // Edges against edges. Two that are parallel part nothing, and then no others do: as with all that stands upright.
  if (a.IsPoint() || b.IsPoint()) return;
  for (int i = 0; i < 9; ++i)
    if (std::abs(turn[i % 3][i / 3]) > 1 - 1e-12) return;
  for (int i = 0; i < 9; ++i)
    if (!show(glm::normalize(glm::cross(own[i / 3], turn[i % 3])))) return;
}

ShapeGap BetweenBoxes(const ColliderShape& a, const ColliderShape& b, double widest) {
  ShapeGap best{{}, -double(Unlimited)};
  const dvec3 between = (a.Center - b.Center) * a.Axes;
  ForEachAxis(a, b, [&](dvec3 axis, double reach) {
    const double place = glm::dot(axis, between), distance = std::abs(place) - reach;
    if (distance > best.Distance + Rounding) best = {place < 0 ? -axis : axis, distance};
    return best.Distance <= widest;
  });
  best.Direction = a.Axes * best.Direction;
  return best;
}

ShapeGap FromPointToBox(dvec3 point, const ColliderShape& box) {
  const dvec3 local = (point - box.Center) * box.Axes;
  const dvec3 outside = local - glm::clamp(local, -box.Extents, box.Extents);
  const double distance = glm::length(outside);
  if (distance > 0) return {box.Axes * (outside / distance), distance};
  const dvec3 depths = box.Extents - glm::abs(local);
  const int nearest = depths.x <= depths.y && depths.x <= depths.z ? 0 : depths.y <= depths.z ? 1 : 2;
  return {local[nearest] < 0 ? -box.Axes[nearest] : box.Axes[nearest], -depths[nearest]};
}

std::optional<ShapeMeeting> MeetBoxes(const ColliderShape& moved, dvec3 direction, double length,
                                      const ColliderShape& other) {
  const dvec3 between = (moved.Center - other.Center) * moved.Axes, velocity = direction * moved.Axes;
  double enter = -double(Unlimited), leave = double(Unlimited), enterSpeed = 0;
  dvec3 normal;
  bool isMissed = false;
  ForEachAxis(moved, other, [&](dvec3 axis, double reach) {
    const double place = glm::dot(axis, between), speed = glm::dot(axis, velocity);
    if (std::abs(speed) < 1e-12) return !(isMissed = std::abs(place) > reach + Rounding);
    const double middle = -place / speed, half = reach / std::abs(speed);
    if (middle - half > enter + Rounding) {
      enter = middle - half;
      enterSpeed = std::abs(speed);
      normal = speed > 0 ? -axis : axis;
    }
    leave = std::min(leave, middle + half);
    return !(isMissed = enter > leave + Rounding || leave < -Rounding || enter > length);
  });
  if (isMissed) return {};
  if (-enter * enterSpeed > TouchDistance) return ShapeMeeting{0, -direction, true};
  return ShapeMeeting{std::max(enter, 0.0), moved.Axes * normal};
}

// Goes on by the gap that is left until there is none: no convex thing can be met earlier.
std::optional<ShapeMeeting> MeetByGaps(const ColliderShape& moved, dvec3 direction, double length,
                                       const ColliderShape& other) {
  constexpr double Closed = 1e-7, StepBack = 1e-5;
  constexpr int MostSteps = 100;
  ColliderShape at = moved;
  ShapeGap gap = Between(at, other);
  if (gap.Distance < -TouchDistance) return ShapeMeeting{0, -direction, true};
  double gone = 0;
  for (int i = 0; i < MostSteps; ++i) {
    const bool isClosed = gap.Distance <= Closed;
    if (isClosed) {  // where they touch there is no direction between them; a step back there is
      at.Center -= direction * StepBack;
      gap.Direction = Between(at, other).Direction;
    }
    const double speed = -glm::dot(direction, gap.Direction);
    if (speed < 1e-9) return {};
    if (isClosed) return ShapeMeeting{gone, gap.Direction};
    gone += gap.Distance / speed;
    if (gone > length) return {};
    at.Center = moved.Center + direction * gone;
    gap = Between(at, other);
  }
  return {};  // it only grazes
}
}  // namespace

ShapeLimits LimitsOf(const ColliderShape& shape) {
  dvec3 low, high;
  for (int i = 0; i < 3; ++i) {
    const dvec3 row(shape.Axes[0][i], shape.Axes[1][i], shape.Axes[2][i]);
    if (shape.Core) {
      low[i] = glm::dot(row, shape.Core->Farthest(-row));
      high[i] = glm::dot(row, shape.Core->Farthest(row));
    } else {
      high[i] = glm::dot(glm::abs(row), shape.Extents);
      low[i] = -high[i];
    }
  }
  return {shape.Center + low - shape.Radius, shape.Center + high + shape.Radius};
}

dvec3 ClosestPoint(const ColliderShape& shape, dvec3 point) {
  dvec3 onCore;
  if (shape.Core) {
    const CoreGap gap = BetweenCores({.Center = point}, shape);
    if (gap.Distance <= 0) return point;
    onCore = gap.OnB;
  } else {
    const dvec3 local = (point - shape.Center) * shape.Axes;
    if (glm::all(glm::lessThanEqual(glm::abs(local), shape.Extents))) return point;
    onCore = shape.Center + shape.Axes * glm::clamp(local, -shape.Extents, shape.Extents);
  }
  const double distance = glm::distance(point, onCore);
  return distance <= shape.Radius ? point : onCore + (point - onCore) * (shape.Radius / distance);
}

ShapeGap Between(const ColliderShape& a, const ColliderShape& b, double widest) {
  const double radii = a.Radius + b.Radius;
  ShapeGap gap;
  if (a.Core || b.Core) {
    gap = BetweenCores(a, b);
  } else if (a.IsPoint()) {
    gap = FromPointToBox(a.Center, b);
  } else if (b.IsPoint()) {
    gap = FromPointToBox(b.Center, a);
    gap.Direction = -gap.Direction;
  } else {
    gap = BetweenBoxes(a, b, widest + radii);
    // Where two edges face each other their axes tell less than the whole distance. For boxes that is near enough.
    if (radii > 0 && gap.Distance > 0 && gap.Distance <= widest + radii) gap = BetweenCores(a, b);
  }
  gap.Distance -= radii;
  return gap;
}

std::optional<ShapeMeeting> Meet(const RayPath& ray, const ColliderShape& shape) {
  return Meet({.Center = ray.Origin}, ray.Direction, ray.Length, shape);
}

std::optional<ShapeMeeting> Meet(const ColliderShape& moved, dvec3 direction, double length,
                                 const ColliderShape& other) {
  return moved.IsBox() && other.IsBox() ? MeetBoxes(moved, direction, length, other)
                                        : MeetByGaps(moved, direction, length, other);
}

dvec3 TouchPoint(const ColliderShape& moved, const ShapeMeeting& meeting, const ColliderShape& other) {
  // On a face, the point below the middle says most; it has to lie in the plane in which they touch, under `moved`.
  const dvec3 under = ClosestPoint(other, moved.Center);
  const dvec3 local = (under - moved.Center) * moved.Axes;
  const double reach = glm::dot(glm::abs(meeting.Normal * moved.Axes), moved.Extents);
  const bool isInPlane = std::abs(glm::dot(moved.Center - under, meeting.Normal) - reach) < 1e-6;
  if (isInPlane && glm::all(glm::lessThanEqual(glm::abs(local), moved.Extents + 1e-6))) return under;
  ColliderShape before = moved;  // a step back, so that there is a gap to span
  before.Center += meeting.Normal * 0.01;
  const CoreGap gap = BetweenCores(before, other);
  return gap.OnB + gap.Direction * other.Radius;
}
