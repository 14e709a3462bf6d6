#pragma once
// What a doll wears, as its outfit file holds it.
#include <optional>
#include <vector>

#include "game/serialization/records/characters.h"

class CustomizationSet {
 public:
  // One entry for each piece, in the order in which they were put on. A piece needs an asset to be named.
  std::vector<CustomizationData> CustomizationGuids() const { return _pieces; }
  void SetCustomizationGuids(const std::optional<std::vector<CustomizationData>>& pieces);

 private:
  std::vector<CustomizationData> _pieces;
};
