/*
 * Keeps the entries of a list in order, finds them by ItemID, and shows or hides the objects they
 * lend to the list. Initialization collects, sorts and hides them. The highlight is kept as an ID,
 * not on the entry, and is applied again whenever an entry is shown or hidden, so it outlasts the
 * time out of sight.
 */
#include "game/touch/widgets/lists/scroll_data.h"

#include <algorithm>

#include "audio/audio_clip.h"
#include "data/text.h"
#include "object/type.h"
#include "physics/collider.h"

TYPE(ScrollDataItemAlignment, "Vantor.UI.Scrollers.ScrollDataItemAlignment") {
  type.Member("Center", ScrollDataItemAlignment::Center);
  type.Member("LeftOrBottom", ScrollDataItemAlignment::LeftOrBottom);
  type.Member("RightOrTop", ScrollDataItemAlignment::RightOrTop);
}
TYPE(ScrollDataItem, "Vantor.UI.Scrollers.ScrollDataItem") {
  type.Base<Component>();
  type.Field("ItemID", &ScrollDataItem::ItemID);
  type.Field("ToBeDisplayed", &ScrollDataItem::ToBeDisplayed);
  type.Field("ItemCollider", &ScrollDataItem::ItemCollider);
  type.Field("Alignment", &ScrollDataItem::Alignment);
  type.Field("AlignmentPadding", &ScrollDataItem::AlignmentPadding);
  type.Field("ShowInTray", &ScrollDataItem::ShowInTray);
  type.Field("SfxTap", &ScrollDataItem::SfxTap);
  type.Field("SfxTouchBegin", &ScrollDataItem::SfxTouchBegin);
  type.Field("SfxTouchEnded", &ScrollDataItem::SfxTouchEnded);
  type.Field("HighlightItem", &ScrollDataItem::_highlightItem);
  type.Field("ItemTappedFeedbackEnabled", &ScrollDataItem::ItemTappedFeedbackEnabled);
  type.Field("FeedbackPositionOffset", &ScrollDataItem::FeedbackPositionOffset);
  type.Field("FeedbackScaleOffset", &ScrollDataItem::FeedbackScaleOffset);
}
TYPE(ScrollData, "Vantor.UI.Scrollers.ScrollData") {
  type.Base<Component>();
  type.Field("ComponentList", &ScrollData::ComponentList);
  type.Field("AutoFeedComponentList", &ScrollData::_autoFeedComponentList);
  type.Field("ShouldSortComponentList", &ScrollData::_shouldSortComponentList);
}

void ScrollDataItem::HighlightItem(bool enable) {
  _itemIsHighlighted = enable;
  if (_highlightItem) _highlightItem->SetActive(enable);
}

// Runs once, from OnWake or from a list, whichever comes first; force repeats it, and hides all
// entries again. A list that is not fed automatically keeps the entries and the order it was
// given.
void ScrollData::Initialization(bool forceInitialized) {
  if (_isInitialized && !forceInitialized) return;
  _isInitialized = true;
  if (_autoFeedComponentList) {
    RefreshComponentList();
    const auto byName = [](const Ref<ScrollDataItem>& a, const Ref<ScrollDataItem>& b) {
      return Compare(a->OwnObject().Name(), b->OwnObject().Name(), TextOrder::Root) < 0;
    };
    if (_shouldSortComponentList) std::ranges::stable_sort(ComponentList, byName);
  }
  for (const Ref<ScrollDataItem>& item : ComponentList) SetComponentVisible(item, false);
}

// Replaces the whole list, inactive objects included. It neither sorts nor hides, and an order
// made by inserting is lost.
void ScrollData::RefreshComponentList() { ComponentList = GetAllBelow<ScrollDataItem>(Inactive::Include); }

// Of several entries with the same ID the first is found; empty references are passed over.
int ScrollData::GetIndex(std::string_view itemId) const {
  const auto found =
      std::ranges::find_if(ComponentList, [&](const auto& item) { return item && item->ItemID == itemId; });
  return found == ComponentList.end() ? -1 : int(found - ComponentList.begin());
}

Ref<ScrollDataItem> ScrollData::GetScrollDataItemItemByItemID(std::string_view itemId) const {
  const int index = GetIndex(itemId);
  return index < 0 ? Ref<ScrollDataItem>() : ComponentList[size_t(index)];
}

void ScrollData::InsertBefore(Ref<ScrollDataItem> toInsert, Ref<ScrollDataItem> next) {
  if (!toInsert || std::erase(ComponentList, toInsert) > 0) return;
  ComponentList.insert(std::ranges::find(ComponentList, next), toInsert);
}

// Moves an entry that is already there. It is taken out before the search, since that shifts the
// others: A after C turns A B C into B C A. If `previous` is not found, the entry goes to the
// front.
void ScrollData::InsertAfter(Ref<ScrollDataItem> toInsert, Ref<ScrollDataItem> previous) {
  if (!toInsert) return;
  std::erase(ComponentList, toInsert);
  const auto found = std::ranges::find(ComponentList, previous);
  ComponentList.insert(found == ComponentList.end() ? ComponentList.begin() : found + 1, toInsert);
}

void ScrollData::HighlightItem(const std::string& itemId) {
  if (itemId.empty() || itemId == _highlightedItemId) return;
  _highlightedItemId = itemId;
  // This also takes the highlight off the one that had it. Hidden entries get theirs in
  // SetComponentVisible.
  for (const Ref<ScrollDataItem>& item : ComponentList)
    if (item && item->ToBeDisplayed && item->ToBeDisplayed->IsActive()) ShowHighlight(*item);
}

void ScrollData::UnHighlightItem() {
  // Cleared first, as ShowHighlight goes by this ID and would otherwise switch the highlight on
  // again.
  _highlightedItemId.clear();
  for (const Ref<ScrollDataItem>& item : ComponentList)
    if (item && item->ItemIsHighlighted() && item->ToBeDisplayed && item->ToBeDisplayed->IsActive())
      ShowHighlight(*item);
}

void ScrollData::SetComponentVisible(Ref<ScrollDataItem> item, bool visible) {
  if (!item || !item->ToBeDisplayed) return;
  item->ToBeDisplayed->SetActive(visible);
  ShowHighlight(*item);
}

void ScrollData::ShowHighlight(ScrollDataItem& item) {
  // An empty ID means no highlight; without this check, entries that have no ItemID would match
  // it.
  !_highlightedItemId.empty() && item.ItemID == _highlightedItemId ? HighlightData(item) : UnhighlightData(item);
}
