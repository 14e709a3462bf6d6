// EyesCorrection: draws a doll's eyes back to where they rest, as far as what it plays asks for: a doll that tilts its
// head in a break still looks at the child. Stands beside the animator of its body; clips raise the events.
//
//   "EyesCorrection": { "Events": { "StartEyeBlendHeadTilt": "dolls/events/StartEyeBlendHeadTilt" },
//                       "BlendingParameters": { "HeadTilt": 0.5 } }       // half the way
#include <algorithm>

#include "animation/animator.h"
#include "animation/tween.h"
#include "authored/authoring.h"
#include "game/visuals/animators/animator_behaviour.h"
#include "object/type.h"

// The events only choose a strength, a tween carries _blend there, and each late update applies it
// to the pose that the clips have just written. As that pose is new in each frame, the shares do
// not add up from one frame to the next.
class EyesCorrection : public Component {
  DESCRIBED;

 public:
  struct Events {
    Handle<ScriptableAnimatorStateEvent> StartEyeBlendDefault, StartEyeBlendHeadTilt, StartEyeBlendIdle, StopEyeBlend;
  };
  struct BlendingParameters {  // 0: as the clips have them; 1: at rest
    float Default = 0, HeadTilt = 0, Idle = 0;
  };
  // The resting pose of one eye, relative to its parent.
  struct CorrectionValues {
    Vec3 Position;
    Quat Rotation;
  };

 protected:
  void OnStart() override {
    // Set at once and without a tween, so the doll starts with its default correction before any
    // event comes.
    _blend = _blendingParameters.Default;
    Hear(_events.StartEyeBlendDefault, [this] { BlendTo(_blendingParameters.Default); });
    Hear(_events.StartEyeBlendHeadTilt, [this] { BlendTo(_blendingParameters.HeadTilt); });
    // The only blend that gives way while the animator's Attached is above 0.5.
    Hear(_events.StartEyeBlendIdle, [this] { BlendTo(_blendingParameters.Idle, true); });
    Hear(_events.StopEyeBlend, [this] { BlendTo(0); });
  }
  // The tween writes into this object, so it must not outlive it.
  void OnDestroyed() override { _blendTween.Stop(); }

  // Each frame the clips write the bones anew.
  void OnLateUpdate() override {
    if (_blend <= 0 || !_animator) return;
    // Only the correction is left out here. _blend keeps its value, so the eyes are drawn back
    // again as soon as Attached falls.
    if (_isIdleBlend && _animator->GetFloat("Attached") > 0.5f) return;
    Correct(_leftEye, _leftEyeCorrection);
    Correct(_rightEye, _rightEyeCorrection);
  }

