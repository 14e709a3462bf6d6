#pragma once
// HintController: hands for whoever does nothing before one of the designer's trays. One taps a cell, or draws it onto
// the garment; once something has been chosen there, one taps "go on".
//
//   "HintController": { "CarouselTapHint": "Tap", "CarouselDragHint": "Drag", "ConfirmHint": "GoOn", ... }
#include <functional>
#include <vector>

#include "game/designer/widgets/carousel.h"

class Camera;
class ClothingDesignerTray;
class ITutorialHintHandle;

class HintController : public Component {
  DESCRIBED;

 public:
  // Asked when a hand begins: where on the garment cells are drawn to. None: they are tapped.
  using Target = std::function<std::optional<Vec3>()>;
  void Show(ClothingDesignerTray& tray, Target target);
  void Hide();

 private:
  void OnChosen();
  void PlaceTap();
  void PlaceDrag();
  ClothingDesignerCarousel::Cell CellAt(float height) const;
  void Hold(const ClothingDesignerCarousel::Cell& cell);

  Ref<ITutorialHintHandle> _carouselTapHint, _carouselDragHint, _confirmHint;
  Ref<SceneObject> _dragStart, _dragEnd;
  Ref<SceneObject> _held;  // above what the hand draws along: a copy of the cell's picture
  Ref<Camera> _characterPreviewCamera;

  Ref<ClothingDesignerTray> _tray;  // that is shown
  Target _target;
  std::vector<Ref<ClothingDesignerTray>> _knownTrays;  // from which something has been chosen
};
