// What tweens move.
#include <cmath>
#include <numbers>

#include "animation/tween_run.h"
#include "object/guard.h"

namespace {
// Halves go away from 0: 2.5 becomes 3 and -2.5 becomes -3.
float Whole(float value) { return std::round(value); }
template <class V>
V Whole(V value) {
  return glm::round(value);
}
Color Whole(Color c) { return {Whole(c.R), Whole(c.G), Whole(c.B), Whole(c.A)}; }

// A tween on a scene object, which it dies with.
class ObjectRun : public TweenRun {
 public:
  ObjectRun(Ref<SceneObject> object, float seconds) : TweenRun(seconds), _object(object) {}
  bool IsOn(const Ref<Object>& target) const override { return _object == target || TweenRun::IsOn(target); }
  // Begin and Show of the runs below use `_object` unchecked, so this must be asked before a run
  // is moved, as SequenceRun does.
  bool IsAlive() const override { return _object && TweenRun::IsAlive(); }

 protected:
  Ref<SceneObject> _object;
};

using GetVector = Vec3 (SceneObject::*)() const;
using SetVector = void (SceneObject::*)(Vec3);

// One class for position, local position and scale: the getter and setter it is given decide which
// of them it moves.
class VectorRun : public ObjectRun {
 public:
  VectorRun(Ref<SceneObject> object, float seconds, GetVector get, SetVector set, Vec3 to, Axes axes)
      : ObjectRun(object, seconds), _get(get), _set(set), _to(to), _axes(axes) {}

 private:
  void Begin() override {
    _from = ((*_object).*_get)();
    // The offset becomes a fixed goal: from 2 by 3 gives 5. A second Begin on the same run would
    // add the start once more.
    if (IsByOffset) _to += _from;
  }
  void Show(float share) override {
    const Vec3 shown = glm::mix(_from, _to, share);
    // Starts from the present value, so that axes not chosen keep what others write, and a tween
    // on X and another on Y can share an object.
    Vec3 value = ((*_object).*_get)();
    // Bit 0 stands for x, bit 1 for y and bit 2 for z: X | Z is 5, which writes the first and the
    // last and leaves y alone.
    for (int axis = 0; axis < 3; ++axis)
      if (int(_axes) >> axis & 1) value[axis] = IsWhole ? Whole(shown[axis]) : shown[axis];
    ((*_object).*_set)(value);
  }

  GetVector _get;
  SetVector _set;
  Vec3 _from, _to;
  Axes _axes;
};

// Angles within half a turn of 0. Each rotation has two readings, (x, y, z) and (180 - x, y + 180, z + 180): the one
// that turns less is what somebody has written.
Vec3 SmallAngles(Quat rotation) {
  // Brings each angle above -180 and up to 180: 270 becomes -90, and -180 becomes 180.
  const auto small = [](Vec3 v) { return v - 360.0f * glm::ceil((v - 180.0f) / 360.0f); };
  const auto size = [](Vec3 v) { return std::abs(v.x) + std::abs(v.y) + std::abs(v.z); };
  const Vec3 read = ToAngles(rotation);
  const Vec3 one = small(read), other = small({180 - read.x, read.y + 180, read.z + 180});
  // A reading of (180, 0, 180) has size 360 and its other form (0, 180, 0) only 180, so the latter
  // is taken. The small margin keeps the first reading when both are nearly equal, where rounding
  // would otherwise decide.
  return size(one) <= size(other) + 0.01f ? one : other;
}

// Keeps the start both as a rotation and as angles: Full needs the angles, as a rotation cannot
// tell whole turns, and the other modes work on the rotation.
class TurnRun : public ObjectRun {
 public:
  TurnRun(Ref<SceneObject> object, float seconds, Vec3 degrees, TurnMode mode, bool isLocal)
      : ObjectRun(object, seconds), _mode(mode), _isLocal(isLocal), _to(degrees) {}

 private:
  void Begin() override {
    _from = _isLocal ? _object->LocalRotation() : _object->Rotation();
    _fromAngles = SmallAngles(_from);
    const bool isGoal = _mode == TurnMode::Shortest || _mode == TurnMode::Full;
    // Only modes with a goal need this; the Add modes count from the start anyway.
    if (IsByOffset && isGoal) _to += _fromAngles;
    // A local rotation is told in the parent's space, so AddWorld needs the parent's rotation to
    // translate. It is read once, and a parent that turns later does not change the way.
    if (_isLocal && _object->Parent()) _frame = _object->Parent()->Rotation();
  }
  void Show(float share) override {
    const Quat rotation = At(share);
    _isLocal ? _object->SetLocalRotation(rotation) : _object->SetRotation(rotation);
  }
  Quat At(float share) const {
    // The start is given back as it was read, without the rounding of a way through angles.
    if (share == 0) return _from;
    switch (_mode) {
      // At the end the goal itself is taken, so that nothing of the blend remains.
      case TurnMode::Shortest: return share == 1 ? FromAngles(_to) : glm::slerp(_from, FromAngles(_to), share);
      // Mixes angles instead of rotations, so whole turns are really made: from 0 to 720 a share
      // of 0.25 stands at 180.
      case TurnMode::Full: return FromAngles(glm::mix(_fromAngles, _to, share));
      // Read from right to left: the start is taken into the world, turned there, and taken back
      // into the parent's space.
      case TurnMode::AddWorld: return glm::conjugate(_frame) * FromAngles(_to * share) * _frame * _from;
      // Multiplied on the right, the turn is about the object's own axes as they stood at the
      // start.
      case TurnMode::AddLocal: return _from * FromAngles(_to * share);
    }
    return _from;
  }

