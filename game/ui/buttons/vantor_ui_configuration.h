#pragma once
// What a server may change about buttons: where they lead, and whether a grown-up is asked first. By the ConfigID of
// their effects, in "VantorUI":
//
//   { "ButtonEffects": { "Shop": { "FlowAction": "GO_TO_SEASON", "UseAgeGate": true } } }
#include <map>
#include <optional>
#include <string>

#include "assets/assets.h"
#include "game/persistence/configurations/dynamic_configuration.h"
#include "object/described.h"

class ButtonEffectsSettings {
 public:
  ButtonEffectsSettings() = default;
  explicit ButtonEffectsSettings(const ValueMap& values);  // an InvalidCastError for a "UseAgeGate" of another kind

  const std::string& FlowAction() const { return _flowAction; }  // empty: as authored
  void UseAgeGate(bool& uses) const { uses = _useAgeGate.value_or(uses); }

 private:
  std::string _flowAction;
  std::optional<bool> _useAgeGate;
};

class VantorUIConfiguration : public FilterableConfiguration {
  DESCRIBED;

 public:
  std::string Key() const override { return "VantorUI"; }
  const ButtonEffectsSettings* Find(const std::string& configId) const;  // null if there are none

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  std::map<std::string, ButtonEffectsSettings> _buttonEffectsSettings;
};

// Loads it before the first scene wakes.
namespace VUIInitializer {
constexpr const char* OverrideConfigPath = "DynamicConfigs/VantorUI";

const Handle<VantorUIConfiguration>& Configuration();  // none before
extern Event<const VantorUIConfiguration&> ConfigurationUpdated;
}  // namespace VUIInitializer
