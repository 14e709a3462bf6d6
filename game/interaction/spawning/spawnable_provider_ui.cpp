#include "game/interaction/spawning/spawnable_provider_ui.h"

#include "assets/template.h"
#include "canvas/drop_down.h"
#include "object/type.h"

void SpawnableProviderUI::OnWake() {
  if (_dropdown && _spawnableProvider)
    _dropdown->ValueChanged.Add(_spawnableProvider.Get(), &SpawnableProvider::SetIndex);
}

void SpawnableProviderUI::Offer(std::vector<std::string> names, std::vector<Spawnable> spawnables) {
  _spawnableProvider->SetSpawnables(std::move(spawnables));
  _dropdown->SetOptions(std::move(names));
  _spawnableProvider->SetIndex(_dropdown->Value());
}

TYPE(SpawnableProviderUI, "Vantor.Game.Spawning.SpawnableProviderUI") {
  type.Base<Component>();
  type.Field("Dropdown", &SpawnableProviderUI::_dropdown);
  type.Field("SpawnableProvider", &SpawnableProviderUI::_spawnableProvider);
}
