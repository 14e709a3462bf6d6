#include "game/grownups/gate/age_gate_configuration.h"

#include "game/grownups/gate/age_gate_challenge.h"
#include "game/serialization/json/typed_reads.h"
#include "loop/session.h"
#include "object/type.h"

std::vector<std::string> AgeGateConfiguration::DefaultExitGateImages() {
  return {"APPLE", "CLOUD", "FLOWER", "HEART", "HOUSE", "LEAF", "AIRPLANE", "STAR", "SUN"};
}

::AgeGateChallengeType AgeGateConfiguration::GetLocationOverride(const std::string& location) const {
  const auto found = _overridenChallengeLocations.find(location);
  return found == _overridenChallengeLocations.end() ? AgeGateChallengeType : found->second;
}

void AgeGateConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const ValueMap& values = json.Values();
  MaximumAge = GetValue(values, "MaximumAge", DefaultMaxAge);
  MinimumAge = GetValue(values, "MinimumAge", DefaultMinAge);
  ShowCloseButton = GetValue(values, "ShowCloseButton", true);
  AgeEnteredDelay = GetValue(values, "AgeEnteredDelay", 0.0f);
  FullScreenCloseButtonEnabled = GetValue(values, "FullScreenCloseButtonEnabled", true);
  // Only kinds that have a name of their own.
  const auto kind = GetValue(values, "DefaultAgeGateChallengeType", ::AgeGateChallengeType::Default);
  AgeGateChallengeType = AgeGateChallenges::Named(std::string(Types::NameOf(kind)));
  _showESRBLogoInExitGate = GetValue(values, "ShowESRBLogoInExitGate", true);
  const Value* images = values.Find("ExitGateImages");
  _exitGateImages = images && !images->IsNone() ? GetValue(values, "ExitGateImages", DefaultExitGateImages())
                                                : DefaultExitGateImages();

  const Value* overrides = values.Find("AgeGateOverrides");
  const ValueMap* locations = overrides ? overrides->Get<ValueMap>() : nullptr;
  if (!locations) return;  // the earlier ones stay
  _overridenChallengeLocations.clear();
  for (const auto& [location, name] : *locations) {
    const std::string* text = name.Get<std::string>();
    _overridenChallengeLocations[*location.Get<std::string>()] = AgeGateChallenges::Named(text ? *text : "");
  }
}

namespace AgeGateInitializer {
Event<> ConfigurationUpdated;

namespace {
Handle<AgeGateConfiguration> s_ageGateConfiguration;
const SessionReset s_ageGateReset([] {
  s_ageGateConfiguration = nullptr;
  ConfigurationUpdated.Clear();
});

const StartHook s_ageGateHook("Age gate configuration", StartHook::BeforeFirstScene, [] {
  s_ageGateConfiguration = MakeAsset<AgeGateConfiguration>("AgeGateConfiguration");
  s_ageGateConfiguration->Updated.Add(s_ageGateConfiguration.Get(), [] { ConfigurationUpdated(); });
  s_ageGateConfiguration->Load();
});
}  // namespace

const Handle<AgeGateConfiguration>& Configuration() { return s_ageGateConfiguration; }
}  // namespace AgeGateInitializer
