#include <algorithm>

#include "game/core/time/delay_call.h"
#include "game/ui/flow/loading_screen.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/command_list.h"
#include "render/material.h"

// ScreenBufferLoadingScreen: what was on the screen stays there, as a picture, until the next screen is drawn. Then it
// may fade away over it, which nobody waits for.
enum class LoadingScreenMode {
  Camera = 0,        // the cameras that are enabled now hold; one that joins draws
  RenderTexture = 1  // a copy of the picture lies over all cameras
};

class ScreenBufferLoadingScreen : public LoadingScreen, public IImageEffect {
  DESCRIBED;

 public:
  LoadingScreenMode CurrentMode = LoadingScreenMode::Camera;
  float FadeSeconds = 0;         // of a copy
  Int2 TextureSize{1024, 1024};  // of a copy; 0, 0: as large as the screen
  PixelFormat TextureFormat = PixelFormat::Rgba8;

  bool IsBusy() const override { return _isStarting || LoadingScreen::IsBusy(); }
  void Show(std::function<void()> shown, const FlowParameters& parameters) override;  // begins in the next frame
  void Hide(std::function<void()> hidden) override;

  bool ChangesPicture() const override { return CurrentMode == LoadingScreenMode::RenderTexture; }
  void Apply(RenderTexture& source, const DrawTarget& destination) override;

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnShown() override;
  void OnHidden() override;

 private:
  bool _isStarting = false, _isFading = false;
  float _opacity = 1;
  Ref<SceneObject> _blocker;  // switched on as long as it stands: takes all touches
  Ref<Camera> _camera;        // draws the copy, after all others
  Handle<Material> _fade;
  Handle<RenderTexture> _picture;  // none: the next picture is copied
  std::vector<Ref<Camera>> _stopped;
};

TYPE(LoadingScreenMode, "Vantor.Flow.LoadingScreenMode") {
  type.Member("Camera", LoadingScreenMode::Camera);
  type.Member("RenderTexture", LoadingScreenMode::RenderTexture);
}
TYPE(ScreenBufferLoadingScreen, "Vantor.Flow.ScreenBufferLoadingScreen") {
  type.Base<LoadingScreen>();
  type.Field("CurrentMode", &ScreenBufferLoadingScreen::CurrentMode);
  type.Field("FadeSeconds", &ScreenBufferLoadingScreen::FadeSeconds);
  type.Field("TextureSize", &ScreenBufferLoadingScreen::TextureSize).NonNegative();
  type.Field("TextureFormat", &ScreenBufferLoadingScreen::TextureFormat);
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
    const Int2 size = TextureSize == Int2() ? Int2(source.Width(), source.Height()) : TextureSize;
    _picture = RenderTexture::Make({.Width = size.x, .Height = size.y, .Format = TextureFormat});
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
