/*
 * Splits the width of a parent rectangle between a left and a right part and derives one height
 * for both from the shape of a picture. The shape is read on waking; after that Measure and
 * Arrange each work the sizes out anew through PartSizes, which looks at the children that are
 * active at that moment. Without a parent rectangle only the linear layout's own work is done.
 */
#include "game/ui/layout/split_layout_group.h"

#include <algorithm>

#include "canvas/graphic.h"
#include "object/type.h"

TYPE(SplitLayoutGroup, "Vantor.UI.Components.SplitLayoutGroup") {
  type.Base<LinearLayout>();
  type.Field("Image", &SplitLayoutGroup::_image);
  type.Field("ParentRectTransform", &SplitLayoutGroup::_parentRectTransform);
  type.Field("LeftTransform", &SplitLayoutGroup::_leftTransform);
  type.Field("RightTransform", &SplitLayoutGroup::_rightTransform);
  type.Field("LeftChildren", &SplitLayoutGroup::_leftChildren);
  type.Field("RightChildren", &SplitLayoutGroup::_rightChildren);
  type.Field("WidthRatio", &SplitLayoutGroup::_widthRatio);
  type.Field("DefaultInverseRatio", &SplitLayoutGroup::_defaultInverseRatio);
}

void SplitLayoutGroup::OnWake() {
  const Handle<Sprite> picture = _image ? _image->Picture() : Handle<Sprite>();
  // Height by width: a picture of 200 by 400 gives 2. It is read only here, so a picture that is
  // exchanged later doesn't change the shape.
  _imageAspectRatio = picture ? picture->Part().Height / picture->Part().Width : _defaultInverseRatio;
}

int SplitLayoutGroup::ActiveCount(const std::vector<Ref<CanvasRect>>& children) {
  return int(std::count_if(children.begin(), children.end(),
                           [](const Ref<CanvasRect>& child) { return child && child->OwnObject().IsActive(); }));
}

SplitLayoutGroup::Sizes SplitLayoutGroup::PartSizes() {
  const float full = _parentRectTransform ? _parentRectTransform->Size().x : 0, width = full - Spacing();
  const int left = ActiveCount(_leftChildren), right = ActiveCount(_rightChildren);
  // An empty reference counts in the size of its list but never as active, so a single one makes
  // this false. Two empty lists count as all active.
  const bool areAllActive = size_t(left) + size_t(right) == _leftChildren.size() + _rightChildren.size();
  // Used only for a side with at least one active child, so its list can't be empty and the
  // divisor isn't zero.
  const auto share = [](int active, const auto& all) { return float(active) / float(all.size() * all.size()); };
  if (!areAllActive && left == 0 && right > 0) {
    _widthRatio = share(right, _rightChildren);
  } else if (!areAllActive && right == 0 && left > 0) {
    _widthRatio = share(left, _leftChildren);
  }
  const float part = width * _widthRatio, height = part * _imageAspectRatio;
  // With 1010 in full, spacing 10, ratio 0.75 and shape 0.5, the parts are 750 and 250 wide and
  // both 375 high.
  if (areAllActive || (left > 0 && right > 0)) return {{part, height}, {width - part, height}};
  // A side that stands alone gets the full width, as no spacing is needed. If neither side is
  // active, both widths are zero.
  return {{left > 0 ? full : 0, height}, {right > 0 ? full : 0, height}};
}

void SplitLayoutGroup::Measure(Axis axis) {
  if (axis == Axis::Y && _parentRectTransform)
    if (const Ref<LayoutElement> element = GetComponent<LayoutElement>())
      element->SetPreferred({element->Preferred().x, PartSizes().Left.y});
  LinearLayout::Measure(axis);
}

void SplitLayoutGroup::Arrange(Axis axis) {
  // The linear layout goes first, so that the sizes set below have the last word. The axis serves
  // as index into the vectors, so its values must be 0 for x and 1 for y.
  LinearLayout::Arrange(axis);
  if (!_parentRectTransform) return;
  const Sizes sizes = PartSizes();
  if (_leftTransform) _leftTransform->SetSize(axis, sizes.Left[int(axis)]);
  if (_rightTransform) _rightTransform->SetSize(axis, sizes.Right[int(axis)]);
}
