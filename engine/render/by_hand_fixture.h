#pragma once
// Outlines, icons and flattened garments, drawn by hand step by step as the game draws them: for tests, benchmarks and
// the contact sheet.
#include <cmath>

#include <glm/gtc/matrix_transform.hpp>

#include "render/camera.h"
#include "render/command_list.h"
#include "render/renderer.h"

namespace ByHand {
using Renderers = std::vector<Ref<Renderer>>;

// Two passes; the result is in `first` again. The width is the same part of the picture at every size.
inline void Soften(CommandList& list, const DrawTarget& first, const DrawTarget& second, Int2 size, float width) {
  const Handle<Material> blur = Material::Make("blur");
  for (int pass = 0; pass < 2; ++pass) {
    list.SetGlobal("_Offset", std::sqrt(float(size.x * size.y) / (800 * 480)) * width + float(pass));
    list.Blit(pass == 0 ? first : second, pass == 0 ? second : first, blur);
  }
}

// To be attached after the transparent things.
inline std::shared_ptr<CommandList> Outline(const Camera& camera, const Renderers& renderers, Color near, Color far) {
  const Handle<Material> mask = Material::Make("outline_mask"), mark = Material::Make("outline_mark");
  const Handle<Material> outline = Material::Make("outline");
  outline->Set("_Color1", near);
  outline->Set("_Color2", far);
  const Int2 size(camera.PixelRect().Width, camera.PixelRect().Height);
  auto grey = [&](Int2 pixels) {
    return TargetInfo{.Width = pixels.x, .Height = pixels.y, .Format = PixelFormat::R8, .FollowsScale = true};
  };
  auto list = std::make_shared<CommandList>();
  list->Temporary("Mask", grey(size));
  list->SetTarget("Mask", DrawTarget());
  list->Clear(Color{1, 0, 0, 1});
  for (const Ref<Renderer>& renderer : renderers) list->Draw(renderer, mask);
  list->SetTarget({});
  for (const Ref<Renderer>& renderer : renderers) list->Draw(renderer, mark);
  list->Temporary("Soft0", grey(size / 2));
  list->Temporary("Soft1", grey(size / 2));
  list->Blit("Mask", "Soft0");
  Soften(*list, "Soft0", "Soft1", size / 2, 5);
  list->Blit("Soft0", {}, outline);
  for (const char* name : {"Soft0", "Soft1", "Mask"}) list->Release(name);
  return list;
}

inline Handle<RenderTexture> Capture(Camera& camera, Int2 size) {
  Handle<RenderTexture> target = RenderTexture::Temporary({.Width = size.x, .Height = size.y, .DepthBits = 24});
  camera.Clear = ClearMode::Color;
  camera.Background = {0, 0, 0, 0};
  camera.SetTarget(target);
  camera.Render();
  camera.SetTarget(nullptr);
  return target;
}

struct Icon {
  Picture Colors, Silhouette, Outline;
};

inline Icon CaptureIcon(Camera& camera, const Renderers& renderers, Int2 size, float larger = 3) {
  std::vector<std::vector<Handle<Material>>> own;
  const Handle<Material> white = Material::Make("silhouette");
  white->Set("_Cull", 0);
  for (const Ref<Renderer>& renderer : renderers) {
    own.push_back(renderer->Materials());
    renderer->SetMaterials({white});
  }
  const Handle<RenderTexture> silhouette = Capture(camera, size);
  for (size_t i = 0; i < renderers.size(); ++i) renderers[i]->SetMaterials(own[i]);

  const TargetInfo grey{.Width = size.x / 2, .Height = size.y / 2, .Format = PixelFormat::R8};
  const Handle<RenderTexture> soft = RenderTexture::Temporary(grey), other = RenderTexture::Temporary(grey);
  const Handle<RenderTexture> small = RenderTexture::Temporary({.Width = size.x, .Height = size.y});
  CommandList list;
  list.Blit(Capture(camera, Int2(Vec2(size) * larger)), small, Material::Make("shrink"));
  list.Blit(silhouette, soft, Material::Make("inverse"));
  Soften(list, soft, other, size / 2, 5);
  list.Run();
  return {small->Pixels(), silhouette->Pixels(), soft->Pixels()};
}

// The first material fills the square without covering it; then all of them lie where the texture coordinates say.
inline void Unwrap(const Handle<RenderTexture>& into, const Handle<Mesh>& mesh,
                   const std::vector<Handle<Material>>& materials) {
  const Color own = materials[0]->Get<Color>("_Color");
  materials[0]->Set("_Color", Color{own.R, own.G, own.B, 0});
  CommandList ground;
  ground.SetTarget(into);
  ground.Clear(Color{0, 0, 0, 0}, 1.0f);
  ground.SetView(glm::scale(Mat4(1), Vec3(1, 1, -1)) * glm::translate(Mat4(1), Vec3(0, 0, 1)),
                 glm::orthoRH_NO(-1.0f, 1.0f, -1.0f, 1.0f, 0.0f, 100.0f));
  ground.Draw(FullScreenQuad(), Mat4(1), materials[0]);
  ground.Run();
  materials[0]->Set("_Color", own);

  CommandList pieces;
  pieces.SetTarget(into);
  pieces.SetGlobal("_Cull", 0);
  pieces.SetGlobal("_ZWrite", 0);
  for (const Handle<Material>& material : materials) {
    pieces.SetKeyword(material, "_UNWRAP_ENABLED", true);
    pieces.Draw(mesh, Mat4(1), material);
    pieces.SetKeyword(material, "_UNWRAP_ENABLED", false);
  }
  pieces.SetGlobal("_Cull", 2);
  pieces.SetGlobal("_ZWrite", 1);
  pieces.Run();
}
}  // namespace ByHand
