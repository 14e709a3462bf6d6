#pragma once
// VideoView: a screen that shows one film, and then leads on.
//
//   "VideoView": { "ResourceReference": "films/IntroNarrative", "FlowActionOnClosed": "GO_TO_MAIN_MENU" }
//
// The film itself plays on the screen of "PLAY_VIDEO", which comes over this one and goes with the film. Whatever is
// wrong with it, this screen leads on.
#include "assets/asset_ref.h"
#include "game/audio_video/video/video_resource.h"
#include "game/ui/flow/view.h"

class VideoView : public View {
  DESCRIBED;

 public:
  static constexpr const char *ResourceParameter = "VIDEO_RESOURCE_REFERENCE",
                              *ActionParameter = "FLOW_ACTION_ON_CLOSED";

  const std::string& FlowActionOnClosed() const { return _flowActionOnClosed; }

  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewOpened() override;
  void OnFocusGain() override;
  void OnViewClosed() override;

 protected:
  virtual void LoadVideoResource() { StartRoutine(ShowFilm()); }
  virtual void OnVideoCompleted(Ref<VideoResource> resource) { Leave(); }
  virtual void OnVideoSkipped(Ref<VideoResource> resource) { Leave(); }
  // Once, with this screen in front and the flow at rest.
  virtual void TriggerFlowActionOnClosed();

 private:
  Routine ShowFilm();
  bool Play(Handle<VideoResource> resource);
  void Leave();
  Routine LeaveWhenInFront();

  AssetRef<VideoResource> _resourceReference;
  std::string _flowActionOnClosed;
  Handle<VideoResource> _resource;  // a copy of its own
  bool _isLeaving = false;
};
