// What a doll wears after each change, and what its outfit file holds.
#include <gmock/gmock.h>

#include "game/characters/character_customization_service.h"
#include "game/characters/customization_set.h"
#include "game/characters/doll_fixture.h"
#include "game/core/services/core_services.h"
#include "game/persistence/records/record_store.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "object/log.h"

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;
using ::testing::UnorderedElementsAre;

namespace {
using PieceNames = std::vector<std::string>;

PieceNames WornBy(const CustomizationSet& set) {
  PieceNames names;
  for (const Handle<CharacterCustomizationAsset>& piece : set.Customizations()) names.push_back(piece->ID);
  return names;
}

struct OutfitsTest : testing::Test {
  // The handler captures this, so the destructor has to take it off: Log::Written is static and
  // outlives the test.
  OutfitsTest() {
    Log::Written.Add(&_listener, [this](const LogLine& line) {
      if (line.Kind == LogKind::Error) Errors.push_back(line.Text);
    });
  }
  ~OutfitsTest() override { Log::Written.RemoveAll(_listener); }

  static std::string Path() { return "CharacterCustomizations/MiaCurrentOutfit.dat"; }
  static Ref<ICharacterCustomizationService> Outfits() { return CoreServices::Get<ICharacterCustomizationService>(); }
  // As the next visitor finds it.
  static PieceNames Saved() {
    // Three frames give the pieces time to arrive, and the names are copied before the release,
    // because a released set's references turn null.
    const Ref<CustomizationSet> set = Outfits()->GetCurrentCustomizationSet("Mia");
    // Tells a missing set apart from one with nothing on, which would give an empty list.
    if (!set) return {"no file"};
    GameRun::Frames(3);
    const PieceNames worn = WornBy(*set);
    Outfits()->ReleaseCurrentCustomizationSet("Mia");
    return worn;
  }

  DollFixture Dolls;
  GameRun Game;
  PieceNames Errors;

 private:
  Object _listener;
};
}  // namespace

TEST_F(OutfitsTest, HaveOnePieceOnEachPartOfTheBody) {
  // night holds a top and a bottom, but a change takes from it only the part left bare: for a
  // dress replaced by a top that is night_bottom alone.
  const Outfit none, night = DollFixture::Pieces({"night_top", "night_bottom"});
  const struct {
    const char* What;
    PieceNames Before, Added;
    const char* Removed;
    Outfit Fallback;
    // In the order worn, which the comparison is strict about: with shoes kept and a dress put on,
    // the dress comes last, whereas the fallback's night_bottom stands before the new top.
    PieceNames After;
  } cases[] = {
      {"a dress takes off what is below it", {"top", "bottom", "shoes"}, {"dress"}, "", night, {"shoes", "dress"}},
      {"a top takes off the dress, and pyjama trousers help out",
       {"dress"},
       {"top"},
       "",
       night,
       {"night_bottom", "top"}},
      {"or nothing does", {"dress"}, {"top"}, "", none, {"top"}},
      {"a top comes off", {"top", "bottom"}, {}, "top", none, {"bottom"}},
      {"and the pyjama's goes on", {"top", "bottom"}, {}, "top", night, {"bottom", "night_top"}},
      {"what is worn already", {"top", "bottom"}, {"top"}, "", night, {"top", "bottom"}},
      {"two tops in one frame", {"bottom"}, {"night_top", "top"}, "", none, {"bottom", "top"}},
      {"what it does not wear", {"bottom"}, {}, "top", night, {"bottom"}},
  };
  for (const auto& [what, before, added, removed, fallback, after] : cases) {
    SCOPED_TRACE(what);
    CustomizationSet set;
    for (const Handle<CharacterCustomizationAsset>& piece : DollFixture::Pieces(before)) set.Add(piece);
    for (const Handle<CharacterCustomizationAsset>& piece : DollFixture::Pieces(added)) set.Add(piece, fallback);
    set.Remove(removed, fallback);
    EXPECT_EQ(WornBy(set), after);
    GameRun::Frames(3);
    EXPECT_EQ(WornBy(set), after) << "once all has arrived";
    EXPECT_FALSE(set.IsLoading());

    set.RemoveAll(night);
    for (const std::string& worn : WornBy(set)) EXPECT_THAT(worn, testing::StartsWith("night"));
  }
}

