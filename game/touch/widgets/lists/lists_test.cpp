/*
 * Checks the lists from their arithmetic up to what a finger brings about. The ScrollBehaviourTest
 * cases call plain calculations; the ListTest cases build a list with ListFixture, feed it touches
 * and compare the row that is seen, the buttons that fired or the words a Listener wrote down.
 * Dropped items and objects held by a TransformableController are checked as well. A test that
 * makes several lists destroys the old one before the next.
 */
#include <gtest/gtest.h>

#include <map>

#include "game/core/authored_object_fixture.h"
#include "game/core/time/pause_manager.h"
#include "game/touch/widgets/lists/draggable_scroll_item_controller.h"
#include "game/touch/widgets/lists/dropped_item.h"
#include "game/touch/widgets/lists/item_manager.h"
#include "game/touch/widgets/lists/lists_fixture.h"
#include "game/touch/widgets/lists/transformable_controller.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/random.h"
#include "physics/collider_2d.h"

namespace {

// Writes a word for each call, so that one string shows both which calls came and in what order.
struct Listener : ItemManager {
  std::string Told;
  void OnItemTouchTap(ItemContainer&) override { Told += "tap "; }
  void OnItemTouchCancel(ItemContainer&) override { Told += "no tap "; }
  void OnItemTouchDrag(ItemContainer&) override { Told += "dragged "; }
  void OnItemTouchDrop(ItemContainer& container) override {
    // The entry can still be read here, because TakePictureAlong keeps it although the borrowed
    // object has gone back to the list.
    Told += "dropped " + container.GetScrollDataItem()->ItemID + ' ';
  }
  void OnScrollTouchEnd(ScrollTouchController&) override { Told += "scrolled "; }
  void OnScrollTouchCancel(ScrollTouchController&) override { Told += "nothing "; }
};

struct ListTest : testing::Test, ListFixture {
  Listener& Listen() const {
    SceneObject& object = SceneObject::Create("Listener");
    // Sleeps until the list is set, since ItemManager subscribes only on waking.
    object.SetActive(false);
    Listener& listener = object.AddComponent<Listener>();
    // The field is described by ItemManager, so it is looked up in that type and not in Listener.
    Set<ItemManager>(listener, "ScrollController", List);
    object.SetActive(true);
    return listener;
  }
};
}  // namespace

// In a loop of 10, going from 2 to 8 takes 6 steps forwards but 4 backwards, so the answer is 1.
// Between 2 and 7 both ways take 5; then the direction before decides, and without one it is -1.
// If the closest way is not asked for, a loop goes forwards even from 8 to 2. An open list has
// only the direct way.
TEST(ScrollBehaviourTest, GoesTheShorterWayAroundALoop) {
  const struct {
    int Current, Target;
    bool IsLoop, Closest;
    int Before, Way;  // -1: later entries come
  } cases[] = {{2, 8, true, true, 0, 1},   {2, 7, true, true, 0, -1},  {7, 2, true, true, 1, 1},
               {7, 2, true, true, -1, -1}, {8, 2, true, true, 0, -1},  {2, 8, true, false, 0, -1},
               {8, 2, true, false, 0, -1}, {2, 8, false, true, 0, -1}, {8, 2, false, true, 0, 1}};
  for (const auto& [current, target, isLoop, closest, before, way] : cases)
    EXPECT_EQ(ScrollBehaviour::DirectionTo(current, target, 10, isLoop, closest, before), way)
        << current << " to " << target;
}

