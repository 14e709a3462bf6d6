#pragma once
// BlurScreenshotController: a soft, still picture of a room, behind a screen that has taken its place.
//
//   _blur->PrepareBlur(*stageCamera);                        // taken now, and not seen yet
//   _blur->Shown.Add(this, &Entry::OnBlurShown);
//   _blur->Show();
//
// The picture stands before the camera that its surface is a child of, and fills that one's view.
#include "animation/tween.h"
#include "game/visuals/outlines/outline_blur.h"
#include "render/texture.h"
#include "scene/component.h"

class Camera;
class Material;
class Renderer;

class BlurScreenshotController : public Component {
  DESCRIBED;

 public:
  Event<Ref<BlurScreenshotController>> Shown, Hidden;  // once it has faded in, or out

  bool IsScreenshotShown() const;
  void PrepareBlur(const Camera& target);
  void Show();
  void Hide();
  void Dispose();  // gives its picture back

 protected:
  void OnLateUpdate() override;
  void OnDestroyed() override { Dispose(); }

 private:
  void Capture(const Camera& target);
  void Fade(float alpha, Ease ease, Event<Ref<BlurScreenshotController>>& ended);
  void SetAlpha(float alpha);

  Ref<Renderer> _backgroundRenderer;
  Ref<Camera> _blurCamera;  // switched off; sees what the picture shows of the room
  OutlineBlur _blurOptimized;
  float _animationTime = 0.3f, _shownAlpha = 1;
  Ease _showEase = Ease::Linear, _hideEase = Ease::Linear;

  Handle<RenderTexture> _renderTexture;
  Handle<Material> _backgroundMaterialCopy;
  Tween _fade;
};
