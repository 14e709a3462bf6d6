/*
 * Plays animations by name on an animator, one at a time, and tells observers when they start and
 * end. Enabling wraps the animator's controller in an override controller, whose spare places take
 * clips added at run time. Whatever is to be played goes through Begin, which ends the animation
 * before it, notes the new one in _playing and _how and starts its state. OnLateUpdate then
 * watches layer 0 and calls OnClipEnded after each pass, which turns back, loops, takes the next
 * wish from the queue, goes on to a default or ends. Without a controller Begin starts nothing.
 */
#include "game/visuals/animators/vantor_animator.h"

#include <algorithm>

#include "animation/animator.h"
#include "authored/authoring.h"
#include "data/text.h"
#include "object/log.h"
#include "object/random.h"
#include "object/type.h"

TYPE(VantorAnimator, "Vantor.Animations.VantorAnimator") {
  type.Base<Subject>();
  type.Field("Animator", &VantorAnimator::_animator);
  type.Field("DefaultAnimations", &VantorAnimator::_defaultAnimations);
  type.Field("PlayDefaultAtRandom", &VantorAnimator::_playDefaultAtRandom);
  type.Field("PlayAutomatically", &VantorAnimator::_playAutomatically);
  type.Field("OnEnabledAnimation", &VantorAnimator::_onEnabledAnimation);
  type.Field("WrapMode", &VantorAnimator::_wrapMode);
  type.Field("Speed", &VantorAnimator::_speed);
  type.Method("Play", &VantorAnimator::PlayNamed);
  type.Method("QueueAnimation", &VantorAnimator::QueueNamed);
  type.Method("PlayDefaultAnimation", &VantorAnimator::PlayDefaultAnimation);
  type.Method("Stop", &VantorAnimator::StopNow);
  type.Method("SetAnimationController", &VantorAnimator::SetAnimationController);
  type.Method("PauseAnimation", &VantorAnimator::PauseAnimation);
  type.Method("ResumeAnimation", &VantorAnimator::ResumeAnimation);
  type.Method("ToggleRoot", &VantorAnimator::ToggleRoot);
  type.Authoring(&VantorAnimator::Author);
}

namespace {
// Speed goes through this parameter of the controller, which is also how PingPong plays backwards,
// with a negative value.
constexpr NameHash SpeedParameter = "__Speed__";

// A place for a runtime clip is known by "Custom" anywhere in the name of its base clip, with this
// capital. "CustomerWave" would count as one too, so ordinary clips must not contain the word.
bool IsPlace(const ClipOverride& clip) { return clip.Base && clip.Base->Name().find("Custom") != std::string::npos; }
}  // namespace

void VantorAnimator::Author(Authoring& authoring) {
  authoring.Default(_animator, GetBelow<Animator>(Inactive::Include));
}

void VantorAnimator::OnEnabled() {
  if (!_animator || !_animator->GetController())
    return Log::Warning("There are no AnimationControllers on " + OwnObject().Name(), this);
  // Only the first time: later enablings keep the override controller and the clips that were
  // added to it.
  if (!_controller) {
    SetAnimationController(_animator->GetController());
    if (!Root()) Log::Warning("Could not find root. VantorAnimators expecting root transform named Root", this);
  }
  SetSpeed(_speed);
  // An animation for enabling comes before the defaults, even with _playAutomatically set.
  if (!_onEnabledAnimation.empty()) {
    PlayOnEnableAnimation();
  } else if (_playAutomatically) {
    PlayDefaultAnimation();
  }
}

void VantorAnimator::OnDisabled() { Stop(); }
void VantorAnimator::OnDestroyed() {
  // Told before the base is torn down, and only if an animation was still noted as playing.
  if (!_playing.empty()) Tell(OnAnimationDestroyed, _playing);
  Subject::OnDestroyed();
}

void VantorAnimator::Tell(const char* what, const std::string& name) {
  NotifyObservers(Notification{what, {Ref<SceneObject>(OwnObject()), name}});
}

void VantorAnimator::SetSpeed(float speed) {
  _speed = speed;
  if (_animator) _animator->SetFloat(SpeedParameter, speed);
}

