/*
 * Plays short scenes frame by frame and compares what the triggers told. Most scenes wire their
 * events in data to an Ear, or put Listeners in the room, and these append to the shared s_heard.
 * Heard then reads and empties it, so each check sees only what came since the last one. The
 * intersection test adds its own lambdas to the same string, while the test of the inactivity
 * timer notes seconds in a list. Every case has its own GameRun.
 */
#include <gtest/gtest.h>

#include "canvas/selectable.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/triggers/hotspot.h"
#include "game/scene/triggers/inactivity_behaviour.h"
#include "game/scene/triggers/intersection_trigger.h"
#include "game/scene/triggers/reactable_events.h"
#include "input/event_system.h"
#include "object/type.h"
#include "physics/body.h"
#include "physics/collider.h"

namespace {
std::string s_heard;
std::string Heard() { return std::exchange(s_heard, {}); }

struct Ear : Component {  // data wires what it should hear
  void Hear(const std::string& what) { s_heard += what; }
};

// Writes down its object's name, so the text tells who was reached. With IsNear off it hears from
// any distance.
struct Listener : Component, IEventProcessor {
  bool IsNear = true;
  bool IsRangeDependent() const override { return IsNear; }
  void ProcessEvent(IEventData&) override { s_heard += OwnObject().Name(); }
};

// The tag goes into the data as it stands, without escaping, so it must be free of quotes and
// backslashes.
SceneObject& PutTagged(std::string name, Vec3 position, const std::string& tag) {
  SceneObject& object = PutObject(name, R"({ "components": { "SceneObjectTags": { "Tags": [")" + tag + "\"] } } }");
  object.SetPosition(position);
  return object;
}
}  // namespace

TYPE(Ear, "Test.Triggers.Ear") {
  type.Base<Component>();
  type.Method("Hear", &Ear::Hear);
}

// A ball of 1 m, and a mug that comes, stays and goes: + = -
TEST(IntersectionTrigger, TellsWhoComesStaysAndLeaves) {
  constexpr const char* All = R"(["Entered", "Updated", "Exited"])";
  const struct {
    const char *Name, *Mask, *Dynamic;
    int Layer;
    bool MovesItself;
    const char* Heard;
  } cases[] = {
      {"a mug", All, "false", 7, false, "+==-"},        {"only the end", R"(["Exited"])", "false", 7, false, "-"},
      {"on another layer", All, "false", 6, false, ""}, {"the ball moves on and on", All, "false", 7, true, "+"},
      {"and may", All, "true", 7, true, "+==-"},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.Name);
    GameRun game;
    SceneObject& ball = PutObject("Ball", std::string(R"({ "components": { "SphereCollider": { "Radius": 1 },
      "IntersectionTrigger": { "LayerMask": ["Touchable"], "EventMask": )") +
                                              one.Mask + R"(, "IsDynamic": )" + one.Dynamic + " } } }");
    IntersectionTrigger& trigger = *ball.GetComponent<IntersectionTrigger>();
    // The sign is copied into the lambda, because the loop's own variable is gone by the time an
    // event comes.
    for (const auto& [event, sign] :
         {std::pair(&trigger.Entered, '+'), {&trigger.Updated, '='}, {&trigger.Exited, '-'}})
      event->Add(&ball, [sign = sign] { s_heard += sign; });
    SceneObject& mug = SceneObject::Create("Mug");
    mug.SetLayer(one.Layer);
    mug.AddComponent<Body>();
    mug.AddComponent<BoxCollider>().SetSize(Vec3(0.1f));
    // By frames: 5 is outside, the first 0.5 gives +, the next two give = each, the first 5 after
    // them gives -, and the last one nothing. That makes +==-.
    for (const float x : {5.0f, 0.5f, 0.5f, 0.5f, 5.0f, 5.0f}) {
      mug.SetPosition({x, 0, 0});
      // A millimetre in each frame is enough for a new pose. The entry is still told, as no move
      // was noted before it, but each later event is the first after a move one step after the
      // last, so it is kept back unless IsDynamic is set.
      if (one.MovesItself) ball.SetPosition({0, ball.Position().y + 0.001f, 0});
      game.Frames(1);
    }
    EXPECT_EQ(Heard(), one.Heard);
    // This corner lies about 1.56 m from the centre, outside the ball but within the box around
    // it.
    EXPECT_TRUE(trigger.Contains({0.9f, 0.9f, 0.9f})) << "its box counts";
    EXPECT_FALSE(trigger.Contains({1.1f, 0, 0}));
  }
}

