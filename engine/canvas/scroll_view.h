#pragma once
// ScrollView: a window onto a larger content, which fingers pull about.
//
// Position is, for each axis, the hidden length before the window divided by all that is hidden: 0 at the left or at
// the bottom, and when everything fits. Derived classes that move the content in the middle of a drag shift
// _contentAtDragStart, too. Of several fingers it follows the one that began last. In a layout it would like to be as
// large as its content.
#include "canvas/scroll_bar.h"

enum class Movement { Unrestricted, Elastic, Clamped };

class ScrollView : public Component,
                   public IPotentialDrag,
                   public IBeginDrag,
                   public IDrag,
                   public IEndDrag,
                   public IPressLost,
                   public IScroll,
                   public ILayoutSource {
  DESCRIBED;

 public:
  Ref<CanvasRect> Content;
  Ref<CanvasRect> Viewport;  // none: its own rectangle
  Ref<ScrollBar> HorizontalBar, VerticalBar;
  bool Horizontal = true, Vertical = true;  // where it can be pulled
  Movement Kind = Movement::Elastic;
  float Elasticity = 0.1f;  // seconds of the way back
  bool Inertia = true;
  float Deceleration = 0.135f;  // the share of the speed that is left after a second
  float WheelStep = 100;        // units a notch: a row of a list
  Vec2 Velocity;                // units a second

  Event<Vec2> ValueChanged;  // the new position, after every move by finger or code

  Vec2 Position() const;
  virtual void SetPosition(float position, Axis axis);
  void SetHorizontalPosition(float position) { SetPosition(position, Axis::X); }
  void SetVerticalPosition(float position) { SetPosition(position, Axis::Y); }
  void StopMovement() { Velocity = {}; }

  // Also callable with an event that began elsewhere. Disabled, or without a begin, they do nothing.
  void OnPotentialDrag(const PointerPtr& event) override;
  void OnBeginDrag(const PointerPtr& event) override;
  void OnDrag(const PointerPtr& event) override;
  void OnEndDrag(const PointerPtr& event) override;
  void OnPressLost(const PointerPtr& event) override;
  void OnScroll(const PointerPtr& event) override;
  LayoutSize Size(Axis axis) const override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;

  CanvasRect& View() const;    // the viewport, or its own rectangle
  Rect ContentBounds() const;  // in the space of that
  Rect ViewBounds() const;
  virtual void MoveContent(Vec2 anchoredPosition);
  bool IsDragging() const { return _isDragging; }

  Vec2 _contentAtDragStart, _pointerAtDragStart;

 private:
  Vec2 Beyond(Vec2 shift) const;  // how far the content would leave the window empty
  void TellMoves();
  void OnBarMoved();
  void Grip(const PointerEvent& event, Vec2 screen);
  void Glide(Vec2 at, float seconds);

  int _finger = 0;                 // that it follows
  std::vector<int> _otherFingers;  // that drag it too, and go on when that one lifts
  bool _isDragging = false, _hasJustEnded = false;
  Vec2 _contentBefore, _told{-1};
  Vec4 _toldSizes{0};  // of content and view
};
