#pragma once
// DraggableItemContainer: a place of a list that can be pulled out with a finger. It follows that finger, picture and
// all, while a new one fills its place; let go, it tells the list's ItemManager and is gone. So is one whose finger was
// taken away, but nothing is dropped then.
//
// A DraggableItemContainerManager, on any object, owns those that are on their way. Without one nothing comes out.
#include "game/touch/widgets/lists/item_container.h"

class Camera;
class DraggableItemContainer;

class DraggableItemContainerManager : public Component {
  DESCRIBED;

 public:
  Event<Ref<SceneObject>> ItemCloned;  // with what now stands in the list

  Ref<ScrollItemController> ScrollController;  // set by the list
  Ref<SceneObject> Clone(DraggableItemContainer& container);
  bool IsManaged(const SceneObject& object) const;
  void DestroyDraggableItemContainer(Ref<SceneObject> object = {});  // none: all that it owns

 protected:
  void OnDestroyed() override { DestroyDraggableItemContainer(); }

 private:
  std::vector<Ref<SceneObject>> _currentDraggableItemContainers;
};

class DraggableItemContainer : public ItemContainer {
 public:
  Event<Ref<DraggableItemContainer>> ItemDraggedOut;
  Event<Ref<SceneObject>> ContainerCloned;

  Vec2 DragDeltaTolerance{30, 30};       // how far across: of lists that run down, and to the right
  bool AutoDestroy = true;               // when it is let go; else whoever hears of that does
  bool HandleTouchesOutOfBounds = true;  // also beyond the list's two points
  Ref<DraggableItemContainerManager> ItemContainersManager;
  Handle<AudioClip> SfxTouchBegin, SfxTouchEnded;

  bool HasBeenCloned() const { return _hasBeenCloned; }  // it has left the list
  bool IsReadyForDestruction() const { return _isReadyForDestruction; }
  bool IsDragging() const;
  void CancelDragging();
  void DestroyDraggableContainer();

  bool OnTouchBegan(const TouchEvent& event) override;
  void OnTouchMoved(const TouchEvent& event) override;
  void OnTouchEnded(const TouchEvent& event) override;

 private:
  bool IsDraggable() const;
  Vec3 PointOf(const TouchEvent& event) const;
  void Leave();

  Ref<Camera> _camera;
  Vec3 _lastTouchedPosition, _offSet;  // of the finger; from there to its own
  bool _hasBeenCloned = false, _isReadyForDestruction = false;
};