// Volumes, then where somebody stands in each frame, and what is told in it.
TEST(Hotspot, TellsOfAWalkInAndOut) {
  // The sizes are whole edges, so the sides lie 4 m and 1 m from the centre.
  const char* box = R"("EnterVolume": { "type": "BoxBoundingVolume", "Size": [8, 8, 8] },
                       "StartVolume": { "type": "BoxBoundingVolume", "Size": [2, 2, 2] }, )";
  // In the first walk 1.9 keeps the visitor inside, thanks to the exit offset of 1, but the same
  // 1.9 at the end does not let him in again. From 2.1 he needs two frames to get out, one for
  // each state. With the boxes the offset moves each side by half of it, to 1.5 and 4.5: 1.4 and
  // 4.4 still hold him, 1.6 and 4.6 do not.
  const struct {
    const char* Volumes;
    std::vector<std::pair<float, const char*>> Walk;  // NAN: he is gone
  } cases[] = {
      {"", {{5, ""}, {1, "Entered"}, {1, "Started"}, {1.9f, ""}, {2.1f, "EndedEntered"}, {2.1f, "Exited"}, {1.9f, ""}}},
      {"", {{0, "Entered"}, {0, "Started"}, {NAN, "EndedEntered"}, {NAN, "Exited"}}},
      {box,
       {{3, "Entered"}, {3, ""}, {1, "Started"}, {1.4f, ""}, {1.6f, "EndedEntered"}, {4.4f, ""}, {4.6f, "Exited"}}},
  };
  for (const auto& [volumes, walk] : cases) {
    GameRun game;
    const Ref<SceneObject> visitor = PutTagged("Visitor", {5, 0, 0}, "Hotspot");
    SceneObject& place = PutObject("Place", R"({ "components": { "Ear": {}, "Hotspot": { )" + std::string(volumes) +
                                                R"("PlayerTag": "Hotspot" } }, "wire": [
      { "on": "Hotspot.Entered", "call": "Ear.Hear", "with": "Entered" },
      { "on": "Hotspot.Started", "call": "Ear.Hear", "with": "Started" },
      { "on": "Hotspot.Ended", "call": "Ear.Hear", "with": "Ended" },
      { "on": "Hotspot.Exited", "call": "Ear.Hear", "with": "Exited" }] })");
    // This also empties the string, so that the walk begins with nothing heard.
    EXPECT_EQ(Heard(), "Exited") << "once when it wakes";
    for (const auto& [x, told] : walk) {
      // NAN equals nothing, not even itself, hence isnan.
      std::isnan(x) ? DestroyNow(visitor) : visitor->SetPosition({x, 0, 0});
      game.Frames(1);
      EXPECT_EQ(Heard(), told) << x;
    }
    // Neither the destruction nor the frames after it may tell anything.
    DestroyNow(Ref(place));
    game.Frames(2);
    EXPECT_EQ(Heard(), "");
  }
}

TEST(ReactableEvents, ReachWhoIsNearAndWhoWantsAll) {
  GameRun game;
  const std::string tag = "ReactableEventReceiver";
  // The four differ in one thing each: a stands exactly on the border of the first radius, b is
  // far off but hears everything, c is the cake that is excepted later, and d bears the tag but
  // has no processor.
  PutTagged("a", {2, 0, 0}, tag).AddComponent<Listener>();
  PutTagged("b", {50, 0, 0}, tag).AddComponent<Listener>().IsNear = false;
  SceneObject& cake = PutTagged("c", {0, 0, 0}, tag);
  cake.AddComponent<Listener>();
  PutTagged("d", {0, 0, 0}, tag);
  IEventData event;
  ReactableEvents::SendEvent(event, 2);
  EXPECT_EQ(Heard(), "abc");
  // Now a is out of reach, since 1.99 squared is about 3.96 and its squared distance is 4. The
  // cake is excepted, and the null among the exceptions matches nobody.
  ReactableEvents::SendEvent(event, 1.99f, {cake, nullptr});
  EXPECT_EQ(Heard(), "b");
}

TEST(PeriodicTrigger, FiresAtOnceAndThenAfterEachInterval) {
  GameRun game;
  // Equal limits take the chance out of the interval. Interval itself is left out and so begins at
  // 0.
  PutObject("Cuckoo", R"({
    "components": { "Ear": {}, "Vantor.Triggers.Behaviours.PeriodicTrigger": { "MinInterval": 2, "MaxInterval": 2 } },
    "wire": [{ "on": "Vantor.Triggers.Behaviours.PeriodicTrigger.IntervalElapsed", "call": "Ear.Hear", "with": "!" }] })");
  // In frames of one second: the first has 1 >= 0 and fires, the second has 1 < 2 and is silent,
  // the third reaches 2 and fires again.
  for (const char* told : {"!", "", "!", "", "!"}) {
    game.Frames(1, 1);
    EXPECT_EQ(Heard(), told);
  }
}

