#pragma once
// TimedAdService: some time after an advertisement has closed, another one is made ready for whoever wants to show it
// then: "BaseTimedAdCooldown" of the configuration "AdvertisementHelper".
#include <string>

#include "object/event.h"

namespace TimedAdService {
constexpr const char* LocationName = "TimedAd";
extern Event<const std::string&> TimedAdReady;  // its location

void Init();  // once all services are ready
}  // namespace TimedAdService
