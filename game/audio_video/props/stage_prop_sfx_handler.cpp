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
#include <algorithm>
#include <map>
#include <vector>

#include "audio/audio_source.h"
#include "game/audio_video/service/audio_service.h"
#include "game/audio_video/sounds/audio_asset.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/rotation/rotator.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/tags/tag.h"
#include "game/scene/things.h"
#include "game/visuals/tweens/landing.h"
#include "game/visuals/tweens/wiggle.h"
#include "loop/time.h"
#include "object/type.h"
#include "scene/component.h"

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

TYPE(StagePropSFXHandler::AnchoredTagSfx, "Vantor.VIX.Audio.StagePropSFXHandler.AnchoredTagSfx") {
  type.Field("Tag", &StagePropSFXHandler::AnchoredTagSfx::Thing);
  type.Field("AnchorTag", &StagePropSFXHandler::AnchoredTagSfx::AnchorTag);
  type.Field("AudioAsset", &StagePropSFXHandler::AnchoredTagSfx::Sound);
}
TYPE(StagePropSFXHandler::LandingSfx, "Vantor.VIX.Audio.StagePropSFXHandler.LandingSfx") {
  type.Field("Manner", &StagePropSFXHandler::LandingSfx::Manner);
  type.Field("AudioAsset", &StagePropSFXHandler::LandingSfx::Sound);
}
TYPE(StagePropSFXHandler, "Vantor.VIX.Audio.StagePropSFXHandler") {
  type.Base<Component>();
  type.Field("DefaultDragStartSFX", &StagePropSFXHandler::_defaultDragStartSFX);
  type.Field("DefaultDropEndSFX", &StagePropSFXHandler::_defaultDropEndSFX);
  type.Field("DefaultRotationSFX", &StagePropSFXHandler::_defaultRotationSFX);
  type.Field("DefaultWiggleSFX", &StagePropSFXHandler::_defaultWiggleSFX);
  type.Field("PropDragStartSFX", &StagePropSFXHandler::_propDragStartSFX);
  type.Field("PropDropEndSFX", &StagePropSFXHandler::_propDropEndSFX);
  type.Field("PropAnchoredSFX", &StagePropSFXHandler::_propAnchoredSFX);
  type.Field("LandingSFX", &StagePropSFXHandler::_landingSFX);
}

static void PlaySound(const Handle<AudioAsset>& sound, const Ref<const SceneObject>& thing) {
  if (sound) sound->Play(thing ? HeardAt(*thing) : Ref<AudioSource>());
}

void StagePropSFXHandler::OnEnabled() {
  GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(this, &StagePropSFXHandler::OnDragAndDropGameEvent);
  GameEventDispatcher::AddEventHandler<RotatorGameEvent>(this, &StagePropSFXHandler::OnRotatorGameEvent);
  GameEventDispatcher::AddEventHandler<WiggleGameEvent>(this, &StagePropSFXHandler::OnWiggleGameEvent);
}

void StagePropSFXHandler::OnDisabled() {
  GameEventDispatcher::RemoveEventHandler<DragAndDropGameEvent>(this, &StagePropSFXHandler::OnDragAndDropGameEvent);
  GameEventDispatcher::RemoveEventHandler<RotatorGameEvent>(this, &StagePropSFXHandler::OnRotatorGameEvent);
  GameEventDispatcher::RemoveEventHandler<WiggleGameEvent>(this, &StagePropSFXHandler::OnWiggleGameEvent);
}

void StagePropSFXHandler::OnRotatorGameEvent(const RotatorGameEvent& event) {
  _turned = event.RotatedRootObject;
  _turnedAt = Time::Frame();
  PlaySound(_defaultRotationSFX, event.RotatedRootObject);
}

// Furniture that turns at a tap also hops: that is heard once.
void StagePropSFXHandler::OnWiggleGameEvent(const WiggleGameEvent& event) {
  if (_turnedAt == Time::Frame() && _turned == event.WiggledRootObject) return;
  PlaySound(_defaultWiggleSFX, event.WiggledRootObject);
}

// What only appears is silent, and what comes out of a tray has not been picked up.
void StagePropSFXHandler::OnDragAndDropGameEvent(const DragAndDropGameEvent& event) {
  const Ref<SceneObject> dragged = event.SceneObjectDragged;
  if (!dragged) return;
  const auto falling = std::ranges::find(_eligibleDropAudioObjects, dragged);
  switch (event.Status) {
    case DragAndDropStatus::DragStart:
      if (!event.SimulatedStartTouch && !event.CreatedFromTray)
        PlayDragAndDropAudio(*dragged, _propDragStartSFX, _defaultDragStartSFX);
      return;
    case DragAndDropStatus::DragEnd:
      if (!event.SimulatedStartTouch && falling == _eligibleDropAudioObjects.end())
        _eligibleDropAudioObjects.push_back(dragged);
      return;
    case DragAndDropStatus::DropEnd:
      if (falling == _eligibleDropAudioObjects.end()) return;
      _eligibleDropAudioObjects.erase(falling);
      std::erase_if(_eligibleDropAudioObjects, [](const Ref<SceneObject>& one) { return !one; });
      return PlayDropEndAudio(*dragged);
    default: return;
  }
}

void StagePropSFXHandler::PlayDropEndAudio(const SceneObject& dragged) const {
  const auto destruction = CoreServices::Get<IDestructionService>();
  if (destruction && destruction->IsSceneObjectMarkedToBeDestroyed(dragged)) return;
  if (!TryPlayAnchoredAudio(dragged)) PlayDragAndDropAudio(dragged, _propDropEndSFX, SoundOfLanding(dragged));
}

Handle<AudioAsset> StagePropSFXHandler::SoundOfLanding(const SceneObject& thing) const {
  const Ref<Landing> landing = thing.GetComponent<Landing>();
  const auto found = std::ranges::find_if(
      _landingSFX, [&](const LandingSfx& entry) { return landing && entry.Manner == landing->Manner(); });
  return found == _landingSFX.end() ? _defaultDropEndSFX : found->Sound;
}

void StagePropSFXHandler::PlayDragAndDropAudio(const SceneObject& dragged, const SfxByTag& sounds,
                                               const Handle<AudioAsset>& defaultSound) {
  if (const auto tags = dragged.GetComponent<SceneObjectTags>())
    for (const Tag& tag : tags->Tags())
      if (const auto found = sounds.find(tag); found != sounds.end() && found->second)
        return PlaySound(found->second, &dragged);
  PlaySound(defaultSound, &dragged);
}

bool StagePropSFXHandler::TryPlayAnchoredAudio(const SceneObject& dragged) const {
  const Ref<IAnchor> anchor = HolderOf(dragged);
  if (!anchor) return false;
  const auto fits = [&](const AnchoredTagSfx& entry) {
    return HasTag(dragged, entry.Thing) && AttachmentsExtensions::IsPlaceOfKind(*anchor, entry.AnchorTag);
  };
  const auto found = std::ranges::find_if(_propAnchoredSFX, fits);
  if (found == _propAnchoredSFX.end()) return false;
  PlaySound(found->Sound, &dragged);
  return true;
}
