/*
 * The tests feed device events into Input, let frames run and compare a text log that the
 * callbacks write, so the order of calls is checked along with the calls themselves. A shared
 * fixture provides a screen of 400 by 300 pixels and two cameras, and puts boxes in the middle of
 * the view. The first tests watch TouchManager through TouchHandlerBehaviour; the later ones put a
 * button, a draggable and a blocker on top of it. Steps within a test build on what earlier steps
 * left behind.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "game/core/game_run_fixture.h"
#include "game/core/house_layers.h"
#include "game/touch/components/button_component.h"
#include "game/touch/components/touch_blocker.h"
#include "game/touch/components/touchable_components.h"
#include "game/touch/touch_handler_behaviour.h"
#include "game/touch/touch_manager.h"
#include "physics/collider.h"
#include "render/camera.h"
#include "render/screen.h"
#include "scene/scenes.h"

namespace {

// One object of a test case. The cases fill it by position, so the order of the fields matters,
// and what they leave out keeps its default.
struct Thing {
  const char* Name;
  float Z;
  TouchPriority Priority = TouchPriority::Lowest;
  bool Swallows = false, Refuses = false, TakesMany = false;
  int Layer = 0;
};

// A room and a screen before it, each with a camera of its own; whatever stands there covers the middle.
struct TouchTest : testing::Test {
  TouchTest() {
    Screen::SetSize({400, 300});
    const auto addCamera = [](const char* name, float z, int layer) {
      Camera& camera = SceneObject::Create(name).AddComponent<Camera>();
      camera.OwnObject().SetPosition({0, 0, z});
      camera.IsOrthographic = true;
      camera.OrthographicSize = 1.5f;  // 100 pixels are a metre
      // The two cameras look at different layers, so a box is hit through one of them and not
      // twice.
      camera.Mask = LayerMask::Of(layer);
      TouchManager::Instance().AddCamera(camera);
      return Ref<Camera>(camera);
    };
    Room = addCamera("Room", -10, 0);
    addCamera("Screen", -1, HouseLayers::ScreenElements);
  }

  // The box is 1 wide and high, which is 100 pixels: it covers x 150 to 250 and y 100 to 200. The
  // default finger at (200, 150) meets it, one at x 300 does not.
  SceneObject& AddBox(const std::string& name, float z, int layer = 0) const {
    SceneObject& object = SceneObject::Create(name);
    object.SetLayer(layer);
    object.SetPosition({0, 0, z});
    object.AddComponent<BoxCollider>().SetSize({1, 1, 0.1f});
    return object;
  }
  void Add(const Thing& thing) {
    SceneObject& object = AddBox(thing.Name, thing.Z, thing.Layer);
    // The object stays inactive until handler, filter and callbacks are in place.
    object.SetActive(false);
    TouchHandlerBehaviour& behaviour = object.AddComponent<TouchHandlerBehaviour>();
    // The handler is a private member, so it is reached as data would reach it, by the name of its
    // field.
    Types::Of<TouchHandlerBehaviour>().FindField("Handler")->Edit(&behaviour, [&](void* place) {
      TouchHandler& handler = *static_cast<TouchHandler*>(place);
      handler.Priority = thing.Priority;
      handler.SwallowsTouches = thing.Swallows;
      handler.HandleMultipleTouch = thing.TakesMany;
    });
    const std::string name = thing.Name;
    // The comma writes the log first and then returns the answer: "+" for taking the finger, "?"
    // for refusing it. The thing is captured by value, since the filter outlives the reference.
    behaviour.Filter = [=, this](const TouchEvent&) {
      return Told += name + (thing.Refuses ? "? " : "+ "), !thing.Refuses;
    };
    behaviour.TouchMoved.Add(&behaviour, [=, this] { Told += name + "~ "; });
    behaviour.TouchEnded.Add(&behaviour, [=, this] { Told += name + "- "; });
    behaviour.TouchCancelled.Add(&behaviour, [=, this] { Told += name + "x "; });
    object.SetActive(true);
  }

  // "1+ 2-": in one frame finger 1 goes down and 2 lifts; "~" moves, "x" is a finger that the system takes away.
  static void Frame(const std::string& fingers, Vec2 at = {200, 150}) {
    static const std::map<char, DeviceEvent::Kind> kinds{{'+', DeviceEvent::TouchBegan},
                                                         {'~', DeviceEvent::TouchMoved},
                                                         {'-', DeviceEvent::TouchEnded},
                                                         {'x', DeviceEvent::TouchCanceled}};
    std::istringstream words(fingers);
    // All words are fed before the one frame runs. The finger's id is the code of its character,
    // 49 for "1", far below the id of the mouse. A move lands one pixel to the right, so that it
    // differs from where the finger went down.
    for (std::string word; words >> word;)
      Input::Feed({.Is = kinds.at(word[1]), .Position = word[1] == '~' ? at + Vec2(1, 0) : at, .Finger = word[0]});
    GameRun::Frames(1);
  }

  // Declared first, so it is built before the other members and destroyed after them.
  GameRun Run;
  Ref<Camera> Room;
  std::string Told;
};
}  // namespace

TEST_F(TouchTest, FingersAreOfferedByPriorityThenFromFrontToBack) {
  using enum TouchPriority;
  // Across cameras, "room" at -9.5 is 0.5 from its camera at -10, and "screen" at 1 is 2 from its
  // camera at -1, so the room is asked first. With one finger at a time, the second one leaves no
  // "a?" in the log: it is turned away before the filter is asked. In "handed over" the claim of
  // finger 1 has ended before finger 2 is offered.
  const struct {
    const char* What;
    std::vector<Thing> Things;
    std::vector<std::string> Frames;
    const char* Told;
  } cases[] = {
      {"priority before distance",
       {{"near", 1}, {"far", 3, Interface1}},
       {"1+", "1~", "1-"},
       "far+ near+ near~ far~ near- far- "},
      {"across cameras",
       {{"room", -9.5f}, {"screen", 1, Lowest, false, false, false, HouseLayers::ScreenElements}},
       {"1+"},
       "room+ screen+ "},
      {"who swallows ends it", {{"near", 1, Lowest, true}, {"far", 3}}, {"1+", "1x"}, "near+ nearx "},
      {"a refusal does not", {{"near", 1, Lowest, true, true}, {"far", 3}}, {"1+", "1-"}, "near? far+ far- "},
      {"one finger at a time", {{"a", 1}}, {"1+", "2+", "2-", "1-"}, "a+ a- "},
      {"unless it takes many", {{"a", 1, Lowest, false, false, true}}, {"1+", "2+", "2-", "1-"}, "a+ a+ a- a- "},
      {"handed over", {{"a", 1}}, {"1+", "1- 2+", "2-"}, "a+ a- a+ a- "},
      {"the sixth is not seen", {{"a", 1, Lowest, false, false, true}}, {"1+ 2+ 3+ 4+ 5+ 6+"}, "a+ a+ a+ a+ a+ "},
  };
  for (const auto& [what, things, frames, told] : cases) {
    Told.clear();
    for (const Thing& thing : things) Add(thing);
    for (const std::string& frame : frames) Frame(frame);
    EXPECT_EQ(Told, told) << what;
    // Gone at once, so that the next case does not meet the boxes of this one.
    for (const Thing& thing : things) DestroyNow(Ref<Object>(Scenes::FindActive(thing.Name)));
    // Some cases end with fingers still down; these must not reach into the next one.
    Input::CancelTouches();
    GameRun::Frames(2);
  }
}

TEST_F(TouchTest, WhoeverHoldsTouchesBackTakesTheFingersAway) {
  TouchManager& touches = TouchManager::Instance();
  Add({"bell", 1});
  Frame("1+");
  // The cancel comes from within this call, which is why the log is compared without another
  // frame.
  touches.SetHandlingTouches(false);
  EXPECT_EQ(Told, "bell+ bellx ");
  Frame("1~");
  touches.SetHandlingTouches(true);
  // Handlers are offered a finger when it goes down, so one that was taken away stays without a
  // holder until it is pressed again.
  Frame("1~"), Frame("1-");
  EXPECT_EQ(Told, "bell+ bellx ") << "nothing more of that finger";

  // This handler is not added to the manager. Its place in the allowed list is enough to shut the
  // bell out.
  TouchHandler nobody;
  Frame("1+");
  touches.AddToAllowableTouches(nobody);
  Frame("1-"), Frame("1+"), Frame("1-");
  EXPECT_EQ(Told, "bell+ bellx bell+ bell- ") << "a held finger goes on, others are not offered";
  touches.RemoveFromAllowableTouches(nobody);
  // The room now shows in pixels 0 to 100 across, and the finger is at 200. The other camera has
  // to go too, as it still covers the whole screen.
  Room->Viewport = {0, 0, 0.25f, 1};
  DestroyNow(Ref<Object>(Scenes::FindActive("Screen")));
  std::string global;
  touches.TouchBegan.Add(Room.Get(), [&] { global += "+"; });
  touches.TouchEnded.Add(Room.Get(), [&] { global += "-"; });
  Frame("1+"), Frame("1-");
  EXPECT_EQ(global, "-") << "it began where no camera shows anything";
}

TEST_F(TouchTest, TheMouseIsAFingerWhileNobodyTouchesTheScreen) {
  Add({"bell", 1});
  const Vec2 at(200, 150);
  // Each event gets a frame of its own, and the move is 5 pixels, so that the delta is not zero.
  const auto mouse = [&](std::initializer_list<DeviceEvent::Kind> kinds) {
    for (const DeviceEvent::Kind kind : kinds) {
      Input::Feed({.Is = kind, .Position = kind == DeviceEvent::MouseMoved ? at + Vec2(5, 0) : at});
      GameRun::Frames(1);
    }
  };
  using enum DeviceEvent::Kind;
  mouse({MousePressed, MouseMoved, MouseReleased});
  EXPECT_EQ(Told, "bell+ bell~ bell- ");
  Told.clear();
  Frame("1+"), Frame("1-");
  // The mouse counts as taken over while a finger is listed, so a frame without events passes
  // before the next press.
  GameRun::Frames(1);
  mouse({MousePressed, MouseReleased});
  EXPECT_EQ(Told, "bell+ bell- bell+ bell- ") << "on a laptop whose screen was touched once";
  Told.clear();
  mouse({MousePressed});
  // This place is outside the bell, so the "bellx" can come only from the mouse losing its touch.
  // Its later release adds nothing, because the claim is gone.
  Frame("1+", {350, 20});
  mouse({MouseReleased});
  Frame("1-", {350, 20});
  EXPECT_EQ(Told, "bell+ bellx ") << "a finger takes over";
}

namespace {
// Button and touchable in one, so that the same object can log for both kinds of component.
struct Latch : Component, Vantor::TouchInput::IButton, ITouchable {
  std::string Told;
  bool OnButtonDown() override { return Told += "down ", true; }
  void OnButtonUp() override { Told += "up "; }
  void OnButtonFire() override { Told += "fire "; }
  void OnButtonCancel() override { Told += "cancel "; }
  bool OnTouchBegan(const TouchEvent&) override { return true; }
  void OnTouchEnded(const TouchEvent&) override { Told += "ended "; }
  void OnTouchMoved(const TouchEvent&) override {}
};
}  // namespace

TEST_F(TouchTest, AButtonFiresWhereItWasPressed) {
  Latch& latch = AddBox("Latch", 1).AddComponent<Latch>();
  ButtonComponent button(latch);
  button.RegisterTouchComponent();
  const Vec2 on(200, 150), off(300, 150);
  // With the threshold at 30, both 28 and 40 pixels are still on the box, whose edge is 50 from
  // the middle. The cancel in the last case therefore comes from the distance, not from leaving
  // the box.
  const struct {
    float Threshold;
    std::vector<Vec2> Way;
    const char* Told;
  } cases[] = {
      {0, {on}, "down fire "},
      {0, {off}, "down up cancel "},
      {0, {off, on}, "down up down fire "},
      {30, {on + Vec2(28, 0)}, "down down fire "},
      {30, {on + Vec2(40, 0)}, "down cancel up "},
  };
  for (const auto& [threshold, way, told] : cases) {
    latch.Told.clear();
    button.CancelThreshold = threshold;
    Frame("1+", on);
    // A way of just {on} is a press without a move. In {off, on} the step back to the start has to
    // be fed as well.
    for (const Vec2& at : way)
      if (at != on || way.size() > 1) Frame("1~", at);
    Frame("1-", way.back());
    EXPECT_EQ(latch.Told, told) << threshold;
  }
}

TEST_F(TouchTest, ADraggedThingKeepsToItsAxesAndABlockerKeepsFingersOff) {
  Latch& latch = AddBox("Latch", 1).AddComponent<Latch>();
  DraggableComponent drag(latch, Room);
  drag.Axis = DragAxis::XAxis;
  drag.RegisterTouchComponent();
  // The move adds its one pixel, so the finger goes from 210 to 260: 50 pixels are 0.5. The 50
  // pixels upwards are dropped by the axis. A canceled finger reaches the latch as "ended".
  Frame("1+", {210, 150}), Frame("1~", {259, 200}), Frame("1x");
  EXPECT_NEAR(latch.OwnObject().Position().x, 0.5f, 1e-4f);
  EXPECT_EQ(latch.OwnObject().Position().y, 0);
  EXPECT_EQ(latch.Told, "ended ");

  // It stands behind the latch, so distance alone would let the latch be asked first.
  AddBox("Blocker", 3).AddComponent<TouchBlocker>();
  GameRun::Frames(1);
  Frame("1+"), Frame("1-");
  EXPECT_EQ(latch.Told, "ended ") << "its priority is higher";
}
