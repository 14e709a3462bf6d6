#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/template.h"
#include "canvas/canvas_fixture.h"
#include "canvas/fitters.h"
#include "data/crypto.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/set_field_fixture.h"
#include "game/items/carousel/carousel.h"
#include "game/items/carousel/vui_carousel_rect.h"
#include "game/items/inventory/item.h"

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {
std::string Key(const char* path) { return '"' + GuidOfPath(path).Digits() + '"'; }

// Knows what lies in a collection without a service: as many as the ID has letters.
struct LettersInventory : CarouselInventory {
  Entries GetItems(const std::string& collectionId) override {
    Entries entries;
    for (const char letter : collectionId) {
      entries.push_back({std::make_shared<OrderedItem<>>(), ""});
      entries.back().Item->Data().ID = std::string(1, letter);
    }
    return entries;
  }
};

struct CarouselTest : testing::Test, CanvasFixture {
  AssetFixture Packed;
  Ref<Carousel> Tray;
  std::string Heard;

  CarouselTest() {
    Packed.Add<Template>("row", R"({ "components": { "CanvasRect": {}, "CarouselLayout": {} } })");
    Packed.Add<Template>("other row", R"({ "components": { "CanvasRect": {}, "CarouselLayout": {} } })");
    Packed.Add<Template>("tab", R"({ "components": { "CanvasRect": {}, "CarouselTab": {} } })");
    Packed.Add<Template>("tile", R"({ "components": { "CanvasRect": {}, "Button": {}, "VUIDragOut": {},
        "CarouselElement": { "Button": "Button", "DragOut": "VUIDragOut" } } })");
    Packed.Add<Template>("opener", R"({ "components": { "CanvasRect": {}, "CarouselCollectionElement": {
        "Button": "Open/Button", "UnselectButton": "Close/Button" } }, "children": {
        "Open": { "components": { "CanvasRect": {}, "Button": {} } },
        "Close": { "components": { "CanvasRect": {}, "Button": {} } } } })");
    const auto collection = [&](const char* id, const std::string& content) {
      Packed.Add<CarouselTileCollectionSettingsAsset>(
          id, R"({ "TileCollectionSettings": { "TileCollectionLayoutTemplate": )" + Key("other row") + R"(, "Id": ")" +
                  id + "\", " + content + " } }");
    };
    const std::string type = "Vantor.Inventory.Carousel.CarouselTileCollectionSettingsAsset";
    collection("Lamps", R"("InventoryCollectionID": "lm", "TileItemTemplate": )" + Key("tile"));
    Packed.Add<CarouselTileCollectionSettingsAsset>(
        "Home",
        R"({ "TileCollectionSettings": { "Id": "Home", "SubTiles": ["#0"], "TileCollectionLayoutTemplate": )" +
            Key("row") + R"(, "TileItemTemplate": )" + Key("opener") + " } }",
        {{"Lamps", type}});
    const std::string rows = R"("TilesLayoutTemplate": )" + Key("row") + R"(, "TilesTemplate": )";
    Packed.Add<CarouselSettingsAsset>(
        "tray",
        R"({ "Settings": { "TabLayoutTemplate": )" + Key("row") + R"(, "TabItemsTemplate": )" + Key("tab") +
            R"(, "Tabs": [{ "Id": "Tests", "IsEditorTab": true }, { "Id": "Food", "ContentKey": "abc", )" + rows +
            Key("tile") + R"( }, { "Id": "Toys", "ContentKey": "xy", )" + rows + Key("tile") +
            R"( }, { "Id": "More", "Tiles": ["#0"], )" + rows + Key("opener") + " }] } }",
        {{"Home", type}});
    Packed.Use();
    SceneObject& object = PutObject("Tray", R"({ "components": { "CanvasRect": {}, "VUICarouselRect": {},
        "Carousel": { "InitializeOnAwake": false, "ScrollRect": ".", "TabContentRoot": "Tabs",
                      "TrayContentRoot": "Content", "TrayHeaderRoot": "Header",
                      "CarouselInventory": { "type": "LettersInventory" } } },
        "children": { "Tabs": { "components": { "CanvasRect": {} } }, "Content": { "components": { "CanvasRect": {} } },
                      "Header": { "components": { "CanvasRect": {} } } } })",
                                    {.Parent = Root()});
    Tray = object.GetComponent<Carousel>();
    SetField(*Tray, "CarouselSettings", Packaged::Find<CarouselSettingsAsset>("tray"));
    Tray->CarouselTabSelected.Add(Tray.Get(), [this](Ref<ICarouselTab> tab) { Heard += tab->Id() + " "; });
    Tray->Initialize();
    AssetFixture::Frame(6);
  }

  void Open(std::initializer_list<const char*> tabs) {
    for (const char* tab : tabs) TabNamed(tab)->SetSelected(true);
    AssetFixture::Frame(6);
  }
  Ref<ICarouselTab> TabNamed(const char* id) const {
    return Tray->OwnObject().Find("Tabs/row/" + std::string(id))->GetComponent<ICarouselTab>();
  }
  // Of the things, or of the tiles that open collections.
  std::string Shown() const {
    std::string all;
    for (const Ref<ICarouselItem>& tile : Tray->OwnObject().Find("Content")->GetAllBelow<ICarouselItem>())
      all += tile->Id() + " ";
    return all;
  }
  std::string Header() const {
    const auto header = Tray->OwnObject().Find("Header")->GetBelow<ICarouselItem>();
    return header && header->Transform().IsActive() ? header->Id() : "";
  }
  void Press(const char* path) const { Tray->OwnObject().Find(path)->GetComponent<Button>()->Clicked(); }
};
}  // namespace

