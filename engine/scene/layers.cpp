#include "scene/layers.h"

#include <algorithm>
#include <array>

#include "object/error.h"
#include "object/type.h"

TYPE(LayerMask, "Vantor.Engine.LayerMask") {
  type.Field("Bits", &LayerMask::Bits);
  type.ShortForm("Layers", &LayerMask::Names, &LayerMask::SetNames);  // "Mask": ["Props", "Floor"]
}

namespace {
auto& Names() {  // the game gives them before main begins
  static std::array<std::string, Layers::Count> names;
  return names;
}
}  // namespace

namespace Layers {
void SetName(int layer, std::string name) {
  if (layer < 0 || layer >= Count) throw RangeError("layer");
  Names()[size_t(layer)] = std::move(name);
}

const std::string& Name(int layer) {
  if (layer < 0 || layer >= Count) throw RangeError("layer");
  return Names()[size_t(layer)];
}

int Find(std::string_view name) {
  const auto found = std::find(Names().begin(), Names().end(), name);
  return name.empty() || found == Names().end() ? -1 : int(found - Names().begin());
}
}  // namespace Layers

void LayerMask::SetNames(const std::vector<std::string>& layers) {
  LayerMask mask{0};
  for (const std::string& name : layers) {
    const int layer = Layers::Find(name);
    if (layer < 0) throw ArgumentError("layers", "There is no layer called \"" + name + '"');
    mask = mask | Of(layer);
  }
  *this = mask;
}

std::vector<std::string> LayerMask::Names() const {
  std::vector<std::string> names;
  for (int layer = 0; layer < Layers::Count; ++layer)
    if (Has(layer) && !Layers::Name(layer).empty()) names.push_back(Layers::Name(layer));
  return names;
}
