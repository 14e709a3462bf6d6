#include "game/props/cake_tower.h"

#include <algorithm>

#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/things.h"
#include "physics/collider.h"

std::vector<Ref<SceneObject>> CakeTower::Layer::Pieces() const {
  std::vector<Ref<SceneObject>> pieces;
  if (Slices.empty() && Cake) pieces.emplace_back(Cake->OwnObject());
  for (const Ref<ObjectProxy>& slice : Slices)
    if (const Ref<SceneObject> piece = slice ? slice->AssetInstance() : nullptr) pieces.push_back(piece);
  return pieces;
}

void CakeTower::Hold(const Ref<SceneObject>& thing) {
  const auto switchOff = [this](const auto& parts) {
    for (const auto& part : parts) {
      if (!part->IsEnabled()) continue;
      part->SetEnabled(false);
      _held.push_back(part);
    }
  };
  switchOff(thing->GetAllBelow<Collider>());
  switchOff(thing->GetAllBelow<DragAndDroppable>());
}

void CakeTower::Release() {
  for (const Ref<Component>& part : std::exchange(_held, {}))
    if (part) part->SetEnabled(true);
  Copies.clear();
}

static float DistanceAcross(const SceneObject& one, const SceneObject& other) {
  return glm::length((one.Position() - other.Position()) * Vec3(1, 0, 1));
}
static Ref<SceneObject> NearestPiece(const std::vector<Ref<SceneObject>>& pieces, const SceneObject& thing) {
  const auto nearest = std::ranges::min_element(pieces, {}, [&](auto& piece) { return DistanceAcross(*piece, thing); });
  return nearest == pieces.end() ? nullptr : *nearest;
}

void CakeTower::Stand() {
  constexpr float Reach = 0.08f;  // from the middle of a piece to that of the one above it
  for (const Layer& layer : Layers) {
    for (const Ref<SceneObject>& piece : layer.Pieces()) {
      if (HolderOf(*piece)) continue;
      if (layer.Below < 0) {
        if (Place) PutFreeThingInto(piece->GetComponent<IAttachment>(), *Place);
        if (Place && !HolderOf(*piece)) PutDownThing(*piece);
        continue;
      }
      const Layer& support = Layers[layer.Below];
      const Ref<SceneObject> below = NearestPiece(support.Pieces(), *piece);
      const bool areBothCut = !layer.Slices.empty() && !support.Slices.empty();
      const bool isMissing = !below || (areBothCut && DistanceAcross(*below, *piece) > Reach);
      if (isMissing || !PutThingOnto(*piece, *below)) PutDownThing(*piece);
    }
    if (layer.Below >= 0) std::ranges::copy(layer.Pieces(), std::back_inserter(_inTheWay));
  }
  Decorate();
  Release();
  for (const Layer& layer : Layers)
    for (const Ref<SceneObject>& thing : layer.Load)
      if (thing && !HolderOf(*thing)) PutBack(*thing, layer);
}

void CakeTower::Decorate() {
  if (!Topper || HolderOf(*Topper)) return;
  std::vector<Ref<SceneObject>> toppers{Topper};
  for (const ComingThing& copy : Copies)
    if (copy.Thing()) toppers.push_back(copy.Thing());
  size_t next = 0;
  for (const Ref<SceneObject>& piece : Layers[TopLayer].Pieces())
    if (next < toppers.size() && PutThingOnto(*toppers[next], *piece)) _inTheWay.push_back(toppers[next++]);
  if (next == 0) PutDownThing(*Topper);
  for (ComingThing& copy : Copies)
    if (copy.Thing() && HolderOf(*copy.Thing())) copy.Join(AlchemyCombinationService::StageLayerID);
}

// Where it lay, or as far towards the middle as the new toppers want it: theirs has left that.
void CakeTower::PutBack(SceneObject& thing, const Layer& layer) {
  constexpr float Slack = 0.0025f;
  const std::vector<Ref<SceneObject>> pieces = layer.Pieces();
  const auto shape = thing.GetComponent<Collider>();
  const Vec3 before = thing.Position() + Shift;
  Vec3 middle(0, before.y, 0);
  for (const Ref<SceneObject>& piece : pieces) middle += piece->Position() * Vec3(1, 0, 1) / float(pieces.size());
  for (const float share : {0.0f, 0.25f, 0.5f, 0.75f, 1.0f}) {
    thing.SetPosition(glm::mix(before, middle, share));
    const Bounds outer = shape ? shape->WorldBounds() : Bounds(), box{outer.Center, outer.Extents - Slack};
    const bool isFree = std::ranges::none_of(_inTheWay, [&](const Ref<SceneObject>& other) {
      const auto met = other->GetComponent<Collider>();
      return met && met->WorldBounds().Overlaps(box);
    });
    const Ref<SceneObject> piece = isFree ? NearestPiece(pieces, thing) : nullptr;
    if (!piece || !PutThingOnto(thing, *piece)) continue;
    _inTheWay.emplace_back(thing);
    return;
  }
  PutDownThing(thing);
}
