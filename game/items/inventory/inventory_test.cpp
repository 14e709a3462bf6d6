/*
 * Checks how collections count, save and recover, and how the service handles packs, exchanges and
 * further records. InventoryStart writes the settings as data, runs the initializers and collects
 * the log lines; a second one on the same KeptProfile plays the next launch. Trays are compared as
 * short texts: Shown keeps the collection's own order, InOrder sorts by TrayOrder. Several tests
 * also read the stored file back, since a tray that is right in memory may still have been saved
 * wrongly.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "assets/asset_fixture.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/initializer.h"
#include "game/items/inventory/inventory_service.h"
#include "game/persistence/records/kept_file.h"
#include "game/persistence/records/record_store.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "object/log.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
// Entries whose count is 0 or less are shown as well, so "Mug:0" tells an emptied stack from a
// removed one.
std::string Shown(const ItemCollection& collection) {
  std::string text;
  for (const auto& item : collection)
    text += (text.empty() ? "" : " ") + item->ID() + ":" + std::to_string(item->Quantity());
  return text;
}

// As its tray shows it.
std::string InOrder(const ItemCollection& collection) {
  std::vector<std::pair<int, std::string>> items;
  // Needs items whose record is an OrderedItemData, since TryGetData gives null for another. The
  // pairs then sort by TrayOrder first and by ID second.
  for (const auto& item : collection) items.emplace_back(item->TryGetData<OrderedItemData>()->TrayOrder, item->ID());
  std::ranges::sort(items);
  std::string text;
  for (const auto& [order, id] : items) text += std::to_string(order) + id + ' ';
  return text;
}

// Bare rows of JSON; InventoryStart puts the braces around them, so a test can change one setting
// by replacing a piece of text. Of the pack "Props" only Mug and Plate are expected in the
// kitchen: Later has an UnlockOrder and no TrayOrder, Nowhere has no CollectionID, and Unknown has
// no definition.
struct InventorySettings {
  std::string Definitions = R"(
    "Mug": { "CollectionID": "PropsKitchen", "TrayOrder": 1 },
    "Plate": { "CollectionID": "PropsKitchen", "TrayOrder": 200 },
    "Later": { "CollectionID": "PropsKitchen", "UnlockOrder": 1 },
    "Nowhere": {},
    "Apron": { "CollectionID": "Clothes", "TrayOrder": 3, "Source": "Shop" })";
  std::string Packs = R"({ "ID": "Props", "Items": { "Mug": 1, "Plate": 1, "Later": 1, "Nowhere": 1, "Unknown": 1 } },
                         { "ID": "More", "Items": { "Mug": 1, "Apron": 1 } })";
  // The lower-case "apron" must still meet the kind "Apron", which then goes to "Aprons" as well
  // as to "Clothes".
  std::string Appearances = R"("apron": { "AdditionalCollectionIDs": ["Aprons"] })";
};

// A start of the game, on a profile that stays.
struct InventoryStart : private AssetFixture, private ProfileRun {
  explicit InventoryStart(const KeptProfile& profile, const InventorySettings& settings = {})
      : ProfileRun(profile.Folder) {
    // All data is added before the initializers run below, because they load it as they start.
    AddData("Configs/ItemDefinitions", R"({ "Parameters": {)" + settings.Definitions + "} }");
    AddData("Configs/ItemPacks", R"({ "Packs": [)" + settings.Packs + "] }");
    AddData("Configs/ItemExchanges",
            R"({ "Exchanges": [{ "ID": "Swap", "Gain": { "Plate": 2 }, "Loss": { "Mug": 3 } }] })");
    AddData("Configs/Custom_PropItemData", R"({ "CustomData": { "MUG": { "AssetGuid": "a", "IconGuid": "b" } } })");
    AddData("Configs/Custom_AppearanceItemData", R"({ "CustomData": {)" + settings.Appearances + "} }");
    Use();
    // Turns off the printing only; lines still reach Written, where the tests collect them. The
    // setting is global, so the destructor puts it back.
    Log::Print = Log::Printing::Nothing;
    Log::Written.Add(&_listener, [this](const LogLine& line) { Logged.push_back(line.Text); });
    // The order counts: CustomItemDataInitializer fails without the service that
    // InventoryInitializer registers.
    for (const char* type : {"InventoryInitializer", "CustomItemDataInitializer", "RewardsInitializer"}) {
      const TypeInfo& info = *Types::Find(type);
      ScriptableInitializer& initializer = *_initializers.emplace_back(info.Make<ScriptableInitializer>());
      // Looked up by name, so an initializer without such a field is left as it is. "None" names
      // no pack in the settings, and a start must get past it without a log line.
      if (const FieldInfo* packs = info.FindField("PackNames"))
        packs->Edit(&initializer, [](void* names) {
          *static_cast<std::vector<std::string>*>(names) = {"None", "Props", "More"};
        });
      initializer.Initialize();
    }
  }
  ~InventoryStart() { Log::Print = Log::Printing::All; }

  IInventoryService* operator->() { return CoreServices::Get<IInventoryService>().Get(); }
  std::vector<std::string> Logged;

 private:
  Object _listener;
  std::vector<std::unique_ptr<ScriptableInitializer>> _initializers;
};

// One Mug and one Plate as saved bytes, which the tests compare with or damage.
Bytes KitchenFile() { return *Files::Read("tests/fixtures/records/PropsKitchen.bin"); }
const char* const KitchenName = "Inventory/PropsKitchen.bin";
std::string KitchenPath(const KeptProfile& profile) { return profile.Folder + "/persistent/" + KitchenName; }
}  // namespace

TEST(ItemCollection, CountsWhatStacks) {
  GameRun game;
  ItemCollection tray("Tray");
  std::string heard;
  Object listener;
  tray.ItemAdded.Add(&listener, [&] { heard += "added "; });
  tray.ItemUpdated.Add(&listener, [&] { heard += "updated "; });
  tray.ItemRemoved.Add(&listener, [&] { heard += "removed "; });
  // The second argument makes Drawing an instanced kind, whose items do not stack.
  const VIXItemDefinition<> mug("Mug"), lower("mug"), drawing("Drawing", true);
  const auto first = mug.Create();
  const auto five = mug.Create();
  five->SetQuantity(5);
  tray.Add(first);
  tray.Add(five);  // one more, however many it says
  // Adding tells "mug" from "Mug" and makes a second entry, while Get and GetQuantity ignore the
  // case: "muG" counts 2 + 1 = 3.
  tray.Add(lower.Create());
  tray.Add(drawing.Create());
  tray.Add(drawing.Create());
  EXPECT_EQ(Shown(tray), "Mug:2 mug:1 Drawing:1 Drawing:1");
  EXPECT_EQ(heard, "added updated added added added ");
  EXPECT_EQ(tray.Get("MUG"), first);
  EXPECT_EQ(tray.GetQuantity("muG"), 3);
  const std::string instance = tray.GetAll("drawing")[1]->InstanceID();
  EXPECT_EQ(instance.size(), 36u);
  EXPECT_EQ(tray.Get("drawing", instance), tray.GetAll("drawing")[1]);

  heard.clear();
  // The tray holds first, not five, so the stack is found by the ID. It goes from 2 to 1 to 0, and
  // the third call has nothing to take and gives false. The empty entry stays until Remove is
  // called with true.
  EXPECT_TRUE(tray.Remove(*five));
  EXPECT_TRUE(tray.Remove(*five));
  EXPECT_FALSE(tray.Remove(*five));
  EXPECT_EQ(Shown(tray), "Mug:0 mug:1 Drawing:1 Drawing:1");
  EXPECT_TRUE(tray.Remove(*five, true));
  tray.Clear("drawing");
  EXPECT_EQ(Shown(tray), "mug:1");
  EXPECT_EQ(heard, "updated updated removed removed removed ");

  ItemCollection other("Other");
  // The Mug entry was removed, so first comes in as a new one and keeps its count of 5. The first
  // transfer moves 2; the second asks for 9 but moves the 3 that are left, and the entry leaves
  // the tray.
  first->SetQuantity(5);
  tray.Add(first);
  tray.TransferTo(other, *first, 2);
  tray.TransferTo(other, *first, 9);
  EXPECT_EQ(Shown(tray) + ", " + Shown(other), "mug:1, Mug:5");
  tray.SetReadOnly(true);
  EXPECT_THROW(tray.Clear(), NotSupportedError);
}

TEST(ItemCollection, KeepsItsFileByteForByte) {
  const KeptProfile profile;
  ProfileRun game(profile.Folder);
  ByteStream file(KitchenFile());
  const auto kitchen = ItemCollection::Read(file);
  EXPECT_EQ(Shown(*kitchen), "Mug:1 Plate:1");
  ItemCollection::Save(*kitchen);
  // Equal bytes show that reading and writing together lose and reorder nothing.
  EXPECT_EQ(RecordStore::Read(KitchenName), KitchenFile());
  EXPECT_EQ(InOrder(*ItemCollection::Load("PropsKitchen")), "1Mug 200Plate ");
  ItemCollection::Delete("PropsKitchen");
  EXPECT_FALSE(ItemCollection::Load("PropsKitchen"));
  // An ID becomes part of a file path, so one with a separator in it must be refused.
  for (const char* id : {"../x", "a/b", "a\\b", "/a"})
    EXPECT_THROW(ItemCollection::GetFilePath(id), ArgumentError) << id;
}

TEST(Inventory, GivesAChildItsPacksOnce) {
  const KeptProfile profile;
  {
    InventoryStart first(profile);
    // Asked for in other letters than the settings use, it must still be the collection filled
    // during the start.
    EXPECT_EQ(Shown(first->GetCollection("propskitchen")), "Mug:1 Plate:1");
    EXPECT_EQ(Shown(first->GetCollection("Clothes")) + Shown(first->GetCollection("Aprons")), "Apron:1Apron:1");
    EXPECT_EQ(*first->GetDefinition("mug")->GetCustomData<PropItemData>()->IconGuid, "b");
    EXPECT_FALSE(first->GetDefinition("Plate")->GetCustomData<PropItemData>());
    // Goes through all kinds, though only the Mug was given such a record.
    first->DetachCustomItemData<PropItemData>();
    EXPECT_FALSE(first->GetDefinition("mug")->GetCustomData<PropItemData>());
    EXPECT_EQ(*first->GetCollection("Clothes").Get("Apron")->TryGetData<OrderedItemData>()->Source, "Shop");
    EXPECT_THAT(first.Logged, IsEmpty());
    EXPECT_EQ(RecordStore::Read(KitchenName), KitchenFile());
    RecordStore::Finish();
  }
  // An old time serves as a mark: a write by the second start would change it, even one with the
  // same bytes.
  const auto longAgo = std::filesystem::file_time_type() + std::chrono::hours(1);
  std::filesystem::last_write_time(KitchenPath(profile), longAgo);
  InventoryStart second(profile);
  EXPECT_EQ(Shown(second->GetCollection("PropsKitchen")), "Mug:1 Plate:1");
  RecordStore::Finish();
  EXPECT_EQ(std::filesystem::last_write_time(KitchenPath(profile)), longAgo);  // nothing new, nothing written
}

TEST(Inventory, BringsCollectionsUpToDateWhateverTheirFilesHold) {
  const Bytes whole = KitchenFile();
  const auto changed = [&](size_t place, uint8_t value) {
    Bytes file = whole;
    file[place] = value;
    return file;
  };
  const auto replaced = [&](std::string_view text, std::string_view by) {
    std::string file(AsText(whole));
    file.replace(file.find(text), text.size(), by);
    return Bytes(file.begin(), file.end());
  };
  const InventorySettings original;
  // Each differs from the original in one place: Plate's row is renamed to Bowls, its TrayOrder
  // falls from 200 to 0, or "Aprons" becomes "../Aprons".
  InventorySettings withoutPlate = original, reordered = original, leadingOut = original;
  withoutPlate.Definitions.replace(withoutPlate.Definitions.find("Plate"), 5, "Bowls");
  reordered.Definitions.replace(reordered.Definitions.find("200"), 3, "0");
  leadingOut.Appearances.replace(leadingOut.Appearances.find("\"Aprons"), 1, "\"../");
  // Settings is a reference, so the settings above must outlive the table.
  struct Case {
    const char* Name;
    Bytes File;
    const InventorySettings& Settings;
    const char* Tray;
    const char* Logged;  // null: nothing
  };
  // Damage to the structure, the class name or the collection's ID is logged once, and the tray is
  // whole again after the start. A kind without a definition goes silently: "Nug" makes room for a
  // new Mug, and without its row the Plate is not given again.
  const Case cases[] = {
      {"cut off", Bytes(whole.begin(), whole.end() - 3), original, "1Mug 200Plate ", "damaged"},
      {"empty", {}, original, "1Mug 200Plate ", "damaged"},
      {"a bit of its structure", changed(0, whole[0] ^ 0x40), original, "1Mug 200Plate ", "damaged"},
      {"a class", replaced("OrderedItem`", "OrderedItam`"), original, "1Mug 200Plate ", "damaged"},
      {"somebody else's", replaced("PropsKitchen", "PropsKitchem"), original, "1Mug 200Plate ", "damaged"},
      {"no collection", {'h', 'e', 'l', 'l', 'o'}, original, "1Mug 200Plate ", "damaged"},
      {"a letter of a name", replaced("Mug", "Nug"), original, "1Mug 200Plate ", nullptr},
      {"a kind that is no more", whole, withoutPlate, "1Mug ", nullptr},
      {"another order", whole, reordered, "0Plate 1Mug ", nullptr},
      {"an ID that leads out of the folder", whole, leadingOut, "1Mug 200Plate ", "../"},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.Name);
    const KeptProfile profile;
    Files::Write(KitchenPath(profile), each.File);
    InventoryStart start(profile, each.Settings);
    EXPECT_EQ(InOrder(start->GetCollection("PropsKitchen")), each.Tray);
    if (each.Logged) {
      // Exactly one line; a second one would fail the test as well.
      EXPECT_THAT(start.Logged, ElementsAre(HasSubstr(each.Logged)));
    } else {
      EXPECT_THAT(start.Logged, IsEmpty());
    }
    // Read from the store and not from the service, to show that the corrected tray was saved too.
    ByteStream written(*RecordStore::Read(KitchenName));
    EXPECT_EQ(InOrder(*ItemCollection::Read(written)), each.Tray);
  }
}

TEST(Inventory, KeepsWhatCanStillBeReadOfWhatNoPackGivesAgain) {
  const auto replaced = [](Bytes file, std::string_view text, std::string_view by) {
    // Writes over the bytes in place, so the text must occur in the file and its substitute must
    // be no longer than it; "PropsKitchen" and "ChildsOwnOne" have 12 letters each.
    std::ranges::copy(by, std::ranges::search(file, text).begin());
    return file;
  };
  // No kind in the settings names this collection, so whatever the tray holds afterwards was
  // recovered from the bytes.
  const Bytes whole = replaced(KitchenFile(), "PropsKitchen", "ChildsOwnOne");
  const Bytes cut(whole.begin(), whole.end() - 3), nothing{'h', 'e', 'l', 'l', 'o'}, sealed = KeptFile::Seal(whole);
  const Bytes unsound = replaced(sealed, "OrderedItem`", "OrderedItam`");
  // Spoiling the first class name costs the Mug, and cutting off the last 3 bytes costs the Plate.
  // From "hello" alone nothing is left, but with a sound sealed copy both items come back. Where
  // the copy is as unsound as the file, the Plate is still recovered.
  const struct {
    Bytes File, Copy;
    const char* Left;
  } cases[] = {{replaced(whole, "OrderedItem`", "OrderedItam`"), {}, "Plate:1"},
               {cut, {}, "Mug:1"},
               {nothing, {}, ""},
               {nothing, sealed, "Mug:1 Plate:1"},
               {unsound, unsound, "Plate:1"}};
  for (const auto& [file, copy, left] : cases) {
    SCOPED_TRACE(left);
    const KeptProfile profile;
    const std::string name = "Inventory/ChildsOwnOne.bin", folder = profile.Folder + "/persistent/";
    Files::Write(folder + name, file);
    if (!copy.empty()) Files::Write(folder + "Copies/" + name, copy);
    InventoryStart start(profile);
    EXPECT_EQ(Shown(start->GetCollection("ChildsOwnOne")), left);
    EXPECT_THAT(start.Logged, ElementsAre(HasSubstr("damaged")));
    ByteStream written(RecordStore::Read(name).value());
    EXPECT_EQ(Shown(*ItemCollection::Read(written)), left) << "at the next start";
  }
}

TEST(Inventory, RedeemsAndExchangesWhatIsInPacks) {
  const KeptProfile profile;
  InventorySettings settings;
  settings.Packs = R"({ "ID": "Tea", "Items": { "Mug": 2, "Cakes": 1 } },
                      { "ID": "Cakes", "Items": { "Plate": 3, "Tea": 1, "Unknown": 1 } })";  // each holds the other
  InventoryStart start(profile, settings);
  ItemCollection tray("Tray");
  // Tea gives 2 Mugs and opens Cakes, which gives 3 Plates. The Tea inside Cakes is already open
  // and is skipped, and Unknown has no kind.
  start->Redeem(tray, *start->GetPack("Tea"));
  EXPECT_EQ(Shown(tray), "Mug:2 Plate:3");
  const ItemExchange& swap = *start->GetExchange("swap");
  // The swap takes 3 Mugs: the 2 here are too few, and the second Tea makes them 4.
  EXPECT_FALSE(IsSatisfied(swap, tray));
  start->Redeem(tray, *start->GetPack("Tea"));
  EXPECT_TRUE(IsSatisfied(swap, tray));
  // From 4 Mugs and 6 Plates, 2 Plates are gained and 3 Mugs lost.
  start->Exchange(tray, swap);
  EXPECT_EQ(Shown(tray), "Mug:1 Plate:8");
  // Takes 3 Plates and, through the Tea inside, 2 Mugs where there is 1, which leaves -1.
  start->Revoke(tray, *start->GetPack("Cakes"));
  EXPECT_EQ(Shown(tray), "Mug:-1 Plate:5");
  // Zero is a valid quantity and still gives an item; null is kept for an unknown kind.
  EXPECT_EQ(start->CreateItem("mug", 0)->Quantity(), 0);
  EXPECT_FALSE(start->CreateItem("Unknown", 1));
}
