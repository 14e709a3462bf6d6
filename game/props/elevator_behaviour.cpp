// ElevatorBehaviour: a doll that a finger lets go in the cage rides to the other floor, and the child travels along. So
// it does at a tap on the sign above, with whoever stands inside, or with nobody.
//
//   "ElevatorBehaviour": { "CharacterAnchor": "Shaft/Cage/Place", "Action": "GO_TO_DORMROOM",
//                          "FlowParameters": [{ "Key": "IS_ELEVATOR_ARRIVING" }], "ElevatorMovingDirection": "Upward",
//                          "ButtonTrigger": "Sign/PointerTrigger", "Animator": ".", "Arrived": "...", ... }
//
// The direction says where the cage goes from here, and where it comes back from. Its animator has the states that
// "PreArrival", "Arrival" and "Departure" lead to, and reports the ends of the last two.
#include "animation/animator.h"
#include "authored/authoring.h"
#include "game/audio_video/sounds/audio_player.h"
#include "game/audio_video/voiceovers/voiceover_player.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/dollhouse/dollhouse_service.h"
#include "game/dollhouse/dollhouse_ui.h"
#include "game/dollhouse/vix_stage_view.h"
#include "game/interaction/solvers/anchoring_solver.h"
#include "game/interaction/spawning/coming_thing.h"
#include "game/props/elevator_gates.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/proxies/proxy_asset_sync.h"
#include "game/scene/registry/registry_service.h"
#include "game/scene/theatre/narrow_picture.h"
#include "game/scene/theatre/stage_loading_screen_transition.h"
#include "game/stage_characters/doll_voice.h"
#include "game/touch/pointer_trigger.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/ui/input/input_service.h"
#include "game/visuals/animators/animator_behaviour.h"
#include "game/visuals/animators/animator_handler.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"

enum class ElevatorDirection { Upward, Downward };

struct FlowParameter {
  std::string Key, Value;
};

// Of one elevator, not of a ride: who comes up hears how the upper one arrives.
struct ElevatorAudio {
  Handle<AudioAsset> ElevatorDepartDown, ElevatorDepartUp, ElevatorArriveDown, ElevatorArriveUp, ElevatorButtonPressed,
      ElevatorAnchored;
  // What the narrator says of it.
  Handle<VoiceoverResource> ElevatorDepartDownVO, ElevatorDepartUpVO, ElevatorArriveDownVO, ElevatorArrivalUpVO;
};

class ElevatorBehaviour : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  using MoveEnd = Handle<ScriptableAnimatorStateEvent>;
  static constexpr float DepartureLength = 1.6f, ArrivalLength = 1.2f;  // of the clips, in seconds
  static constexpr float LongestWait = 2;                               // for a passenger, once the curtain has gone

  void OnSolverGameEvent(const SolverGameEvent& event);
  void OnButtonClicked() { BeginRide(_elevatorAudio.ElevatorButtonPressed); }
  void BeginRide(const Handle<AudioAsset>& bell);

  Routine Ride(bool isArriving);
  Routine Depart();
  Routine Arrive();
  Routine Board(ComingThing doll);
  Routine Move(std::string trigger, MoveEnd end, float seconds);
  void OnMoved() { _hasMoved = true; }
  void OnCageMoves() { LetSay("goodbye"); }  // a clip calls it
  void LetSay(const std::string& line) const;
  void EndRide();

  Ref<IAttachment> Rider() const;
  FlowParameters ParametersOfRide() const;
  ComingThing Passenger() const;
  void SendAwayWhoWaits();

  static void SetFingersFree(bool areFree);
  void HideUI();
  void Play(const Handle<AudioAsset>& up, const Handle<AudioAsset>& down);
  void Play(const Handle<AudioAsset>& sound);
  void Speak(const Handle<VoiceoverResource>& up, const Handle<VoiceoverResource>& down) const;
  void Author(Authoring& authoring);

  Ref<IAnchor> _characterAnchor;
  std::string _action;
  std::vector<FlowParameter> _flowParameters;
  Ref<Animator> _animator;
  Ref<AudioPlayer> _audioPlayer;
  ElevatorAudio _elevatorAudio;
  VoiceoverPlayer::TriggerSetup _triggerSetup{.IgnoreGlobalCooldown = true};
  MoveEnd _arrived, _departured;
  ElevatorDirection _elevatorMovingDirection = ElevatorDirection::Upward;
  Ref<PointerTrigger> _buttonTrigger;
  Ref<ElevatorGates> _gates;

  Ref<DollhouseUI> _hiddenUI;    // by this ride
  Ref<VIXStageView> _arrivesIn;  // whose parameters have sent the cage
  bool _isRiding = false, _hasMoved = false;
};

