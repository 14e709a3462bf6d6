/*
 * Translates what a list reports into methods that a screen can override and events that data can
 * wire. On waking it subscribes to four events of the list; the handlers then read the state of
 * the area, container or button and pick the matching call. One value links two of them: how the
 * last touch on an entry ended decides whether a finger on the list came to nothing.
 */
#include "game/touch/widgets/lists/item_manager.h"

#include "object/type.h"

TYPE(ItemManager, "Vantor.UI.Scrollers.ItemManager") {
  type.Base<Component>();
  type.Field("ScrollController", &ItemManager::_scrollController);
  type.Event("ItemSelected", &ItemManager::ItemSelected);
  type.Event("ItemSnapped", &ItemManager::ItemSnapped);
  type.Event("ScrollStarted", &ItemManager::ScrollStarted);
  type.Event("ScrollFinished", &ItemManager::ScrollFinished);
}

void ItemManager::OnWake() {
  // The list has to be set before this object wakes. One that is assigned later is not listened
  // to.
  if (!_scrollController) return;
  _scrollController->ListTouched.Add(this, &ItemManager::OnListTouched);
  _scrollController->ItemTouched.Add(this, &ItemManager::OnItemTouched);
  _scrollController->ItemButtonChanged.Add(this, &ItemManager::OnButtonChanged);
  _scrollController->Notified.Add(this, &ItemManager::OnNotified);
}

void ItemManager::OnListTouched(Ref<ScrollTouchController> area) {
  const bool isScroll = area->TouchSubState() == ScrollTouchSubStates::TouchScroll;
  switch (area->TouchState()) {
    case ScrollTouchStates::TouchStart:
      // Forgotten with each new finger, so that an earlier tap does not hide that this one came to
      // nothing.
      _lastItemContainerSubState = ItemContainerTouchSubStates::TouchFail;
      return OnScrollTouchBegin(*area);
    case ScrollTouchStates::TouchMove: return isScroll ? OnScrollTouchMove(*area) : void();
    case ScrollTouchStates::TouchEnd:
      if (isScroll) return OnScrollTouchEnd(*area);
      // A finger that did not scroll is cancelled only if no entry made a tap or drop of it. This
      // needs the entry to report its end before the area does.
      if (_lastItemContainerSubState == ItemContainerTouchSubStates::TouchFail) OnScrollTouchCancel(*area);
      return;
    case ScrollTouchStates::TouchFail: break;
  }
}

void ItemManager::OnItemTouched(Ref<ItemContainer> container) {
  _lastItemContainerSubState = container->TouchSubState();
  // Start and move are told by the state alone; the sub-state matters only once the touch is over.
  if (container->TouchState() == ItemContainerTouchStates::TouchStart) return OnItemTouchBegin(*container);
  if (container->TouchState() == ItemContainerTouchStates::TouchMove) return OnItemTouchDrag(*container);
  switch (container->TouchSubState()) {
    case ItemContainerTouchSubStates::TouchTap: return OnItemTouchTap(*container);
    case ItemContainerTouchSubStates::TouchDrag: return OnItemTouchDrop(*container);
    case ItemContainerTouchSubStates::TouchFail: return OnItemTouchCancel(*container);
  }
}

void ItemManager::OnButtonChanged(Ref<UIButton> button, ButtonComponentState state) {
  if (state == ButtonComponentState::ButtonDown) OnButtonDown(*button);
  // A cancelled button counts as let go, so whatever OnButtonDown began can be ended in one place.
  if (state == ButtonComponentState::ButtonUp || state == ButtonComponentState::ButtonCancel) OnButtonUp(*button);
  if (state == ButtonComponentState::ButtonFire) OnButtonFire(*button);
}

void ItemManager::OnNotified(ScrollItemNotifyState state) {
  // With nothing selected, listeners get an empty id.
  const Ref<ScrollDataItem> entry = _scrollController->GetSelectedComponent();
  const std::string id = entry ? entry->ItemID : std::string();
  switch (state) {
    case ScrollItemNotifyState::ItemSelected: return ItemSelected(id);
    case ScrollItemNotifyState::ItemSnapped: return ItemSnapped(id);
    case ScrollItemNotifyState::ScrollStarted: return ScrollStarted();
    case ScrollItemNotifyState::ScrollFinished: return ScrollFinished();
  }
}
