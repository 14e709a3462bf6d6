#include "game/ui/loading/screen_buffer_loading_screen.h"

#include <algorithm>

#include "game/core/time/delay_call.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/command_list.h"

TYPE(LoadingScreenMode, "Vantor.Flow.LoadingScreenMode") {
  type.Member("Camera", LoadingScreenMode::Camera);
  type.Member("RenderTexture", LoadingScreenMode::RenderTexture);
}
TYPE(ScreenBufferLoadingScreen, "Vantor.Flow.ScreenBufferLoadingScreen") {
  type.Base<LoadingScreen>();
  type.Field("CurrentMode", &ScreenBufferLoadingScreen::CurrentMode);
  type.Field("FadeSeconds", &ScreenBufferLoadingScreen::FadeSeconds);
  type.Field("Blocker", &ScreenBufferLoadingScreen::_blocker);
}

namespace {
constexpr float AfterAllOthers = 100;
constexpr float LongestStep = 1 / 30.0f;  // seconds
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

void ScreenBufferLoadingScreen::Show(std::function<void()> shown, const FlowParameters& parameters) {
  _isStarting = true;
  _isFading = false;
  _opacity = 1;
  _picture = nullptr;
  if (_camera) _camera->SetEnabled(true);
  if (_blocker) _blocker->SetActive(true);
  DelayCall::ByOneFrame(this, [this, shown = std::move(shown), parameters] {
    _isStarting = false;
    LoadingScreen::Show(shown, parameters);
  });
}

void ScreenBufferLoadingScreen::Apply(RenderTexture& source, const DrawTarget& destination) {
  CommandList list;
  if (!_picture) {
    _picture = RenderTexture::Make({.Width = source.Width(), .Height = source.Height()});
    list.Blit(Handle<RenderTexture>(&source), _picture);
  }
  if (!_fade) _fade = Material::Make("fade");
  _fade->Set("_Opacity", _opacity);
  list.Blit(_picture, destination, _fade);
  list.Run();
}

void ScreenBufferLoadingScreen::OnShown() {
  LoadingScreen::OnShown();
  if (CurrentMode != LoadingScreenMode::Camera) return;
  _stopped = Camera::AllEnabled();
  for (const Ref<Camera>& camera : _stopped) camera->SetEnabled(false);
}

void ScreenBufferLoadingScreen::Hide(std::function<void()> hidden) {
  if (_blocker) _blocker->SetActive(false);
  _isFading = bool(_camera);
  LoadingScreen::Hide(std::move(hidden));
}

// The first frame of a new screen may have taken long: it counts as a short one.
void ScreenBufferLoadingScreen::OnUpdate() {
  if (!_isFading) return;
  _opacity -= FadeSeconds > 0 ? std::min(Time::Delta(), LongestStep) / FadeSeconds : 1;
  if (_opacity > 0) return;
  _isFading = false;
  _camera->SetEnabled(false);
  _picture = nullptr;
}

void ScreenBufferLoadingScreen::OnHidden() {
  LoadingScreen::OnHidden();
  for (const Ref<Camera>& camera : std::exchange(_stopped, {}))
    if (camera) camera->SetEnabled(true);
}
