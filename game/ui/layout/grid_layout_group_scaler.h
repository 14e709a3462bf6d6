#pragma once
#include "canvas/layout.h"

// Shares the width of a rectangle out to the columns of the grid beside it.
class GridLayoutGroupScaler : public Component, public ISizeListener {
  DESCRIBED;

 public:
  void UpdateCellSize();
  void OnSizeChanged() override { UpdateCellSize(); }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Ref<CanvasRect> _parentRectTransform;
  Vec2 _initialCellSize, _initialSpacing;
};
