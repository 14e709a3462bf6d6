// PulseHint: an animator's pulse over a button.
//
//   "PulseHint": { "ButtonRectTransform": "../Confirm", "Animator": "Ring", "StartTrigger": "Pulse",
//                  "HintCompleteScriptableEvent": "UI/Hints/Pulsed" }
#include "canvas/canvas_rect.h"
#include "game/dollhouse/hints/tutorial_hint.h"
#include "game/visuals/animators/animator_behaviour.h"
#include "object/type.h"

class PulseHint : public Component, public ITutorialHint {
  DESCRIBED;

 public:
  Ref<SceneObject> HintTransform() const override { return OwnObject(); }
  const std::string& ID() const override { return _id; }
  void Play() override {
    SceneObject& pulse = _animator->OwnObject();
    if (_buttonRectTransform) {
      const Vec3 button = _buttonRectTransform->OwnObject().Position();
      pulse.SetPosition({button.x, button.y, pulse.Position().z});
    }
    pulse.SetActive(true);
    _animator->SetTrigger(_startTrigger);
    Listen(true);
  }
  void Stop(bool) override {
    if (_animator) {
      _animator->OwnObject().SetActive(false);
      if (!_endTrigger.empty()) _animator->SetTrigger(_endTrigger);  // for when it is seen again
    }
    Listen(false);
  }

 private:
  void Listen(bool listens) {
    if (!_hintCompleteScriptableEvent) return;
    _hintCompleteScriptableEvent->Invoked.Remove(this, &PulseHint::OnAnimatorState);
    if (listens) _hintCompleteScriptableEvent->Invoked.Add(this, &PulseHint::OnAnimatorState);
  }
  void OnAnimatorState(const AnimatorStateEventArgs& state) {
    if (state.Animator != _animator) return;
    Listen(false);
    HintCompleted(this);
  }

  std::string _id;
  Ref<CanvasRect> _buttonRectTransform;
  Ref<Animator> _animator;
  std::string _startTrigger, _endTrigger;
  Handle<ScriptableAnimatorStateEvent> _hintCompleteScriptableEvent;  // raised by the state that ends a pulse
};

TYPE(PulseHint, "Vantor.VIX.Hints.PulseHint") {
  type.Base<Component>();
  type.Field("ID", &PulseHint::_id);
  type.Field("ButtonRectTransform", &PulseHint::_buttonRectTransform);
  type.Field("Animator", &PulseHint::_animator);
  type.Field("StartTrigger", &PulseHint::_startTrigger);
  type.Field("EndTrigger", &PulseHint::_endTrigger);
  type.Field("HintCompleteScriptableEvent", &PulseHint::_hintCompleteScriptableEvent);
}