// On a page of 100, a quarter is 25: a way of -30 turns to the next page and -20 does not. A short
// way of 5 is enough if the finger is fast; a speed of 1136 just counts, 1100 does not.
TEST(ScrollBehaviourTest, APagerTurnsOnePageForAFlickOrAQuarterOfTheWay) {
  const struct {
    float Way, Velocity;
    int Page;
  } cases[] = {{-30, 0, 1}, {30, 0, -1}, {-20, 0, 0}, {20, 0, 0}, {-5, -1200, 1}, {5, 1136, -1}, {-5, -1100, 0}};
  for (const auto& [way, velocity, page] : cases)
    EXPECT_EQ(OneSlideScrollBehaviour::PageFor(way, velocity, 100, 1136, 0.25f), page) << way << ' ' << velocity;
  // The threshold of -1 is raised to 0.01, which is 1 unit of 100, and half a unit stays below
  // that.
  EXPECT_EQ(OneSlideScrollBehaviour::PageFor(-0.5f, 0, 100, 1136, -1), 0) << "a threshold is at least a hundredth";
  // The threshold of 0.9 is lowered to 0.5, and a way of exactly 50 reaches it.
  EXPECT_EQ(OneSlideScrollBehaviour::PageFor(-50, 0, 100, 1136, 0.9f), 1) << "and at most a half";
}

TEST_F(ListTest, WhoeverScrollsOpensNothingAndEachTapFiresOnce) {
  Make(25, true);
  // A fixed seed makes a failure repeatable.
  Random::Seed(4);
  for (int i = 0; i < 300; ++i) {
    const Vec2 from(Random::Range(60, 740), 150);
    // At least 11 units, because up to 10 the finger still counts as resting and would press a
    // button.
    const float way = float(Random::Range(11, 200)) * (Random::Range(0, 2) == 0 ? 1.0f : -1.0f);
    Flick(from, {way, float(Random::Range(-20, 20)) / 10}, Random::Range(1, 6));
    GameRun::Frames(Random::Range(1, 40));
    ExpectWhole(25, "flick " + std::to_string(i));
  }
  EXPECT_TRUE(Fired.empty());
  // Ends what is left of the last glide, so that entries still stand where Look saw them when the
  // finger comes down.
  List->StopScroll();
  for (int i = 0; i < 100; ++i) {
    const std::vector<Seen> seen = Look();
    const Seen& target = seen[size_t(Random::Range(1, int(seen.size()) - 1))];
    // An entry centred this close to a clipping point, or beyond it, might not lie under the
    // finger.
    if (std::abs(target.X) > 390) continue;
    Fired.clear();
    Feed(DeviceEvent::TouchBegan, {target.X + 400, 150});
    Feed(DeviceEvent::TouchEnded, {target.X + 400, 150});
    EXPECT_EQ(Fired, std::vector{target.Entry});
  }
}

// Pixel 100 is world -300, the centre of an entry. Pixel 175 is -225, in the gap between one that
// ends at -250 and one that begins at -200, so only the list hears of it. A scroll that starts on
// an entry is told twice: the entry loses its tap, then the list reports the end.
TEST_F(ListTest, EachFingerEndsAsOneThing) {
  Make(25, true);
  Listener& listener = Listen();
  const struct {
    Vec2 From, Way;
    const char* Told;
  } cases[] = {
      {{100, 150}, {0, 0}, "tap "}, {{175, 150}, {0, 0}, "nothing "}, {{400, 150}, {60, 0}, "no tap scrolled "}};
  for (const auto& [from, way, told] : cases) {
    listener.Told.clear();
    Flick(from, way, 2);
    EXPECT_EQ(listener.Told, told) << from.x;
  }
}

