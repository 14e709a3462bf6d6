#include "game/stage_characters/acting_state.h"

#include <algorithm>

#include "animation/animator.h"
#include "game/stage_characters/character_handler.h"
#include "game/visuals/animators/animator_handler.h"
#include "loop/time.h"
#include "object/log.h"

namespace {
constexpr float Patience = 1;  // seconds after the clip
}

void ActingState::Begin(NameHash trigger, Ending ending, bool isHeard) {
  TakeBack();
  _trigger = trigger;
  _ending = ending;
  _isActing = isHeard && Animators() && Body();
  _hasBegun = false;
  _left = Patience;
  _playing.clear();
  if (!Animators()) return;
  if (ending.Interrupt != NameHash()) Animators()->ResetTrigger(ending.Interrupt);  // of what was over by itself
  if (ending.While != NameHash()) Animators()->SetBool(ending.While, true);
  Animators()->SetTrigger(trigger);
}

// Before the clip has begun, this is the end of what the doll did before.
void ActingState::OnEnd() {
  if (_hasBegun) _isActing = false;
}

void ActingState::Stop() {
  TakeBack();
  _isActing = false;
}

std::string ActingState::Update() {
  CharacterRootState::Update();
  if (IsActing()) CountDown();
  return IsActing() ? Name() : Next();
}

// Whatever its body begins that does not go on and on is given its time.
void ActingState::CountDown() {
  const Ref<Animator> body = Body();
  if (!body) return void(_isActing = false);
  _hasBegun = !body->GetBool(_trigger);
  _left -= Time::Delta();
  _playing.resize(size_t(body->LayerCount()));
  for (int layer = 0; layer < body->LayerCount(); ++layer) {
    const StateInfo next = body->NextState(layer), state = next ? next : body->CurrentState(layer);
    if (std::exchange(_playing[size_t(layer)], state.Path) == state.Path || state.Loops) continue;
    _left = std::max(_left, float(1 - state.Time) * state.Length / std::max(state.Speed, 0.1f) + Patience);
  }
  if (_left <= 0) Log::Warning(Handler().OwnObject().Name() + ": nothing has ended its " + Name(), Handler());
}

void ActingState::TakeBack() {
  if (!Animators() || _trigger == NameHash()) return;
  Animators()->ResetTrigger(_trigger);
  if (_ending.While != NameHash()) Animators()->SetBool(_ending.While, false);
}

void ActingState::Exit() {
  TakeBack();
  if (_isActing && Animators() && _ending.Interrupt != NameHash()) Animators()->SetTrigger(_ending.Interrupt);
  _trigger = {};
  _isActing = false;
  CharacterRootState::Exit();
}