TYPE(ElevatorDirection, "Vantor.VIX.Content.Elevator.ElevatorDirection") {
  type.Member("Upward", ElevatorDirection::Upward);
  type.Member("Downward", ElevatorDirection::Downward);
}
TYPE(FlowParameter, "Vantor.VIX.Content.Elevator.FlowParameter") {
  type.Field("Key", &FlowParameter::Key);
  type.Field("Value", &FlowParameter::Value);
}
TYPE(ElevatorAudio, "Vantor.VIX.Content.Elevator.ElevatorAudio") {
  type.Field("ElevatorDepartDown", &ElevatorAudio::ElevatorDepartDown);
  type.Field("ElevatorDepartUp", &ElevatorAudio::ElevatorDepartUp);
  type.Field("ElevatorArriveDown", &ElevatorAudio::ElevatorArriveDown);
  type.Field("ElevatorArriveUp", &ElevatorAudio::ElevatorArriveUp);
  type.Field("ElevatorButtonPressed", &ElevatorAudio::ElevatorButtonPressed);
  type.Field("ElevatorAnchored", &ElevatorAudio::ElevatorAnchored);
  type.Field("ElevatorDepartDownVO", &ElevatorAudio::ElevatorDepartDownVO);
  type.Field("ElevatorDepartUpVO", &ElevatorAudio::ElevatorDepartUpVO);
  type.Field("ElevatorArriveDownVO", &ElevatorAudio::ElevatorArriveDownVO);
  type.Field("ElevatorArrivalUpVO", &ElevatorAudio::ElevatorArrivalUpVO);
}
TYPE(ElevatorBehaviour, "Vantor.VIX.Content.Elevator.ElevatorBehaviour") {
  type.Base<Component>();
  type.Field("CharacterAnchor", &ElevatorBehaviour::_characterAnchor);
  type.Field("Action", &ElevatorBehaviour::_action);
  type.Field("FlowParameters", &ElevatorBehaviour::_flowParameters);
  type.Field("Animator", &ElevatorBehaviour::_animator);
  type.Field("AudioPlayer", &ElevatorBehaviour::_audioPlayer);
  type.Field("ElevatorAudio", &ElevatorBehaviour::_elevatorAudio);
  type.Field("TriggerSetup", &ElevatorBehaviour::_triggerSetup);
  type.Field("Arrived", &ElevatorBehaviour::_arrived);
  type.Field("Departured", &ElevatorBehaviour::_departured);
  type.Field("ElevatorMovingDirection", &ElevatorBehaviour::_elevatorMovingDirection);
  type.Field("ButtonTrigger", &ElevatorBehaviour::_buttonTrigger);
  type.Field("Gates", &ElevatorBehaviour::_gates);
  type.Method("OnCageMoves", &ElevatorBehaviour::OnCageMoves);
  type.Authoring(&ElevatorBehaviour::Author);
}

void ElevatorBehaviour::Author(Authoring& authoring) {
  authoring.Default(_animator, GetComponent<Animator>());
  authoring.Default(_audioPlayer, GetComponent<AudioPlayer>());
  authoring.Default(_gates, GetComponent<ElevatorGates>());
  if (!_characterAnchor) authoring.Mistake("CharacterAnchor", "Missing the character anchor in the elevator.");
}

// ---- Who sends it ----

void ElevatorBehaviour::OnEnabled() {
  GameEventDispatcher::AddEventHandler<SolverGameEvent>(this, &ElevatorBehaviour::OnSolverGameEvent);
  if (_buttonTrigger) _buttonTrigger->Clicked.Add(this, &ElevatorBehaviour::OnButtonClicked);
  if (_animator) _animator->SetFloat("MovingDirection", float(_elevatorMovingDirection));
  const Ref<View> view = FlowManager::IsInstanceNull() ? Ref<View>() : FlowManager::Instance().CurrentView();
  _arrivesIn = view.As<VIXStageView>();
  if (_arrivesIn && !_arrivesIn->IsElevatorArriving()) _arrivesIn = {};
  if (_arrivesIn) StartRoutine(Ride(true));
}

