#pragma once
// ClipFinder: the sounds that code names by a short path. They stand in a folder of their kind, one for each language
// if they are localized, or at the path itself.
#include <string>
#include <string_view>
#include <vector>

#include "audio/audio_clip.h"

namespace ClipFinder {
inline constexpr std::string_view DefaultSFXPath = "Audio/SFX/", DefaultVOPath = "Audio/VO/",
                                  DefaultMusicPath = "Audio/Music/";

// Empty if there is none. A localized sound is looked for in the present language first, then in those that stand in
// for it; `language`, if one is given, goes before them.
Handle<AudioClip> Find(std::string_view folder, std::string_view path, bool isLocalized = false,
                       std::string_view language = {});
std::vector<std::string> Languages(std::string_view language = {});  // in that order
}  // namespace ClipFinder
