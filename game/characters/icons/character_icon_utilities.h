#pragma once
// The pictures of dolls that the game has taken, one of each in what it wears now.
#include <string>
#include <string_view>

#include "render/texture.h"

namespace CharacterIconUtilities {
constexpr std::string_view FileExtension = ".png", OutlineExtension = "Outline";

std::string IconDataPath();  // the folder
// Empty if none has been taken, or if it cannot be read.
Handle<Texture> GetIconTexture(const std::string& characterId);
Handle<Texture> GetIconOutlineTexture(const std::string& characterId);  // one channel
}  // namespace CharacterIconUtilities
