#pragma once
// StagePropSFXHandler: what is heard of a child's hands: things are picked up, put down, hung up and turned. One serves
// a whole floor. The first tag of a thing that a list knows decides, so the lists name things and not kinds of them.
// What has none sounds as it lands.
//
//   "StagePropSFXHandler": {
//     "DefaultDropEndSFX": "sounds/hands/put_down_wood",
//     "PropDropEndSFX": { "Hat": "sounds/hands/put_down_cloth" },
//     "LandingSFX": [{ "Manner": "props/landings/pot", "AudioAsset": "sounds/hands/put_down_clay" }],
//     "PropAnchoredSFX": [{ "Tag": "Hangable", "AnchorTag": "Hook", "AudioAsset": "sounds/hands/snap_on" }]
//   }
#include <map>
#include <vector>

#include "game/audio_video/sounds/audio_asset.h"
#include "game/scene/tags/tag.h"
#include "scene/component.h"

struct DragAndDropGameEvent;
struct LandingManner;
struct RotatorGameEvent;
struct WiggleGameEvent;

// Things that are told apart only by their sound.
TAG_SET(SoundingTags, FryingPan, Hat, Present);

class StagePropSFXHandler : public Component {
  DESCRIBED;

 public:
  struct AnchoredTagSfx {
    Tag Thing, AnchorTag;
    Handle<::AudioAsset> Sound;
  };
  struct LandingSfx {
    Handle<LandingManner> Manner;
    Handle<::AudioAsset> Sound;
  };

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  using SfxByTag = std::map<Tag, Handle<AudioAsset>>;
  void OnDragAndDropGameEvent(const DragAndDropGameEvent& event);
  void OnRotatorGameEvent(const RotatorGameEvent& event);
  void OnWiggleGameEvent(const WiggleGameEvent& event);
  static void PlayDragAndDropAudio(const SceneObject& dragged, const SfxByTag& sounds,
                                   const Handle<AudioAsset>& defaultSound);
  Handle<AudioAsset> SoundOfLanding(const SceneObject& thing) const;
  bool TryPlayAnchoredAudio(const SceneObject& dragged) const;
  void PlayDropEndAudio(const SceneObject& dragged) const;

  Handle<AudioAsset> _defaultDragStartSFX, _defaultDropEndSFX, _defaultRotationSFX, _defaultWiggleSFX;
  SfxByTag _propDragStartSFX, _propDropEndSFX;
  std::vector<AnchoredTagSfx> _propAnchoredSFX;
  std::vector<LandingSfx> _landingSFX;
  std::vector<Ref<SceneObject>> _eligibleDropAudioObjects;  // let go by a finger, and still falling
  Ref<SceneObject> _turned;                                 // last
  int _turnedAt = -1;                                       // frame
};
