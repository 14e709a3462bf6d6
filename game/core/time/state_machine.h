#pragma once
// Named states: each frame the current state says which one should run next, by name.
//
//   class Closed : public State {
//    public:
//     Closed() : State("Closed") {}
//     std::string Update() override { return _isPulled ? "Open" : Name(); }
//   ...
//   StateMachine _machine{this};                 // never stepped once its owner is destroyed
//   _machine.Add(std::make_shared<Closed>());
//   _machine.SetState("Closed");
//   _machine.SetAutoUpdateEnabled(true);         // or call Update() each frame
//
// A switch completes when the current state reports that it has exited. A state that takes its time returns its own
// name from Update until then: asking again for the name that is awaited forces the switch. What Update
// returns always counts, also when the machine has switched inside it: a state that reports its exit from there returns
// the name of its successor.
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "loop/frame_loop.h"
#include "object/event.h"

class IState : public Object {
 public:
  Event<Ref<IState>> Entered, Exited;  // raised by the state when it has done so
  virtual const std::string& Name() const = 0;
  virtual void Enter() = 0;
  virtual void Exit() = 0;
  virtual std::string Update() = 0;  // the name of the state that should be current now
};

class State : public IState {
 public:
  explicit State(std::string name) : _name(std::move(name)) {}

  Event<Ref<IState>> Updated;
  const std::string& Name() const override { return _name; }
  void Enter() override { Entered(this); }
  void Exit() override { Exited(this); }
  std::string Update() override {
    Updated(this);
    return _name;
  }

 private:
  std::string _name;
};

class StateMachine : public Object {
 public:
  StateMachine() = default;
  explicit StateMachine(Ref<const Object> owner) : _owner(owner) {}
  StateMachine(const StateMachine&) = delete;
  ~StateMachine() override;

  Event<Ref<IState>> StateEntered, StateExited;

  const std::string& Name() const { return _name; }  // for messages
  void SetName(std::string name) { _name = std::move(name); }
  Ref<IState> GetState() const { return _state.get(); }                           // the current one, or none
  const std::vector<std::shared_ptr<IState>>& States() const { return _states; }  // in the order of adding

  // Names are told apart without regard to case. A state may belong to several machines.
  void Add(std::shared_ptr<IState> state);
  Ref<IState> Get(std::string_view name) const;
  void Remove(IState& state);

  void SetState(std::string_view name);  // a name that no state has leaves the machine without one
  // One step. An error of a state ends automatic steps, and reaches the caller.
  void Update();

  // A step each frame, before all components. The phase counts from the next time it is switched on.
  void SetAutoUpdateEnabled(bool isEnabled);
  std::type_index UpdateType() const { return _updateType; }
  void SetUpdateType(std::type_index phase) { _updateType = phase; }

 private:
  std::shared_ptr<IState> FindState(std::string_view name) const;
  void ChangeTo(std::string_view name);
  void OnEntered(Ref<IState> state) { StateEntered(state); }
  void OnExited(Ref<IState> state);

  Ref<const Object> _owner = this;  // a destroyed component keeps its members until the frame ends
  std::vector<std::shared_ptr<IState>> _states;
  std::shared_ptr<IState> _state;
  std::optional<std::string> _nextState;  // asked for while the current one exits
  std::string _name;
  std::type_index _updateType = typeid(Phases::Update);
  bool _isAutoUpdateEnabled = false;
};
