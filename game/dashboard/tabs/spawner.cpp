// The tab "SpawnerVIX": a basket in the room, out of which a finger pulls any thing that there is.
#include "assets/template.h"
#include "canvas/label.h"
#include "canvas/toggle.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/interaction/spawning/spawnable_provider_ui.h"
#include "game/items/inventory/inventory_service.h"
#include "game/scene/spawning/stage_spawn_point.h"
#include "game/scene/theatre/theatre_service.h"
#include "game/serialization/records/vix_inventory.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/scenes.h"

class SpawnerTabLayout : public Component {
  DESCRIBED;

 public:
  void ToggleSpawner(bool active);

 protected:
  void OnWake() override;

 private:
  void Make();
  void Show();
  Handle<Template> _spawner;
  Ref<Toggle> _spawnerToggle;
  Ref<Label> _toggleText;
  Ref<SpawnableProviderUI> _instantiatedSpawner;
};

TYPE(SpawnerTabLayout, "Vantor.Game.Debug.Spawner.SpawnerTabLayout") {
  type.Base<Component>();
  type.Field("Spawner", &SpawnerTabLayout::_spawner);
  type.Field("SpawnerToggle", &SpawnerTabLayout::_spawnerToggle);
  type.Field("ToggleText", &SpawnerTabLayout::_toggleText);
  type.Method("ToggleSpawner", &SpawnerTabLayout::ToggleSpawner);
}

void SpawnerTabLayout::OnWake() {
  const auto known = Scenes::FindAll<SpawnableProviderUI>();
  if (!known.empty()) _instantiatedSpawner = known[0];
  Show();
}

void SpawnerTabLayout::Show() {
  _spawnerToggle->SetQuietly(bool(_instantiatedSpawner));
  _toggleText->SetText(_instantiatedSpawner ? "Destroy" : "Instantiate");
}

void SpawnerTabLayout::ToggleSpawner(bool active) {
  if (_instantiatedSpawner) DestroyNow(Ref<SceneObject>(_instantiatedSpawner->OwnObject()));
  if (active) Make();
  Show();
}

void SpawnerTabLayout::Make() {
  const auto theatre = CoreServices::Get<ITheatreService>();
  const Ref<IStageSpawnPoint> place = theatre ? theatre->TryGetSpawnPointByID("Dollhouse") : nullptr;
  const auto inventory = CoreServices::Get<IInventoryService>();
  if (!place || !inventory) return Log::Warning("There is no room to bring things to", this);
  const SpawnSettings pose = place->GetSettings();
  _instantiatedSpawner = Copy(_spawner->Root(), {.Position = pose.Position, .Rotation = pose.Rotation})
                             .GetComponent<SpawnableProviderUI>();
  std::vector<std::string> names;
  std::vector<Spawnable> things;
  for (const auto& definition : inventory->Definitions()) {
    const auto* thing = definition->GetCustomData<PropItemData>();
    if (!thing || !thing->AssetGuid) continue;
    const std::string& name = definition->Name();
    names.push_back(name.empty() ? definition->ID() : TranslatedText(name, name));
    things.emplace_back(AssetRef<Template>(thing->AssetGuid), place->StageLayerID());
  }
  _instantiatedSpawner->Offer(std::move(names), std::move(things));
}
