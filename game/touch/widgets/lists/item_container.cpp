/*
 * Shows one entry at a time by borrowing the entry's object, and turns fingers on it into reports
 * to the list. Take hangs the object below the container and listens to its buttons; GiveBack
 * undoes both and leaves the container empty for the next entry. A touch runs through _touchState,
 * and once it has moved too far or was cancelled it can no longer become a tap. If buttons were
 * found, the entry fires through OnButtonChanged, otherwise through OnTouchEnded, so that one tap
 * does not fire twice.
 */
#include "game/touch/widgets/lists/item_container.h"

#include <algorithm>

#include "assets/template.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/touch/touch_manager.h"
#include "game/touch/widgets/lists/scroll_item_controller.h"
#include "object/type.h"
#include "render/screen.h"

TYPE(ItemContainer, "Vantor.UI.Scrollers.ItemContainer") { type.Base<Component>(); }

// Has to come before Take and before any touch: Take reads the list, and IsHeld and CancelTouches
// use the handler made here without asking whether it exists.
void ItemContainer::Initialize(ScrollItemController& list) {
  _scrollController = list;
  _touchableComponent = std::make_unique<TouchableComponent>(*this, !list.DetectButtonsInItemContainer());
  _touchableComponent->GetTouchHandler().HandleMultipleTouch = list.HandleMultipleTouch();
  _touchableComponent->RegisterTouchComponent(list.TouchPriority());
}

// Into memory that the container has already: entries come in while the list glides.
static void AddButtons(const SceneObject& object, std::vector<Ref<UIButton>>& buttons) {
  if (const Ref<UIButton> button = object.GetComponent<UIButton>()) buttons.push_back(button);
  for (int i = 0; i < object.ChildCount(); ++i) AddButtons(object.Child(i), buttons);
}

void ItemContainer::Take(ScrollData& data, Ref<ScrollDataItem> entry) {
  // Runs also if the new entry is none, so Take with no entry simply empties the container.
  GiveBack();
  if (!entry) return;
  _data = data;
  _scrollDataItem = entry;
  _item = entry->ToBeDisplayed;
  if (!_item) return;
  _item->SetParent(OwnObject(), Keep::Local);
  _item->SetLocalPosition({});
  data.SetComponentVisible(entry, entry->ShowInTray);
  if (!_scrollController->DetectButtonsInItemContainer()) return;
  AddButtons(*_item, _buttons);
  for (const Ref<UIButton>& button : _buttons) button->StateChanged.Add(this, &ItemContainer::OnButtonChanged);
}

void ItemContainer::GiveBack() {
  // Comes first, while the item and its buttons are still known. It takes the feedback offset off
  // again; otherwise the object would go home shifted and scaled.
  CancelPress();
  for (const Ref<UIButton>& button : _buttons)
    if (button) button->StateChanged.Remove(this, &ItemContainer::OnButtonChanged);
  _buttons.clear();
  // The members are emptied before the object is passed on, so a second GiveBack, as from
  // OnDestroyed, finds nothing to do.
  const Ref<SceneObject> item = std::exchange(_item, nullptr);
  const Ref<ScrollDataItem> entry = std::exchange(_scrollDataItem, nullptr);
  if (!item) return;
  if (!entry || !_data) return DestroyLater(item);  // its entry was destroyed meanwhile, or it is its own
  item->SetParent(entry->OwnObject(), Keep::Local);
  item->SetLocalPosition({});
  _data->SetComponentVisible(entry, false);
}

// The press is cancelled before copying, so that the copy carries no feedback offset. The copy
// loses its buttons, also inactive ones, and can fire nothing. GiveBack then returns the original
// and forgets the entry, which is why the entry is put back afterwards: listeners still read its
// ItemID. With _data empty, the next GiveBack destroys the picture instead of returning it.
void ItemContainer::TakePictureAlong() {
  CancelPress();
  const Ref<ScrollDataItem> entry = _scrollDataItem;
  SceneObject& picture = Copy(*_item, {.Parent = OwnObject()});
  for (const Ref<UIButton>& button : picture.GetAllBelow<UIButton>(Inactive::Include)) DestroyNow(button);
  GiveBack();
  _data = nullptr;
  _scrollDataItem = entry;
  _item = picture;
}

void ItemContainer::CancelPress() {
  for (size_t i = 0; i < _buttons.size(); ++i)  // whoever hears of it may change the list
    if (_buttons[i] && _buttons[i]->IsPressed()) _buttons[i]->CancelButton();
  // The finger may stay down, but from TouchMove it can no longer end as a tap.
  if (_touchState == ItemContainerTouchStates::TouchStart) _touchState = ItemContainerTouchStates::TouchMove;
  ShowFeedback(false);
}

