// SeatClearer: what lies on a seat hops aside for whoever is put there by a finger, and so does what hides her face.
//
//   "Anchor": { ... }, "BoxCollider": { "IsTrigger": true }, "SeatClearer": {}  // the box is the room that it takes
#include <algorithm>

#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/faces.h"
#include "game/interaction/placing/placement_lock_service.h"
#include "game/interaction/surfaces/toys_in_the_way.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/things.h"
#include "loop/time.h"
#include "object/type.h"
#include "physics/collider.h"

class SeatClearer : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    const auto anchor = GetComponent<IAnchor>();
    if (anchor && GetComponent<BoxCollider>()) anchor->AttachmentAdded.Add(this, &SeatClearer::OnTaken);
  }
  void OnDisabled() override {
    if (const auto anchor = GetComponent<IAnchor>()) anchor->AttachmentAdded.Remove(this, &SeatClearer::OnTaken);
  }

 private:
  void OnTaken(Ref<IAnchor>, Ref<IAttachment> guest) {
    const auto held = guest->Root()->GetComponent<DollhouseDragAndDroppable>();
    if (held && held->IsMovedByFinger()) StartRoutine(Clear(guest));
  }

  // First the guest sits, or things would find room where it comes to be. Another hand may have let go a cushion there
  // just before: that lands, and hops on.
  Routine Clear(Ref<IAttachment> guest) {
    constexpr float LongestFall = 1;  // seconds
    co_await NextFrame();
    co_await NextFrame();
    const float givesUpAt = Time::Now() + LongestFall;
    while (IsLandedOn() && Time::Now() < givesUpAt) co_await NextFrame();
    const auto anchor = GetComponent<IAnchor>();
    if (!guest || !anchor || !anchor->IsAttached(*guest)) co_return;
    std::vector<Ref<SceneObject>> toys = ToysInTheWay(Room(), *guest->Root());
    std::ranges::copy(ToysBeforeFace(*guest->Root()), std::back_inserter(toys));
    HopAside(std::move(toys));
  }

  // On the floor: a balloon, above all. What stands on a table stays.
  static std::vector<Ref<SceneObject>> ToysBeforeFace(SceneObject& guest) {
    std::vector<Ref<SceneObject>> toys;
    if (!HasTag(guest, CharacterTags::Character)) return toys;
    for (const Ref<Collider>& hiding : BeforeFace(guest)) {
      const auto toy = hiding->GetAbove<DollhouseDragAndDroppable>();
      if (toy && !SupportOf(toy->OwnObject()) && MakesWayFor(guest, toy->OwnObject()) &&
          std::ranges::count(toys, Ref(toy->OwnObject())) == 0)
        toys.emplace_back(toy->OwnObject());
    }
    return toys;
  }

  Box Room() const {
    constexpr float Touching = 0.04f;  // metres
    const auto room = GetComponent<BoxCollider>();
    return {Vec3(OwnObject().ToWorld() * Vec4(room->Center(), 1)), room->Size() / 2.0f - Touching,
            OwnObject().Rotation()};
  }

  bool IsLandedOn() const {
    const Box room = Room();
    const auto locks = CoreServices::Get<PlacementLockService>();
    return locks && locks->IsPlacementLocked({room.Center, glm::abs(room.Rotation * room.HalfExtents)});
  }
};

TYPE(SeatClearer, "Vantor.VIX.Surfaces.SeatClearer") { type.Base<Component>(); }
