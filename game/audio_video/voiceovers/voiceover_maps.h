#pragma once
// Lines looked up by what they are about.
//
//   { "type": "TagVoiceoverMapAsset",
//     "Entries": [{ "Key": "SubRegionFridge", "Value": "Voiceovers/NarratorFridge" }, ...] }
//
//   VoiceoverPlayer::Play(_triggerSetup, _inactivityVOs->Find(regions->ActiveSubregion()));
#include "game/audio_video/voiceovers/voiceover.h"
#include "game/scene/tags/tag.h"

// Furniture that is told apart only when somebody speaks of it.
TAG_SET(SpokenOfTags, CozyTable, DanceFloor, FlowerChair, Piano, Sofa, Workbench);

namespace detail {
inline bool AreSame(int32_t a, int32_t b) { return a == b; }
bool AreSame(const Tag& a, const Tag& b);  // in any letter case
}  // namespace detail

template <class K>
class VoiceoverMapAsset : public Asset {
 public:
  struct Entry {
    K Key{};
    Handle<VoiceoverResource> Value;
  };
  const std::vector<Entry>& Entries() const { return _entries; }
  Handle<VoiceoverResource> Find(const K& key) const {  // the first; empty if there is none
    for (const Entry& entry : _entries)
      if (detail::AreSame(entry.Key, key)) return entry.Value;
    return nullptr;
  }
  bool Contains(const VoiceoverResource& line) const {  // also as one of a collection
    for (const Entry& entry : _entries)
      if (entry.Value && entry.Value->Means(line)) return true;
    return false;
  }

 protected:
  std::vector<Entry> _entries;
};

class TagVoiceoverMapAsset : public VoiceoverMapAsset<Tag> {
  DESCRIBED;
};
class IntVoiceoverMapAsset : public VoiceoverMapAsset<int32_t> {
  DESCRIBED;
};
