/*
 * Decides whether a voice-over line may be spoken now, and hands it to VoiceoverManager if so. A
 * request first has to get past the state of the manager and the peace after the last line, then
 * the line's own cooldown; only then does it count as a trigger and is held against the count,
 * lifetime and region rules. Counts live in one map under the line's name, so components and
 * static callers share them. The start hook has to run before the first request: it empties that
 * map and begins to listen for lines that end.
 */
#include "game/audio_video/voiceovers/voiceover_player.h"

#include <algorithm>
#include <limits>
#include <map>

#include "audio/audio.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/core/services/core_services.h"
#include "game/interaction/regions/stage_regions.h"
#include "game/persistence/saves/save_manager.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/random.h"

using TriggerSetup = VoiceoverPlayer::TriggerSetup;

TYPE(TriggerSetup, "Vantor.Audio.VoiceoverPlayer.TriggerSetup") {
  type.Field("PlayEveryTrigger", &TriggerSetup::PlayEveryTrigger);
  type.Field("PlayOnSpecificCount", &TriggerSetup::PlayOnSpecificCount);
  type.Field("PlayOnceEveryXTimes", &TriggerSetup::PlayOnceEveryXTimes);
  type.Field("TriggerPerStageLoad", &TriggerSetup::TriggerPerStageLoad);
  type.Field("MaxTriggerPerStageLoad", &TriggerSetup::MaxTriggerPerStageLoad);
  type.Field("TriggerPerSession", &TriggerSetup::TriggerPerSession);
  type.Field("MaxTriggerPerSession", &TriggerSetup::MaxTriggerPerSession);
  type.Field("PlayOncePerLifetime", &TriggerSetup::PlayOncePerLifetime);
  type.Field("TriggerCooldown", &TriggerSetup::TriggerCooldown);
  type.Field("IgnoreGlobalCooldown", &TriggerSetup::IgnoreGlobalCooldown);
  type.Field("RoomRestrictions", &TriggerSetup::RoomRestrictions);
  type.Field("SubRegionRestrictions", &TriggerSetup::SubRegionRestrictions);
}
TYPE(VoiceoverPlayer, "Vantor.Audio.VoiceoverPlayer") {
  type.Base<Component>();
  type.Field("Voiceover", &VoiceoverPlayer::_voiceover);
  type.Field("StopOnDisable", &VoiceoverPlayer::_stopOnDisable);
  type.Field("TriggerSetup", &VoiceoverPlayer::_triggerSetup);
  type.Field("Fallback", &VoiceoverPlayer::_fallback);
  // Play has overloads, so the cast picks the one without arguments, which a wire can call.
  type.Method("Play", static_cast<void (VoiceoverPlayer::*)()>(&VoiceoverPlayer::Play));
}
TYPE(VoiceoverPlayerStageMonitor, "Vantor.Audio.VoiceoverPlayerStageMonitor") { type.Base<Component>(); }

namespace {
struct SharedTriggerData {
  int TriggerCount = 0;           // in this run
  int TriggerCountStageLoad = 0;  // in this visit
  // Time::Now() of the last trigger that was followed; 0 stands for none yet, and Play skips the
  // cooldown then.
  float LastTriggerTimestamp = 0;
};
std::map<std::string, SharedTriggerData> s_triggerSharedDatas;  // by the line's name

// When the last line ended that was heard.
struct EndTimeKeeper : Object {
  double LastEndTime;
  void OnEnded(const ManagedVoiceover& voiceover) {
    // An ignored line was not heard, so it starts no peace.
    if (!voiceover.IsIgnored()) LastEndTime = Audio::Now();
  }
} s_endTime;

const StartHook s_start("Voice-over rules", StartHook::BeforeFirstScene, [] {
  s_triggerSharedDatas.clear();
  // So far back that HasPeacePassed holds until a first line has ended.
  s_endTime.LastEndTime = std::numeric_limits<double>::lowest();
  VoiceoverManager::VoiceoverEnded.Add(&s_endTime, &EndTimeKeeper::OnEnded);
});

// Only tells of the setup in the log; IsTurnOf applies the rules all the same.
void CheckSetup(const TriggerSetup& setup) {
  if (setup.PlayEveryTrigger || (!setup.TriggerPerStageLoad && !setup.TriggerPerSession)) return;
  Log::Error(
      "Trigger setup invalid. TriggerPerStageLoad or TriggerPerSession without PlayEveryTrigger is currently "
      "unsupported");
  if (setup.TriggerPerStageLoad && setup.PlayOnSpecificCount > 0)
    Log::Error("Trigger setup invalid. PlayOnSpecificCount and TriggerPerStageLoad is currently unsupported");
}

// Of those rules for which the trigger counts, whether it is followed or not.
bool IsTurnOf(const std::string& line, const TriggerSetup& setup, const SharedTriggerData& counts) {
  CheckSetup(setup);
  // These caps count triggers, not spoken lines, so refused ones use them up too.
  if (setup.TriggerPerSession && counts.TriggerCount >= setup.MaxTriggerPerSession) return false;
  if (setup.TriggerPerStageLoad && counts.TriggerCountStageLoad >= setup.MaxTriggerPerStageLoad) return false;
  if (!setup.PlayEveryTrigger) {
    // TriggerCount holds the triggers before this one: for 3, the line is spoken when it is 2.
    if (setup.PlayOnSpecificCount >= 1 && counts.TriggerCount + 1 != setup.PlayOnSpecificCount) return false;
    // With 3, counts 0, 3 and 6 pass, which are the first, fourth and seventh trigger.
    if (setup.PlayOnceEveryXTimes > 1 && counts.TriggerCount % setup.PlayOnceEveryXTimes != 0) return false;
  }
  if (setup.PlayOncePerLifetime && SaveManager::Instance().Load(line, 0) > 0) return false;
  return VoiceoverPlayerStageMonitor::IsInValidRegion(setup);
}

bool IsAmong(const Tag& region, const std::vector<Tag>& allowed) {
  return std::find(allowed.begin(), allowed.end(), region) != allowed.end();
}
}  // namespace

