#pragma once
// CharacterScaleMap: how dolls that are built larger or smaller than all others stand before their wardrobe, by their
// id.
//
//   "ScaleMap": { "LocalPositions": { "Giant": [0, -0.1, 0.2] }, "LocalScales": { "Giant": [0.8, 0.8, 0.8] } }
#include <optional>

#include "game/core/values/dictionaries.h"
#include "object/described.h"
#include "object/maths.h"

class CharacterScaleMap {
 public:
  std::optional<Vec3> TryGetLocalPosition(const std::string& characterID) const {
    return Find(_positions, characterID);
  }
  std::optional<Vec3> TryGetLocalScale(const std::string& characterID) const { return Find(_scales, characterID); }

 private:
  DESCRIBED;
  static std::optional<Vec3> Find(const StringDictionary<Vec3>& table, const std::string& characterID) {
    if (characterID.empty()) throw ArgumentError("characterID");
    const Vec3* found = table.Find(characterID);
    return found ? std::optional(*found) : std::nullopt;
  }
  StringDictionary<Vec3> _positions, _scales;
};
