#include "game/audio_video/video/video_view.h"

#include "game/audio_video/video/vantor_video_player.h"
#include "game/audio_video/video/video_player_view_flow.h"
#include "game/ui/flow/flow_manager.h"
#include "object/log.h"
#include "object/type.h"
#include "render/texture.h"

TYPE(VideoView, "Vantor.Video.VideoView") {
  type.Base<View>();
  type.Field("ResourceReference", &VideoView::_resourceReference);
  type.Field("FlowActionOnClosed", &VideoView::_flowActionOnClosed);
}

static void ClearScreen(Color color) {
  const Ref<RenderTexture> active = RenderTexture::Active();
  RenderTexture::SetActive({});
  RenderTexture::Clear(color, 1);
  RenderTexture::SetActive(active);
}

RoutineWait VideoPlayerViewFlow::UntilInFront(const View& view) {
  return Until([view = Ref<const View>(&view)] {
    if (FlowManager::IsInstanceNull()) return false;
    const FlowManager& flow = FlowManager::Instance();
    return !flow.IsBusy() && flow.CurrentView() == view;
  });
}

bool VideoPlayerViewFlow::TriggerAction(const std::string& actionKey, const FlowParameters& parameters) {
  return !actionKey.empty() && FlowManager::Instance().TriggerAction(actionKey, parameters);
}

void VideoView::OnViewLoaded(const FlowParameters& parameters) {
  View::OnViewLoaded(parameters);
  if (const std::any* action = parameters.Find(ActionParameter)) _flowActionOnClosed = TextOf(*action);
  if (parameters.Find(ResourceParameter)) {
    const auto* reference = parameters.Find<AssetRef<VideoResource>>(ResourceParameter);
    _resourceReference = reference ? *reference : AssetRef<VideoResource>();
  }
  if (_resource && _resource->GLClearOnLoad) ClearScreen(_resource->ClearOnLoadColor);
}

void VideoView::OnViewOpened() {
  View::OnViewOpened();
  LoadVideoResource();
}

Routine VideoView::ShowFilm() {
  const Request<Handle<VideoResource>> load = _resourceReference.Load();
  const Handle<VideoResource> loaded = co_await load;
  if (!loaded) {
    Log::Warning("There is no film to show; " + Key + " leads on", this);
    Leave();
    co_return;
  }
  _resource = CopyAsset(*loaded);
  co_await VideoPlayerViewFlow::UntilInFront(*this);
  if (!Play(_resource)) Leave();
}

bool VideoView::Play(Handle<VideoResource> resource) {
  VideoPlayerCallbacks callbacks;
  callbacks.PlaybackCompleted.Add(this, &VideoView::OnVideoCompleted);
  callbacks.PlaybackSkipped.Add(this, &VideoView::OnVideoSkipped);
  return VantorVideoPlayer::TriggerVideoView(resource, callbacks);
}

// The screen with the film has gone, whether or not it could open.
void VideoView::OnFocusGain() {
  View::OnFocusGain();
  Leave();
}

void VideoView::Leave() {
  if (!std::exchange(_isLeaving, true)) StartRoutine(LeaveWhenInFront());
}

Routine VideoView::LeaveWhenInFront() {
  co_await VideoPlayerViewFlow::UntilInFront(*this);
  TriggerFlowActionOnClosed();
}

void VideoView::TriggerFlowActionOnClosed() {
  _resource = nullptr;
  _resourceReference.Release();
  VideoPlayerViewFlow::TriggerAction(_flowActionOnClosed, Parameters());
}

void VideoView::OnViewClosed() {
  View::OnViewClosed();
  if (_resource && _resource->GLClearOnClose) ClearScreen(_resource->ClearOnCloseColor);
  _resource = nullptr;
  _resourceReference.Release();
}
