#pragma once
// ClothingDesignerIconRenderer: a studio for pictures, in a scene of its own that is open as long as this lives.
//
//   ClothingDesignerIconRenderer studio(_studioReference);
//   ... later, once it is there:
//   const CapturedIcon icon = studio.CaptureIcon("Dress", *doll->Root(), garment->Renderers(), {doll->GetAnimator()});
//
// Until the scene has loaded, and without a studio in it, pictures are empty.
#include "assets/asset_ref.h"
#include "game/characters/icons/character_capture_in_game.h"
#include "scene/scenes.h"

class ICharacterInstance;
class SceneSource;

class ClothingDesignerIconRenderer {
 public:
  explicit ClothingDesignerIconRenderer(const AssetRef<SceneSource>& sceneReference);
  ClothingDesignerIconRenderer(const ClothingDesignerIconRenderer&) = delete;
  ~ClothingDesignerIconRenderer();

  Request<> Loaded() const { return _scene; }
  CapturedIcon CaptureIcon(const std::string& itemId, SceneObject& root, const std::vector<Ref<Renderer>>& renderers,
                           const std::vector<Ref<Animator>>& animators, IconParts parts = IconParts::All) const;
  CapturedIcon CaptureDoll(const ICharacterInstance& doll, IconParts parts = IconParts::All) const;

 private:
  Request<Scene> _scene;
};
