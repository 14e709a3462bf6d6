#include "loop/time.h"
#include "object/maths.h"
#include "object/type.h"
#include "scene/component.h"

// Spins its object, degrees a second about its own axes.
class AutoRotator : public Component {
  DESCRIBED;

 protected:
  void OnUpdate() override;

 private:
  float _xRotation = 0, _yRotation = 0, _zRotation = 0;
};

TYPE(AutoRotator, "Vantor.UI.Components.AutoRotator") {
  type.Base<Component>();
  type.Field("XRotation", &AutoRotator::_xRotation);
  type.Field("YRotation", &AutoRotator::_yRotation);
  type.Field("ZRotation", &AutoRotator::_zRotation);
}

void AutoRotator::OnUpdate() {
  const Quat turn = FromAngles(Vec3(_xRotation, _yRotation, _zRotation) * Time::Delta());
  OwnObject().SetLocalRotation(OwnObject().LocalRotation() * turn);
}
