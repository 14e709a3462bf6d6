#pragma once
// AgeGateButtonEffect: does something for grown-ups once they have passed a gate.
//
//   class RateThisAppButtonEffect : public AgeGateButtonEffect {
//     void OnAgeGateSuccess() override { ... }
//   };
#include "game/grownups/gate/age_gate_builder.h"
#include "game/grownups/settings/settings_section.h"
#include "game/ui/buttons/vui_button_effect.h"

class AgeGateButtonEffect : public VUIButtonEffect, public ISettingsConfigurable {
  DESCRIBED;

 public:
  std::string AgeGateFlowAction = "GO_TO_AGE_GATE";  // for readers: a gate opens by the action of its own request

  void SetConfiguration(const Handle<SettingsConfiguration>& configuration) override;

 protected:
  void OnButtonReleased(IVUIButton& button) override;
  void OnConfigurationUpdated(const VantorUIConfiguration& configuration) override;
  virtual bool ArePreconditionsSatisfied() { return true; }
  virtual bool UseAgeGate() const { return _useAgeGate; }
  virtual void OnAgeGateSuccess() = 0;
  const Handle<SettingsConfiguration>& Configuration() const { return _configuration; }

 private:
  Handle<SettingsConfiguration> _configuration;
  AgeGateChallengeType _challengeType = AgeGateChallengeType::Default;
  bool _showLeavingAgeGate = true, _useAgeGate = true;
};
