#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Each object stands on one of 32 layers, that cameras, rays and the game choose by.
struct LayerMask {
  uint32_t Bits = ~0u;  // all
  static constexpr LayerMask Of(int layer) { return {uint32_t{1} << layer}; }
  static constexpr LayerMask AllBut(int layer) { return {~Of(layer).Bits}; }
  void SetNames(const std::vector<std::string>& layers);
  std::vector<std::string> Names() const;  // only of layers that have one
  constexpr bool Has(int layer) const { return (Bits >> layer) & 1; }
  constexpr LayerMask operator|(LayerMask other) const { return {Bits | other.Bits}; }
  bool operator==(const LayerMask&) const = default;
};

// Names are the game's: it gives them when it starts.
namespace Layers {
constexpr int Count = 32;
void SetName(int layer, std::string name);
const std::string& Name(int layer);
int Find(std::string_view name);  // -1: none has that name
}  // namespace Layers
