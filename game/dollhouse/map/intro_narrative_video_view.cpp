#include "game/audio_video/video/video_view.h"
#include "game/persistence/saves/save_manager.h"
#include "object/type.h"
#include "scene/scenes.h"

// The film before the map, shown at each start until it has once come to its end or been skipped.
class IntroNarrativeVideoView : public VideoView {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;

 protected:
  void TriggerFlowActionOnClosed() override;
  static void SaveVideoCompleteKey();
};

TYPE(IntroNarrativeVideoView, "Vantor.VIX.UI.IntroNarrativeVideoView") { type.Base<VideoView>(); }

void IntroNarrativeVideoView::OnViewLoaded(const FlowParameters& parameters) {
  VideoView::OnViewLoaded(parameters);
  Scenes::SetActive(OwnObject().GetScene());
}

void IntroNarrativeVideoView::TriggerFlowActionOnClosed() {
  if (FlowActionOnClosed().empty()) return;
  VideoView::TriggerFlowActionOnClosed();
  SaveVideoCompleteKey();
}

void IntroNarrativeVideoView::SaveVideoCompleteKey() {
  if (!SaveManager::IsInstanceNull()) SaveManager::Instance().Save("IsIntroVideoCompleted", true);
}
