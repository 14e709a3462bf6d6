#include "game/promotion/apps/cross_promotion_service.h"

#include "game/core/services/core_services.h"
#include "video/video_player.h"

CrossPromotionService::CrossPromotionService() {
  VideoPlayer::ResolveAddress = [](std::string_view address) -> std::optional<std::string> {
    const auto promotion = CoreServices::Get<ICrossPromotionService>();
    const std::string path = promotion ? promotion->MediaProvider().LocalPath(std::string(address)) : "";
    return path.empty() ? std::nullopt : std::optional(path);
  };
}
