// BasicDraggableLiquidDispenserSequencer: a jug that pours while it is held over a vessel: its model flies to the
// opening, tilts, and comes back to the finger afterwards.
#include "animation/tween.h"
#include "authored/authoring.h"
#include "game/alchemy/liquids/liquid_dispenser_sequencer.h"
#include "game/alchemy/liquids/poured_particles.h"
#include "game/core/time/timer.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/particles/particles.h"

class BasicDraggableLiquidDispenserSequencer : public LiquidDispenserSequencer {
  DESCRIBED;

 public:
  void StartDispensingSequence(const Liquid& liquid, Ref<ILiquidVessel> target) override {
    if (!target) return;
    if (_isAnimating && target == _target) return PourFor(_maxPourDuration - _flightTime);
    End();
    _isAnimating = true;
    _liquid = liquid;
    _target = target;
    _timeAccumulator = _flightTime = 0;
    _return.Stop();
    _start = _visualContainer->WorldPose();
    for (PouredParticles& part : _pour) part.Tint(liquid.Color());
    if (_pourVfx) _pourVfx->Play();
    PourFor(_maxPourDuration);
    OnSequenceStarted();
  }

  // One gulp at least: who lets go at once has poured, too.
  void StopDispensingSequence() override {
    if (_flightTime >= Gulp) return End();
    if (_isAnimating) PourFor(Gulp - _flightTime);
  }

  void UpdateDispensingSequence(const Liquid&) override {}

 protected:
  void OnWake() override {
    _timer.Completed.Add(this, &BasicDraggableLiquidDispenserSequencer::End);
    if (!_pourVfx) return;
    for (const Ref<ParticleSystem>& part : _pourVfx->GetAllBelow<ParticleSystem>(Inactive::Include))
      _pour.emplace_back(part);
  }

  void OnUpdate() override {
    if (!_isAnimating || !_liquid.HasIngredient() || !_target) return;
    _timeAccumulator += Time::Delta();
    if (_timeAccumulator < DispensingFrequency) return;
    _timeAccumulator -= DispensingFrequency;
    _target->Fill(_liquid, DispensingAmount, false);
  }

  // The finger moves the jug on; its model stays at the vessel. It remains a part of the jug, and goes with it.
  void OnLateUpdate() override {
    if (!_isAnimating) return;
    if (!_target) return End();
    _flightTime += Time::Delta();
    const float share = glm::clamp(_flightTime / AnimationDuration, 0.0f, 1.0f), eased = share * (2 - share);
    const Vec3 place = _target->OpeningMarker()->Position() + _pourOffset;
    _visualContainer->SetPosition(glm::mix(_start.Position, place, eased));
    _visualContainer->SetRotation(glm::slerp(_start.Rotation, FromAngles(_pourRotation), eased));
  }

  void OnDisabled() override {
    End();
    _return.Finish();
  }
  void OnDestroyed() override { _timer.Dispose(); }

 private:
  static constexpr float AnimationDuration = 0.3f, DispensingFrequency = 0.1f;
  static constexpr float DispensingAmount = 0.06f, Gulp = 0.8f;  // half a glass

  void PourFor(float seconds) {
    _timer.SetDuration(std::max(seconds, 0.0f));
    _timer.Start();
  }

  void End() {
    if (!_isAnimating) return;
    _isAnimating = false;
    _target = {};
    _timer.Stop();
    _return = Sequence()
                  .Append(Tweens::MoveLocal(_visualContainer, {}, AnimationDuration))
                  .Join(Tweens::TurnLocal(_visualContainer, {}, AnimationDuration));
    if (_pourVfx) _pourVfx->Stop();
    OnSequenceStopped();
  }

  void Author(Authoring& authoring) {
    if (!_visualContainer) authoring.Mistake("VisualContainer", "the model that flies to the vessel is missing");
    if (!_pourVfx) return;
    for (const Ref<ParticleSystem>& part : _pourVfx->GetAllBelow<ParticleSystem>(Inactive::Include))
      part->PlayOnActivation = false;
  }

  Ref<SceneObject> _visualContainer;
  Ref<ParticleSystem> _pourVfx;  // with those below it
  Vec3 _pourOffset;              // of the model, from the opening, in the world
  Vec3 _pourRotation{0, 0, -45};
  float _maxPourDuration = 5;

  AutoTimer _timer{this};
  std::vector<PouredParticles> _pour;
  bool _isAnimating = false;
  Liquid _liquid;
  Ref<ILiquidVessel> _target;
  float _timeAccumulator = 0, _flightTime = 0;
  Pose _start;
  Tween _return;
};

TYPE(BasicDraggableLiquidDispenserSequencer, "Vantor.VIX.Liquids.BasicDraggableLiquidDispenserSequencer") {
  type.Base<LiquidDispenserSequencer>();
  type.Field("VisualContainer", &BasicDraggableLiquidDispenserSequencer::_visualContainer);
  type.Field("PourVfx", &BasicDraggableLiquidDispenserSequencer::_pourVfx);
  type.Field("PourOffset", &BasicDraggableLiquidDispenserSequencer::_pourOffset);
  type.Field("PourRotation", &BasicDraggableLiquidDispenserSequencer::_pourRotation);
  type.Field("MaxPourDuration", &BasicDraggableLiquidDispenserSequencer::_maxPourDuration).NonNegative();
  type.Authoring(&BasicDraggableLiquidDispenserSequencer::Author);
}
