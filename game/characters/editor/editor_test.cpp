// A doll that is dressed before a child's eyes.
#include <gmock/gmock.h>

#include "canvas/scroll_bar.h"
#include "game/characters/character_customization_service.h"
#include "game/characters/character_instance.h"
#include "game/characters/customization_set.h"
#include "game/characters/doll_fixture.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/characters/editor/character_editor_service.h"
#include "game/characters/editor/drag_handler.h"
#include "game/characters/editor/preview_rotator.h"
#include "game/characters/editor/transition_sequence.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/core/set_field_fixture.h"
#include "game/ui/flow/flow_manager.h"
#include "scene/scene_object.h"

using ::testing::ElementsAre;

namespace {
// With a change of clothes that nobody ever tells the end of.
struct WardrobeFixture : DollFixture {
  // The only transition is filed under Somebody, while the tests dress Mia: the test that expects
  // two dolls during a change counts on this entry being used for her as well. Use comes last,
  // when all assets have been added.
  WardrobeFixture() {
    Add<Template>("change", R"({ "components": { "TransitionSequence": {} } })");
    Add<ScriptableAnimatorStateEvent>("never", "{}");
    Add<AppearanceEditorData>("data", R"({ "CharacterTransitions": { "Somebody": ")" + Key("change") + R"(" },
      "DefaultAnimation": "Any", "CategoryAnimations": { "Hat": "Pat", "Shoes": "Tap" },
      "BodyReactionAnimationComplete": "#0" })",
                              {{"never", "Vantor.Animations.Events.ScriptableAnimatorStateEvent"}});
    Use();
  }
};

// Runs a game with the doll and outfit services started, and sets Room as the editor service, so
// that a test can read from it what an AppearanceEditorService reports: whether there are changes,
// and the last reaction. The five frames give the services time to start before a test begins.
struct EditorTest : testing::Test {
  EditorTest() {
    DollFixture::Start("characters");
    DollFixture::Start("outfits");
    GameRun::Frames(5);
    CoreServices::Set<ICharacterEditorService>(Room);
  }
  // How many stand there to be seen.
  int Dolls() const {
    // Counts only active children, so a new doll that is kept hidden while it loads does not spoil
    // the count.
    int count = 0;
    for (const Ref<SceneObject>& doll : Anchor.Children())
      count += doll->Name() == "CharacterModel" && doll->IsActive();
    return count;
  }

  // Members are built in this order and destroyed in the reverse one: the data is there before the
  // game runs, and outlasts it.
  WardrobeFixture Data;
  GameRun Game;
  SceneObject& Anchor = SceneObject::Create("Anchor");
  CharacterEditorService Room;
};
}  // namespace

TEST_F(EditorTest, OneDollIsSeenHoweverFastItsClothesChange) {
  AppearanceEditorService editor("Mia", Anchor, {});
  GameRun::Frames(10);
  ASSERT_EQ(Dolls(), 1);
  const char* pieces[] = {"dress", "top", "cape", "hat", "night_top", "bow"};
  // The wait goes round in 4 steps, the pause in 5 and the pieces in 6; these meet again only
  // after 60, so no step repeats another. Changes thus arrive 1 to 4 frames apart, whether or not
  // the last doll has finished loading.
  for (int frame = 0; frame < 60; ++frame) {
    if (frame % 5 != 4) editor.Apply({DollFixture::Piece(pieces[frame % 6])});
    GameRun::Frames(1 + frame % 4);
    EXPECT_EQ(Dolls(), 1) << frame;
  }
  editor.Apply({DollFixture::Piece("dress")});
  // No frame lies between the two calls, so this second one must not displace the dress.
  editor.Apply({DollFixture::Piece("top")});
  EXPECT_TRUE(editor.IsAllApplied({DollFixture::Piece("dress")})) << "one change in a frame";
  GameRun::Frames(10);
  EXPECT_FALSE(editor.IsCharacterLoading());
  EXPECT_TRUE(Room.HasChanges());
  // Checked without a frame in between: what replaces the dress has to be chosen within Remove
  // itself.
  editor.Remove({DollFixture::Piece("dress")});
  EXPECT_TRUE(editor.IsAllApplied(DollFixture::Pieces({"night_top", "night_bottom"}))) << "pyjamas help out";
}

