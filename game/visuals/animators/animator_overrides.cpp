/*
 * Keeps two stacks of commands: one loads what is pushed, the other changes the animator.
 * PushOverrides queues a load, and BindLoaded turns finished loads into bindings in the order of
 * pushing. PopOverrides reverts the newest load, and Unbind then takes back its binding or drops
 * it from the queue. The subclasses differ in Binding: one swaps clips in an override controller,
 * the other swaps the whole controller.
 */
#include "game/visuals/animators/animator_overrides.h"

#include "authored/authoring.h"
#include "object/type.h"

TYPE(AnimatorClipOverridesAsset, "Vantor.Animations.Overrides.AnimatorClipOverridesAsset") {
  type.Base<Asset>();
  type.Field("Controller", &AnimatorClipOverridesAsset::Controller);
  type.Field("IsAdditive", &AnimatorClipOverridesAsset::IsAdditive);
}
TYPE(AnimatorClipOverrides, "Vantor.Animations.Overrides.AnimatorClipOverrides") {
  type.Base<Component>();
  type.Field("Animator", &AnimatorClipOverrides::_animator);
  type.Method("PushOverrides", &AnimatorClipOverrides::PushOverrides);
  type.Method("PopOverrides", &AnimatorClipOverrides::PopOverrides);
  type.Method("Clear", &AnimatorClipOverrides::Clear);
  type.Authoring(&AnimatorClipOverrides::Author);
}
TYPE(AnimatorControllerOverrides, "Vantor.Animations.Overrides.AnimatorControllerOverrides") {
  type.Base<Component>();
  type.Field("Animator", &AnimatorControllerOverrides::_animator);
  type.Method("PushOverrides", &AnimatorControllerOverrides::PushOverrides);
  type.Method("PopOverrides", &AnimatorControllerOverrides::PopOverrides);
  type.Method("Clear", &AnimatorControllerOverrides::Clear);
  type.Authoring(&AnimatorControllerOverrides::Author);
}

template <class T>
void AnimatorOverrides<T>::Author(Authoring& authoring) {
  authoring.Default(_animator, GetComponent<Animator>());
}

template <class T>
void AnimatorOverrides<T>::PushOverrides(const AssetRef<T>& reference) {
  if (!reference) throw NullArgumentError("reference");
  const AssetRef<T> own(reference.Text());  // popping it leaves the load of others alone
  // If the asset is in memory already, the command's own reference is brought to the same state
  // before the command is made.
  if (reference.Loaded()) own.Load().Wait();
  const auto load = std::make_shared<Loading>(own);
  load->Executed.Add(this, &AnimatorOverrides::BindLoaded);
  load->Reverted.Add(this, &AnimatorOverrides::Unbind);
  // Both handlers and the place in the queue must be there before Execute: a load that is done at
  // once can call BindLoaded from within it, which looks only at the queue.
  _unbound.push_back(load);
  _addressedCommands.Execute(load);
}

// Reverting is what leads to Unbind, through the handler added in PushOverrides. The empty
// reference returned when nothing is left also ends the loop in Clear.
template <class T>
AssetRef<T> AnimatorOverrides<T>::PopOverrides() {
  const auto last = std::dynamic_pointer_cast<Loading>(_addressedCommands.RevertPrevious());
  return last ? last->AssetReference : AssetRef<T>();
}

// Stops at the first load not done. Push A, then B: if B is loaded first, nothing is bound yet.
// When A is done, A is bound and then B, so B is on top.
template <class T>
void AnimatorOverrides<T>::BindLoaded() {
  for (; !_unbound.empty() && _unbound.front()->IsDone(); _unbound.pop_front())
    if (const auto binding = Binding(_unbound.front()->AssetReference.Loaded())) _bindingCommands.Execute(binding);
}

// The queue holds the newest pushes, so while it is not empty its last entry is the one being
// popped. With A bound and B still waiting, a pop drops B and leaves A's binding alone.
template <class T>
void AnimatorOverrides<T>::Unbind() {
  if (!_unbound.empty()) return _unbound.pop_back();
  if (!_animator) return;
  if (const auto reverted = _bindingCommands.RevertPrevious()) reverted->Dispose();  // with the clips that it holds
}

// Puts an override controller around the animator's own, for the bindings to act on. Without an
// animator or a controller _controller stays empty, and Binding makes no command.
void AnimatorClipOverrides::OnWake() {
  if (!_animator || !_animator->GetController()) return;
  _controller = OverrideController::Make(_animator->GetController());
  _animator->SetController(_controller);
}

// An entry without an override keeps the clip in use now if the asset is additive. Say Walk is
// replaced by TiredWalk, and the asset lists Walk with no override: additive keeps TiredWalk,
// otherwise the entry stays empty.
AnimationClipBindingList AnimatorClipOverrides::CreateBindings(const OverrideController& controller,
                                                               const AnimatorClipOverridesAsset& asset) {
  if (!asset.Controller) return {};
  const std::vector<ClipOverride> known = controller.Overrides(), own = asset.Controller->Overrides();
  const AnimationClipBindingList current(known.begin(), known.end());
  AnimationClipBindingList bindings(own.begin(), own.end());
  if (asset.IsAdditive)
    for (ClipOverride& clip : bindings)
      if (!clip.Override && clip.Base) clip.Override = current.GetValue(clip.Base);
  return bindings;
}

// An asset that failed to load still gets a command, with an empty list, so that the pop belonging
// to it has something of its own to revert.
std::shared_ptr<ICommand> AnimatorClipOverrides::Binding(const Handle<AnimatorClipOverridesAsset>& asset) {
  if (!_controller) return nullptr;
  return std::make_shared<SetAnimationClipBindingsCommand>(
      *_controller, asset ? CreateBindings(*_controller, *asset) : AnimationClipBindingList());
}

// For a failed load the command sets the controller that the animator already has: nothing
// changes, but the stack stays in step with the pushes.
std::shared_ptr<ICommand> AnimatorControllerOverrides::Binding(const Handle<Controller>& asset) {
  if (!_animator) return nullptr;
  return std::make_shared<SetRuntimeAnimatorControllerCommand>(*_animator, asset ? asset : _animator->GetController());
}
