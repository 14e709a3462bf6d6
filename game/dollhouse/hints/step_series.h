#pragma once
// Step series: what leads a child through something, step by step. A step is a state that decides itself when it is
// done; the last one only closes the series, and stays.
//
//   const auto service = CoreServices::Get<IStepByStepService>();
//   const Ref<IStepSeriesHandler> menu = service ? service->GetStepSeriesHandler("MenuOfTheDayScreen") : nullptr;
//   if (menu) menu->SeriesCompleted.Add(this, &Counter::OnRecipeDone);
//
// A handler owns series and says which one runs. It is a component of a template that StepByStepInitializer names, and
// lives as long as the game runs.
#include <memory>
#include <string>
#include <vector>

#include "assets/asset_ref.h"
#include "game/core/time/state_machine.h"
#include "object/described.h"

class Template;

class IStep : public IState {
 public:
  virtual const std::string& NextStep() const = 0;  // its name
  virtual void SetNextStep(std::string name) = 0;
  virtual std::vector<AssetRef<Template>> GetData() const = 0;  // what shows it
  // While its series rests, whatever a child does is none of its business.
  virtual void Pause() = 0;
  virtual void Resume() = 0;
};

class IStepSeries {
 public:
  virtual ~IStepSeries() = default;
  Event<Ref<IStep>, Ref<IStepSeries>> StepCompleted, StepStarted;

  virtual Ref<IStep> CurrentStep() const = 0;  // none before the first start
  virtual const std::string& ID() const = 0;
  virtual bool IsCompleted() const = 0;  // the last step has begun
  virtual int StepCount() const = 0;
  virtual int StepIndex() const = 0;  // -1: none
  virtual void PauseSeries() = 0;
  virtual void ResumeSeries() = 0;  // only what runs
  virtual void StartSeries() = 0;   // with the first step
  virtual void StopSeries() = 0;    // the step stays the current one, but waits for nothing
};

class IStepSeriesHandler {
 public:
  virtual ~IStepSeriesHandler() = default;
  Event<Ref<IStepSeries>, Ref<IStepSeriesHandler>> SeriesCompleted, SeriesStarted;

  virtual const std::string& ID() const = 0;
  virtual Ref<IStepSeries> StepSeries() const = 0;           // that runs, or has just ended
  virtual void PrepareSeries() = 0;                          // once, as soon as all handlers are there
  virtual void StartNewSeries(Ref<IStepSeries> series) = 0;  // none: whichever comes next
};

class IStepByStepService {
 public:
  virtual ~IStepByStepService() = default;
  virtual Ref<IStepSeriesHandler> GetStepSeriesHandler(const std::string& handlerID) const = 0;  // or none
};

class StepSeries : public Object, public IStepSeries {
  DESCRIBED;

 public:
  Ref<IStep> CurrentStep() const override;
  const std::string& ID() const override { return _id; }
  bool IsCompleted() const override;
  int StepCount() const override { return int(_steps.size()); }
  int StepIndex() const override;
  void PauseSeries() override;
  void ResumeSeries() override;
  void StartSeries() override;
  void StopSeries() override;

  // One with the name of an earlier step, if there is any: such a series cannot start.
  const IStep* FindRepeatedStep() const;

 private:
  void Prepare();
  void OnStateEntered(Ref<IState> state);
  void OnStateExited(Ref<IState> state) { StepCompleted(state.As<IStep>(), this); }

  std::string _id;
  std::vector<std::unique_ptr<IStep>> _steps;
  std::unique_ptr<StateMachine> _stateMachine;  // made at the first start
  bool _isRunning = false;
};