void ItemContainer::OnButtonChanged(Ref<UIButton> button, ButtonComponentState state) {
  if (!_scrollController) return;
  // While the list allows no press, the button is cancelled and its ButtonDown is not passed on.
  if (state == ButtonComponentState::ButtonDown && !_scrollController->MayPress()) return button->CancelButton();
  _scrollController->ItemButtonChanged(button, state);
  // Asked after the list's listeners have run, since they may have emptied this container.
  if (state != ButtonComponentState::ButtonFire || !_scrollDataItem) return;
  if (_scrollController->LogButtonEvents()) VantorTelemetry::LogEvent(_scrollDataItem->ItemID);
  // The id is copied, so that it outlives the entry if a listener destroys it during the call.
  _scrollController->ItemFired(std::string(_scrollDataItem->ItemID));
}

bool ItemContainer::OnTouchBegan(const TouchEvent& event) {
  // A second finger is refused while the first is still a possible tap, so _touchBeginPosition
  // stays that of the first.
  if (!_scrollController || !_scrollController->MayPress() || _touchState == ItemContainerTouchStates::TouchStart)
    return false;
  _touchState = ItemContainerTouchStates::TouchStart;
  _touchBeginPosition = event.Position;
  ShowFeedback(true);
  _scrollController->ItemTouched(this);
  return true;
}

void ItemContainer::OnTouchMoved(const TouchEvent& event) {
  ShowFeedback(false);
  // The way is a share of the screen, averaged over both axes. On a screen of 800 by 300, a move
  // of (40, 0) gives (0.05, 0) and thus 0.025, which ends a tap at a threshold of 0.02. A
  // threshold of 0 switches this off.
  const Vec2 way = glm::abs((event.Position - _touchBeginPosition) / Vec2(Screen::Size()));
  const float threshold = _scrollController ? _scrollController->MoveThreshold() : 0;
  if (threshold > 0 && (way.x + way.y) / 2 > threshold) _touchState = ItemContainerTouchStates::TouchMove;
}

void ItemContainer::OnTouchEnded(const TouchEvent& event) {
  ShowFeedback(false);
  const bool isTap =
      _touchState == ItemContainerTouchStates::TouchStart && event.Phase == TouchPhase::Ended && IsHitBy(event);
  if (isTap && _scrollDataItem && _scrollDataItem->SfxTap) AudioManager::Instance().PlaySFX(_scrollDataItem->SfxTap);
  TellEnd(isTap ? ItemContainerTouchSubStates::TouchTap : ItemContainerTouchSubStates::TouchFail);
  // The entry is asked for again, because listeners called by TellEnd may have taken it away.
  if (isTap && _buttons.empty() && _scrollController && _scrollDataItem)
    _scrollController->ItemFired(std::string(_scrollDataItem->ItemID));
}

// Listeners read the outcome from the container itself, so it is set only for the length of the
// call and then falls back to TouchFail.
void ItemContainer::TellEnd(ItemContainerTouchSubStates how) {
  _touchState = ItemContainerTouchStates::TouchEnd;
  _touchSubState = how;
  if (_scrollController) _scrollController->ItemTouched(this);
  _touchState = ItemContainerTouchStates::TouchFail;
  _touchSubState = ItemContainerTouchSubStates::TouchFail;
}

bool ItemContainer::IsHitBy(const TouchEvent& event) const {
  const auto isOwn = [&](const TouchHit& hit) { return hit.Object == Ref<SceneObject>(OwnObject()); };
  return std::ranges::any_of(TouchManager::Instance().GetRaycastHitsList(event.Finger), isOwn);
}

void ItemContainer::ShowFeedback(bool isShown) {
  // The offsets are added and later subtracted, so doing either twice would leave the item
  // displaced. The flag lets each direction through once.
  if (isShown == _isUsingTouchFeedback || !_scrollDataItem || !_item) return;
  if (!_scrollDataItem->ItemTappedFeedbackEnabled || !_buttons.empty()) return;  // buttons show it themselves
  _isUsingTouchFeedback = isShown;
  const float way = isShown ? 1 : -1;
  _item->SetLocalPosition(_item->LocalPosition() + _scrollDataItem->FeedbackPositionOffset * way);
  _item->SetLocalScale(_item->LocalScale() + _scrollDataItem->FeedbackScaleOffset * way);
}
