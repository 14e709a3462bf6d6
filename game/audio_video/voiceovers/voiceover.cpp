#include "game/audio_video/voiceovers/voiceover.h"

#include <algorithm>

#include "assets/assets.h"
#include "data/text.h"
#include "game/audio_video/manager/clip_finder.h"
#include "game/content/loading/sync_asset_loader.h"
#include "game/core/values/letter_case.h"
#include "object/log.h"
#include "object/random.h"
#include "object/type.h"

TYPE(VoiceoverInterruptPriority, "Vantor.Audio.VoiceoverInterruptPriority") {
  type.Member("VeryLow", VoiceoverInterruptPriority::VeryLow);
  type.Member("Low", VoiceoverInterruptPriority::Low);
  type.Member("Medium", VoiceoverInterruptPriority::Medium);
  type.Member("High", VoiceoverInterruptPriority::High);
  type.Member("VeryHigh", VoiceoverInterruptPriority::VeryHigh);
}
TYPE(VoiceoverResource, "Vantor.Audio.VoiceoverResource") {
  type.Base<Asset>();
  type.Field("DelayDuration", &VoiceoverResource::DelayDuration).NonNegative();
  type.Field("DisableDuration", &VoiceoverResource::DisableDuration).NonNegative();
  type.Field("PostPlaybackDelayDuration", &VoiceoverResource::PostPlaybackDelayDuration).NonNegative();
  type.Field("PlaybackDuration", &VoiceoverResource::PlaybackDuration).NonNegative();
  type.Field("IsForced", &VoiceoverResource::IsForced);
  type.Field("IsQueueable", &VoiceoverResource::IsQueueable);
  type.Field("Priority", &VoiceoverResource::Priority);
}
TYPE(Voiceover, "Vantor.Audio.Voiceover") {
  type.Base<VoiceoverResource>();
  type.Field("AudioClipName", &Voiceover::_audioClipName);
  type.Field("IsLocalized", &Voiceover::_isLocalized);
}
TYPE(AddressedVoiceover, "Vantor.Audio.AddressedVoiceover") {
  type.Base<Voiceover>();
  type.Field("AudioClip", &AddressedVoiceover::_audioClip);
}
TYPE(TimedAddressedVoiceover, "Vantor.Audio.TimedAddressedVoiceover") {
  type.Base<AddressedVoiceover>();
  type.Field("Duration", &TimedAddressedVoiceover::Duration).NonNegative();
}
TYPE(VoiceoverResourceCollection, "Vantor.Audio.VoiceoverResourceCollection") {
  type.Base<VoiceoverResource>();
  type.Field("Voiceovers", &VoiceoverResourceCollection::Voiceovers);
}
TYPE(VoiceoverSequence, "Vantor.Audio.VoiceoverSequence") {
  type.Base<VoiceoverResourceCollection>();
  type.Field("IsLooping", &VoiceoverSequence::IsLooping);
}
TYPE(RandomVoiceoverMode, "Vantor.Audio.RandomVoiceoverMode") {
  type.Member("Exhaustive", RandomVoiceoverMode::Exhaustive);
  type.Member("PreviousExcluded", RandomVoiceoverMode::PreviousExcluded);
  type.Member("PreviousIncluded", RandomVoiceoverMode::PreviousIncluded);
}
TYPE(DisableDurationMode, "Vantor.Audio.RandomVoiceover.DisableDurationMode") {
  type.Member("All", DisableDurationMode::All);
  type.Member("Individual", DisableDurationMode::Individual);
}
TYPE(RandomVoiceover, "Vantor.Audio.RandomVoiceover") {
  type.Base<VoiceoverResourceCollection>();
  type.Field("RandomMode", &RandomVoiceover::RandomMode);
  type.Field("DisableMode", &RandomVoiceover::DisableMode);
}

static bool AreEqual(const Handle<VoiceoverResource>& a, const Handle<VoiceoverResource>& b) {
  return a && b ? a->Equals(*b) : !a && !b;
}

bool VoiceoverResource::Equals(const VoiceoverResource& other) const {
  return Name() == other.Name() && DelayDuration == other.DelayDuration && DisableDuration == other.DisableDuration &&
         IsQueueable == other.IsQueueable && Priority == other.Priority;
}

Handle<AudioClip> Voiceover::FindClip(std::string_view locale) {
  return ClipFinder::Find(ClipFinder::DefaultVOPath, ClipName(), _isLocalized, locale);
}

bool Voiceover::Equals(const VoiceoverResource& other) const {
  const auto* voiceover = dynamic_cast<const Voiceover*>(&other);
  return voiceover && VoiceoverResource::Equals(other) && _isLocalized == voiceover->_isLocalized;
}

std::string AddressedVoiceover::KeyFor(std::string_view locale) const {
  std::vector<std::string> keys;
  if (IsLocalized()) keys = AddressedAudioClip::LocalizedKeys(ClipName(), locale);
  if (_audioClip.HasKey()) keys.push_back(*_audioClip.Text());
  keys.push_back(std::string(ClipFinder::DefaultVOPath) + ClipName());
  return AddressedAudioClip::FindKey(keys);
}

void AddressedVoiceover::Prepare(std::string_view locale) {
  if (const std::string key = KeyFor(locale); !key.empty()) _coming = Assets::Load<AudioClip>(key);
}

