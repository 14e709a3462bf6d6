#pragma once
// ScrollData: the entries of a list, in their order. They are the objects below it; a list borrows what they show while
// it is seen, and gives it back.
//
//   "children": {
//     "01 Star": { "components": { "ScrollDataItem": { "ItemID": "star", "ToBeDisplayed": "Picture" } },
//                  "children": ... }
//
// Whoever adds or removes entries calls RefreshComponentList, and the list's ResetScrollController.
#include <string>
#include <vector>

#include "assets/asset_ref.h"
#include "scene/component.h"

class AudioClip;
class Collider;

enum class ScrollDataItemAlignment { Center = 0, LeftOrBottom = 1, RightOrTop = 2 };  // across the list

class ScrollDataItem : public Component {
  DESCRIBED;

 public:
  std::string ItemID;
  Ref<SceneObject> ToBeDisplayed;
  Ref<Collider> ItemCollider;  // says how much room it takes; none: that of what is displayed
  ScrollDataItemAlignment Alignment = ScrollDataItemAlignment::Center;
  float AlignmentPadding = 0;
  bool ShowInTray = true;  // false: it keeps its place, but takes no room

  Handle<AudioClip> SfxTap;
  Handle<AudioClip> SfxTouchBegin, SfxTouchEnded;  // when it is pulled out, and let go; none: those of its list
  bool ItemTappedFeedbackEnabled = false;          // while a finger is on it, it is moved and grows by these
  Vec3 FeedbackPositionOffset, FeedbackScaleOffset;

  bool ItemIsHighlighted() const { return _itemIsHighlighted; }
  virtual void HighlightItem(bool enable);

 private:
  Ref<SceneObject> _highlightItem;  // seen while it is highlighted
  bool _itemIsHighlighted = false;
};

class ScrollData : public Component {
  DESCRIBED;

 public:
  std::vector<Ref<ScrollDataItem>> ComponentList;

  void Initialization(bool forceInitialized);  // lists do: reads the entries, and hides what they show
  virtual void RefreshComponentList();         // anew from the objects below

  int GetIndex(std::string_view itemId) const;  // -1: there is none
  Ref<ScrollDataItem> GetScrollDataItemItemByItemID(std::string_view itemId) const;
  void InsertBefore(Ref<ScrollDataItem> toInsert, Ref<ScrollDataItem> next);  // takes out one that is in the list
  void InsertAfter(Ref<ScrollDataItem> toInsert, Ref<ScrollDataItem> previous);

  // One entry at a time. It stays highlighted while it is out of sight.
  const std::string& HighlightedItemId() const { return _highlightedItemId; }
  void HighlightItem(const std::string& itemId);
  void UnHighlightItem();
  void SetComponentVisible(Ref<ScrollDataItem> item, bool visible);

 protected:
  void OnWake() override { Initialization(false); }
  virtual void HighlightData(ScrollDataItem& item) { item.HighlightItem(true); }
  virtual void UnhighlightData(ScrollDataItem& item) { item.HighlightItem(false); }

 private:
  void ShowHighlight(ScrollDataItem& item);

  bool _autoFeedComponentList = true;
  bool _shouldSortComponentList = true;  // by the names of their objects
  bool _isInitialized = false;
  std::string _highlightedItemId;
};
