#pragma once
// Packing: compiled files become bundles and a catalogue, which is all that the game reads.
#include "tools/asset_compiler/compiler.h"

// assets/packing.json: what lies in which bundle and pack, and how packs are delivered. All of it may be left out.
struct PackingPlan {
  std::vector<std::string> Scenes;            // paths by build index; the others follow
  std::map<std::string, std::string> Groups;  // "screens/stickers" -> "Stickers"; else the first folder names the group
  struct Pack {
    std::string Name, Delivery, Provider;  // Delivery: DoNotPackage, InstallTime, FastFollow or OnDemand
    std::vector<std::string> Groups;
  };
  std::vector<Pack> Packs;

  static PackingPlan Read(std::string_view text, Mistakes& mistakes);
};

struct SceneSize {  // bytes in memory of all that a scene holds from its beginning
  std::string Path;
  uint64_t Textures = 0, Meshes = 0;
};
struct PackingResult {
  size_t AssetCount = 0, NewCount = 0;  // NewCount: bundles; those with the same contents as before stay as they are
  uint64_t Size = 0;
  std::vector<SceneSize> Scenes;
};
PackingResult PackAssets(const std::vector<CompiledFile>& files, const PackingPlan& plan, const std::string& folder);
