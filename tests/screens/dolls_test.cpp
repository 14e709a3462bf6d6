// All dolls as the game dresses them, in a room of the house. With PICTURES=folder each outfit becomes a picture there,
// with a row for each pose.
#include <gmock/gmock.h>

#include "animation/animator.h"
#include "assets/assets.h"
#include "data/crypto.h"
#include "data/files.h"
#include "data/picture.h"
#include "game/characters/assembly/character_builder.h"
#include "game/characters/character.h"
#include "game/characters/character_instance.h"
#include "game/characters/characters_service.h"
#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "render/camera.h"
#include "render/renderer.h"
#include "scene/scenes.h"
#include "tests/screens/packed_game.h"

using ::testing::Each;
using ::testing::HasSubstr;
using ::testing::IsEmpty;
using ::testing::Not;
using ::testing::UnorderedElementsAre;

namespace {
const std::vector<std::string> Cast = {"Velvetine", "Boltessa", "Howlina", "Tidelle",
                                       "Osiria",    "Glacia",   "Stonar",  "Fangor"};

// What stands in the middle of the floor, 7.4 m wide, as the room lights it.
Picture Portray(Int2 size) {
  Camera& eye = SceneObject::Create("Eye").AddComponent<Camera>();
  eye.SetEnabled(false);
  eye.IsOrthographic = true;
  eye.OrthographicSize = 0.75f;
  eye.Background = {0.88f, 0.82f, 0.75f, 1};
  eye.Near = 0.1f;
  eye.OwnObject().SetPosition({0, 0.6f, -6});
  eye.SetTarget(RenderTexture::Make({.Width = size.x, .Height = size.y, .DepthBits = 24, .Samples = 4}));
  eye.Render();
  const Picture picture = eye.Target()->Pixels();
  DestroyNow(eye.OwnObject());
  return picture;
}
}  // namespace

TEST(DressedDolls, HaveAPieceOnEachPartOfTheBodyWhateverTheyDo) {
  PackedGame game({.StartScene = "MainFloor"});
  const Ref<ICharactersService> characters = CoreServices::Get<ICharactersService>();
  ASSERT_TRUE(characters);
  for (const std::string line : {"default", "pyjama"}) {
    std::vector<Ref<ICharacterHandle>> dolls;
    for (const std::string& name : Cast) {
      std::string folder = name;
      folder[0] = char(std::tolower(folder[0]));
      const std::string outfit = GuidOfPath("clothes/" + folder + '_' + line + "/outfit.asset.json").Digits();
      dolls.push_back(characters->BuildCharacter(name, {.Address = outfit}));
    }
    PackedGame::Frames(10);

    for (size_t i = 0; i < dolls.size(); ++i) {
      SCOPED_TRACE(Cast[i] + ' ' + line);
      const Ref<ICharacterInstance> doll = dolls[i]->CharacterInstance();
      ASSERT_TRUE(doll);
      std::vector<std::string> regions;
      for (const auto& piece : doll->Root()->GetAllBelow<CharacterCustomizationComponent>()) {
        EXPECT_EQ(piece->CharacterID, Cast[i]);
        regions.insert(regions.end(), piece->Region.begin(), piece->Region.end());
      }
      EXPECT_THAT(regions, UnorderedElementsAre("Torso", "Legs", "Feet"));
      int draws = 0;
      for (const Ref<Renderer>& renderer : doll->Renderers())
        draws += renderer.As<SkinnedMeshRenderer>()->GetMesh()->SubMeshCount();
      EXPECT_LE(draws, 8);
      doll->Root()->SetPosition({0.92f * (float(i) - 3.5f), 0, -1.5f});
      doll->Root()->SetRotation(FromAngles({0, 180, 0}));
      doll->Root()->SetActive(true);
    }
    PackedGame::Frames(30);

    if (const char* folder = std::getenv("PICTURES")) {
      Picture sheet{1840, 1500, 4, Bytes(size_t(1840 * 1500 * 4))};
      auto row = sheet.Pixels.end();  // the uppermost
      for (const char* pose : {"Idle", "Attached.Sitting", "Drag", "Attached.Lying"}) {
        for (const Ref<ICharacterHandle>& doll : dolls) {
          doll->CharacterInstance()->GetAnimator()->Play("Base Layer." + std::string(pose), 0, 0.1f);
          doll->CharacterInstance()->GetAnimator()->Advance(0);
        }
        const Bytes pixels = Portray({sheet.Width, sheet.Height / 4}).Pixels;
        std::ranges::copy(pixels, row -= ptrdiff_t(pixels.size()));
      }
      Files::Write(folder + ("/dolls_" + line + ".png"), EncodePicture(sheet, PictureFormat::Png));
    }
    characters->DisposeAll();
    PackedGame::Frames(2);
  }
  EXPECT_THAT(game.Errors, IsEmpty());
}

