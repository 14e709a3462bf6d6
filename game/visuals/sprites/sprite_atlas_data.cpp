#include "game/visuals/sprites/sprite_atlas_data.h"

#include "assets/bundle.h"
#include "assets/template.h"
#include "object/type.h"
#include "render/material.h"

TYPE(VantorSpriteAnchor, "Vantor.Sprites.AtlasBuilder.VantorSpriteAnchor") {
  type.Member("TopLeft", VantorSpriteAnchor::TopLeft);
  type.Member("TopCenter", VantorSpriteAnchor::TopCenter);
  type.Member("TopRight", VantorSpriteAnchor::TopRight);
  type.Member("MiddleLeft", VantorSpriteAnchor::MiddleLeft);
  type.Member("MiddleCenter", VantorSpriteAnchor::MiddleCenter);
  type.Member("MiddleRight", VantorSpriteAnchor::MiddleRight);
  type.Member("BottomLeft", VantorSpriteAnchor::BottomLeft);
  type.Member("BottomCenter", VantorSpriteAnchor::BottomCenter);
  type.Member("BottomRight", VantorSpriteAnchor::BottomRight);
  type.Member("Custom", VantorSpriteAnchor::Custom);
}
TYPE(SpriteData, "Vantor.Sprites.SpriteData") {
  type.Field("Name", &SpriteData::Name);
  type.Field("Vertices", &SpriteData::Vertices);
  type.Field("Uvs", &SpriteData::Uvs);
  type.Field("Indices", &SpriteData::Indices);
  type.Field("Material", &SpriteData::Material);
  type.Field("MaterialAssetReferenceGuid", &SpriteData::MaterialAssetReferenceGuid);
  type.Field("SourceTextureGuid", &SpriteData::SourceTextureGuid);
  type.Field("Anchor", &SpriteData::Anchor);
}
TYPE(AtlasDataResolution, "Vantor.Sprites.AtlasDataResolution") {
  type.Field("Scale", &AtlasDataResolution::Scale);
  type.Field("SpriteDataList", &AtlasDataResolution::SpriteDataList);
  type.Field("MaterialAssetReferences", &AtlasDataResolution::MaterialAssetReferences);
}
TYPE(VantorSpriteAtlasData, "Vantor.Sprites.VantorSpriteAtlasData") {
  type.Base<Component>();
  type.Field("AtlasName", &VantorSpriteAtlasData::AtlasName);
  type.Field("Resolutions", &VantorSpriteAtlasData::Resolutions);
  type.Field("Sprites", &VantorSpriteAtlasData::Sprites);
}

const AtlasDataResolution* VantorSpriteAtlasData::ResolutionFor(float screenScale) const {
  for (const AtlasDataResolution& resolution : Resolutions)
    if (resolution.Scale <= screenScale) return &resolution;
  return Resolutions.empty() ? nullptr : &Resolutions.back();
}

Ref<const VantorSpriteAtlasData> AssetBundleExtensions::LoadAtlasData(AssetBundle& bundle, const std::string& name) {
  const Handle<Template> found = bundle.Load<Template>(name);
  const Ref<VantorSpriteAtlasData> atlas = found ? found->Root().GetComponent<VantorSpriteAtlasData>() : nullptr;
  if (atlas) atlas->SourceBundle = bundle;
  return atlas;
}
