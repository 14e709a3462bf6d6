#pragma once
// AddressedAudioClip: a voice by key, loaded while somebody needs it.
//
//   _voice.Load(AddressedAudioClip::FindKey({"Audio/VO/de/Hello", "Audio/VO/Hello"}));
//   source->SetClip(_voice.Audio());
//   _voice.Unload();                                     // once it has been heard
#include <string>
#include <string_view>
#include <vector>

#include "audio/audio_clip.h"

class AddressedAudioClip {
 public:
  AddressedAudioClip() = default;
  AddressedAudioClip(const AddressedAudioClip&) = delete;
  ~AddressedAudioClip() { Unload(); }

  // One for each language: `language`, if one is given, then the present one and those that stand in for it.
  static std::vector<std::string> LocalizedKeys(std::string_view name, std::string_view language = {});
  static std::string FindKey(const std::vector<std::string>& keys);  // the first that there is; empty if there is none

  bool Load(const std::string& key);  // false, without a word, if there is none: it stays as it was
  void Unload();

  const Handle<AudioClip>& Audio() const { return _clip; }

 private:
  std::string _path;
  Handle<AudioClip> _clip;  // stays, whoever else releases the key
};
