// SeatClearer: what lies on a seat hops aside for whoever is put there by a finger.
//
//   "Anchor": { ... }, "BoxCollider": { "IsTrigger": true }, "SeatClearer": {}  // the box is the room that it takes
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/surfaces/toys_in_the_way.h"
#include "game/scene/attachments/attachment_graph.h"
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
    constexpr float Touching = 0.04f;  // metres
    HopAside(ToysInTheWay(
        {Vec3(OwnObject().ToWorld() * Vec4(room->Center(), 1)), room->Size() / 2.0f - Touching, OwnObject().Rotation()},
        *guest->Root()));
  }
};

TYPE(SeatClearer, "Vantor.VIX.Surfaces.SeatClearer") { type.Base<Component>(); }
