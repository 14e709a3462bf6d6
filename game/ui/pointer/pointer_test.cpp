/*
 * Feeds touches and frames to small scenes and checks what the pointer components tell.
 * DragOutTest writes each event of a VUIDragOut as one character, so a whole press becomes a
 * string in which order and number are checked together. The other tests count clicks or collect
 * names for triggers, forwarders, raycasters and the direction test of PulledTile.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "canvas/canvas_fixture.h"
#include "game/core/house_layers.h"
#include "game/core/set_field_fixture.h"
#include "game/ui/pointer/drag_out.h"
#include "game/ui/pointer/event_forwarder.h"
#include "game/ui/pointer/pulled_tile.h"
#include "game/ui/pointer/receiver_raycasters.h"
#include "physics/collider.h"
#include "physics/physics_raycaster.h"
#include "render/camera.h"

namespace {
struct DragOutTest : ::testing::Test, CanvasFixture {
  VUIDragOut& Tile = Add<Image>("Tile", Root(), {100, 100, 100, 100}).OwnObject().AddComponent<VUIDragOut>();
  std::string Heard;

  DragOutTest() {
    // The first steps below are all longer than this, so each begins a drag at once.
    EventSystem::Current()->DragThreshold = 5;
    // The event is taken by auto because DraggedOut and the pass-through events differ in their
    // arguments, which the listener leaves out.
    const auto note = [this](auto& event, const char* letter) {
      event.Add(&Tile, [this, letter] { Heard += letter; });
    };
    note(Tile.DraggedOut, "!");
    note(Tile.PointerDownPassThrough, "d");
    note(Tile.PointerUpPassThrough, "u");
    note(Tile.BeginDragPassThrough, "(");
    note(Tile.DragPassThrough, "-");
    note(Tile.EndDragPassThrough, ")");
  }
  // Moves by these steps, then lifts.
  std::string After(std::initializer_list<Vec2> steps, float heldBefore = 0) {
    // Each call starts from an empty record, so one test can compare several presses.
    Heard.clear();
    Vec2 at(150, 150);
    Touch(DeviceEvent::TouchBegan, at);
    // The finger rests before its first step; 1.1 seconds outlast the default HoldTime of 1.
    if (heldBefore > 0) Frame(heldBefore);
    for (const Vec2& step : steps) Touch(DeviceEvent::TouchMoved, at += step);
    Touch(DeviceEvent::TouchEnded, at);
    return Heard;
  }
};
}  // namespace

TEST_F(DragOutTest, TellsScrollingFromPullingOut) {
  EXPECT_EQ(After({}), "du");
  // The hold itself passes the release on, and the lift that follows must not add a second "u".
  EXPECT_EQ(After({}, 1.1f), "d!u") << "held";
  EXPECT_EQ(After({{10, 0}, {10, 0}}), "d(--u)") << "the tray scrolls";
  // The first step is summed at the drag's beginning and again as a drag: 8 + 8 = 16, then 6, then
  // 31, which passes the 20 wanted. The last step still reaches the tray, as EndDragOnDragOut is
  // false.
  EXPECT_EQ(After({{0, 8}, {0, -10}, {0, 25}, {0, 5}}), "d(--!--)") << "upwards, summed up";
  EXPECT_EQ(After({{0, -30}, {0, -30}}), "d(--u)") << "downwards never counts";
  Tile.DragEnabled = false;
  // Neither the hold nor 80 pixels upwards may pull while DragEnabled is false.
  EXPECT_EQ(After({{0, 40}, {0, 40}}, 1.1f), "d(--u)");
}

TEST_F(DragOutTest, CountsTheDirectionsAndZonesThatItIsGiven) {
  SetField(Tile, "DragDistance", Vec2(-30, 0));
  EXPECT_EQ(After({{20, 0}, {20, 0}}), "d(--u)");
  // 10 + 10 + 15 = 35 to the left passes the 30 wanted; with the first step counted once it would
  // be 25.
  EXPECT_EQ(After({{-10, 0}, {-15, 0}}), "d(-!-)") << "the first step counts at the drag's beginning, too";
  SetField(Tile, "DragDistance", Vec2(20, 20));
  // Both axes must be reached: x has 46 after the second step, but y gets its 30 only with the
  // third.
  EXPECT_EQ(After({{8, 0}, {30, 0}, {0, 30}}), "d(--!-)");

  Tile.ToggleDragOutBehaviour(false, false, true);
  EXPECT_EQ(After({{0, 40}, {0, 40}}, 1.1f), "d(--u)") << "there is no zone";
  SetField(Tile, "DragZone", Ref<CanvasRect>(Add("Zone", Root(), {0, 220, 400, 80})));
  // The finger goes from 150 to 190, below the zone's edge at 220, and then to 230, inside it.
  EXPECT_EQ(After({{0, 40}, {0, 40}}), "d(-!-)");
  SetField(Tile, "EndDragOnDragOut", true);
  EXPECT_THAT(After({{0, 40}, {0, 40}, {0, 5}}), ::testing::MatchesRegex(R"(d\(-!\)+)")) << "no drag after its end";
}

TEST_F(DragOutTest, ASwipeThatStraysGoesOnScrolling) {
  Tile.ToggleDragOutBehaviour(false, false, true);
  SetField(Tile, "DragZone", Ref<CanvasRect>(Add("Zone", Root(), {0, 200, 400, 80})));
  SetField(Tile, "EndDragOnDragOut", true);
  SetField(Tile, "StrayTime", 0.2f);
  // At (260, 204) the way is (110, 54), just too flat to count at once, so the stray time starts.
  // The lift comes before it has run out.
  EXPECT_EQ(After({{50, 10}, {60, 44}, {60, 0}}), "d(---u)");
  // The last step makes the way (110, 74), steep enough to count without waiting.
  EXPECT_THAT(After({{50, 10}, {60, 44}, {0, 20}}), ::testing::StartsWith("d(--!)")) << "it turns upwards";

  // Rests 0.12 seconds at each place and 0.05 more at the last, so one place alone stays below the
  // stray time of 0.2, while two in a row exceed it.
  const auto rest = [this](std::initializer_list<Vec2> places) {
    Heard.clear();
    Touch(DeviceEvent::TouchBegan, {150, 150});
    for (const Vec2& place : places) Touch(DeviceEvent::TouchMoved, place), Frame(0.12f);
    Frame(0.05f);
    Touch(DeviceEvent::TouchEnded, {300, 204});
    return Heard;
  };
  // The dip to 170 leaves the zone and ends the first timer; the second has run for only 0.17
  // seconds at the lift.
  EXPECT_EQ(rest({{260, 204}, {265, 170}, {270, 204}}), "d(----u)") << "it was above for a moment, twice";
  EXPECT_THAT(rest({{260, 204}, {265, 204}, {270, 204}}), ::testing::StartsWith("d(--!)")) << "it stays above";
  // At (200, 240) the way is (50, 90) and counts at once. The timer begun at the first place must
  // end with it, or it would add another "!" during the rest.
  EXPECT_EQ(std::ranges::count(rest({{260, 204}, {200, 240}, {200, 245}}), '!'), 1) << "it turns upwards there";
}

TEST_F(DragOutTest, KnowsItsZoneOnCanvasesThatACameraShows) {
  Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
  camera.IsOrthographic = true;
  Top->SetMode(CanvasMode::ScreenSpaceCamera);
  Top->SetWorldCamera(camera);
  Tile.ToggleDragOutBehaviour(false, false, true);
  SetField(Tile, "DragZone", Ref<CanvasRect>(Add("Zone", Root(), {0, 220, 400, 80})));
  // The same steps as on a canvas without a camera must give the same result, which needs the
  // event's camera when the zone is compared with the finger.
  EXPECT_EQ(After({{0, 40}, {0, 40}}), "d(-!-)");
}

TEST_F(DragOutTest, LetsGoWhenItsPressIsLost) {
  const auto loseAt = [this](Vec2 at) {
    Heard.clear();
    Touch(DeviceEvent::TouchBegan, {150, 150});
    // A finger that has not moved sends no move, so the first case is a press without a drag.
    if (at != Vec2(150, 150)) Touch(DeviceEvent::TouchMoved, at);
    const Ref<EventSystem> system = EventSystem::Current();
    system->SetEnabled(false);  // as for a web page
    // Longer than HoldTime, so a hold timer that outlived the press would show as "!".
    Frame(1.1f);
    system->SetEnabled(true);
    Touch(DeviceEvent::TouchEnded, at);
    return Heard;
  };
  EXPECT_EQ(loseAt({150, 150}), "du") << "nothing comes out without a finger";
  // Both the release and the drag's end come from the lost press; the later lift adds nothing.
  EXPECT_EQ(loseAt({180, 150}), "d(-u)") << "the tray does not hang on it";
}

TEST_F(DragOutTest, ASecondFingerBeginsTheHoldAnewAndItsTileMayGo) {
  Touch(DeviceEvent::TouchBegan, {120, 120}, 7);
  Frame(0.25f), Frame(0.25f), Frame(0.25f);
  Touch(DeviceEvent::TouchBegan, {150, 150}, 8);
  Frame(0.25f), Frame(0.25f), Frame(0.25f);
  // 1.5 seconds have passed since the first finger, but only 0.75 since the second, which started
  // the timer again.
  EXPECT_EQ(Heard, "dd");
  // The tile is destroyed inside its own event, so the "u" that otherwise follows a hold is not
  // heard.
  Tile.DraggedOut.Add(&Tile, [this] { DestroyNow(Ref<Object>(Tile.OwnObject())); });
  Frame(0.3f);
  EXPECT_EQ(Heard, "dd!");
}

TEST(PointerTrigger, ReleasesWhatIsHeldWhenItsPressIsLost) {
  CanvasFixture canvas;
  PointerTrigger& lever =
      canvas.Add<Image>("Lever", canvas.Root(), {0, 0, 100, 100}).OwnObject().AddComponent<PointerTrigger>();
  lever.EventMask = PointerTriggerEventFlags::Pressed | PointerTriggerEventFlags::Released;
  std::string told;
  lever.Pressed.Add(&lever, [&] { told += "runs "; });
  lever.Released.Add(&lever, [&] { told += "stands "; });
  canvas.Touch(DeviceEvent::TouchBegan, {50, 50});
  const Ref<EventSystem> system = EventSystem::Current();
  system->SetEnabled(false);
  // The release is told as soon as the system is disabled, before another frame, and the lift
  // further down must not repeat it.
  EXPECT_EQ(told, "runs stands ");
  system->SetEnabled(true);
  canvas.Touch(DeviceEvent::TouchEnded, {50, 50});
  EXPECT_EQ(told, "runs stands ");
}

// A tap is seen a frame late. On a weak device, or while a room is loading, that may be half a second.
TEST(PointerTrigger, ASlowFrameMakesNoLongPressOfATap) {
  CanvasFixture canvas;
  PointerTrigger& bell =
      canvas.Add<Image>("Bell", canvas.Root(), {0, 0, 100, 100}).OwnObject().AddComponent<PointerTrigger>();
  bell.EventMask = PointerTriggerEventFlags::Clicked;
  int clicks = 0;
  bell.Clicked.Add(&bell, [&] { ++clicks; });
  canvas.Touch(DeviceEvent::TouchBegan, {50, 50});
  // Fed without a Touch of its own, so that the lift is first seen in the slow frame after it.
  Input::Feed({.Is = DeviceEvent::TouchEnded, .Position = {50, 50}, .Finger = 1});
  canvas.Frame(0.5f);
  EXPECT_EQ(clicks, 1);
  canvas.Touch(DeviceEvent::TouchBegan, {50, 50});
  // Here the half second passes while the finger is still down, which makes it a long press and no
  // click.
  canvas.Frame(0.5f);
  canvas.Touch(DeviceEvent::TouchEnded, {50, 50});
  EXPECT_EQ(clicks, 1) << "it was held";
}

TEST(PointerTrigger, APaneLetsFingersThroughToItsKnob) {
  const CanvasFixture canvas;
  SceneObject& eye = SceneObject::Create("Eye");
  eye.AddComponent<Camera>();
  eye.AddComponent<PhysicsRaycaster>();
  std::string told;
  const auto put = [&](const char* name, float depth, SceneObject* parent) -> PointerTrigger& {
    SceneObject& object = parent ? SceneObject::Create(name, *parent) : SceneObject::Create(name);
    object.SetPosition({0, 0, depth});
    object.AddComponent<BoxCollider>().SetSize({4, 4, 0.1f});
    PointerTrigger& trigger = object.AddComponent<PointerTrigger>();
    trigger.EventMask = ~PointerTriggerEventFlags::None;
    // The listeners outlive this call, so they hold a copy of the name.
    const std::string by = std::string(name) + ' ';
    trigger.Clicked.Add(&trigger, [&told, by] { told += "tap " + by; });
    trigger.DragStarted.Add(&trigger, [&told, by] { told += "drag " + by; });
    trigger.DragEnded.Add(&trigger, [&told, by] { told += "drop " + by; });
    return trigger;
  };
  PointerTrigger& pane = put("pane", 5, nullptr);
  put("stranger", 6, nullptr);
  // The knob lies behind both others but below the pane in the hierarchy. Once the pane forwards,
  // the knob must be reached and the stranger between them must hear nothing.
  put("knob", 7, &pane.OwnObject());
  canvas.Tap({200, 150});
  canvas.Drag({200, 150}, {240, 150});
  EXPECT_EQ(std::exchange(told, {}), "tap pane drag pane drop pane ");
  pane.ForwardingEventMask = ~PointerTriggerEventFlags::None;
  canvas.Tap({200, 150});
  canvas.Drag({200, 150}, {240, 150});
  EXPECT_EQ(told, "tap knob drag knob drop knob ");
}

TEST(EventForwarder, ForwardsWhatItsMaskNames) {
  CanvasFixture canvas;
  // Inherits the empty handlers and overrides just the two that are counted.
  struct Counter : EventSystemBlocker {
    void OnPointerClick(const PointerPtr&) override { ++Clicks; }
    void OnPointerDown(const PointerPtr&) override { ++Presses; }
    int Clicks = 0, Presses = 0;
  };
  Image& cover = canvas.Add<Image>("Cover", canvas.Root(), {0, 0, 100, 100});
  SceneObject& receiver = SceneObject::Create("Receiver");
  Counter& counter = receiver.AddComponent<Counter>();
  EventForwarder& forwarder = cover.OwnObject().AddComponent<EventForwarder>();
  forwarder.SetEventMask(PointerTriggerEventFlags::Clicked);
  forwarder.AddReceiver(receiver);
  // The second call is refused, or one tap would count two clicks.
  forwarder.AddReceiver(receiver);
  canvas.Tap({50, 50});
  EXPECT_EQ(counter.Clicks, 1);
  EXPECT_EQ(counter.Presses, 0);
}

TEST(ReceiverRaycasters, AreFoundOnlyWhereTheyShould) {
  CanvasFixture canvas;
  SceneObject& eye = SceneObject::Create("Eye");
  eye.SetPosition({0, 2, -10});
  eye.SetAngles({10, 0, 0});
  eye.AddComponent<Camera>().Far = 50;
  SceneObject &sky = SceneObject::Create("Sky"), &ground = SceneObject::Create("Ground");
  eye.AddComponent<FarClipPlaneRaycaster>().EventReceiver = sky;
  eye.AddComponent<NavMeshRaycaster>().EventReceiver = ground;
  // Joins the names of all hits in their order, so an unexpected extra hit fails the comparison as
  // well.
  const auto find = [&](Vec2 at) {
    const auto event = std::make_shared<PointerEvent>();
    event->Position = at;
    std::vector<PointerHit> hits;
    EventSystem::Current()->Raycast(event, hits);
    std::string names;
    for (const PointerHit& hit : hits) names += hit.Object->Name() + " ";
    return names;
  };
  EXPECT_EQ(find({200, 150}), "Sky ");
  SceneObject& floor = SceneObject::Create("Floor");
  floor.SetLayer(HouseLayers::Terrain);
  // A box of height 1 centred at -0.5 has its top at 0, two below the eye. Looking down by 10
  // degrees, the middle of the view meets it about 11 ahead, well within its 20 of depth.
  floor.SetPosition({0, -0.5f, 0});
  floor.AddComponent<BoxCollider>().SetSize({20, 1, 20});
  EXPECT_EQ(find({200, 150}), "Ground ");
  EXPECT_EQ(find({200, 299}), "Sky ") << "above the horizon";
  EXPECT_EQ(find({500, 150}), "") << "beside the view";
}

TEST(PointerTrigger, IsTappedAlsoWhenItMovesAwayFromAFingerAtRest) {
  CanvasFixture canvas;
  EventSystem::Current()->DragThreshold = 10;
  PointerTrigger& door =
      canvas.Add<Image>("Door", canvas.Root(), {0, 0, 100, 100}).OwnObject().AddComponent<PointerTrigger>();
  door.EventMask = PointerTriggerEventFlags::Clicked;
  int clicks = 0;
  door.Clicked.Add(&door, [&] { ++clicks; });
  const Vec3 shut = door.OwnObject().LocalPosition();
  const auto tap = [&](Vec2 liftedAt) {
    door.OwnObject().SetLocalPosition(shut);
    canvas.Touch(DeviceEvent::TouchBegan, {50, 50});
    // The door is 100 wide and moves by 150, so it is no longer under the finger when that lifts.
    door.OwnObject().SetLocalPosition(shut + Vec3(150, 0, 0));
    canvas.Touch(DeviceEvent::TouchEnded, liftedAt);
    return std::exchange(clicks, 0);
  };
  // 3 pixels stay below the drag threshold of 10, while the 40 of the next case exceed it.
  EXPECT_EQ(tap({53, 50}), 1);
  EXPECT_EQ(tap({50, 90}), 0) << "the finger has slipped off";
}

TEST(PulledTileTest, ScrollsOnlyUpAndDown) {
  // Only the first case names std::pair; the type of the others follows from it.
  for (const auto& [way, isScroll] : {std::pair{Vec2(0, 10), true},
                                      {{10, 5}, false},
                                      {{5, 10}, true},
                                      {{-5, -10}, true},
                                      {{-10, 0}, false},
                                      {{0, 0}, false}})
    EXPECT_EQ(PulledTile::IsScroll(way), isScroll) << way.x << ", " << way.y;
}
