#pragma once
// ClothingDesignerPatternColorSelector: a wheel of colours. The one that comes to its mark counts.
//
//   wheel->ColorSelected.Add(this, &Tray::OnColorSelected);
//   wheel->SetColors(data->PatternColorPalette);         // the first one is at the mark, and counts
#include "object/event.h"
#include "scene/component.h"

class ClothingDesignerCarousel;
class ClothingDesignerScrollArc;
class Graphic;
class IntersectionTrigger2D;
struct ClothingDesignerColorPalette;

class ClothingDesignerPatternColorSelector : public Component {
  DESCRIBED;

 public:
  Event<Color> ColorSelected;

  Color SelectedColor() const { return _selectedColor; }
  void SetColors(const ClothingDesignerColorPalette& palette);

 protected:
  void OnWake() override;

 private:
  void OnEntered(Ref<IntersectionTrigger2D> mark, Ref<SceneObject> swatch);
  void SetSelectedColor(Color color, bool isInitial);

  Ref<ClothingDesignerScrollArc> _arcInput;
  Ref<ClothingDesignerCarousel> _carousel;
  Ref<Graphic> _colorGraphic;  // shows it large
  Ref<IntersectionTrigger2D> _trigger;
  Event<> _colorChanged;  // by a finger

  Color _selectedColor;
  Ref<SceneObject> _selectedSwatch;
};
