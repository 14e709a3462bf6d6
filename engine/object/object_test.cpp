/*
 * Checks the promises that Ref, Event, the maths helpers, Random and Log make to their callers.
 * Bell and Doll are small objects whose counter shows which calls arrived, and ISpeaker is an
 * interface outside the Object family. Random and Log keep global state, so their tests set it
 * first, and the Log test puts it back.
 */
#include "object/object.h"

#include <gtest/gtest.h>

#include "object/event.h"
#include "object/log.h"
#include "object/maths.h"
#include "object/random.h"

namespace {
struct ISpeaker {
  virtual ~ISpeaker() = default;
  virtual int Speak() = 0;
};
class Bell : public Object {
 public:
  int Rings = 0;
  void Ring() { ++Rings; }
  void RingTimes(int times) { Rings += times; }
};
class Doll : public Bell, public ISpeaker {
 public:
  int Speak() override { return 7; }
};
}  // namespace

TEST(Ref, ReadsAsEmptyAfterDeathAlsoWhenItsSlotIsTakenAgain) {
  auto doll = std::make_unique<Doll>();
  Ref<Doll> self = doll;
  Ref<Bell> base = self;
  // ISpeaker is no Object, so As casts across from Bell, and Ref casts back to Object to learn
  // slot and id.
  Ref<ISpeaker> speaker = base.As<ISpeaker>();
  EXPECT_EQ(speaker->Speak(), 7);
  EXPECT_EQ(base, self);
  doll.reset();
  // Takes the slot just freed, which heads the free list, but with a new id; only the id tells the
  // old references that their doll is gone.
  Doll successor;
  EXPECT_FALSE(self || base || speaker);
  EXPECT_EQ(self, Ref<Doll>());
  EXPECT_NE(self, Ref<Doll>(successor));
  EXPECT_THROW(speaker->Speak(), MissingObjectError);
}

TEST(Ref, ACopyOfAnObjectIsSomebodyElse) {
  auto original = std::make_unique<Bell>();
  Bell copy = *original;
  Ref<Bell> toCopy = copy;
  EXPECT_NE(copy.InstanceId(), original->InstanceId());
  original.reset();
  EXPECT_TRUE(toCopy);
}

TEST(Ref, ManyLivesShareTheTable) {
  std::vector<std::unique_ptr<Bell>> bells;
  std::vector<Ref<Bell>> refs;
  // These need at least 4096 slots, four doublings of the first 256. References hold slot numbers,
  // so moving the table does not hurt them.
  for (int i = 0; i < 3000; ++i) refs.emplace_back(bells.emplace_back(std::make_unique<Bell>()));
  for (int i = 0; i < 3000; i += 2) bells[i].reset();
  for (int i = 0; i < 3000; ++i) EXPECT_EQ(bool(refs[i]), i % 2 == 1);
}

TEST(Event, AddingAgainMovesToTheEndAndChangesCountFromTheNextRaise) {
  Event<int> event;
  Object owner;
  std::string heard;
  Handler<int> second(&owner, [&](int) { heard += 'b'; });
  Handler<int> first(&owner, [&](int) {
    heard += 'a';
    event.Remove(second);
    event.Add(&owner, [&] { heard += 'c'; });
  });
  event.Add(first);
  event.Add(second);
  // second is removed and the third handler added while this raise runs, yet second is still
  // called and the third is not.
  event(1);
  EXPECT_EQ(heard, "ab");
  event.Remove(first);
  event(1);
  EXPECT_EQ(heard, "abc");

  Bell bell;
  Event<int> times;
  times.Add(&bell, &Bell::RingTimes);
  // Adding the same method again does not double it: one RingTimes(3) and one Ring make 4, not 7.
  times.Add(&bell, &Bell::RingTimes);
  times.Add(&bell, &Bell::Ring);
  times(3);
  EXPECT_EQ(bell.Rings, 4);
  times.Remove(&bell, &Bell::RingTimes);
  times(3);
  EXPECT_EQ(bell.Rings, 5);
}

