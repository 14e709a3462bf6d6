#pragma once
// SplitLayoutGroup: a row of two parts: a picture that keeps its shape, and what stands beside it. When nothing of one
// side is active, the other takes its place.
#include "canvas/layout.h"

class Image;

class SplitLayoutGroup : public LinearLayout, public ISizeListener {
  DESCRIBED;

 public:
  void Measure(Axis axis) override;
  void Arrange(Axis axis) override;
  void OnSizeChanged() override { Layout::Changed(*this); }

 protected:
  void OnWake() override;

 private:
  struct Sizes {
    Vec2 Left, Right;
  };
  Sizes PartSizes();
  static int ActiveCount(const std::vector<Ref<CanvasRect>>& children);

  Ref<Image> _image;
  Ref<CanvasRect> _parentRectTransform, _leftTransform, _rightTransform;
  std::vector<Ref<CanvasRect>> _leftChildren, _rightChildren;
  float _widthRatio = 0.75f;       // the left part's share
  float _defaultInverseRatio = 1;  // height to width while there is no picture
  float _imageAspectRatio = 1;
};
