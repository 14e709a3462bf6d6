#pragma once
// VantorAnimator: plays the clips of an animator by their names, one after another.
//
//   animator->Play("Wave", {.Speed = 1.2f, .ClipEndedCallback = {this, &Clown::OnWaved}});
//   animator->Play("Bow", {.Queue = true});               // when that has ended
//
// Its controller is authored to a convention: each clip has a state of its own and a trigger, both of the clip's name,
// and the float "__Speed__" is the speed of all. States whose clips are called "Custom000", "Custom001"... are places
// for clips that are added later.
//
// While nothing else plays, the default animations do, one after another or at random. Observers are told when an
// animation begins and ends, as Notifications with the object and the name.
#include <deque>
#include <map>
#include <optional>

#include "animation/controller.h"
#include "game/core/services/observers.h"
#include "object/event.h"

class Animator;
class Authoring;

struct AnimationParameters {
  std::optional<float> CrossfadeDuration;  // none: the controller's own way into the state
  bool Queue = false;                      // after what plays now
  std::optional<float> Speed;
  std::optional<::WrapMode> WrapMode;
  bool ClearQueue = true;
  Handler<const std::string&> ClipEndedCallback;
};

class VantorAnimator : public Subject {
  DESCRIBED;

 public:
  static constexpr const char *OnPlayAnimation = "ON_PLAY_ANIMATION", *OnAnimationEnded = "ON_ANIMATION_ENDED",
                              *OnAnimationDestroyed = "ON_ANIMATION_DESTROYED";

  void Play(const std::string& name, const AnimationParameters& parameters = {});
  void QueueAnimation(const std::string& name, const AnimationParameters& parameters = {});  // begins nothing by itself
  void PlayDefaultAnimation();
  void PlayOnEnableAnimation();
  void PlayAnimationClip(Handle<AnimationClip> clip, const AnimationParameters& parameters = {},
                         bool autoAddMissingClips = true);
  void SetIdleAnimations(std::vector<std::string> names) { _defaultAnimations = std::move(names); }
  void Stop(const AnimationParameters& parameters = {});  // it holds the pose that it has
  void PauseAnimation();                                  // until it is resumed
  void ResumeAnimation();
  bool IsPlaying() const { return !_playing.empty(); }
  bool IsPlaying(const std::string& name) const;                    // on any layer
  const std::string& CurrentAnimation() const { return _playing; }  // empty: none
  float Speed() const { return _speed; }
  void SetSpeed(float speed);
  void ResetParameters();  // what plays goes on as if nothing had been asked for it

  // Another one, authored to the same convention. Clips that were added stay, as far as it has places.
  void SetAnimationController(Handle<Controller> controller);
  std::vector<Handle<AnimationClip>> AllAnimations() const;
  void ResetTriggers();  // those that would start one of them
  bool HasAnimation(const std::string& name) const { return bool(GetAnimationClip(name)); }
  bool HasAnimationClip(const Handle<AnimationClip>& clip) const { return clip && HasAnimation(clip->Name()); }
  // `inChildren`: else that of another one on its animator's object or below.
  Handle<AnimationClip> GetAnimationClip(const std::string& name, bool inChildren = false) const;
  // Takes one of the free places; a warning if there is none.
  void AddAnimationClip(Handle<AnimationClip> clip);
  void RemoveAnimationClip(const std::string& name);
  int GetMaxRuntimeAnimationClipCount() const;                  // of those places, free or not
  float GetAnimationClipLength(const std::string& name) const;  // seconds; 0 if there is none

  // The child called "Root", in any letter case, holds all that is seen of it.
  bool IsRootActive() const;  // also if there is none
  void ToggleRoot(bool isActive);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;
  void OnDestroyed() override;

 private:
  struct Wish {
    std::string Name;
    AnimationParameters How;
  };
  void Author(Authoring& authoring);
  void PlayNamed(const std::string& name) { Play(name); }
  void QueueNamed(const std::string& name) { Play(name, {.Queue = true}); }
  void StopNow() { Stop(); }
  void Begin(const Wish& wish);
  void OnClipEnded();
  void Tell(const char* what, const std::string& name);
  Ref<SceneObject> Root() const;
  std::string StateOf(const std::string& name) const;  // "Custom000" for one that was added

  Ref<Animator> _animator;
  std::vector<std::string> _defaultAnimations;
  bool _playDefaultAtRandom = false, _playAutomatically = true;
  std::string _onEnabledAnimation;
  WrapMode _wrapMode = WrapMode::Default;
  float _speed = 1;

  std::string _playing;
  AnimationParameters _how;
  bool _isBackwards = false;
  int _loops = 0;  // of its state that have ended
  std::deque<Wish> _queue;
  size_t _nextDefault = 0;
  std::map<std::string, Handle<AnimationClip>> _added;  // by the place that each has
  Handle<OverrideController> _controller;
};
