#pragma once
// ClothingDesignerDraggable: lets a finger pull a cell out of its tray and onto the garment, which shows at once what
// it would be like. Off the garment again, it is as before; let go over it, it stays so. A finger that begins up or
// down scrolls the tray. On the cells of a ClothingDesignerCustomizationTray:
//
//   "ClothingDesignerDraggable": { "Visual": "Picture" }
#include <optional>

#include "game/designer/widgets/customization_tray.h"
#include "input/roles.h"

class CanvasRect;

class ClothingDesignerDraggable : public Component,
                                  public IPotentialDrag,
                                  public IBeginDrag,
                                  public IDrag,
                                  public IEndDrag,
                                  public IPressLost {
  DESCRIBED;

 public:
  static bool IsScroll(Vec2 way);  // the way of a finger's first move

  void OnPotentialDrag(const PointerPtr& event) override;
  void OnBeginDrag(const PointerPtr& event) override;
  void OnDrag(const PointerPtr& event) override;
  void OnEndDrag(const PointerPtr& event) override;
  void OnPressLost(const PointerPtr& event) override;

 protected:
  void OnDisabled() override { Drop(false); }

 private:
  void Follow(const PointerEvent& event);
  void Meet(Vec2 screen);
  void Leave();
  void Drop(bool stays);

  Ref<CanvasRect> _visual;  // of which a copy follows the finger

  std::optional<int> _finger;  // that holds it; all others scroll
  Ref<CanvasRect> _copy;
  ClothingDesignerCustomizationTray::Receiver _receiver;
  bool _wasChanged = false;
};
