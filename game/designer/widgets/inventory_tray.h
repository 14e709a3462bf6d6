#pragma once
// ClothingDesignerInventoryUI: the finished designs when there are too many. One of them must go into the bin beside
// the tray; the one that nobody has worn for longest wobbles.
#include "game/characters/designs/saved_designs.h"
#include "game/designer/widgets/tray.h"

class Animator;
class ClothingDesignerDialog;

class ClothingDesignerInventoryUI : public ClothingDesignerTray {
  DESCRIBED;

 public:
  Event<const SavedDesigns::Design&> ItemSelected;  // tapped

  void SetItems(std::vector<SavedDesigns::Design> designs);  // as they shall stand
  Ref<ClothingDesignerDialog> Dialog() const { return _dialog; }
  void FeedBin();  // from now on it stays, whatever becomes of the tray
  void Show() override;
  void Hide() override;

 protected:
  void OnCellClicked(ClothingDesignerCarousel::Cell cell) override;

 private:
  std::vector<SavedDesigns::Design> _designs;
  Ref<ClothingDesignerDialog> _dialog;
  Ref<Animator> _trashBinAnimator;         // chews when it hears "Chump"
  Ref<UIElementBehaviour> _trashBinPanel;  // its place on the screen, beside the tray
  bool _isBinFed = false;
};
