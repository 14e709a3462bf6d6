#pragma once
// Tweens: small moves over time, in one line.
//
//   Tweens::Scale(mug, {1, 1, 1}, 0.3f).With(Ease::OutBack).Then({this, &Tray::OnShown});
//
//   _stroke = Sequence()
//                 .Append(Tweens::MoveLocal(blade, {0, -0.1f, 0}, 0.2f))
//                 .Join(Tweens::TurnLocal(blade, {30, 0, 0}, 0.2f))
//                 .Call({this, &Knife::OnCut});
//
// They run in scaled time, also on inactive objects. The clock starts with the frame after the creating call; the first
// step, which ends a tween of no length, never comes inside that call. Where a movement starts is read when it begins:
// after its delay, or when its sequence reaches it. A tween whose target is destroyed ends silently.
#include <type_traits>

#include "animation/ease.h"
#include "object/event.h"
#include "object/maths.h"
#include "scene/scene_object.h"

class TweenRun;
class SequenceRun;

enum class TurnMode {
  Shortest,  // to the given angles, the short way
  Full,      // to the given angles as they are written, whole turns included
  AddWorld,  // by the given angles about the world's axes
  AddLocal   // by the given angles about the object's own axes
};
enum class Passes { Again, ThereAndBack };

enum class Axes : uint8_t { X = 1, Y = 2, Z = 4, All = 7 };
constexpr Axes operator|(Axes a, Axes b) { return Axes(uint8_t(a) | uint8_t(b)); }

// A small handle. Once its tween has ended, every call is harmless.
class Tween {
 public:
  Tween() = default;  // none
  explicit Tween(Ref<TweenRun> run) : _run(run) {}

  // How it runs; to be said before it begins.
  Tween& With(Ease ease);
  Tween& After(float delay);
  Tween& Repeat(int passes, Passes kind = Passes::Again);  // how often it is played in all; -1: without end
  Tween& ByOffset();                                       // the given goal is added to where it starts
  Tween& InWholeNumbers();
  Tween& For(Ref<Object> target);  // dies with it, and stops with StopAll(target)
  Tween& EachStep(Handler<> handler);
  Tween& Then(Handler<> handler);  // at its end, but not when it is stopped

  void Finish(bool callbacks = true);  // its end, inside the call; nothing if it has none
  void Stop();                         // stays where it is, silently
  void Rewind();                       // to where it started, and waits there for Resume
  void Pause();
  void Resume();

  bool IsPlaying() const;  // also while paused; not once it has ended or was rewound, nor as an empty sequence
  float Fraction() const;  // share of its time that has passed, without the delay; 1 when it has ended, and for none

 protected:
  friend class Sequence;
  Ref<TweenRun> _run;
};

// Tweens and calls on one line of time. Options count for the whole. A tween that joins belongs to the sequence: its
// own handle then answers like that of an ended one.
class Sequence : public Tween {
 public:
  Sequence();
  Sequence& Append(Tween tween);  // at the present end
  Sequence& Join(Tween tween);    // together with what was last appended
  Sequence& Insert(float time, Tween tween);
  Sequence& Wait(float seconds);
  Sequence& Call(Handler<> handler);  // not on the way back

 private:
  SequenceRun* OpenFor(Tween& tween) const;  // null, with a warning, once it has begun
};

namespace Tweens {
Tween Move(Ref<SceneObject> object, Vec3 to, float seconds, Axes axes = Axes::All);
Tween MoveLocal(Ref<SceneObject> object, Vec3 to, float seconds, Axes axes = Axes::All);
Tween Scale(Ref<SceneObject> object, Vec3 to, float seconds, Axes axes = Axes::All);  // its local scale
Tween Turn(Ref<SceneObject> object, Vec3 degrees, float seconds, TurnMode mode = TurnMode::Shortest);
Tween TurnLocal(Ref<SceneObject> object, Vec3 degrees, float seconds, TurnMode mode = TurnMode::Shortest);

// A push that swings out and ends exactly where it began; elasticity 0 to 1 is how far it swings to the other side.
Tween PunchPosition(Ref<SceneObject> object, Vec3 strength, float seconds, int vibrations, float elasticity);
Tween PunchRotation(Ref<SceneObject> object, Vec3 degrees, float seconds, int vibrations, float elasticity);

// Any value, handed to `set` in each step: float, Vec2, Vec3, Vec4 or Color.
template <class T>
Tween Value(T from, T to, float seconds, std::type_identity_t<Handler<T>> set);

// All on that object, or for that object, material or camera; sequences as a whole, not what they hold.
void StopAll(Ref<Object> target);
// Those that exist now; later ones run. Rewound ones go on waiting.
void PauseAll();
void ResumeAll();
}  // namespace Tweens
