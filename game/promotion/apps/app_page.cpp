#include "game/promotion/apps/app_page.h"

#include "device/host.h"
#include "game/promotion/network/network_configuration.h"
#include "game/promotion/network/vantor_network_service.h"

std::string AppPage::CampaignName() const {
  std::string prefix = VantorNetworkConfiguration::CampaignTokenPrefix();
  for (size_t at = prefix.find("VN"); !Url.empty() && at != prefix.npos; at = prefix.find("VN", at + 2))
    prefix.replace(at, 2, "EX");
  const Ref<VantorNetworkUser> user = VantorNetworkService::User();
  const std::string tiers = user ? user->PlayerTierByLocale() + '_' + user->PlayerSpendingTier() + '_' : "";
  return prefix + '_' + tiers + Medium + '_' + Place;
}

void AppPage::Open() const {
  if (!Url.empty()) return Host::Current().Links->Open(Url);
  const Ref<IAppDistributor> store = VantorNetworkService::Distributor();
  if (store && !StoreKey.empty())
    store->OpenProductPage(StoreKey,
                           {{"utm_campaign", CampaignName()}, {"utm_medium", Medium}, {"utm_source", Source}});
}
