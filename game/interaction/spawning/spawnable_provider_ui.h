#pragma once
// SpawnableProviderUI: a list to choose from what a dispenser hands out.
//
//   "SpawnableProviderUI": { "Dropdown": "Canvas/Things", "SpawnableProvider": "SpawnableProvider" }
#include "game/interaction/spawning/spawnable_provider.h"

class DropDown;

class SpawnableProviderUI : public Component {
  DESCRIBED;

 public:
  void Offer(std::vector<std::string> names, std::vector<Spawnable> spawnables);  // one of the other

 protected:
  void OnWake() override;

 private:
  Ref<DropDown> _dropdown;
  Ref<SpawnableProvider> _spawnableProvider;
};
