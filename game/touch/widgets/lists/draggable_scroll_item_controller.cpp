#include "game/touch/widgets/lists/draggable_scroll_item_controller.h"

#include "assets/template.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/touch/widgets/lists/scroll_touch_controller.h"
#include "game/touch/widgets/lists/transformable_controller.h"
#include "object/type.h"
#include "physics/collider.h"

TYPE(DraggableScrollDataItem, "Vantor.UI.Scrollers.Draggable.DraggableScrollDataItem") {
  type.Base<ScrollDataItem>();
  type.Field("IsDraggable", &DraggableScrollDataItem::IsDraggable);
}
TYPE(DraggableScrollItemController, "Vantor.UI.Scrollers.Draggable.DraggableScrollItemController") {
  type.Base<ScrollItemController>();
  type.Field("ItemParent", &DraggableScrollItemController::_itemParent);
  type.Field("ItemDragDeltaTolerance", &DraggableScrollItemController::_itemDragDeltaTolerance);
  type.Field("SfxDraggedOut", &DraggableScrollItemController::_sfxDraggedOut);
  type.Field("SfxDropped", &DraggableScrollItemController::_sfxDropped);
}

bool DraggableScrollItemController::PullsOut(const ScrollTouchController& area, const TouchEvent& event) {
  const float across = std::abs(Way().Across(area.Displacement()));
  const float tolerance = Way().IsVertical ? _itemDragDeltaTolerance.x : _itemDragDeltaTolerance.y;
  if (CurrentScrollBehaviour()->IsScrollControllerMoved() || across <= tolerance || !_itemParent) return false;
  const auto entry = EntryUnder(area.BeginPoint()).As<DraggableScrollDataItem>();
  if (!entry || !entry->IsDraggable || !entry->ToBeDisplayed) return false;
  CancelPresses();
  SceneObject& item =
      Copy(*entry->ToBeDisplayed, {.Parent = _itemParent, .Position = entry->ToBeDisplayed->Position()});
  item.SetName(entry->ToBeDisplayed->Name() + " pulled out");
  item.SetLocalPosition({Vec2(item.LocalPosition()), 0});
  for (const Ref<UIButton>& button : item.GetAllBelow<UIButton>()) DestroyNow(button);
  TransformableController& controller = item.AddComponent<TransformableController>();
  controller.TouchEnded.Add(this, &DraggableScrollItemController::OnReleased);
  if (!controller.Hold(event.Finger)) {  // another one is held
    DestroyLater(item);
    return true;
  }
  if (_sfxDraggedOut) AudioManager::Instance().PlaySFX(_sfxDraggedOut);
  ItemDraggedOut(controller);
  return true;
}

void DraggableScrollItemController::OnReleased(Ref<TransformableController> item) {
  const Ref<Collider> place = _itemParent ? _itemParent->GetComponent<Collider>() : nullptr;
  if (_sfxDropped) AudioManager::Instance().PlaySFX(_sfxDropped);
  ItemDropped(item);
  if (!place || !item) return;
  const Bounds bounds = place->WorldBounds();
  if (!bounds.Contains({Vec2(item->OwnObject().Position()), bounds.Center.z})) DestroyLater(item->OwnObject());
}
