/*
 * When the button is released, its flow action is triggered with the authored parameters. A
 * configuration entry found by ConfigID stores a second action beside the authored one. Each
 * release chooses between the two anew, so a configured action counts as soon as the flow knows
 * it.
 */
#include "game/ui/buttons/flow_button_effect.h"

#include "game/ui/buttons/vantor_ui_configuration.h"
#include "game/ui/flow/flow_manager.h"
#include "object/log.h"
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

const std::string& FlowButtonEffect::Action() const {
  // With "A" authored and "B" configured this gives B while a FlowManager exists and knows B, and
  // A otherwise.
  const bool isKnown = !FlowManager::IsInstanceNull() && FlowManager::Instance().KnowsAction(_configuredAction);
  return isKnown ? _configuredAction : _action;
}

void FlowButtonEffect::OnButtonReleased(IVUIButton&) {
  const std::string& action = Action();
  if (!_configuredAction.empty() && action != _configuredAction)
    Log::Warning("There is no action " + _configuredAction + " for the button " + ConfigID + ": it does " + action);
  TriggerFlowAction(action, Parameters);
}

void FlowButtonEffect::OnConfigurationUpdated(const VantorUIConfiguration& configuration) {
  const ButtonEffectsSettings* settings = configuration.Find(ConfigID);
  // An entry that is missing or names no action leaves the last configured action in force.
  if (settings && !settings->FlowAction().empty()) _configuredAction = settings->FlowAction();
}
