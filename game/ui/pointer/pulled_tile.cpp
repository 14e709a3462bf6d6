/*
 * Shares the drags on a tile between the ScrollView above it and a pull. OnBeginDrag decides: a
 * steep drag, or any other begun while _finger is set, goes to the scroll view. Otherwise _finger
 * takes the pointer's id, and events with that id move a copy of the visual until LetGo.
 */
#include "game/ui/pointer/pulled_tile.h"

#include <cmath>

#include "canvas/canvas.h"
#include "canvas/graphic.h"
#include "canvas/scroll_view.h"
#include "object/type.h"

TYPE(PulledTile, "Vantor.UI.Scrollers.Draggable.PulledTile") {
  type.Base<Component>();
  type.Field("Visual", &PulledTile::_visual);
  type.Event("DraggedOut", &PulledTile::DraggedOut);
}

bool PulledTile::IsScroll(Vec2 way) {
  const float length = glm::length(way);
  // The length is tested first, so a way of zero is never divided by. (5, 10) gives 0.89 and
  // scrolls, (10, 5) gives 0.45 and pulls.
  return length > 1e-5f && std::abs(way.y) / length >= 0.75f;
}

void PulledTile::OnPotentialDrag(const PointerPtr& event) {
  if (const auto scroll = GetAbove<ScrollView>()) scroll->OnPotentialDrag(event);
}

void PulledTile::OnBeginDrag(const PointerPtr& event) {
  if (_finger || IsScroll(event->Position - event->PressPosition)) {
    if (const auto scroll = GetAbove<ScrollView>()) scroll->OnBeginDrag(event);
    return;
  }
  _finger = event->Id;
  if (const Ref<Canvas> canvas = GetAbove<Canvas>(); canvas && _visual) {
    SceneObject& copy = Copy(_visual->OwnObject(), {.Parent = canvas->OwnObject()});
    _copy = CanvasRect::Of(copy);
    // The copy follows the finger and would otherwise catch the rays meant for what lies beneath.
    for (const Ref<Graphic>& graphic : copy.GetAllBelow<Graphic>(Inactive::Include)) graphic->RaycastTarget = false;
  }
  DraggedOut();
  // Places the copy in this same event rather than at the next move.
  OnDrag(event);
}

void PulledTile::OnDrag(const PointerPtr& event) {
  if (_finger != event->Id) {
    if (const auto scroll = GetAbove<ScrollView>()) scroll->OnDrag(event);
    return;
  }
  const Ref<CanvasRect> canvas = _copy ? _copy->Above() : nullptr;
  const std::optional<Vec2> place = canvas ? canvas->ToLocal(event->Position, event->PressCamera()) : std::nullopt;
  if (place) _copy->OwnObject().SetLocalPosition({place->x, place->y, 0});
  OnPulled(*event);
}

void PulledTile::OnEndDrag(const PointerPtr& event) {
  if (_finger == event->Id) return LetGo(!event->WasCanceled);
  if (const auto scroll = GetAbove<ScrollView>()) scroll->OnEndDrag(event);
}

void PulledTile::OnPressLost(const PointerPtr& event) {
  if (_finger == event->Id) return LetGo(false);
  if (const auto scroll = GetAbove<ScrollView>()) scroll->OnPressLost(event);
}

void PulledTile::LetGo(bool counts) {
  // Emptying _finger first makes a second call for the same pull do nothing.
  if (!std::exchange(_finger, {})) return;
  if (_copy) DestroyLater(_copy->OwnObject());
  _copy = nullptr;
  OnLetGo(counts);
}
