#pragma once
// What can be taken back of an animator: a load, its clips, its controller.
//
//   _bindings.Execute(std::make_shared<SetRuntimeAnimatorControllerCommand>(*_animator, calm));
//   _bindings.RevertPrevious();
#include "animation/animator.h"
#include "assets/asset_ref.h"
#include "game/core/services/commands.h"

// Holds an asset from its execution to its reversal. "Executed" is also told of one that could not be loaded.
template <class T>
class LoadAssetReferenceCommand : public Object, public IAsyncCommand {
 public:
  const AssetRef<T> AssetReference;

  explicit LoadAssetReferenceCommand(AssetRef<T> assetReference) : AssetReference(std::move(assetReference)) {
    if (!AssetReference) throw NullArgumentError("assetReference");
  }
  bool IsDone() const { return AssetReference.Held().IsDone(); }

  void Execute() override {
    const Request<> load = AssetReference.Load();
    if (load.IsDone()) return Executed(*this);
    load.Completed().Add(this, [this] { Executed(*this); });
  }
  void Revert() override {
    AssetReference.Release();
    Reverted(*this);
  }
  void Dispose() override {
    Executed.Clear();
    Reverted.Clear();
    AssetReference.Release();
  }
};

class AnimationClipBindingList : public std::vector<ClipOverride> {
 public:
  using std::vector<ClipOverride>::vector;
  Handle<AnimationClip> GetValue(const Handle<AnimationClip>& key) const;  // none if nothing takes its place
};

class SetAnimationClipBindingsCommand : public SetValueCommand<OverrideController, AnimationClipBindingList> {
 public:
  using SetValueCommand::SetValueCommand;

 protected:
  AnimationClipBindingList GetValue(OverrideController& receiver) override;
  void SetValue(OverrideController& receiver, const AnimationClipBindingList& value) override;
};

class SetRuntimeAnimatorControllerCommand : public SetValueCommand<Animator, Handle<Controller>> {
 public:
  using SetValueCommand::SetValueCommand;

 protected:
  Handle<Controller> GetValue(Animator& receiver) override { return receiver.GetController(); }
  void SetValue(Animator& receiver, const Handle<Controller>& value) override { receiver.SetController(value); }
};
