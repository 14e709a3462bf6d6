#pragma once
// ScrollItemController: a ribbon of pictures that glides under the finger. However many entries its ScrollData has, a
// few ItemContainers show them: those that leave at one end come back at the other with the next entry.
//
//   list->SetScrollData(stickers);
//   list->ScrollTo(600, 12);                           // units a second; entry 12 comes to the middle
//   list->CurrentScrollBehaviour()->ScrollLoop(50, true);
//
// It runs between two points, to the right or down. A ScrollTouchController brings it its fingers. Containers must
// cover that stretch and one more, or a gap runs through the ribbon; a loop that has not as many entries gets two ends.
// Lengths are those of its own object.
#include <memory>
#include <string>
#include <vector>

#include "game/core/services/observers.h"
#include "game/touch/widgets/clipping.h"
#include "game/touch/widgets/lists/item_container.h"
#include "game/touch/widgets/lists/scroll_behaviour.h"

class ScrollTouchController;

enum class ScrollItemNotifyState { ItemSelected = 0, ItemSnapped = 1, ScrollFinished = 2, ScrollStarted = 3 };
enum class ScrollItemBehaviour { Standard = 0, Momentum = 1, Oneslide = 2, Custom = 3 };

class ScrollItemController : public Subject {
  DESCRIBED;

 public:
  Event<const std::string&> ItemFired;  // an entry was tapped, or a button in it: its ItemID
  // Fingers on the list, on one of its places, and on a button in one; then what the list does by itself. Observers are
  // told the first argument of each.
  Event<Ref<ScrollTouchController>> ListTouched;
  Event<Ref<ItemContainer>> ItemTouched;
  Event<Ref<UIButton>, ButtonComponentState> ItemButtonChanged;
  Event<ScrollItemNotifyState> Notified;

  // ---- What it shows ----
  Ref<ScrollData> GetScrollData() const { return _scrollData; }
  void SetScrollData(Ref<ScrollData> data);  // none: it stays as it is; also before it wakes
  Ref<ScrollData> InitialScrollData;
  void ResetScrollController();  // after the data or the padding has changed
  float FixedPadding = 50;       // between its entries, and before the first

  // ---- Where it is ----
  int SelectedEntry() const;  // that nearest to the middle; -1: there is none
  Ref<ScrollDataItem> GetSelectedComponent() const;
  bool IsScrollable() const { return _isScrollable; }  // it is longer than its stretch
  bool IsScrolling() const { return _scrollBehaviour->IsScrolling(); }
  bool IsScrollingMomentum() const { return _scrollBehaviour->IsScrollingMomentum(); }
  bool IsLoopable() const { return _isLoopable && !_isTooShortToLoop; }
  bool SnapItems() const { return _snapItems; }

  // ---- Moving it ----
  float ScrollVelocity() const { return _scrollVelocity; }  // units a second, when it moves by itself
  void SetScrollVelocity(float velocity) { _scrollVelocity = std::abs(velocity); }
  float SnapSpeed() const { return _snapSpeed; }          // 0: at once
  float Decceleration() const { return _decceleration; }  // of a flick, units a second squared
  float VelocityThreshold() const { return _velocityThreshold; }
  float ScrollThreshold() const { return _scrollThreshold; }
  float SelectedItemSpace() const { return LengthOf(SelectedEntry()) + _padding; }
  Ref<ScrollBehaviour> CurrentScrollBehaviour() const { return _scrollBehaviour.get(); }
  void SetCurrentScrollBehaviour(std::unique_ptr<ScrollBehaviour> behaviour);  // one of your own
  void ScrollTo(float velocity, int index, bool scrollToClosest = true, bool ignoreCurrentIndex = false);
  void ScrollTo(float velocity, const std::string& itemId);
  void ScrollToNext() { ScrollTo(_scrollVelocity, SelectedEntry() + 1); }
  void ScrollToPrevious() { ScrollTo(_scrollVelocity, SelectedEntry() - 1); }
  void ScrollToNearest() { ScrollTo(_scrollVelocity, SelectedEntry()); }  // that nearest to the middle goes there
  void Scroll360Momentum();                                               // once round, if a flick moves it at all
  void SnapToItem(int index);                                             // at once
  void SnapToItem(const std::string& itemId);
  void StopScroll() { _scrollBehaviour->StopScroll(); }

  // ---- For its behaviour, its places and its touch area ----
  ListAxis Way() const { return {_isVertical}; }
  float Length() const { return _length; }  // of all entries
  int EntryCount() const { return _scrollData ? int(_scrollData->ComponentList.size()) : 0; }
  // Takes all entries along, towards the end for distances above 0. False: it has come to rest at an end.
  bool Move(float distance);
  float RoomToEnd(bool towardsEnd) const;   // how far it can still move that way; Unlimited for a loop
  float DistanceToCenter(int entry) const;  // of the nearest one that is shown; Unlimited if it is not
  float MaxScrollableAngleRatio() const;
  Vec3 ToList(Vec3 worldPoint) const;
  bool MayPress() const;
  void CancelPresses();

