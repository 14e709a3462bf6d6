#pragma once
// The pictures of dolls that the game has taken, one of each in what it wears now. They are records, like outfits.
//
//   CharacterIconUtilities::KeepIcon(doll->ID(), studio->CaptureIcon(...)).Completed().Add(this, &Tray::ShowIcons);
#include <string>
#include <vector>

#include "loop/request.h"
#include "render/texture.h"

struct CapturedIcon;

namespace CharacterIconUtilities {
// When it ends, whoever asks finds the new picture, and the next commit takes it to disk.
Request<> KeepIcon(const std::string& characterId, const CapturedIcon& icon);
// The same for files that Pictures::Encode has made already: for whoever keeps more at once.
void PutIcon(const std::string& characterId, const Bytes& picture, const Bytes& outline);  // no bytes: there is none

std::vector<std::string> RecordsOf(const std::string& characterId);  // their names
bool IconExists(const std::string& characterId);
// Empty if none has been taken, or if it cannot be read.
Request<Handle<Texture>> GetIconTexture(const std::string& characterId);
Request<Handle<Texture>> GetIconOutlineTexture(const std::string& characterId);  // one channel
}  // namespace CharacterIconUtilities
