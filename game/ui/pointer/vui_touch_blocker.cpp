// VUITouchBlocker: a part of a canvas that keeps fingers from the game's own touch widgets behind it.
#include "canvas/canvas_rect.h"
#include "game/touch/components/touch_blocker.h"
#include "object/type.h"
#include "physics/collider.h"

class VUITouchBlocker : public TouchBlocker, public ISizeListener {
  DESCRIBED;

 public:
  void OnSizeChanged() override { MatchSize(); }

 protected:
  void OnWake() override { MatchSize(); }

 private:
  void MatchSize();
};

TYPE(VUITouchBlocker, "Vantor.VUI.VUITouchBlocker") { type.Base<TouchBlocker>(); }

void VUITouchBlocker::MatchSize() {
  const Ref<BoxCollider> collider = GetComponent<BoxCollider>();
  const Ref<CanvasRect> rect = GetComponent<CanvasRect>();
  if (!collider || !rect) return;
  const Rect area = rect->Local();  // whose origin is the pivot
  collider->SetSize({area.Width, area.Height, 0});
  collider->SetCenter({area.X + area.Width / 2, area.Y + area.Height / 2, 0});
}
