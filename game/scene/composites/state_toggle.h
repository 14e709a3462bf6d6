#pragma once
// StateToggle: moves a prop between a few looks or ways to behave, and saves which one it is in.
//
//   "components": {
//     "ToggleState:off": { "Name": "Off" }, "ToggleState:on": { "Name": "On" },
//     "StateToggle": {}                                            // the states of this object, in that order
//   },
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "StateToggle.ToggleNextState" },
//            { "on": "ToggleState:on.Entered", "call": "Bulb/SceneObject.SetActive", "with": true }, ... ]
//
// When the prop wakes, the saved state is entered, or the first one: what a state's events do must be enough to get
// there from the prop as it was authored.
#include <string>
#include <vector>

#include "game/core/services/disposable.h"
#include "game/core/services/generic_data.h"
#include "object/event.h"
#include "scene/component.h"

class Authoring;

enum class ToggleMode {
  Manual,    // there is no next state
  Sequence,  // one after the other, and round again
  Bag,       // in random order, all before any comes again
  Random     // any but the current one
};

class ToggleState : public Component {
  DESCRIBED;

 public:
  // For toggles that are made at run time; see AddState.
  static ToggleState& CreateToggleState(SceneObject& object, std::string name);

  Event<Ref<ToggleState>> Entered, Exited;

  const std::string& Name() const { return _name; }
  virtual void Enter() { Entered(this); }
  virtual void Exit() { Exited(this); }

 private:
  std::string _name;
};

class StateToggle : public Component, public IGenericDataReceiver, public IDisposable {
  DESCRIBED;

 public:
  // The state that is left, then the one that was entered. Not on waking.
  Event<Ref<ToggleState>> PreStateChanged, StateChanged;

  int CurrentStateIndex() const { return _currentIndex; }  // -1 until it wakes
  Ref<ToggleState> CurrentState() const;
  bool WasKept() const { return _data && _data->HasKey(SaveKey()); }  // it has changed before, perhaps in another visit
  ToggleMode Mode() const { return _mode; }
  void SetMode(ToggleMode mode) { _mode = mode; }

  // One that there is not, and the current one, change nothing.
  void SetState(int index);
  void SetState(const std::string& name);
  void SetPreviousState();
  void ToggleNextState();                 // as the mode has it; only while switched on
  void AddState(Ref<ToggleState> state);  // before it wakes: what is added later is never entered

  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override { _data = std::move(data); }
  void DataOutOfScope() override {}
  void Dispose() override { _currentIndex = -1; }

 protected:
  void OnWake() override;

 private:
  std::string SaveKey() const { return OwnObject().Name() + "StateToggle"; }
  int NextIndex();
  void ChangeTo(int index);
  void Enter(int index);
  void Author(Authoring& authoring);

  std::vector<Ref<ToggleState>> _states;
  ToggleMode _mode = ToggleMode::Sequence;
  int _count = 0;  // of the states that were there when it woke
  int _currentIndex = -1;
  std::vector<int> _bag;  // of indices still to come
  std::shared_ptr<IGenericData> _data;
};