TEST_F(OutfitsTest, TellOnceWhenAllPiecesOfAFileAreThere) {
  // The ID is stored apart from the asset's key, so the asset top can come back as MyTop and the
  // stored name can be told from the authored one.
  const auto stored = [](const char* asset, const char* id, TextMap<std::string> data = {}) {
    return CustomizationData{DollFixture::Key(asset), std::move(data), id};
  };
  CustomizationSet set;
  // Six entries, of which the second bottom is dropped: MyTop, bottom, dress, gone and shoes make
  // the five counted below. gone is still among them while loading and ends as the one logged
  // error.
  set.SetCustomizationGuids(std::vector{stored("top", "MyTop", {{"Design", "7"}}), stored("bottom", "bottom"),
                                        stored("bottom", "bottom"), stored("dress", "dress"), stored("none", "gone"),
                                        stored("shoes", "shoes")});
  int told = 0;
  set.Loaded.Add(&set, [&] { ++told; });
  set.Load();
  EXPECT_TRUE(set.IsLoading());
  EXPECT_THAT(WornBy(set), IsEmpty());
  EXPECT_EQ(set.CustomizationGuids().size(), 5u) << "who leaves now finds all of it tomorrow";
  GameRun::Frames(5);
  EXPECT_EQ(told, 1);
  EXPECT_FALSE(set.IsLoading());
  EXPECT_THAT(WornBy(set), ElementsAre("dress", "shoes")) << "of pieces in each other's way the last one stays";
  EXPECT_THAT(Errors, ElementsAre(HasSubstr("gone")));

  // The new list takes the place of the old: shoes, worn a moment ago, are not in the result
  // below.
  set.SetCustomizationGuids(std::vector{stored("top", "MyTop", {{"Design", "7"}})});
  set.Load();
  // Put on while the load is still under way, with no frame between; the top must not take off a
  // dress chosen after it.
  set.Add(DollFixture::Piece("dress"), DollFixture::Pieces({"night_top"}));
  GameRun::Frames(5);
  EXPECT_THAT(WornBy(set), ElementsAre("dress")) << "the top arrives after the dress was put on";

  set.RemoveAll();
  set.SetCustomizationGuids(std::vector{stored("top", "MyTop", {{"Design", "7"}})});
  set.Load();
  GameRun::Frames(5);
  EXPECT_THAT(WornBy(set), ElementsAre("MyTop"));
  EXPECT_EQ(set.CustomizationGuids()[0].CustomData->Get("Design"), "7");
  EXPECT_EQ(DollFixture::Piece("top")->ID, "top") << "the authored piece stays as it is";
}

