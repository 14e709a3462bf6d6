#include "game/interaction/placing/stack_boxes.h"

#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/things.h"
#include "physics/collider.h"
#include "render/renderer.h"

std::vector<Ref<Collider>> CollidersInStack(const SceneObject& thing) {
  std::vector<Ref<Collider>> colliders = thing.GetComponents<Collider>();
  const auto attachment = thing.GetComponent<IAttachment>();
  if (!attachment) return colliders;
  for (const Ref<IAttachment>& above : AttachmentsExtensions::GetChildren(*attachment, true))
    if (above->Root())
      for (const Ref<Collider>& collider : above->Root()->GetComponents<Collider>())
        if (!collider->IsTrigger() && collider->IsEnabled())  // what a doll holds or a pot has in it needs no room
          colliders.push_back(collider);
  return colliders;
}

std::vector<Ref<Collider>> SolidsInStack(const SceneObject& thing) {
  std::vector<Ref<Collider>> colliders = CollidersInStack(thing);
  if (HasTag(thing, CharacterTags::Character)) return colliders;  // heads are another matter: faces.h
  for (const Ref<Collider>& part : thing.GetAllBelow<Collider>()) {
    const auto owner = part->GetAbove<DollhouseDragAndDroppable>();
    if (owner && &owner->OwnObject() == &thing && &part->OwnObject() != &thing && !part->IsTrigger())
      colliders.push_back(part);
  }
  return colliders;
}

Bounds WholeOf(const SceneObject& thing) {
  constexpr float Flat = 0.001f;  // the blob below it
  Bounds whole = BoundsOf(CollidersInStack(thing));
  for (const Ref<MeshRenderer>& seen : thing.GetAllBelow<MeshRenderer>())
    if (seen->WorldBounds().Size().y > Flat) whole.Include(seen->WorldBounds());
  return whole;
}

Bounds BoundsOf(const std::vector<Ref<Collider>>& colliders) {
  if (colliders.empty()) return {};
  Bounds all = colliders[0]->WorldBounds();
  for (const Ref<Collider>& collider : colliders) all.Include(collider->WorldBounds());
  return all;
}
