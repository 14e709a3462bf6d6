/*
 * Plays a controller's graph: parameters and requested states are stored at once, and a step lets
 * the layers use them, mixes their clips into one pose and writes it through a puppet. Step only
 * queues what has happened; TellReports and TellMoved hand it to the behaviours later, and
 * SolveRigs corrects the pose last. In a frame the animation steps call these in turn, while
 * Advance runs them inside one call. The graph decides states and behaviours, the plan the clips,
 * so clips can change while the states go on.
 */
#include "animation/animator.h"

#include <cmath>
#include <set>

#include "animation/animation_steps.h"
#include "animation/layer_player.h"
#include "animation/puppet.h"
#include "animation/rig.h"
#include "animation/state_behaviour.h"
#include "object/log.h"
#include "object/type.h"

TYPE(Animator, "Vantor.Engine.Animator") {
  type.Base<Component>();
  type.Field("Controller", &Animator::GetController, &Animator::SetController);
  type.Field("KeepStateWhenInactive", &Animator::KeepStateWhenInactive);
  type.Field("LogWarnings", &Animator::LogWarnings);
}

namespace {
// Negative times, NaN and infinity count as 0; NaN already fails the comparison with 0.
float CountedTime(float time) { return time > 0 && std::isfinite(time) ? time : 0; }
}  // namespace

struct Animator::Core {
  Controller::Graph Graph;
  Controller::Plan Plan;
  std::shared_ptr<Puppet> Moved;  // none until it has woken or advanced
  AnimatorValues Values;
  AnimatorReports Reports;
  std::vector<LayerPlayer> Layers;
  std::vector<uint8_t> HasPlayed;  // each clip of the plan
  bool HasBehaviours = false;
  // One set serves parameters, states, layers and events, so a name is warned of once, whatever it
  // was asked as. It is mutable because the const getters warn too.
  mutable std::set<NameHash> Warned;

  LayerPlayer::Shared Share() { return {*Graph, *Plan->Set, Values, Reports}; }
  void MakeBehaviours() {
    if (!std::exchange(HasBehaviours, true)) Reports.SetGraph(Graph);
  }
  bool HasLayer(int layer) const { return layer >= 0 && size_t(layer) < Layers.size(); }
};

Animator::Animator() : _core(std::make_unique<Core>()) {}
Animator::~Animator() = default;

void Animator::SetController(Handle<Controller> controller) {
  if (controller == _controller) return;
  _controller = controller;
  const Controller::Graph graph = controller ? controller->GetGraph() : nullptr;
  // With an equal graph the layers and behaviours stay untouched, and Prepare below brings in only
  // the new clips. Without a graph the values are left as they are, to be matched with the next
  // one.
  if (graph != _core->Graph) {
    _core->Layers.clear();
    if (graph) {
      _core->Values.SetGraph(graph);
      for (const ControllerGraph::Layer& layer : graph->Layers) _core->Layers.emplace_back(layer.Weight);
      if (!_core->Layers.empty()) _core->Layers[0].Weight = 1;
    }
    _core->Graph = graph;
    // The new behaviours are not made here but by MakeBehaviours, in the next step or when someone
    // asks for them.
    if (std::exchange(_core->HasBehaviours, false)) _core->Reports.SetGraph(nullptr);
  }
  if (_core->Moved) Prepare();
}

bool Animator::IsReady() const { return _controller && OwnObject().IsActive(); }

// Clips may have been replaced since the last step.
bool Animator::Prepare() {
  if (!_controller || !_core->Graph) return false;
  const Controller::Plan& plan = _controller->GetPlan();
  if (_core->Moved && plan == _core->Plan) return true;
  const std::shared_ptr<Puppet> former = _core->Moved;
  _core->Plan = plan;
  for (LayerPlayer& layer : _core->Layers) layer.ForgetPicture();
  // HasPlayed goes by the clip numbers of the plan, so it starts over with a new one, and Show
  // looks for missing objects again.
  _core->HasPlayed.assign(plan->Set->Clips.size(), false);
  _core->Moved = std::make_shared<Puppet>(OwnObject(), plan->Set, former.get());
  return true;
}

// Life

void Animator::OnWake() { Prepare(); }

void Animator::OnEnabled() {
  AnimationSteps::Animators.Add(*this);
  _hasShown = false;
}

void Animator::OnDisabled() {
  AnimationSteps::Animators.Remove(*this);
  // Switching off the component alone leaves the object active, and then triggers and states stay
  // as they are.
  if (!OwnObject().IsActive()) OnDeactivatedWhileOff();
}

void Animator::OnDeactivatedWhileOff() {
  if (!_core->Graph) return;
  // Triggers go even with KeepStateWhenInactive; that keeps only the states.
  _core->Values.ClearTriggers();
  if (KeepStateWhenInactive) return;
  for (LayerPlayer& layer : _core->Layers) layer.BackToStart();
}

