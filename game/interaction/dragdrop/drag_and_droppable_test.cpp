// Whose finger a thing follows, and what is told of it in which order.
#include <gtest/gtest.h>

#include "device/app.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/interaction/dragdrop/drag_and_droppable.h"
#include "game/touch/pointer_trigger.h"
#include "object/log.h"

namespace {
struct DragAndDroppableTest : testing::Test {
  GameRun Game;
  std::string Told;
  Ref<DragAndDroppable> Mug =
      PutObject("Mug", R"({ "components": { "PointerTrigger": { "EventMask": ["DragStarted", "DragEnded"] },
                                            "DragAndDroppable": { "Trigger": "PointerTrigger" } } })")
          .GetComponent<DragAndDroppable>();

  DragAndDroppableTest() {
    for (const auto& [event, news] : {std::pair(&Mug->DragStarted, "drag "),
                                      {&Mug->DragEnded, "dragged "},
                                      {&Mug->DropStarted, "drop "},
                                      {&Mug->DropEnded, "dropped "}})
      event->Add(Mug.Get(), [this, news = news] { Told += news; });
  }
  static PointerPtr Finger(int id) {
    const auto finger = std::make_shared<PointerEvent>();
    finger->Id = id;
    return finger;
  }
  std::string After(const std::function<void()>& what) {
    Told.clear();
    what();
    return Told;
  }
};
}  // namespace

TEST_F(DragAndDroppableTest, BelongsToOneFingerUntilItHasLanded) {
  PointerTrigger& trigger = *Mug->Trigger();
  const PointerPtr first = Finger(0), second = Finger(1);
  EXPECT_EQ(After([&] { trigger.OnEndDrag(first); }), "") << "it had not begun";
  EXPECT_EQ(After([&] { trigger.OnBeginDrag(first); }), "drag ");
  EXPECT_EQ(After([&] { trigger.OnBeginDrag(second), trigger.OnEndDrag(second); }), "");
  EXPECT_EQ(After([&] { trigger.OnEndDrag(first); }), "dragged drop ");
  EXPECT_EQ(Mug->EventData(), first);
  EXPECT_EQ(After([&] { trigger.OnBeginDrag(second); }), "") << "it still falls";
  EXPECT_EQ(After([&] { trigger.OnBeginDrag(first); }), "drag ") << "caught in its fall";
  EXPECT_EQ(After([&] { Mug->Cancel(); }), "dragged drop dropped ");
  EXPECT_FALSE(Mug->EventData());
  EXPECT_EQ(After([&] { Mug->Cancel(); }), "");
  EXPECT_EQ(After([&] { trigger.OnBeginDrag(second); }), "drag ");
  EXPECT_EQ(After([&] { App::FocusChanged(false); }), "dragged drop dropped ") << "nobody may come back";
  EXPECT_EQ(After([&] { trigger.OnBeginDrag(first), App::Quitting(); }), "drag dragged drop dropped ");
}

TEST_F(DragAndDroppableTest, LandsWhoeverFailsToHearOfIt) {
  Log::Print = Log::Printing::Nothing;
  Object deaf;
  for (auto* event : {&Mug->DragStarted, &Mug->DragEnded, &Mug->DropStarted, &Mug->DropEnded})
    event->Add(&deaf, [] { throw Error("nothing heard"); });
  EXPECT_EQ(After([&] { Mug->Trigger()->OnBeginDrag(Finger(0)), Mug->Cancel(); }), "drag dragged drop dropped ");
  EXPECT_FALSE(Mug->IsDropping() || Mug->EventData());
  Log::Print = Log::Printing::All;
}
