// until still "Mug"       a finger could take it, it stays where it is, and what is in it slops no more: for
//                         `finger`, which never waits
#include <algorithm>

#include "app/play/player.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/interaction/dragdrop/drag_and_droppable.h"
#include "game/visuals/liquid/liquid_renderer.h"
#include "physics/collider.h"
#include "render/camera.h"
#include "scene/scenes.h"

namespace {
constexpr double StillSeconds = 0.15, LongestPatience = 3;
constexpr float StillMetres = 1e-3f, StillPixels = 3;

bool IsAnythingLanding() {
  const auto isDropping = [](const auto& held) { return held->IsDropping(); };
  const auto isInRecipe = [](const auto& food) { return food->IsActiveAndEnabled() && !food->IsOffered(); };
  return std::ranges::any_of(Scenes::FindAll<DragAndDroppable>(), isDropping) ||
         std::ranges::any_of(Scenes::FindAll<CombinableBehaviour>(), isInRecipe);
}

PlacesSeen PlacesOfListeners() {
  PlacesSeen places;
  for (const Ref<SceneObject>& one : ListenersToFingers()) {
    const Ref<Collider> shape = one->GetComponent<Collider>();
    places[one->InstanceId()] = shape ? shape->WorldBounds().Center : one->Position();
  }
  if (const Ref<Camera> camera = Camera::Main()) places[camera->InstanceId()] = camera->OwnObject().Position();
  return places;
}

// None: a finger cannot reach one of them.
PlacesSeen PlacesOf(const std::vector<Target>& targets) {
  PlacesSeen places;
  try {
    for (const Target& target : targets)
      places[int32_t(places.size())] = Vec3(places.empty() ? target.Grip() : target.Touch(), 0);
  } catch (const PlayFailure&) {
    return {};
  }
  return places;
}

const PlayCondition s_still("still", [](Words& words) -> Check {
  return [target = Target::Read(words)](Player& player) {
    if (!player.AwaitReach({target})) return Finding{false, "no finger reaches it, or it does not come to rest"};
    const Ref<SceneObject> thing = target.Find();  // none at a place of the screen
    const auto isCalm = [](const auto& drink) { return drink->IsCalm(); };
    return Finding{!thing || std::ranges::all_of(thing->GetAllBelow<LiquidRenderer>(), isCalm), "what is in it slops"};
  };
});
}  // namespace

void Player::AwaitLanding() {
  if (_fingers.empty()) WaitUntil([] { return !IsAnythingLanding(); }, LongestPatience);
}

bool Player::AwaitRest() {
  AwaitLanding();
  return AwaitSame(&PlacesOfListeners, StillMetres);
}

bool Player::AwaitReach(const std::vector<Target>& targets) {
  if (targets.front().Point) return AwaitRest();
  AwaitLanding();
  return AwaitSame([&] { return PlacesOf(targets); }, StillPixels);
}

bool Player::AwaitSame(const std::function<PlacesSeen()>& look, float tolerance) {
  if (!_fingers.empty()) return true;
  const auto isNear = [&](const auto& a, const auto& b) {
    return a.first == b.first && glm::distance(a.second, b.second) <= tolerance;
  };
  const double end = _now + LongestPatience;
  double since = _now;
  for (PlacesSeen first = look(); first.empty() || _now - since < StillSeconds;) {
    if (_now >= end) return false;
    Frame();
    PlacesSeen now = look();
    if (std::ranges::equal(first, now, isNear)) continue;
    first = std::move(now);
    since = _now;
  }
  return true;
}
