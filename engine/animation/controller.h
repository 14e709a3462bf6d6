#pragma once
// Controllers: which states an animator has, what they play, and what leads from one to another. Authored as
// NAME.controller.json, shared by all animators that use them.
#include <memory>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "animation/clip.h"
#include "object/described.h"
#include "object/maths.h"

struct ControllerClips;
struct ControllerGraph;

enum class ParameterKind { Bool, Int, Float, Trigger };
struct ParameterInfo {
  std::string Name;
  NameHash Id;
  ParameterKind Kind = ParameterKind::Bool;
};

class Controller : public Asset {
 public:
  std::vector<Handle<AnimationClip>> Clips() const;  // that it plays
  std::span<const ParameterInfo> Parameters() const;

  // For animators. Controllers with the same graph have the same states and behaviours; what they play may differ.
  using Graph = std::shared_ptr<const ControllerGraph>;
  using Plan = std::shared_ptr<const ControllerClips>;
  virtual const Graph& GetGraph() const = 0;
  virtual const Plan& GetPlan() const = 0;
};

struct ClipOverride {
  Handle<AnimationClip> Base;      // as the states name it, however many overrides lie between
  Handle<AnimationClip> Override;  // none: what the base controller plays there
};

// The states of another controller with other clips: NAME.override.json, or made at run time.
//
//   auto own = OverrideController::Make(animator->GetController());
//   std::vector<ClipOverride> clips = own->Overrides();
//   clips[0].Override = howl;
//   own->Apply(clips);
//   animator->SetController(own);                      // goes on where it was
class OverrideController : public Controller {
 public:
  static Handle<OverrideController> Make(Handle<Controller> base);
  std::vector<ClipOverride> Overrides() const;  // one for each clip of the graph
  // Clips that are not mentioned keep theirs; what the graph does not name is ignored, with a warning.
  void Apply(std::span<const ClipOverride> clips);

  const Graph& GetGraph() const override;
  const Plan& GetPlan() const override;

 private:
  DESCRIBED;
  Handle<Controller> _base;
  std::vector<std::pair<std::string, Handle<AnimationClip>>> _authored;  // by the name of the graph's clip
  std::vector<ClipOverride> _overrides;
  mutable Plan _basePlan, _plan;
};