  TurnMode _mode;
  bool _isLocal;
  Vec3 _to, _fromAngles;
  Quat _from, _frame;  // the frame in which the world's axes are told
};

// Swings around the pose read in Begin: the world position for a push, the local rotation for a
// turn. Each step is reckoned from that pose and not from the step before, so no error adds up,
// but other movements of the same value are overwritten meanwhile.
class PunchRun : public ObjectRun {
 public:
  PunchRun(Ref<SceneObject> object, float seconds, Vec3 strength, int vibrations, float elasticity, bool turns)
      : ObjectRun(object, seconds),
        _strength(strength),
        _vibrations(vibrations),
        _elasticity(elasticity),
        _turns(turns) {
    UnnamedEase = Ease::Linear;
  }

 private:
  void Begin() override {
    _position = _object->Position();
    _rotation = _object->LocalRotation();
  }
  void Show(float share) override {
    // `_vibrations` counts half swings, which shrink evenly to nothing. With 4 of them, a share of
    // 0.125 gives 0.875 and one of 0.375 gives -0.625, which an elasticity of 0.5 halves to
    // -0.3125.
    float swing = (1 - share) * std::sin(std::numbers::pi_v<float> * float(_vibrations) * share);
    if (swing < 0) swing *= _elasticity;
    if (share == 0 || share == 1) swing = 0;
    if (_turns) {
      _object->SetLocalRotation(_rotation * FromAngles(_strength * swing));
    } else {
      _object->SetPosition(_position + _strength * swing);
    }
  }

  Vec3 _strength, _position;
  Quat _rotation;
  int _vibrations;
  float _elasticity;
  bool _turns;
};

template <class T>
T Between(T from, T to, float share) {
  return from + (to - from) * share;
}
// Color is mixed channel by channel, alpha included.
Color Between(Color a, Color b, float share) {
  return {Between(a.R, b.R, share), Between(a.G, b.G, share), Between(a.B, b.B, share), Between(a.A, b.A, share)};
}
template <class T>
T Sum(T a, T b) {
  return a + b;
}
Color Sum(Color a, Color b) { return {a.R + b.R, a.G + b.G, a.B + b.B, a.A + b.A}; }

template <class T>
class ValueRun : public TweenRun {
 public:
  ValueRun(T from, T to, float seconds, Handler<T> set)
      : TweenRun(seconds), _from(from), _to(to), _set(std::move(set)) {}
  // Without a handler there is nobody to hand the value to, so the run counts as dead.
  bool IsAlive() const override { return _set && TweenRun::IsAlive(); }

 private:
  void Begin() override {
    // Here the start is given and not read, so the goal is simply the sum of both arguments.
    if (IsByOffset) _to = Sum(_from, _to);
  }
  void Show(float share) override {
    // The end is handed over exactly, since the sum can miss it: from 100000000 to 1, float
    // arithmetic would arrive at 0.
    const T value = share == 1 ? _to : Between(_from, _to, share);
    Guarded(_set.Owner(), [&] { _set(IsWhole ? Whole(value) : value); });
  }

  T _from, _to;
  Handler<T> _set;
};

// The list takes ownership of the run and the caller gets only a handle, which can be dropped
// without ending the tween.
template <class Run, class... Args>
Tween Make(Args&&... args) {
  return TweenList::Add(std::make_unique<Run>(std::forward<Args>(args)...));
}
}  // namespace

Tween Tweens::Move(Ref<SceneObject> object, Vec3 to, float seconds, Axes axes) {
  return Make<VectorRun>(object, seconds, &SceneObject::Position, &SceneObject::SetPosition, to, axes);
}
Tween Tweens::MoveLocal(Ref<SceneObject> object, Vec3 to, float seconds, Axes axes) {
  return Make<VectorRun>(object, seconds, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, to, axes);
}
Tween Tweens::Scale(Ref<SceneObject> object, Vec3 to, float seconds, Axes axes) {
  return Make<VectorRun>(object, seconds, &SceneObject::LocalScale, &SceneObject::SetLocalScale, to, axes);
}
Tween Tweens::Turn(Ref<SceneObject> object, Vec3 degrees, float seconds, TurnMode mode) {
  return Make<TurnRun>(object, seconds, degrees, mode, false);
}
Tween Tweens::TurnLocal(Ref<SceneObject> object, Vec3 degrees, float seconds, TurnMode mode) {
  return Make<TurnRun>(object, seconds, degrees, mode, true);
}
Tween Tweens::PunchPosition(Ref<SceneObject> object, Vec3 strength, float seconds, int vibrations, float elasticity) {
  return Make<PunchRun>(object, seconds, strength, vibrations, elasticity, false);
}
Tween Tweens::PunchRotation(Ref<SceneObject> object, Vec3 degrees, float seconds, int vibrations, float elasticity) {
  return Make<PunchRun>(object, seconds, degrees, vibrations, elasticity, true);
}

// T is deduced from `from` and `to` alone, so the handler can be written as a braced list.
template <class T>
Tween Tweens::Value(T from, T to, float seconds, std::type_identity_t<Handler<T>> set) {
  return Make<ValueRun<T>>(from, to, seconds, std::move(set));
}
// The template is defined here and not in the header, so other files can use only the types
// listed; a new one needs a line here, and must work with Between, Sum and Whole.
template Tween Tweens::Value(float, float, float, Handler<float>);
template Tween Tweens::Value(Vec2, Vec2, float, Handler<Vec2>);
template Tween Tweens::Value(Vec3, Vec3, float, Handler<Vec3>);
template Tween Tweens::Value(Vec4, Vec4, float, Handler<Vec4>);
template Tween Tweens::Value(Color, Color, float, Handler<Color>);
