// A doll that sneezes.
#include "game/stage_characters/acting_state.h"

#include <gmock/gmock.h>

#include "animation/controller_fixture.h"
#include "game/characters/built_doll_fixture.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/set_field_fixture.h"
#include "game/stage_characters/character_handler.h"
#include "game/visuals/animators/animator_handler.h"
#include "object/log.h"

namespace {
// The clip lasts 2 s. TELLS: who says that it is over.
constexpr const char* Manners = R"({
  "triggers": ["Sneeze", "Interrupt"], "bools": { "IsSneezing": true },
  "layers": [{ "name": "Base", "start": "Idle",
    "states": {
      "Idle": { "clip": "breathing" },
      "Sleep": { "clip": "breathing" },
      "Sneezing": { "start": "Sneeze", "states": { "Sneeze": { "clip": "sneezing" } },
        "behaviours": [{ "type": "AnimatorStateEventInvoker", "Flags": ["OnStateMachineExit"]TELLS }],
        "transitions": [{ "from": "Sneeze", "to": "exit", "at": 1 },
                        { "from": "Sneeze", "to": "exit", "when": ["Interrupt"], "fade": 0.2, "interrupts": true },
                        { "from": "Sneeze", "to": "exit", "when": ["!IsSneezing"], "fade": 0.2, "interrupts": true }] } },
    "transitions": [{ "from": "Idle", "to": "Sneezing", "when": ["Sneeze"] }, { "from": "Sneezing", "to": "Idle" }] }]
})";

struct SneezeData : ControllerFixture {
  Handle<ScriptableAnimatorStateMachineEvent> Over = MakeAsset<ScriptableAnimatorStateMachineEvent>();
  SneezeData() {
    for (const auto& [name, seconds, wrap] :
         {std::tuple("breathing", 4.0f, WrapMode::Loop), {"sneezing", 2.0f, WrapMode::Once}})
      Clips[name] = AnimationClip::Make(name, seconds, wrap, {});
  }
  Object* FindAsset(const Node& path, const ReferenceKind& kind) override {
    return path.Text() == "over" ? Over.Get() : ControllerFixture::FindAsset(path, kind);
  }
};

struct Sneezing : ActingState {
  using ActingState::Ending;
  Ending Ends;
  void Enter() override {
    ActingState::Enter();
    Act("Sneeze", &CharacterAnimatorEvents::SoloIdleBreakComplete, Ends);
  }
  std::string Next() override { return "Awake"; }
  CharacterInteractions Allows() const override { return {}; }
};

struct ActingStateTest : testing::Test {
  GameRun Game;
  SneezeData Data;
  BuiltDoll Doll;
  StateMachine Mind;
  std::shared_ptr<Sneezing> Sneeze = std::make_shared<Sneezing>();
  std::vector<std::string> Warnings;

  // Whether the clip's end is told, and whether the doll's data know that event.
  void Put(bool isTold = true, bool hasEvent = true) {
    SceneObject& object = PutObject("Doll", R"({ "components": {
      "Animator": {}, "AnimatorHandler": { "Animators": ["Animator"] }, "CharacterHandler": {} } })");
    Doll.Body = object.GetComponent<Animator>();
    std::string text = Manners;
    text.replace(text.find("TELLS"), 5, isTold ? R"(, "StateMachineExitedEvent": "over")" : "");
    Doll.Body->SetController(Data.Read(text));
    CharacterHandler& handler = *object.GetComponent<CharacterHandler>();
    handler.SetCharacterInstance(Doll);
    const Handle<CharacterAnimatorEvents> events = MakeAsset<CharacterAnimatorEvents>();
    if (hasEvent) events->SoloIdleBreakComplete = Data.Over;
    SetField(handler, "AnimatorEvents", events);
    Sneeze->Join(handler, "Sneezing");
    Mind.Add(Sneeze);
    Mind.Add(std::make_shared<State>("Awake"));
    Mind.SetState("Awake");
    GameRun::Frames(2);
    Log::Written.Add(&object, [this](const LogLine& line) { Warnings.push_back(line.Text); });
  }
  // For at most that long; how many seconds it has sneezed.
  float Run(float seconds) {
    int frames = 0;
    for (; frames < int(seconds * 60) && Mind.GetState()->Name() == "Sneezing"; ++frames) {
      GameRun::Frames(1);
      Mind.Update();
    }
    return float(frames) / 60;
  }
  bool Plays(const char* state) const {
    const StateInfo next = Doll.Body->NextState(0);
    return (next ? next : Doll.Body->CurrentState(0)).Is(state);
  }
};
}  // namespace

TEST_F(ActingStateTest, LastsAsLongAsItsClip) {
  Put();
  Mind.SetState("Sneezing");
  EXPECT_NEAR(Run(10), 2, 0.1f);
  EXPECT_TRUE(Plays("Idle"));
  EXPECT_THAT(Warnings, testing::IsEmpty());
}

TEST_F(ActingStateTest, IsOverASecondAfterAClipWhoseEndNobodyTells) {
  Put(false);
  Mind.SetState("Sneezing");
  EXPECT_NEAR(Run(10), 3, 0.1f);
  EXPECT_THAT(Warnings, testing::ElementsAre(testing::HasSubstr("Sneezing")));
}

TEST_F(ActingStateTest, IsOverAtOnceWithoutAnEventInData) {
  Put(true, false);
  Mind.SetState("Sneezing");
  EXPECT_LT(Run(10), 0.1f);
}

TEST_F(ActingStateTest, TakesBackATriggerThatNothingHasUsed) {
  Put();
  Doll.Body->Play("Sleep");
  GameRun::Frames(2);
  Mind.SetState("Sneezing");
  EXPECT_NEAR(Run(10), 1, 0.1f) << "who sleeps does not sneeze";
  Doll.Body->Play("Idle");
  GameRun::Frames(5);
  EXPECT_TRUE(Plays("Idle")) << "nor later";
}

TEST_F(ActingStateTest, BreaksOffWhenTheDollIsCalledAwayAndIsWholeTheNextTime) {
  Put();
  for (const auto& ends : {Sneezing::Ending{.Interrupt = "Interrupt"}, Sneezing::Ending{.While = "IsSneezing"}}) {
    Sneeze->Ends = ends;
    Mind.SetState("Sneezing");
    Run(0.5f);
    EXPECT_TRUE(Plays("Sneeze"));
    Mind.SetState("Awake");
    GameRun::Frames(2);
    EXPECT_TRUE(Plays("Idle"));
    Mind.SetState("Sneezing");  // while the first one still fades
    EXPECT_NEAR(Run(10), 2.2f, 0.15f);
    GameRun::Frames(30);
  }
}
