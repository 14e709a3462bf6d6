#include <gmock/gmock.h>

#include "animation/controller_data.h"
#include "animation/controller_fixture.h"
#include "assets/asset_fixture.h"
#include "data/crypto.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/visuals/animators/animator_moment.h"
#include "game/visuals/animators/animator_overrides.h"
#include "game/visuals/animators/animator_state_event_invoker.h"
#include "game/visuals/animators/animator_state_snapshot.h"
#include "game/visuals/animators/vantor_animator.h"

namespace {
// Two states that tell their moments; the second follows within half a second.
constexpr const char* DollStates = R"({
  "triggers": ["Go"],
  "layers": [{ "name": "Base", "start": "Wait",
    "states": {
      "Wait": { "behaviours": [{ "type": "AnimatorStateEventInvoker", "ID": "Waiting", "Flags": FLAGS }] },
      "Walk": { "behaviours": [{ "type": "AnimatorStateEventInvoker", "ID": "Walking", "Flags": FLAGS,
                                 "StateTransitionInEndedEvent": "#0" }] } },
    "transitions": [{ "from": "Wait", "to": "Walk", "when": ["Go"], "fade": 0.5 }] }]
})";
}  // namespace

TEST(AnimatorStateEvents, TellEachMomentOnce) {
  GameRun game;
  AssetFixture assets;
  std::string data = DollStates;
  for (size_t at; (at = data.find("FLAGS")) != std::string::npos;)
    data.replace(at, 5,
                 R"(["OnStateEnter", "OnStateExit", "OnStateTransitionInEnded", "OnStateTransitionOutStarted"])");
  assets.Add<ScriptableAnimatorStateEvent>("Walked", "{}");
  assets.Add<AuthoredController>("Doll", data, {{"Walked", "Vantor.Animations.Events.ScriptableAnimatorStateEvent"}});
  assets.Use();

  SceneObject& doll = SceneObject::Create("Doll");
  Animator& animator = doll.AddComponent<Animator>();
  animator.SetController(Packaged::Find<AuthoredController>("Doll"));
  animator.Advance(0);
  std::string heard;
  const auto listen = [&](const char* id) {
    const Ref<AnimatorStateEventInvoker> invoker = AnimatorBehaviour::Find<AnimatorStateEventInvoker>(animator, id);
    ASSERT_TRUE(invoker) << id;
    for (const auto& [event, sign] : {std::pair(&invoker->StateEntered, "+"),
                                      {&invoker->StateExited, "-"},
                                      {&invoker->StateTransitionInEnded, "|"},
                                      {&invoker->StateTransitionOutStarted, ">"}})
      event->Add(&doll, [&heard, sign](IAnimatorBehaviour& sender, const AnimatorStateEventArgs&) {
        heard += sender.ID().substr(0, 4) + sign + " ";
      });
  };
  listen("WAITING");
  listen("walking");
  Packaged::Find<ScriptableAnimatorStateEvent>("Walked")->Invoked.Add(&doll, [&] { heard += "asset "; });
  animator.SetTrigger(NameHash("Go"));
  for (int i = 0; i < 10; ++i) animator.Advance(0.1f);
  EXPECT_EQ(heard, "Walk+ Wait> Wait- asset Walk| ");
}

