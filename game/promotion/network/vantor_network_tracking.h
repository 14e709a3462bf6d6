#pragma once
// What the maker's network remembers of this device: installations, starts, sister games, advertisements seen.
#include <cstdint>
#include <string>

struct VantorNetworkTracking {
  std::string ProjectID = "Unknown";  // this game's three letters
  bool VantorIDCreated = false;       // the player's number was drawn in this run
  int32_t TotalNbInstall = 0, TotalNbLaunch = 0;
  bool iCloudEnabled = false, ReInstall = false;
  std::string FirstTimeInstallDate, InitialInstallDate, ReInstallDate;  // "2026-12-18"; empty: never
  bool SearchAdDataAvailable = false;
  int32_t TotalAdsSeen = 0;                     // hubs that opened by themselves
  std::string ListOfInstalledApps = "Unknown";  // "BEE,VIX"

  // Of earlier versions of the game, which sold things. They are only kept.
  float TotalEntitlementRevenue = 0, TotalNonSubRevenue = 0, TotalNonSubPurchaseCount = 0;
  int32_t EntitlementPurchaseCount = 0;
  float TotalConsumableRevenue = 0, ConsumablePurchaseCount = 0, TotalSubRevenue = 0, TotalRevenue = 0;
  int32_t StoreExposed = 0;

  int32_t NbDaysSinceInitialInstall = 0, NbDaysSinceReInstall = 0;
  int32_t TotalRewardedAdsCached = 0, TotalRewardedAdsViewed = 0, TotalRewardedAdButtonTaps = 0;
  int32_t TotalCurrencyFromRewardedAds = 0;
  bool RewardedAdsEligible = true;

  std::string ToJson() const;
  static VantorNetworkTracking FromJson(const std::string& text);  // FormatError for what is no object
};
