#include "game/interaction/spawning/spawnable_provider.h"

#include <algorithm>
#include <numeric>

#include "assets/template.h"
#include "object/random.h"
#include "object/type.h"

const Spawnable* SpawnableProvider::TryGetNext() {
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
  const Spawnable& next = _spawnables[size_t(*drawn)];
  _bag.erase(drawn);
  return &next;
}

void SpawnableProvider::SetSpawnables(std::vector<Spawnable> spawnables) {
  _spawnables = std::move(spawnables);
  _index = 0;
  _bag.clear();
}

void SpawnableProvider::SetIndex(int index) { _index = std::clamp(index, 0, std::max(0, int(_spawnables.size()) - 1)); }

TYPE(Spawnable, "Vantor.Game.Spawning.Spawnable") {
  type.ShortForm("TemplateReference", &Spawnable::TemplateReference);
  type.Field("StageLayerID", &Spawnable::StageLayerID);
}

TYPE(SpawnableProvider, "Vantor.Game.Spawning.SpawnableProvider") {
  type.Base<Component>();
  type.Field("Spawnables", &SpawnableProvider::_spawnables);
  type.Field("Randomize", &SpawnableProvider::_randomize);
  type.Field("Sequential", &SpawnableProvider::_sequential);
  type.Method("SetIndex", &SpawnableProvider::SetIndex);
}
