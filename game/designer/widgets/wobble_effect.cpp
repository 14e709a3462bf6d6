#include "game/designer/widgets/wobble_effect.h"

#include <cmath>

#include "loop/time.h"
#include "object/type.h"

TYPE(ClothingDesignerWobbleEffect, "Vantor.VIX.ClothingDesigner.ClothingDesignerWobbleEffect") {
  type.Base<Component>();
  type.Field("MaxAngle", &ClothingDesignerWobbleEffect::_maxAngle);
  type.Field("Speed", &ClothingDesignerWobbleEffect::_speed);
}

void ClothingDesignerWobbleEffect::OnUpdate() {
  _time += _speed * Time::Delta();
  OwnObject().SetLocalAngles({0, 0, _maxAngle * std::sin(_time)});
}

void ClothingDesignerWobbleEffect::OnDisabled() { OwnObject().SetLocalAngles({}); }
