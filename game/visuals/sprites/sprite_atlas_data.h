#pragma once
// An atlas as the asset compiler has built it.
//
//   Ref<const VantorSpriteAtlasData> atlas = Packaged::Find<Template>("UI/faces")->Root().GetComponent<...>();
//   const SpriteData& wink = atlas->Resolutions.back().SpriteDataList.at("wink");
#include <map>
#include <string>
#include <vector>

#include "assets/asset_ref.h"
#include "object/maths.h"
#include "scene/component.h"

class AssetBundle;
class Material;

enum class VantorSpriteAnchor {
  TopLeft,
  TopCenter,
  TopRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  BottomLeft,
  BottomCenter,
  BottomRight,
  Custom
};

// The mesh of one sprite at one resolution.
struct SpriteData {
  std::string Name;
  std::vector<Vec3> Vertices;  // around its anchor
  std::vector<Vec2> Uvs;
  std::vector<int> Indices{0, 3, 1, 2, 3, 0};
  std::string Material, MaterialAssetReferenceGuid;  // its path, and its identity
  std::string SourceTextureGuid;
  VantorSpriteAnchor Anchor = VantorSpriteAnchor::MiddleCenter;
};

struct AtlasDataResolution {
  float Scale = 1;
  std::map<std::string, SpriteData> SpriteDataList;
  std::vector<AssetRef<Material>> MaterialAssetReferences;
};

class VantorSpriteAtlasData : public Component {
 public:
  std::string AtlasName;
  std::vector<AtlasDataResolution> Resolutions;  // from the highest scale to the lowest
  std::vector<std::string> Sprites;              // a sprite's place here is its id
  Ref<AssetBundle> SourceBundle;                 // where its materials lie; none: in the game, or whatever is open

  const AtlasDataResolution* ResolutionFor(float screenScale) const;  // the highest that is not above it; else the last
};

namespace AssetBundleExtensions {
// Of a template in the bundle, which is then the source of its materials; null if it has none. It lasts as long as
// somebody holds the template.
Ref<const VantorSpriteAtlasData> LoadAtlasData(AssetBundle& bundle, const std::string& name);
}  // namespace AssetBundleExtensions
