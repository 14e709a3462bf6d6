/*
 * Feeds touches to the pointer system and compares the order in which objects hear of them. Small
 * components append their name and the event to one shared string, which Told() hands out and
 * empties, so each expectation covers what happened since the last one. The fixture builds a room
 * with a floor under a main camera and a scrolling tray under a second camera, and the tests add
 * props, popups or another event system. Between them they cover tapping against scrolling,
 * pulling a prop out of the tray, several fingers at once, locking in mid-drag, and which layer
 * gets a tap.
 */
#include <gmock/gmock.h>

#include "canvas/canvas_fixture.h"
#include "canvas/scroll_view.h"
#include "device/recording_host.h"
#include "game/core/house_layers.h"
#include "game/ui/buttons/vui_button.h"
#include "game/ui/input/vui_event_system.h"
#include "game/ui/pointer/drag_out.h"
#include "physics/collider.h"
#include "physics/physics_raycaster.h"
#include "render/camera.h"

namespace {
// Shared by all witnesses and button listeners. The fixture clears it, since it outlives a single
// test.
std::string s_told;

struct Witness : Component {
  void Note(const char* what) const { s_told += OwnObject().Name() + ":" + what + " "; }
};

struct Tapped : Witness, IPointerUp, IPointerClick {
  void OnPointerUp(const PointerPtr&) override { Note("up"); }
  void OnPointerClick(const PointerPtr&) override { Note("click"); }
};

struct Touched : Witness, IPointerEnter, IPointerExit, IPointerDown {
  void OnPointerEnter(const PointerPtr&) override { Note("enter"); }
  void OnPointerExit(const PointerPtr&) override { Note("exit"); }
  void OnPointerDown(const PointerPtr&) override { Note("down"); }
};

struct Floor : Witness, IDrop {
  void OnDrop(const PointerPtr&) override { Note("drop"); }
};

// Follows its finger, and lets that see what lies behind it.
struct Prop : Witness, IPointerClick, IBeginDrag, IDrag, IEndDrag {
  void OnPointerClick(const PointerPtr&) override { Note("click"); }
  void OnBeginDrag(const PointerPtr& event) override {
    Note("begin");
    // Kept so that the later calls can be checked to bring the very same event. Outside a drag it
    // is null.
    Held = event;
    // Otherwise the prop under the finger would be hit itself, and the floor behind it would hear
    // of no drop.
    OwnObject().SetLayer(HouseLayers::IgnoredByRays);
  }
  void OnDrag(const PointerPtr& event) override {
    EXPECT_EQ(event, Held);
    // Depth 5 from a camera at z -5 puts the prop at z 0, in front of the floor. MakeProp uses the
    // same depth, so a prop doesn't jump when it is grabbed.
    OwnObject().SetPosition(Camera::Main()->ScreenToWorld({event->Position, 5}));
  }
  void OnEndDrag(const PointerPtr& event) override {
    Note("end");
    // Checks the event and lets go of it in one step, so a second end without a new begin would
    // fail here.
    EXPECT_EQ(std::exchange(Held, nullptr), event);
    OwnObject().SetLayer(HouseLayers::Default);
  }
  // Rounded, because the way through world space and back leaves small float errors that would
  // break exact comparisons with a finger's position.
  Vec2 OnScreen() const { return glm::round(Vec2(Camera::Main()->WorldToScreen(OwnObject().Position()))); }
  PointerPtr Held;
};

// As the game locks input: what is dragged is put down first.
struct LockableModule : PointerModule {
  void Deactivate() override {
    // The ends are sent while the pointers still know what they drag, and the base class shuts
    // down after that.
    for (const PointerPtr& event : Pointers())
      if (event->Dragging && event->Dragged) Send<IEndDrag>(event->Dragged, event);
    PointerModule::Deactivate();
  }
};

// A room under a camera of its own, and over its lowest 100 pixels a tray with a tile and a button.
struct GestureTest : testing::Test, CanvasFixture {
  GestureTest() {
    s_told.clear();
    // The canvas fixture has an event system already. It goes first, so that the one with the
    // lockable module is the current one.
    DestroyNow(Ref<Object>(EventSystem::Current()->OwnObject()));
    System = MakeSystem("Default");

    SceneObject& stage = SceneObject::Create("Stage camera");
    stage.SetPosition({0, 0, -5});
    Camera& eye = stage.AddComponent<Camera>();
    eye.IsMain = true;
    // The two cameras share out the layers: this one leaves the screen elements to the other,
    // which shows nothing else.
    eye.Mask = LayerMask::AllBut(HouseLayers::ScreenElements);
    stage.AddComponent<PhysicsRaycaster>();
    SceneObject& floor = SceneObject::Create("Floor");
    floor.SetPosition({0, 0, 3});
    floor.AddComponent<BoxCollider>().SetSize({40, 40, 1});
    floor.AddComponent<Floor>();

    Screens = SceneObject::Create("Screen camera").AddComponent<Camera>();
    // Centred on (200, 150) with a half height of 150, the view reaches from 0 to 300 upwards, so
    // canvas positions and finger positions are the same numbers.
    Screens->OwnObject().SetPosition({200, 150, -100});
    Screens->IsOrthographic = true;
    Screens->OrthographicSize = 150;  // its unit is a pixel
    Screens->Mask = LayerMask::Of(HouseLayers::ScreenElements);
    Screens->Depth = 1;
    Top->SetMode(CanvasMode::ScreenSpaceCamera);
    Top->SetWorldCamera(Screens);

    SceneObject& tray = Show("Tray", Root(), {0, 0, 400, 100});
    tray.AddComponent<RectMask>();
    Tray = tray.AddComponent<ScrollView>();
    // The content is 1000 wide in a tray of 400 and moves sideways only, which leaves the upward
    // pull to the tile.
    Tray->Vertical = false;
    Tray->Content = Add("Content", tray, {0, 0, 1000, 100});
    Tile = Show("Tile", Tray->Content->OwnObject(), {10, 10, 80, 80}).AddComponent<VUIDragOut>();
    Tile->ToggleDragOutBehaviour(false, true, false);
    Tile->OwnObject().AddComponent<Tapped>();
    InTray = MakeButton("Button", Tray->Content->OwnObject(), {210, 10, 80, 80});
    Frame();
  }

