/*
 * Makes the state that widgets share available to data, and tells a widget when it is switched
 * off.
 */
#include "game/touch/widgets/base_touchable.h"

#include "object/type.h"

TYPE(BaseTouchable, "Vantor.TouchInput.BaseTouchable") {
  type.Base<Subject>();
  type.Field("IsActive", &BaseTouchable::IsActive, &BaseTouchable::SetActive);
  type.Field("ActiveStateOverride", &BaseTouchable::ActiveStateOverride);
  type.Field("GroupKey", &BaseTouchable::GroupKey);
  type.Field("ObjKey", &BaseTouchable::ObjKey);
  type.Field("IsTouchLocked", &BaseTouchable::IsTouchLocked);
  type.Method("SetActive", &BaseTouchable::SetActive);
}

void BaseTouchable::SetActive(bool isActive) {
  if (ActiveStateOverride || _isActive == isActive) return;
  // Written before the call, so that OnDeactivated already finds IsActive() false.
  _isActive = isActive;
  if (!isActive) OnDeactivated();
}
