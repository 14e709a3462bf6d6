#include "game/items/carousel/carousel.h"

#include <algorithm>

#include "assets/template.h"
#include "authored/authoring.h"
#include "canvas/graphic.h"
#include "game/items/carousel/color_ramp.h"
#include "game/items/carousel/vui_carousel_rect.h"
#include "game/ui/pointer/drag_out.h"
#include "game/ui/widgets/vui_scroll_rect.h"
#include "object/log.h"
#include "object/type.h"

TYPE(Carousel, "Vantor.Inventory.Carousel.Carousel") {
  type.Base<Component>();
  type.Field("InitializeOnAwake", &Carousel::_initializeOnAwake);
  type.Field("CarouselSettings", &Carousel::_carouselSettings);
  type.Field("CarouselInventory", &Carousel::_carouselInventory);
  type.Field("ScrollRect", &Carousel::_scrollRect);
  type.Field("TrayContentBackgroundShaderColorRampTexProperty",
             &Carousel::_trayContentBackgroundShaderColorRampTexProperty);
  type.Field("TrayContentColorRampBackgroundImage", &Carousel::_trayContentColorRampBackgroundImage);
  type.Field("TabContentRoot", &Carousel::_tabContentRoot);
  type.Field("TrayContentRoot", &Carousel::_trayContentRoot);
  type.Field("TrayHeaderRoot", &Carousel::_trayHeaderRoot);
  type.Event("CarouselItemTapped", &Carousel::CarouselItemTapped);
  type.Event("CarouselItemDraggedOut", &Carousel::CarouselItemDraggedOut);
  type.Event("CarouselTabSelected", &Carousel::CarouselTabSelected);
  type.Authoring(&Carousel::Author);
}

static void Empty(const SceneObject& object) {
  for (const Ref<SceneObject>& child : object.Children()) {
    child->SetActive(false);  // the others take its place at once
    DestroyLater(child);
  }
}

void Carousel::Author(Authoring& authoring) {
  if (!_carouselInventory) authoring.Mistake("CarouselInventory", "a tray needs one");
  if (!_scrollRect || !_tabContentRoot || !_trayContentRoot || !_trayHeaderRoot)
    authoring.Mistake("ScrollRect", "a tray needs this and its three roots");
}

void Carousel::OnWake() {
  if (_initializeOnAwake) Initialize();
}

void Carousel::Initialize() {
  if (std::exchange(_isInitialized, true)) return;
  if (!Settings().TabLayoutTemplate.HasKey())
    return Log::Error(_carouselSettings->Name() + " has no valid tab layout template", this);
  _tabs.Instantiate(Settings().TabLayoutTemplate, 1, _tabContentRoot->OwnObject(),
                    {this, &Carousel::OnTabLayoutInstantiated});
}

void Carousel::OnTabLayoutInstantiated(const Objects& made) {
  _tabLayout = made[0] ? made[0]->GetComponent<ICarouselLayout>() : nullptr;
  if (!_tabLayout) return;
  _tabs.Instantiate(Settings().TabItemsTemplate, Settings().ShownTabs().size(), *made[0],
                    {this, &Carousel::OnTabsInstantiated});
}

void Carousel::OnTabsInstantiated(const Objects& made) {
  const std::vector<const CarouselTabSettings*> shown = Settings().ShownTabs();
  Ref<ICarouselTab> first;
  for (size_t i = 0; i < made.size(); ++i) {
    const Ref<ICarouselTab> tab = made[i] ? made[i]->GetComponent<ICarouselTab>() : nullptr;
    if (!tab) continue;
    OnTabInstantiated(tab, *shown[i]);
  }
  for (const Ref<SceneObject>& object : made)
    if (!first && object && object->IsActiveItself()) first = object->GetComponent<ICarouselTab>();
  if (first && !_currentTab) first->SetSelected(true);
}

void Carousel::OnTabInstantiated(Ref<ICarouselTab> tab, const CarouselTabSettings& settings) {
  tab->Initialize(settings);
  _tabLayout->Add(tab->Transform());
  tab->Selected.Add(this, &Carousel::OnTabSelected);
}

