// MusicDanceSynchronizationController: whoever stands on a dance floor, or is held over it, makes the same step at the
// same moment as all others. Only one dances by itself, the master: an animator of the floor, which lights its tiles.
// It keeps to the song; the others are compared with it in each frame, and put in step.
//
//   "MusicDanceSynchronizationController": {
//     "MasterAnimator": "Master/Animator", "Music": "BoltessaMusicPlayer",
//     "AvailableMoveNames": ["Step", "Twist", "Hop", "Wave"], "Anchors": ["Left/Anchor", "Top/Anchor"]
//   },
//   "wire": [{ "on": "ToggleState:song.Entered",
//              "call": "MusicDanceSynchronizationController.OnMusicTrackChanged", "with": 1 }]
//
// The song alone says how far the dance is, so frames that took long cost no beat. Without sound it goes on by itself.
#include <algorithm>
#include <cmath>
#include <vector>

#include "animation/animator.h"
#include "authored/authoring.h"
#include "game/characters/character_instance.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/core/services/generic_data.h"
#include "game/props/dancing/boltessa_music_player.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/stage_characters/character_handler.h"
#include "loop/time.h"
#include "object/type.h"

namespace {
constexpr const char *CurrentPlayingMusicTrackKey = "CurrentPlayingMusicTrack",
                     *LastPlayedStateNameKey = "LastPlayedStateName",
                     *LastPlayedNormalizedTimeKey = "LastPlayedNormalizedTime";
constexpr const char* DanceSequenceNumber = "DanceSequenceNumber";  // which machine of states a dancer enters

constexpr double SecondsAMove = 4;
constexpr double MasterMayBeOff = 0.03 / SecondsAMove;  // of the song; nobody sees that
constexpr double DancerMayBeOff = 0.002 / SecondsAMove;
constexpr float Fade = 0.25f;  // into another song's way to dance, or from another moment
}  // namespace

struct DanceMoveEvent {};  // a game event: a song plays, and its next move begins

// For what dances along elsewhere in the room, such as the mirror ball.
class DanceMoveListener : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override { GameEventDispatcher::AddEventHandler<DanceMoveEvent>(this, &DanceMoveListener::OnMove); }
  void OnDisabled() override {
    GameEventDispatcher::RemoveEventHandler<DanceMoveEvent>(this, &DanceMoveListener::OnMove);
  }

 private:
  void OnMove(const DanceMoveEvent&) { _moveBegan(); }
  Event<> _moveBegan;
};
TYPE(DanceMoveListener, "Vantor.VIX.Content.BoltessaDanceActivity.DanceMoveListener") {
  type.Base<Component>();
  type.Event("MoveBegan", &DanceMoveListener::_moveBegan);
}

class MusicDanceSynchronizationController : public Component, public IGenericDataReceiver {
  DESCRIBED;

 public:
  void OnMusicTrackChanged(int32_t musicTrackNumber) { _now.Track = musicTrackNumber; }  // for wires; 0: no song

  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override;
  void DataOutOfScope() override;

 protected:
  void OnEnabled() override { _beginsAnew = true; }
  void OnStart() override;
  void OnUpdate() override;

 private:
  struct Moment {
    int Track = 0;
    double Moves = 0;  // since the first one began: 2.25 is a quarter through the third
  };
  using States = std::vector<NameHash>;  // all moves of the first track, then those of the next

  void OnCharacterAttached(Ref<IAnchor> anchor, Ref<IAttachment> attachment);
  void OnCharacterDetached(Ref<IAnchor> anchor, Ref<IAttachment> attachment);
  void FollowTheSong();
  void TellOfMoves();
  Moment Lead();
  void Follow(const Ref<CharacterHandler>& dancer, const Moment& master) const;
  std::optional<Moment> MomentOf(const Animator& animator, const States& states) const;
  void Put(Animator& animator, const States& states, const std::optional<Moment>& from, const Moment& to) const;
  double Apart(const Moment& a, const Moment& b) const;  // moves; by the shorter way round
  double Round(double moves) const;                      // after the last move comes the first
  void Author(Authoring& authoring);

  Ref<Animator> _masterAnimator;
  Ref<BoltessaMusicPlayer> _music;
  std::vector<std::string> _availableMoveNames;
  std::vector<Ref<Component>> _anchors;