  static VUIEventSystem& MakeSystem(std::string name) {
    SceneObject& object = SceneObject::Create(std::move(name));
    // Inactive while it is put together, so that the parts come to life when the controller
    // already knows its system.
    object.SetActive(false);
    VUIEventSystem& system = object.AddComponent<VUIEventSystem>();
    object.AddComponent<LockableModule>();
    object.AddComponent<VUIEventSystemController>().EventSystem = system;
    object.SetActive(true);
    return system;
  }
  static SceneObject& Show(std::string name, SceneObject& parent, Rect place) {
    SceneObject& object = Add<Image>(std::move(name), parent, place).OwnObject();
    object.SetLayer(HouseLayers::ScreenElements);
    return object;
  }
  static VUIButton& MakeButton(const std::string& name, SceneObject& parent, Rect place) {
    VUIButton& button = Show(name, parent, place).AddComponent<VUIButton>();
    // Tells of the button's own signal, apart from the raw pointer events that Tapped notes. Both
    // together show their order.
    button.Released.Add(&button, [name] { s_told += name + ":released "; });
    return button;
  }
  static Prop& MakeProp(std::string name, Vec2 onScreen) {
    SceneObject& object = SceneObject::Create(std::move(name));
    object.SetPosition(Camera::Main()->ScreenToWorld({onScreen, 5}));
    object.AddComponent<BoxCollider>().SetSize(Vec3(0.6f));
    return object.AddComponent<Prop>();
  }
  // Passes a running drag on to another object. The press began on the tile, so nothing else would
  // tell the prop that it is being dragged; from here on the event's drag calls go to it.
  static void HandOver(const PointerPtr& event, Prop& prop) {
    ASSERT_TRUE(event->Dragging) << "it would be dropped at once";
    event->Dragged = prop.OwnObject();
    Send<IBeginDrag>(event->Dragged, event);
  }
  static std::string Told() { return std::exchange(s_told, {}); }
  // What was told before the tap and not yet taken comes out as well, so call Told() first where
  // that matters.
  static std::string AfterTap(Vec2 at) {
    Tap(at);
    return Told();
  }

  static constexpr Vec2 OnTile{50, 50}, OnButton{250, 50};
  Ref<EventSystem> System;
  Ref<Camera> Screens;
  Ref<ScrollView> Tray;
  Ref<VUIDragOut> Tile;
  Ref<VUIButton> InTray;
};
}  // namespace

TEST_F(GestureTest, AButtonTellsTapsFromScrolling) {
  InTray->OwnObject().AddComponent<Touched>();
  InTray->OwnObject().AddComponent<Tapped>();
  EXPECT_EQ(AfterTap(OnButton), "Button:enter Button:down Button:released Button:up Button:click Button:exit ");

  // The 30 pixels become a scroll: the button still gets its up, but neither release nor click.
  // The content follows by about 20, as the first 10 are used up by the threshold.
  Drag(OnButton, OnButton - Vec2(30, 0));
  EXPECT_EQ(Told(), "Button:enter Button:down Button:up Button:exit ");
  EXPECT_LE(Tray->Content->AnchoredPosition().x, -19.9f);

  // It lies on the root, outside the tray. Both ends of the drag are within its area from (100,
  // 150) to (200, 250), so it counts as pressed.
  MakeButton("Alone", Root(), {100, 150, 100, 100});
  Drag({120, 170}, {180, 230});
  EXPECT_EQ(Told(), "Alone:released ") << "a sloppy press where nothing scrolls";
}

