#pragma once
// Small pictures of things, on nothing.
//
//   Handle<RenderTexture> silhouette = IconCaptureUtility::CaptureAlphaTexture(renderers, *camera, {256, 512});
//   Handle<Texture> icon = IconCaptureUtility::Capture(*camera, {256, 512}, 2);
//
// IconCaptureUtility::Frame(settings, renderers) first moves the camera so that they fill its picture.
#include <limits>
#include <vector>

#include "game/visuals/outlines/outline_texture.h"
#include "render/camera.h"
#include "render/renderer.h"

// How a studio takes its pictures.
class RenderSettings : public Component {
 public:
  Ref<Camera> IconCamera;  // switched off; clears to nothing
  Int2 TextureSize{256, 256};
  Vec2 ViewportBorder{0};                        // what Frame leaves free on each side, of the whole width and height
  Handle<OutlineSettingsAsset> OutlineSettings;  // none: there are no outlines

  // Drawn that many times larger and made smaller again, for soft edges: 1 to 3.
  float CaptureSizeMultiplier() const { return _captureSizeMultiplier; }
  void SetCaptureSizeMultiplier(float multiplier);

 private:
  DESCRIBED;
  float _captureSizeMultiplier = 3;
};

namespace IconCaptureUtility {
// White where they cover the view, else nothing.
Handle<RenderTexture> CaptureAlphaTexture(const std::vector<Ref<Renderer>>& renderers, Camera& camera, Int2 size);
// What the camera sees.
Handle<Texture> Capture(Camera& camera, Int2 size, float sizeMultiplier);

// How far things reach, as a camera sees them: in its viewport, and the points in the world that lie outermost.
struct ViewportData {
  Vec2 MaxViewport{-std::numeric_limits<float>::max()}, MinViewport{std::numeric_limits<float>::max()};
  Vec3 YMax, YMin, XMax, XMin;
};
// Moves the settings' camera, or zooms it if it sees without perspective, until they fill the view inside the border.
void Frame(const RenderSettings& settings, const std::vector<Ref<Renderer>>& renderers);
ViewportData GetAllRenderersBounds(const Camera& camera, const std::vector<Ref<Renderer>>& renderers);
// Widens what is known already. The offsets say how far the outermost points lie towards each side; they begin at the
// lowest number. A baked pose bears its scale already, which is then left out.
void GetMeshBounds(const Mesh& mesh, const SceneObject& object, const Camera& camera, bool resetScale,
                   ViewportData& data, Vec2& maxOffsets, Vec2& minOffsets);
void FrameOrthographicCamera(const RenderSettings& settings, bool isVerticallyBound, const ViewportData& data);
void FramePerspectiveCamera(const RenderSettings& settings, bool isVerticallyBound, const ViewportData& data);
// Lets a camera show only this part of its view, as large as the whole.
void FrameCamera(Camera& camera, Vec2 viewportMin, Vec2 viewportMax);
Mat4 PerspectiveOffCenter(float left, float right, float bottom, float top, float near, float far);
float GetHalfFOV(const Ref<const Camera>& camera, bool isVertical);  // degrees
}  // namespace IconCaptureUtility
