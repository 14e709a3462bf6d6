// Dolls as they are built.
#include <gmock/gmock.h>

#include "animation/animator.h"
#include "game/characters/assembly/character_builder.h"
#include "game/characters/assembly/fitted_parts.h"
#include "game/characters/character_customization_service.h"
#include "game/characters/characters_service.h"
#include "game/characters/customization_set.h"
#include "game/characters/doll_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "object/log.h"
#include "render/renderer.h"

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;
using ::testing::SizeIs;

namespace {
// Starts a game with the test dolls and gathers what is logged beyond plain messages, so that a
// test can expect silence or certain lines.
struct AssemblyTest : testing::Test {
  AssemblyTest() {
    Log::Written.Add(&_listener, [this](const LogLine& line) {
      if (line.Kind != LogKind::Message) Lines.push_back(line.Text);
    });
    DollFixture::Start("characters");
    Characters = CoreServices::Get<ICharactersService>();
  }
  // The log outlives the fixture, and the callback holds `this`.
  ~AssemblyTest() override { Log::Written.RemoveAll(_listener); }

  // Worn is not emptied between calls, so pieces that a test has put there itself are worn too,
  // and a second call adds to the first. Nine frames are the time a doll gets to become ready.
  Ref<ICharacterInstance> Build(const std::vector<std::string>& pieces) {
    for (const auto& piece : DollFixture::Pieces(pieces)) Worn.Add(piece);
    const Ref<ICharacterHandle> handle = Characters->BuildCharacter("Mia", {.Set = Worn});
    GameRun::Frames(9);
    return handle->CharacterInstance();
  }

  DollFixture Dolls;
  GameRun Game;
  CustomizationSet Worn;
  Ref<ICharactersService> Characters;
  std::vector<std::string> Lines;

 private:
  Object _listener;
};

// All objects with their places, as one text.
std::string Tree(const SceneObject& object, const std::string& indent = "") {
  // Only x and y count, cut to tenths: 1.27 becomes 12. The order of children shows in the text as
  // well.
  const Vec3 place = object.Position();
  std::string text =
      indent + object.Name() + ' ' + std::to_string(int(10 * place.x)) + ' ' + std::to_string(int(10 * place.y)) + '\n';
  for (const Ref<SceneObject>& child : object.Children()) text += Tree(*child, indent + ' ');
  return text;
}
}  // namespace

TEST_F(AssemblyTest, ClothesFollowTheBodyAndHideWhatIsBelowThem) {
  const Ref<ICharacterInstance> doll = Build({"top", "bottom", "shoes"});
  ASSERT_TRUE(doll);
  EXPECT_EQ(doll->ID(), "Mia");
  EXPECT_EQ(doll->Root()->Name(), "CharacterModel");
  EXPECT_FALSE(doll->Root()->IsActive());
  EXPECT_TRUE(doll->GetAnimator());
  EXPECT_THAT(doll->SubAnimators(), IsEmpty());
  ASSERT_THAT(doll->Renderers(), SizeIs(4));
  for (const Ref<Renderer>& renderer : doll->Renderers()) {
    const SkinnedMeshRenderer& skinned = *renderer.As<SkinnedMeshRenderer>();
    // The pieces came with copied bones of their own; now their renderers must hang on those of
    // the body.
    EXPECT_THAT(skinned.Bones, ElementsAre(doll->Bone("Root_skn"), doll->Bone("Spine_skn")));
    EXPECT_EQ(skinned.RootBone, doll->Bone("Root_skn"));
    EXPECT_EQ(skinned.ProbeAnchor, doll->Bone("Spine_skn"));
  }
  for (const Ref<SceneObject>& part : doll->Root()->Children())
    EXPECT_EQ(part->ChildCount(), part->Name() == "Mia" ? 2 : 1) << part->Name() << " has let its copied bones go";

  const Mesh& body = *doll->Renderers()[0].As<SkinnedMeshRenderer>()->GetMesh();
  // Three indices make a triangle, and triangle n, from 0 on, starts at 3n: 5 of 8 are left, and a
  // first index of 9 means that 0 to 2 are gone.
  EXPECT_EQ(body.Indices(0).size(), 5u * 3);
  EXPECT_EQ(body.Indices(0)[0], 9);
  EXPECT_EQ(Packaged::Find<Mesh>("mia.mesh")->Indices(0).size(), 8u * 3) << "the shared one stays whole";
  const auto piece = doll->Renderers()[1]->GetAbove<CharacterCustomizationComponent>();
  ASSERT_TRUE(piece);
  EXPECT_EQ(piece->ID, "top");
  EXPECT_THAT(Lines, IsEmpty());

  Characters->DisposeCharacter(doll);
  EXPECT_FALSE(doll);
}

TEST_F(AssemblyTest, RigsOfClothesFollowABoneOfTheBodyOrOfEachOther) {
  // The bow is listed first although it ends up below the cape, so the order of the list must not
  // matter.
  const Ref<ICharacterInstance> doll = Build({"bow", "cape"});
  ASSERT_TRUE(doll);
  EXPECT_THAT(doll->SubAnimators(), SizeIs(2));
  const Ref<SceneObject> bow = doll->Bone("Bow_end");
  ASSERT_TRUE(bow);
  EXPECT_TRUE(bow->IsBelow(*doll->Bone("Cape_end")));
  EXPECT_TRUE(bow->IsBelow(*doll->Bone("Spine_skn")));
  EXPECT_THAT(Lines, IsEmpty());
}

