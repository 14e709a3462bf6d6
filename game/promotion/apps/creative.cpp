#include "game/promotion/apps/creative.h"

#include "game/core/services/core_services.h"
#include "game/promotion/apps/cross_promotion_service.h"
#include "game/promotion/network/app_distributor.h"

Creative Creative::Choose(std::optional<ConfigURIs>& uris) {
  if (uris) uris->CalculateWeightedCreative();
  return Chosen(uris);
}

Creative Creative::Chosen(const std::optional<ConfigURIs>& uris) {
  if (!uris || uris->WeightSelectedURI.empty()) return {};
  return {uris->WeightSelectedURI, UriExtensions::BuildAssetUri(uris->WeightSelectedURI)};
}

bool Creative::IsFetched() const {
  const auto promotion = CoreServices::Get<ICrossPromotionService>();
  return promotion && !Address.empty() && promotion->MediaProvider().IsAssetAvailable(Address);
}

Request<Handle<Texture>> Creative::LoadTexture() const {
  const auto promotion = CoreServices::Get<ICrossPromotionService>();
  return promotion ? promotion->MediaProvider().GetTextureForRemoteUri(Address) : Request<Handle<Texture>>();
}
