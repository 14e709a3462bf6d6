/*
 * Lays the entries of a ScrollData out along one axis and shows them through a limited row of
 * containers, the slots. Build measures the entries, settles padding and total length and fills
 * the slots. Later shifts go through Move, which is limited by RoomToEnd, lets Recycle carry slots
 * from one end to the other and then looks for a new selection. Touches are handed on to the
 * scroll behaviour, which OnUpdate also steps. Slots stay sorted from beginning to end and hold
 * consecutive entries, wrapping round in a loop; RoomToEnd and Recycle rely on that.
 */
#include "game/touch/widgets/lists/scroll_item_controller.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

#include "audio/audio_clip.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/core/time/pause_manager.h"
#include "game/touch/widgets/lists/scroll_touch_controller.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/renderer.h"

TYPE(ScrollItemBehaviour, "Vantor.UI.Scrollers.ScrollItemBehaviour") {
  type.Member("Standard", ScrollItemBehaviour::Standard);
  type.Member("Momentum", ScrollItemBehaviour::Momentum);
  type.Member("Oneslide", ScrollItemBehaviour::Oneslide);
  type.Member("Custom", ScrollItemBehaviour::Custom);
}
TYPE(ScrollItemNotifyState, "Vantor.UI.Scrollers.ScrollItemNotifyState") {
  type.Member("ItemSelected", ScrollItemNotifyState::ItemSelected);
  type.Member("ItemSnapped", ScrollItemNotifyState::ItemSnapped);
  type.Member("ScrollFinished", ScrollItemNotifyState::ScrollFinished);
  type.Member("ScrollStarted", ScrollItemNotifyState::ScrollStarted);
}
TYPE(ScrollItemController, "Vantor.UI.Scrollers.ScrollItemController") {
  type.Base<Subject>();
  type.Event("ItemFired", &ScrollItemController::ItemFired);
  type.Method("Scroll360Momentum", &ScrollItemController::Scroll360Momentum);
  type.Field("InitialScrollData", &ScrollItemController::InitialScrollData);
  type.Field("BeginClippingPoint", &ScrollItemController::_beginClippingPoint);
  type.Field("EndClippingPoint", &ScrollItemController::_endClippingPoint);
  type.Field("CenterPoint", &ScrollItemController::_centerPoint);
  type.Field("IsHandlingPauseManager", &ScrollItemController::_isHandlingPauseManager);
  type.Field("IsVertical", &ScrollItemController::_isVertical);
  type.Field("IsLoopable", &ScrollItemController::_isLoopable);
  // Build is what reads this, the spacing fields and the container count, so a change to them
  // shows only after the next Build, for instance through ResetScrollController.
  type.Field("FirstItemAtBegin", &ScrollItemController::_firstItemAtBegin);
  type.Field("SnapItems", &ScrollItemController::_snapItems);
  type.Field("EvenlySpaceNonScrollable", &ScrollItemController::_evenlySpaceNonScrollable);
  type.Field("UseFixedSpacing", &ScrollItemController::_useFixedSpacing);
  type.Field("AreLimitItemsCentered", &ScrollItemController::_areLimitItemsCentered);
  type.Field("FixedPadding", &ScrollItemController::FixedPadding);
  type.Field("FixedColliderSize", &ScrollItemController::_fixedColliderSize);
  // Must not be negative: Build turns it into a size_t, where -1 would ask for an enormous number
  // of containers.
  type.Field("NbItemContainer", &ScrollItemController::_nbItemContainer).NonNegative();
  type.Field("LayerMask", &ScrollItemController::_layerMask);
  // Acted on in OnWake only; a later change of behaviour goes through SetCurrentScrollBehaviour.
  type.Field("ScrollBehaviourType", &ScrollItemController::_scrollBehaviourType);
  type.Field("ScrollVelocity", &ScrollItemController::_scrollVelocity).NonNegative();
  type.Field("SnapSpeed", &ScrollItemController::_snapSpeed).NonNegative();
  type.Field("Decceleration", &ScrollItemController::_decceleration).NonNegative();
  type.Field("VelocityThreshold", &ScrollItemController::_velocityThreshold).NonNegative();
  type.Field("ScrollThreshold", &ScrollItemController::_scrollThreshold);
  type.Field("MaxScrollableAngleInDegrees", &ScrollItemController::_maxScrollableAngleInDegrees);
  type.Field("IgnoreTapOnScrollingMomentum", &ScrollItemController::_ignoreTapOnScrollingMomentum);
  type.Field("AllowInputOnControllerMove", &ScrollItemController::_allowInputOnControllerMove);
  type.Field("TouchPriority", &ScrollItemController::_touchPriority);
  type.Field("HandleMultipleTouch", &ScrollItemController::_handleMultipleTouch);
  type.Field("DetectButtonsInItemContainer", &ScrollItemController::_detectButtonsInItemContainer);
  type.Field("MoveThreshold", &ScrollItemController::_moveThreshold);
  type.Field("LogButtonEvents", &ScrollItemController::_logButtonEvents);
  type.Field("ClipsItems", &ScrollItemController::_clipsItems);
  type.Field("SFXSelectionItems", &ScrollItemController::_sfxSelectionItems);
}

