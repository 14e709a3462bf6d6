/*
 * Writes the network's record as JSON and reads it back. Two visitor templates name the saved
 * members once, and ToJson and FromJson both walk these lists, so a member added to one of them is
 * saved and read alike. The split between the lists matters for writing, where the second is
 * rounded to hundredths; reading treats both the same.
 */
#include "game/promotion/network/vantor_network_tracking.h"

#include <cmath>

#include "data/json.h"
#include "game/serialization/json/typed_reads.h"
#include "object/error.h"

namespace {
// All that is saved, in the order of the file.
template <class Tracking, class Visit>
void VisitMembers(Tracking& self, const Visit& visit) {
  // The texts are the keys of records already saved on devices. A renamed key would no longer find
  // its old value.
  visit("ProjectID", self.ProjectID);
  visit("VantorIDCreated", self.VantorIDCreated);
  visit("TotalNbInstall", self.TotalNbInstall);
  visit("TotalNbLaunch", self.TotalNbLaunch);
  visit("iCloudEnabled", self.iCloudEnabled);
  visit("ReInstall", self.ReInstall);
  visit("FirstTimeInstallDate", self.FirstTimeInstallDate);
  visit("InitialInstallDate", self.InitialInstallDate);
  visit("ReInstallDate", self.ReInstallDate);
  visit("SearchAdDataAvailable", self.SearchAdDataAvailable);
  visit("TotalAdsSeen", self.TotalAdsSeen);
  visit("ListOfInstalledApps", self.ListOfInstalledApps);
  visit("EntitlementPurchaseCount", self.EntitlementPurchaseCount);
  visit("TotalRevenue", self.TotalRevenue);
  visit("StoreExposed", self.StoreExposed);
  visit("NbDaysSinceInitialInstall", self.NbDaysSinceInitialInstall);
  visit("NbDaysSinceReInstall", self.NbDaysSinceReInstall);
  visit("TotalRewardedAdsCached", self.TotalRewardedAdsCached);
  visit("TotalRewardedAdsViewed", self.TotalRewardedAdsViewed);
  visit("TotalRewardedAdButtonTaps", self.TotalRewardedAdButtonTaps);
  visit("TotalCurrencyFromRewardedAds", self.TotalCurrencyFromRewardedAds);
  visit("RewardedAdsEligible", self.RewardedAdsEligible);
}
// Floats that ToJson rounds. Widened to double, 4.99 would otherwise be written as 4.98999977...;
// times 100, rounded and divided again it is 4.99.
template <class Tracking, class Visit>
void VisitRoundedMembers(Tracking& self, const Visit& visit) {
  visit("TotalEntitlementRevenue", self.TotalEntitlementRevenue);
  visit("TotalNonSubRevenue", self.TotalNonSubRevenue);
  visit("TotalNonSubPurchaseCount", self.TotalNonSubPurchaseCount);
  visit("TotalConsumableRevenue", self.TotalConsumableRevenue);
  visit("ConsumablePurchaseCount", self.ConsumablePurchaseCount);
  visit("TotalSubRevenue", self.TotalSubRevenue);
}

// An empty text is saved as a Value without content instead of "".
Value Saved(const std::string& text) { return text.empty() ? Value() : Value(text); }
template <class T>
Value Saved(T value) {
  return value;
}
}  // namespace

std::string VantorNetworkTracking::ToJson() const {
  ValueMap members;
  VisitMembers(*this, [&](const char* name, const auto& member) { members.Set(name, Saved(member)); });
  VisitRoundedMembers(
      *this, [&](const char* name, float member) { members.Set(name, std::round(double(member) * 100) / 100); });
  return WriteJson(members);
}

// Throws before a record is built if the text holds something other than an object, so a caller's
// own record stays untouched.
VantorNetworkTracking VantorNetworkTracking::FromJson(const std::string& text) {
  const Value parsed = ParseJson(text);
  const ValueMap* members = parsed.Get<ValueMap>();
  if (!members) throw FormatError("The record is no object");
  VantorNetworkTracking tracking;
  // A missing key reads as T(), that is zero, false or empty, and not as the initial value in the
  // struct: without its key, RewardedAdsEligible becomes false.
  const auto read = [&]<class T>(const char* name, T& member) { member = GetValue(*members, name, T()); };
  VisitMembers(tracking, read);
  VisitRoundedMembers(tracking, read);
  return tracking;
}
