/*
 * Answers what holds an object and moves objects between places. An object's attachment gives its
 * current anchor, and that anchor leads to the object it belongs to; the queries chain these two
 * steps. The moves take an object off its old anchor before they search for a new one. Nothing
 * here keeps state of its own, so each answer reflects the attachments at the moment of the call.
 */
#include "game/scene/things.h"

#include <algorithm>
#include <ranges>

#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/scene_object_tags.h"
#include "physics/body.h"

bool HasTag(const SceneObject& thing, const Tag& tag) {
  const auto tags = thing.GetComponent<SceneObjectTags>();
  return tags && tags->Contains(tag);
}

Ref<IAnchor> HolderOf(const SceneObject& thing) {
  const auto attachment = thing.GetComponent<IAttachment>();
  return attachment ? attachment->CurrentAnchor() : Ref<IAnchor>();
}

Ref<SceneObject> ThingOf(const IAnchor& place) {
  // A rigid body wins over the composite: the composite above the root is asked for only when the
  // place has no body.
  if (const Ref<Body> body = place.Rigidbody()) return body->OwnObject();
  const Ref<SceneObject> root = place.Root();
  const auto composite = root ? root->GetAbove<CompositeObject>() : nullptr;
  return composite ? Ref<SceneObject>(composite->OwnObject()) : Ref<SceneObject>();
}

Ref<SceneObject> SupportOf(const SceneObject& thing) {
  const Ref<IAnchor> holder = HolderOf(thing);
  return holder ? ThingOf(*holder) : Ref<SceneObject>();
}

bool IsHeldByDoll(const SceneObject& thing) {
  const Ref<SceneObject> holder = SupportOf(thing);
  return holder && HasTag(*holder, CharacterTags::Character);
}

bool IsCarriedByDoll(const SceneObject& thing) {
  // Climbs from support to support. For an apple on a tray in a doll's hand, the tray has no doll
  // tag, but its support does. The search begins above the thing itself, so a doll that stands
  // free is not carried.
  for (Ref<SceneObject> carrier = SupportOf(thing); carrier; carrier = SupportOf(*carrier))
    if (HasTag(*carrier, CharacterTags::Character)) return true;
  return false;
}

bool CarriesDoll(const SceneObject& thing) {
  return std::ranges::any_of(Tag(CharacterTags::Character).GetElements<SceneObject>(),
                             [&](const auto& doll) { return doll->IsBelow(thing); });
}

void TakeOffThing(IAttachment& thing) {
  if (const Ref<IAnchor> holder = thing.CurrentAnchor()) holder->RemoveAttachment(thing);
}

void TakeOffThing(const SceneObject& thing) {
  if (const auto attachment = thing.GetComponent<IAttachment>()) TakeOffThing(*attachment);
}

std::vector<Ref<SceneObject>> UnloadThing(const SceneObject& thing) {
  std::vector<Ref<SceneObject>> load;
  const auto composite = thing.GetComponent<CompositeObject>();
  if (!composite) return load;
  for (const Ref<IAnchor>& anchor : composite->GetCachedComponents<IAnchor>()) {
    // A copy, because RemoveAttachment below changes what the anchor holds during the loop. The
    // reverse order applies within one anchor; the anchors themselves come in the composite's
    // order.
    const std::vector<Ref<IAttachment>> attachments = anchor->Attachments();
    for (const Ref<IAttachment>& attachment : attachments | std::views::reverse) {
      if (!attachment) continue;
      load.push_back(attachment->Root());
      anchor->RemoveAttachment(*attachment);
    }
  }
  return load;
}

void DropThings(const std::vector<Ref<SceneObject>>& things, bool isSeen) {
  for (const Ref<SceneObject>& thing : things)
    if (thing) SimulateEventSystemDragAndDrop(thing, isSeen);  // one may have used up the next
}

static Ref<IAnchor> FindPlace(const SceneObject& support, Vec3 wanted, IAttachment& attachment) {
  const auto offered = support.GetComponent<IAnchoringContainer>();
  // The container's own choice comes first. Only when it offers nothing are all anchors of the
  // composite compared.
  const auto found = offered ? offered->GetNearestAttachableAnchor(wanted, attachment) : std::nullopt;
  if (found) return found->Anchor;
  Ref<IAnchor> nearest;
  float least = Unlimited;
  if (const auto composite = support.GetComponent<CompositeObject>())
    composite->ForEachCachedComponent<IAnchor>([&](const Ref<IAnchor>& anchor) {
      const float distance = glm::distance(anchor->Root()->Position(), wanted);
      // On equal distance the earlier anchor stays, and IsAttachable is asked only of an active
      // anchor nearer than the best so far.
      if (distance >= least || !anchor->Root()->IsActive() || !anchor->IsAttachable(attachment)) return;
      least = distance;
      nearest = anchor;
    });
  return nearest;
}

bool PutThingOnto(const SceneObject& thing, const SceneObject& support, std::optional<Vec3> wanted) {
  const auto attachment = thing.GetComponent<IAttachment>();
  if (!attachment) return false;
  // Done before the search, so the place it leaves can be chosen again. If the search fails, the
  // thing stays off.
  TakeOffThing(*attachment);
  const Ref<IAnchor> place = FindPlace(support, wanted.value_or(thing.Position()), *attachment);
  if (place) place->AddAttachment(*attachment);
  // Asks the attachment rather than `place`, so true means that something really holds it now.
  return bool(attachment->CurrentAnchor());
}

void PutFreeThingInto(const Ref<IAttachment>& thing, IAnchor& place) {
  if (thing && !thing->CurrentAnchor() && place.IsAttachable(*thing)) place.AddAttachment(*thing);
}

void UseUpThing(SceneObject& thing) {
  // Detached first, so no anchor still holds the thing when its destruction begins.
  TakeOffThing(thing);
  if (const auto service = CoreServices::Get<IDestructionService>()) service->HandleDestruction(thing, false);
}
