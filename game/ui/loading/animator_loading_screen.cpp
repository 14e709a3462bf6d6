/*
 * Shows and hides a loading screen through animator triggers, and publishes the service that knows
 * such screens. Show and Hide both go through Play, which sets the trigger and waits for the
 * matching event, or goes on at once if there is nothing to wait for. OnShown and OnHidden end
 * that wait and report to the listeners. The initializer builds the service from its screen
 * assets, hands it over to the core services and then reports success.
 */
#include "animation/animator.h"
#include "audio/audio_clip.h"
#include "authored/authoring.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/audio_video/service/audio_service.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/initializer.h"
#include "game/ui/loading/loading_screen_service.h"
#include "game/visuals/animators/animator_behaviour.h"
#include "game/visuals/animators/animator_parameter.h"
#include "object/type.h"

// AnimatorLoadingScreen: the game's loading screens. An animator brings them in and takes them away, and says through
// event assets when it has done so. They stand on a root of their scene.
class AnimatorLoadingScreen : public Component, public ILoadingScreen {
  DESCRIBED;

 public:
  // The view points into the stored string, so it is valid only while this screen lives and the
  // string is unchanged.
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
  // Either may be empty; that step then counts as ended as soon as its trigger is set.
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

TYPE(AnimatorLoadingScreen, "Vantor.VIX.UI.AnimatorLoadingScreen") {
  type.Base<Component>();
  type.Field("Animator", &AnimatorLoadingScreen::_animator);
  type.Field("ID", &AnimatorLoadingScreen::_id);
  type.Field("ShowTrigger", &AnimatorLoadingScreen::_showTrigger);
  type.Field("HideTrigger", &AnimatorLoadingScreen::_hideTrigger);
  type.Field("ShownEvent", &AnimatorLoadingScreen::_shownEvent);
  type.Field("HiddenEvent", &AnimatorLoadingScreen::_hiddenEvent);
  type.Field("Clip", &AnimatorLoadingScreen::_clip);
  type.Authoring(&AnimatorLoadingScreen::Author);
}
TYPE(LoadingScreensInitializer, "Vantor.VIX.Initialization.LoadingScreensInitializer") {
  type.Base<ScriptableInitializer>();
  type.Field("DefaultScreen", &LoadingScreensInitializer::_defaultScreen);
  type.Field("OptionalScreens", &LoadingScreensInitializer::_optionalScreens);
}

namespace {
constexpr float RoomFadeSeconds = 1.5f;
}  // namespace

// The animator on the same object is offered as the default for the field.
void AnimatorLoadingScreen::Author(Authoring& authoring) { authoring.Default(_animator, GetComponent<Animator>()); }

void AnimatorLoadingScreen::Play(const AnimatorParameter& trigger, const StateEvent& ended,
                                 void (AnimatorLoadingScreen::*then)()) {
  const bool isPlaying = _animator && _animator->IsReady();
  if (isPlaying) _animator->SetTrigger(trigger);
  // The follow-up can run before Show or Hide returns, so callers must be ready for the report
  // during their own call. With an animator but no event, the trigger is still set and the
  // animation plays on after the report.
  if (!isPlaying || !ended) return (this->*then)();
  // Each subscription made here is taken back by the method it calls. A new follow-up method must
  // do the same, or it would be called again by later events.
  ended->Invoked.Add(this, then);
}

void AnimatorLoadingScreen::Show() {
  // The fade is optional: without an audio service the screen is still shown. It starts together
  // with the show trigger, not after the animation.
  if (const auto audio = CoreServices::Get<IAudioService>()) audio->FadeOut("StageSFX", RoomFadeSeconds, false);
  Play(_showTrigger, _shownEvent, &AnimatorLoadingScreen::OnShown);
}

void AnimatorLoadingScreen::OnShown() {
  // Unsubscribing comes before the report, so a listener that shows or hides the screen again at
  // once meets no old subscription. The event is empty if Play went on without it.
  if (_shownEvent) _shownEvent->Invoked.Remove(this, &AnimatorLoadingScreen::OnShown);
  Shown(this);
}

void AnimatorLoadingScreen::Hide() {
  // The sound starts before the trigger is set and doesn't depend on the animator, so it is also
  // heard when the screen disappears at once.
  if (_clip) AudioManager::Instance().PlaySFX(_clip);
  Play(_hideTrigger, _hiddenEvent, &AnimatorLoadingScreen::OnHidden);
}

void AnimatorLoadingScreen::OnHidden() {
  // As in OnShown, the subscription ends before listeners hear of it, so the next Hide starts with
  // a new one.
  if (_hiddenEvent) _hiddenEvent->Invoked.Remove(this, &AnimatorLoadingScreen::OnHidden);
  Hidden(this);
}

void LoadingScreensInitializer::Initialize() {
  auto service = std::make_unique<LoadingScreenService>(_defaultScreen);
  // Empty entries in the list are skipped. The default screen is passed on above without such a
  // check.
  for (const Handle<LoadingScreenDescriptorAsset>& screen : _optionalScreens)
    if (screen) service->AddScreen(screen);
  // The screens are added before this line because the move leaves the local pointer empty.
  // Success is reported last, when the service can already be found.
  CoreServices::Own<ILoadingScreensService>(std::move(service));
  OnSuccess();
}
