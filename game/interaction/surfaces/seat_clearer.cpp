// SeatClearer: what lies on a seat hops aside for whoever is put there by a finger.
//
//   "Anchor": { ... }, "BoxCollider": { "IsTrigger": true }, "SeatClearer": {}       // the box is the room that it
//   takes
//
// Tables, dolls and what another doll holds stay.
#include <array>

#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "object/type.h"
#include "physics/collider.h"

class SeatClearer : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    if (const auto anchor = GetComponent<IAnchor>()) anchor->AttachmentAdded.Add(this, &SeatClearer::OnTaken);
  }
  void OnDisabled() override {
    if (const auto anchor = GetComponent<IAnchor>()) anchor->AttachmentAdded.Remove(this, &SeatClearer::OnTaken);
  }

 private:
  void OnTaken(Ref<IAnchor>, Ref<IAttachment> guest) {
    const auto held = guest->Root()->GetComponent<DollhouseDragAndDroppable>();
    if (held && held->EventData() && !held->IsSimulatingStartTouch()) StartRoutine(Clear(guest));
  }

  // First the guest sits, or things would find room where it comes to be.
  Routine Clear(Ref<IAttachment> guest) {
    co_await NextFrame();
    co_await NextFrame();
    const auto room = GetComponent<BoxCollider>();
    if (!room || !guest) co_return;
    constexpr float Hop = 0.15f;
    for (const Ref<SceneObject>& thing : ThingsIn(*room, *guest)) {
      if (!thing) continue;
      TakeOffThing(*thing);
      thing->SetPosition(thing->Position() + Vec3(0, Hop, 0));
      SimulateEventSystemDragAndDrop(thing, true);
    }
  }

  std::vector<Ref<SceneObject>> ThingsIn(const BoxCollider& room, const IAttachment& guest) const {
    constexpr float Touching = 0.04f;  // metres
    const Box box{Vec3(OwnObject().ToWorld() * Vec4(room.Center(), 1)), room.Size() / 2.0f - Touching,
                  OwnObject().Rotation()};
    std::array<Ref<Collider>, 32> buffer;
    std::vector<Ref<SceneObject>> things;
    for (const Ref<Collider>& met : Physics::OverlapBox(box, buffer, {.Layers = HouseLayers::Things})) {
      const auto held = met->GetAbove<DollhouseDragAndDroppable>();
      if (!held || held->IsDragging() || OwnObject().IsBelow(held->OwnObject())) continue;
      SceneObject& thing = held->OwnObject();
      const bool stays = HasTag(thing, PropTags::FloorBound) || HasTag(thing, CharacterTags::Character) ||
                         thing.IsBelow(*guest.Root()) || IsHeldByDoll(thing);
      if (!stays && std::ranges::find(things, Ref(thing)) == things.end()) things.emplace_back(thing);
    }
    // What stands on one that hops goes with it.
    std::erase_if(things, [&](const Ref<SceneObject>& thing) {
      return std::ranges::any_of(things, [&](const auto& other) { return other != thing && thing->IsBelow(*other); });
    });
    return things;
  }
};

TYPE(SeatClearer, "Vantor.VIX.Surfaces.SeatClearer") { type.Base<Component>(); }
