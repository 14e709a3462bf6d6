// BroomBehaviour: falls from a hand that its doll needs otherwise: who sits, lies or dances does not sweep.
//
//   "BroomBehaviour": { "BusyPlaces": { "Tags": ["Seat", "Bed"], "Mode": "Or" } }
#include "authored/authoring.h"
#include "game/core/scene/scene_objects.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/scene/things.h"
#include "object/type.h"
#include "scene/component.h"

class BroomBehaviour : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    if (!_attachment) return;
    _attachment->Attached.Add(this, [this] { Consider(); });
    _attachment->ParentAttached.Add(this, [this] { Consider(); });
    Consider();
  }
  void OnDisabled() override {
    StopRoutines();
    if (!_attachment) return;
    _attachment->Attached.RemoveAll(Ref<const Object>(this));
    _attachment->ParentAttached.RemoveAll(Ref<const Object>(this));
  }

 private:
  void Consider() { StartRoutine(FallIfBusy()); }
  // First everybody hears that the doll has it, or where that is.
  Routine FallIfBusy() {
    co_await NextFrame();
    const Ref<IAnchor> hand = _attachment ? _attachment->CurrentAnchor() : nullptr;
    const Ref<IAnchor> place = hand ? AttachmentsExtensions::GetParent(*hand) : nullptr;
    if (!place || !_busyPlaces.AreTagsMatching(AttachmentsExtensions::GetTags(*place, true))) co_return;
    TakeOffThing(*_attachment);
    hand->SetEnabled(false);  // it would take it again
    SimulateEventSystemDragAndDrop(_attachment->Root(), true);
    if (hand) hand->SetEnabled(true);
  }
  void Author(Authoring& authoring) { authoring.Default(_attachment, GetComponent<IAttachment>()); }

  Ref<IAttachment> _attachment;
  TagComparison _busyPlaces;
};
TYPE(BroomBehaviour, "Vantor.VIX.Content.Broom.BroomBehaviour") {
  type.Base<Component>();
  type.Field("Attachment", &BroomBehaviour::_attachment);
  type.Field("BusyPlaces", &BroomBehaviour::_busyPlaces);
  type.Authoring(&BroomBehaviour::Author);
}
