#include "game/dollhouse/hints/step_series.h"

#include <algorithm>

#include "assets/template.h"
#include "data/text.h"
#include "object/type.h"

TYPE(IStep, "Vantor.VIX.Hints.IStep") {}
TYPE(StepSeries, "Vantor.VIX.Hints.StepSeries") {
  type.Field("ID", &StepSeries::_id);
  type.Field("Steps", &StepSeries::_steps);
}

Ref<IStep> StepSeries::CurrentStep() const {
  return _stateMachine ? _stateMachine->GetState().As<IStep>() : Ref<IStep>();
}

bool StepSeries::IsCompleted() const { return CurrentStep() && StepIndex() == StepCount() - 1; }

int StepSeries::StepIndex() const {
  const Ref<IStep> current = CurrentStep();
  const auto found = std::ranges::find(_steps, current.Get(), &std::unique_ptr<IStep>::get);
  return current && found != _steps.end() ? int(found - _steps.begin()) : -1;
}

// States are told apart without letter case.
const IStep* StepSeries::FindRepeatedStep() const {
  for (auto step = _steps.begin(); step != _steps.end(); ++step)
    for (auto before = _steps.begin(); before != step; ++before)
      if (*step && *before && Compare((*step)->Name(), (*before)->Name(), TextOrder::IgnoreCase) == 0)
        return step->get();
  return nullptr;
}

void StepSeries::Prepare() {
  _stateMachine = std::make_unique<StateMachine>();
  _stateMachine->SetName(_id);
  for (size_t i = 0; i < _steps.size(); ++i) {
    _stateMachine->Add({std::shared_ptr<void>(), _steps[i].get()});  // the series keeps them
    if (i) _steps[i - 1]->SetNextStep(_steps[i]->Name());
  }
}

void StepSeries::StartSeries() {
  if (_steps.empty()) return;
  if (!_stateMachine) Prepare();
  StopSeries();
  _isRunning = true;
  _stateMachine->SetAutoUpdateEnabled(true);
  _stateMachine->StateEntered.Add(this, &StepSeries::OnStateEntered);
  _stateMachine->SetState(_steps.front()->Name());
  // Only from here on: a step that was left by starting again has not been completed.
  if (_isRunning) _stateMachine->StateExited.Add(this, &StepSeries::OnStateExited);
}

void StepSeries::OnStateEntered(Ref<IState> state) {
  const Ref<StepSeries> self = this;
  StepStarted(state.As<IStep>(), this);
  if (self && IsCompleted()) StopSeries();
}

void StepSeries::StopSeries() {
  if (!std::exchange(_isRunning, false)) return;
  _stateMachine->SetAutoUpdateEnabled(false);
  _stateMachine->StateEntered.Remove(this, &StepSeries::OnStateEntered);
  _stateMachine->StateExited.Remove(this, &StepSeries::OnStateExited);
  if (const Ref<IStep> step = CurrentStep()) step->Pause();
}

void StepSeries::PauseSeries() {
  if (!_isRunning) return;
  _stateMachine->SetAutoUpdateEnabled(false);
  if (const Ref<IStep> step = CurrentStep()) step->Pause();
}

void StepSeries::ResumeSeries() {
  if (!_isRunning) return;
  _stateMachine->SetAutoUpdateEnabled(true);
  if (const Ref<IStep> step = CurrentStep()) step->Resume();
}
