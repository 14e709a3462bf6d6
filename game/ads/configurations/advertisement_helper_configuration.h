#pragma once
// AdvertisementHelperConfiguration: whether, where and how often anything may show. Only the server can say so, anew in
// each run.
#include <optional>
#include <string>
#include <vector>

#include "game/grownups/gate/age_gate_builder.h"
#include "game/persistence/configurations/dynamic_configuration.h"

// Something that was shown at one of these places holds back those. Only entries with IsWhiteListed still show there.
struct ConditionalRule {
  std::vector<std::string> LocationsCheckedForCondition{"LocationName1"};
  std::vector<std::string> SkipDisplayForTheseLocations{"LocationName2"};
  std::vector<std::string> ServicesToCheck{"DefaultService1", "DefaultService2"};  // none: all
};

// What parents are asked and told before the first advertisement.
enum class WarningViewAction { NONE, AGE_GATE, MESSAGE_BOX, MESSAGE_BOX_AGE_GATE, AGE_GATE_MESSAGE_BOX };

enum class AdPriorityType { NONE, CYCLE, WATERFALL };

class AdvertisementHelperConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "AdvertisementHelper"; }
  bool IsCacheEnabled() const override { return false; }

  bool Enabled = false;
  int32_t TimedAdInterval = 60, SecondsBetweenInterstitials = 0;
  std::vector<std::string> AdServices;  // in the order of trying, in capitals
  AdPriorityType PriorityType = AdPriorityType::WATERFALL;
  std::vector<std::string> ListOfDisabledLocations = DefaultDisabledLocations();
  std::vector<std::string> ListOfEnabledTelemetryLocations;  // reported events that may be a place to show something
  std::vector<ConditionalRule> ConditionalLocations;

  bool AdvertisementWarningEnabled = false, AdvertisementWarningShowOnce = false;
  int32_t AdvertisementWarningFrequency = 1;  // 3: before every third chance
  ::WarningViewAction WarningViewAction = ::WarningViewAction::NONE;
  AgeGateChallengeType ChallengeType = AgeGateChallengeType::Default;  // of the warning's question
  bool ExitOnAdvertisementAgeGateFail = false, RemoveAdvertisementOnAgeGateFail = false;
  std::string RemoveAdsBannerOverrideKey;     // the text of a banner that offers to be rid of them
  int32_t AdulthoodAge = 14;                  // years
  int32_t IntroAdvertisementTimeOutTime = 5;  // seconds
  bool CanToggleAdvertisement = false;        // whether the settings offer a switch

  // The countries of an entry of "FilterActions"; empty if there is none.
  std::vector<std::string> CountriesFilteredByAction(std::string_view action) const;

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  static std::vector<std::string> DefaultDisabledLocations();
  ValueMap _filterActions;
};
