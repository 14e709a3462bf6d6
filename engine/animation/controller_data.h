#pragma once
// A controller as it is written in NAME.controller.json. Fields bear the names of its keys.
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "animation/controller.h"

class StateBehaviour;

template <class V>
using Named = std::vector<std::pair<std::string, V>>;  // in authored order

// From "*" means all that stand in the same machine; in the layer itself also whatever plays inside its machines.
struct TransitionData {
  std::string from, to;           // a state or a machine beside it; or to "exit"
  std::vector<std::string> when;  // all of them: "Name", "!Name", "Name < 0.5"
  std::optional<float> at;        // loops played before leaving
  float fade = 0, offset = 0;     // seconds; loops into the target
  bool interrupts = false;        // may break another transition off
};

struct EntryData {
  std::string to;
  std::vector<std::string> when;
};

// A state, or a machine with states of its own.
struct StateData {
  StateData();
  StateData(StateData&&) noexcept;
  ~StateData();

  Handle<AnimationClip> clip;  // none: it lasts a second
  std::string blend;           // a float: mixes `clips`, which stand at the numbers of their keys
  Named<Handle<AnimationClip>> clips;
  float speed = 1;  // negative: backwards
  std::string speedParameter, tag;
  bool anywhere = false;  // an animator that starts with it starts anywhere in its clip, so that many are not in step
  std::vector<std::unique_ptr<StateBehaviour>> behaviours;

  std::string start;
  std::vector<EntryData> entry;  // asked first, when the machine itself is entered
  Named<StateData> states;
  std::vector<TransitionData> transitions;
};

struct LayerData : StateData {
  std::string name;
  float weight = 1;
  bool additive = false;          // adds how far its clips have moved from their first frame
  std::vector<std::string> mask;  // only what lies at or below these paths
};

class AuthoredController : public Controller {
 public:
  Named<bool> bools;
  Named<int32_t> ints;
  Named<float> floats;
  std::vector<std::string> triggers;
  std::vector<std::string> rest;  // paths of bones that late code turns and no clip drives
  std::vector<LayerData> layers;

  const Graph& GetGraph() const override { return _graph; }
  const Plan& GetPlan() const override { return _plan; }

  // What cannot work, with the keys that lead to it: {"layers", "0", "transitions", "2", "to"}.
  struct Mistake {
    std::vector<std::string> Place;
    std::string What;
  };
  std::vector<Mistake> Mistakes;

 private:
  DESCRIBED;
  void Build();  // the graph, out of the fields above, which are emptied
  void OnLoaded() override;
  Graph _graph;
  Plan _plan;
};
