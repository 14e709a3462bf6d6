#pragma once
// The parameters of one animator.
#include "animation/controller_graph.h"

class AnimatorValues {
 public:
  // Parameters of the same name and kind keep their values.
  void SetGraph(Controller::Graph graph);

  void Set(int parameter, double value) { _values[size_t(parameter)] = value; }
  double Get(int parameter) const { return _values[size_t(parameter)]; }
  double GetOr(int parameter, double otherwise) const { return parameter < 0 ? otherwise : Get(parameter); }
  void ClearTriggers();

  // A trigger serves each layer once in a step, and is gone after it.
  void BeginLayer() { _usedByLayer.assign(_values.size(), false); }
  bool Holds(const std::vector<ControllerGraph::Condition>& conditions) const;
  void Use(const std::vector<ControllerGraph::Condition>& conditions);
  void EndStep();

 private:
  bool IsTrigger(size_t parameter) const { return _graph->Parameters[parameter].Kind == ParameterKind::Trigger; }

  Controller::Graph _graph;
  std::vector<double> _values;
  std::vector<uint8_t> _usedByLayer, _used;
  bool _hasUsed = false;
};
