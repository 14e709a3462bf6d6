#pragma once
// VUICarouselRect: the scroll view of a tray that never ends. Once its tiles fill more than the window, those that
// leave at one end come in again at the other.
//
//   "VUICarouselRect": { "Viewport": "Window", "Vertical": false, "Properties": { "IsSnapping": true } }
#include <optional>

#include "game/ui/pointer/drag_out.h"
#include "game/ui/widgets/vui_scroll_rect.h"

class VUICarouselRect : public VUIScrollRect, public IScrollRect {
  DESCRIBED;

 public:
  // Which point of a tile belongs to which point of the window: 0 left or bottom, 1 right or top.
  struct ButtonPosition {
    float ViewportRatio = 0.5f, ButtonPivot = 0.5f;
  };
  struct VUICarouselProperties {
    bool AllowPopIn = false;  // it goes round as soon as the window is filled, and tiles may appear within it
    float MinLoopThreshold = 0.05f, MaxLoopThreshold = 0.95f;  // positions at which tiles change ends
    bool IsSnapping = false;                                   // the nearest tile stops at its place
    ButtonPosition SnapToButtonPosition;
    float SnapVelocityThreshold = 200;  // units a second
    float SnapLerpSpeed = 10;
    ButtonPosition AutoScrollStartButtonPosition, AutoScrollEndButtonPosition;
    bool IsDemiCircle = false;  // in the middle the first child of each tile rises onto half a circle
    float DemiCircleRadius = 100;
  };

  bool IsLooping() const { return _isLooping; }
  void UpdateContent() override;
  void SetPosition(float position, Axis axis) override;
  void OnBeginDrag(const PointerPtr& event) override;
  void OnEndDrag(const PointerPtr& event) override;
  void GlideBack();  // to where the last drag began: who pulls a thing out slantwise does not mean to scroll

  // A ride past the tiles, from one to another, whose number it has now: set up, then begun. Units a second; below 0 it
  // goes back.
  void InitializeAutoScroll(int startIndex, int endIndex, float speed);
  void StartAutoScroll();
  void SnapToItem(const CanvasRect& tile, const ButtonPosition& place);
  void SetSpacing(float spacing);  // between the tiles
  // How far it lies outside the window; below 0 it is in it, at least in part.
  float GetViewportDistance(const CanvasRect& tile) const;

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;

 private:
  Axis ScrollAxis() const { return Horizontal ? Axis::X : Axis::Y; }
  float ScrollLength() const;  // how much of the content is hidden
  float DistanceTo(const CanvasRect& tile, const ButtonPosition& place) const;
  void OnScrollValueChanged(Vec2 position);
  void Wrap(Vec2 position);
  float Reachable(float position) const;
  void Snap();
  void AutoScroll();
  void UpdateDemiCircle();

  VUICarouselProperties _properties;
  Ref<SceneObject> _panelSceneObject;  // an IUIElement: once it is shown, the row can be scrolled
  bool _isLooping = false, _isWrapping = false, _snapPending = false, _hasBegunDrag = false;
  std::optional<float> _snapToNormalizedPosition;
  float _previousScrollValue = 0;
  bool _autoScrollPending = false, _isAutoScrolling = false;
  Ref<CanvasRect> _autoScrollEnd;
  float _autoScrollSpeed = 0, _autoScrollCurrentVelocity = 0;
};
