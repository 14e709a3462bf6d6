#pragma once
#include <string>

#include "assets/asset_ref.h"

class DataAsset;

// An archive of files that a room comes with: how it is furnished at first, or what a later version adds.
struct StageSaveFile {
  AssetRef<DataAsset> AssetReference;
  std::string Version;  // of the game that it came with: "1.2.0"
};