TEST_F(EditorTest, WhatIsSavedCanBeChangedAgain) {
  AppearanceEditorService editor("Mia", Anchor, {});
  GameRun::Frames(10);
  int told = 0;
  editor.AppearanceChangedAndLoaded.Add(&Room, [&] { ++told; });
  // The second round is the point: after Save the editor must hold a set that can be changed, and
  // the hat must join the dress instead of replacing what was saved.
  for (const char* piece : {"dress", "hat"}) {
    editor.Apply({DollFixture::Piece(piece)});
    GameRun::Frames(10);
    editor.Save();
    ASSERT_TRUE(editor.GetCustomizationSet()) << "read anew";
    GameRun::Frames(10);
  }
  // At least one for each round; more are allowed, since saving may load the doll again.
  EXPECT_GE(told, 2);
  EXPECT_TRUE(editor.IsAllApplied(DollFixture::Pieces({"dress", "hat"})));
  EXPECT_EQ(Dolls(), 1);
}

TEST_F(EditorTest, AScreenMayEndWithTheDollThatItWaitedFor) {
  auto editor = std::make_unique<AppearanceEditorService>("Mia", Anchor, AssetRef<AppearanceEditorData>());
  // Destroys the editor from within its own event, so whatever raises CharacterLoaded must not
  // touch the editor afterwards. The doll has to go with it.
  editor->CharacterLoaded.Add(&Room, [&] { editor = nullptr; });
  GameRun::Frames(10);
  EXPECT_FALSE(editor);
  EXPECT_EQ(Dolls(), 0);
}

TEST_F(EditorTest, AnOutfitOfItsOwnIsOnlyShown) {
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  const Ref<CustomizationSet> everyday = outfits->GetCurrentCustomizationSet("Mia");
  {
    // Declared before the editor, so it outlives it.
    CustomizationSet design;
    design.Add(DollFixture::Piece("cape"));
    AppearanceEditorService editor("Mia", Anchor, {}, design);
    GameRun::Frames(10);
    EXPECT_EQ(Dolls(), 1);
    ASSERT_TRUE(editor.Character());
    // The bone belongs to the cape, and shows that the doll wears the design and not Mia's own
    // outfit.
    EXPECT_TRUE(editor.Character()->Bone("Cape_root"));
  }
  GameRun::Frames(1);
  EXPECT_EQ(Dolls(), 0);
  // A Ref turns false once its object is gone, so this checks that the end of the editor has not
  // taken Mia's own set along; its three pieces show that the cape was not added to it.
  ASSERT_TRUE(everyday) << "whoever dresses it meanwhile goes on";
  EXPECT_EQ(everyday->Customizations().size(), 3u);
}

TEST_F(EditorTest, AChangeThatNobodyEndsIsOverSoon) {
  AppearanceEditorService editor("Mia", Anchor, AssetRef<AppearanceEditorData>(DollFixture::Key("data")));
  GameRun::Frames(10);
  const Ref<ICharacterInstance> before = editor.Character();
  int completed = 0;
  editor.TransitionCompleted.Add(&Room, [&] { ++completed; });
  editor.Apply({DollFixture::Piece("dress")});
  // The change is still going on after 60 frames and must be over after 105, though nothing has
  // reported its end. TransitionCompleted has to come exactly once even so.
  GameRun::Frames(60);
  EXPECT_EQ(Dolls(), 2) << "the old one above the light, the new one below";
  GameRun::Frames(45);
  EXPECT_EQ(Dolls(), 1);
  EXPECT_FALSE(before);
  EXPECT_EQ(completed, 1);

  editor.Apply({DollFixture::Piece("top")});
  // Leaves in the middle of a second change: 20 frames are well short of the 60 after which the
  // first was still going on.
  GameRun::Frames(20);
  editor.OnQuit();
  GameRun::Frames(1);
  EXPECT_EQ(Dolls(), 1) << "who leaves sees the newest one";
}

