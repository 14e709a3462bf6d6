// The pictures that the dolls' tray shows until a child has dressed them: taken by the game itself, of the dolls as it
// builds them in their first clothes. art/doll_icons takes them anew.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "assets/assets.h"
#include "assets/template.h"
#include "data/files.h"
#include "game/characters/character_customization_service.h"
#include "game/characters/character_instance.h"
#include "game/characters/characters_service.h"
#include "game/characters/customization_set.h"
#include "game/characters/icons/character_capture_in_game.h"
#include "game/core/scene/pictures.h"
#include "game/core/services/core_services.h"
#include "game/stage_characters/tray/character_item.h"
#include "game/stage_characters/tray/old_pictures.h"
#include "render/renderer.h"
#include "scene/scenes.h"
#include "tests/screens/packed_game.h"

namespace {
// Of all colours, in steps of a byte. A model that has changed a little differs by far more than a driver does.
double Difference(const Picture& a, const Picture& b) {
  if (a.Pixels.size() != b.Pixels.size()) return 255;
  double sum = 0;
  for (size_t i = 0; i < a.Pixels.size(); ++i) sum += std::abs(int(a.Pixels[i]) - int(b.Pixels[i]));
  return sum / double(a.Pixels.size());
}
bool TouchesAnEdge(const Picture& picture) {
  const auto isThere = [&](int x, int y) { return picture.Pixels[size_t(y * picture.Width + x) * 4 + 3] != 0; };
  for (int x = 0; x < picture.Width; ++x)
    if (isThere(x, 0) || isThere(x, picture.Height - 1)) return true;
  for (int y = 0; y < picture.Height; ++y)
    if (isThere(0, y) || isThere(picture.Width - 1, y)) return true;
  return false;
}

struct TrayPictures : testing::Test {
  TrayPictures() {
    Scenes::LoadNow("CharacterCapture", SceneMode::Add);
    PackedGame::Frames(2);
    Studio = Scenes::FindAll<CharacterCaptureInGame>(Inactive::Include).at(0);
  }
  CapturedIcon Take(const std::string& id, const OutfitSource& outfit) {
    const auto characters = CoreServices::Get<ICharactersService>();
    const Ref<ICharacterHandle> handle = characters->BuildCharacter(id, outfit);
    bool isReady = false;
    handle->CharacterReady.Add(Studio.Get(), [&] { isReady = true; });
    for (int i = 0; i < 600 && !isReady; ++i) PackedGame::Frames(1);
    if (!isReady || !handle->CharacterInstance()) throw Error(id + " does not come");
    ICharacterInstance& doll = *handle->CharacterInstance();
    doll.Root()->SetActive(true);
    PackedGame::Frames(2);
    const CapturedIcon taken = Studio->CaptureIcon(id, *doll.Root(), doll.Renderers(), doll.Animators());
    characters->DisposeCharacter(handle);
    return taken;
  }
  const PackedGame Game{{}};
  Ref<CharacterCaptureInGame> Studio;
};

constexpr const char* Dolls[] = {"Velvetine", "Boltessa", "Howlina", "Tidelle", "Osiria", "Glacia", "Stonar", "Fangor"};
}  // namespace

TEST_F(TrayPictures, AreTheDollsOfToday) {
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  for (const std::string id : Dolls) {
    const CapturedIcon taken = Take(id, {.Address = outfits->GetCurrentOutfit(id)});
    const Picture icon = taken.Picture->Pixels();
    std::string name = id;
    name[0] = char(std::tolower(name[0]));
    EXPECT_FALSE(TouchesAnEdge(icon)) << id << " is cut off";
    const std::string file = "assets/dolls/" + name + "/" + name + ".png";
    if (std::getenv("TAKE_DOLL_ICONS")) {
      Files::Write(file, EncodePicture(icon, PictureFormat::Png));
      const Request<Bytes> rim = Pictures::Encode(*taken.Outline);
      rim.Wait();
      Files::Write("assets/dolls/" + name + "/" + name + "_rim.png", rim.Result());
    }
    const std::optional<Bytes> kept = Files::Read(file);
    ASSERT_TRUE(kept) << file;
    EXPECT_LT(Difference(*DecodePicture(*kept), icon), 0.5) << id << " has changed: run art/doll_icons";
  }
}

TEST_F(TrayPictures, NoDollStaysBehindForWhoeverLeavesWhileOldOnesAreTakenAnew) {
  const auto copy = [](const char* path) { return Ref(Copy(Packaged::Find<Template>(path)->Root())); };
  const Ref<SceneObject> tray = copy("trays/CharacterRow"), tile = copy("trays/CharacterTile");
  tile->GetComponent<CharacterItem>()->Initialize("Velvetine", {}, {});
  int built = 0;
  CoreServices::Get<ICharactersService>()->CharacterLoaded.Add(Studio.Get(), [&] { ++built; });
  tray->GetComponent<OldDollPictures>()->TakeAnew(tile->GetComponent<CharacterItem>());
  const auto studios = [] { return Scenes::FindAll<CharacterCaptureInGame>(Inactive::Include).size(); };
  for (int i = 0; i < 600 && studios() < 2; ++i) PackedGame::Frames(1);
  ASSERT_EQ(studios(), 2);
  DestroyNow(tray);
  PackedGame::Frames(200);
  EXPECT_EQ(built, 0);
}

TEST_F(TrayPictures, HaveRoomForWideHatsAndWings) {
  const Outfit all = Packaged::FindAll<CharacterCustomizationAsset>("clothes");
  for (const std::string id : Dolls) {
    CustomizationSet outfit;
    for (const std::string piece : {"SummerHat", "ButterflyWings"}) {
      const auto fits = [&](const auto& one) { return one->ID == piece && one->CharacterID == id; };
      auto found = std::ranges::find_if(all, fits);
      if (found == all.end()) found = std::ranges::find(all, piece, [](const auto& one) { return one->ID; });
      ASSERT_NE(found, all.end()) << piece;
      outfit.Add(*found);
    }
    const Picture icon = Take(id, {.Set = outfit}).Picture->Pixels();
    if (const char* folder = std::getenv("PICTURES"))
      Files::Write(folder + ("/" + id + ".png"), EncodePicture(icon, PictureFormat::Png));
    EXPECT_FALSE(TouchesAnEdge(icon)) << id << " is cut off";
  }
}