TEST_F(GestureTest, OneFingerPullsAPropOutOfTheTray) {
  // With 3 the prop appears some frames after the tile has been pulled out, as if it had to load;
  // with 0 it is there at once.
  for (const int framesToLoad : {3, 0}) {
    SCOPED_TRACE(framesToLoad);
    Ref<Prop> prop = framesToLoad ? Ref<Prop>() : MakeProp("Prop", {350, 250});  // a doll that is there already
    PointerPtr kept;
    // Drops the listener of the round before, which holds references to that round's prop and
    // kept, both gone by now.
    Tile->DraggedOut = {};
    Tile->DraggedOut.Add(Tile.Get(), [&](Ref<VUIDragOut>, const PointerPtr& event) {
      kept = event;
      if (prop) HandOver(event, *prop);
    });
    Vec2 finger = OnTile;
    Touch(DeviceEvent::TouchBegan, finger);
    for (int frame = 0; frame < 6; ++frame) {
      // Six steps of (5, 25) lead from (50, 50) to (80, 200), out of the tray and over the floor.
      Touch(DeviceEvent::TouchMoved, finger += Vec2(5, 25));
      // The first step upwards must already have told of the pull.
      ASSERT_TRUE(kept);
      // Made off the screen on purpose: that it ends under the finger then proves that it followed
      // the drag.
      if (!prop && frame == framesToLoad) HandOver(kept, *(prop = MakeProp("Prop", {-100, 0})));
    }
    Touch(DeviceEvent::TouchEnded, finger);
    // The tile hears its up but no click, and the drop reaches the floor before the prop hears the
    // end.
    EXPECT_EQ(Told(), "Prop:begin Tile:up Floor:drop Prop:end ");
    EXPECT_EQ(prop->OnScreen(), finger);
    EXPECT_FALSE(kept->Dragging);

    Touch(DeviceEvent::TouchBegan, finger);
    Touch(DeviceEvent::TouchMoved, finger + Vec2(50, 0));
    // The prop now hangs on a new event, while the old one stays ended for whoever still keeps it.
    EXPECT_TRUE(prop->Held && !kept->Dragging) << "the next press is another one";
    Touch(DeviceEvent::TouchEnded, finger + Vec2(50, 0));
    DestroyNow(Ref<Object>(prop->OwnObject()));
    // Throws away what the second press told, so the next round starts with an empty string.
    Told();
  }
}

TEST_F(GestureTest, TwoFingersDragPropsWhileAThirdScrolls) {
  // A goes from (100, 200) to (300, 240) and B from (300, 200) to (100, 140). At half way both are
  // at x 200, only 50 pixels apart, where mixed up fingers would show.
  const Vec2 starts[] = {{100, 200}, {300, 200}, {350, 50}}, ways[] = {{200, 40}, {-200, -60}, {-100, 0}};
  const Ref<Prop> props[] = {MakeProp("A", starts[0]), MakeProp("B", starts[1])};
  const auto feed = [&](DeviceEvent::Kind kind, float share) {
    // The tray's finger comes first, and its number is beyond 32 bits like the others. All three
    // are fed before the one frame, which has to sort them out.
    for (const int i : {2, 0, 1})
      Input::Feed({.Is = kind, .Position = starts[i] + ways[i] * share, .Finger = (int64_t(1) << 40) * (i + 1)});
    Frame();
  };
  feed(DeviceEvent::TouchBegan, 0);
  for (const float share : {0.25f, 0.5f, 0.75f, 1.0f}) feed(DeviceEvent::TouchMoved, share);  // their ways cross
  for (const int i : {0, 1}) {
    EXPECT_EQ(props[i]->OnScreen(), starts[i] + ways[i]);
    // A came second and has 1, B came third and has 2: the ids follow the order of arrival, not
    // the device's numbers.
    EXPECT_EQ(props[i]->Held->Id, i + 1);
  }
  EXPECT_NEAR(Tray->Content->AnchoredPosition().x, -90, 0.01f);  // without the threshold
  feed(DeviceEvent::TouchEnded, 1);
  // Each prop's drop and end stay together, in the order in which the fingers were fed.
  EXPECT_EQ(Told(), "A:begin B:begin Floor:drop A:end Floor:drop B:end ");
}

