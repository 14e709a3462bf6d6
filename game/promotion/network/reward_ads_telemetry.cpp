/*
 * Reports each step of a rewarded advertisement and keeps running totals in the network's record.
 * Showing or tapping an offer stores its place and amount in s_offer, and closing the
 * advertisement reports them again, so the offer has to be reported first. Events go out whether
 * or not the network is ready; totals and eligibility are changed, published and saved only when
 * it is.
 */
#include "game/promotion/network/reward_ads_telemetry.h"

#include "game/core/services/format.h"
#include "game/promotion/network/vantor_network_service.h"
#include "game/telemetry/vantor_telemetry.h"
#include "loop/session.h"

namespace {
// These values are reported when an advertisement closes before any offer was made in the session.
struct Offer {
  std::string EntryPoint = "Unknown", Details = "Unknown";
  int32_t CurrencyGiven = 0;
};
Offer s_offer;
// An offer must not reach into the next session.
const SessionReset s_offerReset([] { s_offer = {}; });

TelemetryParameters OfferParameters() {
  return {{"entry_point", s_offer.EntryPoint},
          {"entry_point_details", s_offer.Details},
          {"currency_given_qty", std::to_string(s_offer.CurrencyGiven)},
          {"type", "ThirdParty"}};
}

// The offer is replaced before the event is logged, because OfferParameters reads it from s_offer.
void Report(const char* event, const std::string& entryPoint, const std::string& details, int32_t currencyGiven) {
  s_offer = {entryPoint, details, currencyGiven};
  VantorTelemetry::LogEvent(event, OfferParameters());
}

// The member pointer selects the count, so one function serves all totals. The property carries
// the new total, not the amount: after 4 and then 1 it is "5".
void Add(int32_t VantorNetworkTracking::*count, int32_t amount, const char* property) {
  if (!VantorNetworkService::IsReady()) return;
  int32_t& total = VantorNetworkService::UserTelemetry().*count;
  total += amount;
  VantorTelemetry::SetUserProperty(property, std::to_string(total));
  VantorNetworkService::User()->SaveTelemetry();
}
}  // namespace

namespace RewardAdsTelemetry {
void CacheRewardedAd(const std::string& result, const std::string& type) {
  VantorTelemetry::LogEvent("CacheRewardedAd", {{"result", result}, {"type", type}});
}

void ShowRewardedAdButton(const std::string& entryPoint, const std::string& details, int32_t currencyGiven) {
  Report("ShowRewardedAdButton", entryPoint, details, currencyGiven);
}
void TapRewardedAdButton(const std::string& entryPoint, const std::string& details, int32_t currencyGiven) {
  // The event goes out even when the count below is skipped.
  Report("TapRewardedAdButton", entryPoint, details, currencyGiven);
  Add(&VantorNetworkTracking::TotalRewardedAdButtonTaps, 1, "AD_REWARDED_TOTAL_TAPS");
}
void TapRewardedAdCTA(const std::string& entryPoint, const std::string& details, int32_t currencyGiven) {
  Report("TapRewardedAdCTA", entryPoint, details, currencyGiven);
}

// Does not clear the offer, so closing again without a new one would report the same place.
void CloseRewardedAd(bool isRewarded, float seconds, bool isSkippable) {
  TelemetryParameters parameters = OfferParameters();
  // Without a reward the result is "Skipped", whatever isSkippable says; that only tells apart the
  // two rewarded cases.
  parameters["skippable_result"] = !isRewarded ? "Skipped" : isSkippable ? "NotSkipped" : "NotSkippable";
  // Whole seconds, cut and not rounded: 7.9 becomes "7".
  parameters["total_duration"] = std::to_string(int64_t(seconds));
  parameters["exit_reason"] = "ReturnGame";
  VantorTelemetry::LogEvent("CloseRewardedAd", parameters);
}

void UpdateTotalRewardedAdsCached() {
  Add(&VantorNetworkTracking::TotalRewardedAdsCached, 1, "AD_REWARDED_TOTAL_CACHE");
}
void UpdateTotalRewardedAdsViewed() {
  Add(&VantorNetworkTracking::TotalRewardedAdsViewed, 1, "AD_REWARDED_TOTAL_VIEWS");
}
void UpdateTotalCurrencyFromRewardedAds(int32_t amount) {
  Add(&VantorNetworkTracking::TotalCurrencyFromRewardedAds, amount, "AD_REWARDED_TOTAL_CURRENCY");
}

void UpdateRewardedAdsEligibility(bool isEligible) {
  // Eligibility is a state and not a count, so it is set here directly instead of through Add,
  // under the same condition.
  if (!VantorNetworkService::IsReady()) return;
  VantorTelemetry::SetUserProperty("AD_REWARDED_ELIGIBLE", Format("{0}", isEligible));
  VantorNetworkService::UserTelemetry().RewardedAdsEligible = isEligible;
  VantorNetworkService::User()->SaveTelemetry();
}
}  // namespace RewardAdsTelemetry
