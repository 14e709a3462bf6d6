/*
 * Finds the names and addresses of creatives, loads their textures through the promotion service,
 * and puts them on renderers and materials. An empty Creative stands for an app without one and
 * passes through without an error. Where the service is absent, nothing counts as fetched and
 * loading gives an empty request.
 */
#include "game/promotion/apps/creative.h"

#include <algorithm>

#include "game/core/services/core_services.h"
#include "game/promotion/apps/app_lists.h"
#include "game/promotion/apps/cross_promotion_service.h"
#include "game/promotion/network/app_distributor.h"
#include "render/renderer.h"

Creative Creative::Choose(std::optional<ConfigURIs>& uris) {
  if (!uris) return {};
  // Draws before WeightSelectedURI is read, and on the caller's object rather than a copy.
  uris->CalculateWeightedCreative();
  return Named(uris->WeightSelectedURI);
}

// Two calls may give different icons. Keep the returned Creative where the picture shown and the
// name reported must agree.
Creative Creative::IconOf(const std::string& app) {
  const auto details = VantorNetworkCreativesConfiguration::GetAppMetadata(app);
  return details ? Choose(details->IconURIInfo) : Creative();
}

Creative Creative::Named(const std::string& name) {
  return name.empty() ? Creative() : Creative{name, UriExtensions::BuildAssetUri(name)};
}

bool Creative::IsFetched() const {
  const auto promotion = CoreServices::Get<ICrossPromotionService>();
  return promotion && !Address.empty() && promotion->MediaProvider().IsAssetAvailable(Address);
}

Request<Handle<Texture>> Creative::LoadTexture() const {
  const auto promotion = CoreServices::Get<ICrossPromotionService>();
  return promotion ? promotion->MediaProvider().GetTextureForRemoteUri(Address) : Request<Handle<Texture>>();
}

// The bound counts addresses, not apps, and is tested before an app adds its own. The frames come
// on top of it.
std::vector<std::string> IconAddresses(const std::vector<std::string>& apps, const std::vector<std::string>& frames) {
  std::vector<std::string> addresses;
  for (const std::string& name : apps)
    if (const auto app = VantorNetworkCreativesConfiguration::GetAppMetadata(name);
        app && app->IconURIInfo && addresses.size() < size_t(AppLists::Most))
      UriExtensions::BuildAssetUri(*app->IconURIInfo, addresses);
  if (addresses.empty()) return addresses;
  for (const std::string& frame : frames) addresses.push_back(Creative::Named(frame).Address);
  // Sorted because unique only drops equal neighbours; the order of the apps is lost by this. The
  // empty address, which a frame without a name leaves behind, goes last.
  std::ranges::sort(addresses);
  addresses.erase(std::ranges::unique(addresses).begin(), addresses.end());
  std::erase(addresses, "");
  return addresses;
}

void ShowIcon(SpriteRenderer& renderer, const Handle<Texture>& icon, float size) {
  const float pixels = float(std::max(icon->Width(), icon->Height()));
  // Pixels for each unit: an icon of 256 by 128 at size 2 gets 128, and so is 2 units wide and 1
  // high. The icon must exist.
  renderer.SetPicture(Sprite::Make(icon, {0.5f, 0.5f}, pixels / size));
}

void FrameIcon(Material& look, const Handle<Texture>& mask, const Handle<Texture>& outline) {
  // A missing picture leaves what the material already had, so a reused material keeps its former
  // mask or outline.
  if (mask) look.Set("_MaskTex", mask);
  if (outline) look.Set("_OutlineTex", outline);
}
