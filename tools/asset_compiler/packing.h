#pragma once
// Packing: compiled files become bundles, packs and a catalogue, which is all that the game reads.
#include "tools/asset_compiler/packing_plan.h"

struct SceneSize {  // bytes in memory of all that a scene holds from its beginning
  std::string Path;
  uint64_t Textures = 0, Meshes = 0;
};
struct PackingResult {
  size_t AssetCount = 0, NewCount = 0;  // NewCount: bundles; those with the same contents as before stay as they are
  uint64_t Size = 0;
  std::vector<SceneSize> Scenes;
};

// Everything else in `folder` is removed. Downloads go into the folder "downloads" beside it, as the content server has
// them, with their manifest.
PackingResult PackAssets(const std::vector<CompiledFile>& files, const PackingPlan& plan, const std::string& folder);
