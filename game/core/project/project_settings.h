#pragma once
// The three letters by which stores and telemetry know this game.
#include <string>

namespace VantorProjectSettings {
std::string ProjectShortCode();  // empty without settings
}  // namespace VantorProjectSettings
