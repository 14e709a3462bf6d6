// The moves of all dolls, as their controller plays them.
#include <gtest/gtest.h>

#include <filesystem>

#include "animation/animator.h"
#include "assets/assets.h"
#include "assets/template.h"
#include "data/files.h"
#include "render/render_fixture.h"

namespace {
struct Moves : testing::Test, RenderFixture {
  Moves() {
    Files::UsePackaged((std::filesystem::canonical("/proc/self/exe").parent_path() / "data").string());
    SceneObject& doll = Copy(Packaged::Find<Template>("dolls/velvetine/velvetine.glb")->Root());
    Body = doll.AddComponent<Animator>();
    Body->SetController(Packaged::Find<Controller>("dolls/doll"));
    Frame();
  }
  template <class F>
  static bool IsSoon(F is) {
    for (int i = 0; i < 90 && !is(); ++i) Frame();
    return is();
  }
  Ref<Animator> Body;
};
}  // namespace

TEST_F(Moves, OfEachToyEndWithIt) {
  const int layer = Body->FindLayer("Meals");
  const auto isEmpty = [&] { return Body->CurrentState(layer).Is("Empty") && !Body->NextState(layer); };
  constexpr int MoreThanThereAre = 12;
  for (int toy = 0; toy < MoreThanThereAre; ++toy) {
    Body->SetInt("HeldToy", toy);
    Body->SetBool("IsPlaying", true);
    EXPECT_TRUE(IsSoon([&] { return !isEmpty(); })) << toy;
    Body->SetBool("IsPlaying", false);
    EXPECT_TRUE(IsSoon(isEmpty)) << toy;
  }
}

TEST_F(Moves, GreetWhileATalkFadesOut) {
  const int layer = Body->FindLayer("Reactions");
  Body->SetBool("InCompany", true);
  Body->SetTrigger("Talk");
  ASSERT_TRUE(IsSoon([&] { return Body->CurrentState(layer).Is("Talking") && Body->NextState(layer).Is("Empty"); }));
  Body->SetTrigger("Greet");
  EXPECT_TRUE(IsSoon([&] { return Body->CurrentState(layer).Is("Wave"); })) << "only its legs greet";
}
