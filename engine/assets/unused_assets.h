#pragma once
// Finds assets that nobody needs, by the handles in described fields: those that only Packaged keeps, and those that
// hold each other in a circle, which never lose their last holder.
#include <unordered_set>
#include <vector>

#include "assets/asset.h"

namespace UnusedAssets {
// `kept`: by Packaged, which does not count as a need.
std::vector<Handle<Asset>> Find(const std::unordered_set<const Asset*>& kept);
void Free(const std::vector<Handle<Asset>>& unused);  // belongs into a destruction step
}  // namespace UnusedAssets
