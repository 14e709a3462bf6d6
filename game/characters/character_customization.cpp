#include "game/characters/character_customization.h"

#include <algorithm>

#include "assets/template.h"
#include "game/visuals/meshes/mesh_data.h"
#include "object/type.h"

TYPE(CharacterCustomization, "Vantor.Characters.Customization.CharacterCustomization") {
  type.Field("Category", &CharacterCustomization::Category);
  type.Field("CharacterID", &CharacterCustomization::CharacterID);
  type.Field("ID", &CharacterCustomization::ID);
  type.Field("SetID", &CharacterCustomization::SetID);
  type.Field("OmittedPolygons", &CharacterCustomization::OmittedPolygons);
  type.Field("ModelReference", &CharacterCustomization::ModelReference);
  type.Field("Region", &CharacterCustomization::Region);
}
TYPE(CharacterCustomizationAsset, "Vantor.Characters.Customization.Assets.CharacterCustomizationAsset") {
  type.Base<Asset>();
  type.Base<CharacterCustomization>();
  type.Field("Parent", &CharacterCustomizationAsset::Parent);
}
TYPE(CustomizationSetAsset, "Vantor.Characters.Customization.Assets.CustomizationSetAsset") {
  type.Base<Asset>();
  type.Field("Customizations", &CustomizationSetAsset::Customizations);
}
TYPE(CharacterCustomizationComponent, "Vantor.Characters.Customization.CharacterCustomizationComponent") {
  type.Base<Component>();
  type.Base<CharacterCustomization>();
}

bool CharacterCustomization::SharesRegion(const CharacterCustomization& other) const {
  return std::ranges::find_first_of(Region, other.Region) != Region.end();
}

Handle<CharacterCustomizationAsset> CharacterCustomizationAsset::Copy() const {
  Handle<CharacterCustomizationAsset> copy = MakeAsset<CharacterCustomizationAsset>(Name());
  static_cast<CharacterCustomization&>(*copy) = *this;
  copy->Parent = Parent;
  copy->_source = AssetGuid();
  return copy;
}

std::string CharacterCustomizationAsset::AssetGuid() const { return Id() ? Id().Digits() : _source; }
