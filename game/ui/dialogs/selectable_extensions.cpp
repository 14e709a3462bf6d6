#include "game/ui/dialogs/selectable_extensions.h"

#include <cmath>
#include <limits>

namespace SelectableExtensions {
namespace {
// Degrees from one direction to the other; positive to its right.
float SignedAngle(Vec2 from, Vec2 to) {
  const float lengths = std::sqrt(glm::dot(from, from) * glm::dot(to, to));
  if (lengths < 1e-15f) return 0;
  const float angle = glm::degrees(std::acos(std::clamp(glm::dot(from, to) / lengths, -1.0f, 1.0f)));
  return from.x * to.y - from.y * to.x < 0 ? angle : -angle;
}

struct Facing {
  Vec2 Direction;
  int Left, Right;  // corners of the edge that faces there, as seen when looking along it
};
constexpr int BottomLeft = 0, TopLeft = 1, TopRight = 2, BottomRight = 3;
const Facing Facings[] = {{{0, 1}, TopLeft, TopRight},
                          {{0, -1}, BottomRight, BottomLeft},
                          {{-1, 0}, BottomLeft, TopLeft},
                          {{1, 0}, TopRight, BottomRight}};

template <class Test>
Ref<Selectable> Nearest(const Selectable& from, const Selectables& others, Test isMeant) {
  const Vec2 start(from.OwnObject().Position());
  float smallest = std::numeric_limits<float>::max();
  Ref<Selectable> nearest;
  for (const Ref<Selectable>& other : others) {
    if (!other || other.Get() == &from || !other->OwnObject().IsActive() || other->Links.Mode == NavigationMode::None)
      continue;
    const Vec2 place(other->OwnObject().Position());
    const float distance = glm::distance(start, place);
    if (!isMeant(place) || !(distance < smallest)) continue;
    smallest = distance;
    nearest = other;
  }
  return nearest;
}
}  // namespace

// Ahead of the facing edge, in a band that widens by 45 degrees at both ends.
Ref<Selectable> FindNearestSelectable(const Selectable& from, const Selectables& others,
                                      SelectableDirection direction) {
  const Ref<CanvasRect> rect = from.GetComponent<CanvasRect>();
  if (!rect) return {};
  const Facing& facing = Facings[int(direction)];
  const std::array<Vec3, 4> corners = rect->Corners();
  const Vec2 left(corners[size_t(facing.Left)]), right(corners[size_t(facing.Right)]);
  const Vec2 middle(from.OwnObject().Position());
  return Nearest(from, others, [&](Vec2 place) {
    return std::abs(SignedAngle(facing.Direction, place - middle)) <= 90 &&
           SignedAngle(facing.Direction, place - left) >= -45 && SignedAngle(facing.Direction, place - right) <= 45;
  });
}

Ref<Selectable> FindNearestSelectable(const Selectable& from, const Selectables& others) {
  return Nearest(from, others, [](Vec2) { return true; });
}
}  // namespace SelectableExtensions
