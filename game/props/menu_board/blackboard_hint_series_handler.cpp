#include "game/props/menu_board/blackboard_hint_series_handler.h"

#include <algorithm>

#include "authored/authoring.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/persistence/saves/save_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/view_events.h"
#include "object/log.h"
#include "object/type.h"

TYPE(BlackboardHintSeriesHandler, "Vantor.VIX.Content.MenuOfTheDayScreen.BlackboardHintSeriesHandler") {
  using Handler = BlackboardHintSeriesHandler;
  type.Base<Component>();
  type.Field("ID", &Handler::_id);
  type.Field("IntroSeries", &Handler::_introSeries);
  type.Field("RecycleIntroSeries", &Handler::_recycleIntroSeries);
  type.Field("StepSeriesCollection", &Handler::_stepSeriesCollection);
  type.Field("ViewKeys", &Handler::_viewKeys);
  type.Authoring(&Handler::Author);
}

void BlackboardHintSeriesHandler::Author(Authoring& authoring) {
  const auto check = [&](std::string_view field, const std::unique_ptr<::StepSeries>& series) {
    if (const IStep* step = series ? series->FindRepeatedStep() : nullptr)
      authoring.Mistake(field, series->ID() + " has two steps called " + step->Name());
  };
  check("IntroSeries", _introSeries);
  for (const auto& series : _stepSeriesCollection) check("StepSeriesCollection", series);
}

bool BlackboardHintSeriesHandler::ShouldDoFirstSeries() const {
  return !SaveManager::IsInstanceNull() && _introSeries && _introSeries->StepCount() > 0 &&
         !SaveManager::Instance().Load(SaveKey(), false);
}

void BlackboardHintSeriesHandler::PrepareSeries() {
  if (_stepSeries)
    return Log::Error("[Blackboard StepByStep] " + _stepSeries->ID() +
                      " is currently active; aborting series preparation.");
  _timerNextRecipeDelay.Completed.Add(this, &BlackboardHintSeriesHandler::StartNextSeries);
  std::vector<Ref<IStepSeries>> recipes;
  for (const auto& series : _stepSeriesCollection) recipes.push_back(series.get());
  const bool isFirst = ShouldDoFirstSeries();
  if (!isFirst && _recycleIntroSeries && _introSeries) recipes.push_back(_introSeries.get());
  _seriesBag = ShuffleBag<Ref<IStepSeries>>(std::move(recipes));
  StartNewSeries(isFirst ? Ref<IStepSeries>(_introSeries.get()) : Ref<IStepSeries>());
}

void BlackboardHintSeriesHandler::StartNewSeries(Ref<IStepSeries> series) {
  _timerNextRecipeDelay.Reset();
  if (_stepSeries) {
    _stepSeries->StopSeries();
    _stepSeries->StepStarted.Remove(this, &BlackboardHintSeriesHandler::OnStepStarted);
  }
  _stepSeries = series ? series : _seriesBag.GetNext();
  if (!_stepSeries) return;
  _stepSeries->StepStarted.Add(this, &BlackboardHintSeriesHandler::OnStepStarted);
  _stepSeries->StartSeries();
  if (!_viewKeys.empty()) {
    const Ref<View> current = FlowManager::IsInstanceNull() ? Ref<View>() : FlowManager::Instance().CurrentView();
    if (current && !IsOnView(current->Key)) _stepSeries->PauseSeries();
    GameEventDispatcher::AddEventHandler<ViewGameEvent>(this, &BlackboardHintSeriesHandler::OnViewGameEvent);
  }
  SeriesStarted(_stepSeries, this);
}

void BlackboardHintSeriesHandler::OnStepStarted(Ref<IStep>, Ref<IStepSeries>) {
  if (!_stepSeries->IsCompleted()) return;
  if (_stepSeries.As<::StepSeries>().Get() == _introSeries.get() && !SaveManager::IsInstanceNull())
    SaveManager::Instance().Save(SaveKey(), true);
  SeriesCompleted(_stepSeries, this);
}

void BlackboardHintSeriesHandler::OnPayoffShown() {
  if (_stepSeries && _stepSeries->IsCompleted() && !_timerNextRecipeDelay.IsStarted()) _timerNextRecipeDelay.Start();
}

bool BlackboardHintSeriesHandler::IsOnView(const std::string& key) const {
  return std::ranges::find(_viewKeys, key) != _viewKeys.end();
}

void BlackboardHintSeriesHandler::OnViewGameEvent(const ViewGameEvent& event) {
  if (!_stepSeries || !event.View || !IsOnView(event.View->Key)) return;
  switch (event.EventType) {
    case ViewEventType::ViewOpened:
      if (_stepSeries->IsCompleted()) return StartNextSeries();
      [[fallthrough]];
    case ViewEventType::FocusGained: return _stepSeries->ResumeSeries();
    case ViewEventType::ViewClosed:
    case ViewEventType::FocusLost: return _stepSeries->PauseSeries();
  }
}