TEST_F(ListTest, FollowsASlowFingerAndRestsSoonAfterAFlick) {
  Make(25, true);
  const float before = Look()[2].X;
  const int entry = Look()[2].Entry;
  // The entry is followed by its number, since its index in the row changes as others come and go.
  const auto where = [&] {
    for (const Seen& seen : Look())
      if (seen.Entry == entry) return seen.X;
    return 1e9f;
  };
  Feed(DeviceEvent::TouchBegan, {400, 150});
  for (int i = 1; i <= 60; ++i) {
    Feed(DeviceEvent::TouchMoved, {400 + float(i), 150});
    // For the first 10 units the list stays put. Then it makes up the whole way instead of lagging
    // behind by 10: when the finger has gone 11, so has the list.
    EXPECT_NEAR(where() - before, i > 10 ? float(i) : 0, 1) << i;
  }
  // Thirty frames without movement let the speed of the finger die down before it lifts.
  Feed(DeviceEvent::TouchMoved, {460, 150}, 30);
  Feed(DeviceEvent::TouchEnded, {460, 150});
  const float rest = where();
  GameRun::Frames(10);
  EXPECT_NEAR(where(), rest, 1) << "a finger that rested before it lifted was no flick";

  Flick({600, 150}, {-100, 0}, 2);  // 50 units a frame; the sample before the last is two frames old
  EXPECT_TRUE(List->IsScrollingMomentum());
  int frames = 0;
  for (; List->IsScrolling() && frames < 200; ++frames) GameRun::Frames(1);
  EXPECT_GT(frames, 10);
  // 50 units a frame at 60 frames a second are 3000 a second. The bound of 3000 / 5000 is 0.6
  // seconds, and 0.02 leaves room for one more frame.
  EXPECT_LE(float(frames) / 60, 3000.0f / 5000 + 0.02f);

  Flick({600, 150}, {-100, 0}, 2);
  GameRun::Frames(3);
  // A new finger has to stop the glide at once, so the row may not move at all in the frames after
  // it.
  Feed(DeviceEvent::TouchBegan, {400, 150});
  const float stopped = Look()[0].X;
  GameRun::Frames(5);
  EXPECT_EQ(Look()[0].X, stopped);
  Feed(DeviceEvent::TouchEnded, {400, 150});
}

TEST_F(ListTest, AnOpenListEndsOneGapInsideAndTurnsBackAtOnce) {
  Make(25, false);
  EXPECT_EQ(Look().front().Entry, 0);
  // From the clipping point come one gap of 50 and half an entry of 50, which makes -300.
  EXPECT_NEAR(Look().front().X, -400 + 50 + 50, 0.01f);
  // Twelve flicks of 600 are 7200 units, far more than the 3600 between the first and the last
  // centre, so the end is surely reached.
  for (int i = 0; i < 12; ++i) Flick({700, 150}, {-600, 0}, 3), GameRun::Frames(60);
  EXPECT_EQ(Look().back().Entry, 24);
  EXPECT_NEAR(Look().back().X, 400 - 50 - 50, 0.01f);
  Feed(DeviceEvent::TouchBegan, {400, 150});
  Feed(DeviceEvent::TouchMoved, {200, 150});
  Feed(DeviceEvent::TouchMoved, {205, 150});
  // The finger pulled 200 units beyond the end, but none of that is saved up: turning back by 5
  // moves the list by 5.
  EXPECT_NEAR(Look().back().X, 300 + 5, 0.01f);
  Feed(DeviceEvent::TouchEnded, {205, 150});
  ExpectWhole(25, "at its end");
}

// Three entries of 100 leave 500 of the 800 free. Shared among four gaps that is 125 each, so the
// first centre is -400 + 125 + 50 = -225 and the next is 225 further on. Shared among three it is
// 166.67: the first centre is -183.33, and the last entry ends exactly at 400.
TEST_F(ListTest, SpacesItsEntriesAsItIsTold) {
  const struct {
    const char* What;
    bool IsFixed, IsEven, AreLimitsCentered;
    float First, Gap;
  } cases[] = {{"as authored", true, false, false, -300, 150},
               {"evenly, also at the ends", true, true, false, -225, 225},
               {"up to the end", false, false, false, -183.33f, 266.67f}};
  for (const auto& [what, isFixed, isEven, areCentered, first, gap] : cases) {
    Make(3, false);
    Set(*List, "UseFixedSpacing", isFixed);
    Set(*List, "EvenlySpaceNonScrollable", isEven);
    List->ResetScrollController();
    EXPECT_NEAR(Look()[0].X, first, 0.1f) << what;
    EXPECT_NEAR(Look()[1].X - Look()[0].X, gap, 0.1f) << what;
    EXPECT_FALSE(List->IsScrollable()) << what;
    DestroyNow(Ref<Object>(List->OwnObject()));
  }
  Make(5, true);
  // Five entries of 100 with 60 between them take 5 * 160 = 800, just the length of the list.
  List->FixedPadding = 60;
  List->ResetScrollController();
  EXPECT_FALSE(List->IsScrollable()) << "they just fit in";
  DestroyNow(Ref<Object>(List->OwnObject()));
  Make(12, false);
  Set(*List, "AreLimitItemsCentered", true);
  List->Move(9999);
  EXPECT_NEAR(List->DistanceToCenter(0), 0, 0.01f) << "the first page stops in the middle";
  // Nine moves of 500 are 4500 units, while the last centre is only 11 * 150 = 1650 from the
  // first. The list has to stop by itself.
  for (int i = 0; i < 9; ++i) List->Move(-500);
  EXPECT_NEAR(List->DistanceToCenter(11), 0, 0.01f) << "and the last one";
}

