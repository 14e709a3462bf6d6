// Series of steps: which one waits for the child, and what their owner hears.
#include "game/dollhouse/hints/step_series.h"

#include <gmock/gmock.h>

#include "assets/template.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "object/type.h"
#include "scene/component.h"

using testing::ElementsAre;

namespace {
std::string s_done;  // the step that the child has just done
std::vector<std::string> s_told;
}  // namespace

class ToldStep : public IStep {
  DESCRIBED;

 public:
  const std::string& Name() const override { return _name; }
  const std::string& NextStep() const override { return _nextStep; }
  void SetNextStep(std::string name) override { _nextStep = std::move(name); }
  std::vector<AssetRef<Template>> GetData() const override { return {}; }
  void Pause() override { s_told.push_back(_name + " rests"); }
  void Resume() override { s_told.push_back(_name + " goes on"); }
  void Enter() override { Entered(this); }
  void Exit() override { Exited(this); }
  std::string Update() override { return s_done == _name ? _nextStep : _name; }

 private:
  std::string _name, _nextStep;
};
TYPE(ToldStep, "Test.Hints.ToldStep") {
  type.Base<IStep>();
  type.Field("Name", &ToldStep::_name);
}

class SeriesOwner : public Component {
  DESCRIBED;

 public:
  StepSeries Series;
};
TYPE(SeriesOwner, "Test.Hints.SeriesOwner") {
  type.Base<Component>();
  type.Field("Series", &SeriesOwner::Series);
}

namespace {
struct StepSeriesTest : testing::Test {
  GameRun Game;
  StepSeries& Series = PutObject("Owner", R"({ "components": { "SeriesOwner": { "Series": { "ID": "Tea", "Steps": [
      { "type": "ToldStep", "Name": "Water" }, { "type": "ToldStep", "Name": "Leaves" },
      { "type": "ToldStep", "Name": "Served" }] } } } })")
                           .GetComponent<SeriesOwner>()
                           ->Series;

  StepSeriesTest() {
    s_done.clear();
    s_told.clear();
    Series.StepStarted.Add(&Series, [](Ref<IStep> step, Ref<IStepSeries>) { s_told.push_back(step->Name()); });
    Series.StepCompleted.Add(&Series,
                             [](Ref<IStep> step, Ref<IStepSeries>) { s_told.push_back(step->Name() + " done"); });
  }
  void Do(const std::string& step) {
    s_done = step;
    Game.Frames(2);
  }
};
}  // namespace

TEST_F(StepSeriesTest, StepsFollowOneAnotherAndTheLastOneStays) {
  EXPECT_EQ(Series.StepIndex(), -1);
  Series.StartSeries();
  Do("Water");
  EXPECT_FALSE(Series.IsCompleted());
  Do("Leaves");
  EXPECT_TRUE(Series.IsCompleted());
  EXPECT_EQ(Series.StepIndex(), 2);
  Do("Served");
  EXPECT_THAT(s_told, ElementsAre("Water", "Water done", "Leaves", "Leaves done", "Served", "Served rests"));

  s_told.clear();
  s_done.clear();
  Series.StartSeries();
  EXPECT_THAT(s_told, ElementsAre("Water")) << "what has ended is not completed once more by beginning again";
  EXPECT_EQ(Series.StepIndex(), 0);
}

TEST_F(StepSeriesTest, NothingCountsWhileItRestsOrHasBeenStopped) {
  Series.ResumeSeries();
  Series.PauseSeries();
  Series.StartSeries();
  Series.PauseSeries();
  Do("Water");
  EXPECT_EQ(Series.StepIndex(), 0);
  Series.ResumeSeries();
  Game.Frames(2);
  EXPECT_EQ(Series.StepIndex(), 1);
  Series.StopSeries();
  Series.ResumeSeries();
  Do("Leaves");
  EXPECT_EQ(Series.StepIndex(), 1);
  EXPECT_THAT(s_told, ElementsAre("Water", "Water rests", "Water goes on", "Water done", "Leaves", "Leaves rests"));
}
