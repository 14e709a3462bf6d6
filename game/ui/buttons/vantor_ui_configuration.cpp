/*
 * Reads button settings from JSON into a map by ConfigID and passes each update on to whoever
 * listens to ConfigurationUpdated. A start hook finds or makes the one configuration and loads it
 * before the first scene, so that effects can ask for it as they wake. The session reset drops
 * both the configuration and the listeners.
 */
#include "game/ui/buttons/vantor_ui_configuration.h"

#include "game/serialization/json/typed_reads.h"
#include "loop/session.h"
#include "object/type.h"

TYPE(VantorUIConfiguration, "Vantor.VUI.VantorUIConfiguration") {}

ButtonEffectsSettings::ButtonEffectsSettings(const ValueMap& values)
    : _flowAction(GetValue<std::string>(values, "FlowAction")) {
  const Value* gate = values.Find("UseAgeGate");
  // Absent or none leaves _useAgeGate unset, and the caller's own value then stands.
  if (!gate || gate->IsNone()) return;
  if (!gate->Get<bool>()) throw InvalidCastError("\"UseAgeGate\" is neither true nor false");
  _useAgeGate = *gate->Get<bool>();
}

const ButtonEffectsSettings* VantorUIConfiguration::Find(const std::string& configId) const {
  const auto found = _buttonEffectsSettings.find(configId);
  return found == _buttonEffectsSettings.end() ? nullptr : &found->second;
}

void VantorUIConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const Value* section = json.Values().Find("ButtonEffects");
  if (!section) return;
  // Cleared only once the section is there: a file without "ButtonEffects" keeps the earlier
  // entries, while one with an empty section removes them.
  _buttonEffectsSettings.clear();
  const ValueMap* effects = section->Get<ValueMap>();
  if (!effects) return;
  for (const auto& [key, value] : *effects) {
    const std::string& id = *key.Get<std::string>();
    const ValueMap* values = value.Get<ValueMap>();
    // An entry that is no map still counts, with default settings: Find gives a pointer, but its
    // FlowAction is empty.
    if (!id.empty()) _buttonEffectsSettings[id] = values ? ButtonEffectsSettings(*values) : ButtonEffectsSettings();
  }
}

namespace VUIInitializer {
Event<const VantorUIConfiguration&> ConfigurationUpdated;

namespace {
Handle<VantorUIConfiguration> s_configuration;
const SessionReset s_vantorUiConfigurationReset([] {
  s_configuration = nullptr;
  ConfigurationUpdated.Clear();
});

const StartHook s_hook("VUI configuration", StartHook::BeforeFirstScene, [] {
  s_configuration = Packaged::Find<VantorUIConfiguration>(OverrideConfigPath);
  if (!s_configuration) s_configuration = MakeAsset<VantorUIConfiguration>("VantorUIConfiguration");
  // Added before Load, so that an update raised while loading is passed on as well.
  s_configuration->Updated.Add(s_configuration.Get(), [] { ConfigurationUpdated(*s_configuration); });
  s_configuration->Load();
});
}  // namespace

const Handle<VantorUIConfiguration>& Configuration() { return s_configuration; }
}  // namespace VUIInitializer
