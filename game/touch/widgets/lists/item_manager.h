#pragma once
// ItemManager: what a screen does with its list. Derived classes override what they care for; data may wire the events.
//
//   "ItemManager": { "ScrollController": "Pages/ScrollItemController" }
//   "wire": [{ "on": "ItemManager.ItemSelected", "call": "Sign/VantorSprite.SwitchSprite" }]
#include "game/touch/widgets/lists/scroll_item_controller.h"
#include "game/touch/widgets/lists/scroll_touch_controller.h"

class ItemManager : public Component {
  DESCRIBED;

 public:
  Event<const std::string&> ItemSelected, ItemSnapped;  // with its ItemID
  Event<> ScrollStarted, ScrollFinished;

 protected:
  void OnWake() override;

  // A finger on the list itself, on an entry, and on a button in one.
  virtual void OnScrollTouchBegin(ScrollTouchController& area) {}
  virtual void OnScrollTouchMove(ScrollTouchController& area) {}
  virtual void OnScrollTouchEnd(ScrollTouchController& area) {}
  virtual void OnScrollTouchCancel(ScrollTouchController& area) {}  // it neither scrolled nor tapped
  virtual void OnItemTouchBegin(ItemContainer& container) {}
  virtual void OnItemTouchTap(ItemContainer& container) {}
  virtual void OnItemTouchDrag(ItemContainer& container) {}  // it has been pulled out, and follows the finger
  virtual void OnItemTouchDrop(ItemContainer& container) {}  // and was let go
  virtual void OnItemTouchCancel(ItemContainer& container) {}
  virtual void OnButtonDown(UIButton& button) {}
  virtual void OnButtonUp(UIButton& button) {}
  virtual void OnButtonFire(UIButton& button) {}

 private:
  void OnListTouched(Ref<ScrollTouchController> area);
  void OnItemTouched(Ref<ItemContainer> container);
  void OnButtonChanged(Ref<UIButton> button, ButtonComponentState state);
  void OnNotified(ScrollItemNotifyState state);

  Ref<ScrollItemController> _scrollController;
  ItemContainerTouchSubStates _lastItemContainerSubState = ItemContainerTouchSubStates::TouchFail;
};
