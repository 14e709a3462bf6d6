#pragma once
// HintController: a hand for whoever does nothing before one of the designer's trays. It taps a cell, or draws it onto
// the garment.
//
//   "HintController": { "CarouselTapHint": "Tap", "CarouselDragHint": "Drag", ... }
#include <functional>

#include "game/designer/widgets/carousel.h"

class Camera;
class ClothingDesignerTray;
class ITutorialHintHandle;

class HintController : public Component {
  DESCRIBED;

 public:
  // Asked when a hand begins: where on the garment cells are drawn to. None: they are tapped.
  using Target = std::function<std::optional<Vec3>()>;
  void Show(ClothingDesignerTray& tray, Target target, bool isAtOnce);
  void Hide();

 protected:
  void OnLateUpdate() override;

 private:
  void PlaceTap();
  void PlaceDrag();
  Vec3 OnCanvas(Vec3 garment) const;
  ClothingDesignerCarousel::Cell CellAt(float height) const;
  void Hold(const ClothingDesignerCarousel::Cell& cell);

  Ref<ITutorialHintHandle> _carouselTapHint, _carouselDragHint;
  Ref<SceneObject> _dragStart, _dragEnd;
  Ref<SceneObject> _held;  // above what the hand draws along: a copy of the cell's picture
  Ref<Camera> _characterPreviewCamera;

  Ref<ClothingDesignerTray> _tray;  // that is shown
  Target _target;
  std::optional<Vec3> _drawnTo;  // on the garment, while the hand may be on its way there
};
