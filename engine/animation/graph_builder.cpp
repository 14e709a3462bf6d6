// From a controller's text to its graph.
#include <algorithm>
#include <charconv>
#include <cstring>

#include "animation/controller_graph.h"
#include "animation/state_behaviour.h"

namespace {
using Graph = ControllerGraph;

class Builder {
 public:
  Builder(AuthoredController& from, Graph& graph) : _from(from), _graph(graph) {}

  void Run() {
    AddParameters("bools", _from.bools, ParameterKind::Bool);
    AddParameters("ints", _from.ints, ParameterKind::Int);
    AddParameters("floats", _from.floats, ParameterKind::Float);
    for (const std::string& name : _from.triggers) AddParameter("triggers", name, ParameterKind::Trigger, 0);
    std::sort(_graph.Parameters.begin(), _graph.Parameters.end(), [](auto& a, auto& b) { return a.Id < b.Id; });
    _graph.Rest = _from.rest;
    if (_from.layers.empty()) Wrong("layers", "there must be one");
    const Inside layers(*this, "layers");
    for (size_t i = 0; i < _from.layers.size(); ++i) {
      const Inside layer(*this, std::to_string(i));
      AddLayer(_from.layers[i]);
    }
  }

 private:
  // The keys on the way to what is being read.
  struct Inside {
    Inside(Builder& builder, std::string key) : Keys(builder._place) { Keys.push_back(std::move(key)); }
    ~Inside() { Keys.pop_back(); }
    std::vector<std::string>& Keys;
  };
  void Wrong(const std::string& what) { _from.Mistakes.push_back({_place, what}); }
  void Wrong(const std::string& key, const std::string& what) {
    const Inside inside(*this, key);
    Wrong(what);
  }

  template <class V>
  void AddParameters(const char* key, const Named<V>& parameters, ParameterKind kind) {
    for (const auto& [name, value] : parameters) AddParameter(key, name, kind, float(value));
  }
  void AddParameter(const char* key, const std::string& name, ParameterKind kind, float value) {
    const ParameterInfo info{name, name, kind};
    for (const Graph::Parameter& known : _graph.Parameters)
      if (known.Id == info.Id) return Wrong(key, '"' + name + "\" is a parameter already");
    _graph.Infos.push_back(info);
    _graph.Parameters.push_back({info, value});
  }

  // -1, and told, if there is none, or none of that kind.
  int Parameter(const std::string& name, std::initializer_list<ParameterKind> kinds) {
    const int index = _graph.FindParameter(name);
    if (index < 0) {
      Wrong("there is no parameter \"" + name + '"');
    } else if (std::find(kinds.begin(), kinds.end(), _graph.Parameters[size_t(index)].Kind) == kinds.end()) {
      Wrong("the parameter \"" + name + "\" is of another kind");
      return -1;
    }
    return index;
  }
  int FloatParameter(const char* key, const std::string& name) {
    const Inside inside(*this, key);
    return name.empty() ? -1 : Parameter(name, {ParameterKind::Float});
  }

  void AddLayer(LayerData& from) {
    _layer = &_graph.Layers.emplace_back();
    _layer->Name = from.name;
    _layer->Weight = from.weight;
    _layer->IsAdditive = from.additive;
    _layer->Mask = from.mask;
    CheckName("name", from.name);
    const auto isNamesake = [&](const Graph::Layer& other) { return other.Name == _layer->Name; };
    if (std::any_of(_graph.Layers.begin(), _graph.Layers.end() - 1, isNamesake))
      Wrong("name", '"' + from.name + "\" is a layer already");
    AddMachine(from, from.name, -1);
    Connect(from, 0);
  }

  void CheckName(const std::string& key, const std::string& name) {
    if (name.empty() || name.find('.') != std::string::npos || name == "exit" || name == "*")
      Wrong(key, '"' + name + "\" cannot be a name");
  }

