#include "game/characters/designs/saved_designs.h"

#include <gmock/gmock.h>

#include "game/characters/character_customization_service.h"
#include "game/characters/customization_set.h"
#include "game/characters/designs/clothing_designer_item.h"
#include "game/characters/doll_fixture.h"
#include "game/core/services/core_services.h"
#include "game/items/inventory/inventory_service.h"
#include "game/persistence/records/record_store.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "object/type.h"

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::SizeIs;

namespace {
// A start of the game, on a profile that stays.
struct Start : private DollFixture, private ProfileRun {
  explicit Start(const KeptProfile& profile) : ProfileRun(profile.Folder) {
    DollFixture::Start("outfits");
    _inventory = Types::Find("InventoryInitializer")->Make<ScriptableInitializer>();
    _inventory->Initialize();
    GameRun::Frames(5);
  }

  static RequestState Keep(SavedDesigns::Design instead = {}, const std::string& doll = "Mia") {
    SavedDesigns::New made{.CharacterID = doll, .Garment = Texture::Make(4, 4), .Instead = std::move(instead)};
    made.Pieces.Set("Mia", DollFixture::Pieces({"dress"}));
    made.Pieces.Set("Ann", DollFixture::Pieces({"top", "bottom"}));
    const Request<> kept = SavedDesigns::Keep(made);
    for (int i = 0; i < 500 && !kept.IsDone(); ++i) GameRun::Frames(1);
    return kept.State();
  }
  // As whoever looks next finds her.
  static std::vector<std::string> WornByMia() {
    const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
    outfits->ReleaseCurrentCustomizationSet("Mia");
    const Ref<CustomizationSet> outfit = outfits->GetCurrentCustomizationSet("Mia");
    GameRun::Frames(5);
    std::vector<std::string> worn;
    for (const Handle<CharacterCustomizationAsset>& piece : outfit->Customizations()) {
      const std::string* design = piece->CustomData.Find(ClothingDesignerItem::CustomDataKey);
      worn.push_back(design ? *design : piece->ID);
    }
    return worn;
  }

 private:
  std::unique_ptr<ScriptableInitializer> _inventory;
};

std::string PictureOf(ClothingDesignerItem& design) {
  return ClothingDesignerItem::GetFilePath(design.Data(), "texture.png");
}
}  // namespace

TEST(SavedDesignsTest, AreWornAndFoundAgainAtTheNextStart) {
  const KeptProfile profile;
  std::string id;
  {
    const Start start(profile);
    EXPECT_THAT(Start::WornByMia(), ElementsAre("top", "bottom", "shoes"));
    ASSERT_EQ(Start::Keep(), RequestState::Succeeded);
    ASSERT_THAT(SavedDesigns::All(), SizeIs(1));
    id = SavedDesigns::All()[0]->ID();
  }
  const Start next(profile);
  ASSERT_THAT(SavedDesigns::All(), SizeIs(1));
  ClothingDesignerItem& design = *SavedDesigns::All()[0];
  EXPECT_EQ(design.ID(), id);
  EXPECT_EQ(Guid::Parse(design.InstanceID()), Guid::Parse(id));
  EXPECT_TRUE(RecordStore::Exists(PictureOf(design)));
  EXPECT_THAT(Start::WornByMia(), ElementsAre("shoes", id));
  EXPECT_THAT(design.Data().TemplateGuids->Get("Ann"), SizeIs(2)) << "others can wear it too";
}

TEST(SavedDesignsTest, MakeRoomForNewOnes) {
  const KeptProfile profile;
  const Start start(profile);
  Start::Keep();
  const SavedDesigns::Design old = SavedDesigns::All()[0];
  const std::string picture = PictureOf(*old);
  ASSERT_EQ(Start::Keep(old, "Ann"), RequestState::Succeeded);
  ASSERT_THAT(SavedDesigns::All(), SizeIs(1));
  EXPECT_NE(SavedDesigns::All()[0]->ID(), old->ID());
  EXPECT_FALSE(RecordStore::Exists(picture));
  EXPECT_THAT(Start::WornByMia(), ElementsAre("night_top", "night_bottom")) << "who wore the old one is in pyjamas";
}

TEST(SavedDesignsTest, NeverReachOutOfTheirFolder) {
  const Guid id = Guid::Make();
  for (const auto& [text, isNamed] : {std::pair<std::string, bool>{id.Text(), true},
                                      {id.Digits(), true},
                                      {"../..", false},
                                      {"", false},
                                      {"/etc", false}}) {
    ClothingDesignerItemData data;
    data.InstanceID = text;
    const std::string path = ClothingDesignerItem::GetFilePath(data, "texture.png");
    EXPECT_EQ(path.find(id.Text()) != path.npos, isNamed) << text;
    EXPECT_EQ(path.empty(), !isNamed) << text;
  }
}
