/*
 * Makes the places of a list draggable and describes the list and its entries for data files. On
 * waking, the list first tells its container manager that it is the one being served, then lets
 * the base class wake. Each place that the base class asks for becomes either a plain container or
 * a draggable one that is handed the list's settings.
 */
#include "game/touch/widgets/lists/draggable_scroll_item_controller.h"

#include "audio/audio_clip.h"
#include "object/type.h"

TYPE(DraggableScrollDataItem, "Vantor.UI.Scrollers.Draggable.DraggableScrollDataItem") {
  type.Base<ScrollDataItem>();
  type.Field("IsDraggable", &DraggableScrollDataItem::IsDraggable);
}
TYPE(DraggableScrollItemController, "Vantor.UI.Scrollers.Draggable.DraggableScrollItemController") {
  type.Base<ScrollItemController>();
  type.Field("ItemDragDeltaTolerance", &DraggableScrollItemController::_itemDragDeltaTolerance);
  type.Field("ItemContainersManager", &DraggableScrollItemController::_itemContainersManager);
  type.Field("ItemContainerIsDraggable", &DraggableScrollItemController::_itemContainerIsDraggable);
  type.Field("AutoDestroyDraggableItemContainer", &DraggableScrollItemController::_autoDestroyDraggableItemContainer);
  type.Field("HandleTouchesOutOfBounds", &DraggableScrollItemController::_handleTouchesOutOfBounds);
  type.Field("SfxDraggedOut", &DraggableScrollItemController::_sfxDraggedOut);
  type.Field("SfxDropped", &DraggableScrollItemController::_sfxDropped);
}

void DraggableScrollItemController::OnWake() {
  // Done before the base class wakes, so that whatever the base does there already finds the
  // manager pointing at this list.
  if (_itemContainersManager) _itemContainersManager->ScrollController = this;
  ScrollItemController::OnWake();
}

ItemContainer& DraggableScrollItemController::CreateItemContainer(SceneObject& object) {
  if (!_itemContainerIsDraggable) return ScrollItemController::CreateItemContainer(object);
  DraggableItemContainer& container = object.AddComponent<DraggableItemContainer>();
  // The settings are copied once, when the place is made. Changing a field of the list later does
  // not reach places that exist already.
  container.DragDeltaTolerance = _itemDragDeltaTolerance;
  container.ItemContainersManager = _itemContainersManager;
  container.AutoDestroy = _autoDestroyDraggableItemContainer;
  container.HandleTouchesOutOfBounds = _handleTouchesOutOfBounds;
  container.SfxTouchBegin = _sfxDraggedOut;
  container.SfxTouchEnded = _sfxDropped;
  return container;
}
