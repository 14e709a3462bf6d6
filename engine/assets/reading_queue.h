#pragma once
// The part of loading that workers do: read, inflate, prepare. Readings wait in one queue, the most urgent first; one
// that nobody holds any more is never begun.
#include <exception>
#include <memory>
#include <utility>

#include "assets/asset_format.h"

struct AssetReading {
  enum class Stage { Unopened, Waiting, Running, Done };  // Unopened: a provider has yet to open its bundle

  const PackedAsset* Packed;
  const AssetFormat::Read* Read;
  int Priority = 0;

  // The main thread's, once it is done.
  FillAsset Fill;  // serves once
  std::exception_ptr Error;
  Handle<Asset> Made;  // for all who wait for it

  // The queue's.
  std::shared_ptr<AssetContainer> File;
  Stage Reached = Stage::Unopened;
  uint64_t Number = 0;
};

namespace ReadingQueue {
// Its bundle is open, or cannot be: then it is done at once, with that error.
void Add(const std::shared_ptr<AssetReading>& reading, std::shared_ptr<AssetContainer> file, std::exception_ptr error);
void Hurry(AssetReading& reading, int priority);  // somebody more urgent waits for it too
AssetReading::Stage StageOf(const AssetReading& reading);
void Finish(AssetReading& reading);  // of an open bundle; does it here unless a worker has begun
}  // namespace ReadingQueue
