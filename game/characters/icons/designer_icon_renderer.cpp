/*
 * Loads a studio's scene and passes requests for pictures on to the studio found among its roots.
 * Loading starts in the constructor and the destructor releases it, so this object must outlive
 * its use of the studio.
 */
#include "game/characters/icons/designer_icon_renderer.h"

#include "assets/scene_source.h"
#include "game/characters/character_instance.h"
#include "game/core/scene/scene_objects.h"
#include "object/log.h"

ClothingDesignerIconRenderer::ClothingDesignerIconRenderer(const AssetRef<SceneSource>& sceneReference)
    : _scene(sceneReference.LoadScene()) {}

ClothingDesignerIconRenderer::~ClothingDesignerIconRenderer() { _scene.Release(); }

CapturedIcon ClothingDesignerIconRenderer::CaptureIcon(const std::string& itemId, SceneObject& root,
                                                       const std::vector<Ref<Renderer>>& renderers,
                                                       const std::vector<Ref<Animator>>& animators,
                                                       IconParts parts) const {
  // The studio is looked up on each call, so no pointer into the scene is held between pictures.
  const Scene scene = _scene.Result();
  const auto studio = scene ? FindRootComponent<IIconCaptureInGame>(scene) : nullptr;
  if (studio) return studio->CaptureIcon(itemId, root, renderers, animators, parts);
  Log::Error("There is no studio to picture " + itemId);
  return {};
}

// The doll's id goes along as the item id, so it selects the pose override and the studio's
// trigger.
CapturedIcon ClothingDesignerIconRenderer::CaptureDoll(const ICharacterInstance& doll, IconParts parts) const {
  return CaptureIcon(doll.ID(), *doll.Root(), doll.Renderers(), doll.Animators(), parts);
}
