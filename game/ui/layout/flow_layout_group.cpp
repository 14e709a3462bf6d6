/*
 * Lays children out in rows that wrap at the inner width. Rows does the wrapping, and both Measure
 * and Arrange call it afresh, so the measured height and the places come from the same rule.
 * Measure for the height depends on the width already given, so the X axis has to be settled
 * first. Arrange walks down the rows and PlaceRow along each one, setting the places of one axis
 * at a time.
 */
#include "game/ui/layout/flow_layout_group.h"

#include <algorithm>

#include "object/type.h"

TYPE(FlowLayoutGroup, "Vantor.UI.Components.FlowLayoutGroup") {
  type.Base<LayoutGroup>();
  type.Field("Spacing", &FlowLayoutGroup::_spacing);
  type.Field("ExpandHorizontalSpacing", &FlowLayoutGroup::_expandHorizontalSpacing);
  type.Field("ChildForceExpandWidth", &FlowLayoutGroup::_childForceExpandWidth);
  type.Field("ChildForceExpandHeight", &FlowLayoutGroup::_childForceExpandHeight);
}

namespace {
// 0: left or upper, 1: in the middle, 2: right or lower
int Column(Alignment alignment) { return int(alignment) % 3; }
int Line(Alignment alignment) { return int(alignment) / 3; }
}  // namespace

// Rows are filled from the first child on; where they stand at the bottom, from the last one back.
std::vector<FlowLayoutGroup::Row> FlowLayoutGroup::Rows() const {
  const float available = Inner(Axis::X) + 0.001f;  // what just fits may have been reckoned
  const bool isFromBelow = Line(ChildAlignment()) == 2;
  std::vector<Ref<CanvasRect>> children(Children().begin(), Children().end());
  // Five children with room for three make rows of two and three when filled from below, and of
  // three and two when filled from above.
  if (isFromBelow) std::reverse(children.begin(), children.end());
  // One row is there from the start, even without children, so back() is valid and the count of
  // gaps in Height does not fall below zero.
  std::vector<Row> rows(1);
  for (const Ref<CanvasRect>& child : children) {
    const float width = std::min(Layout::SizeOf(*child, Axis::X).Preferred, available);
    // A row takes its first child without asking, so a child as wide as the room gets a row to
    // itself and no empty row comes before it.
    if (!rows.back().Children.empty() && rows.back().Width + _spacing.x + width > available) rows.emplace_back();
    Row& row = rows.back();
    row.Width += (row.Children.empty() ? 0 : _spacing.x) + width;
    row.Height = std::max(row.Height, Layout::SizeOf(*child, Axis::Y).Preferred);
    row.Children.push_back(child);
  }
  // Both the rows and the children in them were gathered backwards, so both are turned round to be
  // placed from the upper left.
  if (isFromBelow) {
    std::reverse(rows.begin(), rows.end());
    for (Row& row : rows) std::reverse(row.Children.begin(), row.Children.end());
  }
  return rows;
}

float FlowLayoutGroup::Height(const std::vector<Row>& rows) const {
  float height = PaddingAlong(Axis::Y) + _spacing.y * float(rows.size() - 1);
  for (const Row& row : rows) height += row.Height;
  return height;
}

void FlowLayoutGroup::Measure(Axis axis) {
  LayoutGroup::Measure(axis);
  if (axis == Axis::X) {
    float widest = 0;
    for (const Ref<CanvasRect>& child : Children()) widest = std::max(widest, Layout::SizeOf(*child, axis).Minimum);
    SetInput(axis, {widest + PaddingAlong(axis), -1, -1});
  } else {
    const float height = Height(Rows());
    SetInput(axis, {height, height, -1});
  }
}

void FlowLayoutGroup::Arrange(Axis axis) {
  const std::vector<Row> rows = Rows();
  // Height counts the padding, so it is added to the inner height before the two are compared.
  const float free = Inner(Axis::Y) + PaddingAlong(Axis::Y) - Height(rows);
  float top = PaddingBefore(Axis::Y) + free * 0.5f * float(Line(ChildAlignment()));
  for (const Row& row : rows) {
    PlaceRow(row, top, axis);
    top += row.Height + _spacing.y;
  }
}

void FlowLayoutGroup::PlaceRow(const Row& row, float top, Axis axis) {
  const float free = Inner(Axis::X) - row.Width, count = float(row.Children.size());
  const float wider = _childForceExpandWidth ? free / count : 0;
  // Widening the children goes before widening the gaps. A single child has no gap, and count - 1
  // would be zero. With 40 free and three children, each of the two gaps grows by 20.
  const bool spreads = !_childForceExpandWidth && _expandHorizontalSpacing && row.Children.size() > 1;
  const float gap = _spacing.x + (spreads ? free / (count - 1) : 0);
  float left = PaddingBefore(Axis::X);
  if (!_childForceExpandWidth && !spreads) left += free * 0.5f * float(Column(ChildAlignment()));
  for (const Ref<CanvasRect>& child : row.Children) {
    const float width = std::min(Layout::SizeOf(*child, Axis::X).Preferred + wider, Inner(Axis::X));
    const float height = _childForceExpandHeight ? row.Height : Layout::SizeOf(*child, Axis::Y).Preferred;
    if (axis == Axis::X) {
      Place(*child, axis, left, width);
    } else {
      // The line of the alignment also counts within a row: in the middle, a child of 40 in a row
      // of 60 starts 10 lower.
      Place(*child, axis, top + (row.Height - height) * 0.5f * float(Line(ChildAlignment())), height);
    }
    left += width + gap;
  }
}
