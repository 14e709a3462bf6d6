// The wardrobe, with what a child has made to wear.
#include <gmock/gmock.h>

#include "canvas/graphic.h"
#include "data/crypto.h"
#include "data/files.h"
#include "game/characters/customization_set.h"
#include "game/characters/designs/clothing_designer_item.h"
#include "game/characters/dress_up/appearance_item.h"
#include "game/characters/dress_up/dress_up_carousel.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/characters/editor/character_editor_service.h"
#include "game/core/services/core_services.h"
#include "game/items/inventory/inventory_service.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/system/back_button.h"
#include "game/ui/flow/flow_manager.h"
#include "scene/scenes.h"
#include "tests/screens/packed_game.h"
#include "tests/servers/eventually.h"

using ::testing::Contains;
using ::testing::HasSubstr;
using ::testing::IsEmpty;
using ::testing::Not;

namespace {
const std::string Design = "0123456789abcdef0123456789abcdef";

// A dress of Velvetine's cut; it fits her alone.
void Sew(const std::string& id, const std::string& piece, int order) {
  const auto design = std::make_shared<ClothingDesignerItem>();
  ClothingDesignerItemData& data = design->Data();
  data.ID = id;
  data.InstanceID = Guid::Parse(id)->Text();
  data.TrayOrder = order;
  data.Quantity = 1;
  data.CollectionID = "ClothingDesigner";
  data.TemplateGuids = {{"Velvetine", {GuidOfPath("clothes/velvetine_default/dress.asset.json")}}};
  data.ItemGuids = {{"Velvetine", {*Guid::Parse(piece)}}};
  ItemCollection& designs = CoreServices::Get<IInventoryService>()->GetCollection("ClothingDesigner");
  designs.Add(design);
  ItemCollection::Save(designs);
}

Ref<DressUpCarousel> Open(const std::string& doll) {
  CoreServices::Get<ICharacterEditorService>()->OpenEditor(doll, {});
  PackedGame::Settle();
  PackedGame::Frames(90);
  const auto trays = Scenes::FindAll<DressUpCarousel>();
  return trays.empty() ? Ref<DressUpCarousel>() : trays.front();
}

void Close() {
  CoreServices::Get<ICharacterEditorService>()->CloseEditor();
  PackedGame::Settle();
  PackedGame::Frames(5);
}

std::vector<std::string> ShownTabs(const DressUpCarousel& tray) {
  std::vector<std::string> tabs;
  for (const Ref<SceneObject>& tab : tray.OwnObject().Find("Tabs/TabColumn")->Children())
    if (tab->IsActive()) tabs.push_back(tab->Name());
  return tabs;
}
}  // namespace

// What is missing is told, and a doll can be dressed in all the rest.
TEST(Wardrobe, OpensWithWhatThereIs) {
  const struct {
    const char* Without;
    std::vector<testing::Matcher<std::string>> Told;
  } cases[] = {
      {"clothes/boltessa_default/shirt", {HasSubstr("boltessa_default"), HasSubstr("Failed to load")}},  // outfit, tile
      {"effects/dressing", {HasSubstr("Clothes change at once")}},
      {"dolls/AppearanceEditor", {HasSubstr("without a move")}},
      {"scenes/CharacterCapture", {HasSubstr("keep their pictures")}},
  };
  for (const auto& [without, told] : cases) {
    SCOPED_TRACE(without);
    PackedGame game({.StartScene = "MainFloor", .Without = without});
    EXPECT_EQ(PackedGame::Settle(), "MAIN_FLOOR");
    PackedGame::Frames(60);
    const Ref<DressUpCarousel> tray = Open("Velvetine");
    ASSERT_TRUE(tray);
    for (const Ref<ICarouselItem>& tile : tray->DisplayedItems()) {
      if (tile->Id() != "OutfitDefaultBTTop" && tile->Id() != "OutfitDefaultTITop") continue;
      tile.As<AppearanceItem>()->Apply();
      PackedGame::Frames(10);
    }
    const Outfit worn = CoreServices::Get<IAppearanceEditorService>()->GetCustomizationSet()->Customizations();
    EXPECT_THAT(worn, Contains(testing::Truly([](const auto& piece) { return piece->ID == "OutfitDefaultTITop"; })));
    Close();
    EXPECT_EQ(PackedGame::Settle(), "MAIN_FLOOR");
    EXPECT_THAT(game.Errors, testing::ElementsAreArray(told));
  }
}

// While screens change, the key itself does nothing.
TEST(Wardrobe, ClosesAgainWhenTheBackKeyIsPressedWhileItOpens) {
  PackedGame game({.StartScene = "MainFloor"});
  EXPECT_EQ(PackedGame::Settle(), "MAIN_FLOOR");
  PackedGame::Frames(60);
  const Ref<ICharacterEditorService> room = CoreServices::Get<ICharacterEditorService>();
  for (const bool isPressed : {true, false}) {
    room->OpenEditor("Velvetine", {});
    ASSERT_EQ(room->State(), ICharacterEditorService::EditorState::Opening);
    if (isPressed) FlowManager::Instance().GetBackButton()->Release();
    PackedGame::Frames(150);
    EXPECT_EQ(PackedGame::Settle(), isPressed ? "MAIN_FLOOR" : "DRESS_UP");
  }
  Close();
  EXPECT_THAT(game.Errors, IsEmpty());
}

