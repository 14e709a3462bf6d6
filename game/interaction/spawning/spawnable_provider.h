#pragma once
// SpawnableProvider: chooses what a dispenser hands out next.
//
//   "SpawnableProvider": { "Spawnables": ["props/apple/apple", "props/pear/pear"], "Randomize": true }
//
// One after the other, always the same one, or by chance; then each comes once before any comes again.
#include <string>
#include <vector>

#include "assets/asset_ref.h"
#include "scene/component.h"

class Template;

struct Spawnable {
  AssetRef<Template> TemplateReference;  // the placeholder's
  std::string StageLayerID = "Props";
};

class SpawnableProvider : public Component {
  DESCRIBED;

 public:
  const Spawnable* TryGetNext();  // null if it has none
  void SetIndex(int index);       // the nearest one that there is
  const std::vector<Spawnable>& Spawnables() const { return _spawnables; }
  void SetSpawnables(std::vector<Spawnable> spawnables);  // begins with the first

 private:
  std::vector<Spawnable> _spawnables;
  bool _randomize = false, _sequential = true;
  int _index = 0;
  std::vector<int> _bag;  // still to come, by chance
};