TYPE(LettersInventory, "Test.Items.LettersInventory") { type.Base<CarouselInventory>(); }

TEST_F(CarouselTest, ShowsTheLastOfManyTabs) {
  EXPECT_EQ(Heard, "Food ");
  EXPECT_EQ(Shown(), "a b c ");
  Open({"Food"});
  EXPECT_EQ(Heard, "Food ") << "it is open";
  Open({"More", "Toys", "Food", "More", "Toys"});
  EXPECT_EQ(Shown(), "x y ");
  EXPECT_EQ(Tray->DisplayedItems().size(), 2u);
  Open({"Food", "More"});
  EXPECT_EQ(Shown(), "Home ");
  EXPECT_THAT(Tray->DisplayedItems(), IsEmpty());
}

TEST_F(CarouselTest, OpensCollectionsWithinCollections) {
  Open({"More"});
  Press("Content/row/Home/Open");
  AssetFixture::Frame(6);
  EXPECT_EQ(Header() + ": " + Shown(), "Home: Lamps ");
  Press("Content/row/Lamps/Open");
  AssetFixture::Frame(6);
  EXPECT_EQ(Header() + ": " + Shown(), "Lamps: l m ");
  Press("Header/Lamps/Close");
  AssetFixture::Frame(6);
  EXPECT_EQ(Header() + ": " + Shown(), "Home: Lamps ");
  Press("Content/row/Lamps/Open");
  Open({"Toys"});
  EXPECT_EQ(Header() + ": " + Shown(), ": x y ");
}

TEST_F(CarouselTest, TellsTapsAndWhatIsPulledOut) {
  std::string told;
  Tray->CarouselItemTapped.Add(Tray.Get(), [&](Ref<ICarouselItem> tile, const PointerPtr& event) {
    told += "tap " + tile->Id() + (event->Dragging ? "! " : " ");
  });
  Tray->CarouselItemDraggedOut.Add(Tray.Get(), [&](Ref<ICarouselItem> tile, const PointerPtr&, Ref<VUIDragOut>) {
    told += "out " + tile->Id() + " ";
  });
  const Ref<ICarouselItem> tile = Tray->DisplayedItems()[1];
  tile->Transform().GetComponent<Button>()->Clicked();
  const auto finger = std::make_shared<PointerEvent>();
  tile->DragOut()->DraggedOut(tile->DragOut(), finger);
  EXPECT_EQ(told, "tap b out b ");
}