TEST(SelectionTrigger, TellsApartWhoIsLeftAndWhoIsReplaced) {
  GameRun game;
  EventSystem& events = SceneObject::Create("Events").AddComponent<EventSystem>();
  SceneObject& field = PutObject("Field", R"({ "components": { "Ear": {},
    "SelectionTrigger": { "EventMask": ["Selected", "Deselected", "Supplanted"] } }, "wire": [
    { "on": "SelectionTrigger.Selected", "call": "Ear.Hear", "with": "+" },
    { "on": "SelectionTrigger.Deselected", "call": "Ear.Hear", "with": "-" },
    { "on": "SelectionTrigger.Supplanted", "call": "Ear.Hear", "with": "other" }] })");
  // After the null the field waits for a successor, but it is selected again itself, so no "other"
  // is heard. Only the last step, straight to another object, gives both "-" and "other".
  for (const auto& [next, told] : {std::pair<Ref<SceneObject>, const char*>(field, "+"),
                                   {nullptr, "-"},
                                   {field, "+"},
                                   {events.OwnObject(), "-other"}}) {
    events.Select(next);
    // Supplanted comes from OnUpdate and not from the selection itself, so frames have to pass
    // before the check.
    game.Frames(2);
    EXPECT_EQ(Heard(), told);
  }
}

// Seconds, and how many fingers touch the screen from then on.
TEST(Inactivity, CountsFromWhenTheLastFingerLifts) {
  // Each lift starts a full wait, even when an earlier one has run out: lifts at 21 and 61 give 51
  // and 91. A finger down from 5 to 75 gives 105. Of two fingers only the last one counts, so 50
  // gives 80. Repeated, the second time comes at 30 + 10 + 30 = 70.
  const struct {
    const char *Name, *Data;
    std::vector<std::pair<int, int>> Fingers;
    std::vector<int> Told;
  } cases[] = {
      {"once", R"("TimerDuration": 30)", {}, {30}},
      {"again and again", R"("TimerDuration": 30, "IsRepeated": true, "PostFireDelay": 10)", {}, {30, 70, 110}},
      {"a touch begins it anew", R"("TimerDuration": 30)", {{20, 1}, {21, 0}, {60, 1}, {61, 0}}, {51, 91}},
      {"a finger that stays", R"("TimerDuration": 30)", {{5, 1}, {75, 0}}, {105}},
      {"two fingers", R"("TimerDuration": 30)", {{5, 2}, {10, 1}, {50, 0}}, {80}},
      {"not yet", R"("TimerDuration": 30, "StartOnAwake": false)", {}, {}},
  };
  for (const auto& [name, data, fingers, expected] : cases) {
    SCOPED_TRACE(name);
    GameRun game;
    game.Frames(1, 1);
    SceneObject& board =
        PutObject("Board", std::string(R"({ "components": { "InactivityBehaviour": { )") + data + " } } }");
    std::vector<int> told;
    int second = 0, down = 0;
    // The lambda holds second by reference and so notes the moment of the event. That is why the
    // loop below counts with this variable and not with one of its own.
    board.GetComponent<InactivityBehaviour>()->TimerCompleted.Add(&board, [&] { told.push_back(second); });
    auto next = fingers.begin();
    for (second = 1; second <= 120; ++second) {
      if (next != fingers.end() && next->first == second) {
        // Only the difference to the fingers already down is fed. They are numbered from 0, and
        // the highest one goes first.
        for (; down < next->second; ++down) Input::Feed({.Is = DeviceEvent::TouchBegan, .Finger = down});
        // As when the system takes it away.
        for (; down > next->second; --down) Input::Feed({.Is = DeviceEvent::TouchCanceled, .Finger = down - 1});
        ++next;
      }
      game.Frames(1, 1);
    }
    EXPECT_EQ(told, expected);
  }
}

TEST(Inactivity, AButtonRemindsUntilItIsPressed) {
  GameRun game;
  SceneObject& object = PutObject("Button", R"({ "components": { "Button": {}, "Ear": {},
    "ButtonInactivityBehaviour": {} }, "wire": [
    { "on": "ButtonInactivityBehaviour.InitialTimerCompleted", "call": "Ear.Hear", "with": "first" },
    { "on": "ButtonInactivityBehaviour.RepeatTimerCompleted", "call": "Ear.Hear", "with": "again" }] })");
  game.Frames(1, 0);
  for (int i = 0; i < 2; ++i) {
    // 59 frames of 10 s are 590 s of silence. Within the next 50 s, up to 640 s, the first
    // reminder and two repeats must come.
    game.Frames(59, 10);
    EXPECT_EQ(Heard(), "");
    game.Frames(5, 10);
    EXPECT_EQ(Heard(), "firstagainagain");
    // The click is raised directly, without any input. It must set the wait back to its beginning,
    // as the second round expects the same silence and the same three reminders.
    object.GetComponent<Button>()->Clicked();
  }
}
