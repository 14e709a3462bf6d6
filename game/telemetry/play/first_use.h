#pragma once
// What a child has chosen for the first time, ever. A marker is saved for each choice.
#include <string>

#include "game/telemetry/play/counters.h"

namespace FirstUse {
bool IsNew(const std::string& marker);  // not a second time

// The counter of clothes that dolls like this one have worn; null: there is none for it.
const char* ClothesKey(const std::string& character);
void CountCostume(CustomUserPropertyService& counters, const std::string& character);
}  // namespace FirstUse
