#include "game/ui/buttons/flow_button_effect.h"

#include "game/ui/buttons/vantor_ui_configuration.h"
#include "game/ui/flow/flow_manager.h"
#include "object/type.h"

TYPE(FlowButtonEffect, "Vantor.VUI.FlowButtonEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("Action", &FlowButtonEffect::_action);
  type.Field("Parameters", &FlowButtonEffect::Parameters);
}

void FlowButtonEffect::TriggerFlowAction(const std::string& action,
                                         const std::map<std::string, std::string>& parameters) {
  if (action.empty() || FlowManager::IsInstanceNull()) return;
  FlowParameters values;
  for (const auto& [key, value] : parameters) values.Set(key, value);
  FlowManager::Instance().TriggerAction(action, values);
}

void FlowButtonEffect::SetAction(std::string action) {
  _action = std::move(action);
  TakeConfiguration();
}

void FlowButtonEffect::OnConfigurationUpdated(const VantorUIConfiguration& configuration) {
  const ButtonEffectsSettings* settings = configuration.Find(ConfigID);
  if (settings && !settings->FlowAction().empty()) _action = settings->FlowAction();
}
