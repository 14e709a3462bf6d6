#pragma once
// BlackboardHintSeriesHandler: the recipes of the menu, and which one it shows now. One runs at a time, on whatever
// boards there are; it goes on where it was when the room is entered again.
//
//   "BlackboardHintSeriesHandler": { "ID": "MenuOfTheDayScreen", "ViewKeys": ["MAIN_FLOOR"], "IntroSeries": { ... },
//                                    "StepSeriesCollection": [{ "ID": "Pizza", "Steps": [...] }, ...] }
//
// The first recipe of all is the intro, at each start of the game until it has been cooked once.
#include "game/core/time/timer.h"
#include "game/core/values/shuffle_bag.h"
#include "game/dollhouse/hints/step_series.h"
#include "scene/component.h"

class Authoring;
struct ViewGameEvent;

class BlackboardHintSeriesHandler : public Component, public IStepSeriesHandler {
  DESCRIBED;

 public:
  static constexpr const char* SaveKeySuffix = "_FirstCompleted";
  static constexpr float NextRecipeDelay = 3;  // seconds

  const std::string& ID() const override { return _id; }
  Ref<IStepSeries> StepSeries() const override { return _stepSeries; }
  void PrepareSeries() override;
  void StartNewSeries(Ref<IStepSeries> series) override;

  // A board shows that the recipe is done: soon the next one begins. Whoever says so first counts.
  void OnPayoffShown();

 private:
  void Author(Authoring& authoring);
  void OnStepStarted(Ref<IStep>, Ref<IStepSeries>);
  void OnViewGameEvent(const ViewGameEvent& event);
  void StartNextSeries() { StartNewSeries({}); }
  bool IsOnView(const std::string& key) const;
  std::string SaveKey() const { return _id + SaveKeySuffix; }
  bool ShouldDoFirstSeries() const;

  std::string _id;
  std::unique_ptr<::StepSeries> _introSeries;
  bool _recycleIntroSeries = false;  // it joins the others once it has been cooked
  std::vector<std::unique_ptr<::StepSeries>> _stepSeriesCollection;
  std::vector<std::string> _viewKeys;  // elsewhere the recipe rests; none: it never does

  Ref<IStepSeries> _stepSeries;
  ShuffleBag<Ref<IStepSeries>> _seriesBag;
  AutoTimer _timerNextRecipeDelay{this, NextRecipeDelay};
};
