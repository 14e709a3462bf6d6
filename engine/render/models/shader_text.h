#pragma once
// The GLSL that the engine puts around every Surface function.
#include <string_view>

namespace ShaderText {
extern const std::string_view Common;    // what both stages know, and the light
extern const std::string_view Vertex;    // the one place where positions come from
extern const std::string_view Fragment;  // what Surface functions see
extern const std::string_view FragmentMain;
}  // namespace ShaderText
