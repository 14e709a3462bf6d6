// Where things come to lie that are taken out of a tray, in rooms as they are furnished and in full ones.
#include <gmock/gmock.h>

#include <filesystem>
#include <random>

#include "animation/camera_rig.h"
#include "data/files.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/items/carousel/carousel.h"
#include "game/items/inventory/inventory_service.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/tags/prop_tags.h"
#include "game/serialization/records/vix_inventory.h"
#include "loop/frame_loop.h"
#include "object/type.h"
#include "physics/physics_raycaster.h"
#include "scene/scenes.h"
#include "tests/screens/lying.h"
#include "tests/screens/packed_game.h"
#include "tests/screens/survey.h"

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
  bool IsInstanced() const override { return !IsDoll; }
  bool IsTool() const override { return false; }
  std::string Item, Asset;
  bool IsDoll = false;
};

struct TrayPlaces : testing::Test {
  std::optional<PackedGame> Game;
  Ref<Tile> Source;
  struct Entry {
    std::string Id, Asset;
    bool IsDoll = false;
  };
  std::vector<Entry> Items;  // what lies in the trays
  std::mt19937 Chance{1};
  std::string Kept;         // the profile of a game that starts again
  double Milliseconds = 0;  // of the frame in which the last thing came out of its tray

  void Enter(const char* floor) {
    Leave();
    Game.emplace(PackedGameOptions{.StartScene = floor});
    Frames(20);
    Source = SceneObject::Create("Tile").AddComponent<Tile>();
    Items.clear();
    for (const std::unique_ptr<ItemDefinition>& item : CoreServices::Get<IInventoryService>()->Definitions()) {
      if (const auto* thing = item->GetCustomData<PropItemData>())
        Items.push_back({item->ID(), thing->AssetGuid.value_or("")});
      if (const auto* doll = item->GetCustomData<CharacterItemData>())
        Items.push_back({item->ID(), doll->AssetGuid.value_or(""), true});
    }
    for (const Ref<CompositeObject>& one : Scenes::FindAll<CompositeObject>())  // it would ride away with a doll
      if (one->OwnObject().Name() == "elevator.content") one->OwnObject().SetActive(false);
    for (const Ref<IDestructionZone>& bin : Scenes::FindAll<IDestructionZone>())  // nothing would land around them
      DestroyLater(bin.As<Component>());
  }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) FrameLoop::RunFrame(0.04f);
  }
  static void LookAt(float view, int frames = 10) {
    Scenes::FindAll<TrackedDolly>()[0]->Position = view;
    Frames(frames);
  }

  // All that stands there, by its identity. What a doll holds sways with it.
  static std::map<std::string, Vec3> Places() {
    std::map<std::string, Vec3> places;
    for (const Ref<Thing>& thing : Scenes::FindAll<Thing>())
      if (const Ref<ObjectProxy> known = thing->GetAbove<ObjectProxy>(); known && !IsCarriedByDoll(thing->OwnObject()))
        places[known->ID().Value() + ' ' + thing->OwnObject().Name()] = thing->OwnObject().Position();
    return places;
  }
  static bool IsAtRest(const Thing& thing) {  // neither floats down, like a balloon, nor is poured into another one
    const auto food = thing.GetComponent<CombinableBehaviour>();
    return !thing.IsDropping() && !(food && food->IsActiveAndEnabled() && !food->IsOffered());
  }
  void Restart(const char* floor) {
    Game->Close();
    Kept = Files::Profile() + "-kept";
    std::filesystem::copy(Files::Profile(), Kept, std::filesystem::copy_options::recursive);
    Game.reset();
    Files::UseProfile(Kept);
    Game.emplace(PackedGameOptions{.StartScene = floor});
    Frames(20);
  }
  void ExpectAllStaysAfterRestart(const char* floor, float view) {
    Frames(25);  // what has lost its pile comes down
    const std::map<std::string, Vec3> before = Places();
    Restart(floor);
    LookAt(view);
    const std::map<std::string, Vec3> after = Places();
    EXPECT_GT(after.size(), before.size() * 9 / 10);  // what is far away still sleeps
    for (const auto& [thing, place] : after) {
      const auto found = before.find(thing);
      if (found == before.end()) continue;
      const Vec3 way = place - found->second;
      EXPECT_LT(glm::length(way), 0.01f) << thing << " has moved by " << way.x << " " << way.y << " " << way.z
                                         << " from " << found->second.x << " " << found->second.y << " "
                                         << found->second.z;
    }
  }
  static void TakeAway(const Thing& thing, bool isDoll) {
    const auto destruction = CoreServices::Get<IDestructionService>();
    isDoll ? destruction->HandleDestruction(thing.OwnObject(), true)
           : destruction->HandleStackDestruction(thing.OwnObject());
    Frames(2);
  }
  void Leave() {
    Game.reset();
    if (!Kept.empty()) std::filesystem::remove_all(std::exchange(Kept, {}));
  }
  void TearDown() override { Leave(); }

  // By a tap, or by a finger that lets it go there. Empty: it is back in its tile.
  Ref<Thing> TakeOut(const Entry& item, std::optional<Vec2> to) {
    const Vec2 tile(640, 100);
    Source->Item = item.Id;
    Source->Asset = item.Asset;
    Source->IsDoll = item.IsDoll;
    Ref<Thing> taken;
    Object listener;
    GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(&listener, [&](const DragAndDropGameEvent& event) {
      if (event.Status == DragAndDropStatus::DragStart && event.CreatedFromTray)
        taken = event.SceneObjectDragged->GetComponent<Thing>();
    });
    const auto finger = std::make_shared<PointerEvent>();
    finger->Dragging = to.has_value();
    finger->Position = tile;
    finger->Hit.Source = Camera::Main()->GetComponent<PhysicsRaycaster>();
    const Ref<Carousel> tray = Scenes::FindAll<Carousel>(Inactive::Include)[0];
    if (to) {
      tray->CarouselItemDraggedOut(Source, finger, {});
    } else {
      tray->CarouselItemTapped(Source, finger);
    }
    for (int i = 0; i < 50 && !taken; ++i) {
      const double begin = Survey::MillisecondsOfWork();
      Frames(1);
      Milliseconds = Survey::MillisecondsOfWork() - begin;
    }
    EXPECT_TRUE(taken) << Source->Item << " never came";
    if (to) {
      for (int i = 0; i <= 8; ++i) {
        finger->Position = glm::mix(tile, *to, float(i) / 8);
        Frames(1);
      }
      Frames(4);
      if (taken) Send<IEndDrag>(taken->OwnObject(), finger);
      finger->Dragging = false;
    }
    Frames(18);
    for (int i = 0; i < 100 && taken && !IsAtRest(*taken); ++i) Frames(1);
    return taken;
  }
};

