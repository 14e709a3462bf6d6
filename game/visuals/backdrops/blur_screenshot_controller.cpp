/*
 * Renders a room once into a small blurred texture and fades a surface that shows it in and out.
 * PrepareBlur makes the texture, has Capture fill it, and puts it into a private copy of the
 * surface's material at alpha 0. Show and Hide then move that alpha through one shared tween, so a
 * new fade replaces the one before. The material copy also marks whether there is a picture:
 * without it Show and Hide do nothing.
 */
#include "game/visuals/backdrops/blur_screenshot_controller.h"

#include <algorithm>
#include <cmath>

#include "object/type.h"
#include "render/camera.h"
#include "render/material.h"
#include "render/renderer.h"
#include "render/screen.h"

// The quoted names are the keys to these private fields; the test sets two of them that way, so a
// renamed key must be changed there too.
TYPE(BlurScreenshotController, "Vantor.Game.Blur.BlurScreenshotController") {
  type.Base<Component>();
  type.Field("BackgroundRenderer", &BlurScreenshotController::_backgroundRenderer);
  type.Field("BlurCamera", &BlurScreenshotController::_blurCamera);
  type.Field("BlurOptimized", &BlurScreenshotController::_blurOptimized);
  type.Field("AnimationTime", &BlurScreenshotController::_animationTime).NonNegative();
  type.Field("ShownAlpha", &BlurScreenshotController::_shownAlpha);
  type.Field("ShowEase", &BlurScreenshotController::_showEase);
  type.Field("HideEase", &BlurScreenshotController::_hideEase);
}

namespace {
constexpr NameHash ColorProperty = "_Color", TextureProperty = "_MainTex";
constexpr float Resolution = 0.25f;  // of the screen's
}  // namespace

// True from the first visible step of a fade in until a fade out has reached 0, not only once
// Shown has been told.
bool BlurScreenshotController::IsScreenshotShown() const {
  return _backgroundMaterialCopy && _backgroundMaterialCopy->Get<Color>(ColorProperty).A > 0;
}

void BlurScreenshotController::PrepareBlur(const Camera& target) {
  const Int2 screen = Screen::Size();
  // Rounded up, so that even a screen side of 1 to 3 pixels gives a texture side of 1.
  const auto part = [](int pixels) { return int(std::ceil(float(pixels) * Resolution)); };
  _renderTexture = RenderTexture::Make(
      {.Width = part(screen.x), .Height = part(screen.y), .DepthBits = 16, .Format = PixelFormat::HalfRgba});
  Capture(target);

  // The copy keeps other users of the material from getting this texture and alpha. A second call
  // uses the same copy again and changes only its texture.
  const Handle<Material> material =
      _backgroundMaterialCopy ? _backgroundMaterialCopy : _backgroundRenderer->Materials().at(0)->Copy();
  material->Set(TextureProperty, Handle<Texture>(_renderTexture));
  _backgroundMaterialCopy = material;
  _backgroundRenderer->SetMaterials({material});
  SetAlpha(0);
  _backgroundRenderer->OwnObject().SetActive(true);
}

void BlurScreenshotController::Capture(const Camera& target) {
  _blurCamera->OwnObject().SetPosition(target.OwnObject().Position());
  _blurCamera->OwnObject().SetRotation(target.OwnObject().Rotation());
  _blurCamera->FieldOfView = target.FieldOfView;
  _blurCamera->Near = target.Near;
  _blurCamera->Far = target.Far;
  _blurCamera->SetTarget(_renderTexture);

  // Blurs at the end of the camera's rendering: its target goes to BlurA, is blurred between the
  // two temporaries, and comes back.
  const auto blur = std::make_shared<CommandList>();
  const Int2 size(_renderTexture->Width(), _renderTexture->Height());
  const TargetInfo info{.Width = size.x, .Height = size.y, .Format = PixelFormat::HalfRgba};
  blur->Temporary("BlurA", info);
  blur->Temporary("BlurB", info);
  blur->Blit({}, "BlurA");
  // Record runs as an argument, so the blur's commands enter the list before this copy of their
  // result.
  blur->Blit(_blurOptimized.Record(*blur, "BlurA", "BlurB", size), {});
  blur->Release("BlurA");
  blur->Release("BlurB");
  _blurCamera->Attach(CameraMoment::Last, blur);
  _blurCamera->Render();
  // The camera outlives this list; left attached, it would blur again at the next capture.
  _blurCamera->Detach(CameraMoment::Last, blur);
  _blurCamera->SetTarget(nullptr);
}

void BlurScreenshotController::SetAlpha(float alpha) {
  Color color = _backgroundMaterialCopy->Get<Color>(ColorProperty);
  color.A = alpha;
  _backgroundMaterialCopy->Set(ColorProperty, color);
}

void BlurScreenshotController::Fade(float alpha, Ease ease, Event<Ref<BlurScreenshotController>>& ended) {
  _fade.Stop();
  if (!_backgroundMaterialCopy) return;
  // Starts from the present alpha, so turning back halfway does not jump: hidden at 0.4, it goes
  // from 0.4 to 0, still over the whole _animationTime. The event is held by reference, which
  // works because both are members of this component and Dispose stops the tween.
  _fade = Tweens::Value(_backgroundMaterialCopy->Get<Color>(ColorProperty).A, alpha, _animationTime,
                        {this, &BlurScreenshotController::SetAlpha})
              .With(ease)
              .Then({this, [this, &ended] { ended(*this); }});
}

void BlurScreenshotController::Show() { Fade(_shownAlpha, _showEase, Shown); }
void BlurScreenshotController::Hide() { Fade(0, _hideEase, Hidden); }

void BlurScreenshotController::Dispose() {
  // Stopped first, since each step calls SetAlpha, which needs the material.
  _fade.Stop();
  _renderTexture = nullptr;
  _backgroundMaterialCopy = nullptr;
}

// Its camera may see more or less than when the picture was taken: it flies, and the screen turns. The picture keeps
// its shape and fills the view.
void BlurScreenshotController::OnLateUpdate() {
  const Ref<Camera> camera = _backgroundRenderer ? _backgroundRenderer->OwnObject().GetAbove<Camera>() : nullptr;
  // A visible alpha also means that _renderTexture is set, as both are made and dropped together.
  if (!camera || !IsScreenshotShown()) return;
  SceneObject& surface = _backgroundRenderer->OwnObject();
  // Height of the view at the surface's distance: at z = 5 and 60 degrees it is 2 * 5 * tan(30),
  // about 5.77.
  const float height = 2 * surface.LocalPosition().z * std::tan(glm::radians(camera->FieldOfView) / 2);
  const float shape = float(_renderTexture->Width()) / float(_renderTexture->Height());
  // A view wider than the picture enlarges both sides until the width fits: 1.8 against 1.35 gives
  // 1.33 times the height. In a narrower view the factor stays 1 and the picture's sides stick
  // out.
  const float filled = height * std::max(1.0f, camera->Aspect() / shape);
  surface.SetLocalScale({filled * shape, filled, 1});
}
