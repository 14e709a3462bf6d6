// The tab "SpawnerVIX", and the list that it puts over the room: a tap brings any thing that there is.
#include "assets/assets.h"
#include "canvas/label.h"
#include "canvas/toggle.h"
#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/spawning/coming_thing.h"
#include "game/items/inventory/inventory_service.h"
#include "game/scene/spawning/stage_spawn_point.h"
#include "game/scene/theatre/theatre_service.h"
#include "game/serialization/records/vix_inventory.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/scenes.h"

class SpawnableProviderUI : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;

 private:
  void Spawn(const std::string& id);
  Routine PutDown(ComingThing coming, std::string layerID);
  Ref<SceneObject> _button;  // switched off: each thing has a copy
};

class SpawnerTabLayout : public Component {
  DESCRIBED;

 public:
  void ToggleSpawner(bool active);

 protected:
  void OnWake() override;

 private:
  void Show();
  Handle<Template> _spawner;
  Ref<Toggle> _spawnerToggle;
  Ref<Label> _toggleText;
  Ref<SpawnableProviderUI> _instantiatedSpawner;
};

TYPE(SpawnableProviderUI, "Vantor.VIX.Spawning.SpawnableProviderUI") {
  type.Base<Component>();
  type.Field("Button", &SpawnableProviderUI::_button);
}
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
  if (active) _instantiatedSpawner = Copy(_spawner->Root()).GetComponent<SpawnableProviderUI>();
  Show();
}

void SpawnableProviderUI::OnWake() {
  const auto inventory = CoreServices::Get<IInventoryService>();
  if (!inventory) return;
  for (const auto& definition : inventory->Definitions()) {
    const auto* thing = definition->GetCustomData<PropItemData>();
    if (!thing || !thing->AssetGuid) continue;
    const std::string id = definition->ID();
    SceneObject& button = Copy(*_button, {.Parent = _button->Parent()});
    button.SetName(id);
    button.GetBelow<Label>(Inactive::Include)->SetText(id);
    button.GetComponent<Button>()->Clicked.Add(this, [this, id] { Spawn(id); });
    button.SetActive(true);
  }
}

void SpawnableProviderUI::Spawn(const std::string& id) {
  const auto theatre = CoreServices::Get<ITheatreService>();
  const Ref<IStageSpawnPoint> place = theatre ? theatre->TryGetSpawnPointByID("Dollhouse") : nullptr;
  if (!place) return Log::Warning("There is no room to bring things to", this);
  const AssetRef<void> placeholder(GetItemRecord<PropItemData>(id)->AssetGuid);
  StartRoutine(PutDown(ComingThing(placeholder, place->GetSettings()), place->StageLayerID()));
}

Routine SpawnableProviderUI::PutDown(ComingThing coming, std::string layerID) {
  co_await coming.Ready();
  co_await NextFrame();  // all of it has started
  if (!coming.Join(layerID)) co_return;
  PutDownThing(*coming.Thing());
}
