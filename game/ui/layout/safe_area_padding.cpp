/*
 * Sets the anchors of the rectangle on the same object so that it stays inside both the safe area
 * and a range of screen shapes. The work is done once on enabling and again each time the displays
 * change, until the component is disabled. Without a rectangle or a display the anchors stay as
 * they are.
 */
#include "canvas/canvas_rect.h"
#include "device/host.h"
#include "object/type.h"

// Keeps everything below it clear of notches and round corners, and together in the middle of very wide or high
// windows.
class SafeAreaPadding : public Component {
  DESCRIBED;

 public:
  void Apply();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Vec2 _tallest{4, 3}, _widest{20, 9};  // shapes that are filled
};

TYPE(SafeAreaPadding, "Vantor.UI.Components.SafeAreaPadding") {
  type.Base<Component>();
  type.Field("Tallest", &SafeAreaPadding::_tallest);
  type.Field("Widest", &SafeAreaPadding::_widest);
}

void SafeAreaPadding::OnEnabled() {
  Host::Current().Device->DisplaysChanged.Add(this, &SafeAreaPadding::Apply);
  Apply();
}
void SafeAreaPadding::OnDisabled() { Host::Current().Device->DisplaysChanged.Remove(this, &SafeAreaPadding::Apply); }

void SafeAreaPadding::Apply() {
  const Ref<CanvasRect> rect = GetComponent<CanvasRect>();
  const std::vector<Display> displays = Host::Current().Device->Displays();
  if (!rect || displays.empty()) return;
  const Rect safe = displays[0].SafeArea;
  const Vec2 screen(displays[0].Drawing);
  // std::clamp needs the Tallest ratio to be no greater than the Widest one. A screen of 2700 by
  // 900 has shape 3, which is cut to 20/9; that leaves 2000 of the width and a margin of 350 at
  // each side.
  const float shape = std::clamp(screen.x / screen.y, _tallest.x / _tallest.y, _widest.x / _widest.y);
  const Vec2 margin =
      (screen - Vec2(std::min(screen.x, screen.y * shape), std::min(screen.y, screen.x / shape))) / 2.0f;
  // On each side the larger of safe inset and margin counts, not their sum: an inset of 100
  // disappears within a margin of 350. Both vectors are distances inwards from the screen's edges,
  // so the upper one is taken from the screen size again below.
  const Vec2 lower = glm::max(Vec2(safe.X, safe.Y), margin),
             upper = glm::max(screen - Vec2(safe.Right(), safe.Top()), margin);
  rect->SetAnchorMin(lower / screen);
  rect->SetAnchorMax((screen - upper) / screen);
}
