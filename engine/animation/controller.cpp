/*
 * Describes the authored controller types to the loader, answers lookups in a finished graph and
 * works out which clips a controller plays. A graph holds the states, a plan the clips for them,
 * index by index. An override controller borrows the graph of its base and builds a plan of its
 * own when first asked, by laying its replacements over the base's plan; Apply discards that plan
 * so that the next request builds another.
 */
#include "animation/controller.h"

#include <algorithm>

#include "animation/controller_graph.h"
#include "animation/state_behaviour.h"
#include "object/log.h"
#include "object/type.h"

TYPE(StateBehaviour, "Vantor.Engine.StateBehaviour") {}
TYPE(TransitionData, "Vantor.Engine.TransitionData") {
  type.Field("from", &TransitionData::from);
  type.Field("to", &TransitionData::to);
  type.Field("when", &TransitionData::when);
  type.Field("at", &TransitionData::at);
  type.Field("fade", &TransitionData::fade);
  type.Field("offset", &TransitionData::offset);
  type.Field("interrupts", &TransitionData::interrupts);
}
TYPE(EntryData, "Vantor.Engine.EntryData") {
  type.Field("to", &EntryData::to);
  type.Field("when", &EntryData::when);
}
TYPE(StateData, "Vantor.Engine.StateData") {
  type.Field("clip", &StateData::clip);
  type.Field("blend", &StateData::blend);
  type.Field("clips", &StateData::clips);
  type.Field("speed", &StateData::speed);
  type.Field("speedParameter", &StateData::speedParameter);
  type.Field("anywhere", &StateData::anywhere);
  type.Field("tag", &StateData::tag);
  type.Field("behaviours", &StateData::behaviours);
  type.Field("start", &StateData::start);
  type.Field("entry", &StateData::entry);
  type.Field("states", &StateData::states);
  type.Field("transitions", &StateData::transitions);
}
TYPE(LayerData, "Vantor.Engine.LayerData") {
  // A layer is itself a machine, so its keys stand beside those of a state in the same object.
  type.Base<StateData>();
  type.Field("name", &LayerData::name);
  type.Field("weight", &LayerData::weight);
  type.Field("additive", &LayerData::additive);
  type.Field("mask", &LayerData::mask);
}
TYPE(AuthoredController, "Vantor.Engine.Controller") {
  type.Field("bools", &AuthoredController::bools);
  type.Field("ints", &AuthoredController::ints);
  type.Field("floats", &AuthoredController::floats);
  type.Field("triggers", &AuthoredController::triggers);
  type.Field("rest", &AuthoredController::rest);
  type.Field("layers", &AuthoredController::layers);
  type.AfterLoad(&AuthoredController::Build);
}
TYPE(OverrideController, "Vantor.Engine.OverrideController") {
  type.Field("base", &OverrideController::_base);
  type.Field("clips", &OverrideController::_authored);
}

// Defined here because the header only declares StateBehaviour, and destroying the unique_ptrs in
// behaviours needs the complete type.
StateData::StateData() = default;
StateData::StateData(StateData&&) noexcept = default;
StateData::~StateData() = default;

// The keys are joined by dots behind the asset's name, as in "Name.layers.0.transitions.2.to:
// ...".
void AuthoredController::OnLoaded() {
  for (const Mistake& mistake : Mistakes) {
    std::string place = Name();
    for (const std::string& key : mistake.Place) place += "." + key;
    Log::Warning(place + ": " + mistake.What);
  }
}

// The binary search relies on Parameters being sorted by id. The index it gives does not fit
// Infos, which is in authored order.
int ControllerGraph::FindParameter(NameHash id) const {
  const auto found = std::lower_bound(Parameters.begin(), Parameters.end(), id,
                                      [](const Parameter& one, NameHash wanted) { return one.Id < wanted; });
  return found == Parameters.end() || found->Id != id ? -1 : int(found - Parameters.begin());
}

int ControllerGraph::FindLayer(NameHash name) const {
  const auto found = std::find_if(Layers.begin(), Layers.end(), [&](const Layer& layer) { return layer.Name == name; });
  return found == Layers.end() ? -1 : int(found - Layers.begin());
}