bool IsFurniture(const Thing& thing) { return HasTag(thing.OwnObject(), PropTags::FloorBound); }
}  // namespace

TYPE(Tile, "Test.Trays.Tile") { type.Base<Component>(); }

struct TrayRoom {
  const char *Name, *Floor;
  float View, Middle;
};
struct TrayPlacesInRoom : TrayPlaces, testing::WithParamInterface<TrayRoom> {
  void TapEverything(const TrayRoom& room) {
    Enter(room.Floor);
    LookAt(room.View);
    Survey survey(room.Name, room.Middle);
    for (const Entry& item : Items) {
      const Ref<Thing> thing = TakeOut(item, {});
      const std::string outcome = thing ? survey.Describe(*thing, {room.Middle, 0, 1}, Milliseconds) : "went back";
      survey.Tell(std::string(room.Name) + '\t' + item.Id + "\ttapped", outcome);
      if (thing) TakeAway(*thing, item.IsDoll);
      survey.TidyUp();
    }
  }
};
INSTANTIATE_TEST_SUITE_P(Rooms, TrayPlacesInRoom,
                         testing::Values(TrayRoom{"Kitchen", "MainFloor", 0, -4},
                                         TrayRoom{"Hall", "MainFloor", 3.6f, 0}, TrayRoom{"Cafe", "MainFloor", 7.2f, 4},
                                         TrayRoom{"Howlina", "DormRoom", 0, -8},
                                         TrayRoom{"Velvetine", "DormRoom", 3.6f, -4},
                                         TrayRoom{"Hangout", "DormRoom", 7.6f, 0},
                                         TrayRoom{"Boltessa", "DormRoom", 11.2f, 4}),
                         [](const auto& room) { return room.param.Name; });

