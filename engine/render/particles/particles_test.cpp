#include "render/particles/particles.h"

#include <gmock/gmock.h>

#include "physics/collider.h"
#include "render/command_list.h"
#include "render/effects.h"
#include "render/gl.h"
#include "render/light.h"
#include "render/particles/trail.h"
#include "render/render_fixture.h"

namespace {
struct ParticlesTest : testing::Test, RenderFixture {
  static ParticleSystem& Sparks(Ref<SceneObject> parent = {}) {
    ParticleSystem& sparks = SceneObject::Create("Sparks", parent).AddComponent<ParticleSystem>();
    sparks.Loops = false;
    sparks.Duration = 0.2f;
    sparks.StartLife = 0.3f;
    sparks.EmissionRate = 100;
    return sparks;
  }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) Frame();
  }
  static bool IsScreenEmpty() { return Count(Screen::Read(), {0, 0, 0, 0}) == 64 * 64; }
};
}  // namespace

TEST_F(ParticlesTest, EffectsTellOnceThatTheyAreOver) {
  ParticleSystem& sparks = Sparks();
  sparks.StartColor = ParticleColor::Of({2, 0.5f, 0, 1});
  int times = 0;
  sparks.Stopped.Add(&sparks, [&] { ++times; });
  Frames(8);
  EXPECT_GT(sparks.Count(), 5);
  EXPECT_FALSE(sparks.IsPlaying());
  EXPECT_EQ(times, 0);
  Frames(12);
  EXPECT_TRUE(IsScreenEmpty());
  EXPECT_EQ(times, 1);
  EXPECT_EQ(sparks.StartColor.A.R, 2);  // read back as it was set

  sparks.Loops = true;
  sparks.EmissionRate = 0;
  sparks.Play();
  sparks.Emit(5000);
  EXPECT_EQ(sparks.Count(), sparks.MaxCount);
  Frames(20);
  EXPECT_TRUE(sparks.IsPlaying());
  EXPECT_EQ(times, 1);
  sparks.Stop();
  Frame();
  EXPECT_EQ(times, 2);
}

TEST_F(ParticlesTest, EffectsOfEachKindFreeThemselves) {
  const std::pair<const char*, std::function<void(ParticleSystem&)>> kinds[] = {
      {"a puff", [](ParticleSystem&) {}},
      {"a burst",
       [](ParticleSystem& one) {
         one.EmissionRate = 0, one.Bursts = {{0, 20}};
       }},
      {"steam that is stopped", [](ParticleSystem& one) { one.Loops = true, one.Advance(0.1f), one.Stop(); }},
      {"by hand", [](ParticleSystem& one) { one.Stop(), one.Emit(5); }},
      {"with smoke that stays longer",
       [](ParticleSystem& one) { one.EmissionRate = 0, one.Duration = 0.01f, Sparks(one.OwnObject()); }},
      {"with a glow that never ends", [](ParticleSystem& one) { Sparks(one.OwnObject()).Loops = true; }},
  };
  for (const auto& [name, prepare] : kinds) {
    SCOPED_TRACE(name);
    const Ref<ParticleSystem> effect = Sparks();
    effect->Stopped.Add(effect.Get(), [effect] { DestroyLater(effect->OwnObject()); });
    prepare(*effect);
    Frames(4);
    EXPECT_FALSE(IsScreenEmpty());
    Frames(16);
    EXPECT_FALSE(effect);
    EXPECT_TRUE(IsScreenEmpty());
  }
}

TEST_F(ParticlesTest, BurstsComeOnceInEachLoop) {
  ParticleSystem& bubbles = Sparks();
  bubbles.Loops = true;
  bubbles.EmissionRate = 0;
  bubbles.StartLife = 100;
  bubbles.Duration = 1;
  bubbles.Bursts = {{0, 10}, {0.5f, 1}};
  bubbles.Advance(0);
  for (int i = 0; i < 8; ++i) bubbles.Advance(0.3f);
  EXPECT_EQ(bubbles.Count(), 32);
}

TEST_F(ParticlesTest, ParticlesBounceAndTellWhatTheyMet) {
  SceneObject &floor = SceneObject::Create("Floor"), &bowl = SceneObject::Create("Bowl");
  floor.AddComponent<BoxCollider>().SetSize({10, 1, 10});
  floor.SetPosition({0, -1.5f, 0});
  bowl.AddComponent<BoxCollider>().SetTrigger(true);
  bowl.SetPosition({0, -0.7f, 0});
  ParticleSystem& drops = Sparks();
  drops.Stop();
  drops.StartLife = 10, drops.StartSpeed = 0, drops.Gravity = 1;
  drops.Touches = LayerMask::Of(0);
  std::vector<std::string> met;
  drops.Triggered.Add(&drops, [&] { met.push_back("a trigger"); });
  drops.Collided.Add(&drops, [&](Ref<SceneObject> other) { met.push_back(other->Name()); });
  drops.Emit(10);
  Frames(16);
  EXPECT_THAT(met, testing::ElementsAre("a trigger", "Floor"));
  Frames(30);
  EXPECT_GT(drops.WorldBounds().Center.y, -1.001f);
}

TEST_F(ParticlesTest, ATrailLeavesNothingBehind) {
  TrailRenderer& trail = SceneObject::Create("Star").AddComponent<TrailRenderer>();
  for (int i = 0; i < 8; ++i) {
    trail.OwnObject().SetPosition({0.1f * float(i), 0, 0});
    Frame();
  }
  Frame();
  EXPECT_FALSE(IsScreenEmpty());
  trail.Draws = false;
  trail.Clear();
  Frame();
  EXPECT_TRUE(IsScreenEmpty());
}

TEST_F(ParticlesTest, AHundredRoomsLeaveNothingOnTheDevice) {
  Screen::SetSize({16, 16});
  Quality::Shadow.Resolution = 0;
  auto visit = [&] {
    SceneObject& room = SceneObject::Create("Room");
    Light& sun = room.AddComponent<Light>();
    sun.Kind = LightKind::Directional;
    sun.Shadow = ShadowKind::Soft;
    Handle<Material> paper = Paint(White, "surface");
    paper->Set("_MainTex", Texture::Make(8, 8, true));
    Put(Quad(), paper).OwnObject().SetParent(room, Keep::World);
    Camera& mirror = Twin(-1);
    mirror.OwnObject().SetParent(room, Keep::World);
    mirror.SetTarget(RenderTexture::Make({.Width = 8, .Height = 8, .DepthBits = 8}));
    mirror.OwnObject().AddComponent<Blur>();
    Sparks(room).OwnObject().AddComponent<TrailRenderer>();
    Drawing::Prepare(room);
    DrawThisFrame(Quad(), paper, std::vector<Mat4>(3, Mat4(1)));
    Frame();
    DestroyLater(room);
    Frame();
  };
  auto held = [] {
    Frames(35);  // until the pool has let go
    const Gl::Holdings& now = Gl::Held;
    return std::tuple(now.TextureBytes, now.BufferBytes, now.TargetBytes, now.Textures, now.Buffers, now.Targets);
  };
  visit();  // makes what all rooms share
  const auto start = held();
  for (int i = 0; i < 100; ++i) visit();
  EXPECT_EQ(held(), start);
}
