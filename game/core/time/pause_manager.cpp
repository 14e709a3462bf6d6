/*
 * Pausing and resuming are passed on in mirrored order: Pause raises Paused, sets the flags and
 * then tells the listeners, while Resume tells the listeners, clears the flags and then raises
 * Resumed. Objects take part as registered PausableComponents or through the two static events.
 * Routines are not told; they read the flag through IsGamePaused whenever their wait or gate is
 * asked.
 */
#include "game/core/time/pause_manager.h"

#include "animation/clip_player.h"
#include "game/core/time/component_states.h"
#include "scene/scenes.h"

namespace {
const SessionReset s_pauseManagerReset([] {
  PauseManager::Paused.Clear();
  PauseManager::Resumed.Clear();
});

// Clip players that play hold during the pause; the others are left as they are.
struct AnimationPauseHandler : Object {
  std::vector<Ref<ClipPlayer>> Animations;

  void OnPaused() {
    for (const Ref<ClipPlayer>& player : Scenes::FindAll<ClipPlayer>()) {
      // Only players that this pause switches off are remembered, so one that was already disabled
      // isn't enabled on resuming.
      if (!player->IsEnabled() || !player->IsPlaying()) continue;
      player->SetEnabled(false);
      Animations.push_back(player);
    }
  }
  void OnResumed() {
    // The list is emptied first, so the next pause starts afresh; players destroyed in the
    // meantime are skipped.
    for (const Ref<ClipPlayer>& player : std::exchange(Animations, {}))
      if (player) player->SetEnabled(true);
  }
};

const StartHook s_animations("Animation pause handler", StartHook::BeforeFirstScene, [] {
  static AnimationPauseHandler handler;
  handler.Animations.clear();
  PauseManager::Paused.Add(&handler, &AnimationPauseHandler::OnPaused);
  PauseManager::Resumed.Add(&handler, &AnimationPauseHandler::OnResumed);
});
}  // namespace

void PauseManager::Pause() {
  // Pauses are not counted: after two calls of Pause, one Resume ends the pause.
  if (_isPaused) return;
  Paused();
  _isPaused = true;
  Vantor::Patterns::States::Context::IsPaused = true;
  // Goes by index, since a listener may register another one and make the vector reallocate.
  // Listeners find the manager paused both here and in Resume.
  for (size_t i = 0; i < _listeners.size(); ++i)
    if (_listeners[i]) _listeners[i]->PauseBegin();
}

void PauseManager::Resume() {
  if (!_isPaused) return;
  for (size_t i = 0; i < _listeners.size(); ++i)
    if (_listeners[i]) _listeners[i]->PauseEnd();
  _isPaused = false;
  Vantor::Patterns::States::Context::IsPaused = false;
  Resumed();
}

void PauseManager::UnregisterListener(const PausableComponent& pausable) {
  const auto found = std::find_if(_listeners.begin(), _listeners.end(),
                                  [&](const Ref<PausableComponent>& known) { return known.Get() == &pausable; });
  if (found != _listeners.end()) _listeners.erase(found);
}

void PauseManager::Clear() {
  Singleton::Clear();
  ClearAll();
}

PausableComponent::PausableComponent(Ref<Object> owner, std::string identifier)
    : _owner(owner.As<IPausable>()), _identifier(std::move(identifier)) {
  // Thrown before registering, so the manager never gets a component without a usable owner.
  if (!_owner) throw Error("The owner must implement IPausable to use a PausableComponent");
  PauseManager::Instance().RegisterListener(this);
}

void PausableComponent::PauseBegin() {
  const Ref<PausableComponent> self = this;  // its owner may drop it
  if (_owner) _owner->OnPause();
  if (self) _isPaused = true;
}

void PausableComponent::PauseEnd() {
  const Ref<PausableComponent> self = this;
  if (_owner) _owner->OnResume();
  if (self) _isPaused = false;
}

void PausableComponent::Unregister() {
  if (!PauseManager::IsInstanceNull()) PauseManager::Instance().UnregisterListener(*this);
  // With the owner emptied, a later PauseBegin or PauseEnd changes only the component's own flag.
  _owner = nullptr;
}

void PausableBehaviour::OnEnabled() {
  PauseManager::Paused.Add(this, &PausableBehaviour::OnPaused);
  PauseManager::Resumed.Add(this, &PausableBehaviour::OnResumed);
}

void PausableBehaviour::OnDisabled() {
  PauseManager::Paused.Remove(this, &PausableBehaviour::OnPaused);
  PauseManager::Resumed.Remove(this, &PausableBehaviour::OnResumed);
}

namespace {
// While there is no manager, the game counts as running.
bool IsGamePaused() { return !PauseManager::IsInstanceNull() && PauseManager::Instance().IsPaused(); }
}  // namespace

RoutineWait WaitIfPaused(bool waitForEndOfFrame) {
  const auto hasResumed = [] { return !IsGamePaused(); };
  return waitForEndOfFrame && IsGamePaused() ? RoutineWait(RoutineWait::Kind::EndOfFrame, 0, hasResumed)
                                             : Until(hasResumed);
}

StoppableRoutine StartStoppableRoutine(Component& runner, Routine routine, bool isPausable) {
  StoppableRoutine started;
  // Shared by the handle and the gate, so Stop still reaches the routine from a copy of the
  // handle, and the gate can read it after the handle is gone.
  started._isStopped = std::make_shared<bool>(false);
  started._running = runner.StartRoutine(std::move(routine), [isStopped = started._isStopped, isPausable] {
    // Asked before the pause, so a routine stopped during a pause ends instead of being held until
    // the game resumes.
    if (*isStopped) return GateAnswer::End;
    return isPausable && IsGamePaused() ? GateAnswer::Hold : GateAnswer::Go;
  });
  return started;
}