// Drops what the running animation asked for in speed and wrapping and falls back to the
// component's own values. Its ended callback stays.
void VantorAnimator::ResetParameters() {
  _how.Speed.reset();
  _how.WrapMode.reset();
  _isBackwards = false;
  SetSpeed(_speed);
}

// ---- Clips ----

void VantorAnimator::SetAnimationController(Handle<Controller> controller) {
  if (!controller) throw NullArgumentError("controller");
  if (!_animator) return;
  _controller = OverrideController::Make(controller);
  // _added is emptied first, since AddAnimationClip passes over places that are listed in it. Each
  // clip then looks for a place in the new controller, before the animator gets it.
  for (const auto& [place, clip] : std::exchange(_added, {})) AddAnimationClip(clip);
  _animator->SetController(_controller);
  // Set again after the controller, whose parameters are its own. The speed asked for by the
  // running animation goes before the general one.
  _animator->SetFloat(SpeedParameter, _how.Speed.value_or(_speed));
}

std::vector<Handle<AnimationClip>> VantorAnimator::AllAnimations() const {
  return _controller ? _controller->Clips() : std::vector<Handle<AnimationClip>>();
}

// Triggers bear the names of the base clips. One that was set but not yet used would otherwise
// start its animation later, after another had been asked for.
void VantorAnimator::ResetTriggers() {
  if (!_animator || !_controller) return;
  for (const ClipOverride& clip : _controller->Overrides())
    if (clip.Base) _animator->ResetTrigger(clip.Base->Name());
}

// An added clip plays in the state of its place: with "Wave" put into "Custom 1", "Wave" gives
// "Custom 1". Other names come back unchanged, also unknown ones.
std::string VantorAnimator::StateOf(const std::string& name) const {
  const auto added = std::ranges::find_if(_added, [&](const auto& place) { return place.second->Name() == name; });
  return added == _added.end() ? name : added->first;
}

Handle<AnimationClip> VantorAnimator::GetAnimationClip(const std::string& name, bool inChildren) const {
  if (!_controller) {
    Log::Error("RuntimeAnimatorController is null.", this);
    return {};
  }
  // Added clips are searched first, since the controller lists them under the base clip of their
  // place and not under their own name.
  for (const auto& [place, clip] : _added)
    if (clip->Name() == name) return clip;
  for (const ClipOverride& clip : _controller->Overrides())
    if (clip.Base && clip.Base->Name() == name) return clip.Base;
  if (!inChildren || !_animator) return {};
  // This component is left out of the search, as asking itself again would not end.
  for (const Ref<VantorAnimator>& other : _animator->GetAllBelow<VantorAnimator>())
    if (const auto clip = other.Get() != this ? other->GetAnimationClip(name) : nullptr) return clip;
  return {};
}

void VantorAnimator::AddAnimationClip(Handle<AnimationClip> clip) {
  // A clip whose name is known already is not added twice, so a name leads to one state.
  if (!clip || !_controller || HasAnimation(clip->Name())) return;
  // Each entry is a copy; the controller changes only when the altered copy is applied. The first
  // free place is taken.
  for (ClipOverride place : _controller->Overrides()) {
    if (!IsPlace(place) || _added.contains(place.Base->Name())) continue;
    _added[place.Base->Name()] = clip;
    place.Override = clip;
    return _controller->Apply({&place, 1});
  }
  Log::Warning("All runtime AnimationClip slots are full (>= " + std::to_string(_added.size()) +
                   "). Please remove some unused runtime AnimationClips (or reimport with a larger \"Custom Animation "
                   "Count\" value).",
               this);
}

void VantorAnimator::RemoveAnimationClip(const std::string& name) {
  // Looked up before the erasure, which removes the very entry that links the name to its place.
  const std::string place = StateOf(name);
  // A name that was not added ends here, so the controller's own clips cannot be removed. Past
  // this line there is a controller, because clips are added only when there is one.
  if (!_added.erase(place)) return;
  for (ClipOverride clip : _controller->Overrides()) {
    if (!clip.Base || clip.Base->Name() != place) continue;
    // An empty override gives the place back to its base clip, free for the next one.
    clip.Override = {};
    _controller->Apply({&clip, 1});
  }
}