namespace {
// Tiles of 100 units in a window of 400, with letters for names.
struct CarouselRectTest : testing::Test, CanvasFixture {
  VUICarouselRect& Fill(int tiles) {
    auto& view = Add<VUICarouselRect>("View", Root(), {0, 100, 400, 100});
    view.Vertical = false;
    SceneObject& row = SceneObject::Create("Row", view.OwnObject());
    CanvasRect& content = CanvasRect::Of(row);
    content.SetAnchorMin({0, 0});
    content.SetAnchorMax({0, 1});
    content.SetPivot({0, 0.5f});
    content.SetSizeDelta({});
    LinearLayout& places = row.AddComponent<LinearLayout>();
    places.SetControlsWidth(false);
    places.SetControlsHeight(false);
    row.AddComponent<SizeFitter>().SetHorizontal(Fit::Preferred);
    view.Content = content;
    for (int i = 0; i < tiles; ++i) Add<Image>(std::string(1, char('a' + i)), row, {0, 0, 100, 100});
    Step(view);
    return view;
  }
  static void Step(VUICarouselRect& view) {
    view.UpdateContent();  // its carousel does
    Frame();
  }
  // What can be seen, from left to right.
  static std::string Seen(const VUICarouselRect& view) {
    std::map<float, std::string> seen;
    for (const Ref<SceneObject>& tile : view.Content->OwnObject().Children())
      if (const float left = CanvasRect::Of(*tile).Corners()[0].x; left > -50 && left < 350) seen[left] = tile->Name();
    std::string all;
    for (const auto& [x, name] : seen) all += name;
    return all;
  }
};
}  // namespace

TEST_F(CarouselRectTest, GoesRoundOnceThereIsMoreThanTheWindowHolds) {
  for (const auto& [tiles, isLooping] : {std::pair(3, false), {4, false}, {5, true}, {9, true}}) {
    VUICarouselRect& view = Fill(tiles);
    EXPECT_EQ(view.IsLooping(), isLooping) << tiles;
    DestroyNow(Ref<Object>(view.OwnObject()));
  }
}

TEST_F(CarouselRectTest, ATileThatLeavesComesInAgainAtTheOtherEnd) {
  VUICarouselRect& view = Fill(7);
  EXPECT_EQ(Seen(view), "abcd");
  view.Inertia = false;
  const auto pull = [&](float way) {  // in steps of 25 units, each of which moves all tiles as far
    Touch(DeviceEvent::TouchBegan, {200, 150});
    for (float moved = 0; moved < std::abs(way); moved += 25) {
      Touch(DeviceEvent::TouchMoved, {200 + std::copysign(moved + 25, way), 150});
      Step(view);
    }
    Touch(DeviceEvent::TouchEnded, {200 + way, 150});
  };
  pull(150);  // of which the first ten only begin the drag
  EXPECT_EQ(Seen(view).substr(0, 4), "gabc");
  for (int round = 0; round < 15; ++round) pull(-150);
  EXPECT_EQ(Seen(view).substr(0, 4), "gabc") << "three times round";
}

TEST_F(CarouselRectTest, GoesRoundWithoutAJumpWhereverItsFirstTileStands) {
  for (const bool isColumn : {false, true})
    for (const bool isReversed : {false, true}) {
      VUICarouselRect& view = Fill(7);
      LinearLayout& places = *view.Content->GetComponent<LinearLayout>();
      places.SetReversed(isReversed);
      if (isColumn) {
        CanvasRect::Of(view.OwnObject()).SetSizeDelta({100, 300});
        CanvasRect::Of(view.OwnObject()).SetAnchoredPosition({150, 0});
        view.Horizontal = false;
        view.Vertical = true;
        places.SetColumn(true);
        view.Content->SetAnchorMax({1, 0});
        view.Content->SetPivot({0.5f, 0});
        view.Content->GetComponent<SizeFitter>()->SetHorizontal(Fit::Free);
        view.Content->GetComponent<SizeFitter>()->SetVertical(Fit::Preferred);
      }
      Step(view), Step(view);
      view.Inertia = false;
      const auto look = [&] {
        std::map<std::string, Vec3> corners;
        for (const Ref<SceneObject>& tile : view.Content->OwnObject().Children())
          corners[tile->Name()] = CanvasRect::Of(*tile).Corners()[0];
        return corners;
      };
      const Vec2 way = isColumn ? Vec2(0, 20) : Vec2(20, 0);
      for (const float direction : {-1.0f, 1.0f})
        for (int pull = 0; pull < 12; ++pull) {
          Vec2 at(200, 150);
          Touch(DeviceEvent::TouchBegan, at);
          for (int i = 0; i < 6; ++i) {
            const auto before = look();
            Touch(DeviceEvent::TouchMoved, at += way * direction);
            Step(view);
            int kept = 0;
            for (const auto& [name, place] : look()) kept += glm::distance(place, before.at(name)) < 20.1f;
            ASSERT_GE(kept, 6) << isColumn << isReversed << " one may have changed ends";
          }
          Touch(DeviceEvent::TouchEnded, at);
        }
      DestroyNow(Ref<Object>(view.OwnObject()));
    }
}

