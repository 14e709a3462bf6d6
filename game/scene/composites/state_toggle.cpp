/*
 * Keeps a prop in one of several states and moves it between them. SetState and ToggleNextState
 * choose an index, and ChangeTo does the rest: it exits the old state, enters the new one, raises
 * StateChanged and saves the index. An index of -1, before waking and after disposal, makes these
 * calls do nothing. _count is fixed on waking, so the indices in use stay below it even if states
 * are added later.
 */
#include "game/scene/composites/state_toggle.h"

#include <numeric>

#include "authored/authoring.h"
#include "game/core/values/lists.h"
#include "game/scene/composites/composite_object.h"
#include "object/type.h"

ToggleState& ToggleState::CreateToggleState(SceneObject& object, std::string name) {
  if (name.find_first_not_of(" \t\r\n") == std::string::npos) throw ArgumentError("name", "A state needs one");
  ToggleState& state = object.AddComponent<ToggleState>();
  state._name = std::move(name);
  return state;
}

void StateToggle::OnWake() {
  // A saved index outside 0 to _count - 1, as when there are fewer states than before, falls back
  // to 0. With no states nothing is entered and the index stays -1.
  const int saved = _data ? _data->Get<int32_t>(SaveKey()) : 0;
  _count = int(_states.size());
  if (_count > 0) Enter(saved >= 0 && saved < _count ? saved : 0);
}

void StateToggle::AddState(Ref<ToggleState> state) {
  if (!state) throw ArgumentError("state");
  if (std::ranges::find(_states, state) == _states.end()) _states.push_back(state);
}

Ref<ToggleState> StateToggle::CurrentState() const {
  return _currentIndex < 0 ? Ref<ToggleState>() : _states[size_t(_currentIndex)];
}

void StateToggle::SetState(int index) {
  // Refusing the current index keeps a state from being exited and entered again.
  if (_currentIndex < 0 || index < 0 || index >= _count || index == _currentIndex) return;
  PreStateChanged(CurrentState());
  ChangeTo(index);
}

void StateToggle::SetState(const std::string& name) {
  const auto named = std::ranges::find_if(_states, [&](const auto& state) { return state && state->Name() == name; });
  if (named != _states.end()) SetState(int(named - _states.begin()));
}

void StateToggle::SetPreviousState() { SetState(_currentIndex > 0 ? _currentIndex - 1 : _count - 1); }

void StateToggle::ToggleNextState() {
  if (_currentIndex < 0 || !IsActiveAndEnabled()) return;
  PreStateChanged(CurrentState());
  if (_mode != ToggleMode::Manual) ChangeTo(NextIndex());
}

int StateToggle::NextIndex() {
  // _count is at least 1 here, as ToggleNextState returns early unless a state is current.
  if (_count < 2 || _mode == ToggleMode::Sequence) return (_currentIndex + 1) % _count;
  if (_mode == ToggleMode::Random) {
    // One number fewer is drawn than there are states, and those from the current index on move up
    // by one. Of five states with 2 current, 0 and 1 stay, while 2 and 3 become 3 and 4.
    const int other = Random::Range(0, _count - 1);
    return other < _currentIndex ? other : other + 1;
  }
  if (_bag.empty()) {
    _bag.resize(size_t(_count));
    std::iota(_bag.begin(), _bag.end(), 0);
    // A new bag leaves out the current state, so the last of one bag does not come again as the
    // first of the next.
    std::erase(_bag, _currentIndex);
    Shuffle(_bag);
  }
  const int next = _bag.back();
  _bag.pop_back();
  return next;
}

void StateToggle::ChangeTo(int index) {
  if (const Ref<ToggleState> left = CurrentState()) left->Exit();
  Enter(index);
  StateChanged(CurrentState());
  // _currentIndex and not index is saved, since a listener may have moved on to another state
  // meanwhile.
  if (_data) _data->Set(SaveKey(), int32_t(_currentIndex));
}

void StateToggle::Enter(int index) {
  _currentIndex = index;
  if (const Ref<ToggleState> entered = CurrentState()) entered->Enter();
}

void StateToggle::Author(Authoring& authoring) {
  authoring.Default(_states, GetAllBelow<ToggleState>(Inactive::Include));
  if (_states.empty()) authoring.Mistake("States", "there is none to toggle");
  // A name has to be unique within the toggle, since SetState by name takes the first match.
  for (size_t i = 0; i < _states.size(); ++i)
    for (size_t j = 0; j < i; ++j)
      if (_states[i] && _states[j] && _states[i]->Name() == _states[j]->Name())
        authoring.Mistake("States", "two are called \"" + _states[i]->Name() + '"');
  // Both would be saved in the same place.
  if (const Ref<CompositeObject> prop = GetAbove<CompositeObject>())
    for (const Ref<StateToggle>& other : prop->GetAllBelow<StateToggle>(Inactive::Include))
      if (other != this && other->SaveKey() == SaveKey())
        authoring.Mistake("States", "another toggle of this prop is on an object called " + OwnObject().Name());
}

TYPE(ToggleMode, "Vantor.Game.StateToggling.ToggleMode") {
  type.Member("Manual", ToggleMode::Manual);
  type.Member("Sequence", ToggleMode::Sequence);
  type.Member("Bag", ToggleMode::Bag);
  type.Member("Random", ToggleMode::Random);
}

TYPE(ToggleState, "Vantor.Game.StateToggling.ToggleState") {
  type.Base<Component>();
  type.Field("Name", &ToggleState::_name);
  type.Event("Entered", &ToggleState::Entered);
  type.Event("Exited", &ToggleState::Exited);
}

TYPE(StateToggle, "Vantor.Game.StateToggling.StateToggle") {
  type.Base<Component>();
  type.Field("States", &StateToggle::_states);
  type.Field("ToggleMode", &StateToggle::_mode);
  type.Event("PreStateChanged", &StateToggle::PreStateChanged);
  type.Event("StateChanged", &StateToggle::StateChanged);
  // SetState has two overloads, so the signature is given to pick one; data calls the one by index
  // SetStateIndex.
  type.Method<void(const std::string&)>("SetState", &StateToggle::SetState);
  type.Method<void(int)>("SetStateIndex", &StateToggle::SetState);
  type.Method("SetPreviousState", &StateToggle::SetPreviousState);
  type.Method("ToggleNextState", &StateToggle::ToggleNextState);
  type.Authoring(&StateToggle::Author);
}
