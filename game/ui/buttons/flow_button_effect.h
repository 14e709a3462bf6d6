#pragma once
#include <map>
#include <string>

#include "game/ui/buttons/vui_button_effect.h"

// Opens another screen. A configuration may lead it elsewhere, as long as the flow knows the way.
class FlowButtonEffect : public VUIButtonEffect {
  DESCRIBED;

 public:
  std::map<std::string, std::string> Parameters;  // the screen reads them as texts

  const std::string& Action() const;
  void SetAction(std::string action) { _action = std::move(action); }  // what a configuration says still counts
  static void TriggerFlowAction(const std::string& action, const std::map<std::string, std::string>& parameters);

 protected:
  void OnButtonReleased(IVUIButton& button) override;
  void OnConfigurationUpdated(const VantorUIConfiguration& configuration) override;

 private:
  std::string _action, _configuredAction;
};
