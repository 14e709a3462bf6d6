#pragma once
// Layout: rectangles that find their own size and place.
//
//   SceneObject& list = ...;
//   list.AddComponent<LinearLayout>().SetColumn(true);         // below one another, each as large as it wants to be
//   list.AddComponent<SizeFitter>().SetVertical(Fit::Preferred);   // and the list as high as they are together
//
// What changed is laid out in the canvas step: first all widths, from the inside out, then what stands beside each
// other, from the outside in; then the same for heights, since a text knows its height only at its width.
#include <span>
#include <utility>
#include <vector>

#include "canvas/canvas_rect.h"
#include "text/alignment.h"

// -1: not stated.
struct LayoutSize {
  float Minimum = -1, Preferred = -1, Flexible = -1;  // flexible: its share of what is left over
};

// Components that know how large their object should be.
struct ILayoutSource {
  virtual ~ILayoutSource() = default;
  virtual void Measure(Axis axis) {}  // children have been measured; before any Size
  virtual LayoutSize Size(Axis axis) const = 0;
};

// Components that set the size of their own rectangle (first), or place their children.
struct ILayoutController {
  virtual ~ILayoutController() = default;
  virtual void Arrange(Axis axis) = 0;
  virtual bool PlacesChildren() const { return false; }
  // Arranges as soon as its object is measured, too: a group above that leaves its size alone must know it.
  virtual bool FollowsContent() const { return false; }
};

namespace Layout {
void Rebuild(CanvasRect& rect);  // it and everything below, now

// What all sources of an object say together: a LayoutElement that states a value wins, else the largest. Never below
// 0.
LayoutSize SizeOf(const CanvasRect& rect, Axis axis);

// For components whose wishes have changed.
void Changed(const Component& component);
void SizeChanged(CanvasRect& rect);
void ChildrenChanged(const Ref<CanvasRect>& parent);
void Run();  // all that has changed; part of the canvas step

template <class T>
void Set(T& field, T value, const Component& owner) {
  if (field == value) return;
  field = std::move(value);
  Changed(owner);
}
}  // namespace Layout

// States sizes, or keeps its object out of all layout.
class LayoutElement : public Component, public ILayoutSource {
  DESCRIBED;

 public:
  Vec2 Minimum() const { return _minimum; }  // -1: not stated
  Vec2 Preferred() const { return _preferred; }
  Vec2 Flexible() const { return _flexible; }
  bool IsIgnored() const { return _isIgnored; }
  void SetMinimum(Vec2 size) { Layout::Set(_minimum, size, *this); }
  void SetPreferred(Vec2 size) { Layout::Set(_preferred, size, *this); }
  void SetFlexible(Vec2 share) { Layout::Set(_flexible, share, *this); }
  void SetIgnored(bool ignored);

  LayoutSize Size(Axis axis) const override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Vec2 _minimum{-1}, _preferred{-1}, _flexible{-1};
  bool _isIgnored = false;
};

// Base of all that place their children. Every pass can be overridden.
class LayoutGroup : public Component, public ILayoutSource, public ILayoutController {
  DESCRIBED;

 public:
  Vec4 Padding() const { return _padding; }  // left, bottom, right, top
  Alignment ChildAlignment() const { return _alignment; }
  void SetPadding(Vec4 padding) { Layout::Set(_padding, padding, *this); }
  void SetChildAlignment(Alignment alignment) { Layout::Set(_alignment, alignment, *this); }

  void Measure(Axis axis) override;  // derived ones call it first
  LayoutSize Size(Axis axis) const override { return _size[int(axis)]; }
  bool PlacesChildren() const override { return true; }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

  // Active ones that are not ignored, in the order of the hierarchy.
  std::span<const Ref<CanvasRect>> Children() const { return _children; }
  void SetInput(Axis axis, LayoutSize size) { _size[int(axis)] = size; }
  // Position: from the left or from the top.
  void Place(CanvasRect& child, Axis axis, float position, float size);
  float PaddingAlong(Axis axis) const;   // both sides
  float PaddingBefore(Axis axis) const;  // left or top
  float Inner(Axis axis) const;          // its own size without padding

 private:
  std::vector<Ref<CanvasRect>> _children;
  LayoutSize _size[2];
  Vec4 _padding{0};
  Alignment _alignment = Alignment::UpperLeft;
};

// A row or a column.
class LinearLayout : public LayoutGroup {
  DESCRIBED;

 public:
  bool IsColumn() const { return _isColumn; }
  bool IsReversed() const { return _isReversed; }
  float Spacing() const { return _spacing; }
  // Controlled children get their minimum, then up to their preferred size, then a flexible share of the rest. Others
  // keep their size.
  bool ControlsWidth() const { return _controls[0]; }
  bool ControlsHeight() const { return _controls[1]; }
  void SetColumn(bool column) { Layout::Set(_isColumn, column, *this); }
  void SetReversed(bool reversed) { Layout::Set(_isReversed, reversed, *this); }
  void SetSpacing(float spacing) { Layout::Set(_spacing, spacing, *this); }
  void SetControlsWidth(bool controls) { Layout::Set(_controls[0], controls, *this); }
  void SetControlsHeight(bool controls) { Layout::Set(_controls[1], controls, *this); }

  void Measure(Axis axis) override;
  void Arrange(Axis axis) override;

 private:
  LayoutSize SizeOfChild(const CanvasRect& child, Axis axis) const;
  void ArrangeAlong(Axis axis);
  void ArrangeAcross(Axis axis);

  bool _isColumn = false, _isReversed = false, _controls[2] = {true, true};
  float _spacing = 0;
};

class GridLayout : public LayoutGroup {
  DESCRIBED;

 public:
  Vec2 Cell() const { return _cell; }
  Vec2 Spacing() const { return _spacing; }
  int Columns() const { return _columns; }  // 0: as many as fit
  void SetCell(Vec2 size) { Layout::Set(_cell, size, *this); }
  void SetSpacing(Vec2 spacing) { Layout::Set(_spacing, spacing, *this); }
  void SetColumns(int columns) { Layout::Set(_columns, columns, *this); }

  void Measure(Axis axis) override;
  void Arrange(Axis axis) override;

 private:
  int ColumnsNow() const;
  Vec2 _cell{100, 100}, _spacing;
  int _columns = 0;
};
