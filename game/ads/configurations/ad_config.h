#pragma once
// AdConfig: what one place of the game may show, as a service's configuration lists it.
//
//   { "Location": "ReturnWorldMap", "Type": "Interstitial", "Enabled": true, "PaidFrequency": 3 }
#include <cstdint>
#include <string>

#include "object/value.h"

namespace AdConfig {
// Something that comes each so many times. 0: never.
bool IsFrequencyValid(int32_t frequency, int64_t count);

enum class AdType { None, Interstitial, Video, Banner, Reward, HubButton };

// Only some fields matter to the scheduler; services read the others, or report them.
struct AdEntry {
  std::string LocationPrefix;  // which a request must name; empty: any
  std::string Location = "Default";
  std::string Id;  // for the service
  std::string Type = "Video";
  int32_t Orientation = 0;
  int32_t CloseButtonTimer = 0;  // seconds until it can be closed
  int32_t Priority = 0;          // the lowest is tried first
  bool UseAgeGate = false;
  bool ShowRewardGate = true;
  bool ShowExitGate = true;  // before a store page; all entries of a service have its configuration's
  bool ShowCloseButton = true;
  bool CloseAutomatically = true;
  bool UseBumperPage = false;
  int32_t ConfigLocation = 1;
  bool CanSmallClick = true;
  bool IsWhiteListed = false;  // shows though a conditional rule holds its place back
  int32_t PaidFrequency = 0;   // 3: at every third attempt; 0: never
  int32_t UnpaidFrequency = 0;
  int32_t SecondsBetweenInterstitials = 0;  // at this place
  bool Enabled = false;
  std::string EntryPoint = "Default";
  ValueMap RequiredKeys;  // saved values that must be so
  int32_t CurrencyValue = 0;
  std::string CurrencyType = "None";
  int32_t MaxAdsPerDay = 0;  // for rewards; 0: any number

  AdType Kind() const;  // None if Type names none
  bool operator==(const AdEntry&) const = default;

  // What is absent, or of another kind, keeps its default.
  static AdEntry FromHashtable(const ValueMap& table);
};
}  // namespace AdConfig
