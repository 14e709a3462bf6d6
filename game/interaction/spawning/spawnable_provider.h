#pragma once
// SpawnableProvider: chooses what a dispenser hands out next.
//
//   "SpawnableProvider": { "Spawnables": ["props/apple/apple", "props/pear/pear"], "Randomize": true }
//
// One after the other, always the same one, or by chance; then each comes once before any comes again.
#include <string>
#include <vector>

#include "game/interaction/spawning/coming_thing.h"
#include "scene/component.h"

class Template;

// One kind of thing that can be handed out, as often as somebody wants it.
class ISpawnable {
 public:
  virtual ~ISpawnable() = default;
  virtual AssetRef<Template> AssetReference() const = 0;
  virtual const std::string& StageLayerID() const = 0;  // that it is to join
  virtual ComingThing Spawn(Vec3 position, Quat rotation, Ref<SceneObject> parent) const = 0;
};

class ISpawnableProvider {
 public:
  virtual ~ISpawnableProvider() = default;
  virtual const ISpawnable* TryGetNext() = 0;  // null if it has none
};

class Spawnable : public ISpawnable {
  DESCRIBED;

 public:
  Spawnable() = default;
  Spawnable(AssetRef<Template> placeholder, std::string stageLayerID);
  AssetRef<Template> AssetReference() const override { return _templateReference; }
  const std::string& StageLayerID() const override { return _stageLayerID; }
  ComingThing Spawn(Vec3 position, Quat rotation, Ref<SceneObject> parent) const override;

 private:
  AssetRef<Template> _templateReference;  // the placeholder's
  std::string _stageLayerID = "Props";
};

class SpawnableProvider : public Component, public ISpawnableProvider {
  DESCRIBED;

 public:
  const ISpawnable* TryGetNext() override;
  void SetIndex(int index);  // the nearest one that there is
  std::vector<AssetRef<Template>> GetSpawnableAssetReferences() const;
  void SetSpawnables(std::vector<Spawnable> spawnables);  // begins with the first

 private:
  std::vector<Spawnable> _spawnables;
  bool _randomize = false, _sequential = true;
  int _index = 0;
  std::vector<int> _bag;  // still to come, by chance
};