int VantorAnimator::GetMaxRuntimeAnimationClipCount() const {
  if (!_controller) return 0;
  // Counts taken places as well as free ones: 5 places with 2 in use give 5.
  return int(std::ranges::count_if(_controller->Overrides(), IsPlace));
}

float VantorAnimator::GetAnimationClipLength(const std::string& name) const {
  const Handle<AnimationClip> clip = GetAnimationClip(name);
  return clip ? clip->Length() : 0;
}

// ---- What is seen of it ----

Ref<SceneObject> VantorAnimator::Root() const {
  std::vector<Ref<SceneObject>> known{Ref<SceneObject>(OwnObject())};
  // Searches level by level, from the object itself down, so the nearest match wins. The list
  // grows while it is walked, which is why it goes by index: an iterator would not outlive the
  // growth.
  for (size_t i = 0; i < known.size(); ++i) {
    if (Compare(known[i]->Name(), "Root", TextOrder::IgnoreCase) == 0) return known[i];
    for (int child = 0; child < known[i]->ChildCount(); ++child) known.emplace_back(known[i]->Child(child));
  }
  return {};
}

bool VantorAnimator::IsRootActive() const {
  const Ref<SceneObject> root = Root();
  // An object without a root counts as active.
  return !root || root->IsActiveItself();
}
void VantorAnimator::ToggleRoot(bool isActive) {
  if (const Ref<SceneObject> root = Root()) root->SetActive(isActive);
}

// ---- Playing ----

void VantorAnimator::PauseAnimation() {
  // Only the animator is halted; what is playing and the queue are kept, so resuming goes on from
  // there.
  if (_animator) _animator->SetEnabled(false);
}
void VantorAnimator::ResumeAnimation() {
  if (_animator) _animator->SetEnabled(true);
}

void VantorAnimator::PlayAnimationClip(Handle<AnimationClip> clip, const AnimationParameters& parameters,
                                       bool autoAddMissingClips) {
  if (!clip) return;
  if (autoAddMissingClips) AddAnimationClip(clip);
  Play(clip->Name(), parameters);
}

void VantorAnimator::Play(const std::string& name, const AnimationParameters& parameters) {
  if (name.empty()) return;
  if (parameters.Queue) {
    QueueAnimation(name, parameters);
    // A default animation counts as idling and may be cut short. Otherwise the wish stays in the
    // queue until the running clip ends.
    const bool isIdling = std::ranges::find(_defaultAnimations, _playing) != _defaultAnimations.end();
    if (IsPlaying() && !isIdling) return;
    // The oldest wish begins, not always this one: with A waiting and B asked for, A starts and B
    // stays. It is copied because pop_front destroys the original.
    const Wish next = _queue.front();
    _queue.pop_front();
    return Begin(next);
  }
  if (parameters.ClearQueue) _queue.clear();
  Begin({name, parameters});
}

void VantorAnimator::QueueAnimation(const std::string& name, const AnimationParameters& parameters) {
  if (name.empty()) return Log::Warning("\"\" does not exist in the AnimatorController.", this);
  _queue.push_back({name, parameters});
}

bool VantorAnimator::IsPlaying(const std::string& name) const {
  // Looks at all layers, and only at current states, so an animation that is still being blended
  // in does not count yet.
  for (int layer = 0; _animator && layer < _animator->LayerCount(); ++layer)
    if (_animator->CurrentState(layer).Is(StateOf(name))) return true;
  return false;
}

void VantorAnimator::PlayOnEnableAnimation() { Play(_onEnabledAnimation); }

void VantorAnimator::PlayDefaultAnimation() {
  if (_defaultAnimations.empty()) return;
  const size_t count = _defaultAnimations.size();
  // In order, the list goes round: 3 defaults give positions 0, 1, 2 and then 0 again.
  const size_t chosen = _playDefaultAtRandom ? size_t(Random::Range(0, int(count))) : _nextDefault++ % count;
  Begin({_defaultAnimations[chosen], {}});
}