void Carousel::OnTabSelected(Ref<ICarouselTab> tab) {
  if (_currentTab && _currentTab->Id() == tab->Id()) return;
  if (const Ref<ICarouselTab> before = std::exchange(_currentTab, tab)) before->SetSelected(false);
  _openCollections.clear();
  Empty(_trayHeaderRoot->OwnObject());
  ShowColorRamp(_trayContentColorRampBackgroundImage, _trayContentBackgroundShaderColorRampTexProperty,
                CurrentTabSettings()->TabColorRampTexture);
  ShowLevel();
  CarouselTabSelected(tab);
}

const CarouselTabSettings* Carousel::CurrentTabSettings() const {
  const std::vector<CarouselTabSettings>& tabs = Settings().Tabs;
  const auto found = std::find_if(tabs.begin(), tabs.end(), [&](auto& tab) { return tab.Id == _currentTab->Id(); });
  return &*found;
}

Carousel::Level Carousel::CurrentLevel() const {
  if (_openCollections.empty()) {
    const CarouselTabSettings& tab = *CurrentTabSettings();
    return {tab.TilesLayoutTemplate, tab.TilesTemplate, &tab.Tiles, tab.ContentKey};
  }
  const CarouselTileCollectionSettings& opened = _openCollections.back().Settings->TileCollectionSettings;
  return {opened.TileCollectionLayoutTemplate, opened.TileItemTemplate, &opened.SubTiles, opened.InventoryCollectionID};
}

// Whatever is still being made for the level before does not come any more.
void Carousel::ShowLevel() {
  _displayedItems.clear();
  _level.Release();
  _carouselInventory->CancelTileItems();
  _trayHeaderRoot->OwnObject().SetActive(!_openCollections.empty());
  const AssetRef<Template> layout = CurrentLevel().Layout;
  if (_trayLayout && _trayLayoutGuid == layout.Id()) {
    Empty(_trayLayout->Transform());
    return PopulateTray();
  }
  Empty(_trayContentRoot->OwnObject());
  _trayLayout = nullptr;
  _trayLayoutGuid = layout.Id();
  if (!layout.HasKey())
    return Log::Error("The tab " + _currentTab->Id() + " has no valid layout template reference", this);
  _level.Instantiate(layout, 1, _trayContentRoot->OwnObject(), {this, &Carousel::OnTileLayoutInstantiated});
}

void Carousel::OnTileLayoutInstantiated(const Objects& made) {
  _trayLayout = made[0] ? made[0]->GetComponent<ICarouselLayout>() : nullptr;
  if (!_trayLayout) return;
  _scrollRect->Content = CanvasRect::Of(*made[0]);
  PopulateTray();
}

void Carousel::PopulateTray() {
  _scrollRect->StopMovement();
  _scrollRect->Content->SetAnchoredPosition({});
  const Level level = CurrentLevel();
  if (level.CollectionId.empty()) {
    _level.Instantiate(level.Tile, level.Collections->size(), _trayLayout->Transform(),
                       {this, &Carousel::OnTileCollectionsInstantiated});
  } else {
    _carouselInventory->CreateTileItems(_carouselInventory->GetItems(level.CollectionId), level.Tile,
                                        _trayLayout->Transform(), {this, &Carousel::OnTileItemsCreated});
  }
}

void Carousel::OnTileCollectionsInstantiated(const Objects& made) {
  const CarouselTileCollections& collections = *CurrentLevel().Collections;
  for (size_t i = 0; i < made.size(); ++i) {
    const Ref<ICarouselItem> tile = made[i] ? made[i]->GetComponent<ICarouselItem>() : nullptr;
    if (!tile || !collections[i]) continue;
    const CarouselTileCollectionSettings& settings = collections[i]->TileCollectionSettings;
    tile->Initialize(settings.Id, settings.TileCollectionVisualSprite, nullptr);
    tile->SetBackgroundColorRampTexture(CurrentTabSettings()->TabColorRampTexture);
    tile->Selected.Add(this, &Carousel::OnTileCollectionSelected);
    if (const auto collection = made[i]->GetComponent<ICarouselTileCollection>())
      collection->Unselected.Add(this, &Carousel::OnTileCollectionUnselected);
    if (const Ref<VUIDragOut> dragOut = tile->DragOut()) LetScroll(*dragOut);
    _trayLayout->Add(*made[i]);
  }
}

