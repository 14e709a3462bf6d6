// ToyTrain: a toy that drives along the TweenPath beside it, once for each call.
//
//   "TweenPath": { "PathPoints": [[-0.1, 0, 0], [0.1, 0, 0]], "IsLocal": true }, "ToyTrain": { "Train": "Car" }
#include "animation/tween.h"
#include "game/visuals/tweens/tween_path.h"
#include "object/type.h"

class ToyTrain : public Component {
  DESCRIBED;

 public:
  Event<> Arrived;
  void Drive();

 private:
  Ref<SceneObject> _train;
  float _seconds = 0.25f;  // from point to point
  Tween _drive;
};

TYPE(ToyTrain, "Vantor.Workbench.ToyTrain") {
  type.Base<Component>();
  type.Field("Train", &ToyTrain::_train);
  type.Field("Seconds", &ToyTrain::_seconds);
  type.Event("Arrived", &ToyTrain::Arrived);
  type.Method("Drive", &ToyTrain::Drive);
}

void ToyTrain::Drive() {
  const Ref<TweenPath> path = GetComponent<TweenPath>();
  if (!path || !_train || _drive.IsPlaying()) return;
  Sequence drive;
  Vec3 from = _train->Position();
  for (const Vec3& point : path->GetWorldSpaceNodes()) {
    drive.Append(Tweens::Move(_train, point, _seconds).With(Ease::Linear));
    if (point != from) {
      const float heading = glm::degrees(std::atan2(point.x - from.x, point.z - from.z));
      drive.Join(Tweens::Turn(_train, {0, heading, 0}, _seconds / 2));
    }
    from = point;
  }
  drive.Call({this, [this] { Arrived(); }});
  _drive = drive;
}
