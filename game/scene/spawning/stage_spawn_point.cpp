/*
 * Enters a place with a stage while it is switched on, and works out on request where things
 * arrive there.
 */
#include "game/scene/spawning/stage_spawn_point.h"

#include "game/core/services/core_services.h"
#include "game/scene/theatre/theatre_service.h"
#include "object/type.h"
#include "physics/physics.h"

TYPE(StageSpawnPoint, "Vantor.Theatre.Spawning.StageSpawnPoint") {
  type.Base<Component>();
  type.Field("ID", &StageSpawnPoint::_id);
  type.Field("IsGrounded", &StageSpawnPoint::_isGrounded);
  type.Field("StageLayerID", &StageSpawnPoint::_stageLayerID);
}

void StageSpawnPoint::OnEnabled() {
  _stage = GetAbove<IStage>();
  const Ref<ITheatreService> theatre = CoreServices::Get<ITheatreService>();
  // A stage above wins; the open one is asked for just when there is none.
  if (!_stage && theatre) _stage = theatre->ActiveStage();
  if (_stage) _stage->Add(*this);
}

void StageSpawnPoint::OnDisabled() {
  if (_stage) _stage->Remove(*this);
  _stage = {};
}

SpawnSettings StageSpawnPoint::GetSettings() const {
  SpawnSettings settings = SpawnSettings::FromTransform(OwnObject());
  // Without gravity there is no direction to fall in, and normalizing a zero vector would divide
  // by zero.
  if (!_isGrounded || glm::length(Physics::Gravity) < 1e-5f) return settings;
  const Vec3 down = glm::normalize(Physics::Gravity);
  // With gravity (0, -9.8, 0), down is (0, -1, 0), so taking it off times the contact offset moves
  // the point back up from the ground. A ray that hits nothing leaves the position as it was.
  if (const RayHit ground = Physics::Raycast({settings.Position, down}))
    settings.Position = ground.Point - down * Physics::ContactOffset;
  return settings;
}
