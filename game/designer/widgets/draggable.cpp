#include "game/designer/widgets/draggable.h"

#include <cmath>

#include "canvas/canvas.h"
#include "canvas/graphic.h"
#include "canvas/scroll_view.h"
#include "object/type.h"

TYPE(ClothingDesignerDraggable, "Vantor.VIX.ClothingDesigner.ClothingDesignerDraggable") {
  type.Base<Component>();
  type.Field("Visual", &ClothingDesignerDraggable::_visual);
}

bool ClothingDesignerDraggable::IsScroll(Vec2 way) {
  const float length = glm::length(way);
  return length > 1e-5f && std::abs(way.y) / length >= 0.75f;
}

void ClothingDesignerDraggable::OnPotentialDrag(const PointerPtr& event) {
  if (const auto scroll = GetAbove<ScrollView>()) scroll->OnPotentialDrag(event);
}

void ClothingDesignerDraggable::OnBeginDrag(const PointerPtr& event) {
  if (_finger || IsScroll(event->Position - event->PressPosition)) {
    if (const auto scroll = GetAbove<ScrollView>()) scroll->OnBeginDrag(event);
    return;
  }
  _finger = event->Id;
  if (const Ref<Canvas> canvas = GetAbove<Canvas>(); canvas && _visual) {
    SceneObject& copy = Copy(_visual->OwnObject(), {.Parent = canvas->OwnObject()});
    _copy = CanvasRect::Of(copy);
    for (const Ref<Graphic>& graphic : copy.GetAllBelow<Graphic>(Inactive::Include)) graphic->RaycastTarget = false;
  }
  OnDrag(event);
}

void ClothingDesignerDraggable::OnDrag(const PointerPtr& event) {
  if (_finger != event->Id) {
    if (const auto scroll = GetAbove<ScrollView>()) scroll->OnDrag(event);
    return;
  }
  const Ref<CanvasRect> canvas = _copy ? _copy->Above() : nullptr;
  const std::optional<Vec2> place = canvas ? canvas->ToLocal(event->Position, event->PressCamera()) : std::nullopt;
  if (place) _copy->OwnObject().SetLocalPosition({place->x, place->y, 0});
  Meet(event->Position);
}

void ClothingDesignerDraggable::Meet(Vec2 screen) {
  const auto tray = GetAbove<ClothingDesignerCustomizationTray>();
  const auto cell = GetComponent<ClothingDesignerCarouselCellBehaviour>();
  if (!tray || !cell || !tray->FindReceiver) return Leave();
  const auto met = tray->FindReceiver(*cell, screen);
  if (met && _receiver && met->Slot() == _receiver->Slot()) return;
  Leave();
  if (!met || !tray->Take(met->Slot())) return;
  _receiver = met;
  _wasChanged = met->SetValue();
}

// Once the step has been left, the garment stays as it is.
void ClothingDesignerDraggable::Leave() {
  const auto receiver = std::exchange(_receiver, nullptr);
  const auto tray = GetAbove<ClothingDesignerCustomizationTray>();
  if (!receiver || !tray) return;
  if (tray->FindReceiver) receiver->Revert();
  tray->Free(receiver->Slot());
}

void ClothingDesignerDraggable::OnEndDrag(const PointerPtr& event) {
  if (_finger == event->Id) return Drop(!event->WasCanceled);
  if (const auto scroll = GetAbove<ScrollView>()) scroll->OnEndDrag(event);
}

void ClothingDesignerDraggable::OnPressLost(const PointerPtr& event) {
  if (_finger == event->Id) return Drop(false);
  if (const auto scroll = GetAbove<ScrollView>()) scroll->OnPressLost(event);
}

void ClothingDesignerDraggable::Drop(bool stays) {
  if (!std::exchange(_finger, {})) return;
  if (_copy) DestroyLater(_copy->OwnObject());
  _copy = nullptr;
  if (!stays) return Leave();
  const auto tray = GetAbove<ClothingDesignerCustomizationTray>();
  if (!_receiver || !tray) return;
  tray->Free(_receiver->Slot());
  _receiver = nullptr;
  tray->OnDraggableDragEnded(*GetComponent<ClothingDesignerCarouselCellBehaviour>(), _wasChanged);
}