TEST(DressedDolls, LookTheSameAsOneMesh) {
  const PackedGame game({.StartScene = "MainFloor"});
  std::vector<Picture> pictures;
  for (const bool isOne : {false, true}) {
    CharacterBuilder builder("Velvetine");
    builder.SetBody(Packaged::Find<CharacterBodyAsset>("dolls/velvetine/body"));
    builder.SetCustomizations(
        Packaged::Find<CustomizationSetAsset>("clothes/velvetine_default/outfit")->Customizations);
    builder.SetIsMeshCombined(isOne);
    builder.Build();
    PackedGame::Frames(3);
    EXPECT_EQ(builder.Renderers().size(), isOne ? 1u : 6u);
    builder.GetAnimator()->SetEnabled(false);  // faces move by morphs, which one mesh for all has not
    builder.Bone("Arm_L_skn")->SetLocalAngles({0, 0, 40});
    builder.Root()->SetWorldPose({{0, 0, -1.5f}, FromAngles({0, 180, 0})});
    builder.Root()->SetActive(true);
    pictures.push_back(Portray({740, 150}));
  }
  int differences = 0;
  for (size_t i = 0; i < pictures[0].Pixels.size(); ++i)
    differences += std::abs(pictures[0].Pixels[i] - pictures[1].Pixels[i]) > 8;
  EXPECT_LT(differences, 300) << "a shoe alone has more";
}

// What is missing or damaged is told once, and the room opens with everybody and everything else.
TEST(DressedDolls, ComeWithWhatThereIs) {
  const std::string outfit = "/CharacterCustomizations/VelvetineCurrentOutfit.dat";
  const struct {
    const char *Without, *Told;
    std::vector<std::string> Worn;
  } cases[] = {
      {"", "outfit of Velvetine is damaged", {"OutfitDefaultVE", "OutfitDefaultVEShoes"}},
      {"clothes/velvetine_default/dress", "velvetine_default", {"OutfitDefaultVEShoes"}},
      {"dolls/velvetine/body", "Velvetine", {}},
  };
  for (const auto& [without, told, worn] : cases) {
    SCOPED_TRACE(without);
    const KeptProfile profile;
    Files::UseProfile(profile.Folder);
    if (!*without) Files::Write(Files::Path(Folder::Persistent) + outfit, Bytes{0x93, 0xa1, 0x7f, 0x12, 0xdc});
    PackedGame game({.StartScene = "DormRoom", .Without = without});  // where Velvetine lives
    EXPECT_EQ(PackedGame::Settle(), "DORMROOM");
    PackedGame::Frames(120);
    EXPECT_GT(Scenes::FindAll<DollhouseDragAndDroppable>().size(), 10u);
    std::vector<std::string> pieces;
    for (const auto& piece : Scenes::FindAll<CharacterCustomizationComponent>())
      if (piece->ID.starts_with("OutfitDefaultVE")) pieces.push_back(piece->ID);
    EXPECT_EQ(pieces, worn);
    EXPECT_THAT(game.Errors, Each(HasSubstr(told)));
    EXPECT_THAT(game.Errors, Not(IsEmpty()));
  }
}
