#pragma once
// PatternsState: one print over the whole garment. A tap lays it on, another tap on the same one takes it off.
#include "game/designer/records.h"
#include "game/designer/tray_state.h"
#include "game/designer/widgets/customization_tray.h"

class ClothingDesignerPatternsUI : public ClothingDesignerCustomizationTray {
  DESCRIBED;

 public:
  void SetPatterns(const std::vector<ClothingDesignerPattern>& patterns);
};

class PatternsState : public ClothingDesignerTrayState {
 public:
  explicit PatternsState(ClothingDesignerContext& context);

 protected:
  Ref<ClothingDesignerTray> Tray() const override { return _tray; }
  void OnTrayShowing() override;
  void OnTrayHiding() override;

 private:
  void OnPatternSelected(ClothingDesignerCarousel::Cell cell);
  void OnPatternConfirmed(bool wasChanged, bool isErased);
  void MarkPattern();
  ClothingDesignerCustomizationTray::Receiver FindCloth(const std::string& id, Vec2 finger);

  Ref<ClothingDesignerPatternsUI> _tray;
};
