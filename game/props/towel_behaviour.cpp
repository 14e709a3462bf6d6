// TowelBehaviour: gone with a puff as soon as it is let go. In a place that does not match its tags it stays.
//
//   "TowelBehaviour": { "Vfx": "effects/puff" }
#include "assets/template.h"
#include "authored/authoring.h"
#include "game/core/services/core_services.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/dragdrop/drag_and_droppable.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/scene/things.h"
#include "game/visuals/particles/passing_effect.h"
#include "object/type.h"
#include "scene/component.h"

class TowelBehaviour : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    if (_dragAndDrop) _dragAndDrop->DropStarted.Add(this, &TowelBehaviour::OnDropStarted);
  }
  void OnDisabled() override {
    if (_dragAndDrop) _dragAndDrop->DropStarted.Remove(this, &TowelBehaviour::OnDropStarted);
  }

 private:
  void OnDropStarted(Ref<DragAndDroppable>) {
    const Ref<IAnchor> place = HolderOf(OwnObject());
    if (place && !_selfDestructCompareTags.AreTagsMatching(AttachmentsExtensions::GetTags(*place))) return;
    const auto destruction = CoreServices::Get<IDestructionService>();
    if (!destruction) return;
    const Vec3 middle = OwnObject().Position();
    _dragAndDrop->CancelDrop();
    destruction->HandleDestruction(OwnObject(), false);
    ShowPassingEffect(_vfx, middle);
  }
  void Author(Authoring& authoring) { authoring.Default(_dragAndDrop, GetComponent<DragAndDroppable>()); }

  Ref<DragAndDroppable> _dragAndDrop;
  TagComparison _selfDestructCompareTags;
  Handle<Template> _vfx;
};
TYPE(TowelBehaviour, "Vantor.VIX.Content.Towel.TowelBehaviour") {
  type.Base<Component>();
  type.Field("DragAndDrop", &TowelBehaviour::_dragAndDrop);
  type.Field("SelfDestructCompareTags", &TowelBehaviour::_selfDestructCompareTags);
  type.Field("Vfx", &TowelBehaviour::_vfx);
  type.Authoring(&TowelBehaviour::Author);
}
