/*
 * Turns claimed fingers into calls on the button, looking at all of them together: it stays down
 * while one of them is on its object, and fires only when the last such finger lifts there.
 */
#include "game/touch/components/button_component.h"

#include <algorithm>

#include "game/touch/touch_manager.h"

bool ButtonComponent::IsHitBy(int finger) const {
  const auto isOwn = [&](const TouchHit& hit) { return hit.Object == Owner(); };
  return std::ranges::any_of(TouchManager::Instance().GetRaycastHitsList(finger), isOwn);
}

bool ButtonComponent::FingerBegin(const TouchEvent& event) {
  _fingerBeginPosition = event.Position;
  return _button && _button->OnButtonDown();
}

void ButtonComponent::FingerMove(const TouchEvent& event) {
  // The limit is inclusive: at 20, a move of 20 pixels cancels. No claim is then left, so
  // OnButtonUp follows below.
  if (CancelThreshold > 0 && glm::distance(_fingerBeginPosition, event.Position) >= CancelThreshold)
    _touchHandler.CancelAllTouches();
  if (!_button) return;
  const auto isHit = [&](const auto& claim) { return IsHitBy(claim.first); };
  if (std::ranges::any_of(_touchHandler.ClaimedTouches(), isHit)) {
    _button->OnButtonDown();
  } else {
    _button->OnButtonUp();
  }
}

void ButtonComponent::FingerEnd(const TouchEvent& event) {
  // The lifting finger may still be among the claims, so it must not count.
  const auto staysDown = [&](const auto& claim) { return claim.first != event.Finger && IsHitBy(claim.first); };
  if (std::ranges::any_of(_touchHandler.ClaimedTouches(), staysDown)) return;
  if (!_button) return;
  IsHitBy(event.Finger) ? _button->OnButtonFire() : _button->OnButtonCancel();
}