 private:
  // All dolls share the events.
  template <class F>
  void Hear(const Handle<ScriptableAnimatorStateEvent>& event, F answer) {
    // An event that is not assigned is left out, and its blend is then never started.
    if (!event) return;
    event->Invoked.Add(this, [this, answer](const AnimatorStateEventArgs& arguments) {
      // Without this, a clip of one doll would move the eyes of the others. The animator is
      // compared when the event comes, not when the listener is added.
      if (arguments.Animator == _animator) answer();
    });
  }
  void BlendTo(float strength, bool isIdle = false) {
    constexpr float Seconds = 0.25f;
    // Changes at once, while the strength takes its quarter of a second: after an idle blend,
    // Attached no longer matters even during the fade.
    _isIdleBlend = isIdle;
    _blendTween.Stop();
    // Starts from the present value, not from the last goal. If the way from 0 to 0.5 is broken
    // off at 0.2, the next blend leaves from 0.2 and the eyes do not jump.
    _blendTween = Tweens::Value(_blend, strength, Seconds, {this, [this](float blend) { _blend = blend; }});
  }
  void Correct(const Ref<SceneObject>& eye, const CorrectionValues& rest) const {
    if (!eye) return;
    // An authored strength above 1 would carry the eye past its rest. Those of 0 or less do not
    // get here, as OnLateUpdate returns before.
    const float share = std::min(_blend, 1.0f);
    // At a share of 0.5, an eye that the clip puts at x 0.02 and that rests at 0 comes to 0.01.
    eye->SetLocalPosition(glm::mix(eye->LocalPosition(), rest.Position, share));
    eye->SetLocalRotation(glm::slerp(eye->LocalRotation(), rest.Rotation, share));
  }
  void Author(Authoring& authoring) {
    // The path counts from the object that this stands on, so the skeleton has to lie directly
    // below it under these names.
    const std::string head = "Root_skn/Spine_01_skn/Spine_02_skn/Spine_03_skn/Neck_skn/Head_skn/";
    authoring.Default(_animator, GetComponent<Animator>());
    authoring.Default(_leftEye, OwnObject().Find(head + "Eye_L_skn"));
    authoring.Default(_rightEye, OwnObject().Find(head + "Eye_R_skn"));
    const auto rest = [](const Ref<SceneObject>& eye) {
      // Reads the pose that the eye has during authoring, so the doll must be in its resting pose
      // then. Without an eye the values stay empty, and Correct skips that eye.
      return eye ? CorrectionValues{eye->LocalPosition(), eye->LocalRotation()} : CorrectionValues();
    };
    // Comes after the eyes have been filled in, since rest() reads their poses.
    authoring.Default(_leftEyeCorrection, rest(_leftEye));
    authoring.Default(_rightEyeCorrection, rest(_rightEye));
  }

  Events _events;
  Ref<Animator> _animator;
  Ref<SceneObject> _leftEye, _rightEye;
  BlendingParameters _blendingParameters;
  CorrectionValues _leftEyeCorrection, _rightEyeCorrection;

  float _blend = 0;
  Tween _blendTween;
  bool _isIdleBlend = false;
};

TYPE(EyesCorrection::Events, "Vantor.VIX.Characters.EyesCorrection.Events") {
  type.Field("StartEyeBlendDefault", &EyesCorrection::Events::StartEyeBlendDefault);
  type.Field("StartEyeBlendHeadTilt", &EyesCorrection::Events::StartEyeBlendHeadTilt);
  type.Field("StartEyeBlendIdle", &EyesCorrection::Events::StartEyeBlendIdle);
  type.Field("StopEyeBlend", &EyesCorrection::Events::StopEyeBlend);
}
TYPE(EyesCorrection::BlendingParameters, "Vantor.VIX.Characters.EyesCorrection.BlendingParameters") {
  type.Field("Default", &EyesCorrection::BlendingParameters::Default);
  type.Field("HeadTilt", &EyesCorrection::BlendingParameters::HeadTilt);
  type.Field("Idle", &EyesCorrection::BlendingParameters::Idle);
}
TYPE(EyesCorrection::CorrectionValues, "Vantor.VIX.Characters.EyesCorrection.CorrectionValues") {
  type.Field("Position", &EyesCorrection::CorrectionValues::Position);
  type.Field("Rotation", &EyesCorrection::CorrectionValues::Rotation);
}
TYPE(EyesCorrection, "Vantor.VIX.Characters.EyesCorrection") {
  type.Base<Component>();
  type.Order(-6);  // before the doll turns head and eyes towards something
  type.Field("Events", &EyesCorrection::_events);
  type.Field("Animator", &EyesCorrection::_animator);
  type.Field("LeftEye", &EyesCorrection::_leftEye);
  type.Field("RightEye", &EyesCorrection::_rightEye);
  type.Field("BlendingParameters", &EyesCorrection::_blendingParameters);
  type.Field("LeftEyeCorrection", &EyesCorrection::_leftEyeCorrection);
  type.Field("RightEyeCorrection", &EyesCorrection::_rightEyeCorrection);
  type.Authoring(&EyesCorrection::Author);
}