bool VoiceoverPlayer::HasPeacePassed() { return Audio::Now() >= s_endTime.LastEndTime + GlobalVOCooldown; }

bool VoiceoverPlayer::Play(const TriggerSetup& setup, const Handle<VoiceoverResource>& line) {
  if (!line || VoiceoverManager::IsInstanceNull()) return false;
  VoiceoverManager& manager = VoiceoverManager::Instance();
  if (manager.IsPlaying() && !line->IsQueueable) return false;
  if (!setup.IgnoreGlobalCooldown && !HasPeacePassed()) return false;

  const std::string& name = line->Name();
  SharedTriggerData& counts = s_triggerSharedDatas[name];
  // A trigger within the cooldown is not counted, just as those refused above are not. The default
  // of -1 switches the cooldown off, since now does not lie before the last time less one second.
  if (counts.LastTriggerTimestamp > 0 && Time::Now() < counts.LastTriggerTimestamp + setup.TriggerCooldown)
    return false;
  // Judged before the counts go up, since IsTurnOf expects only the earlier triggers in them. They
  // go up after a refusal too, or a third trigger would never come.
  const bool isItsTurn = IsTurnOf(name, setup, counts);
  ++counts.TriggerCount;
  ++counts.TriggerCountStageLoad;
  if (!isItsTurn) return false;
  counts.LastTriggerTimestamp = Time::Now();
  manager.Play(line);
  if (setup.PlayOncePerLifetime) SaveManager::Instance().Save(name, 1);
  return true;
}

// TriggerCount and the time of the last trigger stay, so the rules for a run and the cooldown go
// on into the next visit.
void VoiceoverPlayer::ClearStageLoadTriggerCounts() {
  for (auto& [name, counts] : s_triggerSharedDatas) counts.TriggerCountStageLoad = 0;
}

void VoiceoverPlayer::Play() {
  if (!_didStart || !IsActiveAndEnabled()) return;
  // While the manager still holds this line, a further trigger does nothing; otherwise its refusal
  // would bring in the fallback.
  const bool isBusy =
      _voiceover && !VoiceoverManager::IsInstanceNull() && VoiceoverManager::Instance().Holds(*_voiceover);
  if (!isBusy && !Play(_triggerSetup, _voiceover) && _fallback) _fallback->Play();
}

void VoiceoverPlayer::OnDisabled() {
  if (_stopOnDisable && _voiceover && !VoiceoverManager::IsInstanceNull())
    VoiceoverManager::Instance().Stop(*_voiceover);
}

Handle<AddressedVoiceover> VoiceoverIntegrationUtilities::PlayRandomVO(
    const std::vector<Handle<AddressedVoiceover>>& lines, bool bypassVOPlayer) {
  if (lines.empty()) return nullptr;
  Handle<AddressedVoiceover> line = lines[size_t(Random::Range(0, int(lines.size())))];
  if (!bypassVOPlayer) VoiceoverPlayer::Play(TriggerSetup(), line);
  return line;
}

// Without the StageRegions service a restricted line is refused, an unrestricted one is not.
bool VoiceoverPlayerStageMonitor::IsInValidRoom(const TriggerSetup& setup) {
  if (setup.RoomRestrictions.empty()) return true;
  const auto regions = CoreServices::Get<StageRegions>();
  return regions && IsAmong(regions->ActiveRoom(), setup.RoomRestrictions);
}

bool VoiceoverPlayerStageMonitor::IsInValidSubRegion(const TriggerSetup& setup) {
  if (setup.SubRegionRestrictions.empty()) return true;
  const auto regions = CoreServices::Get<StageRegions>();
  return regions && IsAmong(regions->ActiveSubregion(), setup.SubRegionRestrictions);
}