TEST_F(CarouselRectTest, ARowWithEndsGoesAsFarAsItCanAndObeysFingers) {
  VUICarouselRect& view = Fill(4);
  view.SetSpacing(20);  // 60 units are hidden now, which is less than a tile
  const auto rest = [&](int frames) {
    while (frames-- > 0) Step(view);
    return view.Position().x;
  };
  EXPECT_EQ(rest(2), 0);
  EXPECT_FALSE(view.IsLooping());
  view.Inertia = false;
  const auto ride = [&](int frames) {
    view.InitializeAutoScroll(0, 3, 800);
    view.StartAutoScroll();
    return rest(frames);
  };
  EXPECT_NEAR(ride(200), 1, 0.001f) << "the last tile cannot come to the middle";
  const auto pull = [&](float way) {
    Drag({200, 150}, {200 + way, 150});
    return rest(60);
  };
  EXPECT_NEAR(pull(40), 1 / 3.0f, 0.2f);
  ride(10);
  const float held = pull(-10);
  EXPECT_LT(held, 0.9f) << "a finger ends the ride";
  VUICarouselRect::VUICarouselProperties snapping;
  snapping.IsSnapping = true;
  SetField(view, "Properties", snapping);
  EXPECT_NEAR(pull(20), 0, 0.01f) << "nor can the second";
}

TEST_F(CarouselRectTest, GlidesBackToWhereADragBegan) {
  VUICarouselRect& view = Fill(7);
  Touch(DeviceEvent::TouchBegan, {200, 150});
  for (int moved = 25; moved <= 300; moved += 25) {
    Touch(DeviceEvent::TouchMoved, {200.0f + moved, 150});
    Step(view);
  }
  EXPECT_NE(Seen(view), "abcd");
  Touch(DeviceEvent::TouchEnded, {500, 150});
  view.GlideBack();
  for (int frame = 0; frame < 60; ++frame) Step(view);
  EXPECT_EQ(Seen(view), "abcd");
}

TEST_F(CarouselRectTest, RidesToATileAndBendsTheMiddle) {
  VUICarouselRect& view = Fill(7);
  for (const float speed : {800.0f, -800.0f}) {
    view.InitializeAutoScroll(0, 4, speed);
    view.StartAutoScroll();
    for (int i = 0; i < 300; ++i) Step(view);
    EXPECT_EQ(Seen(view), "def") << "the fifth in the middle, at " << speed;
  }
  int inWindow = 0;
  for (const Ref<SceneObject>& each : view.Content->OwnObject().Children()) {
    const bool isIn = view.GetViewportDistance(CanvasRect::Of(*each)) < 0;
    inWindow += isIn;
    EXPECT_TRUE(isIn || Seen(view).find(each->Name()) == std::string::npos) << each->Name();
  }
  EXPECT_LE(inWindow, 5) << "three, and two at its edges";
  VUICarouselRect::VUICarouselProperties bent;
  bent.IsDemiCircle = true;
  SetField(view, "Properties", bent);
  SceneObject& tile = view.Content->OwnObject().Child(2);
  CanvasRect& visual = Add("Visual", tile, {0, 0, 10, 10});
  view.SnapToItem(CanvasRect::Of(tile), {.ViewportRatio = 0.375f});  // 50 units left of the middle
  Step(view);
  EXPECT_NEAR(visual.AnchoredPosition().x, -20.71f, 0.1f);
  EXPECT_NEAR(visual.AnchoredPosition().y, 70.71f, 0.1f);
}
