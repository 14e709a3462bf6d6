#pragma once
// VUIDragOut: stands on a tile of a tray and decides when a finger stops scrolling the tray and pulls the thing out.
//
//   "VUIDragOut": { "DragDistance": [0, 20] },                       // 20 pixels upwards; or held still for HoldTime
//   "wire": [{ "on": "VUIDragOut.DraggedOut", "call": "../Hint/SceneObject.SetActive", "with": false },
//            { "on": "VUIDragOut.DragPassThrough", "call": "../../List/ScrollView.OnDrag" }]
//
// Until then, and unless it is told otherwise also afterwards, every event passes through to the tray.
#include <memory>

#include "game/core/time/timer.h"
#include "input/roles.h"

class CanvasRect;

// The scroll view of a tray, whose owner asks it each frame to bring its content up to date.
class IScrollRect {
 public:
  virtual ~IScrollRect() = default;
  virtual void UpdateContent() = 0;
};

class VUIDragOut : public Component,
                   public IBeginDrag,
                   public IDrag,
                   public IEndDrag,
                   public IPointerDown,
                   public IPointerUp,
                   public IPressLost {
  DESCRIBED;

 public:
  Event<Ref<VUIDragOut>, const PointerPtr&> DraggedOut;  // once a press
  Event<const PointerPtr&> PointerDownPassThrough, PointerUpPassThrough, BeginDragPassThrough, DragPassThrough,
      EndDragPassThrough;

  bool DragEnabled = true;  // false: everything only passes through
  void ToggleDragOutBehaviour(bool byHolding, bool byDistance, bool byZone);

  void OnPointerDown(const PointerPtr& event) override;
  void OnPointerUp(const PointerPtr& event) override;
  void OnBeginDrag(const PointerPtr& event) override;
  void OnDrag(const PointerPtr& event) override;
  void OnEndDrag(const PointerPtr& event) override;
  void OnPressLost(const PointerPtr& event) override;

 private:
  void Hold(const PointerPtr& event, float seconds);
  void OnHoldTimeElapsed();
  void CancelHoldTimer();
  bool IsDraggedToZone(const PointerPtr& event);
  bool IsDraggedByDistance(const PointerEvent& event);

  bool _dragByHolding = true, _dragByDistance = true, _dragByZone = false;
  float _holdTime = 1;             // seconds without a drag
  Vec2 _dragDistance{0, 20};       // pixels, with their direction; 0: that axis does not count
  Ref<CanvasRect> _dragZone;       // entering it is enough
  float _strayTime = 0;            // seconds that a swipe to the side must stay there: scrolling fingers rise, too
  bool _endDragOnDragOut = false;  // the tray hears of the drag's end at that moment, and nothing more

  bool _isDraggedOut = false, _isDragging = false;
  std::unique_ptr<AutoTimer> _holdTimer;
  PointerPtr _heldPointer;
  Vec2 _dragDelta;  // since the drag began
};
