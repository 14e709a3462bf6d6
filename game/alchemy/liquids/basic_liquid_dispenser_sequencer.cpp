// BasicLiquidDispenserSequencer: a tap. Each start pours once, for two seconds, whether a cup stands there or not.
#include "animation/tween.h"
#include "authored/authoring.h"
#include "game/alchemy/liquids/liquid_dispenser_sequencer.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/particles/particles.h"

class BasicLiquidDispenserSequencer : public LiquidDispenserSequencer {
  DESCRIBED;

 public:
  void StartDispensingSequence(const Liquid& liquid, Ref<ILiquidVessel> target) override {
    if (_isFilling) return;
    _isFilling = true;
    _timeAccumulator = 0;
    Show(_vfx, liquid);
    TurnLever();
    _liquid = liquid;
    _target = target;
    _pendingFillAmount = _fillAmount;
    if (!target) Show(_emptyVfx, liquid);
    OnSequenceStarted();
  }
  void StopDispensingSequence() override {}  // it always runs to its end
  void UpdateDispensingSequence(const Liquid&) override {}
  void ChangeTarget(Ref<ILiquidVessel> target) override {
    if (!_isFilling) return;
    _target = target;
    if (!target) return Show(_emptyVfx, _liquid);  // the rest runs past
    if (_emptyVfx) _emptyVfx->Stop();
  }

 protected:
  void OnUpdate() override {
    if (!_isFilling) return;
    const float step = std::min(_pendingFillAmount, _fillAmount * Time::Delta() / PouringTime);
    _pendingFillAmount -= step;
    if (_target && step > 0) _target->Fill(_liquid, step, false);
    _timeAccumulator += Time::Delta();
    if (_timeAccumulator < DispensingTime) return;
    _isFilling = false;
    _target = {};
    if (_vfx) _vfx->Stop();
    if (_emptyVfx) _emptyVfx->Stop();
    OnSequenceStopped();
  }
  void OnDestroyed() override { _leverTurn.Stop(); }

 private:
  static constexpr float DispensingTime = 2, PouringTime = 1.6f;  // before the last drops

  void Author(Authoring& authoring) {
    authoring.Default(_vfx, GetBelow<ParticleSystem>(Inactive::Include));
    for (const Ref<ParticleSystem>& vfx : {_vfx, _emptyVfx})
      if (vfx) vfx->PlayOnActivation = false;
  }
  static void Show(const Ref<ParticleSystem>& vfx, const Liquid& liquid) {
    if (!vfx) return;
    vfx->StartColor = ParticleColor::Of(liquid.Color());
    vfx->Play();
  }
  void TurnLever() {
    if (!_lever) return;
    _leverTurn.Stop();
    _leverTurn = Sequence()
                     .Append(Tweens::TurnLocal(_lever, _leverTargetRotation, 1, TurnMode::Full))
                     .Append(Tweens::TurnLocal(_lever, {}, 1, TurnMode::Full));
  }

  float _fillAmount = 0.2f;
  Ref<ParticleSystem> _vfx, _emptyVfx;  // the second one: nothing stands under it
  Ref<SceneObject> _lever;
  Vec3 _leverTargetRotation;

  bool _isFilling = false;
  Liquid _liquid;
  Ref<ILiquidVessel> _target;
  float _timeAccumulator = 0, _pendingFillAmount = 0;
  Tween _leverTurn;
};

TYPE(BasicLiquidDispenserSequencer, "Vantor.VIX.Liquids.BasicLiquidDispenserSequencer") {
  type.Base<LiquidDispenserSequencer>();
  type.Field("FillAmount", &BasicLiquidDispenserSequencer::_fillAmount).NonNegative();
  type.Field("Vfx", &BasicLiquidDispenserSequencer::_vfx);
  type.Field("EmptyVfx", &BasicLiquidDispenserSequencer::_emptyVfx);
  type.Field("Lever", &BasicLiquidDispenserSequencer::_lever);
  type.Field("LeverTargetRotation", &BasicLiquidDispenserSequencer::_leverTargetRotation);
  type.Authoring(&BasicLiquidDispenserSequencer::Author);
}
