/*
 * Lets an item be pulled out of a scrolling list by a finger that moves across the list's way. The
 * container itself then goes with the finger, below the manager, while a new one from the scroll
 * controller fills its place. Until it has left, touches are passed on to ItemContainer, which
 * keeps presses and scrolling working; afterwards they are handled here. The manager keeps the
 * containers that have left, and destroys them on request or, with AutoDestroy, when the touch
 * ends.
 */
#include "game/touch/widgets/lists/draggable_item_container.h"

#include <algorithm>

#include "game/audio_video/manager/audio_manager.h"
#include "game/touch/widgets/lists/draggable_scroll_item_controller.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(DraggableItemContainer, "Vantor.UI.Scrollers.Draggable.DraggableItemContainer") { type.Base<ItemContainer>(); }
TYPE(DraggableItemContainerManager, "Vantor.UI.Scrollers.Draggable.DraggableItemContainerManager") {
  type.Base<Component>();
  type.Event("ItemCloned", &DraggableItemContainerManager::ItemCloned);
}

namespace {
constexpr float DraggableItemContainerZoffset = 0.01f;

void Play(const Handle<AudioClip>& own, const Handle<AudioClip>& common) {
  if (const Handle<AudioClip>& clip = own ? own : common) AudioManager::Instance().PlaySFX(clip);
}
}  // namespace

// ---- Those on their way ----

Ref<SceneObject> DraggableItemContainerManager::Clone(DraggableItemContainer& container) {
  if (!ScrollController) return {};
  // The place is filled while the container is still in the list. If nothing comes back, it keeps
  // its parent and is not managed.
  const Ref<ItemContainer> clone = ScrollController->FillPlaceOf(container);
  if (!clone) return {};
  SceneObject& object = container.OwnObject();
  object.SetParent(OwnObject(), Keep::World);
  // Moved a little in depth, so that it does not lie in one plane with the items it passes over.
  object.SetLocalPosition(object.LocalPosition() - Vec3(0, 0, DraggableItemContainerZoffset));
  _currentDraggableItemContainers.emplace_back(object);
  ItemCloned(clone->OwnObject());
  return clone->OwnObject();
}

bool DraggableItemContainerManager::IsManaged(const SceneObject& object) const {
  return std::ranges::find(_currentDraggableItemContainers, &object, &Ref<SceneObject>::Get) !=
         _currentDraggableItemContainers.end();
}

// An empty reference means all of them; an object that is not managed is left alone.
void DraggableItemContainerManager::DestroyDraggableItemContainer(Ref<SceneObject> object) {
  if (object && !IsManaged(*object)) return;
  // Goes over a copy, so that the list may change while objects are being destroyed.
  for (const Ref<SceneObject>& managed : std::vector(_currentDraggableItemContainers))
    if (managed && (!object || managed == object)) DestroyLater(managed);
  std::erase_if(_currentDraggableItemContainers, [](const Ref<SceneObject>& managed) { return !managed; });
}

// ---- One of them ----

bool DraggableItemContainer::IsDraggable() const {
  const auto entry = GetScrollDataItem().As<DraggableScrollDataItem>();
  return entry && entry->IsDraggable && Item() && ItemContainersManager && _scrollController;
}

bool DraggableItemContainer::IsDragging() const {
  return _touchState == ItemContainerTouchStates::TouchMove && _touchSubState == ItemContainerTouchSubStates::TouchDrag;
}

Vec3 DraggableItemContainer::PointOf(const TouchEvent& event) const {
  // A finger has no depth, so it takes that of the container as the camera sees it.
  return _camera->ScreenToWorld({event.Position, _camera->WorldToScreen(OwnObject().Position()).z});
}

// Also one that has just stopped the list, which is no press.
bool DraggableItemContainer::OnTouchBegan(const TouchEvent& event) {
  if (!IsDraggable()) return ItemContainer::OnTouchBegan(event);
  _camera = CameraManager::Instance().GUICamera();
  if (IsHeld() || !_camera) return false;
  _lastTouchedPosition = PointOf(event);
  if (!HandleTouchesOutOfBounds && !_scrollController->IsInStretch(_scrollController->ToList(_lastTouchedPosition)))
    return false;
  // Keeps the container from jumping to the finger: touched at x 12 while standing at 10, the
  // offset is -2, and a finger at 20 puts it at 18.
  _offSet = OwnObject().Position() - _lastTouchedPosition;
  ItemContainer::OnTouchBegan(event);
  return true;
}

void DraggableItemContainer::OnTouchMoved(const TouchEvent& event) {
  if (!IsDraggable()) return ItemContainer::OnTouchMoved(event);
  const Vec3 finger = PointOf(event);
  if (_hasBeenCloned) {
    OwnObject().SetPosition({Vec2(finger + _offSet), OwnObject().Position().z});
    return _scrollController->ItemTouched(this);
  }
  ItemContainer::OnTouchMoved(event);
  // Once the list has moved, the finger belongs to the scrolling and cannot pull the item out.
  if (_scrollController->CurrentScrollBehaviour()->IsScrollControllerMoved()) return;
  const ListAxis way = _scrollController->Way();
  const float across =
      way.Across(_scrollController->ToList(finger)) - way.Across(_scrollController->ToList(_lastTouchedPosition));
  // Only the way across counts. With a tolerance of 20 in a vertical list, 15 sideways keeps the
  // item in and 25 takes it out, however far the finger went up or down.
  if (std::abs(across) > (way.IsVertical ? DragDeltaTolerance.x : DragDeltaTolerance.y)) Leave();
}

void DraggableItemContainer::Leave() {
  TakePictureAlong();
  const Ref<SceneObject> clone = ItemContainersManager->Clone(*this);
  // From here on OnTouchMoved carries the container, and OnTouchEnded treats the end as that of a
  // drag.
  _hasBeenCloned = true;
  _touchState = ItemContainerTouchStates::TouchMove;
  _touchSubState = ItemContainerTouchSubStates::TouchDrag;
  Play(GetScrollDataItem()->SfxTouchBegin, SfxTouchBegin);
  ItemDraggedOut(this);
  // Asked again, because the handlers of ItemDraggedOut have run since the controller was last
  // known to be there.
  if (_scrollController) _scrollController->ItemTouched(this);
  ContainerCloned(clone);
}

void DraggableItemContainer::OnTouchEnded(const TouchEvent& event) {
  if (!_hasBeenCloned) return ItemContainer::OnTouchEnded(event);
  // A touch can also end in another phase, such as a cancelled one; that plays no sound and is
  // told as TouchFail, but the container goes all the same.
  const bool isDrop = event.Phase == TouchPhase::Ended;
  _isReadyForDestruction = true;
  const Ref<ScrollDataItem> entry = GetScrollDataItem();
  if (isDrop) Play(entry ? entry->SfxTouchEnded : nullptr, SfxTouchEnded);
  TellEnd(isDrop ? ItemContainerTouchSubStates::TouchDrag : ItemContainerTouchSubStates::TouchFail);
  // Without AutoDestroy the container stays where it was dropped until somebody has it destroyed.
  if (AutoDestroy) DestroyDraggableContainer();
}

void DraggableItemContainer::CancelDragging() {
  CancelTouches();
  if (_hasBeenCloned) DestroyDraggableContainer();
}

void DraggableItemContainer::DestroyDraggableContainer() {
  // The manager destroys its own, so that its list is tidied too; one it does not know is
  // destroyed directly.
  if (ItemContainersManager && ItemContainersManager->IsManaged(OwnObject()))
    return ItemContainersManager->DestroyDraggableItemContainer(OwnObject());
  DestroyLater(OwnObject());
}