TEST_F(OutfitsTest, AreKeptFromTheFirstStart) {
  DollFixture::Start("outfits");
  // Asked before a frame has run after the start: the answer is the default's key, and five frames
  // later the outfit's own path.
  EXPECT_EQ(Outfits()->GetCurrentOutfit("Mia"), DollFixture::Key("default")) << "while there is no file yet";
  EXPECT_EQ(Outfits()->GetFallbackCustomizationSetGuid("Mia"), DollFixture::Key("pyjama"));
  EXPECT_FALSE(Outfits()->GetFallbackCustomizationSetGuid("mia"));
  GameRun::Frames(5);
  EXPECT_EQ(Outfits()->GetCurrentOutfit("Mia"), Path());
  EXPECT_THAT(Saved(), ElementsAre("top", "bottom", "shoes"));

  const Ref<CustomizationSet> set = Outfits()->GetCurrentCustomizationSet("Mia");
  EXPECT_EQ(set, Outfits()->GetCurrentCustomizationSet("Mia"));
  GameRun::Frames(3);
  set->Add(DollFixture::Piece("dress"));
  Outfits()->ReleaseCurrentCustomizationSet("Mia");
  // This test still holds the reference, yet it is null: after the release nobody can go on using
  // the set.
  EXPECT_FALSE(set);
  EXPECT_THAT(Saved(), ElementsAre("top", "bottom", "shoes")) << "not saved";
  Outfits()->GetCurrentCustomizationSet("Mia")->Add(DollFixture::Piece("dress"));
  Outfits()->SaveAndReleaseCurrentCustomizationSet("Mia");
  EXPECT_THAT(Saved(), ElementsAre("shoes", "dress")) << "saved before its pieces had arrived";

  Outfits()->GetCurrentCustomizationSet("Mia")->RemoveAll();
  EXPECT_THROW(Outfits()->GetCurrentCustomizationSet("../Mia"), Error);
  EXPECT_THAT(Errors, IsEmpty());
}

TEST_F(OutfitsTest, GiveWayToTheDefaultOneWhenTheFileIsDamaged) {
  DollFixture::Start("outfits");
  GameRun::Frames(5);
  const Bytes whole = *RecordStore::Read(Path());
  std::vector<size_t> kept;
  for (const size_t length : {size_t(0), size_t(1), whole.size() / 2, whole.size() - 1}) {
    Errors.clear();
    RecordStore::Put(Path(), Bytes(whole.begin(), whole.begin() + ptrdiff_t(length)));
    ASSERT_EQ(Outfits()->GetCurrentOutfit("Mia"), DollFixture::Key("default")) << length;
    GameRun::Frames(3);
    // By now the file has been written again, byte for byte as it was before the cut.
    ASSERT_EQ(*RecordStore::Read(Path()), whole);
    ASSERT_EQ(Errors.size(), 1u);
  }
  // Each damaged file is set aside rather than thrown away; the sizes give back the four lengths
  // in order.
  for (const std::string& damaged : RecordStore::List("Damaged/")) kept.push_back(RecordStore::Read(damaged)->size());
  EXPECT_THAT(kept, ElementsAre(0, 1, whole.size() / 2, whole.size() - 1));
  RecordStore::Put(Path(), Bytes{0xc0});  // nothing, in so many words
  EXPECT_EQ(Outfits()->GetCurrentOutfit("Mia"), DollFixture::Key("default"));
}

TEST_F(OutfitsTest, ComeFromTheirCopyAtOnceWhenTheFileIsDamaged) {
  DollFixture::Start("outfits");
  GameRun::Frames(5);
  CustomizationSet worn;
  worn.Add(DollFixture::Piece("dress"));
  // The second writing of this file, after the one at the start; the copy that comes back holds
  // this dress and not the default outfit.
  worn.Save(Path());
  RecordStore::Finish();
  RecordStore::Put(Path(), Bytes{1, 2, 3});
  // No frame is run before this, so the copy must stand in during the call itself, where the test
  // above got the default.
  EXPECT_EQ(Outfits()->GetCurrentOutfit("Mia"), Path());
  EXPECT_THAT(Saved(), ElementsAre("dress"));
  EXPECT_EQ(Errors.size(), 1u);
}

TEST_F(OutfitsTest, GetWhatIsNewWhereTheDollIsBare) {
  // Saved before the start, so the service finds an outfit already there. It gains shoes, as its
  // feet are bare, but no top or bottom, which would take off the dress.
  CustomizationSet worn;
  worn.Add(DollFixture::Piece("dress"));
  worn.Save(Path());
  DollFixture::Start("updated_outfits");
  GameRun::Frames(8);
  EXPECT_THAT(Saved(), ElementsAre("dress", "shoes"));
}
