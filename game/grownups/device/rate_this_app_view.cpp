// RateThisAppView: asks for a rating, in stores that do not ask by themselves. Whoever was speaking rests meanwhile.
#include "canvas/graphic.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/audio_video/service/audio_service.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/core/services/core_services.h"
#include "game/ui/dialogs/dialog_prompt_view.h"
#include "game/ui/styles/vui_style_resource.h"
#include "object/type.h"

class RateThisAppView : public DialogPromptView {
  DESCRIBED;

 public:
  void OnViewOpened() override;
  void OnViewClosed() override;

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void LetSpeak();

  Ref<SceneObject> _starsContainer;
  Vec3 _newPosition;  // of the message, in the place of the stars; a sheet with a layout puts it there by itself
  bool _voiceoversEnableOnPause = false, _hasPausedNarrator = false;
};

// Five stars in the colour of the house. Stores no longer want a game to ask for them: they stay hidden.
class RateThisAppPromptStars : public Component, public IVUIStylable {
  DESCRIBED;

 public:
  void SetStyle(Handle<VUIStyleResource> style) override;

 protected:
  void OnWake() override { OwnObject().SetActive(false); }

 private:
  std::vector<Ref<Image>> _images;
  Handle<VUIStyleResource> _style;
};

TYPE(RateThisAppView, "Vantor.Ratings.RateThisAppView") {
  type.Base<DialogPromptView>();
  type.Field("StarsContainer", &RateThisAppView::_starsContainer);
  type.Field("NewPosition", &RateThisAppView::_newPosition);
}
TYPE(RateThisAppPromptStars, "Vantor.Ratings.RateThisAppPromptStars") {
  type.Base<Component>();
  type.Field("Images", &RateThisAppPromptStars::_images);
  type.Field("Style", &RateThisAppPromptStars::_style);
}

namespace {
constexpr const char* Voices = "VOMaster";  // the narrator and all dolls
}

void RateThisAppView::OnWake() {
  DialogPromptView::OnWake();
  if (!_starsContainer) return;
  _starsContainer->SetActive(false);
  if (MessageText()) MessageText()->OwnObject().SetPosition(_newPosition);
}

void RateThisAppView::OnViewOpened() {
  DialogPromptView::OnViewOpened();
  AudioManager& audio = AudioManager::Instance();
  if (!audio.IsVOEnabled() || std::exchange(_voiceoversEnableOnPause, true)) return;
  audio.PauseVOSFX();
  if (const auto rooms = CoreServices::Get<IAudioService>()) rooms->Pause(Voices);
  _hasPausedNarrator = !VoiceoverManager::IsInstanceNull() && !VoiceoverManager::Instance().IsPaused();
  if (_hasPausedNarrator) VoiceoverManager::Instance().Pause();
}

void RateThisAppView::OnViewClosed() {
  LetSpeak();
  DialogPromptView::OnViewClosed();
}

void RateThisAppView::OnDestroyed() {
  LetSpeak();
  DialogPromptView::OnDestroyed();
}

void RateThisAppView::LetSpeak() {
  if (!std::exchange(_voiceoversEnableOnPause, false)) return;
  if (!AudioManager::IsInstanceNull()) AudioManager::Instance().ResumeVOSFX();
  if (const auto rooms = CoreServices::Get<IAudioService>()) rooms->Resume(Voices);
  if (std::exchange(_hasPausedNarrator, false) && !VoiceoverManager::IsInstanceNull())
    VoiceoverManager::Instance().Resume();
}

void RateThisAppPromptStars::SetStyle(Handle<VUIStyleResource> style) {
  _style = std::move(style);
  if (!_style) return;
  for (const Ref<Image>& image : _images) image->CrossFade(_style->PrimaryColor, 0, true, true);
}
