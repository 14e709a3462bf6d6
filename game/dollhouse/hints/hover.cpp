// Hover: bobs between its place and as much above it; on a canvas in its units.
#include <cmath>

#include "canvas/canvas_rect.h"
#include "loop/time.h"
#include "object/type.h"
#include "scene/component.h"

class Hover : public Component {
  DESCRIBED;

 protected:
  void OnWake() override {
    _rectTransform = GetComponent<CanvasRect>();
    _originHeight = _rectTransform ? _rectTransform->AnchoredPosition().y : OwnObject().Position().y;
    RefreshHoverHeight();
  }
  void OnLateUpdate() override { RefreshHoverHeight(); }

 private:
  void RefreshHoverHeight() {
    const float height = _originHeight + _amplitude * (float(std::cos(Time::ExactNow() * double(_speed))) + 1) / 2;
    if (_rectTransform) return _rectTransform->SetAnchoredPosition({_rectTransform->AnchoredPosition().x, height});
    Vec3 place = OwnObject().Position();
    place.y = height;
    OwnObject().SetPosition(place);
  }

  float _amplitude = 0, _speed = 1;  // radians a second
  Ref<CanvasRect> _rectTransform;
  float _originHeight = 0;
};

TYPE(Hover, "Vantor.VIX.Hints.Hover") {
  type.Base<Component>();
  type.Field("Amplitude", &Hover::_amplitude);
  type.Field("Speed", &Hover::_speed);
}