void VantorAnimator::Begin(const Wish& wish) {
  // Both are taken out before anyone is told, so a callback that asks what is playing finds
  // nothing, and the same ending is not told twice.
  const std::string before = std::exchange(_playing, {});
  const Handler<const std::string&> ended = std::exchange(_how, {}).ClipEndedCallback;
  if (!before.empty()) {
    ended(before);
    Tell(OnAnimationEnded, before);
  }
  // By now the animation before has been ended, so an unknown name leaves nothing playing.
  if (!_animator || !_controller || !HasAnimation(wish.Name)) return;
  _playing = wish.Name;
  _how = wish.How;
  _isBackwards = false;
  _loops = 0;
  // Undoes the StartPlayback of Stop, which would otherwise still hold the animator.
  _animator->StopPlayback();
  _animator->SetFloat(SpeedParameter, wish.How.Speed.value_or(_speed));
  const std::string state = StateOf(wish.Name);
  // Has to come before the new trigger is set, as it clears that one too.
  ResetTriggers();
  // A duration of 0 still counts as a crossfade, since only its presence is tested. Otherwise a
  // trigger leads to the state, unless layer 0 is already settled in it.
  if (wish.How.CrossfadeDuration) {
    _animator->CrossFade(state, *wish.How.CrossfadeDuration, 0);
  } else if (_animator->CurrentState(0).Is(state) && !_animator->NextState(0)) {
    _animator->Play(state, 0);  // no transition leads from a state to itself
  } else {
    _animator->SetTrigger(state);
  }
  Tell(OnPlayAnimation, wish.Name);
}

void VantorAnimator::Stop(const AnimationParameters& parameters) {
  if (parameters.ClearQueue) _queue.clear();
  // The ended callback is dropped without being called; only observers hear of a stop.
  _how = {};
  if (_animator) _animator->StartPlayback();
  const std::string before = std::exchange(_playing, {});
  if (!before.empty()) Tell(OnAnimationEnded, before);
}

void VantorAnimator::OnLateUpdate() {
  // During a transition the current state is the one being left, and its time says nothing about
  // the new animation.
  if (_playing.empty() || !_animator || _animator->NextState(0)) return;
  const StateInfo state = _animator->CurrentState(0);
  if (!state.Is(StateOf(_playing))) return;  // it has not come so far
  // Time counts passes, so 1 is the end of the first. After two loops _loops is 2 and the next end
  // is at 3. Backwards, the end is at 0.
  if (_isBackwards ? state.Time <= 0 : state.Time >= _loops + 1) OnClipEnded();
}

void VantorAnimator::OnClipEnded() {
  const WrapMode wrap = _how.WrapMode.value_or(_wrapMode);
  // Turning back and looping go on only while nothing is queued; a waiting wish ends them after
  // the present pass.
  if (_queue.empty() && wrap == WrapMode::PingPong) {
    _isBackwards = !_isBackwards;
    const float speed = _how.Speed.value_or(_speed);
    // A speed of 1.5 becomes -1.5 on the way back and 1.5 again at the start.
    return _animator->SetFloat(SpeedParameter, _isBackwards ? -speed : speed);
  }
  if (_queue.empty() && wrap == WrapMode::Loop) {
    // The time of a looping state keeps growing, so the next end is moved up by one. A state that
    // does not loop is played again instead, and _loops stays as it is.
    if (_animator->CurrentState(0).Loops) {
      ++_loops;
    } else {
      _animator->Play(StateOf(_playing), 0);
    }
    return;
  }
  // ClampForever takes neither a wish nor a default: it holds its last pose, and the queue waits
  // for another call.
  if (!_queue.empty() && wrap != WrapMode::ClampForever) {
    const Wish next = _queue.front();
    _queue.pop_front();
    return Begin(next);
  }
  if (_playAutomatically && !_defaultAnimations.empty() && wrap != WrapMode::ClampForever)
    return PlayDefaultAnimation();
  // With _playing empty, OnLateUpdate returns at once until the next Begin, so this end is told
  // only once.
  const Handler<const std::string&> ended = std::exchange(_how, {}).ClipEndedCallback;
  const std::string before = std::exchange(_playing, {});
  ended(before);
  Tell(OnAnimationEnded, before);
}