void Carousel::LetScroll(VUIDragOut& tile) {
  tile.BeginDragPassThrough.Add(_scrollRect.Get(), &ScrollView::OnBeginDrag);
  tile.DragPassThrough.Add(_scrollRect.Get(), &ScrollView::OnDrag);
  tile.EndDragPassThrough.Add(_scrollRect.Get(), &ScrollView::OnEndDrag);
}

void Carousel::OnTileItemsCreated(const ICarouselInventory::Tiles& tiles) {
  for (const Ref<ICarouselItem>& tile : tiles) {
    tile->Selected.Add(this, &Carousel::OnTileItemSelected);
    tile->SetBackgroundColorRampTexture(CurrentTabSettings()->TabColorRampTexture);
    _displayedItems.push_back(tile);
    if (const Ref<VUIDragOut> dragOut = tile->DragOut()) {
      dragOut->DraggedOut.Add(this, &Carousel::OnTileItemDraggedOut);
      LetScroll(*dragOut);
    }
    _trayLayout->Add(tile->Transform());
  }
}

// The tile itself becomes the header, and the one of the level above waits behind it.
void Carousel::OnTileCollectionSelected(Ref<ICarouselItem> tile) {
  const CarouselTileCollections& collections = *CurrentLevel().Collections;
  const auto opened = std::find_if(collections.begin(), collections.end(),
                                   [&](auto& one) { return one && one->TileCollectionSettings.Id == tile->Id(); });
  if (opened == collections.end()) return;
  if (!_openCollections.empty()) _openCollections.back().Header->Transform().SetActive(false);
  SceneObject& header = tile->Transform();
  header.SetParent(_trayHeaderRoot->OwnObject(), Keep::Local);
  CanvasRect& place = CanvasRect::Of(header);
  place.SetAnchorMin(Vec2(0.5f));  // the row had it at its corner
  place.SetAnchorMax(Vec2(0.5f));
  place.SetAnchoredPosition({});
  if (const auto collection = header.GetComponent<ICarouselTileCollection>()) collection->ToggleSelectable(false);
  _openCollections.push_back({*opened, tile});
  ShowLevel();
}

void Carousel::OnTileCollectionUnselected() {
  if (_openCollections.empty()) return;
  DestroyLater(_openCollections.back().Header->Transform());
  _openCollections.pop_back();
  if (!_openCollections.empty()) _openCollections.back().Header->Transform().SetActive(true);
  ShowLevel();
}

void Carousel::OnTileItemSelected(Ref<ICarouselItem> tile) {
  CarouselItemTapped(tile, std::make_shared<PointerEvent>());
}

void Carousel::OnTileItemDraggedOut(Ref<VUIDragOut> dragOut, const PointerPtr& event) {
  const auto tile = std::find_if(_displayedItems.begin(), _displayedItems.end(),
                                 [&](auto& one) { return one && one->DragOut() == dragOut; });
  if (tile == _displayedItems.end()) return;
  CarouselItemDraggedOut(*tile, event, dragOut);
  _scrollRect->OnEndDrag(event);  // the tray stands still from here on
  if (const Ref<VUICarouselRect> row = _scrollRect.As<VUICarouselRect>()) row->GlideBack();
}

void Carousel::OnUpdate() {
  if (_trayLayout) _trayLayout->UpdateLayout();
  if (const Ref<IScrollRect> scrolled = _scrollRect.As<IScrollRect>()) scrolled->UpdateContent();
}
