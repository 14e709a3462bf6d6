/*
 * Opens what a tapped app leads to, an address or else a store page, and builds the campaign name
 * for it. With neither of them, or without a distributor, Open does nothing.
 */
#include "game/promotion/apps/app_page.h"

#include "game/promotion/network/network_configuration.h"
#include "game/promotion/network/vantor_network_service.h"

std::string AppPage::CampaignName() const {
  std::string prefix = VantorNetworkConfiguration::CampaignTokenPrefix();
  // Only for an address: "VN_VIX" becomes "EX_VIX". Both marks are two letters long, so at + 2 is
  // just behind the replaced one.
  for (size_t at = prefix.find("VN"); !Url.empty() && at != prefix.npos; at = prefix.find("VN", at + 2))
    prefix.replace(at, 2, "EX");
  const Ref<VantorNetworkUser> user = VantorNetworkService::User();
  // Without a user the tiers vanish together with their underscores, so the name has fewer parts.
  const std::string tiers = user ? user->PlayerTierByLocale() + '_' + user->PlayerSpendingTier() + '_' : "";
  return prefix + '_' + tiers + Medium + '_' + Place;
}

void AppPage::Open() const {
  const Ref<IAppDistributor> store = VantorNetworkService::Distributor();
  if (!store) return;
  if (!Url.empty()) return store->OpenUrl(Url);
  if (!StoreKey.empty())
    store->OpenProductPage(StoreKey,
                           {{"utm_campaign", CampaignName()}, {"utm_medium", Medium}, {"utm_source", Source}});
}
