/*
 * Makes its blocking part at start and copies Priority to it once; later changes do not reach the
 * handler.
 */
#include "game/touch/components/touch_blocker.h"

#include "object/type.h"

TYPE(TouchBlocker, "Vantor.TouchInput.Components.TouchBlocker") {
  type.Base<Component>();
  type.Field("Priority", &TouchBlocker::Priority);
}

void TouchBlocker::OnStart() {
  _blockingComponent = std::make_unique<BlockingComponent>(*this);
  _blockingComponent->RegisterTouchComponent(Priority);
}
