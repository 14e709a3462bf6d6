#pragma once
// VantorSprite: one picture of an atlas, standing in the room. Before the GUI camera it is as sharp as a canvas:
//
//   "VantorSprite": { "AtlasData": "UI/WidgetSample/Toys", "CurrentSprite": "bell" }
//
//   sprite->SwitchSprite("bell_down");
//
// Clips may write its SpriteId and Alpha. The renderer's own materials, if it has any, show the same picture.
#include <string>

#include "assets/template.h"
#include "game/visuals/sprites/sprite_atlas_data.h"
#include "render/renderer.h"

class VantorSprite : public Renderer {
  DESCRIBED;

 public:
  Color Tint;
  float Alpha = 1;
  void SetAlpha(float alpha) { Alpha = alpha; }

  const Handle<Template>& AtlasData() const { return _atlasData; }
  void SwitchCollection(Handle<Template> atlas);
  void SwitchCollectionAndSprite(Handle<Template> atlas, const std::string& name);
  void SetSourceBundle(Ref<AssetBundle> bundle);  // in place of the atlas's own, until another atlas comes
  const std::string& CurrentSprite() const { return _currentSprite; }
  void SwitchSprite(const std::string& name);  // one that the atlas does not have: its first
  bool HasSprite(const std::string& name) const;
  int SpriteId() const;      // its place in the atlas; -1 without one
  void SetSpriteId(int id);  // nothing if there is none

  // Pixels for a unit before the GUI camera, twice: an atlas's scale 1 is meant for half of what it is drawn at.
  static float ScreenScale();
  static void SetScreenScale(float scale);  // to look at an atlas's lower resolutions; 0: the screen's own again

  Bounds WorldBounds() const override;
  void Parts(std::vector<DrawItem>& into) override;
  bool IsAtRest() const override;

 private:
  struct Look {
    Color Tint;
    float Alpha = 1, Scale = 0;
    bool operator==(const Look&) const = default;
  };
  Look Now() const { return {Tint, Alpha, ScreenScale()}; }
  struct Source {
    float Scale = 0;  // of the screen for which it was chosen
    const AtlasDataResolution* Resolution = nullptr;
    const SpriteData* Data = nullptr;
    Handle<Material> Look;
  };
  const VantorSpriteAtlasData* Atlas() const;
  const Source& Shown() const;
  Handle<Material> FindMaterial(const std::string& path) const;
  void Choose(const AtlasDataResolution* resolution) const;

  static inline float s_customScreenScale = 0;
  Handle<Template> _atlasData;
  Ref<AssetBundle> _sourceBundle;
  std::string _currentSprite;
  mutable Source _shown;
  Handle<Mesh> _mesh;
  Look _drawn;
};
