#pragma once
// Reports of advertisements that are watched for a reward, and their counts in the network's record.
#include <cstdint>
#include <string>

namespace RewardAdsTelemetry {
void CacheRewardedAd(const std::string& result, const std::string& type);

// Where the reward was offered: later reports repeat it.
void ShowRewardedAdButton(const std::string& entryPoint, const std::string& details, int32_t currencyGiven);
void TapRewardedAdButton(const std::string& entryPoint, const std::string& details, int32_t currencyGiven);
void TapRewardedAdCTA(const std::string& entryPoint, const std::string& details, int32_t currencyGiven);
void CloseRewardedAd(bool isRewarded, float seconds, bool isSkippable);

// Nothing happens while the network is not ready.
void UpdateTotalRewardedAdsCached();
void UpdateTotalRewardedAdsViewed();
void UpdateTotalCurrencyFromRewardedAds(int32_t amount);
void UpdateRewardedAdsEligibility(bool isEligible);
}  // namespace RewardAdsTelemetry