void ElevatorBehaviour::OnDisabled() {
  GameEventDispatcher::RemoveEventHandler<SolverGameEvent>(this, &ElevatorBehaviour::OnSolverGameEvent);
  if (_buttonTrigger) _buttonTrigger->Clicked.Remove(this, &ElevatorBehaviour::OnButtonClicked);
  EndRide();
}

// Only a finger sends a doll away that has let it go here. One that is found in the cage, comes with it, or is put back
// because it has found no other place, stays.
void ElevatorBehaviour::OnSolverGameEvent(const SolverGameEvent& event) {
  if (event.EventType != SolverEventType::ConfirmInteraction || !event.ConfirmSuccess) return;
  const auto* placing = event.Acting<AnchoringSolver>();
  if (placing && placing->Data()->Get<Ref<IAnchor>>(AnchoringSolver::CurrentAnchorKey) == _characterAnchor)
    BeginRide(_elevatorAudio.ElevatorAnchored);
}

void ElevatorBehaviour::BeginRide(const Handle<AudioAsset>& bell) {
  if (_isRiding) return;
  Play(bell);
  StartRoutine(Ride(false));
}

// ---- The ride ----

// From the finger to the open gates. The curtain parts it in two: there this floor goes, and the elevator of the other
// one takes over. However it ends, and whatever breaks it off, EndRide tidies up.
Routine ElevatorBehaviour::Ride(bool isArriving) {
  _isRiding = true;
  if (_gates) _gates->SetRiding(true);
  if (isArriving) {
    co_await Arrive();
  } else {
    co_await Depart();
  }
  EndRide();
}

void ElevatorBehaviour::EndRide() {
  if (!std::exchange(_isRiding, false)) return;
  if (const Ref<VIXStageView> view = std::exchange(_arrivesIn, {})) view->OnElevatorArrived();
  if (const Ref<DollhouseUI> screen = std::exchange(_hiddenUI, {})) screen->Show();
  SetFingersFree(true);
  if (_gates) _gates->SetRiding(false);
}

Routine ElevatorBehaviour::Depart() {
  co_await NextFrame();  // the drop that has sent it ends first
  SetFingersFree(false);
  HideUI();
  Play(_elevatorAudio.ElevatorDepartUp, _elevatorAudio.ElevatorDepartDown);
  Speak(_elevatorAudio.ElevatorDepartUpVO, _elevatorAudio.ElevatorDepartDownVO);
  co_await Move("Departure", _departured, DepartureLength);
  const bool isLeaving = StageLoadingScreenTransitionOperation::Execute(_action, ParametersOfRide());
  if (isLeaving) {
    RoutineWait uncovered = Until([] { return !IsLoadingScreenActive(); });
    co_await uncovered;
  }
  // The floor is still here: nothing leads to the other one.
  co_await Move("Arrival", _arrived, ArrivalLength);
}

Routine ElevatorBehaviour::Arrive() {
  HideUI();
  BringIntoPicture(OwnObject().Position());
  if (_animator) _animator->SetTrigger("PreArrival");
  co_await NextFrame();  // whoever waits in the cage has woken
  if (!_arrivesIn->ElevatorAttachedCharacterID().empty()) SendAwayWhoWaits();
  const RunningRoutine boarding = StartRoutine(Board(Passenger()));
  RoutineWait uncovered = Until([] { return !IsLoadingScreenActive(); });
  co_await uncovered;
  // A doll that takes longer finds the cage standing there.
  const float latest = Time::Now() + LongestWait;
  RoutineWait boarded = Until([=] { return !boarding || Time::Now() > latest; });
  co_await boarded;
  Play(_elevatorAudio.ElevatorArriveUp, _elevatorAudio.ElevatorArriveDown);
  Speak(_elevatorAudio.ElevatorArrivalUpVO, _elevatorAudio.ElevatorArriveDownVO);
  co_await Move("Arrival", _arrived, ArrivalLength);
  const Ref<IAttachment> doll = Rider();
  const auto animators = doll ? doll->Root()->GetComponent<AnimatorHandler>() : nullptr;
  if (animators) animators->SetTrigger("Hurrah");
  LetSay("whee");
}

void ElevatorBehaviour::LetSay(const std::string& line) const {
  const Ref<IAttachment> doll = Rider();
  if (const auto voice = doll ? doll->Root()->GetComponent<DollVoice>() : nullptr) voice->Say(line);
}

Routine ElevatorBehaviour::Board(ComingThing doll) {
  co_await doll.Ready();
  const Ref<SceneObject> passenger = doll.Thing();
  const auto attachment = passenger ? passenger->GetComponent<IAttachment>() : nullptr;
  if (!attachment) co_return;  // nobody came along
  _characterAnchor->AddAttachment(*attachment);
  doll.Join("Props");
}

