/*
 * Keeps the grown-ups' switches in the SaveManager and passes them on to the audio managers.
 * Getters and setters go through Load and Save with a key, which read or write the value and then
 * tell the listeners. The Load without arguments is for the start: it moves values from old names,
 * then applies the music, sound and voiceover switches. The keys must be set before it runs.
 */
#include "game/grownups/settings/user_preferences.h"

#include "data/preferences.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/core/services/zezozeda.h"
#include "game/persistence/saves/save_manager.h"
#include "loop/session.h"
#include "object/type.h"

namespace UserPreferences {
// While one of these is empty, Save refuses it with an error and TransferValue leaves the old
// value where it is.
std::string MobileDataEnabledKey, MusicEnabledKey, SoundEffectsEnabledKey, VoiceoversEnabledKey;
Event<const std::string&, const Value&> PreferenceSaved, PreferenceLoaded;
Event<const std::string&> PreferenceDeleted;

namespace {
constexpr const char *Tag = "VantorSettings", *AdvertisementsKey = "AdvertisementPromoKey";

// Keys and listeners live as long as the program, so a new session would otherwise inherit those
// of the last.
const SessionReset s_preferencesReset([] {
  for (std::string* key : {&MobileDataEnabledKey, &MusicEnabledKey, &SoundEffectsEnabledKey, &VoiceoversEnabledKey})
    key->clear();
  PreferenceSaved.Clear();
  PreferenceLoaded.Clear();
  PreferenceDeleted.Clear();
});

bool IsOn(const std::string& key, bool defaultValue) {
  const Value value = Load(key, defaultValue);
  // Load reads by the kind of its default, so the bool passed in is what makes the result a bool.
  return *value.Get<bool>();
}

// From the names of an earlier version.
void TransferValue(const char* fromKey, const std::string& toKey, bool defaultValue) {
  // Nothing under the old name means nothing to move, so a later choice is not overwritten. Saving
  // comes before deleting, so that the value is always held under one name or the other.
  if (toKey.empty() || Preferences::Find(fromKey).IsNone()) return;
  Save(toKey, IsOn(fromKey, defaultValue));
  Delete(fromKey);
}
}  // namespace

bool MusicEnabled() { return IsOn(MusicEnabledKey, true); }
bool SoundEffectsEnabled() { return IsOn(SoundEffectsEnabledKey, true); }
bool VoiceoversEnabled() { return IsOn(VoiceoversEnabledKey, true); }
bool AdvertisementsEnabled() { return IsOn(AdvertisementsKey, true); }
// The one switch that is off until someone turns it on.
bool MobileDataEnabled() { return IsOn(MobileDataEnabledKey, false); }

// With saveState false the switch takes effect but is not written. The audio manager asks for the
// opposite, whether to mute.
void SetMusicEnabled(bool isEnabled, bool saveState) {
  if (saveState) Save(MusicEnabledKey, isEnabled);
  AudioManager::Instance().MuteMusic(!isEnabled);
}
void SetSoundEffectsEnabled(bool isEnabled, bool saveState) {
  if (saveState) Save(SoundEffectsEnabledKey, isEnabled);
  AudioManager::Instance().MuteSFX(!isEnabled);
}
void SetVoiceoversEnabled(bool isEnabled, bool saveState) {
  if (saveState) Save(VoiceoversEnabledKey, isEnabled);
  AudioManager::Instance().EnableVO(isEnabled);
  // The voiceover manager is not called into being just to be told this.
  if (!VoiceoverManager::IsInstanceNull()) VoiceoverManager::Instance().SetEnabled(isEnabled);
}
void SetAdvertisementsEnabled(bool areEnabled) { Save(AdvertisementsKey, areEnabled); }
void SetMobileDataEnabled(bool isEnabled) { Save(MobileDataEnabledKey, isEnabled); }

// The old names come first, or the getters below would still see defaults. Advertisements are
// written back even when unset; the other three are applied without saving, so a default never
// turns into a stored choice.
void Load() {
  TransferValue("isCellDataEnabled", MobileDataEnabledKey, false);
  TransferValue("isMusicOn", MusicEnabledKey, true);
  TransferValue("isSFXOn", SoundEffectsEnabledKey, true);
  TransferValue("isVOSFXOn", VoiceoversEnabledKey, true);
  SetAdvertisementsEnabled(AdvertisementsEnabled());
  SetMusicEnabled(MusicEnabled(), false);
  SetSoundEffectsEnabled(SoundEffectsEnabled(), false);
  SetVoiceoversEnabled(VoiceoversEnabled(), false);
}

void Save(const std::string& key, const Value& value) {
  if (key.empty()) return Zezozeda::LogError(Tag, "Key is null or empty.");
  if (value.IsNone()) return Zezozeda::LogErrorFormat(Tag, "Value for key \"{0}\" is null.", key);
  SaveManager& saves = SaveManager::Instance();
  // Four kinds can be stored; any other is reported and not written.
  value.Visit([&]<class T>(const T& held) {
    if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, int32_t> || std::is_same_v<T, float> ||
                  std::is_same_v<T, std::string>) {
      saves.Save(key, held);
    } else {
      Zezozeda::LogErrorFormat(Tag, "Unable to save object of type \"{0}\".", Types::Of(typeid(T)).Name());
    }
  });
  PreferenceSaved(key, value);
}

Value Load(const std::string& key, const Value& defaultValue) {
  SaveManager& saves = SaveManager::Instance();
  // The kind of the default chooses what is read. For a kind that cannot be stored, the default
  // itself comes back.
  Value result = defaultValue.Visit([&]<class T>(const T& held) -> Value {
    if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, int32_t> || std::is_same_v<T, float> ||
                  std::is_same_v<T, std::string>) {
      return saves.Load(key, held);
    } else {
      Zezozeda::LogErrorFormat(Tag, "Unable to load object of type \"{0}\".", Types::Of(typeid(T)).Name());
      return defaultValue;
    }
  });
  // Listeners hear of every read, also when the default was used.
  PreferenceLoaded(key, result);
  return result;
}

// Listeners are told even if there was nothing under the key.
void Delete(const std::string& key) {
  SaveManager::Instance().Remove(key);
  PreferenceDeleted(key);
}
}  // namespace UserPreferences
