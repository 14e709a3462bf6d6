#include "game/characters/icons/character_icon_utilities.h"

#include "data/files.h"
#include "game/core/scene/images.h"

std::string CharacterIconUtilities::IconDataPath() {
  return Files::JoinInside(Files::Path(Folder::Persistent), "Icons/Characters");
}

Handle<Texture> CharacterIconUtilities::GetIconTexture(const std::string& characterId) {
  return ImageManager::LoadTextureFromDisk(IconDataPath(), characterId + std::string(FileExtension));
}

Handle<Texture> CharacterIconUtilities::GetIconOutlineTexture(const std::string& characterId) {
  return ImageManager::LoadTextureFromDisk(IconDataPath(),
                                           characterId + std::string(OutlineExtension) + std::string(FileExtension));
}
