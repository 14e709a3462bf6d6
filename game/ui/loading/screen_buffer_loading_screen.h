#pragma once
// ScreenBufferLoadingScreen: what was on the screen stays there, as a picture, until the next screen is drawn. Then it
// may fade away over it, which nobody waits for.
#include "game/ui/flow/loading_screen.h"
#include "render/camera.h"
#include "render/material.h"

enum class LoadingScreenMode {
  Camera = 0,        // the cameras that are enabled now hold; one that joins draws
  RenderTexture = 1  // a copy of the picture lies over all cameras
};

class ScreenBufferLoadingScreen : public LoadingScreen, public IImageEffect {
  DESCRIBED;

 public:
  LoadingScreenMode CurrentMode = LoadingScreenMode::Camera;
  float FadeSeconds = 0;  // of a copy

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