  // Places that show something, on one side of a point of the world; and the nearest of them without that entry.
  std::vector<Ref<ItemContainer>> GetItemContainersBefore(Vec3 position) const;
  std::vector<Ref<ItemContainer>> GetItemContainersAfter(Vec3 position) const;
  Ref<ItemContainer> GetItemContainerBefore(Vec3 position, std::string_view excludedItemId) const;
  Ref<ItemContainer> GetItemContainerAfter(Vec3 position, std::string_view excludedItemId) const;

  bool IsInStretch(Vec3 listPoint) const;
  // A new place with the same entry, for one that a finger takes away.
  Ref<ItemContainer> FillPlaceOf(const ItemContainer& leaving);

  bool OnTouchStart(ScrollTouchController& area);
  void OnTouchMoved(ScrollTouchController& area);
  void OnTouchEnded(ScrollTouchController& area);

  ::TouchPriority TouchPriority() const { return _touchPriority; }
  bool HandleMultipleTouch() const { return _handleMultipleTouch; }
  bool DetectButtonsInItemContainer() const { return _detectButtonsInItemContainer; }
  float MoveThreshold() const { return _moveThreshold; }
  bool LogButtonEvents() const { return _logButtonEvents; }

 protected:
  void OnWake() override;
  void OnUpdate() override;
  virtual ItemContainer& CreateItemContainer(SceneObject& object) { return object.AddComponent<ItemContainer>(); }

 private:
  struct Slot {
    Ref<ItemContainer> Container;
    int Entry = 0;
    float Center = 0, Half = 0;  // along the list
    float Across = 0;
    float Begin() const { return Center - Half; }
    float End() const { return Center + Half; }
  };

  void MakeContainers(size_t count);
  Ref<ItemContainer> MakeContainer(const std::string& name);
  void Build(int startItemIndex);
  void Fill(Slot& slot, int entry);
  void Put(const Slot& slot) const;
  void Recycle(float distance);
  void FindSelectedComponent();
  Ref<ScrollDataItem> EntryAt(int index) const;
  Vec3 SizeOf(const ScrollDataItem& entry) const;
  float LengthOf(int entry) const;
  float BeginPoint() const { return Way().Along(ToList(_beginClippingPoint->Position())); }
  float EndPoint() const { return Way().Along(ToList(_endClippingPoint->Position())); }

  // The middle, where entries are selected.
  float CenterPoint() const;

  Ref<SceneObject> _beginClippingPoint, _endClippingPoint, _itemContainersParent;
  Ref<SceneObject> _centerPoint;         // none: half-way between the other two
  bool _isHandlingPauseManager = false;  // then it does not move by itself while the whole game is paused
  bool _isVertical = false, _isLoopable = false;
  bool _firstItemAtBegin = true;  // else it begins in the middle
  bool _snapItems = false;        // when it stops, the entry nearest to the middle goes there
  bool _evenlySpaceNonScrollable = true;
  bool _useFixedSpacing = true;         // else its entries fill the stretch, whatever lies between them
  bool _areLimitItemsCentered = false;  // of a pager: the first and the last page stop in the middle
  int _nbItemContainer = 10;
  std::string _layerMask = "GUI";
  Vec2 _fixedColliderSize;  // where above 0, in place of an entry's own size
  ScrollItemBehaviour _scrollBehaviourType = ScrollItemBehaviour::Standard;
  float _scrollVelocity = 1136, _snapSpeed = 0, _decceleration = 5000;
  float _velocityThreshold = 1136, _scrollThreshold = 0.25f;  // of pagers: units a second, and of an entry's space
  float _maxScrollableAngleInDegrees = 30;                    // steeper drags do not move it
  bool _ignoreTapOnScrollingMomentum = false;                 // a finger that stops a glide presses nothing
  bool _allowInputOnControllerMove = false;
  ::TouchPriority _touchPriority = ::TouchPriority::Interface6;
  bool _handleMultipleTouch = true;
  bool _detectButtonsInItemContainer = false;
  float _moveThreshold = 0;  // of the screen, from where on a touch is no tap; 0: never
  bool _logButtonEvents = false;
  std::vector<Handle<AudioClip>> _sfxSelectionItems;
  bool _clipsItems = false;  // what lies beyond the two points is not seen

  Ref<ScrollData> _scrollData;
  Ref<ScrollTouchController> _touchArea;  // that of the last finger
  Clipping _clipping;
  std::vector<Slot> _slots;  // from the beginning to the end
  std::unique_ptr<ScrollBehaviour> _scrollBehaviour = std::make_unique<ScrollBehaviour>(*this);
  std::vector<float> _lengths;      // of each entry along the list
  float _padding = 0, _length = 0;  // between entries now; of all of them, with what lies between
  int _selectedEntry = -1;
  bool _isScrollable = false, _isTapIgnored = false;
  bool _isTooShortToLoop = false;  // one would be missed where it has left already
};