// Each event is also passed on to the observers, with its first argument alone. Standard and
// Custom keep the behaviour that is already there: the plain one made with the object, or one that
// was set before waking.
void ScrollItemController::OnWake() {
  ListTouched.Add(this, [this](Ref<ScrollTouchController> area) { NotifyObservers(area); });
  ItemTouched.Add(this, [this](Ref<ItemContainer> container) { NotifyObservers(container); });
  ItemButtonChanged.Add(this, [this](Ref<UIButton> button, ButtonComponentState) { NotifyObservers(button); });
  Notified.Add(this, [this](ScrollItemNotifyState state) { NotifyObservers(state); });
  if (_scrollBehaviourType == ScrollItemBehaviour::Momentum)
    _scrollBehaviour = std::make_unique<MomentumScrollBehaviour>(*this);
  if (_scrollBehaviourType == ScrollItemBehaviour::Oneslide)
    _scrollBehaviour = std::make_unique<OneSlideScrollBehaviour>(*this);
  // Data that was set before waking wins over InitialScrollData.
  if (!_scrollData) SetScrollData(InitialScrollData);
}

void ScrollItemController::SetScrollData(Ref<ScrollData> data) {
  if (!data) return;
  // Handed back before Initialization runs, since the new data may be the same object, with its
  // items still in these containers.
  for (const Slot& slot : _slots) slot.Container->GiveBack();
  _scrollData = data;
  data->Initialization(true);
  Build(0);
}

void ScrollItemController::ResetScrollController() { Build(0); }

void ScrollItemController::SetCurrentScrollBehaviour(std::unique_ptr<ScrollBehaviour> behaviour) {
  if (!behaviour) throw NullArgumentError("behaviour");
  // Marked as Custom so that OnWake, if it is still to come, does not replace this behaviour with
  // a built-in one.
  _scrollBehaviourType = ScrollItemBehaviour::Custom;
  _scrollBehaviour = std::move(behaviour);
}

// A pause holds back only the behaviour's own step; the touch handlers below do not ask for it.
// IsInstanceNull comes first, so that Instance is not called when there is no manager.
void ScrollItemController::OnUpdate() {
  const bool isHeld = _isHandlingPauseManager && !PauseManager::IsInstanceNull() && PauseManager::Instance().IsPaused();
  if (!isHeld) _scrollBehaviour->Update();
}

// Does nothing unless the current behaviour is a MomentumScrollBehaviour.
void ScrollItemController::Scroll360Momentum() {
  if (const auto momentum = CurrentScrollBehaviour().As<MomentumScrollBehaviour>()) momentum->Scroll360();
}

