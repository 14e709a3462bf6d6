#pragma once
// One layer of an animator on its way through its states.
//
// A step goes from change to change, however long it is, and asks all conditions anew after each: a few long steps do
// the same as many short ones.
#include "animation/animator_reports.h"
#include "animation/animator_values.h"
#include "animation/layer_mix.h"

class LayerPlayer {
 public:
  float Weight = 1;

  // What all layers of an animator share.
  struct Shared {
    const ControllerGraph& Graph;
    const ClipSet& Clips;
    AnimatorValues& Values;
    AnimatorReports& Reports;
  };

  // What Play and CrossFade ask for; carried out in the next step.
  struct Order {
    int State = 0;
    float Time = 0, Fade = 0;
  };
  void Give(const Order& order) { _order = order; }
  void ForgetPicture() { _picture.reset(); }  // the clips are others now
  void BackToStart() { *this = LayerPlayer(Weight); }

  void Step(const Shared& shared, int layer, float seconds);
  bool HasClip(const ControllerGraph& graph, int layer) const;  // or a picture of some
  void MixInto(LayerMix& mix, const Shared& shared, int layer) const;
  AnimatorReports::Standing StandingOf(const Shared& shared, int layer) const;

  template <class F>
  void ForEachPlaying(F&& visit) const {  // by the state's index in the layer
    if (_current.State >= 0) visit(_current.State);
    if (_next.State >= 0) visit(_next.State);
  }

  explicit LayerPlayer(float weight = 1) : Weight(weight) {}

 private:
  using Graph = ControllerGraph;
  struct Playing {
    int State = -1;
    double Time = 0, Start = 0;  // loops
    bool IsNew = true;           // its first moment still has to pass
  };
  struct Due {
    const Graph::Transition* Way = nullptr;
    double After = 0;  // seconds
    double Time = 0;   // of the state that it leaves, then
  };
  class Walk;

  Playing _current, _next;  // next: while a transition leads there
  double _fade = 0, _faded = 0;
  std::optional<Order> _order;
  std::optional<LayerMix> _picture;  // shown when a transition was broken off; stands for the current state
};
