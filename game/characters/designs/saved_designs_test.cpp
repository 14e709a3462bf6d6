#include "game/characters/designs/saved_designs.h"

#include <gmock/gmock.h>

#include <set>
#include <thread>

#include "game/characters/character_customization_service.h"
#include "game/characters/customization_set.h"
#include "game/characters/designs/clothing_designer_item.h"
#include "game/characters/doll_fixture.h"
#include "game/core/services/core_services.h"
#include "game/items/inventory/inventory_service.h"
#include "game/persistence/records/record_store.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "object/type.h"

using ::testing::AnyOf;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::SizeIs;

namespace {
// A start of the game, on a profile that stays.
struct Start : private DollFixture, private ProfileRun {
  explicit Start(const KeptProfile& profile) : Start(profile.Folder) {}
  explicit Start(const std::string& profile) : ProfileRun(profile) {
    DollFixture::Start("outfits");
    _inventory = Types::Find("InventoryInitializer")->Make<ScriptableInitializer>();
    _inventory->Initialize();
    GameRun::Frames(5);
  }

  static SavedDesigns::New Make(SavedDesigns::Design instead = {}, const std::string& doll = "Mia") {
    const Handle<Texture> cloth = Texture::Make(4, 4);
    const std::string pattern = Guid::Make().Digits() + Guid::Make().Digits();  // 64 bytes, never the same again
    cloth->SetPicture({.Width = 4, .Height = 4, .Pixels = Bytes(pattern.begin(), pattern.end())});
    const Promise<Bytes> file;
    file.Succeed(EncodePicture(cloth->Pixels(), PictureFormat::Png));
    SavedDesigns::New made{
        .CharacterID = doll, .Garment = file.Get(), .Doll = {.Picture = cloth}, .Instead = std::move(instead)};
    made.Pieces.Set("Mia", DollFixture::Pieces({"dress"}));
    made.Pieces.Set("Ann", DollFixture::Pieces({"top", "bottom"}));
    return made;
  }
  static RequestState Keep(SavedDesigns::Design instead = {}, const std::string& doll = "Mia") {
    const Request<> kept = SavedDesigns::Keep(Make(std::move(instead), doll));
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

TEST(SavedDesignsTest, OnesThatAreOnlyFinishedAreKeptIfTheGameEndsByThen) {
  enum { Ends, IsForgotten, IsKept };
  for (const int then : {Ends, IsForgotten, IsKept}) {
    const KeptProfile profile;
    {
      const Start start(profile);
      ASSERT_EQ(Start::Keep(nullptr, "Ann"), RequestState::Succeeded);
      Start::WornByMia();
      SavedDesigns::Secure(Start::Make());
      GameRun::Frames(100);
      EXPECT_THAT(SavedDesigns::All(), SizeIs(1));
      EXPECT_THAT(Start::WornByMia(), ElementsAre("top", "bottom", "shoes"));
      if (then == IsForgotten) SavedDesigns::Forget();
      if (then == IsKept) Start::Keep();
      RecordStore::Finish();
    }
    const Start next(profile);
    ASSERT_THAT(SavedDesigns::All(), SizeIs(then == IsForgotten ? 1 : 2)) << then;
    if (then == IsForgotten) continue;
    const SavedDesigns::Design design = SavedDesigns::All()[0];
    EXPECT_THAT(Start::WornByMia(), ElementsAre("shoes", design->ID())) << then;
    EXPECT_EQ(RecordStore::Read("Icons/Characters/Mia.png"), RecordStore::Read(PictureOf(*design))) << then;
  }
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
  RecordStore::Finish();
  const std::string folder = Files::JoinInside(Files::Path(Folder::Persistent), picture.substr(0, picture.rfind('/')));
  EXPECT_FALSE(Files::Exists(folder));
  EXPECT_THAT(Start::WornByMia(), ElementsAre("night_top", "night_bottom")) << "who wore the old one is in pyjamas";
}

// A game that was updated may have brought a collection of its own.
TEST(SavedDesignsTest, MakeRoomWhereverTheyStand) {
  const KeptProfile profile;
  {
    const Start start(profile);
    Start::Keep();
    const SavedDesigns::Design old = SavedDesigns::All()[0];
    ItemCollection& designs = CoreServices::Get<IInventoryService>()->GetCollection(ClothingDesignerItem::CollectionID);
    ItemCollection& others = CoreServices::Get<IInventoryService>()->GetCollection("ClothingDesignerOld");
    designs.Remove(*old, true);
    others.Add(old);
    ItemCollection::Save(designs), ItemCollection::Save(others);
    ASSERT_THAT(SavedDesigns::All(), ElementsAre(old));
    ASSERT_EQ(Start::Keep(old), RequestState::Succeeded);
    EXPECT_FALSE(others.Contains(*old));
  }
  const Start next(profile);
  EXPECT_THAT(SavedDesigns::All(), SizeIs(1));
}

// Boots and hat stay on when a dress makes way for the next one.
TEST(SavedDesignsTest, TakeThePlaceOfOlderOnesOnTheDoll) {
  const KeptProfile profile;
  const Start start(profile);
  Start::Keep();
  const SavedDesigns::Design old = SavedDesigns::All()[0];
  ASSERT_THAT(Start::WornByMia(), ElementsAre("shoes", old->ID()));
  ASSERT_EQ(Start::Keep(old), RequestState::Succeeded);
  EXPECT_THAT(Start::WornByMia(), ElementsAre("shoes", SavedDesigns::All()[0]->ID()));
}

// A full wardrobe proposes to part with the one that was made first.
TEST(SavedDesignsTest, StandInTheirOrderAlsoWhenTheClockIsSetBack) {
  const KeptProfile profile;
  const Start start(profile);
  constexpr double Year = 365 * 86'400;
  std::vector<std::string> made;
  for (int years : {0, 1, 2}) {
    DateTime::SetClock([=] { return DateTime::FromUnix(Year * (50 - years)); });
    Start::Keep();
    made.insert(made.begin(), SavedDesigns::All()[0]->ID());
  }
  DateTime::SetClock({});
  std::vector<std::string> found;
  for (const SavedDesigns::Design& design : SavedDesigns::All()) found.push_back(design->ID());
  EXPECT_EQ(found, made);
  EXPECT_THAT(std::set(made.begin(), made.end()), SizeIs(3));
}

// A child that was told of a failure does not find the dress in a later room.
TEST(SavedDesignsTest, AFullDiskLeavesAllAsItWas) {
  const KeptProfile profile;
  const std::string obstacle = profile.Folder + "/persistent/Unfinished.bytes~new/full";
  std::string id, name;
  const auto expectOld = [&](const char* when) {
    ASSERT_THAT(SavedDesigns::All(), SizeIs(1)) << when;
    EXPECT_EQ(SavedDesigns::All()[0]->ID(), id) << when;
    EXPECT_THAT(Start::WornByMia(), ElementsAre("shoes", id)) << when;
    EXPECT_THAT(RecordStore::List("com.vantor.vix.clothing-designer/"), ElementsAre(name)) << when;
    EXPECT_EQ(RecordStore::Read("Icons/Characters/Mia.png"), RecordStore::Read(name)) << when;
  };
  {
    const Start start(profile);
    ASSERT_EQ(Start::Keep(), RequestState::Succeeded);
    id = SavedDesigns::All()[0]->ID(), name = PictureOf(*SavedDesigns::All()[0]);
    RecordStore::Finish();
    GameRun::Frames(10);
    std::filesystem::create_directories(obstacle);
    Log::Print = Log::Printing::Nothing;
    for (const SavedDesigns::Design& instead : {SavedDesigns::Design(), SavedDesigns::All()[0]}) {
      EXPECT_EQ(Start::Keep(instead), RequestState::Failed);
      expectOld("while the disk is full");
    }
    Log::Print = Log::Printing::All;
    std::filesystem::remove_all(std::filesystem::path(obstacle).parent_path());
    RecordStore::Finish();
  }
  const Start next(profile);
  expectOld("at the next start");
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

TEST(SavedDesignsElsewhere, DISABLED_AreMadeForEver) {
  const Start start(OtherProcess::Profile());
  while (true) {
    const std::vector<SavedDesigns::Design> designs = SavedDesigns::All();
    ASSERT_EQ(Start::Keep(designs.size() < 3 ? nullptr : designs.back()), RequestState::Succeeded);
    ASSERT_TRUE(OtherProcess::Report(int(std::min<size_t>(designs.size() + 1, 3))));
  }
}

// With a full wardrobe and with an empty one.
TEST(SavedDesignsTest, AreWholeAfterAKillAtAnyMoment) {
  const char* wish = std::getenv("KILLS");
  for (int kill = 0; kill < (wish ? std::atoi(wish) : 5); ++kill) {
    const KeptProfile profile;
    OtherProcess other("SavedDesignsElsewhere.*", profile.Folder);
    int finished = 0;
    for (int i = 0; i <= kill % 5; ++i) finished = other.Hear().value_or(0);
    ASSERT_GT(finished, 0) << "the other process makes none";
    std::this_thread::sleep_for(std::chrono::microseconds(kill * 1'237 % 40'000));
    other.End(SIGKILL);
    while (const std::optional<int> next = other.Hear()) finished = *next;

    const Start start(profile);
    const std::vector<SavedDesigns::Design> designs = SavedDesigns::All();
    ASSERT_THAT(int(designs.size()), AnyOf(finished, std::min(finished + 1, 3)));
    for (const SavedDesigns::Design& design : designs) ASSERT_TRUE(RecordStore::Exists(PictureOf(*design)));
    ASSERT_THAT(RecordStore::List("com.vantor.vix.clothing-designer/"), SizeIs(designs.size()));
    ASSERT_THAT(Start::WornByMia(), ElementsAre("shoes", designs[0]->ID()));
    ASSERT_EQ(RecordStore::Read("Icons/Characters/Mia.png"), RecordStore::Read(PictureOf(*designs[0])))
        << "its picture in the tray shows something else";
  }
}

TEST(SavedDesignsTest, ACollectionThatIsCutOffUndressesNobody) {
  const KeptProfile profile;
  const std::string name = "Inventory/ClothingDesigner.bin";
  Bytes whole;
  std::string id;
  {
    const Start start(profile);
    Start::Keep();
    Start::Keep();
    id = SavedDesigns::All()[0]->ID();
    whole = *RecordStore::Read(name);
    RecordStore::Finish();
  }
  for (size_t size = 0; size < whole.size(); size += 149) {
    for (const std::string folder : {"/persistent/", "/persistent/Copies/"})
      Files::Write(profile.Folder + folder + name, ByteView(whole).first(size));  // as a former version has left it
    const Start start(profile);
    EXPECT_LE(SavedDesigns::All().size(), 2u);
    ASSERT_THAT(Start::WornByMia(), ElementsAre("shoes", id)) << "cut off at " << size;
    ASSERT_EQ(Start::Keep(), RequestState::Succeeded);
    id = SavedDesigns::All()[0]->ID();
    RecordStore::Finish();
  }
}
