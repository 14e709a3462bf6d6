// LeaningView: the eye before the screens comes a little nearer to something, and sits back again.
//
//   "LeaningView": { "Towards": "Stage" }
//   "wire": [{ "on": "Cord/UIToggleButton.Toggled", "call": "LeaningView.SitBack" }]
#include "game/touch/widgets/interpolation_animation.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

class LeaningView : public Component {
  DESCRIBED;

 public:
  void SitBack(bool isBack);

 protected:
  void OnDisabled() override;  // other screens are seen from where they were drawn for

 private:
  struct Seat {
    Ref<Camera> Eye;
    ::Pose Pose;
    float Size = 0;
  };
  Ref<SceneObject> _towards;
  Seat _seat;  // none while nothing has moved
  Ref<InterpolationAnimation> _move;
};

TYPE(LeaningView, "Vantor.Workbench.LeaningView") {
  type.Base<Component>();
  type.Field("Towards", &LeaningView::_towards);
  type.Method("SitBack", &LeaningView::SitBack);
}

void LeaningView::SitBack(bool isBack) {
  constexpr float nearer = 0.97f, seconds = 0.8f;
  if (!_seat.Eye) {
    const Ref<Camera> eye = CameraManager::Instance().GUICamera();
    if (!eye || !_towards) return;
    _seat = {eye, eye->OwnObject().LocalPose(), eye->OrthographicSize};
  }
  if (_move) _move->StopAnimation(false);
  Pose pose = _seat.Pose;
  if (!isBack) pose.Position += Vec3(Vec2(_towards->Position() - pose.Position) * (1 - nearer), 0);
  const float size = isBack ? _seat.Size : _seat.Size * nearer;
  _move = InterpolationAnimation::InterpolateCamera(*_seat.Eye, pose, size, seconds);
  _move->EaseInOutType = InterpolationEaseInOutType::Quad;
  _move->StartAnimation();
}

void LeaningView::OnDisabled() {
  if (_move) _move->StopAnimation(false);
  const Seat seat = std::exchange(_seat, {});
  if (!seat.Eye) return;
  seat.Eye->OwnObject().SetLocalPose(seat.Pose);
  seat.Eye->OrthographicSize = seat.Size;
}