TEST(AnimatorStateEvents, AreTheSameInShortFramesAndInOneLongStep) {
  GameRun game;
  AssetFixture assets;
  std::string data = R"({ "triggers": ["Eat"], "layers": [
    { "name": "Base", "start": "Idle",
      "states": { "Idle": { @Idle },
                  "Meal": { @Meal, "start": "Bite", "states": { "Bite": { @Bite }, "Chew": { @Chew } },
                            "transitions": [{ "from": "Bite", "to": "Chew", "at": 1 },
                                            { "from": "Chew", "to": "exit", "at": 1, "fade": 0.2 }] } },
      "transitions": [{ "from": "Idle", "to": "Meal", "when": ["Eat"], "fade": 0.2 }, { "from": "Meal", "to": "Idle" }] },
    { "name": "Hands", "weight": 0, "start": "Rest", "states": { "Rest": {}, "Grab": { @Grab } },
      "transitions": [{ "from": "Rest", "to": "Grab", "when": ["Eat"] },
                      { "from": "Grab", "to": "Rest", "at": 0.5, "fade": 0.2 }] }] })";
  for (size_t at; (at = data.find('@')) != std::string::npos;)
    data.replace(at, 5,
                 R"("behaviours": [{ "type": "AnimatorStateEventInvoker", "ID": ")" + data.substr(at + 1, 4) + R"(",
      "Flags": ["OnStateEnter", "OnStateExit", "OnStateTransitionInEnded", "OnStateTransitionOutStarted",
                "OnStateMachineEnter", "OnStateMachineExit"] }])");
  assets.Add<AuthoredController>("Doll", data);
  assets.Use();

  for (const float frame : {1 / 60.0f, 1 / 20.0f, 3.0f}) {
    Animator& animator = SceneObject::Create("Doll").AddComponent<Animator>();
    animator.SetController(Packaged::Find<AuthoredController>("Doll"));
    animator.Advance(0);
    std::string heard;
    for (const Ref<AnimatorStateEventInvoker>& invoker : animator.Behaviours<AnimatorStateEventInvoker>()) {
      const auto note = [&](auto& event, const char* sign) {
        event.Add(&animator, [&heard, word = invoker->ID() + sign + " "] { heard += word; });
      };
      note(invoker->StateEntered, "+");
      note(invoker->StateTransitionInEnded, "|");
      note(invoker->StateTransitionOutStarted, ">");
      note(invoker->StateExited, "-");
      note(invoker->StateMachineEntered, "{");
      note(invoker->StateMachineExited, "}");
    }
    animator.SetTrigger(NameHash("Eat"));
    for (float run = 0; run < 2.99f; run += frame) frame < 1 ? FrameLoop::RunFrame(frame) : animator.Advance(frame);
    EXPECT_EQ(
        heard,
        "Meal{ Bite+ Grab+ Grab| Idle> Idle- Bite| Grab> Grab- Bite> Bite- Chew+ Chew| Idle+ Chew> Chew- Meal} Idle| ")
        << frame;
    DestroyNow(animator.OwnObject());
  }
}

TEST(AnimatorStateEvents, MomentsComeInTheLoopsThatTheyAreFor) {
  const GameRun game;
  ControllerFixture fixture;
  for (const Handle<AnimationClip>& clip : ControllerFixture::DollClips()) fixture.Add(clip);
  Animator& animator = SceneObject::Create("Doll").AddComponent<Animator>();
  animator.SetController(fixture.Read(R"({ "floats": { "Mood": 0.5 }, "layers": [{ "name": "Base", "start": "Breathe",
    "states": { "Breathe": { "clip": "Idle", "speed": 4, "behaviours": [
      { "type": "AnimatorMoment", "ID": "Each", "NormalizedTime": 0.5 },
      { "type": "AnimatorMoment", "ID": "Second", "IterationInterval": 2 },
      { "type": "AnimatorMoment", "ID": "Once", "NormalizedTime": 0.85, "IsOneShot": true },
      { "type": "AnimatorMoment", "ID": "Glad", "ParameterName": "Mood", "ParameterMaxValue": 0.5 }] } } }] })"));
  std::string heard;
  for (const Ref<AnimatorMoment>& moment : animator.Behaviours<AnimatorMoment>())
    moment->Triggered.Add(&animator, [&](IAnimatorBehaviour& sender, const AnimatorStateEventArgs&) {
      heard += sender.ID() + std::to_string(sender.Iteration()) + ' ';
    });
  for (int i = 0; i < 29; ++i) animator.Advance(0.1f);
  EXPECT_EQ(heard, "Second0 Each0 Once0 Each1 Second2 Each2 ");
  animator.SetFloat("Mood", 0.49f);  // the upper end is outside
  animator.Advance(0.2f);
  EXPECT_THAT(heard, testing::HasSubstr("Glad3 "));
}

