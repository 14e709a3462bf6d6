#pragma once
// For the asset compiler's kinds that make materials.
#include <cstdint>
#include <string>

#include "assets/asset.h"

class Shader;
class SourceFile;

// The source of that path. Empty if there is none, or if its head has a mistake; that has been told then.
Handle<Shader> ReadShader(SourceFile& file, const std::string& path);

// With a bit for each keyword that is on; once in a run. What the device refuses is told at the shader's own line.
void CompileKeywords(SourceFile& file, Shader& shader, uint32_t keywords);
