#pragma once
// LiquidDispenserSequencer: how one kind of tap, jug or machine pours: its movements, its stream, and how much flows
// when. A LiquidDispenser starts and stops it.
#include "game/alchemy/liquids/liquid.h"
#include "object/event.h"
#include "scene/component.h"

class LiquidDispenserSequencer : public Component {
 public:
  Event<> OnSequenceStarted, OnSequenceStopped;

  virtual void StartDispensingSequence(const Liquid& liquid, Ref<ILiquidVessel> target) = 0;  // target: may be none
  virtual void StopDispensingSequence() = 0;
  virtual void UpdateDispensingSequence(const Liquid& liquid) = 0;  // the dispenser has got another one
  virtual void ChangeTarget(Ref<ILiquidVessel> target) {}           // a vessel came or was taken away: then it is none
};
