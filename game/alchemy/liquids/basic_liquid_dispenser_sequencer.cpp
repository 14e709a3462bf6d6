// BasicLiquidDispenserSequencer: a tap. Each start pours once, for two seconds, whether a cup stands there or not.
#include "animation/tween.h"
#include "authored/authoring.h"
#include "game/alchemy/liquids/liquid_dispenser_sequencer.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/particles.h"

class BasicLiquidDispenserSequencer : public LiquidDispenserSequencer {
  DESCRIBED;

 public:
  void StartDispensingSequence(const Liquid& liquid, Ref<ILiquidVessel> target) override {
    if (_isFilling) return;
    _isFilling = true;
    _timeAccumulator = 0;
    Show(_vfx, liquid);
    TurnLever();
    if (target) {
      target->Fill(liquid, _fillAmount, false);
    } else {
      Show(_emptyVfx, liquid);
    }
    OnSequenceStarted();
  }
  void StopDispensingSequence() override {}  // it always runs to its end
  void UpdateDispensingSequence(const Liquid&) override {}

 protected:
  void OnUpdate() override {
    if (!_isFilling) return;
    _timeAccumulator += Time::Delta();
    if (_timeAccumulator < DispensingTime) return;
    _isFilling = false;
    if (_vfx) _vfx->Stop();
    if (_emptyVfx) _emptyVfx->Stop();
    OnSequenceStopped();
  }
  void OnDestroyed() override { _leverTurn.Stop(); }

 private:
  static constexpr float DispensingTime = 2;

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
  float _timeAccumulator = 0;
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
