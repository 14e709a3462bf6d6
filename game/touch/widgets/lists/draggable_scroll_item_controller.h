#pragma once
// DraggableScrollItemController: a list out of which its pictures can be pulled. Each leaves its place filled: what
// follows the finger is a copy, which can be moved, pinched and turned from then on. Let go beside the place for it, it
// is gone.
//
//   "DraggableScrollItemController": { "ItemParent": "Stage/Cast", ... }       // whose collider is that place
#include "game/touch/widgets/lists/scroll_item_controller.h"

class TransformableController;

// An entry that can be pulled out; others only scroll and take taps.
class DraggableScrollDataItem : public ScrollDataItem {
 public:
  bool IsDraggable = true;
};

class DraggableScrollItemController : public ScrollItemController {
  DESCRIBED;

 public:
  Event<Ref<TransformableController>> ItemDraggedOut, ItemDropped;

  bool LetsPullOut() const override { return bool(_itemParent); }
  bool PullsOut(const ScrollTouchController& area, const TouchEvent& event) override;

 private:
  void OnReleased(Ref<TransformableController> item);

  Ref<SceneObject> _itemParent;
  Vec2 _itemDragDeltaTolerance{30, 30};  // how far across: of lists that run down, and to the right
  Handle<AudioClip> _sfxDraggedOut, _sfxDropped;
};
