#include <gmock/gmock.h>

#include "animation/animator.h"
#include "animation/controller_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/scene/tags/prop_tags.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/tagged/tag_animator_asset.h"

using ::testing::UnorderedElementsAre;

TEST(TagAnimations, AnswerToTheTagsOfWhomTheyMeet) {
  const GameRun game;
  ControllerFixture fixture;
  const Handle<Controller> controller =
      fixture.Read(R"({ "floats": { "Sits": 0 }, "ints": { "Way": 7 }, "bools": { "Alone": false, "Any": false },
    "layers": [{ "name": "Base", "start": "Rest", "states": { "Rest": {} } }] })");
  SceneObject& doll = SceneObject::Create("Doll");
  AnimatorHandler& animators = doll.AddComponent<AnimatorHandler>();
  EXPECT_EQ(animators.GetInt("Way"), 0) << "there is nobody to ask";
  Animator &body = doll.AddComponent<Animator>(), &hat = SceneObject::Create("Hat").AddComponent<Animator>();
  for (Animator* animator : {&hat, &body}) {
    animator->SetController(controller);
    animators.AddAnimator(*animator);
  }

  TagAnimatorAsset data;
  data.Floats = {{{AnimatorParameter("Sits"), {PropTags::Seat}, TagComparisonMode::And}, 1}};
  data.IntPools = {{{AnimatorParameter("Way"), {PropTags::Seat}, TagComparisonMode::Or}, {1, 2, 3}}};
  data.Bools = {{{AnimatorParameter("Alone"), {PropTags::Seat}}, true},  // without a mode: all but seats
                {{AnimatorParameter("Any")}, true},
                {{AnimatorParameter()}, true}};
  EXPECT_FALSE(TagAnimations::ProcessTags(animators, {}, data));
  EXPECT_FALSE(body.GetBool("Any"));

  const std::vector<Tag> seat{PropTags::Seat, PropTags::Chair};
  std::vector<int> ways;
  for (int i = 0; i < 3; ++i) {
    EXPECT_TRUE(TagAnimations::ProcessTags(animators, seat, data));
    ways.push_back(body.GetInt("Way"));
  }
  EXPECT_THAT(ways, UnorderedElementsAre(1, 2, 3)) << "each once in a round";
  EXPECT_EQ(hat.GetFloat("Sits"), 1);
  EXPECT_TRUE(body.GetBool("Any"));
  EXPECT_FALSE(body.GetBool("Alone"));

  DestroyNow(hat.OwnObject());
  EXPECT_TRUE(TagAnimations::ProcessTags(animators, std::vector<Tag>{PropTags::Apple}, data));
  EXPECT_TRUE(animators.GetBool("Alone")) << "the hat has dropped out";
}
