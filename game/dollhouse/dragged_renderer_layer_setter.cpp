// DraggedRendererLayerSetter: what a finger holds before a tray is drawn over it. The layer "AboveTrays" has a camera
// of its own, which draws after the trays.
#include <algorithm>

#include "canvas/canvas.h"
#include "game/core/house_layers.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/registry/registry_service.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/draw_list.h"
#include "render/renderer.h"

class DraggedRendererLayerSetter : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct Dragged {
    Ref<SceneObject> Object;
    std::vector<std::pair<Ref<SceneObject>, int>> Lifted;  // with the layers they came from
  };

  void OnDragAndDropGameEvent(const DragAndDropGameEvent& event);
  Routine Watch();
  bool IsInRange(const SceneObject& object) const;
  static void Lift(Dragged& dragged);
  static void PutBack(Dragged& dragged);

  Ref<CanvasRect> _range;
  std::vector<Dragged> _dragged;
};

TYPE(DraggedRendererLayerSetter, "Vantor.VIX.DraggedRendererLayerSetter") {
  type.Base<Component>();
  type.Field("Range", &DraggedRendererLayerSetter::_range);
}

void DraggedRendererLayerSetter::OnEnabled() {
  GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(this, &DraggedRendererLayerSetter::OnDragAndDropGameEvent);
  StartRoutine(Watch());
}

void DraggedRendererLayerSetter::OnDisabled() {
  GameEventDispatcher::RemoveEventHandler<DragAndDropGameEvent>(this,
                                                                &DraggedRendererLayerSetter::OnDragAndDropGameEvent);
  for (Dragged& dragged : std::exchange(_dragged, {})) PutBack(dragged);
}

void DraggedRendererLayerSetter::OnDragAndDropGameEvent(const DragAndDropGameEvent& event) {
  const bool hasBegun = event.Status == DragAndDropStatus::DragStart;
  if (!event.SceneObjectDragged || (!hasBegun && event.Status != DragAndDropStatus::DragEnd)) return;
  const auto known =
      std::find_if(_dragged.begin(), _dragged.end(), [&](auto& one) { return one.Object == event.SceneObjectDragged; });
  if (known != _dragged.end()) {
    PutBack(*known);
    _dragged.erase(known);
  }
  if (hasBegun) _dragged.push_back({event.SceneObjectDragged, {}});
}

Routine DraggedRendererLayerSetter::Watch() {
  for (;;) {
    std::erase_if(_dragged, [](const Dragged& one) { return !one.Object; });
    for (Dragged& dragged : _dragged) {
      const bool isInRange = IsInRange(*dragged.Object);
      if (isInRange && dragged.Lifted.empty()) Lift(dragged);
      if (!isInRange) PutBack(dragged);
    }
    co_await Seconds(0.1f);
  }
}

bool DraggedRendererLayerSetter::IsInRange(const SceneObject& object) const {
  const Ref<Camera> camera = RoomCamera();
  const Ref<Canvas> canvas = Canvas::Above(OwnObject());
  return camera && canvas && _range &&
         _range->Contains(Vec2(camera->WorldToScreen(object.Position())), canvas->EventCamera());
}

void DraggedRendererLayerSetter::Lift(Dragged& dragged) {
  for (const Ref<Renderer>& renderer : dragged.Object->GetAllBelow<Renderer>()) {
    SceneObject& object = renderer->OwnObject();
    if (object.Layer() == HouseLayers::AboveTrays) continue;
    dragged.Lifted.push_back({object, object.Layer()});
    object.SetLayer(HouseLayers::AboveTrays);
  }
}

// Colliders have their layers back already when a drag has ended. What else was moved meanwhile stays there, too.
void DraggedRendererLayerSetter::PutBack(Dragged& dragged) {
  for (const auto& [object, layer] : std::exchange(dragged.Lifted, {}))
    if (object && object->Layer() == HouseLayers::AboveTrays) object->SetLayer(layer);
}
