// A doll that is not seen for a while, and one that is wholly itself.
#include <gtest/gtest.h>

#include "assets/asset_fixture.h"
#include "assets/template.h"
#include "data/crypto.h"
#include "game/characters/built_doll_fixture.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/stage_characters/character_handler.h"
#include "render/renderer.h"

namespace {
struct Visual : AssetFixture {
  Visual() {
    Add<Template>("glitter", R"({ "name": "Glitter" })");
    Use();
  }
};

struct PotionEffectsTest : testing::Test {
  Visual Assets;
  GameRun Game;
  BuiltDoll Doll;
  CharacterHandler* Handler = nullptr;

  PotionEffectsTest() {
    SceneObject& object =
        PutObject("Doll", R"({ "active": false, "components": { "CharacterHandler": {} }, "children": {
      "Body": { "components": { "Animator": {} }, "children": { "Root_skn": {}, "Head": { "components": { "MeshRenderer": {} } },
                                                                 "Face": { "components": { "MeshRenderer": {} } } } } } })");
    Handler = object.GetComponent<CharacterHandler>().Get();
    Doll.Body = object.Find("Body")->GetComponent<Animator>();
    for (const char* name : {"Root_skn", "Head", "Face"}) Doll.Bones[name] = object.Find(std::string("Body/") + name);
    Handler->SetCharacterInstance(Doll);
    object.SetActive(true);
    Game.Frames(2);
  }
  Ref<SceneObject> Drink(const std::string& effect) {
    const Ref<SceneObject> drunk =
        PutObject("Effect", R"({ "components": {)" + effect + "} }", {.Parent = Handler->OwnObject()});
    Game.Frames(3);
    return drunk;
  }
  Ref<SceneObject> Vanish() {
    return Drink(R"("InvisibilityBehaviour": { "VfxRef": ")" + GuidOfPath("glitter").Digits() + "\" }");
  }
  bool IsSeen(const char* part) const { return Doll.Bone(part)->GetComponent<Renderer>()->IsEnabled(); }
  void Wait(float seconds) { Game.Frames(int(seconds * 60)); }
};
}  // namespace

TEST_F(PotionEffectsTest, WhateverEndsAnInvisibilityGivesTheBodyBack) {
  const Ref<SceneObject> first = Vanish();
  EXPECT_FALSE(IsSeen("Head"));
  EXPECT_TRUE(IsSeen("Face")) << "a dress without a face would frighten";
  Wait(6);
  const Ref<SceneObject> second = Vanish();
  EXPECT_FALSE(first) << "the second one takes over";
  Wait(9.5f);
  EXPECT_FALSE(IsSeen("Head"));
  Wait(0.6f);
  EXPECT_TRUE(IsSeen("Head"));
  EXPECT_TRUE(Doll.Bone("Root_skn")->ChildCount()) << "it still glitters";
  Wait(3.1f);
  EXPECT_FALSE(second);
  EXPECT_FALSE(Doll.Bone("Root_skn")->ChildCount());

  DestroyNow(*Vanish());
  EXPECT_TRUE(IsSeen("Head")) << "destroyed";
  Vanish();
  Handler->OwnObject().SetActive(false);
  EXPECT_TRUE(IsSeen("Head")) << "put away";
}

TEST_F(PotionEffectsTest, BeingItselfEndsWithWhatTheDollDoes) {
  const Ref<SceneObject> effect =
      Drink(R"("BeYourselfBehaviour": { "VfxMap": { "Velvetine": ")" + GuidOfPath("glitter").Digits() + "\" } }");
  ASSERT_TRUE(effect && effect->Find("Glitter"));
  Handler->ChangeState("CharacterIdleBreakState");
  Game.Frames(2);
  EXPECT_FALSE(effect);
  EXPECT_FALSE(Drink(R"("BeYourselfBehaviour": { "VfxMap": {} })")) << "nobody knows what is special about it";
}
