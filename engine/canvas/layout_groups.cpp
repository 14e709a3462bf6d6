/*
 * Places children in rows, columns and grids, and lets single objects state their sizes. Measuring
 * widths collects the children, and each group stores its own wish for the groups above; arranging
 * then reads the same list and its own real size. Heights come after arranged widths, since a
 * grid's rows follow from its width. Setters mark the layout as changed rather than moving
 * anything themselves.
 */
#include <algorithm>
#include <cmath>

#include "canvas/layout.h"
#include "object/type.h"

TYPE(Alignment, "Vantor.Engine.Alignment") {
  type.Member("UpperLeft", Alignment::UpperLeft);
  type.Member("UpperCenter", Alignment::UpperCenter);
  type.Member("UpperRight", Alignment::UpperRight);
  type.Member("MiddleLeft", Alignment::MiddleLeft);
  type.Member("MiddleCenter", Alignment::MiddleCenter);
  type.Member("MiddleRight", Alignment::MiddleRight);
  type.Member("LowerLeft", Alignment::LowerLeft);
  type.Member("LowerCenter", Alignment::LowerCenter);
  type.Member("LowerRight", Alignment::LowerRight);
}
TYPE(LayoutElement, "Vantor.Engine.LayoutElement") {
  type.Base<Component>();
  type.Field("Minimum", &LayoutElement::Minimum, &LayoutElement::SetMinimum);
  type.Field("Preferred", &LayoutElement::Preferred, &LayoutElement::SetPreferred);
  type.Field("Flexible", &LayoutElement::Flexible, &LayoutElement::SetFlexible);
  type.Field("Ignored", &LayoutElement::IsIgnored, &LayoutElement::SetIgnored);
  type.Method("SetMinimum", &LayoutElement::SetMinimum);
  type.Method("SetPreferred", &LayoutElement::SetPreferred);
  type.Method("SetFlexible", &LayoutElement::SetFlexible);
  type.Method("SetIgnored", &LayoutElement::SetIgnored);
}
TYPE(LayoutGroup, "Vantor.Engine.LayoutGroup") {
  type.Base<Component>();
  type.Field("Padding", &LayoutGroup::Padding, &LayoutGroup::SetPadding);
  type.Field("ChildAlignment", &LayoutGroup::ChildAlignment, &LayoutGroup::SetChildAlignment);
  type.Method("SetPadding", &LayoutGroup::SetPadding);
  type.Method("SetChildAlignment", &LayoutGroup::SetChildAlignment);
}
TYPE(LinearLayout, "Vantor.Engine.LinearLayout") {
  type.Base<LayoutGroup>();
  type.Field("Column", &LinearLayout::IsColumn, &LinearLayout::SetColumn);
  type.Field("Reversed", &LinearLayout::IsReversed, &LinearLayout::SetReversed);
  type.Field("Spacing", &LinearLayout::Spacing, &LinearLayout::SetSpacing);
  type.Field("ControlsWidth", &LinearLayout::ControlsWidth, &LinearLayout::SetControlsWidth);
  type.Field("ControlsHeight", &LinearLayout::ControlsHeight, &LinearLayout::SetControlsHeight);
  type.Method("SetReversed", &LinearLayout::SetReversed);
  type.Method("SetSpacing", &LinearLayout::SetSpacing);
}
TYPE(GridLayout, "Vantor.Engine.GridLayout") {
  type.Base<LayoutGroup>();
  type.Field("Cell", &GridLayout::Cell, &GridLayout::SetCell);
  type.Field("Spacing", &GridLayout::Spacing, &GridLayout::SetSpacing);
  type.Field("Columns", &GridLayout::Columns, &GridLayout::SetColumns);
  type.Method("SetCell", &GridLayout::SetCell);
  type.Method("SetSpacing", &GridLayout::SetSpacing);
  type.Method("SetColumns", &GridLayout::SetColumns);
}

void LayoutElement::SetIgnored(bool ignored) {
  if (_isIgnored == ignored) return;
  _isIgnored = ignored;
  // Tells the parent, because its list of children changes and not merely a size.
  if (IsActiveAndEnabled()) Layout::ChildrenChanged(CanvasRect::Of(OwnObject()).Above());
}
LayoutSize LayoutElement::Size(Axis axis) const {
  int i = int(axis);
  return {_minimum[i], _preferred[i], _flexible[i]};
}
void LayoutElement::OnEnabled() { Layout::Changed(*this); }
void LayoutElement::OnDisabled() { Layout::Changed(*this); }