// A loop may carry an entry from one end to the other only while it is out of sight. For that it
// has to be at least 900 long, the list and one entry more. With a padding of 40 it is 6 * 140 =
// 840, so the list does not go round; with 70 it is 1020.
TEST_F(ListTest, NobodyComesOrGoesWithinSight) {
  const struct {
    float Padding;
    bool GoesRound;
  } cases[] = {{40, false}, {70, true}, {90, true}};  // six entries of 100 on a way of 800
  for (const auto& [padding, goesRound] : cases) {
    Make(6, true);
    List->FixedPadding = padding;
    List->ResetScrollController();
    EXPECT_EQ(List->IsLoopable(), goesRound) << padding;
    // At a padding of 70 this gives 450 + (1020 - 900) / 2 = 510, so an entry changes sides
    // between about -510 and 510.
    const float outside = 450 + (6 * (100 + padding) - 900) / 2;  // equally far on both sides
    int jumps = 0;
    for (int i = 0; i < 600; ++i) {
      std::map<int, float> before;
      for (const Seen& seen : Look()) before[seen.Entry] = seen.X;
      // 300 steps of 7 are 2100 units each way, more than one full round even at a padding of 90,
      // which is 1140.
      List->Move(i < 300 ? -7.0f : 7.0f);
      for (const Seen& seen : Look()) {
        // A step moves an entry by 7, so anything from 8 on means that it changed sides.
        if (std::abs(seen.X - before[seen.Entry]) < 8) continue;
        ++jumps;
        EXPECT_GE(std::min(std::abs(seen.X), std::abs(before[seen.Entry])), outside - 7) << padding;
      }
    }
    EXPECT_EQ(jumps > 0, goesRound) << padding;
    DestroyNow(Ref<Object>(List->OwnObject()));
  }
}

TEST_F(ListTest, TakesAnyNumberOfEntriesAlsoWhileItGlides) {
  for (const int entries : {0, 1, 3, 8, 25}) {
    Make(entries, entries > 8);
    if (entries > 0) Flick({600, 150}, {-200, 0}, 2);
    // Some go, without a word to the list; then it is told.
    for (int i = 0; i < entries; i += 2) DestroyNow(Ref<Object>(Data->ComponentList[size_t(i)]->OwnObject()));
    // The list runs on for a while with destroyed entries that nobody told it of, and has to bear
    // that.
    GameRun::Frames(20);
    Data->RefreshComponentList();
    GameRun::Frames(20);
    List->ResetScrollController();
    GameRun::Frames(2);
    // Every second entry went, beginning with the first, so half remain, rounded down: 12 of 25, 4
    // of 8, 1 of 3 and none of 1. At most ten are shown at a time.
    EXPECT_EQ(Look().size(), size_t(std::min(entries / 2, 10))) << entries;
    for (const Ref<ItemContainer>& container : List->GetAllBelow<ItemContainer>())
      EXPECT_LE(container->OwnObject().ChildCount(), 1) << entries;
    DestroyNow(Ref<Object>(List->OwnObject()));
  }
}

