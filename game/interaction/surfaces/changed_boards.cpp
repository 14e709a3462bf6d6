#include "game/interaction/surfaces/changed_boards.h"

#include <algorithm>

#include "game/interaction/surfaces/surface.h"
#include "game/scene/things.h"
#include "physics/collider.h"

static bool IsFree(const IAnchor& board, const SceneObject& thing, const Bounds& place) {
  return std::ranges::none_of(board.Attachments(), [&](const Ref<IAttachment>& other) {
    const auto shape = other && other->Root().Get() != &thing ? other->Root()->GetComponent<Collider>() : nullptr;
    return shape && shape->WorldBounds().Overlaps(place);
  });
}

// Whatever is longer than its new board is deep lies along it.
static bool FitsTurned(const Surface& board, SceneObject& thing) {
  if (board.HasRoomFor(thing)) return true;
  const Quat before = thing.Rotation();
  thing.SetRotation(FromAngles({0, 90, 0}));
  if (board.HasRoomFor(thing)) return true;
  thing.SetRotation(before);
  return false;
}

bool StandsOnItsBoard(SceneObject& thing) {
  constexpr float Near = 0.015f;
  const Ref<IAnchor> board = HolderOf(thing);
  const auto surface = board && board->Root() ? board->Root()->GetComponent<Surface>() : nullptr;
  const auto shape = thing.GetComponent<Collider>();
  if (!surface || !surface->IsShutIn() || !shape) return true;  // what lies on a plate goes where the plate goes
  const std::optional<Bounds> inside = Surface::WallsAround(*board->Root());
  if (!inside) return true;
  const auto foot = [&] { return shape->WorldBounds().Center - Vec3(0, shape->WorldBounds().Extents.y, 0); };
  const Vec3 off = glm::abs(foot() - inside->Center) - inside->Extents;
  if (std::max({off.x, off.y - Near, off.z}) <= 0) return true;
  if (!FitsTurned(*surface, thing)) return false;
  Bounds there = shape->WorldBounds();
  const Vec3 room = glm::max(inside->Extents - there.Extents, Vec3());
  const Vec3 way = glm::clamp(foot(), inside->Center - room, inside->Center + room) - foot();
  there.Center += way;
  if (!IsFree(*board, thing, there)) return false;
  thing.SetPosition(thing.Position() + way);
  return true;
}
