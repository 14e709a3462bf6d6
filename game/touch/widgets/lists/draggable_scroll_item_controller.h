#pragma once
// DraggableScrollItemController: a list out of which its entries can be pulled. An ItemManager hears where they are let
// go, and makes something of them there: a DroppedItem, for example.
//
//   "DraggableItemContainerManager": {},
//   "DraggableScrollItemController": { "ItemContainersManager": "DraggableItemContainerManager", ... }
#include "game/touch/widgets/lists/draggable_item_container.h"
#include "game/touch/widgets/lists/scroll_item_controller.h"

// An entry that can be pulled out; others only scroll and take taps.
class DraggableScrollDataItem : public ScrollDataItem {
 public:
  bool IsDraggable = true;
};

class DraggableScrollItemController : public ScrollItemController {
  DESCRIBED;

 protected:
  void OnWake() override;
  ItemContainer& CreateItemContainer(SceneObject& object) override;

 private:
  Vec2 _itemDragDeltaTolerance{30, 30};  // how far across: of lists that run down, and to the right
  Ref<DraggableItemContainerManager> _itemContainersManager;
  bool _itemContainerIsDraggable = true;           // false: it is like any other list
  bool _autoDestroyDraggableItemContainer = true;  // when it is let go
  bool _handleTouchesOutOfBounds = true;           // also beyond its two points
  Handle<AudioClip> _sfxDraggedOut, _sfxDropped;
};
