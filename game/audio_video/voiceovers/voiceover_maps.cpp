#include "game/audio_video/voiceovers/voiceover_maps.h"

#include "data/text.h"
#include "object/type.h"

bool detail::AreSame(const Tag& a, const Tag& b) {
  return a == b || Compare(a.Value(), b.Value(), TextOrder::IgnoreCase) == 0;
}

TYPE(VoiceoverMapAsset<Tag>::Entry, "Vantor.Audio.TagVoiceoverMapAsset.Entry") {
  type.Field("Key", &VoiceoverMapAsset<Tag>::Entry::Key);
  type.Field("Value", &VoiceoverMapAsset<Tag>::Entry::Value);
}
TYPE(VoiceoverMapAsset<int32_t>::Entry, "Vantor.Audio.IntVoiceoverMapAsset.Entry") {
  type.Field("Key", &VoiceoverMapAsset<int32_t>::Entry::Key);
  type.Field("Value", &VoiceoverMapAsset<int32_t>::Entry::Value);
}
TYPE(TagVoiceoverMapAsset, "Vantor.Audio.TagVoiceoverMapAsset") {
  type.Base<Asset>();
  type.Field("Entries", &TagVoiceoverMapAsset::_entries);
}
TYPE(IntVoiceoverMapAsset, "Vantor.Audio.IntVoiceoverMapAsset") {
  type.Base<Asset>();
  type.Field("Entries", &IntVoiceoverMapAsset::_entries);
}
