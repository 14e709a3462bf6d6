#pragma once
// Where the bytes of a listed bundle come from: a file beside the game, a pack, or a provider of the game, which may
// take its time.
#include <exception>
#include <functional>

#include "assets/provider.h"
#include "assets/stored_asset.h"

namespace BundleOpening {
AssetLocation LocationOf(const StoredBundle& bundle);

// Tells when the bundle's file is open, or that it cannot be: inside the call, unless a provider answers later.
void Open(StoredBundle& bundle, std::function<void(std::exception_ptr error)> answer);
}  // namespace BundleOpening
