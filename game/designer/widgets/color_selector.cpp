/*
 * Fills a carousel with one swatch for each colour of a palette and takes as selected the swatch
 * that enters a trigger. SetColors picks the first colour itself, and from then on OnEntered
 * follows the wheel as it turns. Both end in SetSelectedColor, which stores the colour, shows it
 * and raises the events.
 */
#include "game/designer/widgets/color_selector.h"

#include "canvas/graphic.h"
#include "game/designer/records.h"
#include "game/designer/widgets/arc.h"
#include "game/designer/widgets/carousel.h"
#include "game/scene/triggers/intersection_trigger.h"
#include "object/type.h"

TYPE(ClothingDesignerPatternColorSelector, "Vantor.VIX.ClothingDesigner.ClothingDesignerPatternColorSelector") {
  type.Base<Component>();
  type.Field("ArcInput", &ClothingDesignerPatternColorSelector::_arcInput);
  type.Field("Carousel", &ClothingDesignerPatternColorSelector::_carousel);
  type.Field("ColorGraphic", &ClothingDesignerPatternColorSelector::_colorGraphic);
  type.Field("Trigger", &ClothingDesignerPatternColorSelector::_trigger);
  type.Event("ColorChanged", &ClothingDesignerPatternColorSelector::_colorChanged);
}

void ClothingDesignerPatternColorSelector::OnWake() {
  _trigger->Entered.Add(this, &ClothingDesignerPatternColorSelector::OnEntered);
}

void ClothingDesignerPatternColorSelector::SetColors(const ClothingDesignerColorPalette& palette) {
  _carousel->Clear();
  for (const Color& color : palette.Colors)
    _carousel->Add({.ID = ClothingDesignerCarouselCell::IdOf(color), .Picture = palette.Picture, .Dye = color});
  // The arc is aligned only after the swatches have been added.
  _arcInput->SetAlignment(0, _arcInput->CursorAngle());
  // An empty palette clears the wheel but leaves the last selected colour in place and tells
  // nobody.
  if (palette.Colors.empty()) return;
  // Noted before any trigger reports it, so that the first swatch entering the mark is not taken
  // for a new choice.
  _selectedSwatch = _carousel->Cells().front()->OwnObject();
  SetSelectedColor(palette.Colors.front(), true);
}

void ClothingDesignerPatternColorSelector::OnEntered(Ref<IntersectionTrigger2D>, Ref<SceneObject> swatch) {
  const auto cell = swatch->GetComponent<ClothingDesignerCarouselCellBehaviour>();
  // Swatches are compared as objects, not by colour, so two of the same dye still count as a
  // change.
  if (!cell || swatch == _selectedSwatch) return;
  _selectedSwatch = swatch;
  SetSelectedColor(cell->Data().Dye, false);
}

void ClothingDesignerPatternColorSelector::SetSelectedColor(Color color, bool isInitial) {
  _selectedColor = color;
  if (_colorGraphic) _colorGraphic->SetOwnColor(color);
  ColorSelected(color);
  // ColorSelected is raised for the initial colour as well, the authored event only for later
  // ones.
  if (!isInitial) _colorChanged();
}
