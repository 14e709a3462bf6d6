#include "game/interaction/solvers/friends_make_way.h"

#include <algorithm>

#include "game/interaction/placing/nearby_places.h"
#include "game/interaction/placing/steps_aside.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/things.h"
#include "render/camera.h"

FriendsMakeWay::FriendsMakeWay(SceneObject& doll, Vec3 hand, Look look)
    : _doll(doll), _rules(doll), _look(std::move(look)) {
  constexpr float Apart = 0.2f;  // metres
  constexpr Vec3 Cheek(0.2f, 0, 0);
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;  // nobody sees a face: they stay
  _eye = camera->OwnObject().Position();
  for (const Ref<SceneObject>& other : Tag(CharacterTags::Character).GetElements<SceneObject>()) {
    const auto idle = other->GetComponent<IStepsAside>();
    if (idle && other != _doll && idle->IsFree() && IsInOneRoom(hand, other->Position()))
      _friends.push_back({other, DollShape(*other), {*other, AssumedPlace::Nowhere}});
  }
  if (_friends.empty()) return;
  const Sight picture;
  const bool isUpright = camera->Aspect() < 1;
  for (const NearbyPlace& near : NearbyPlaces({.Thing = doll, .Hand = hand, .Where = PlaceWish::OnFloor}))
    if (const Vec3 place = near.Pivot;
        std::ranges::none_of(_spots, [&](const Spot& spot) { return glm::distance(spot.Place, place) < Apart; }))
      _spots.push_back(
          {place, isUpright && !(picture.IsBetweenSides(place - Cheek) && picture.IsBetweenSides(place + Cheek))});
  for (Friend& one : _friends) {
    const auto way = [&](const Spot* spot) { return glm::distance(spot->Place, one.Doll->Position()); };
    for (Spot& spot : _spots)
      if (way(&spot) < Farthest) one.Near.push_back(&spot);
    std::ranges::sort(one.Near, {}, [&](const Spot* spot) { return std::pair(spot->IsOutside, way(spot)); });
  }
}

bool FriendsMakeWay::IsFree(Spot& spot) {
  constexpr float Step = 0.15f;  // metres: up to the catwalk, but onto no bed
  if (!spot.IsFree) {
    const std::optional<RestingPlace> rest = _look(spot.Place);
    spot.IsFree = rest && !rest->Holder && rest->Position.y < spot.Place.y + Step;
    if (rest) spot.Place = rest->Position;
  }
  return *spot.IsFree;
}

std::optional<HopsAside> FriendsMakeWay::FindHops(Vec3 place) {
  if (_friends.empty()) return HopsAside();
  std::vector<DollShape> standing{DollShape(*_doll).MovedBy(place - _doll->Position())};
  std::vector<const Friend*> leaving;
  for (const Friend& one : _friends)
    one.Shape.Disturbs(standing[0], _eye) ? leaving.push_back(&one) : standing.push_back(one.Shape);

  HopsAside hops;
  for (const Friend* one : leaving) {
    const auto at = [&](const Spot& spot) { return one->Shape.MovedBy(spot.Place - one->Doll->Position()); };
    const auto found = std::ranges::find_if(one->Near, [&](Spot* spot) {
      const DollShape there = at(*spot);
      return std::ranges::none_of(standing, [&](const DollShape& other) { return other.Disturbs(there, _eye); }) &&
             IsInOneRoom(one->Doll->Position(), spot->Place) && IsFree(*spot);
    });
    if (found == one->Near.end()) return {};
    standing.push_back(at(**found));
    hops.push_back({*one->Doll, {(*found)->Place}});
  }
  return hops;
}
