#include "game/designer/designer.h"

#include <gmock/gmock.h>

#include "game/core/game_run_fixture.h"

using ::testing::ElementsAre;

namespace {
struct DesignerTest : testing::Test {
  using Steps = ClothingDesignerSteps;
  // Leaves only when it is told that its tray has gone.
  struct SlowStep : ClothingDesignerState {
    using ClothingDesignerState::ClothingDesignerState;
    void Exit() override { WasReverted = IsRevertRequested; }
    void FinishExit() { ClothingDesignerState::Exit(); }
    bool WasReverted = false;
  };

  DesignerTest() {
    const auto note = [this](const char* name) { return [this, name] { Left.emplace_back(name); }; };
    Machine.Add(std::make_shared<ExitState>(Steps::Entrance, Context, note("back")));
    for (const char* name : {Steps::Characters, Steps::Templates, Steps::Colors})
      Machine.Add(std::make_shared<SlowStep>(name, Context));
    Machine.Add(std::make_shared<ExitState>(Steps::Exit, Context, note("done")));
  }
  SlowStep& Step(const char* name) { return *Machine.Get(name).As<SlowStep>(); }

  GameRun Game;
  ClothingDesignerContext Context;
  StateMachine Machine;
  ClothingDesigner Designer{Machine};
  std::vector<std::string> Left;
};
}  // namespace

TEST_F(DesignerTest, WaitsForTheStepThatIsBeingLeft) {
  EXPECT_FALSE(Designer.TryGoToNextState()) << "nothing has begun";
  Designer.SetState(Steps::Characters);
  ASSERT_TRUE(Designer.TryGoToNextState());
  EXPECT_EQ(Designer.CurrentStateName(), Steps::Characters);
  Step(Steps::Characters).FinishExit();
  EXPECT_EQ(Designer.CurrentStateName(), Steps::Templates);
  EXPECT_EQ(Step(Steps::Characters).NextState->Name(), Steps::Templates);
  EXPECT_EQ(Step(Steps::Templates).PreviousState->Name(), Steps::Characters);
}

TEST_F(DesignerTest, TakesClothesBackOnlyOnTheWayFromTheCuts) {
  for (const auto& [from, isReverted] : {std::pair{Steps::Colors, false}, {Steps::Templates, true}}) {
    Designer.SetState(from);
    ASSERT_TRUE(Designer.TryGoToPreviousState());
    SlowStep& left = Step(from);
    EXPECT_EQ(left.WasReverted, isReverted) << from;
    left.FinishExit();
    EXPECT_FALSE(left.IsRevertRequested);
  }
}

TEST_F(DesignerTest, IsLeftAtBothEnds) {
  Designer.SetState(Steps::Characters);
  Designer.TryGoToPreviousState();
  Step(Steps::Characters).FinishExit();
  EXPECT_EQ(Designer.CurrentStateName(), Steps::Entrance);
  EXPECT_FALSE(Designer.TryGoToPreviousState());
  Designer.SetState(Steps::Colors);
  Designer.TryGoToNextState();
  Step(Steps::Colors).FinishExit();
  EXPECT_EQ(Designer.CurrentStateName(), Steps::Exit);
  EXPECT_FALSE(Designer.TryGoToNextState());
  EXPECT_THAT(Left, ElementsAre("back", "done"));
}
