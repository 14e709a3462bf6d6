#pragma once
// The older form of state machine: a context component steps one of its state components each frame, and moves on when
// that says that it is done. New code uses StateMachine.
#include <functional>
#include <string>
#include <vector>

#include "game/core/services/observers.h"

namespace Vantor::Patterns::States {
class Context;

class State : public SubjectObserver {
  DESCRIBED;

 public:
  std::function<void(State&)> OnStateBegin;  // each time it begins
  std::function<void()> OnStateDone;         // once
  std::string StateId, NextStateID;
  bool IsRunning = false, IsDone = false;

  virtual Ref<Context> CurrentContext() const { return _currentContext; }
  virtual void AssignContext(Ref<Context> context) { _currentContext = context; }
  virtual void OnBegin();
  virtual void OnEnd();
  virtual void UpdateState() {}
  virtual void LateUpdateState() {}
  virtual std::string GetNextStateId() { return NextStateID; }

 private:
  Ref<Context> _currentContext;
};

class Context : public SubjectObserver {
  DESCRIBED;

 public:
  static inline bool IsPaused = false;  // all contexts at once
  std::vector<Ref<State>> States;
  int32_t ContextID = 0;  // 0, 1, 2... in the order of waking

  Ref<State> CurrentState() const { return _currentState; }
  const std::string& PreviousStateId() const { return _previousStateId; }
  virtual void AssignContextToAllStates();
  virtual Ref<State> GetState(std::string_view stateId) const;
  virtual void SetCurrentState(std::string_view stateId);  // none if no state has that id

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnLateUpdate() override;

 private:
  Ref<State> _currentState;
  std::string _previousStateId;
};
}  // namespace Vantor::Patterns::States
