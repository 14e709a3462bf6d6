// showable ReturnWorldMap      the server, the parents and all timers allow something to show by itself there
#include "app/play/player.h"
#include "game/ads/services/advertisement_helper.h"

namespace {
const PlayCondition s_showable("showable", [](Words& words) -> Check {
  return [place = words.Next("a place").Text](Player&) {
    return Finding{AdvertisementHelper::CanShowAdvertisement(place), "nothing may show there now"};
  };
});
}  // namespace
