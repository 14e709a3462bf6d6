#pragma once
// ClothingDesignerTray: what all trays of the designer are: a panel that slides in with its cells, and out again. With
// a CanvasGroup beside it nothing of it is seen while it is out, however far the screen reaches beyond the safe area. A
// tray of its own kind says what its cells are, and what becomes of a tap.
//
//   class ClothingDesignerColorsUI : public ClothingDesignerTray {
//    public:
//     void SetColors(const std::vector<ClothingDesignerColorPalette>& palettes);     // ends with Fill(cells)
//    protected:
//     void OnCellClicked(ClothingDesignerCarousel::Cell cell) override;
//   };
#include "game/designer/widgets/carousel.h"
#include "game/ui/panels/panel.h"

class ClothingDesignerTray : public Panel {
  DESCRIBED;

 public:
  Event<> Chosen;  // something of it: a tap, or a cell that was pulled out and let go where it counts

  ClothingDesignerCarousel& Carousel() const { return *_carousel; }

  // Marks one cell, also after the tray has been filled anew. Empty: none.
  void SetSelectedCarouselItem(std::string id);
  const std::string& SelectedCarouselItem() const { return _selectedCarouselItemID; }

  float Overhang = 0;  // how far something looks out from behind it: the doll stands beside that, too

 protected:
  void OnWake() override;
  void Fill(std::vector<ClothingDesignerCarouselCell> cells);
  virtual void OnCellAdded(ClothingDesignerCarousel::Cell cell) {}
  virtual void OnCellClicked(ClothingDesignerCarousel::Cell cell) = 0;  // never while the tray is leaving

 private:
  void OnClicked(ClothingDesignerCarousel::Cell cell);

  Ref<ClothingDesignerCarousel> _carousel;
  std::string _selectedCarouselItemID;
};
