// Hands that show how something is done, and what decides when they do.
#include <gtest/gtest.h>

#include <map>
#include <sstream>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/dollhouse/hints/tutorial_hint.h"
#include "game/touch/touch_manager.h"
#include "game/visuals/animators/animator_behaviour.h"
#include "input/input.h"
#include "object/type.h"
#include "render/camera.h"

namespace {
constexpr float Step = 0.05f;
std::string s_played;  // the times at which a hint began
float s_time = 0;
}  // namespace

class NotedHint : public Component, public ITutorialHint {
 public:
  Ref<SceneObject> HintTransform() const override { return OwnObject(); }
  const std::string& ID() const override { return OwnObject().Name(); }
  void Play() override {
    std::ostringstream time;
    time << std::round(s_time * 5) / 5 << " ";
    s_played += time.str();
  }
  void Stop(bool) override { s_played += "x "; }
};
TYPE(NotedHint, "Test.Hints.NotedHint") { type.Base<Component>(); }

TEST(TutorialHintsTest, AHandPlaysForAsLongAsItsStepsTakeAndOnlyThenTellsThatItIsDone) {
  const struct {
    const char* Type;
    float Seconds, Halfway;  // when it has drawn something over half its way
  } cases[] = {{"TapHint", 2.8f, 0}, {"DragHint", 7, 5}, {"DragAndTapHint", 13, 5}};
  for (const auto& [type, seconds, halfway] : cases) {
    SCOPED_TRACE(type);
    GameRun run;
    const std::string places = type == std::string("TapHint")
                                   ? ""
                                   : R"(, "StartTransform": "From", "TargetTransform": "To", "MovementDuration": 2)";
    SceneObject& hand =
        PutObject("Hand", R"({ "components": { ")" + std::string(type) + R"(": { "Visual": "Glove")" + places +
                              R"( } }, "children": { "Glove": { "active": false, "components": {} },
                                              "From": { "components": {} }, "To": { "position": [100, 0, 0], "components": {} } } })");
    for (const char* place : {"From", "To"}) hand.Find(place)->SetParent({}, Keep::World);
    const auto hint = hand.GetComponent<ITutorialHint>();
    const Ref<SceneObject> glove = hand.Find("Glove");
    int completed = 0;
    hint->HintCompleted.Add(&hand, [&] { ++completed; });

    hint->Play();
    GameRun::Frames(int(halfway / Step) + 1, Step);
    EXPECT_NEAR(hand.Position().x, halfway ? 50 : 0, 4);
    GameRun::Frames(int((seconds - halfway) / Step) - 3, Step);
    EXPECT_TRUE(glove->IsActive() && completed == 0);
    GameRun::Frames(6, Step);
    EXPECT_TRUE(!glove->IsActive() && completed == 1);
    EXPECT_EQ(hand.Position(), Vec3());  // where it began

    hint->Play();
    GameRun::Frames(10, Step);
    hint->Stop();
    GameRun::Frames(int(seconds / Step) + 10, Step);
    EXPECT_TRUE(!glove->IsActive() && completed == 1);
  }
}

TEST(TutorialHintsTest, APulseStandsOverItsButtonUntilItsAnimatorIsDone) {
  GameRun run;
  SceneObject& object = PutObject("Pulse", R"({ "components": {
      "PulseHint": { "ButtonRectTransform": "Button", "Animator": "Ring", "StartTrigger": "Pulse" } },
      "children": { "Button": { "position": [30, 40, 0], "components": { "CanvasRect": {} } },
                    "Ring": { "active": false, "position": [0, 0, 7], "components": { "Animator": {} } } } })");
  const auto hint = object.GetComponent<ITutorialHint>();
  const auto done = MakeAsset<ScriptableAnimatorStateEvent>();
  const ITutorialHint& pulse = *hint;
  Types::Of(typeid(pulse))
      .FindField("HintCompleteScriptableEvent")
      ->Edit(dynamic_cast<void*>(hint.Get()),
             [&](void* field) { *static_cast<Handle<ScriptableAnimatorStateEvent>*>(field) = done; });
  SceneObject& ring = *object.Find("Ring");
  int completed = 0;
  hint->HintCompleted.Add(&object, [&] { ++completed; });
  hint->Play();
  EXPECT_TRUE(ring.IsActive());
  EXPECT_EQ(ring.Position(), Vec3(30, 40, 7));
  done->Invoke({.Animator = SceneObject::Create("Another").AddComponent<Animator>()});
  EXPECT_EQ(completed, 0);
  for (int i = 0; i < 2; ++i) done->Invoke({.Animator = ring.GetComponent<Animator>()});
  EXPECT_EQ(completed, 1);
  hint->Stop();
  EXPECT_FALSE(ring.IsActive());
}

