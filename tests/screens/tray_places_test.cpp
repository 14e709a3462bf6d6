// Where things come to lie that are taken out of a tray, in rooms as they are furnished and in full ones.
#include <gmock/gmock.h>

#include <random>

#include "animation/camera_rig.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/items/carousel/carousel.h"
#include "game/items/inventory/inventory_service.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/tags/prop_tags.h"
#include "game/serialization/records/vix_inventory.h"
#include "loop/frame_loop.h"
#include "object/type.h"
#include "physics/physics_raycaster.h"
#include "scene/scenes.h"
#include "tests/screens/lying.h"
#include "tests/screens/packed_game.h"

using ::testing::Gt;
using ::testing::IsEmpty;
using ::testing::SizeIs;

namespace {
// A tile of a tray, without its picture.
class Tile : public Component, public ICarouselItem, public IDollhouseItem {
  DESCRIBED;

 public:
  const std::string& Id() const override { return Item; }
  SceneObject& Transform() const override { return OwnObject(); }
  Ref<VUIDragOut> DragOut() const override { return {}; }
  void Initialize(const std::string&, const AssetRef<Sprite>&, const std::shared_ptr<IItem>&) override {}
  void SetBackgroundColorRampTexture(const Handle<Texture>&) override {}
  const std::string& AssetGUID() const override { return Asset; }
  bool IsInstanced() const override { return true; }
  bool IsTool() const override { return false; }
  std::string Item, Asset;
};

struct TrayPlaces : testing::Test {
  std::optional<PackedGame> Game;
  Ref<Tile> Source;
  std::vector<std::pair<std::string, std::string>> Items;  // what lies in the tray, and the asset of each
  std::mt19937 Chance{1};

  void Enter(const char* floor) {
    Game.emplace(PackedGameOptions{.StartScene = floor});
    Frames(20);
    Source = SceneObject::Create("Tile").AddComponent<Tile>();
    Items.clear();
    for (const std::unique_ptr<ItemDefinition>& item : CoreServices::Get<IInventoryService>()->Definitions())
      if (const auto* data = item->GetCustomData<PropItemData>())
        Items.push_back({item->ID(), data->AssetGuid.value_or("")});
  }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) FrameLoop::RunFrame(0.04f);
  }
  static void LookAt(float view) {
    Scenes::FindAll<TrackedDolly>()[0]->Position = view;
    Frames(10);
  }

  // By a tap, or by a finger that lets it go somewhere in the room. Empty: it is back in its tile.
  Ref<Thing> TakeOut(size_t item, bool isTapped) {
    std::tie(Source->Item, Source->Asset) = Items[item];
    Ref<Thing> taken;
    Object listener;
    GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(&listener, [&](const DragAndDropGameEvent& event) {
      if (event.Status == DragAndDropStatus::DragStart && event.IsCreatedFromTray)
        taken = event.SceneObjectDragged->GetComponent<Thing>();
    });
    const auto finger = std::make_shared<PointerEvent>();
    finger->Dragging = !isTapped;
    finger->Position = {330 + Chance() % 620, 60 + Chance() % 560};
    finger->Hit.Source = Camera::Main()->GetComponent<PhysicsRaycaster>();
    const Ref<Carousel> tray = Scenes::FindAll<Carousel>(Inactive::Include)[0];
    if (isTapped) {
      tray->CarouselItemTapped(Source, finger);
    } else {
      tray->CarouselItemDraggedOut(Source, finger, {});
    }
    for (int i = 0; i < 50 && !taken; ++i) Frames(1);
    EXPECT_TRUE(taken) << Source->Item << " never came";
    if (!isTapped) {
      Frames(6);
      if (taken) Send<IEndDrag>(taken->OwnObject(), finger);
      finger->Dragging = false;
    }
    Frames(18);
    return taken;
  }
};

bool IsFurniture(const Thing& thing) { return HasTag(thing.OwnObject(), PropTags::FloorBound); }
}  // namespace

TYPE(Tile, "Test.Trays.Tile") { type.Base<Component>(); }

// Each thing once, and furniture everywhere, while more and more toys lie about.
TEST_F(TrayPlaces, WhatIsTakenOutStaysInTheRoomAndInThePictureOrGoesBack) {
  constexpr size_t Toys = 40, RoomCount = 7;
  const struct {
    const char* Floor;
    float View, Middle;
  } rooms[RoomCount] = {{"MainFloor", 0, -4},   {"MainFloor", 3.6f, 0}, {"MainFloor", 7.2f, 4}, {"DormRoom", 0, -8},
                        {"DormRoom", 3.6f, -4}, {"DormRoom", 7.6f, 0},  {"DormRoom", 11.2f, 4}};
  size_t refused = 0, taken = 0;
  for (size_t room = 0; room < RoomCount; ++room) {
    Enter(rooms[room].Floor);
    LookAt(rooms[room].View);
    size_t toys = 0;
    for (size_t i = 0; i < Items.size(); ++i) {
      const bool isTapped = (i + room) % 2, isTurn = i % RoomCount == room;
      const bool isAsked = isTurn || (toys < Toys && i % 3 == room % 3) || Items[i].first.ends_with("Table");
      if (!isAsked) continue;
      const Ref<Thing> thing = TakeOut(i, isTapped);
      ++taken;
      if (!thing) {
        ++refused;
        continue;
      }
      const Vec3 place = thing->Shape()->WorldBounds().Center;
      const float across = Camera::Main()->WorldToViewport(place).x;
      const std::string what = Items[i].first + (isTapped ? ", tapped" : ", dragged") + " in room " +
                               std::to_string(room) + " with " + std::to_string(toys) + " toys";
      EXPECT_EQ(FaultOf(*thing, rooms[room].Middle, 0.008f), "") << what;
      EXPECT_LT(std::abs(place.x - rooms[room].Middle), 2) << what;
      EXPECT_LT(std::abs(across - 0.5f), 0.5f) << what;
      if (IsFurniture(*thing)) {
        CoreServices::Get<IDestructionService>()->HandleStackDestruction(thing->OwnObject());
        Frames(1);
      } else {
        ++toys;
      }
    }
    EXPECT_THAT(Game->Errors, IsEmpty());
  }
  EXPECT_LT(refused, taken / 5);
}

// Whatever comes then takes the place of apples.
TEST_F(TrayPlaces, OnAFloorFullOfApplesTheyGoAndNothingElse) {
  constexpr int Apples = 300, Row = 57;
  Enter("MainFloor");
  std::vector<std::string> others, gone;
  for (const Ref<Thing>& thing : Scenes::FindAll<Thing>()) others.push_back(GetRelativePath(thing->OwnObject()));
  Object listener;
  CoreServices::Get<IDestructionService>()->ObjectDestroyed.Add(
      &listener, [&](Ref<SceneObject> thing, auto) { gone.push_back(GetRelativePath(*thing)); });
  for (int i = 0; i < Apples; ++i)
    PackedGame::Put("props/fruit/apple", {0.2f * float(i % Row) - 5.7f, 0, 0.1f + 0.2f * float(i / Row)});
  Frames(60);
  for (const float view : {0.0f, 3.6f, 7.2f}) {
    LookAt(view);
    for (size_t i = 0; i < Items.size(); ++i)
      if (Items[i].first.ends_with("Table") || Items[i].first.ends_with("Chair")) TakeOut(i, i % 2);
  }
  EXPECT_THAT(gone, SizeIs(Gt(50u)));
  for (const std::string& thing : gone) EXPECT_EQ(std::ranges::count(others, thing), 0) << thing;
}
