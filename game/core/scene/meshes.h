#pragma once
// Small changes to shapes, and the colours of a picture.
#include <vector>

#include "game/core/values/colors.h"
#include "render/mesh.h"
#include "render/texture.h"

// A copy whose textures are seen as in a mirror, in these channels, 0 to 7.
Handle<Mesh> MirrorU(const Mesh& mesh, int startChannel = 0, int endChannel = 0);
void SetVertexColors(Mesh& mesh, const Color& value);

// Every colour that a texture shows, once. It must be readable.
std::vector<Color32> GetPalette32(const Texture& texture, int mipLevel = 0);
std::vector<Color> GetPalette(const Texture& texture, int mipLevel = 0);
