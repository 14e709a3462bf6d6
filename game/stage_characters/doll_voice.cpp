#include "game/stage_characters/doll_voice.h"

#include <algorithm>

#include "animation/animator.h"
#include "assets/assets.h"
#include "audio/audio_source.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/scene/tags/tag.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/company/character_reaction_handler.h"
#include "game/stage_characters/company/conversation.h"
#include "game/visuals/animators/animator_moment.h"
#include "loop/time.h"
#include "object/type.h"

// Who it is: the narrator greets with the line of a doll that is in sight.
TAG_SET(DollTags, Boltessa, Fangor, Glacia, Howlina, Osiria, Stonar, Tidelle, Velvetine);

void DollVoice::OnStart() { GetReadyToSay("greeting"); }  // a finger expects its answer at once

void DollVoice::OnClicked() {
  _tappedAt = Time::Now();
  const auto doll = GetComponent<CharacterHandler>();
  Say(doll && doll->IsLying() ? "sleepy" : "greeting");
}

void DollVoice::GetReadyToSay(const std::string& line) { StartRoutine(Learn(line)); }

void DollVoice::Say(const std::string& line, VoiceManner manner) {
  constexpr float AsideVolume = 0.45f;  // 7 dB
  constexpr float GreetingTime = 1;     // the longest
  if (!MaySay(manner)) return;
  const auto late = std::ranges::find(_lateLines, line, &LateLine::Line);
  // A break that is under way leaves the greeting of another tap alone.
  if (manner == VoiceManner::Answering && late == _lateLines.end() && Time::Now() - _tappedAt < GreetingTime) return;
  ++_count;
  _later.Stop();
  const float volume = manner == VoiceManner::Aside ? AsideVolume : 1;
  const auto known = _sounds.find(line);
  if (late == _lateLines.end() && known != _sounds.end()) return SayNow(known->second, volume);
  _later = StartRoutine(SayLater(line, volume, late == _lateLines.end() ? 0 : late->Seconds));
}

Routine DollVoice::SayLater(std::string line, float volume, float seconds) {
  const RunningRoutine learning = StartRoutine(Learn(line));
  if (seconds > 0) co_await Seconds(seconds);
  co_await learning;
  SayNow(_sounds[line], volume);
}

// Nobody waits for a sound that comes from the disk.
Routine DollVoice::Learn(std::string line) {
  if (_sounds.contains(line)) co_return;
  const Request<Handle<AudioAsset>> load = Assets::Load<AudioAsset>(_folder + "/" + line);
  _sounds[line] = co_await load;
}

// While speech rests, behind a film or a question to parents, nobody begins.
void DollVoice::SayNow(const Handle<AudioAsset>& sound, float volume) {
  if (!VoiceoverManager::IsInstanceNull() && VoiceoverManager::Instance().IsPaused()) return;
  FallSilent();
  _saying = sound;
  if (!_saying) return;
  if (_mouth) _mouth->Settings.Volume = volume;
  _saying->Play(_mouth);
}

void DollVoice::Stop() {
  ++_count;
  _later.Stop();
  FallSilent();
}

void DollVoice::FallSilent() {
  if (const Handle<AudioAsset> said = std::exchange(_saying, nullptr)) said->Stop();
}

bool DollVoice::MaySay(VoiceManner manner) const {
  constexpr float AnswerTime = 5.5f;  // a break, and what comes before it
  constexpr float QuietTime = 20;     // after a talk that was heard
  static float s_lastTalked = -QuietTime;
  const bool isInPicture = AudioListener::Sees(OwnObject().Position());
  if (manner == VoiceManner::Aloud) return isInPicture;
  if (manner == VoiceManner::Answering) return Time::Now() - _tappedAt < AnswerTime;

  const bool isNoticed =
      isInPicture && !(!VoiceoverManager::IsInstanceNull() && VoiceoverManager::Instance().IsPlaying());
  const auto company = GetComponent<CharacterReactionHandler>();
  if (!company || !company->Talk) return isNoticed;
  std::optional<bool>& isHeard = company->Talk->IsHeard;
  const float quiet = Time::Now() - s_lastTalked;
  if (!isHeard) isHeard = isNoticed && (quiet < 0 || quiet >= QuietTime);  // below 0: that was before a restart
  if (*isHeard) s_lastTalked = Time::Now();
  return *isHeard && isNoticed;
}

// When a doll speaks in a state. It falls silent when the state is over.
class VoiceMoment : public AnimatorMoment {
  DESCRIBED;

 public:
  // The sound loads while the doll draws breath: else the mouth would open before it is there.
  void OnEntered(Animator& animator, const StateInfo& state, int layer) override {
    AnimatorMoment::OnEntered(animator, state, layer);
    if (const auto voice = animator.GetAbove<DollVoice>()) voice->GetReadyToSay(LineOf(*voice));
  }
  void OnExited(Animator& animator, const StateInfo& state, int layer) override {
    AnimatorMoment::OnExited(animator, state, layer);
    if (_voice && _voice->SaidSoFar() == _said) _voice->Stop();
  }

 protected:
  void OnTriggered(const AnimatorStateEventArgs& arguments) override {
    AnimatorMoment::OnTriggered(arguments);
    _voice = arguments.Animator->GetAbove<DollVoice>();
    if (!_voice) return;
    const int before = _voice->SaidSoFar();
    _voice->Say(LineOf(*_voice), _manner);
    _said = _voice->SaidSoFar() == before ? -1 : _voice->SaidSoFar();
  }

 private:
  const std::string& LineOf(const DollVoice& voice) const {
    const auto company = voice.GetComponent<CharacterReactionHandler>();
    return !_openingLine.empty() && company && company->Talk && company->Talk->Turn == 0 ? _openingLine : _line;
  }

  std::string _line;
  std::string _openingLine;  // instead, in the first turn of a talk
  VoiceManner _manner = VoiceManner::Aloud;
  Ref<DollVoice> _voice;
  int _said = -1;  // what it was then saying
};

TYPE(VoiceManner, "Vantor.VIX.Characters.VoiceManner") {
  type.Member("Aloud", VoiceManner::Aloud);
  type.Member("Answering", VoiceManner::Answering);
  type.Member("Aside", VoiceManner::Aside);
}
TYPE(DollVoice::LateLine, "Vantor.VIX.Characters.DollVoice.LateLine") {
  type.Field("Line", &DollVoice::LateLine::Line);
  type.Field("Seconds", &DollVoice::LateLine::Seconds).NonNegative();
}
TYPE(DollVoice, "Vantor.VIX.Characters.DollVoice") {
  type.Base<Component>();
  type.Field("Folder", &DollVoice::_folder);
  type.Field("Mouth", &DollVoice::_mouth);
  type.Field("LateLines", &DollVoice::_lateLines);
  type.Method("OnClicked", &DollVoice::OnClicked);
  type.Method("Stop", &DollVoice::Stop);
}
TYPE(VoiceMoment, "Vantor.VIX.Characters.VoiceMoment") {
  type.Base<AnimatorMoment>();
  type.Field("Line", &VoiceMoment::_line);
  type.Field("OpeningLine", &VoiceMoment::_openingLine);
  type.Field("Manner", &VoiceMoment::_manner);
}
