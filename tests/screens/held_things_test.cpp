/*
 * Puts three things into the hands of three dolls, notes how each is held, and compares that grip
 * with what is found later. The table filled in during the first game is the measure for every
 * check that follows, also for those in a second game that starts from the same profile folder.
 * Things and dolls are looked up anew by name for each comparison, since the scenes they live in
 * are changed in between.
 */
#include <gmock/gmock.h>

#include "data/files.h"
#include "game/alchemy/liquids/liquid.h"
#include "game/interaction/attachments/attachment.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/scene/theatre/stage_loading_screen_transition.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/hands/rig_handler_vix.h"
#include "game/touch/pointer_trigger.h"
#include "physics/collider.h"
#include "scene/scenes.h"
#include "tests/screens/packed_game.h"

using ::testing::IsEmpty;

namespace {
// Things and dolls are known by their placeholders.
template <class T>
T& PartOf(std::string_view name) {
  // The name is that of the parent, not of the part's own object, and the first match counts. As a
  // reference is returned, a missing part has to throw.
  for (const Ref<T>& part : Scenes::FindAll<T>())
    if (const Ref<SceneObject> placeholder = part->OwnObject().Parent(); placeholder && placeholder->Name() == name)
      return *part;
  throw ArgumentError("name", "There is no " + std::string(name));
}

struct Held {
  const char *Thing, *Doll, *Zone;
  Pose Grip;
};
}  // namespace

// After a sip, whoever has left the room meanwhile, and tomorrow.
TEST(HeldThings, KeepTheirPlaceInTheHandToTheMillimetre) {
  const KeptProfile profile;
  std::vector<Held> all = {{"Mug", "Stonar", "Reach/Left", {}},
                           {"StoryBook", "Fangor", "Reach/Right", {}},
                           {"Trophy", "Glacia", "Reach/Left", {}}};
  const auto expectGrips = [&](const std::string& when) {
    PackedGame::Frames(60);
    for (const Held& one : all) {
      SCOPED_TRACE(one.Thing + (" " + when));
      const SceneObject& thing = PartOf<Attachment>(one.Thing).OwnObject();
      EXPECT_TRUE(thing.IsBelow(PartOf<CharacterHandler>(one.Doll).OwnObject()));
      const Pose grip = thing.Parent()->LocalPose();
      EXPECT_LT(glm::distance(grip.Position, one.Grip.Position), 0.001f);
      // A quaternion and its negative are the same rotation, hence the absolute value. A dot
      // product of 0.99999 allows a turn of about half a degree.
      EXPECT_GT(std::abs(glm::dot(grip.Rotation, one.Grip.Rotation)), 0.99999f);
    }
  };
  {
    Files::UseProfile(profile.Folder);
    PackedGame game({.StartScene = "MainFloor"});
    game.Frames(60);
    for (Held& one : all) {
      Attachment& thing = PartOf<Attachment>(one.Thing);
      const auto hands = PartOf<CharacterHandler>(one.Doll).GetComponent<RigHandlerVIX>();
      const std::vector zones{hands->OwnObject().Find(one.Zone)->GetComponent<Collider>()};
      thing.Detach();
      ASSERT_TRUE(hands->ConfirmInteraction(thing, zones)) << one.Thing;
      PackedGame::Frames(60);
      // Measured after sixty frames and not at once, from the same parent that expectGrips asks,
      // or the two could not be compared.
      one.Grip = thing.OwnObject().Parent()->LocalPose();
    }
    expectGrips("at first");

    SceneObject& mug = PartOf<Attachment>("Mug").OwnObject();
    mug.GetBelow<ILiquidVessel>()->Fill(Liquid::CreateFromIngredientId("Strawberry", "Juice", ""), 1, true);
    const auto trigger = mug.GetComponent<PointerTrigger>();
    trigger->Clicked(trigger, nullptr);
    EXPECT_EQ(PartOf<CharacterHandler>("Stonar").StateName(), "CharacterEatingState");
    PackedGame::Frames(400);
    EXPECT_EQ(mug.GetBelow<ILiquidVessel>()->FillAmount(), 0);
    expectGrips("after a sip");

    for (const char* floor : {"GO_TO_DORMROOM", "GO_TO_MAIN_FLOOR"}) {
      StageLoadingScreenTransitionOperation::Execute(floor);
      PackedGame::Settle();
      PackedGame::Frames(30);
    }
    expectGrips("at the next visit");
    EXPECT_THAT(game.Errors, IsEmpty());
  }
  // The first game has ended with its block; this one is held to the grips measured there.
  Files::UseProfile(profile.Folder);
  const PackedGame game({.StartScene = "MainFloor"});
  expectGrips("tomorrow");
}