// A clip that does not report its end counts as ended a second after that.
Routine ElevatorBehaviour::Move(std::string trigger, MoveEnd end, float seconds) {
  _hasMoved = false;
  if (end) end->Invoked.Add(this, &ElevatorBehaviour::OnMoved);
  if (_animator) _animator->SetTrigger(trigger);
  const float latest = Time::Now() + seconds + 1;
  RoutineWait moved = Until([this, latest] { return _hasMoved || Time::Now() > latest; });
  co_await moved;
  if (end) end->Invoked.Remove(this, &ElevatorBehaviour::OnMoved);
  if (!_hasMoved) Log::Error("The elevator's " + trigger + " has not reported its end", this);
}

// ---- Who rides ----

Ref<IAttachment> ElevatorBehaviour::Rider() const {
  const std::vector<Ref<IAttachment>> inside = _characterAnchor->Attachments();
  return inside.empty() ? Ref<IAttachment>() : inside[0];
}

FlowParameters ElevatorBehaviour::ParametersOfRide() const {
  const Ref<IAttachment> passenger = Rider();
  const Ref<ObjectProxy> proxy = passenger ? PlaceholderOf(*passenger->Root()) : nullptr;
  FlowParameters parameters{
      {"ELEVATOR_ATTACHED_CHARACTER_ID", proxy ? passenger->ID() : std::string()},
      {"ELEVATOR_ATTACHED_CHARACTER_PROXIE_GUID", proxy ? proxy->ID().Id().Digits() : std::string()}};
  for (const FlowParameter& authored : _flowParameters) parameters.Set(authored.Key, authored.Value);
  return parameters;
}

// The doll is taken away from the floor that it has left.
ComingThing ElevatorBehaviour::Passenger() const {
  const std::optional<Guid> id = Guid::Parse(_arrivesIn->ElevatorAttachedCharacterProxieGUID());
  const auto dollhouse = CoreServices::Get<DollhouseService>();
  if (!id || !dollhouse) return ComingThing(std::unique_ptr<ProxySpawnOperation>());
  return ComingThing(dollhouse->Spawn({SerializableGuid(*id), AssetRef<>(*id)}, "DollhouseOffscreen"));
}

// Two don't fit in. Who has waited there lies in the tray again, with all that it holds; the cage's record forgets it
// in the same moment.
void ElevatorBehaviour::SendAwayWhoWaits() {
  const auto service = CoreServices::Get<IDestructionService>();
  for (const Ref<IAttachment>& waiting : _characterAnchor->Attachments()) {
    if (waiting->ID() == _arrivesIn->ElevatorAttachedCharacterID()) continue;
    const Ref<SceneObject> doll = waiting->Root();
    _characterAnchor->RemoveAttachment(*waiting);
    if (service) service->HandleDestruction(*doll, true);
  }
  if (const Ref<ObjectProxy> cage = PlaceholderOf(OwnObject())) cage->SaveData();
}

// ---- The screen ----

// While a curtain covers the floor, they are held and freed with that.
void ElevatorBehaviour::SetFingersFree(bool areFree) {
  const auto input = CoreServices::Get<InputService>();
  if (input && !IsLoadingScreenActive()) input->SetInputEnabled(areFree, "Dollhouse", true);
}

void ElevatorBehaviour::HideUI() {
  const auto registry = CoreServices::Get<IRegistryService>();
  const Ref<SceneObject> screen = registry ? registry->Get<SceneObject>("DollhouseUI") : nullptr;
  _hiddenUI = screen ? screen->GetComponent<DollhouseUI>() : nullptr;
  if (_hiddenUI) _hiddenUI->Hide();
}

void ElevatorBehaviour::Play(const Handle<AudioAsset>& up, const Handle<AudioAsset>& down) {
  Play(_elevatorMovingDirection == ElevatorDirection::Upward ? up : down);
}
void ElevatorBehaviour::Play(const Handle<AudioAsset>& sound) {
  if (_audioPlayer && sound) _audioPlayer->PlayResource(*sound);
}
void ElevatorBehaviour::Speak(const Handle<VoiceoverResource>& up, const Handle<VoiceoverResource>& down) const {
  VoiceoverPlayer::Play(_triggerSetup, _elevatorMovingDirection == ElevatorDirection::Upward ? up : down);
}