  void AddMachine(StateData& from, const std::string& path, int parent) {
    const int index = int(_layer->Machines.size());
    Graph::Machine& machine = _layer->Machines.emplace_back();
    machine.Path = path;
    machine.Parent = parent;
    machine.Behaviours = AddBehaviours(from);
    _paths.push_back(path);
    const Inside inside(*this, "states");
    for (auto& [name, state] : from.states) {
      CheckName(name, name);
      const Inside own(*this, name);
      if (state.states.empty()) {
        AddState(state, name, path + "." + name, index);
      } else {
        if (state.clip || !state.clips.empty()) Wrong("states", "it is a machine and a state at once");
        AddMachine(state, path + "." + name, index);
      }
    }
  }

  std::vector<int> AddBehaviours(StateData& from) {
    std::vector<int> added;
    for (auto& behaviour : from.behaviours) {
      if (!behaviour) continue;
      added.push_back(int(_graph.Behaviours.size()));
      _graph.Behaviours.push_back(std::move(behaviour));
    }
    return added;
  }

  int AddClip(const Handle<AnimationClip>& clip) {
    if (!clip) return -1;
    const auto known = std::find(_graph.Clips.begin(), _graph.Clips.end(), clip);
    if (known == _graph.Clips.end()) _graph.Clips.push_back(clip);
    return int(std::find(_graph.Clips.begin(), _graph.Clips.end(), clip) - _graph.Clips.begin());
  }

  void AddState(StateData& from, const std::string& name, const std::string& path, int machine) {
    Graph::State state{name, path, from.tag, machine};
    if (!from.start.empty() || !from.entry.empty() || !from.transitions.empty())
      Wrong("only a machine, which has \"states\", has a start, entries and transitions");
    state.Speed = from.speed;
    state.StartsAnywhere = from.anywhere;
    state.Behaviours = AddBehaviours(from);
    state.SpeedParameter = FloatParameter("speedParameter", from.speedParameter);
    state.Blend = FloatParameter("blend", from.blend);
    if (from.blend.empty()) {
      state.Clips.push_back({AddClip(from.clip)});
      if (!from.clips.empty()) Wrong("clips", "they need a \"blend\"");
    } else {
      if (from.clips.empty()) Wrong("blend", "it has no \"clips\"");
      for (const auto& [key, clip] : from.clips) {
        float at = 0;
        const auto [end, error] = std::from_chars(key.data(), key.data() + key.size(), at);
        if (error != std::errc() || end != key.data() + key.size()) {
          const Inside inside(*this, "clips");
          Wrong(key, "the clips of a blend stand at numbers");
        }
        state.Clips.push_back({AddClip(clip), at});
      }
      std::stable_sort(state.Clips.begin(), state.Clips.end(), [](auto& a, auto& b) { return a.At < b.At; });
    }
    _layer->States.push_back(std::move(state));
  }

  // Second round: everything has its place.
  void Connect(const StateData& from, int index) {
    Graph::Machine& machine = _layer->Machines[size_t(index)];
    machine.Start = Find("start", from.start, index);
    if (machine.Start.What == Graph::Target::Exit) Wrong("start", "a machine cannot begin with its end");
    ForEach("entry", from.entry, [&](const EntryData& entry) {
      machine.Entries.push_back({Find("to", entry.to, index), Conditions(entry.when)});
    });
    ForEach("transitions", from.transitions, [&](const TransitionData& transition) {
      Graph::Transition added{Find("to", transition.to, index),
                              Conditions(transition.when),
                              transition.at,
                              transition.fade,
                              transition.offset,
                              transition.interrupts};
      if (transition.from == "*" && index > 0) return LeaveAll(index, added);
      if (std::vector<Graph::Transition>* ways = WaysFrom(transition.from, index)) ways->push_back(std::move(added));
    });
    const Inside inside(*this, "states");
    for (const auto& [name, state] : from.states) {
      const Inside own(*this, name);
      if (!state.states.empty()) Connect(state, Find("states", name, index).Index);
    }
  }