TEST_F(GestureTest, ALockEndsTheDragAndTheRestingFingerDoesNothingMore) {
  const Ref<PointerModule> module = System->Module();
  // Locks from inside the module's own handling of a release, the harder case: the pointers end
  // while one of them is being worked on.
  InTray->Released.Add(InTray.Get(), [&] { module->Deactivate(); });
  // The first round locks from outside, the second by tapping the button while finger 7 still
  // holds the prop.
  for (const bool isFromARelease : {false, true}) {
    SCOPED_TRACE(isFromARelease);
    Prop& prop = MakeProp("Prop", {100, 200});
    Touch(DeviceEvent::TouchBegan, {100, 200}, 7);
    Touch(DeviceEvent::TouchMoved, {150, 200}, 7);
    const PointerPtr kept = prop.Held;
    EXPECT_EQ(Told(), "Prop:begin ");
    if (isFromARelease) Tap(OnButton);
    if (!isFromARelease) module->Deactivate();
    EXPECT_EQ(Told(), isFromARelease ? "Button:released Prop:end " : "Prop:end ");
    EXPECT_FALSE(kept->Dragging) << "what loads late would be handed to a press that has ended";
    EXPECT_EQ(AfterTap(OnTile), "") << "locked";

    // Locking leaves the module in place; it merely stops listening until Activate.
    EXPECT_EQ(EventSystem::Current()->Module(), module);
    module->Activate();
    // Finger 7 has rested on the glass all along. Its press ended with the lock, so moving and
    // lifting it must neither drag the prop nor click.
    Touch(DeviceEvent::TouchMoved, {250, 250}, 7);
    Touch(DeviceEvent::TouchEnded, {250, 250}, 7);
    EXPECT_EQ(Told(), "");
    EXPECT_EQ(prop.OnScreen(), Vec2(150, 200));
    // A fresh press at the place where the prop was left works again.
    EXPECT_EQ(AfterTap({150, 200}), "Prop:click ");
    DestroyNow(Ref<Object>(prop.OwnObject()));
  }
}

TEST_F(GestureTest, ATapGoesToThePopupThenTheViewThenTheProp) {
  MakeProp("Prop", {200, 200});
  const auto layOver = [&](const std::string& name, float z) -> CanvasGroup& {
    Ref<Canvas> canvas = MakeCanvas(name);
    canvas->SetMode(CanvasMode::ScreenSpaceCamera);
    canvas->SetWorldCamera(Screens);
    // The popup's plane is at 96 and the view's at 100, so the popup is nearer to the camera. It
    // is also made first, so being made later is not what puts it on top.
    canvas->SetPlaneDistance(100 + z);
    MakeButton(name, canvas->OwnObject(), {150, 150, 100, 100});
    return canvas->OwnObject().AddComponent<CanvasGroup>();
  };
  CanvasGroup &popup = layOver("Popup", -4), &view = layOver("View", 0);
  EXPECT_EQ(AfterTap({200, 200}), "Popup:released ");
  // Its button is still shown, but taps now pass through the whole group to the view.
  popup.SetBlocksRaycasts(false);
  EXPECT_EQ(AfterTap({200, 200}), "View:released ");
  view.GetBelow<Image>()->OwnObject().SetLayer(HouseLayers::VantorNetworkHub);  // as a gate that another camera shows
  EXPECT_EQ(AfterTap({200, 200}), "View:released ");
  // Without their camera neither canvas is hit, and the tap reaches the room.
  Screens->SetEnabled(false);
  EXPECT_EQ(AfterTap({200, 200}), "Prop:click ");
}

TEST_F(GestureTest, TapsWorkAgainAfterAWebPageAndAfterTheDashboard) {
  IWebPages& pages = *Host::Current().WebPages;
  const auto visitPage = [&](Ref<EventSystem> system) {
    // Removes the listener of an earlier visit, which would switch the other system on again.
    pages.Reported = {};
    pages.Reported.Add(system.Get(), [system] { system->SetEnabled(true); });
    Touch(DeviceEvent::TouchBegan, OnButton, 7);  // a finger that rests
    pages.Open("https://example.org");
    // Switching the system off must also free the button from the resting finger, hence the Normal
    // state below.
    system->SetEnabled(false);
    EXPECT_FALSE(EventSystem::Current());
    EXPECT_EQ(InTray->State(), SelectableState::Normal);
    EXPECT_EQ(AfterTap(OnButton), "");
    RecordingHost::Current().EndPage();
    Frame();
    // The finger that was down before the page must not count as a press: the line below expects
    // one release, that of the new tap.
    Touch(DeviceEvent::TouchEnded, OnButton, 7);
    EXPECT_EQ(AfterTap(OnButton), "Button:released ");
  };
  visitPage(System);
  // The system made last becomes the current one, and once it is deactivated the first takes over
  // again.
  VUIEventSystem& dashboard = MakeSystem("Dashboard");
  EXPECT_EQ(EventSystem::Current(), Ref<EventSystem>(dashboard));
  visitPage(dashboard);
  InputSystemHandler::DeactivateCurrentSystem();
  EXPECT_EQ(EventSystem::Current(), System);
  EXPECT_EQ(AfterTap(OnButton), "Button:released ");
}