void Animator::OnDestroyed() { _core->Reports.SetGraph(nullptr); }

// Parameters

bool Animator::IsNewToWarnOf(NameHash name) const { return LogWarnings && _core->Warned.insert(name).second; }

void Animator::Warn(const char* what, NameHash name) const {
  if (IsNewToWarnOf(name))
    Log::Warning(OwnObject().Name() + ": its controller has no " + what + " #" + std::to_string(name.Value), this);
}

int Animator::Known(NameHash parameter) const {
  const int known = _core->Graph ? _core->Graph->FindParameter(parameter) : -1;
  if (known < 0) Warn("parameter", parameter);
  return known;
}

void Animator::SetBool(NameHash name, bool value) { SetFloat(name, value); }
// An int does not go through SetFloat, because a float cannot hold 16777217, for example, and
// would turn it into 16777216.
void Animator::SetInt(NameHash name, int value) {
  if (const int known = Known(name); known >= 0) _core->Values.Set(known, value);
}
void Animator::SetFloat(NameHash name, float value) {
  if (const int known = Known(name); known >= 0) _core->Values.Set(known, std::isfinite(value) ? value : 0);
}
void Animator::SetTrigger(NameHash name) {
  // Otherwise a trigger set after OnDeactivatedWhileOff has cleared them would wait for the
  // object's return.
  if (OwnObject().IsActive()) SetFloat(name, 1);
}
void Animator::ResetTrigger(NameHash name) { SetFloat(name, 0); }

bool Animator::GetBool(NameHash name) const { return GetFloat(name) != 0; }
int Animator::GetInt(NameHash name) const {
  const int known = Known(name);
  return known < 0 ? 0 : int(_core->Values.Get(known));
}
float Animator::GetFloat(NameHash name) const {
  const int known = Known(name);
  return known < 0 ? 0 : float(_core->Values.Get(known));
}

// States

void Animator::Play(NameHash state, int layer, float time) { Give(state, layer, time, 0); }
void Animator::CrossFade(NameHash state, float seconds, int layer, float time) { Give(state, layer, time, seconds); }

// A negative layer takes the first one that has the state. A layer past the end matches none, so
// it ends in the same warning as an unknown state.
void Animator::Give(NameHash state, int layer, float time, float fade) {
  if (!_core->Graph) return;
  for (size_t i = 0; i < _core->Layers.size(); ++i) {
    if (layer >= 0 && size_t(layer) != i) continue;
    const int known = _core->Graph->Layers[i].FindState(state);
    if (known < 0) continue;
    _core->Layers[i].Give({known, CountedTime(time), CountedTime(fade)});
    return;
  }
  Warn("state", state);
}

int Animator::LayerCount() const { return int(_core->Layers.size()); }
int Animator::FindLayer(NameHash name) const {
  const int known = _core->Graph ? _core->Graph->FindLayer(name) : -1;
  if (known < 0) Warn("layer", name);
  return known;
}
float Animator::LayerWeight(int layer) const {
  return _core->HasLayer(layer) ? _core->Layers[size_t(layer)].Weight : 0;
}
void Animator::SetLayerWeight(int layer, float weight) {
  // Layer 0 stays at 1, and the -1 of an unknown layer is dropped here as well. A weight of 1.7
  // becomes 1; negative ones and NaN become 0.
  if (layer > 0 && _core->HasLayer(layer))
    _core->Layers[size_t(layer)].Weight = weight > 0 ? std::min(weight, 1.0f) : 0;
}

StateInfo Animator::CurrentState(int layer) const {
  const AnimatorReports::Standing* told = _core->Reports.Told();
  // While a report is told, its own layer answers as it stood at that moment, because a long step
  // may have carried the layer further since. Other layers answer with their present state.
  if (told && told->Layer == layer) return told->Current;
  if (!_core->HasLayer(layer) || !_core->Plan) return {};
  return _core->Layers[size_t(layer)].StandingOf(_core->Share(), layer).Current;
}
StateInfo Animator::NextState(int layer) const {
  const AnimatorReports::Standing* told = _core->Reports.Told();
  if (told && told->Layer == layer) return told->Next;
  if (!_core->HasLayer(layer) || !_core->Plan) return {};
  return _core->Layers[size_t(layer)].StandingOf(_core->Share(), layer).Next;
}

std::vector<Ref<StateBehaviour>> Animator::AllBehaviours() {
  if (!_core->Graph) return {};
  _core->MakeBehaviours();
  return {_core->Reports.Behaviours().begin(), _core->Reports.Behaviours().end()};
}

// Steps

void Animator::StartPlayback() { _isHeld = true; }
void Animator::StopPlayback() { _isHeld = false; }