TEST_F(AssemblyTest, SingleObjectsOfClothesFollowBonesToo) {
  const Ref<ICharacterInstance> doll = Build({"hat"});
  ASSERT_TRUE(doll);
  EXPECT_TRUE(doll->Bone("Head_skn")->Find("Feather"));
  // A built doll is inactive, and is switched on here so that the pin can follow in the next
  // frame.
  doll->Root()->SetActive(true);
  doll->Bone("Spine_skn")->SetPosition({1, 2, 3});
  GameRun::Frames(1);
  // Renderers()[0] is the body's, so this one is the hat's. Unlike Feather, Pin is not moved below
  // a bone but takes over its position.
  const Ref<SceneObject> pin = doll->Renderers()[1]->OwnObject().Parent()->Find("Pin");
  ASSERT_TRUE(pin);
  EXPECT_TRUE(Same(pin->Position(), doll->Bone("Spine_skn")->Position()));
  EXPECT_THAT(Lines, IsEmpty());
}

TEST_F(AssemblyTest, HatsHideWhatWouldBarelyStickOut) {
  // The next line changes the piece, so a copy is taken to leave the fixture's own one whole.
  Handle<CharacterCustomizationAsset> helmet = DollFixture::Piece("helmet")->Copy();
  helmet->OmittedPolygons = nullptr;  // those are of the body, and go by another road
  Worn.Add(helmet);
  const Ref<ICharacterInstance> doll = Build({});
  ASSERT_TRUE(doll);
  const std::vector<int> left = doll->Renderers()[0].As<SkinnedMeshRenderer>()->GetMesh()->Indices(0);
  EXPECT_EQ(left.size(), 6u * 3);
  EXPECT_EQ(left[3], 6) << "the second triangle is gone";
}

TEST_F(AssemblyTest, ADollIsTheSameInWhateverOrderItsPartsArrive) {
  std::string first;
  for (uint32_t seed = 1; seed <= 24; ++seed) {
    Assets::SetTiming({.Paced = false, .Shuffle = seed});
    const Ref<ICharacterInstance> doll = Build({"top", "bow", "cape"});
    ASSERT_TRUE(doll) << seed;
    const std::string tree = Tree(*doll->Root());
    if (first.empty()) first = tree;
    EXPECT_EQ(tree, first) << seed;
    Characters->DisposeCharacter(doll);
    GameRun::Frames(1);
    // Parts still in memory would not arrive again, and the next seed would have nothing to
    // shuffle.
    Assets::ReleaseUnused();
  }
}

TEST_F(AssemblyTest, WhatIsMissingIsLeftOut) {
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(Build({"lost", "top"}));  // whoever is dressed there stands there twice
  // Two builds, yet one line: a missing piece is told of once, and the doll is built without it.
  EXPECT_THAT(Lines, ElementsAre(HasSubstr("Mia goes without lost")));

  CharacterAsset ghost;
  ghost.ID = "Ghost";
  Lines.clear();
  EXPECT_THROW(Characters->BuildCharacter("Ghost"), ArgumentError);
  const Handle<CharacterBodyAsset> nobody = MakeAsset<CharacterBodyAsset>();
  nobody->ModelReference = AssetRef<Template>(DollFixture::Key("nobody"));
  CharacterBuilder builder("Ghost");
  // A builder without a body refuses outright; one whose body has no model to load reports it and
  // still raises CharacterBuilt.
  EXPECT_THROW(builder.Build(), InvalidOperationError);
  builder.SetBody(nobody);
  int built = 0;
  builder.CharacterBuilt.Add(&builder, [&] { ++built; });
  builder.Build();
  GameRun::Frames(3);
  EXPECT_EQ(built, 1) << "nobody waits for it";
  EXPECT_FALSE(builder.Root());
  EXPECT_THAT(Lines, ElementsAre("Ghost has no body"));
}

TEST_F(AssemblyTest, ADollThatIsNoLongerWantedLeavesNothingBehind) {
  GameRun::Frames(2);
  // Counts the assets still loaded once unused ones were let go; the frames give this time to
  // finish.
  const auto loaded = [] {
    Assets::ReleaseUnused();
    GameRun::Frames(2);
    return Assets::Report().size();
  };
  const size_t before = loaded(), objects = Scenes::Active().Roots().size();
  // Letting go after 0 to 8 frames meets the doll at different stages of its loading.
  for (int frames = 0; frames < 9; ++frames) {
    Ref<ICharacterHandle> handle = Characters->BuildCharacter("mia", {.Address = DollFixture::Key("default")});
    bool isReady = false;
    handle->CharacterReady.Add(&Worn, [&] { isReady = true; });
    GameRun::Frames(frames);
    EXPECT_EQ(isReady, bool(handle->CharacterInstance() && handle->CharacterInstance()->Root()));
    // Reset, so that a late CharacterReady would be noticed below.
    isReady = false;
    Characters->DisposeCharacter(handle);
    EXPECT_FALSE(handle);
    // As long as Build waits, so that parts still under way could arrive and show up in the counts
    // below.
    GameRun::Frames(9);
    EXPECT_FALSE(isReady);
    EXPECT_THAT(Scenes::Active().Roots(), SizeIs(objects));
    EXPECT_EQ(loaded(), before) << frames;
  }
  EXPECT_THAT(Lines, IsEmpty());
}