  Moment _now;
  int _toldMove = -1;
  bool _beginsAnew = false;  // so do the songs: they are to go on where the dance is
  States _masterStates, _dancerStates;
  std::vector<Ref<CharacterHandler>> _dancers;
  std::shared_ptr<IGenericData> _data;
};

TYPE(MusicDanceSynchronizationController,
     "Vantor.VIX.Content.BoltessaDanceActivity.MusicDanceSynchronizationController") {
  type.Base<Component>();
  type.Field("MasterAnimator", &MusicDanceSynchronizationController::_masterAnimator);
  type.Field("Music", &MusicDanceSynchronizationController::_music);
  type.Field("AvailableMoveNames", &MusicDanceSynchronizationController::_availableMoveNames);
  type.Field("Anchors", &MusicDanceSynchronizationController::_anchors);
  type.Method("OnMusicTrackChanged", &MusicDanceSynchronizationController::OnMusicTrackChanged);
  type.Authoring(&MusicDanceSynchronizationController::Author);
}

void MusicDanceSynchronizationController::Author(Authoring& authoring) {
  authoring.Default(_music, GetComponent<BoltessaMusicPlayer>());
}

// ---- What is saved ----

void MusicDanceSynchronizationController::SetData(std::shared_ptr<IGenericData> data) {
  if (!data) throw NullArgumentError("_data");
  _data = std::move(data);
  const NameHash saved(_data->Get<int32_t>(LastPlayedStateNameKey));
  const auto move =
      std::ranges::find_if(_availableMoveNames, [&](const auto& name) { return NameHash(name) == saved; });
  if (move == _availableMoveNames.end()) return;
  _now.Track = _data->Get<int32_t>(CurrentPlayingMusicTrackKey);
  const float time = _data->Get<float>(LastPlayedNormalizedTimeKey);
  _now.Moves = Round(double(move - _availableMoveNames.begin()) + (std::isfinite(time) ? time : 0));
}

// Without a song there is nothing to come back to, and who only looks around changes no file.
void MusicDanceSynchronizationController::DataOutOfScope() {
  if (!_data || _availableMoveNames.empty()) return;
  if (_now.Track == 0) {
    for (const char* key : {CurrentPlayingMusicTrackKey, LastPlayedStateNameKey, LastPlayedNormalizedTimeKey})
      _data->Remove(key);
    return;
  }
  const double move = std::floor(_now.Moves);
  _data->Set(CurrentPlayingMusicTrackKey, int32_t(_now.Track));
  _data->Set(LastPlayedStateNameKey, NameHash(_availableMoveNames[size_t(move)]).Value);
  _data->Set(LastPlayedNormalizedTimeKey, float(_now.Moves - move));
}

// ---- Who dances ----

void MusicDanceSynchronizationController::OnStart() {
  for (int track = 0; track < (_music ? _music->TrackCount() : 1); ++track)
    for (const std::string& move : _availableMoveNames) {
      const std::string state = "Dancing.Sequence " + std::to_string(track) + '.' + move;
      _masterStates.push_back("Base Layer." + state);
      _dancerStates.push_back("Base Layer.Attached." + state);
    }
  for (const Ref<Component>& part : _anchors) {
    const auto anchor = part.As<IAnchor>();
    if (!anchor) continue;
    for (const Ref<IAttachment>& attachment : anchor->Attachments()) OnCharacterAttached(anchor, attachment);
    for (auto* event : {&anchor->AttachmentAdded, &anchor->ChildAdded})  // also onto a crate that stands there
      event->Add(this, &MusicDanceSynchronizationController::OnCharacterAttached);
    for (auto* event : {&anchor->AttachmentRemoved, &anchor->ChildRemoved})
      event->Add(this, &MusicDanceSynchronizationController::OnCharacterDetached);
  }
}

void MusicDanceSynchronizationController::OnCharacterAttached(Ref<IAnchor>, Ref<IAttachment> attachment) {
  const auto dancer = attachment ? attachment->Root()->GetComponent<CharacterHandler>() : Ref<CharacterHandler>();
  if (dancer && std::ranges::find(_dancers, dancer) == _dancers.end()) _dancers.push_back(dancer);
}