// Lays the whole list out anew from this entry, which also resets the behaviour's scrolling. An
// index out of range, or one whose entry is empty, changes nothing.
void ScrollItemController::SnapToItem(int index) {
  if (EntryAt(index)) Build(index);
}
void ScrollItemController::SnapToItem(const std::string& itemId) {
  const int index = _scrollData ? _scrollData->GetIndex(itemId) : -1;
  if (index < 0) return Log::Warning("SnapToItem: Invalid index to snap to, requested name was: " + itemId);
  SnapToItem(index);
}

// Keeps the containers it has, destroys those beyond count and adds what is lacking.
void ScrollItemController::MakeContainers(size_t count) {
  for (size_t i = count; i < _slots.size(); ++i) DestroyLater(_slots[i].Container->OwnObject());
  // Only ever shrinks, because growing here would add slots without a container; the loop below
  // makes those properly.
  _slots.resize(std::min(count, _slots.size()));
  while (_slots.size() < count) _slots.push_back({MakeContainer("ItemContainer" + std::to_string(_slots.size()))});
}

Ref<ItemContainer> ScrollItemController::MakeContainer(const std::string& name) {
  // Made once, below the list's own object, so that the positions Put sets are measured in the
  // list's lengths.
  if (!_itemContainersParent) _itemContainersParent = SceneObject::Create("ItemContainer", OwnObject());
  SceneObject& object = SceneObject::Create(name, _itemContainersParent);
  // If no layer has that name, the object keeps the one it was created with.
  if (const int layer = Layers::Find(_layerMask); layer >= 0) object.SetLayer(layer);
  // Fill sets the size of this collider for every entry, so a container cannot do without it.
  object.AddComponent<BoxCollider>();
  ItemContainer& container = CreateItemContainer(object);
  container.Initialize(*this);
  return container;
}

// The slot keeps its entry and its place and only gets another container of the same name. The
// leaving one is neither emptied nor destroyed here. Returns nothing if it belongs to no slot.
Ref<ItemContainer> ScrollItemController::FillPlaceOf(const ItemContainer& leaving) {
  // Done before the slot is looked up: should the end of a touch rebuild the slots, no iterator
  // into them is held yet.
  if (_touchArea) _touchArea->CancelTouches();
  const auto slot = std::ranges::find(_slots, &leaving, [](const Slot& known) { return known.Container.Get(); });
  if (slot == _slots.end()) return {};
  slot->Container = MakeContainer(leaving.OwnObject().Name());
  Fill(*slot, slot->Entry);
  Put(*slot);
  return slot->Container;
}

