#pragma once
// What a tray shows: tabs, and in each the items of one collection, or tiles that open further collections.
//
//   { "type": "CarouselSettingsAsset", "Settings": { "TabItemsTemplate": "trays/Tab", "Tabs": [
//       { "Id": "Food", "ContentKey": "PropsFood", "TilesTemplate": "trays/PropTile", ... }, ... ] } }
#include <string>
#include <vector>

#include "assets/asset_ref.h"
#include "object/described.h"

class Authoring;
class CarouselTileCollectionSettingsAsset;
class Sprite;
class Template;
class Texture;

using CarouselTileCollections = std::vector<Handle<CarouselTileCollectionSettingsAsset>>;

struct CarouselTabSettings {
  std::string Id;
  bool IsEditorTab = false;  // for whoever works on the game: only there if that begins with the workbench
  Handle<Sprite> TabSelectedVisualSprite, TabUnselectedVisualSprite;
  Handle<Texture> TabColorRampTexture;     // the colours of the tray and its tiles
  AssetRef<Template> TilesLayoutTemplate;  // an ICarouselLayout
  AssetRef<Template> TilesTemplate;        // of each tile: an ICarouselItem
  CarouselTileCollections Tiles;           // without a ContentKey
  std::string ContentKey;                  // the collection whose items are shown
};

struct CarouselTileCollectionSettings {
  std::string Id;
  std::string InventoryCollectionID;  // empty: SubTiles are shown
  AssetRef<Sprite> TileCollectionVisualSprite;
  AssetRef<Template> TileCollectionLayoutTemplate, TileItemTemplate;
  CarouselTileCollections SubTiles;
};

struct CarouselSettings {
  AssetRef<Template> TabLayoutTemplate;  // an ICarouselLayout
  AssetRef<Template> TabItemsTemplate;   // an ICarouselTab
  std::vector<CarouselTabSettings> Tabs;
  std::vector<const CarouselTabSettings*> ShownTabs() const;
};

class CarouselSettingsAsset : public Asset {
  DESCRIBED;

 public:
  CarouselSettings Settings;

 private:
  void Author(Authoring& authoring);
};

class CarouselTileCollectionSettingsAsset : public Asset {
  DESCRIBED;

 public:
  CarouselTileCollectionSettings TileCollectionSettings;
};
