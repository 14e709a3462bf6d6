#pragma once
// ItemContainer: one of the few places of a list. It borrows what an entry shows, and gives it back when another one's
// turn has come. Fingers on it become taps; buttons in what it shows keep theirs.
#include <memory>
#include <vector>

#include "game/touch/components/touchable_components.h"
#include "game/touch/widgets/lists/scroll_data.h"
#include "game/touch/widgets/ui_button.h"

class BoxCollider;
class ScrollItemController;

enum class ItemContainerTouchStates { TouchStart = 0, TouchMove = 1, TouchEnd = 2, TouchFail = 3 };
enum class ItemContainerTouchSubStates { TouchFail = 0, TouchTap = 1, TouchDrag = 2 };

class ItemContainer : public Component, public ITouchable {
 public:
  void Initialize(ScrollItemController& list);

  Ref<ScrollDataItem> GetScrollDataItem() const { return _scrollDataItem; }  // none: it is empty
  Ref<SceneObject> Item() const { return _item; }                            // what it shows
  void Take(ScrollData& data, Ref<ScrollDataItem> entry);
  void GiveBack();

  ItemContainerTouchStates TouchState() const { return _touchState; }
  ItemContainerTouchSubStates TouchSubState() const { return _touchSubState; }
  void CancelPress();  // the list has begun to scroll

  bool OnTouchBegan(const TouchEvent& event) override;
  void OnTouchMoved(const TouchEvent& event) override;
  void OnTouchEnded(const TouchEvent& event) override;

 protected:
  void OnDestroyed() override { GiveBack(); }
  bool IsHeld() const { return !_touchableComponent->GetTouchHandler().ClaimedTouches().empty(); }
  void CancelTouches() { _touchableComponent->GetTouchHandler().CancelAllTouches(); }
  void TakePictureAlong();  // what it borrows goes back; it goes on showing the same
  void TellEnd(ItemContainerTouchSubStates how);

  Ref<ScrollItemController> _scrollController;
  ItemContainerTouchStates _touchState = ItemContainerTouchStates::TouchEnd;
  ItemContainerTouchSubStates _touchSubState = ItemContainerTouchSubStates::TouchFail;

 private:
  void OnButtonChanged(Ref<UIButton> button, ButtonComponentState state);
  void ShowFeedback(bool isShown);
  bool IsHitBy(const TouchEvent& event) const;

  std::unique_ptr<TouchableComponent> _touchableComponent;
  Ref<ScrollData> _data;  // none: what it shows is its own
  Ref<ScrollDataItem> _scrollDataItem;
  Ref<SceneObject> _item;
  std::vector<Ref<UIButton>> _buttons;
  Vec2 _touchBeginPosition;
  bool _isUsingTouchFeedback = false;
};
