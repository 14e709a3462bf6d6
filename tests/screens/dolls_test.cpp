// All dolls as the game dresses them, in a room of the house. With PICTURES=folder each outfit becomes a picture there,
// with a row for each pose.
#include <gmock/gmock.h>

#include "animation/animator.h"
#include "data/files.h"
#include "data/picture.h"
#include "game/characters/character_customization.h"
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

// One row: the dolls side by side, as the room lights them.
void Portray(Picture& sheet, int row) {
  Camera& eye = SceneObject::Create("Eye").AddComponent<Camera>();
  eye.SetEnabled(false);
  eye.IsOrthographic = true;
  eye.OrthographicSize = 0.75f;
  eye.Background = {0.88f, 0.82f, 0.75f, 1};
  eye.Near = 0.1f;
  eye.OwnObject().SetPosition({0, 0.6f, -6});
  eye.SetTarget(RenderTexture::Make({.Width = sheet.Width, .Height = sheet.Height / 4, .DepthBits = 24, .Samples = 4}));
  eye.Render();
  const Bytes pixels = eye.Target()->Pixels().Pixels;
  std::ranges::copy(pixels, sheet.Pixels.end() - ptrdiff_t(pixels.size()) * (row + 1));
  DestroyNow(eye.OwnObject());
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
      const std::string outfit = Guid::FromPath("clothes/" + folder + '_' + line + "/outfit.asset.json").Digits();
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
      int row = 0;
      for (const char* pose : {"Idle", "Attached.Sitting", "Drag", "Attached.Lying"}) {
        for (const Ref<ICharacterHandle>& doll : dolls) {
          doll->CharacterInstance()->GetAnimator()->Play("Base Layer." + std::string(pose), 0, 0.1f);
          doll->CharacterInstance()->GetAnimator()->Advance(0);
        }
        Portray(sheet, row++);
      }
      Files::Write(folder + ("/dolls_" + line + ".png"), EncodePicture(sheet, PictureFormat::Png));
    }
    characters->DisposeAll();
    PackedGame::Frames(2);
  }
  EXPECT_THAT(game.Errors, IsEmpty());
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
    PackedGame game({.StartScene = "MainFloor", .Without = without});
    EXPECT_EQ(PackedGame::Settle(), "MAIN_FLOOR");
    PackedGame::Frames(120);
    EXPECT_GT(Scenes::FindAll<DollhouseDragAndDroppable>().size(), 10u);
    std::vector<std::string> pieces;
    for (const auto& piece : Scenes::FindAll<CharacterCustomizationComponent>()) pieces.push_back(piece->ID);
    EXPECT_EQ(pieces, worn);
    EXPECT_THAT(game.Errors, Each(HasSubstr(told)));
    EXPECT_THAT(game.Errors, Not(IsEmpty()));
  }
}
