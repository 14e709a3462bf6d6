// LiquidMachineSequencer: a tap of the slushie machine.
#include "game/props/metered_sequencer.h"
#include "object/type.h"

class LiquidMachineSequencer : public MeteredSequencer {};

TYPE(LiquidMachineSequencer, "Vantor.VIX.Content.SlushieMachine.LiquidMachineSequencer") {
  type.Base<MeteredSequencer>();
}
