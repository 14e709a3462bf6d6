#pragma once
// What draws, in its own words.
#include <string>

namespace GraphicsDevice {
std::string Name();     // "llvmpipe (LLVM 15.0.6, 256 bits)"
std::string Vendor();   // "Mesa"
std::string Version();  // "OpenGL ES 3.2 Mesa 22.3.6"
std::string Shaders();  // their language: "OpenGL ES GLSL ES 3.20"
}  // namespace GraphicsDevice
