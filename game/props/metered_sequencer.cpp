#include "game/props/metered_sequencer.h"

#include "authored/authoring.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/particles/particles.h"

TYPE(MeteredSequencer::VfxData, "Vantor.VIX.Content.MeteredSequencer.VfxData") {
  type.Field("ParticleSystem", &MeteredSequencer::VfxData::ParticleSystem);
  type.Field("RecolorVfx", &MeteredSequencer::VfxData::RecolorVfx);
}
TYPE(MeteredSequencer, "Vantor.VIX.Content.MeteredSequencer") {
  type.Base<LiquidDispenserSequencer>();
  type.Field("MinimumFillAmount", &MeteredSequencer::_minimumFillAmount).NonNegative();
  type.Field("Vfx", &MeteredSequencer::_vfx);
  type.Field("EmptyVfx", &MeteredSequencer::_emptyVfx);
  type.Authoring(&MeteredSequencer::Author);
}

namespace {
// Of a cup, a second: what a held lever sends on its way, and what arrives. A tap gives the same on any device: nothing
// here counts in steps.
constexpr float DispensingRate = 0.3f, FlowRate = 0.25f;
}  // namespace

void MeteredSequencer::Author(Authoring& authoring) {
  if (authoring.IsGiven("Vfx")) return;
  for (const Ref<ParticleSystem>& vfx : GetAllBelow<ParticleSystem>(Inactive::Include)) _vfx.push_back({vfx});
}

void MeteredSequencer::OnWake() {
  for (const VfxData& vfx : _vfx)
    _streams.push_back(vfx.ParticleSystem ? PouredParticles(vfx.ParticleSystem) : PouredParticles());
}

void MeteredSequencer::SetFlowing(bool isFlowing) {
  for (PouredParticles& stream : _streams) stream.SetFlowing(isFlowing && !(_target && stream.System == _emptyVfx));
}

void MeteredSequencer::StartDispensingSequence(const Liquid& liquid, Ref<ILiquidVessel> target) {
  if (_isFilling || _isDispensing) return;
  _isFilling = _isDispensing = true;
  _liquid = liquid;
  _target = target;
  _pendingFillAmount = _minimumFillAmount;
  Tint(liquid.Color());
  SetFlowing(true);
  OnSequenceStarted();
}

void MeteredSequencer::UpdateDispensingSequence(const Liquid& liquid) {
  _liquid = liquid;
  Tint(liquid.Color());
}

void MeteredSequencer::Tint(Color color) {
  for (size_t i = 0; i < _streams.size(); ++i)
    if (_vfx[i].RecolorVfx) _streams[i].Tint(color);
}

// What is still to come runs into it, or past.
void MeteredSequencer::ChangeTarget(Ref<ILiquidVessel> target) {
  if (!_isDispensing) return;
  _target = target;
  SetFlowing(true);
}

void MeteredSequencer::OnUpdate() {
  if (!_isFilling && !_isDispensing) return;
  const float seconds = Time::Delta();
  if (_isFilling) _pendingFillAmount += DispensingRate * seconds;
  Pour(seconds);
  if (_pendingFillAmount > 0) return OnFlowing(_pendingFillAmount);
  if (!_isDispensing) return;
  _isDispensing = false;
  _target = {};
  SetFlowing(false);
  OnSequenceStopped();
}

void MeteredSequencer::Pour(float seconds) {
  const float step = std::min(_pendingFillAmount, FlowRate * seconds);
  _pendingFillAmount = glm::clamp(_pendingFillAmount - step, 0.0f, 1.0f);
  if (_target) _target->Fill(_liquid, step, false);
}
