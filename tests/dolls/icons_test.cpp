// The studio of dolls' icons.
#include <gtest/gtest.h>

#include <filesystem>

#include "animation/animator.h"
#include "assets/assets.h"
#include "assets/template.h"
#include "data/files.h"
#include "game/characters/icons/character_capture_in_game.h"
#include "game/characters/icons/character_icon_utilities.h"
#include "game/characters/icons/icon_capture.h"
#include "render/light.h"
#include "render/render_fixture.h"
#include "scene/scenes.h"

namespace {
struct DollIcons : testing::Test, RenderFixture {
  DollIcons() {
    Files::UsePackaged((std::filesystem::canonical("/proc/self/exe").parent_path() / "data").string());
    Scenes::LoadNow("CharacterCapture", SceneMode::Add);
    Frame();
    Studio = Scenes::FindAll<CharacterCaptureInGame>(Inactive::Include).at(0);
    SceneObject::Create("Light").AddComponent<AmbientLight>();
    Eye->SetTarget(RenderTexture::Make({.Width = 256, .Height = 256, .DepthBits = 24}));
    Eye->SetEnabled(false);
    Doll = Copy(Packaged::Find<Template>("dolls/fangor/fangor.glb")->Root());
    Doll->SetLocalPose({{0.1f, -0.5f, 0}, FromAngles({0, 200, 0}), Vec3(1.2f)});
    Player = Doll->AddComponent<Animator>();
    Player->SetController(Packaged::Find<Controller>("dolls/doll"));
    Player->SetFloat("Attached", 1);
    for (int i = 0; i < 40; ++i) Frame();
  }
  CapturedIcon Capture() { return Studio->CaptureIcon("Fangor", *Doll, Doll->GetAllBelow<Renderer>(), {Player}); }
  Bytes Room() const {
    Eye->Render();
    return Eye->Target()->Pixels().Pixels;
  }
  Ref<CharacterCaptureInGame> Studio;
  Ref<SceneObject> Doll;
  Ref<Animator> Player;
};
}  // namespace

TEST_F(DollIcons, AreTakenInsideACallAndLeaveTheRoomAsItWas) {
  const Ref<Renderer> skin = Doll->GetBelow<Renderer>();
  PropertyBlock tint;
  tint.Set("_Color", Color{1, 0.7f, 0.7f, 1});
  skin->SetBlock(tint);
  skin->UsesProbes = false;
  // It lies there with its feet towards the eye, which looks into its skirt.
  Copy(Packaged::Find<Template>("clothes/velvetine_default/dress.glb")->Root(), {.Parent = *Doll});
  Doll->SetLocalPose({{0, 0, 0}, FromAngles({-75, 180, 0}), Vec3(1.2f)});
  const Bytes room = Room();
  const Scene scene = Scenes::Active();

  const Handle<Texture> icon = Capture().Picture;
  ASSERT_TRUE(icon);
  EXPECT_EQ(Int2(icon->Width(), icon->Height()), Int2(512, 1024));
  for (const Vec2& corner : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) EXPECT_EQ(icon->Sample(corner).A, 0);
  EXPECT_EQ(icon->Sample({0.5f, 0.3f}).A, 1) << "its belly";

  EXPECT_TRUE(Room() == room);
  if (const char* folder = std::getenv("PICTURES"))
    Files::Write(folder + std::string("/room_after_icon.png"),
                 EncodePicture(Eye->Target()->Pixels(), PictureFormat::Png));
  EXPECT_EQ(skin->Block()->Find("_Cull"), nullptr);
  EXPECT_FALSE(skin->UsesProbes);
  EXPECT_EQ(Scenes::Active(), scene);
  EXPECT_FALSE(Studio->OwnObject().IsActive());

  Studio->GetBelow<RenderSettings>()->IconCamera = {};
  EXPECT_THROW(Capture(), MissingObjectError);
  EXPECT_TRUE(Room() == room) << "also after an error";
}

TEST_F(DollIcons, AreKeptWithTheirOutlines) {
  const auto load = [](auto get) {
    const Request<Handle<Texture>> icon = get("Fangor");
    for (int i = 0; i < 4; ++i) Frame();
    return icon.Result();
  };
  EXPECT_FALSE(load(CharacterIconUtilities::GetIconTexture));
  const Request<> kept = CharacterIconUtilities::KeepIcon("Fangor", Capture());
  while (!kept.IsDone()) Frame();
  EXPECT_TRUE(CharacterIconUtilities::IconExists("Fangor"));
  EXPECT_EQ(load(CharacterIconUtilities::GetIconTexture)->Height(), 1024);
  const Handle<Texture> outline = load(CharacterIconUtilities::GetIconOutlineTexture);
  EXPECT_EQ(outline->Channels(), 1);
  EXPECT_EQ(outline->Width(), 256);
}
