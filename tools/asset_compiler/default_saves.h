#pragma once
// Default saves: each arrangement is spawned in its running room, without a window and with a fresh profile, and what
// the room then saves becomes an archive. The same arrangement gives the same bytes.
#include <string>
#include <vector>

#include "authored/mistakes.h"
#include "tools/asset_compiler/compile_cache.h"

namespace DefaultSaves {
bool AreNeeded(const std::vector<CompiledFile>& files);  // there is an arrangement among them

// "rooms/kitchen.arrangement.json" becomes `generated`/rooms/kitchen.tar; other files there go. `data` has the packed
// files. Runs sessions of its own.
void Export(const std::vector<CompiledFile>& files, const std::string& data, const std::string& generated,
            Mistakes& mistakes);
}  // namespace DefaultSaves