TEST_F(ListTest, GoesToAnEntryThatIsFarAway) {
  Make(25, true);
  List->ScrollTo(3000, 15);
  // The limit of 200 frames keeps a list that does not stop from hanging the test.
  for (int i = 0; i < 200 && List->IsScrolling(); ++i) GameRun::Frames(1), ExpectWhole(25, "on its way");
  EXPECT_EQ(List->SelectedEntry(), 15);
  EXPECT_NEAR(List->DistanceToCenter(15), 0, 0.01f);
  // ScrollTo brings its entry to the middle, whereas this makes it the first in the row without
  // any frames in between.
  List->SnapToItem(20);
  EXPECT_EQ(Look().front().Entry, 20);
  ExpectWhole(25, "at once");
}

TEST_F(ListTest, MayBeFilledBeforeItWakes) {
  Make<ScrollItemController>(25, false, [](ScrollItemController& list) {
    EXPECT_FALSE(list.IsScrolling());
    // This runs while the list's object still sleeps. Waking afterwards must neither fill the list
    // a second time nor lose the place it was sent to.
    list.SetScrollData(list.InitialScrollData);
    list.SnapToItem(12);
  });
  ExpectWhole(25, "filled early");
  EXPECT_EQ(Look().front().Entry, 12);
}

TEST_F(ListTest, WhatIsPulledOutIsDroppedWhereTheFingerLifts) {
  CameraManager::Instance().RegisterCamera("GUICamera", *Eye, false);
  DraggableItemContainerManager& manager = SceneObject::Create("Hand").AddComponent<DraggableItemContainerManager>();
  Make<DraggableScrollItemController, DraggableScrollDataItem>(3, false, [&](DraggableScrollItemController& list) {
    Set(list, "ItemContainersManager", Ref<DraggableItemContainerManager>(manager));
    // The field is described by the base class, so the type is named here; the list's own type is
    // used for the manager above.
    Set<ScrollItemController>(list, "EvenlySpaceNonScrollable", false);  // all fit in
  });
  Data->ComponentList[1].As<DraggableScrollDataItem>()->IsDraggable = false;
  Listener& listener = Listen();
  // Pixels 100, 250 and 400 are the centres of entries 0, 1 and 2. The tolerance is 30, so a
  // height of 25 still ends as a tap and 60 pulls the entry out, upwards or downwards. Both moves
  // are told as a drag. Entry 1 was made to stay, so its finger ends without a tap.
  const struct {
    const char* What;
    float X, Height;
    bool IsTakenAway;
    const char* Told;
  } cases[] = {{"too short a way", 100, 25, false, "tap "},
               {"let go", 100, 60, false, "dragged dragged dropped 0 "},
               {"its place is filled again", 100, -60, false, "dragged dragged dropped 0 "},
               {"the app pauses", 400, 60, true, "dragged dragged no tap "},
               {"one that stays", 250, 60, false, "no tap "}};
  for (const auto& [what, x, height, isTakenAway, told] : cases) {
    listener.Told.clear();
    Feed(DeviceEvent::TouchBegan, {x, 150});
    Feed(DeviceEvent::TouchMoved, {x, 150 + height});
    Feed(DeviceEvent::TouchMoved, {x, 150 + height * 1.1f});
    // What has been pulled out hangs below the manager's object until it is gone.
    const bool isHeld = manager.OwnObject().ChildCount() > 0;
    EXPECT_EQ(isHeld, std::string_view(told).starts_with("dragged")) << what;
    if (isHeld) {
      // The second move goes to 60 * 1.1 = 66 from the middle of the screen, which is world y 0,
      // and the container has to be there with it.
      EXPECT_NEAR(std::abs(manager.OwnObject().Child(0).Position().y), 66, 0.1f) << what;
    }
    // The touch is taken away before it is lifted, so the container has to go without a drop being
    // told.
    if (isTakenAway) Input::CancelTouches();
    Feed(DeviceEvent::TouchEnded, {x, 150 + height}, 2);
    EXPECT_EQ(listener.Told, told) << what;
    EXPECT_EQ(manager.OwnObject().ChildCount(), 0) << what;
    // The place that was emptied has been filled again, so all three entries are seen.
    EXPECT_EQ(Look().size(), 3u) << what;
  }
}

