// Placeholders of dolls: what they wait for, and what is left of them.
#include <gmock/gmock.h>

#include "animation/animator.h"
#include "animation/controller_data.h"
#include "data/crypto.h"
#include "game/characters/character_instance.h"
#include "game/characters/character_proxy_data.h"
#include "game/characters/doll_fixture.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/services/core_services.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/scene/proxies/proxy_data_utility.h"
#include "game/scene/theatre/stage.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/character_proxy.h"
#include "game/visuals/animators/animator_handler.h"
#include "object/log.h"
#include "scene/scenes.h"

using ::testing::SizeIs;

namespace {
struct CharacterProxyTest : testing::Test {
  CharacterProxyTest() {
    Assets.Add<Template>("content", R"({ "active": false, "components": { "CompositeObject": {},
      "AnimatorHandler": {}, "CharacterHandler": { "AnimatorHandler": "AnimatorHandler" } } })");
    Assets.Add<Template>("rig", R"({ "components": { "Animator": {}, "RigContents": {} },
      "children": { "BonesStub": { "children": { "Root_skn": {} } } } })");
    Assets.Add<AuthoredController>("ways",
                                   R"({ "layers": [{ "name": "Base", "start": "Rest", "states": { "Rest": {} } }] })");
    Assets.Use();
    Game.emplace(Kept.Folder);
    DollFixture::Start("characters");
    Log::Written.Add(&_listener, [this](const LogLine& line) {
      if (line.Kind != LogKind::Message) Lines.push_back(line.Text);
    });
  }
  ~CharacterProxyTest() override { Log::Written.RemoveAll(_listener); }

  static CharacterProxy& Put(const std::string& id = "Mia") {
    const auto key = [](const char* path) { return '"' + DollFixture::Key(path) + '"'; };
    return *PutObject("Doll", R"({ "components": { "CharacterProxy": { "CharacterId": ")" + id +
                                  R"(", "AssetReference": )" + key("content") + R"(, "PrefabReference": )" +
                                  key("placeholder") + R"(, "IKRigReference": )" + key("rig") +
                                  R"(, "IKAnimatorControllerReference": )" + key("ways") + " } } }")
                .GetComponent<CharacterProxy>();
  }
  static std::string Tree(const SceneObject& object) {
    std::string text = object.Name() + (object.IsActiveItself() ? "(" : "[off](");
    for (const Ref<SceneObject>& child : object.Children()) text += Tree(*child);
    return text + ")";
  }

  KeptProfile Kept;
  DollFixture Assets;
  std::optional<ProfileRun> Game;
  std::vector<std::string> Lines;

 private:
  Object _listener;
};
}  // namespace

TEST_F(CharacterProxyTest, TheOrderInWhichItsPartsArriveMakesNoDifference) {
  std::set<std::string> seen;
  for (uint32_t seed = 1; seed <= 24; ++seed) {
    ::Assets::SetTiming({.Paced = false, .Shuffle = seed});
    CharacterProxy& doll = Put();
    doll.LoadAssets();
    doll.Activate();
    for (int frame = 0; frame < 60 && !doll.IsActive(); ++frame) GameRun::Frames(1);
    ASSERT_TRUE(doll.IsActive()) << seed;
    const SceneObject& content = *doll.AssetInstance();
    const Ref<ICharacterInstance> body = doll.CharacterInstance();
    ASSERT_THAT(body->SubAnimators(), SizeIs(1)) << "its rig";
    EXPECT_EQ(body->SubAnimators()[0]->GetController()->Name(), "ways");
    EXPECT_EQ(content.GetComponent<CharacterHandler>()->CharacterInstance(), body);
    for (const Ref<Animator>& animator : {body->GetAnimator(), body->SubAnimators()[0]})
      EXPECT_TRUE(content.GetComponent<AnimatorHandler>()->Contains(*animator));
    seen.insert(Tree(doll.OwnObject()));
    doll.Dispose();
    GameRun::Frames(1);
  }
  EXPECT_THAT(seen, SizeIs(1));
}

