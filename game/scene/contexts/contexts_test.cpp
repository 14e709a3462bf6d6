/*
 * Pushes and pops contexts and checks what the handlers hear, written as one string: + for
 * entered, - for exited, ( for suspended and ) for resumed.
 */
#include <gmock/gmock.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/scene/contexts/stage_contexts.h"

TEST(StageContexts, SuspendAndResumeOneAnother) {
  GameRun game;
  auto& contexts = CoreServices::Own<IStageContextService>(std::make_unique<StageContextService>());
  std::string heard;
  const auto hear = [&](const std::string& name, std::string fields) -> StageContextHandler& {
    StageContextHandler& handler = *PutObject(name, R"({ "components": { "StageContextHandler": {)" + fields + "} } }")
                                        .GetComponent<StageContextHandler>();
    const auto write = [&heard, name](const char* what) {
      return [&heard, name, what](const StageContext& context) { heard += name + what + context.ID + " "; };
    };
    handler.ContextEntered.Add(&handler, write("+"));
    handler.ContextExited.Add(&handler, write("-"));
    handler.ContextSuspended.Add(&handler, write("("));
    handler.ContextResumed.Add(&handler, write(")"));
    return handler;
  };
  // Without an ID a handler hears of every context; the other hears only of its own, whatever the
  // case of the letters.
  hear("all", "");
  hear("one", R"("ContextID": "dollhouse")");

  contexts.PushContext({"Loading"});
  EXPECT_TRUE(contexts.IsActive({"loading"}));
  contexts.PushContext({"Dollhouse"});
  EXPECT_FALSE(contexts.IsActive({"Loading"}));
  EXPECT_EQ(contexts.PopContext()->ID, "Dollhouse");
  // Pushing Dollhouse suspends Loading first, and popping it tells the exit before Loading
  // resumes. For each change the handler that was added first is heard first.
  EXPECT_EQ(heard, "all+Loading all(Loading all+Dollhouse one+Dollhouse all-Dollhouse one-Dollhouse all)Loading ");

  // Who comes late hears only of the current one.
  contexts.PushContext({"Dollhouse"});
  StageContextHandler& late = hear("late", "");
  late.SetEnabled(false);
  heard.clear();
  late.SetEnabled(true);
  EXPECT_EQ(heard, "late+Dollhouse ");
  late.SetEnabled(false);

  while (contexts.PopContext()) heard.clear();
  // Popping the empty stack ends the loop, and heard stays empty because that last call tells
  // nobody anything.
  EXPECT_EQ(heard, "");
  EXPECT_FALSE(contexts.IsActive({"Loading"}));
}
