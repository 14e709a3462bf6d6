// Spinner: turns a part of a machine while that works, and lets it run out.
#include "authored/authoring.h"
#include "loop/time.h"
#include "object/type.h"
#include "scene/component.h"

class Spinner : public Component {
  DESCRIBED;

 public:
  enum class Space { World, Local };

  void StartSpinning() { _spinning = true; }
  void StopSpinning() { _spinning = false; }

 protected:
  void OnUpdate() override {
    if (!_spinning && _intensity == 0) return;
    const float seconds = Time::Delta();
    _intensity = _spinning ? std::min(_intensity + _accelerationRate * seconds, 1.0f)
                           : std::max(_intensity - _decelerationRate * seconds, 0.0f);
    const Vec3 degrees = _axis * _intensity * seconds;
    SceneObject& part = OwnObject();
    if (_space == Space::Local) {
      part.SetLocalRotation(glm::normalize(part.LocalRotation() * FromAngles(degrees)));
    } else {
      part.SetRotation(glm::normalize(FromAngles(degrees) * part.Rotation()));
    }
  }

 private:
  void Author(Authoring& authoring) {
    if (_accelerationRate == 0) authoring.Mistake("AccelerationRate", "it would never begin to turn");
    if (_decelerationRate == 0) authoring.Mistake("DecelerationRate", "it would never end");
  }

  Vec3 _axis;  // degrees a second at full speed
  Space _space = Space::Local;
  float _accelerationRate = 0.6f, _decelerationRate = 0.3f;  // of full speed, a second
  bool _spinning = false;
  float _intensity = 0;  // 0 to 1
};

TYPE(Spinner::Space, "Vantor.VIX.Liquids.Spinner.Space") {
  type.Member("World", Spinner::Space::World);
  type.Member("Local", Spinner::Space::Local);
}
TYPE(Spinner, "Vantor.VIX.Liquids.Spinner") {
  type.Base<Component>();
  type.Field("Axis", &Spinner::_axis);
  type.Field("Space", &Spinner::_space);
  type.Field("AccelerationRate", &Spinner::_accelerationRate).NonNegative();
  type.Field("DecelerationRate", &Spinner::_decelerationRate).NonNegative();
  type.Field("Spinning", &Spinner::_spinning);
  type.Method("StartSpinning", &Spinner::StartSpinning);
  type.Method("StopSpinning", &Spinner::StopSpinning);
  type.Authoring(&Spinner::Author);
}
