#include <gtest/gtest.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/interaction/regions/stage_regions.h"
#include "game/scene/tags/scene_object_tags.h"

TEST(StageRegions, FollowTheView) {
  GameRun game;
  constexpr const char* Floor = R"({
    "components": { "RegionTracker": { "RegionDefinitions": ["Kitchen", "Hall"] }, "StageRegions": { "RoomTracker": "." } },
    "children": {
      "Kitchen": { "position": [-4, 0, 0], "components": {
        "Hotspot": { "PlayerTag": "RegionTrackingObject" },
        "RegionDefinition": { "RegionID": "RegionKitchen", "RegionHotspot": "." } } },
      "Hall": { "components": {
        "Hotspot": { "PlayerTag": "RegionTrackingObject" },
        "RegionDefinition": { "RegionID": "RegionCorridor_MainFloor", "RegionHotspot": "." } } } } })";
  SceneObject& view = PutObject(
      "View",
      R"({ "position": [9, 0, 0], "components": { "SceneObjectTags": { "Tags": ["RegionTrackingObject"] } } })");
  SceneObject& floor = PutObject("Floor", Floor);
  StageRegions& regions = *CoreServices::Get<StageRegions>();
  std::string heard;
  regions.ActiveRoomChanged.Add(
      &regions, [&](const Tag& from, const Tag& to) { heard += from.Value() + ">" + to.Value() + " "; });
  EXPECT_EQ(regions.ActiveRoom(), Tag());
  EXPECT_EQ(regions.ActiveSubregion(), RegionTrackingTags::SubRegionNone);
  for (const float x : {-4.0f, -4.0f, -2.0f, 0.0f, 0.0f, 9.0f, 0.0f}) {
    view.SetPosition({x, 0, 0});
    GameRun::Frames(2);
  }
  EXPECT_EQ(heard, ">RegionKitchen RegionKitchen>RegionCorridor_MainFloor ");
  EXPECT_EQ(regions.ActiveRoom(), RegionTrackingTags::RegionCorridor_MainFloor);

  SceneObject& next = PutObject("Next", Floor);
  DestroyNow(floor);
  EXPECT_EQ(CoreServices::Get<StageRegions>(), next.GetComponent<StageRegions>());
}