TEST_F(CharacterProxyTest, OneThatIsLeftWhileItLoadsLeavesNothingBehind) {
  const auto count = [] { return ::Assets::Report().size() + Scenes::Roots().size(); };
  GameRun::Frames(20);
  const size_t before = count();
  for (int frames = 0; frames < 12; ++frames) {
    CharacterProxy& doll = Put();
    doll.LoadAssets();
    doll.Activate();
    GameRun::Frames(frames);
    if (frames % 2) {
      doll.Dispose();  // as when its room is closed at once
    } else {
      doll.Destroy();
    }
    GameRun::Frames(30);
    EXPECT_EQ(count(), before) << "after " << frames << " frames";
  }
}

TEST_F(CharacterProxyTest, OneThatCannotBeBuiltCountsAsDoneAndKeepsItsRecord) {
  CharacterProxy& doll = Put("Nobody");
  doll.LoadAssets();
  doll.Activate();
  GameRun::Frames(20);
  EXPECT_TRUE(doll.IsLoaded());
  EXPECT_FALSE(doll.AssetInstance());
  doll.SaveData();
  EXPECT_TRUE(doll.IsValid());
  EXPECT_THAT(Lines, SizeIs(1)) << testing::PrintToString(Lines);
}

TEST(CharacterProxyData, ADollBelongsToOneRoom) {
  const GameRun game;
  CharacterProxyData record;
  record.AssetReference = AssetRef<>(GuidOfPath("content"));
  record.ID = SerializableGuid::NewGuid();
  EXPECT_FALSE(record.IsValid()) << "nobody";
  record.CharacterId = "Mia";
  EXPECT_TRUE(record.IsValid());
  record.StageGuid = "6f0e2b1c-0000-4000-8000-00000000000a";
  EXPECT_TRUE(record.IsValid()) << "no room is open";

  const Ref<Stage> stage = PutObject("Room", R"({ "components": { "Stage": {
    "Guid": "6f0e2b1c-0000-4000-8000-00000000000a" } } })")
                               .GetComponent<Stage>();
  CoreServices::Get<ITheatreService>()->SetActiveStage(stage);
  EXPECT_TRUE(record.IsValid());
  record.StageGuid = "6f0e2b1c-0000-4000-8000-00000000000b";
  EXPECT_FALSE(record.IsValid()) << "it belongs to another one";
}

TEST_F(CharacterProxyTest, WhoWasCalledElsewhereIsGoneFromTheSofa) {
  const SerializableGuid sofa(GuidOfPath("sofa")), stool(GuidOfPath("stool"));
  const auto seat = [&](const SerializableGuid& on) {
    auto doll = std::make_shared<CharacterProxyData>();
    doll->ID = SerializableGuid(GuidOfPath("owl"));
    doll->AssetReference = AssetRef<>(GuidOfPath("content"));
    doll->CharacterId = "Mia";
    doll->RootID = on;
    return doll;
  };
  const auto sits = [&] {
    ObjectProxyData data;
    data.ChildrenData = {seat(sofa)};
    data.Children = {{*data.ChildrenData[0]->ID, {}}};
    ObjectProxyData::RemoveInvalidChildren(data);
    return !data.ChildrenData.empty();
  };
  const auto own = seat(sofa);
  const auto write = [&] { ProxyDataUtility::WriteData(*own->ID, *own); };
  EXPECT_TRUE(sits()) << "no file of its own";
  write();
  EXPECT_TRUE(sits());
  own->RootID = stool;
  write();
  EXPECT_FALSE(sits()) << "on another seat";
  own->RootID = std::nullopt;
  write();
  EXPECT_FALSE(sits()) << "on its own feet";
  own->RootID = sofa;
  own->CharacterId = "";
  write();
  EXPECT_FALSE(sits()) << "not valid any more";
}
