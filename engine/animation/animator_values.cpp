/*
 * Holds one number for each parameter of a graph and checks lists of conditions against them.
 * BeginLayer must come before Holds and Use, as it sizes and wipes the marks they share for one
 * layer. Use also sets marks that outlast the layer, and EndStep turns those triggers to 0, so a
 * later layer in the same step still finds them on.
 */
#include "animation/animator_values.h"

#include <algorithm>

void AnimatorValues::SetGraph(Controller::Graph graph) {
  std::vector<double> values;
  for (const ControllerGraph::Parameter& parameter : graph->Parameters) {
    // The old graph and values are both read here, so they are replaced only after the loop. A
    // parameter that is new or has changed its kind starts with the new graph's value.
    const int known = _graph ? _graph->FindParameter(parameter.Id) : -1;
    const bool isSame = known >= 0 && _graph->Parameters[size_t(known)].Kind == parameter.Kind;
    values.push_back(isSame ? Get(known) : parameter.Value);
  }
  _graph = std::move(graph);
  _values = std::move(values);
  _used.assign(_values.size(), false);
}

void AnimatorValues::ClearTriggers() {
  for (size_t i = 0; i < _values.size(); ++i)
    if (IsTrigger(i)) _values[i] = 0;
}

bool AnimatorValues::Holds(const std::vector<ControllerGraph::Condition>& conditions) const {
  using Test = ControllerGraph::Condition::Test;
  // An empty list holds.
  return std::all_of(conditions.begin(), conditions.end(), [&](const ControllerGraph::Condition& condition) {
    const double value = Get(condition.Parameter);
    switch (condition.What) {
      // Use leaves the value as it is until EndStep, so the layer's mark is what stops a second
      // use.
      case Test::IsOn: return value != 0 && !_usedByLayer[size_t(condition.Parameter)];
      case Test::IsOff: return value == 0;
      case Test::Less: return value < condition.Value;
      case Test::AtMost: return value <= condition.Value;
      case Test::Equal: return value == condition.Value;
      case Test::Different: return value != condition.Value;
      case Test::AtLeast: return value >= condition.Value;
      case Test::More: return value > condition.Value;
    }
    return false;
  });
}

void AnimatorValues::Use(const std::vector<ControllerGraph::Condition>& conditions) {
  for (const ControllerGraph::Condition& condition : conditions) {
    const auto parameter = size_t(condition.Parameter);
    if (!IsTrigger(parameter)) continue;
    _used[parameter] = _usedByLayer[parameter] = true;
    _hasUsed = true;
  }
}

void AnimatorValues::EndStep() {
  if (!std::exchange(_hasUsed, false)) return;
  for (size_t i = 0; i < _values.size(); ++i)
    if (std::exchange(_used[i], false)) _values[i] = 0;
}
