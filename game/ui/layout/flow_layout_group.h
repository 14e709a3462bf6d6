#pragma once
// FlowLayoutGroup: children from left to right, in rows that wrap like the words of a paragraph.
#include "canvas/layout.h"

class FlowLayoutGroup : public LayoutGroup {
  DESCRIBED;

 public:
  void SetSpacing(Vec2 spacing) { Layout::Set(_spacing, spacing, *this); }

  void Measure(Axis axis) override;
  void Arrange(Axis axis) override;

 private:
  struct Row {
    std::vector<Ref<CanvasRect>> Children;
    float Width = 0, Height = 0;  // with the gaps between them
  };
  std::vector<Row> Rows() const;  // in the order in which they are placed
  float Height(const std::vector<Row>& rows) const;
  void PlaceRow(const Row& row, float top, Axis axis);

  Vec2 _spacing;
  bool _expandHorizontalSpacing = false;  // what a row leaves free goes to its gaps
  bool _childForceExpandWidth = false;    // or to its children
  bool _childForceExpandHeight = false;   // each as high as its row
};
