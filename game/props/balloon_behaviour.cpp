// BalloonBehaviour: each tap blows a balloon up a little further; after the last size it pops. It keeps its size.
//
//   "BalloonBehaviour": { "BalloonModel": "Model", "BalloonAnimator": "Model/Animator", "PopVfx": "effects/confetti",
//                         "PopPlace": "Model/Skin/Middle" },
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "BalloonBehaviour.OnTap" },
//            { "on": "BalloonBehaviour.Inflated", "call": "AnimatorHandler.SetTrigger", "with": "Grow" }]
//
// It only bumps the model; how large a size is says the animator, on a child of that.
#include <algorithm>

#include "animation/animator.h"
#include "animation/tween.h"
#include "assets/template.h"
#include "game/core/services/generic_data.h"
#include "game/core/time/timer.h"
#include "game/scene/triggers/reactable_events.h"
#include "game/visuals/particles/passing_effect.h"
#include "object/log.h"
#include "object/type.h"

class BalloonBehaviour : public Component, public IGenericDataReceiver {
  DESCRIBED;

 public:
  void OnTap();
  void SetBalloonAttachedStatus(bool isAttached);

  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override { _data = std::move(data); }
  void DataOutOfScope() override { Save(IsAttachedSaveKey, _isAttached); }

 protected:
  void OnWake() override { _popDelayTimer.Completed.Add(this, &BalloonBehaviour::Pop); }
  void OnEnabled() override;
  void OnDisabled() override { _inflationSequence.Finish(); }

 private:
  enum InflationLevel : int32_t { Low, Mid, High };
  static constexpr const char *InflationLevelSaveKey = "InflationLevel", *IsAttachedSaveKey = "IsAttached";

  void Bump();
  void Pop();
  template <class T>
  void Save(const char* key, T value) {
    if (_data) _data->Set(key, value);
  }

  Ref<SceneObject> _balloonModel;
  Ref<Animator> _balloonAnimator;
  std::vector<std::string> _balloonIdleTriggers, _balloonAttachedTriggers;  // one for each level
  float _growDuration = 0.8f, _shrinkDuration = 0.2f;                       // seconds
  Ease _growEase = Ease::Linear, _shrinkEase = Ease::Linear;
  float _overshoot = 1.1f;
  Handle<Template> _popVfx;
  Ref<SceneObject> _popPlace;
  float _popDelay = 0.4f;  // seconds from the last tap
  Handle<ScriptableReactableEvent> _reactionEvent;
  Event<> _inflated, _popped;

  int32_t _inflation = Low;
  bool _isAttached = false;
  Sequence _inflationSequence;
  AutoTimer _popDelayTimer{this, 0.4f};
  std::shared_ptr<IGenericData> _data;
};

TYPE(BalloonBehaviour, "Vantor.VIX.Content.Balloon.BalloonBehaviour") {
  type.Base<Component>();
  type.Field("BalloonModel", &BalloonBehaviour::_balloonModel);
  type.Field("BalloonAnimator", &BalloonBehaviour::_balloonAnimator);
  type.Field("BalloonIdleTriggers", &BalloonBehaviour::_balloonIdleTriggers);
  type.Field("BalloonAttachedTriggers", &BalloonBehaviour::_balloonAttachedTriggers);
  type.Field("GrowDuration", &BalloonBehaviour::_growDuration).NonNegative();
  type.Field("GrowEase", &BalloonBehaviour::_growEase);
  type.Field("ShrinkDuration", &BalloonBehaviour::_shrinkDuration).NonNegative();
  type.Field("ShrinkEase", &BalloonBehaviour::_shrinkEase);
  type.Field("Overshoot", &BalloonBehaviour::_overshoot);
  type.Field("PopVfx", &BalloonBehaviour::_popVfx);
  type.Field("PopPlace", &BalloonBehaviour::_popPlace);
  type.Field("PopDelay", &BalloonBehaviour::_popDelay).NonNegative();
  type.Field("ReactionEvent", &BalloonBehaviour::_reactionEvent);
  type.Event("Inflated", &BalloonBehaviour::_inflated);
  type.Event("Popped", &BalloonBehaviour::_popped);
  type.Method("OnTap", &BalloonBehaviour::OnTap);
  type.Method("SetBalloonAttachedStatus", &BalloonBehaviour::SetBalloonAttachedStatus);
}

void BalloonBehaviour::OnEnabled() {
  _inflation = _data ? std::clamp<int32_t>(_data->Get<int32_t>(InflationLevelSaveKey), Low, High) : Low;
  _isAttached = _data && _data->Get<bool>(IsAttachedSaveKey);
  const auto& triggers = _isAttached ? _balloonAttachedTriggers : _balloonIdleTriggers;
  if (_balloonAnimator && size_t(_inflation) < triggers.size())
    _balloonAnimator->SetTrigger(triggers[size_t(_inflation)]);
}

void BalloonBehaviour::OnTap() {
  if (_inflationSequence.IsPlaying()) return;
  Bump();
  if (_inflation == High) {
    _popDelayTimer.SetDuration(_popDelay);
    _popDelayTimer.Start();
  } else {
    Save(InflationLevelSaveKey, ++_inflation);
  }
  _inflated();
}

void BalloonBehaviour::Bump() {
  if (!_balloonModel) return Log::Error("No transform to tween.", this);
  _inflationSequence = Sequence();
  _inflationSequence.Append(Tweens::Scale(_balloonModel, Vec3(_overshoot), _growDuration).With(_growEase))
      .Append(Tweens::Scale(_balloonModel, Vec3(1), _shrinkDuration).With(_shrinkEase))
      .For(this);
}

void BalloonBehaviour::Pop() {
  const Vec3 place = _balloonModel ? _balloonModel->Position() : OwnObject().Position();
  ShowPassingEffect(_popVfx, _popPlace ? _popPlace->Position() : place);
  if (_reactionEvent) _reactionEvent->SendEvent(place, {});
  _popped();
}

void BalloonBehaviour::SetBalloonAttachedStatus(bool isAttached) {
  if (!_balloonAnimator) return Log::Error("Balloon animator is null, this shouldn't happened", this);
  _balloonAnimator->SetBool("IsAttached", isAttached);
  _isAttached = isAttached;
  Save(IsAttachedSaveKey, _isAttached);
}
