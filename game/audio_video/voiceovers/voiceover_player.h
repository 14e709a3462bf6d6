#pragma once
// VoiceoverPlayer: asks the narrator for a line, unless a rule says that it would be too much: not after every pour, no
// more than twice a visit, only in the kitchen.
//
//   "VoiceoverPlayer": { "Voiceover": "Voiceovers/NarratorPoured",
//                        "TriggerSetup": { "PlayEveryTrigger": false, "PlayOnceEveryXTimes": 3 } }
//   "wire": [{ "on": "CoffeeMachineVoiceoverHandler.Poured", "call": "VoiceoverPlayer.Play" }]
//
//   VoiceoverPlayer::Play(_triggerSetup, line);      // the same rules without a component; false: not now
//
// Counts belong to the line: all who ask for it count together. Within five seconds of another line there is peace.
#include <string>
#include <vector>

#include "game/audio_video/voiceovers/voiceover.h"
#include "game/scene/tags/tag.h"
#include "scene/component.h"

class VoiceoverPlayer : public Component {
  DESCRIBED;

 public:
  struct TriggerSetup {
    // Each time; or else only the one with this number, from 1 on; or else one of X, beginning with the first.
    bool PlayEveryTrigger = true;
    int32_t PlayOnSpecificCount = -1, PlayOnceEveryXTimes = -1;
    // So often in one visit, and in one run.
    bool TriggerPerStageLoad = false;
    int32_t MaxTriggerPerStageLoad = -1;
    bool TriggerPerSession = false;
    int32_t MaxTriggerPerSession = -1;
    bool PlayOncePerLifetime = false;  // counts as said once it has been asked for: the line must be queueable
    float TriggerCooldown = -1;        // seconds between two
    bool IgnoreGlobalCooldown = false;
    std::vector<Tag> RoomRestrictions, SubRegionRestrictions;  // where it may be said; none: anywhere

    bool operator==(const TriggerSetup&) const = default;
  };
  static constexpr double GlobalVOCooldown = 5;
  static bool HasPeacePassed();  // since the last line that was heard

  // Whether the line is with the manager now, which may still ignore it.
  static bool Play(const TriggerSetup& setup, const Handle<VoiceoverResource>& line);
  static void ClearStageLoadTriggerCounts();

  void Play();  // nothing, while the manager still has the line
  void Play(const Handle<VoiceoverResource>& line) { Play(_triggerSetup, line); }  // another one, by the same rules
  const Handle<VoiceoverResource>& Voiceover() const { return _voiceover; }

 protected:
  void OnStart() override { _didStart = true; }
  void OnDisabled() override;

 private:
  Handle<VoiceoverResource> _voiceover;
  bool _stopOnDisable = false;
  TriggerSetup _triggerSetup;
  Ref<VoiceoverPlayer> _fallback;  // speaks when this one may not
  bool _didStart = false;
};

namespace VoiceoverIntegrationUtilities {
// Asks for one of them, by the usual rules. It is returned also if they refuse it; with `bypassVOPlayer` it is only
// picked.
Handle<AddressedVoiceover> PlayRandomVO(const std::vector<Handle<AddressedVoiceover>>& lines,
                                        bool bypassVOPlayer = false);
}  // namespace VoiceoverIntegrationUtilities

// One stands on each floor: when that goes, its visit is over, and what was said often enough may be said again.
class VoiceoverPlayerStageMonitor : public Component {
 public:
  static bool IsInValidRegion(const VoiceoverPlayer::TriggerSetup& setup) {
    return IsInValidRoom(setup) && IsInValidSubRegion(setup);
  }
  static bool IsInValidRoom(const VoiceoverPlayer::TriggerSetup& setup);
  static bool IsInValidSubRegion(const VoiceoverPlayer::TriggerSetup& setup);

 protected:
  void OnDestroyed() override { VoiceoverPlayer::ClearStageLoadTriggerCounts(); }
};
