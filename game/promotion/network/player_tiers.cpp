/*
 * Finds the tier of a country or of a sum in small fixed tables, taking the first row that fits
 * and a fallback if none does.
 */
#include "game/promotion/network/player_tiers.h"

#include <limits>

#include "game/persistence/data_server/data_server_client.h"

std::string PlayerTiers::OfCountry() {
  constexpr std::pair<std::string_view, const char*> Tiers[] = {
      {"US", "T1US"}, {"AU,CA,GB", "T1EN"}, {"DE,FR,IT", "T1EU"}, {"CN,HK,MO,TW", "T1ZH"}};
  const std::string country = DataServerClient::ClientCountryCode();
  // The commas keep neighbours apart: "GB" is found in "AU,CA,GB" and gives "T1EN", while "AC" is
  // not found.
  for (const auto& [countries, tier] : Tiers)
    if (countries.find(country) != countries.npos) return tier;
  return "TROW";
}

std::string PlayerTiers::OfSpending(float total) {
  struct Tier {
    const char* Name;
    float Min, Max;
  };
  // Both ends belong to a tier, so 12.5 gives "P10". Sums outside all rows end at the return
  // below.
  constexpr Tier Tiers[] = {{"P00", 0, 0},
                            {"P01", 0.01f, 9.99f},
                            {"P10", 10, 19.99f},
                            {"P20", 20, 29.99f},
                            {"P30", 30, std::numeric_limits<float>::max()}};
  for (const Tier& tier : Tiers)
    if (total >= tier.Min && total <= tier.Max) return tier.Name;
  return "P00";
}