// From an entry on, as far as there are enough behind it.
void ScrollItemController::Build(int startItemIndex) {
  // A scroll under way is dropped first, as its distances belong to the old layout.
  _scrollBehaviour->ResetScrollState();
  // Before MakeContainers, so that no surplus container is destroyed while it still holds an item.
  for (const Slot& slot : _slots) slot.Container->GiveBack();
  const int entries = EntryCount(), shown = std::min(entries, _nbItemContainer);
  MakeContainers(size_t(shown));
  _lengths.clear();
  // An empty entry counts as length 0 but keeps its position, so that _lengths can be indexed by
  // entry number.
  for (int i = 0; i < entries; ++i) _lengths.push_back(EntryAt(i) ? Way().SizeAlong(SizeOf(*EntryAt(i))) : 0);
  // What follows reads both points, divides by the number of entries and takes the front slot.
  if (shown == 0 || !_beginClippingPoint || !_endClippingPoint) return;

  const float stretch = EndPoint() - BeginPoint(), full = std::accumulate(_lengths.begin(), _lengths.end(), 0.0f);
  // Without fixed spacing the free room is shared out, one padding to each entry: a stretch of
  // 1000 with three entries of 200 leaves 400 / 3, about 133. Entries longer than the stretch get
  // 0, not a negative padding.
  _padding = _useFixedSpacing ? FixedPadding : std::max(0.0f, (stretch - full) / float(entries));
  _length = full + _padding * float(entries);
  // The 0.01 absorbs rounding, so that entries spread to fill the stretch exactly do not count as
  // scrollable.
  _isScrollable = _length - 0.01f > stretch;
  // When every entry has a slot, an entry can come in at one end only after it has left at the
  // other, which takes the stretch plus the longest entry and a padding. With a stretch of 1000,
  // entries of 200 and padding 50 that is 1250: five entries loop, four do not. IsLoopable depends
  // on this, so it is settled before the slots are filled.
  _isTooShortToLoop = entries == shown && _length < stretch + std::ranges::max(_lengths) + _padding;
  // One gap more than there are entries, so that the last one also has room behind it: 400 free
  // among three entries gives four gaps of 100.
  if (!_isScrollable && _evenlySpaceNonScrollable) _padding = (stretch - full) / float(entries + 1);

  // Without a loop it starts early enough to fill all slots: for entry 15 of 20 with ten slots it
  // begins at 10. A loop starts at 15 and wraps to 0 after 19.
  int entry = IsLoopable() ? startItemIndex : std::min(startItemIndex, entries - shown);
  float place = BeginPoint();
  for (Slot& slot : _slots) {
    // Fill comes first because the centre is worked out from the Half it sets.
    Fill(slot, entry++ % entries);
    slot.Center = place + _padding + slot.Half;
    place = slot.End();
    Put(slot);
  }
  // Set beforehand, so that ItemSelected is announced only if another entry than the first one
  // lies nearest to the middle.
  _selectedEntry = _slots.front().Entry;
  const float toCenter = DistanceToCenter(startItemIndex);
  if (!_firstItemAtBegin) {
    Move(toCenter);
  } else if (_slots.front().Entry != startItemIndex) {
    // Brings the wanted entry to where the first one normally begins, one padding in. In the
    // example above, with lengths of 200 and padding 50, entry 15 goes from 1400 to 150. Entry 18
    // would need -2000, but Move stops at -1550, where the last entry has reached its limit.
    Move(toCenter + BeginPoint() - CenterPoint() + _padding + LengthOf(startItemIndex) / 2);
  }
  // Needed even after the branches above, since there may have been no Move, or one of distance 0
  // that returned at once.
  FindSelectedComponent();
}

// Empty for any index out of range, so callers may pass -1 or one past the last.
Ref<ScrollDataItem> ScrollItemController::EntryAt(int index) const {
  return index >= 0 && index < EntryCount() ? _scrollData->ComponentList[size_t(index)] : Ref<ScrollDataItem>();
}

// Gives 0 for an entry that does not exist, such as the -1 of an empty list.
float ScrollItemController::LengthOf(int entry) const {
  return entry >= 0 && size_t(entry) < _lengths.size() ? _lengths[size_t(entry)] : 0;
}

// As it will be below a container, wherever it is now.
Vec3 ScrollItemController::SizeOf(const ScrollDataItem& entry) const {
  if (!entry.ShowInTray) return {};
  Vec3 size;
  if (const Ref<SceneObject> item = entry.ToBeDisplayed) {
    // The scale of the present parent is divided out: a box of 100 whose scale is 0.5 below a
    // parent of 0.5 still counts as 100.
    const Vec3 around = item->Parent() ? item->Parent()->Scale() : Vec3(1);
    Ref<BoxCollider> box =
        entry.ItemCollider ? entry.ItemCollider.As<BoxCollider>() : item->GetComponent<BoxCollider>();
    if (box) {
      size = box->Size() * DivideOr(box->OwnObject().Scale(), around, Vec3(1));
    } else {
      // Takes the largest single renderer on each axis, not their common bounds: two side by side,
      // 40 and 60 wide, give 60. Inactive ones count as well.
      for (const Ref<Renderer>& renderer : item->GetAllBelow<Renderer>(Inactive::Include))
        size = glm::max(size, DivideOr(renderer->WorldBounds().Size(), around, Vec3(0)));
    }
  }
  // Each axis is replaced by itself, so one can be fixed while the other stays measured.
  if (_fixedColliderSize.x > 0) size.x = _fixedColliderSize.x;
  if (_fixedColliderSize.y > 0) size.y = _fixedColliderSize.y;
  return size;
}

