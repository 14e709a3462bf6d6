// DollhouseSpawnPoint: a place of a floor whose things stand upright, may land on the ground below it, and never hang
// on it.
//
//   "DollhouseSpawnPoint": { "ID": "Dollhouse", "ClampToFloor": true }
#include "game/scene/spawning/stage_spawn_point.h"
#include "object/type.h"
#include "physics/physics.h"

class DollhouseSpawnPoint : public StageSpawnPoint {
  DESCRIBED;

 public:
  SpawnSettings GetSettings() const override {
    SpawnSettings settings = StageSpawnPoint::GetSettings();
    settings.Parent = {};
    settings.Rotation = FromAngles({0, ToAngles(settings.Rotation).y, 0});  // the view, which carries it, looks down
    if (!_clampToFloor) return settings;
    if (const RayHit floor = Physics::Raycast({settings.Position, {0, -1, 0}}))
      settings.Position = floor.Point + Vec3(0, Physics::ContactOffset, 0);
    return settings;
  }

 private:
  bool _clampToFloor = false;
};

TYPE(DollhouseSpawnPoint, "Vantor.VIX.Spawning.DollhouseSpawnPoint") {
  type.Base<StageSpawnPoint>();
  type.Field("ClampToFloor", &DollhouseSpawnPoint::_clampToFloor);
}
