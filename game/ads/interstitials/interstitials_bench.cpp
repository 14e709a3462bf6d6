/*
 * Sets up the scheduler, the map's road, the minute timer and a screen with an entry interstitial,
 * then times one frame of them. The setup stays outside the measured function, so only the running
 * cost counts.
 */
#include "game/ads/interstitials/interstitials.h"
#include "game/ads/play_time/play_time_tracker_events.h"
#include "game/ads/road/road_to_map.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/core/game_run_fixture.h"
#include "object/type.h"
#include "tools/bench/bench.h"

BENCH("a frame with advertising that rests: scheduler, a map's and a floor's interstitial, minutes of play") {
  const GameRun game;
  AdvertisementHelper::Initialize();
  RoadToMap::Open();
  PlayTimeTrackerEvents::Initialize();
  PlayTimeTrackerEvents::StartTimer();
  SceneObject& screen = SceneObject::Create("Screen");
  screen.AddComponent<EntryInterstitialComponent>();
  bench.Microseconds(10, [] { GameRun::Frames(1); });
}