TEST(AnimatorOverrides, GiveWayInReverseOrder) {
  const GameRun game;
  AssetFixture assets;
  for (const char* name : {"Plain", "Royal", "Silly"})
    assets.Add<AuthoredController>(name,
                                   R"({ "layers": [{ "name": "Base", "start": "Rest", "states": { "Rest": {} } }] })");
  assets.Use();
  SceneObject& clown = PutObject("Clown", R"({ "active": false, "components": { "Animator": {},
    "AnimatorControllerOverrides": { "Animator": "Animator" } } })");
  Animator& animator = *clown.GetComponent<Animator>();
  animator.SetController(Packaged::Find<AuthoredController>("Plain"));
  clown.SetActive(true);
  AnimatorControllerOverrides& overrides = *clown.GetComponent<AnimatorControllerOverrides>();
  overrides.PushOverrides(AssetRef<Controller>(GuidOfPath("Royal")));
  EXPECT_EQ(animator.GetController()->Name(), "Plain") << "until it is there";
  AssetFixture::Frame(9);
  EXPECT_EQ(animator.GetController()->Name(), "Royal");
  overrides.PushOverrides(AssetRef<Controller>(GuidOfPath("Silly")));
  overrides.PushOverrides(AssetRef<Controller>(GuidOfPath("Missing")));
  AssetFixture::Frame(9);
  EXPECT_EQ(animator.GetController()->Name(), "Silly");
  EXPECT_EQ(overrides.PopOverrides().Id(), GuidOfPath("Missing"));
  overrides.PopOverrides();
  EXPECT_EQ(animator.GetController()->Name(), "Royal");
  overrides.PushOverrides(AssetRef<Controller>(GuidOfPath("Silly")));
  overrides.PopOverrides();  // still on its way
  AssetFixture::Frame(9);
  EXPECT_EQ(animator.GetController()->Name(), "Royal");
  overrides.Clear();
  EXPECT_EQ(animator.GetController()->Name(), "Plain");
  EXPECT_FALSE(overrides.PopOverrides());

  const AssetRef<Controller> silly(GuidOfPath("Silly"));
  silly.Load().Wait();
  overrides.PushOverrides(AssetRef<Controller>(GuidOfPath("Royal")));
  overrides.PushOverrides(silly);  // which is there first
  AssetFixture::Frame(9);
  EXPECT_EQ(animator.GetController()->Name(), "Silly");
  overrides.PopOverrides();
  EXPECT_EQ(animator.GetController()->Name(), "Royal");
  EXPECT_TRUE(silly.Loaded()) << "the load of others";
  overrides.PopOverrides();
  EXPECT_EQ(animator.GetController()->Name(), "Plain");
}

TEST(AnimatorOverrides, ReplaceClipsAloneOrOnTopOfOthers) {
  const GameRun game;
  ControllerFixture fixture;
  for (const Handle<AnimationClip>& clip : ControllerFixture::DollClips()) fixture.Add(clip);
  const Handle<Controller> plain = fixture.Read(R"({ "layers": [{ "name": "Base", "start": "Idle", "states": {
    "Idle": { "clip": "Idle" }, "Waving": { "clip": "Waving" } } }] })");
  const auto clip = [&](const char* name) { return fixture.Clips.at(name); };
  const Handle<OverrideController> doll = OverrideController::Make(plain), costume = OverrideController::Make(plain);
  doll->Apply({{{clip("Idle"), clip("Landing")}}});
  costume->Apply({{{clip("Waving"), clip("Idle")}}});
  AnimatorClipOverridesAsset asset;
  asset.Controller = costume;
  for (const bool isAdditive : {false, true}) {
    asset.IsAdditive = isAdditive;
    SetAnimationClipBindingsCommand command(*doll, AnimatorClipOverrides::CreateBindings(*doll, asset));
    command.Execute();
    EXPECT_THAT(doll->Clips(), testing::ElementsAre(clip(isAdditive ? "Landing" : "Idle"), clip("Idle")));
    command.Revert();
    EXPECT_THAT(doll->Clips(), testing::ElementsAre(clip("Landing"), clip("Waving")));
  }
}