// Name and path are compared in one pass, so an earlier state with a fitting short name wins over
// a later one whose full path fits.
int ControllerGraph::Layer::FindState(NameHash nameOrPath) const {
  const auto found = std::find_if(States.begin(), States.end(), [&](const State& state) {
    return state.Name == nameOrPath || state.Path == nameOrPath;
  });
  return found == States.end() ? -1 : int(found - States.begin());
}

ControllerClips::ControllerClips(const ControllerGraph& graph, std::vector<Handle<AnimationClip>> clips)
    : Set(std::make_shared<ClipSet>(std::move(clips), graph.Rest)) {
  for (const ControllerGraph::Layer& layer : graph.Layers) {
    // Added for layers without a mask too, where it stays empty, so that Masks and Layers share
    // their indices.
    auto& mask = Masks.emplace_back();
    if (!layer.Mask.empty()) mask = Set->MaskOf(layer.Mask);
  }
}

std::vector<Handle<AnimationClip>> Controller::Clips() const { return GetPlan()->Set->Clips; }
// The span looks into the graph and must not outlive it.
std::span<const ParameterInfo> Controller::Parameters() const { return GetGraph()->Infos; }

Handle<OverrideController> OverrideController::Make(Handle<Controller> base) {
  if (!base) throw NullArgumentError("base");
  Handle<OverrideController> made = MakeAsset<OverrideController>(base->Name());
  made->_base = base;
  return made;
}

// Without a base there is still an empty graph to refer to; Overrides then lists nothing, and
// GetPlan never touches the missing base plan.
const Controller::Graph& OverrideController::GetGraph() const {
  static const Graph s_none = std::make_shared<ControllerGraph>();
  return _base ? _base->GetGraph() : s_none;
}

// The plan is kept for as long as the base hands out the same one. If a base further down gets new
// overrides, its new plan has another address and this one is rebuilt as well. Holding on to
// _basePlan keeps the old address from being used again, which would make a stale plan look
// current.
const Controller::Plan& OverrideController::GetPlan() const {
  const Plan known = _base ? _base->GetPlan() : nullptr;
  if (_plan && known == _basePlan) return _plan;
  std::vector<Handle<AnimationClip>> clips;
  // Overrides follows the order of the graph's clips, so the number of clips gathered so far is
  // the index of the one at hand.
  for (const ClipOverride& one : Overrides())
    clips.push_back(one.Override ? one.Override : known->Set->Clips[clips.size()]);
  _basePlan = known;
  _plan = std::make_shared<ControllerClips>(*GetGraph(), std::move(clips));
  return _plan;
}

// Authored replacements are found by clip name, then those from Apply by the clip itself, which
// therefore win. An entry from Apply without a clip also cancels an authored one and brings back
// what the base plays.
std::vector<ClipOverride> OverrideController::Overrides() const {
  std::vector<ClipOverride> all;
  for (const Handle<AnimationClip>& base : GetGraph()->Clips) {
    ClipOverride& one = all.emplace_back(ClipOverride{base, {}});
    // The entry remains, though empty, because GetPlan counts on one for each clip of the graph.
    if (!base) continue;
    for (const auto& [name, clip] : _authored)
      if (name == base->Name()) one.Override = clip;
    for (const ClipOverride& own : _overrides)
      if (own.Base == base) one.Override = own.Override;
  }
  return all;
}

void OverrideController::Apply(std::span<const ClipOverride> clips) {
  const std::vector<Handle<AnimationClip>>& known = GetGraph()->Clips;
  for (const ClipOverride& one : clips) {
    if (std::find(known.begin(), known.end(), one.Base) == known.end()) {
      Log::Warning(Name() + " plays no clip \"" + (one.Base ? one.Base->Name() : "") + "\" that could be replaced");
      continue;
    }
    // Leaves one entry per base clip; if a call names the same clip twice, the later one counts.
    std::erase_if(_overrides, [&](const ClipOverride& own) { return own.Base == one.Base; });
    _overrides.push_back(one);
  }
  // The base's plan has not changed, so GetPlan would otherwise go on returning the old clips.
  _plan = nullptr;
}
