// What the narrator says on a floor: a greeting when it opens, and something to whoever does nothing. A corner that
// lies before an idle child calls softly; later the dolls are spoken of.
#include <algorithm>
#include <cmath>

#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/audio_video/voiceovers/voiceover_maps.h"
#include "game/audio_video/voiceovers/voiceover_player.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/core/time/timer.h"
#include "game/interaction/regions/stage_regions.h"
#include "game/scene/registry/registry_service.h"
#include "game/stage_characters/character_handler.h"
#include "game/touch/touch_manager.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/ui/flow/view.h"
#include "loop/time.h"
#include "object/random.h"
#include "object/type.h"
#include "render/camera.h"

class StageVoiceovers : public ViewComponent {
  DESCRIBED;

 public:
  void OnFocusGain() override { SetEnabled(!_isLeaving); }
  void OnFocusLost() override { SetEnabled(false); }

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static constexpr float InactivityVOTime = 10, IdleVOCooldown = 60, InitialIdleCooldown = 90;
  static constexpr float CharacterInactivityVOTime = 90, CharacterInactivityVOCooldown = 300,
                         InitialCharacterCooldown = 180;

  void OnLoadingScreenHidden();
  void OnLoadingScreenShowStarted();
  void PlayIntro();
  void AddCharactersInSight(std::vector<Handle<VoiceoverResource>>& lines) const;
  void OnTouched() { Restart(_inactivityVOTimer); }
  void OnCharacterTapped();
  void OnInactive();
  void OnCharactersInactive();
  static void Restart(AutoTimer& timer) {
    timer.Reset();
    timer.Start();
  }

  Handle<VoiceoverResource> _introVOs;  // where there is none for the room
  Handle<TagVoiceoverMapAsset> _roomIntroVOs, _characterIntroVOs;
  VoiceoverPlayer::TriggerSetup _introTriggerSetup;
  Ref<VoiceoverPlayer> _dressUpVOs;  // to whoever taps a doll
  Handle<TagVoiceoverMapAsset> _inactivityVOs;
  Handle<VoiceoverResource> _characterInactivityVOs;
  VoiceoverPlayer::TriggerSetup _inactivityTriggerSetup;

  AutoTimer _inactivityVOTimer{this, InactivityVOTime};
  AutoTimer _characterInactivityVOTimer{this, CharacterInactivityVOTime};
  bool _hasEntered = false, _isLeaving = false;
  float _nextIdleVO = 0, _nextCharacterVO = 0;  // in game time
};

TYPE(StageVoiceovers, "Vantor.VIX.Audio.StageVoiceovers") {
  type.Base<ViewComponent>();
  type.Field("IntroVOs", &StageVoiceovers::_introVOs);
  type.Field("RoomIntroVOs", &StageVoiceovers::_roomIntroVOs);
  type.Field("CharacterIntroVOs", &StageVoiceovers::_characterIntroVOs);
  type.Field("IntroTriggerSetup", &StageVoiceovers::_introTriggerSetup);
  type.Field("DressUpVOs", &StageVoiceovers::_dressUpVOs);
  type.Field("InactivityVOs", &StageVoiceovers::_inactivityVOs);
  type.Field("CharacterInactivityVOs", &StageVoiceovers::_characterInactivityVOs);
  type.Field("InactivityTriggerSetup", &StageVoiceovers::_inactivityTriggerSetup);
}

void StageVoiceovers::OnWake() {
  _inactivityVOTimer.Completed.Add(this, &StageVoiceovers::OnInactive);
  _characterInactivityVOTimer.Completed.Add(this, &StageVoiceovers::OnCharactersInactive);
  const auto screens = CoreServices::Get<ILoadingScreensService>();
  if (!screens) return;
  screens->LoadingScreenHidden.Add(this, &StageVoiceovers::OnLoadingScreenHidden);
  screens->LoadingScreenShowStarted.Add(this, &StageVoiceovers::OnLoadingScreenShowStarted);
}

void StageVoiceovers::OnEnabled() {
  TouchManager::Instance().TouchBegan.Add(this, &StageVoiceovers::OnTouched);
  TouchManager::Instance().TouchMoved.Add(this, &StageVoiceovers::OnTouched);
  TouchManager::Instance().TouchEnded.Add(this, &StageVoiceovers::OnTouched);
  GameEventDispatcher::AddEventHandler<CharacterTappedEvent>(this, &StageVoiceovers::OnCharacterTapped);
  Restart(_inactivityVOTimer);
  Restart(_characterInactivityVOTimer);
}

