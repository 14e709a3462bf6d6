#pragma once
// MeteredSequencer: how drinks machines pour. As long as the lever is held, more is on its way; what is on its way runs
// out at its own pace after that, and never less than a good gulp.
//
//   "LiquidMachineSequencer": { "Vfx": [{ "ParticleSystem": "Stream" }], "EmptyVfx": "Drips" }
#include "game/alchemy/liquids/liquid_dispenser_sequencer.h"
#include "game/alchemy/liquids/poured_particles.h"

class Authoring;

class MeteredSequencer : public LiquidDispenserSequencer {
  DESCRIBED;

 public:
  void StartDispensingSequence(const Liquid& liquid, Ref<ILiquidVessel> target) override;
  void StopDispensingSequence() override { _isFilling = false; }
  void UpdateDispensingSequence(const Liquid& liquid) override;
  void ChangeTarget(Ref<ILiquidVessel> target) override;

 protected:
  void OnWake() override;
  void OnStart() override { SetFlowing(false); }
  void OnUpdate() override;

  virtual void OnFlowing(float pendingFillAmount) {}  // each frame until it ends
  bool IsDispensing() const { return _isDispensing; }
  const Ref<ILiquidVessel>& Target() const { return _target; }

 private:
  struct VfxData {
    Ref<::ParticleSystem> ParticleSystem;
    bool RecolorVfx = true;  // drops of water stay clear
  };
  void Author(Authoring& authoring);
  void Tint(Color color);
  void SetFlowing(bool isFlowing);
  void Pour(float seconds);

  float _minimumFillAmount = 0.2f;
  std::vector<VfxData> _vfx;      // left out: all below
  Ref<ParticleSystem> _emptyVfx;  // one of them, which is only seen without a cup

  std::vector<PouredParticles> _streams;  // for each of them
  bool _isFilling = false, _isDispensing = false;
  Liquid _liquid;
  Ref<ILiquidVessel> _target;
  float _pendingFillAmount = 0;
};