TEST(TutorialHintsTest, HandlesPlayAfterTheirDelayAgainAndAgainAndOnlyForIdleFingers) {
  const struct {
    const char *What, *Handle;
    std::multimap<float, std::string> Happens;  // a, A: activated, without delay; d: deactivated; fingers 1+ 1-
    float Until;
    const char* Played;
  } cases[] = {
      {"at once, once", "", {{0, "a"}}, 9, "0 "},
      {"after its delay", R"("DelayWaitTime": 3)", {{0, "a"}}, 9, "3 "},
      {"the delay is skipped", R"("DelayWaitTime": 3)", {{0, "A"}}, 9, "0 "},
      {"again, from start to start", R"("RepeatWaitTime": 5)", {{0, "a"}, {12, "d"}}, 20, "0 5 10 x "},
      {"ended while it waits", R"("DelayWaitTime": 3)", {{0, "a"}, {2, "d"}}, 9, "x "},
      {"a touch while it waits begins the delay anew",
       R"("DelayWaitTime": 3)",
       {{0, "i"}, {1, "1+"}, {3, "1-"}},
       9,
       "x 6 "},
      {"a touch ends what plays", R"("DelayWaitTime": 1)", {{0, "i"}, {2, "1+"}, {3, "1-"}}, 9, "1 x "},
      {"which may come back", R"("DelayWaitTime": 1)", {{0, "I"}, {2, "1+"}, {3, "1-"}}, 9, "1 x 4 "},
      {"the first finger that lifts counts",
       R"("DelayWaitTime": 3)",
       {{0, "i"}, {1, "1+"}, {2, "2+"}, {3, "1-"}},
       9,
       "x x 6 "},
  };
  for (const auto& [what, data, happens, until, played] : cases) {
    SCOPED_TRACE(what);
    GameRun run;
    TouchManager::Instance().AddCamera(SceneObject::Create("Eye").AddComponent<Camera>());
    SceneObject& object =
        PutObject("Hint", R"({ "components": { "NotedHint": {}, "TutorialHintHandle": { "TutorialHint": ".")" +
                              (*data ? ", " + std::string(data) : "") + R"( } }, "children": {
        "i": { "components": { "InactivityHintHandle": { "TutorialHintHandle": ".." } } },
        "I": { "components": { "InactivityHintHandle": { "TutorialHintHandle": "..", "RestartInactivityTimerOnHintInterrupted": true } } } } })");
    const auto handle = object.GetComponent<ITutorialHintHandle>();
    int told = 0;
    handle->HintStarting.Add(&object, [&] { ++told; });
    s_played.clear();
    auto next = happens.begin();
    for (s_time = 0; s_time < until; s_time += Step) {
      for (; next != happens.end() && next->first <= s_time + Step / 2; ++next) {
        const std::string& word = next->second;
        if (word == "a" || word == "A") handle->Activate(word == "A");
        if (word == "i" || word == "I") object.Find(word)->GetComponent<ITutorialHintHandle>()->Activate();
        if (word == "d") handle->Deactivate();
        if (word.size() == 2)
          Input::Feed({.Is = word[1] == '+' ? DeviceEvent::TouchBegan : DeviceEvent::TouchEnded,
                       .Position = {20, 20},
                       .Finger = word[0]});
      }
      GameRun::Frames(1, Step);
    }
    EXPECT_EQ(s_played, played);
    EXPECT_EQ(told,
              std::ranges::count_if(s_played, [](char c) { return c == ' '; }) - std::ranges::count(s_played, 'x'));
  }
}
