#include "game/items/carousel/carousel_settings.h"

#include "assets/template.h"
#include "authored/authoring.h"
#include "game/core/startup/app_initializer.h"
#include "object/type.h"
#include "render/texture.h"

TYPE(CarouselTabSettings, "Vantor.Inventory.Carousel.CarouselTabSettings") {
  type.Field("Id", &CarouselTabSettings::Id);
  type.Field("IsEditorTab", &CarouselTabSettings::IsEditorTab);
  type.Field("TabSelectedVisualSprite", &CarouselTabSettings::TabSelectedVisualSprite);
  type.Field("TabUnselectedVisualSprite", &CarouselTabSettings::TabUnselectedVisualSprite);
  type.Field("TabColorRampTexture", &CarouselTabSettings::TabColorRampTexture);
  type.Field("TilesLayoutTemplate", &CarouselTabSettings::TilesLayoutTemplate);
  type.Field("TilesTemplate", &CarouselTabSettings::TilesTemplate);
  type.Field("Tiles", &CarouselTabSettings::Tiles);
  type.Field("ContentKey", &CarouselTabSettings::ContentKey);
}
TYPE(CarouselTileCollectionSettings, "Vantor.Inventory.Carousel.CarouselTileCollectionSettings") {
  type.Field("Id", &CarouselTileCollectionSettings::Id);
  type.Field("InventoryCollectionID", &CarouselTileCollectionSettings::InventoryCollectionID);
  type.Field("TileCollectionVisualSprite", &CarouselTileCollectionSettings::TileCollectionVisualSprite);
  type.Field("TileCollectionLayoutTemplate", &CarouselTileCollectionSettings::TileCollectionLayoutTemplate);
  type.Field("TileItemTemplate", &CarouselTileCollectionSettings::TileItemTemplate);
  type.Field("SubTiles", &CarouselTileCollectionSettings::SubTiles);
}
TYPE(CarouselSettings, "Vantor.Inventory.Carousel.CarouselSettings") {
  type.Field("TabLayoutTemplate", &CarouselSettings::TabLayoutTemplate);
  type.Field("TabItemsTemplate", &CarouselSettings::TabItemsTemplate);
  type.Field("Tabs", &CarouselSettings::Tabs);
}
TYPE(CarouselSettingsAsset, "Vantor.Inventory.Carousel.CarouselSettingsAsset") {
  type.Field("Settings", &CarouselSettingsAsset::Settings);
  type.Authoring(&CarouselSettingsAsset::Author);
}
TYPE(CarouselTileCollectionSettingsAsset, "Vantor.Inventory.Carousel.CarouselTileCollectionSettingsAsset") {
  type.Field("TileCollectionSettings", &CarouselTileCollectionSettingsAsset::TileCollectionSettings);
}

std::vector<const CarouselTabSettings*> CarouselSettings::ShownTabs() const {
  const bool isAtWork = InitializationSceneLoader::FirstScene().starts_with("Workbench");
  std::vector<const CarouselTabSettings*> shown;
  for (const CarouselTabSettings& tab : Tabs)
    if (isAtWork || !tab.IsEditorTab) shown.push_back(&tab);
  return shown;
}

void CarouselSettingsAsset::Author(Authoring& authoring) {
  for (const CarouselTabSettings& tab : Settings.Tabs)
    if (!tab.Tiles.empty() && !tab.ContentKey.empty())
      authoring.Mistake("Settings", "InventoryCollectionID is set, the " + std::to_string(tab.Tiles.size()) +
                                        " assigned tile(s) will be ignored!");
}