// Sets everything in the slot that depends on the entry, but not Center, which the caller works
// out from the new Half before it calls Put.
void ScrollItemController::Fill(Slot& slot, int entry) {
  slot.Entry = entry;
  slot.Half = LengthOf(entry) / 2;
  const Ref<ScrollDataItem> item = EntryAt(entry);
  slot.Container->Take(*_scrollData, item);
  if (!item) return;
  if (_clipsItems && item->ToBeDisplayed)
    _clipping.Apply(*item->ToBeDisplayed, Way(), Way().Along(_beginClippingPoint->Position()),
                    Way().Along(_endClippingPoint->Position()));
  const Vec3 size = SizeOf(*item);
  slot.Container->GetComponent<BoxCollider>()->SetSize({size.x, size.y, 0.01f});  // flat, and behind the touch area
  // Distance from the list's middle line to the item's centre, so that its inner edge lies
  // AlignmentPadding away from that line. With padding 10 and 80 across it is 50, and the item
  // covers 10 to 90, or -90 to -10 on the other side.
  const float inside = item->AlignmentPadding + Way().SizeAcross(size) / 2;
  slot.Across = item->Alignment == ScrollDataItemAlignment::LeftOrBottom ? inside
                : item->Alignment == ScrollDataItemAlignment::RightOrTop ? -inside
                                                                         : 0;
}

void ScrollItemController::Put(const Slot& slot) const {
  slot.Container->OwnObject().SetLocalPosition(Way().At(slot.Center, slot.Across, 0));
}

Vec3 ScrollItemController::ToList(Vec3 worldPoint) const { return OwnObject().WorldPose().ToLocal(worldPoint); }

// Adds what the outermost slot still lacks to its limit and the lengths of all entries beyond it
// that have no slot. With entries of 200, padding 50 and entry 10 in front exactly at its limit,
// the room towards the end is 10 * 250 = 2500.
float ScrollItemController::RoomToEnd(bool towardsEnd) const {
  if (IsLoopable()) return Unlimited;
  if (_slots.empty()) return 0;
  // Where the first entry begins at most, and where the last one ends at least.
  float first = BeginPoint() + _padding, last = EndPoint() - _padding;
  // Then the limits are where the first and last entries sit in the middle: with the middle at 500
  // and a first entry of 200, it may begin at 400 at most.
  if (_areLimitItemsCentered) {
    const float center = CenterPoint();
    first = center - LengthOf(0) / 2, last = center + LengthOf(EntryCount() - 1) / 2;
  }
  float room = towardsEnd ? first - _slots.front().Begin() : _slots.back().End() - last;
  for (int i = 0; i < EntryCount(); ++i)
    if (towardsEnd ? i < _slots.front().Entry : i > _slots.back().Entry) room += LengthOf(i) + _padding;
  // A list shorter than its stretch can give a negative sum, which would turn the direction round
  // in Move.
  return std::max(room, 0.0f);
}

// Shifts all slots, refills those that went out, and only then places the containers and looks for
// the selection, so that listeners find the list already in its new position. An empty list or a
// distance that is 0 or not finite changes nothing and returns true.
bool ScrollItemController::Move(float distance) {
  if (_slots.empty() || distance == 0 || !std::isfinite(distance)) return true;
  const float room = RoomToEnd(distance > 0);
  const bool isFree = std::abs(distance) < room;
  // Goes just as far as there is room: 150 with 100 left becomes 100, and the result is false.
  // Hitting the limit exactly also counts as having arrived.
  if (!isFree) distance = std::copysign(room, distance);
  // Whole rounds change nothing that is seen, so only the rest is travelled: 3000 in a loop of
  // 1250 becomes 500. This also keeps the work in Recycle small.
  if (IsLoopable() && _length > 0) distance = std::fmod(distance, _length);
  for (Slot& slot : _slots) slot.Center += distance;
  Recycle(distance);
  for (const Slot& slot : _slots) Put(slot);
  FindSelectedComponent();
  return isFree;
}

