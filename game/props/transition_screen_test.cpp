// A television with real pictures that have to be loaded.
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "data/crypto.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/visuals/swaps/texture_swap.h"
#include "render/packed_assets.h"

using testing::AnyOf, testing::StartsWith;

namespace {
struct TransitionScreenTest : testing::Test {
  AssetFixture Assets;
  GameRun Game;
  Ref<SceneObject> Television;

  TransitionScreenTest() {
    for (const char* name : {"static", "still", "fish_1", "fish_2", "fish_3", "rocket_1", "rocket_2"})
      Assets.AddPacked<Texture>(name, PackTexture(Picture{4, 4, 4, Bytes(64)}, {}));
    Assets.Use();
    // The build writes identities where authored files have paths.
    const auto id = [](const char* path) { return '"' + GuidOfPath(path).Digits() + '"'; };
    Television = PutObject("Television", R"({ "components": { "MeshRenderer": {}, "TextureSwap": { "Renderer": "." },
      "TransitionScreen": { "TextureSwap": ".", "TransitionScreenTexture": )" +
                                             id("static") + R"(, "ChannelsData": [
        { "ChannelTextures": [)" + id("still") +
                                             R"(] },
        { "ChannelTextures": [)" + id("fish_3") +
                                             ',' + id("fish_1") + ',' + id("fish_2") + R"(] },
        { "ChannelTextures": [)" + id("rocket_2") +
                                             ',' + id("rocket_1") + "] }] } } }");
    Television->GetComponent<Renderer>()->SetMaterials({MakeAsset<Material>("Screen")});
  }
  void Choose(int channel) const { Television->Call("SetChannel", Value(int32_t(channel))); }
  std::string Shown() const {
    const auto picture = Television->GetComponent<Renderer>()->Materials()[0]->Get<Handle<Texture>>("_MainTex");
    return picture ? picture->Name() : "";
  }
  std::string During(double seconds) {  // each picture once, in the order of their coming
    std::string shown;
    for (int i = 0; i < int(seconds * 60); ++i) {
      Assets.Frame();
      if (!Shown().empty() && !shown.ends_with(Shown() + ' ')) shown += Shown() + ' ';
    }
    return shown;
  }
};
}  // namespace

TEST_F(TransitionScreenTest, StaticComesBetweenChannelsAndOnlyTheLastOneChosenIsSeen) {
  Choose(0);
  EXPECT_EQ(During(0.3), "still ") << "as it was left, without static";
  Choose(1);
  EXPECT_THAT(During(1.2), StartsWith("static fish_1 fish_2 fish_3 fish_1 "));
  for (int i = 0; i < 12; ++i) {
    Choose(i % 3);
    During(0.1);
  }
  During(0.7);
  EXPECT_THAT(During(0.5), AnyOf(StartsWith("rocket_1 rocket_2 rocket_1 "), StartsWith("rocket_2 rocket_1 rocket_2 ")));
  Choose(7);
  EXPECT_THAT(During(1), AnyOf("rocket_1 ", "rocket_2 ")) << "there is no such channel";
}