// Things and dolls, tapped and drawn into each corner, while more and more toys lie about; then the game starts again.
// With LANDINGS=folder only a file is written of where each tile's thing comes to lie after a tap (survey.h).
// With EVERYTHING=1 each tile by each way, first as the room is furnished, then among 60 toys: five minutes for each
// room. LATER=3 takes other tiles; so do 6, 9 ... 30.
TEST_P(TrayPlacesInRoom, WhatIsTakenOutStaysThereAndInThePictureOrGoesBack) {
  const TrayRoom& room = GetParam();
  if (std::getenv("LANDINGS")) return TapEverything(room);
  constexpr float Side = 1.85f, High = 2.2f, Back = 1.9f, Front = 0.15f;
  const std::pair<const char*, Vec3> ways[] = {{"tapped", {}},
                                               {"to the middle", {0, 0, 1}},
                                               {"up to the left", {-Side, High, Back}},
                                               {"up to the right", {Side, High, Back}},
                                               {"far to the left", {-Side, 0, Back}},
                                               {"far to the right", {Side, 0, Back}},
                                               {"near to the left", {-Side, 0, Front}},
                                               {"near to the right", {Side, 0, Front}}};
  const bool isEverything = std::getenv("EVERYTHING");
  size_t refused = 0, taken = 0, turn = size_t(room.Middle + 8);
  if (const char* later = std::getenv("LATER")) turn += size_t(std::atoi(later));
  for (const int mostToys : isEverything ? std::vector{0, 60} : std::vector{40}) {
    Enter(room.Floor);
    LookAt(room.View);
    int toys = 0;
    for (const auto& [way, goal] : ways)
      for (const Entry& item : Items) {
        constexpr size_t Share = 37;
        if (!isEverything && ++turn % Share != 0) continue;
        LookAt(room.View, 2);  // what was held near the side has taken the view along
        Vec2 spot = Camera::Main()->WorldToScreen(goal + Vec3(room.Middle, 0, 0));
        spot.y = std::min(spot.y, float(Screen::Size().y) - 10);  // over an open tray one looks lower
        const Ref<Thing> thing = TakeOut(item, goal == Vec3() ? std::nullopt : std::optional(spot));
        ++taken;
        if (!thing) {
          ++refused;
          continue;
        }
        const Ref<SceneObject> doll = IsHeldByDoll(thing->OwnObject()) ? SupportOf(thing->OwnObject()) : nullptr;
        const Vec3 place = doll ? doll->Position() : thing->Shape()->WorldBounds().Center;
        const float across = Camera::Main()->WorldToViewport(place).x;
        const Ref<SceneObject> support = SupportOf(thing->OwnObject());
        const std::string what = item.Id + ' ' + way + " with " + std::to_string(toys) + " toys, on " +
                                 (support ? support->Name() : "nothing that holds it") + ", at " +
                                 std::to_string(place.x) + ' ' + std::to_string(place.y) + ' ' +
                                 std::to_string(place.z);
        EXPECT_EQ(item.IsDoll || doll ? "" : FaultOf(*thing, room.Middle, 0.011f), "") << what;
        EXPECT_LT(std::abs(place.x - room.Middle), 2) << what;
        EXPECT_LT(std::abs(across - 0.5f), 0.5f) << what;
        if (!item.IsDoll && !IsFurniture(*thing) && toys < mostToys) {
          ++toys;
          continue;
        }
        TakeAway(*thing, item.IsDoll);
      }
    EXPECT_THAT(Game->Errors, IsEmpty());

    ExpectAllStaysAfterRestart(room.Floor, room.View);
  }
  EXPECT_LT(refused, taken / 5);
}

// Whatever a child lets go anywhere, in a room that gets fuller and fuller. SEED=2 and others strew other things.
TEST_P(TrayPlacesInRoom, WhatIsStrewnLiesThereTomorrow) {
  const TrayRoom& room = GetParam();
  constexpr int Toys = 70;
  Enter(room.Floor);
  const char* seed = std::getenv("SEED");
  Chance.seed(seed ? uint32_t(std::atoi(seed)) : 1);
  const auto within = [&](float low, float high) { return glm::mix(low, high, float(Chance() % 1000) / 1000); };
  for (int i = 0; i < Toys; ++i) {
    LookAt(room.View, 2);
    const Entry& item = Items[Chance() % Items.size()];
    if (item.IsDoll) continue;
    TakeOut(item, Vec2(Screen::Size()) * Vec2(within(0.2f, 0.8f), within(0, 1)));
  }
  Frames(25);
  for (const Ref<Thing>& thing : Scenes::FindAll<Thing>()) {  // also those that have made way
    const std::string fault = FaultOf(*thing, room.Middle, 0.015f);
    const bool isDoll = HasTag(thing->OwnObject(), CharacterTags::Character);
    if (!isDoll && !IsCarriedByDoll(thing->OwnObject()) && fault.find(" m inside ") != std::string::npos)
      ADD_FAILURE() << GetRelativePath(thing->OwnObject()) << " at " << thing->OwnObject().Position().x << " "
                    << thing->OwnObject().Position().y << " " << thing->OwnObject().Position().z << " " << fault;
  }
  ExpectAllStaysAfterRestart(room.Floor, room.View);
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
      if (Items[i].Id.ends_with("Table") || Items[i].Id.ends_with("Chair"))
        TakeOut(Items[i], i % 2 ? std::nullopt : std::optional(Vec2(330 + Chance() % 620, 60 + Chance() % 560)));
  }
  EXPECT_THAT(gone, SizeIs(Gt(50u)));
  for (const std::string& thing : gone) EXPECT_EQ(std::ranges::count(others, thing), 0) << thing;
}