Handle<AudioClip> AddressedVoiceover::FindClip(std::string_view locale) {
  if (!SyncAssetLoader::Ready()) return nullptr;
  if (!_voice.Load(KeyFor(locale))) Log::Warning("Voiceover " + Name() + " not found");
  return _voice.Audio();
}

std::string AddressedVoiceover::ConvertLegacyLocaleID(std::string_view id) {
  if (Compare(id, "ES_LA", TextOrder::IgnoreCase) == 0) return "es-419";
  if (Compare(id, "PT_BR", TextOrder::IgnoreCase) == 0) return "pt";
  std::string converted = ToLowerInvariant(id);
  std::ranges::replace(converted, '_', '-');
  return converted;
}

void AddressedVoiceover::Release() {
  std::exchange(_coming, {}).Release();
  _voice.Unload();
}

bool VoiceoverResourceCollection::Means(const VoiceoverResource& line) const {
  return Equals(line) ||
         std::any_of(Voiceovers.begin(), Voiceovers.end(),
                     [&](const Handle<VoiceoverResource>& member) { return member && member->Means(line); });
}

bool VoiceoverResourceCollection::Equals(const VoiceoverResource& other) const {
  const auto* collection = dynamic_cast<const VoiceoverResourceCollection*>(&other);
  return collection && VoiceoverResource::Equals(other) &&
         std::equal(Voiceovers.begin(), Voiceovers.end(), collection->Voiceovers.begin(), collection->Voiceovers.end(),
                    &AreEqual);
}

Handle<VoiceoverResource> VoiceoverSequence::At(int index) const {
  const int count = int(Voiceovers.size());
  if (count == 0 || (index >= count && !IsLooping)) return nullptr;
  return Voiceovers[size_t(index % count)];
}

Handle<VoiceoverResource> VoiceoverSequence::Current() const {
  const bool isThere = _currentIndex >= 0 && _currentIndex < int(Voiceovers.size());
  return isThere ? Voiceovers[size_t(_currentIndex)] : nullptr;
}

void VoiceoverSequence::SetCurrent(const VoiceoverResource& line) {
  const auto found =
      std::ranges::find_if(Voiceovers, [&](const auto& member) { return member && member->Equals(line); });
  if (found != Voiceovers.end()) _currentIndex = int(found - Voiceovers.begin());
}

void VoiceoverSequence::SetCurrentIndex(int index) {
  if (index >= 0 && index < int(Voiceovers.size())) _currentIndex = index;
}

bool VoiceoverSequence::IsCurrentFirst() const { return AreEqual(Current(), First()); }
bool VoiceoverSequence::IsCurrentLast() const { return AreEqual(Current(), Last()); }

Handle<VoiceoverResource> VoiceoverSequence::Next() {
  const int count = int(Voiceovers.size());
  if (_currentIndex >= count) return nullptr;
  ++_currentIndex;
  if (IsLooping) _currentIndex %= count;
  return Current();
}

Handle<VoiceoverResource> VoiceoverSequence::Previous() {
  if (Voiceovers.empty() || _currentIndex < 0) return nullptr;
  if (IsLooping && _currentIndex == 0) _currentIndex = int(Voiceovers.size());
  --_currentIndex;
  return Current();
}

Handle<AudioClip> VoiceoverSequence::FindClip(std::string_view locale) {
  const Handle<VoiceoverResource> first = At(0);
  return first ? first->FindClip(locale) : nullptr;
}

void VoiceoverSequence::Prepare(std::string_view locale) {
  for (const Handle<VoiceoverResource>& line : Voiceovers)
    if (line) line->Prepare(locale);
}

void VoiceoverSequence::Release() {
  for (const Handle<VoiceoverResource>& line : Voiceovers)
    if (line) line->Release();
}

bool VoiceoverSequence::Equals(const VoiceoverResource& other) const {
  const auto* sequence = dynamic_cast<const VoiceoverSequence*>(&other);
  return sequence && VoiceoverResourceCollection::Equals(other) && IsLooping == sequence->IsLooping;
}

Handle<VoiceoverResource> RandomVoiceover::Next() {
  _previousVoiceover = _currentVoiceover;
  if (Voiceovers.size() == 1) return _currentVoiceover = Voiceovers.front();
  const auto leaveOutPrevious = [&] {
    std::erase_if(_randomPool, [&](const auto& line) { return AreEqual(line, _previousVoiceover); });
  };
  if (RandomMode != RandomVoiceoverMode::PreviousIncluded) leaveOutPrevious();
  if (_randomPool.empty() && RandomMode == RandomVoiceoverMode::PreviousExcluded) {
    _randomPool = Voiceovers;
    leaveOutPrevious();
  }
  if (_randomPool.empty()) return nullptr;
  return _currentVoiceover = _randomPool[size_t(Random::Range(0, int(_randomPool.size())))];
}

void RandomVoiceover::Reset() {
  _randomPool = Voiceovers;
  _currentVoiceover = _previousVoiceover = nullptr;
}

Handle<AudioClip> RandomVoiceover::FindClip(std::string_view locale) {
  if (!_currentVoiceover) Next();
  return _currentVoiceover ? _currentVoiceover->FindClip(locale) : nullptr;
}

bool RandomVoiceover::Equals(const VoiceoverResource& other) const {
  const auto* random = dynamic_cast<const RandomVoiceover*>(&other);
  return random && VoiceoverResourceCollection::Equals(other) && RandomMode == random->RandomMode &&
         DisableMode == random->DisableMode;
}
