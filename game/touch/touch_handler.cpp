/*
 * Decides whether a handler may be offered a new finger, and takes back those it has claimed.
 * TouchBegan only passes on the delegate's answer; _claimedTouches is not filled here.
 */
#include "game/touch/touch_handler.h"

#include "object/type.h"

TYPE(TouchPriority, "Vantor.TouchInput.TouchPriority") {
  type.Member("Critical", TouchPriority::Critical);
  type.Member("Interface1", TouchPriority::Interface1);
  type.Member("Interface2", TouchPriority::Interface2);
  type.Member("Interface3", TouchPriority::Interface3);
  type.Member("Interface4", TouchPriority::Interface4);
  type.Member("Interface5", TouchPriority::Interface5);
  type.Member("Interface6", TouchPriority::Interface6);
  type.Member("High", TouchPriority::High);
  type.Member("High2", TouchPriority::High2);
  type.Member("Medium", TouchPriority::Medium);
  type.Member("Low", TouchPriority::Low);
  type.Member("Low2", TouchPriority::Low2);
  type.Member("Lowest", TouchPriority::Lowest);
}
TYPE(TouchHandler, "Vantor.TouchInput.TouchHandler") {
  type.Field("Priority", &TouchHandler::Priority);
  type.Field("SwallowsTouches", &TouchHandler::SwallowsTouches);
  type.Field("IsEnabled", &TouchHandler::IsEnabled);
  type.Field("HandleMultipleTouch", &TouchHandler::HandleMultipleTouch);
  type.Field("ShouldCancelPreviousTouches", &TouchHandler::ShouldCancelPreviousTouches);
}

namespace {
bool HasEnded(const Touch& touch) { return touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Canceled; }

// Or one that takes over from a finger that lifts at the same time.
bool IsOnlyFinger() {
  const std::span<const Touch> touches = Input::Touches();
  // None or one passes and three or more fail; two pass only if one begins while the other ends or
  // is canceled.
  if (touches.size() != 2) return touches.size() < 2;
  const auto takesOver = [](const Touch& a, const Touch& b) { return a.Phase == TouchPhase::Began && HasEnded(b); };
  return takesOver(touches[0], touches[1]) || takesOver(touches[1], touches[0]);
}
}  // namespace

bool TouchHandler::TouchBegan(const TouchEvent& event) {
  if (!IsEnabled || !Delegate || (!HandleMultipleTouch && !IsOnlyFinger())) return false;
  // The earlier fingers are canceled before the delegate is asked, so it never sees both at once,
  // but they stay canceled even if it refuses the new one.
  if (HandleMultipleTouch && ShouldCancelPreviousTouches) CancelAllTouches();
  return Delegate->FingerBegin(event);
}

// Inside the calls it holds none of them any more.
void TouchHandler::CancelAllTouches() {
  // The map is emptied first, so a delegate that calls CancelAllTouches again from FingerCancel
  // finds nothing to cancel twice.
  for (auto& [finger, event] : std::exchange(_claimedTouches, {})) {
    // The event is the stored one from the claim, with only its phase changed.
    event.Phase = TouchPhase::Canceled;
    // Tested for each finger, as an earlier call may have destroyed the delegate.
    if (Delegate) Delegate->FingerCancel(event);
  }
}
