/*
 * Drives a door through a queue of work and compares what it said with the expected order. Each
 * Ask sends its requests before the first frame, then runs ten frames, enough for all of them to
 * finish.
 */
#include "game/core/time/work_queue.h"

#include <gtest/gtest.h>

#include "game/core/game_run_fixture.h"
#include "object/log.h"

namespace {
// A door that takes three frames to open, and can break while it does.
class Door : public Object {
 public:
  Door() {
    _work.Add({.Name = "Open",
               .Begin = [this] { Begin("open"); },
               .IsDone = [this] { return Step() > 2; },
               .End = [this] { Say("opened"); },
               .Opposite = "Close"});
    _work.Add(
        {.Name = "Close", .Begin = [this] { Begin("close"); }, .End = [this] { Say("closed"); }, .Opposite = "Open"});
    _work.Add({.Name = "Ring", .Begin = [this] { Say("ring"); }, .IsRepeated = true});
    _work.Add({.Name = "Lock", .Begin = [this] { Say("lock"); }, .Fits = [this] { return _isLockable; }});
    _work.Ended.Add(this, [this](const std::string& name) {
      if (name == "Close") _isLockable = true;
    });
  }

  std::string Ask(std::initializer_list<const char*> requests) {
    _told.clear();
    for (const char* request : requests) _work.Ask(request);
    GameRun::Frames(10);
    EXPECT_TRUE(_work.IsIdle());
    return _told;
  }
  const char* BreaksAt = "";

 private:
  void Say(const std::string& what) {
    // Noted before the error is thrown, so the trace also shows the part that broke.
    _told += what + ' ';
    if (what == BreaksAt) throw FormatError("broken");
  }
  void Begin(const char* what) {
    _steps = 0;
    Say(what);
  }
  int Step() {
    // Opening is done when the third step returns 3; the second step lies in the middle and can
    // break there.
    if (++_steps == 2) Say("creak");
    return _steps;
  }

  std::string _told;
  int _steps = 0;
  bool _isLockable = false;
  // Declared last and so destroyed first, while the members its callbacks use still exist.
  WorkQueue _work{*this};
};
}  // namespace

TEST(WorkQueue, DoesOnePieceAfterTheOtherAndNeverGetsStuck) {
  const GameRun game;
  Door door;
  EXPECT_EQ(door.Ask({"Open", "Ring", "Ring", "Close", "Close"}), "open creak opened ring ring close closed ");
  // Ring begins at once, so Open is still waiting when Close takes it back.
  EXPECT_EQ(door.Ask({"Ring", "Open", "Close"}), "ring close closed ");
  EXPECT_EQ(door.Ask({"Open", "Open"}), "open creak opened open creak opened ") << "the second came while it opened";
  EXPECT_EQ(door.Ask({"Lock"}), "lock ");
  Log::Print = Log::Printing::Nothing;
  // The error strikes in Begin, in IsDone and in End. Each time the door must still report
  // "opened" and go on to close.
  for (const char* part : {"open", "creak", "opened"}) {
    door.BreaksAt = part;
    EXPECT_TRUE(door.Ask({"Open", "Close"}).ends_with("opened close closed ")) << part;
  }
  Log::Print = Log::Printing::All;
  EXPECT_THROW(door.Ask({"Paint"}), ArgumentError);
  EXPECT_EQ(Door().Ask({"Lock"}), "") << "it has never been closed";
}