  // From everything that stands in that machine, but for where it leads.
  void LeaveAll(int machine, const Graph::Transition& way) {
    const auto leads = [&](Graph::Target::Kind what, size_t index) {
      return way.To.What == what && way.To.Index == int(index);
    };
    for (size_t i = 0; i < _layer->States.size(); ++i)
      if (_layer->States[i].Machine == machine && !leads(Graph::Target::State, i))
        _layer->States[i].Transitions.push_back(way);
    for (size_t i = 0; i < _layer->Machines.size(); ++i)
      if (_layer->Machines[i].Parent == machine && !leads(Graph::Target::Machine, i))
        _layer->Machines[i].Exits.push_back(way);
  }

  std::vector<Graph::Transition>* WaysFrom(const std::string& name, int machine) {
    if (name == "*") return &_layer->FromAnywhere;
    const Graph::Target source = Find("from", name, machine);
    if (source.What == Graph::Target::State) return &_layer->States[size_t(source.Index)].Transitions;
    if (source.What == Graph::Target::Machine) return &_layer->Machines[size_t(source.Index)].Exits;
    if (source.What == Graph::Target::Exit) Wrong("from", "nothing leads on from \"exit\"; name its machine");
    return nullptr;
  }

  template <class T, class F>
  void ForEach(const char* key, const std::vector<T>& list, F&& visit) {
    const Inside inside(*this, key);
    for (size_t i = 0; i < list.size(); ++i) {
      const Inside item(*this, std::to_string(i));
      visit(list[i]);
    }
  }

  // "Bite" beside the others of that machine, "Eat.Bite" further inside, or a path from the layer.
  Graph::Target Find(const std::string& key, const std::string& name, int machine) {
    if (name == "exit") return {Graph::Target::Exit};
    for (const std::string& top : {_paths[FirstPath() + size_t(machine)], _paths[FirstPath()]}) {
      const NameHash path = top + "." + name;
      for (size_t i = 0; i < _layer->States.size(); ++i)
        if (_layer->States[i].Path == path) return {Graph::Target::State, int(i)};
      for (size_t i = 0; i < _layer->Machines.size(); ++i)
        if (_layer->Machines[i].Path == path) return {Graph::Target::Machine, int(i)};
    }
    Wrong(key, name.empty() ? '"' + key + "\" is missing" : "there is no state \"" + name + '"');
    return {};
  }
  size_t FirstPath() const { return _paths.size() - _layer->Machines.size(); }

  std::vector<Graph::Condition> Conditions(const std::vector<std::string>& texts) {
    std::vector<Graph::Condition> conditions;
    ForEach("when", texts, [&](const std::string& text) {
      const Graph::Condition condition = ReadCondition(text);
      if (condition.Parameter >= 0) conditions.push_back(condition);
    });
    return conditions;
  }

  Graph::Condition ReadCondition(const std::string& text) {
    using Test = Graph::Condition::Test;
    for (const auto& [sign, test] : {std::pair(" < ", Test::Less),
                                     {" <= ", Test::AtMost},
                                     {" == ", Test::Equal},
                                     {" != ", Test::Different},
                                     {" >= ", Test::AtLeast},
                                     {" > ", Test::More}}) {
      const size_t at = text.find(sign);
      if (at == std::string::npos) continue;
      const char* const number = text.data() + at + std::strlen(sign);
      float value = 0;
      const auto [end, error] = std::from_chars(number, text.data() + text.size(), value);
      if (error != std::errc() || *end) Wrong('"' + text + "\" compares with no number");
      return {Parameter(text.substr(0, at), {ParameterKind::Int, ParameterKind::Float}), test, value};
    }
    if (text.starts_with('!')) return {Parameter(text.substr(1), {ParameterKind::Bool}), Test::IsOff};
    return {Parameter(text, {ParameterKind::Bool, ParameterKind::Trigger}), Test::IsOn};
  }

  AuthoredController& _from;
  Graph& _graph;
  Graph::Layer* _layer = nullptr;
  std::vector<std::string> _place;
  std::vector<std::string> _paths;  // of all machines
};
}  // namespace

void AuthoredController::Build() {
  auto graph = std::make_shared<ControllerGraph>();
  Builder(*this, *graph).Run();
  _plan = std::make_shared<ControllerClips>(*graph, graph->Clips);
  _graph = std::move(graph);
  layers.clear();
}
