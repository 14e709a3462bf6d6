#include "game/visuals/tweens/tween_animation.h"

#include <algorithm>
#include <cmath>

#include "object/type.h"

TYPE(BaseTweenAnimation, "Vantor.Game.Tweening.BaseTweenAnimation") {
  type.Base<Component>();
  type.Field("Transform", &BaseTweenAnimation::_transform);
  type.Method("Do", &BaseTweenAnimation::Do);
  type.Method("Finish", &BaseTweenAnimation::Finish);
}

void BaseTweenAnimation::OnWake() {
  if (_transform) _home = _transform->LocalPose();
}

void BaseTweenAnimation::Do() {
  if (!IsActiveAndEnabled()) return;
  if (_animation.IsPlaying()) return OnCalledAgain(Target());
  for (const Ref<BaseTweenAnimation>& other : OwnObject().GetComponents<BaseTweenAnimation>())
    if (other->_transform == _transform) other->Finish();
  LetOffBelow(Target());
  if (IsAway()) return OnCalledAgain(Target());
  if (_home)
    Target().SetLocalPose({_home->Position, _home->Rotation, Target().LocalScale()});  // the last hair's breadth
  TakeAlong();
  _animation = DoAnimation(Target()).EachStep({this, &BaseTweenAnimation::MovePassengers});
  MovePassengers();
}

void BaseTweenAnimation::Finish() {
  _animation.Finish(false);
  LetOff();
}

void BaseTweenAnimation::Move(Ref<SceneObject> target) {
  Finish();
  _transform = target;
  _home.reset();
}

bool BaseTweenAnimation::IsAway() const {
  constexpr float Near = 0.001f, Straight = 0.5f;  // metres and degrees
  if (!_home) return false;
  const Pose& now = Target().LocalPose();
  return glm::distance(now.Position, _home->Position) > Near || AngleBetween(now.Rotation, _home->Rotation) > Straight;
}

// By itself, by another one that moves the same object, or by what lies between: that one will put it back.
bool BaseTweenAnimation::IsMovedAbove(const SceneObject& carrier) const {
  for (const Ref<BaseTweenAnimation>& other : OwnObject().GetComponents<BaseTweenAnimation>())
    if (other->_transform == _transform && other->IsPlaying()) return true;
  for (Ref<SceneObject> below = OwnObject().Parent(); below && &*below != &carrier; below = below->Parent())
    for (const Ref<BaseTweenAnimation>& other : below->GetComponents<BaseTweenAnimation>())
      if (std::ranges::any_of(other->_passengers, [&](const Passenger& one) { return one.Model == Ref(Target()); }))
        return true;
  return false;
}

void BaseTweenAnimation::TakeAlong() {
  const SceneObject& target = Target();
  LetOff();
  _rest = target.LocalPose();
  if (&target == &OwnObject()) return;  // its children are with it anyway
  for (const Ref<BaseTweenAnimation>& other : OwnObject().GetAllBelow<BaseTweenAnimation>()) {
    SceneObject& model = other->Target();
    const bool isWithIt = model.IsBelow(target) || std::ranges::any_of(_passengers, [&](const Passenger& passenger) {
                            return model.IsBelow(*passenger.Model);
                          });
    if (isWithIt || &model == &other->OwnObject() || other->IsMovedAbove(OwnObject())) continue;
    LetOffBelow(model);
    if (!other->IsAway()) _passengers.push_back({model, model.LocalPose()});
  }
}

// As if it were glued to what moves; what is flattened below it leaves it in shape.
void BaseTweenAnimation::MovePassengers() {
  if (_passengers.empty()) return;
  const SceneObject& target = Target();
  const Pose& now = target.LocalPose();
  const Ref<SceneObject> frame = target.Parent();
  const Mat4 moved = frame->ToWorld() * now.ToMatrix() * glm::inverse(frame->ToWorld() * _rest.ToMatrix());
  const Quat turned = frame->Rotation() * now.Rotation * glm::inverse(frame->Rotation() * _rest.Rotation);
  const Vec3 grown = now.Scale / _rest.Scale;
  const float size = std::cbrt(grown.x * grown.y * grown.z);
  for (const Passenger& passenger : _passengers) {
    if (!passenger.Model) continue;
    const Ref<SceneObject> own = passenger.Model->Parent();
    if (now == _rest || !own->IsBelow(OwnObject())) {
      passenger.Model->SetLocalPose(passenger.Rest);
      continue;
    }
    const Mat4 toWorld = own->ToWorld();
    const Vec3 place = moved * toWorld * Vec4(passenger.Rest.Position, 1);
    passenger.Model->SetLocalPose({glm::inverse(toWorld) * Vec4(place, 1),
                                   glm::inverse(own->Rotation()) * turned * own->Rotation() * passenger.Rest.Rotation,
                                   passenger.Rest.Scale * size});
  }
}

void BaseTweenAnimation::LetOff() {
  for (const Passenger& passenger : std::exchange(_passengers, {}))
    if (passenger.Model) passenger.Model->SetLocalPose(passenger.Rest);
}

// By what carries this thing.
void BaseTweenAnimation::LetOffBelow(const SceneObject& model) {
  for (Ref<SceneObject> below = OwnObject().Parent(); below; below = below->Parent())
    for (const Ref<BaseTweenAnimation>& carrier : below->GetComponents<BaseTweenAnimation>()) carrier->LetOff(model);
}

void BaseTweenAnimation::LetOff(const SceneObject& model) {
  std::erase_if(_passengers, [&](const Passenger& passenger) {
    if (passenger.Model != Ref(model)) return false;
    passenger.Model->SetLocalPose(passenger.Rest);
    return true;
  });
}
