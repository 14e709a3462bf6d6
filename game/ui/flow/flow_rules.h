#pragma once
// What a change of screens does to those that are open, as plain questions over their keys, the lowest first.
#include <string>
#include <string_view>
#include <vector>

#include "game/ui/flow/flow_definitions.h"

namespace FlowRules {
using Keys = std::vector<std::string>;

struct Leaving {
  std::vector<int> Closing;  // these are asked to close, in this order
  bool LosesFocus = false;   // or the top one to lose focus
};
// With neither, the change begins at once.
Leaving WhoLeaves(const Keys& open, const ActionNode& action);

// How many of them stay when `target` is opened.
int HowManyStay(const Keys& open, const ActionNode& action, std::string_view target);

float PopupDepth(const FlowDepths& depths, int openViews);
float OverlayDepth(const FlowDepths& depths, const ViewNode* target, float topDepth);
}  // namespace FlowRules
