#pragma once
// Simulation: one physics step after another. It carries out what bodies and joints asked for.
#include <cstdint>
#include <vector>

#include "object/object.h"

class Body;
class FixedJoint;

class Simulation {
 public:
  static Simulation& Get();

  void Step();
  float Now() const { return _now; }
  uint32_t CurrentStep() const { return _step; }  // the one that runs, else the next
  void WantMove(Body& body) { _movers.push_back(body); }
  void WantBreak(FixedJoint& joint, float force) { _breaks.push_back({joint, force}); }

 private:
  struct JointBreak {
    Ref<FixedJoint> Joint;
    float Force;
  };
  void MoveBodies();
  void BreakJoints();

  float _now = 0;
  uint32_t _step = 1;
  bool _isStepping = false;
  std::vector<Ref<Body>> _movers;
  std::vector<JointBreak> _breaks;
};
