#pragma once
// CanvasRect: the place of an object on a canvas, relative to the rectangle above it.
//
//   CanvasRect& bar = object.AddComponent<CanvasRect>();
//   bar.SetAnchorMin({0, 1});                            // from the upper left
//   bar.SetAnchorMax({1, 1});                            // to the upper right corner of what is above
//   bar.SetSizeDelta({-20, 60});                         // 20 narrower than that, 60 high
//
// Anchors are fractions of the rectangle above, the pivot is a fraction of the own one. Without a rectangle above, that
// counts as having no size. All changes are felt inside the call, by everything below too; moving the object itself
// moves AnchoredPosition, and back.
#include <array>
#include <optional>
#include <vector>

#include "object/maths.h"
#include "scene/component.h"

class Camera;
class Canvas;
class CanvasGroup;
class CanvasPainter;
class Graphic;
class RectMask;
class ShapeMask;

// Components beside a rectangle hear that its size has changed: inside the change, those further up first.
struct ISizeListener {
  virtual ~ISizeListener() = default;
  virtual void OnSizeChanged() = 0;
};

class CanvasRect : public Component {
  DESCRIBED;

 public:
  // The rectangle of any object; added if it has none.
  static CanvasRect& Of(SceneObject& object);

  Vec2 AnchorMin() const { return _anchorMin; }
  Vec2 AnchorMax() const { return _anchorMax; }
  Vec2 Pivot() const { return _pivot; }
  Vec2 AnchoredPosition() const;  // of the pivot, from the same fraction between the anchors
  Vec2 SizeDelta() const { return _sizeDelta; }
  Vec2 OffsetMin() const;  // lower left corner minus its anchor
  Vec2 OffsetMax() const;  // upper right corner minus its anchor
  void SetAnchorMin(Vec2 anchor);
  void SetAnchorMax(Vec2 anchor);
  void SetPivot(Vec2 pivot);
  void SetAnchoredPosition(Vec2 position);
  void SetSizeDelta(Vec2 delta);
  void SetOffsetMin(Vec2 offset);
  void SetOffsetMax(Vec2 offset);
  void SetSize(Axis axis, float size);  // whatever the anchors are, which stay

  // At this distance from the left or the upper edge of the rectangle above; anchored there.
  void PlaceInside(Axis axis, float position, float size);

  Vec2 Size() const;
  Rect Local() const;                   // around the pivot
  std::array<Vec3, 4> Corners() const;  // in the world: bottom left, top left, top right, bottom right
  Ref<CanvasRect> Above() const;

  // Of a point on the screen, as the camera sees it. Without a camera it is the point in the world.
  bool Contains(Vec2 screen, Ref<Camera> camera) const;
  std::optional<Vec2> ToLocal(Vec2 screen, Ref<Camera> camera) const;  // from the pivot; none beside the view
  std::optional<Vec3> ToWorld(Vec2 screen, Ref<Camera> camera) const;

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnParentChanged() override;
  void OnChildrenChanged() override;

 private:
  friend class Canvas;
  friend class CanvasGroup;
  friend class CanvasPainter;
  friend class Graphic;
  friend class RectMask;
  friend class ShapeMask;
  using Changed = std::vector<Ref<CanvasRect>>;

  void Sync() const;  // follows what happened to the object itself
  void Set(Vec2& field, Vec2 value);
  void Update();  // after a change of its own values
  void Place(Changed& changed);
  static void Tell(const Changed& changed);
  Vec2 SizeIn(const Ref<CanvasRect>& above) const;
  Vec2 HeldPosition() const;
  Vec2 Reference() const;        // where the pivot stands when AnchoredPosition is zero
  void Drive(Vec2 size);         // a canvas sets the size of its own rectangle
  Vec2 Sound(Vec2 value) const;  // what is no number counts as 0

  Vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
  Vec2 _anchoredPosition, _sizeDelta{100, 100};
  Vec2 _placedAt;  // the object's local position as it was written last: another one means that it was moved
  Vec2 _size{100, 100}, _toldSize{100, 100}, _placedPivot{0.5f, 0.5f};
  int32_t _parentId = -1;  // 0: a root
  bool _isPlaced = false, _isDriven = false;

  // What stands beside it and is enabled; the canvas looks here.
  Graphic* _graphic = nullptr;
  CanvasGroup* _group = nullptr;
  RectMask* _rectMask = nullptr;
  ShapeMask* _shapeMask = nullptr;
  Canvas* _canvas = nullptr;
};
