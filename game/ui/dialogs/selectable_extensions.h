#pragma once
// For remote controls and keyboards: which button follows in each direction, worked out from where they stand.
#include <vector>

#include "canvas/selectable.h"

enum class SelectableDirection { Up = 0, Down = 1, Left = 2, Right = 3 };

namespace SelectableExtensions {
using Selectables = std::vector<Ref<Selectable>>;
// The nearest one ahead, or none. Inactive ones do not count, nor those that are never selected.
Ref<Selectable> FindNearestSelectable(const Selectable& from, const Selectables& others, SelectableDirection direction);
Ref<Selectable> FindNearestSelectable(const Selectable& from, const Selectables& others);  // in any direction
}  // namespace SelectableExtensions
