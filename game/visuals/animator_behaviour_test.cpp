#include <gmock/gmock.h>

#include "animation/controller_data.h"
#include "assets/asset_fixture.h"
#include "game/core/game_run.h"
#include "game/visuals/animator_state_event_invoker.h"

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