TEST(DroppedItemTest, TakesTheFingersOfWhatItLoads) {
  const GameRun game;
  const auto drop = [](const std::string& id) {
    SceneObject& object = SceneObject::Create("Dropped");
    return object.AddComponent<DroppedItem>().LoadDropItem(id) ? Ref<SceneObject>(object) : nullptr;
  };
  // Has to come before the first Instance() below, since that makes the manager.
  EXPECT_FALSE(drop("box")) << "nobody is there to bring it";
  const std::map<std::string, const char*> shapes = {
      {"sheet", R"({ "scale": [3, 3, 1], "components": { "BoxCollider2D": { "Size": [2, 1] } } })"},
      {"box", R"({ "scale": [2, 2, 2], "components": { "BoxCollider": { "Size": [1, 2, 3] } } })"},
      {"ball",
       R"({ "children": { "Body": { "position": [4, 0, 0], "components": { "SphereCollider": { "Radius": 1 } } } } })"}};
  ScrollItemAssetManager::Instance().UseDefaultLoadDropItem = false;
  Object theatre;
  ScrollItemAssetManager::Instance().OnLoadedDropItem.Add(&theatre, [&](const std::string& id, Ref<SceneObject>& made) {
    // An unknown id leaves the object empty, which is how "cloud" fails below.
    if (shapes.contains(id)) made = PutObject(id, shapes.at(id));
  });
  EXPECT_FALSE(drop("cloud")) << "there is none";
  EXPECT_EQ(drop("sheet")->GetComponent<BoxCollider2D>()->Size(), Vec2(6, 3));
  // The box of (1, 2, 3) is scaled by 2 on its way up to the dropped object.
  EXPECT_EQ(drop("box")->GetComponent<BoxCollider>()->Size(), Vec3(2, 4, 6));
  const Ref<SceneObject> ball = drop("ball");
  // A sphere becomes a box around its bounds. Its object stands 4 to the right of the ball's root,
  // and the centre has to keep that distance.
  EXPECT_EQ(ball->GetComponent<BoxCollider>()->Center(), Vec3(4, 0, 0));
  EXPECT_FALSE(ball->Find("ball")->GetBelow<Collider>()->IsEnabled()) << "else it would get the finger first";
  EXPECT_TRUE(ball->GetComponent<TransformableController>());
}

TEST_F(ListTest, KnowsWhatStandsBesideAPoint) {
  Make(25, false);
  List->SnapToItem("20");
  const float x = Look()[3].X;
  const int entry = Look()[3].Entry;
  // Of the ten containers in the row, three stand before the fourth and six after it.
  EXPECT_EQ(List->GetItemContainersBefore({x, 0, 0}).size(), 3u);
  EXPECT_EQ(List->GetItemContainersAfter({x, 0, 0}).size(), 6u);
  const auto id = [](const Ref<ItemContainer>& container) { return std::stoi(container->GetScrollDataItem()->ItemID); };
  // The id names an entry to pass over. Without one the nearest neighbour is found; with the
  // neighbour's own id, the one beyond it.
  EXPECT_EQ(id(List->GetItemContainerBefore({x, 0, 0}, "")), entry - 1);
  EXPECT_EQ(id(List->GetItemContainerBefore({x, 0, 0}, std::to_string(entry - 1))), entry - 2);
  EXPECT_EQ(id(List->GetItemContainerAfter({x, 0, 0}, std::to_string(entry + 1))), entry + 2);
  // To the right of every entry there is nothing to find.
  EXPECT_FALSE(List->GetItemContainerAfter({9999, 0, 0}, ""));
}

