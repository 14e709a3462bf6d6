#pragma once
// What a server may change about the gates, as "AgeGate":
//
//   { "DefaultAgeGateChallengeType": "Shape", "AgeGateOverrides": { "Settings": "Multiplication" } }
//
// Gates follow it while they are open.
#include <map>
#include <string>
#include <vector>

#include "game/grownups/gate/age_gate_builder.h"
#include "game/persistence/configurations/dynamic_configuration.h"

class AgeGateConfiguration : public FilterableConfiguration {
 public:
  static constexpr int DefaultMinAge = 0, DefaultMaxAge = 114;

  std::string Key() const override { return "AgeGate"; }
  ::AgeGateChallengeType GetLocationOverride(const std::string& location) const;  // else that of all places
  const std::vector<std::string>& ExitGateImages() const { return _exitGateImages; }
  bool ShowESRBLogoInExitGate() const { return _showESRBLogoInExitGate; }

  int MinimumAge = DefaultMinAge, MaximumAge = DefaultMaxAge;
  bool ShowCloseButton = true, FullScreenCloseButtonEnabled = true;  // for callers
  float AgeEnteredDelay = 0;                                         // seconds until a typed age counts as complete
  ::AgeGateChallengeType AgeGateChallengeType = ::AgeGateChallengeType::Default;  // of all places

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  std::map<std::string, ::AgeGateChallengeType> _overridenChallengeLocations;
  std::vector<std::string> _exitGateImages = DefaultExitGateImages();
  bool _showESRBLogoInExitGate = true;
  static std::vector<std::string> DefaultExitGateImages();
};

// Loads it before the first scene wakes.
namespace AgeGateInitializer {
const Handle<AgeGateConfiguration>& Configuration();  // none before
extern Event<> ConfigurationUpdated;
}  // namespace AgeGateInitializer
