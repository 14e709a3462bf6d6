#pragma once
// Carousel: the tray of a room, and of the wardrobe. Tabs say what lies in it: the items of one collection, or tiles
// that open further ones, whose header then stands above them.
//
//   "Carousel": {
//     "CarouselSettings": "trays/Props", "CarouselInventory": { "type": "OrderedCarouselInventory" },
//     "ScrollRect": "Tray/Window", "TabContentRoot": "Tabs",
//     "TrayContentRoot": "Tray/Window", "TrayHeaderRoot": "Tray/Header"
//   }
//
// A tap on a tile, and a tile that is pulled out, are only told: see CarouselItemHandler.
#include <memory>
#include <string>
#include <vector>

#include "game/items/carousel/carousel_inventory.h"
#include "game/items/carousel/carousel_tab.h"
#include "input/pointer_event.h"
#include "scene/component.h"

class CanvasRect;
class Image;
class VUIScrollRect;

class Carousel : public Component {
  DESCRIBED;

 public:
  Event<Ref<ICarouselItem>, const PointerPtr&> CarouselItemTapped;  // with an event that has no place and drags nothing
  Event<Ref<ICarouselItem>, const PointerPtr&, Ref<VUIDragOut>> CarouselItemDraggedOut;
  Event<Ref<ICarouselTab>> CarouselTabSelected;

  void Initialize();  // once; by itself, unless data says otherwise
  Ref<ICarouselTab> CurrentTab() const { return _currentTab; }
  const std::vector<Ref<ICarouselItem>>& DisplayedItems() const { return _displayedItems; }  // in the tray's order

 protected:
  void OnWake() override;
  void OnUpdate() override;

  virtual void OnTabInstantiated(Ref<ICarouselTab> tab, const CarouselTabSettings& settings);
  ICarouselInventory& Inventory() const { return *_carouselInventory; }
  const CarouselSettings& Settings() const { return _carouselSettings->Settings; }

 private:
  using Objects = CarouselAssetOperation::Objects;
  // What is shown now: a tab, or what was opened in it.
  struct Level {
    AssetRef<Template> Layout, Tile;
    const CarouselTileCollections* Collections = nullptr;
    std::string CollectionId;
  };
  struct OpenCollection {
    Handle<CarouselTileCollectionSettingsAsset> Settings;
    Ref<ICarouselItem> Header;
  };

  void Author(Authoring& authoring);
  void OnTabLayoutInstantiated(const Objects& made);
  void OnTabsInstantiated(const Objects& made);
  void OnTabSelected(Ref<ICarouselTab> tab);

  const CarouselTabSettings* CurrentTabSettings() const;
  Level CurrentLevel() const;
  void ShowLevel();
  void OnTileLayoutInstantiated(const Objects& made);
  void PopulateTray();
  void OnTileCollectionsInstantiated(const Objects& made);
  void LetScroll(VUIDragOut& tile);  // until it is pulled out
  void OnTileItemsCreated(const ICarouselInventory::Tiles& tiles);

  void OnTileCollectionSelected(Ref<ICarouselItem> tile);
  void OnTileCollectionUnselected();
  void OnTileItemSelected(Ref<ICarouselItem> tile);
  void OnTileItemDraggedOut(Ref<VUIDragOut> dragOut, const PointerPtr& event);

  bool _initializeOnAwake = true, _isInitialized = false;
  Handle<CarouselSettingsAsset> _carouselSettings;
  std::unique_ptr<ICarouselInventory> _carouselInventory;
  Ref<VUIScrollRect> _scrollRect;
  Ref<Image> _trayContentColorRampBackgroundImage;
  std::string _trayContentBackgroundShaderColorRampTexProperty = "_ColorRampTex";
  Ref<CanvasRect> _tabContentRoot, _trayContentRoot, _trayHeaderRoot;

  CarouselAssetOperation _tabs, _level;  // what is being made
  Ref<ICarouselLayout> _tabLayout, _trayLayout;
  Guid _trayLayoutGuid;
  Ref<ICarouselTab> _currentTab;
  std::vector<OpenCollection> _openCollections;  // the innermost last
  std::vector<Ref<ICarouselItem>> _displayedItems;
};