// A server may lead any button there.
TEST(Wardrobe, ClosesAgainWithoutADoll) {
  PackedGame game({.StartScene = "MainFloor"});
  EXPECT_EQ(PackedGame::Settle(), "MAIN_FLOOR");
  PackedGame::Frames(60);
  const FlowParameters whom[] = {{}, {{CharacterEditorFlowParameters::Subject, std::string("Nobody")}}};
  for (const FlowParameters& parameters : whom) {
    FlowManager::Instance().TriggerAction(CharacterEditorFlowActions::OpenView, parameters);
    PackedGame::Frames(90);
    EXPECT_EQ(PackedGame::Settle(), "MAIN_FLOOR");
  }
  EXPECT_EQ(game.Errors.size(), 2u);
}

// A tablet may be switched off at once, and the tray would show the old clothes for good.
TEST(Wardrobe, SavesTheTraysNewPictureByItself) {
  PackedGame game({.StartScene = "MainFloor"});
  EXPECT_EQ(PackedGame::Settle(), "MAIN_FLOOR");
  PackedGame::Frames(60);
  ASSERT_TRUE(Open("Velvetine"));
  Close();
  const std::string picture = Files::JoinInside(Files::Path(Folder::Persistent), "Icons/Characters/Velvetine.png");
  EXPECT_TRUE(Eventually([&] { return Files::Exists(picture); }));
}

// A garment may hang in several places, as another item each.
TEST(Wardrobe, MarksAWornGarmentWhereverItHangs) {
  PackedGame game({.StartScene = "MainFloor"});
  EXPECT_EQ(PackedGame::Settle(), "MAIN_FLOOR");
  PackedGame::Frames(60);
  const auto inventory = CoreServices::Get<IInventoryService>();
  AppearanceItemData again = *GetItemRecord<AppearanceItemData>("OutfitDefaultVE");
  again.ItemGuids = {{"Velvetine", {"TestShoes"}}};
  inventory->GetDefinition("TestShoes")->AppendCustomData(again);
  inventory->GetCollection("WardrobeClothes").Add(inventory->CreateItem("TestShoes", 1));
  const Ref<DressUpCarousel> tray = Open("Velvetine");
  ASSERT_TRUE(tray);
  const auto isMarked = [&](const std::string& id) {
    for (const Ref<ICarouselItem>& tile : tray->DisplayedItems())
      if (tile->Id() == id) return tile->Transform().Find("Worn")->GetComponent<Image>()->IsEnabled();
    return false;
  };
  EXPECT_TRUE(isMarked("OutfitDefaultVE"));
  EXPECT_TRUE(isMarked("TestShoes"));
  EXPECT_FALSE(isMarked("OutfitDefaultTITop"));
}

TEST(Wardrobe, OpensOnceWhereNewDesignsHang) {
  PackedGame game({.StartScene = "MainFloor"});
  EXPECT_EQ(PackedGame::Settle(), "MAIN_FLOOR");
  PackedGame::Frames(60);
  EXPECT_THAT(ShownTabs(*Open("Velvetine")), Not(Contains("ClothingDesignerItems")));
  Close();

  Sew("fedcba9876543210fedcba9876543210", "55555555666666667777777788888888", 0);
  Sew(Design, "11111111222222223333333344444444", 1);
  SaveManager::Instance().Save(ClothingDesignerItem::NewOutfitCreatedKey, true);
  Ref<DressUpCarousel> tray = Open("Velvetine");
  ASSERT_TRUE(tray);
  EXPECT_EQ(tray->CurrentTab()->Id(), "ClothingDesignerItems");
  EXPECT_FALSE(SaveManager::Instance().Load(ClothingDesignerItem::NewOutfitCreatedKey, true));
  ASSERT_EQ(tray->DisplayedItems().size(), 2u);
  EXPECT_EQ(tray->DisplayedItems().front()->Id(), Design) << "the newest hangs in front";
  const auto tile = tray->DisplayedItems().front().As<AppearanceItem>();
  tile->Apply();
  PackedGame::Frames(10);
  EXPECT_TRUE(tile->IsApplied());
  const Outfit worn = CoreServices::Get<IAppearanceEditorService>()->GetCustomizationSet()->Customizations();
  EXPECT_THAT(worn, Contains(testing::Truly([](const auto& piece) {
                const std::string* design = piece->CustomData.Find(ClothingDesignerItem::CustomDataKey);
                return piece->ID == "11111111222222223333333344444444" && design && *design == Design;
              })));
  Close();

  tray = Open("Stonar");  // whom it does not fit; and nothing is new any more
  ASSERT_TRUE(tray);
  EXPECT_EQ(tray->CurrentTab()->Id(), "ClothesAndAccessories");
  EXPECT_THAT(ShownTabs(*tray), Contains("ClothingDesignerItems"));
  Close();
  EXPECT_THAT(game.Errors, IsEmpty());
}
