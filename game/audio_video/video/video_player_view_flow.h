#pragma once
// How film screens ask the flow. It drops what it is asked while it changes screens, and films end at any moment: wait
// UntilInFront.
#include <string>

#include "game/ui/flow/flow_parameters.h"
#include "loop/routine.h"

class View;

namespace VideoPlayerViewFlow {
RoutineWait UntilInFront(const View& view);  // nothing covers or changes it
// False: nothing will come of it. An empty key asks for nothing.
bool TriggerAction(const std::string& actionKey, const FlowParameters& parameters);
}  // namespace VideoPlayerViewFlow
