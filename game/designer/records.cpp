#include "game/designer/records.h"

#include "animation/clip.h"
#include "data/text.h"
#include "object/type.h"

TYPE(ClothingDesignerDecalSettings, "Vantor.VIX.ClothingDesigner.ClothingDesignerDecalSettings") {
  type.Field("Position", &ClothingDesignerDecalSettings::Position);
  type.Field("Rotation", &ClothingDesignerDecalSettings::Rotation);
  type.Field("TextureScale", &ClothingDesignerDecalSettings::TextureScale);
}
TYPE(ClothingDesignerPatternSettings, "Vantor.VIX.ClothingDesigner.ClothingDesignerPatternSettings") {
  type.Field("CenterPoint", &ClothingDesignerPatternSettings::CenterPoint);
  type.Field("Rotation", &ClothingDesignerPatternSettings::Rotation);
  type.Field("TextureOffset", &ClothingDesignerPatternSettings::TextureOffset);
  type.Field("TextureScale", &ClothingDesignerPatternSettings::TextureScale);
}
TYPE(ClothingDesignerTemplate, "Vantor.VIX.ClothingDesigner.ClothingDesignerTemplate") {
  type.Base<Asset>();
  type.Field("ID", &ClothingDesignerTemplate::ID);
  type.Field("Picture", &ClothingDesignerTemplate::Picture);
  type.Field("CustomizationAssets", &ClothingDesignerTemplate::CustomizationAssets);
  type.Field("Cloth", &ClothingDesignerTemplate::Cloth);
  type.Field("SplatMap", &ClothingDesignerTemplate::SplatMap);
  type.Field("Colors", &ClothingDesignerTemplate::Colors);
  type.Field("DecalSettings", &ClothingDesignerTemplate::DecalSettings);
  type.Field("PatternSettings", &ClothingDesignerTemplate::PatternSettings);
}
TYPE(ClothingDesignerColorPalette, "Vantor.VIX.ClothingDesigner.ClothingDesignerColorPalette") {
  type.Field("ID", &ClothingDesignerColorPalette::ID);
  type.Field("Colors", &ClothingDesignerColorPalette::Colors);
  type.Field("Picture", &ClothingDesignerColorPalette::Picture);
}
TYPE(ClothingDesignerPattern, "Vantor.VIX.ClothingDesigner.ClothingDesignerPattern") {
  type.Field("ID", &ClothingDesignerPattern::ID);
  type.Field("Picture", &ClothingDesignerPattern::Picture);
  type.Field("Texture", &ClothingDesignerPattern::Texture);
  type.Field("Tiling", &ClothingDesignerPattern::Tiling);
}
TYPE(ClothingDesignerDecal, "Vantor.VIX.ClothingDesigner.ClothingDesignerDecal") {
  type.Field("ID", &ClothingDesignerDecal::ID);
  type.Field("Picture", &ClothingDesignerDecal::Picture);
  type.Field("Texture", &ClothingDesignerDecal::Texture);
  type.Field("Material", &ClothingDesignerDecal::Material);
}

TYPE(ClothingDesignerViewAsset::Character, "Vantor.VIX.ClothingDesigner.ClothingDesignerCharacterData") {
  type.Field("Name", &ClothingDesignerViewAsset::Character::Name);
  type.Field("IdleBreak", &ClothingDesignerViewAsset::Character::IdleBreak);
}
TYPE(ClothingDesignerViewAsset, "Vantor.VIX.ClothingDesigner.ClothingDesignerViewAsset") {
  type.Base<Asset>();
  type.Field("CharacterData", &ClothingDesignerViewAsset::CharacterData);
  type.Field("DefaultCharacter", &ClothingDesignerViewAsset::DefaultCharacter);
  type.Field("Templates", &ClothingDesignerViewAsset::Templates);
  type.Field("ColorPalettes", &ClothingDesignerViewAsset::ColorPalettes);
  type.Field("Patterns", &ClothingDesignerViewAsset::Patterns);
  type.Field("PatternColorPalette", &ClothingDesignerViewAsset::PatternColorPalette);
  type.Field("Decals", &ClothingDesignerViewAsset::Decals);
}

bool IsEmptyChoice(std::string_view id) { return id.empty() || id.find("Empty") != id.npos; }

Outfit ClothingDesignerTemplate::PiecesFor(std::string_view characterId) const {
  Outfit pieces;
  for (const Handle<CharacterCustomizationAsset>& piece : CustomizationAssets)
    if (piece && (piece->CharacterID.empty() || Compare(piece->CharacterID, characterId, TextOrder::IgnoreCase) == 0))
      pieces.push_back(piece);
  return pieces;
}

Handle<Material> ClothingDesignerTemplate::ClothIn(const std::vector<Color>& colors) const {
  const Handle<Material> cloth = Material::Make("garment");
  cloth->Set("_MainTex", Cloth);
  cloth->Set("_SplatMapTex", SplatMap);
  for (size_t i = 0; i < colors.size(); ++i) cloth->Set("_Color" + std::to_string(i), colors[i]);
  return cloth;
}

Handle<Material> ClothingDesignerDecal::MaterialAt(const ClothingDesignerDecalSettings& place) const {
  if (!Texture && !Material) return {};
  Handle<::Material> sewn = Material ? Material->Copy() : ::Material::Make("sticker");
  if (Texture) sewn->Set("_MainTex", Texture);
  sewn->SetTiling("_MainTex", place.TextureScale, place.Position);
  sewn->Set("_Rotation", place.Rotation);
  return sewn;
}
