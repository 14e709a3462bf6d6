/*
 * Lets the video player find fetched films on the device, and counts downloads that belong
 * together until the last has ended.
 */
#include "game/promotion/apps/cross_promotion_service.h"

#include "game/core/services/core_services.h"
#include "video/video_player.h"

CrossPromotionService::CrossPromotionService() {
  // Captures nothing and asks for the service on each call, so it does not depend on this object's
  // lifetime.
  VideoPlayer::ResolveAddress = [](std::string_view address) -> std::optional<std::string> {
    const auto promotion = CoreServices::Get<ICrossPromotionService>();
    const std::string path = promotion ? promotion->MediaProvider().LocalPath(std::string(address)) : "";
    return path.empty() ? std::nullopt : std::optional(path);
  };
}

void PictureDownloads::Fetch(const std::vector<std::string>& uris,
                             const std::optional<ContentProvider::CleanupCacheRequestInfo>& cleanup) {
  const auto promotion = CoreServices::Get<ICrossPromotionService>();
  if (!promotion) return;
  // Counted one by one, three pictures that end inside the call would raise Completed three times.
  // A second Fetch adds to the same count, and an empty list raises nothing.
  _count += int(uris.size());  // first: what lies on the device is there inside the call
  const auto onEnded = [self = Ref<PictureDownloads>(this)] {
    if (self && --self->_count == 0) self->Completed();
  };
  for (const std::string& uri : uris) promotion->MediaProvider().Download(uri, onEnded, cleanup);
}