void LayoutGroup::OnEnabled() {
  // Called for its effect alone: Inner uses the object's CanvasRect without testing for one.
  CanvasRect::Of(OwnObject());
  Layout::Changed(*this);
}
void LayoutGroup::OnDisabled() { Layout::Changed(*this); }

void LayoutGroup::Measure(Axis axis) {
  // The list is made once, with the widths, and used for the heights too, so both axes work on the
  // same children.
  if (axis != Axis::X) return;
  _children.clear();
  SceneObject& object = OwnObject();
  for (int i = 0; i < object.ChildCount(); ++i) {
    SceneObject& child = object.Child(i);
    if (!child.IsActiveItself()) continue;
    Ref<CanvasRect> rect = child.GetComponent<CanvasRect>();
    Ref<LayoutElement> element = child.GetComponent<LayoutElement>();
    // A disabled LayoutElement does not keep its child out, even if it is set to ignored.
    if (rect && !(element && element->IsEnabled() && element->IsIgnored())) _children.push_back(rect);
  }
}

float LayoutGroup::PaddingAlong(Axis axis) const {
  return axis == Axis::X ? _padding.x + _padding.z : _padding.y + _padding.w;
}
// Vertical places count from the top, so the top padding comes first there.
float LayoutGroup::PaddingBefore(Axis axis) const { return axis == Axis::X ? _padding.x : _padding.w; }
float LayoutGroup::Inner(Axis axis) const {
  // Padding larger than the rectangle leaves 0, not a negative size.
  return std::max(0.0f, GetComponent<CanvasRect>()->Size()[int(axis)] - PaddingAlong(axis));
}

void LayoutGroup::Place(CanvasRect& child, Axis axis, float position, float size) {
  child.PlaceInside(axis, position, size);
}

LayoutSize LinearLayout::SizeOfChild(const CanvasRect& child, Axis axis) const {
  if (_controls[int(axis)]) return Layout::SizeOf(child, axis);
  // Equal minimum and preferred sizes with no flexible share: the arithmetic of the passes then
  // gives the child just the size it has.
  float size = child.Size()[int(axis)];
  return {size, size, 0};
}

void LinearLayout::Measure(Axis axis) {
  LayoutGroup::Measure(axis);
  // True for widths in a row and heights in a column. Along that axis wishes add up; across it the
  // largest counts.
  bool isAlong = (axis == Axis::Y) == _isColumn;
  LayoutSize all{0, 0, 0};
  for (const Ref<CanvasRect>& child : Children()) {
    LayoutSize size = SizeOfChild(*child, axis);
    if (isAlong) {
      all = {all.Minimum + size.Minimum, all.Preferred + size.Preferred, all.Flexible + size.Flexible};
    } else {
      all = {std::max(all.Minimum, size.Minimum), std::max(all.Preferred, size.Preferred),
             std::max(all.Flexible, size.Flexible)};
    }
  }
  float around = PaddingAlong(axis);
  // Three children with a spacing of 10 add 20. The test for none also keeps the unsigned size() -
  // 1 from wrapping round.
  if (isAlong && !Children().empty()) around += _spacing * float(Children().size() - 1);
  // The flexible value is a share and not a length, so padding and gaps are not added to it.
  SetInput(axis, {all.Minimum + around, all.Preferred + around, all.Flexible});
}

void LinearLayout::Arrange(Axis axis) {
  if ((axis == Axis::Y) == _isColumn) {
    ArrangeAlong(axis);
  } else {
    ArrangeAcross(axis);
  }
}

// The share of free space that stands before the children.
static float ShareBefore(Alignment alignment, Axis axis) {
  // The vertical fraction is turned round because Place counts from the top.
  Vec2 fraction = FractionOf(alignment);
  return axis == Axis::X ? fraction.x : 1 - fraction.y;
}

void LinearLayout::ArrangeAcross(Axis axis) {
  float inner = Inner(axis);
  for (const Ref<CanvasRect>& child : Children()) {
    // The list dates from measuring the widths; a callback may have destroyed a child since.
    if (!child) continue;
    LayoutSize wish = SizeOfChild(*child, axis);
    // In an inner size of 100, a flexible child gets 100 and a preferred 140 is cut to 100, but a
    // minimum of 120 stays 120 and sticks out. How far on which side depends on the alignment, as
    // the free space is then -20.
    float size = wish.Minimum;
    if (_controls[int(axis)])
      size = std::max(wish.Minimum, wish.Flexible > 0 ? inner : std::min(inner, wish.Preferred));
    Place(*child, axis, PaddingBefore(axis) + (inner - size) * ShareBefore(ChildAlignment(), axis), size);
  }
}

