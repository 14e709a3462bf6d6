#pragma once
// Packing: compiled files become bundles and a catalogue, which is all that the game reads.
#include "tools/asset_compiler/compiler.h"

struct PackedBundle {
  std::string Name;
  size_t AssetCount = 0;
  uint64_t Size = 0;
  bool IsNew = false;
};

// Bundles whose contents are the same as before stay as they are. `scenes`: paths by build index; the others follow.
std::vector<PackedBundle> PackAssets(const std::vector<CompiledFile>& files, std::vector<std::string> scenes,
                                     const std::string& folder);
