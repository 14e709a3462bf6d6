// The moves of all dolls, as their controller plays them.
#include <gtest/gtest.h>

#include <filesystem>

#include "animation/animator.h"
#include "assets/assets.h"
#include "data/files.h"
#include "render/render_fixture.h"
#include "scene/template.h"

TEST(Moves, OfEachToyEndWithIt) {
  const RenderFixture stage;
  Files::UsePackaged((std::filesystem::canonical("/proc/self/exe").parent_path() / "data").string());
  SceneObject& doll = Copy(Packaged::Find<Template>("dolls/velvetine/velvetine.glb")->Root());
  Animator& body = doll.AddComponent<Animator>();
  body.SetController(Packaged::Find<Controller>("dolls/doll"));
  const int layer = body.FindLayer("Meals");
  const auto isIdleSoon = [&] {
    for (int i = 0; i < 30; ++i) RenderFixture::Frame();
    return body.CurrentState(layer).Is("Empty") && !body.NextState(layer);
  };
  constexpr int MoreThanThereAre = 12;
  for (int toy = 0; toy < MoreThanThereAre; ++toy) {
    body.SetInt("HeldToy", toy);
    body.SetBool("IsPlaying", true);
    EXPECT_FALSE(isIdleSoon()) << toy;
    body.SetBool("IsPlaying", false);
    EXPECT_TRUE(isIdleSoon()) << toy;
  }
}