void Animator::Advance(float seconds) {
  // Called from inside a callback, this first tells what is still waiting, in order. ForgetTold
  // then makes CurrentState answer from the layers themselves and no longer from the report of the
  // outer callback.
  TellReports();
  _core->Reports.ForgetTold();
  Step(CountedTime(seconds));
  TellReports();
  TellMoved();
  SolveRigs(CountedTime(seconds));
}

void Animator::Step(float seconds) {
  // Set even when there is nothing to play, so that ShowNewcomers does not come back to it.
  _hasShown = true;
  if (!Prepare()) return;
  _core->MakeBehaviours();
  const LayerPlayer::Shared shared = _core->Share();
  const size_t told = _core->Reports.Count();
  for (size_t i = 0; i < _core->Layers.size(); ++i) _core->Layers[i].Step(shared, int(i), seconds);
  // Only this step's reports are sorted: their times count from its beginning and cannot be
  // compared with older ones.
  _core->Reports.SortFrom(told);
  // After the loop, so that one trigger can serve several layers in the same step.
  _core->Values.EndStep();
  Show();
}

void Animator::Show() {
  static LayerMix s_mix;
  const std::shared_ptr<Puppet> puppet = _core->Moved;  // what it switches may replace the controller
  const Controller::Plan plan = _core->Plan;
  const LayerPlayer::Shared shared = _core->Share();

  // Objects may have joined since a clip was last looked at.
  bool isFirstUse = false;
  for (size_t i = 0; i < _core->Layers.size(); ++i)
    _core->Layers[i].ForEachPlaying([&](int state) {
      for (const ControllerGraph::PlayedClip& clip : _core->Graph->Layers[i].States[size_t(state)].Clips)
        if (clip.Clip >= 0 && !std::exchange(_core->HasPlayed[size_t(clip.Clip)], true)) isFirstUse = true;
    });
  if (isFirstUse) puppet->FindMissing();

  if (const Ref<RigStack> rigs = GetComponent<RigStack>()) rigs->Rest();
  puppet->BeginAtRest();
  for (size_t i = 0; i < _core->Layers.size(); ++i) {
    const LayerPlayer& layer = _core->Layers[i];
    // Each layer is mixed by itself and then joined to what the layers before it have left: 1.5
    // under a layer at weight 0.5 that shows 4 gives 2.75.
    if (layer.Weight <= 0 || !layer.HasClip(*_core->Graph, int(i))) continue;
    s_mix.Clear(*plan->Set);
    layer.MixInto(s_mix, shared, int(i));
    const ClipSet::Mask* mask = plan->Masks[i] ? &*plan->Masks[i] : nullptr;
    if (_core->Graph->Layers[i].IsAdditive) {
      puppet->AddDifference(s_mix, layer.Weight, mask);
    } else {
      puppet->LayOver(s_mix, layer.Weight, mask);
    }
  }
  puppet->Write();
}

void Animator::SolveRigs(float seconds) {
  const Ref<RigStack> rigs = GetComponent<RigStack>();
  if (!rigs) return;
  if (!_controller) rigs->Rest();  // no step has done that
  rigs->Solve(seconds);
}

void Animator::PutAtRest(ShownPoses& shown) {
  if (!_core->Moved) return;
  _core->Moved->FindMissing();
  _core->Moved->PutAtRest(shown);
}

void Animator::TellEvent(const ClipEvent& event) {
  if (!OwnObject().Call(event.Operation, event.Argument) && IsNewToWarnOf(event.Operation))
    Log::Warning(OwnObject().Name() + ": nothing here answers to \"" + event.Operation + '"', this);
}

void Animator::TellReports() { _core->Reports.Tell(*this); }

void Animator::TellMoved() {
  if (_core->Reports.Behaviours().empty()) return;
  const Controller::Graph graph = _core->Graph;
  const AnimatorReports::Calling calling(_core->Reports);
  // All layers are told OnMoved before the first is told OnIK.
  for (const bool isMove : {true, false}) {
    for (int layer = 0; layer < LayerCount() && _core->Graph == graph; ++layer) {
      const auto tell = [&](const StateInfo& info) {
        const int state = info ? graph->Layers[size_t(layer)].FindState(info.Path) : -1;
        if (state < 0) return;
        for (const int index : graph->Layers[size_t(layer)].States[size_t(state)].Behaviours) {
          // SetController changes _core->Graph, whereas OnDestroyed only empties the behaviours,
          // so both have to be checked before indexing.
          if (_core->Graph != graph || _core->Reports.Behaviours().empty()) return;  // replaced, or destroyed
          StateBehaviour& behaviour = *_core->Reports.Behaviours()[size_t(index)];
          Guarded(behaviour,
                  [&] { isMove ? behaviour.OnMoved(*this, info, layer) : behaviour.OnIK(*this, info, layer); });
        }
      };
      tell(CurrentState(layer));
      tell(NextState(layer));
    }
  }
}
