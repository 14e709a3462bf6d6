#include <gtest/gtest.h>

#include "assets/asset_fixture.h"
#include "assets/template.h"
#include "game/core/game_run_fixture.h"
#include "game/visuals/particles/async_particle_effect.h"
#include "object/log.h"
#include "render/particles/particles.h"

TEST(AsyncParticleEffect, TellsOnceThatItIsGoneWhateverEndedIt) {
  const GameRun game;
  AssetFixture assets;
  assets.Add<Template>("puff", R"({ "components": { "ParticleSystem": {
    "Loops": false, "Duration": 0.1, "StartLife": 0.1, "PlayOnActivation": false } } })");
  assets.Use();
  AddressedAsyncParticleEffect puff{AssetRef<Template>(GuidOfPath("puff"))};
  Object listener;
  std::string heard;
  puff.Loaded.Add(&listener, [&] { heard += '+'; });
  puff.Unloaded.Add(&listener, [&] { heard += '-'; });
  const Ref<SceneObject> pot = SceneObject::Create("Pot");
  puff.Play(pot, false);
  AssetFixture::Frame(30);
  EXPECT_EQ(heard, "+-") << "its last particle";
  puff.Play(pot, false);
  while (!puff.ParticleSystem()) AssetFixture::Frame();
  DestroyLater(pot);
  AssetFixture::Frame(2);
  EXPECT_EQ(heard, "+-+-") << "the pot";
  EXPECT_FALSE(puff.IsBusy());

  Log::Written.Add(&listener, [&](const LogLine& line) { heard += line.Text; });
  const Ref<SceneObject> pan = SceneObject::Create("Pan");
  puff.Play(pan, false);
  DestroyNow(*pan);
  AssetFixture::Frame(30);
  EXPECT_EQ(heard, "+-+-") << "nothing came, and nobody misses it";
}
