#include "game/ads/configurations/ad_config.h"

#include "game/serialization/json/typed_reads.h"

TYPE(AdConfig::AdType, "Vantor.Network.AdConfig.AdType") {
  using enum AdConfig::AdType;
  type.Member("None", None);
  type.Member("Interstitial", Interstitial);
  type.Member("Video", Video);
  type.Member("Banner", Banner);
  type.Member("Reward", Reward);
  type.Member("HubButton", HubButton);
}

namespace AdConfig {
// The smallest number has no remainder by -1, unless it is a wider one.
bool IsFrequencyValid(int32_t frequency, int64_t count) { return frequency != 0 && count % frequency == 0; }

AdType AdEntry::Kind() const {
  using enum AdType;
  for (const AdType kind : {Interstitial, Video, Banner, Reward, HubButton})
    if (Types::NameOf(kind) == Type) return kind;
  return None;
}

AdEntry AdEntry::FromHashtable(const ValueMap& table) {
  AdEntry entry;
  // Only numbers are converted: a place called 5 is a mistake.
  const auto read = [&]<class T>(const char* key, T& field) {
    const Value* value = table.Find(key);
    if (!value) return;
    if constexpr (std::is_same_v<T, int32_t>) {
      field = GetValue(table, key, field);
    } else if (const T* held = value->Get<T>()) {
      field = *held;
    } else {
      if constexpr (!std::is_same_v<T, bool>) field = {};
      if (!value->IsNone()) MisreadKeys::Add(key);
    }
  };
  read("LocationPrefix", entry.LocationPrefix);
  read("Location", entry.Location);
  read("Id", entry.Id);
  read("Type", entry.Type);
  read("Orientation", entry.Orientation);
  read("CloseButtonTimer", entry.CloseButtonTimer);
  read("Priority", entry.Priority);
  read("ShowRewardGate", entry.ShowRewardGate);
  read("ShowCloseButton", entry.ShowCloseButton);
  read("CloseAutomatically", entry.CloseAutomatically);
  read("UseBumperPage", entry.UseBumperPage);
  read("ConfigLocation", entry.ConfigLocation);
  read("CanSmallClick", entry.CanSmallClick);
  read("IsWhiteListed", entry.IsWhiteListed);
  read("PaidFrequency", entry.PaidFrequency);
  read("UnpaidFrequency", entry.UnpaidFrequency);
  read("SecondsBetweenInterstitials", entry.SecondsBetweenInterstitials);
  read("Enabled", entry.Enabled);
  read("RequiredKeys", entry.RequiredKeys);
  read("CurrencyValue", entry.CurrencyValue);
  read("CurrencyType", entry.CurrencyType);
  read("MaxAdsPerDay", entry.MaxAdsPerDay);
  return entry;
}
}  // namespace AdConfig
