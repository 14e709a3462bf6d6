/*
 * Fires an event at three handlers, one without the named method and one destroyed mid-pass, then
 * calls methods by a part of their name.
 */
#include <gtest/gtest.h>

#include "game/core/game_run_fixture.h"
#include "game/core/services/game_events.h"
#include "object/type.h"

namespace {
struct Clock : Object {
  void OnGameEventExample1(Ref<Object>, const ValueList& args) {
    Heard += *args.at(0).Get<std::string>();
    if (Then) Then();
  }
  void Chime(int hours) { Heard += std::to_string(hours); }
  void ChimeTwice() { Heard += "!"; }
  std::string Heard;
  std::function<void()> Then;
};
}  // namespace

TYPE(Clock, "Test.Clock") {
  type.Method("OnGameEventExample1", &Clock::OnGameEventExample1);
  type.Method("Chime", &Clock::Chime);
  type.Method("ChimeTwice", &Clock::ChimeTwice);
}

TEST(GameEvents, ReachTheMethodOfTheirName) {
  GameRun game;
  const auto& example = TypeSafeEnum::CastedImplicitOperator<GameEvent>("OnGameEventExample1");
  GameEvents::Fire(example, {});
  Clock first;
  auto second = std::make_unique<Clock>();
  Object deaf;
  for (Object* handler : {&deaf, static_cast<Object*>(&first), static_cast<Object*>(second.get())})
    GameEvents::Register(example, handler);
  // Runs inside first's own handler, so Fire has to pass over a registered handler that has just
  // ended.
  first.Then = [&] { second.reset(); };  // the next in the list
  GameEvents::Fire(example, first, {"a"});
  EXPECT_FALSE(second);
  GameEvents::Unregister(example, first);
  GameEvents::Fire(example, first, {"b"});
  EXPECT_EQ(first.Heard, "a");

  // Both names contain "Chime": the int goes to Chime, which adds "3", while ChimeTwice takes
  // nothing and adds "!".
  MethodInvoker::CallMethodWithNameContaining(first, "Chime", int32_t(3));
  EXPECT_EQ(first.Heard, "a3!");
}