TEST_F(EditorTest, OneMoveAnswersToPiecesOfOneKind) {
  const auto piece = [](const char* id, std::vector<std::string> categories) {
    const auto made = MakeAsset<CharacterCustomizationAsset>();
    made->ID = id;
    made->Category = std::move(categories);
    return made;
  };
  // Boots carry an empty category, which must not count; the onesie has two that differ, the ring
  // one without a move, and the thing none at all.
  const auto shoes = piece("shoes", {"Shoes"}), boots = piece("boots", {"", "Shoes"}), hat = piece("hat", {"Hat"}),
             onesie = piece("onesie", {"Shoes", "Hat"}), ring = piece("ring", {"Ring"}), thing = piece("thing", {});
  const struct {
    Outfit Pieces;
    const char* Answer;
  } cases[] = {{{shoes}, "Tap"}, {{hat}, "Pat"},    {{shoes, boots}, "Tap"}, {{shoes, hat}, "Any"},
               {{ring}, "Any"},  {{onesie}, "Any"}, {{thing}, "Any"},        {{thing, hat}, "Pat"}};
  AppearanceEditorService editor("Mia", Anchor, AssetRef<AppearanceEditorData>(DollFixture::Key("data")));
  GameRun::Frames(10);
  for (const auto& [pieces, answer] : cases) {
    editor.Apply(pieces);
    // Read before the next frame, so Apply itself must set the trigger. The frame that follows
    // makes the next Apply a change of its own.
    EXPECT_EQ(Room.LastReactionTrigger(), NameHash(answer)) << pieces[0]->ID << " and " << pieces.size() - 1;
    GameRun::Frames(1);
  }
}

TEST_F(EditorTest, ARoomThatCannotOpenItsWardrobeGoesOn) {
  std::vector<std::string> told;
  Room.EditorOpening.Add(&Room, [&] { told.push_back("opening " + Room.CharacterID()); });
  Room.EditorOpened.Add(&Room, [&] { told.push_back("opened"); });
  Room.EditorClosing.Add(&Room, [&] { told.push_back("closing"); });
  Room.EditorClosed.Add(&Room, [&] { told.push_back("closed"); });
  Room.OpenEditor("Mia", Anchor);
  EXPECT_THAT(told, ElementsAre("opening Mia")) << "without screens nothing more comes";

  told.clear();
  FlowManager::PrewarmInstance();  // which has no such screen
  // No frame is run, so all three events must come within this call. It also shows that the first
  // attempt, which went no further than opening, does not stand in the way of a second.
  Room.OpenEditor("Mia", Anchor);
  EXPECT_THAT(told, ElementsAre("opening Mia", "closing", "closed"));
  EXPECT_EQ(Room.State(), ICharacterEditorService::EditorState::Closed);
}

TEST_F(EditorTest, ASliderWithoutEndsTurnsIt) {
  Slider& slider = SceneObject::Create("Slider").AddComponent<Slider>();
  CharacterPreviewRotator& rotator = SceneObject::Create("Rotator").AddComponent<CharacterPreviewRotator>();
  SetField(rotator, "Slider", Ref<Slider>(slider));
  SetField(rotator, "CharacterAnchor", Ref<SceneObject>(Anchor));
  // Does by hand what data would wire: without it the slider would move and the doll would not.
  slider.ValueChanged.Add(&rotator, &CharacterPreviewRotator::OnSliderValueChanged);
  // The angle is 178 - 356 * shown: 1.25 wraps to 0.25 and gives 89; -0.25 wraps to 0.75 and gives
  // -89, read back as 271; 3 wraps to 0 and gives 178.
  for (const auto& [value, shown, angle] :
       {std::tuple(1.25f, 0.25f, 89.0f), {-0.25f, 0.75f, 271.0f}, {0.5f, 0.5f, 0.0f}, {3.0f, 0.0f, 178.0f}}) {
    rotator.SetRotation(value);
    EXPECT_FLOAT_EQ(rotator.GetRotation(), shown);
    EXPECT_NEAR(Anchor.LocalAngles().y, angle, 0.01f) << value;
  }

  int done = 0;
  rotator.GameRotationDone.Add(&rotator, [&] { ++done; });
  rotator.Spin();
  GameRun::Frames(20);
  // Set from outside SetRotation, so it counts as a finger and breaks off the spin, which is then
  // reported as done at once. The 90 frames after it show that the spin neither goes on nor
  // reports again.
  slider.SetValue(0.6f);  // a finger
  EXPECT_EQ(done, 1);
  GameRun::Frames(90);
  EXPECT_EQ(done, 1);
  EXPECT_FLOAT_EQ(slider.Value(), 0.6f);
  rotator.OnQuit();
  slider.SetValue(0.1f);
  GameRun::Frames(20);
  EXPECT_NEAR(Anchor.LocalAngles().y, 0, 0.01f) << "it leaves as it came";
}
