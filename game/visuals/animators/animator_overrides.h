#pragma once
// Other clips, or another controller, for a while: pushed by reference, loaded, and taken back in reverse order.
//
//   "wire": [{ "on": "ToggleState:tired.Entered",
//              "call": "AnimatorClipOverrides.PushOverrides", "with": "clips/tired/Walk" },
//            { "on": "ToggleState:tired.Exited", "call": "AnimatorClipOverrides.PopOverrides" }]
//
// What has been pushed stays loaded until it is popped. One that cannot be loaded changes nothing.
#include <deque>

#include "game/visuals/animators/override_commands.h"

class Authoring;

template <class T>
class AnimatorOverrides : public Component {
  DESCRIBED;

 public:
  void PushOverrides(const AssetRef<T>& reference);
  AssetRef<T> PopOverrides();  // none if there is none
  void Clear() {
    while (PopOverrides()) {
    }
  }

 protected:
  void Author(Authoring& authoring);
  // What an asset changes; one that could not be loaded changes nothing, but takes its place among the others.
  virtual std::shared_ptr<ICommand> Binding(const Handle<T>& asset) = 0;

  Ref<Animator> _animator;

 private:
  using Loading = LoadAssetReferenceCommand<T>;
  void BindLoaded();
  void Unbind();

  CommandInvoker _addressedCommands, _bindingCommands;
  // Of the former, those that the latter does not have yet. Each waits for those before it: whichever is loaded first,
  // the last one pushed is seen, and the first one popped.
  std::deque<std::shared_ptr<Loading>> _unbound;
};

// The clips of an override controller, for any animator whose states name the same ones.
class AnimatorClipOverridesAsset : public Asset {
 public:
  Handle<OverrideController> Controller;
  bool IsAdditive = false;  // else all other clips are again those of the animator's own controller
};

class AnimatorClipOverrides : public AnimatorOverrides<AnimatorClipOverridesAsset> {
  DESCRIBED;

 public:
  static AnimationClipBindingList CreateBindings(const OverrideController& controller,
                                                 const AnimatorClipOverridesAsset& asset);

 protected:
  void OnWake() override;
  std::shared_ptr<ICommand> Binding(const Handle<AnimatorClipOverridesAsset>& asset) override;

 private:
  Handle<OverrideController> _controller;  // which the animator has from now on
};

class AnimatorControllerOverrides : public AnimatorOverrides<Controller> {
  DESCRIBED;

 protected:
  std::shared_ptr<ICommand> Binding(const Handle<Controller>& asset) override;
};
