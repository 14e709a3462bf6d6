#pragma once
// An arc of things that a finger turns, and that comes to rest with one of them at its mark. Degrees count clockwise
// from straight up.
//
//   "ClothingDesignerScrollArc": { "Layout": "Arc", "CursorAngle": 90 }
//   "Arc": ... "ClothingDesignerArcLayout": { "Radius": 250, "Spacing": 22.5, "ActiveCount": 9 }
//
//   arc->SetAlignment(0, arc->CursorAngle());            // the first one is at the mark
#include <optional>

#include "input/roles.h"
#include "scene/component.h"

// Puts its children on the arc, each one Spacing before the one above it. Only ActiveCount of them are seen, from the
// top on.
class ClothingDesignerArcLayout : public Component {
  DESCRIBED;

 public:
  float Spacing() const { return _spacing; }
  float Rotation() const { return _rotation; }
  float LoopAngle() const;  // after which it looks the same
  void SetRotation(float degrees);

 protected:
  void OnStart() override { Place(); }
  void OnChildrenChanged() override { Place(); }

 private:
  void Place();

  int _activeCount = 5;
  float _radius = 500, _spacing = 0, _rotation = 0;
};

// Turns it: by a finger's way around the middle, and by a tap on what shall come to the mark.
class ClothingDesignerScrollArc : public Component,
                                  public IPointerDown,
                                  public IPointerUp,
                                  public IPointerClick,
                                  public IBeginDrag,
                                  public IDrag,
                                  public IEndDrag,
                                  public IPressLost {
  DESCRIBED;

 public:
  float CursorAngle() const { return _cursorAngle; }
  void SetAlignment(int index, float angle);        // that child stands there
  void SetTargetAlignment(int index, float angle);  // and there it goes

  void OnPointerDown(const PointerPtr& event) override;
  void OnPointerUp(const PointerPtr& event) override;
  void OnPointerClick(const PointerPtr& event) override;
  void OnBeginDrag(const PointerPtr& event) override { _speed = 0; }
  void OnDrag(const PointerPtr& event) override;
  void OnEndDrag(const PointerPtr& event) override;
  void OnPressLost(const PointerPtr& event) override { OnPointerUp(event); }

 protected:
  void OnStart() override { SetAlignment(0, _cursorAngle); }
  void OnLateUpdate() override;
  void OnDisabled() override { _finger = {}; }

 private:
  std::optional<Vec2> FromMiddle(const PointerEvent& event, Vec2 screen) const;
  float Snap(float rotation) const;
  float Aligned(int index, float angle) const;

  Ref<ClothingDesignerArcLayout> _layout;
  float _cursorAngle = 90, _dampingRatio = 1, _dragInputRatio = 1, _frequency = 1;
  float _minVelocity = 3;  // degrees a second; slower, it is at rest

  std::optional<int> _finger;  // that holds it; no other one turns it meanwhile
  Vec2 _place;                 // where it was before, on the screen
  float _speed = 0;            // of the finger, in degrees a second
  float _dragTime = 0;
  float _rotation = 0, _targetRotation = 0, _velocity = 0;
};