// Those that have left the stretch on the side it moves to bring the next entries on the other. Both are equally far
// outside then, as something of them may be seen there.
void ScrollItemController::Recycle(float distance) {
  const int entries = EntryCount();
  const float begin = BeginPoint(), end = EndPoint();
  // The bound ends the search in a loop whose entries and padding are all 0 long, where no pass
  // would change the distances.
  for (size_t pass = 0; pass < _slots.size() + size_t(entries); ++pass) {
    const bool isForward = distance < 0;
    // How far the outermost slot is past its end, against how far outside the next entry would
    // appear on the other. With a stretch of 0 to 1000, six slots of 200 and padding 50, the front
    // one changes sides when it ends at -150, as the next entry would then begin at 1150.
    const float leaves = isForward ? begin - _slots.front().End() : _slots.back().Begin() - end;
    const float comes = _padding + (isForward ? _slots.back().End() - end : begin - _slots.front().Begin());
    if (leaves <= 0 || leaves < comes) return;
    // Read before the slots are rotated, while the last or first one still holds its old entry.
    int next = isForward ? _slots.back().Entry + 1 : _slots.front().Entry - 1;
    if (next < 0 || next >= entries) {
      if (!IsLoopable() || entries == 0) return;
      next = isForward ? 0 : entries - 1;
    }
    if (isForward) {
      // The slot that left becomes the last in order and is then placed behind its new neighbour,
      // so the row stays sorted.
      std::ranges::rotate(_slots, _slots.begin() + 1);
      Fill(_slots.back(), next);
      _slots.back().Center = (_slots.end() - 2)->End() + _padding + _slots.back().Half;
    } else {
      std::ranges::rotate(_slots, _slots.end() - 1);
      Fill(_slots.front(), next);
      _slots.front().Center = _slots[1].Begin() - _padding - _slots.front().Half;
    }
  }
}

// Above 0 when the entry lies before the middle, so the result can be given to Move as it is.
// Slots never outnumber the entries Build counted, so the first match is the only one.
float ScrollItemController::DistanceToCenter(int entry) const {
  const float center = CenterPoint();
  for (const Slot& slot : _slots)
    if (slot.Entry == entry) return center - slot.Center;
  return Unlimited;
}

void ScrollItemController::FindSelectedComponent() {
  const float center = CenterPoint();
  const auto nearest =
      std::ranges::min_element(_slots, {}, [&](const Slot& slot) { return std::abs(slot.Center - center); });
  // Stores the nearest entry and stops if it was already the selected one. Of two equally near,
  // the one closer to the beginning wins.
  if (nearest == _slots.end() || std::exchange(_selectedEntry, nearest->Entry) == nearest->Entry) return;
  // The iterator is not used from here on, as a listener may rebuild the slots.
  Notified(ScrollItemNotifyState::ItemSelected);
  if (!_sfxSelectionItems.empty()) AudioManager::Instance().PlayRandomSFX(_sfxSelectionItems);
}

int ScrollItemController::SelectedEntry() const { return _slots.empty() ? -1 : _selectedEntry; }
Ref<ScrollDataItem> ScrollItemController::GetSelectedComponent() const { return EntryAt(SelectedEntry()); }

// In a loop an index outside the list is passed on to the behaviour; otherwise it is ignored. So
// ScrollToNext on entry 11 of 12 asks for 12, which does something only in a loop.
void ScrollItemController::ScrollTo(float velocity, int index, bool scrollToClosest, bool ignoreCurrentIndex) {
  if (_slots.size() > 1 && (IsLoopable() || EntryAt(index)))
    _scrollBehaviour->ScrollTo(velocity, index, scrollToClosest, ignoreCurrentIndex);
}
void ScrollItemController::ScrollTo(float velocity, const std::string& itemId) {
  const int index = _scrollData ? _scrollData->GetIndex(itemId) : -1;
  if (index < 0) return Log::Warning("Invalid index to scroll to");
  ScrollTo(velocity, index);
}

