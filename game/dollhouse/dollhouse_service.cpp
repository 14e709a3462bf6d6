#include "game/dollhouse/dollhouse_service.h"

#include "game/characters/character_proxy_data.h"
#include "game/core/services/core_services.h"
#include "game/scene/proxies/proxy_data_utility.h"
#include "game/scene/spawning/stage_spawn_point.h"
#include "game/scene/theatre/theatre_service.h"

static void SetStage(ObjectProxyData& data, const std::string& stageGuid) {
  if (auto* doll = dynamic_cast<CharacterProxyData*>(&data)) doll->StageGuid = stageGuid;
  for (const auto& child : data.ChildrenData) SetStage(*child, stageGuid);
}

// Its record says that it stands there, by itself; so that is where it appears.
static void MoveOnlyOne(const SerializableGuid& id, const SpawnSettings& place) {
  const std::optional<std::string> stageGuid = ProxyDataUtility::TryGetActiveStageGuid();
  const auto doll = stageGuid ? ProxyDataUtility::ReadData<CharacterProxyData>(id) : nullptr;
  if (!doll) return;
  if (doll->RootID) ProxyDataUtility::RemoveDescendant(*doll->RootID, id);
  doll->IsAutonomous = false;
  doll->RootID = std::nullopt;
  doll->ParentTransformPath = std::nullopt;
  doll->Position = place.Position;
  doll->Rotation = place.Rotation;
  doll->Scale = {1, 1, 1};
  SetStage(*doll, *stageGuid);
  ProxyDataUtility::WriteData(id, *doll);
}

std::unique_ptr<ProxySpawnOperation> DollhouseService::Spawn(const ProxyDescriptor& descriptor,
                                                             std::string_view spawnID) const {
  const auto theatre = CoreServices::Get<ITheatreService>();
  const Ref<IStageSpawnPoint> point = theatre ? theatre->TryGetSpawnPointByID(spawnID) : nullptr;
  if (!point) return nullptr;
  const SpawnSettings place = point->GetSettings();
  const bool isOnlyOne =
      descriptor.ID && descriptor.PrefabReference.HasKey() && descriptor.ID->Id() == descriptor.PrefabReference.Id();
  if (isOnlyOne) MoveOnlyOne(*descriptor.ID, place);
  auto spawning = std::make_unique<ProxySpawnOperation>(descriptor, point->StageLayerID());
  spawning->Position = place.Position;
  spawning->Rotation = place.Rotation;
  return spawning;
}