void StageVoiceovers::OnDisabled() {
  if (!TouchManager::IsInstanceNull()) {
    TouchManager::Instance().TouchBegan.Remove(this, &StageVoiceovers::OnTouched);
    TouchManager::Instance().TouchMoved.Remove(this, &StageVoiceovers::OnTouched);
    TouchManager::Instance().TouchEnded.Remove(this, &StageVoiceovers::OnTouched);
  }
  GameEventDispatcher::RemoveEventHandler<CharacterTappedEvent>(this, &StageVoiceovers::OnCharacterTapped);
  _inactivityVOTimer.Stop();
  _characterInactivityVOTimer.Stop();
  // Who has opened the wardrobe at once needs no invitation.
  if (_dressUpVOs && _dressUpVOs->Voiceover() && !VoiceoverManager::IsInstanceNull())
    VoiceoverManager::Instance().Cancel(*_dressUpVOs->Voiceover());
}

// A floor that stays, because the next one did not open, is not greeted a second time.
void StageVoiceovers::OnLoadingScreenHidden() {
  if (std::exchange(_isLeaving, false)) SetEnabled(true);
  if (std::exchange(_hasEntered, true)) return;
  _nextIdleVO = Time::Now() + InitialIdleCooldown;
  _nextCharacterVO = Time::Now() + InitialCharacterCooldown;
  if (IsActiveAndEnabled()) PlayIntro();
}

void StageVoiceovers::OnLoadingScreenShowStarted() {
  _isLeaving = true;
  SetEnabled(false);
}

void StageVoiceovers::PlayIntro() {
  const auto regions = CoreServices::Get<StageRegions>();
  std::vector<Handle<VoiceoverResource>> lines{_roomIntroVOs && regions ? _roomIntroVOs->Find(regions->ActiveRoom())
                                                                        : nullptr};
  if (!lines[0]) lines[0] = _introVOs;
  if (!lines[0]) lines.clear();
  AddCharactersInSight(lines);
  if (!lines.empty()) VoiceoverPlayer::Play(_introTriggerSetup, lines[size_t(Random::Range(0, int(lines.size())))]);
}

void StageVoiceovers::AddCharactersInSight(std::vector<Handle<VoiceoverResource>>& lines) const {
  constexpr float Beside = 0.15f;  // of the picture; a doll that is half hidden counts
  const Ref<Camera> camera = RoomCamera();
  if (!camera || !_characterIntroVOs) return;
  for (const auto& [character, line] : _characterIntroVOs->Entries()) {
    const auto isSeen = [&](const Ref<SceneObject>& doll) {
      const Vec3 place = camera->WorldToViewport(doll->Position());
      return std::abs(place.x - 0.5f) < 0.5f + Beside && std::abs(place.y - 0.5f) < 0.5f + Beside;
    };
    if (std::ranges::any_of(character.GetElements<SceneObject>(), isSeen)) lines.push_back(line);
  }
}

void StageVoiceovers::OnCharacterTapped() {
  if (_dressUpVOs && !VoiceoverManager::IsInstanceNull() && !VoiceoverManager::Instance().IsPlaying())
    _dressUpVOs->Play();
  Restart(_characterInactivityVOTimer);
}

void StageVoiceovers::OnInactive() {
  Restart(_inactivityVOTimer);
  const auto regions = CoreServices::Get<StageRegions>();
  if (!_hasEntered || !regions || !_inactivityVOs || Time::Now() < _nextIdleVO) return;
  if (VoiceoverManager::IsInstanceNull() || VoiceoverManager::Instance().IsPlaying()) return;
  const Handle<VoiceoverResource> line = _inactivityVOs->Find(regions->ActiveSubregion());
  if (!line) return;
  VoiceoverPlayer::Play(_inactivityTriggerSetup, line);
  _nextIdleVO = Time::Now() + IdleVOCooldown;
}

void StageVoiceovers::OnCharactersInactive() {
  Restart(_characterInactivityVOTimer);
  if (!_hasEntered || Time::Now() < _nextCharacterVO) return;
  VoiceoverPlayer::Play(_inactivityTriggerSetup, _characterInactivityVOs);
  _nextCharacterVO = Time::Now() + CharacterInactivityVOCooldown;
}