// Runs the same glide with and without the setting. During the pause the row must stand exactly
// still in one case and go on in the other.
TEST_F(ListTest, HoldsWhileTheGameIsPausedIfItIsToldTo) {
  for (const bool isHeld : {false, true}) {
    Make(25, true);
    Set(*List, "IsHandlingPauseManager", isHeld);
    List->Scroll360Momentum();
    GameRun::Frames(5);
    PauseManager::Instance().Pause();
    const float before = Look()[0].X;
    GameRun::Frames(2);
    EXPECT_EQ(Look()[0].X == before, isHeld);
    // Resumed in both rounds, or the next list would start in a paused game.
    PauseManager::Instance().Resume();
    GameRun::Frames(120);
    EXPECT_FALSE(List->IsScrolling());
    // Entry 2 stood in the middle at first: 0 is at -300, 1 at -150 and 2 at 0. A full round has
    // to end there again, give or take one.
    EXPECT_NEAR(List->SelectedEntry(), 2, 1) << "once round";
    DestroyNow(Ref<Object>(List->OwnObject()));
  }
}

TEST_F(ListTest, OneThingAtATimeIsHeldUntilItGoes) {
  const auto add = [&](float x) -> TransformableController& {
    SceneObject& object = SceneObject::Create("Sticker");
    // Sleeps until its camera is set, so that the controller wakes with it.
    object.SetActive(false);
    object.SetPosition({x, 0, 0});
    object.AddComponent<BoxCollider>().SetSize({100, 100, 1});
    TransformableController& controller = object.AddComponent<TransformableController>();
    Set(controller, "Camera", Eye);
    object.SetActive(true);
    return controller;
  };
  const auto feed = [](DeviceEvent::Kind kind, int finger, Vec2 at) {
    // Positions are given from the middle of the screen, so they equal world positions; half the
    // screen is added to get pixels.
    Input::Feed({.Is = kind, .Position = at + Vec2(400, 150), .Finger = finger});
    GameRun::Frames(2);
  };
  TransformableController &first = add(-100), &second = add(100);
  feed(DeviceEvent::TouchBegan, 1, {-100, 0});
  EXPECT_TRUE(first.IsHeld());
  feed(DeviceEvent::TouchBegan, 2, {100, 0});  // does not take the other one, but pinches
  EXPECT_FALSE(second.IsHeld());
  // The fingers were 200 apart on a level line. Now the second is 140 straight above the first,
  // which turns the object by 90 degrees and scales it by 140 / 200 = 0.7.
  feed(DeviceEvent::TouchMoved, 2, {-100, 140});
  EXPECT_NEAR(first.OwnObject().LocalAngles().z, 90, 0.1f);
  EXPECT_NEAR(first.CurrentScaleRatio(), 0.7f, 0.01f);
  feed(DeviceEvent::TouchMoved, 2, {-100, 10});
  // The fingers are 10 apart, which would be 0.05, but the ratio stops at 0.5.
  EXPECT_FLOAT_EQ(first.CurrentScaleRatio(), 0.5f);
  // Destroyed while it is held. That must free the hold, or the second object could not be taken
  // below, and the two fingers have to lift without harm.
  DestroyNow(Ref<Object>(first.OwnObject()));
  feed(DeviceEvent::TouchEnded, 1, {-100, 0});
  feed(DeviceEvent::TouchEnded, 2, {-100, 10});
  feed(DeviceEvent::TouchBegan, 3, {100, 0});
  EXPECT_TRUE(second.IsHeld());
  feed(DeviceEvent::TouchMoved, 3, {60, 20});
  // The finger came down on the centre at 100, so the object stands just where the finger goes.
  EXPECT_NEAR(second.OwnObject().Position().x, 60, 0.1f);
  feed(DeviceEvent::TouchEnded, 3, {60, 20});
  EXPECT_FALSE(second.IsHeld());
  feed(DeviceEvent::MousePressed, 0, {60, 20});
  feed(DeviceEvent::MouseMoved, 0, {90, 20});
  EXPECT_NEAR(second.OwnObject().Position().x, 90, 0.1f) << "the mouse is a finger";
  feed(DeviceEvent::MouseReleased, 0, {90, 20});
  EXPECT_FALSE(second.IsHeld());
}