void MusicDanceSynchronizationController::OnCharacterDetached(Ref<IAnchor>, Ref<IAttachment> attachment) {
  std::erase_if(_dancers, [&](const auto& dancer) { return !dancer || dancer->Attachment() == attachment; });
}

// ---- In step ----

void MusicDanceSynchronizationController::OnUpdate() {
  if (!_masterAnimator || _availableMoveNames.empty()) return;
  FollowTheSong();
  TellOfMoves();
  const Moment master = Lead();
  for (const Ref<CharacterHandler>& dancer : _dancers) Follow(dancer, master);
  for (const Ref<Component>& part : _anchors) {
    const auto anchor = part.As<IAnchor>();
    const Ref<IAttachment> held = anchor ? anchor->PreviewAttachment() : Ref<IAttachment>();
    if (held) Follow(held->Root()->GetComponent<CharacterHandler>(), master);
  }
}

void MusicDanceSynchronizationController::FollowTheSong() {
  if (std::exchange(_beginsAnew, false) && _music) _music->SetTime(_now.Moves * SecondsAMove);
  const std::optional<double> heard = _music ? _music->Time() : std::nullopt;
  _now.Moves = Round(heard ? *heard / SecondsAMove : _now.Moves + Time::Delta() / SecondsAMove);
}

void MusicDanceSynchronizationController::TellOfMoves() {
  const int move = _now.Track > 0 ? int(_now.Moves) : -1;
  if (std::exchange(_toldMove, move) != move && move >= 0) GameEventDispatcher::DispatchEvent(DanceMoveEvent());
}

// Animators still stand where the last frame left them, and go on by its length after this.
MusicDanceSynchronizationController::Moment MusicDanceSynchronizationController::Lead() {
  const Moment wanted{_now.Track, Round(_now.Moves - Time::Delta() / SecondsAMove)};
  const std::optional<Moment> master = MomentOf(*_masterAnimator, _masterStates);
  if (master && master->Track == wanted.Track && Apart(*master, wanted) < MasterMayBeOff) return *master;
  Put(*_masterAnimator, _masterStates, master, wanted);
  return wanted;
}

void MusicDanceSynchronizationController::Follow(const Ref<CharacterHandler>& dancer, const Moment& master) const {
  const auto doll = dancer ? dancer->CharacterInstance() : Ref<ICharacterInstance>();
  const Ref<Animator> animator = doll ? doll->GetAnimator() : Ref<Animator>();
  if (!animator) return;
  const std::optional<Moment> own = MomentOf(*animator, _dancerStates);
  if (!own) return animator->SetInt(DanceSequenceNumber, master.Track);  // it dangles or lands, and comes in by itself
  if (own->Track != master.Track || Apart(*own, master) > DancerMayBeOff) Put(*animator, _dancerStates, own, master);
}

std::optional<MusicDanceSynchronizationController::Moment> MusicDanceSynchronizationController::MomentOf(
    const Animator& animator, const States& states) const {
  const StateInfo next = animator.NextState(0), state = next ? next : animator.CurrentState(0);
  const auto found = std::ranges::find(states, state.Path);
  if (found == states.end()) return std::nullopt;
  const size_t index = size_t(found - states.begin()), moves = _availableMoveNames.size();
  return Moment{int(index / moves), Round(double(index % moves) + state.Time)};
}

void MusicDanceSynchronizationController::Put(Animator& animator, const States& states,
                                              const std::optional<Moment>& from, const Moment& to) const {
  const size_t moves = _availableMoveNames.size(), move = std::min(size_t(to.Moves), moves - 1);
  const size_t state = size_t(std::max(to.Track, 0)) * moves + move;
  if (state >= states.size()) return;
  const bool isClose = from && from->Track == to.Track && Apart(*from, to) < Fade / SecondsAMove;
  animator.SetInt(DanceSequenceNumber, to.Track);
  animator.CrossFade(states[state], isClose ? 0 : Fade, 0, float(to.Moves - double(move)));
}

double MusicDanceSynchronizationController::Apart(const Moment& a, const Moment& b) const {
  const double apart = std::abs(a.Moves - b.Moves);
  return std::min(apart, double(_availableMoveNames.size()) - apart);
}

double MusicDanceSynchronizationController::Round(double moves) const {
  const auto all = double(std::max<size_t>(_availableMoveNames.size(), 1));
  return moves - std::floor(moves / all) * all;
}
