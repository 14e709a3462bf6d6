#pragma once
// UserPreferences: what grown-ups have chosen for the whole game. A change is saved, and heard at once.
//
//   UserPreferences::SetMusicEnabled(false);
#include <string>

#include "object/event.h"
#include "object/value.h"

namespace UserPreferences {
bool MusicEnabled();
bool SoundEffectsEnabled();
bool VoiceoversEnabled();
bool AdvertisementsEnabled();
bool MobileDataEnabled();  // false, unlike the others, until somebody switches it on
void SetMusicEnabled(bool isEnabled, bool saveState = true);
void SetSoundEffectsEnabled(bool isEnabled, bool saveState = true);
void SetVoiceoversEnabled(bool isEnabled, bool saveState = true);
void SetAdvertisementsEnabled(bool areEnabled);
void SetMobileDataEnabled(bool isEnabled);

void Load();  // applies what is saved; at the start, and when the cloud has brought other values

// Under which names they are saved: the settings configuration says it.
extern std::string MobileDataEnabledKey, MusicEnabledKey, SoundEffectsEnabledKey, VoiceoversEnabledKey;

// The store below: a bool, int32_t, float or text by any name.
void Save(const std::string& key, const Value& value);
Value Load(const std::string& key, const Value& defaultValue);
void Delete(const std::string& key);
extern Event<const std::string&, const Value&> PreferenceSaved, PreferenceLoaded;
extern Event<const std::string&> PreferenceDeleted;
}  // namespace UserPreferences
