// RenderTextureMirror: shows on a thing what a camera of its own sees. While the thing is out of the picture, that
// camera rests.
//
//   "RenderTextureMirror": { "Camera": "Eye", "Material": "props/vanity/Mirror", "Renderers": ["Model/Glass"],
//                            "Resolution": [256, 256] }
//
// Each has a picture and a material of its own, whatever others show.
#include <algorithm>

#include "authored/authoring.h"
#include "game/platform/performance/texture_scaler.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/material.h"
#include "render/renderer.h"
#include "render/texture.h"

class RenderTextureMirror : public Component, public ITextureScaler {
  DESCRIBED;

 public:
  void ScaleTexture(float scale) override;

 protected:
  void OnStart() override;
  void OnLateUpdate() override;
  void OnDisabled() override {
    if (_camera) _camera->SetEnabled(false);
  }
  void OnDestroyed() override;

 private:
  void MakePicture();
  bool IsInSight() const;
  void Author(Authoring& authoring);

  Ref<Camera> _camera;
  Handle<Material> _material;
  std::vector<Ref<Renderer>> _renderers;
  Int2 _resolution{512, 512};
  float _scale = 1;
};

void RenderTextureMirror::ScaleTexture(float scale) {
  _scale = scale;
  if (_camera && _camera->Target()) MakePicture();
}

void RenderTextureMirror::MakePicture() {
  const Int2 size = glm::max(Int2(Vec2(_resolution) * _scale), Int2(1));
  const Handle<RenderTexture> picture =
      RenderTexture::Make({.Width = size.x, .Height = size.y, .DepthBits = 8, .Format = PixelFormat::HalfRgba});
  _camera->SetTarget(picture);
  if (_material) _material->Set("_MainTex", picture);
}

void RenderTextureMirror::OnStart() {
  if (!_camera) return;
  _camera->FollowsScale = false;
  if (_material) _material = _material->Copy();
  MakePicture();
  for (const Ref<Renderer>& renderer : _renderers)
    if (renderer) renderer->SetMaterials({_material});
}

void RenderTextureMirror::OnLateUpdate() {
  if (_camera) _camera->SetEnabled(IsInSight());
}

bool RenderTextureMirror::IsInSight() const {
  const Ref<Camera> viewer = Camera::Main();
  return viewer && std::ranges::any_of(_renderers, [&](const Ref<Renderer>& renderer) {
           if (!renderer || !renderer->IsActiveAndEnabled()) return false;
           const Bounds bounds = renderer->WorldBounds();
           const Vec3 left = viewer->WorldToViewport(bounds.Center - bounds.Extents),
                      right = viewer->WorldToViewport(bounds.Center + bounds.Extents);
           return right.z > 0 && right.x > 0 && left.x < 1 && right.y > 0 && left.y < 1;
         });
}

void RenderTextureMirror::OnDestroyed() {
  for (const Ref<Renderer>& renderer : _renderers)
    if (renderer) renderer->SetMaterials({});
}

void RenderTextureMirror::Author(Authoring& authoring) {
  if (_resolution.x < 0 || _resolution.y < 0) authoring.Mistake("Resolution", "a picture cannot be that small");
  if (_camera) _camera->SetEnabled(false);
}

TYPE(RenderTextureMirror, "Vantor.VIX.RenderTextureMirror") {
  type.Base<Component>();
  type.Field("Camera", &RenderTextureMirror::_camera);
  type.Field("Material", &RenderTextureMirror::_material);
  type.Field("Renderers", &RenderTextureMirror::_renderers);
  type.Field("Resolution", &RenderTextureMirror::_resolution);
  type.Authoring(&RenderTextureMirror::Author);
}
