/*
 * Fills the wardrobe's tray and puts on what is tapped in it. As each tab is made, DressUpCarousel
 * asks the inventory for the tab's items and hides it if there are none. The inventory finds them
 * only while an IAppearanceEditorService is registered in CoreServices, so that has to come first.
 * It also marks the tapped tile, while AppearanceItemHandler applies it, or leaves it marked if an
 * outfit is still loading.
 */
#include "game/characters/dress_up/dress_up_carousel.h"

#include <algorithm>

#include "game/characters/customization_set.h"
#include "game/characters/designs/clothing_designer_item.h"
#include "game/characters/dress_up/appearance_item.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/core/services/core_services.h"
#include "game/items/inventory/inventory_service.h"
#include "game/persistence/saves/save_manager.h"
#include "object/log.h"
#include "object/type.h"

// What hangs in the wardrobe: the items of all collections whose names contain the tab's key. It knows which tile was
// tapped last, and which one was put on last.
class CharacterEditCarouselInventory : public OrderedCarouselInventory {
 public:
  Entries GetItems(const std::string& key) override;

 protected:
  void CarouselItemCreated(ICarouselItem& tile, const Entry& entry) override;

 private:
  void OnSelected(Ref<ICarouselItem> tile);

  const Object _listener;
  Ref<AppearanceItem> _theLastItemSetToApply, _currentlyAppliedItem;
};

// Puts on what is tapped in the tray.
class AppearanceItemHandler : public Component {
 public:
  // A missing outfit does not hold a tap back, only one that is loading does. Tiles that are no
  // IAppearanceItem are passed over.
  void OnCarouselItemTapped(Ref<ICarouselItem> item, const PointerPtr&) {
    if (!item) throw NullArgumentError("item");
    const auto editor = CoreServices::Get<IAppearanceEditorService>();
    const Ref<CustomizationSet> outfit = editor ? editor->GetCustomizationSet() : nullptr;
    if (!editor || (outfit && outfit->IsLoading())) return;  // the tile remembers it
    if (const auto clothes = item.As<IAppearanceItem>()) clothes->Apply();
  }
};

TYPE(DressUpCarousel, "Vantor.VIX.DressUp.DressUpCarousel") {
  type.Base<Carousel>();
  type.Field("HideEmptyTabs", &DressUpCarousel::_hideEmptyTabs);
  type.Field("HideTabIfUnique", &DressUpCarousel::_hideTabIfUnique);
}
TYPE(CharacterEditCarouselInventory, "Vantor.VIX.DressUp.CharacterEditCarouselInventory") {
  type.Base<OrderedCarouselInventory>();
}
TYPE(AppearanceItemHandler, "Vantor.VIX.DressUp.AppearanceItemHandler") {
  type.Base<Component>();
  type.Method("OnCarouselItemTapped", &AppearanceItemHandler::OnCarouselItemTapped);
}

void DressUpCarousel::OnTabInstantiated(Ref<ICarouselTab> tab, const CarouselTabSettings& settings) {
  Carousel::OnTabInstantiated(tab, settings);
  _tabs.emplace_back(tab->Transform());
  // A hidden tab stays in _tabs, because the next check compares the number made with the number
  // expected.
  if (_hideEmptyTabs && Inventory().GetItems(settings.ContentKey).empty()) tab->Transform().SetActive(false);
  const auto isShown = [](const Ref<SceneObject>& each) { return each && each->IsActiveItself(); };
  // Judged only once all tabs are made, or the first would be hidden for being alone so far. With
  // three tabs of which two are empty, the third call finds 3 == 3 and one active tab, and hides
  // that one too.
  if (_hideTabIfUnique && _tabs.size() == Settings().ShownTabs().size() && std::ranges::count_if(_tabs, isShown) == 1)
    (*std::ranges::find_if(_tabs, isShown))->SetActive(false);

  if (settings.Id != ClothingDesignerTabID ||
      !SaveManager::Instance().Load(ClothingDesignerItem::NewOutfitCreatedKey, false))
    return;
  // The flag is cleared right after, so a new outfit opens this tab once and not at each later
  // visit.
  tab->SetSelected(true);
  SaveManager::Instance().Save(ClothingDesignerItem::NewOutfitCreatedKey, false);
}

ICarouselInventory::Entries CharacterEditCarouselInventory::GetItems(const std::string& key) {
  if (!CoreServices::Get<IAppearanceEditorService>()) {
    Log::Error("Trying to use the AppearanceEditorService to get DressUp items, but it doesn't exist yet.");
    return {};
  }
  Entries entries;
  for (const std::string& id : FindItemCollectionIDs(key))
    // Each list as it is: all of them are put in order together.
    // NOLINTNEXTLINE(bugprone-parent-virtual-call)
    for (Entry& entry : CarouselInventory::GetItems(id)) entries.push_back(std::move(entry));
  return InOrder(std::move(entries));
}

void CharacterEditCarouselInventory::CarouselItemCreated(ICarouselItem& tile, const Entry& entry) {
  OrderedCarouselInventory::CarouselItemCreated(tile, entry);
  auto* clothes = dynamic_cast<AppearanceItem*>(&tile);
  if (!clothes) return;
  clothes->Selected.Add(&_listener, [this](Ref<ICarouselItem> selected) { OnSelected(selected); });
  clothes->ItemApplied.Add(
      &_listener, [this](Ref<IAppearanceItem> applied) { _currentlyAppliedItem = applied.As<AppearanceItem>(); });
  // This one may have been put on before the listener above was there to hear of it.
  if (clothes->IsApplied()) _currentlyAppliedItem = *clothes;
}

// Keeps at most one tile waiting. If A is worn and B is tapped, A loses its icon and B is marked;
// if C is tapped next, B is unmarked first. _currentlyAppliedItem stays A until ItemApplied names
// another.
void CharacterEditCarouselInventory::OnSelected(Ref<ICarouselItem> tile) {
  const Ref<AppearanceItem> item = tile.As<AppearanceItem>();
  if (!item || item->IsApplied() || item->IsSetToApply() || item->IsBroken()) return;
  if (_theLastItemSetToApply) _theLastItemSetToApply->SetToApply(false);
  if (_currentlyAppliedItem) _currentlyAppliedItem->RemoveEquippedIcon();
  _theLastItemSetToApply = item;
  item->SetToApply(true);
}
