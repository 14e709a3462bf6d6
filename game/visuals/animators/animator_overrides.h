#pragma once
// Other clips, or another controller, for a while: pushed by reference, loaded, and taken back in reverse order.
//
//   "wire": [{ "on": "Costume.PutOn", "call": "AnimatorClipOverrides.PushOverrides", "with": "clips/witch/Walk" },
//            { "on": "Costume.TakenOff", "call": "AnimatorClipOverrides.PopOverrides" }]
//
// What has been pushed stays loaded until it is popped. One that cannot be loaded changes nothing.
#include <vector>

#include "animation/controller.h"
#include "assets/asset_ref.h"
#include "scene/component.h"

class Animator;
class Authoring;

template <class T>
class AnimatorOverrides : public Component {
  DESCRIBED;

 public:
  void PushOverrides(const AssetRef<T>& reference) {
    if (!reference) throw NullArgumentError("reference");
    _pushed.emplace_back(reference.Text());  // a holder of its own
    _pushed.back().Load().Completed().Add(this, &AnimatorOverrides::Apply);
    Apply();  // it may be there already
  }
  AssetRef<T> PopOverrides() {  // none if there is none
    if (_pushed.empty()) return {};
    const AssetRef<T> last = _pushed.back();
    _pushed.pop_back();
    Apply();
    last.Release();
    return last;
  }
  void Clear() {
    while (PopOverrides()) {
    }
  }

 protected:
  void OnWake() override;
  void Author(Authoring& authoring);
  std::vector<Handle<T>> Loaded() const {  // in the order of pushing
    std::vector<Handle<T>> loaded;
    for (const AssetRef<T>& reference : _pushed)
      if (const Handle<T> asset = reference.Loaded()) loaded.push_back(asset);
    return loaded;
  }
  virtual void Apply() = 0;

  Ref<Animator> _animator;
  Handle<Controller> _base;  // of the animator, before anything was pushed

 private:
  std::vector<AssetRef<T>> _pushed;
};

// The clips of an override controller, for any animator whose states name the same ones.
class AnimatorClipOverridesAsset : public Asset {
 public:
  Handle<OverrideController> Controller;
  bool IsAdditive = false;  // else all other clips are again those of the animator's own controller
};

class AnimatorClipOverrides : public AnimatorOverrides<AnimatorClipOverridesAsset> {
  DESCRIBED;

 protected:
  void Apply() override;
};

class AnimatorControllerOverrides : public AnimatorOverrides<Controller> {
  DESCRIBED;

 protected:
  void Apply() override;
};
