// The studio of dolls' icons.
#include <gtest/gtest.h>

#include <algorithm>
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
  EXPECT_EQ(Int2(icon->Width(), icon->Height()), Int2(640, 1024));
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
  EXPECT_EQ(outline->Width(), 320);
}

// Whoever adds a cut needs no place for it in the studio.
TEST_F(DollIcons, OfGarmentsFillTheirPictures) {
  Scenes::LoadNow("GarmentCapture", SceneMode::Add);
  Frame();
  const auto studios = Scenes::FindAll<CharacterCaptureInGame>(Inactive::Include);
  const auto studio = *std::ranges::find_if(studios, [&](const auto& each) { return each != Studio; });
  for (const std::string cut : {"dress", "dungarees", "jumper", "t_shirt", "trousers", "skirt"}) {
    SCOPED_TRACE(cut);
    SceneObject& garment = Copy(Packaged::Find<Template>("clothes/designs/" + cut)->Root());
    const Picture picture = studio->CaptureIcon(cut, garment, garment.GetAllBelow<Renderer>(), {}).Picture->Pixels();
    if (const char* folder = std::getenv("PICTURES"))
      Files::Write(folder + ("/" + cut + ".png"), EncodePicture(picture, PictureFormat::Png));
    garment.SetActive(false);

    Int2 min(picture.Width, picture.Height), max(-1);
    for (int y = 0; y < picture.Height; ++y)
      for (int x = 0; x < picture.Width; ++x)
        if (picture.Pixels[size_t(y * picture.Width + x) * 4 + 3] > 127)
          min = glm::min(min, Int2(x, y)), max = glm::max(max, Int2(x, y));
    constexpr float Border = 0.06f * 384, Edge = 2;  // pixels
    const Vec2 before(min), after = Vec2(picture.Width, picture.Height) - 1.0f - Vec2(max);
    EXPECT_NEAR(before.x, after.x, 2 * Edge) << "in the middle";
    EXPECT_NEAR(before.y, after.y, 2 * Edge) << "in the middle";
    EXPECT_NEAR(std::min(before.x, before.y), Border, Edge);
  }
}

TEST_F(DollIcons, AreFramedOnlyWhereTheBorderLeavesRoom) {
  auto& settings = SceneObject::Create("Studio").AddComponent<RenderSettings>();
  settings.IconCamera = Eye;
  for (const bool isFlat : {false, true}) {
    Eye->IsOrthographic = isFlat;
    for (const Vec2& border : {Vec2(0.6f, 0.1f), Vec2(0.1f, 0.1f)}) {
      settings.ViewportBorder = border;
      const Pose former = Eye->OwnObject().WorldPose();
      IconCaptureUtility::Frame(settings, Doll->GetAllBelow<Renderer>());
      EXPECT_EQ(former.Position == Eye->OwnObject().Position(), border.x > 0.5f);
    }
    const auto data = IconCaptureUtility::GetAllRenderersBounds(*Eye, Doll->GetAllBelow<Renderer>());
    EXPECT_NEAR(data.MaxViewport.y + data.MinViewport.y, 1, 0.01f);
    EXPECT_NEAR(data.MaxViewport.x + data.MinViewport.x, 1, 0.01f);
    EXPECT_LT(data.MaxViewport.y, 0.93f);
    EXPECT_GT(data.MaxViewport.y, 0.85f);
  }
}

TEST_F(DollIcons, CanShowAPartOfTheView) {
  Eye->IsOrthographic = false;
  const Vec3 point = Eye->ViewportToWorld({0.75f, 0.5f, 3});
  IconCaptureUtility::FrameCamera(*Eye, {0.5f, 0.25f}, {1, 0.75f});
  EXPECT_LT(glm::distance(Vec2(Eye->WorldToViewport(point)), Vec2(0.5f)), 1e-4f);
}