TEST(VantorAnimator, PlaysOneClipAfterTheOther) {
  const GameRun game;
  ControllerFixture fixture;
  for (const Handle<AnimationClip>& clip : ControllerFixture::DollClips()) fixture.Add(clip);
  SceneObject& clown = PutObject("Clown", R"({ "active": false, "components": { "Animator": {},
    "VantorAnimator": { "Animator": "Animator", "DefaultAnimations": ["Idle"] } } })");
  clown.GetComponent<Animator>()->SetController(fixture.Read(R"({ "floats": { "__Speed__": 1 },
    "triggers": ["Idle", "Waving", "Landing"], "layers": [{ "name": "Base", "start": "Idle", "states": {
      "Idle": { "clip": "Idle", "speedParameter": "__Speed__" },
      "Waving": { "clip": "Waving", "speedParameter": "__Speed__" },
      "Landing": { "clip": "Landing", "speedParameter": "__Speed__" } }, "transitions": [
        { "from": "*", "to": "Idle", "when": ["Idle"] }, { "from": "*", "to": "Waving", "when": ["Waving"] },
        { "from": "*", "to": "Landing", "when": ["Landing"] }] }] })"));
  clown.SetActive(true);
  VantorAnimator& player = *clown.GetComponent<VantorAnimator>();
  EXPECT_EQ(player.CurrentAnimation(), "Idle");
  struct Listener : Component, IObserver {
    void OnNotify(ISubject&, const std::any&) override { ++Heard; }
    int Heard = 0;
  };
  Listener& listener = clown.AddComponent<Listener>();
  player.RegisterObserver(listener);
  GameRun::Frames(int(player.GetAnimationClipLength("Idle") * 60 * 3.5f));
  EXPECT_EQ(listener.Heard, 6) << "three ends and beginnings";
  EXPECT_LT(clown.GetComponent<Animator>()->CurrentState(0).Time, 1) << "it begins anew";
  std::string heard;
  const AnimationParameters twice{.Speed = 2,
                                  .ClipEndedCallback = {&clown, [&](const std::string& name) { heard += name; }}};
  player.Play("Waving", twice);
  player.Play("Landing", {.Queue = true});
  player.Play("Flying", {.Queue = true});
  EXPECT_EQ(player.CurrentAnimation(), "Waving");
  GameRun::Frames(70);  // half of its 2.6 seconds
  EXPECT_EQ(player.CurrentAnimation(), "Waving");
  GameRun::Frames(15);
  EXPECT_EQ(player.CurrentAnimation(), "Landing");
  EXPECT_EQ(heard, "Waving");

  const Ref<Animator> animator = clown.GetComponent<Animator>();
  const auto goesOn = [&] {
    const double before = animator->CurrentState(0).Time;
    GameRun::Frames(3);
    return animator->CurrentState(0).Time != before;
  };
  player.Stop();
  EXPECT_FALSE(goesOn());
  EXPECT_THROW(player.SetAnimationController(nullptr), NullArgumentError);
  const Handle<Controller> other = fixture.Read(R"({ "floats": { "__Speed__": 1 }, "triggers": ["Waving", "Landing"],
    "layers": [{ "name": "Base", "start": "Custom000", "states": { "Custom000": { "clip": "Landing" },
      "Waving": { "clip": "Waving", "speedParameter": "__Speed__" } },
      "transitions": [{ "from": "*", "to": "Waving", "when": ["Waving"] }] }] })");
  const Handle<Controller> former = animator->GetController();
  player.SetAnimationController(other);
  EXPECT_FALSE(player.HasAnimation("Idle"));
  const SceneObject& helper =
      PutObject("Helper", R"({ "components": { "Animator": {}, "VantorAnimator": { "Animator": "Animator" } } })",
                {.Parent = clown});
  helper.GetComponent<VantorAnimator>()->SetAnimationController(former);
  EXPECT_TRUE(player.GetAnimationClip("Idle", true)) << "that of the one below";
  player.Play("Waving");
  GameRun::Frames(2);
  EXPECT_TRUE(player.IsPlaying("Waving"));
  player.SetAnimationController(former);
  player.Play("Waving");
  GameRun::Frames(2);
  EXPECT_TRUE(goesOn());
  player.PauseAnimation();
  EXPECT_FALSE(goesOn());
  player.ResumeAnimation();
  EXPECT_TRUE(goesOn());

  AnimatorStateSnapshotStack snapshots(*animator);
  snapshots.RecordState();
  const double then = animator->CurrentState(0).Time;
  player.Play("Idle");
  GameRun::Frames(3);
  EXPECT_FALSE(animator->CurrentState(0).Is("Waving"));
  snapshots.RestoreState();
  GameRun::Frames(1);
  EXPECT_TRUE(animator->CurrentState(0).Is("Waving"));
  EXPECT_NEAR(animator->CurrentState(0).Time, then, 0.02);
  snapshots.RestoreState();  // there is none any more
}
