#include "game/audio_video/manager/audio_manager.h"
#include "game/audio_video/video/video_view.h"
#include "game/persistence/saves/save_manager.h"
#include "object/type.h"
#include "scene/scenes.h"

// The film before the map, shown at each start until it has once come to its end or been skipped. Its last note rings
// on until the map's song is heard.
class IntroNarrativeVideoView : public VideoView {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;

 protected:
  void OnVideoCompleted(Ref<VideoResource> resource) override;
  void OnVideoSkipped(Ref<VideoResource> resource) override;
  void TriggerFlowActionOnClosed() override;
  static void SaveVideoCompleteKey();

 private:
  void StrikeLastNote() const;

  Handle<AudioClip> _lastNote;
};

TYPE(IntroNarrativeVideoView, "Vantor.VIX.UI.IntroNarrativeVideoView") {
  type.Base<VideoView>();
  type.Field("LastNote", &IntroNarrativeVideoView::_lastNote);
}

void IntroNarrativeVideoView::OnViewLoaded(const FlowParameters& parameters) {
  VideoView::OnViewLoaded(parameters);
  Scenes::SetActive(OwnObject().GetScene());
}

void IntroNarrativeVideoView::OnVideoCompleted(Ref<VideoResource> resource) {
  StrikeLastNote();
  VideoView::OnVideoCompleted(resource);
}

void IntroNarrativeVideoView::OnVideoSkipped(Ref<VideoResource> resource) {
  StrikeLastNote();
  VideoView::OnVideoSkipped(resource);
}

void IntroNarrativeVideoView::StrikeLastNote() const {
  constexpr float AsSongs = 0.5f;  // as loud as those of rooms and of the map
  if (AudioManager::IsInstanceNull()) return;
  AudioManager::Instance().PlayMusic(_lastNote, {.CrossFade = false, .Volume = AsSongs, .PlayOneShot = true});
}

void IntroNarrativeVideoView::TriggerFlowActionOnClosed() {
  if (FlowActionOnClosed().empty()) return;
  VideoView::TriggerFlowActionOnClosed();
  SaveVideoCompleteKey();
}

void IntroNarrativeVideoView::SaveVideoCompleteKey() {
  if (!SaveManager::IsInstanceNull()) SaveManager::Instance().Save("IsIntroVideoCompleted", true);
}
