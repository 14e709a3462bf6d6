#include "game/designer/widgets/wobble_effect.h"

#include <cmath>

#include "loop/time.h"
#include "object/type.h"

TYPE(ClothingDesignerWobbleEffect, "Vantor.VIX.ClothingDesigner.ClothingDesignerWobbleEffect") {
  type.Base<Component>();
  type.Field("MaxAngle", &ClothingDesignerWobbleEffect::_maxAngle);
  type.Field("Speed", &ClothingDesignerWobbleEffect::_speed);
  type.Event("Enabled", &ClothingDesignerWobbleEffect::Enabled);
  type.Event("Disabled", &ClothingDesignerWobbleEffect::Disabled);
  type.Method("SetRotation", &ClothingDesignerWobbleEffect::SetRotation);
}

void ClothingDesignerWobbleEffect::SetRotation(float degrees) { OwnObject().SetLocalAngles({0, 0, degrees}); }

void ClothingDesignerWobbleEffect::OnUpdate() {
  _time += _speed * Time::Delta();
  SetRotation(_maxAngle * std::sin(_time));
}

void ClothingDesignerWobbleEffect::OnDisabled() {
  SetRotation(0);
  Disabled(this);
}
