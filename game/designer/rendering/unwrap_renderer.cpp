#include "game/designer/rendering/unwrap_renderer.h"

#include <glm/gtc/matrix_transform.hpp>

#include "object/error.h"
#include "render/command_list.h"
#include "render/renderer.h"

namespace {
constexpr const char *Unwrapped = "_UNWRAP_ENABLED", *Printed = "_PATTERN_ENABLED";

// Looks along the target's forward axis.
void SetView(CommandList& list, const SceneObject& target) {
  const Quat turn = target.Rotation();
  const Pose behind{target.Position() - turn * Vec3(0, 0, 1), turn};
  list.SetView(glm::scale(Mat4(1), Vec3(1, 1, -1)) * glm::inverse(behind.ToMatrix()),
               glm::orthoRH_NO(-0.5f, 0.5f, -0.5f, 0.5f, 0.0f, 100.0f));
}

// So that no dark seam shows where a small size of the texture mixes cloth with what lies beside it.
void DrawGround(const Handle<RenderTexture>& into, const Handle<Material>& cloth, const SceneObject& target) {
  const Color own = cloth->Get<Color>("_Color");
  const bool isPrinted = cloth->HasKeyword(Printed);
  cloth->Set("_Color", Color{own.R, own.G, own.B, 0});
  cloth->SetKeyword(Printed, false);
  CommandList ground;
  ground.SetTarget(into);
  SetView(ground, target);
  ground.Draw(FullScreenQuad(), Pose{target.Position(), target.Rotation(), Vec3(0.5f)}.ToMatrix(), cloth);
  ground.Run();
  cloth->SetKeyword(Printed, isPrinted);
  cloth->Set("_Color", own);
}

void DrawPieces(CommandList& list, const Ref<Renderer>& renderer) {
  const auto garment = renderer.As<SkinnedMeshRenderer>();
  for (const Handle<Material>& material : renderer->Materials()) {
    if (!material) continue;
    list.SetKeyword(material, Unwrapped, true);
    if (garment && garment->GetMesh())
      list.Draw(garment->GetMesh(), garment->OwnObject().ToWorld(), material);  // no pose needs to be reckoned
    else
      list.Draw(renderer, material);
    list.SetKeyword(material, Unwrapped, false);
  }
}
}  // namespace

void ClothingDesignerUnwrapRenderer::Render(const Handle<RenderTexture>& into,
                                            const std::vector<Ref<Renderer>>& renderers, const SceneObject& target) {
  if (!into) throw NullArgumentError("renderTexture");
  CommandList empty;
  empty.SetTarget(into);
  empty.Clear(Color{0, 0, 0, 0}, 1.0f);
  empty.Run();
  const Ref<Renderer> first = renderers.empty() ? nullptr : renderers.front();
  if (first && !first->Materials().empty() && first->Materials().front())
    DrawGround(into, first->Materials().front(), target);

  CommandList pieces;
  pieces.SetTarget(into);
  pieces.SetGlobal("_Cull", 0);
  pieces.SetGlobal("_ZWrite", 0);
  SetView(pieces, target);
  for (const Ref<Renderer>& renderer : renderers)
    if (renderer && renderer->IsEnabled()) DrawPieces(pieces, renderer);
  pieces.SetGlobal("_Cull", 2);
  pieces.SetGlobal("_ZWrite", 1);
  pieces.Run();
}
