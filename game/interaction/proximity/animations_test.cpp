// Things that move when others come to them: those on their anchors, and those that only come near.
#include <gtest/gtest.h>

#include "animation/animator.h"
#include "animation/controller_fixture.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/attachment.h"
#include "game/visuals/tagged/tag_animator_asset.h"

namespace {
struct ReactionsTest : testing::Test {
  GameRun Game;
  ControllerFixture Fixture;

  // Notes the tags Prop (+1) and Scenery (+2) in the parameter "Seen"; 0 once they are gone.
  SceneObject& Put(const std::string& text, const char* type, const char* began, const char* ended) {
    SceneObject& thing = PutObject("Thing", text);
    thing.GetComponent<Animator>()->SetController(Fixture.Read(
        R"({ "ints": { "Seen": -1 }, "layers": [{ "name": "Base", "start": "Rest", "states": { "Rest": {} } }] })"));
    const auto asset = [](std::vector<TagAnimatorAsset::IntData> ints) {
      const Handle<TagAnimatorAsset> made = MakeAsset<TagAnimatorAsset>();
      made->Ints = std::move(ints);
      return made;
    };
    const AnimatorParameter seen("Seen");
    for (const Ref<Component>& component : thing.GetComponents<Component>()) {
      const TypeInfo& info = Types::Of(*component);
      if (info.Name() != type) continue;
      const auto set = [&](const char* field, const Handle<TagAnimatorAsset>& value) {
        info.FindField(field)->Edit(dynamic_cast<void*>(component.Get()),
                                    [&](void* place) { *static_cast<Handle<TagAnimatorAsset>*>(place) = value; });
      };
      set(began, asset({{{seen, {TheatreTags::Prop}, TagComparisonMode::Or}, 1},
                        {{seen, {TheatreTags::Scenery}, TagComparisonMode::Or}, 2}}));
      set(ended, asset({{{seen}, 0}}));
    }
    return thing;
  }
  static int Seen(const SceneObject& thing) { return thing.GetComponent<Animator>()->GetInt("Seen"); }
};
}  // namespace

TEST_F(ReactionsTest, AThingAnswersToWhatIsPutOnIt) {
  SceneObject& cup =
      PutObject("Cup", R"({ "components": { "SceneObjectTags": { "Tags": ["Scenery"] }, "Attachment": {} } })");
  SceneObject& shelf = Put(R"({ "active": false, "components": { "Animator": {}, "AnimatorHandler": {},
    "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } }, "AnchorAnimation": { "Anchors": ["Anchor"] } } })",
                           "AnchorAnimation", "AttachAnimations", "DetachAnimations");
  Anchor& anchor = *shelf.GetComponent<Anchor>();
  anchor.AddAttachment(*cup.GetComponent<Attachment>());
  EXPECT_EQ(Seen(shelf), -1);
  shelf.SetActive(true);
  GameRun::Frames(1);
  EXPECT_EQ(Seen(shelf), 2) << "what it had before it started";
  cup.GetComponent<Attachment>()->Detach();
  EXPECT_EQ(Seen(shelf), 0);
}

TEST_F(ReactionsTest, APlaceAnswersToWhoComesNear) {
  SceneObject& plant = Put(R"({ "components": { "SphereCollider": { "Radius": 1, "IsTrigger": true }, "Animator": {},
    "IntersectionTrigger": { "LayerMask": ["Default"], "EventMask": ["Entered", "Exited"] }, "ProximityZone": {},
    "AnimatorHandler": {}, "ProximityZoneAnimations": {} } })",
                           "ProximityZoneAnimations", "StartReactionAnimations", "EndReactionAnimations");
  SceneObject& fly = PutObject("Fly", R"({ "position": [9, 0, 0], "components": { "Body": {},
    "BoxCollider": { "Size": [0.1, 0.1, 0.1] }, "SceneObjectTags": { "Tags": ["Prop"] },
    "ProximityTrigger": { "TriggerTags": "." } } })");
  GameRun::Frames(2);
  fly.SetPosition({0.5f, 0, 0});
  GameRun::Frames(2);
  EXPECT_EQ(Seen(plant), 1);
  fly.SetPosition({5, 0, 0});
  GameRun::Frames(2);
  EXPECT_EQ(Seen(plant), 0);
}
