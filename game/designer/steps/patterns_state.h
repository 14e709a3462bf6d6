#pragma once
// PatternsState: one print over the whole garment. A tap lays it on, another tap on the same one takes it off. A wheel
// colours it, and a slider makes it larger or smaller.
#include "game/designer/records.h"
#include "game/designer/steps/customization_state.h"

class ClothingDesignerPatternColorSelector;
class ClothingDesignerSlider;
class ITutorialHintHandle;

class ClothingDesignerPatternsUI : public ClothingDesignerCustomizationTray {
  DESCRIBED;

 public:
  Event<Color> ColorSelected;       // on the wheel
  Event<float> SliderValueChanged;  // by a finger
  Event<> ColorsHintPlayed;         // a hand has drawn along the wheel

  bool HasColorsHint() const { return bool(_colorWheelHintHandle); }
  void SetColorsHintActive(bool isActive);

  void SetPatterns(const std::vector<ClothingDesignerPattern>& patterns);  // in the wheel's colour
  void SetColors(const ClothingDesignerColorPalette& palette);             // its first one counts
  Color SelectedColor() const;
  void SetScale(float scale);
  float Scale() const;

 protected:
  void OnWake() override;

 private:
  void OnColorSelected(Color color);
  void OnScaled() { SliderValueChanged(Scale()); }
  void Tint();

  Ref<ClothingDesignerPatternColorSelector> _colorSelector;
  Ref<ClothingDesignerSlider> _slider;
  Ref<ITutorialHintHandle> _colorWheelHintHandle;
  Color _groundOfLight, _groundOfDark;  // behind prints in light and dark colours
};

class PatternsState : public CustomizationState {
 public:
  explicit PatternsState(ClothingDesignerContext& context);

 protected:
  void OnTrayShowing() override;
  void OnTrayHiding() override;
  void ShowWayOn() override;
  void OnSelected(Cell cell) override;
  void OnConfirmed(bool isErased) override;
  Receiver FindReceiver(const ClothingDesignerCarouselCellBehaviour& cell, const RayHit& cloth) override;
  Places FreePlaces() const override;
  bool IsSomethingOn() const override { return !WornPattern().empty(); }

 private:
  void OnColorSelected(Color color);
  void OnWheelKnown();
  void OnSliderValueChanged(float scale) { Lay(WornPattern(), scale); }
  std::string WornPattern() const;               // its id; empty: none
  void Lay(const std::string& id, float scale);  // in the wheel's colour
  Places AllOver() const;

  Ref<ClothingDesignerPatternsUI> _tray;
  bool _isKnown = false;       // the step has been shown before
  bool _hasChosenInk = false;  // on the wheel; until then that follows the cloth
  bool _isWheelNext = false;   // a hand shows it before another one shows how to go on
};
