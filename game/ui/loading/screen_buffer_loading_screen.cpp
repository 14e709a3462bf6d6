#include "game/ui/loading/screen_buffer_loading_screen.h"

#include "game/core/time/delay_call.h"
#include "object/type.h"
#include "render/command_list.h"

TYPE(LoadingScreenMode, "Vantor.Flow.LoadingScreenMode") {
  type.Member("Camera", LoadingScreenMode::Camera);
  type.Member("RenderTexture", LoadingScreenMode::RenderTexture);
}
TYPE(ScreenBufferLoadingScreen, "Vantor.Flow.ScreenBufferLoadingScreen") {
  type.Base<LoadingScreen>();
  type.Field("CurrentMode", &ScreenBufferLoadingScreen::CurrentMode);
  type.Field("Blocker", &ScreenBufferLoadingScreen::_blocker);
}

namespace {
constexpr float AfterAllOthers = 100;
}  // namespace

void ScreenBufferLoadingScreen::OnWake() {
  DestroyOnHidden = DeactivateAfterLoading = false;
  if (CurrentMode != LoadingScreenMode::RenderTexture) return;
  _camera = OwnObject().AddComponent<Camera>();
  _camera->SetEnabled(false);
  _camera->Clear = ClearMode::Nothing;
  _camera->Depth = AfterAllOthers;
  _camera->Mask = {0};
}

void ScreenBufferLoadingScreen::Cover(bool covers) {
  if (_camera) _camera->SetEnabled(covers);
  if (_blocker) _blocker->SetActive(covers);
}

void ScreenBufferLoadingScreen::Show(std::function<void()> shown, const FlowParameters& parameters) {
  _isStarting = true;
  Cover(true);
  DelayCall::ByOneFrame(this, [this, shown = std::move(shown), parameters] {
    _isStarting = false;
    LoadingScreen::Show(shown, parameters);
  });
}

void ScreenBufferLoadingScreen::Apply(RenderTexture& source, const DrawTarget& destination) {
  const Handle<RenderTexture> fresh(&source);
  CommandList list;
  if (!_picture) {
    _picture = RenderTexture::Make({.Width = source.Width(), .Height = source.Height()});
    list.Blit(fresh, _picture);
  }
  list.Blit(_picture, destination);
  list.Run();
}

void ScreenBufferLoadingScreen::OnShown() {
  LoadingScreen::OnShown();
  if (CurrentMode != LoadingScreenMode::Camera) return;
  _stopped = Camera::AllEnabled();
  for (const Ref<Camera>& camera : _stopped) camera->SetEnabled(false);
}

void ScreenBufferLoadingScreen::Hide(std::function<void()> hidden) {
  Cover(false);
  _picture = nullptr;
  LoadingScreen::Hide(std::move(hidden));
}

void ScreenBufferLoadingScreen::OnHidden() {
  LoadingScreen::OnHidden();
  for (const Ref<Camera>& camera : std::exchange(_stopped, {}))
    if (camera) camera->SetEnabled(true);
}
