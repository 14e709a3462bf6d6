#include "game/interaction/spawning/spawnable_provider.h"

#include <algorithm>
#include <numeric>

#include "assets/template.h"
#include "object/random.h"
#include "object/type.h"

Spawnable::Spawnable(AssetRef<Template> placeholder, std::string stageLayerID)
    : _templateReference(std::move(placeholder)), _stageLayerID(std::move(stageLayerID)) {}

ComingThing Spawnable::Spawn(Vec3 position, Quat rotation, Ref<SceneObject> parent) const {
  return {_templateReference, {parent, position, rotation}};
}

const ISpawnable* SpawnableProvider::TryGetNext() {
  const int count = int(_spawnables.size());
  if (count == 0) return nullptr;
  if (!_randomize) {
    const int index = std::min(_index, count - 1);
    if (_sequential) _index = (index + 1) % count;
    return &_spawnables[size_t(index)];
  }
  if (_bag.empty()) {
    _bag.resize(size_t(count));
    std::iota(_bag.begin(), _bag.end(), 0);
  }
  const auto drawn = _bag.begin() + Random::Range(0, int(_bag.size()));
  const ISpawnable& next = _spawnables[size_t(*drawn)];
  _bag.erase(drawn);
  return &next;
}

void SpawnableProvider::SetSpawnables(std::vector<Spawnable> spawnables) {
  _spawnables = std::move(spawnables);
  _index = 0;
  _bag.clear();
}

void SpawnableProvider::SetIndex(int index) { _index = std::clamp(index, 0, std::max(0, int(_spawnables.size()) - 1)); }

std::vector<AssetRef<Template>> SpawnableProvider::GetSpawnableAssetReferences() const {
  std::vector<AssetRef<Template>> references;
  for (const Spawnable& spawnable : _spawnables) references.push_back(spawnable.AssetReference());
  return references;
}

TYPE(Spawnable, "Vantor.Game.Spawning.Spawnable") {
  type.ShortForm("TemplateReference", &Spawnable::_templateReference);
  type.Field("StageLayerID", &Spawnable::_stageLayerID);
}

TYPE(SpawnableProvider, "Vantor.Game.Spawning.SpawnableProvider") {
  type.Base<Component>();
  type.Field("Spawnables", &SpawnableProvider::_spawnables);
  type.Field("Randomize", &SpawnableProvider::_randomize);
  type.Field("Sequential", &SpawnableProvider::_sequential);
  type.Method("SetIndex", &SpawnableProvider::SetIndex);
}
