#pragma once
// A controller as animators walk through it: everything by index.
#include <optional>

#include "animation/clip_set.h"
#include "animation/controller_data.h"

struct ControllerGraph {
  struct Parameter : ParameterInfo {
    float Value = 0;  // at first
  };

  struct Condition {
    enum Test : uint8_t { IsOn, IsOff, Less, AtMost, Equal, Different, AtLeast, More };
    int Parameter = 0;
    Test What = IsOn;
    float Value = 0;
  };

  // Where a transition leads.
  struct Target {
    enum Kind : uint8_t { Nowhere, State, Machine, Exit };
    Kind What = Nowhere;
    int Index = 0;
  };
  struct Transition {
    Target To;
    std::vector<Condition> When;
    std::optional<float> At;
    float Fade = 0, Offset = 0;
    bool Interrupts = false;
  };

  struct PlayedClip {
    int Clip;      // -1: none
    float At = 0;  // of the blend parameter
  };
  struct State {
    NameHash Name, Path, Tag;
    int Machine = 0;
    std::vector<PlayedClip> Clips;        // one, or those of a blend by where they stand
    int Blend = -1, SpeedParameter = -1;  // parameters
    float Speed = 1;
    bool StartsAnywhere = false;
    std::vector<int> Behaviours;
    std::vector<Transition> Transitions;
  };

  struct Machine {
    NameHash Path;
    int Parent = -1;
    Target Start;
    std::vector<Transition> Entries;  // asked before the start
    std::vector<Transition> Exits;    // taken when a state inside goes to "exit"
    std::vector<int> Behaviours;
  };

  struct Layer {
    NameHash Name;
    float Weight = 1;
    bool IsAdditive = false;
    std::vector<std::string> Mask;
    std::vector<State> States;
    std::vector<Machine> Machines;  // the first is the layer itself
    std::vector<Transition> FromAnywhere;

    // By short name or full path, the first in authored order; -1: none.
    int FindState(NameHash nameOrPath) const;
  };

  std::vector<Parameter> Parameters;  // by id
  std::vector<ParameterInfo> Infos;   // in authored order
  std::vector<Layer> Layers;
  std::vector<std::unique_ptr<StateBehaviour>> Behaviours;  // layer by layer, depth first; each animator copies them
  std::vector<Handle<AnimationClip>> Clips;
  std::vector<std::string> Rest;

  int FindParameter(NameHash id) const;  // -1: none
  int FindLayer(NameHash name) const;
};

// What a controller plays in its graph's states: a clip for each of the graph's.
struct ControllerClips {
  ControllerClips(const ControllerGraph& graph, std::vector<Handle<AnimationClip>> clips);
  std::shared_ptr<const ClipSet> Set;
  std::vector<std::optional<ClipSet::Mask>> Masks;  // of the layers
};