TEST(Event, TheDeadAreNotCalledAndAnErrorEndsTheRaise) {
  Event<> event;
  auto bell = std::make_unique<Bell>(), next = std::make_unique<Bell>();
  Object killer;
  event.Add(&killer, [&] { bell.reset(); });
  event.Add(bell.get(), &Bell::Ring);
  event.Add(&killer, [] { throw InvalidOperationError("enough"); });
  event.Add(next.get(), &Bell::Ring);
  EXPECT_THROW(event(), InvalidOperationError);
  EXPECT_EQ(next->Rings, 0);
}

TEST(Event, IsAValueWhoseWiredCallsStay) {
  Event<> event;
  Bell wired, code;
  event.Add(&code, &Bell::Ring);
  event.AddWired({&wired, &Bell::Ring});
  Event<> kept = event;
  // Drops what Add brought in and keeps the wired call. The copy still holds both, so after the
  // assignment each bell rings once more.
  event.Clear();
  event();
  EXPECT_EQ(wired.Rings, 1);
  EXPECT_EQ(code.Rings, 0);
  event = kept;
  event();
  EXPECT_EQ(wired.Rings, 2);
  EXPECT_EQ(code.Rings, 1);
}

TEST(Event, SurvivesItsOwnDeathDuringARaise) {
  auto event = std::make_unique<Event<>>();
  Bell bell;
  Object owner;
  // Destroys the event in the middle of its own raise; the bell behind it must still ring.
  event->Add(&owner, [&] { event.reset(); });
  event->Add(&bell, &Bell::Ring);
  (*event)();
  EXPECT_EQ(bell.Rings, 1);
}

TEST(Maths, AnglesTurnAboutZThenXThenYAndReadBack) {
  EXPECT_TRUE(Same(FromAngles({0, 90, 0}) * Vec3(0, 0, 1), Vec3(1, 0, 0)));
  EXPECT_TRUE(Same(FromAngles({90, 0, 0}) * Vec3(0, 0, 1), Vec3(0, -1, 0)));
  // With x at 90 or 270, y and z turn about the same line and cannot be told apart. So rotations
  // are compared, and of the numbers only x.
  for (Vec3 angles : {Vec3(10, 20, 30), Vec3(350, 270, 90), Vec3(80, 181, 359), Vec3(90, 40, 0), Vec3(270, 10, 0)}) {
    Vec3 read = ToAngles(FromAngles(angles));
    EXPECT_TRUE(Same(FromAngles(read), FromAngles(angles))) << angles.x << ' ' << angles.y << ' ' << angles.z;
    EXPECT_NEAR(read.x, angles.x, 0.1f);
  }
}

TEST(Maths, NameHashIsCrc32) {
  EXPECT_EQ(uint32_t(NameHash("123456789").Value), 0xCBF43926u);
  EXPECT_EQ(NameHash("").Value, 0);
}

TEST(Random, KeepsToItsBoundsAndCanBeReplayed) {
  Random::Seed(5);
  Random::State start = Random::GetState();
  std::vector<int> first;
  for (int i = 0; i < 100; ++i) first.push_back(Random::Range(-2, 3));
  EXPECT_EQ(*std::min_element(first.begin(), first.end()), -2);
  EXPECT_EQ(*std::max_element(first.begin(), first.end()), 2);
  EXPECT_EQ(Random::Range(4, 4), 4);
  Random::SetState(start);
  for (int number : first) EXPECT_EQ(Random::Range(-2, 3), number);
}

TEST(Log, WhatListenersLogIsOnlyPrinted) {
  Log::Print = Log::Printing::Nothing;
  Object owner;
  std::vector<std::string> heard;
  Log::Written.Add(&owner, [&](const LogLine& line) {
    heard.push_back(line.Text);
    Log::Warning("again");
  });
  Log::Error("once");
  Log::Exception(std::make_exception_ptr(FormatError("bad byte")));
  EXPECT_EQ(heard, (std::vector<std::string>{"once", "bad byte"}));
  // The listener captures locals of this test, so it must go before they do.
  Log::Written.RemoveAll(owner);
  Log::Print = Log::Printing::All;
}