// As a tangent, so it can be compared with a ratio of two lengths: 30 degrees give about 0.577, 45
// give 1.
float ScrollItemController::MaxScrollableAngleRatio() const {
  return std::tan(_maxScrollableAngleInDegrees * std::numbers::pi_v<float> / 180);
}

// _isTapIgnored is settled when a finger comes down and holds until the next one does.
bool ScrollItemController::MayPress() const {
  return !_isTapIgnored && (_allowInputOnControllerMove || !_scrollBehaviour->IsScrollControllerMoved());
}

float ScrollItemController::CenterPoint() const {
  return _centerPoint ? Way().Along(ToList(_centerPoint->Position())) : (BeginPoint() + EndPoint()) / 2;
}

// Goes by the centres of the containers; one centred exactly on the position is neither before nor
// after it.
std::vector<Ref<ItemContainer>> ScrollItemController::GetItemContainersBefore(Vec3 position) const {
  std::vector<Ref<ItemContainer>> found;
  for (const Slot& slot : _slots)
    if (slot.Center < Way().Along(ToList(position))) found.push_back(slot.Container);
  return found;
}
std::vector<Ref<ItemContainer>> ScrollItemController::GetItemContainersAfter(Vec3 position) const {
  std::vector<Ref<ItemContainer>> found;
  for (const Slot& slot : _slots)
    if (slot.Center > Way().Along(ToList(position))) found.push_back(slot.Container);
  return found;
}

// Places stand in the order of the list.
static bool Shows(const Ref<ItemContainer>& container, std::string_view itemId) {
  const Ref<ScrollDataItem> entry = container->GetScrollDataItem();
  return entry && entry->ItemID == itemId;
}
Ref<ItemContainer> ScrollItemController::GetItemContainerBefore(Vec3 position, std::string_view excludedItemId) const {
  const std::vector<Ref<ItemContainer>> before = GetItemContainersBefore(position);
  // Searched backwards, because the last container before the position is the nearest.
  const auto found =
      std::find_if(before.rbegin(), before.rend(), [&](auto& known) { return !Shows(known, excludedItemId); });
  return found == before.rend() ? Ref<ItemContainer>() : *found;
}
Ref<ItemContainer> ScrollItemController::GetItemContainerAfter(Vec3 position, std::string_view excludedItemId) const {
  const std::vector<Ref<ItemContainer>> after = GetItemContainersAfter(position);
  const auto found = std::ranges::find_if(after, [&](auto& known) { return !Shows(known, excludedItemId); });
  return found == after.end() ? Ref<ItemContainer>() : *found;
}

bool ScrollItemController::IsInStretch(Vec3 listPoint) const {
  const float along = Way().Along(listPoint);
  return along >= BeginPoint() && along <= EndPoint();
}

// By their numbers: whoever hears of it may change the list.
void ScrollItemController::CancelPresses() {
  for (size_t i = 0; i < _slots.size(); ++i) _slots[i].Container->CancelPress();
}

bool ScrollItemController::OnTouchStart(ScrollTouchController& area) {
  // Asked before the behaviour hears of the finger, as a glide that this touch stops would no
  // longer show afterwards.
  _isTapIgnored = _ignoreTapOnScrollingMomentum && IsScrollingMomentum();
  _touchArea = area;
  const bool isTaken = !_slots.empty() && _scrollBehaviour->OnScrollTouchStart(area);
  // Told even when the touch is not taken or the list is empty.
  ListTouched(area);
  return isTaken;
}
void ScrollItemController::OnTouchMoved(ScrollTouchController& area) {
  // On a list that cannot scroll, a drag leaves presses alone; listeners still hear of it below.
  if (area.TouchSubState() == ScrollTouchSubStates::TouchScroll && _isScrollable) {
    CancelPresses();
    _scrollBehaviour->OnScrollTouchMoved(area);
  }
  ListTouched(area);
}
void ScrollItemController::OnTouchEnded(ScrollTouchController& area) {
  // Here listeners come before the behaviour, while its state is still the one the drag left
  // behind.
  ListTouched(area);
  _scrollBehaviour->OnScrollTouchEnd(area);
}
