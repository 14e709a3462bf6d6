/*
 * Tells the media provider which fetched files one part of the promotion still uses, so that it
 * can clean up the rest. Announce comes first, then a single Tell.
 */
#include "game/promotion/apps/kept_pictures.h"

#include <utility>

#include "game/core/services/core_services.h"
#include "game/promotion/apps/cross_promotion_service.h"
#include "game/promotion/network/vantor_network_service.h"

void KeptPictures::Announce() {
  if (const auto promotion = CoreServices::Get<ICrossPromotionService>())
    promotion->MediaProvider().RequiresCachedAssetCleanup();
}

void KeptPictures::Tell(const std::vector<std::string>& uris) {
  const auto promotion = CoreServices::Get<ICrossPromotionService>();
  // The service is checked first, so a call without it does not use up the one chance to tell.
  if (!promotion || std::exchange(_hasTold, true)) return;
  for (const std::string& uri : uris) promotion->MediaProvider().QueueCachedAssetsCleanup(InUse(uri));
  // Queued for an empty list too, so that the provider hears from this part in any case.
  promotion->MediaProvider().QueueCachedAssetsCleanup(InUse());
}

ContentProvider::CleanupCacheRequestInfo KeptPictures::InUse(const std::string& uri) {
  const Ref<VantorNetworkConfiguration> network = VantorNetworkService::Configuration();
  return {.BaseUri = network ? network->BaseUri : "", .Uri = uri};
}
