#pragma once
// PatternsState: one print over the whole garment. A tap lays it on, another tap on the same one takes it off. A wheel
// colours it, and a slider makes it larger or smaller.
#include "game/designer/records.h"
#include "game/designer/stage.h"
#include "game/designer/tray_state.h"
#include "game/designer/widgets/customization_tray.h"

class ClothingDesignerPatternColorSelector;
class ClothingDesignerSlider;

class ClothingDesignerPatternsUI : public ClothingDesignerCustomizationTray {
  DESCRIBED;

 public:
  Event<Color> ColorSelected;       // on the wheel
  Event<float> SliderValueChanged;  // by a finger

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
  Color _groundOfLight, _groundOfDark;  // behind prints in light and dark colours
};

class PatternsState : public ClothingDesignerTrayState {
 public:
  explicit PatternsState(ClothingDesignerContext& context);

 protected:
  Ref<ClothingDesignerTray> Tray() const override { return _tray; }
  void OnTrayShowing() override;
  void OnTrayShown() override;
  void OnTrayHiding() override;
  std::optional<Vec3> HandTarget() const override;

 private:
  void OnPatternSelected(ClothingDesignerCarousel::Cell cell);
  void OnPatternConfirmed(bool wasChanged, bool isErased);
  void OnColorSelected(Color) { Lay(WornPattern(), _tray->Scale()); }
  void OnSliderValueChanged(float scale) { Lay(WornPattern(), scale); }
  std::string WornPattern() const;               // its id; empty: none
  void Lay(const std::string& id, float scale);  // in the wheel's colour
  ClothingDesignerParticleEffect::Places AllOver() const;
  ClothingDesignerCustomizationTray::Receiver FindCloth(const std::string& id, Vec2 finger);

  Ref<ClothingDesignerPatternsUI> _tray;
  bool _hasInitializedColors = false;
};