void LinearLayout::ArrangeAlong(Axis axis) {
  size_t count = Children().size();
  if (count == 0) return;
  float inner = Inner(axis), gaps = _spacing * float(count - 1);
  // Its own sums from Measure, which must have run for this axis. Padding and gaps were added
  // there and are taken off again to compare the children alone.
  LayoutSize all = Size(axis);
  float minimum = all.Minimum - PaddingAlong(axis) - gaps, preferred = all.Preferred - PaddingAlong(axis) - gaps;
  float space = inner - gaps;
  // How far all children grow from minimum to preferred. With a space of 150 between 100 and 200
  // it is 0.5, and a child that wants 20 to 60 gets 40. Equal sums would divide by zero, hence the
  // 1.
  float grown = preferred > minimum ? std::clamp((space - minimum) / (preferred - minimum), 0.0f, 1.0f) : 1;
  float left = std::max(0.0f, space - preferred);
  // With a space of 260, a preferred sum of 200 and flexible shares of 3 together, each whole
  // share is worth 20.
  float share = all.Flexible > 0 ? left / all.Flexible : 0;
  float at = PaddingBefore(axis);
  // Flexible children use up the rest, so alignment matters only without them: 60 left over and a
  // share of 0.5 start the row 30 further on.
  if (all.Flexible <= 0)
    at += (space - std::max(minimum, std::min(space, preferred))) * ShareBefore(ChildAlignment(), axis);
  for (size_t i = 0; i < count; ++i) {
    const Ref<CanvasRect>& child = Children()[_isReversed ? count - 1 - i : i];
    if (!child) continue;
    LayoutSize wish = SizeOfChild(*child, axis);
    float size = wish.Minimum + (wish.Preferred - wish.Minimum) * grown + wish.Flexible * share;
    Place(*child, axis, at, size);
    at += size + _spacing;
  }
}

int GridLayout::ColumnsNow() const {
  if (_columns > 0) return _columns;
  float step = _cell.x + _spacing.x;
  // The last column needs no gap, so one spacing is added to the width: 320 with cells of 100 and
  // gaps of 10 gives 330 / 110 = 3. The small addition keeps rounding from losing a column that
  // just fits.
  return step > 0 ? std::max(1, int(std::floor((Inner(Axis::X) + _spacing.x + 0.001f) / step))) : 1;
}

void GridLayout::Measure(Axis axis) {
  LayoutGroup::Measure(axis);
  int count = int(Children().size()), i = int(axis);
  auto length = [&](int cells) {
    // Three cells of 100 with gaps of 10 take 330 - 10 = 320. No cells would give minus one gap,
    // which is raised to 0.
    return PaddingAlong(axis) + std::max(0.0f, float(cells) * (_cell[i] + _spacing[i]) - _spacing[i]);
  };
  if (axis == Axis::X) {
    // With a free number of columns it can shrink to a single one, but wishes for about a square:
    // five children ask for ceil(2.24) = 3 columns.
    float least = length(_columns > 0 ? _columns : std::min(count, 1));
    int wished = _columns > 0 ? _columns : int(std::ceil(std::sqrt(float(count))));
    return SetInput(axis, {least, length(wished), 0});
  }
  // Reads the real width, so widths must have been arranged by now.
  int columns = ColumnsNow();
  // Rounds up to whole rows: seven children in three columns give (7 + 2) / 3 = 3.
  float height = length((count + columns - 1) / columns);
  SetInput(axis, {height, height, 0});
}

void GridLayout::Arrange(Axis axis) {
  // No more columns than children, so two cells where five would fit are aligned as a block of
  // two. At least one, as it is divided by below.
  int count = int(Children().size()), columns = std::min(ColumnsNow(), std::max(count, 1)), i = int(axis);
  int cells = axis == Axis::X ? columns : (count + columns - 1) / columns;
  float used = std::max(0.0f, float(cells) * (_cell[i] + _spacing[i]) - _spacing[i]);
  float start = PaddingBefore(axis) + (Inner(axis) - used) * ShareBefore(ChildAlignment(), axis);
  for (int n = 0; n < count; ++n) {
    // In three columns the child with n = 4 stands in column 1 and row 1, both counted from 0.
    int place = axis == Axis::X ? n % columns : n / columns;
    if (Children()[size_t(n)])
      Place(*Children()[size_t(n)], axis, start + float(place) * (_cell[i] + _spacing[i]), _cell[i]);
  }
}
