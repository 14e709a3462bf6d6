#pragma once
// Numbers about the last complete frame, for developers. Each area adds its own.
//
//   Counters::Add("Draw Calls Count", [] { return double(s_draws); });
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace Counters {
void Add(std::string name,
         std::function<double()> measure);               // asked once at the end of each frame that anybody watches
std::optional<double> LastFrame(std::string_view name);  // none: there is no such counter
void EndFrame();                                         // for the renderer
}  // namespace Counters
