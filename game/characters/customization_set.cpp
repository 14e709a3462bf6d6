#include "game/characters/customization_set.h"

void CustomizationSet::SetCustomizationGuids(const std::optional<std::vector<CustomizationData>>& pieces) {
  _pieces.clear();
  if (!pieces) return;
  for (const CustomizationData& piece : *pieces)
    if (piece.AssetGuid && !piece.AssetGuid->empty()) _pieces.push_back(piece);
}
