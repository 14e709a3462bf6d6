// SurfaceAttachmentOverlap: whether a finger has put a thing onto a piece of furniture: a candle lights itself there,
// but not in a drawer. Whoever opens the room again finds it as it was left.
//
//   "SurfaceAttachmentOverlap": {}
//   "wire": [{ "on": "SurfaceAttachmentOverlap.DroppedOnSurface", "call": "StateToggle.SetState", "with": "Lit" }]
#include <algorithm>
#include <array>

#include "authored/authoring.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/surfaces/surface.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/composites/state_toggle.h"
#include "object/type.h"
#include "physics/collider.h"
#include "physics/physics.h"
#include "scene/component.h"

class SurfaceAttachmentOverlap : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(this, &SurfaceAttachmentOverlap::OnDragAndDrop);
  }
  void OnDisabled() override {
    GameEventDispatcher::RemoveEventHandler<DragAndDropGameEvent>(this, &SurfaceAttachmentOverlap::OnDragAndDrop);
  }

 private:
  void OnDragAndDrop(const DragAndDropGameEvent& event) {
    if (event.Status != DragAndDropStatus::DropEnd || !_dragRoot || event.SceneObjectDragged != _dragRoot) return;
    const auto held = _dragRoot->GetComponent<DollhouseDragAndDroppable>();
    const auto toggle = _dragRoot->GetComponent<StateToggle>();
    if (held && held->IsSimulatingStartTouch() && toggle && toggle->WasKept()) return;
    IsOnSurface() ? _droppedOnSurface() : _droppedOffSurface();
  }
  bool IsOnSurface() const {
    const auto attachment = _dragRoot->GetComponent<IAttachment>();
    const Ref<IAnchor> anchor = attachment ? attachment->CurrentAnchor() : nullptr;
    if (anchor) return !anchor->Root() || !Surface::WallsAround(*anchor->Root());
    if (!_collider) return false;
    const Bounds bounds = _collider->WorldBounds();
    std::array<Ref<Collider>, 32> buffer;
    return std::ranges::any_of(
        Physics::OverlapBox({bounds.Center, bounds.Extents, {}}, buffer), [](const Ref<Collider>& touched) {
          return touched && touched->GetComponent<ISurface>() && !Surface::WallsAround(touched->OwnObject());
        });
  }
  void Author(Authoring& authoring) {
    authoring.Default(_dragRoot, Ref<SceneObject>(OwnObject()));
    authoring.Default(_collider, GetComponent<Collider>());
  }
  Ref<SceneObject> _dragRoot;
  Ref<Collider> _collider;
  Event<> _droppedOffSurface, _droppedOnSurface;
};
TYPE(SurfaceAttachmentOverlap, "Vantor.VIX.Content.Candle.SurfaceAttachmentOverlap") {
  type.Base<Component>();
  type.Field("DragRoot", &SurfaceAttachmentOverlap::_dragRoot);
  type.Field("Collider", &SurfaceAttachmentOverlap::_collider);
  type.Event("DroppedOffSurface", &SurfaceAttachmentOverlap::_droppedOffSurface);
  type.Event("DroppedOnSurface", &SurfaceAttachmentOverlap::_droppedOnSurface);
  type.Authoring(&SurfaceAttachmentOverlap::Author);
}
