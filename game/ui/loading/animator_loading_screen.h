#pragma once
// AnimatorLoadingScreen: the game's loading screens. An animator brings them in and takes them away, and says through
// event assets when it has done so. They stand on a root of their scene.
#include "audio/audio_clip.h"
#include "game/core/startup/initializer.h"
#include "game/ui/loading/loading_screen_service.h"
#include "game/visuals/animators/animator_behaviour.h"
#include "game/visuals/animators/animator_parameter.h"

class Authoring;

class AnimatorLoadingScreen : public Component, public ILoadingScreen {
  DESCRIBED;

 public:
  std::string_view ID() const override { return _id; }
  void Show() override;
  void Hide() override;

 private:
  using StateEvent = Handle<ScriptableAnimatorStateEvent>;
  void Author(Authoring& authoring);
  // Without an animator that could say so, it has ended at once.
  void Play(const AnimatorParameter& trigger, const StateEvent& ended, void (AnimatorLoadingScreen::*then)());
  void OnShown();
  void OnHidden();

  Ref<Animator> _animator;
  std::string _id;
  AnimatorParameter _showTrigger, _hideTrigger;
  StateEvent _shownEvent, _hiddenEvent;
  Handle<AudioClip> _clip;  // heard as it leaves
};

// Publishes the service with all screens that it knows from the start.
class LoadingScreensInitializer : public ScriptableInitializer {
  DESCRIBED;

 public:
  void Initialize() override;

 private:
  Handle<LoadingScreenDescriptorAsset> _defaultScreen;
  std::vector<Handle<LoadingScreenDescriptorAsset>> _optionalScreens;
};
