#pragma once
// VUISettingsButton: opens the grown-ups' settings, behind a gate.
#include <string>

#include "game/grownups/gate/age_gate_builder.h"
#include "game/ui/buttons/vui_button.h"

// A way to the settings, through a gate.
struct SettingsDoor {
  AgeGateChallengeType ChallengeType = AgeGateChallengeType::Default;
  bool ShowLeavingAgeGate = true;
  void Knock(Object& owner, const std::string& action) const;
};

// A finger that slid off it before it lifted counts, too.
class VUISettingsButton : public VUIButton, public SettingsDoor {
  DESCRIBED;

 public:
  void OnPointerUp(const PointerPtr& event) override {
    VUIButton::OnPointerUp(event);
    Knock(*this, "GO_TO_SETTINGS");
  }
};
